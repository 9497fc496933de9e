/// Card flip: pairs of cards against the clock. A miss costs a heart, time costs stars.
#pragma once

#include "game/core/PageBase.h"
#include "game/minigames/StageRun.h"

class Minigame2Card : public Component {
public:
    void Init(int face);
    /// Shows the card's back at once.
    void Reset();
    /// Turns the card over. `callback` is called when it lies flat again.
    void FlipCard(std::function<void()> callback = {});
    void Deal(float wait);
    void Cheer();
    void Shake();
    void OnClick();

    int id = 0;                           // its face; 0 when this place has no card
    bool bOpen = false, isTouch = false;  // isTouch: from when it turns up until it lies on its face again

private:
    Ref<Image> imgBg, imgCard;  // its back and its face

    NAMES(Minigame2Card, imgBg, imgCard, OnClick)
};

class PageMinigame2 : public PageBase {
public:
    void Open(bool attachBG = true) override;
    /// The back key asks whether to leave, as the button does. Only `run` closes the page.
    void Close() override { run.AskToLeave(); }
    void OnClickMiniGameBackButton();
    void OnFlipCard(Minigame2Card& card);

private:
    void Init();
    void Frame() override;

    // ---- Two cards
    void Compare(Minigame2Card& card);
    void FoundPair(Minigame2Card& card);
    void MissedPair(Minigame2Card& card);
    void NextAttempt();
    void ShowTime();
    void ShowHearts(int shown);

    StageRun run{*this};
    int heart = 0, TotalStar = 3;
    int iCounting = 0;  // cards turned up in this attempt
    int streak = 0;     // pairs in a row
    float timer = 0;
    bool bBlockTouch = false;
    Ref<Minigame2Card> selected;  // the first card of an attempt, which waits for the second
    Ref<Minigame2Card> wanted;    // a card that was tapped while two others were still turning

    std::vector<Ref<Minigame2Card>> cards;
    Ref<Text> pointText, txtHeart;
    std::vector<Ref<Image>> ballImgs, starImgs;
    Ref<Image> imgTime;  // what is left until the next star goes
    Ref<Object> fxPos;
    Screen<PopupMiniGameEnd> popupMiniGameEnd;

    NAMES(PageMinigame2, cards, pointText, txtHeart, ballImgs, starImgs, imgTime, fxPos, popupMiniGameEnd,
          OnClickMiniGameBackButton)
};
