// Decides where the tour's frame, its hand and Mira's bubble are in each frame.

#include "engine/canvas/Motions.h"
#include "engine/core/Loop.h"
#include "engine/core/Touches.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/CourtLabels.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/onboarding/TutorialController.h"

/// Lays the frame on the marked part and follows it. The frame first waits until a popup has sprung in, but not until a
/// pulsing card stands still.
void TutorialController::PlaceFocus() {
    constexpr float margin = 6, nearly = 1, beat = 20, smallest = 60;
    if (room) OpenRoom();
    Area now;
    if (marked && marked->object().Active()) {
        now = AreaOf(*marked);
        marked->object().Each([&](const Object& part) {  // these two parts stick out of their card or button
            if (!part.Active() || (part.name != "skillOffer" && part.name != "imgBuilding")) return;
            const Area its = AreaOf(*part.Get<Element>());
            now.low = glm::min(now.low, its.low), now.high = glm::max(now.high, its.high);
        });
    }
    const bool there = now.high.x - now.low.x > smallest;
    now.low -= margin, now.high += margin;
    const float moved = glm::distance(now.low, place.low) + glm::distance(now.high, place.high);
    const bool still = moved < nearly;
    Object* frame = &focus->object();
    const bool shown = frame->OwnActive();
    frame->SetActive(there && (moved < beat || shown));
    btnUpgrade->object().SetActive(frame->OwnActive() && hold);
    if (there && !(still && shown)) {
        LayOver(*focus, now);
        LayOver(*btnUpgrade, now);
        Darken(now);
        PlaceHand(now);
    }
    if (frame->OwnActive() && !shown) {                                 // the frame appears and closes in on the part
        panelBlock->SetActive(false);                                   // this has darkened the screen until now
        const bool onCourt = inMatch && !PopUpController::IsAnyOpen();  // the court stays bright
        focusPunchMask->SetAlpha(onCourt ? 0 : 1);
        frame->SetScale(1.2f);
        PlayReal(ScaleTo(frame, glm::vec3(1), 0.3f).With(Ease::Soft));
    }
    place = now;
    PlaceBubble(there ? &now : nullptr);
    Point(there ? &now : nullptr);
}

/// The area of a part, in units of the tour's canvas, from its lower left corner.
TutorialController::Area TutorialController::AreaOf(const Element& part) const {
    const glm::vec2 corner = stage->Get<Element>()->Corners()[0];
    const float unit = stage->WorldScale().x;
    const auto corners = part.Corners();
    Area area{glm::vec2(1e9f), glm::vec2(-1e9f)};
    for (const glm::vec2& one : corners) {
        area.low = glm::min(area.low, (one - corner) / unit);
        area.high = glm::max(area.high, (one - corner) / unit);
    }
    return area;
}

bool TutorialController::IsOnWords(glm::vec2 pixel) const {
    return popManager->object().OwnActive() && txtPopText->object().Parent()->Get<Element>()->Covers(pixel);
}

/// He has tapped on the hand, or just beside the frame: he means the marked part.
bool TutorialController::MeansFocus() const {
    constexpr float fingertip = 45;
    const glm::vec2 pixel = Touches::Place();
    const glm::vec2 finger = (pixel - stage->Get<Element>()->Corners()[0]) / stage->WorldScale().x;
    if (IsOnWords(pixel)) return false;
    return (focusArrowUp->object().Active() && focusArrowUp->Covers(pixel)) ||
           glm::distance(finger, glm::clamp(finger, place.low, place.high)) < fingertip;
}

TutorialController::Area TutorialController::AreaOfFive() const {
    return AreaOf(*Tab().Get<PanelIngame>().players.front()->object().Parent()->Get<Element>());
}

TutorialController::Area TutorialController::AreaOfRoom() const {
    Area free = AreaOf(*room);
    if (roomEnd) free.low.y = std::max(free.low.y, AreaOf(*roomEnd).low.y);
    return free;
}

/// Darkens all that takes no taps: everything but the frame and the part where he may choose. Both masks are children
/// of the frame and move with it.
void TutorialController::Darken(const Area& marked) const {
    const Area bright = room ? AreaOfRoom() : Area{marked.low, marked.low};
    LayOver(*focusPunchMask, {bright.low - marked.low, bright.high - marked.low});
    LayOver(*dark, {marked.low - bright.low, marked.high - bright.low});
}

/// Lets him tap where he may choose, but only after a moment: a tap before that was still meant for her words.
void TutorialController::OpenRoom() const {
    constexpr double moment = 0.5;
    LeaveFree(AreaOfRoom());
    panelRest->SetActive(Clock::realNow < begun + moment);
}

void TutorialController::LayOver(Element& what, const Area& area) const {
    what.SetAnchors(
        {.low = {0, 0}, .high = {0, 0}, .position = (area.low + area.high) * 0.5f, .size = area.high - area.low});
}

/// Lets taps through in this area. All that is above and below it takes none.
void TutorialController::LeaveFree(const Area& area) const {
    const glm::vec2 whole = stage->Get<Element>()->Size();
    LayOver(*aboveFive, {{0, area.high.y}, whole});
    LayOver(*belowFive, {{0, 0}, {whole.x, area.low.y}});
}

/// Puts the bubble at its usual height, or above or below the marked part if it would cover that. In a match it is
/// smaller and stands right above the cards, so that it doesn't hide the baskets.
void TutorialController::PlaceBubble(const Area* part) {
    constexpr float usual = 600, tall = 420, gap = 60, edge = 150;  // canvas units, with her head
    constexpr float air = 40;                                       // the part of `tall` above her head
    constexpr float small = 0.75f, badge = 60;                      // badge: the sign above a card that is ready
    const float hand = focusArrowUp->object().OwnActive() ? 150 : gap;
    const float high = stage->Get<Element>()->Size().y;
    // In a popup that he may use, she stands right above its buttons and doesn't hide what he can spend.
    float at = room && PopUpController::IsAnyOpen() ? 510 : usual;
    if (speaksBelow) {
        at = edge;
    } else if (speaksAbove) {
        at = high - tall + air;
    } else if (part && at < part->high.y + gap && at + tall > part->low.y - hand) {
        if (part->high.y + gap + tall < high - edge)
            at = part->high.y + gap;
        else
            at = std::max(part->low.y - hand - tall, edge);
    }
    const bool onCards = inMatch && !PanelBlockSkillBG->OwnActive();
    if (onCards) at = AreaOfFive().high.y + badge;
    const Object* clutch = Hub().Place<PanelClutchTime>().Get();
    if (clutch && clutch->Active()) at = edge;  // the announcement of clutch time stands in the middle
    Object& bubble = popManager->object();
    bubble.SetScale(onCards ? small : 1);
    const glm::vec3 rest = bubble.RestingPlace();
    if (!part && !inMatch && lines > 1) return;  // she goes on talking where she is
    glm::vec3 now = bubble.Position();
    const float goal = rest.y + at - usual, share = lines > 1 ? 1 - std::exp(-7 * Clock::realDelta) : 1;
    now.y += (goal - now.y) * share;
    bubble.SetPosition(now);
}

/// Nothing behind her can be touched, and not where she has just been either, since a tap there was meant for her.
void TutorialController::KeepHerPlace() {
    constexpr double moment = 0.8;
    constexpr float nearly = 20;
    const auto both = [](const Area& one, const Area& other) {
        return Area{glm::min(one.low, other.low), glm::max(one.high, other.high)};
    };
    const bool speaks = popManager->object().OwnActive();
    Area now;
    if (speaks) now = both(AreaOf(*popManager->Get<Element>()), AreaOf(*popManagerAni->Get<Element>()));
    const bool stays = speaks && glm::distance(now.low, hers.low) < nearly;
    if (stays || Clock::realNow - seen > moment) hers = now;
    if (stays) seen = Clock::realNow;
    const bool kept = hers.high.x > hers.low.x;
    herPlace->object().SetActive(kept);
    if (kept) LayOver(*herPlace, speaks ? both(hers, now) : hers);  // else it would be arranged in each frame
}

/// Puts the pointing hand below the marked part, or above it when the screen ends there. In a match his five cards are
/// there, so the hand comes from the side that has room.
void TutorialController::PlaceHand(const Area& part) {
    constexpr float size = 190, outside = 45, quarterTurn = glm::half_pi<float>();
    const auto place = [this](glm::vec2 anchor, glm::vec2 offset, float turn) {
        focusArrowUp->SetAnchors({.low = anchor, .high = anchor, .position = offset, .size = glm::vec2(size)});
        focusArrowUp->object().SetRotation(glm::angleAxis(turn, glm::vec3(0, 0, 1)));
    };
    if (part.low.y >= size) return place({0.7f, 0}, {0, -outside}, 0);
    if (!inMatch) return place({0.7f, 1}, {0, outside}, 2 * quarterTurn);
    const bool fromRight = part.high.x + size < stage->Get<Element>()->Size().x;
    fromRight ? place({1, 0.5f}, {outside, 0}, quarterTurn) : place({0, 0.5f}, {-outside, 0}, -quarterTurn);
}

/// Mira looks and points to the marked part.
void TutorialController::Point(const Area* part) {
    if (popReward->object().OwnActive()) return popManagerAni->Strike(Mira::Surprised);
    if (!part) return popManagerAni->Strike(lines % 2 ? Mira::Hello : Mira::Up);
    const Area her = AreaOf(*popManagerAni->Get<Element>());
    const glm::vec2 middle = (her.low + her.high) * 0.5f;
    const glm::vec2 way = glm::clamp(middle, part->low, part->high) - middle;
    if (std::abs(way.x) > 1.3f * std::abs(way.y)) return popManagerAni->Strike(way.x < 0 ? Mira::Left : Mira::Right);
    popManagerAni->Strike(way.y < 0 ? Mira::Down : Mira::Up);
}
