/*
 * Books the replies of the town's requests: what was won or paid goes to Data::Reward, the rest to
 * the records of buildings, adverts and minigames.
 */
#include "game/api/Built.h"

#include "game/records/AdReward.h"
#include "game/records/Built.h"
#include "game/records/Minigame.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"

namespace VX::Http {

void BuiltRes::Build(const Json& reply) { Data::Reward.SetDataAsset(reply); }
void BuiltRes::Train(const Json& reply) { Data::Reward.SetDataAsset(reply); }

void BuiltRes::LevelUp(const Json& reply) {
    Data::Reward.SetDataAsset(reply);
    if (const auto building = Data::Built.GetBuildingInfo(reply["id"].Int())) {
        // The level rises first, so that the upgrade is looked up for the new one: a building at
        // level 3 becomes 4 and gets the entry for 4.
        building->upgrade = Data::Built.GetUpgradeInfo(++building->level);
    }
}

void BuiltRes::GetCoin(const Json& reply) {
    Data::Reward.SetData(reply);
    // Serves GetAllCoin too, so one reply may count for many balls.
    if (const int count = reply["count"].Int(); count > 0) Data::Count(deeds::balls, count);
    if (const Json advert = reply["adInfo"]) {
        Data::AdReward.gainBallWatchAd = advert["gainBallWatchAd"].Int();
        advert.ReadMember("gainBallAdCoolTime", Data::AdReward.gainBallAdCoolTime);
    }
}

void BuiltRes::GetMinigameInfo(const Json& reply) { Data::Minigame.SetDataInfo(reply); }
void BuiltRes::BeginGame(const Json& reply) {
    Data::Minigame.SetData(reply);
    Data::Minigame.SetDataInfo(reply);
}
void BuiltRes::EndGame(const Json& reply) { Data::Reward.SetData(reply["reward"]); }

}  // namespace VX::Http
