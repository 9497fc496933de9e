/// The play tab: one page at a time, on the way from home to a match, its result and the next one. Its other sources
/// start and end matches, and boost them.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Loop.h"
#include "engine/core/Routine.h"
#include "game/api/HttpRequest.h"
#include "game/core/LobbyWidgets.h"
#include "game/core/LocalTime.h"
#include "game/core/Stored.h"
#include "game/lobby/LobbyTab.h"
#include "game/match_screens/CourtView.h"
#include "game/match_screens/MissionButtons.h"

class SeasonEndTimer;

enum class PlayPageFlow {
    Beginning,
    EventGameMenu,
    PlayoffAdvance,
    Front,
    Match,
    Ingame,
    Result,
    ResultStat,
    MainPage,
    ArenaPage,
    MiniGamePage,
    ArenaTierPage,
    RegularComplete
};

class PlayPage : public Component, public LobbyTab, public Places {
public:
    using Places::Get;

    // ---- From page to page (PlayPage.cpp)

    /// Goes on, at the start of the lobby, with an unfinished match of an earlier run, or begins at home.
    void Init();
    /// Sets `flow` to what follows the present page. ShowPage then shows it.
    void SwitchFlow();
    void ShowPage();
    void MovePage(PlayPageFlow to);
    void ShowFirstPage() override;
    /// Tells the user if the season or its day has ended, see SeasonEndTimer.
    bool CheckTimeOver(bool canStay = false);
    PlayPageFlow flow = PlayPageFlow::Beginning;

    void UpdateAlarm() override;
    /// Asks how many presents wait, for the dot on the mail.
    void CountGifts();
    /// Updates the next task wherever it is shown.
    void UpdateGuideMission();
    /// All pages show the club as it is now.
    void UpdateStar();
    void ShowBtnGroup();
    void HideBtnGroup();
    void ShowBtnMoreGroup();
    void HideBtnMoreGroup();
    bool IsMoreOpen() const { return btnMoreGroup->OwnActive(); }
    /// Whether the drawer, the rivals' cards or another screen lie over the page that is shown.
    bool IsCovered() const;
    bool MatchWaits() const override;

    // ---- A match (MatchStart.cpp)

    void OnGameStart();
    /// The server has been asked for a match, and the court isn't shown yet.
    bool IsStarting() const { return bStarting; }
    /// A match lasts from that moment until the user has seen the result.
    bool IsMatchOn() const;
    /// Begins a match in the arena against that opponent of its list.
    void StartDuel(int opponent);
    /// Shows the match that an earlier run has left unfinished. `goOn` lets it continue.
    void TransitionStartOnLoadPrev(std::function<void()> goOn);
    void OnGameEnd();
    /// Once, in an early match, the user is told that he can look at the other club.
    void TellOfOpponentInfo();
    void OpenOpponentInfo();
    /// Opens from the figure that a club's defence gains or loses by both sides' tactics.
    void OnTacticsTip();
    /// Finds out whom the next match is against, and makes both sides.
    void InitOpponent();
    int prevAreanTier = 0;  // before the duel

    // ---- Boosts (Boosts.cpp)

    /// Switches them on, or off again.
    void OnAutoSkill();
    void EnableAutoSkill();
    void DisableAutoSkill();
    /// Switches it as the user left it, also before a restart.
    void InitAutoSkill();
    void OnSpeedUp();
    void SwitchSpeedUp(bool on);
    /// Makes the match faster as long as the server has granted that. Has to be called after anything that stops the
    /// game, such as an advert.
    void InitSpeedUp() override;
    void SpeedUpTimeScale(bool active);
    void OnStaminaBoost();
    /// The boost has been granted and not been used yet.
    bool HasStaminaBoost() const;
    void StaminaBoost();
    void RunStaminaBoost();
    /// A restart doesn't make it ready earlier.
    void ResumeStaminaBoost();
    LocalTime staminaReady;  // when the boost can be used again
    void OnClutchTime();
    /// The user taps the closed clutch button, and is told that there is nothing left to jump over.
    void OnActivePopUp();
    /// The match jumps to its last possessions when the present one is over.
    void ClutchTime();
    void ClutchTimeBtn(bool active);
    bool IsClutchTimeOpen() const { return btnClutch->Interactable(); }
    /// After each possession: closes the button near the end of the match.
    void CheckClutchTimeBtn();

    // ---- Buttons

    void OnAttendance();
    static inline Stored<std::string> attendanceDate{
        "ATTENDACE_DATE"};  // day of the last gift to which the user has been led
    void OnFreeReward();
    void OnOption();
    void OnGiftBox();
    void OnDailyMission();
    void OnLeagueMission();
    void OnSpin();
    void OnInventory();
    void OnSpeicalButtonCall();

    Ref<Object> btnInventory;
    std::vector<Ref<Element>> tutobtnlist;  // auto skill, speed-up and clutch time, for the tour

private:
    void Created() override;
    void Started() override;
    void Shown() override;
    void LateFrame() override;
    void Hidden() override;
    void Destroyed() override;

    PlayPageFlow Next();
    Ref<Object> PageOfFlow() const;
    /// Match and box score need the room: the lobby's tabs then show no names.
    void SetTabs(bool slim) const;

    /// Once, when a match is as good as decided for either side, tells the user that he can jump to its end. A user who
    /// has opened clutch time before knows that.
    void TellOfClutchTime();
    void PrepareMatch();
    void TransitionStart();
    void ShowMatch();
    VX::Http::HttpResponseCallback WhenBegun();

    void CountDown(const Ref<Text>& text, const LocalTime& end, Cancellation& old, std::function<void()> callback);

    CourtView court{*this};
    Ref<Object> curPage;
    bool bStarting = false;
    bool toldOfClutchTime = false;  // in this match
    static inline Stored<bool> speedWaits{
        "SPEED_UP_WAITS"};  // speed-up is only off because a match waits behind another tab
    Ref<SeasonEndTimer> seasonEndTimer;

    Ref<Button> btnStart, btnAutoSkill, btnSpeedUp, btnStaminaBoost, btnClutch;
    Ref<Object> activeAutoSkill, activeSpeedUp, activeStaminaBoost, InvisibleClutchButton, hiddenBtn001Text,
        popTip_Clutch, popTip_TeamInfo, nobodyIsTired;
    Ref<Text> txtTimerSpeedUp, txtTimerStaminaBoost;
    Cancellation speedUp, staminaBoost;  // their countdowns

    Ref<Object> btnGroup, btnMoreGroup, SpecialSubButton;
    Ref<BtnSpecialMission> btnSpecialMissionIngame, btnSpecialMissionMoreBtns;
    Ref<BtnLeagueMission> btnLeagueMissionIngame;
    Ref<MainButton> btnSpin;
    Ref<Object> alarmFreeReward, alarmDailyMission, alarmGift, alarmSpin, alarmAttendance, alarmMoreBtns, alarmClutch;

    NAMES(PlayPage, btnInventory, tutobtnlist, btnStart, btnAutoSkill, btnSpeedUp, btnStaminaBoost, btnClutch,
          activeAutoSkill, activeSpeedUp, activeStaminaBoost, InvisibleClutchButton, hiddenBtn001Text, popTip_Clutch,
          popTip_TeamInfo, nobodyIsTired, txtTimerSpeedUp, txtTimerStaminaBoost, btnGroup, btnMoreGroup,
          SpecialSubButton, btnSpecialMissionIngame, btnSpecialMissionMoreBtns, btnLeagueMissionIngame, btnSpin,
          alarmFreeReward, alarmDailyMission, alarmGift, alarmSpin, alarmAttendance, alarmMoreBtns, alarmClutch,
          ShowBtnMoreGroup, HideBtnMoreGroup, OnGameStart, OnAutoSkill, OnSpeedUp, OnStaminaBoost, OnClutchTime,
          OnFreeReward, OnOption, OnGiftBox, OnDailyMission, OnLeagueMission, OnSpin, OnInventory, OnSpeicalButtonCall,
          OnAttendance, OpenOpponentInfo, OnTacticsTip, OnActivePopUp)
};

/// The lobby's play tab; there has to be one.
inline PlayPage& Tab() { return *Ref(Find<PlayPage>()); }
