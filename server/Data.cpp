/*
 * Fills the one Data object that the server reads through the constant reference data, so LoadData
 * must run before other code looks into it. The server's own values come from one file for each
 * field in Data's FIELDS. Players, tactics and the other client tables are then read from the
 * second folder, where numbered columns become arrays.
 */
#include "server/Data.h"

namespace {

Data loaded;

Json ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    const Json json = Json::Parse({std::istreambuf_iterator<char>(file), {}});
    if (!json) throw std::runtime_error("no JSON in " + path.string());
    return json;
}

/// seasonRewards stands in season-rewards.json.
std::string FileName(std::string_view field) {
    std::string name;
    for (const char c : field) {
        if (std::isupper(c)) name += '-';
        name += char(std::tolower(c));
    }
    return name + ".json";
}

template <size_t count>
void ReadColumns(const Json& row, std::string_view before, std::string_view after, std::array<int, count>& columns) {
    for (size_t n = 0; n < count; ++n) {
        // Columns count from 1 and the array from 0: with STAT_ and _MAX, columns[0] comes from
        // STAT_1_MAX.
        columns[n] = row[std::string(before) + std::to_string(n + 1) + std::string(after)].Int();
    }
}

}  // namespace

const Data& data = loaded;

void LoadData(const std::filesystem::path& own, const std::filesystem::path& tables) {
    // The tables below are appended row by row, so a second load without this reset would double
    // them.
    loaded = {};
    EachField(loaded, [&](std::string_view name, auto& field) { ReadJson(ReadFile(own / FileName(name)), field); });

    const auto table = [&](const char* name) { return ReadFile(tables / (std::string(name) + ".json"))["data"]; };
    ReadJson(table("PlayerRank"), loaded.playerRanks);
    ReadJson(table("TacticsOffenseTable"), loaded.offences);
    ReadJson(table("TacticsDefenseTable"), loaded.defences);
    for (const Json& row : table("TeamUniform")) loaded.hues.push_back(row["COLOR_TYPE"].Int());
    for (const Json& row : table("Player")) {
        PlayerRow& player = loaded.players.emplace_back();
        ReadJson(row, player);
        ReadColumns(row, "STAT_", "", player.stat);
        ReadColumns(row, "STAT_", "_MAX", player.room);
    }
    for (const Json& row : table("PlayerLevel")) {
        PlayerLevelRow& level = loaded.playerLevels.emplace_back();
        ReadJson(row, level);
        ReadColumns(row, "COST_", "", level.cost);
        ReadColumns(row, "INCOME_", "", level.income);
    }
    for (const char* name : {"PlayerSelect1", "PlayerSelect2", "PlayerSelect3", "PlayerSelect4"}) {
        size_t pick = 0;
        auto& cards = loaded.picks.emplace_back();
        // Each row is one pick with its four cards; a fifth row makes at throw.
        for (const Json& row : table(name)) ReadColumns(row, "P_", "", cards.at(pick++));
    }
}
