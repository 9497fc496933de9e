/*
 * Says goodbye to players in one popup with two panels, of which one is shown at a time: one for a
 * single star with two ways to leave, one for a whole list with a common reward. Each panel
 * disables its buttons, sends its request and enables them again on an error. On success both go
 * through PopupRetire::End, which shows the reward, refreshes the match players and the star
 * display, and closes the popup a little later.
 */
#include "game/team/PopupRetire.h"

#include <numeric>

#include "game/api/Player.h"
#include "game/core/FigureSigns.h"
#include "game/core/Format.h"
#include "game/core/GameInfo.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/Reward.h"

namespace Data = VX::Data;
using Data::RewardType;

namespace {
std::string Dollars(int amount) { return GameInfo::NumberToUnitString(uint64_t(amount), 2); }
}  // namespace

// ---------------------------------------------------------------- The popup

void PopupRetire::Open_35(const std::shared_ptr<Data::Player>& star) {
    Open(true);
    panel_3_5->Init(star);
}

void PopupRetire::Open_12(const Data::Rows<Data::Player>& players) {
    Open(false);
    panel_1_2->Init(players);
}

void PopupRetire::Open(bool star) {
    SetShown(panel_3_5, star);
    SetShown(panel_1_2, !star);
    txtGrade->Set(Format(star ? "3{0}5" : "1{0}2", figureSigns.range));
    OpenPopup();
}

void PopupRetire::End(int reward, const Button& pressed) {
    Data::Reward.Clear();  // the flight shows it; otherwise a later reward would show it again
    Hub().AnimationGet(reward, pressed.Get<Element>()->Middle(), 5);
    Match().InitPlayers();
    Tab().UpdateStar();
    // Leaves the flight half a second before the popup closes. Hidden stops this timer, or it
    // could close the popup again after it has been opened for the next player.
    ending = AfterReal(0.5f, [self = Ref(this)] {
        if (self) self->ClosePopup();
    });
}

/// Doesn't close while the server is being asked: its answer closes the popup, which might show the next player by
/// then.
void PopupRetire::OnClose() {
    if (!Hub().IsLoading()) ClosePopup();
}

// ---------------------------------------------------------------- A star

void PopupRetirePanel_3_5::Init(std::shared_ptr<Data::Player> who) {
    constexpr int legendaryGames = 300;
    player = std::move(who);
    // Regular and play-off games count together: 280 and 20 make 300, which is just enough.
    bLegend = player->record.Regular() + player->record.PlayOff() >= legendaryGames;
    card->Init(player, Data::Account.emblem);
    legend->SetActive(bLegend);
    txtRewardRetire->Set(std::to_string(player->stat.GemRetire()));
    txtRewardReset->Set(Dollars(player->stat.DollarRetire()));
    // After a success the buttons stay disabled, so they have to be enabled here for the next
    // player.
    SetButtons(true);
}

void PopupRetirePanel_3_5::SetButtons(bool on) {
    btnRetire->SetInteractable(on);
    btnReset->SetInteractable(on);
}

void PopupRetirePanel_3_5::OnRetire() { Leave(VX::Http::Player::RetirePlayer_35, RewardType::Gold, btnRetire); }
void PopupRetirePanel_3_5::OnReset() { Leave(VX::Http::Player::ResetPlayer_35, RewardType::Dollar, btnReset); }

void PopupRetirePanel_3_5::Leave(const VX::Http::Operation<int, std::string>& request, int reward,
                                 const Ref<Button>& pressed) {
    // Both go off together, so that he can't retire and start anew at the same time.
    SetButtons(false);
    // Collected before the request, since the reply deletes his record.
    const std::string career = bLegend ? Data::Legend::PackLegendData(*player) : "";
    // The reply comes after this method has returned, so the reward and the pressed button are
    // captured as copies.
    request(player->itemId, career, Bind(this, [=, this](int errorCode) {
                if (errorCode > 0) return SetButtons(true);
                if (bLegend) Data::LegendList.list.clear();  // the hall asks for them anew
                Hub().Get<PopupRetire>().End(reward, *pressed);
            }));
}

// ---------------------------------------------------------------- The others

void RetirePlayerCard::Show(const std::shared_ptr<Data::Player>& player) {
    card->Init(player, Data::Account.emblem);
    txtReward->Set(Dollars(player->stat.DollarRetire()));
}

void PopupRetirePanel_1_2::Init(const Data::Rows<Data::Player>& players) {
    ShowRows(retireList, players, [](RetirePlayerCard& card, const auto& player) { card.Show(player); });
    // Adds up the same amounts that the cards show: 300, 200 and 500 give 1000, and an empty list
    // gives 0.
    txtReward->Set(Dollars(std::accumulate(players.begin(), players.end(), 0, [](int sum, const auto& player) {
        return sum + player->stat.DollarRetire();
    })));
    // The last group may have left it disabled, since only an error enables it again.
    btnRetire->SetInteractable(true);
    scrollView->SetPosition(1);
}

void PopupRetirePanel_1_2::OnReward() {
    btnRetire->SetInteractable(false);
    // The request names no players; the list given to Init only serves the display.
    VX::Http::Player::RetirePlayers_12(Bind(this, [this](int errorCode) {
        if (errorCode > 0) return btnRetire->SetInteractable(true);
        Hub().Get<PopupRetire>().End(RewardType::Dollar, *btnRetire);
    }));
}
