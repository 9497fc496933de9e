/*
 * Keeps the records of the star stages in step with the server and logs how a play begins and
 * ends. BeginGame remembers the stage's number, and the parsers for start, win, defeat and advert
 * pass put it into their log events, so it has to stay until the last reply of the play. Stars
 * from a win and from a pass both go through ReadStars.
 */
#include "game/api/Minigame.h"

#include "game/api/Account.h"
#include "game/core/Format.h"
#include "game/records/Account.h"
#include "game/records/Minigame.h"
#include "game/records/Missions.h"
#include "game/records/Reward.h"

namespace VX::Http {
namespace {

void Tell(const char* event) {
    Account::EventLog(Format(event, Data::MinigameRenewal.curPlayStageId), Account::bSendUser);
}

/// The first star of a stage counts for a badge as well.
void ReadStars(const Json& reply) {
    using GameType = Data::MinigameRenewalGameType;
    auto& games = Data::MinigameRenewal;
    const int stars = reply["star"].Int();
    const auto stage = Data::Find(games.stageList, &Data::MinigameRenewalStage::stage, reply["stage"].Int());
    // Looks at the stars held before UpdateStar below writes the new ones, so a stage counts once:
    // going from 0 to 2 stars counts, from 2 to 3 doesn't. A stage that isn't in the list counts
    // for nothing.
    if (stage && stage->star == 0 && stars > 0) {
        if (stage->gameType == GameType::DunkShot) Data::Count(deeds::minigameDunk);
        if (stage->gameType == GameType::ThreePoint) Data::Count(deeds::minigameThrees);
    }
    games.UpdateStar(reply["stage"].Int(), stars);
}

}  // namespace

void MinigameRenewal::BeginGame(int stage, bool needStage, HttpResponseCallback callback) {
    constexpr Operation<int, bool> begin{
        "/minigamestar/beginGame", {"stage", "needStage"}, MinigameRenewalRes::BeginGame};
    // Set before the request goes out, because the parser of its reply already logs this number.
    Data::MinigameRenewal.curPlayStageId = stage;
    begin(stage, needStage, std::move(callback));
}

void MinigameRenewalRes::GetTable(const Json& reply) { Data::MinigameRenewal.SetTableData(reply); }
void MinigameRenewalRes::GetInfo(const Json& reply) { Data::MinigameRenewal.SetData(reply); }

void MinigameRenewalRes::BeginGame(const Json& reply) {
    Data::MinigameRenewal.SetStageData(reply);
    Tell("MINI_STG{0:D3}_START");
}

void MinigameRenewalRes::EndGame(const Json& reply) {
    ReadStars(reply);
    Tell("MINI_STG{0:D3}_WIN");
}

void MinigameRenewalRes::FailGame(const Json&) { Tell("MINI_STG{0:D3}_DEFEAT"); }

void MinigameRenewalRes::PassGame(const Json& reply) {
    ReadStars(reply);
    Data::MinigameRenewal.ad_pass++;
    Tell(Data::Account.IsSkipRewardAds() ? "MINI_STG{0:D3}_AD_PASS_SKIP" : "MINI_STG{0:D3}_AD_PASS");
}

void MinigameRenewalRes::GetStarReward(const Json& reply) {
    Data::Reward.Renew(reply);
    reply.ReadMember("step", Data::MinigameRenewal.reward_step);
}

}  // namespace VX::Http
