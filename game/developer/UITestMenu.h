/// Tests of a running game: which plays and minigames it chooses, adverts that fail, dresses, the end of a day, frame
/// times. Its button lies over every scene of `./play --scene UITestMenu`, and of each game whose GameProperty.xml has
/// another `devType` than 0. All but a reset lasts until the game ends.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/MonoSingleton.h"
#include "game/developer/MsgBox.h"

class GameProperty;

class UITestMenu : public MonoSingleton<UITestMenu> {
public:
    void Show();
    void Hide();
    void OnOffMenu();

    // ---- Whole runs
    /// Makes the game as if it had just been installed.
    void OnReset();
    void OnRestart();

    // ---- In the lobby
    void OnSeasonEnd();
    void OnTimeEnd();
    void OnClickTuToSkip();
    void OnOpenAdTestSuite();
    /// Hides the screens, for pictures of the world behind them.
    void OnToggleCanvasUI();

    // ---- By number; an impossible one changes nothing
    void OnChangedSeqTestModeValue(const std::string& number);
    void OnChangedRepeatTestModeValue(const std::string& play);
    void ChangeMyTeamUniform(const std::string& number);
    void ChangeOPTeamUniform(const std::string& number);

private:
    void Created() override;
    void Started() override;
    void LateFrame() override;
    void MakeMenu();
    void InitTestMode();
    void UpdateFPS();

    Ref<Object> canvas, devMenu, infoGroup;
    Ref<Text> textFPS, textTimeScale;
    Ref<MsgBox> msgBox;
    Ref<Object> toggle, number, command;  // templates
    std::vector<Ref<Toggle>> toggles;
    std::vector<Ref<Input>> numbers;
    float deltaTime = 0, fpsCoolTime = 1;  // the first frame is written at once

    NAMES(UITestMenu, canvas, devMenu, infoGroup, textFPS, textTimeScale, msgBox, toggle, number, command, OnOffMenu)
};
