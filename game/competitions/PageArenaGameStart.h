/// Opens before a duel: both clubs, what a victory earns, and the button that starts it.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/people/PlayerThum.h"
#include "game/records/Dual.h"

// Draws from the running match for both clubs and from the chosen rival for his level and overall
// value, so Init has to run before the page is of use.
class PageArenaGameStart : public Component {
public:
    /// Shows that rival, whose team the server has just sent.
    void Init(const std::shared_ptr<VX::Data::DualOpponentInfo>& rival);

    // The number of the tab at which the tactics popup opens. A change made there is picked up by
    // Frame, without a call back from the popup.
    void OnTactics(int tab);
    // Needs a rival from Init, as it reads his number.
    void OnClickStartButton();
    void OnClickNotEnoughTicketButton();
    void OnClickBackButton();

private:
    // Polls tactics and tickets, as either can change while the page is open.
    void Frame() override;
    // Runs in Init and again after each change of tactics, so it must be fit to be repeated.
    void InitUserInfo();
    void InitRewardUI();
    // Attack first, then defence. Frame compares the whole pair, so a change of either counts.
    static std::pair<int, int> Plan();  // the club's attack and defence in use

    // Empty until Init. It is shared with the list, so the rival stays valid here even if the list
    // is exchanged.
    std::shared_ptr<VX::Data::DualOpponentInfo> rival;
    std::pair<int, int> plan;  // the tactics that the page shows

    Ref<Text> pageNameText, daysText;
    Ref<Image> myBoxImg, myLogoImg, myTacticOffImg, myTacticDefImg;
    Ref<Text> myNickText, myLevelText, myOverallValueText, myTacticOffName, myTacticDefName, myTacticDefBonusText;
    std::vector<Ref<PlayerThum>> myPlayerList;
    Ref<Image> otherBoxImg, otherLogoImg, otherTacticOffImg, otherTacticDefImg;
    Ref<Text> otherNickText, otherLevelText, otherOverallValueText, otherTacticOffName, otherTacticDefName,
        otherTacticDefBonusText;
    std::vector<Ref<PlayerThum>> otherPlayerList;
    Ref<Object> versus;

    // Hidden when the prize is in dollars, which are then part of moneyValueText.
    Ref<Object> prize;
    Ref<Image> rewardImg;
    Ref<Text> rewardValueText, moneyValueText, expValueText, bpValueText;
    Ref<Button> gameStartButton, notEnoughTicketButton;

    NAMES(PageArenaGameStart, pageNameText, daysText, myBoxImg, myLogoImg, myTacticOffImg, myTacticDefImg, myNickText,
          myLevelText, myOverallValueText, myTacticOffName, myTacticDefName, myTacticDefBonusText, myPlayerList,
          otherBoxImg, otherLogoImg, otherTacticOffImg, otherTacticDefImg, otherNickText, otherLevelText,
          otherOverallValueText, otherTacticOffName, otherTacticDefName, otherTacticDefBonusText, otherPlayerList,
          versus, prize, rewardImg, rewardValueText, moneyValueText, expValueText, bpValueText, gameStartButton,
          notEnoughTicketButton, OnTactics, OnClickStartButton, OnClickNotEnoughTicketButton, OnClickBackButton)
};
