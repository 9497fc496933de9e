/// What the announcer says about a play, looked up by its number in the play book, or by its id for a set play. Returns
/// "" where he stays silent, and for unknown numbers.
#pragma once

#include "engine/Common.h"

class StagePosetion;

namespace Commentary {

std::string Call(int play);  // as it begins to show
std::string CallSetPlay(int id);
std::string Shout(int play);  // when it has scored, or been stopped

/// He may say this phrase at any moment of the play, the sooner the better: a fast break is no news at the basket.
bool TellsOfAll(const std::string& phrase);
/// Seconds until the play shows the action that this phrase tells of: nobody speaks of a spin before he has seen it. 0
/// when it tells of none.
float UntilSeen(const std::string& phrase, const StagePosetion& play);
/// A shooter isn't wide open any more when somebody has been sent at him.
bool IsTrue(const std::string& phrase, const StagePosetion& play);

}  // namespace Commentary
