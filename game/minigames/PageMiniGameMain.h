/// The map of the minigames: 220 stages along a path on five pages, and what their stars are good for. The next stage
/// opens by itself.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/minigames/CustomUILineRenderer.h"
#include "game/records/Minigame.h"

class PageMiniGameButton : public Component {
public:
    void InitMiniGameButton(const std::shared_ptr<VX::Data::MinigameRenewalStage>& stage, bool unlocked);
    bool IsClear() const { return stage && stage->star > 0; }
    /// The one to be played next.
    bool IsNext() const { return isUnLock && !IsClear(); }
    void OnClick();

private:
    std::shared_ptr<VX::Data::MinigameRenewalStage> stage;
    bool isUnLock = false;

    Ref<Text> stageIndexText;
    Ref<Button> button;
    std::vector<Ref<Image>> startImgs;

    NAMES(PageMiniGameButton, stageIndexText, button, startImgs, OnClick)
};

/// One of the five pages.
class MiniGamePage : public Component {
public:
    /// `first`: the place of its first stage on the map.
    void Show(size_t first);
    void Hide() { miniGamePageObj->SetActive(false); }
    bool IsLastStageClear() const { return buttonList.back()->IsClear(); }
    /// The page's next stage to play. None when it is locked, or when the page is done.
    PageMiniGameButton* NextStage() const;

private:
    void Created() override;
    void SetContentHeight();
    void DrawPath();
    void MarkNext(PageMiniGameButton& next);
    void PageActiveShowStage();
    glm::vec2 PlaceOf(const Component& part) const;

    Ref<PageMiniGameButton> marked;

    Ref<Object> miniGamePageObj, nextMark;
    Ref<Element> content;
    Ref<Scroll> scrollRect;
    Ref<CustomUILineRenderer> uiLineRenderer, unLockUILineRenderer;
    std::vector<Ref<PageMiniGameButton>> buttonList;

    NAMES(MiniGamePage, miniGamePageObj, nextMark, content, scrollRect, uiLineRenderer, unLockUILineRenderer,
          buttonList)
};

class PageMiniGameMain : public Component {
public:
    /// For users who come to play just that game: opens its farthest unlocked stage instead of the next one. When it
    /// has none, the next stage opens as usual.
    void OfferGame(int gameType);

    // ---- Buttons
    void OnClickPageButton(int pageIndex);
    void OnClickGetButtonReward();
    void OnClickBackButton();

private:
    void Shown() override;
    void Hidden() override;
    void SwitchPage(int pageIndex);
    void ShowPageButtons();
    /// Goes to the first page that isn't done.
    void AutoNextPage();
    void ShowProgress();
    void ShowReward();
    /// Shows what the server has just granted: first the hat, if there is one, then the rest.
    void HandOver(const std::shared_ptr<VX::Data::MinigameRenewalReward>& row);
    /// Opens the next stage by itself, since the user has come to play.
    Routine CurrentPageUnlockStageShowPopup();

    int currentPageNumber = 0, openPages = 1;
    bool wasParentDisabled = false;  // the map was hidden together with the whole tab
    Routine offer;

    std::string pageButtonClickSprite, pageButtonUnClickSprite;
    Colour selectColor, unSelectColor;
    Ref<Text> totalStarCountText, pageNumberText, starCountText, dollarValueText, stageTotalText;
    Ref<Image> gaugeImg, hatImg;
    Ref<Object> rewardGroupObj;
    Ref<Button> getButton;
    std::vector<Ref<Button>> pageButtons;
    std::vector<Ref<Image>> pageButtonLockImgs;
    std::vector<Ref<Text>> pageButtonIndexTexts;
    std::vector<Ref<MiniGamePage>> miniGamePages;

    NAMES(PageMiniGameMain, pageButtonClickSprite, pageButtonUnClickSprite, selectColor, unSelectColor,
          totalStarCountText, pageNumberText, starCountText, dollarValueText, stageTotalText, gaugeImg, hatImg,
          rewardGroupObj, getButton, pageButtons, pageButtonLockImgs, pageButtonIndexTexts, miniGamePages, OfferGame,
          OnClickPageButton, OnClickGetButtonReward, OnClickBackButton)
};
