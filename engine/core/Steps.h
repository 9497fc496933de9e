/// What the loop calls in its phases; nobody else does.
#pragma once

#include "engine/core/Routine.h"

namespace steps {
void Routines(routines::Until now);
/// Those that still wait, when there is nothing more to come.
void EndRoutines();
void Tweens();
void SceneChanges();
}  // namespace steps
