/*
 * Holds the coins, tables and stages of the minigames as replies deliver them. Minigame has two
 * purses, which regrow by a limit and an interval that they share, and reads the stages of two
 * games. MinigameRenewal has a list of stages with their stars, and hands the details of a chosen
 * stage to the object for its type. SetTableData has to come before SetData, because the stars are
 * written onto stages already in the list.
 */
#include "game/records/Minigame.h"

#include "game/core/kuJsonTable.h"
#include "game/records/Inventory.h"

namespace VX::Data {

Only<struct Minigame> Minigame;
Only<struct MinigameRenewal> MinigameRenewal;

// `coin` is the count as of `timeRegen` and isn't updated here. The limit and the interval come
// from the shared Minigame object, so SetDataInfo has to have filled them.
int MinigameCoinInfo::Coin() const { return Regrown(coin, Minigame.maxCoin, timeRegen.Elapsed(), Minigame.interval); }

LocalTime MinigameCoinInfo::GetNextRegenTime() const {
    LocalTime next = timeRegen;
    // Counts from `timeRegen`, not from now: the coins grown since then, plus one. With 2 stored,
    // 4 present and an interval of 10 minutes, the next is due 10 * 60 * 3 = 1800 seconds after
    // `timeRegen`.
    next.moment += Minigame.interval * 60.0 * (double(Coin()) - coin + 1);
    return next;
}

std::string MinigameCoinInfo::GetRemainTime() const {
    return kuJsonTable::getLocalTimeFormat(GetNextRegenTime(), false, 3);
}

void Minigame::SetDataInfo(const Json& reply) {
    // Members without a digit belong to the first purse, those ending in 2 to the second; the last
    // three serve both.
    reply.ReadMember("coin", minigameCoin1.coin);
    reply.ReadMember("timeRegen", minigameCoin1.timeRegen);
    reply.ReadMember("adTime", minigameCoin1.adTime);
    reply.ReadMember("coin2", minigameCoin2.coin);
    reply.ReadMember("timeRegen2", minigameCoin2.timeRegen);
    reply.ReadMember("adTime2", minigameCoin2.adTime);
    reply.ReadMember("max", maxCoin);
    reply.ReadMember("interval", interval);
    reply.ReadMember("maxball", maxBall);
}

MinigameCoinInfo* Minigame::GetCoinInfo(const BuildingInfo& building) {
    // The pointer leads into this object, so the caller doesn't own it. It is null for other
    // buildings and has to be checked.
    return building.building == 22 ? &minigameCoin1 : building.building == 23 ? &minigameCoin2 : nullptr;
}

namespace {

/// Lines with the same number, one behind the other, make a stage.
template <class Stage, class Read>
void ReadStages(const Json& lines, Rows<Stage>& stages, size_t cells, Read read) {
    // Without lines the old stages stay; with them they are replaced as a whole.
    if (!lines) return;
    stages.clear();
    for (const Json& line : lines) {
        const int number = line[0].Int();
        // Compares with the last stage only, so lines of a stage have to be adjacent: numbers 1,
        // 1, 2 make two stages, but 1, 2, 1 make three.
        if (stages.empty() || stages.back()->STAGE != number) {
            stages.push_back(std::make_shared<Stage>());
            stages.back()->STAGE = number;
        }
        // Starts at 2 because cell 0 is the stage number and cell 1 isn't used. Two lines of five
        // cells give a stage of ten.
        for (size_t cell = 2; cell < 2 + cells; cell++) stages.back()->C.push_back(read(line[cell]));
    }
}

}  // namespace

void Minigame::SetData(const Json& reply) {
    const int type = reply["type"].Int();
    // Both games use the same layout, but the first keeps its cells as text, five to a line, and
    // the second as numbers, four to a line.
    if (type == 1) {
        Refill(minigame1Info, reply["table"]);
        ReadStages(reply["stage"], minigame1Stage, 5, [](const Json& cell) { return cell.Text(); });
    } else if (type == 2) {
        Refill(minigame2Info, reply["table"]);
        ReadStages(reply["stage"], minigame2Stage, 4, [](const Json& cell) { return cell.Int(); });
    }
}

void MinigameRenewalGameStageTypeCardFlip::SetData(const Json& reply) {
    // The three parts are independent: one that is missing keeps its old values.
    if (const Json table = reply["table"]) table.ReadRow(stage, heart, reward);
    if (const Json star = reply["star"]) star.ReadRow(star_1, star_2, star_3);
    if (const Json lines = reply["stage"]) {
        c.clear();
        for (const Json& line : lines) {
            for (size_t card = 2; card < 6; card++) c.push_back(line[card].Int());
        }
    }
}

void MinigameRenewalGameStageTypeNumberGo::SetData(const Json& reply) {
    if (const Json table = reply["table"]) table.ReadRow(stage, heart, start_ball, hidden_option);
    if (const Json star = reply["star"]) star.ReadRow(star_1, star_2, star_3);
    if (const Json lines = reply["stage"]) {
        c.clear();
        for (const Json& line : lines) {
            // Five blocks to a line, kept as text; the block k of line n is c[n * 5 + k], counted
            // from 0.
            for (size_t block = 2; block < 7; block++) c.push_back(line[block].Text());
        }
    }
}

std::string MinigameRenewalStage::Words(const char* key) const {
    using Type = MinigameRenewalGameType;
    // The texts number these two the other way round.
    const int number = gameType == Type::Dribble    ? Type::Shooting
                       : gameType == Type::Shooting ? Type::Dribble
                                                    : gameType;
    // `key` is a pattern, into which the number is put to name the text.
    return kuJsonTable::getLocalData("Main_Lang", Format(key, number));
}

void MinigameRenewal::SetTableData(const Json& reply) {
    Refill(stageList, reply["stage"]);
    Refill(rewardList, reply["reward"]);
}

void MinigameRenewal::SetData(const Json& reply) {
    const Json stars = reply["stage"];
    // Stars are matched by position, not by stage number. The shorter of the two lists sets the
    // end, and stages beyond it keep their stars.
    for (size_t n = 0; n < std::min(stageList.size(), stars.Size()); n++) stageList[n]->star = stars[n].Int();
    reward_step = reply["reward_step"].Int();
    ad_pass = reply["ad_pass"].Int();
    ad_pass_max = reply["ad_pass_max"].Int();
}

void MinigameRenewal::SetStageData(const Json& reply) {
    const int type = reply["type"].Int();
    // Leaves the game chosen before, and its stage, as they are.
    if (type <= 0) return;
    gameType = type;
    // The first four types need only the "stage" part. Cards and numbers get the whole reply,
    // since they read "table" and "star" as well. Another positive type changes only `gameType`.
    switch (type) {
        case MinigameRenewalGameType::ThreePoint:
            return stageInfoThreePoint.SetData(reply["stage"]);
        case MinigameRenewalGameType::DunkShot:
            return stageInfoDunkShot.SetData(reply["stage"]);
        case MinigameRenewalGameType::Dribble:
            return stageInfoDribble.SetData(reply["stage"]);
        case MinigameRenewalGameType::Shooting:
            return stageInfoShooting.SetData(reply["stage"]);
        case MinigameRenewalGameType::Card:
            return stageInfoCardFlip.SetData(reply);
        case MinigameRenewalGameType::Number:
            return stageInfoNumberGo.SetData(reply);
    }
}

int MinigameRenewal::TotalStar() const {
    int sum = 0;
    // Added up afresh on each call, so it follows UpdateStar without a stored total.
    for (const auto& stage : stageList) sum = Sum(sum, stage->star);
    return sum;
}

void MinigameRenewal::UpdateStar(int stage, int star) {
    // Keeps the best result: 1 star after an earlier 3 leaves 3. An unknown stage is ignored.
    if (const auto row = Find(stageList, &MinigameRenewalStage::stage, stage)) row->star = std::max(row->star, star);
}

}  // namespace VX::Data
