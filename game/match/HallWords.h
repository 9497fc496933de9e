/// The name of the club that plays at home, written into the pictures of its hall.
#pragma once

#include "engine/world/Surface.h"

namespace HallWords {

/// Beyond the far sideline, between bench and corner, on both sides.
std::shared_ptr<WorldPicture> Floor(const std::string& picture, const std::string& club);
/// Round the hall, beside the club's crest.
std::shared_ptr<WorldPicture> Board(const std::string& picture, const std::string& club);

}  // namespace HallWords
