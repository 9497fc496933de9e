// What fingers and the wheel do to the town.

#include "engine/canvas/Controls.h"
#include "engine/core/Loop.h"
#include "engine/core/Touches.h"
#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/core/GameSound.h"
#include "game/core/PopUpController.h"
#include "game/core/Tour.h"
#include "game/team/Town.h"

namespace {

const GameProperty& Limits() {
    static const GameProperty usual;
    const GameProperty* property = GameInfo::Property();
    return property ? *property : usual;
}

glm::vec2 Pixel(const TouchInfo& touch) { return glm::vec2(touch.touchPos.x, touch.touchPos.z) * Camera::Screen().x; }

}  // namespace

void Built::OnTouchDown(const TouchInfo& touch) {
    if (bTouchBegin || Tour::IsOn()) return;
    if (IsSecondTap(Pixel(touch))) return;  // the tap was meant for a popup that has just closed
    bTouchBegin = true;
    firstTouchPosition = touch.touchPos;
    if (!bTouchBlock) HoldStill();
}

void Built::OnTouchMove(const TouchInfo& touch) {
    if (!bTouchBegin || bTouchBlock) return;
    Drag(touch.offset);
    if (Clock::realDelta > 0) glide = glm::mix(glide, touch.offset / Clock::realDelta, 0.4f);
}

void Built::OnTouchUp(const TouchInfo& touch) {
    if (!std::exchange(bTouchBegin, false) || bTouchBlock) return;
    constexpr float near = 0.1f;
    constexpr double apart = 0.3;  // seconds: after zooming, the last finger to leave the screen doesn't tap
    if (glm::distance(touch.touchPos, firstTouchPosition) >= near || Clock::realNow - pinched < apart) return;
    HoldStill();
    Tap(Pixel(touch));
}

void Built::OnMultiTouchDistance(float distance) {
    if (bTouchBlock) return;
    HoldStill();
    if (multitouchDistance >= 0) Zoom(distance - multitouchDistance);
    multitouchDistance = distance;
    pinched = Clock::realNow;
}

/// One finger may still be on the screen. The town must not jump when it moves on, so it doesn't move the town any
/// more.
void Built::OnMultiTouchEnded() {
    multitouchDistance = -1;
    bTouchBegin = false;
}

void Built::Frame() {
    if (const float wheel = Touches::Wheel(); wheel != 0 && !bTouchBlock && !PopUpController::IsAnyOpen())
        Zoom(wheel * 15);
    constexpr float slowest = 0.02f, friction = 6;
    if (bTouchBegin || glm::length(glide) < slowest) return;
    Drag(glide * Clock::realDelta);
    glide *= std::exp(-friction * Clock::realDelta);
}

/// The object that carries the camera is turned by 180 degrees. So when it moves by the finger's offset, the town
/// follows the finger.
void Built::Drag(const glm::vec3& offset) {
    const float farthest = float(Limits().builtLength);
    glm::vec3 place = cameraObject->Position() + cameraObject->Rotation() * offset * 1.5f * builtCamera->size;
    if (const float away = glm::length(place); away > farthest) place *= farthest / away;
    cameraObject->SetPosition(place);
}

/// Zooming out moves the town back to the middle, so that the meadows round it don't fill the picture.
void Built::Zoom(float pixels) {
    const float nearest = float(Limits().builtZoomMin), farthest = float(Limits().builtZoomMax);
    const float before = std::max(builtCamera->size, usualSize);
    builtCamera->size = std::clamp(builtCamera->size - 0.1f * pixels, nearest, farthest);
    if (builtCamera->size > before)
        cameraObject->SetPosition(cameraObject->Position() * std::pow(before / builtCamera->size, 0.9f));
}

void Built::HoldStill() {
    Tween::KillOf(cameraObject.Get());
    glide = {};
}

void Built::Tap(glm::vec2 pixel) {
    CancelTouch();
    const Camera::Ray eye = builtCamera->RayAt(pixel);
    const RayHit hit = CastRay(eye.from, eye.along, builtCamera->farthest);
    BuiltSlot* slot = hit ? hit.collider->Get<BuiltSlot>() : nullptr;
    if (!slot || !slot->info || !slot->info->owned) return;
    slot->Bounce();
    btnBuildAndBall->target = slot;
    GameSound::Play(GameSound::click);
    if (slot->info->type == VX::Data::BuildingType::Minigame) return btnBuildAndBall->OnOpenPopup();
    selectedSlot = slot;
    btnBuildAndBall->object().SetActive(true);
    const glm::vec2 off = glm::abs(glm::vec2(builtCamera->ToViewport(slot->Roof())) - 0.5f);
    if (off.x > 0.22f || off.y > 0.25f) MoveToSlot(*slot);  // or its button would be cut off at the edge of the screen
}
