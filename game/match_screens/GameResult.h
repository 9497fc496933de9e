/// Follows the last whistle: one word, the score, and what it earned. Nothing else tells the server how a match has
/// ended; until it has answered, nobody can go on.
#pragma once

#include "engine/core/Routine.h"
#include "game/lobby/LobbyTab.h"
#include "game/people/MatchTexts.h"
#include "game/people/PlayerFigure.h"
#include "game/people/PlayerThum.h"
#include "game/people/SeasonGoal.h"

namespace TQ {

class GameResult : public Component, public TabPage {
public:
    void Init() override;
    /// Each call leads one step on: to the ceremony, to each reward box, then to the box score.
    void OnConfirm();
    void OnPlayAd();
    void OnClickTicketRefillButton();

    static inline int PlayCount = 0;      // results shown since the game was started, but for duels
    bool bVictorySceneOpenFlow = false;   // after a ceremony the way leads home
    MatchTexts::Competition competition;  // of this match, since the records already tell of the next one

    /// What the server wants to know of the user's ten men: card, points, threes and whole rebounds.
    static std::string PlayersField();
    /// Names the basket that has put the user ahead for good, unless that was in the first quarter. Otherwise the
    /// figure that has brought the winner the most points more than the loser, with the figures of both.
    static std::string Reason();

private:
    struct Earned {
        int type;
        int64_t amount;
    };

    void Hidden() override;
    void ShowOutcome();
    void ShowClubs();
    void ShowBest();
    void Report();
    void OnRes(int errorCode);
    void CountMissions();
    void CheckChampion();
    static void UpdateOpenPages();

    void ShowReply(bool known);
    static std::vector<Earned> Earnings(bool known);
    static Earned Prize();
    void ShowStanding(bool known);
    void ShowTickets();
    void FlyEarned(float wait);
    void CountEarned();
    void BtnAdvertise();
    void Double();

    std::vector<Earned> earned;
    bool needToShowVictory = false;
    bool bRefused = false;    // by the server; the next start of the game reports the result again
    Cancellation nextTicket;  // the countdown to the next arena ticket

    Ref<Object> victoryLight, defeatLight, sky, panelChange, RightToward, btnConfirm, btnAdvertise, panelTicket,
        btnTicketRefill;
    Ref<Text> txtResultDesc, txtBarName, txtPlace, txtNickMine, txtMyOverall, txtPointMine, txtNickOppo, txtOppOverall,
        txtPointOppo;
    Ref<Image> imgLeague, MyTeamBG, OppTeamBG, imgChange;
    Ref<Image> MyExtendsBG, OppExtendsBG;  // the clubs' colours, behind their emblems
    Ref<PlayerFigure> best;
    Ref<Text> playerName, txtBestPoints, txtReason;
    std::vector<Ref<Image>> imgReward;
    std::vector<Ref<Text>> txtReward, txtRewardName;
    Ref<SeasonGoal> goal;  // whom the club has to catch now
    Ref<Text> txtChange, txtRankFrom, txtRankTo, txtAdvertiseCount, txtTicket, txtTicketTimer;

    NAMES(GameResult, victoryLight, defeatLight, sky, panelChange, RightToward, btnConfirm, btnAdvertise, panelTicket,
          btnTicketRefill, txtResultDesc, txtBarName, txtPlace, txtNickMine, txtMyOverall, txtPointMine, txtNickOppo,
          txtOppOverall, txtPointOppo, imgLeague, MyTeamBG, OppTeamBG, MyExtendsBG, OppExtendsBG, best, playerName,
          txtBestPoints, txtReason, imgReward, txtReward, txtRewardName, imgChange, goal, txtChange, txtRankFrom,
          txtRankTo, txtAdvertiseCount, txtTicket, txtTicketTimer, OnConfirm, OnPlayAd, OnClickTicketRefillButton)
};

}  // namespace TQ
