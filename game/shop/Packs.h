/// The packs that a club is offered now and then. Each has a poster in the shop, and a popup that shows it in full.
/// They can only be looked at, since nothing here takes money.
#pragma once

#include "engine/canvas/Controls.h"
#include "engine/core/Routine.h"
#include "game/core/PopUpController.h"
#include "game/core/Stored.h"

enum class Pack { Starter, Super, Ball, Training, Cure, League, Winner, RunnerUp, Ultra, Legend, Elite };

/// The server offers it, and it suits the club: Ultra and Legend wait until the smaller packs are gone, Elite suits
/// clubs with a five-star player.
bool IsOffered(Pack pack);
/// The level of a pack that comes again, better each time; 0 for the others.
int LevelOf(Pack pack);
/// Leads to this pack or, when it isn't offered, to the chip shop, which always sells such goods one by one.
void GoToShopFor(Pack pack);

/// What poster and popup have in common: title, picture and contents.
class PackSheet {
public:
    virtual ~PackSheet() = default;

protected:
    PackSheet() = default;
    /// `times` stands before each number.
    void Show(const struct PackInfo& pack, const char* times);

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

    // Which offers may still open by themselves today. Those named `Two` come before street games.
    static inline Daily<bool> bStarterPack{"bStarterPack", true}, bStarterPackTwo{"bStarterPackTwo", true};
    static inline Daily<bool> bSuperPack{"bSuperPack", true}, bSuperPackTwo{"bSuperPackTwo", true};
    static inline Daily<bool> bWinnerPack{"bWinnerPack", true}, bRunnerPack{"bRunnerPack", true};
    static inline Daily<bool> bUltraPackPopup{"bUltraPackPopup", true}, bAllInOnePack{"bAllInOnePack", true};
    static inline Daily<bool> bTrainerPlayerPack{"bTrainerPlayerPack", true};

private:
    Ref<Text> txtDesc;

    NAMES(PopupPackOffer, txtDesc)
};
