/// Texts that screens carry in the names of their objects, and figures that run.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Tween.h"

namespace kuUtil {

/// Every text of an object called `x.TABLE.KEY`, at or below this one and even if hidden, says that again in the
/// player's language, whatever code has written there.
void SetAllTextWithLang(Object& object);

}  // namespace kuUtil

/// Runs through the whole numbers from one to the other, and begins at once.
Tween AnimateCounter(Text& text, int from, int to, float seconds, bool thousandsSeparator = true);
