/*
 * Loads the figures that tune a match and finds their rows by key. The first three tables work
 * alike: Load fills a shared list, the constructor reads the columns of one row, and Get searches
 * the list by its key. Load therefore has to run before Get can find a row. PlayerSelectBench
 * reads a single row into a grid, and TeamUniform loads its table when it is first asked.
 */
#include "game/records/MatchTables.h"

#include "game/records/Tables.h"

using VX::Data::Find;

LeaguePosetion::LeaguePosetion(int league, const Json& row) : LEAGUE(league) {
    row.ReadMember("POSE_MIN", POSE_MIN);
    row.ReadMember("POSE_MAX", POSE_MAX);
    row.ReadMember("TO_MIN", TO_MIN);
    row.ReadMember("TO_MAX", TO_MAX);
}
void LeaguePosetion::Load() { list = LoadRows<LeaguePosetion>("LeaguePosetion", "LEAGUE"); }
std::shared_ptr<LeaguePosetion> LeaguePosetion::Get(int league) { return Find(list, &LeaguePosetion::LEAGUE, league); }

ReboundTable::ReboundTable(int player, const Json& row) : PLAYER(player) {
    row.ReadMember("POINT_O_REB_MIN", POINT_O_REB_MIN);
    row.ReadMember("POINT_O_REB_MAX", POINT_O_REB_MAX);
    row.ReadMember("POINT_D_REB_MIN", POINT_D_REB_MIN);
    row.ReadMember("POINT_D_REB_MAX", POINT_D_REB_MAX);
}
void ReboundTable::Load() { list = LoadRows<ReboundTable>("ReboundTable", "PLAYER"); }
std::shared_ptr<ReboundTable> ReboundTable::Get(int player) { return Find(list, &ReboundTable::PLAYER, player); }

AssistTable::AssistTable(int position, const Json& row) : POSITION(position) {
    // Columns count from 1 and the array from 0: NUM_1 goes to NUM[0].
    for (size_t n = 0; n < NUM.size(); n++) row.ReadMember("NUM_" + std::to_string(n + 1), NUM[n]);
}
void AssistTable::Load() { list = LoadRows<AssistTable>("AssistTable", "POSITION"); }
std::shared_ptr<AssistTable> AssistTable::Get(int position) { return Find(list, &AssistTable::POSITION, position); }

void PlayerSelectBench::Load() {
    // The column P1_TYPE_1 serves as the key, and the lookups below ask for key 1.
    kuJsonTable::loadFromFile("9_Table/BenchSelect", "BenchSelect", "P1_TYPE_1");
    // TYPE[2][1], for example, comes from P3_TYPE_2.
    for (int place = 0; place < 5; place++)
        for (int type = 0; type < 2; type++)
            TYPE[place][type] = kuJsonTable::getInt("BenchSelect", 1, Format("P{0}_TYPE_{1}", place + 1, type + 1), 0);
    TYPE[0][0] = 1;  // by which the row is found
}

int TeamUniform::ColorType(int emblem) {
    // Loads once; while the table is empty, each call tries again.
    if (kuJsonTable::getTableSize("TeamUniform") == 0)
        kuJsonTable::loadFromFile("9_Table/TeamUniform", "TeamUniform", "ID");
    return kuJsonTable::getInt("TeamUniform", emblem, "COLOR_TYPE", 0);
}
