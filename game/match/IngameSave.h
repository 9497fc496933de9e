/// Keeps a match that is on, so that it goes on after the game was closed or has died. It stands in the preferences
/// until the server has taken the result.
#pragma once

#include "engine/Common.h"

namespace IngameSave {

/// Is called between two possessions. `settled`: the match is over and stands in all records, only the server doesn't
/// know of it yet.
void Save(bool settled = false);
/// Is called when the server has taken the result, or the match is given up.
void Remove();

/// Is called at the start of the play tab: goes on with the match that the server still waits for. False when there is
/// none.
bool CheckSaveData();
/// Puts the saved match back, or leaves everything as it is.
bool Load();
/// Is called at a start that goes on with no match: forgets the saved one, whose result would otherwise be reported for
/// a later match. True when it was of the daily tournament, and its day has ended meanwhile.
bool IsTooLate();

}  // namespace IngameSave
