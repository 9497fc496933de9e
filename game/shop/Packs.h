/// The packs that a club is offered now and then: a poster in the shop for each, and one popup that shows any of them
/// from near. Nothing here takes money, so they can only be looked at.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"

enum class Pack { Starter, Super, Ball, Training, Cure, League, Winner, RunnerUp, Ultra, Legend, Elite };

/// The greater ones come when the club has the lesser ones; the last is for clubs with a five-star player.
bool IsOffered(Pack pack);
/// Some come again and again, a level higher each time; 0 for the others.
int LevelOf(Pack pack);

/// What poster and popup have in common.
class PackSheet {
public:
    virtual ~PackSheet() = default;

protected:
    PackSheet() = default;
    void Show(const struct PackInfo& pack);

private:
    Ref<Image> bg, picture;
    Ref<Text> txtTitle, txtLevel, txtValueCount, txtAccount;
    Ref<Object> panelLevel, panelAccount;
    std::vector<Ref<Object>> item;
    std::vector<Ref<Image>> imgItem, ball;
    std::vector<Ref<Text>> txtItem;

    NAMES(PackSheet, bg, picture, txtTitle, txtLevel, txtValueCount, txtAccount, panelLevel, panelAccount, item,
          imgItem, ball, txtItem)
};

class PackOffer : public Component, public PackSheet {
public:
    void Init(Pack pack);
    void OnBuyRelease();

    Pack pack = Pack::Starter;

private:
    void Hidden() override { countdown.Cancel(); }

    Cancellation countdown;
    Ref<Text> txtTimer;
    Ref<Object> panelTimer;

    NAMES(PackOffer, txtTimer, panelTimer, OnBuyRelease)
};

/// The posters in the shop; without any of them their heading is hidden, too.
class PackManager : public Component {
public:
    void CollectOffers();
    void ScrollTo(Pack pack);

private:
    std::vector<Ref<PackOffer>> packItems;

    NAMES(PackManager, packItems)
};

class PopupPackOffer : public PopUpController, public PackSheet {
public:
    void Open(Pack pack);

private:
    Ref<Text> txtDesc;

    NAMES(PopupPackOffer, txtDesc)
};
