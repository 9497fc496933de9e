#include "game/court_player/Bearing.h"

#include "engine/core/Loop.h"
#include "game/court_player/Rest.h"

namespace {

constexpr glm::vec3 right(1, 0, 0), up(0, 1, 0), ahead(0, 0, 1);

/// A number between 0 and 1 for one trait of the man, independent of his other traits.
float Trait(float own, float which) { return glm::fract(own * which); }

}  // namespace

Bearing::Bearing() {
    static float last = 0;  // steps of the golden section: no two men are alike
    own = last = glm::fract(last + 0.618f);
}

void Bearing::Take(Skeleton& bones, const glm::vec3& push, float spin, const glm::vec3& ball, bool free, bool waits,
                   bool ready, float seconds) {
    constexpr float share = 0.028f, farthest = 0.2f;                           // radians, for each unit a second
    constexpr float leads = 0.05f, twists = 0.4f;                              // the same for each radian a second
    constexpr float behind = 2.2f, some = 0.45f, most = 0.6f, quickness = 12;  // of the way to the ball
    constexpr float eases = 4;                                                 // a second
    static const int spine = bones.Find("spine"), leftArm = bones.Find("upperarm.L"),
                     rightArm = bones.Find("upperarm.R"), leftForearm = bones.Find("forearm.L"),
                     rightForearm = bones.Find("forearm.R");
    easy = glm::mix(free ? 1.f : 0.f, easy, std::exp(-eases * seconds));
    rests = glm::mix(waits ? 1.f : 0.f, rests, std::exp(-eases * seconds));
    hands = glm::mix(ready ? 1.f : 0.f, hands, std::exp(-eases * seconds));

    const glm::mat4 toBody = glm::inverse(bones.object().WorldMatrix());
    const glm::vec3 there = toBody * glm::vec4(ball, 1), way = glm::mat3(toBody) * push;
    const float round = std::atan2(there.x, there.z);
    const float wanted = free && std::abs(round) < behind ? std::clamp(round * some, -most, most) : 0;
    float off = follows - wanted;
    Rest(off, turns, quickness, seconds);
    follows = wanted + off;

    // Several waves that never meet again look like no wave at all.
    const float time = float(Clock::now) * (0.8f + 0.4f * own) + 100 * own;
    const float side = rests * (0.17f * std::sin(1.9f * time) + 0.08f * std::sin(3.3f * time));
    const float sinks = rests * (0.05f + 0.06f * Trait(own, 5) + 0.05f * std::sin(4.1f * time));
    bones.Places()[0].place += glm::vec3(side, -sinks, rests * 0.1f * std::sin(1.3f * time));

    const float much = glm::length(way);
    glm::quat chest = glm::angleAxis(follows + easy * std::clamp(leads * spin, -twists, twists), up) *
                      glm::angleAxis(easy * 0.16f * (Trait(own, 7) - 0.5f), right) * glm::angleAxis(0.5f * side, ahead);
    if (much > 0.1f)
        chest = glm::angleAxis(std::min(much * share, farthest), glm::normalize(glm::cross(up, way))) * chest;
    bones.Turn(spine, chest);
    // His arms only move away from his body.
    const float arms = easy * 0.2f * Trait(own, 11) + rests * 0.08f * (1 + std::sin(2.7f * time));
    bones.Turn(leftArm, glm::angleAxis(-arms, ahead));
    bones.Turn(rightArm, glm::angleAxis(arms, ahead));
    const float raised = hands * (0.7f + 0.5f * Trait(own, 13)), sways = hands * 0.12f * std::sin(2.3f * time);
    bones.Turn(leftForearm, glm::angleAxis(-raised - sways, right));
    bones.Turn(rightForearm, glm::angleAxis(-raised + sways, right));
    bones.Moved();
}
