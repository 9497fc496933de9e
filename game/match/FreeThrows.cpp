// Everybody goes to the free-throw line, and the thrower gets the ball.

#include <numeric>

#include "engine/core/Loop.h"
#include "game/core/Chance.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Player.h"
#include "game/court_player/Stance.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match/StagePosetion.h"

using enum PlayerActionTypes;

bool StagePosetion::IsAtTheLine() const {
    return brief && (linedUp || manager.freeThrowCount + 1 < manager.freeThrows);
}

namespace {

/// Where the man stands once the play has begun.
ActionTarget FirstPlace(const Posetion::Man& man) {
    const bool moves = !man.actionList.empty() && man.actionList.front().target;
    return moves ? *man.actionList.front().target : ActionTarget{man.position};
}

/// Of all ways to deal these places, takes the one in which the men have the least to go, so that nobody crosses
/// another's way. The first `keep` men keep their places.
std::vector<Ref<Player>> DealPlaces(const std::vector<Ref<Player>>& men, const std::array<Posetion::Man, 5>& written,
                                    size_t keep) {
    std::vector<Ref<Player>> dealt = men;
    std::vector<size_t> order(std::min(men.size(), written.size()));
    std::iota(order.begin(), order.end(), 0);
    float least = 1e9f;
    do {
        float ways = 0;
        for (size_t n = 0; n < order.size(); n++) {
            const glm::vec3 way = Player::PlaceOf(FirstPlace(written[n])) - men[order[n]]->object().Position();
            ways += way.x * way.x + way.z * way.z;
        }
        if (ways >= least) continue;
        least = ways;
        for (size_t n = 0; n < order.size(); n++) dealt[n] = men[order[n]];
    } while (std::next_permutation(order.begin() + std::ptrdiff_t(keep), order.end()));
    return dealt;
}

}  // namespace

float StagePosetion::LineUp(const Posetion& throws, Player& thrower) {
    constexpr float getsUp = 1, cheers = 0.8f, lands = 0.3f;       // before they set off
    constexpr float slow = 3, fast = 4.5f, near = 4, step = 0.5f;  // how they go, and those who are near
    constexpr float longest = 3.2f, passes = 0.9f;
    linedUp = true;
    AimCamera(throws, true);
    std::vector<Ref<Player>> attackers = Attackers(Match(), manager.IsPlayerTurn());
    BringToFront(attackers, &thrower);
    const glm::vec3 line = Place(throws.teamLeft.front().position), hoop = GetTargetHoop()->WorldPosition();
    const float caught = std::max(float(rebounded - Clock::now), 0.f) + lands;
    float seconds = rebounders.empty() ? 0 : caught + passes;
    const auto go = [&](const std::vector<Ref<Player>>& men, const std::array<Posetion::Man, 5>& written) {
        for (size_t n = 0; n < std::min(men.size(), written.size()); n++) {
            Player& man = *men[n];
            const ActionTarget goal = FirstPlace(written[n]);
            const glm::vec3 place = Player::PlaceOf(goal);
            const bool lies = Lies(man), catches = std::ranges::count(rebounders, &man) > 0;
            const float begins = lies ? getsUp : catches ? caught : kuUtil::Random(0.1f, 0.4f) + (scorer ? cheers : 0);
            // A man who was left behind on a fast break comes from the edge of the picture.
            glm::vec3 stands = OnFloor(man.object().Position());
            const float reach = fast * (longest - begins);
            if (!IsSeen(stands) && glm::distance(stands, place) > reach) {
                while (!IsSeen(stands) && glm::distance(stands, place) > reach)
                    stands += glm::normalize(place - stands) * step;
                man.object().SetWorldPosition(stands);
                man.body.Settle();
            }
            const float far = glm::distance(stands, place), pace = far < near ? slow : fast;
            const float walks = std::min(std::max(far / pace, 0.3f), longest - begins);
            man.script.Surely(begins, [=, &man] {
                man.script.CancelActions();
                man.script.PlayAction(pace == slow ? walk_forward : jogging_02, walks, goal);
            });
            man.script.Surely(begins + walks, [=, &man, throws = &man == &thrower] {
                man.script.PlayAction(stand, 0.5f);
                if (!throws) man.script.WaitAs(Stance::Next(man));
                man.moves.LookAt(throws ? hoop : line);
            });
            seconds = std::max(seconds, begins + walks);
        }
    };
    atLine = {DealPlaces(attackers, throws.teamLeft, 1), DealPlaces(defense, throws.teamRight, 0)};
    go(atLine[0], throws.teamLeft);
    go(atLine[1], throws.teamRight);
    thrower.script.Surely(seconds - passes, [=, this, &thrower] { PassToTheLine(thrower, passes); });
    return seconds;
}

std::optional<glm::vec3> StagePosetion::LineAhead() const {
    if (!linedUp || manager.IsFreeThrow()) return {};
    return Place(PosetionList::Get().posetionFreeThrow.teamLeft.front().position);
}

void StagePosetion::PassToTheLine(Player& thrower, float seconds) const {
    Player* holder = Holder();
    if (holder == &thrower) return;
    if (!holder) {
        const auto away = [&](const Ref<Player>& man) {
            const bool can = man != &thrower && !Lies(*man);
            return can ? glm::distance(man->object().Position(), ball->object().WorldPosition()) : 1e3f;
        };
        holder = std::ranges::min_element(defense, {}, away)->Get();
    }
    holder->ball = nullptr;
    thrower.ball = ball;
    thrower.hands.RunOntoPass(holder, seconds);
    thrower.body.arms.Await(seconds);
    holder->script.PlayAction(pass_twohands_fake, seconds, ActionTarget{Place(thrower.object().Position())});
}

void StagePosetion::PassToNearest(const Player& holder, float seconds) const {
    const auto away = [&](const Ref<Player>& man) {
        return Lies(*man) ? 1e3f : glm::distance(man->object().Position(), holder.object().Position());
    };
    PassToTheLine(**std::ranges::min_element(defense, {}, away), seconds);
}

void StagePosetion::PassBack(float seconds) const {
    shotPlayer->ball = ball;
    shotPlayer->hands.RunOntoPass(nullptr, seconds);
    shotPlayer->body.arms.Await(seconds);
}

/// A free throw is shown from the moment when the ball is about to leave the thrower's hands. The other men are already
/// where they were going.
void StagePosetion::ToTheRelease(Player& man) {
    // Seconds in which the thrower has also bounced the ball. After the first throw the user knows who stands there.
    const bool first = manager.freeThrowCount + 1 >= manager.freeThrows;
    const float aimed = !first ? 1.5f : linedUp ? 1.1f : 1.3f;
    std::vector<PlayerAction>& actions = man.script.actionList;
    if (&man == shotPlayer.Get()) {
        std::erase_if(actions, [](const PlayerAction& one) { return !IsShot(one.action); });
        return man.script.InitActions(aimed);
    }
    if (!actions.empty() && actions.front().target) {
        man.object().SetWorldPosition(Player::PlaceOf(*actions.front().target));
        man.moves.FaceAtOnce(ball->object().WorldPosition());
        actions.erase(actions.begin());
    }
    IsAtTheLine() ? man.script.GoOn() : man.script.InitActions();
}
