/// Home, the first thing that the user sees: the star of his club, the next game, and everything that waits for him.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/canvas/Screens.h"
#include "engine/core/Routine.h"
#include "game/lobby/LobbyTab.h"
#include "game/people/PlayerCard.h"
#include "game/people/PlayerFigure.h"
#include "game/people/SeasonGoal.h"
#include "game/people/ToSign.h"

class PanelMainPage : public Component, public TabPage {
public:
    /// Shows the page, with the league as it stands now.
    void Init() override;
    void UpdateAlarm() override;
    void UpdateGuideMission() override;
    /// Shows the club's present star, in its present colours.
    void UpdateStar() override;

    // ---- Buttons
    void OnRegularMode();
    void OnSpecialMode();
    /// Switches between the star's card and his figure.
    void OnSwitchCharacterButton();
    void OnSpinClick();
    void OnDailyMission();
    void OnFreeGifts();
    void OnInventory();
    void OnMessageClick();
    void OnAttendance();
    void OnOptionClick();
    void OnSeasonReward();

    Ref<Button> btnRegularGame;
    Ref<Object> btnInventory;
    Maybe<Object> btnOption;

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;

    void UpdateCharacterCard();
    void UpdateCharacter();
    void ChangeStance();
    void AnimatePlayerCard();
    void ShowSeason();
    void ShowPlayoffs();
    void ShowSeriesInOrder();
    void ShowNextGift();
    void ShowGames(int won, int lost, int most, const char* mark = "game-won-dark");
    Routine DialogueLoop();

    Ref<PlayerFigure> HighestPlayer;
    Ref<PlayerCard> HighestPlayerCard, namePlate;
    Ref<Object> popupPlayerCharacter, PanelPlayerCard;  // the star as a figure, and as a card
    Ref<Image> render;                                  // the light behind the card, in the colour of his grade
    Ref<Text> txtNormalMode, txtProcessingRegular, txtProcessingPlayoff;
    Ref<Text> txtNext;             // the next opponent
    Ref<Object> today, untilNext;  // the balls of the day's games; the time until there are games again
    Cancellation wait, untilTomorrow;
    std::vector<Ref<Image>> games;  // today's, played and to come

    Ref<SeasonGoal> season;
    Ref<Object> tomorrow;  // the gift of the next check-in
    Ref<Image> imgTomorrow;
    Ref<Text> txtWhen, txtTomorrow;
    Ref<ToSign> toSign;
    Ref<Object> signHim;  // shown when the chips suffice for that player

    Screen<class GuideMission> guideMission;
    Ref<Object> DialogueBox;
    Ref<Text> txtPlayerDialogue, txtSpecialGames;
    Routine dialogue;

    Ref<Object> btnSpecialGames, btnMissions;
    Ref<Object> btnMail, btnGifts;
    std::vector<Ref<Object>> rest;  // buttons that a new user sees last
    Ref<Button> btnSpinofWheel;
    Ref<Object> btnSpinBlock, alarmSpin, alarmDailyMission, alarmFreeGifts, alarmMail, alarmAttendance;

    NAMES(PanelMainPage, HighestPlayer, HighestPlayerCard, namePlate, popupPlayerCharacter, PanelPlayerCard, render,
          btnRegularGame, btnInventory, btnOption, txtNext, today, untilNext, txtNormalMode, txtProcessingRegular,
          txtProcessingPlayoff, games, season, tomorrow, imgTomorrow, txtWhen, txtTomorrow, toSign, signHim,
          DialogueBox, txtSpecialGames, guideMission, txtPlayerDialogue, btnSpecialGames, btnMissions, btnMail,
          btnGifts, rest, btnSpinofWheel, btnSpinBlock, alarmSpin, alarmDailyMission, alarmFreeGifts, alarmMail,
          alarmAttendance, OnRegularMode, OnSpecialMode, OnSwitchCharacterButton, OnSpinClick, OnDailyMission,
          OnFreeGifts, OnInventory, OnMessageClick, OnAttendance, OnOptionClick, OnSeasonReward)
};
