/// The games beside the league: street, tournament, arena and minigames. Each entry leads to that mode's own page.
#pragma once

#include "engine/canvas/Controls.h"

class GameProperty;

class PageEvent : public Component {
public:
    void OnPickUpGame();
    void OnDailyTournament();
    void OnClickAreanPage();
    void OnClickMiniGamePage();
    void OnBackBtn();

    // ---- Single minigames, each a scene of its own over the lobby. They count as plays of the event.
    void ThreePointMiniGame();
    void ShootingChallengeGame();
    void FloppyDunktMiniGame();
    void DribbleChallengeMiniGame();

    std::vector<Ref<Element>> rectResizeImg;  // the four entries, for the tour

private:
    void Shown() override;
    void ShowNextMiniGame();
    /// Writes on each entry what is still to be played today.
    void ShowWhatIsLeft();
    /// With `test` switched on, the server isn't asked: `sample` brings what it would have sent.
    void Launch(const std::string& scene, bool GameProperty::*test, const std::string& sample);

    Ref<Text> txtEventMiniGame, txtStage, txtDuels, txtStreet;
    Ref<Image> imgStage;
    Ref<Object> duelsLeft;
    Ref<Object> btnShootingChallenge;
    std::vector<Ref<Object>> btnTests;  // the contest, the dunk shot, the dribble run

    NAMES(PageEvent, rectResizeImg, txtEventMiniGame, txtStage, txtDuels, txtStreet, imgStage, duelsLeft,
          btnShootingChallenge, btnTests, OnPickUpGame, OnDailyTournament, OnClickAreanPage, OnClickMiniGamePage,
          OnBackBtn, ThreePointMiniGame, ShootingChallengeGame, FloppyDunktMiniGame, DribbleChallengeMiniGame)
};
