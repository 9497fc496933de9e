/*
 * Runs the popup that pays out a contest's gems and may lead into a second round. Open sets
 * `offer`, which picks the texts and decides what the buttons do. From Twice, both buttons reach
 * PayAndGoOn, which pays and offers Another. There the advert requests one more game, while the
 * other button leaves. bRetry makes the next ending open as TwiceAgain, whose payment ends in
 * Leave.
 */
#include "game/minigames/ContestEndGame.h"

#include "game/api/PickupGame.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Rewards.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/minigames/MiniShootingManager.h"
#include "game/people/MatchTexts.h"
#include "game/records/Competitions.h"
#include "game/records/Missions.h"

MiniShootingManager* ContestEndGame::Contest() const { return object().GetAbove<MiniShootingManager>(); }

// ---------------------------------------------------------------- What it shows

void ContestEndGame::Open(Offer what) {
    offer = what;
    const int maxGold = VX::Data::LeagueEventGame.maxGold;
    // The clamped value is kept, so PayGems pays the number shown here and can recognise the cap
    // by plain equality.
    iGold = std::clamp(iGold, 0, maxGold);
    txtEndPoint->Set(std::to_string(Contest() ? Contest()->Points() : 0));
    txtGold->Set(std::to_string(iGold));
    SetShown(txtMax, iGold >= maxGold);

    const bool done = what == Nothing, again = what == Another;
    txtGameEndDesc->Set(MatchTexts::Main(done    ? "MINI_THREEPOINT_DESC_04"
                                         : again ? "MINI_THREEPOINT_DESC_03"
                                                 : "MINI_THREEPOINT_DESC_02"));
    SetShown(AdBtn, !done);
    txtOK->Set(again ? MatchTexts::Main("MINIGAME_RETRY_BUTTON") : "X 2");
    txtThatOK->Set(done ? MatchTexts::Main("BTN_CONFIRM") : kuJsonTable::getLocalData("Common_Lang", "NO_THANKS_01"));
    object().SetActive(true);
    PlayReal(PunchScale(&object(), glm::vec3(0.1f), 0.3f, 1));
}

void ContestEndGame::OpenRetryGamePopup() {
    Open(Another);
    PayGems();
}

void ContestEndGame::RetriedOkpopup() {
    Open(Nothing);
    PayGems();
}

void ContestEndGame::PayGems() {
    Hub().fMiniGem = float(iGold);
    Rewards::AnimationGetGold(glm::vec2(GoldImg->Middle()));
    if (iGold > 0 && iGold == VX::Data::LeagueEventGame.maxGold) VX::Data::Count(deeds::minigameThrees);
}

// ---------------------------------------------------------------- Buttons

void ContestEndGame::OnAdvert() {
    Hub().WatchAd(
        [self = Ref(this), taken = offer] {
            // By the time the advert ends the popup may be gone or show another offer, which this
            // advert must not settle.
            if (!self || self->offer != taken) return;
            taken == Another ? self->OneMoreGame() : self->PayAndGoOn();
        },
        false);
}

void ContestEndGame::OnThatOK() { offer == Twice ? PayAndGoOn() : Leave(); }

/// After the first round the second one is offered, else that was all.
void ContestEndGame::PayAndGoOn() {
    // Clearing the offer makes a further advert callback for it fail the test in OnAdvert, so that
    // one doesn't pay again.
    const bool first = std::exchange(offer, None) == Twice;
    if (first) return OpenRetryGamePopup();
    PayGems();
    constexpr float untilSeen = 1.5f;
    Sequence().Owner(this).Wait(untilSeen).Call([this] { Leave(); });
}

void ContestEndGame::OneMoreGame() {
    VX::Http::LeagueEventGame::OneMoreGame(Bind(this, [this](int errorCode) {
        // After an error the popup stays open with its offer. A second answer finds the offer
        // cleared and does nothing.
        if (errorCode > 0 || offer != Another) return;
        offer = None;
        bRetry = true;
        iGold = 0;
        object().SetActive(false);
        if (Contest()) Contest()->ResetUICount();
    }));
}

void ContestEndGame::Leave() {
    object().SetActive(false);
    if (Contest()) Contest()->OnClose();
}
