/// What the announcer says to a play, by its number in the play book; set plays by their ids. "" for silence, and for
/// numbers that there aren't.
#pragma once

#include "engine/Common.h"

namespace Commentary {

std::string Call(int play);  // as it begins to show
std::string CallSetPlay(int id);
std::string Shout(int play);  // when it has scored, or been stopped

}  // namespace Commentary
