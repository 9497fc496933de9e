/*
 * Plays the part of an advert service with a card that shows a random building of the town. Load
 * succeeds at once unless a test switch forbids it, Show uses that up and opens an AdvertCard, and
 * the card's callbacks come back as events: Earned when the clock runs out, Hidden when the card
 * is closed. A card closed early yields Hidden alone. In the card, a filled `closed` means that it
 * is still open.
 */
#include "game/lobby/InventedAdverts.h"

#include "engine/canvas/Motions.h"
#include "engine/canvas/Screens.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameProperty.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/ScreenParts.h"

// ---------------------------------------------------------------- The screen

void AdvertCard::Begin(std::function<void()> whenEarned, std::function<void()> whenClosed) {
    constexpr int seconds = 10;
    earned = std::move(whenEarned);
    closed = std::move(whenClosed);
    ShowSponsor();
    imgTimer->SetPart(1);
    Text* left = txtTimer.Get();
    // Number and picture run down together from 10 s to 0 in real time, and only then is Earn
    // called.
    Sequence()
        .Then(Count(left, seconds, 0, seconds, [left](int64_t now) { left->Set(std::to_string(now)); })
                  .With(Ease::Linear))
        .With(FillTo(imgTimer.Get(), 0, seconds).With(Ease::Linear))
        .Call([self = Ref(this)] {
            if (self) self->Earn();
        })
        .Real();
}

void AdvertCard::BeginBetween(std::function<void()> whenClosed) {
    closed = std::move(whenClosed);
    ShowSponsor();
    SetShown(groupTimer, false);
    SetShown(groupReward, false);
}

void AdvertCard::ShowSponsor() {
    constexpr int buildings = 23;
    const int building = kuUtil::Random(1, buildings);
    imgSponsor->SetPicture(GameLook::Building(building, 3));
    txtSponsor->Set(kuJsonTable::getLocalData("Built_Lang", Format("BUILDING_NAME_{0:D3}", building)));
    std::string slogan = kuJsonTable::getLocalData("Built_Lang", Format("BUILDING_DES_{0:D3}", building));
    constexpr int threes = 2;  // this gym's text ends before the name of the rating that it trains
    if (building == threes) slogan += " " + kuJsonTable::getLocalData("Team_Lang", "STAT_001");
    txtSlogan->Set(slogan);
}

void AdvertCard::Earn() {
    if (!closed) return;  // the user has closed it just before the end
    txtStay->SetActive(false);
    txtEarned->SetActive(true);
    PlayReal(PunchScale(btnClose.Get(), glm::vec3(0.3f), 0.6f));
    earned();
}

void AdvertCard::OnClose() {
    // Emptied before the call, so a second tap or the test's delayed close does nothing, and Earn
    // can tell that the card is only fading.
    const auto goOn = std::exchange(closed, nullptr);
    if (!goOn) return;
    goOn();
    constexpr float seconds = 0.3f;
    Sequence()
        .Then(FadeTo(Get<Element>(), 0, seconds))
        .Call([card = Ref(&object())] {
            if (card) card->Destroy();
        })
        .Real();
}

// ---------------------------------------------------------------- The service

namespace {

bool Tests(bool GameProperty::*trouble) { return GameInfo::Property() && GameInfo::Property()->*trouble; }

}  // namespace

void InventedAdverts::Load(Kind kind) {
    if (Tests(&GameProperty::testNoAdvert)) return happened(kind, LoadFailed);
    // Set before the event, so a handler that asks IsReady at once gets true.
    loaded[kind] = true;
    happened(kind, Loaded);
}

bool InventedAdverts::IsReady(Kind kind) const { return loaded[kind] && !Tests(&GameProperty::testNoAdvert); }

void InventedAdverts::Show(Kind kind) {
    // Even a failed showing uses up the advert, so IsReady stays false until the next Load.
    loaded[kind] = false;
    if (Tests(&GameProperty::testAdvertFails)) return happened(kind, DisplayFailed);
    auto* card = Screens::Open("AdvertCard")->Get<AdvertCard>();
    const auto closed = [this, kind] { happened(kind, Hidden); };
    if (kind == Rewarded)
        card->Begin([this] { happened(Rewarded, Earned); }, closed);
    else
        card->BeginBetween(closed);
    // Reported on opening, whether or not the user stays to the end.
    paid(kind, {"Rimward", "town", kind == Rewarded ? "gift" : "break", "full screen"});
    // After 1 s the clock of 10 s still runs, so a rewarded card closes with Hidden and without
    // Earned.
    if (Tests(&GameProperty::testAdvertCloses))
        AfterReal(1, [card = Ref(card)] {
            if (card) card->OnClose();
        });
}

void InventedAdverts::OpenTestSuite() {
    // The empty function is needed: with `closed` unset, OnClose would return early and the card
    // would stay.
    Screens::Open("AdvertCard")->Get<AdvertCard>()->BeginBetween([] {});
}
