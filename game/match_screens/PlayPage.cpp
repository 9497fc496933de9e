/*
 * Runs the match tab as a chain of steps: the flow says where the user is, Next works out the step
 * after it from the season's records and the last result, and ShowPage turns that into the one
 * page on display. Changing the flow alone shows nothing, so SwitchFlow has to be followed by
 * ShowPage, while MovePage does both for a jump. When the tab is hidden in the middle of a waiting
 * match, the speed-up is put aside and given back when the tab returns. The red dots are all
 * counted in UpdateAlarm and passed on to the pages made so far.
 */
#include "game/match_screens/PlayPage.h"

#include "game/api/AdReward.h"
#include "game/api/Gifts.h"
#include "game/api/NetworkManager.h"
#include "game/competitions/PanelOpponentInfo.h"
#include "game/competitions/PanelPlayoffAdvance.h"
#include "game/core/GameInfo.h"
#include "game/core/GameSound.h"
#include "game/core/Known.h"
#include "game/core/kuUtil.h"
#include "game/core/ScreenParts.h"
#include "game/core/Tour.h"
#include "game/core/WayBack.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameSave.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/SeasonEndTimer.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/Alarms.h"
#include "game/records/Badge.h"
#include "game/records/Competitions.h"
#include "game/records/Mail.h"
#include "game/records/Missions.h"
#include "game/records/Spin.h"
#include "game/shop/Attendance.h"
#include "game/shop/DaliyMission.h"
#include "game/shop/FreeReward.h"
#include "game/shop/GiftBox.h"
#include "game/shop/PopupInventory.h"
#include "game/shop/PopupSpecialMission.h"
#include "game/shop/Spin.h"

namespace Data = VX::Data;
using Flow = PlayPageFlow;

// ---------------------------------------------------------------- Coming and going

void PlayPage::Created() {
    Find<PlayPage>();  // so that it is found later too, when another tab hides it
    // The handler sits in the shared records and may be called when this page is gone, hence the
    // test of its own reference.
    Data::alarms.guideMission = [self = Ref(this)] {
        if (self) self->UpdateGuideMission();
    };
    court.Use();
    seasonEndTimer = object().Add<SeasonEndTimer>();
    SpeedUpTimeScale(false);
    // ShowPage brings it up once the flow reaches Ingame.
    SetShown(Place("panelIngame"), false);
}

void PlayPage::Started() {
    UpdateAlarm();  // the server may be long in telling of new gifts
    const auto& badges = Data::Account.badge;
    // True only if every entry is 0. With {0, 1, 0} two zeros stand against a size of three, and
    // no request goes out.
    const bool none = std::ranges::count(badges, 0) == std::ssize(badges);
    if (none && !NetworkManager::_sessionKey.empty()) VX::Http::Badge::UpdateBadges({1, 0, 0});  // no club in previews
}

void PlayPage::Shown() {
    SetTabs(flow == Flow::Ingame || flow == Flow::ResultStat);
    CountGifts();
    if (!speedWaits) return;
    // Cleared before the speed-up is switched on, so one pause in Hidden leads to one resumption
    // here.
    speedWaits = false;
    SwitchSpeedUp(true);
}

/// After this request the server no longer tells how the last season has ended, so that has to be shown first.
void PlayPage::CountGifts() {
    if (Data::LeagueSeasonReward.isAvailable) return;
    if (Find<NetworkManager>() && !NetworkManager::_sessionKey.empty())
        VX::Http::GiftBox::GetGiftCount(Bind(this, [] { Hub().UpdateAlarm(); }));
}

// The countdown is kept up only while the group of further buttons is open. Its text is left alone
// as long as a free spin waits, because there is no time to tell then.
void PlayPage::LateFrame() {
    if (!btnMoreGroup->OwnActive() || !btnSpin) return;
    const bool free = Data::Spin.isAvailableFree();
    btnSpin->SetButtonActive(free);
    if (!free) btnSpin->txtTimer->Set(kuJsonTable::getLocalTimeFormat(Data::Spin.freeRemainTime, false, 3));
}

/// Matches that follow each other by themselves needn't be seen, but what the opponent's cards tell must stay true.
bool PlayPage::MatchWaits() const {
    // With automatic matches on, going to another tab lets the match run on, although the court is
    // covered. Opening the opponent's panel makes it wait even then.
    const bool goesOn = AutoGameManager::IsOn() && !Place<PanelOpponentInfo>()->OwnActive();
    return GameInfo::IsPlaying() && IsCovered() && !goesOn;
}

bool PlayPage::IsCovered() const {
    return IsMoreOpen() || Place<PanelOpponentInfo>()->OwnActive() || !IsWatched(object());
}

// The order matters: MatchWaits looks at the opponent's panel, so that is closed before the
// question is asked. With automatic matches on, the speed-up therefore goes on in another tab,
// even if the panel was open on leaving.
void PlayPage::Hidden() {
    SetTabs(false);
    SetShown(btnMoreGroup, false);
    SetShown(Place<PanelOpponentInfo>(), false);
    if (!MatchWaits() || !VX::Data::AdReward.IsSpedUp()) return;
    // Remembered for Shown. It is set only if the speed-up was really running, so returning never
    // switches on one the user didn't have.
    speedWaits = true;
    SwitchSpeedUp(false);
}

// The bar belongs to the hub and serves every tab, so Hidden has to give it back its full height.
// Without a hub, or before its bar exists, nothing happens.
void PlayPage::SetTabs(bool slim) const {
    const auto* hub = Find<MainUIManager>();
    if (!hub || !hub->MainBottomButton) return;
    hub->MainBottomButton->Get<Element>()->SetHeight(slim ? 124 : 176);
    if (object().Active() && !GameInfo::IsPlaying())  // else it tells the score
        hub->bottomButtonPlay->object().GetBelow<Text>()->Set(MatchTexts::Main("MAIN_MENU_001"));
    // A tab may be missing or have no MainBottomButton; it is passed over.
    for (const Ref<Toggle>& tab : {hub->bottomButtonPlay, hub->bottomButtonTeam, hub->bottomButtonShop,
                                   hub->bottomButtonRank, hub->bottomButtonBuilt})
        if (auto* button = tab ? tab->Get<MainBottomButton>() : nullptr) button->SetSlim(slim);
}

void PlayPage::Destroyed() {
    speedUp.Cancel();
    staminaBoost.Cancel();
}

// The order counts. The match panel comes first because the boosts need its buttons. If
// CheckSaveData answers true, Init ends there, without setting up the score and cards and without
// moving the flow.
void PlayPage::Init() {
    Get<PanelIngame>();  // holds the boosts' buttons
    ResumeStaminaBoost();
    if (IngameSave::CheckSaveData()) return;
    Get<PanelIngame>().InitTop();
    Get<PanelIngame>().InitPlayers();
    ClutchTimeBtn(false);
    InitSpeedUp();
    // The flow stays at Beginning here, so the first page is still to be chosen when the tour is
    // ahead.
    if (Tour::IsAhead()) return Hub().Open(Place("panelTeamCreateDone"));  // its button leads on
    SwitchFlow();
    ShowPage();
    if (IngameSave::IsTooLate()) return Hub().OpenPopupMessage(MatchTexts::Main("DAILY_TOUR_008"));
    Hub().CheckPopup();
}

// ---------------------------------------------------------------- From page to page

namespace {

/// The first page of a visit. The day says which games are played, unless all of them are over.
Flow FirstPage() {
    const auto& league = Data::League;
    const bool tour = Tour::IsFirstEvening();
    if (!tour && (league.IsRegularComplete() || Data::LeaguePlayoff.table.gameover == 1)) return Flow::MainPage;
    // Set before the page is chosen, since PageOfFlow and AfterFront go by it later.
    GameInfo::gameType = tour ? int(GameType::Regular) : league.gameType;
    // A round is new while no game of it is played: 0 wins and 0 losses. At 1 to 0 the visit
    // begins on the main page, whatever IsNews says.
    const bool newRound = GameInfo::gameType == GameType::Playoff && league.po_win + league.po_lose == 0;
    return newRound && PanelPlayoffAdvance::IsNews() ? Flow::PlayoffAdvance : Flow::MainPage;
}

/// From the page of a competition to its next game, or to the other competitions when it has none.
Flow AfterFront() {
    const int type = GameInfo::gameType;
    // The regular season is left when it is complete, the playoffs as soon as the league's own
    // game type is no longer Playoff.
    const bool season = (type == GameType::Regular && Data::League.IsRegularComplete()) ||
                        (type == GameType::Playoff && type != Data::League.gameType);
    // No front page belongs to NA, so Front shows nothing until another game type is set. A
    // finished cup keeps its type.
    if (season) GameInfo::gameType = GameType::NA;
    const bool cup = type == GameType::Tournament && Data::LeagueTournament.gameover == 1;
    return season || cup ? Flow::EventGameMenu : Flow::Match;
}

Flow AfterBoxScore() {
    constexpr int champion = 4;
    const auto& result = Data::LeagueGameResult;
    if (result.gameType == GameType::Regular)
        return Data::League.IsRegularComplete() ? Flow::RegularComplete : Flow::Match;
    // The higher of both counts decides, whoever has it. With a playCountMax of 4, a 4 to 2 ends
    // the round and a 3 to 3 doesn't.
    const bool decided = std::max(result.winCount, result.loseCount) >= result.playCountMax;
    // The last round has none after it, so it goes back to the front page even when decided.
    const bool nextRound = result.gameType == GameType::Playoff && result.po_round != champion && decided;
    return nextRound ? Flow::PlayoffAdvance : Flow::Front;
}

}  // namespace

void PlayPage::SwitchFlow() { flow = Next(); }

// Not a mere question: FirstPage and AfterFront may change GameInfo::gameType on the way. Call it
// once for each step.
PlayPageFlow PlayPage::Next() {
    switch (flow) {
        case Flow::Beginning:
            return FirstPage();
        case Flow::PlayoffAdvance:
            return Data::League.po_round != 0 ? Flow::Match : Flow::MainPage;
        case Flow::Front:
            return AfterFront();
        case Flow::Match:
            return Flow::Ingame;
        case Flow::Ingame:
            return Flow::Result;
        case Flow::Result:
            return Flow::ResultStat;
        case Flow::ResultStat:
            return AfterBoxScore();
        case Flow::EventGameMenu:
            return Flow::Front;
        case Flow::MiniGamePage:
            return Flow::EventGameMenu;
        // Steps without a successor, such as MainPage or RegularComplete, stay where they are and
        // are left through MovePage.
        default:
            return flow;
    }
}

/// The page of the present flow: none at the very beginning, and for games without a front page.
Ref<Object> PlayPage::PageOfFlow() const {
    switch (flow) {
        case Flow::EventGameMenu:
            return Place("pageEvent");
        case Flow::PlayoffAdvance:
            return Place("panelPlayoffAdvance");
        case Flow::Front:
            switch (GameInfo::gameType) {
                case GameType::Regular:
                case GameType::Playoff:
                    return Place("startMenu");
                case GameType::Pickup:
                    return Place("frontPagePickupGame");
                case GameType::Tournament:
                    return Place("frontPageTournament");
                case GameType::EventGame:
                    return Place("pageEvent");
                default:
                    return {};
            }
        // The same page as the league's front, so going from Front to Match in a season hides it
        // and sets it up anew.
        case Flow::Match:
            return Place("startMenu");
        case Flow::Ingame:
            return Place("panelIngame");
        case Flow::Result:
            return Place("gameResultMenu");
        case Flow::ResultStat:
            return Place("gameResultStat");
        case Flow::ArenaPage:
            return Place("pageArena");
        case Flow::MiniGamePage:
            return Place("pageMiniGameMain");
        case Flow::ArenaTierPage:
            return Place("pageArenaTier");
        case Flow::RegularComplete:
            return Place("panelRegularComplete");
        case Flow::MainPage:
            return Place("panelMainPage");
        default:
            return {};
    }
}

void PlayPage::ShowPage() {
    // The old page goes first, even if the new flow has none. In that case curPage still points to
    // the hidden one.
    SetShown(curPage, false);
    // Both game types are overwritten, the league's too, because other steps compare the two.
    if (flow == Flow::ArenaPage) Data::League.gameType = GameInfo::gameType = GameType::ArenaGame;
    if (flow == Flow::MiniGamePage) Data::League.gameType = GameInfo::gameType = GameType::EventGame;
    const Ref<Object> next = PageOfFlow();
    if (!next) return;
    curPage = next;
    Screens::Make(*curPage);
    // While another tab is open the bar is left alone; Shown sets it on return.
    if (object().Active()) SetTabs(flow == Flow::Ingame || flow == Flow::ResultStat);
    // A TabPage has to make itself visible in its Init, as only other pages are activated here.
    if (auto* page = curPage->Get<TabPage>())
        page->Init();
    else
        curPage->SetActive(true);
}

void PlayPage::MovePage(Flow to) {
    flow = to;
    ShowPage();
}

/// Home, but only from pages with an arrow, so that nobody misses a result.
void PlayPage::ShowFirstPage() {
    if (WayBack::Front(curPage.Get())) MovePage(Flow::MainPage);
}

bool PlayPage::CheckTimeOver(bool canStay) { return seasonEndTimer->CheckTimeOver(canStay); }

// ---------------------------------------------------------------- Red dots and buttons

void PlayPage::UpdateAlarm() {
    using Dots = MainUIManager;
    const int gifts = Known::News(Known::Letters, Data::GiftBox.GetGiftCount() + Data::MailBox.newNotice);
    const int free = Known::News(Known::Gifts, Data::AdReward.GetAvailableCount());
    const int missions = Known::News(
        Known::Missions, Data::DailyMission.GetCompleteCount() + Data::LeagueMission.GetAvailableRewardCount());
    // As a yes or no, the wheel adds at most 1 to the sum below, and so does attendance.
    const bool spin = Known::News(Known::Wheel, Data::Spin.isAvailableFree()), attend = !Data::Attendance.isAttendance;
    Dots::ShowDot(alarmFreeReward, free);
    Dots::ShowDot(alarmDailyMission, missions);
    Dots::ShowDot(alarmGift, gifts);
    Dots::ShowDot(alarmSpin, spin);
    Dots::ShowDot(alarmAttendance, attend);
    // Missions that aren't active add nothing, whatever rewards they still list.
    const int special = Data::SpecialMission.isActivate ? Data::SpecialMission.GetAvailableRewardCount() : 0;
    // For example 2 free rewards, 1 mission, no gifts, a spin, an open attendance and no special
    // reward make 5.
    const int all = free + missions + gifts + spin + attend + special;
    Dots::ShowDot(alarmMoreBtns, all);  // they all lie behind it
    if (auto* hub = Find<MainUIManager>()) Dots::ShowDot(hub->alarmPlay, all);
    SetShown(SpecialSubButton, Data::SpecialMission.isActivate);
    btnSpecialMissionMoreBtns->UpdateAlarm();
    // Its buttons exist only once the panel is made, and asking this way doesn't make it.
    if (IfMade<PanelIngame>()) {  // which has two more such buttons
        btnSpecialMissionIngame->UpdateAlarm();
        btnLeagueMissionIngame->UpdateAlarm();
        Known::Show(&btnStaminaBoost->object(), Known::StaminaBoost);
        Known::Show(&btnClutch->object(), Known::ClutchTime);
    }
    for (TabPage* page : AllMade<TabPage>()) page->UpdateAlarm();
}

void PlayPage::UpdateGuideMission() {
    for (TabPage* page : AllMade<TabPage>()) page->UpdateGuideMission();
    if (auto* match = IfMade<PanelIngame>(); match && match->object().OwnActive()) match->UpdateGuideMission();
}

void PlayPage::UpdateStar() {
    for (TabPage* page : AllMade<TabPage>()) page->UpdateStar();
}

void PlayPage::ShowBtnGroup() { SetShown(btnGroup, true); }
// The further buttons are opened from this group and would otherwise be left standing without it.
void PlayPage::HideBtnGroup() {
    SetShown(btnGroup, false);
    HideBtnMoreGroup();
}
// The dots are counted anew before the group appears, so it never opens with old ones.
void PlayPage::ShowBtnMoreGroup() {
    GameSound::Play(GameSound::tab);
    UpdateAlarm();
    Hub().HoldMatch();
    btnMoreGroup->SetActive(true);
}
void PlayPage::HideBtnMoreGroup() {
    // Several callers close the group without knowing whether it is open, so the sound is played
    // only if it was.
    if (btnMoreGroup->OwnActive()) GameSound::Play(GameSound::close);
    btnMoreGroup->SetActive(false);
}

/// The server grants the day's gift with its answer. Without one there is nothing to show.
void PlayPage::OnAttendance() {
    // Keeps other popups from opening while the answer is on its way.
    Hub().bHoldCheckPopup = true;
    VX::Http::Attendance::GetInfo(Bind(this, [](int errorCode) {
        // Released before anything else, on failure too, or the CheckPopup that follows would
        // still be held back.
        Hub().bHoldCheckPopup = false;
        if (errorCode > 0) return Hub().CheckPopup();
        attendanceDate = kuUtil::GetDate_UTC();  // or it would open by itself later today
        Hub().Open<AttendancePopup>();
    }));
}

void PlayPage::OnFreeReward() { Hub().Open<FreeRewardPopup>(); }
void PlayPage::OnOption() { Hub().Open(Hub().Place("settingPage")); }
void PlayPage::OnGiftBox() { Hub().Open<GiftBox>(); }
void PlayPage::OnDailyMission() { Hub().Open<DaliyMission>(); }
// The league's missions are a part of the daily missions' popup, which has to be open before it
// can turn to them.
void PlayPage::OnLeagueMission() {
    OnDailyMission();
    Hub().Get<DaliyMission>().ShowLeague();
}
void PlayPage::OnSpeicalButtonCall() { Hub().Open<PopupSpecialMission>(); }
void PlayPage::OnSpin() {
    Spin::bSpinOfDay = false;  // it doesn't open by itself any more today
    Hub().Open<Spin>();
    HideBtnMoreGroup();
}
void PlayPage::OnInventory() {
    Hub().Open<PopupInventory>();
    HideBtnMoreGroup();
}
