// What the player is told and offered when he comes to the play tab: one popup after the other, in this order.

#include "game/home/EntryPopups.h"

#include "engine/core/Scenes.h"
#include "game/api/Gifts.h"
#include "game/api/League.h"
#include "game/competitions/PageArena.h"
#include "game/competitions/PopupOffLineMatch.h"
#include "game/competitions/PopupSeasonReward.h"
#include "game/core/kuUtil.h"
#include "game/core/Stored.h"
#include "game/core/Tour.h"
#include "game/lobby/MainUIManager.h"
#include "game/lobby/SmallPopups.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/GameResult.h"
#include "game/match_screens/GameStart.h"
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
#include "game/shop/Attendance.h"
#include "game/shop/Packs.h"
#include "game/shop/PopupBank.h"
#include "game/shop/PopupGoldBox.h"
#include "game/shop/Spin.h"
#include "game/team/PopupRetire.h"

namespace Data = VX::Data;

namespace {

Daily<bool> asksForNews{"bCommonPopupBox", true};
// These hold the day on which they were shown last.
Stored<std::string> specialMission{"SPECIALMISSIONPOPUP"}, nightGames{"OFFLINEMATCH"};

/// Is true once a day, and then it is remembered.
bool IsFirstToday(Stored<std::string>& shown) {
    const std::string today = kuUtil::GetDate_UTC();
    if (std::string(shown) == today) return false;
    shown = today;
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
    const int played = UserInfo::PlayCount, street = UserInfo::pickupWin + UserInfo::pickupLose;
    const bool promoted = Data::LeagueSeasonReward.nextLeague < Data::LeagueSeasonReward.league;
    const auto pack = [&hub](Pack which, Stored<bool>& once) {
        return [&hub, which, &once] {
            if (!once || !IsOffered(which)) return false;
            once = false;
            hub.Get<PopupPackOffer>().Open(which);
            return true;
        };
    };
    const auto wheel = [] {
        if (!Spin::bSpinOfDay || !Data::Spin.isAvailableFree()) return false;
        Tab().OnSpin();
        return true;
    };
    // Its text thanks for a finished season, so it waits for one.
    const auto gift = [&] {
        if (!PopupGoldBox::bGoldBoxPack || !offers.IsGiftReady()) return false;
        hub.Get<PopupGoldBox>().OpenPlayPagePopup();
        return true;
    };
    const auto winBank = [&] {
        if (!PopupBank::bPiggyBankWin || !offers.piggyBankWin.IsPossiblePurchase()) return false;
        hub.Get<PopupBank>().AppearPopupBank();
        return true;
    };
    const auto loseBank = [&] {
        if (!PopupBank::bPiggyBankLose || !offers.piggyBankLose.IsPossiblePurchase()) return false;
        hub.Get<PopupBank>().AppearDefeatPopupBank();
        return true;
    };
    const auto newLeague = [&] {
        if (!IsOffered(Pack::League) || !std::exchange(offers.leaguePack.isNeedShowPopup, false)) return false;
        hub.Get<PopupPackOffer>().Open(Pack::League);
        return true;
    };

    const struct {
        bool due;
        std::function<bool()> open;  // false when there is nothing to offer
    } all[] = {
        {beforeMatch && !inStreet && played == 2, pack(Pack::Starter, PopupPackOffer::bStarterPack)},
        {lineUp && inStreet && street == 2, pack(Pack::Starter, PopupPackOffer::bStarterPackTwo)},
        {beforeMatch && played == 3, wheel},
        {beforeMatch && played == 5, pack(Pack::Elite, PopupPackOffer::bTrainerPlayerPack)},
        {beforeMatch && !inStreet && played == 6, pack(Pack::Super, PopupPackOffer::bSuperPack)},
        {lineUp && inStreet && street == 6 && !IsOffered(Pack::Starter) && PopupPackOffer::bStarterPackTwo,
         pack(Pack::Super, PopupPackOffer::bSuperPackTwo)},
        {beforeMatch && GameInfo::gameType != GameType::Tournament && played == 6, gift},
        {beforeMatch && played == 6, pack(Pack::Ultra, PopupPackOffer::bUltraPackPopup)},
        {beforeMatch && played == 6 && PopupPackOffer::bUltraPackPopup,
         pack(Pack::Legend, PopupPackOffer::bAllInOnePack)},
        {beforeMatch && match.me.point > match.other.point, winBank},
        {beforeMatch && match.me.point < match.other.point, loseBank},
        {promoted, pack(Pack::Winner, PopupPackOffer::bWinnerPack)},
        {promoted, pack(Pack::RunnerUp, PopupPackOffer::bRunnerPack)},
        {promoted, newLeague},
    };
    return std::ranges::any_of(all, [](const auto& offer) { return offer.due && offer.open(); });
}

}  // namespace

class EntryPopups : public Component {
    void Created() override;
    /// Opens the next one that is due. Whoever closes a popup brings the one after it.
    void CheckPopup();
    /// These two are true when nothing else may be shown after them.
    bool CheckRetire();
    bool ShowPlayoffDayNotice();

    // Announcement and games of the night that the server has sent. Something else may be open by then.
    bool newsArrived = false, nightArrived = false;

    NAMES(EntryPopups)
};

void EntryPopups::Created() {
    object().GetAbove<MainUIManager>()->openNext = [self = Ref(this)] {
        if (self && Find<PlayPage>()) self->CheckPopup();
    };
}

void EntryPopups::CheckPopup() {
    auto& hub = Hub();
    auto& tab = Tab();
    const auto* strength = hub.IfMade<PageStrength>();
    if (Tour::IsOn() || hub.bHoldCheckPopup || tab.IsStarting() || (strength && strength->bCallStrength) ||
        !tab.object().OwnActive() || PopUpController::IsAnyOpen())
        return;
    if (Scenes::AreEnding()) return;      // what comes once a day would go with this lobby, and not come again
    if (AutoGameManager::IsOn()) return;  // he may be away, and his next match would wait for an answer
    if (GameInfo::IsPlaying() && UserInfo::PlayCount == 0) return;  // the day's first match is to be seen to its end
    if (tab.Place<TQ::GameResult>()->OwnActive()) return;           // he counts his rewards
    // Mira has just sent him into his next match. The first day's gift waits at home, or until that match is over.
    const bool lineUp = tab.Place<GameStart>()->OwnActive();
    if (lineUp && ToCome::ownMatch) return;

    auto& account = Data::Account;
    auto& reward = Data::Reward;
    if (std::exchange(Data::LeagueSeasonReward.isAvailable, false)) return hub.Open<PopupSeasonReward>();
    if (CheckRetire()) return;
    if (!GameInfo::IsPlaying() && IsFirstToday(PlayPage::attendanceDate)) return tab.OnAttendance();
    if (asksForNews) {
        asksForNews = false;
        return VX::Http::MailBox::GetFrontPopup(Bind(this, [this](int errorCode) {
            newsArrived = errorCode <= 0;  // often there are none
            CheckPopup();
        }));
    }
    if (std::exchange(newsArrived, false)) return hub.Get<PopupEventTitle>().Open();
    if (ShowPlayoffDayNotice()) return;
    if (Data::SpecialMission.isActivate && IsFirstToday(specialMission)) return tab.OnSpeicalButtonCall();
    if (TellLimit(account.money, account.moneyLimit, reward.bReachMoneyLimit, "REACH_DOLLAR_LIMIT")) return;
    const bool hadNoRoom = reward.bReachBallLimit;
    if (TellLimit(account.ball, account.ballLimit, reward.bReachBallLimit, "REACH_BALL_LIMIT")) return;
    const bool hasRoomAgain = hadNoRoom && !reward.bReachBallLimit;
    const bool mayOffer = !hasRoomAgain && !GameInfo::IsPlaying();
    const auto* arena = tab.IfMade<PageArena>();
    if (mayOffer && OpenOffer(lineUp, arena && arena->IsDuelAhead())) return;

    if (Preferences::Int("INFOTEXT_TITLE_PREREG") == 1) {
        Preferences::Delete("INFOTEXT_TITLE_PREREG");
        return hub.OpenPopupMessage(kuJsonTable::getLocalData("Shop_Lang", "INFOTEXT_TITLE_PREREG"));
    }
    if (IsFirstToday(nightGames))
        return VX::Http::League::GetOfflineMatch(Bind(this, [this](int errorCode) {
            nightArrived = errorCode <= 0;
            CheckPopup();
        }));
    if (std::exchange(nightArrived, false)) return hub.Open<PopupOffLineMatch>();
    hub.ShowOfflineEarning();
}

/// The list begins with the stars, each of whom has a popup of his own.
bool EntryPopups::CheckRetire() {
    constexpr int star = 3;
    auto& leaving = Data::PlayerList.retireList;
    if (leaving.empty()) return false;
    const auto first = leaving.front();
    if (first->stat.GRADE >= star) {
        leaving.erase(leaving.begin());
        Hub().Get<PopupRetire>().Open_35(first);
    } else {
        Hub().Get<PopupRetire>().Open_12(std::exchange(leaving, {}));
    }
    return true;
}

void KeepNewsForTomorrow() {
    asksForNews = GameStart::asksForStars = false;
    specialMission = nightGames = kuUtil::GetDate_UTC();
}

/// Once a season, on the day of the playoffs. A club that still plays in them is told nothing, and is left alone with
/// everything else too.
bool EntryPopups::ShowPlayoffDayNotice() {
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
