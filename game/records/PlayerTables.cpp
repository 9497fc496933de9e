/*
 * Fills the two tables of growth from their rows; each Load has to run before its Get, which
 * searches the list that Load has filled.
 */
#include "game/records/PlayerTables.h"

#include "game/records/Tables.h"

PlayerLevelTable::PlayerLevelTable(int, const Json& row) {
    row.ReadMember("LEVEL_HIDEN", LEVEL_HIDEN);
    row.ReadMember("LEVEL_EXP", LEVEL_EXP);
    for (size_t grade = 0; grade < COST.size(); grade++) {
        // Grades count from 1 but places from 0, so COST[0] comes from COST_1; ByGrade takes the 1
        // off again.
        row.ReadMember("COST_" + std::to_string(grade + 1), COST[grade]);
        row.ReadMember("INCOME_" + std::to_string(grade + 1), INCOME[grade]);
    }
}

void PlayerLevelTable::Load() { list = LoadRows<PlayerLevelTable>("PlayerLevel", "LEVEL_HIDEN"); }

std::shared_ptr<PlayerLevelTable> PlayerLevelTable::Get(int levelHidden) {
    return VX::Data::Find(list, &PlayerLevelTable::LEVEL_HIDEN, levelHidden);
}

PlayerRankTable::PlayerRankTable(int rankLv, const Json& row) : RANK_LV(rankLv) {
    row.ReadMember("RANK_ID", RANK);
    row.ReadMember("RANK_LV_STACK", RANK_LV_STACK);
    row.ReadMember("RISE", RISE);
}

void PlayerRankTable::Load() { list = LoadRows<PlayerRankTable>("PlayerRank", "RANK_LV"); }
std::shared_ptr<PlayerRankTable> PlayerRankTable::Get(int rankLv) {
    return VX::Data::Find(list, &PlayerRankTable::RANK_LV, rankLv);
}
