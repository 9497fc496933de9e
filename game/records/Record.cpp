#include "game/records/Record.h"

std::vector<std::function<void()>>& VX::Data::Resets() {
    static std::vector<std::function<void()>> resets;  // there before the first record, whichever source that stands in
    return resets;
}

void VX::Data::ForgetAccount() {
    for (const auto& reset : Resets()) reset();
}
