/// Screens for small stage games, which the framework brings along: a menu, the display during a game, the screens
/// after it, and the transitions between them. Rimward has no such game and opens none of them; `./play --scene
/// StageGallery` shows and moves them all. One of each stands in a scene: `Find<UICountDown>()->ShowCountDown(begin)`.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/Effects.h"
#include "game/core/LobbyWidgets.h"
#include "game/developer/MsgBox.h"

/// A screen that can be shown and hidden.
class StageScreen : public Component {
public:
    void Show() { canvas->SetActive(true); }
    void Hide() { canvas->SetActive(false); }

protected:
    Ref<Object> canvas;

    NAMES(StageScreen, canvas)
};

// ---------------------------------------------------------------- Before the play (StageMenus.cpp)

/// The buttons behind the gear, with the one that switches vibration.
class StageOptions : public StageScreen {
public:
    virtual void OnVibOn();
    virtual void OnVibOff();
    void OnOptions();

protected:
    /// Closes the menu, and shows whether the player has switched vibration on.
    void InitOptions();
    virtual void Move(Object& option, size_t number, bool open) = 0;

    bool bMenuOpened = false;
    Ref<Object> btnVibOn, btnVibOff;
    std::vector<Ref<Object>> options;

    NAMES(StageOptions, btnVibOn, btnVibOff, options, OnVibOn, OnVibOff, OnOptions)
};

class UIMenu : public StageOptions {
public:
    void Show();
    void OnArrows();
    void OnNoAds() { OnArrows(); }
    void OnRanking() { OnArrows(); }

private:
    /// Moves the option between the gear and its place beside it.
    void Move(Object& option, size_t number, bool open) override;

    NAMES(UIMenu, OnArrows, OnNoAds, OnRanking)
};

class UIMain : public StageOptions {
public:
    void Show();
    void UpdateScore(int count);
    void UpdateCount(int count, int max);
    void ShowOptionBox() { msgBoxOptions->Show(); }
    void ShowOfflineEarning(int earning);
    void OnVibOn() override;
    void OnRestart();
    void OnTouchToStart();

private:
    void Move(Object& option, size_t number, bool open) override;

    Ref<Text> textRound, txtCount, txtScore;
    Ref<PanelGem> panelGem;
    Ref<Object> tapToStart;
    Ref<MsgBox> msgBoxOffline, msgBoxOptions;

    NAMES(UIMain, textRound, txtCount, txtScore, panelGem, tapToStart, msgBoxOffline, msgBoxOptions, ShowOptionBox,
          OnRestart, OnTouchToStart)
};

/// The splash screen, which is shown only once in each run.
class UISplash : public Component {
public:
    void In(float delay, float duration);

private:
    static inline bool bShowed = false;
    Ref<Element> panel, loadingImage;

    NAMES(UISplash, panel, loadingImage)
};

class UIFade : public Component {
public:
    void Show();
    void Show(float duration);
    void Hide();
    void Out(float duration);
    void In(float delay, float duration, std::function<void()> callback);
    void OutIn(float duration, float delay, std::function<void()> callback);

private:
    Ref<Element> panel, loadingText;

    NAMES(UIFade, panel, loadingText)
};

// ---------------------------------------------------------------- During it (StagePlay.cpp)

class UIBackground : public StageScreen {
    NAMES(UIBackground)
};

/// The edges glow for as long as there is danger.
class UIAlert : public Component {
public:
    void Show();
    void Hide();

private:
    Ref<Element> imgAlert;
    Tween seqAlert;

    NAMES(UIAlert, imgAlert)
};

class UICountDown : public Component {
public:
    void ShowCountDown(std::function<void()> callback);
    void Hide();

private:
    void ShowHandGuide();

    Ref<Text> text;
    Ref<Element> guideSwipe;
    Ref<Object> imageHand;
    Tween count, hand;

    NAMES(UICountDown, text, guideSwipe, imageHand)
};

class UIEffect : public Component {
public:
    void ShowPositive() { positive->SetActive(true); }
    void HideAll() { positive->SetActive(false); }

private:
    Ref<Object> positive;

    NAMES(UIEffect, positive)
};

/// Lets collected things fly from their place in the world to their counter.
class UICameraSpace : public StageScreen {
public:
    void UpdateShurikenCounter(int count, bool animate);
    void ShowGainShurikenSingle(glm::vec3 worldPosition);
    void ShowGainShurikenBoss(glm::vec3 worldPosition, int count);

private:
    void Fly(glm::vec3 from, glm::vec3 by, float wait);

    int shown = 0;
    Ref<Text> textShurikenCounter;
    Ref<Object> imgShuriken;

    NAMES(UICameraSpace, textShurikenCounter, imgShuriken)
};

class UIIngame : public StageScreen {
public:
    void Show();
    void ShowButtons();
    /// The steps from 1 on follow by themselves; the last one ends the tutorial.
    void ShowTutoStep(int step);
    void OnPause();
    void OnPlay();
    void OnRestart();
    void OnFail();

    void UpdateCoin();
    void ShowGainCoin(int coin, glm::vec3 worldPosition);
    void ShowCloserCountdown();
    void HideCloserCountdown();
    void UpdateFuel(float percent);
    void HideFuelGauge();
    void ShowHand() { hand->SetActive(true); }
    void HideHand() { hand->SetActive(false); }
    void UpdateHand(glm::vec3 worldPosition);

private:
    Ref<PanelGem> panelGem;
    Ref<Text> textLevel, textCountdown, textCloser;
    Ref<Object> objScore, btnPause, btnFire, imgGem, hand;
    std::vector<Ref<Object>> uiListOnGameStart;
    std::vector<Ref<Element>> tutoPanel;
    Ref<Image> gaugeFuel;
    Ref<MsgBox> msgBox;
    Tween closer;

    NAMES(UIIngame, panelGem, textLevel, textCountdown, textCloser, objScore, btnPause, btnFire, imgGem, hand,
          uiListOnGameStart, tutoPanel, gaugeFuel, msgBox, OnPause)
};

class UITutorial : public StageScreen {
public:
    void Show(std::function<void()> callback);
    void OnOk();
    void ShowTapGuide(std::function<void()> callback);
    void OnOKTapGuide();

private:
    bool bOK = false;
    std::function<void()> callback;
    Ref<Object> panel, panelTapGuide;

    NAMES(UITutorial, panel, panelTapGuide, OnOk, OnOKTapGuide)
};

// ---------------------------------------------------------------- After it (StageEnds.cpp)

/// What was earned is counted into what the player has.
class StageEarnings : public StageScreen {
protected:
    void ShowEarnings(int reward, int bonus);

    Ref<PanelGem> panelGem, panelReward;
    Ref<Object> tapToStart;

    NAMES(StageEarnings, panelGem, panelReward, tapToStart)
};

class UISuccess : public StageEarnings {
public:
    void ShowClear();
    void OnHome();

private:
    Ref<Text> txtLevel;

    NAMES(UISuccess, txtLevel, OnHome)
};

class UIFail : public StageEarnings {
public:
    void Show();
    void OnTapToRestart();
    void OnRestart() { OnTapToRestart(); }
    void OnHome() { OnTapToRestart(); }
    /// Stops the countdown of the offer.
    void OnSecondChance() { radial->Stop(); }

private:
    Ref<ActionRadial> radial;

    NAMES(UIFail, radial, OnTapToRestart, OnRestart, OnHome, OnSecondChance)
};

class UIResult : public Component {
public:
    void ShowWin();
    void ShowLose();
    void ShowResult() { panelResult->SetActive(true); }
    void OnContinue();

private:
    void ShowContinue(float wait);

    Ref<Object> canvasWin, canvasLose, panelContinue, panelResult;

    NAMES(UIResult, canvasWin, canvasLose, panelContinue, panelResult, OnContinue)
};
