#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/court_player/Player.h"
#include "game/match/Ball.h"
#include "game/match/PosetionManager.h"

namespace {

using enum PlayerActionTypes;

/// Somebody's last action is one of these: from the moment he begins it, and as long as the ball is on its way.
bool Comes(const StagePosetion& stage, PlayerActionTypes after, PlayerActionTypes before) {
    return std::ranges::any_of(stage.offense, [=](const Ref<Player>& man) {
        const PlayerActionTypes last = man->script.prevAction;
        return last > after && last < before && last != shoot_fake;
    });
}

}  // namespace

/// Stands on a match's camera and follows the ball, as near as the basket allows. Its parent is where the play wants
/// the camera, from where one sees all of it: this one never looks beyond that. When the ball goes to the other side,
/// it swings over there, and the men take their new places while nobody sees them.
class MatchCamera : public Component {
    void Shown() override { lost = true; }

    void LateFrame() override {
        const PosetionManager* match = Find<PosetionManager>();
        if (!match || !match->GetTargetHoop() || !match->stagePosetion.ball) return;
        const glm::vec3 hoop = match->GetTargetHoop()->WorldPosition();
        // Where the ball has left the court there is nothing to see, and after a shot the men below the ring are worth
        // more.
        const Player* winner = match->stagePosetion.winner.Get();
        const bool shot = !winner && Comes(match->stagePosetion, ____SHOOT____, ____GET_PASS____);
        const glm::vec3 ball = winner ? winner->object().WorldPosition()
                               : shot && match->IsPosetionEnded()
                                   ? hoop
                                   : glm::clamp(match->stagePosetion.ball->object().WorldPosition(), -court, court);
        const float flies =
            Clock::delta > 0 && !shot && !match->FindBallPlayer() ? (ball.x - ballWas) / Clock::delta : 0;
        ballWas = ball.x;

        glm::vec3 place =
            PlaceFor(ball, hoop, shot, winner || Comes(match->stagePosetion, ____DUNK____, ____GET_PASS____));
        place.x += std::clamp(0.15f * flies, -3.f, 3.f);  // it foresees a long pass
        const bool another = std::exchange(began, match->stagePosetion.began) != match->stagePosetion.began;
        if (std::exchange(lost, false) || (another && !swings && !match->stagePosetion.goesOn)) {
            now = glm::mix(place, ball, 0.38f);  // a cut: first one sees who has the ball, then the others
            speed = glm::vec3(0);
        }
        // When the match is sped up during the jump ball, that moment passes before the ball changes sides. Then it
        // stops swinging, or it would lose the ball.
        constexpr float late = 0.2f;
        const double untilTurn = match->TurnsAt() ? *match->TurnsAt() - Clock::now : swingSeconds;
        swings = untilTurn > -late && untilTurn < swingSeconds;
        constexpr float haste = 3.2f;
        const glm::vec3 away = glm::vec3(hoop.x > 0 ? -swing : swing, 0, 0) - object().Forward() * swingBack;
        constexpr float longestStep = 1 / 60.f;  // in long ones it would swing wider and wider
        for (float left = Clock::delta; left > 0; left -= longestStep) {
            const float step = std::min(left, longestStep);
            speed += (swings ? away : haste * haste * (place - now) - 2 * haste * speed) * step;
            now += speed * step;
        }
        object().SetWorldPosition(now);
    }

    /// From where one sees the ball and what is to come of it.
    glm::vec3 PlaceFor(const glm::vec3& ball, const glm::vec3& hoop, bool shot, bool dunk) {
        const glm::vec3 eye = object().Parent()->WorldPosition(), along = object().Forward();
        const float side = hoop.x > 0 ? 1.f : -1.f;
        // The picture begins behind the ball and ends behind the board, if that isn't too far. It never is for a shot.
        const float begin = ball.x * side - behindBall, high = std::max(ball.y - 5, 0.f);
        const float perUnit = 1 / (std::tan(glm::radians(Get<Camera>()->view) / 2) * 9 / 16);
        const float sight = eye.y / -along.y / perUnit;
        const float most = shot ? std::max(sight, farthest) : farthest;
        const float half = dunk ? dunkFrom : std::clamp((behindBoard - begin) / 2, nearest, most) + 0.25f * high;
        const float spare = std::max(sight - half, 0.f);
        // A play that doesn't get there is where the ball is.
        const bool toBasket = std::abs(hoop.x - eye.x) < sight;
        float middle = toBasket ? side * std::min(begin + half, behindBoard - half) : ball.x;
        if (toBasket) middle = std::clamp(middle, eye.x - spare, eye.x + spare);
        // Near the viewer one sees less of its length.
        const float room = half + std::min(0.2f * ball.z, 0.f) - 2;
        middle = std::clamp(middle, ball.x - room, ball.x + room);
        // From near by, the ring would be above the picture.
        const float up = std::max(0.7f * (ball.y - 2.5f), 0.5f * std::max(farthest - half, 0.f));
        return glm::vec3(middle, up, depth + (ball.z > 0 ? 0.3f : 0.45f) * ball.z) - along * half * perUnit;
    }

    glm::vec3 court{23, 15, 12};
    float behindBall = 3.5f, behindBoard = 24.2f;
    float nearest = 6.8f, farthest = 10.4f, dunkFrom = 5.6f;  // half of what is seen of the court's length
    float depth = 0;  // where the middle of the view meets the floor, as long as the ball is in the middle
    float swing = 55, swingBack = 12;  // how it is pulled to the other side, and back to see more of it
    float swingSeconds = 0.6f;         // before the men come
    float ballWas = 0;
    glm::vec3 now{0}, speed{0};
    bool swings = false;
    bool lost = true;  // while somebody was on another page, the play went on
    double began = 0;  // the play that it sees

    NAMES(MatchCamera, court, behindBall, behindBoard, nearest, farthest, dunkFrom, depth, swing, swingBack,
          swingSeconds)
};
