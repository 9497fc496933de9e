// What all ten men do while the match waits for the user: one side has the ball, and the other one guards it.

#include "engine/core/Loop.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Player.h"
#include "game/court_player/PlayInfo.h"
#include "game/court_player/Stance.h"
#include "game/match/IngameInfo.h"
#include "game/match/StagePosetion.h"

using enum PlayerActionTypes;

namespace {

using Places = std::array<glm::vec3, 5>;

/// Where the attackers wait, as the viewer sees them if they attack to the right: three in front and two behind. Beside
/// each of them, nearer to the basket, stands the man who guards him.
constexpr Places spots{{{-4.7f, 0, -3.4f}, {-1.2f, 0, -5.2f}, {2.6f, 0, -3.2f}, {-3.9f, 0, 4.2f}, {1.8f, 0, 4.8f}}};
constexpr glm::vec3 guards{2, 0, 0.9f};

/// Now and then an attacker takes a few steps, and the man who guards him follows.
glm::vec3 Strolls(size_t spot) {
    constexpr double stays = 6;
    const float way = 2.4f * float(std::floor(Clock::now / stays + 0.38 * double(spot)));
    return glm::vec3(std::sin(way), 0, std::cos(way)) * 0.8f;
}

/// Puts the men into the order of their places. Together they walk as little as possible, so nobody crosses another's
/// way.
void SharePlaces(std::vector<Ref<Player>>& men, const Places& places) {
    constexpr float rounding = 0.01f;
    const auto way = [&](size_t man, size_t place) {
        const glm::vec3 off = OnFloor(places[place] - men[man]->object().Position());
        return glm::dot(off, off);
    };
    // Men who stand there already are in order, and stay if nobody gains by a change.
    for (size_t spot = 0; spot < men.size(); spot++) {
        const auto away = [&](const Ref<Player>& man) { return glm::distance(man->object().Position(), places[spot]); };
        std::swap(men[spot], *std::ranges::min_element(men.begin() + std::ptrdiff_t(spot), men.end(), {}, away));
    }
    for (bool changed = true; std::exchange(changed, false);)
        for (size_t one = 0; one < men.size(); one++)
            for (size_t other = 0; other < one; other++) {
                if (way(one, other) + way(other, one) > way(one, one) + way(other, other) - rounding) continue;
                std::swap(men[one], men[other]);
                changed = true;
            }
}

/// He bounces the ball for a while, and holds it for a while.
void PassTime(Player& holder) {
    constexpr float bounces = 5 * 1.133f;
    const bool rests = holder.script.prevAction == stand && holder.animator->Progress() < 0.4f;
    if (rests || holder.script.prevAction == dribble_stand) return;
    holder.script.PlayAction(dribble_stand, bounces);
    holder.script.Surely(bounces, [&holder] { holder.script.PlayAction(stand, 1); });
}

}  // namespace

void StagePosetion::StandBy() {
    if (winner) return RestInBreak();
    if (!ball) return;
    constexpr float farthest = 18.3f, beyond = 2.5f;
    const bool begins = !gathered;  // some of them are on their way back
    if (begins) gathered = {std::clamp(ball->object().WorldPosition().x, -farthest, farthest), 0, beyond};
    // Whoever has defended attacks next, unless the others have kept the ball.
    const Player* holder = Holder();
    const bool again = holder && Attacks(*holder);
    const float ahead = float(again ? side : -side);
    std::vector<Ref<Player>> attackers = (again ? offense : defense).front()->playInfo->players,
                             defenders = (again ? defense : offense).front()->playInfo->players;
    Places attack, defence;
    for (size_t n = 0; n < spots.size(); n++) {
        const glm::vec3 toBasket(ahead, 1, 1);
        attack[n] = *gathered + toBasket * (spots[n] + Strolls(n));
        defence[n] = attack[n] + toBasket * guards;
    }
    SharePlaces(attackers, attack);
    SharePlaces(defenders, defence);
    const glm::vec3 toBall = ball->object().WorldPosition();
    constexpr std::array free{"ready", "stand", "stand_swing_arm", "stand", "ready"};
    for (size_t n = 0; n < spots.size(); n++) {
        WaitAt(*attackers[n], attack[n], toBall, free[n], begins);
        WaitAt(*defenders[n], defence[n], attack[n], "stand_low", begins);
    }
}

void StagePosetion::WaitAt(Player& man, const glm::vec3& place, const glm::vec3& sees, const char* stance,
                           bool begins) const {
    constexpr float step = 1, withBall = 1.8f, near = 3, slow = 2.4f, fast = 5.5f;
    const float far = glm::distance(OnFloor(man.object().Position()), place);
    const PlayerActionTypes now = man.script.prevAction;
    const bool walks = (now == jogging_02 || now == walk_back) && man.body.RunsOn();
    if (!man.object().Active() || (walks && !begins) || Lies(man)) return;
    if (far > (man.ball && !begins ? withBall : step)) {
        man.script.CancelActions();
        const PlayerActionTypes pace = far < near ? walk_back : jogging_02;
        return man.script.PlayAction(pace, far / (far < near ? slow : fast), ActionTarget{Place(place)});
    }
    if (man.ball) return PassTime(man);
    if (now == stand && man.animator->State() == stance) return;
    if (now != stand) man.script.CancelActions();
    man.moves.LookAt(sees);
    man.script.WaitAs(stance);
}

void StagePosetion::RestInBreak() const {
    for (const Ref<Player>& man : Match().me.GetPlayers())
        if (man != winner && man->object().Active() && !Stance::IsFine(*man)) man->script.WaitAs(Stance::Next(*man));
}
