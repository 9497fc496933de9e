#include "game/team/CollectAll.h"

#include "game/api/Account.h"
#include "game/api/Built.h"
#include "game/core/Format.h"
#include "game/core/Stored.h"
#include "game/core/UIGood.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/Reward.h"
#include "game/team/Town.h"

namespace Data = VX::Data;

namespace {

constexpr int iTripleBallCount = 3;  // for an advert

Daily<int> GetBallAd{"GetBallAd"};  // how often the choice has been offered

}  // namespace

// ---------------------------------------------------------------- The choice

void PopupGetAllBall::Openup() {
    GetBallAd += 1;
    OpenPopup();
    const int balls = Data::Built.GetGenBall();
    txtNumBefore->Set(std::to_string(balls));
    txtNumAfter->Set(std::to_string(balls * iTripleBallCount));
    txtGetRewardCount.at(0)->Set("x1");
    txtGetRewardCount.at(1)->Set(Format("x{0}", iTripleBallCount));
    btnGetTripleButton->SetInteractable(Data::AdReward.gainBallWatchAd > 0);
}

void PopupGetAllBall::OnGetBall() {
    ClosePopup();
    Built::Get().OnGetAll();
}

/// The user has just chosen the advert here, so nothing asks him again.
void PopupGetAllBall::OnGetTripleButton() {
    Built::Get().OnGetTripleBall();
    ClosePopup();
}

// ---------------------------------------------------------------- Collecting

void Built::TakeBalls(BuiltSlot& slot, int icons) {
    slot.Bounce();
    Hub().AnimationGet(Data::RewardType::Ball, glm::vec2(builtCamera->ToScreen(slot.Roof())), icons);
    slot.info->last_gen_time = LocalTime::Now();
    Data::Reward.Clear();  // the flight has shown them; otherwise a later reward would show them again
}

void Built::OnDetermineGetAll() {
    constexpr int offers = 3;  // in a season's day
    if (GetBallAd >= offers) return OnGetAll();
    if (Data::Built.GetGenBall() > 0) Hub().Get<PopupGetAllBall>().Openup();
}

void Built::OnGetAll() {
    if (Data::Built.GetGenBall() > 0) GetAll(false);
}

void Built::OnGetTripleBall() {
    if (Data::Built.GetGenBall() == 0) return;
    Hub().WatchAd(
        [self = Ref(this)] {
            if (self) self->GetAll(true);
        },
        false);
}

void Built::GetAll(bool bWatchAd) {
    const auto collected = [this, bWatchAd](int errorCode) {
        if (errorCode > 0) return;
        ShowCollected(bWatchAd ? iTripleBallCount : 1);
        const char* advert = Data::Account.IsSkipRewardAds() ? "BALL_GET_AD_SKIP" : "BALL_GET_AD";
        VX::Http::Account::EventLog(bWatchAd ? advert : "GET_BALL_ALL", VX::Http::Account::bSendUser);
    };
    VX::Http::Built::GetAllCoin(bWatchAd, Bind(this, collected));
}

void Built::ShowCollected(int times) {
    constexpr int most = 20;  // a hundred icons at once would hold up the frame
    const int full = int(std::ranges::count_if(slots, [](const auto& slot) { return slot->Balls() > 0; }));
    int sum = 0;
    for (const Ref<BuiltSlot>& slot : slots) {
        if (slot->Balls() == 0) continue;
        sum += slot->Balls() * times;
        TakeBalls(*slot, std::clamp(most / full, 1, 5));
    }
    constexpr float arrival = 2;  // of game time, which stands still under an advert
    After(arrival, [sum] {
        auto* hub = Find<MainUIManager>();
        if (!hub || !hub->toBall->Active()) return;  // the user has left the town
        const glm::vec3 counter(hub->ball.text->Middle(), 0);
        const float below = -60 * hub->ball.text->object().WorldScale().y;
        UIGood::ShowText(Format("+{0}", sum), counter, {0, below, 0}, &hub->panelTopMenu->object());
    });
}
