/// A player's new rank: a light runs over his ratings and stops at those that have risen. New players are shown here,
/// too.
#pragma once

#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"
#include "game/people/PutIn.h"
#include "game/team/PanelPlayerCharacter.h"
#include "game/team/PanelPlayerStats.h"

class PageRankUp : public PopUpController {
public:
    /// Remembers the player's ratings. To be called before the request, since its reply changes them.
    void SavePrevStats(const VX::Data::Player& player);
    /// `statIndex`: the numbers, from 1, of the ratings that have risen. `stats`: all that has been added to each so
    /// far.
    void Open(std::shared_ptr<VX::Data::Player> player, std::vector<int> statIndex, std::vector<int> stats);
    void OpenNewPlayer(std::shared_ptr<VX::Data::Player> player);

    /// Stops the light and shows all new ratings at once.
    void OnSkipRankUp();
    /// While the light still runs, the back key only skips it.
    void OnClose() override;
    Ref<Object> tabToContinue;  // shown once everything has been revealed

private:
    void Created() override;
    void Show(const char* title);
    Routine Reveal();
    void Raise(int rating, int added);
    Routine End(float wait);

    std::shared_ptr<VX::Data::Player> player;
    Ratings statPrev{};
    int prevOverall = 0;
    std::map<int, int> risen;  // by a rating's number: all that has been added to it so far
    Routine reveal;

    Ref<Image> pageRankUpBG;
    Ref<Text> txtTitle, txtName, txtOverall, txtRise, txtPosition, txtHeight, txtWeight, txtRank, txtPreRank, txtIncome;
    std::vector<Ref<Object>> stars, statBox, statHighlight;
    Ref<Object> rankBefore, statFocus, tabToSkip;
    Ref<PutIn> better;  // whether the new player should play at once, and for whom
    Ref<PanelPlayerStats> panelStat;
    Ref<PanelPlayerCharacter> panelplayerCharacter;

    NAMES(PageRankUp, tabToContinue, pageRankUpBG, txtTitle, txtName, txtOverall, txtRise, txtPosition, txtHeight,
          txtWeight, txtRank, txtPreRank, txtIncome, stars, statBox, statHighlight, rankBefore, statFocus, tabToSkip,
          better, panelStat, panelplayerCharacter, OnSkipRankUp)
};
