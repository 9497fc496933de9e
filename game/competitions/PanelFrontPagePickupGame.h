/// The tour of the street: a row of towns, each with a club that has to be beaten six times before the next one opens
/// its gate. Every game costs a ticket, and tickets come back with time.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/core/Stored.h"
#include "game/lobby/LobbyTab.h"

namespace TQ {

/// One town with its club.
class StageInfo : public Component {
public:
    /// `before`: the club that has to be beaten first, or nothing when the town is open.
    void Show(int chapter, const std::string& club, const std::string& before);

    Ref<Object> ClearImg;

private:
    Ref<Image> CityImage, TeamImg;
    Ref<Text> txtTeamName, txtStageName, txtLockDesc;
    Ref<Object> LockImg;

    NAMES(StageInfo, ClearImg, CityImage, TeamImg, txtTeamName, txtStageName, txtLockDesc, LockImg)
};

}  // namespace TQ

class PanelFrontPagePickupGame : public Component, public TabPage {
public:
    void Init() override;
    void OnNext();
    void OnBackBtn();
    void OnGoToShop();
    void GoToMyChapter();

    /// The chapter before the last game, from 0.
    static inline Stored<int> bPrePickUpGame{"bPrePickUpGame"};
    /// Is false from a win until the page has shown what the win has changed.
    static inline Stored<bool> bPickupChapter{"bPickupChapter", true};

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    /// Asks for the club's present chapter, which the last win may have changed, and shows what is known until then.
    void Refresh();
    void InitSetting();
    void ShowTowns();
    bool IsClearToCelebrate() const;
    /// Shows the town that was just cleared for a while, then goes on to the next one.
    void Celebrate();
    void OnTravel(float towns);
    void Select(int town);
    /// Shows the six games in the chosen town.
    void ShowStages();
    void CheckNext();
    Routine TicketTimer();
    static int Current();

    int selected = -1;
    Tween travel;  // while a cleared town is celebrated
    Routine ticketTimer;

    Ref<Scroll> snap;
    std::vector<Ref<TQ::StageInfo>> stageInstances;
    std::vector<Ref<Object>> StageActive, StageNext;  // marks of the won games, and of the next one
    Ref<Text> txtTicket, txtTimer, txtGoldCount;
    std::vector<Ref<Text>> txtlistReward;
    std::vector<Ref<Image>> ImgReward;
    Ref<Object> road, btnMyChapter, TimerBox, txtStageClear;
    Ref<Element> GoldBox;
    Ref<Button> BtnNext;

    NAMES(PanelFrontPagePickupGame, snap, stageInstances, StageActive, StageNext, txtTicket, txtTimer, txtGoldCount,
          txtlistReward, ImgReward, road, btnMyChapter, TimerBox, txtStageClear, GoldBox, BtnNext, OnNext, OnBackBtn,
          OnGoToShop, GoToMyChapter)
};
