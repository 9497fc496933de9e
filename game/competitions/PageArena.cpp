/*
 * Runs the arena's list of rivals and the ways out of it. Showing the page draws the cards from
 * Data::Dual, and a tap on one asks the server for that rival before PageArenaGameStart replaces
 * the list. The list, the start page and the ranking lie within this page, and ShowRivals leads
 * back from the other two. Answers that arrive late are dropped once the list has been left.
 */
#include "game/competitions/PageArena.h"

#include "game/api/Dual.h"
#include "game/competitions/ArenaPopups.h"
#include "game/core/kuUtil.h"
#include "game/core/ScreenParts.h"
#include "game/lobby/MainUIManager.h"
#include "game/match_screens/PlayPage.h"
#include "game/people/Fives.h"
#include "game/records/PlayerList.h"

namespace Data = VX::Data;

// ---------------------------------------------------------------- The rivals

void PageArena::Shown() {
    // The list is made visible first, since a start page or ranking left open earlier would
    // otherwise still stand in its place.
    ShowRivals();
    UpdateStar();
    arenaRefreshButtonUpdate();
    ShowList();
    // The cards spring in one after another, 0.05 seconds apart. This happens only here, so a list
    // that is exchanged later changes without the motion.
    for (size_t card = 0; card < arenaPanelList.size(); card++)
        SpringIn(arenaPanelList[card]->object(), 0.05f * float(card));
    OpenSeasonRewardPopup();
}

void PageArena::UpdateStar() { overallText->Set(std::to_string(Overall(Fives::Present().main))); }

/// Shows the list of rivals, also after a look at another tab.
void PageArena::ShowRivals() {
    SetShown(pageArenaGameStart, false);
    SetShown(pageArenaRanking, false);
    SetShown(mainPageObj, true);
    Tab().flow = PlayPageFlow::ArenaPage;
}

/// Shows the rivals. Those who have been played against come last.
void PageArena::ShowList() {
    // A copy is sorted, so the record keeps the server's order. The partition is stable: with
    // rivals A, B, C and D, of whom A and C have been played, the cards read B, D, A, C.
    auto rivals = Data::Dual.opponentList;
    std::ranges::stable_partition(rivals,
                                  [](const auto& rival) { return rival->result == Data::DualResultType::NotPlayed; });
    // After the partition, a first rival who has been played against means that all have been.
    const bool all = !rivals.empty() && rivals.front()->result != Data::DualResultType::NotPlayed;
    refreshButton->Get<Element>()->SetLook(all ? "primary-small" : "secondary-small");  // nobody is left to play
    // The shared pointer is captured by value, so a card's rival outlives an exchange of the list.
    ShowRows(arenaPanelList, rivals,
             [this](ArenaPanel& card, const auto& rival) { card.InitPanel(*rival, [this, rival] { Choose(rival); }); });
}

void PageArena::Choose(const std::shared_ptr<Data::DualOpponentInfo>& rival) {
    // The choice is marked before the request, so the tap is seen at once, and comparing numbers
    // clears the mark on the other cards.
    for (const Ref<ArenaPanel>& card : arenaPanelList) card->ButtonImgSetting(card->number == rival->number);
    VX::Http::Dual::GetOpponentInfo(rival->number, Bind(this, [this, rival](int errorCode) {
                                        // The user may have left the list meanwhile.
                                        if (errorCode > 0 || !mainPageObj->Active()) return;
                                        SetShown(mainPageObj, false);
                                        pageArenaGameStart->Init(rival);
                                    }));
}

// ---------------------------------------------------------------- Other rivals

/// The list can be exchanged only so often a day.
void PageArena::arenaRefreshButtonUpdate() {
    const bool possible = Data::Dual.IsPossibleRefresh();
    const LocalTime& end = Data::League.timeEnd;
    refreshButton->SetInteractable(possible);
    SetShown(refreshTimerGroupObj, !possible && end.Remaining() > 0);
    // Ends the countdown of an earlier call, as two of them would write to the same text. Hidden
    // stops it as well.
    nextDay.Renew();
    if (!possible)
        kuUtil::Timer(
            refreshTimerText, end, "{0}", [group = refreshTimerGroupObj] { SetShown(group, false); }, nextDay, 3);
}

void PageArena::OnClickRefreshOnWatchButton() {
    // The exchange hangs on the ad's callback, and the page may be gone by then.
    Hub().WatchAd([self = Ref(this)] {
        if (self) self->OnClickRefreshButton();
    });
}

void PageArena::OnClickRefreshButton() {
    VX::Http::Dual::RefreshList(Bind(this, [this](int errorCode) {
        if (errorCode > 0) return;
        // The exchange may have been the last one possible, so the button and its countdown are
        // set anew along with the cards.
        arenaRefreshButtonUpdate();
        ShowList();
    }));
}

// ---------------------------------------------------------------- The week

/// Asks for last week's reward, once for each time that the server has told of one.
void PageArena::OpenSeasonRewardPopup() {
    // The flag is cleared before the request, so showing the page again while the answer is under
    // way doesn't ask twice. It stays cleared if the request fails.
    if (!std::exchange(Data::Dual.seasonReward, false)) return;
    // Not bound to this page: the popup belongs to the hub and may open after the user has moved
    // on, as long as the lobby exists. A failure leads to the tier popup, just as an empty reward
    // does.
    VX::Http::Dual::GetRankingReward([](int errorCode, const Json&) {
        if (!Find<MainUIManager>()) return;
        const bool none = errorCode > 0 || Data::Dual.seasonRewardInfo.rewardInfo.num <= 0;  // none for a low place
        none ? Hub().Get<PopupUserArenaTier>().Init() : Hub().Get<PopupUserRankReward>().Init();
    });
}

void PageArena::OnClickWeeklyRewardButton() {
    VX::Http::Dual::GetRankingRewardInfo(Bind(this, [this](int errorCode) {
        if (errorCode <= 0 && mainPageObj->Active()) Hub().Get<PopupArenaInfoReward>().Init();
    }));
}

void PageArena::OnClickRankingButton() {
    SetShown(mainPageObj, false);
    SetShown(pageArenaRanking, true);
}

void PageArena::OnClickBackButton() { Tab().MovePage(PlayPageFlow::EventGameMenu); }
