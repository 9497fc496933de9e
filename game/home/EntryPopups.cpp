// What the user is told and offered when he comes to the play tab: one popup after the other, in this order.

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
#include "game/lobby/GameSoundController.h"
#include "game/lobby/MainUIManager.h"
#include "game/lobby/SmallPopups.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/GameResult.h"
#include "game/match_screens/GameStart.h"
#include "game/match_screens/PageStrength.h"
#include "game/match_screens/PlayPage.h"
#include "game/match_screens/VictoryScene.h"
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

/// Is true only for the first call of the day.
bool IsFirstToday(Stored<std::string>& shown) {
    const std::string today = kuUtil::GetDate_UTC();
    if (std::string(shown) == today) return false;
    shown = today;
    return true;
}

/// Tells once that a balance has reached its limit. It is told again only after the balance has been below the limit.
bool TellLimit(uint64_t balance, uint64_t limit, bool& told, const char* text) {
    if (balance < limit || told) {
        told = told && balance >= limit;
        return false;
    }
    told = true;
    Hub().OpenPopupMessage(MatchTexts::Main(text), {}, true);
    return true;
}

/// Opens an offer that is due. Each comes after so many matches of the league day or after some event, and only once a
/// day. `lineUp`: before a match of the season or in the street, `duel`: in the arena.
bool OpenOffer(bool lineUp, bool duel) {
    using Offer = PopupPackOffer;
    auto& offers = Data::ShopEventNewInfo;
    const MainUIManager& hub = Hub();
    const auto open = [&hub](Pack pack, Stored<bool>& opens) {
        if (!opens || !IsOffered(pack)) return false;
        opens = false;
        hub.Get<PopupPackOffer>().Open(pack);
        return true;
    };
    if (lineUp || duel) {
        const bool inStreet = GameInfo::gameType == GameType::Pickup;
        const int played = UserInfo::PlayCount;
        const int street = lineUp && inStreet ? UserInfo::pickupWin + UserInfo::pickupLose : 0;
        if (played == 2 && !inStreet && open(Pack::Starter, Offer::bStarterPack)) return true;
        if (street == 2 && open(Pack::Starter, Offer::bStarterPackTwo)) return true;
        if (played == 3 && Spin::bSpinOfDay && Data::Spin.isAvailableFree()) return Tab().OnSpin(), true;
        if (played == 5 && open(Pack::Elite, Offer::bTrainerPlayerPack)) return true;
        if (played == 6 && !inStreet && open(Pack::Super, Offer::bSuperPack)) return true;
        const bool starterIsGone = !IsOffered(Pack::Starter) && Offer::bStarterPackTwo;
        if (street == 6 && starterIsGone && open(Pack::Super, Offer::bSuperPackTwo)) return true;
        // The text of this gift thanks the user for a finished season, so it waits for one.
        const bool thanks = PopupGoldBox::bGoldBoxPack && GameInfo::gameType != GameType::Tournament;
        if (played == 6 && thanks && offers.IsGiftReady()) return hub.Get<PopupGoldBox>().OpenPlayPagePopup(), true;
        if (played == 6 && open(Pack::Ultra, Offer::bUltraPackPopup)) return true;
        if (played == 6 && Offer::bUltraPackPopup && open(Pack::Legend, Offer::bAllInOnePack)) return true;
        const int lead = Match().Lead();
        if (lead > 0 && PopupBank::bPiggyBankWin && offers.piggyBankWin.IsPossiblePurchase())
            return hub.Get<PopupBank>().AppearPopupBank(), true;
        if (lead < 0 && PopupBank::bPiggyBankLose && offers.piggyBankLose.IsPossiblePurchase())
            return hub.Get<PopupBank>().AppearDefeatPopupBank(), true;
    }
    if (Data::LeagueSeasonReward.nextLeague >= Data::LeagueSeasonReward.league) return false;  // not promoted
    if (open(Pack::Winner, Offer::bWinnerPack) || open(Pack::RunnerUp, Offer::bRunnerPack)) return true;
    if (!IsOffered(Pack::League) || !std::exchange(offers.leaguePack.isNeedShowPopup, false)) return false;
    hub.Get<PopupPackOffer>().Open(Pack::League);
    return true;
}

}  // namespace

class EntryPopups : public Component {
    void Created() override;
    /// Opens the next popup that is due. It is called again when that popup has been closed.
    void CheckPopup();
    /// These two are true when nothing else may be shown after them.
    bool CheckRetire();
    bool ShowPlayoffDayNotice();
    /// Shows the games that the club has played at night, once a day. Returns false when there is nothing to show or to
    /// wait for.
    bool ShowNightGames();
    /// Shows the ceremony for a cup that the club has won at night, while the game was closed.
    bool Celebrate();

    // The announcement and the games of the night have arrived, but aren't shown yet, since something else may be open.
    bool newsArrived = false, nightArrived = false, nightAwaited = false;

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
    if (Scenes::AreEnding()) return;      // a popup that comes once a day would be lost with this lobby
    if (AutoGameManager::IsOn()) return;  // the user may be away, and his next match would wait for an answer
    if (GameInfo::IsPlaying() && UserInfo::PlayCount == 0) return;  // the day's first match is to be seen to its end
    if (tab.Place<TQ::GameResult>()->OwnActive()) return;           // the user is looking at his rewards
    // Mira has just sent the user into his next match.
    const bool lineUp = tab.Place<GameStart>()->OwnActive();
    if (lineUp && ToCome::ownMatch) return;

    auto& account = Data::Account;
    auto& reward = Data::Reward;
    // The club may have become champion in the season's last night, so the games of that night come first.
    if (Data::LeagueSeasonReward.isAvailable && ShowNightGames()) return;
    if (Data::LeagueSeasonReward.isAvailable && Celebrate()) return;
    if (std::exchange(Data::LeagueSeasonReward.isAvailable, false))
        return hub.Open<PopupSeasonReward>(), tab.CountGifts();
    if (CheckRetire()) return;
    const auto* arena = tab.IfMade<PageArena>();
    const bool duel = arena && arena->IsDuelAhead();
    // A user who is about to play gets the day's gift when he comes home.
    const bool mayCheckIn = !GameInfo::IsPlaying() && !lineUp && !duel;
    if (mayCheckIn && IsFirstToday(PlayPage::attendanceDate)) return tab.OnAttendance();
    if (asksForNews) {
        asksForNews = false;
        return VX::Http::MailBox::GetFrontPopup(Bind(this, [this](int errorCode) {
            newsArrived = errorCode <= 0;  // often there is no news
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
    // Before the day's first match the user has seen enough popups, so offers wait until he has played.
    const bool mayOffer = !hasRoomAgain && !GameInfo::IsPlaying() && UserInfo::PlayCount > 0;
    if (mayOffer && OpenOffer(lineUp, duel)) return;

    if (Preferences::Int("INFOTEXT_TITLE_PREREG") == 1) {
        Preferences::Delete("INFOTEXT_TITLE_PREREG");
        return hub.OpenPopupMessage(kuJsonTable::getLocalData("Shop_Lang", "INFOTEXT_TITLE_PREREG"));
    }
    if (ShowNightGames()) return;
    hub.ShowOfflineEarning();
}

bool EntryPopups::ShowNightGames() {
    if (IsFirstToday(nightGames)) {
        nightAwaited = true;
        VX::Http::League::GetOfflineMatch(Bind(this, [this](int errorCode) {
            nightAwaited = false;
            nightArrived = errorCode <= 0;
            CheckPopup();
        }));
        return true;
    }
    // Further popups wait for the server's answer. If it gets lost, they go on when the loading screen has gone.
    if (!std::exchange(nightArrived, false)) return nightAwaited &= Hub().IsLoading();
    Hub().Open<PopupOffLineMatch>();
    return true;
}

bool EntryPopups::Celebrate() {
    const auto& last = Data::LeagueSeasonReward;
    if (!last.playoffResult || last.playoffResult->rank != 1 || VictoryScene::season == last.season) return false;
    VictoryScene::season = last.season;
    Data::LeagueGameResult.league = last.league;  // the ceremony shows this league's cup
    Hub().bHoldCheckPopup = true;
    Screens::Open("VictoryScene")->Get<VictoryScene>()->Begin([] {
        if (auto* sounds = Find<GameSoundController>()) sounds->PlayRandomPlayList();
        Hub().bHoldCheckPopup = false;
        Hub().CheckPopup();
    });
    return true;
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

/// Tells once a season, on the day of the playoffs, that the club isn't in them or is out. A club that still plays in
/// them gets neither this notice nor, this time, any of the later popups.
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
