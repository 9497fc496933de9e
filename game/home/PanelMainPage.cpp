#include "game/home/PanelMainPage.h"

#include "game/api/League.h"
#include "game/competitions/PopupRankSeasonReward.h"
#include "game/core/Chance.h"
#include "game/core/GameInfo.h"
#include "game/core/GameLook.h"
#include "game/core/Known.h"
#include "game/core/kuJsonTable.h"
#include "game/core/kuUtil.h"
#include "game/core/Stored.h"
#include "game/core/Tour.h"
#include "game/court_player/Player.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/minigames/PageMiniGameMain.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/Badge.h"
#include "game/records/Competitions.h"
#include "game/records/Games.h"
#include "game/records/League.h"
#include "game/records/Mail.h"
#include "game/records/Minigame.h"
#include "game/records/Missions.h"
#include "game/records/PlayerList.h"
#include "game/records/Spin.h"
#include "game/shop/GuideMission.h"

namespace Data = VX::Data;
using MatchTexts::Main;

namespace {

Stored<bool> showsFigure{"HOME_FIGURE"};  // the user wants to see the star's figure, not his card
Stored<int> tip{"HOME_TIP", 2};           // the next one; the first one comes last, since matches have taught it
Stored<bool> knowsSpecialGames{"HOME_SPECIAL_GAMES"};

/// Is true on the day of the playoffs, also for a club that doesn't play in them.
bool InPlayoffs() { return Data::LeaguePlayoff.isPlayoffDay; }

}  // namespace

// ---------------------------------------------------------------- Showing

void PanelMainPage::Created() { DialogueBox->SetActive(false); }

void PanelMainPage::Shown() {
    auto* lobby = Find<MainUIManager>();
    if (!lobby) return;
    lobby->UpdateHall();
    lobby->TopPanelBigLogoSetting();
    UpdateGuideMission();
    UpdateAlarm();
    showsFigure ? UpdateCharacter() : UpdateCharacterCard();
    dialogue = DialogueLoop();
    AfterReal(0.3f, [self = Ref(this)] {  // after the user's first match, the day's gift waits here
        if (self && self->object().Active()) Hub().CheckPopup();
    });
}

void PanelMainPage::Hidden() {
    if (auto* lobby = Find<MainUIManager>()) lobby->TopPanelBackToSmallLogoSetting();
}

void PanelMainPage::Init() {
    object().SetActive(true);
    Tab().HideBtnGroup();
    InPlayoffs() ? ShowPlayoffs() : ShowSeason();
    const std::string& opponent = Data::League.oppInfoRegular->nick;
    const bool open = btnRegularGame->Interactable();
    const bool known = open ? !opponent.empty() : SeasonGoal::KnowsTomorrow();
    // The season ends with the day of the playoffs, whether the club has played its games or not.
    const bool counts = !open || InPlayoffs(), waits = counts && Data::League.timeEnd.Remaining() > 0;
    txtNext->object().SetActive(known && !(open && waits));
    txtNext->Set(Main("MAIN_NEXT_GAME") + ": " + Nick(opponent));
    untilNext->SetActive(waits);
    today->SetActive(open || !waits);
    wait.Renew();
    if (counts)
        kuUtil::Timer(untilNext->GetBelow<Text>(), Data::League.timeEnd,
                      Main(!InPlayoffs() ? "BOOST_COOLDOWN"
                           : open        ? "PLAYOFF_WITHOUT_YOU"
                                         : "INFOTEXT_TIMERS_007") +
                          " {0}",
                      {}, wait);
    season->Show();
    ShowNextGift();
    // Until the user has been to the special games, the button names the one that new users like best.
    txtSpecialGames->Set(Main(knowsSpecialGames ? "PICKUP_GAME_02" : "MINI_EVENT_NAME_01"));
}

void PanelMainPage::ShowSeason() {
    const auto& league = Data::League;
    const int most = league.playCountRegularMax, played = std::clamp(league.playCountRegularToday, 0, most);
    btnRegularGame->SetInteractable(!league.IsRegularComplete());
    txtNormalMode->Set(Main("INFOTEXT_OFFICIAL_001"));
    txtProcessingRegular->object().SetActive(true);
    txtProcessingRegular->Set(Format("({0}/{1})", played, most));
    txtProcessingPlayoff->object().SetActive(false);
    ShowGames(played, 0, most, "game-played-dark");  // all look alike, won or lost
}

void PanelMainPage::ShowPlayoffs() {
    const auto& league = Data::League;
    const auto& table = Data::LeaguePlayoff.table;
    std::string state;
    if (table.gameover) {
        // The bracket's own round tells nothing here, since the playoffs go on without the club.
        state = MatchTexts::PlayoffEnd(league.po_round + (league.po_win > league.po_lose));
    } else if (league.po_round == PlayoffRound::Semifinal) {
        state = Main("MAIN_PAGE_02");
    } else if (league.po_round == PlayoffRound::Final) {
        state = Main("MAIN_PAGE_03");
    }
    btnRegularGame->SetInteractable(!table.gameover && league.po_round != 0 && !league.IsRegularComplete());
    txtNormalMode->Set(Main("MAIN_PAGE_01"));
    txtProcessingRegular->object().SetActive(false);
    txtProcessingPlayoff->object().SetActive(!state.empty());
    txtProcessingPlayoff->Set(state);
    // As on the match page, there is a circle for each win that is needed; defeats come on top.
    ShowGames(league.po_win, league.po_lose, table.gameover ? 0 : league.po_max + league.po_lose);
    if (table.gameover || league.po_win == 0 || league.po_lose == 0) return;
    ShowSeriesInOrder();
    VX::Http::League::GetLastPlayoffGames(Bind(this, [this] { ShowSeriesInOrder(); }));
}

/// The record only counts wins and defeats. Their order stands in the log, which begins with the newest game.
void PanelMainPage::ShowSeriesInOrder() {
    const auto& log = Data::PlayInfoList.listPlayoff;
    const size_t played = size_t(Data::League.po_win + Data::League.po_lose);
    if (!InPlayoffs() || log.size() < played || games.size() < played) return;
    const auto series = std::span(log).first(played);
    if (std::ranges::count_if(series, [](const auto& game) { return game->win; }) != Data::League.po_win) return;
    for (size_t i = 0; i < played; i++)
        games[i]->SetPicture(series[played - 1 - i]->win ? "game-won-dark" : "game-lost-dark");
}

void PanelMainPage::ShowGames(int won, int lost, int most, const char* mark) {
    for (int i = 0; i < int(games.size()); i++) {
        Image& game = *games[size_t(i)];
        game.object().SetActive(i < most);
        game.SetPicture(i < won ? mark : i < won + lost ? "game-lost-dark" : "game-open-dark");
    }
}

/// Shows today's gift until the user has taken it, then tomorrow's. A gift of chips also shows the player whom they
/// sign, with the number of chips that the user will have, or with the time until tomorrow if they will suffice. A
/// player for whom the club already has the chips can be signed from here.
void PanelMainPage::ShowNextGift() {
    const int day = Data::Attendance.day;
    const auto gift = Data::Attendance.GetCurrent();
    const bool later = Data::Attendance.isAttendance;
    SetShown(tomorrow, gift && !Tour::IsFirstEvening());  // the tour would keep the user from taking it
    const auto pays = [&](int chipsOf) { return toSign->Show(chipsOf, true), toSign->suffices; };
    const bool paid = later && (pays(day - 1) || pays(day));
    SetShown(signHim, paid);
    if (!paid) toSign->Show(day);
    if (!gift) return;
    const bool comes = later && !paid && toSign->suffices && Data::League.timeEnd.Remaining() > 0;
    txtWhen->Set(kuJsonTable::getLocalData("Attend_Lang", !later  ? "INFOTEXT_GET_001"
                                                          : comes ? "SIGN_TOMORROW"
                                                                  : "TOMORROW"));
    imgTomorrow->SetPicture(comes ? "clock" : GameLook::Reward(gift->type, gift->param));
    txtTomorrow->Set(paid || toSign->chips.empty() ? Format("X {0}", gift->num) : toSign->chips);
    untilTomorrow.Renew();
    if (comes) kuUtil::Timer(txtTomorrow, Data::League.timeEnd, "{0}", {}, untilTomorrow);
}

/// Advice for ten seconds, then ten seconds of quiet, and another line each time. While Mira shows a new user round,
/// only she speaks.
Routine PanelMainPage::DialogueLoop() {
    constexpr int tips = 21;
    while (Tour::IsOn()) co_await RealSeconds(1);
    for (bool speaks = true;; speaks = !speaks) {
        if (speaks) {
            txtPlayerDialogue->Set(kuJsonTable::getLocalData("Tuto_Lang", Format("TIP_{0:D3}", int(tip))));
            tip = tip % tips + 1;
        }
        DialogueBox->SetActive(speaks && Known::Has(Known::Rest));  // a new user doesn't know much of it yet
        ChangeStance();
        Hub().UpdateAlarm();  // some things come back with time, such as the wheel
        co_await RealSeconds(10);
    }
}

void PanelMainPage::UpdateGuideMission() {
    if (object().OwnActive()) guideMission->Init();
}

void PanelMainPage::UpdateAlarm() {
    Known::Show(btnSpecialGames, Known::SpecialGames);
    Known::Show(btnMissions, Known::Missions);
    Known::Show(&btnSpinofWheel->object(), Known::Wheel);
    Known::Show(btnMail, Known::Letters);
    Known::Show(btnGifts, Known::Gifts);
    for (const Ref<Object>& later : rest) Known::Show(later, Known::Rest);
    const bool free = Data::Spin.isAvailableFree();
    MainUIManager::ShowDot(alarmSpin, free);
    btnSpinBlock->SetActive(!free);
    btnSpinofWheel->SetInteractable(free);
    MainUIManager::ShowDot(alarmDailyMission,
                           Data::DailyMission.GetCompleteCount() + Data::LeagueMission.GetAvailableRewardCount());
    MainUIManager::ShowDot(alarmFreeGifts, Data::AdReward.GetAvailableCount());
    MainUIManager::ShowDot(alarmMail, Data::GiftBox.GetGiftCount() + Data::MailBox.newNotice);
    MainUIManager::ShowDot(alarmAttendance, !Data::Attendance.isAttendance);
    ShowNextGift();
}

// ---------------------------------------------------------------- The star

void PanelMainPage::UpdateStar() { popupPlayerCharacter->OwnActive() ? UpdateCharacter() : UpdateCharacterCard(); }

void PanelMainPage::UpdateCharacterCard() {
    popupPlayerCharacter->SetActive(false);
    PanelPlayerCard->SetActive(true);
    namePlate->object().SetActive(false);  // the card says the same
    const auto star = Data::PlayerList.Star();
    if (!star) return;
    constexpr Colour auras[] = {
        {0.62f, 0.70f, 0.90f}, {0.25f, 0.85f, 0.60f}, {0.25f, 0.60f, 1.0f}, {0.65f, 0.40f, 1.0f}, {1.0f, 0.65f, 0.20f}};
    HighestPlayerCard->Init(star, Data::Account.emblem);
    render->SetColour(auras[std::clamp(star->stat.GRADE, 1, 5) - 1]);
}

void PanelMainPage::UpdateCharacter() {
    PanelPlayerCard->SetActive(false);
    popupPlayerCharacter->SetActive(true);
    namePlate->object().SetActive(true);
    const auto star = Data::PlayerList.Star();
    if (!star) return;
    HighestPlayer->Show(star->stat.ID, Data::Account.emblem);
    namePlate->Init(star, Data::Account.emblem);
}

void PanelMainPage::OnSwitchCharacterButton() {
    showsFigure = !popupPlayerCharacter->OwnActive();
    if (showsFigure) return UpdateCharacter();
    UpdateCharacterCard();
    AnimatePlayerCard();
}

/// Gives the shown player another stance, so that he doesn't stand still for minutes.
void PanelMainPage::ChangeStance() {
    static const std::vector<std::string> stances = {"ui_idle", "ui_idle_2", "ui_idle_3", "ui_idle_4"};
    if (const Ref<Player>& star = HighestPlayer->player) star->animator->SetTrigger(RandomPick(stances));
}

void PanelMainPage::AnimatePlayerCard() {
    Object* card = &HighestPlayerCard->object();
    Tween::KillOf(card, true);
    card->SetScale(0);
    Sequence().Then(ScaleTo(card, glm::vec3(1.2f), 0.2f)).Then(ScaleTo(card, glm::vec3(1), 0.1f)).Owner(card);
}

// ---------------------------------------------------------------- Buttons

void PanelMainPage::OnRegularMode() {
    if (!btnRegularGame->Interactable()) return;  // a mission may call this, too
    Data::League.gameType = GameInfo::gameType = InPlayoffs() ? GameType::Playoff : GameType::Regular;
    object().SetActive(false);
    Tab().MovePage(PlayPageFlow::Match);
}

/// Leads where the button's text says: the first time straight to the three-point contest.
void PanelMainPage::OnSpecialMode() {
    if (knowsSpecialGames) return Tab().MovePage(PlayPageFlow::EventGameMenu);
    knowsSpecialGames = true;
    Tab().MovePage(PlayPageFlow::MiniGamePage);
    Tab().Place<PageMiniGameMain>()->Send("OfferGame", int(Data::MinigameRenewalGameType::ThreePoint));
}
void PanelMainPage::OnSpinClick() { Tab().OnSpin(); }
void PanelMainPage::OnDailyMission() { Tab().OnDailyMission(); }
void PanelMainPage::OnFreeGifts() { Tab().OnFreeReward(); }
void PanelMainPage::OnInventory() { Tab().OnInventory(); }
void PanelMainPage::OnMessageClick() { Tab().OnGiftBox(); }
void PanelMainPage::OnAttendance() { Tab().OnAttendance(); }
void PanelMainPage::OnOptionClick() { Tab().OnOption(); }
void PanelMainPage::OnSeasonReward() { PopupRankSeasonReward::OpenFrom(*this); }
