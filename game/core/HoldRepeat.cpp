/*
 * Runs a step over and over in a routine, at shrinking pauses, until the step or `End` stops it.
 */
#include "game/core/HoldRepeat.h"

#include "engine/core/Loop.h"

void HoldRepeat::Begin(float wait, float pace, std::function<bool()> step, std::function<void()> whenEnded) {
    if (Running()) return;
    ended = std::move(whenEnded);
    repeat = Repeat(wait, pace, std::move(step));
}

FreeRoutine HoldRepeat::Repeat(float wait, float pace, std::function<bool()> step) {
    constexpr float first = 0.3f, quicker = 0.88f, longestFrame = 0.15f;
    co_await Seconds(wait);
    double due = Clock::now;
    for (float pause = first; step() && Running(); pause *= quicker) {
        // Counts from the planned time, so that steps catch up after a late frame, by 0.15 seconds
        // at most.
        due = std::max(due, Clock::now - longestFrame) + std::max(pause, pace);
        if (due > Clock::now) co_await Seconds(float(due - Clock::now));
    }
    End();
}

void HoldRepeat::End() {
    repeat.Stop();
    // Emptied before the call, so a repeated `End` tells nothing.
    if (const auto tell = std::exchange(ended, nullptr)) tell();
}
