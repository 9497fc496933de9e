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

/// Stands in a page's file and says which balances are earned or spent there.
class Deals : public Component {
public:
    bool gem = false, dollar = false, ball = false;

private:
    void Shown() override;
    void Hidden() override;

    NAMES(Deals, gem, dollar, ball)
};

/// What stands above every page; the lobby shows one of its two forms.
class PanelTop : public Component {
public:
    /// Shows what the page that came last deals in. Where none says so, those are gems and dollars.
    void Follow(Deals& page, bool shown);
    /// Something flies there: it is seen until he goes on to another page, also before the popup from which it comes.
    void Reveal(const Object& counter);

    Ref<Object> bg, MainPageTopPanel, EtcPageTopPanel;
    Ref<Element> counters;

private:
    void Created() override { ShowPurses(); }
    void LateFrame() override;
    void ShowPurses();
    void StandBefore(const Object* popup);

    std::vector<Ref<Object>> purses;    // gems, dollars, balls
    std::vector<Ref<Deals>> pages;      // shown ones, the last that came at the end
    Ref<class PopUpController> paying;  // the popup around the last page, or in which he has got something
    Ref<Object> beneath;                // what it stands on again once that popup has closed

    NAMES(PanelTop, bg, MainPageTopPanel, EtcPageTopPanel, counters, purses)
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
