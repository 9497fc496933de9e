/// What the loop calls in its phases; nobody else does.
#pragma once

#include "engine/core/Routine.h"

namespace steps {
void Routines(routines::Until now);
/// Ends the routines that still wait when the program ends.
void EndRoutines();
void Tweens();
void SceneChanges();
}  // namespace steps
