/*
 * Fills `kuJsonTable` with the texts and game tables, each under the name by which it is looked up
 * later, and then loads the match tables.
 */
#include "game/onboarding/Tables.h"

#include "game/core/kuJsonTable.h"
#include "game/match/Simulation.h"

void LoadTables() {
    for (const char* name : {"Main", "Tuto", "Team", "Built", "Shop", "Rank", "Mission", "Attend", "Skill", "TeamName",
                             "PlayerName", "Account", "OS_error", "Common"}) {
        const std::string table = std::string(name) + "_Lang";
        kuJsonTable::loadFromFile("LanguageTable/" + table, table, "NAME");
    }
    // This file's name differs from its table's: lookups must use Setting_Lang.
    kuJsonTable::loadFromFile("LanguageTable/Option_Lang", "Setting_Lang", "NAME");

    constexpr std::pair<const char*, const char*> tables[] = {
        {"Lang", "NAME"},          {"Team", "team"},          {"MyTeam", "team"},       {"PlayerSelect1", "PICK"},
        {"PlayerSelect2", "PICK"}, {"PlayerSelect3", "PICK"}, {"PlayerSelect4", "PICK"}};
    for (const auto& [name, key] : tables) kuJsonTable::loadFromFile(std::string("9_Table/") + name, name, key);
    LoadMatchTables();
}

// Splits at the first dot: Main_Lang.LOADING means LOADING in Main_Lang. Without a dot, the whole
// key serves as both.
std::string TextForScreen(const std::string& key) {
    const size_t dot = key.find('.');
    return kuJsonTable::getLocalData(key.substr(0, dot), key.substr(dot + 1));
}
