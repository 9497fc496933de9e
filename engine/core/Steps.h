/// What the loop calls in its phases; nobody else does.
#pragma once

#include "engine/core/Routine.h"

namespace steps {
void Routines(routines::Until now);
void Tweens();
void SceneChanges();
}  // namespace steps
