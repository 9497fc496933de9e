/// A bet on the cup of nations: one pick for the men, one for the women, which can't be changed later.
#pragma once

#include "engine/canvas/Controls.h"
#include "game/core/PopUpController.h"
#include "game/core/TabAndScrollView.h"

/// A nation to pick.
class NationList : public Component {
public:
    void Show(int id, int tab);
    void OnButtonClick();

    Ref<Object> CheckMark;

private:
    int NationID = 0;
    Ref<Image> NationImg;
    Ref<Text> txtNationName;

    NAMES(NationList, CheckMark, NationImg, txtNationName, OnButtonClick)
};

class PopupOlympic : public PopUpController, public TabAndScrollView {
public:
    enum Tab { Men, Women };
    static constexpr int iNationCount = 12, none = -1;
    /// Ids count anew in each tab.
    static std::string NationName(int id, int tab);
    static std::string NationFlag(int id, int tab);

    void Pick(int id);
    /// Asks whether the user is sure.
    void OnSelectOK();

private:
    void Shown() override;
    void ShowBets();
    void OnReleaseTab0() override { ShowTab(); }
    void OnReleaseTab1() override { ShowTab(); }
    void ShowTab();

    std::array<int, 2> picks{none, none};
    Ref<Text> txtPeriod, txtPredict;
    std::vector<Ref<Image>> NationImg;         // both picks
    std::vector<Ref<Text>> txtSelectedNation;  // their names
    std::vector<Ref<Object>> TabFocus;         // on the tab that still waits for its pick
    std::vector<Ref<NationList>> nationList;
    std::vector<Ref<Text>> txtPrizes;
    Ref<Button> BtnOk;

    NAMES(PopupOlympic, txtPeriod, txtPredict, NationImg, txtSelectedNation, TabFocus, nationList, txtPrizes, BtnOk,
          OnSelectOK)
};

/// Asks whether the user is sure, and sends his picks to the server.
class PopupTip4 : public PopUpController {
public:
    void Open(std::array<int, 2> picks);
    void OnConfirm();

private:
    std::array<int, 2> picks{};
    Ref<Text> txtDesc;

    NAMES(PopupTip4, txtDesc, OnConfirm)
};

/// Confirms that the server has the picks, and leads back to the game.
class PopupOlympicOk : public PopUpController {
public:
    void OnConfirm() { CloseAllPopup(); }

private:
    NAMES(PopupOlympicOk, OnConfirm)
};
