/// A player's new rank: a light runs over his ratings and stops at those that have risen. New players are shown here,
/// too.
#pragma once

#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"
#include "game/team/PanelPlayerCharacter.h"
#include "game/team/PanelPlayerStats.h"

class PageRankUp : public PopUpController {
public:
    /// Remembers his ratings. To be called before the request, since its reply changes them.
    void SavePrevStats(const VX::Data::Player& player);
    /// Which ratings have risen, by their numbers from 1, and what has been added to each by now.
    void Open(std::shared_ptr<VX::Data::Player> player, std::vector<int> statIndex, std::vector<int> stats);
    void OpenNewPlayer(std::shared_ptr<VX::Data::Player> player);

    /// Ends the show and shows all new ratings.
    void OnSkipRankUp();
    /// The back key skips first.
    void OnClose() override;
    /// Leads whoever has just signed to the line-up, where the user chooses who makes way.
    void OnPutIn();
    Ref<Object> tabToContinue;  // shown once there is nothing more to come

private:
    void Created() override { btnX = &object(); }  // so that the back key works without a cross
    void Show(const char* title);
    Routine Reveal();
    void Raise(int rating, int added);
    Routine End(float wait);

    std::shared_ptr<VX::Data::Player> player;
    Ratings statPrev{};
    int prevOverall = 0;
    std::map<int, int> risen;  // what has been added to each by now
    Routine reveal;

    Ref<Image> pageRankUpBG;
    Ref<Text> txtTitle, txtName, txtOverall, txtRise, txtPosition, txtHeight, txtWeight, txtRank, txtPreRank, txtIncome;
    std::vector<Ref<Object>> stars, statBox, statHighlight;
    Ref<Object> rankBefore, statFocus, tabToSkip, btnPutIn;
    Ref<PanelPlayerStats> panelStat;
    Ref<PanelPlayerCharacter> panelplayerCharacter;

    NAMES(PageRankUp, tabToContinue, pageRankUpBG, txtTitle, txtName, txtOverall, txtRise, txtPosition, txtHeight,
          txtWeight, txtRank, txtPreRank, txtIncome, stars, statBox, statHighlight, rankBefore, statFocus, tabToSkip,
          btnPutIn, panelStat, panelplayerCharacter, OnSkipRankUp, OnPutIn)
};
