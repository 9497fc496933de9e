#pragma once

#include "game/core/Stored.h"
#include "game/records/Record.h"

namespace VX::Data {
class Player;
}

/// Says how many of a hundred attempts succeed; 0 without any.
int Percent(int made, int attempted);

/// A player's figures in a match, or their sums over several matches.
struct PlayerInstantRecord {
    int PTS = 0, FGA = 0, FGM = 0, TPA = 0, TPM = 0;
    float REB = 0;  // a rebound can be shared
    int AST = 0, FTA = 0, FTM = 0;
    int DEF = 0;             // duels won, blocks and steals
    bool hasMissed = false;  // whether his last shot missed

    void Clear() { *this = {}; }
};

/// A line of the box score. Its heading is "RECORD_NAME_001" and so on; saved matches and careers know its figure by
/// `name`. `GameResultStat.xml` has a row for each, and a `Sum` for both clubs.
struct BoxScoreLine {
    const char* name;
    std::variant<int PlayerInstantRecord::*, float PlayerInstantRecord::*> figure;
    int PlayerInstantRecord::*attempts = nullptr;  // if set, the line shows the figure as a percentage of these
    bool honoured = false;                         // the best players in this figure are named
    bool inCareer = true;

    float Figure(const PlayerInstantRecord& record) const;
    /// The figure, or how many percent it is.
    float Value(const PlayerInstantRecord& record) const;
};

inline constexpr BoxScoreLine boxScore[] = {
    {.name = "PTS", .figure = &PlayerInstantRecord::PTS, .honoured = true},
    {.name = "FGA", .figure = &PlayerInstantRecord::FGA},
    {.name = "FGM", .figure = &PlayerInstantRecord::FGM},
    {.name = "FGP", .figure = &PlayerInstantRecord::FGM, .attempts = &PlayerInstantRecord::FGA, .honoured = true},
    {.name = "TPA", .figure = &PlayerInstantRecord::TPA},
    {.name = "TPM", .figure = &PlayerInstantRecord::TPM},
    {.name = "TPP", .figure = &PlayerInstantRecord::TPM, .attempts = &PlayerInstantRecord::TPA},
    {.name = "REB", .figure = &PlayerInstantRecord::REB, .honoured = true},
    {.name = "AST", .figure = &PlayerInstantRecord::AST, .honoured = true},
    {.name = "FTA", .figure = &PlayerInstantRecord::FTA},
    {.name = "FTM", .figure = &PlayerInstantRecord::FTM},
    {.name = "FTP", .figure = &PlayerInstantRecord::FTM, .attempts = &PlayerInstantRecord::FTA},
    {.name = "DEF", .figure = &PlayerInstantRecord::DEF, .honoured = true, .inCareer = false}};

/// Calls `use` with each line that isn't a percentage, and with the member of its figure.
template <class Use>
void ForEachFigure(Use use) {
    for (const BoxScoreLine& line : boxScore) {
        if (!line.attempts) std::visit([&](auto figure) { use(line, figure); }, line.figure);
    }
}
/// Visits only the figures that a career keeps.
template <class Use>
void ForEachCareerFigure(Use use) {
    ForEachFigure([&](const BoxScoreLine& line, auto figure) {
        if (line.inCareer) use(line, figure);
    });
}

/// A player's figures in his career and in this season. They are kept in the preferences of this device, under the
/// number of his card.
struct PlayerRecord {
    explicit PlayerRecord(VX::Data::Player& player) : player(player) {}

    /// Adds the match that has just ended.
    void UpdateStat();
    /// Is called when he leaves the club.
    void Delete();

    /// The sums of all his matches, and of those of this season.
    PlayerInstantRecord Career() const { return Sums(&PlayerRecord::Key); }
    PlayerInstantRecord ThisSeason() const { return Sums(&PlayerRecord::SeasonKey); }

    /// Matches in his career and in this season, the number of seasons with a match, and the last of them.
    Stored<int> Game() const { return Count("Game"); }
    Stored<int> Game_S() const { return Stored<int>(SeasonKey("Game")); }
    Stored<int> Season() const { return Count("Season"); }
    Stored<int> LastSeason() const { return Count("LastSeason"); }
    Stored<int> Regular() const { return Count("Regular"); }
    Stored<int> PlayOff() const { return Count("PlayOff"); }
    Stored<int> Pickup() const { return Count("Pickup"); }
    /// Seasons in which he was the best scorer, the best from three, and so on.
    Stored<int> BestScorePlayer() const { return Count("BestScorePlayer"); }
    Stored<int> Best3P() const { return Count("Best3P"); }
    Stored<int> BestDef() const { return Count("BestDef"); }

private:
    std::string Key(std::string_view name) const;
    std::string SeasonKey(std::string_view name) const;
    Stored<int> Count(std::string_view name) const { return Stored<int>(Key(name)); }
    PlayerInstantRecord Sums(std::string (PlayerRecord::*key)(std::string_view) const) const;

    VX::Data::Player& player;
};

/// The career of a player who has retired as a legend.
struct PlayerRecordLegend : PlayerInstantRecord {
    int Season = 0, Game = 0, Regular = 0, PlayOff = 0, Pickup = 0;
    int BestScorePlayer = 0, Best3P = 0, BestDef = 0;
};
