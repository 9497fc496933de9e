/// What the whole game needs and the server doesn't know: which match is on, the tuning values, and how large numbers
/// are written.
#pragma once

#include "engine/core/Object.h"
#include "game/core/Protocol.h"

class GameProperty;

enum class GameState { Ready, Playing, Pause, GameOver, GameClear };
enum class PlayOffState { NA = -1, Lineup, Ready, Play, Done };

/// One stands in each scene that knows matches.
class GameInfo : public Component {
public:
    // These start afresh with the scene.
    static GameState state;
    static int gameType;  // a GameType
    static PlayOffState playoffState;
    static bool IsPlaying() { return state == GameState::Playing; }
    static bool IsGameOver() { return state == GameState::GameOver; }

    /// The tuning values; none when their file is missing.
    static GameProperty* Property();
    /// Notes that something of the game was used. AnalyticsManager sets it.
    static inline std::function<void(const std::string& name)> LogEvent = [](const std::string&) {};

    /// Writes "12.34K": cut, never rounded.
    static std::string NumberToUnitString(uint64_t number, int decimalCount);
    /// Returns the number itself for powers below 2. A result that is too large wraps round.
    static uint64_t Pow(uint64_t number, int power);

private:
    void Created() override;

    NAMES(GameInfo)
};
