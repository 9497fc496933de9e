/// Client and server share this function, so that a player is shown with his future shirt number before he signs.
#pragma once

#include <set>

/// Returns the player's usual number, or the next that nobody in the club wears. In a club with more players than
/// numbers, some are worn twice.
inline int FreeShirtNumber(int usual, const std::set<int>& worn) {
    constexpr int all = 100;
    for (int tried = 0; tried < all && worn.contains(usual); ++tried) usual = (usual + 1) % all;
    return usual;
}
