/// The players of a new club's first rival, whichever club that is: five starters, then the bench. The client sets them
/// up for the match, and the server knows them, so that the next rivals have others.
#pragma once

#include <array>

inline constexpr std::array<int, 10> firstRivals = {183, 184, 106, 107, 29, 185, 186, 105, 108, 30};
