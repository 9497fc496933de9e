/*
 * Answers what clients ask about missions and badges, and keeps the counters behind them. A deed
 * enters through Count, which raises the counters of the daily, guide, league, special and badge
 * lists in one go; the handlers later compare them with the targets in the shared tables, pay the
 * reward and note that it was taken. The functions after the operations table close a period: they
 * post what was earned but not taken and then reset the counters, so the posting has to come
 * first. Places in the guide list count from 0, but types of daily missions and ids of badges
 * count from 1.
 */
#include "server/Missions.h"

#include "server/Gifts.h"
#include "server/Wallet.h"

namespace {

// Types count from 1, so type 1 lies in slot 0. Type 0 stands for no daily mission and must not
// get here, as at() would throw.
Daily::State& StateOf(Club& club, int type) { return club.missions.daily.missions.at(type - 1); }
const Daily::State& StateOf(const Club& club, int type) { return club.missions.daily.missions.at(type - 1); }

/// None when the type has no such level.
const DailyMissions::Mission* FindDaily(int type, int level) {
    // The result points into the shared table, so it stays valid while the club changes.
    const auto& missions = data.missionsDaily.missions;
    const auto found = std::ranges::find_if(
        missions, [&](const auto& mission) { return mission.MISSION_TYPE == type && mission.MISSION_LV == level; });
    return found == missions.end() ? nullptr : &*found;
}

int CounterOf(const Club& club, const DailyMissions::Mission& mission) {
    const int counter = StateOf(club, mission.MISSION_TYPE).counter;
    // When the whole pass is unlocked, there may be no step left whose reward this mission could count.
    const bool nothingLeft = mission.MISSION_TYPE == deeds::passReward.daily && club.pass.step >= int(data.pass.size());
    // With NUM 3 and a counter of 1 this gives 3, which makes the mission claimable; a counter of
    // 5 stays 5.
    return nothingLeft ? std::max(counter, mission.NUM) : counter;
}

/// How far the club is with a guide mission. Earlier versions didn't record one-time deeds, so CanClaim believes the
/// clients of such clubs.
int CounterOf(const Club& club, const GuideMission& mission) {
    const int type = mission.MISSION_TYPE;
    if (const int building = VX::Data::BuildingOf(type)) {
        // Building missions are read from the town itself, so they need no counter and also hold
        // for what was built before the mission came up. A building without a plot counts as 0.
        const auto plot = std::ranges::find(club.town, building, &Plot::id);
        return plot == club.town.end() ? 0 : std::min(VX::Data::BuiltSoFar(type, plot->level), mission.NUM);
    }
    // A one-time deed counts as the full target as soon as its type is on the list, whatever NUM
    // is.
    const auto& once = club.missions.once;
    if (once && std::ranges::count(*once, type)) return mission.NUM;
    // guideCounter knows what was done while this mission was the current one, improved also what
    // was done before. Five improvements made ahead of time give max(0, 5) = 5.
    return std::max(club.missions.guideCounter, club.missions.improved.at(type));
}

bool CanClaim(const Club& club, const GuideMission& mission) {
    const int type = mission.MISSION_TYPE;
    // Buildings are left out because the town shows them even when the list of one-time deeds is
    // absent.
    const bool forgotten = !club.missions.once && VX::Data::IsOneTimeMission(type) && !VX::Data::BuildingOf(type);
    return forgotten || VX::Data::IsSeenByClientAlone(type) || CounterOf(club, mission) >= mission.NUM;
}

// Once the last level is claimed, Claim leaves the state's level there and sets done, so a row can
// still be found for it. If that level is 5, the row then says 5 + 1 = 6.
JsonBuilder DailyRow(const Club& club, const DailyMissions::Mission& mission) {
    const int done = StateOf(club, mission.MISSION_TYPE).done;
    JsonBuilder row = WriteJson(mission);
    row["MISSION_LV"] = mission.MISSION_LV + done;  // clients add one themselves for the last reward
    row["REWARD_NUM"] = Announced(club, mission.REWARD_TYPE, mission.REWARD_NUM);
    row["counter"] = CounterOf(club, mission);
    row["done"] = done;
    return row;
}

// Accepts null, which is what FindDaily returns when a type has no such level. The pointer has to
// be tested first, as the rest reads through it.
bool CanClaim(const Club& club, const DailyMissions::Mission* mission) {
    return mission && !StateOf(club, mission->MISSION_TYPE).done && CounterOf(club, *mission) >= mission->NUM;
}

/// Pays the mission and returns that of the next level, if there is one.
const DailyMissions::Mission* Claim(Club& club, const DailyMissions::Mission& mission) {
    Daily::State& state = StateOf(club, mission.MISSION_TYPE);
    Give(club, {mission.REWARD_TYPE, 0, mission.REWARD_NUM}, Amount::Announced);
    // This is a deed as well and may raise counters, so whether another mission can be claimed has
    // to be asked after this call, not before.
    Count(club, deeds::dailyReward);
    // With 100 needed, 90 points and a mission worth 20 end at 100, not 110.
    club.missions.daily.points = std::min(club.missions.daily.points + mission.POINT, data.missionsDaily.needed);
    const auto* next = FindDaily(mission.MISSION_TYPE, mission.MISSION_LV + 1);
    // The counter isn't reset between levels: it is the total since the last reset. A counter of
    // 10 therefore pays for a level with NUM 5 and then for the next one with NUM 10.
    if (next)
        ++state.level;
    else
        state.done = true;
    return next;
}

void GetDaily(Request& request) { request.reply = DailyMissionsOf(request.club); }

void GainDaily(Request& request) {
    Club& club = request.club;
    const int id = request.form.Int("missionId");
    const auto& missions = data.missionsDaily.missions;
    const auto mission = std::ranges::find(missions, id, &DailyMissions::Mission::ID);
    // Only the current level of a type can be claimed. An id from a lower level, such as a request
    // sent twice, fails here because Claim has already moved the level on.
    Require(mission != missions.end() && StateOf(club, mission->MISSION_TYPE).level == mission->MISSION_LV &&
                CanClaim(club, &*mission),
            NotPossible);
    const auto* next = Claim(club, *mission);
    request.reply["missionId"] = id;
    request.reply["dailyMissionPoint"] = club.missions.daily.points;
    request.reply["lvup"] = next != nullptr;
    if (next) request.reply["newTable"] = DailyRow(club, *next);
}

void GainAllDaily(Request& request) {
    Club& club = request.club;
    // Taken before the claims, so that the differences at the end cover the rewards of all types
    // together.
    const int64_t dollars = Held(club, Dollar), gems = Held(club, Gem);
    for (int type = 1; type <= int(club.missions.daily.missions.size()); ++type) {
        // Looks the mission up anew at each call, since Claim changes the level. The loop ends
        // because each claim either raises the level or sets done, and CanClaim refuses a type
        // that is done or a level not yet reached.
        const auto current = [&] { return FindDaily(type, StateOf(club, type).level); };
        while (CanClaim(club, current())) Claim(club, *current());
    }
    request.reply["info"] = DailyMissionsOf(club);
    request.reply["gem"] = Held(club, Dollar) - dollars;  // clients expect these names
    request.reply["gold"] = Held(club, Gem) - gems;
}

void GetDailyChest(Request& request) {
    Daily& daily = request.club.missions.daily;
    // The points stay after the chest is opened, so the flag alone keeps it from being opened
    // twice before the next reset.
    Require(!daily.chest && daily.points >= data.missionsDaily.needed, NotPossible);
    daily.chest = true;
    OpenHat(request, data.missionsDaily.chest);
}

void GetGuide(Request& request) { request.reply = GuideMissionOf(request.club); }

void GainGuide(Request& request) {
    Missions& missions = request.club.missions;
    Require(missions.guide < int(data.missionsGuide.size()), NotFound);
    // Refers to the shared table, not to the club, so it can still be read after missions.guide
    // has moved on.
    const GuideMission& mission = data.missionsGuide[missions.guide];
    // The client must name the current mission. When the answer got lost and it asks again with
    // the old id, guide already points to the next one and nothing is paid twice.
    Require(mission.ID == request.form.Int("missionId"), NotFound);
    Require(CanClaim(request.club, mission), NotPossible);
    Give(request.club, {mission.REWARD_TYPE, 0, mission.REWARD_NUM}, Amount::Announced);
    ++missions.guide;
    // Both have to be cleared, as CounterOf takes the larger one. Otherwise seven improvements for
    // a target of 5 would also count for a later mission of the same type.
    missions.guideCounter = missions.improved.at(mission.MISSION_TYPE) = 0;
    // After the last mission the reply has no "table".
    if (missions.guide < int(data.missionsGuide.size())) request.reply["table"] = GuideMissionOf(request.club);
}

// The counters are indexed by the type of the mission without a check, so the types in the table
// must fit the span. The last column is 0 or 1, since GainMission takes no id twice.
JsonBuilder MissionRows(const Club& club, const std::vector<Mission>& missions, std::span<const int> counters,
                        const std::vector<int>& taken) {
    return Rows(missions, [&](const Mission& mission) {
        return Row(mission.id, mission.type, mission.target, mission.rewardType,
                   Announced(club, mission.rewardType, mission.rewardNum), mission.rewardParam, counters[mission.type],
                   std::ranges::count(taken, mission.id));
    });
}

void GainMission(Request& request, const std::vector<Mission>& missions, std::span<const int> counters,
                 std::vector<int>& taken) {
    const int id = request.form.Int("missionId");
    const auto mission = std::ranges::find(missions, id, &Mission::id);
    // Missions of one type share a counter and can be taken in any order. With a counter of 7, the
    // one with target 5 can be taken and the one with target 10 can't.
    Require(mission != missions.end() && counters[mission->type] >= mission->target && !std::ranges::count(taken, id),
            NotPossible);
    taken.push_back(id);
    Hand(request, {mission->rewardType, mission->rewardParam, mission->rewardNum});
    request.reply["missionId"] = id;
}

const std::vector<Mission>& LeagueMissionsOf(int league) {
    // Lets the function return a reference even for a league without missions. Such a league shows
    // an empty list, and any claim in it fails as NotPossible.
    static const std::vector<Mission> none;
    const auto found = std::ranges::find(data.missionsLeague, league, &LeagueMissions::league);
    return found == data.missionsLeague.end() ? none : found->missions;
}

void GetLeague(Request& request) {
    const Club& club = request.club;
    request.reply["list"] =
        MissionRows(club, LeagueMissionsOf(club.season.league), club.missions.league, club.missions.leagueTaken);
}

void GainLeague(Request& request) {
    Missions& missions = request.club.missions;
    GainMission(request, LeagueMissionsOf(request.club.season.league), missions.league, missions.leagueTaken);
}

/// Sends what has been earned by missions, but not taken.
void SendLeft(Club& club, const std::vector<Mission>& missions, std::span<const int> counters,
              const std::vector<int>& taken) {
    // Leaves the counters and the taken ids as they are. The caller must reset them afterwards, or
    // a second call would post the same rewards again.
    std::vector<Gift> left;
    for (const Mission& mission : missions) {
        if (counters[mission.type] >= mission.target && !std::ranges::count(taken, mission.id))
            left.push_back({mission.rewardType, mission.rewardParam, mission.rewardNum});
    }
    SendLeftovers(club, "missions", left);
}

// The end is a midnight and no longer belongs to the period. An end that was never set lies in the
// past, so this is false before the missions begin, too.
bool HasSpecial(const Club& club) { return Moment::OfDay(club.day) < club.missions.specialEnd; }

void GetSpecial(Request& request) {
    Club& club = request.club;
    constexpr int firstLogin = 3, days = 5;
    // The special missions begin when the client asks for them, from the third login day on, and
    // only if no end was ever set. Begun on day 100, they end at the midnight that starts day 105,
    // so days 100 to 104 count.
    if (club.loginDay >= firstLogin && club.missions.specialEnd == Moment())
        club.missions.specialEnd = Moment::OfDay(club.day + days);
    request.reply["time"] = HasSpecial(club) ? club.missions.specialEnd.Text() : "";
    if (HasSpecial(club)) {
        request.reply["list"] =
            MissionRows(club, data.missionsSpecial, club.missions.special, club.missions.specialTaken);
    }
}

void GainSpecial(Request& request) {
    Missions& missions = request.club.missions;
    // After the end nothing can be taken here; EndSpecialMissions posts what is left.
    Require(HasSpecial(request.club), NotPossible);
    GainMission(request, data.missionsSpecial, missions.special, missions.specialTaken);
}

// Badges of the type Default need no deeds: they count as 1, which is enough for a target of 1.
int CounterOf(const Club& club, const Badge& badge) {
    const bool welcome = badge.missionType == VX::Data::BadgeMissionType::Default;
    return welcome ? 1 : club.missions.badges[badge.missionType];
}

void GetBadges(Request& request) {
    request.reply["list"] =
        Rows(data.badges, [&](const Badge& badge) { return Row(badge, CounterOf(request.club, badge)); });
}

// Badge ids are places in the table, counted from 1. The range has to be checked before the id is
// used as an index.
void RequireBadge(const Club& club, int id) {
    Require(id >= 1 && id <= int(data.badges.size()), NotFound);
    const Badge& badge = data.badges[id - 1];
    Require(CounterOf(club, badge) >= badge.target, NotPossible);
}

void ShowBadge(Request& request) {
    auto& shown = request.club.missions.shown;
    const int id = request.form.Int("id");
    // A 0 marks a free place. When there is none, the request fails and the client has to hide a
    // badge first.
    const auto place = std::ranges::find(shown, 0);
    RequireBadge(request.club, id);
    Require(place != shown.end(), NotPossible);
    *place = id;
    request.reply["badgeId"] = id;
}

void HideBadge(Request& request) {
    const int id = request.form.Int("id");
    // An id that isn't shown changes nothing and is still answered as a success.
    std::ranges::replace(request.club.missions.shown, id, 0);
    request.reply["badgeId"] = id;
}

void ShowBadges(Request& request) {
    const std::vector<int> ids = request.form.Ints("ids");
    // The list replaces all places. If ids 4 and 7 come, they take the first two places and the
    // others become 0; ids beyond the last place are ignored.
    for (size_t place = 0; place < request.club.missions.shown.size(); ++place) {
        const int id = place < ids.size() ? ids[place] : 0;
        if (id) RequireBadge(request.club, id);
        request.club.missions.shown[place] = id;
        request.reply["badge" + std::to_string(place + 1)] = id;
    }
}

constexpr Operation operations[] = {
    {"/Mission/getDailyMission", Asks::Queue, GetDaily},
    {"/Mission/gainDailyMissionReward", Asks::Queue, GainDaily},
    {"/Mission/gainAllDailyMissionReward", Asks::Queue, GainAllDaily},
    {"/Mission/getDailyMissionPointReward", Asks::Queue, GetDailyChest},
    {"/mission_guide/getGuideMission", Asks::Queue, GetGuide},
    {"/mission_guide/gainGuideMissionReward", Asks::Queue, GainGuide},
    {"/mission/getLeagueMission", Asks::Queue, GetLeague},
    {"/mission/gainLeagueMissionReward", Asks::Queue, GainLeague},
    {"/mission/getSpecialMission", Asks::Queue, GetSpecial},
    {"/mission/gainSpecialMissionReward", Asks::Queue, GainSpecial},
    {"/badge/info", Asks::Queue, GetBadges},
    {"/badge/updateBadge", Asks::Queue, ShowBadge},
    {"/badge/uncheckBadge", Asks::Queue, HideBadge},
    {"/badge/updateBadges", Asks::Queue, ShowBadges},
};

}  // namespace

const Operations missionOperations = operations;

// The counters don't stop at their targets. The league, special and badge numbers of a deed go to
// at() without a test for 0, so they must name existing slots even if no mission uses them.
void Count(Club& club, const Deed& deed, int times) {
    Missions& missions = club.missions;
    if (deed.daily) StateOf(club, deed.daily).counter += times;
    // Only the current guide mission is counted here; the same deed done before its mission came
    // up leaves no trace in guideCounter.
    if (missions.guide < int(data.missionsGuide.size()) &&
        data.missionsGuide[missions.guide].MISSION_TYPE == deed.guide) {
        missions.guideCounter += times;
    }
    // Improvements are kept for each type even if their mission is still to come, and CounterOf
    // reads them then.
    if (VX::Data::IsImprovement(deed.guide)) missions.improved.at(deed.guide) += times;
    // Each type is listed once. A missing list isn't created here, since its absence is what tells
    // CanClaim to believe the client.
    if (missions.once && VX::Data::IsOneTimeMission(deed.guide) && !std::ranges::count(*missions.once, deed.guide))
        missions.once->push_back(deed.guide);
    missions.league.at(deed.league) += times;
    if (HasSpecial(club)) missions.special.at(deed.special) += times;
    missions.badges.at(deed.badge) += times;
}

void NewDailyMissions(Club& club) {
    Daily& daily = club.missions.daily;
    std::vector<Gift> left;
    for (int type = 1; type <= int(daily.missions.size()); ++type) {
        // A copy, bound in the order of the fields in Daily::State: level, counter, done.
        // Reordering those fields would break this line silently.
        const auto [first, counter, done] = StateOf(club, type);
        // Walks up from the current level as Claim would do. With level 2, a counter of 10 and
        // NUMs of 5, 10 and 20, it posts level 2 and stops at level 3.
        for (int level = first; !done; ++level) {
            const auto* mission = FindDaily(type, level);
            if (!mission || counter < mission->NUM) break;
            left.push_back({mission->REWARD_TYPE, 0, mission->REWARD_NUM});
            // No cap is needed, as the points are only compared with the limit below and then
            // discarded.
            daily.points += mission->POINT;
        }
    }
    // Comes after the loop because the points of the missions just posted may be what earns the
    // chest.
    if (!daily.chest && daily.points >= data.missionsDaily.needed) left.push_back({Hat, data.missionsDaily.chest, 1});
    SendLeftovers(club, "missions", left);
    daily = {};
}

// Must run while club.season.league still names the old league: the missions are looked up by it,
// and the counters belong to them.
void NewLeagueMissions(Club& club) {
    Missions& missions = club.missions;
    SendLeft(club, LeagueMissionsOf(club.season.league), missions.league, missions.leagueTaken);
    missions.league = {};
    missions.leagueTaken.clear();
}

void EndSpecialMissions(Club& club) {
    Missions& missions = club.missions;
    // The end date stays set, so GetSpecial never starts these missions a second time. With the
    // counters cleared, and no longer raised by Count after the end, a further call finds no
    // target above 0 reached.
    if (HasSpecial(club)) return;
    SendLeft(club, data.missionsSpecial, missions.special, missions.specialTaken);
    missions.special = {};
}

JsonBuilder DailyMissionsOf(const Club& club) {
    const Daily& daily = club.missions.daily;
    JsonBuilder reply;
    std::vector<JsonBuilder> list;
    for (int type = 1; type <= int(daily.missions.size()); ++type) {
        // A type without a mission at its level is left out of the list.
        if (const auto* mission = FindDaily(type, StateOf(club, type).level)) list.push_back(DailyRow(club, *mission));
    }
    reply["list"] = list;
    reply["dailyMissionPoint"] = daily.points;
    reply["dailyMissionPointRewardBoxId"] = data.missionsDaily.chest;
    reply["dailyMissionPointRewardNeeded"] = data.missionsDaily.needed;
    reply["dailyMissionPointRewardGet"] = int(daily.chest);
    // Despite its name this is a point in time, the next midnight, and not a span.
    reply["remainTime"] = Moment::OfDay(club.day + 1).Text();
    return reply;
}

JsonBuilder GuideMissionOf(const Club& club) {
    JsonBuilder reply;
    if (club.missions.guide >= int(data.missionsGuide.size())) {
        reply["done"] = 1;
        return reply;
    }
    const GuideMission& mission = data.missionsGuide[club.missions.guide];
    reply = WriteJson(mission);
    reply["REWARD_NUM"] = Announced(club, mission.REWARD_TYPE, mission.REWARD_NUM);
    reply["counter"] = CounterOf(club, mission);
    return reply;
}
