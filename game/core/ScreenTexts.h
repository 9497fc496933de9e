/// Texts that screens carry in the names of their objects, and figures that run.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Tween.h"

namespace kuUtil {

/// Resets all texts in objects called `x.TABLE.KEY`, at or below this one and even if hidden, to that key's text in the
/// player's language.
void SetAllTextWithLang(Object& object);

}  // namespace kuUtil

/// Runs through the whole numbers from one to the other, and begins at once.
Tween AnimateCounter(Text& text, int from, int to, float seconds, bool thousandsSeparator = true);
