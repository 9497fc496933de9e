/// What every screen does with its parts: fills them, shows them and lets them come in. Parts that a screen's file
/// leaves out are passed over.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Tween.h"

// ---- Filling
inline void Put(const Ref<Text>& where, const std::string& words) {
    if (where) where->Set(words);
}
inline void Put(const Ref<Image>& where, const std::string& picture) {
    if (where) where->SetPicture(picture);
}

/// Shows one part for each row. The screen's file holds the first part as a template; the others are copies of it,
/// which join the list by themselves.
template <class Part, class Row>
void ShowRows(const std::vector<Ref<Part>>& parts, const std::vector<Row>& rows, auto fill) {
    while (parts.size() < rows.size()) parts.front()->object().Copy();
    for (size_t i = 0; i < parts.size(); i++) {
        parts[i]->object().SetActive(i < rows.size());
        if (i < rows.size()) fill(*parts[i], rows[i]);
    }
}

// ---- Showing
inline void SetShown(const Ref<Object>& object, bool on) {
    if (object) object->SetActive(on);
}
inline void SetShown(const Ref<Component>& part, bool on) {
    if (part) part->object().SetActive(on);
}
/// Fades a part of which there is nothing, or nothing yet, but so that it can still be read.
inline void Dim(Element& part, bool none) { part.SetAlpha(none ? 0.65f : 1); }
/// Shows the object and hides it again after so many real seconds.
void ShowFor(const Ref<Object>& object, float seconds);
/// Is false while the player looks at another tab, a popup, or a page such as the prize wheel.
bool IsWatched(const Object& screen);
/// A tap so soon after that moment of real time is the second of two, and was meant for what was there before.
bool IsTooSoon(double after);

// ---- Coming in, in real time
/// Grows out of nothing after a while.
void SpringIn(Object& thing, float wait);
/// Comes from one side of the screen: -1 where lines begin, 1 where they end.
void SlideIn(Object& thing, float side, float wait);

// ---- Names and figures as screens write them
/// Makes a club's name safe to show: in a name such as "<size=900>", the signs don't work as marks.
std::string Nick(std::string nick);
/// Small cards have no room for first names.
std::string ShortName(const std::string& name);
/// Writes "+0".
std::string Signed(int number);
/// Writes "2/6", and never more than all.
std::string Counted(int count, int most);
/// Writes "2 / 7", in the digits of the words beside it.
std::string OutOf(int number, int all);
