#pragma once

#include "game/records/Record.h"

namespace VX::Data {

struct SpinInfo {
    void SetData(const Json& row);
    /// The amount as screens show it, see Announced.
    int Num() const;

    int id = 0, type = 0, num = 0, param = 0;
};

/// Two prize wheels. The server has already decided where each wheel stops next.
struct Spin {
    void SetData(const Json& reply);
    bool isAvailableFree() const { return freeRemainTime.Passed(); }
    bool isAvailableGem() const { return gemRemainTime.Passed(); }

    Rows<SpinInfo> freeSpinList, gemSpinList;
    int freeSpinIndex = 0, gemSpinIndex = 0;
    LocalTime freeRemainTime, gemRemainTime;  // when each wheel can be spun again
    int gemPrice = 0;
};
extern Only<struct Spin> Spin;

}  // namespace VX::Data
