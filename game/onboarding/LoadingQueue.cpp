#include "engine/canvas/Screens.h"
#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "game/api/Account.h"
#include "game/api/AdReward.h"
#include "game/api/Dual.h"
#include "game/api/Gifts.h"
#include "game/api/Lineup.h"
#include "game/api/Minigame.h"
#include "game/api/Missions.h"
#include "game/api/PickupGame.h"
#include "game/api/Shop.h"
#include "game/core/GameLook.h"
#include "game/onboarding/Title.h"
#include "game/records/Account.h"
#include "game/records/League.h"
#include "game/records/Missions.h"
#include "game/records/PlayerList.h"

namespace {

/// Loads the rival of a duel that was broken off, since it goes on at once, without a visit to the arena.
void LoadDuel(VX::Http::HttpResponseCallback callback) {
    if (VX::Data::League.prevPlayGameType != GameType::ArenaGame) return callback(0, {});
    VX::Http::Dual::GetInfo([callback](int code, const Json& data) {
        code > 0 ? callback(code, data) : VX::Http::Dual::GetOpponentInfo(VX::Http::Dual::present, callback);
    });
}

/// Loads the large picture of the club's crest, which the lobby shows.
void FetchClub() {
    Pictures& pictures = *Screens::Shared().pictures;
    const Picture* crest = pictures.Find(GameLook::Emblem(VX::Data::Account.emblem));
    if (crest && !crest->finer.empty()) pictures.Load(crest->finer);
    pictures.Fetch(GameLook::Trophy(VX::Data::League.league));
}

}  // namespace

void Title::OnLoading() {
    using namespace VX::Http;
    reqList = {Account::Login,
               Account::GetInfo,
               GuideMission::GetGuideMission,
               Inventory::List,
               Tactics::List,
               ShopEvent::GetInfo,
               LeagueEventGame::GetInfo,
               Badge::GetInfo,
               PickupGame::GetInfo,
               MinigameRenewal::GetTable,
               MinigameRenewal::GetInfo,
               Shop::GetChipShopRenewal,
               LoadDuel};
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
    // Whether these two are needed is known only after the reply that describes the club.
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

void Title::ShowLoaded(float part) {
    imgSlider->SetPart(part);
    txtPercent->Set(std::to_string(int(part * 100)) + "%");
}

/// The loading bar moves at its own pace, so that the user sees it move however fast the replies come. But nothing
/// waits for it.
Routine Title::delayLoading() {
    constexpr float wholeBar = 0.2f;  // seconds
    for (float part = 0; !reqList.empty(); co_await NextFrame()) {
        const float answered = 1 - float(reqList.size()) / float(totalLoadingCount);
        part = std::max(part, std::min(part + Clock::delta / wholeBar, answered));
        ShowLoaded(part);
    }
    ShowLoaded(1);
    const bool founded = !VX::Data::PlayerList.list.empty();
    if (founded) FetchClub();
    Scenes::Load(founded ? "UI" : "Story");
}
