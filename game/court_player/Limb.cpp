/*
 * Solves a limb of two bones: folding the middle joint sets how far the end is from the root, then
 * a swing at the root points it at the goal. With `out`, the limb also spins about the line from
 * root to goal, which moves the elbow but not the end. All is reckoned from the present pose,
 * which has to be up to date.
 */
#include "game/court_player/Limb.h"

glm::vec3 Limb::Reach(Skeleton& bones, const glm::vec3& by, const glm::vec3& out) const {
    const auto place = [&](int bone) { return glm::vec3(bones.Pose()[size_t(bone)][3]); };
    const glm::vec3 root = place(upper), joint = place(lower), from = place(end), to = from + by;
    const float first = glm::distance(root, joint), second = glm::distance(joint, from);
    const auto possible = [&](float length) {
        // Keeps acos within its range and the limb a little bent: two bones of length 1 reach
        // 1.996 at most.
        return std::clamp(length, std::abs(first - second) + 0.01f, 0.998f * (first + second));
    };
    const auto bend = [&](float length) {
        length = possible(length);
        return std::acos((length * length - first * first - second * second) / (2 * first * second));
    };
    const glm::vec3 axis = glm::cross(joint - root, from - joint);
    // A straight limb has no plane to fold in, so it is left alone.
    if (glm::length(axis) < 1e-5f) return glm::vec3(0);
    const glm::quat fold =
        glm::angleAxis(bend(glm::distance(root, to)) - bend(glm::distance(root, from)), glm::normalize(axis));
    const glm::vec3 along = glm::normalize(to - root);
    glm::quat swing(glm::normalize(joint + fold * (from - joint) - root), along);
    if (out != glm::vec3(0)) {
        const auto aside = [&](const glm::vec3& way) { return way - along * glm::dot(way, along); };
        const auto unit = [](const glm::vec3& way) { return way / std::max(glm::length(way), 0.001f); };
        // From where the elbow is in the clip to where it belongs: a mere turn could take it there on either side.
        const float part = std::min(glm::length(out), 1.f);
        const glm::vec3 is = aside(swing * (joint - root));
        const glm::vec3 wanted = glm::mix(unit(aside(joint - root)), unit(aside(out)), part);
        const float angle = std::atan2(glm::dot(along, glm::cross(is, wanted)), glm::dot(is, wanted));
        swing = glm::angleAxis(angle, along) * swing;
    }

    // This turn would cancel fold and swing. With a full `out`, the end goes 0.4 of the way back
    // to its clip's turn, and so partly follows the forearm.
    const glm::quat still = glm::inverse(swing * fold * bones.TurnOf(lower)) * bones.TurnOf(end);
    glm::quat& turn = bones.Places()[size_t(end)].turn;
    turn = glm::slerp(still, turn, 0.4f * std::min(glm::length(out), 1.f));
    bones.Turn(lower, fold);
    bones.Turn(upper, swing);
    return root + along * possible(glm::distance(root, to)) - from;
}
