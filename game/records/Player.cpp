/*
 * Holds a player's progress on top of the base values that are loaded by id. A row or an update
 * sets the hidden level, the rank level and the experience, and FindTables then looks up the table
 * rows that LevelUp works from, so these numbers and tables must change together. Prices of the
 * next rank are found by playing the level-ups through on a scratch player. Ratings are numbered
 * from 1 to 10, and index 0 of their arrays is left unused.
 */
#include "game/records/Player.h"

#include "game/records/League.h"
#include "game/records/PlayerList.h"

namespace VX::Data {
namespace {

int SlotOf(int itemId, const std::vector<int>& team) {
    const size_t slot = size_t(std::ranges::find(team, itemId) - team.begin());
    // Only the first five places count. An id that isn't found gives the team's size as its slot,
    // which fails the test too and returns -1.
    return slot < std::min<size_t>(team.size(), 5) ? int(slot) : -1;
}

}  // namespace

void Player::SetData(int id) {
    itemId = orderId = id;
    stat.Load(id);
    // Must follow Load, so that the player's own number wins over the loaded one; a negative
    // number means there is none.
    if (number >= 0) stat.BACK_NUM = number;
    stat.player = this;
    FindTables();
}

void Player::SetData(const Json& row) {
    int id = 0;
    row.ReadRow(id, rankLv, exp, levelHidden, seasonBegin);
    for (size_t rating = 1; rating <= 10; rating++) {
        // Increments are at places 5 to 14 and training at 15 to 24, after the five values read
        // above.
        statIncrement[rating] = row[4 + rating].Int();
        training[rating] = row[14 + rating].Int();
    }
    condition = row[25].Int();
    if (row[26]) number = row[26].Int();
    owned = true;
    // Comes last, because it looks up the tables by the levels and applies the number read above.
    SetData(id);
}

void Player::FindTables() {
    levelTable = PlayerLevelTable::Get(levelHidden);
    rankTable = PlayerRankTable::Get(rankLv);
}

// Rank level 14 gives 3 and 20 gives 9; a pending rank-up adds one, so 20 can reach 10.
int Player::RankPoint() const { return (rankLv - 1) % 10 + IsNeedRankUp(); }
bool Player::IsMaxLv() const { return Rank() >= PlayerList.maxRank; }

uint64_t Player::PriceOfNextRank() const {
    Player trial;
    trial.CopyLevel(*this);
    uint64_t dollars = 0;
    for (int cost = trial.Cost(); cost > 0 && trial.LevelUp(); cost = trial.Cost()) dollars += uint64_t(cost);
    // The largest value stands for no price: the trial stopped before a rank-up was due, or the
    // player is already at the highest rank.
    return trial.IsNeedRankUp() && !IsMaxLv() ? dollars : std::numeric_limits<uint64_t>::max();
}

int Player::OverallAtNextRank() const { return stat.Overall(RiseAtNextRank()); }

int Player::RiseAtNextRank() const {
    // Ten rank levels make a rank, so for rank 2 this is the row of rank level 20. Its rise is
    // capped by the room left in all ratings together.
    const auto last = PlayerRankTable::Get(10 * Rank());
    int room = 0;
    for (int rating = 1; rating <= 10; rating++) room += std::max(0, StatMax(rating) - Stat(rating));
    return last ? std::min(last->RISE, room) : 0;
}

// A span of 3 seasons begun in season 10 leaves 1 in season 12. Adding as double keeps the sum
// from overflowing an int.
int Player::SeasonAvailable() const { return Whole(double(stat.SEASON) + seasonBegin - League.season); }

float Player::ConditionRate() const {
    switch (condition) {
        case PlayerCondition::Fatigue:
            return 0.9f;
        case PlayerCondition::Injury:
            return 0.8f;
        case PlayerCondition::Tutorial_Weak:
            return 0.95f;
        default:
            return 1;
    }
}

int Player::StatMax(int rating) const {
    return rating >= 1 && rating <= 10 ? stat.STAT[size_t(rating)] + stat.STAT_MAX[size_t(rating)] : 0;
}

bool Player::IsStatAllMax() const {
    for (int rating = 1; rating <= 10; rating++) {
        if (!IsStatMax(rating)) return false;
    }
    return true;
}

int Player::DeckId() const { return IsMainTeam() ? 1 : IsSubTeam() ? 2 : 0; }
int Player::GetMainTeamIndex() const { return SlotOf(itemId, Deck.main); }
int Player::GetSubTeamIndex() const { return SlotOf(itemId, Deck.sub); }

bool Player::LevelUp() {
    if (!levelTable || !rankTable || IsNeedRankUp()) return false;
    // Uses the row of the level being left, so it must come before the table is replaced.
    exp = Sum(exp, levelTable->LEVEL_EXP);
    levelTable = PlayerLevelTable::Get(++levelHidden);
    const auto next = PlayerRankTable::Get(rankLv + 1);
    // Moves on only within the same rank, paying the step from the experience. At the border to
    // the next rank rankLv stays, and while the rank-up is due further calls return false.
    if (IsNeedRankUp() && next && next->RANK == rankTable->RANK) {
        exp -= rankTable->RANK_LV_STACK;
        rankLv++;
        rankTable = next;
    }
    return true;
}

void Player::CopyLevel(const Player& other) {
    // The scratch player in PriceOfNextRank never loads its base values, so the grade has to be
    // copied along with the levels.
    stat.GRADE = other.stat.GRADE;
    UpdateLevelUp(other.exp, other.levelHidden, other.rankLv);
}

void Player::IncreaseTraining(int rating) {
    if (rating < 1 || rating > 10) return;
    for (Ratings* ratings : {&training, &statIncrement})
        (*ratings)[size_t(rating)] = Sum((*ratings)[size_t(rating)], 1);
}

void Player::UpdateLevelUp(int newExp, int newLevelHidden, int newRankLv) {
    exp = newExp;
    levelHidden = newLevelHidden;
    rankLv = newRankLv;
    FindTables();
}

void Player::UpdateRankUp(int newExp, int newLevelHidden, int newRankLv, const std::vector<int>& stats,
                          const std::vector<int>& statIndex) {
    for (size_t n = 0; n < std::min(stats.size(), statIndex.size()); n++) {
        // The values replace the old increments rather than add to them: stats 7 and 4 with
        // indexes 2 and 9 set rating 2 to 7 and rating 9 to 4. Surplus entries of the longer list
        // are ignored.
        if (statIndex[n] >= 1 && statIndex[n] <= 10) statIncrement[size_t(statIndex[n])] = stats[n];
    }
    UpdateLevelUp(newExp, newLevelHidden, newRankLv);
}

void Player::InitStats(const std::vector<int>& stats) {
    statIncrement = {};
    // Shifted by one to skip index 0; a list shorter than ten leaves the remaining ratings at
    // zero.
    std::copy_n(stats.begin(), std::min<size_t>(stats.size(), 10), statIncrement.begin() + 1);
}

}  // namespace VX::Data
