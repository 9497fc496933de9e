/*
 * Prepares the page before a match: both clubs, what is at stake, the games of the day or round,
 * and one hint about the line-up. SetUp does all of it, reached through Shown when the page comes
 * up and through Init when Shown isn't called. UpdateStar repeats only what depends on the
 * line-up. OfferBetter chooses between the offer of a better man, a warning and the plain versus
 * sign; the fields unfit and warnedAt then tell OnMend and OnLeave what their buttons mean and
 * whether a tap counts yet.
 */
#include "game/match_screens/GameStart.h"

#include "engine/core/Tween.h"
#include "game/api/League.h"
#include "game/api/Lineup.h"
#include "game/competitions/PageLeagueInfo.h"
#include "game/competitions/PopupPlayInfo.h"
#include "game/core/GameLook.h"
#include "game/core/GameSound.h"
#include "game/core/Known.h"
#include "game/core/kuUtil.h"
#include "game/core/Tour.h"
#include "game/lobby/Adverts.h"
#include "game/lobby/MainUIManager.h"
#include "game/lobby/RewardItem.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/GameResult.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/MatchTexts.h"
#include "game/people/SeasonGoal.h"
#include "game/records/Competitions.h"
#include "game/records/PickupGame.h"
#include "game/records/Ranking.h"
#include "game/shop/GuideMission.h"
#include "game/team/PopupCondition.h"
#include "game/team/PopupTactics.h"

namespace Data = VX::Data;
using Data::RewardType;
using MatchTexts::Main;

namespace {

bool IsSeason() { return GameInfo::gameType == GameType::Regular || GameInfo::gameType == GameType::Playoff; }

}  // namespace

// ---------------------------------------------------------------- Showing

/// `Shown` isn't called while another tab hides this page.
void GameStart::Init() {
    // Has to be asked before the page is activated. If it was hidden and now shows, Shown has done
    // the work already; if it was open all along, or is still hidden behind another tab, SetUp is
    // called here.
    const bool again = IsShown();
    object().SetActive(true);
    if (again || !IsShown()) SetUp();
}

void GameStart::Shown() {
    // Only the entrance belongs here, with its movements and sound. What the page says comes from
    // SetUp, which may also run without it.
    shownAt = Clock::realNow;
    SetUp();
    SlideIn(*MyBox->object().Parent(), -1, 0);
    SlideIn(*OppBox->object().Parent(), 1, 0.08f);
    SpringIn(*versus, 0.45f);
    AfterReal(0.5f, [] { GameSound::Play("sport-golf-swing-whoosh"); });
    Hub().CheckPopup();
}

void GameStart::SetUp() {
    // The opponent comes first, since InitUserInfos and ShowStake further down read the rival's
    // club from the match.
    Tab().InitOpponent();
    Find<IngameInfo>()->InitTactics();
    Tab().HideBtnGroup();
    Data::LeagueGameResult.SetBefore(GameInfo::gameType);
    if (IsShown()) Tour::Tell(Tour::MatchAhead);

    const bool street = GameInfo::gameType == GameType::Pickup, playoffs = GameInfo::gameType == GameType::Playoff;
    RegularBox->SetActive(!street);
    PickupBox->SetActive(street);
    SetShown(btnBracket, playoffs);
    // Stays locked while a match is being started. For street games TicketTimer locks it also when
    // there is no ticket.
    btnGameStart->SetInteractable(!Tab().IsStarting());
    InvisibleButton->SetActive(false);
    // Ends the countdown of an earlier street game, which would otherwise go on switching the
    // start button in another competition.
    ticketTimer.Stop();
    if (street)
        ShowStreet();
    else if (playoffs)
        ShowPlayoffs();
    else if (GameInfo::gameType == GameType::Tournament)
        ShowTournament();
    else
        ShowSeason();
    // Comes after the competition's own part, because ShowGames switches the prize on and this may
    // switch it off again.
    UpdateGuideMission();
    if (IsShown()) CountDown();  // behind another tab SeasonEndTimer tells of the day's end
    InitUserInfos();
    OfferBetter();
}

/// The user has just closed the result of a win, and nothing else comes between him and his next match.
void GameStart::AskForStars() const {
    // Nothing may lie over the page or be about to: no popup, no automatic play, no tour.
    const bool free = IsWatched(object()) && !Hub().bHoldCheckPopup && !PopUpController::IsAnyOpen() &&
                      !AutoGameManager::IsOn() && !Tour::IsOn();
    // Asks after a win at the earliest with the second result since the start of the game, and not
    // before two games of the regular season count for today.
    if (free && asksForStars && Match().isWin && TQ::GameResult::PlayCount > 1 &&
        Data::League.playCountRegularToday > 1)
        ValdrixAdManager::ShowStoreReview();
}

// ---------------------------------------------------------------- Both teams

void GameStart::InitUserInfos() {
    MatchTexts::Competition competition = MatchTexts::ThisCompetition();
    const bool season = IsSeason();
    if (GameInfo::gameType == GameType::Regular) {  // its league says enough
        // The first part of the place moves up to be the name and is then removed, so that it
        // isn't said twice. The place needs at least one entry here.
        competition.name = competition.place.front();
        competition.place.erase(competition.place.begin());
    }
    txtLeague->Set(competition.name);
    txtLeagueGroup->Set(MatchTexts::JoinedPlace(competition));
    ImgThrophy->SetPicture(GameLook::Trophy(Data::League.league));
    const bool knows = Known::Has(Known::Standings);  // until then only the next match counts for a new user
    SetShown(Ref<Object>(ImgThrophy->object().Parent()), season && knows);
    SetShown(txtLeagueGroup, knows);
    for (const Ref<Object>& way : standings) SetShown(way, knows);

    IngameInfo& match = *Find<IngameInfo>();
    const auto& ranking = Data::LeagueRanking.ranking;
    // Without a place in the ranking both clubs are shown with no rank at all, and so they are
    // outside the season and its playoffs.
    const bool ranked = season && ranking.PlaceReached() > 0;
    MatchTexts::ShowClub({MyBox, meLogo, meTacticOff, meTacticDef, meNick, meRank, meOverall, meTacticDefBonus,
                          meTacticOffName, meTacticDefName, players},
                         match.me, ranked ? std::optional(ranking.myRank) : std::nullopt);
    MatchTexts::ShowClub({OppBox, otherLogo, otherTacticOff, otherTacticDef, otherNick, otherRank, otherOverall,
                          otherTacticDefBonus, otherTacticOffName, otherTacticDefName, otherPlayers},
                         match.other, ranked ? std::optional(ranking.GetRankWithNick(match.other.nick)) : std::nullopt);
    // Has to follow ShowClub, which is handed the same text for the attacking tactics that a new
    // user gets replaced here.
    ShowPlans(knows);
    ShowStake();
}

/// A new user first learns to play. Then a single word leads to his tactics, which tell what suits these rivals; names
/// and figures of both clubs' plans come later.
void GameStart::ShowPlans(bool knows) {
    for (const Ref<Object>& plan : plans) SetShown(plan, knows);
    // The first of the plans has a rule of its own and so is set again after the loop: it appears
    // once the first evening is over, even if the others are still hidden.
    SetShown(plans.front(), !Tour::IsFirstEvening());
    SetShown(Ref<Object>(meTacticDef->object().Parent()), knows);
    if (!knows) meTacticOffName->Set(kuJsonTable::getLocalData("Team_Lang", "INFOTEXT_TACTICS_001"));
}

void GameStart::ShowStake() {
    // The rivals' line is always there; a stake, if there is one, stands above it.
    const auto tell = [this](const std::string& stake) {
        const std::string rivals = MatchTexts::Rivals();
        txtStake->Set(stake.empty() ? rivals : stake + "\n" + rivals);
    };
    const bool league = GameInfo::gameType == GameType::Regular;
    // One more defeat would use up what is allowed: with po_max at 4, this is true after 3
    // defeats.
    const bool lastChance = GameInfo::gameType == GameType::Playoff && Data::League.po_lose + 1 == Data::League.po_max;
    // Written at once, so the page has its text while the server is asked, and keeps it if the
    // answer brings nothing.
    tell(league ? SeasonGoal::Stake(Match().other.nick) : lastChance ? Main("PLAYOFF_LAST_CHANCE") : "");
    constexpr int others = 15;  // then they come round again
    // In the first 15 games no rival has come round again, so there is no earlier game to ask for.
    if (!league || Data::League.playCount < others) return;
    VX::Http::League::GetLastGames(Bind(this, [this, tell](int errorCode) {
        const std::string rematch = SeasonGoal::Rematch(Match().other.nick);
        // The competition is tested again, as the user may have gone to another one before the
        // answer came.
        if (errorCode <= 0 && GameInfo::gameType == GameType::Regular && !rematch.empty()) tell(rematch);
    }));
}

// Runs after the line-up, a man's condition or the order has changed. It leaves out the rest of
// SetUp, so countdowns and games of the day stay as they are.
void GameStart::UpdateStar() {
    if (!IsShown()) return;
    Tab().InitOpponent();
    InitUserInfos();
    OfferBetter();
}

// Shows one of three things in the same place: offer, warning or versus sign. The answer is true
// only if the offer itself is seen, not when a warning has pushed it aside.
bool GameStart::OfferBetter(bool inTour) {
    better->answered = [this](const auto&) { UpdateStar(); };
    const bool asks = better->Ask(nullptr, inTour);
    // A tired man goes before the offer if he costs more than the better man would bring; the
    // order is looked at only when there is no offer. WarnOfCondition always runs first and so
    // renews unfit for the buttons.
    const bool warns = WarnOfCondition(asks ? better->Gain() : 0) || (!asks && WarnOfOrder());
    // Only a warning that newly appears starts the waiting time. Otherwise each refresh would make
    // the buttons deaf again.
    if (warns && !warning->OwnActive()) warnedAt = Clock::realNow;
    SetShown(better, asks && !warns);
    SetShown(warning, warns);
    SetShown(versus, !asks && !warns);
    return asks && !warns;
}

bool GameStart::WarnOfCondition(int gain) {
    // Cleared first, because an empty field tells OnMend and OnLeave that the warning is about the
    // order.
    unfit = nullptr;
    if (Tour::IsOn()) return false;
    float most = float(gain);
    for (const auto& man : Fives::Present().main) {
        // What his condition takes from his rating: a man of 90 at a rate of 0.9 loses 9, which
        // outweighs a gain of 4. An empty place loses nothing.
        const float loss = man && man->NeedsCare() ? float(man->stat.Overall()) * (1 - man->ConditionRate()) : 0;
        // Keeps the greatest loss that is above the gain; an equal one doesn't count. Men whom the
        // user has chosen to leave as they are get passed over, so the next worst can come up.
        if (loss > most && !PutIn::IsLeftOut(*man)) unfit = man, most = loss;
    }
    if (!unfit) return false;
    txtWarning->Set(Format("{0}\n<color=loss>{1}</color>", Rated(*unfit), PopupCondition::StateOf(*unfit)));
    txtMend->Set(RewardItem::NameOf(PopupCondition::RemedyFor(*unfit), 0));
    return true;
}

// Set by OnLeave when the user keeps his order; WarnOfOrder is silent while it is true.
static Daily<bool> keepsOrder{"KEEPS_ORDER"};

bool GameStart::WarnOfOrder() {
    constexpr int muchWeaker = 8;
    const Five five = Fives::Present().main;
    const auto& order = Data::Deck.option;
    // The last test also guards the call of front below, which needs at least one entry.
    if (keepsOrder || Tour::IsOn() || !Known::Has(Known::Missions) || order.empty()) return false;
    // The order holds places within the five, not men. Its first entry is compared with the first
    // of the recommended order.
    const auto &first = five.at(size_t(order.front())), &best = five[size_t(RecommendedOrder(five).front())];
    // Warns from a difference of 8 upwards: a first man of 80 is let pass beside one of 87, but
    // not beside one of 88.
    if (!first || !best || first->stat.Overall() + muchWeaker > best->stat.Overall()) return false;
    txtWarning->Set(kuJsonTable::getLocalFormatData("Team_Lang", "ORDER_WEAK_FIRST", Rated(*first), Rated(*best)));
    txtMend->Set(kuJsonTable::getLocalData("Team_Lang", "OPTION_RECOMMEND"));
    return true;
}

/// The warning's buttons lie where those of the offer of a better man were.
void GameStart::OnMend() {
    if (IsTooSoon(warnedAt)) return;
    if (unfit)
        return PopupCondition::Treat(unfit, [self = Ref(this)] {
            if (!self) return;
            // Another warning may follow at once while the panel is still open, and OfferBetter
            // wouldn't restart the waiting time then.
            self->warnedAt = Clock::realNow;
            self->UpdateStar();
        });
    // The same order is sent and, once accepted, stored, so the records can't differ from what the
    // server was told.
    const auto order = RecommendedOrder(Fives::Present().main);
    VX::Http::Deck::updateOption(order, Bind(this, [this, order](int errorCode) {
                                     if (errorCode > 0) return;
                                     // Stored before the page is renewed, since WarnOfOrder
                                     // compares this very list and would otherwise repeat its
                                     // warning.
                                     Data::Deck.option = order;
                                     UpdateStar();
                                     const auto first = Fives::Present().main.at(size_t(order.front()));
                                     txtOrdered->Set(Rated(*first) + "\n" + Main("HUDDLE_LEADER_TIP"));
                                     ShowFor(ordered, 3);
                                     SpringIn(*ordered, 0);
                                 }));
}

void GameStart::OnLeave() {
    if (IsTooSoon(warnedAt)) return;
    // Set by hand, as the next warning may take the place of this one without the panel closing. A
    // double tap would then dismiss both.
    warnedAt = Clock::realNow;
    if (unfit)
        PutIn::LeaveOut(*unfit);
    else
        keepsOrder = true;
    // Looks again with the dismissed matter left out: the next tired man, the order, the offer or
    // the versus sign may now come up.
    OfferBetter();
}

// ---------------------------------------------------------------- What is at stake

/// Fills one ball for each game of `count`.
void GameStart::ShowGames(const std::string& name, int count, int most, const char* mark) {
    txtTodayGame->Set(name);
    txtPlayCount->Set(Counted(count, most));
    const bool season = GameInfo::gameType == GameType::Regular;  // only a full day of the season has a prize
    clearRewardObj->SetActive(season);
    fullReward->SetActive(season);
    // Balls beyond the possible games are hidden. With 2 of 5 the first five places show and the
    // first two are filled; a count above the most fills no more than the places shown.
    for (int game = 0; game < int(ImgRegularProgressBg.size()); game++) {
        SetShown(ImgRegularProgressBg[size_t(game)], game < most);
        ImgRegularProgress[size_t(game)]->SetPicture(mark);
        SetShown(ImgRegularProgress[size_t(game)], game < most && game < count);
    }
}

/// At first the club's next step stands here with its prize; later, the time when the day ends.
void GameStart::UpdateGuideMission() {
    const bool season = GameInfo::gameType == GameType::Regular;
    if (season && !Known::Has(Known::Rest))
        guideMission->Init();
    else
        guideMission.place->SetActive(false);
    // The next step and the day's prize share one spot, so the prize shows only while the guide is
    // away.
    if (season) clearRewardObj->SetActive(!guideMission.place->OwnActive());
    toSign->ShowTomorrow();
    // Appears only in the season, after the first evening and until the standings are known.
    SetShown(toSign, season && toSign->suffices && !Tour::IsFirstEvening() && !Known::Has(Known::Standings));
}

void GameStart::ShowSeason() {
    const auto& league = Data::League;
    ShowGames(Main("GAME_TYPE_0001"), league.playCountRegularToday, league.playCountRegularMax, "ball");
    txtWinLoseCount->Set(Main("INFOTEXT_WL_01", league.win, league.lose));
    txtReward->Set(Format("{0:n0}", league.fullGameRewardValue));
    imgReward->SetPicture(GameLook::Reward(league.fullGameRewardType));
}

/// Shows the time that is left of the day, in every competition.
void GameStart::CountDown() {
    // Done before each new countdown, so that an earlier one doesn't go on writing the same texts.
    dayEnd.Renew();
    const auto show = [self = Ref(this)](const std::string& left) {
        if (!self) return;
        self->txtRemainTime->Set(Main("INFOTEXT_TIMERS_004") + " " + left);
        self->txtUntilTomorrow->Set(left);
    };
    kuUtil::Timer(
        show, Data::League.timeEnd, "{0}",
        [self = Ref(this)] {
            if (self) self->OnTimeOver();
        },
        dayEnd, 3);
}

/// The day has ended while the page was shown, or nobody knows when it will: then the server is asked.
void GameStart::OnTimeOver() {
    if (Tour::IsOn() || Tab().CheckTimeOver(true)) return;
    // Waits a moment and then tests again, as the page may have been closed or left since.
    AfterReal(0.5f, [self = Ref(this)] {
        if (!self || !self->IsShown()) return;
        VX::Http::League::GetLeagueInfo(Bind(self.Get(), [self] {
            const bool known = Data::League.timeEnd.state == LocalTime::Known;  // or it would ask for ever
            // Init finds the page already open and so runs SetUp, which starts a new countdown
            // with the time just received.
            if (self->IsShown() && known) self->Init();
        }));
    });
}

void GameStart::ShowPlayoffs() {
    const auto& league = Data::League;
    // In the playoffs the balls stand for games won, not for games played; defeats appear only in
    // the title.
    ShowGames(MatchTexts::PlayoffRound(league.po_round) + "  " + Main("INFOTEXT_WL_01", league.po_win, league.po_lose),
              league.po_win, league.po_max, "game-won");
}

void GameStart::ShowTournament() {
    const auto& cup = Data::LeagueTournament;
    // The current stage is still to be played, so at stage 3 two balls are filled.
    ShowGames(Main("DAILY_TOUR_002", cup.stage), cup.stage - 1, int(cup.stageList.size()), "game-won");
}

void GameStart::ShowStreet() {
    txtPickupTitle->Set(Main("GAME_TYPE_0002"));
    MatchTexts::ShowStreetRewards(ImgReward, txtGameStartReward);
    ticketTimer = TicketTimer();
}

/// Counts down to the next ticket, which opens the start button.
Routine GameStart::TicketTimer() {
    // The first pass runs at once, so the button is right from the start. After that it looks once
    // a second until ShowStreetTickets has nothing more to wait for.
    for (bool waits = true; waits; co_await RealSeconds(1)) {
        waits = MatchTexts::ShowStreetTickets(txtTicket, TimerBox, txtTimer);
        const bool any = Data::PickupGame.ticket.Get() > 0;
        // A ticket alone isn't enough: without the second test the next tick would open the button
        // again while a match is being started.
        btnGameStart->SetInteractable(any && !Tab().IsStarting());
        InvisibleButton->SetActive(!any);
    }
}

// ---------------------------------------------------------------- Buttons

void GameStart::OnBackToEventMenu() { Tab().MovePage(IsSeason() ? PlayPageFlow::MainPage : PlayPageFlow::Front); }

void GameStart::OnShowMatchup() { Hub().Get<PopupPlayInfo>().Open(PopupPlayInfo::Bracket, true); }

void GameStart::OnInfo() {
    Hub().OpenPopupTip2(kuJsonTable::getLocalData("Tuto_Lang", "TIP_POP_001"),
                        kuJsonTable::getLocalData("Tuto_Lang", "TIP_POP_002"));
}

void GameStart::OnTrophy() { Hub().Open<PageLeagueInfo>(); }
void GameStart::OnTactics(int tab) { Hub().Get<PopupTactics>().Open(tab); }

void GameStart::OnActivePopUp() { ShowFor(noTickets, 2); }
void GameStart::OnGoToShop() { Hub().MoveToShopClosePopUp(MainUIManager::resources); }
