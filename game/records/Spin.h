#pragma once

#include "game/records/Record.h"

namespace VX::Data {

struct SpinInfo {
    void SetData(const Json& row);
    /// Is what screens show, see Announced.
    int Num() const;

    int id = 0, type = 0, num = 0, param = 0;
};

/// Two prize wheels. The server has already decided where each stops next.
struct Spin {
    void SetData(const Json& reply);
    bool isAvailableFree() const { return freeRemainTime.Passed(); }
    bool isAvailableGem() const { return gemRemainTime.Passed(); }

    Rows<SpinInfo> freeSpinList, gemSpinList;
    int freeSpinIndex = 0, gemSpinIndex = 0;
    LocalTime freeRemainTime, gemRemainTime;  // from when it can be spun
    int gemPrice = 0;
};
extern Only<struct Spin> Spin;

}  // namespace VX::Data
