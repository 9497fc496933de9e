/*
 * Sets how the world is drawn to what the device can bear, by its memory at the start and by its
 * frame rate later. The results go into static settings of WorldPainter, so they outlast the
 * components that chose them.
 */
#include "game/core/Quality.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/services/Desktop.h"
#include "engine/world/Camera.h"
#include "engine/world/WorldPainter.h"

void QualitySetting::Started() {
    static bool chosen = false;
    // Only the first component in a run of the program decides; later ones leave the quality
    // alone.
    if (std::exchange(chosen, true)) return;
    constexpr float enough = 4;  // GB
    const int memory = Desktop::MemoryInMegabytes();
    const float deviceMemorySize = std::clamp(float(memory) / 1024, 0.f, 100.f);
    Log::Info("[TORVANE] - deviceMemorySize=", deviceMemorySize, ", ", memory, " MB");
    WorldPainter::quality = deviceMemorySize >= enough;
}

void DynamicResolution::Shown() {
    if (WorldPainter::resolution < 1) SetEnabled(false);
}

void DynamicResolution::Frame() {
    constexpr int sample = 300;
    constexpr float tooSlow = 24, smooth = 60;
    if (Clock::realDelta <= 0) return;
    sum += 1 / Clock::realDelta;
    // The mean covers 301 frames. At 24 or less the resolution is halved, at 60 or more watching
    // ends, and in between a new sample begins from zero.
    if (++frames <= sample) return;
    const float rate = std::exchange(sum, 0.f) / float(std::exchange(frames, 0));
    Log::Info("fps= ", rate);
    if (rate <= tooSlow) {
        WorldPainter::resolution = 0.5f;
        const glm::ivec2 size = Camera::Screen() * WorldPainter::resolution;
        Log::Info("Dynamic Resolution - w:", size.x, ", h:", size.y);
        SetEnabled(false);
    } else if (rate >= smooth) {
        Log::Info("Dynamic Resolution - disabled");
        SetEnabled(false);
    }
}

void HalfResolution::Started() { WorldPainter::resolution = 0.5f; }
