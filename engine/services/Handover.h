/// The one way from other threads into the game: they hand over what is to be done, and the loop does it.
#pragma once

#include "engine/Common.h"

namespace Handover {

/// From any thread.
void Give(std::function<void()> work);
/// Once a frame, by the loop.
void Drain();

}  // namespace Handover
