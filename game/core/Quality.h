/// How much the device can take.
#pragma once

#include "engine/core/Object.h"

/// Sets the quality when the game starts: on devices with little memory the world has no mirror images and only simple
/// shadows.
class QualitySetting : public Component {
    void Started() override;

    NAMES(QualitySetting)
};

/// Watches the frame rate and, if it is too low, draws the world at half the resolution from then on.
class DynamicResolution : public Component {
    void Shown() override;
    void Frame() override;

    float sum = 0;  // of the frame rates seen
    int frames = 0;

    NAMES(DynamicResolution)
};

/// Halves the resolution from the start, for devices that are known to be slow.
class HalfResolution : public Component {
    void Started() override;

    NAMES(HalfResolution)
};
