/// Small pieces of the lobby and its pages.
#pragma once

#include "engine/canvas/Controls.h"

/// A tab of the bottom bar: the icon of the chosen tab grows beyond the bar.
class MainBottomButton : public Component {
public:
    void AnimationSelect(bool chosen);
    /// Shows only the picture, for a low bar that leaves more room to the page.
    void SetSlim(bool slim);

private:
    void Started() override;
    void Highlight(bool chosen);

    Ref<Image> iconImage, selectBgImg, unSelecteBgImg;
    Ref<Text> NormalTxt;
    Colour txtColorNor, txtColorSel;
    bool bStart = false;  // until this is true, the button makes no sound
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

/// Stands in a page's file and says which balances are earned or spent there.
class Deals : public Component {
public:
    bool gem = false, dollar = false, ball = false;
    /// A page may leave out what it sells for balls.
    void DealInBalls(bool deals);

private:
    void Shown() override;
    void Hidden() override;

    NAMES(Deals, gem, dollar, ball)
};

/// The bar above every page, with the balances; the lobby shows one of its two forms.
class PanelTop : public Component {
public:
    void Follow(Deals& page, bool shown);
    /// Shows the balances that the last opened page deals in, or gems and dollars if no page says anything.
    void ShowPurses();
    /// Is called when a reward flies to this counter. The counter stays visible until another page opens, even in front
    /// of the popup from which the reward comes.
    void Reveal(const Object& counter);

    Ref<Object> bg, MainPageTopPanel, EtcPageTopPanel;
    Ref<Element> counters;

private:
    void Created() override { ShowPurses(); }
    void LateFrame() override;
    void StandBefore(const Object* popup);

    std::vector<Ref<Object>> purses;    // gems, dollars, balls
    std::vector<Ref<Deals>> pages;      // the pages that are shown, in the order in which they were opened
    Ref<class PopUpController> paying;  // the popup that holds the last page, or from which a reward flies
    Ref<Object> beneath;                // the object in front of which the bar belongs once that popup has closed

    NAMES(PanelTop, bg, MainPageTopPanel, EtcPageTopPanel, counters, purses)
};

/// A counter with its icon.
class PanelGem : public Component {
public:
    void UpdateGem(int gem, bool animate);
    /// Lets the counter run from its present number to this one.
    void IncreaseGem(int gem, float seconds = 0.3f);
    void DecreaseGem(int gem) { IncreaseGem(gem); }

    Ref<Image> icon;
    std::string head, tail;  // written before and after the number

private:
    Ref<Text> text;
    int value = 0;

    NAMES(PanelGem, icon, text, head, tail)
};
