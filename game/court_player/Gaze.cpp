/*
 * Bends neck and head so that a man faces a point, on top of his clip. Turn compares the chest's
 * front with the way to that point, both in body space, and picks a direction. `looks` keeps the
 * last direction between calls and follows the new one gradually.
 */
#include "game/court_player/Gaze.h"

#include "engine/core/Loop.h"
#include "game/court_player/Rest.h"

namespace {

/// A bone, and where it faces as the bone itself sees it.
struct Faces {
    int bone;
    glm::vec3 ahead;

    // At rest the body faces +z; undoing the turns up to the root gives that axis in the bone's
    // own space.
    Faces(const Skeleton& bones, const char* name) : bone(bones.Find(name)) {
        glm::quat turn(1, 0, 0, 0);
        for (int i = bone; i >= 0; i = (*bones.GetBones())[size_t(i)].parent)
            turn = (*bones.GetBones())[size_t(i)].rest.turn * turn;
        ahead = glm::inverse(turn) * glm::vec3(0, 0, 1);
    }
};

}  // namespace

void Gaze::Turn(Skeleton& bones, const glm::vec3& at, float seconds) {
    constexpr float farthest = 1.2f, behind = 2.2f, quickness = 13;
    static const Faces chest(bones, "chest"), head(bones, "head");
    static const int neck = bones.Find("neck");
    const glm::vec3 front = bones.TurnOf(chest.bone) * chest.ahead;
    const glm::vec3 inClip = bones.TurnOf(neck) * bones.Places()[size_t(head.bone)].turn * head.ahead;

    const glm::mat4& world = bones.object().WorldMatrix();
    glm::vec3 way = at - glm::vec3(world * bones.Pose()[size_t(head.bone)][3]);
    way.y *= 0.6f;  // the eyes do the rest
    way = glm::normalize(glm::inverse(glm::mat3(world)) * way);
    const float off = std::acos(std::clamp(glm::dot(front, way), -1.f, 1.f));
    constexpr float round = 2.6f, glance = 0.35f;  // game seconds, and so much of them
    // Within 1.2 rad he looks straight at it; at 2 rad he goes 1.2 / 2 = 0.6 of the way. Beyond
    // 2.2 he glances back for 0.91 of every 2.6 seconds.
    glm::vec3 wanted = inClip;
    if (off <= behind)
        wanted = glm::normalize(glm::mix(front, way, std::min(farthest / std::max(off, 0.01f), 1.f)));
    else if (glm::fract(float(std::fmod(Clock::now / round, 1.0)) + own) < glance)
        wanted = glm::angleAxis(way.x < 0 ? -farthest : farthest, glm::vec3(0, 1, 0)) * front;

    // Zero means there is no earlier look to ease from.
    if (looks == glm::vec3(0)) looks = wanted;
    glm::vec3 away = looks - wanted;
    Rest(away, turns, quickness, seconds);
    looks = wanted + away;
    looks = glm::length(looks) > 0.01f ? glm::normalize(looks) : wanted;
    // The head hangs on the neck, so two halves make the whole.
    const glm::quat half = glm::slerp(glm::quat(1, 0, 0, 0), glm::quat(inClip, looks), 0.5f);
    for (int bone : {neck, head.bone}) bones.Turn(bone, half);  // each does its part
}
