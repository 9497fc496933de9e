/*
 * Keeps the club's balances and rights between two replies of the server. SetData overwrites them
 * at login and hands the reply, or parts of it, on to other records; after that, spending lowers
 * the balances here at once, and GiveBack undoes a purchase that was refused. Whether adverts are
 * skipped depends on the server, a test setting and the battle pass together, so
 * UpdateSkipRewardAds has to run again when one of them changes.
 */
#include "game/records/Account.h"

#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/records/Alarms.h"
#include "game/records/BattlePass.h"
#include "game/records/Dormant.h"
#include "game/records/Mail.h"
#include "game/records/Reward.h"
#include "game/records/Tactics.h"

namespace VX::Data {

Only<struct Account> Account;
namespace {

/// Older replies hold some of these members at the top, newer ones all of them in an object of their own.
constexpr struct {
    // The name in the reply, which may differ from the field's: skinTicket fills magicBoxTicket. A
    // member marked as older is read from both forms of the reply, the others from the newer form
    // alone.
    const char* name;
    int Account::*field;
    bool older = false;
} staminaMembers[] = {
    {"stamina", &Account::stamina, true},
    {"maxStamina", &Account::maxStamina, true},
    {"staminaAdCount", &Account::staminaAdCount, true},
    {"staminaAdCountMax", &Account::staminaAdCountMax, true},
    {"StaminaGemPrice", &Account::staminaGemPrice, true},
    {"ticketPVP", &Account::ticketPVP, true},
    {"MaxTicket", &Account::maxTicketPVP, true},
    {"ticketPVPAdCount", &Account::ticketPVPAdCount, true},
    {"MaxTicketAdCount", &Account::ticketPVPAdCountMax, true},
    {"TicketGemPrice", &Account::ticketPVPGemPrice, true},
    {"staminaGemCount", &Account::staminaGemCount},
    {"staminaGemCountMax", &Account::staminaGemCountMax},
    {"StaminaRefillMinute", &Account::staminaRefillMinute},
    {"StaminaGemRefillAmount", &Account::staminaGemRefillAmount},
    {"StaminaAdRefillAmount", &Account::staminaAdRefillAmount},
    {"TicketRefillMinute", &Account::ticketPVPRefillMinute},
    {"TicketGemRefillAmount", &Account::ticketGemRefillAmount},
    {"TicketAdRefillAmount", &Account::ticketAdRefillAmount},
    {"skinTicket", &Account::magicBoxTicket},
    {"luckyshotTicket", &Account::luckyshotTicket},
    {"luckyshotFreeTicket", &Account::luckyshotFreeTicket},
};

/// The id that a sign-in provider gave; servers write `null` for none.
std::string LinkedId(const Json& id) { return id.Text() == "null" ? "" : id.Text(); }

bool Spend(uint64_t& held, uint64_t cost, uint64_t limit, bool& reachedLimit) {
    // Has to come before the subtraction: the balances are unsigned, and a cost above the balance
    // would wrap round to a huge number.
    if (held < cost) return false;
    held -= cost;
    // The mark goes only once there is room again. With a limit of 10,000,000, paying 200 out of
    // 10,000,500 leaves it as it is; paying 600 clears it.
    if (held < limit) reachedLimit = false;
    return true;
}

}  // namespace

void Account::SetData(const Json& reply) {
    nick = nick_open = reply["nick"].Text();
    money = Balance(reply["money"]);
    cash = Balance(reply["cash"]);
    ball = Balance(reply["ball"]);
    // ticket1 to ticket4 go to the places 1 to 4, so that a kind is its own index; place 0 isn't
    // filled.
    for (int kind = 1; kind <= 4; kind++) chip[kind] = reply["ticket" + std::to_string(kind)].Int();
    level = reply["level"].Int();
    maxExp = reply["maxExp"].Int();
    // Needs maxExp from the line before: where that is 0, there is no progress to measure and exp
    // stays 0.
    exp = maxExp == 0 ? 0 : reply["exp"].Int();
    // The server sends tenths: 15 means a factor of 1.5.
    dollarRewardMultiply = float(reply["multi"].Int()) / 10;
    lvCoinStoreMul = float(reply["store"].Int());
    purchaseCount = reply["payingUser"].Int();
    UpdateSkipInterstitial(purchaseCount);

    // A "stamina" with members of its own marks the newer form. In the older one the reply itself
    // serves as the block, and fields that it can't hold, such as staminaRefillMinute, keep the
    // value they had.
    const bool older = reply["stamina"].Size() == 0;
    const Json block = older ? reply : reply["stamina"];
    for (const auto& member : staminaMembers) {
        if (member.older || !older) this->*member.field = block[member.name].Int();
    }
    staminaUpdateTime.ReadFrom(block["staminaUpdateTime"]);
    ticketPVPUpdateTime.ReadFrom(block["ticketPVPUpdateTime"]);

    emblem = reply["profileThum"].Int();
    lastCSCode = CSCode = reply["CSCode"].Text();
    countryCode = reply["country_code"].Text();
    seasonEndTime.ReadFrom(reply["endTime"]);
    // The device may be ahead of the server, so the further step counts: 4 from the server and 7
    // from the device give 7.
    tutorial_step = std::max(reply["tuto_step_v2"].Int(), Preferences::Int("TUTO_STEP"));
    // The first part can't be resumed in the middle: a step of 1 or 2 goes back to 0, while 3
    // stays.
    if (!IsIngameTutorialDone()) tutorial_step = 0;
    tutorial_reward = reply["tutorial_reward"].Int();
    nickChangeCount = reply["nick_change"].Int();
    emblemChangeCount = reply["emblem_change"].Int();
    firstSeason = reply["firstSeason"].Int();
    loginDay = reply["loginDay"].Int();
    code_state = reply["code_state"].Int();

    // The three places change together or not at all, so a reply that lacks one of them leaves the
    // badges on show.
    if (reply.Has("badge1") && reply.Has("badge2") && reply.Has("badge3")) {
        badge = {reply["badge1"].Int(), reply["badge2"].Int(), reply["badge3"].Int()};
    }
    if (const Json stat = reply["stat"]) {
        pvpBestRank = stat["pvpBestRank"].Int();
        chapterBestRank = stat["chapterBestRank"].Int();
        chapterBest = stat["chapterBest"].Int();
        pvpChampionCount = stat["pvpChampionCount"].Int();
        chapterChampionCount = stat["chapterChampionCount"].Int();
    }
    if (const Json reward = reply["loginReward"]) LoginReward.SetData(reward);
    facebookId = LinkedId(reply["facebookId"]);
    // An id switches the mark on, but a reply without one doesn't switch it off: what the device
    // remembers stays.
    if (!facebookId.empty()) bFacebook = true;
    if (!LinkedId(reply["appleGamecenter"]).empty()) bApple = true;
    if (!LinkedId(reply["googlePlaystore"]).empty()) bGoogle = true;
    if (const Json ranking = reply["rankingReward"]) MyLastResultInfo.SetData(ranking);
    if (const Json popup = reply["frontPopup"]) NoticeInfo.SetData(popup);
    unlockLevelPVP = reply["unlockLevelPVP"].Int();
    unlockLevelClan = reply["unlockLevelClan"].Int();
    Emoji.SetData(reply);
    // Set anew before reading, so that the value of an earlier login can't outlast a reply without
    // this member.
    interstitial_level = 2;
    reply.ReadMember("interstitial_level", interstitial_level);
    serverSkipsAds = reply["skipRewardAds"].Int() > 0;
    UpdateSkipRewardAds();
}

void Account::UpdateSkipRewardAds() {
    const bool test = GameInfo::Property() && GameInfo::Property()->testSkipAd;
    // The whole chain of conditions decides between the two numbers, so one reason is enough. The
    // property may be null and is tested before its setting is read. BattlePass calls this too, as
    // a pass may arrive or end after the login.
    skipRewardAds = serverSkipsAds || test || BattlePass.IsPurchaseUser() ? skipRewardAdsNumber : 0;
}

void Account::OnLevelUp() {
    bLevelUp = true;
    const auto mark = [this](const auto& rows, auto unlockLevel) {
        for (const auto& row : rows) {
            // Compares for equality, so `level` must hold the new level before the call: at level
            // 5, a row that unlocks at 4 isn't marked.
            if ((*row).*unlockLevel == level) row->bNew = true;
        }
    };
    mark(SetPlay.list, &SetPlayInfo::lv_lock);
    mark(TacticsOffense::list, &TacticsOffense::UNLOCK_LV);
    mark(TacticsDefense::list, &TacticsDefense::UNLOCK_LV);
    // Comes after the marks, so that whatever the lobby redraws finds them set.
    alarms.lobby();
}

bool Account::UseMoney(uint64_t cost) { return Spend(money, cost, moneyLimit, Reward.bReachMoneyLimit); }
bool Account::UseBall(uint64_t cost) { return Spend(ball, cost, ballLimit, Reward.bReachBallLimit); }

void Account::GiveBack(uint64_t dollars, uint64_t left) {
    // With 500 dollars and a purchase for 200, `left` is 300. If the balance is still 300, it
    // returns to 500; if it has become 900, it stays 900.
    if (money == left) money += dollars;
}

bool Account::IsConnectAnyPlatform() { return bFacebook || bApple || bGoogle; }

}  // namespace VX::Data
