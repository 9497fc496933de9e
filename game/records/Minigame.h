#pragma once

#include "game/records/Built.h"

namespace VX::Data {

/// Coins for the games of a building; they grow back one by one.
struct MinigameCoinInfo {
    int Coin() const;
    LocalTime GetNextRegenTime() const;
    std::string GetRemainTime() const;
    /// An advert gives more.
    bool CheckAdTime() const { return adTime.Elapsed() >= 0; }

    int coin = 0;  // at timeRegen
    LocalTime timeRegen = "", adTime = "";
};

// The stages that were played there before the star stages came

struct Minigame1Info {
    int STAGE = 0, HEART = 0, START_BALL = 0, HIDDEN_OPTION = 0;

    void SetData(const Json& row) { row.ReadRow(STAGE, HEART, START_BALL, HIDDEN_OPTION); }
};
struct Minigame2Info {
    int STAGE = 0, HEART = 0, REWARD = 0;

    void SetData(const Json& row) { row.ReadRow(STAGE, HEART, REWARD); }
};
/// The cells, line by line.
struct Minigame1Stage {
    int STAGE = 0;
    std::vector<std::string> C;
};
struct Minigame2Stage {
    int STAGE = 0;
    std::vector<int> C;
};

/// The two buildings with games.
struct Minigame {
    void SetDataInfo(const Json& reply);
    /// Returns none for other buildings.
    MinigameCoinInfo* GetCoinInfo(const BuildingInfo& building);

    void SetData(const Json& reply);
    /// After the last stage comes the first again.
    std::shared_ptr<Minigame1Info> GetInfoType1(int stage) const { return Wrapped(minigame1Info, stage); }
    std::shared_ptr<Minigame2Info> GetInfoType2(int stage) const { return Wrapped(minigame2Info, stage); }
    std::shared_ptr<Minigame1Stage> GetStageType1(int stage) const { return Wrapped(minigame1Stage, stage); }
    std::shared_ptr<Minigame2Stage> GetStageType2(int stage) const { return Wrapped(minigame2Stage, stage); }

    int maxCoin = 0, interval = 0, maxBall = 1000;  // interval: minutes for each coin
    MinigameCoinInfo minigameCoin1, minigameCoin2;
    Rows<Minigame1Info> minigame1Info;
    Rows<Minigame2Info> minigame2Info;
    Rows<Minigame1Stage> minigame1Stage;
    Rows<Minigame2Stage> minigame2Stage;

private:
    template <class Row>
    static std::shared_ptr<Row> Wrapped(const Rows<Row>& rows, int stage) {
        return Find(rows, &Row::STAGE, rows.empty() ? stage : stage % int(rows.size()));
    }
};
extern Only<struct Minigame> Minigame;

struct MinigameRenewalGameType {
    enum : int { ThreePoint = 1, DunkShot, Dribble, Shooting, Card, Number };
};

struct MinigameRenewalStage {
    int stage = 0, gameType = 0, gameID = 0;
    int star = 0;  // the best so far; 0: not cleared

    void SetData(const Json& row) { row.ReadRow(stage, gameType, gameID); }
    // Returns its game's name; "" for one that this version doesn't know.
    std::string Name() const { return Words("MINI_EVENT_NAME_{0:D2}"); }
    std::string Rule() const { return Words("MINI_RULE_{0:D2}"); }

private:
    std::string Words(const char* key) const;
};

struct MinigameRenewalReward {
    int id = 0, star = 0;  // the stars that unlock it
    int gift_type_1 = 0, gift_param_1 = 0, gift_num_1 = 0, gift_type_2 = 0, gift_param_2 = 0, gift_num_2 = 0;

    void SetData(const Json& row) {
        row.ReadRow(id, star, gift_type_1, gift_param_1, gift_num_1, gift_type_2, gift_param_2, gift_num_2);
    }
};

// What each kind of game is played with. Stars are given for points, coins, seconds or hearts.

struct MinigameRenewalGameStageTypeThreePoint {
    int stage = 0, chance = 0, target_score = 0, star_1 = 0, star_2 = 0, star_3 = 0;
    int z_1 = 0, z_2 = 0, z_3 = 0, z_4 = 0, z_5 = 0;  // balls at each place; none: it is left out

    void SetData(const Json& row) {
        row.ReadRow(stage, chance, target_score, star_1, star_2, star_3, z_1, z_2, z_3, z_4, z_5);
    }
};

struct MinigameRenewalGameStageTypeDunkShot {
    int stage = 0, rail_1 = 0, rail_2 = 0, rail_3 = 0, rail_4 = 0, rail_5 = 0, rail_6 = 0;  // the pieces of the way
    int star_1 = 0, star_2 = 0, star_3 = 0;

    void SetData(const Json& row) {
        row.ReadRow(stage, rail_1, rail_2, rail_3, rail_4, rail_5, rail_6, star_1, star_2, star_3);
    }
};

struct MinigameRenewalGameStageTypeDribble {
    int stage = 0, rail_1 = 0, rail_2 = 0, rail_3 = 0, rail_4 = 0, rail_5 = 0, rail_6 = 0;
    int speed = 0;  // percent
    int star_1 = 0, star_2 = 0, star_3 = 0;

    void SetData(const Json& row) {
        row.ReadRow(stage, rail_1, rail_2, rail_3, rail_4, rail_5, rail_6, speed, star_1, star_2, star_3);
    }
};

struct MinigameRenewalGameStageTypeShooting {
    int stage = 0, speed = 0, chance = 0, target_score = 0, star_1 = 0, star_2 = 0, star_3 = 0;
    int z_1 = 0, z_2 = 0, z_3 = 0, z_4 = 0, z_5 = 0;

    void SetData(const Json& row) {
        row.ReadRow(stage, speed, chance, target_score, star_1, star_2, star_3, z_1, z_2, z_3, z_4, z_5);
    }
};

struct MinigameRenewalGameStageTypeCardFlip {
    void SetData(const Json& reply);

    int stage = 0, heart = 0, reward = 0, star_1 = 0, star_2 = 0, star_3 = 0;
    std::vector<int> c;  // the cards as they are dealt
};

struct MinigameRenewalGameStageTypeNumberGo {
    void SetData(const Json& reply);

    int stage = 0, heart = 0, start_ball = 0, hidden_option = 0, star_1 = 0, star_2 = 0, star_3 = 0;
    std::vector<std::string> c;  // blocks, five in a line
};

/// The map of star stages, what was reached there, and the stage that is being played.
struct MinigameRenewal {
    /// The first reads the map, the second the stars won on it.
    void SetTableData(const Json& reply);
    void SetData(const Json& reply);
    void SetStageData(const Json& reply);
    int TotalStar() const;
    void UpdateStar(int stage, int star);

    Rows<MinigameRenewalStage> stageList;
    Rows<MinigameRenewalReward> rewardList;
    int reward_step = 0;                   // the place of the next reward to be claimed
    int ad_pass = 0, ad_pass_max = 0;      // stages skipped for an advert
    int curPlayStageId = 0, gameType = 0;  // of the stage that was begun last
    MinigameRenewalGameStageTypeThreePoint stageInfoThreePoint;
    MinigameRenewalGameStageTypeDunkShot stageInfoDunkShot;
    MinigameRenewalGameStageTypeDribble stageInfoDribble;
    MinigameRenewalGameStageTypeShooting stageInfoShooting;
    MinigameRenewalGameStageTypeCardFlip stageInfoCardFlip;
    MinigameRenewalGameStageTypeNumberGo stageInfoNumberGo;
};
extern Only<struct MinigameRenewal> MinigameRenewal;

}  // namespace VX::Data
