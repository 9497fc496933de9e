#pragma once

#include "engine/core/Ref.h"
#include "game/core/Protocol.h"
#include "game/records/Inventory.h"
#include "game/records/PlayerRecord.h"
#include "game/records/PlayerStat.h"
#include "game/records/PlayerTables.h"

class Player;  // the figure that plays on the court

namespace VX::Data {

/// A basketball player: his card from the table, his progress and his record. The club's own players stand in
/// PlayerList. Opponents, and players who are only shown, are made from a card alone.
class Player : public Item {
public:
    Player() = default;
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

    /// Makes him from a card of the table.
    virtual void SetData(int id);
    /// Reads a row of the roster.
    virtual void SetData(const Json& row);

    // ---- His progress. Ranks count from 1, and each has ten rank levels.

    int Rank() const { return rankTable ? rankTable->RANK : 1; }
    /// Filled points of the rank, up to ten.
    int RankPoint() const;
    int ExpMax() const { return rankTable ? rankTable->RANK_LV_STACK : 0; }
    /// He grows no more until the server has ranked him up.
    bool IsNeedRankUp() const { return rankTable && exp >= rankTable->RANK_LV_STACK; }
    bool IsMaxLv() const;
    /// Dollars: the price of his next level, and his income for each basket of his side.
    int Cost() const { return levelTable ? levelTable->Cost(stat.GRADE) : 0; }
    int Income() const { return levelTable ? levelTable->Income(stat.GRADE) : 0; }
    /// The price of all levels up to his next rank, and his overall rating there. At the top rank the price is the
    /// highest possible number.
    uint64_t PriceOfNextRank() const;
    int OverallAtNextRank() const;
    /// Points that his ratings get in all with his next rank.
    int RiseAtNextRank() const;
    /// Seasons until he retires.
    int SeasonAvailable() const;
    /// What is left of his ratings when he is tired or hurt.
    float ConditionRate() const;
    bool NeedsCare() const { return condition == PlayerCondition::Fatigue || condition == PlayerCondition::Injury; }

    // Ratings by number, 1 to 10
    int Stat(int rating) const { return stat.Stat(rating); }
    int StatMax(int rating) const;
    /// New tables may have lowered the limit below what he has reached.
    bool IsStatMax(int rating) const { return Stat(rating) >= StatMax(rating); }
    bool IsStatAllMax() const;
    int Training(int rating) const { return rating >= 1 && rating <= 10 ? training[size_t(rating)] : 0; }

    /// Is 1 for a starter, 2 on the bench, 0 for the others.
    int DeckId() const override;
    /// His slot from 0, or -1.
    int GetMainTeamIndex() const;
    int GetSubTeamIndex() const;
    bool IsMainTeam() const { return GetMainTeamIndex() >= 0; }
    bool IsSubTeam() const { return GetSubTeamIndex() >= 0; }

    // ---- Growing

    /// Adds one level, which is already paid for. False when he has to be ranked up first.
    bool LevelUp();
    void IncreaseTraining(int rating);
    /// Gives him the level and rank of another player, to try out what further levels do.
    void CopyLevel(const Player& other);
    /// The server's answers.
    void UpdateLevelUp(int exp, int levelHidden, int rankLv);
    void UpdateRankUp(int exp, int levelHidden, int rankLv, const std::vector<int>& stats,
                      const std::vector<int>& statIndex);
    /// Sets the points that an opponent has gained on his ratings; none for an empty list.
    void InitStats(const std::vector<int>& stats);

    PlayerStat stat;
    PlayerRecord record{*this};
    PlayerInstantRecord instantRecord;
    std::shared_ptr<PlayerLevelTable> levelTable;
    std::shared_ptr<PlayerRankTable> rankTable;
    Ref<::Player> player;

    bool isUser = false;  // the club's own
    int rankLv = 1, levelHidden = 1, exp = 0;
    int seasonBegin = 0;  // the season in which he joined
    int condition = PlayerCondition::Normal;
    int number = -1;  // on his shirt; -1: that of his card
    Ratings statIncrement{}, training{};
    std::vector<int> vrings;  // championships in each league

protected:
    void FindTables();
};

}  // namespace VX::Data
