/*
 * Shows a short text, a picture or both, moves it, and takes it away again. Each Way in the table
 * names, as sets of bits, the widgets to show, hide, move and fade, along with the timing and the
 * kind of motion. Show prepares and fills these widgets, Come places and moves them, and Leave
 * schedules the end. Motion and end run side by side, both timed by way.seconds.
 */
#include "game/core/AniDownToUp.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Motions.h"
#include "engine/canvas/Screens.h"
#include "game/core/ScreenParts.h"

using enum AniDownToUp::Item;
using Way = AniDownToUp::Way;

// clang-format off
//                                        shows            hides             moves     fades                     place        rise seconds how
const Way AniDownToUp::PlainText =       {Plain,           Outlined,         Group,    Plain,                     Way::Panel,  50, 0.5f};
const Way AniDownToUp::Text =            {Outlined,        Plain,            Group,    Outlined,                  Way::Panel,  50, 0.75f};
const Way AniDownToUp::TimedText =       {Outlined,        Plain,            Group,    None,                      Way::Screen, 0,  1,     Way::PlaysClip, true};
const Way AniDownToUp::TextOnScreen =    {Outlined,        Plain | Icon,     Group,    Group,                     Way::Screen, 50, 0.5f};
const Way AniDownToUp::TextOnCourt =     {Outlined,        Plain,            Group,    Group,                     Way::Screen, 50, 0.5f,  Way::Rises, true};
const Way AniDownToUp::PassingText =     {Outlined,        Plain,            Outlined, None,                      Way::Panel,  0,  0.7f,  Way::Passes};
const Way AniDownToUp::Picture =         {Icon,            Plain | Outlined, Group,    Icon,                      Way::Panel,  20, 1.5f};
const Way AniDownToUp::ColouredPicture = {Icon,            Plain | Outlined, Icon,     Icon,                      Way::Panel,  50, 1.5f};
const Way AniDownToUp::BlinkingPicture = {Icon,            Plain | Outlined, Group,    Group,                     Way::Screen, 0,  1,     Way::Blinks};
const Way AniDownToUp::PictureWithText = {Icon | Outlined, Plain,            Icon,     Icon | Outlined,           Way::Screen, 50, 0.5f};
const Way AniDownToUp::Stripe =          {Outlined,        Plain,            Group,    Icon | Outlined | Points,  Way::Screen, 50, 0.75f};
// clang-format on

std::vector<Element*> AniDownToUp::All(int items) const {
    std::vector<Element*> all;
    // The order must match the bits of Item: entry i belongs to 1 << i, so Plain | Outlined picks
    // the first two. Null widgets are left out.
    Element* const elements[] = {text.Get(), textOutline.Get(), image.Get(), textPoint.Get(), group.Get()};
    for (size_t i = 0; i < std::size(elements); i++)
        if (elements[i] && items & (1 << i)) all.push_back(elements[i]);
    return all;
}

void AniDownToUp::SetColor(Colour colour) {
    for (Element* words : All(Plain | Outlined)) words->SetColour(colour);
}

void AniDownToUp::Show(const Way& way, const Content& content, glm::vec3 place, std::function<void()> done) {
    for (Element* item : All(way.hides)) item->object().SetActive(false);
    for (Element* item : All(way.shows)) item->object().SetActive(true);
    // The set includes way.fades because it can name widgets that way.shows does not: TextOnScreen
    // shows Outlined but fades Group.
    for (Element* item : All(way.shows | way.fades)) item->SetAlpha(1);  // it has faded the last time
    Fill(content);
    object().SetActive(true);
    Come(way, place);

    Tween blinking;
    if (way.how == Way::Blinks && group) {
        group->SetAlpha(0);
        // Loops(-1) repeats without end, 0.6 seconds a round. The fading step in Leave is what
        // stops it, so a way that blinks must also name something in fades.
        blinking = Sequence().Then(FadeTo(group.Get(), 1, 0.3f)).Then(FadeTo(group.Get(), 0, 0.3f)).Loops(-1);
    }
    Leave(way, blinking, std::move(done));
}

void AniDownToUp::Fill(const Content& content) {
    for (::Text* words : {text.Get(), textOutline.Get()}) {
        if (!words) continue;
        words->Set(content.text);
        words->SetSize(content.fontSize > 0 ? content.fontSize : 80);
    }
    Put(textPoint, content.points);
    if (!image || content.picture.empty()) return;
    image->SetPicture(content.picture);
    image->SetColour(content.tint);
    if (content.size.x > 0) image->SetWidth(content.size.x), image->SetHeight(content.size.y);
}

void AniDownToUp::Come(const Way& way, glm::vec3 place) {
    Get<Canvas>()->Arrange();  // pixels and units depend on its present parent
    const std::vector<Element*> moved = All(way.moves);
    if (moved.empty()) return;
    Object& item = moved[0]->object();
    // On the screen, place is a world position; in a panel it is an offset from the resting place.
    // Starting from there, and not from the present position, keeps repeated shows from drifting.
    way.place == Way::Screen ? item.SetWorldPosition(place) : item.SetPosition(item.RestingPlace() + place);
    Move(way, item);
}

void AniDownToUp::Move(const Way& way, Object& moved) {
    if (way.how == Way::PlaysClip && ani) {
        ani->speed = 1 / way.seconds;  // the clip is a second long
        ani->Play("Move1");
    } else if (way.how == Way::Passes) {
        // The item starts one screen further left, comes in, waits, and goes out to the right.
        // With 0.7 seconds these steps take 0.1, 0.5 and 0.1.
        const float screen = Get<Element>()->Size().x, quick = 0.1f;
        moved.SetPosition(moved.Position() - glm::vec3(screen, 0, 0));
        Sequence()
            .Then(MoveBy(&moved, {screen, 0, 0}, quick))
            .Wait(way.seconds - 2 * quick)
            .Then(MoveBy(&moved, {screen, 0, 0}, quick));
    } else if (way.rise > 0) {
        // Within another screen widgets are enlarged. Without this they would rise further there.
        const float larger = object().Parent() ? object().Scale().y : 1;
        // At a scale of 2, a rise of 50 becomes a move by 25.
        Sequence rising;
        rising.Then(MoveBy(&moved, {0, way.rise / larger, 0}, way.seconds));
        if (way.real) rising.Real();
    }
}

void AniDownToUp::Leave(const Way& way, Tween blinking, std::function<void()> done) {
    // The object may be gone by the time the steps run, so each step checks this reference first.
    Ref<AniDownToUp> self = this;
    Sequence showing;
    showing.Wait(way.seconds);
    if (way.fades) {
        constexpr float fading = 0.25f;
        showing.Call([self, blinking, fades = way.fades]() mutable {
            // Blinking and fading both set the group's alpha, so the first must end before the
            // second starts.
            blinking.Kill();
            if (!self) return;
            for (Element* item : self->All(fades)) Play(FadeTo(item, 0, fading));
        });
        // The fade has to finish before the object is switched off. TextOnCourt is gone after 0.5
        // + 0.25 seconds.
        showing.Wait(fading);
    }
    showing.Call([self, done = std::move(done)] {
        if (self) self->object().SetActive(false);
        // This runs even if the object is gone, so whoever waits for the end still hears of it.
        if (done) done();
    });
    // The rise in Move takes the same switch; without it here, motion and end could run on
    // different clocks.
    if (way.real) showing.Real();
}
