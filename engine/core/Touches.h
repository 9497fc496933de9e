/// Fingers on the glass, in screen pixels from the lower left corner; the mouse is finger 0. Only one event of each
/// finger is passed on in a frame, so that even the quickest tap is seen to begin and to end.
#pragma once

#include <glm/vec2.hpp>

#include "engine/Common.h"

struct Touch {
    enum Phase { Began, Moved, Stationary, Ended };
    int finger;
    Phase phase;
    glm::vec2 place;
    glm::vec2 moved;  // since the last frame
};

namespace Touches {

/// All touches of this frame, including those that have just ended.
std::span<const Touch> Now();
/// Off: only the first finger counts.
void SetMulti(bool on);
/// How far the wheel has turned in this frame, away from the player.
float Wheel();
/// Where the pointer is, pressed or not.
glm::vec2 Place();
/// The system's back key, or Escape, went down in this frame.
bool Back();

// ---- Told by the window, or by a test that plays
void Down(int finger, glm::vec2 place);
void Move(int finger, glm::vec2 place);
void Up(int finger);
void Turn(float wheel);
void PressBack();
/// The loop calls this at the beginning of each frame.
void Next();

}  // namespace Touches
