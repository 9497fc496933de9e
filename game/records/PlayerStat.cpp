/*
 * Reads a player's card from the table and works out his ratings, shot chances and retirement
 * value. Load fills the fields; Stat adds the points that the owner in `player` has gained, and
 * Overall and InitStats build on it. ShotRate reads only `match`, so InitStats has to run after
 * Load and again when growth or condition changes, or the chances are those of an earlier state.
 */
#include "game/records/PlayerStat.h"

#include "game/core/kuJsonTable.h"
#include "game/records/PlayerList.h"
#include "game/records/Tactics.h"

using VX::Data::Sum;
using VX::Data::Whole;

namespace {

// Ties each column to its field, so another int column needs only a row here and no change in
// Load.
constexpr struct {
    const char* column;
    int PlayerStat::*field;
} columns[] = {
    {"SEASON", &PlayerStat::SEASON},
    {"GRADE", &PlayerStat::GRADE},
    {"POSTION", &PlayerStat::POSTION},
    {"POSTION_DETAIL", &PlayerStat::POSTION_DETAIL},
    {"OVERALL", &PlayerStat::OVERALL},
    {"S_SKILL", &PlayerStat::S_SKILL},
    {"S_SKILL_COOL", &PlayerStat::S_SKILL_COOL},
    {"STAMINA", &PlayerStat::STAMINA},
    {"GEM_RETIRE", &PlayerStat::GEM_RETIRE},
    {"DOLLAR_RETIRE", &PlayerStat::DOLLAR_RETIRE},
    {"PRICE", &PlayerStat::PRICE},
    {"BACK_NUM", &PlayerStat::BACK_NUM},
    {"TYPE_HEIGHT", &PlayerStat::TYPE_HEIGHT},
    {"TYPE_WEIGHT", &PlayerStat::TYPE_WEIGHT},
    {"TYPE_RACE", &PlayerStat::TYPE_RACE},
    {"TYPE_SKIN", &PlayerStat::TYPE_SKIN},
    {"TYPE_HEAD", &PlayerStat::TYPE_HEAD},
    {"TYPE_FACE", &PlayerStat::TYPE_FACE},
    {"TYPE_MOUSE", &PlayerStat::TYPE_MOUSE},
    {"TYPE_HAIR", &PlayerStat::TYPE_HAIR},
    {"TYPE_BEARD", &PlayerStat::TYPE_BEARD},
    {"TYPE_GLASS", &PlayerStat::TYPE_GLASS},
    {"TYPE_TAKEOFF", &PlayerStat::TYPE_TAKEOFF},
    {"TYPE_LEFT_ARM", &PlayerStat::TYPE_LEFT_ARM},
    {"TYPE_RIGHT_ARM", &PlayerStat::TYPE_RIGHT_ARM},
    {"TYPE_LEFT_LEG", &PlayerStat::TYPE_LEFT_LEG},
    {"TYPE_RIGHT_LEG", &PlayerStat::TYPE_RIGHT_LEG},
    {"TYPE_SHOES", &PlayerStat::TYPE_SHOES},
};

/// The value of a player who leaves: each rank above the first adds the part `perRank`.
int Retirement(const VX::Data::Player* player, double perRank, int value) {
    // With `perRank` 0.5, rank 3 and a value of 100 this gives (0.5 * 2 + 1) * 100 = 200; rank 1
    // gives the plain value. A card without an owner has no rank and gives 0.
    return player ? Whole((perRank * (player->Rank() - 1) + 1) * value) : 0;
}

}  // namespace

void PlayerStat::Load(int id) {
    ID = id;
    const Json row = kuJsonTable::getRow("Player", id);
    for (const auto& [column, field] : columns) this->*field = row[column].Int();
    HEIGHT = row["HEIGHT"].Text();
    WEIGHT = row["WEIGHT"].Text();
    // Starts at 1 because place 0 has no rating; rating 3 comes from STAT_3 and STAT_3_MAX.
    for (size_t rating = 1; rating < STAT.size(); rating++) {
        const std::string column = "STAT_" + std::to_string(rating);
        STAT[rating] = row[column].Int();
        STAT_MAX[rating] = row[column + "_MAX"].Int();
    }
}

void PlayerStat::InitStats() {
    const float rate = player ? player->ConditionRate() : 1;
    for (int rating = 1; rating <= 10; rating++) match[size_t(rating)] = Whole(rate * float(Stat(rating)));
}

int PlayerStat::Stat(int rating) const {
    if (rating < 1 || rating > 10) return 0;
    return Sum(STAT[size_t(rating)], player ? player->statIncrement[size_t(rating)] : 0);
}

int PlayerStat::Overall(int more) const {
    double sum = more;
    for (int rating = 1; rating <= 10; rating++) sum += Stat(rating);
    // Halves go to the even number: a sum of 705 is 70.5, becomes 70 and shows as 75, while 715
    // becomes 72 and shows as 77.
    return Whole(std::nearbyint(double(float(sum) / 10)) + 5);
}

int PlayerStat::Best() const { return int(std::ranges::max_element(STAT) - STAT.begin()); }
int PlayerStat::BestShot() const { return Stat(Stat_3Point) > Stat(Stat_PaintZoneShot) ? 3 : 2; }

float PlayerStat::ShotRate(int pointType) const {
    constexpr const char* tables[] = {"Shot3Point", "Shot2Point", "ShotPaintZone", "ShotFreeThrow"};
    if (pointType < PointType::ThreePoint || pointType > PointType::FreeThrow) return 0;
    // One number picks the table and, one higher, the rating, so both must keep the same order.
    // The table counts in thousandths: 450 gives 0.45.
    return float(kuJsonTable::getInt(tables[pointType], match[size_t(pointType) + 1], "POS_MAX", 0)) / 1000;
}

std::string PlayerStat::NAME() const {
    return kuJsonTable::AsName(kuJsonTable::getLocalData("PlayerName_Lang", Format("PLAYER_{0:D3}", ID)));
}

std::string PlayerStat::SkillName() const {
    return S_SKILL > 0 ? kuJsonTable::getLocalData("Skill_Lang", Format("SK_NAME_{0:D3}", S_SKILL)) : "";
}
std::string PlayerStat::SkillDesc() const {
    return S_SKILL > 0 ? kuJsonTable::getLocalData("Skill_Lang", Format("SK_DES_{0:D3}", S_SKILL)) : "";
}

std::string PlayerStat::PositionDetail() const {
    constexpr const char* positions[] = {"", "C", "C-F", "F-C", "F", "F-G", "G-F", "G"};
    // A number outside 1 to 7 falls back to place 0, so the array isn't overrun.
    return positions[POSTION_DETAIL >= 1 && POSTION_DETAIL <= 7 ? POSTION_DETAIL : 0];
}

int PlayerStat::GemRetire() const { return Retirement(player, VX::Data::PlayerList.retireRankP, GEM_RETIRE); }
int PlayerStat::DollarRetire() const {
    return Retirement(player, VX::Data::PlayerList.retireRankP_Dollar, DOLLAR_RETIRE);
}
