/// The team tab: five large cards of starters or bench, above all men of the club.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"
#include "game/lobby/LobbyTab.h"
#include "game/people/PutIn.h"
#include "game/team/PopupRanks.h"
#include "game/team/SquadInfo.h"

class TeamPage : public Component, public LobbyTab {
public:
    /// Fills the page again, after anything about players, line-up or tactics has changed. Does nothing while the page
    /// is hidden, since every showing fills it.
    void UpdateTeam();
    /// Does the same, and scrolls to the top of the list.
    void TeamPageUpdate();
    /// Somebody has been put into the line-up: shows the five in which he plays now, and his card jumps.
    void Welcome(const std::shared_ptr<VX::Data::Player>& player);
    /// The dots, here and at the tab, that tell of free places for set plays.
    void UpdateAlarm() override;
    /// The club has a new crest, so all players wear another shirt.
    void ChangeTeamEmblem() { UpdateTeam(); }
    /// Hides the ring that points to the club's crest, since the user has opened it or something else.
    static void PopupDestory();

    // ---- Buttons
    void OnClickCard(const Ref<PlayerCard>& card);
    void OnSwitchTeam();
    void OnOffenseStrategy();
    void OnDefenseStrategy();
    void OnEditOption();
    void OnTacticsLab();
    void OnClickEmblem();
    void OnUpgradeAll();

    bool bMainTeam = true;  // the large cards show the starters, else the bench

    // ---- For the tour
    /// The card of a man who is tired or injured, or else of the best of the five.
    PlayerCard& SelectMainTeamCondition() const;
    std::vector<Ref<PlayerCard>> players;
    Ref<Image> tacticsOffense, tacticsDefense;
    Ref<Object> btnOption, btnSetPlay, teamInfo;
    Ref<PutIn> better;

private:
    void Created() override;
    void Shown() override;
    void Frame() override;
    void Jump(const std::shared_ptr<VX::Data::Player>& player);
    void ShowUpgradeAll();
    void ShowRing();
    void CheckCondition();
    void OfferPacks();
    bool IsAnybodyIll() const;

    /// The five take turns, each with some levels or a rank, until the dollars run out.
    void UpgradeAllPlayers();
    bool BuyLevels(const std::shared_ptr<VX::Data::Player>& player);
    void OnUpgraded(const std::shared_ptr<VX::Data::Player>& player, int errorCode);
    void OnRankedUp(const std::shared_ptr<VX::Data::Player>& player, int ratingBefore);
    void UpgradeAllDone();
    /// A touch anywhere skips the pauses between two turns. No button can do so, since none can be pressed while the
    /// server is being asked.
    FreeRoutine HurryWhenTouched();
    FreeRoutine hurrying;
    bool hurries = false;
    int levelsAtOnce = 1;  // more levels a turn when many are bought, so that it doesn't take too long
    /// What levels and ranks have done for the five.
    struct Gains {
        int levels = 0, ranks = 0;
        uint64_t dollars = 0;                  // spent
        std::pair<double, double> rating;      // before and after
        std::pair<uint64_t, uint64_t> income;  // the same
        /// A line for each thing that has changed.
        std::string Text() const;
    };
    /// Who is to get better, and for how many dollars. Dollars that come in meanwhile aren't spent.
    struct Plan {
        Five five, growing;  // the five on the page, and those of them who get better
        uint64_t dollars = 0;
        bool toRank = false;  // each stops at his next rank
    };
    static Plan PlanFor(const Five& five);
    static Gains Forecast(Plan plan);
    Gains gains;
    Plan plan;
    PopupRanks::Risen risen;                                        // those with a new rank
    std::vector<std::shared_ptr<VX::Data::Player>> levelUpTargets;  // whose turn is still to come

    /// Takes the place of the question that he has answered, until the page is shown again. Nothing moves up, so that
    /// his next tap can't hit what he doesn't mean.
    Ref<Object> answered, putIn;
    Ref<Text> txtPutIn;
    bool hasAnswered = false;

    std::vector<Ref<PlayerCard>> subPlayers;  // all men of the club
    Ref<Image> overallGauge;                  // the part of the rating behind the decimal point
    std::vector<Ref<Image>> rankGauge;        // on the five large cards: how far it is to the next rank
    Ref<Scroll> scrollView;
    Ref<PanelTeamSquadInfo> panelTeamSquadInfo;
    Ref<Object> btnMainTeam, btnSubTeam, alarmSetPlay, TopMainTeamFoucsfxRing;
    Ref<Text> txtOverall, txtPlayerCount;
    std::vector<Ref<Text>> txtDefence;  // defence of the three whom the rivals attack most
    Ref<Image> imgEmblem;
    Ref<Button> btnUpgradeAll;
    Ref<Object> upgradeAllBrings;
    Ref<Text> txtUpgradeAllGain, txtUpgradeAllCost;
    uint64_t forecastFor = 0;  // the club's dollars when the forecast was last shown

    NAMES(TeamPage, OnClickCard, players, tacticsOffense, tacticsDefense, btnOption, btnSetPlay, teamInfo, subPlayers,
          better, scrollView, panelTeamSquadInfo, btnMainTeam, btnSubTeam, alarmSetPlay, TopMainTeamFoucsfxRing,
          txtOverall, overallGauge, txtPlayerCount, txtDefence, imgEmblem, rankGauge, OnSwitchTeam, OnOffenseStrategy,
          OnDefenseStrategy, OnEditOption, OnTacticsLab, OnClickEmblem, btnUpgradeAll, OnUpgradeAll, upgradeAllBrings,
          txtUpgradeAllGain, txtUpgradeAllCost, answered, putIn, txtPutIn)
};
