#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Gifts.h"
#include "game/api/Lineup.h"
#include "game/api/Minigame.h"
#include "game/api/Missions.h"
#include "game/api/PickupGame.h"
#include "game/api/Shop.h"
#include "game/onboarding/Title.h"
#include "game/records/Missions.h"
#include "game/records/PlayerList.h"

namespace {
constexpr float step = 0.3f;  // seconds in which the bar grows and then looks again
}

void Title::OnLoading() {
    using namespace VX::Http;
    reqList = {Account::Login,      Account::GetInfo,          GuideMission::GetGuideMission, Inventory::List,
               Tactics::List,       ShopEvent::GetInfo,        LeagueEventGame::GetInfo,      Badge::GetInfo,
               PickupGame::GetInfo, MinigameRenewal::GetTable, MinigameRenewal::GetInfo,      Shop::GetChipShopRenewal};
    totalLoadingCount = int(reqList.size());
    SendReq();
    delayLoading();
}

void Title::SendReq() {
    if (reqList.empty()) return;
    const auto request = reqList.front();
    request(Bind(this, &Title::OnRes));
}

void Title::OnRes(int code, const Json& data) {
    if (CheckError(code, data)) return;
    reqList.pop_front();
    // Due or not: that is known once the club has been told.
    const auto append = [this](auto request) {
        reqList.push_back(request);
        totalLoadingCount++;
    };
    if (VX::Data::SpecialMission.NeedInfo()) {
        append(VX::Http::SpecialMission::GetMission);
        VX::Data::SpecialMission.isLoaded = true;
    }
    if (VX::Data::LeagueMission.NeedInfo()) {
        append(VX::Http::LeagueMission::GetMission);
        VX::Data::LeagueMission.Loading();
    }
    SendReq();
}

/// Half of the bar stands for the replies, half for the next scene.
Routine Title::delayLoading() {
    imgSlider->SetPart(0);
    for (float progress = 0; progress < 1; co_await Seconds(step)) {
        progress = float(totalLoadingCount - int(reqList.size())) / float(totalLoadingCount);
        FillBar(progress * 0.5f);
    }
    const auto scene = Scenes::LoadInBackground(VX::Data::PlayerList.list.empty() ? "Story" : "UI", false);
    while (imgSlider->Part() < 0.9f) {
        FillBar(scene->progress * 0.5f + 0.5f);
        co_await Seconds(step);
    }
    FillBar(1);
    co_await Seconds(step);
    scene->allowed = true;
}

void Title::FillBar(float part) {
    Play(Animate(
        imgSlider.Get(), [this] { return imgSlider->Part(); },
        [this](float now) {
            imgSlider->SetPart(now);
            txtPercent->Set(std::to_string(int(std::round(now * 100))) + "%");
        },
        part, step));
}
