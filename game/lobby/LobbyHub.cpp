#include "engine/canvas/Canvas.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Touches.h"
#include "game/api/Account.h"
#include "game/api/NetworkManager.h"
#include "game/core/GameInfo.h"
#include "game/core/Known.h"
#include "game/core/ObjectManager.h"
#include "game/core/PageBase.h"
#include "game/core/ScreenParts.h"
#include "game/core/StageManager.h"
#include "game/core/TabAndScrollView.h"
#include "game/core/Tour.h"
#include "game/core/WayBack.h"
#include "game/lobby/Adverts.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/Alarms.h"
#include "game/records/BattlePass.h"
#include "game/records/Built.h"
#include "game/records/Offers.h"
#include "game/records/Reward.h"
#include "game/records/Shop.h"
#include "game/records/Tactics.h"

namespace Data = VX::Data;
using VX::Http::HttpRequest;

// ---------------------------------------------------------------- Coming and going

void MainUIManager::Created() {
    if (!Find<NetworkManager>()) {  // for pictures of the lobby, samples stand in the play tab's place
        bottomButtonPlay->shows = nullptr;
        return SetShown(Place("playPage"), false);
    }
    if (NetworkManager::_sessionKey.empty()) return Scenes::Load("Title");
    TopUIFirstSetting();
    Touches::SetMulti(false);
    ValdrixAdManager::Begin();
    NetworkManager::IsPurchaseProcessing = [] { return ValdrixAdManager::bPurchaseProcess; };
    Data::alarms.lobby = [self = Ref(this)] {
        if (self) self->UpdateAlarm();
    };
    Data::alarms.playTab = Data::alarms.lobby;
    Data::alarms.badgeUnlocked = [self = Ref(this)](int missionType) {
        if (self) UnLockUpdateBadge(missionType);
    };
    Data::alarms.eventOnce = [](const std::string& event) {
        VX::Http::Account::EventLog(event, VX::Http::Account::bUnique);
    };
    UpdateAlarm();
}

void MainUIManager::Started() {
    chosen = bottomButtonPlay;
    for (const auto& tab :
         {bottomButtonPlay, bottomButtonTeam, bottomButtonShop, bottomButtonRank, bottomButtonBuilt}) {
        // A match waits behind the other tabs.
        tab->BeforeChange([this, plays = tab == bottomButtonPlay](bool on) {
            if (on) plays ? Loop::Hold(false) : HoldMatch();
        });
        // Pages over one tab are closed when the user chooses another one.
        tab->OnChange([this, tab, plays = tab == bottomButtonPlay](bool on) {
            if (!on) return;
            PageBase::CloseAll();
            const bool again = std::exchange(chosen, tab) == tab;
            if (plays && GameInfo::IsPlaying())
                WayBack::Press(Place("playPage").Get());  // closes the drawer over the match
            else if (plays && again)
                Place("playPage")->Get<LobbyTab>()->ShowFirstPage();
            if (MatchWaits()) HoldMatch();  // a popup may have stayed open
            UpdateHall();                   // closing a page brings back the background of the tab before
        });
    }
}

void MainUIManager::Frame() {
    for (Counter* counter : {&gem, &coin, &ball}) {
        if (!counter->running) continue;
        counter->Step();
        if (counter->progress >= 1) counter->running = false;
    }
    if (hideWhenFree && !NetworkManager::IsPurchaseProcessing()) HideLoading();
}

/// A match that has waited goes on as soon as it can be seen again.
void MainUIManager::LateFrame() {
    if (Loop::IsHeld() && !MatchWaits()) Loop::Hold(false);
}

bool MainUIManager::MatchWaits() const { return std::ranges::any_of(AllMade<LobbyTab>(), &LobbyTab::MatchWaits); }

void MainUIManager::Hidden() { Loop::Hold(false); }

// ---------------------------------------------------------------- Getting about

void MainUIManager::Open(const Ref<Object>& screen) {
    Hub().HoldMatch();
    Screens::Make(*screen);
    if (auto* popup = screen->Get<PopUpController>())
        popup->OpenPopup();
    else if (auto* page = screen->Get<PageBase>())
        page->Open();
    else
        screen->SetActive(true);
}

void MainUIManager::OnOpen(const std::string& place) { Open(Place(place)); }

void MainUIManager::ShowNotReady() {
    constexpr float seconds = 1.5f;  // the length of its animation, however fast a match runs
    ShowOver("NotProgressPopUp", seconds * Clock::scale);
}

/// Whatever hides the tabs also shows them again. Nothing else does, not even the return to the game: they would cover
/// the button of a reward box that is still open. During automatic play, several of the pages named here may be open at
/// once, so the tabs come back when the last one has closed.
void MainUIManager::ShowTabs(bool on) {
    auto* hub = Find<MainUIManager>();
    if (!hub) return;
    for (const Ref<Object>& page : {hub->Place("settingPage"), hub->Place("pageLevelUp"), hub->Place("openReward")})
        if (page && page->Active()) on = false;
    SetShown(hub->MainBottomButton, on);
}

void MainUIManager::ShowLobby(bool on) {
    object().Get<Canvas>()->SetEnabled(on);
    auto* stage = Find<StageManager>();
    if (!stage || !stage->stageObject) return;
    if (!on) courtShown = stage->stageObject->OwnActive();
    const bool held = Loop::IsHeld();
    Loop::Hold(false);  // or the court would count as a screen over the match, and would go on while the match waits
    stage->stageObject->SetActive(on && courtShown);
    Loop::Hold(held);
}

Object* MainUIManager::ShowOver(const std::string& pool, float seconds) {
    auto* pools = Find<ObjectManager>();
    Object* widget = pools ? pools->GetObject(pool) : nullptr;
    if (!widget) return nullptr;
    widget->SetActive(true);
    pools->PushObject(pool, widget, seconds);
    return widget;
}

ShopTab& MainUIManager::Shop() const {
    const Ref<Object> place = Place("shopNew");
    Screens::Make(*place);
    return *place->Get<ShopTab>();
}

void MainUIManager::MoveToShop(int tab) {
    bottomButtonShop->Set(true);
    Place("shopNew")->Get<TabAndScrollView>()->SetTabButton(std::min(tab, resources));
}

void MainUIManager::MoveToShopClosePopUp(int tab) {
    PopUpController::CloseAllPopup();
    MoveToShop(tab);
}

/// While the tabs are hidden, some page needs their room. A page with a back arrow, such as the map of the minigames,
/// stays open behind the shop. A page without one, such as a reward box, wants an answer first, so the shop doesn't
/// open.
void MainUIManager::OnReleaseGoToShop(int tab) {
    if (!MainBottomButton->OwnActive() && !WayBack::Front()) return;
    bTopMenuClick = true;
    PageBase::CloseAll();
    MoveToShopClosePopUp(tab);  // the top bar also lies over popups in which the user pays
    After(1, [self = Ref(this)] {
        if (self) self->bTopMenuClick = false;
    });
}

void MainUIManager::OnReleasePlus(int kind) {
    const bool single = kind == Data::RewardType::Ball && !Shop().HasPackOf(kind);
    OnReleaseGoToShop(single ? draft : resources);
    if (single && bottomButtonShop->IsOn()) Shop().ShowChipShop();
}

void MainUIManager::OnMoveToShop() { Shop().LeadTo(Data::RewardType::TacticsCoin); }

void MainUIManager::UpdateHall() {
    const Ref<Object> court = Place("panelIngame");
    ShowBG(!(court && court->Active()) && !Place("builtObject")->Active());
}

bool MainUIManager::PlaysUnseen() const { return !bottomButtonPlay->IsOn() || PageBase::Front(); }

void MainUIManager::WatchAd(std::function<void()> callback, bool bShowPopup) {
    Get<PopupAdTicket>().Open(std::move(callback), bShowPopup);
}

void MainUIManager::DestroyExposeScroll() {
    for (LobbyTab* tab : AllMade<LobbyTab>()) tab->DestroyExposeScroll();
}

// ---------------------------------------------------------------- Red dots

void MainUIManager::ShowDot(const Ref<Object>& dot, int count) {
    if (!dot) return;
    dot->SetActive(count > 0 && Known::Has(Known::Dots));  // at first, nothing calls a new user away
    if (auto* number = dot->GetBelow<Text>()) number->Set(std::to_string(count));
}

/// The dots are reckoned from the records, so that no page need be made for its dot. Tabs that are already made refresh
/// their own dots. The play tab always is, and its dot is the sum of those inside.
void MainUIManager::UpdateAlarm() {
    Known::Show(&bottomButtonRank->object(), Known::Standings);
    Known::Show(&bottomButtonBuilt->object(), Known::Town);
    ShowDot(alarmTeam, Known::News(Known::Rest, Data::SetPlay.GetMissingCount()));

    const auto news = ShopNews();
    ShowDot(alarmShop, news[draft] + news[pass] + news[resources]);
    ShowDot(alarmRank, 0);
    UpdateTownAlarm();

    for (LobbyTab* tab : AllMade<LobbyTab>()) tab->UpdateAlarm();
}

std::array<int, 3> MainUIManager::ShopNews() {
    const auto& offers = Data::ShopEventNewInfo;
    if (!Known::Has(Known::Rest)) return {Data::AdReward.freeBoxAvailable(), 0, 0};
    return {Data::AdReward.freeBoxAvailable(), Data::BattlePass.IsAvailableReward(),
            Data::Shop.IsAvailableGoldAd() + offers.IsWinBankNew() + offers.IsLoseBankNew() + offers.IsGiftReady()};
}

void MainUIManager::UpdateTownAlarm() {
    const auto isFull = [](const auto& building) { return building->owned && building->IsMaxBall(); };
    const int full = int(std::ranges::count_if(Data::Built.building, isFull));
    ShowDot(alarmBuilt, std::max(full, int(Data::Built.GetGenBall() > 0)));
}

// ---------------------------------------------------------------- The server

void MainUIManager::ShowOfflineEarning() {
    // A minigame would go on behind the popup, and the user would lose it. The play tab asks again after the game.
    if (bHoldCheckPopup) return;
    TakeOfflineEarning([this](int earned) {
        auto& popup = Get<MessagePopup>("popupOffline");
        if (!popup.IsOpen()) popup.Open();  // or it would have to be closed twice
        popup.SetInfo(GameInfo::NumberToUnitString(uint64_t(earned), 2), MessagePopup::Ok,
                      [self = Ref(this), from = Ref(popup.Get<Element>())] {
                          if (self && from) self->AnimationGet(Data::RewardType::Dollar, from->Middle(), 5);
                      });
    });
}

void MainUIManager::TakeOfflineEarning(std::function<void(int dollars)> taken) {
    if (!NetworkManager::bEarnsAway) return;
    NetworkManager::bEarnsAway = false;
    VX::Http::Account::OfflineEnd(Bind(this, [taken] {
        if (const int earned = std::exchange(Data::Account.offlineEarning, 0); earned > 0) taken(earned);
    }));
}

void MainUIManager::StartCheckServerState() {
    if (HttpRequest::_serviceState == 1) return;
    ShowErrorPopup(ErrorCode::Maintenance, [self = Ref(this)] {
        HttpRequest::_serviceState = 1;
        Tween::KillAll();
        if (self) self->ShowLoading(true);
        Scenes::LoadInBackground("Title");
    });
}
