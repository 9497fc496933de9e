/*
 * Takes over both prize wheels from a reply: their prizes, the places where they stop and the
 * times of the next spins.
 */
#include "game/records/Spin.h"

#include "game/records/Announced.h"

namespace VX::Data {

Only<struct Spin> Spin;

void SpinInfo::SetData(const Json& row) {
    id = row["ID"].Int();
    type = row["TYPE"].Int();
    num = row["NUM"].Int();
    param = row["PARAM"].Int();
}

int SpinInfo::Num() const { return Announced(type, num); }

void Spin::SetData(const Json& reply) {
    // A missing table keeps the old prizes, but a missing index reads as 0.
    Refill(freeSpinList, reply["freeTable"]);
    Refill(gemSpinList, reply["gemTable"]);
    freeSpinIndex = reply["freeIndex"].Int();
    gemSpinIndex = reply["gemIndex"].Int();
    freeRemainTime.ReadFrom(reply["getFreeRewardTime"]);
    gemRemainTime.ReadFrom(reply["getGemRewardTime"]);
}

}  // namespace VX::Data
