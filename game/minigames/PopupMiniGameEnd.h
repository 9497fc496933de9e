/// How a stage went: stars, points and the way to the next reward. After a loss, an advert lets the user pass the
/// stage. The back button's question whether to leave is shown here, too. Each minigame has such a popup; StageRun
/// decides what its buttons do.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Loop.h"

class PopupMiniGameEnd : public Component {
public:
    struct Result {
        int starCount, point, maxPoint;  // maxPoint: what three stars take
        bool isClose = true;             // a loss that was close to the first star
        bool losesStars = false;         // the user had enough points, but didn't get to the end
        bool isAd = false;               // passed for an advert, so no other one follows
    };
    struct Buttons {
        std::function<void()> exit, retry, pass;  // without `pass` there is nothing to be passed
    };

    /// Shows the result or, when there is a way to pass the stage, that offer. An advert that is due comes first.
    void Init(const Result& result, Buttons buttons);
    /// The question whether to leave.
    void CloseInit(std::function<void()> okListener);
    bool IsAsking() const { return object().OwnActive() && gameCloseObj->OwnActive(); }
    void ResetUI();

    // ---- Stars of this and other screens
    /// Stars that aren't shown yet spring in, one after the other.
    static void ShowStarImg(int starCount, const std::vector<Ref<Image>>& stars);
    /// Stars beyond the count shrink away, the last one first.
    static void ShowStarImgReverse(int starCount, const std::vector<Ref<Image>>& stars);
    static void HideStars(const std::vector<Ref<Image>>& stars);
    /// Hearts are lost like stars, but stand there at once.
    static void SetHearts(int count, const std::vector<Ref<Image>>& hearts);

    // ---- Buttons
    void OnExit() { Do(buttons.exit); }
    void OnRetry() { Do(buttons.retry); }
    void OnPass();
    void OnLeave() { Do(buttons.exit); }
    void OnStay();

private:
    void Do(const std::function<void()>& what) const;
    /// Fingers may still be in the game when the result comes.
    bool IsTooEarly() const { return Clock::realNow < readyAt; }
    void Appear(bool won, int starCount);
    void ShowStage();
    void ShowScore(const Result& result);
    void ShowWayToReward();
    void Celebrate(int starCount);

    Buttons buttons;
    double readyAt = 0;  // in real time

    Colour stageClearColor, stageOverColor;
    Ref<Element> cheer;
    Ref<Object> gameClearObj, clearButtonGroup, passButtonGroup, heartGroup, gameCloseObj;
    Ref<Text> levelText, levelText1, starGaugeText, stageClearInfoText, scoreText, starMaxText, ballCountText, endDesc,
        exitTextClear;
    std::vector<Ref<Image>> starImgs;
    Ref<Image> gauge, passBlackBgImg;
    Ref<Button> passButton;
    Ref<Object> particleObj;  // the confetti

    NAMES(PopupMiniGameEnd, stageClearColor, stageOverColor, cheer, gameClearObj, clearButtonGroup, passButtonGroup,
          heartGroup, gameCloseObj, levelText, levelText1, starGaugeText, stageClearInfoText, scoreText, starMaxText,
          ballCountText, endDesc, exitTextClear, starImgs, gauge, passBlackBgImg, passButton, OnExit, OnRetry, OnPass,
          OnLeave, OnStay)
};
