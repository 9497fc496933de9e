/*
 * Turns the touches of each frame into named messages for the subscribers. Touches that lie on a
 * screen are dropped first, and the number that remains decides between dragging and pinching. The
 * place, count and pressed state of the last frame tell a new touch from a moving one.
 */
#include "game/core/TouchInput.h"

#include "engine/canvas/Controls.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Touches.h"

void TouchInput::Tell(std::string_view message, const Value& value) {
    for (auto& subscriber : subscriptionList)
        if (subscriber) subscriber->Send(message, value);
}

void TouchInput::Frame() {
    std::vector<Touch> touches;
    for (const Touch& touch : Touches::Now())
        if (!IsOnScreen(touch.finger)) touches.push_back(touch);

    if (touches.size() == 1) {
        const float width = float(Screens::Shared().width);
        // Both axes are divided by the width, so equal distances stay equal: at a width of 1000, a
        // y of 1500 becomes 1.5.
        const glm::vec3 place(touches[0].place.x / width, 0, touches[0].place.y / width);
        const glm::vec3 offset = place - prevTouchPos;
        const auto tell = [&](std::string_view message, glm::vec3 moved) {
            Tell(message, std::any(TouchInfo{place, moved}));
        };
        prevTouchPos = place;
        // This frame only records the place. The next one sends OnTouchDown, so the drag doesn't
        // jump from the old place.
        if (prevTouchCount == 2) {  // the finger that is left begins anew
            bPressed = false;
        } else if (touches[0].phase == Touch::Ended) {
            // Nobody hears OnTouchUp without an OnTouchDown before it.
            if (std::exchange(bPressed, false)) tell("OnTouchUp", {});
        } else if (!std::exchange(bPressed, true) || touches[0].phase == Touch::Began) {
            tell("OnTouchDown", {});
        } else {
            tell("OnTouchMove", offset);
        }
    } else if (touches.size() == 2) {
        if (touches[0].phase == Touch::Ended || touches[1].phase == Touch::Ended)
            Tell("OnMultiTouchEnded");
        else
            Tell("OnMultiTouchDistance", double(glm::distance(touches[0].place, touches[1].place)));
    }
    prevTouchCount = touches.size();
}
