/*
 * Keeps track of whom the user lets lead and which shots he expects from the opponents, and turns
 * both into chances and bonuses. It has no state of its own: everything lies in the PlayInfo of
 * the two sides. Advise and Ask name a man, Count follows his shots afterwards, and IsWatched,
 * IsHot and Form read what has been counted.
 */
#include "game/match/Huddle.h"

#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"

namespace {

constexpr int patience = 3;  // shots until a leader is watched

}  // namespace

// The two flags are set after the calls because Advise sets isAdvised and Ask clears leadsOff.
void Huddle::Lead(Player& man) {
    Advise(man);
    man.playInfo->isAdvised = false;
    Ask(man);
    man.playInfo->leadsOff = true;
}

void Huddle::Advise(Player& man) {
    PlayInfo& side = *man.playInfo;
    side.leader = &man;
    side.isAdvised = true;
    // A snapshot that LedPoints subtracts later, so it has to be taken at the moment he is named.
    side.beforeHeLed = {man.playerPoint, side.point, man.instantRecord().FGA};
}

std::pair<int, int> Huddle::LedPoints() {
    const PlayInfo& me = Match().me;
    if (!me.leader) return {};
    // If he had 4 points and his side 20 when he was named, and they now have 9 and 31, the result
    // is 5 and 11. It stays at zero until he has scored or tried a shot, whatever his teammates do
    // meanwhile.
    const int his = me.leader->playerPoint - me.beforeHeLed.his;
    const bool hasShot = his > 0 || me.leader->instantRecord().FGA > me.beforeHeLed.shots;
    return hasShot ? std::pair(his, me.point - me.beforeHeLed.all) : std::pair(0, 0);
}

void Huddle::Ask(Player& man) {
    PlayInfo& side = *man.playInfo;
    side.awaited = &man;
    side.leadsOff = false;
    side.owed = {};
    MatchView::Get().UpdateLeader();
}

void Huddle::Count(const Player& shooter, bool called, int points, bool scored) {
    PlayInfo& side = *shooter.playInfo;
    // Opponents' shots count only when they are worth what the user guards against; Awaited reads
    // this tally.
    if (!side.IsUser() && points == Match().me.guards) {
        side.shots.tried++;
        side.shots.made += scored;
    }
    if (called || !side.IsUser()) return;
    if (side.leader != &shooter && Manager().stagePosetion.asked != &shooter) return;
    // The leader is watched only while the user can choose another one.
    const bool chooses = !Player::InClutchTime();
    // Another man's streak isn't carried over: his first counted shot gives 1.
    const int before = side.led.man == &shooter ? side.led.shots : 0;
    side.led = {side.players.at(size_t(shooter.index)), chooses ? before + 1 : 0};
}

bool Huddle::CanLead(const Player& man) {
    const bool plays = std::ranges::count(man.playInfo->players, &man, &Ref<Player>::Get) > 0;
    return plays && !IsWatched(man) && man.instantRecord().FGM > 0;
}

bool Huddle::IsWatched(const Player& man) {
    const auto& led = man.playInfo->led;
    return led.man == &man && led.shots >= patience;
}

bool Huddle::IsHot(const Player& man) {
    const auto goals = [](const Player& one) {
        const PlayerInstantRecord& shots = one.instantRecord();
        // At least three shots with three quarters made: 3 of 4 passes as 12 >= 12, 2 of 3 fails
        // as 8 < 9.
        const bool hits = shots.FGA >= 3 && 4 * shots.FGM >= 3 * shots.FGA && !shots.hasMissed && !IsWatched(one);
        return hits ? shots.FGM : 0;
    };
    const std::vector<Ref<Player>>& men = man.playInfo->players;
    const auto best = std::ranges::max_element(men, {}, [&](const Ref<Player>& one) { return goals(*one); });
    // With equal goals the first man in the list wins, so a side has one hot man at most. The last
    // test is needed because a best man is found even when all have zero.
    return best != men.end() && *best == &man && goals(man) > 0;
}

Player* Huddle::Star(const PlayInfo& side) {
    const auto overall = [](const Ref<Player>& man) { return man->stat().Overall(); };
    const auto best = std::ranges::max_element(side.players, {}, overall);
    return best == side.players.end() ? nullptr : best->Get();
}

// Fills the count at once, so he is watched without having taken a shot.
void Huddle::Hold(Player& man) { man.playInfo->led = {&man, patience}; }

Ref<Player> Huddle::Leader(const PlayInfo& side) {
    const bool plays = std::ranges::count(side.players, side.leader) > 0;
    return plays && !side.leader->condition.IsTired() ? side.leader : nullptr;
}

int Huddle::Share(const Player& man) {
    constexpr int most = 4;
    return !man.IsUser() && IsHot(man) ? most : 1;
}

float Huddle::Form(const Player& man) {
    constexpr float hot = 0.1f, forEachShot = 0.05f;
    const auto& led = man.playInfo->led;
    // Being hot goes first. Otherwise two counted shots cost 0.1, and three or more 0.15.
    return IsHot(man) ? hot : led.man == &man ? -forEachShot * float(std::min(led.shots, patience)) : 0;
}

float Huddle::Bonus(const Player& shooter) { return shooter.playInfo->led.man == &shooter ? Form(shooter) : 0; }

void Huddle::Guard(int points) { Match().me.guards = points; }

int Huddle::Awaited() {
    const ShotCount& before = Match().other.shots;
    // One miss among the guarded shots ends the expectation; 0 of 0 still holds it.
    return before.made == before.tried ? Match().me.guards : 0;
}

bool Huddle::IsStopped(const Player& shooter, int points) { return !shooter.IsUser() && points == Awaited(); }

ShotCount Huddle::TheirShots(int points) {
    ShotCount sum;
    for (const Ref<Player>& man : Match().other.GetPlayers()) {
        const PlayerInstantRecord& shots = man->instantRecord();
        // Any value but 3 asks for the rest: 10 shots with 4 threes leave 6.
        sum.tried += points == 3 ? shots.TPA : shots.FGA - shots.TPA;
        sum.made += points == 3 ? shots.TPM : shots.FGM - shots.TPM;
    }
    return sum;
}
