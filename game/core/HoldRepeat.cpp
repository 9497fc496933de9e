#include "game/core/HoldRepeat.h"

void HoldRepeat::Begin(float wait, float pace, std::function<bool()> step, std::function<void()> whenEnded) {
    if (Running()) return;
    ended = std::move(whenEnded);
    repeat = Repeat(wait, pace, std::move(step));
}

FreeRoutine HoldRepeat::Repeat(float wait, float pace, std::function<bool()> step) {
    constexpr float first = 0.3f, quicker = 0.88f;
    co_await Seconds(wait);
    for (float pause = first; step(); pause *= quicker) co_await Seconds(std::max(pause, pace));
    End();
}

void HoldRepeat::End() {
    repeat.Stop();
    if (const auto tell = std::exchange(ended, nullptr)) tell();
}
