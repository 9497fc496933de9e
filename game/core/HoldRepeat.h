/// Work that goes on as long as a finger holds a button down.
///
///     <Button hold="OnUpgradeHold" release="StopUpgrade" …/>
///
///     HoldRepeat upgrade;  // a member of the screen
///
///     void OnUpgradeHold() {
///         upgrade.Begin(0.5f, 0.03f, [this] { return LevelUp(); }, [this] { ReportLevels(); });
///     }
///     void StopUpgrade() { upgrade.End(); }
///
/// A button is also released when its screen closes under the finger, so `ended` always comes, and once for each hold.
#pragma once

#include "engine/core/Routine.h"

class HoldRepeat {
public:
    HoldRepeat() = default;
    HoldRepeat(const HoldRepeat&) = delete;
    ~HoldRepeat() { repeat.Stop(); }

    /// The first step comes after `wait`. The others follow ever more quickly, until they are `pace` apart, so that
    /// holding a moment too long costs little. The times are game time and don't depend on the frame rate. A step that
    /// returns false was the last one. While one hold is running, another one doesn't begin.
    void Begin(float wait, float pace, std::function<bool()> step, std::function<void()> ended);
    void End();
    bool Running() const { return bool(ended); }

private:
    FreeRoutine Repeat(float wait, float pace, std::function<bool()> step);

    FreeRoutine repeat;
    std::function<void()> ended;
};
