#pragma once

#include "game/core/Format.h"
#include "game/core/Stored.h"
#include "game/records/Record.h"

namespace VX::Data {
class Player;
}

/// Of a hundred attempts; 0 without any.
int Percent(int made, int attempted);

/// What a player does in a match.
struct PlayerInstantRecord {
    int PTS = 0, FGA = 0, FGM = 0, TPA = 0, TPM = 0;
    float REB = 0;  // a rebound can be shared
    int AST = 0, FTA = 0, FTM = 0;
    int DEF = 0;  // duels won

    void Clear() { *this = {}; }
    int FGP() const { return Percent(FGM, FGA); }
    int TPP() const { return Percent(TPM, TPA); }
    int FTP() const { return Percent(FTM, FTA); }
    /// The cells of the result's table.
    std::vector<FormatValue> GetList() const;
};

/// What he has done in his career and in this season. It stands in the preferences under the number of his card, so a
/// card that comes back finds it again, and all of it is as lasting as they are.
struct PlayerRecord {
    explicit PlayerRecord(VX::Data::Player& player) : player(player) {}

    /// Adds the match that has just ended.
    void UpdateStat();
    /// When he leaves the club.
    void Delete();

    Stored<int> PTS() const { return Career("PTS"); }
    Stored<int> FGA() const { return Career("FGA"); }
    Stored<int> FGM() const { return Career("FGM"); }
    Stored<int> TPA() const { return Career("TPA"); }
    Stored<int> TPM() const { return Career("TPM"); }
    Stored<float> REB() const { return Career<float>("REB"); }
    Stored<int> AST() const { return Career("AST"); }
    Stored<int> FTA() const { return Career("FTA"); }
    Stored<int> FTM() const { return Career("FTM"); }
    int FGP() const { return Percent(FGM(), FGA()); }
    int TPP() const { return Percent(TPM(), TPA()); }
    int FTP() const { return Percent(FTM(), FTA()); }

    /// Matches, seasons with at least one, and the last of these.
    Stored<int> Game() const { return Career("Game"); }
    Stored<int> Season() const { return Career("Season"); }
    Stored<int> LastSeason() const { return Career("LastSeason"); }
    Stored<int> Regular() const { return Career("Regular"); }
    Stored<int> PlayOff() const { return Career("PlayOff"); }
    Stored<int> Pickup() const { return Career("Pickup"); }
    /// Seasons in which he was the best.
    Stored<int> BestScorePlayer() const { return Career("BestScorePlayer"); }
    Stored<int> Best3P() const { return Career("Best3P"); }
    Stored<int> BestDef() const { return Career("BestDef"); }

    Stored<int> PTS_S() const { return ThisSeason("PTS"); }
    Stored<int> FGA_S() const { return ThisSeason("FGA"); }
    Stored<int> FGM_S() const { return ThisSeason("FGM"); }
    Stored<int> TPA_S() const { return ThisSeason("TPA"); }
    Stored<int> TPM_S() const { return ThisSeason("TPM"); }
    Stored<float> REB_S() const { return ThisSeason<float>("REB"); }
    Stored<int> AST_S() const { return ThisSeason("AST"); }
    Stored<int> FTA_S() const { return ThisSeason("FTA"); }
    Stored<int> FTM_S() const { return ThisSeason("FTM"); }
    Stored<int> Game_S() const { return ThisSeason("Game"); }
    int FGP_S() const { return Percent(FGM_S(), FGA_S()); }
    int TPP_S() const { return Percent(TPM_S(), TPA_S()); }
    int FTP_S() const { return Percent(FTM_S(), FTA_S()); }

private:
    std::string Key(std::string_view name) const;
    std::string SeasonKey(std::string_view name) const;
    template <class T = int>
    Stored<T> Career(std::string_view name) const {
        return Stored<T>(Key(name));
    }
    template <class T = int>
    Stored<T> ThisSeason(std::string_view name) const {
        return Stored<T>(SeasonKey(name));
    }

    VX::Data::Player& player;
};

/// The career of one who has retired as a legend.
struct PlayerRecordLegend {
    int PTS = 0, FGA = 0, FGM = 0, TPA = 0, TPM = 0;
    float REB = 0;
    int AST = 0, FTA = 0, FTM = 0, Season = 0, Game = 0, Regular = 0, PlayOff = 0, Pickup = 0;
    int BestScorePlayer = 0, Best3P = 0, BestDef = 0;

    int FGP() const { return Percent(FGM, FGA); }
    int TPP() const { return Percent(TPM, TPA); }
    int FTP() const { return Percent(FTM, FTA); }
};
