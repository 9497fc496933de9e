#include "game/records/Record.h"

/// The list is made at its first use: records are static objects, and those of other sources may come first.
std::vector<std::function<void()>>& VX::Data::Resets() {
    static std::vector<std::function<void()>> resets;
    return resets;
}

void VX::Data::ForgetAccount() {
    for (const auto& reset : Resets()) reset();
}
