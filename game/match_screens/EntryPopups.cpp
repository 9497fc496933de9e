// What the player is told and offered when he comes to the play tab: one popup after the other, in this order.

#include "game/api/AdReward.h"
#include "game/api/Gifts.h"
#include "game/api/League.h"
#include "game/core/kuUtil.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/MatchTexts.h"
#include "game/match_screens/PageStrength.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/Competitions.h"
#include "game/records/Missions.h"
#include "game/records/Offers.h"
#include "game/records/PlayerList.h"
#include "game/records/Reward.h"
#include "game/records/Spin.h"

namespace Data = VX::Data;

namespace {

/// True once a day, and then it is remembered.
bool IsFirstToday(const char* key) {
    const std::string today = kuUtil::GetDate_UTC();
    if (Preferences::Text(key) == today) return false;
    Preferences::Set(key, today);
    return true;
}

bool HasFiveStarPlayer() {
    return std::ranges::any_of(Data::PlayerList.list, [](const auto& player) { return player->stat.GRADE == 5; });
}

/// Tells once that a balance has reached its limit; it must have been below it to be told again.
bool TellLimit(uint64_t balance, uint64_t limit, bool& told, const char* text) {
    if (balance < limit || told) {
        told = told && balance >= limit;
        return false;
    }
    told = true;
    Hub().OpenPopupMessage(MatchTexts::Main(text), {}, true);
    return true;
}

/// Packs, each after so many matches of the season or when something has happened; most forget their flag themselves.
/// `lineUp`: before a match of the season or in the street, `duel`: in the arena.
bool OpenOffer(bool lineUp, bool duel) {
    const bool beforeMatch = lineUp || duel;
    const auto& offers = Data::ShopEventNewInfo;
    const MainUIManager& hub = Hub();
    const IngameInfo& match = Match();
    const int played = UserInfo::PlayCount, street = GameInfo::pickupWin + GameInfo::pickupLose;
    const bool inStreet = GameInfo::gameType == GameType::Pickup;
    const bool starter = offers.starterPack.isAvailable, super = offers.superPack.isAvailable,
               ultra = offers.ultraPack.isAvailable;
    const bool promoted = Data::LeagueSeasonReward.nextLeague < Data::LeagueSeasonReward.league;

    const struct {
        bool due;
        const Ref<Object>& popup;
        void (*opened)() = nullptr;
    } all[] = {
        {beforeMatch && !inStreet && played == 2 && starter && GameInfo::bStarterPack, hub.popupPackProduct},
        {lineUp && inStreet && street == 2 && starter && GameInfo::bStarterPackTwo, hub.popupPackProduct},
        {beforeMatch && played == 3 && GameInfo::bSpinOfDay && Data::Spin.isAvailableFree(), hub.spinPage,
         [] { GameInfo::bSpinOfDay = false; }},
        {beforeMatch && played == 5 && GameInfo::bTrainerPlayerPack && HasFiveStarPlayer(),
         hub.popupTrainerPlayerProduct},
        {beforeMatch && !inStreet && played == 6 && super && GameInfo::bSuperPack, hub.popupSuperProduct},
        {lineUp && inStreet && street == 6 && !starter && super && GameInfo::bSuperPackTwo && GameInfo::bStarterPackTwo,
         hub.popupSuperProduct},
        {beforeMatch && played == 6 && GameInfo::bGoldBoxPack && Data::Account.purchaseCount == 0, hub.popupGoldBox},
        {beforeMatch && played == 6 && !starter && !super && ultra && GameInfo::bUltraPackPopup,
         hub.popupUltraPackProduct},
        {beforeMatch && played == 6 && !starter && !super && !ultra && offers.legendPack.isAvailable &&
             GameInfo::bAllInOnePack && GameInfo::bUltraPackPopup,
         hub.popupAllInOneProduct},
        {beforeMatch && offers.piggyBankWin.IsPossiblePurchase() && match.me.point > match.other.point &&
             GameInfo::bPiggyBankWin,
         hub.popupBank},
        {beforeMatch && offers.piggyBankLose.IsPossiblePurchase() && match.me.point < match.other.point &&
             GameInfo::bPiggyBankLose,
         hub.popupBank},
        {promoted && offers.winningProductPack.isAvailable && GameInfo::bWinnerPack, hub.popupWinningProduct},
        {promoted && offers.runnerUpPack.isAvailable && GameInfo::bRunnerPack, hub.popupRunnerProduct},
        {promoted && offers.leaguePack.isAvailable && offers.leaguePack.isNeedShowPopup, hub.popupLeagueProduct,
         [] { Data::ShopEventNewInfo.leaguePack.isNeedShowPopup = false; }},
    };
    const auto* offer = std::ranges::find_if(all, [&](const auto& one) { return one.due && hub.TryOpen(one.popup); });
    if (offer == std::end(all)) return false;
    if (offer->opened) offer->opened();
    return true;
}

}  // namespace

void PlayPage::CheckPopup() {
    auto& hub = Hub();
    const auto* strength = hub.pageStrength.IfMade();
    if (Preferences::Int("TUTORIAL") == 1 || bHoldCheckPopup || bStarting || (strength && strength->bCallStrength) ||
        !object().OwnActive() || PopUpController::IsAnyOpen())
        return;
    if (hub.PlaysByItself()) return;  // he may be away, and his next match would wait for an answer

    auto& account = Data::Account;
    auto& reward = Data::Reward;
    if (std::exchange(Data::LeagueSeasonReward.isAvailable, false) && hub.TryOpen(hub.popupSeasonReward)) return;
    if (CheckRetire()) return;
    if (IsFirstToday("ATTENDACE_DATE")) return OnAttendance();
    if (GameInfo::bCommonPopupBox) {
        GameInfo::bCommonPopupBox = false;
        return VX::Http::MailBox::GetFrontPopup(Bind(this, [this](int errorCode) {
            errorCode > 0 ? CheckPopup() : Hub().popupCommonEvent->Open();  // often there is no news
        }));
    }
    if (ShowPlayoffDayNotice()) return;
    if (Data::SpecialMission.isActivate && IsFirstToday("SPECIALMISSIONPOPUP") && hub.TryOpen(hub.popupSpecialMission))
        return;
    if (TellLimit(account.money, account.moneyLimit, reward.bReachMoneyLimit, "REACH_DOLLAR_LIMIT")) return;
    const bool hadNoRoom = reward.bReachBallLimit;
    if (TellLimit(account.ball, account.ballLimit, reward.bReachBallLimit, "REACH_BALL_LIMIT")) return;
    const bool hasRoomAgain = hadNoRoom && !reward.bReachBallLimit;
    const bool mayOffer = !hasRoomAgain && !GameInfo::IsPlaying();
    if (mayOffer && OpenOffer(startMenu.place && startMenu.place->OwnActive(), IsDuelAhead())) return;

    if (Preferences::Int("INFOTEXT_TITLE_PREREG") == 1) {
        Preferences::Delete("INFOTEXT_TITLE_PREREG");
        return hub.OpenPopupMessage(kuJsonTable::getLocalData("Shop_Lang", "INFOTEXT_TITLE_PREREG"));
    }
    if (!Preferences::Has("TUTORIAL2") && !Preferences::Has("TUTORIAL") && IsFirstToday("OFFLINEMATCH"))
        return VX::Http::League::GetOfflineMatch(Bind(this, [this](int errorCode) {
            if (errorCode > 0 || !Hub().TryOpen(Hub().popupOffLineMatch)) CheckPopup();
        }));
    hub.ShowOfflineEarning();
}

bool PlayPage::IsDuelAhead() const {
    const Object* duel = pageArena.place ? pageArena.place->Find("pageArenaGameStart") : nullptr;
    return duel && duel->OwnActive() && pageArena.place->OwnActive();
}

/// The list begins with the stars, each of whom has a popup of his own.
bool PlayPage::CheckRetire() {
    constexpr int star = 3;
    auto& leaving = Data::PlayerList.retireList;
    auto* farewell = leaving.empty() ? nullptr : Hub().popupRetire.Get<Farewell>();
    if (!farewell) return false;
    const auto first = leaving.front();
    if (first->stat.GRADE >= star) {
        leaving.erase(leaving.begin());
        farewell->Open_35(first);
    } else {
        farewell->Open_12(std::exchange(leaving, {}));
    }
    return true;
}

/// The server grants the day's gift with its answer. Without one there is nothing to show.
void PlayPage::OnAttendance() {
    bHoldCheckPopup = true;
    VX::Http::Attendance::GetInfo(Bind(this, [this](int errorCode) {
        bHoldCheckPopup = false;
        errorCode > 0 ? CheckPopup() : void(MainUIManager::Open(Hub().popupAttendance));
    }));
}

/// Once a season, on the day of the playoffs. True also for a club that plays in them: nothing may keep it from that.
bool PlayPage::ShowPlayoffDayNotice() {
    auto& table = Data::LeaguePlayoff.table;
    const std::string key = Format("PLAYOFFNOTICE_{0}", Data::League.season);
    const bool wanted = std::exchange(table.playoffNotice, false) && Preferences::Int(key) != 1;
    if (wanted || GameInfo::gameType == GameType::Playoff) Preferences::Set(key, 1);
    if (!wanted || GameInfo::gameType == GameType::Playoff) return false;
    if (table.matchPos >= 1 && table.gameover != 1) return true;
    Hub().OpenPopupNotice(MatchTexts::Main("NOTICE"),
                          kuJsonTable::getLocalData("Tuto_Lang", table.matchPos >= 1 ? "TIP_POP_005" : "TIP_POP_004"));
    return true;
}
