#include "game/records/PlayerRecord.h"

#include "game/core/Chance.h"
#include "game/records/League.h"
#include "game/records/MatchTables.h"
#include "game/records/Player.h"

using VX::Data::League;

int Percent(int made, int attempted) {
    return attempted <= 0 ? 0 : VX::Data::Whole(std::floor(float(made) / float(attempted) * 100));
}

std::vector<FormatValue> PlayerInstantRecord::GetList() const {
    const auto cells = FormatValues(PTS, FGA, FGM, FGP(), TPA, TPM, TPP(), REB, AST, FTA, FTM, FTP(), DEF);
    return {cells.begin(), cells.end()};
}

std::string PlayerRecord::Key(std::string_view name) const { return Format("Player{0}_{1}", player.stat.ID, name); }
std::string PlayerRecord::SeasonKey(std::string_view name) const {
    return Format("{0}_S{1}", Key(name), League.season);
}

void PlayerRecord::UpdateStat() {
    Game() += 1;
    Game_S() += 1;
    if (LastSeason() < League.season) {
        LastSeason() = League.season;
        Season() += 1;
    }
    PlayerInstantRecord& match = player.instantRecord;
    if (const auto assists = AssistTable::Get(player.stat.POSTION); assists && match.AST >= 1) {
        match.AST = VX::Data::Whole(std::nearbyint(RandomPick(assists->NUM) * float(match.AST)));
    }
    const auto add = [](auto career, auto season, auto more) {
        career += more;
        season += more;
    };
    add(PTS(), PTS_S(), match.PTS);
    add(FGA(), FGA_S(), match.FGA);
    add(FGM(), FGM_S(), match.FGM);
    add(TPA(), TPA_S(), match.TPA);
    add(TPM(), TPM_S(), match.TPM);
    add(REB(), REB_S(), match.REB);
    add(AST(), AST_S(), match.AST);
    add(FTA(), FTA_S(), match.FTA);
    add(FTM(), FTM_S(), match.FTM);
}

void PlayerRecord::Delete() {
    constexpr std::array both = {"PTS", "FGA", "FGM", "TPA", "TPM", "REB", "AST", "FTA", "FTM", "Game"};
    constexpr std::array career = {"Season", "LastSeason", "Regular",         "PlayOff",
                                   "Pickup", "BestDef",    "BestScorePlayer", "Best3P"};
    constexpr int longestCareer = 1000;  // seasons; only a broken reply tells of more
    const int64_t first = std::max<int64_t>(player.seasonBegin, int64_t(League.season) - longestCareer);
    for (const char* name : both) {
        Preferences::Delete(Key(name));
        for (int64_t season = first; season <= League.season; season++) {
            Preferences::Delete(Format("{0}_S{1}", Key(name), season));
        }
    }
    for (const char* name : career) Preferences::Delete(Key(name));
}
