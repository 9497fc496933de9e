/// The three-point contest. Up to five spots on the arc with up to five balls each, the last of them purple and worth
/// more. Dragging a finger upward fills the bar; it has to be let go within the mark.
#pragma once

#include "game/minigames/ContestAim.h"
#include "game/minigames/ContestEndGame.h"
#include "game/minigames/StageRun.h"

class ContestStage;

class MiniShootingManager : public Component {
public:
    void OnClickMiniGameBackButton() { run.AskToLeave(); }

    // ---- For its end when it is played for gems
    int Points() const { return iPoint; }
    void ResetUICount();
    void OnClose() { run.Leave(); }
    Screen<ContestEndGame> EndGame;

private:
    void Started() override;
    void Frame() override;
    void Destroyed() override { Tween::KillOf(this); }

    // ---- Balls and spots
    void MiniGameDataGet();
    void SpawnRandomPosition();
    void BeginZone();
    void BeginBall();
    void BallArrived();
    void ShotPoint(int points);
    void EndGameUI();

    // ---- Aiming
    void ShowHow();
    void BeginPlay();
    void SwipeCheck(const struct Touch& touch);
    void FillBar(float most = 1);
    void EmptyBar();
    void ResetBar();
    void Release();
    void ShowRating(ContestAim::Rating rating);
    void ShowMiss();
    void ShowAtMark(Object& shown);

    struct Zone {
        int spot, balls;
    };
    std::vector<Zone> zones;
    size_t zone = 0;                                      // of the next one
    int TotalChance = 0;                                  // balls left in the whole game
    int MaxCurrentShootCount = 0, CurrentShootCount = 0;  // balls of this spot, and those left
    int iPoint = 0, inRow = 0;                            // inRow: balls made in a row
    StageRun run{*this};

    ContestAim aim{0};
    float power = 0;  // of the bar, 0 to 1
    float held = 0;   // game time since the finger last moved
    bool canShoot = false, pressed = false, aiming = false;
    float startY = 0;              // where the finger went down
    float fSliderIncrease = 1.3f;  // in a real second

    Ref<Text> txtPoint, zoneText, shootingText, txtMissed;
    std::vector<Ref<Text>> txtAims;  // the points that each star takes
    std::vector<Ref<Image>> BallImg, starImgs;
    Ref<Element> BarSlider, Fill, BarPlusRate;
    Ref<Object> MiniInfoText, finger, missed;  // finger: on the bar, while the rules are shown
    Ref<Image> GoodImg, GreateImg, shotArrow;
    Screen<PopupMiniGameEnd> popupMiniGameEnd;

    NAMES(MiniShootingManager, fSliderIncrease, txtPoint, zoneText, shootingText, txtMissed, txtAims, BallImg, starImgs,
          BarSlider, Fill, BarPlusRate, MiniInfoText, finger, missed, GoodImg, GreateImg, shotArrow, popupMiniGameEnd,
          EndGame, OnClickMiniGameBackButton)
};
