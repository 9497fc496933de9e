/// Free dollars every few hours, and a ladder of rewards, each for an advert.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/kuUtil.h"
#include "game/lobby/Adverts.h"
#include "game/records/AdReward.h"

/// A step of the ladder.
class FreeRewardList : public Component {
public:
    enum State { Available, Acquired, Disable, Timer };
    void SetInfo(const VX::Data::AdRewardInfo& reward, State state);
    void OnRelease();
    void OnActivePopUp();

    Ref<Text> txtGetBtn;  // the popup counts down in it

private:
    void OnGranted();

    int myId = 0, myType = 0, myParam = 0;
    Ref<Text> numTxt;
    Ref<Button> getItButton;
    Ref<Object> acquiredButton, InvisibleButton;
    Ref<GroupAdTicket> groupAdTicket;

    NAMES(FreeRewardList, txtGetBtn, numTxt, getItButton, acquiredButton, InvisibleButton, groupAdTicket, OnRelease,
          OnActivePopUp)
};

class FreeRewardPopup : public PopUpController {
public:
    /// Fills the popup from the records and starts its countdowns.
    void SetInfo();

    // ---- Buttons
    void OnFreeRelease();
    void OnActivePopUp();
    void OnMoveToAdBox() { MoveToShop(MainUIManager::draft); }
    void OnMoveToBattlepass() { MoveToShop(MainUIManager::pass); }
    void OnMoveToAdGem() { MoveToShop(MainUIManager::resources); }

private:
    static void MoveToShop(int tab);
    void Shown() override { SetInfo(); }
    void Hidden() override;
    void ShowFree();
    void ShowLadder();
    /// By this device's clock the ladder begins anew now, but only the server knows whether it does.
    void AskAgain();

    Cancellation ct;  // of the countdowns
    LocalTime nextQuestion;
    Ref<Button> freeButton, btnMoveToBattlepass;
    Ref<Object> FRInvisibleButton, panelTime, panelAdRemain;
    Ref<Text> timeTxt, numTxt, adRemainTimeTxt;
    Ref<Text> numBottomText;  // the reward that comes back then
    std::vector<Ref<FreeRewardList>> rewardList;

    NAMES(FreeRewardPopup, freeButton, btnMoveToBattlepass, FRInvisibleButton, panelTime, panelAdRemain, timeTxt,
          numTxt, numBottomText, adRemainTimeTxt, rewardList, OnFreeRelease, OnActivePopUp, OnMoveToAdBox,
          OnMoveToAdGem, OnMoveToBattlepass)
};
