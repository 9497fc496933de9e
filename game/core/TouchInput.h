/// Tells others by name what fingers do to the world behind the screens: one finger drags, two pinch.
///
/// Subscribers list those that they want: OnTouchDown, OnTouchMove and OnTouchUp with a TouchInfo, OnMultiTouchDistance
/// with the pixels between both fingers, OnMultiTouchEnded.
#pragma once

#include "engine/core/Object.h"

/// Measures in parts of the screen's width, both ways, as it lies on the ground: x and z.
struct TouchInfo {
    glm::vec3 touchPos{0};
    glm::vec3 offset{0};  // since the last message, when it moves
};

class TouchInput : public Component {
public:
    std::vector<Ref<Object>> subscriptionList;

private:
    void Frame() override;
    void Tell(std::string_view message, const Value& value = {});

    glm::vec3 prevTouchPos{0};
    size_t prevTouchCount = 0;
    bool bPressed = false;

    NAMES(TouchInput, subscriptionList)
};
