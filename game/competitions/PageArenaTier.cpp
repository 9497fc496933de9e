/*
 * Plays the change of tier after a duel. Init fixes the old and the new tier and the words for the
 * direction, then shows the page, and Shown starts the motion that swaps the insignia. A tap leads
 * on to the arena, but not right after the page has appeared.
 */
#include "game/competitions/PageArenaTier.h"

#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/Dual.h"

namespace Data = VX::Data;

void PageArenaTier::Init() {
    // Both tiers are set before the page becomes active, because the motion reads them.
    before = Tab().prevAreanTier;
    now = Data::DualResult.tier;
    // An equal tier counts as upwards, and UpTierMotion uses the same test, so words and motion
    // agree.
    const bool up = now >= before;
    flagCountText->Set(Format("{0:n0}", Data::DualResult.flag));
    pageNameText->Set(Nick(Data::Account.nick));
    daysText->Set(OutOf(Data::League.days, 7));
    tierBackgroundImg->SetPicture(up ? "tier-up" : "tier-down");
    tierChangeText->Set(MatchTexts::Main(up ? "DUEL_TIER_UP" : "DUEL_TIER_DOWN"));
    SetShown(cheer, up);
    object().SetActive(true);
}

void PageArenaTier::Shown() {
    shownAt = Clock::realNow;
    UpTierMotion();
}

/// The old insignia trembles and gives way to the new one: upwards with a bang, downwards it falls out of the screen.
Routine PageArenaTier::UpTierMotion() {
    const bool up = now >= before;
    Object& insignia = tierImg->object();
    Object& words = tierChangeText->object();
    // Motions left from an earlier showing are ended first, or they would go on moving what is
    // reset below.
    Tween::KillOf(&insignia);
    Tween::KillOf(&words);
    insignia.SetPosition(insignia.RestingPlace());
    insignia.SetScale(0.8f);
    words.SetScale(0);
    tierImg->SetPicture(GameLook::ArenaTier(before));
    // The old insignia stands for 0.4 seconds and trembles for 0.6. The new one appears after 1
    // second on the way up and after 1.5 on the way down, because of the fall.
    co_await RealSeconds(0.4f);
    PlayReal(up ? PunchScale(&insignia, glm::vec3(0.15f), 0.6f) : PunchPosition(&insignia, {18, 0, 0}, 0.6f));
    co_await RealSeconds(0.6f);
    if (!up) {
        PlayReal(MoveBy(&insignia, {0, -1600, 0}, 0.45f).With(Ease::InCubic));
        co_await RealSeconds(0.5f);
        // The fall has left it 1600 below its place, so it is put back before the new picture is
        // set.
        insignia.SetPosition(insignia.RestingPlace());
    }
    tierImg->SetPicture(GameLook::ArenaTier(now));
    GameSound::Play(up ? "show_levelup" : "lose_show");
    if (up) MainUIManager::ShowFxConfetti();
    // Upwards it shrinks from 1.7 to its full size, downwards it grows from nothing.
    insignia.SetScale(up ? 1.7f : 0);
    PlayReal(ScaleTo(&insignia, glm::vec3(1), 0.35f).With(Ease::Lively));
    SpringIn(words, 0.15f);
}

void PageArenaTier::OnClickTapScreen() {
    if (!IsTooSoon(shownAt)) Tab().MovePage(PlayPageFlow::ArenaPage);
}
