/*
 * Moves one dark backdrop among the popups and lends the background to a page. Unforced requests
 * for the backdrop are counted, and it hides when the count is back at 0. `FadeBlackBg` only makes
 * it transparent and leaves `fades` set, so that the next call that shows or places it darkens it
 * again.
 */
#include "game/core/Lobby.h"

#include "engine/canvas/Motions.h"
#include "game/core/GameInfo.h"
#include "game/core/ScreenParts.h"

void Lobby::HoldMatch() const {
    if (GameInfo::IsPlaying()) Loop::Hold(true);
}

void Lobby::SetActiveBlackBg(bool active, bool force) {
    // Forced hiding forgets all requests: after three of them, the next unforced one starts again
    // at 1.
    if (force && !active)
        refCountBlackBg = 0;
    else
        refCountBlackBg = std::max(0, refCountBlackBg + (active ? 1 : -1));
    if (!bgBlack) return;
    const bool shown = force ? active : refCountBlackBg > 0, was = bgBlack->object().OwnActive();
    bgBlack->object().SetActive(shown);
    if (shown && !was) bgBlack->SetAlpha(0);
    if (shown && (!was || fades)) Darken();
    fades = false;
}

/// Fades the backdrop in while the popup springs in.
void Lobby::Darken() {
    Tween::KillOf(bgBlack.Get());
    Play(FadeTo(bgBlack.Get(), 1, 0.3f));
}

void Lobby::PutBlackBgBehind(Object* popup) {
    if (!bgBlack) return;
    Object& backdrop = bgBlack->object();
    if (!popup) {
        SetActiveBlackBg(false, true);
        if (popupGroup) backdrop.SetParent(popupGroup.Get(), false);
        return backdrop.SetSiblingIndex(0);
    }
    if (std::exchange(fades, false)) Darken();
    backdrop.SetParent(popup->Parent(), false);
    const int now = backdrop.SiblingIndex(), place = popup->SiblingIndex();
    // Taking the backdrop out shifts what follows it. From 0, with the popup at 3, the popup
    // slides to 2, so 2 is right behind it; from 5, the backdrop takes 3 and pushes the popup to
    // 4.
    backdrop.SetSiblingIndex(now < place ? place - 1 : place);
}

void Lobby::DarkenAtOnce(Object& popup) {
    PutBlackBgBehind(&popup);
    Tween::KillOf(bgBlack.Get(), true);
}

void Lobby::FadeBlackBg(float seconds) {
    if (!bgBlack || !bgBlack->object().OwnActive()) return;
    fades = true;
    Tween::KillOf(bgBlack.Get());
    PlayReal(FadeTo(bgBlack.Get(), 0, seconds));
}

void Lobby::AttachBG(Object& page) {
    if (!bgGroup) return;
    // A second page that takes the background over must not save the `true` set below as the state
    // to restore.
    if (!attached) bBGGroupActiveState = bgGroup->OwnActive();
    attached = true;
    bgGroup->SetParent(&page, false);
    bgGroup->SetSiblingIndex(0);
    bgGroup->SetActive(true);
}

void Lobby::RestoreBG() {
    if (!attached || !bgGroup) return;
    attached = false;
    bgGroup->SetParent(canvasRoot.Get(), false);
    bgGroup->SetSiblingIndex(0);
    bgGroup->SetActive(bBGGroupActiveState);
}

void Lobby::ShowBG(bool on) {
    if (attached)
        bBGGroupActiveState = on;
    else
        SetShown(bgGroup, on);
}
