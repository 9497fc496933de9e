#include "game/core/HoldRepeat.h"

void HoldRepeat::Begin(float wait, float pace, std::function<bool()> step, std::function<void()> whenEnded) {
    if (Running()) return;
    ended = std::move(whenEnded);
    repeat = Repeat(wait, pace, std::move(step));
}

FreeRoutine HoldRepeat::Repeat(float wait, float pace, std::function<bool()> step) {
    co_await Seconds(wait);
    while (step()) co_await Seconds(pace);
    End();
}

void HoldRepeat::End() {
    repeat.Stop();
    if (const auto tell = std::exchange(ended, nullptr)) tell();
}
