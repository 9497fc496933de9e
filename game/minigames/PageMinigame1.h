/// Number hop: a ball climbs a court over blocks of sums, towards the basket. It carries a number that must stay above
/// zero; when it doesn't, a heart is lost and the climb begins anew. One line may be hidden until the ball jumps there.
#pragma once

#include "engine/core/Routine.h"
#include "game/core/PageBase.h"
#include "game/minigames/Minigame1Block.h"
#include "game/minigames/StageRun.h"

class PageMinigame1 : public PageBase {
public:
    void Open(bool attachBG = true) override;
    /// The back key asks whether to leave, as the button does. Only `run` closes the page.
    void Close() override { run.AskToLeave(); }
    void OnClickMiniGameBackButton();
    void Move(Minigame1Block& block);
    /// Offers the next stage when the game wasn't begun from the map.
    void NextStage();

private:
    /// Begins the climb at the bottom of the board, at first and after each lost heart.
    void Init();
    void Connect(size_t line, size_t place);
    void UpdateColorNextBlocks();
    float Unit() const;

    // ---- A hop
    Routine Hop(Ref<Minigame1Block> block);
    void RevealLine(int line);
    void JumpOnto(const Minigame1Block& block);
    void Land();
    void ShowCount(int64_t before);
    void Burst(const char* effect);
    void HidePrevBlocks();

    // ---- How it ends
    Routine LoseHeart();
    Routine Goal();
    void ShowHearts();

    StageRun run{*this};
    Routine hop, finale;
    Tween invitation;  // shows a user who hesitates where he can tap
    int64_t ballCount = 0;
    int heart = 0, step = 0;
    int streak = 0;  // hops in a row that have raised the number
    Ref<Minigame1Block> selectedBlock;
    std::vector<Ref<Minigame1Block>> nextBlocks;

    Colour gainColor, lossColor;
    std::vector<Ref<Minigame1BlockLine>> blocks;
    Ref<Text> pointText, txtBallCount, txtStage, txtHeart, txtGain;
    Ref<Object> board, gain, ball, ballShadow, goal, goalNet, rim, fire, fxPos;
    Ref<Image> ballLook;
    std::vector<Ref<Image>> ballImg, starImgs;
    Screen<PopupMiniGameEnd> popupMiniGameEnd;

    NAMES(PageMinigame1, gainColor, lossColor, blocks, pointText, txtBallCount, txtStage, txtHeart, txtGain, board,
          gain, ball, ballShadow, goal, goalNet, rim, fire, fxPos, ballLook, ballImg, starImgs, popupMiniGameEnd,
          OnClickMiniGameBackButton)
};
