/// Packs that the lobby offers now and then. The server sends each as a row of its own form; one that it leaves out, or
/// that can't be read, isn't offered.
#pragma once

#include "game/records/Record.h"

namespace VX::Data {

struct Offer {
    virtual ~Offer() = default;
    void SetData(const Json& row);

    bool isAvailable = false;

protected:
    /// Returns false when something in the row can't be read.
    virtual bool Read(const Json& row) = 0;
};

struct StarterPackInfo : Offer {
    int dollar = 0, gold = 0, ball = 0;
    int hatId = 0, hatCount = 0, chipId = 0, chipNum = 0;
    int multiple = 0;  // how much more it is worth than it costs

protected:
    bool Read(const Json& row) override;
};
struct SuperPackInfo : StarterPackInfo {};

struct UltraPackInfo : StarterPackInfo {
protected:
    bool Read(const Json& row) override;
};
struct LegendPackInfo : UltraPackInfo {};

struct BasketBallPackInfo : Offer {
    int level = 0, ball = 0, gold = 0, bonus = 0;

protected:
    bool Read(const Json& row) override;
};

struct TrainingPackInfo : Offer {
    int level = 0, tacticsCoin = 0, setplayCoin = 0, gold = 0, bonus = 0;

protected:
    bool Read(const Json& row) override;
};

struct LeaguePackInfo : Offer {
    bool isNeedShowPopup = false;  // the offer is new, and its popup hasn't been shown yet
    int level = 0, gold = 0, dollar = 0, ball = 0, cure = 0, care = 0, bonus = 0;
    LocalTime endTime;

protected:
    bool Read(const Json& row) override;
};

struct CurePackInfo : Offer {
    int level = 0, cure = 0, care = 0, gold = 0, bonus = 0;

protected:
    bool Read(const Json& row) override;
};

struct AdTicketPackInfo : Offer {
    int adTicket = 0, gold = 0, bonus = 0;

protected:
    bool Read(const Json& row) override;
};

struct WinningProductPackInfo : Offer {
    int gold = 0, dollar = 0, ball = 0, cure = 0, care = 0, bonus = 0;
    LocalTime endTime;

protected:
    bool Read(const Json& row) override;
};
struct RunnerUpPackInfo : WinningProductPackInfo {};

struct UpgradePackInfo : WinningProductPackInfo {
protected:
    bool Read(const Json& row) override;
};

/// A gift for each season that was played to its end.
struct ThankyouPurchasePackInfo : Offer {
    bool isDiasble = false;  // withdrawn
    int level = 0, maxLevel = 0, purchaseCount = 0;
    int gold = 0, dollar = 0, hatId = 0;

protected:
    bool Read(const Json& row) override;
};

/// Gems that gather with each game. When the bank is full, they come by post.
struct PiggyBankInfo : Offer {
    int GOLD_STACK() const;
    bool IsPossiblePurchase() const { return isAvailable && GOLD > GOLD_START && GOLD_STACK() >= GOLD; }
    /// Adds a match's share, until the server sends the real content. True when that fills the bank.
    bool Stack() {
        if (IsPossiblePurchase()) return false;
        gemStack += STACK;
        return IsPossiblePurchase();
    }

    int ID = 0, gemStack = 0;
    int GOLD_START = 0, GOLD = 0, BONUS = 0,
        STACK = 0;  // gems at the beginning and in a full bank, the percentage shown, a game's share

protected:
    bool Read(const Json& row) override;
};

struct ShopEventNewInfo {
    void SetData(const Json& reply);

    // ---- For the shop's red dots: a bank is full, and its popup hasn't been shown yet; a gift can be taken
    bool IsWinBankNew() const;
    bool IsLoseBankNew() const;
    bool IsGiftReady() const { return thankyouPurchasePack.isAvailable && !thankyouPurchasePack.isDiasble; }

    int eventPopupId = 0;  // the popup in front, 0 for none
    StarterPackInfo starterPack;
    SuperPackInfo superPack;
    BasketBallPackInfo basketBallPack;
    TrainingPackInfo trainingPack;
    LeaguePackInfo leaguePack;
    CurePackInfo curePack;
    AdTicketPackInfo adTicketPack;
    WinningProductPackInfo winningProductPack;
    RunnerUpPackInfo runnerUpPack;
    ThankyouPurchasePackInfo thankyouPurchasePack;
    PiggyBankInfo piggyBankWin, piggyBankLose;
    UltraPackInfo ultraPack;
    LegendPackInfo legendPack;
    UpgradePackInfo upgradePack;
};
extern Only<struct ShopEventNewInfo> ShopEventNewInfo;

}  // namespace VX::Data
