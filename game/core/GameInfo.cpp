/*
 * Holds the state of the current match in static fields, which the first GameInfo found resets
 * when it is created, and writes large numbers in short form.
 */
#include "game/core/GameInfo.h"

#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "game/core/FigureSigns.h"
#include "game/core/GameProperty.h"
#include "game/core/StageGame.h"

GameState GameInfo::state = GameState::Ready;
int GameInfo::gameType = GameType::NA;
PlayOffState GameInfo::playoffState = PlayOffState::NA;

void GameInfo::Created() {
    if (Find<GameInfo>() != this) return;  // a minigame's scene stands beside the lobby's, whose match goes on
    state = GameState::Ready;
    gameType = GameType::NA;
    playoffState = PlayOffState::NA;
    StageGame::BeginScene();
}

GameProperty* GameInfo::Property() {
    // Static, so that the string is built once and not at each call.
    static const std::string path = "0_GameProperty/GameProperty";  // asked for in each frame
    return Properties<GameProperty>(path);
}

std::string GameInfo::NumberToUnitString(uint64_t number, int decimalCount) {
    constexpr std::string_view units[] = {"", "K", "M", "B", "T", "Q", "QT"};
    const std::string digits = std::to_string(number);
    // 12345 has 5 digits, so group is 1 and whole 2: "12", then "34", then K. The largest uint64_t
    // has 20 digits and reaches group 6, the last unit.
    const size_t group = (digits.size() - 1) / 3, whole = digits.size() - 3 * group;
    std::string text = digits.substr(0, whole);
    if (group > 0 && decimalCount > 0) {
        std::string part = digits.substr(whole, size_t(decimalCount));
        // 1500 with two decimals becomes 1.5K, and 1000 loses its part altogether and becomes 1K.
        part.erase(part.find_last_not_of('0') + 1);
        if (!part.empty()) text += figureSigns.decimal + part;
    }
    return text.append(units[group]);
}

uint64_t GameInfo::Pow(uint64_t number, int power) {
    uint64_t result = number;
    for (int times = 1; times < power; times++) result *= number;
    return result;
}
