/// What men do at certain moments. The steps of all of them come in the order of their moments, however long a frame
/// takes: a pass is always thrown before it is caught.
#pragma once

#include "engine/Common.h"

/// Steps that belong together. They end with this object.
class CourtSteps {
public:
    CourtSteps() = default;
    CourtSteps(const CourtSteps&) = delete;
    CourtSteps& operator=(const CourtSteps&) = delete;
    ~CourtSteps() { Clear(); }

    /// Runs `step` so many seconds of game time after the step that is just being taken, or after this frame; never
    /// inside this call.
    void After(double seconds, std::function<void()> step);
    void Clear();
};
