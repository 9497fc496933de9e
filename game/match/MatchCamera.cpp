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
/// the camera, from where one sees all of it: this one never looks beyond that.
class MatchCamera : public Component {
    void LateFrame() override {
        const PosetionManager* match = Find<PosetionManager>();
        const Object* hoop = match ? match->GetTargetHoop() : nullptr;
        if (!hoop || !match->stagePosetion.ball) return;
        const Object& play = *object().Parent();
        const glm::vec3 eye = play.WorldPosition(), along = object().Forward();
        // Where it has left the court there is nothing to see, and after a shot the men below the ring are worth more.
        const bool shot = Comes(match->stagePosetion, ____SHOOT____, ____GET_PASS____);
        const bool dunk = Comes(match->stagePosetion, ____DUNK____, ____GET_PASS____);
        const glm::vec3 ball = shot && match->IsPosetionEnded()
                                   ? hoop->WorldPosition()
                                   : glm::clamp(match->stagePosetion.ball->object().WorldPosition(), -court, court);
        const float side = hoop->WorldPosition().x > 0 ? 1.f : -1.f;

        // The picture begins behind the ball and ends behind the board, if that isn't too far. It never is for a shot.
        const float begin = ball.x * side - behindBall, high = std::max(ball.y - 5, 0.f);
        const float perUnit = 1 / (std::tan(glm::radians(Get<Camera>()->view) / 2) * 9 / 16);
        const float sight = eye.y / -along.y / perUnit;
        const float most = shot ? std::max(sight, farthest) : farthest;
        const float half = dunk ? dunkFrom : std::clamp((behindBoard - begin) / 2, nearest, most) + 0.25f * high;
        const float spare = std::max(sight - half, 0.f);
        // A play that doesn't get there is where the ball is.
        const bool toBasket = std::abs(hoop->WorldPosition().x - eye.x) < sight;
        float middle = toBasket ? side * std::min(begin + half, behindBoard - half) : ball.x;
        if (toBasket) middle = std::clamp(middle, eye.x - spare, eye.x + spare);
        // Near the viewer one sees less of its length.
        const float room = half + std::min(0.2f * ball.z, 0.f) - 2;
        middle = std::clamp(middle, ball.x - room, ball.x + room);

        // From near by, the ring would be above the picture.
        const float up = std::max(0.7f * (ball.y - 2.5f), 0.5f * std::max(farthest - half, 0.f));
        const glm::vec3 place =
            glm::vec3(middle, up, depth + (ball.z > 0 ? 0.3f : 0.45f) * ball.z) - along * half * perUnit;
        if (std::exchange(seenFrom, eye) != eye) {  // another play
            now = place - along * 1.5f;             // after the cut it comes nearer
            speed = glm::vec3(0);
        }
        constexpr float haste = 3.2f;
        speed += (haste * haste * (place - now) - 2 * haste * speed) * Clock::delta;
        now += speed * Clock::delta;
        object().SetWorldPosition(now);
    }

    glm::vec3 court{23, 15, 12};
    float behindBall = 3.5f, behindBoard = 24.2f;
    float nearest = 6.8f, farthest = 10.4f, dunkFrom = 5.6f;  // half of what is seen of the court's length
    float depth = 0;  // where the middle of the view meets the floor, as long as the ball is in the middle
    glm::vec3 seenFrom{0}, now{0}, speed{0};

    NAMES(MatchCamera, court, behindBall, behindBoard, nearest, farthest, dunkFrom, depth)
};
