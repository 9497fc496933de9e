#pragma once

#include "game/core/Stored.h"
#include "game/records/Record.h"

namespace VX::Data {

/// The account as the server last reported it. Screens subtract prices at once; the next reply corrects the balances.
struct Account {
    /// Reads the reply that follows each login.
    void SetData(const Json& reply);
    /// Marks what the new level unlocks.
    void OnLevelUp();
    /// Returns false, and spends nothing, when there is too little.
    bool UseMoney(uint64_t cost);
    bool UseBall(uint64_t cost);
    /// The server has refused a purchase for so many dollars, after which the balance was `left`. If that has changed
    /// since, a match has brought a new balance, which holds these dollars already.
    void GiveBack(uint64_t dollars, uint64_t left);

    bool IsTutorialDone() const { return tutorial_step >= tutorial_laststep; }
    bool IsMainUnlock() const { return tutorial_step > 14; }
    bool IsIngameTutorialDone() const { return tutorial_step > 2; }
    static bool IsConnectAnyPlatform();
    /// Whether rewards need no adverts, because the server says so or the club has a pass.
    bool IsSkipRewardAds() const { return skipRewardAds == skipRewardAdsNumber; }
    void UpdateSkipRewardAds();
    void UpdateSkipInterstitial(int purchases) { IsSkipInterstitial = purchases > 0; }

    // This device remembers these values for the time before the login
    static inline Stored<std::string> lastNick{"NICK"}, lastCSCode{"CSCode"};
    static inline Stored<bool> bFacebook{"FacebookLogin"}, bGoogle{"GoogleLogin"}, bApple{"AppleLogin"};  // signed in

    std::string nick, nick_open, nick_unique;
    int nickChangeCount = 0, emblemChangeCount = 0, emblem = 0;
    std::vector<int> badge = {0, 0, 0};  // on show; 0 is an empty place

    // Balances: dollars, gems, balls, and chips by kind from 1 to 4
    uint64_t money = 0, moneyLimit = 1'000'000'000;
    uint64_t cash = 0;
    uint64_t ball = 0, ballLimit = 10'000'000;
    std::array<int, 5> chip{};

    int level = 0, exp = 0, maxExp = 0;
    bool bLevelUp = false;           // the level-up page is due
    float dollarRewardMultiply = 1;  // for dollars that are shown as rewards
    float lvCoinStoreMul = 1;        // percent that buildings store in addition
    int purchaseCount = 0;           // nothing is sold for money: each finished season counts as a purchase
    bool IsSkipInterstitial = false;

    // The club's time
    LocalTime seasonEndTime = "";
    int firstSeason = 0, loginDay = 0, offlineEarning = 0;
    int tutorial_step = 0, tutorial_reward = 0, tutorial_laststep = 16;
    int pvpBestRank = 0, chapterBestRank = 0, chapterBest = 0, pvpChampionCount = 0, chapterChampionCount = 0;

    // The account itself
    std::string facebookId, CSCode, countryCode = "-", discord, beginDate;
    int code_state = 0;  // 1: gift codes can be entered
    int unlockLevelPVP = 3, unlockLevelClan = 5, interstitial_level = 2;
    uint64_t teamValue = 0;
    std::vector<std::pair<int, int>> thumnailUnlockList;

    // Stamina and arena tickets
    int stamina = 0, maxStamina = 0;
    LocalTime staminaUpdateTime;
    int staminaAdCount = 0, staminaAdCountMax = 0, staminaGemCount = 0, staminaGemCountMax = 0, staminaGemPrice = 0;
    int staminaRefillMinute = 1, staminaGemRefillAmount = 1, staminaAdRefillAmount = 1;
    int ticketPVP = 0, maxTicketPVP = 0;
    LocalTime ticketPVPUpdateTime;
    int ticketPVPAdCount = 0, ticketPVPAdCountMax = 0, ticketPVPGemPrice = 0;
    int ticketPVPRefillMinute = 1, ticketGemRefillAmount = 1, ticketAdRefillAmount = 1;
    int magicBoxTicket = 0, luckyshotTicket = 0, luckyshotFreeTicket = 0;

    static constexpr int skipRewardAdsNumber = 0x52494D57;  // what skipRewardAds holds while adverts are skipped
    int skipRewardAds = 0;
    bool serverSkipsAds = false;
};
extern Only<struct Account> Account;

}  // namespace VX::Data
