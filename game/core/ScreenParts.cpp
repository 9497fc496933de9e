/*
 * Helpers with which screens show, move and write their parts. The movements run in real time, so
 * they go on while the game's clock stands still. SpringIn and SlideIn first end what still moves
 * the thing and then set its starting state, so they can be called again halfway.
 */
#include "game/core/ScreenParts.h"

#include "engine/canvas/Screens.h"
#include "engine/core/Loop.h"
#include "game/core/kuJsonTable.h"
#include "game/core/PageBase.h"
#include "game/core/PopUpController.h"

namespace {

struct ShownForAWhile : Component {
    Tween end;
};

}  // namespace

void ShowFor(const Ref<Object>& object, float seconds) {
    // The timer is kept in a component on the object itself, so that a later call finds it and can
    // start the time afresh. The object must exist here.
    auto* shown = object->Get<ShownForAWhile>();
    if (!shown) shown = object->Add<ShownForAWhile>();
    SetShown(object, true);
    shown->end.Kill();  // the end of the time before would come too early
    shown->end = AfterReal(seconds, [object] { SetShown(object, false); });
}

bool IsWatched(const Object& screen) { return screen.Active() && !PopUpController::IsAnyOpen() && !PageBase::Front(); }

bool IsTooSoon(double after) { return Clock::realNow < after + 0.4; }

void SpringIn(Object& thing, float wait) {
    Tween::KillOf(&thing);
    thing.SetScale(0);
    Sequence().Wait(wait).Then(ScaleTo(&thing, glm::vec3(1), 0.3f).With(Ease::Lively)).Real().Owner(&thing);
}

void SlideIn(Object& thing, float side, float wait) {
    const glm::vec3 aside(Screens::RightToLeft() ? -side * 1500 : side * 1500, 0, 0);
    Tween::KillOf(&thing);
    // Starts from the resting place, not the present one; otherwise a slide that was broken off
    // would leave the thing displaced.
    thing.SetPosition(thing.RestingPlace() + aside);
    Sequence().Wait(wait).Then(MoveBy(&thing, -aside, 0.5f).With(Ease::Soft)).Real().Owner(&thing);
}

std::string Nick(std::string nick) {
    constexpr const char* joiner = "\u2060";  // an unseen sign, after which no mark begins
    // `++at` steps past the sign found, so "<b" gets the joiner between its two characters and the
    // search goes on behind the sign instead of finding it again.
    for (size_t at = 0; (at = nick.find('<', at)) != std::string::npos;) nick.insert(++at, joiner);
    return kuJsonTable::AsName(nick);
}

std::string ShortName(const std::string& name) {
    // Cuts at the first separator: "A B C" becomes "B C". A space is tried before the dots.
    for (const std::string_view between : {" ", "・", "·"})  // Japanese and Chinese put a dot into foreign names
        if (const size_t at = name.find(between); at != std::string::npos) return name.substr(at + between.size());
    return name;
}

std::string Signed(int number) { return Format(number < 0 ? "{0}" : "+{0}", number); }

// std::clamp needs a lower bound that isn't above the upper one, hence the inner max. Counted(9,
// 6) gives "6/6".
std::string Counted(int count, int most) { return Format("{0}/{1}", std::clamp(count, 0, std::max(most, 0)), most); }

std::string OutOf(int number, int all) {
    const std::string text = Format("{0} / {1}", number, all);
    return kuJsonTable::getLocalCode() == "AR" ? ArabicText(text) : text;
}
