/*
 * Shows short feedback by describing it in a Feedback and handing that to Float. Float borrows a
 * widget from the named pool, sets its parent and colour, starts the animation and gives the
 * widget back when that calls its callback. Places on the court go through OnScreen first, while
 * the other functions pass pixels or offsets as they are. ShowGetCoinMove works without Float and
 * moves icons from Rewards instead.
 */
#include "game/core/UIGood.h"

#include "engine/canvas/Screens.h"
#include "engine/world/Camera.h"
#include "game/core/Chance.h"
#include "game/core/Format.h"
#include "game/core/Lobby.h"
#include "game/core/ObjectManager.h"
#include "game/core/Rewards.h"

namespace {

using Way = AniDownToUp::Way;

const std::vector<std::string> praise = {"GOOD!",     "GREAT!",     "AWESOME!",    "MARVELOUS!",
                                         "TERRIFIC!", "WONDERFUL!", "INCREDIBLE!", "AMAZING!"};
constexpr Colour white;

/// What differs between the kinds of feedback.
struct Feedback {
    // Float's callback keeps this pointer until the animation ends, so the text must live that
    // long. Literals do.
    const char* pool;
    Way way;
    AniDownToUp::Content content;
    std::optional<Colour> colour = {};  // none: as it was made
    Object* parent = nullptr;           // below a parent, widgets are twice as large
};

void Float(const Feedback& what, glm::vec3 place) {
    auto* pools = Find<ObjectManager>();
    auto* widget = pools ? pools->GetObject<AniDownToUp>(what.pool) : nullptr;
    // Feedback is dropped silently when there is no manager or no widget to be had.
    if (!widget) return;
    if (what.parent) {
        widget->object().SetParent(what.parent, false);
        widget->object().SetScale(2);
    }
    if (what.colour) widget->SetColor(*what.colour);
    // The manager is looked up again at the end, since the scene may have changed during the
    // animation.
    widget->Show(what.way, what.content, place, [item = Ref<Object>(&widget->object()), pool = what.pool] {
        if (auto* home = Find<ObjectManager>()) home->PushObject(pool, item.Get());
    });
}

// Works on a copy, so the shared presets of AniDownToUp keep their own duration.
Way Lasting(Way way, float seconds) {
    way.seconds = seconds;
    return way;
}

// Drops the depth that the camera returns, since widgets lie flat at z 0. Without a main camera
// the place is passed on unchanged.
glm::vec3 OnScreen(glm::vec3 court) {
    const Camera* camera = Camera::Main();
    return camera ? glm::vec3(glm::vec2(camera->ToScreen(court)), 0) : court;
}

// True while the lobby's draft scene is active. ShowScore and ShowStaminaUse then stay silent,
// whereas ShowScore2 doesn't ask.
bool OpensHats() {
    auto* lobby = Find<Lobby>();
    return lobby && lobby->draftScene && lobby->draftScene->Active();
}

}  // namespace

void UIGood::ShowScore(int point, glm::vec3 court, glm::vec3 offset, Object* parent) {
    if (!OpensHats()) ShowScore2(point, court, offset, parent);
}

void UIGood::ShowScore2(int point, glm::vec3 court, glm::vec3 offset, Object* parent) {
    Float({"AniDownToUp1", AniDownToUp::TextOnCourt, {.text = Format("+{0}", point), .fontSize = 50}, white, parent},
          OnScreen(court) + offset);
}

void UIGood::ShowStaminaUse(int point, glm::vec3 screen, glm::vec3 offset, Object* parent) {
    if (OpensHats()) return;
    Float({"AniDownToUpStamina",
           Lasting(AniDownToUp::TimedText, 2),
           {.text = Format("-{0}", point), .fontSize = 33},
           {},
           parent},
          screen + offset);
}

void UIGood::ShowPoint(int point, glm::vec3 court, float fontSize) {
    // A loss brings its own minus sign: 3 shows "+3" in white and -2 shows "-2" in the other
    // colour. Zero counts as no gain and shows "0".
    const bool gain = point > 0;
    Float({"AniDownToUp",
           AniDownToUp::TextOnScreen,
           {.text = Format(gain ? "+{0}" : "{0}", point), .fontSize = fontSize},
           gain ? white : *Colour::Read("#FFB4B4")},
          OnScreen(court));
}

void UIGood::ShowGetCoin(int coins, glm::vec3 court) {
    // No colour is given here, so the widget keeps the one it has.
    Float({"AniDownToUpGetCoin", AniDownToUp::TextOnScreen, {.text = Format("+{0}", coins), .fontSize = 50}},
          OnScreen(court));
}

void UIGood::ShowGainStripe(int coins, glm::vec3 court) {
    const std::array<std::string, 4> words = {"GOOD!", "GREAT!", "AWESOME!", "AMAZING!"};
    Float({"GainStripe", AniDownToUp::Stripe, {.text = RandomPick(words), .points = Format("+{0}", coins)}},
          OnScreen(court));
}

void UIGood::ShowTooSmall(glm::vec3 court) {
    Float({"AniDownToUp", AniDownToUp::TextOnCourt, {.text = "Too Small", .fontSize = 50}, white}, OnScreen(court));
}

void UIGood::ShowText(const std::string& text, glm::vec3 screen, glm::vec3 offset, Object* parent) {
    Float({"AniDownToUpScore", AniDownToUp::TimedText, {.text = text, .fontSize = 30}, white, parent}, screen + offset);
}

void UIGood::ShowMsg(const std::string& text, glm::vec3 offset, float fontSize, Colour colour, float duration) {
    Way way = Lasting(AniDownToUp::TimedText, duration);
    // TimedText alone takes pixels, as in ShowText. With Panel the offset counts from the middle,
    // so the default of zero is centred.
    way.place = Way::Panel;
    Float({"AniDownToUp", way, {.text = text, .fontSize = fontSize}, colour}, offset);
}

void UIGood::ShowImageBlink(const std::string& picture, glm::vec3 screen, glm::vec2 size, float duration) {
    Float({"AniDownToUp", Lasting(AniDownToUp::BlinkingPicture, duration), {.picture = picture, .size = size}}, screen);
}

void UIGood::Show() {
    Float({"AniDownToUp", AniDownToUp::Text, {.text = RandomPick(praise), .fontSize = 90}, white}, {0, 150, 0});
}

void UIGood::ShowFever() {
    Float({"AniDownToUp", AniDownToUp::Text, {.text = "PERFECT!", .fontSize = 110}, white}, {0, 300, 0});
}

void UIGood::ShowFeverPass() {
    Float({"AniDownToUp", AniDownToUp::PlainText, {.text = RandomPick(praise), .fontSize = 40}, white}, {0, 350, 0});
}

void UIGood::ShowMultiplePoint() {
    Float({"AniDownToUp", AniDownToUp::PlainText, {.text = "X5"}, Colour::Read("#FF4949")}, {0, -170, 0});
}

void UIGood::ShowComingSoon() {
    Float({"AniDownToUp", AniDownToUp::PlainText, {.text = "Coming soon!", .fontSize = 50}, white}, {0, -100, 0});
}

void UIGood::ShowTurnAround() {
    ShowMsg("Turn Around!");
    // Unlike the message above, the particles need their place in pixels.
    const glm::vec3 middle(Screens::Shared().width / 2, Screens::Shared().height / 2, 0);
    if (auto* pools = Find<ObjectManager>()) pools->ActivateObject("Canvas_Particle_TurnAruond_01", middle, 1.5f);
}

void UIGood::ShowImage(const std::string& picture, Colour colour, glm::vec3 place, glm::vec2 size, float duration) {
    Float({"AniDownToUp",
           Lasting(AniDownToUp::ColouredPicture, duration),
           {.picture = picture, .size = size, .tint = colour}},
          place);
}

void UIGood::ShowImage(const char* pool, const std::string& picture, glm::vec3 place, float duration) {
    Float({pool, Lasting(AniDownToUp::Picture, duration), {.picture = picture}}, place);
}

void UIGood::ShowGetCoinMove(int coins, glm::vec3 court, glm::vec3 screen, std::function<void()> arrived) {
    // Up to 10 gems leave 0.1 seconds apart. More of them share about one second, so 50 leave
    // every 0.02 seconds. The inner max keeps a count of zero from dividing by zero.
    const float apart = std::min(1.f / float(std::max(coins, 1)), 0.1f);
    for (int i = 0; i < coins; i++) {
        // When no icon is to be had, that gem is skipped together with its call of arrived.
        // Callers can't rely on exactly as many calls as coins.
        Ref<Object> icon = Rewards::TakeIcon("gem", OnScreen(court) + glm::vec3(0, 170, 0));
        if (!icon) continue;
        // All icons are taken at once, so each stays invisible until its own wait is over.
        icon->SetScale(0);
        Sequence()
            .Wait(apart * float(i) + 0.3f)
            .Then(ScaleTo(icon.Get(), glm::vec3(1), 0.1f))
            .Then(MoveWorldTo(icon.Get(), screen, 0.3f))
            .Call([icon, arrived] {
                // Both captures are copies, because the animation runs on after this function has
                // returned.
                if (arrived) arrived();
                Rewards::GiveIcon(icon.Get());
            });
    }
}
