/*
 * Moves the arms away from the clip's pose to meet a ball, carry it or cheer. Await and Rejoice
 * set the times, and Reach does the work once his clip has moved him: it raises the arms first,
 * then finds `goal`, where the right hand should be, and `part`, how much of the way it has gone.
 * The left hand joins as far as `both` and the clip allow. Both offsets pass through Way::Go,
 * which spreads sudden changes over several frames, before Limb::Reach bends the arms.
 */
#include "game/court_player/Grasp.h"

#include "engine/core/Loop.h"
#include "game/court_player/Rest.h"

namespace {

// Relative to his body, in the court's units
constexpr float chin = 2.9f, farthest = 1.2f;
constexpr glm::vec3 carried{0.22f, 2.1f, 0.65f}, elbow{0.85f, -0.5f, -0.15f};
constexpr glm::vec3 shown{0.2f, 2.3f, 0.8f},
    apart{-0.3f, 0, 0};  // where he wants a pass; where his left hand is from there

/// Where he can hold a ball that is there: always in front of his body. For a ball behind him he has to turn round
/// first.
glm::vec3 Before(const glm::vec3& ball) {
    // A low ball must be 0.65 in front of him, one above the chin only 0.4; at a height of 2.9 it
    // is 0.525.
    const float high = glm::smoothstep(chin - 0.4f, chin + 0.4f, ball.y);
    return {std::clamp(ball.x, 0.f, 0.9f), ball.y, std::max(ball.z, glm::mix(0.65f, 0.4f, high))};
}

/// Moves a wrist so far, but round his trunk and not through it, however he leans.
glm::vec3 Round(const Skeleton& bones, int wrist, const glm::vec3& by) {
    constexpr float broad = 0.45f;
    static const int neck = bones.Find("neck");
    const glm::vec3 hips = bones.Pose()[0][3], trunk = glm::vec3(bones.Pose()[size_t(neck)][3]) - hips;
    const glm::vec3 from = bones.Pose()[size_t(wrist)][3], place = from + by;
    // The nearest point between hips and neck, as a part of the trunk's length.
    const float high = std::clamp(glm::dot(place - hips, trunk) / glm::dot(trunk, trunk), 0.f, 1.f);
    const glm::vec3 off = place - hips - trunk * high;
    const float away = glm::length(off);
    // A place 0.3 from the trunk's middle line is pushed out to 0.45. On the line itself there is
    // no direction to push in.
    return away > broad || away < 0.01f ? by : by + off * (broad / away - 1);
}

/// Takes the left hand so much of the way from one place to another, past his left side and never round his back.
glm::vec3 Past(const glm::vec3& from, const glm::vec3& to, float part) {
    const auto angle = [](const glm::vec3& place) {
        const float turn = std::atan2(place.x, place.z);
        // Zero is straight ahead, plus is to the right. What is behind on the right counts on from
        // the left: 170 degrees becomes -190, so the way to the front passes -90, his left.
        return turn > glm::half_pi<float>() ? turn - glm::two_pi<float>() : turn;
    };
    const auto away = [](const glm::vec3& place) { return glm::length(glm::vec2(place.x, place.z)); };
    const float now = glm::mix(angle(from), angle(to), part), far = glm::mix(away(from), away(to), part);
    return {far * std::sin(now), glm::mix(from.y, to.y, part), far * std::cos(now)};
}

}  // namespace

void Grasp::Await(float seconds) {
    // Only a new wait starts afresh. While one still runs, another call just moves its end and
    // keeps `lasts` and the measured flight.
    if (meets < Clock::now) {
        seen.reset();
        flies = glm::vec3(0);
        lasts = seconds;
        follows = 0;
    }
    meets = Clock::now + seconds;
}

void Grasp::Rejoice(float seconds) { rejoices = Clock::now + seconds; }

void Grasp::Raise(Skeleton& bones, const Limb& right, const Limb& left, float seconds) {
    constexpr float quickness = 9;
    constexpr glm::vec3 upper{0.75f, 0.75f, 0.15f}, lower{0.2f, 1, 0.05f}, mirrored{-1, 1, 1};  // of the right arm
    raised = glm::mix(rejoices > Clock::now ? 1.f : 0.f, raised, std::exp(-quickness * seconds));
    if (raised < 0.01f) return;
    const auto turn = [&](int bone, int next, const glm::vec3& to) {
        const glm::vec3 is = bones.Pose()[size_t(next)][3] - bones.Pose()[size_t(bone)][3];
        const glm::quat whole(glm::normalize(is), glm::normalize(to));
        bones.Turn(bone, glm::slerp(glm::quat(1, 0, 0, 0), whole, raised));
    };
    turn(right.upper, right.lower, upper);
    turn(left.upper, left.lower, upper * mirrored);
    // The forearms turn from where the upper arms have just taken them, so the pose must be
    // brought up to date in between.
    bones.Moved();
    turn(right.lower, right.end, lower);
    turn(left.lower, left.end, lower * mirrored);
    bones.Moved();
}

void Grasp::Reach(Skeleton& bones, const glm::vec3& right, const glm::vec3& left, const std::optional<glm::vec3>& ball,
                  bool runs, bool holds, float seconds) {
    constexpr float quickness = 14, settles = 22, calm = 30, steady = 15, far = 0.5f;
    static const Limb rightArm{bones.Find("upperarm.R"), bones.Find("forearm.R"), bones.Find("hand.R")},
        leftArm{bones.Find("upperarm.L"), bones.Find("forearm.L"), bones.Find("hand.L")};
    // `raised` still falls gradually, so the arms don't drop at once.
    if (holds) rejoices = -1;
    Raise(bones, rightArm, leftArm, seconds);
    const glm::mat4& world = bones.object().WorldMatrix();
    const glm::mat4 toBody = glm::inverse(world);
    const glm::vec3 hand = toBody * glm::vec4(right, 1);

    const bool carries = runs && holds;
    const float time = float(meets - Clock::now), eases = std::exp(-quickness * seconds);
    // One more frame is granted after the time is up.
    const bool awaits = !holds && time > -seconds;
    if (awaits || carries) both = glm::mix(1.f, both, eases);
    if (awaits) {
        // A ball that bounces moves in steps, which his hands needn't show.
        const glm::vec3 flown = ball && seen ? *ball - *seen : glm::vec3(0);
        // The first speed measured counts in full, later ones are smoothed. A frame that takes no
        // time gives no speed.
        if (seconds > 0)
            flies = glm::mix(flown / seconds, flies, flies == glm::vec3(0) ? 0 : std::exp(-steady * seconds));
        seen = ball;
        follows = glm::mix(flown != glm::vec3(0) ? 1.f : 0.f, follows, eases);
        glm::vec3 meet = shown;
        if (ball) {
            // Reckoned in a straight line at the present speed.
            const glm::vec3 there = *ball + flies * std::max(time, 0.f);
            meet = glm::mix(shown, Before(toBody * glm::vec4(there, 1)), follows);
        }
        // As long as the hand has hardly left the clip's place, the goal can jump without being
        // noticed.
        goal = part < 0.01f ? meet : glm::mix(meet, goal, std::exp(-calm * seconds));
        change = 0;
        part = std::clamp(1 - time / lasts, 0.f, 1.f);
        // Starts and ends gently: 0.75 of the time gives 0.84 of the way. For a goal 2.4 away that
        // is halved, so the hand leaves the clip's place by 1.2 at most.
        part *= part * (3 - 2 * part) * std::min(farthest / std::max(glm::distance(goal, hand), farthest), 1.f);
    } else {
        if (carries) goal = part < 0.01f ? carried : glm::mix(carried, goal, eases);
        const float wanted = carries ? 1 : 0;
        float off = part - wanted;
        Rest(off, change, settles, seconds);
        part = wanted + off;
    }
    // Both are set before the early return, so that they hold for this frame even if the arms are
    // left to the clip.
    reached = glm::vec3(0);
    held = hand;
    if (part < 0.01f) both = 0;
    if (part < 0.01f && rightWay.IsOver() && leftWay.IsOver()) return;
    // Where his clip has the hands they may touch his body.
    const auto clear = [&](const Limb& arm, const glm::vec3& way) {
        // From a `part` of 0.25 on, the way round the trunk counts in full.
        return glm::mix(way, Round(bones, arm.end, way), std::min(4 * part, 1.f));
    };
    const glm::vec3 by = clear(rightArm, (goal - hand) * part);
    // Hands up to 0.5 apart move together; at 0.75 the left goes half as far, and from 1 on it
    // stays.
    const float helps = std::clamp(2 - 2 * glm::distance(left, right), 0.f, 1.f);
    const glm::vec3 other = toBody * glm::vec4(left, 1), beside = Past(other, goal + apart, part) - other;
    const glm::vec3 reaches = rightWay.Go(by, seconds);
    const glm::vec3 joins = leftWay.Go(clear(leftArm, glm::mix(by * helps, beside, both)), seconds);
    const auto out = [](const glm::vec3& way) { return std::min(glm::length(way) / far, 1.f); };
    reached = glm::mat3(world) * rightArm.Reach(bones, reaches, elbow * out(reaches));
    held = hand + glm::mat3(toBody) * reached;
    leftArm.Reach(bones, joins, elbow * glm::vec3(-1, 1, 1) * out(joins));
}

glm::vec3 Grasp::Way::Go(const glm::vec3& to, float seconds) {
    constexpr float fastest = 12, quickness = 20;
    const glm::vec3 step = to - wanted;
    const float far = glm::length(step), most = fastest * seconds;
    // In a frame of 0.02 seconds a hand may go 0.24. Of a jump of 0.96, the other 0.72 goes into
    // `off`, so the sum doesn't jump.
    if (far > most) off -= step * (1 - most / far);
    wanted = to;
    Rest(off, change, quickness, seconds);
    return to + off;
}
