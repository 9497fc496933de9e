/// A camera rig: it follows its target, and the scene's main camera stands in it and keeps a distance of its own. All
/// movements take game time.
#pragma once

#include "engine/core/Tween.h"
#include "engine/world/Camera.h"

class FollowCamera : public Component {
public:
    /// Takes the camera's present place as the nearest one to the target.
    void InitCamera();
    /// Goes to another target first and follows it from there.
    void ChangeTarget(Object* to);
    void SetDelay(float seconds) { cameraDelay = seconds; }
    void SetOffsetY(float y) { offset.y = y; }
    void InverseUseAxis();
    void SetUseAllAxis(bool use) { bUseAllAxis = use; }

    // ---- Round the target
    void TurnLeft() { TurnY(-90); }
    void TurnRight() { TurnY(90); }
    void TurnY(float degrees);

    // ---- To and fro. The distance is kept frame by frame, until it is switched off.
    void SetDistance(float distance);
    void DistanceOff() { bDistanceOff = true; }
    void CameraDistance(float distance, float duration, float delay);
    void MoveBackward(float distance, float duration);
    void MoveForward(float distance, float duration) { MoveBackward(-distance, duration); }
    /// Waits, draws back, and returns after a pause.
    void MoveBackAndForward(float distance, float duration, float delay);
    void StopMove();
    void ResetCameraPos(float duration);

    // ---- The view
    void IncreaseFOV(float amount);
    void DecreaseFOV(float amount) { IncreaseFOV(-amount); }
    /// Looks as another camera does.
    void ChangeCamera(const Camera& like, float duration, bool bInitDistance, float distance);

private:
    void Started() override { InitCamera(); }
    void Frame() override;
    bool Follow();
    void KeepDistance();
    glm::vec3 At(float distance) const { return beginLocalPos + backward * distance; }

    Ref<Object> target;
    glm::vec3 offset{0};
    float speed = 0, distanceMoveSpeed = 10;  // units a second
    bool bUseX = false, bUseZ = true, bUseAllAxis = false;
    bool bUseRotation = false, bFollowOnDownward = false;

    glm::vec3 beginLocalPos{0}, fixedLocalPos{0}, backward{0, 0, -1};  // of the camera
    float fov = 0, distanceOffset = 0, prevDistanceMoveSign = 0;
    float cameraDelay = 0, distanceMoveDelay = 0;
    bool bDistanceOff = false;
    Tween seqMove;

    NAMES(FollowCamera, target, offset, speed, distanceMoveSpeed, bUseX, bUseZ, bUseAllAxis, bUseRotation,
          bFollowOnDownward, SetDelay, SetOffsetY, InverseUseAxis, SetUseAllAxis, TurnLeft, TurnRight, TurnY,
          SetDistance, DistanceOff, StopMove, ResetCameraPos, IncreaseFOV, DecreaseFOV)
};
