/// The end of a three-point contest that is played for gems instead of stars. One advert doubles the gems, another one
/// buys a second round. The stages of the map end in their own popup; this one is shown by `./play --scene
/// ContestEndGame`.
#pragma once

#include "engine/canvas/Element.h"

class MiniShootingManager;

class ContestEndGame : public Component {
public:
    /// Offers twice as many gems for an advert, after either round.
    void OpenEndGamePopup() { Open(bRetry ? TwiceAgain : Twice); }
    /// The gems fly, and there may be a second round.
    void OpenRetryGamePopup();
    /// The gems of the second round fly.
    void RetriedOkpopup();

    // ---- Buttons
    void OnAdvert();
    void OnThatOK();

private:
    enum Offer { None, Twice, Another, TwiceAgain, Nothing };
    void Open(Offer what);
    void PayGems();
    void PayAndGoOn();
    void OneMoreGame();
    void Leave();
    MiniShootingManager* Contest() const;

    Offer offer = None;
    int iGold = 0;        // the contest brings none as long as it is played for stars
    bool bRetry = false;  // this was the second round

    Ref<Text> txtGameEndDesc, txtEndPoint, txtGold, txtOK, txtThatOK;
    Ref<Image> GoldImg;
    Ref<Object> txtMax, AdBtn;

    NAMES(ContestEndGame, txtGameEndDesc, txtEndPoint, txtGold, txtOK, txtThatOK, GoldImg, txtMax, AdBtn, OnAdvert,
          OnThatOK)
};
