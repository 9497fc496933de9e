/*
 * Draws a side's plays for each quarter, then the moments at which its set plays and free throws
 * fall due. A quarter's count of shots is split by the offence's percentages, each part is drawn
 * from the matching list of plays, and the result is shuffled. MakePosetionList has to run first,
 * because the set-play and free-throw planners measure the quarters by the lists it leaves in the
 * side's `posetion`. The last two functions draw nothing: they sort plays by the shots in them.
 */
#include "game/match/PosetionPlans.h"

#include <numeric>

#include "game/core/Chance.h"
#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/court_player/Posetion.h"
#include "game/records/League.h"
#include "game/records/MatchTables.h"

using DuePoints = std::vector<PlayInfo::DuePoint>;

PosetionCount DrawPosetionCount() {
    const auto row = LeaguePosetion::Get(VX::Data::League.league);
    // Without a row for the league both counts stay 0, and a quarter planned from them is empty.
    if (!row) return {};
    const int shots = kuUtil::Random(row->POSE_MIN, row->POSE_MAX);
    return {shots, kuUtil::Random(row->TO_MIN, row->TO_MAX)};
}

// Each part is rounded by itself, so the sum can miss `count` either way. With 10 shots,
// 33/33/34/0 gives 3, 3, 3, 0 and the missing one makes it 4, 3, 3, 0; 26/26/26/22 gives 3, 3, 3,
// 2 and the surplus one makes it 2, 3, 3, 2.
std::array<int, 4> Shares(const std::array<int, 4>& percent, int count) {
    std::array<int, 4> shares{};
    for (size_t n = 0; n < shares.size(); n++)
        shares[n] = int(std::nearbyint(float(percent[n]) * float(count) * 0.01f));
    // The first one makes up for what rounding has added or taken.
    int missing = count - std::accumulate(shares.begin(), shares.end(), 0);
    // A shortage is added in one go, but a surplus is taken one by one, looking each time for a
    // share above 0, so that none turns negative.
    while (missing != 0) {
        auto first = std::ranges::find_if(shares, [](int share) { return share > 0; });
        if (first == shares.end()) first = shares.begin();
        const int change = missing > 0 ? missing : -1;
        *first += change;
        missing -= change;
    }
    return shares;
}

std::array<std::vector<int>, 5> PlaysOf(int tacticsOffenseId) {
    const auto tactic = TacticsOffense::Get(tacticsOffenseId);
    std::array<std::vector<int>, 5> lists;
    // The table counts its lists from 1, the array from 0. An unknown offence plays as family 1.
    for (size_t n = 0; n < lists.size(); n++) lists[n] = TacticsList::Get(tactic ? tactic->FAMILY : 1, int(n) + 1);
    return lists;
}

std::vector<int> MakeQuaterList(int tacticsOffenseId, PosetionCount count) {
    const auto tactic = TacticsOffense::Get(tacticsOffenseId);
    // The other three are 0, so without a tactic every shot is meant to come from the first list.
    std::array<int, 4> percent{100};
    if (tactic) std::copy_n(tactic->SEQ.begin() + 1, percent.size(), percent.begin());
    const std::array<int, 4> shares = Shares(percent, count.shots);

    std::array<std::vector<int>, 5> lists = PlaysOf(tacticsOffenseId);
    std::vector<int> quater;
    for (size_t n = 0; n < lists.size(); n++) {
        // The fifth list has no percentage: it holds the lost balls, and `turnovers` says how many
        // to draw.
        for (int left = n < shares.size() ? shares[n] : count.turnovers; left > 0; left--) {
            // A list that has run dry borrows from the others.
            auto source =
                lists[n].empty() ? std::ranges::find_if(lists, [](auto& l) { return !l.empty(); }) : &lists[n];
            // Once all five are empty the quarter stays shorter than `count` asks.
            if (source == lists.end()) break;
            quater.push_back(RandomSlice(*source));
        }
    }
    // Until here the plays stand list by list, with the turnovers drawn last.
    Shuffle(quater);
    return quater;
}

void MakePosetionList(PlayInfo& side, const std::array<PosetionCount, 4>& counts) {
    for (size_t n = 0; n < counts.size(); n++) side.posetion[n] = MakeQuaterList(side.tacticsOffenseId, counts[n]);
    side.posetionTemp = side.posetion.back();
}

void MakeSetPlayList(PlayInfo& side, const VX::Data::Rows<VX::Data::SetPlayInfo>& plays) {
    side.posetionSetPlay.clear();
    side.posetionSetPlayQuater.clear();
    for (const auto& play : plays)
        if (play->used) side.posetionSetPlay.push_back(play->id);

    const GameProperty* property = GameInfo::Property();
    if (property && property->testSetPlay) {
        for (int at = 1; at <= std::min(5, int(side.posetionSetPlay.size())); at++)
            side.posetionSetPlayQuater.push_back({1, at});
        // The test plan stays within the first quarter, with at most five moments in a row.
        return;
    }
    // Twelve moments to begin with: a quarter of 20 possessions gives 5, 10 and 15. Random ones
    // then go until there are no more moments than set plays in use.
    for (int quater = 1; quater <= 4; quater++)
        for (float part : {0.25f, 0.5f, 0.75f})
            side.posetionSetPlayQuater.push_back({quater, int(float(side.posetion[size_t(quater) - 1].size()) * part)});
    while (side.posetionSetPlayQuater.size() > side.posetionSetPlay.size()) RandomSlice(side.posetionSetPlayQuater);
}

namespace {

/// Keeps one of the drawn trips to the free-throw line for so many attacks: some of both kinds, spread over the
/// quarters.
void KeepFew(PlayInfo& side) {
    constexpr float attacks = 20, trips = 3;  // for each trip, and for each one of three shots
    DuePoints &two = side.posetionFreeThrowQuater, &three = side.posetionFreeThreeThrowQuater;
    size_t planned = 0;
    for (const std::vector<int>& quater : side.posetion) planned += quater.size();
    // With 80 attacks planned, 4 trips are kept, and at most 1 of them is for three shots.
    const auto kept = size_t(std::lround(float(planned) / attacks));
    while (three.size() > size_t(std::lround(float(kept) / trips))) RandomSlice(three);
    while (two.size() + three.size() > kept && !two.empty()) {
        // max_element takes the first of equals, so shuffling lets chance decide between quarters
        // that are equally full.
        Shuffle(two);
        two.erase(std::ranges::max_element(two, {}, [&](const PlayInfo::DuePoint& trip) {
            return std::ranges::count(two, trip.quater, &PlayInfo::DuePoint::quater) +
                   std::ranges::count(three, trip.quater, &PlayInfo::DuePoint::quater);
        }));
    }
    // Only the first trip of a list is waited for: an early one behind a late one would fall due right after it.
    for (DuePoints* list : {&two, &three})
        std::ranges::sort(*list, {}, [](const PlayInfo::DuePoint& trip) { return std::pair(trip.quater, trip.at); });
}

}  // namespace

void MakeFreeThrowLists(PlayInfo& me, PlayInfo& other) {
    // Shared by all four draws below, so the sides also keep clear of each other. Quarters index
    // it directly and entry 0 is unused.
    std::array<std::set<int>, 5> taken;  // by quarter
    const auto draw = [&](const PlayInfo& side, std::initializer_list<int> quaters) {
        DuePoints trips;
        for (int quater : quaters) {
            std::vector<int> free;
            // A quarter of 12 possessions offers 2 to 11; one of two or fewer offers none.
            for (int at = 2; at < int(side.posetion[size_t(quater) - 1].size()); at++)
                if (!taken[size_t(quater)].contains(at)) free.push_back(at);
            if (free.empty()) continue;  // a quarter as short as this has to do without
            trips.push_back({quater, RandomPick(free)});
            taken[size_t(quater)].insert(trips.back().at);
        }
        return trips;
    };
    me.posetionFreeThrowQuater = draw(me, {1, 1, 2, 3, 3, 4});
    me.posetionFreeThreeThrowQuater = draw(me, {1, 2, 4});
    other.posetionFreeThrowQuater = draw(other, {1, 1, 2, 2, 3, 4});
    other.posetionFreeThreeThrowQuater = draw(other, {2, 3, 4});
    KeepFew(me);
    KeepFew(other);
}

bool HasOneShot(const Posetion& play) {
    const auto shots = [](const Posetion::Man& man) {
        return std::ranges::count_if(man.actionList, IsShot, &PlayerAction::action);
    };
    return std::accumulate(play.teamLeft.begin(), play.teamLeft.end(), 0,
                           [&](auto sum, const Posetion::Man& man) { return sum + int(shots(man)); }) == 1;
}

bool IsShotFor(int points, const Posetion& play) {
    using enum PosetionCondition1;
    // CheckCondition1 always answers None with a miss and Success100 with a yes, whoever shoots.
    return !play.isSetPlay && HasOneShot(play) && play.condition1 != None && play.condition1 != Success100 &&
           play.point == points && play.freeThrowCount == 0;
}
