/// The roster and the line-up of a club whose players come and go.
#pragma once

#include "server/Club.h"

/// Whether its players, if it has any, have done nothing yet. Until then its user may found it anew.
bool IsAsFounded(const Club& club);

/// Clears the line-up of players who leave or have left, and of anybody who stands in it twice. Reserves take their
/// places; where there are none, a young player joins the club. Hands back the young ones.
std::vector<int> FillLineup(Club& club, std::span<const int> leaving = {});
