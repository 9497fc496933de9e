/// The shooting challenge of the event menu: 25 balls from five distances, each swiped toward a board that slides. It
/// may be played once more for an advert; its points bring no reward.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Tween.h"

class MiniShootingChallenge : public Component {
public:
    void OnRetry();
    void OnGameOver();
    void OnBackbtnClick();

private:
    void Started() override;
    void Frame() override;
    void Destroyed() override { Tween::KillOf(this); }

    void StartGameUI();
    void PlayerSpawnPosition();
    void BeginBall();
    void BallThrown();
    void BallArrived();
    void GetPointUI(bool purple);
    void EndGamePopupUI();
    /// Shows the present distance, and how many balls have been thrown from there.
    void ShootingZoneText(int thrown);
    /// Tells where on the court a swipe leads: a swipe up leads towards the board. Nothing when it is too short or
    /// leads back.
    std::optional<glm::vec3> Way(glm::vec2 swipe) const;

    static constexpr int all = 25, perZone = 5;
    int Count = all;  // balls left
    int iPoint = 0;
    bool bAlreadyRetry = false, canShoot = false, pressed = false;
    float fMinLenght = 150;  // of a swipe, on a screen of 1920
    glm::vec2 vStartTouch{0};

    Ref<Text> txtScore, txtShotingZone, txtGetEndPoint;
    std::vector<Ref<Image>> ballImg;
    Ref<Object> howTo, EndGamePopup, txtOffer, btnRetry, btnGameEndOK, btnNoThanks;

    NAMES(MiniShootingChallenge, fMinLenght, txtScore, txtShotingZone, txtGetEndPoint, ballImg, howTo, EndGamePopup,
          txtOffer, btnRetry, btnGameEndOK, btnNoThanks, OnRetry, OnGameOver, OnBackbtnClick)
};
