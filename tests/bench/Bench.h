/// What the game may cost, and what it does cost on this machine. Each budget stands beside the code that measures it.
///
///     static Budget tweens{"10,000 running tweens, one tick", 0.5, "ms", [] { ... return Milliseconds(100, Tick); }};
#pragma once

#include "engine/Common.h"

struct Budget {
    Budget(std::string what, double most, std::string unit, std::function<double()> measure);

    std::string what;
    double most;
    std::string unit;
    std::function<double()> measure;
};

/// The median of so many runs.
double Milliseconds(int times, const std::function<void()>& work);
/// One frame of the game until its picture is finished: a renderer in software still paints when the loop goes on.
void DrawFrame();
/// How often C++ code asks for memory in a frame in which nothing happens.
double MemoryOfFrame();
/// Megabytes, see Device::MemoryInUse.
double MemoryInUse();
