/// What the screens round a match say alike.
#pragma once

#include "engine/canvas/Element.h"
#include "engine/core/Tween.h"
#include "game/core/kuJsonTable.h"

class PlayInfo;

namespace MatchTexts {

/// From the game's main table of texts.
template <class... Values>
std::string Main(const char* key, const Values&... values) {
    if constexpr (sizeof...(Values) == 0)
        return kuJsonTable::getLocalData("Main_Lang", key);
    else
        return kuJsonTable::getLocalFormatData("Main_Lang", key, values...);
}

/// A club may call itself "<size=900>": such signs are only shown.
std::string Nick(std::string nick);
/// Small cards have no room for first names.
std::string ShortName(const std::string& name);
/// "+0"
std::string Signed(int number);
/// "2/6", and never beyond.
std::string Counted(int count, int most);
/// "2 / 7", in the digits of the words beside it.
std::string OutOf(int number, int all);

/// What is played, and where in it the club stands: league, group and day, or a stage.
struct Competition {
    std::string name;
    std::vector<std::string> place;
};
Competition ThisCompetition();
/// The same in one line.
std::string JoinedPlace(const Competition& competition);
/// At the head of a page; the trophy belongs to the league alone.
void ShowCompetition(const Competition& competition, const Ref<Image>& trophy, const Ref<Text>& name,
                     const Ref<Text>& place);
/// "Semi-final"
std::string PlayoffRound();

/// What a club plays in attack and defence.
void ShowTactics(const PlayInfo& side, const Ref<Image>& attack, const Ref<Text>& attackName, const Ref<Image>& defence,
                 const Ref<Text>& defenceName);
/// "+4", in green.
std::string DefenseBonus(const PlayInfo& side);

}  // namespace MatchTexts

/// Cards and headers leave parts out: what isn't there can't be filled.
inline void Put(const Ref<Text>& where, const std::string& words) {
    if (where) where->Set(words);
}
inline void Put(const Ref<Image>& where, const std::string& picture) {
    if (where) where->SetPicture(picture);
}
/// It jumps into its place after a while.
inline void SpringIn(Object& thing, float wait) {
    Tween::KillOf(&thing);
    thing.SetScale(0);
    Sequence().Wait(wait).Then(ScaleTo(&thing, glm::vec3(1), 0.3f).With(Ease::Lively)).Real().Owner(&thing);
}
/// While something is celebrated over all tabs, none of them can be chosen.
void ShowTabs(bool on);
/// From one side of the screen: -1 where lines begin, 1 where they end.
void SlideIn(Object& thing, float side, float wait);
inline void SetShown(const Ref<Object>& object, bool on) {
    if (object) object->SetActive(on);
}
inline void SetShown(const Ref<Component>& part, bool on) {
    if (part) part->object().SetActive(on);
}
/// Not for long: the court is to be seen, too.
inline void ShowFor(const Ref<Object>& object, float seconds) {
    SetShown(object, true);
    AfterReal(seconds, [object] { SetShown(object, false); });
}
