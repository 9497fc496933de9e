#include "game/match/Huddle.h"

#include "game/core/Chance.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/records/League.h"

namespace {

// Two offences that every league knows: one throws from far away, the other goes to the basket.
constexpr int fromAfar = 2, inside = 3;

constexpr int patience = 3;  // shots until whoever leads is watched

/// Half of its shots are threes.
bool IsFromAfar(int offense) {
    const auto tactic = TacticsOffense::Get(offense);
    return tactic && tactic->SEQ[1] >= 50;
}

}  // namespace

void Huddle::Lead(Player& man) {
    man.playInfo->leader = &man;
    Ask(man);
}

void Huddle::Ask(Player& man) {
    PlayInfo& side = *man.playInfo;
    side.awaited = &man;
    side.owed = {};
    MatchView::Get().UpdateLeader();
}

void Huddle::Count(const Player& shooter, bool called, int points, bool scored) {
    PlayInfo& side = *shooter.playInfo;
    if (called) return;
    if (!side.IsUser()) {
        side.shots.tried++;
        side.shots.threes += points == 3;
        side.shots.made += scored;
        return;
    }
    if (side.leader != &shooter && Manager().stagePosetion.asked != &shooter) return;
    // Only who can choose another leader has to.
    const bool chooses = !side.bAutoSkill && !Player::InClutchTime() && !IngameInfo::IsFirst();
    const int before = side.led.man == &shooter ? side.led.shots : 0;
    side.led = {side.players.at(size_t(shooter.index)), chooses ? before + 1 : 0};
}

bool Huddle::IsWatched(const Player& man) {
    const auto& led = man.playInfo->led;
    return led.man == &man && led.shots >= patience;
}

bool Huddle::IsHot(const Player& man) {
    const auto goals = [](const Player& one) {
        const PlayerInstantRecord& shots = one.instantRecord();
        const bool hits = shots.FGA >= 2 && 4 * shots.FGM >= 3 * shots.FGA && !IsWatched(one);
        return hits ? shots.FGM : 0;
    };
    const std::vector<Ref<Player>>& men = man.playInfo->players;
    const auto best = std::ranges::max_element(men, {}, [&](const Ref<Player>& one) { return goals(*one); });
    return best != men.end() && *best == &man && goals(man) > 0;
}

Player* Huddle::Star(const PlayInfo& side) {
    const auto overall = [](const Ref<Player>& man) { return man->stat().Overall(); };
    const auto best = std::ranges::max_element(side.players, {}, overall);
    return best == side.players.end() ? nullptr : best->Get();
}

void Huddle::Hold(Player& man) { man.playInfo->led = {&man, patience}; }

int Huddle::Share(const Player& man) {
    constexpr int most = 4;
    return (man.IsUser() ? man.playInfo->leader == &man : IsHot(man)) ? most : 1;
}

float Huddle::Bonus(const Player& shooter) {
    constexpr float tenth = 0.1f;
    const PlayInfo& side = *shooter.playInfo;
    if (side.led.man != &shooter) return 0;  // or a tap in each attack would raise the odds
    return IsHot(shooter) ? tenth : IsWatched(shooter) ? -tenth : 0;
}

bool Huddle::TheyGoOn() {
    const QuaterShots& shots = Match().other.shots;
    return 2 * shots.made >= shots.tried;
}

void Huddle::SetTheirAttack(int offense) {
    VX::Data::LeagueOpponentInfo& club = *VX::Data::League.oppInfo;
    Match().other.tacticsOffenseId = offense;
    club.tacticsOffense = TacticsOffense::Get(offense, club.tactic_off_lv);
}

void Huddle::PlanTheirAttack() {
    if (TheyGoOn()) return;
    PlayInfo& other = Match().other;
    SetTheirAttack(IsFromAfar(other.tacticsOffenseId) ? inside : fromAfar);
    for (size_t quater = size_t(IngameInfo::quater); quater < other.posetion.size(); quater++) {
        const int count = int(other.posetion[quater].size()), lost = std::min(DrawPosetionCount().turnovers, count);
        other.posetion[quater] = MakeQuaterList(other.tacticsOffenseId, {count - lost, lost});
    }
}

std::vector<Huddle::Defence> Huddle::Defences() {
    const int theirs = Match().other.tacticsOffenseId;
    const int threes = IsFromAfar(theirs) ? theirs : fromAfar, close = IsFromAfar(theirs) ? inside : theirs;
    std::vector<Defence> open;
    for (const auto& tactic : TacticsDefense::list) {
        const bool used = tactic->KEY == Match().me.tacticsDefenseId;
        const auto isBest = [&](int offense) {
            return std::ranges::none_of(TacticsDefense::list, [&](const auto& another) {
                const auto worth = [=](const TacticsDefense& one) {
                    return std::tuple(one.Bonus(offense), -one.STEMINA_USE, -one.KEY);
                };
                return !another->IsLocked() && worth(*another) > worth(*tactic);
            });
        };
        if (!used && (tactic->IsLocked() || (!isBest(threes) && !isBest(close)))) continue;
        open.push_back({tactic->KEY, tactic->Bonus(threes) > 0, tactic->Bonus(close) > 0});
    }
    return open;
}
