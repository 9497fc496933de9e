/*
 * Moves a rig after its target in world space, and the main camera nearer or farther within that
 * rig in local space. Frame does the first step and then, if Follow allows it, the second. The
 * camera's distance counts from beginLocalPos along backward, so both must be set before it is
 * used. Timed moves run as tweens beside this, while KeepDistance goes on drawing the camera to
 * distanceOffset until it is switched off.
 */
#include "game/core/FollowCamera.h"

#include "engine/core/Loop.h"

namespace {

constexpr float quick = 0.3f;  // seconds of a turn

/// A place on the arc from one to the other round the middle of the world.
glm::vec3 Swing(glm::vec3 from, glm::vec3 to, float part) {
    const float a = glm::length(from), b = glm::length(to);
    const float angle = a * b > 0 ? std::acos(std::clamp(glm::dot(from, to) / (a * b), -1.f, 1.f)) : 0;
    const float sine = std::sin(angle);
    // Parallel, opposite or zero vectors give no arc to divide by, so they are blended in a
    // straight line.
    if (sine < 1e-4f) return glm::mix(from, to, part);
    // This has length 1 and gets its length afterwards: halfway from (2, 0, 0) to (0, 0, 4) it is
    // (0.71, 0, 0.71), times 3.
    const glm::vec3 along = (std::sin((1 - part) * angle) / a * from + std::sin(part * angle) / b * to) / sine;
    return along * glm::mix(a, b, part);
}

// With a distance of 2, a speed of 10 and a delta of 0.02 the part is 0.1. The cap at 1 keeps a
// long frame from passing the goal.
glm::vec3 Towards(glm::vec3 from, glm::vec3 to, float distance, float speed) {
    return distance > 0 ? Swing(from, to, std::min(Clock::delta * speed / distance, 1.f)) : from;
}

Motion ViewTo(Camera* camera, float view, float seconds) {
    return Animate(
        camera, [camera] { return camera->view; }, [camera](float now) { camera->view = now; }, view, seconds);
}

}  // namespace

void FollowCamera::InitCamera() {
    if (target) object().SetWorldPosition(target->WorldPosition());
    const Camera* camera = Camera::Main();
    if (!camera) return;
    fov = camera->view;
    beginLocalPos = fixedLocalPos = camera->object().Position();
    backward = -camera->object().Forward();
}

void FollowCamera::ChangeTarget(Object* to) {
    if (!to) return;
    // Without a target Follow leaves the rig alone, so it doesn't pull against the tween. Either
    // object may be gone when the tween ends, hence the Refs.
    target = nullptr;
    glm::vec3 place = object().WorldPosition();
    const glm::vec3 goal = to->WorldPosition() + offset;
    if (bUseX || bUseAllAxis) place.x = goal.x;
    if (bUseZ || bUseAllAxis) place.z = goal.z;
    Sequence().Then(MoveWorldTo(&object(), place, 0.1f)).Call([self = Ref(this), next = Ref(to)] {
        if (self) self->target = next;
    });
}

void FollowCamera::InverseUseAxis() {
    bUseX = !bUseX;
    bUseZ = !bUseZ;
}

void FollowCamera::TurnY(float degrees) {
    const glm::vec3 turned = glm::angleAxis(glm::radians(degrees), glm::vec3(0, 1, 0)) * offset;
    Play(TurnBy(&object(), {0, degrees, 0}, quick));
    Play(Animate(
        this, [this] { return offset; }, [this](glm::vec3 now) { offset = now; }, turned, quick));
}

void FollowCamera::SetDistance(float distance) {
    // Only a turn from outward to inward waits: 0, 2, 1 gives changes of 2 and -1 and sets the
    // delay.
    const float change = distance - distanceOffset;
    if (prevDistanceMoveSign > 0 && change < 0) distanceMoveDelay = 0.1f;  // else the camera would tremble to and fro
    prevDistanceMoveSign = change;
    distanceOffset = distance;
}

void FollowCamera::CameraDistance(float distance, float duration, float delay) {
    distanceOffset = distance;
    fixedLocalPos = At(distance);
    if (Camera* camera = Camera::Main())
        Sequence().Wait(delay).Then(MoveTo(&camera->object(), fixedLocalPos, duration));
}

void FollowCamera::MoveBackward(float distance, float duration) {
    Camera* camera = Camera::Main();
    if (!camera) return;
    Object& moved = camera->object();
    // Forward is a world direction but Position is local, so the step is turned back into the
    // parent's space.
    const glm::quat rig = moved.Parent() ? moved.Parent()->WorldRotation() : glm::quat(1, 0, 0, 0);
    const glm::vec3 by = glm::inverse(rig) * moved.Forward() * -distance;
    if (duration > 0)
        Play(MoveBy(&moved, by, duration));
    else
        moved.SetPosition(moved.Position() + by);
}

void FollowCamera::MoveBackAndForward(float distance, float duration, float delay) {
    StopMove();
    Camera* camera = Camera::Main();
    if (!camera) return;
    // Out, pause and return take half each, so a duration of 1 lasts 1.5 seconds after the delay.
    const float half = duration / 2;
    seqMove = Sequence()
                  .Wait(delay)
                  .Then(MoveBy(&camera->object(), backward * distance, half))
                  .Wait(half)
                  .Then(MoveTo(&camera->object(), fixedLocalPos, half));
}

void FollowCamera::StopMove() {
    // Tweens that other methods gave the camera are left alone unless this sequence is running.
    if (!seqMove.Running()) return;
    seqMove.Kill();
    if (Camera* camera = Camera::Main()) Tween::KillOf(&camera->object());
}

void FollowCamera::ResetCameraPos(float duration) {
    if (Camera* camera = Camera::Main()) Play(MoveTo(&camera->object(), beginLocalPos, duration));
}

void FollowCamera::IncreaseFOV(float amount) {
    // The sum is kept in fov, not read from the moving view: two calls of 5 from 60 in quick
    // succession still aim at 70.
    fov += amount;
    if (Camera* camera = Camera::Main()) Play(ViewTo(camera, fov, quick));
}

void FollowCamera::ChangeCamera(const Camera& like, float duration, bool bInitDistance, float distance) {
    beginLocalPos = like.object().Position();
    backward = -like.object().Forward();
    if (bInitDistance)
        distanceOffset = 0;
    else if (distance > 0)
        distanceOffset = distance;
    // At reads the beginLocalPos and backward set above, so it must come after them.
    fixedLocalPos = At(distanceOffset);
    Camera* camera = Camera::Main();
    if (!camera) return;
    Play(MoveTo(&camera->object(), fixedLocalPos, duration));
    Play(TurnTo(&camera->object(), like.object().Rotation(), duration));
    Play(ViewTo(camera, like.view, duration));
}

void FollowCamera::Frame() {
    if (cameraDelay > 0)
        cameraDelay -= Clock::fixedStep;
    else if (Follow())
        KeepDistance();
}

/// False while the target is above a rig that only follows it down.
bool FollowCamera::Follow() {
    // True, so that the camera still keeps its distance when there is nothing to follow.
    if (!target) return true;
    const glm::vec3 now = object().WorldPosition();
    glm::vec3 goal = target->WorldPosition();
    if (bFollowOnDownward && goal.y >= now.y) return false;
    if (!bUseX) goal.x = now.x;
    if (!bUseZ) goal.z = now.z;
    const float distance = glm::distance(now, goal);
    object().SetWorldPosition(Towards(now, goal + offset, distance, speed));
    if (bUseRotation && distance > 0) object().SetWorldRotation(target->WorldRotation());
    return true;
}

void FollowCamera::KeepDistance() {
    if (bDistanceOff) return;
    if (distanceMoveDelay > 0) {
        distanceMoveDelay -= Clock::delta;
        return;
    }
    Camera* camera = Camera::Main();
    if (!camera) return;
    const glm::vec3 now = camera->object().Position(), goal = At(distanceOffset);
    camera->object().SetPosition(Towards(now, goal, glm::distance(now, goal), distanceMoveSpeed));
}
