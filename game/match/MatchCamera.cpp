#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/match/Ball.h"
#include "game/match/PosetionManager.h"

/// Stands on a match's camera and goes along with the ball, as near as ball and basket allow. Its parent is where the
/// play wants the camera: the whole play can be seen from there.
class MatchCamera : public Component {
    void LateFrame() override {
        const PosetionManager* match = Find<PosetionManager>();
        const Object* hoop = match ? match->GetTargetHoop() : nullptr;
        if (!hoop || !match->stagePosetion.ball) return;
        const Object& play = *object().Parent();
        const glm::vec3 eye = play.WorldPosition(), along = play.Forward(),
                        ball = match->stagePosetion.ball->object().WorldPosition();
        const float far = eye.y / -along.y;  // to the floor
        const float side = hoop->WorldPosition().x > 0 ? 1.f : -1.f;

        // How much of the court's length has to be seen, and what of it the play's own camera would see.
        const auto [from, to] = std::minmax({ball.x - 4.5f * side, std::max(ball.x * side + 3, behindBoard) * side});
        const float whole = far * std::tan(glm::radians(Get<Camera>()->view) / 2) * 9 / 16;
        const float half = std::clamp((to - from) / 2, nearest, whole);
        const float middle = std::clamp((from + to) / 2, eye.x - (whole - half), eye.x + (whole - half));

        const glm::vec3 place = glm::vec3(middle, 0, depth + 0.3f * ball.z) - along * (far * half / whole);
        if (std::exchange(seenFrom, eye) != eye) {  // another play
            now = place;
            speed = glm::vec3(0);
        }
        constexpr float haste = 2.6f;
        speed += (haste * haste * (place - now) - 2 * haste * speed) * Clock::delta;
        now += speed * Clock::delta;
        object().SetWorldPosition(now);
    }

    float behindBoard = 23.4f, nearest = 6.8f;
    float depth = -0.5f;  // where the middle of the view meets the floor, as long as the ball is in the middle
    glm::vec3 seenFrom{0}, now{0}, speed{0};

    NAMES(MatchCamera, behindBoard, nearest, depth)
};
