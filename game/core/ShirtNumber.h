/// Client and server agree on it: before he signs, a player is shown with the number that he will get.
#pragma once

#include <set>

/// His usual one, or the next that nobody in the club wears. A club that has more players than there are numbers wears
/// some twice.
inline int FreeShirtNumber(int usual, const std::set<int>& worn) {
    constexpr int all = 100;
    for (int tried = 0; tried < all && worn.contains(usual); ++tried) usual = (usual + 1) % all;
    return usual;
}
