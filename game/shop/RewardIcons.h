/// Rewards that were just granted, on their way to where the club keeps them. What is shown so no longer waits in the
/// records to be shown elsewhere.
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

/// Refusals aren't shown during a match. Whoever waits for something bought or earned is told all the same.
void TellDuringMatch(int errorCode);
