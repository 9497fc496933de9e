/// What the announcer says about a play, looked up by its number in the play book, or by its id for a set play. Returns
/// "" where he stays silent, and for unknown numbers.
#pragma once

#include "engine/Common.h"

namespace Commentary {

std::string Call(int play);  // as it begins to show
std::string CallSetPlay(int id);
std::string Shout(int play);  // when it has scored, or been stopped

}  // namespace Commentary
