/*
 * Each motion hands Animate a way to read the current value and a way to write it, with the value
 * to reach and the seconds; FillTo goes through SetPart, which clamps to 0 to 1.
 */
#include "engine/canvas/Motions.h"

Motion FadeTo(Element* element, float alpha, float seconds) {
    return Animate(
        element, [element] { return element->Alpha(); }, [element](float now) { element->SetAlpha(now); }, alpha,
        seconds);
}

Motion ColourTo(Element* element, Colour colour, float seconds) {
    return Animate(
        element, [element] { return element->GetColour(); }, [element](Colour now) { element->SetColour(now); }, colour,
        seconds);
}

Motion FillTo(Image* image, float part, float seconds) {
    return Animate(
        image, [image] { return image->Part(); }, [image](float now) { image->SetPart(now); }, part, seconds);
}
