#include "game/core/Quality.h"

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/services/Desktop.h"
#include "engine/world/WorldPainter.h"

void QualitySetting::Started() {
    static bool chosen = false;
    if (std::exchange(chosen, true)) return;
    constexpr int enough = 4 * 1024;
    const int memory = Desktop::MemoryInMegabytes();
    WorldPainter::quality = memory >= enough;
    Log::Info("memory ", memory, " MB, quality ", WorldPainter::quality);
}

void DynamicResolution::Shown() {
    if (WorldPainter::resolution < 1) SetEnabled(false);
}

void DynamicResolution::Frame() {
    constexpr int sample = 300;
    constexpr float tooSlow = 24, smooth = 60;
    if (Clock::realDelta <= 0) return;
    sum += 1 / Clock::realDelta;
    if (++frames <= sample) return;
    const float rate = std::exchange(sum, 0.f) / float(std::exchange(frames, 0));
    if (rate <= tooSlow) {
        WorldPainter::resolution = 0.5f;
        Log::Info(rate, " frames a second: half the resolution");
    }
    if (rate <= tooSlow || rate >= smooth) SetEnabled(false);
}
