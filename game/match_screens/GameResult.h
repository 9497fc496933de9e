/// After the last whistle: one word, the score, and what it earned. The only place that tells the server how a match
/// has ended; until it has answered, nobody can go on.
#pragma once

#include "game/match_screens/MatchTexts.h"
#include "game/match_screens/PlayerThum.h"
#include "game/match_screens/PlayPage.h"

/// What a champion sees before anything else; VictoryScene is one.
struct Ceremony {
    virtual ~Ceremony() = default;
    virtual void Begin(std::function<void()> over) = 0;
};

namespace TQ {

class GameResult : public Component, public TabPage {
public:
    void Init() override;
    /// Ceremony, each reward box, box score: a step with each call.
    void OnConfirm();
    void OnPlayAd();
    void OnClickTicketRefillButton();

    bool bVictorySceneOpenFlow = false;   // there was a ceremony: home comes next
    MatchTexts::Competition competition;  // before the server has led the club on to the next stage

    /// Card, points, threes and whole rebounds of the user's ten men.
    static std::string PlayersField();

private:
    struct Earned {
        int type;
        int64_t amount;
    };

    void Hidden() override;
    void ShowOutcome();
    void ShowClubs();
    void ShowPlayers();
    void Report();
    void OnRes(int errorCode);
    void CountMissions();
    void CheckChampion();

    void ShowReply(bool known);
    static std::vector<Earned> Earnings(bool known);
    void ShowStanding(bool known);
    void ShowTickets();
    void FlyEarned(float wait);
    void CountEarned();
    void BtnAdvertise();
    void Double();

    std::vector<Earned> earned;
    bool needToShowVictory = false;
    bool bRefused = false;    // the server hasn't taken the result: a restart reports it again
    Cancellation nextTicket;  // its countdown

    Ref<Object> victoryLight, defeatLight, sky, panelChange, btnConfirm, btnAdvertise, panelTicket, btnTicketRefill;
    Ref<Text> txtResultDesc, txtBarName, txtPlace, txtNickMine, txtMyOverall, txtPointMine, txtNickOppo, txtOppOverall,
        txtPointOppo;
    Ref<Image> imgLeague, MyTeamBG, OppTeamBG, imgChange;
    Ref<Image> MyExtendsBG, OppExtendsBG;  // the clubs' colours, behind their emblems
    std::vector<Ref<PlayerThum>> players, otherPlayers;
    std::vector<Ref<Object>> crowns;  // over all cards, the own club's first
    std::vector<Ref<Image>> imgReward;
    std::vector<Ref<Text>> txtReward, txtRewardName;
    Ref<Text> txtChange, txtRankFrom, txtRankTo, txtAdvertiseCount, txtTicket, txtTicketTimer;

    NAMES(GameResult, victoryLight, defeatLight, sky, crowns, panelChange, btnConfirm, btnAdvertise, panelTicket,
          btnTicketRefill, txtResultDesc, txtBarName, txtPlace, txtNickMine, txtMyOverall, txtPointMine, txtNickOppo,
          txtOppOverall, txtPointOppo, imgLeague, MyTeamBG, OppTeamBG, MyExtendsBG, OppExtendsBG, players, otherPlayers,
          imgReward, txtReward, txtRewardName, imgChange, txtChange, txtRankFrom, txtRankTo, txtAdvertiseCount,
          txtTicket, txtTicketTimer, OnConfirm, OnPlayAd, OnClickTicketRefillButton)
};

}  // namespace TQ
