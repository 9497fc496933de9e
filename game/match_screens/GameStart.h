/// The page before a match: both teams, what is at stake, and one big button.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Loop.h"
#include "engine/core/Routine.h"
#include "game/core/ScreenParts.h"
#include "game/core/Stored.h"
#include "game/lobby/LobbyTab.h"
#include "game/people/PlayerThum.h"
#include "game/people/PutIn.h"
#include "game/people/ToSign.h"

class GameStart : public Component, public TabPage {
public:
    void Init() override;
    void UpdateStar() override;
    void UpdateGuideMission() override;
    /// Just after opening, its button does nothing: the page before has one in the same place, which may be tapped
    /// twice.
    bool HasJustCome() const { return IsTooSoon(shownAt); }

    void OnBackToEventMenu();
    void OnShowMatchup();
    void OnInfo();
    void OnTrophy();
    void OnTactics(int tab);
    void OnGoToShop();
    /// The user taps the closed start button of a street game, and is told that he needs a ticket.
    void OnActivePopUp();
    /// Heals the starter of whom the warning tells, or lets the strongest one get the ball most often from now on.
    void OnMend();
    /// All stays as it is, and the user isn't asked again today.
    void OnLeave();

    /// Asks the user whether a better man should take a starter's place. False when there is none.
    bool OfferBetter(bool inTour = false);

    void AskForStars() const;
    static inline Daily<bool> asksForStars{"asksForStars", true};  // today

    Ref<Element> rectTUTOTopPanel, rectTUTOBtnStart;  // for the tour
    Ref<PutIn> better;

private:
    /// Warns of the tired or injured starter who loses most by it, if that is more than another advice would `gain`.
    bool WarnOfCondition(int gain);
    /// Warns when the man who gets the ball most often is much weaker than another starter.
    bool WarnOfOrder();

    void Shown() override;
    void Hidden() override { dayEnd.Cancel(); }
    void SetUp();
    void InitUserInfos();
    void ShowPlans(bool knows);
    void ShowStake();
    void CountDown();
    void OnTimeOver();

    void ShowSeason();
    void ShowPlayoffs();
    void ShowTournament();
    void ShowStreet();
    void ShowGames(const std::string& name, int count, int most, const char* mark);
    Routine TicketTimer();

    Ref<Object> versus, warning, ordered;
    Ref<Text> txtWarning, txtMend, txtOrdered;  // the last one tells what the new play order changes
    std::shared_ptr<VX::Data::Player> unfit;    // of whom it tells
    Ref<Text> txtStake;                         // what the rival means to the club, and how he plays
    Ref<Text> txtLeague, txtLeagueGroup;
    std::vector<Ref<Object>> standings;  // what leads to tables and rules
    Ref<Image> MyBox, OppBox, ImgThrophy, meLogo, otherLogo, meTacticOff, meTacticDef, otherTacticOff, otherTacticDef;
    Ref<Text> meNick, otherNick, meRank, otherRank, meOverall, otherOverall, meTacticDefBonus, otherTacticDefBonus,
        meTacticOffName, meTacticDefName, otherTacticOffName, otherTacticDefName;
    std::vector<Ref<Object>> plans;  // how both clubs play
    std::vector<Ref<PlayerThum>> players, otherPlayers;

    Screen<class GuideMission> guideMission;
    Ref<Object> RegularBox, clearRewardObj, fullReward, PickupBox, TimerBox;
    Ref<Text> txtTodayGame, txtPlayCount, txtWinLoseCount, txtRemainTime, txtReward;
    Ref<ToSign> toSign;  // the man for whom tomorrow's gift is
    Ref<Text> txtUntilTomorrow;
    Ref<Image> imgReward;
    std::vector<Ref<Object>> ImgRegularProgressBg;
    std::vector<Ref<Image>> ImgRegularProgress;
    Ref<Text> txtPickupTitle, txtTicket, txtTimer;
    std::vector<Ref<Text>> txtGameStartReward;
    std::vector<Ref<Image>> ImgReward;

    Ref<Button> btnGameStart;
    Ref<Object> btnBracket, InvisibleButton, noTickets;
    Routine ticketTimer;
    double shownAt = 0, warnedAt = 0;  // in real time
    Cancellation dayEnd;               // the countdown to the end of the day

    NAMES(GameStart, rectTUTOTopPanel, rectTUTOBtnStart, MyBox, OppBox, versus, txtStake, txtLeague, txtLeagueGroup,
          ImgThrophy, meLogo, otherLogo, meTacticOff, meTacticDef, otherTacticOff, otherTacticDef, meNick, otherNick,
          meRank, otherRank, meOverall, otherOverall, meTacticDefBonus, otherTacticDefBonus, meTacticOffName,
          meTacticDefName, otherTacticOffName, otherTacticDefName, plans, players, otherPlayers, RegularBox,
          clearRewardObj, fullReward, PickupBox, TimerBox, txtTodayGame, txtPlayCount, txtWinLoseCount, txtRemainTime,
          txtReward, imgReward, ImgRegularProgressBg, ImgRegularProgress, txtPickupTitle, txtTicket, txtTimer,
          txtGameStartReward, ImgReward, guideMission, btnGameStart, btnBracket, InvisibleButton, noTickets,
          OnBackToEventMenu, OnShowMatchup, OnInfo, OnTrophy, OnTactics, OnGoToShop, OnActivePopUp, better, standings,
          toSign, txtUntilTomorrow, warning, txtWarning, txtMend, ordered, txtOrdered, OnMend, OnLeave)
};
