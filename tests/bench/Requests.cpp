#include <fstream>

#include "engine/json/JsonBuilder.h"
#include "game/api/Account.h"
#include "game/core/kuJsonTable.h"
#include "game/records/PlayerTables.h"
#include "game/records/Tactics.h"
#include "tests/bench/Bench.h"

/// What the server has told a club with a full house after its first week.
static Budget login{"the login reply of a full club, copied into the records", 5, "ms", [] {
                        kuJsonTable::loadFromFile("9_Table/Player", "Player", "ID");
                        TacticsOffense::Load();
                        TacticsDefense::Load();
                        PlayerLevelTable::Load();
                        PlayerRankTable::Load();
                        std::ifstream file("tests/game/records/replies.json");
                        const Json replies = Json::Parse(std::string(std::istreambuf_iterator(file), {}));
                        const std::string reply = JsonBuilder(replies["/account/info"]).Text();
                        return Milliseconds(100, [&] { VX::Http::AccountRes::GetInfo(Json::Parse(reply)); });
                    }};
