// What the player is told and offered when he comes to the play tab: one popup after the other, in this order.

#include "engine/core/Scenes.h"
#include "game/api/AdReward.h"
#include "game/api/Gifts.h"
#include "game/api/League.h"
#include "game/competitions/PageArena.h"
#include "game/core/kuUtil.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PageStrength.h"
#include "game/match_screens/PlayPage.h"
#include "game/onboarding/TutorialController.h"
#include "game/people/MatchTexts.h"
#include "game/records/Account.h"
#include "game/records/Competitions.h"
#include "game/records/Missions.h"
#include "game/records/Offers.h"
#include "game/records/PlayerList.h"
#include "game/records/Reward.h"
#include "game/records/Spin.h"
#include "game/shop/Packs.h"
#include "game/shop/PopupBank.h"
#include "game/shop/PopupGoldBox.h"
#include "game/team/PopupRetire.h"

namespace Data = VX::Data;

namespace {

/// True once a day, and then it is remembered.
bool IsFirstToday(const char* key) {
    const std::string today = kuUtil::GetDate_UTC();
    if (Preferences::Text(key) == today) return false;
    Preferences::Set(key, today);
    return true;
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

/// Each after so many matches of the league day or when something has happened, and only once in it.
/// `lineUp`: before a match of the season or in the street, `duel`: in the arena.
bool OpenOffer(bool lineUp, bool duel) {
    const bool beforeMatch = lineUp || duel, inStreet = GameInfo::gameType == GameType::Pickup;
    auto& offers = Data::ShopEventNewInfo;
    const MainUIManager& hub = Hub();
    const IngameInfo& match = Match();
    const int played = UserInfo::PlayCount, street = GameInfo::pickupWin + GameInfo::pickupLose;
    const bool promoted = Data::LeagueSeasonReward.nextLeague < Data::LeagueSeasonReward.league;
    const auto pack = [&hub](Pack which, GameInfo::Flag& once) {
        return [&hub, which, &once] {
            if (!once || !IsOffered(which)) return false;
            once = false;
            hub.popupPackOffer->Open(which);
            return true;
        };
    };
    const auto wheel = [] {
        if (!GameInfo::bSpinOfDay || !Data::Spin.isAvailableFree()) return false;
        Tab().OnSpin();
        return true;
    };
    // Its text thanks for a finished season, so it waits for one.
    const auto gift = [&] {
        if (!GameInfo::bGoldBoxPack || !offers.IsGiftReady()) return false;
        hub.popupGoldBox->OpenPlayPagePopup();
        return true;
    };
    const auto winBank = [&] {
        if (!GameInfo::bPiggyBankWin || !offers.piggyBankWin.IsPossiblePurchase()) return false;
        hub.popupBank->AppearPopupBank();
        return true;
    };
    const auto loseBank = [&] {
        if (!GameInfo::bPiggyBankLose || !offers.piggyBankLose.IsPossiblePurchase()) return false;
        hub.popupBank->AppearDefeatPopupBank();
        return true;
    };
    const auto newLeague = [&] {
        if (!IsOffered(Pack::League) || !std::exchange(offers.leaguePack.isNeedShowPopup, false)) return false;
        hub.popupPackOffer->Open(Pack::League);
        return true;
    };

    const struct {
        bool due;
        std::function<bool()> open;  // false when there is nothing to offer
    } all[] = {
        {beforeMatch && !inStreet && played == 2, pack(Pack::Starter, GameInfo::bStarterPack)},
        {lineUp && inStreet && street == 2, pack(Pack::Starter, GameInfo::bStarterPackTwo)},
        {beforeMatch && played == 3, wheel},
        {beforeMatch && played == 5, pack(Pack::Elite, GameInfo::bTrainerPlayerPack)},
        {beforeMatch && !inStreet && played == 6, pack(Pack::Super, GameInfo::bSuperPack)},
        {lineUp && inStreet && street == 6 && !IsOffered(Pack::Starter) && GameInfo::bStarterPackTwo,
         pack(Pack::Super, GameInfo::bSuperPackTwo)},
        {beforeMatch && played == 6, gift},
        {beforeMatch && played == 6, pack(Pack::Ultra, GameInfo::bUltraPackPopup)},
        {beforeMatch && played == 6 && GameInfo::bUltraPackPopup, pack(Pack::Legend, GameInfo::bAllInOnePack)},
        {beforeMatch && match.me.point > match.other.point, winBank},
        {beforeMatch && match.me.point < match.other.point, loseBank},
        {promoted, pack(Pack::Winner, GameInfo::bWinnerPack)},
        {promoted, pack(Pack::RunnerUp, GameInfo::bRunnerPack)},
        {promoted, newLeague},
    };
    return std::ranges::any_of(all, [](const auto& offer) { return offer.due && offer.open(); });
}

}  // namespace

void PlayPage::CheckPopup() {
    auto& hub = Hub();
    const auto* strength = hub.pageStrength.IfMade();
    if (TutorialController::IsOn() || Preferences::Int("TUTORIAL") == 1 || bHoldCheckPopup || bStarting ||
        (strength && strength->bCallStrength) || !object().OwnActive() || PopUpController::IsAnyOpen())
        return;
    if (Scenes::AreEnding()) return;  // what comes once a day would go with this lobby, and not come again
    if (hub.PlaysByItself()) return;  // he may be away, and his next match would wait for an answer
    if (GameInfo::IsPlaying() && UserInfo::PlayCount == 0) return;          // the first match is to be seen to its end
    if (gameResultMenu.place && gameResultMenu.place->OwnActive()) return;  // he counts his rewards

    auto& account = Data::Account;
    auto& reward = Data::Reward;
    if (std::exchange(Data::LeagueSeasonReward.isAvailable, false)) return hub.Open(hub.popupSeasonReward);
    if (CheckRetire()) return;
    if (IsFirstToday("ATTENDACE_DATE")) return OnAttendance();
    if (GameInfo::bCommonPopupBox) {
        GameInfo::bCommonPopupBox = false;
        return VX::Http::MailBox::GetFrontPopup(Bind(this, [this](int errorCode) {
            newsArrived = errorCode <= 0;  // often there are none
            CheckPopup();
        }));
    }
    if (std::exchange(newsArrived, false)) return hub.popupCommonEvent->Open();
    if (ShowPlayoffDayNotice()) return;
    if (Data::SpecialMission.isActivate && IsFirstToday("SPECIALMISSIONPOPUP")) return OnSpeicalButtonCall();
    if (TellLimit(account.money, account.moneyLimit, reward.bReachMoneyLimit, "REACH_DOLLAR_LIMIT")) return;
    const bool hadNoRoom = reward.bReachBallLimit;
    if (TellLimit(account.ball, account.ballLimit, reward.bReachBallLimit, "REACH_BALL_LIMIT")) return;
    const bool hasRoomAgain = hadNoRoom && !reward.bReachBallLimit;
    const bool mayOffer = !hasRoomAgain && !GameInfo::IsPlaying();
    const auto* arena = pageArena.IfMade();
    if (mayOffer && OpenOffer(startMenu.place->OwnActive(), arena && arena->IsDuelAhead())) return;

    if (Preferences::Int("INFOTEXT_TITLE_PREREG") == 1) {
        Preferences::Delete("INFOTEXT_TITLE_PREREG");
        return hub.OpenPopupMessage(kuJsonTable::getLocalData("Shop_Lang", "INFOTEXT_TITLE_PREREG"));
    }
    if (!Preferences::Has("TUTORIAL2") && !Preferences::Has("TUTORIAL") && IsFirstToday("OFFLINEMATCH"))
        return VX::Http::League::GetOfflineMatch(Bind(this, [this](int errorCode) {
            nightArrived = errorCode <= 0;
            CheckPopup();
        }));
    if (std::exchange(nightArrived, false)) return hub.Open(hub.popupOffLineMatch);
    hub.ShowOfflineEarning();
}

/// The list begins with the stars, each of whom has a popup of his own.
bool PlayPage::CheckRetire() {
    constexpr int star = 3;
    auto& leaving = Data::PlayerList.retireList;
    if (leaving.empty()) return false;
    const auto first = leaving.front();
    if (first->stat.GRADE >= star) {
        leaving.erase(leaving.begin());
        Hub().popupRetire->Open_35(first);
    } else {
        Hub().popupRetire->Open_12(std::exchange(leaving, {}));
    }
    return true;
}

/// The server grants the day's gift with its answer. Without one there is nothing to show.
void PlayPage::OnAttendance() {
    bHoldCheckPopup = true;
    VX::Http::Attendance::GetInfo(Bind(this, [this](int errorCode) {
        bHoldCheckPopup = false;
        errorCode > 0 ? CheckPopup() : Hub().Open(Hub().popupAttendance);
    }));
}

/// Once a season, on the day of the playoffs. A club that still plays in them is told nothing, and is left alone with
/// everything else too.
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
