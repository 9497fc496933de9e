/// Rewards that were just granted, on their way to where the club keeps them. These functions also clear them from the
/// records, so that no other screen shows them again.
#pragma once

#include "engine/canvas/Element.h"

namespace VX::Data {
struct RewardInfo;
}

/// Chips appear in a popup that says how many they are; everything else flies.
void ShowReward(const VX::Data::RewardInfo& reward, const Element& from);
/// Five icons fly out of that element: chips to the shop's tab, everything else to its counter.
void FlyReward(int type, int param, const Element& from);
void FlyChips(int kind, const Element& from);
constexpr float chipsApart = 50;  // they hop further than other rewards

/// Refusals usually aren't shown during a match. This shows one to a user who waits for something that he has bought or
/// earned.
void TellDuringMatch(int errorCode);
