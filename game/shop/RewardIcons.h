/// Rewards that were just granted, on their way to where the club keeps them.
#pragma once

#include "engine/canvas/Element.h"

/// Five icons fly out of that element: chips into the shop's tab, everything else to its counter.
void FlyReward(int type, int param, const Element& from);
/// Of that kind, into the shop's tab.
void FlyChips(int kind, const Element& from);
