// The tour's third part: gems become a hat, the hat's chips a player, who plays in the next match.

#include "game/api/Account.h"
#include "game/core/GameInfo.h"
#include "game/home/PanelMainPage.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/GameStart.h"
#include "game/match_screens/PlayPage.h"
#include "game/onboarding/TutorialController.h"
#include "game/records/PlayerList.h"
#include "game/shop/PopupBuyChip.h"
#include "game/shop/PopupBuyChipResult.h"
#include "game/shop/ShopNew.h"
#include "game/team/PageRankUp.h"
#include "game/team/PopupBuyPlayer.h"

using T = TutorialController;

namespace {

constexpr int hatGems = 1000;

ShopDraft& Draft() { return *Hub().Get<ShopNew>().draft; }
ShopPanelHat& GrandHat() { return *Draft().hatList.at(2); }

/// The steps in the shop are logged each time, all others only once from each device.
void LogAgain(const char* event) { VX::Http::Account::EventLog(event); }

}  // namespace

/// The draft's third player, or the fourth if the third is in the club already.
ShopPanelDraft& TutorialController::Signing() {
    const auto& offers = Draft().draftList;
    return *offers.at(offers.at(2)->panelOwned->OwnActive() ? 3 : 2);
}

// ---------------------------------------------------------------- To the shop

void TutorialController::Draft1() {
    Log("TUTO_2_GAME_035");
    Go(&T::Draft2);
}

void TutorialController::Draft2() {
    LogAgain("TUTO_2_GAME_036_DRAFT");
    ShopNew::bFirstVisiting = true;
    Reveal(Hub().bottomButtonShop);
    SetFocus(Hub().bottomButtonShop, &T::Draft3);
}

void TutorialController::Draft3() {
    LogAgain("TUTO_2_GAME_037");
    Hub().bottomButtonShop->Set(true);
    Wait(0.4f, &T::Draft4);
}

void TutorialController::Draft4() {
    LogAgain("TUTO_2_GAME_038");
    if (Signing().IsAffordable()) {  // the game was closed while the hat was opened
        ToCome::hat = false;
        return Draft7();
    }
    Go(&T::Draft5);
}

// ---------------------------------------------------------------- A hat

void TutorialController::Draft5() {
    LogAgain("TUTO_2_GAME_039");
    Chat("TUTO_031", &T::Draft6);
    if (Tour::owedGems >= hatGems) Promise(hatGems);  // else she gave him the gems before the game was closed
}

/// Before he spends her gems, he sees where they come from and how many he has now. Her words stay meanwhile.
void TutorialController::Draft6() {
    LogAgain("TUTO_2_GAME_040");
    if (Tour::owedGems < hatGems) return Go(&T::Draft6_Choose);
    said = true;
    panelBlock->SetActive(true);  // until the frame lies on the gems
    Promise(hatGems);
    GetReward(hatGems);
    LeadTo(&T::Draft6_Choose);
    panelNext->SetActive(true);
    Wait(0.8f, &T::Draft6_Choose);
    Mark(Ref<Object>(Hub().toGem->Parent()));
}

void TutorialController::Draft6_Choose() {
    ShowPopManager("TUTO_032");
    SetFocus(Ref<Component>(&GrandHat()), &T::Draft6_OpenPopup);
}

/// Goes on without the shop's question whether he is sure, since she has asked him to buy the hat.
void TutorialController::Draft6_OpenPopup() {
    LogAgain("TUTO_2_GAME_041");
    GrandHat().OnClick();
    Go(&T::Draft6_Buy);
}

/// A scene shows how the hat is lifted. If the server refuses, she offers the hat again.
void TutorialController::Draft6_Buy() {
    Hub().Get<PopupBuyChip>().OnOkRelease();
    AwaitSight([] { return Hub().Get<PopupBuyChipResult>().IsOpen(); }, &T::Draft6_ClosePopup, &T::Draft6_Choose);
}

void TutorialController::Draft6_ClosePopup() {
    LogAgain("TUTO_2_GAME_042");
    GameInfo::LogEvent("TUTO_OPEN_LEGEND_HAT");
    ToCome::hat = false;
    Hub().Get<PopupBuyChipResult>().OnDone();
    Draft().SetFocusOnDraft([] {});
    Wait(0.6f, &T::Draft7);
}

// ---------------------------------------------------------------- A player

void TutorialController::Draft7() {
    Reveal(Hub().bottomButtonShop);
    Hub().bottomButtonShop->Set(true);
    if (auto* page = Hub().IfMade<PageRankUp>(); page && page->IsOpen()) return AwaitNewPlayer();
    if (!Signing().IsAffordable()) return Draft13();  // somebody was signed before the game was closed
    // When the server has refused the signing, that player's page is still open and hides the list.
    if (auto* page = Hub().IfMade<PopupBuyPlayer>(); page && page->IsOpen()) page->ClosePopup();
    ShowPopManager("TUTO_036");
    SetFocus(Ref<Component>(&Signing()), &T::Draft9);
    LetHimChoose(Ref<Object>(Signing().object().Parent()));
    focusArrowUp->object().SetActive(false);  // it would hide prices
    Await([] { return Hub().Get<PopupBuyPlayer>().IsOpen(); }, &T::Draft9, &T::Draft7);
}

/// He can also go back and look at another player. He has to when he lacks the chips for this one.
void TutorialController::Draft9() {
    PopupBuyPlayer& page = Hub().Get<PopupBuyPlayer>();
    if (!page.IsOpen()) Signing().OnClick();
    if (page.isAffordable)
        SetFocus(page.btnBuyPosition, &T::Draft10_BuyPlayer);
    else
        SetFocus(PartOf(Ref(&page.object()), "btnX"), &T::Draft7);
    LetHimChoose(Ref(&page.object()));
    Await([&page] { return !page.IsOpen(); }, &T::Draft7, &T::Draft7);
}

void TutorialController::Draft10_BuyPlayer() {
    Hub().Get<PopupBuyPlayer>().OnBuy();
    AwaitNewPlayer();
}

/// The new player's page shows who has come.
void TutorialController::AwaitNewPlayer() {
    AwaitSight([] { return Hub().Get<PageRankUp>().tabToContinue->Active(); }, &T::Draft10_ClosePopup, &T::Draft7);
}

void TutorialController::Draft10_ClosePopup() {
    ToCome::signing = false;
    Hub().Get<PageRankUp>().OnClose();
    Wait(0.3f, &T::Draft11);
}

void TutorialController::Draft11() {
    LogAgain("TUTO_2_GAME_043");
    Go(&T::Draft12);  // the new player's page has already introduced him
}

void TutorialController::Draft12() {
    LogAgain("TUTO_2_GAME_044");
    Go(&T::Draft13);
}

/// He stays in the shop as long as he likes, and decides himself where he goes from there.
void TutorialController::Draft13() {
    LogAgain("TUTO_2_GAME_045");
    Reveal(Hub().bottomButtonShop);
    if (!Hub().bottomButtonShop->IsOn()) return Go(&T::Draft13_GoOn);  // after a restart
    ShowPopManager("TUTO_035");
    speaksAbove = true;  // he can buy all that is below her
    Draft13_Shop();
}

/// She doesn't repeat herself. While he opens a hat or looks at a player, she waits. She only comes along when he goes
/// on to his next match; anywhere else the tour ends.
void TutorialController::Draft13_Shop() {
    const MainUIManager& hub = Hub();
    if (hub.bottomButtonPlay->IsOn()) return Draft13_GoOn();
    if (!hub.bottomButtonShop->IsOn()) return TutoDone();
    const auto isFree = [] { return IsWatched(*Hub().Place<ShopNew>()); };
    const bool free = isFree();
    if (free) SetFocus(hub.bottomButtonPlay, &T::Draft13_GoOn);
    if (!said) focusArrowUp->object().SetActive(false);  // it would hide prices
    LetHimChoose(Ref(&hub.object()));
    Await([=] { return isFree() != free || !Hub().bottomButtonShop->IsOn(); }, &T::Draft13_Shop, &T::Draft13_Shop);
}

/// Leads to the page before his next match.
void TutorialController::Draft13_GoOn() {
    Hub().bottomButtonPlay->Set(true);
    if (auto& home = Tab().Get<PanelMainPage>(); home.object().Active()) home.OnRegularMode();  // after a restart
    Wait(0.3f, &T::Draft13_PutIn);
}

/// She lets him put a better player into his five himself, and then the next one if he has signed several.
void TutorialController::Draft13_PutIn() {
    GameStart& page = Tab().Get<GameStart>();
    if (!page.OfferBetter(true)) return TutoDone();
    SetFocus(page.better->btnPutIn, &T::Draft13_Plays);
}

/// He sees the new player among the five before she goes on. If the server refuses, she says goodbye.
void TutorialController::Draft13_Plays() {
    const auto five = [] { return Ids(Fives::Present().main); };
    Tab().Get<GameStart>().better->OnPutIn();
    const auto plays = [=, before = five()] { return !Hub().IsLoading() && five() != before; };
    Await(plays, &T::Draft13_PutIn, &T::TutoDone, 0.8f);
}

// ---------------------------------------------------------------- The next visit

/// Explains the chip shop, which the first visit has left out.
void TutorialController::SecondVisitDraft() {
    if (!Begin()) return;
    Tell("TUTO_062", &T::SecondGameObejctOff);
    Mark(Hub().Get<ShopNew>().SecondVisitFocusPosition);
}

void TutorialController::SecondGameObejctOff() { End(); }

// ---------------------------------------------------------------- Ways that nothing leads to

/// Mira waits while he reads the notice that comes before a first signing.
void TutorialController::Draft8() {
    Signing().OnClick();
    Await([] { return Hub().Get<PopupBuyPlayer>().IsOpen(); }, &T::Draft9, &T::Draft7);
}

void TutorialController::Draft_End() {
    if (Begin()) Draft13();
}
