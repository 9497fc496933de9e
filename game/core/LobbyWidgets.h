/// Small pieces of the lobby and its pages.
#pragma once

#include "engine/canvas/Controls.h"

/// A tab of the bottom bar: the chosen one's icon grows out of it.
class MainBottomButton : public Component {
public:
    void AnimationSelect(bool chosen);
    /// Shows only the picture, in a bar that leaves the room to the page.
    void SetSlim(bool slim);

private:
    void Started() override;
    void Highlight(bool chosen);

    Ref<Image> iconImage, selectBgImg, unSelecteBgImg;
    Ref<Text> NormalTxt;
    Colour txtColorNor, txtColorSel;
    bool bStart = false;  // before that it makes no sound
    bool isSlim = false;

    NAMES(MainBottomButton, iconImage, selectBgImg, unSelecteBgImg, NormalTxt, txtColorNor, txtColorSel,
          AnimationSelect)
};

/// A button that says when it can be used again.
class MainButton : public Component {
public:
    void SetButtonActive(bool active);

    Ref<Text> txtTimer;

private:
    Ref<Button> btn;
    Ref<Object> imgBlock;

    NAMES(MainButton, txtTimer, btn, imgBlock)
};

/// What stands above every page; the lobby shows one of its two forms.
class PanelTop : public Component {
public:
    Ref<Object> bg, MainPageTopPanel, EtcPageTopPanel;
    Ref<Element> counters;

private:
    NAMES(PanelTop, bg, MainPageTopPanel, EtcPageTopPanel, counters)
};

/// A counter with its icon.
class PanelGem : public Component {
public:
    void UpdateGem(int gem, bool animate);
    /// Runs from what it shows to that number.
    void IncreaseGem(int gem, float seconds = 0.3f);
    void DecreaseGem(int gem) { IncreaseGem(gem); }

    Ref<Image> icon;
    std::string head, tail;  // round the number

private:
    Ref<Text> text;
    int value = 0;

    NAMES(PanelGem, icon, text, head, tail)
};
