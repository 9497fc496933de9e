/// Movements of what screens are made of. Place, size and turn move like those of any object, see Tween.h.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Tween.h"

/// Fades the element with everything inside.
Motion FadeTo(Element* element, float alpha, float seconds);
Motion ColourTo(Element* element, Colour colour, float seconds);
/// How much is shown of a picture that fills.
Motion FillTo(Image* image, float part, float seconds);
