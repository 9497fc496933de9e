/*
 * Keeps a player's figures in the preferences, under keys built from the number of his card, so
 * Players with the same card share one record. UpdateStat adds the finished match to career and
 * season, Sums reads either back, and Delete has to cover the keys that are written.
 */
#include "game/records/PlayerRecord.h"

#include "game/core/Chance.h"
#include "game/core/Format.h"
#include "game/records/League.h"
#include "game/records/MatchTables.h"
#include "game/records/Player.h"

using VX::Data::League;

int Percent(int made, int attempted) {
    // Rounds down, so 2 of 3 give 66. Without the casts the division of ints would give 0.
    return attempted <= 0 ? 0 : VX::Data::Whole(std::floor(float(made) / float(attempted) * 100));
}

float BoxScoreLine::Figure(const PlayerInstantRecord& record) const {
    return std::visit([&](auto member) { return float(record.*member); }, figure);
}

float BoxScoreLine::Value(const PlayerInstantRecord& record) const {
    return attempts ? float(Percent(int(Figure(record)), record.*attempts)) : Figure(record);
}

std::string PlayerRecord::Key(std::string_view name) const { return Format("Player{0}_{1}", player.stat.ID, name); }
std::string PlayerRecord::SeasonKey(std::string_view name) const {
    return Format("{0}_S{1}", Key(name), League.season);
}

void PlayerRecord::UpdateStat() {
    Game() += 1;
    Game_S() += 1;
    // Counts a season once, at his first match in it: with LastSeason at 2 and the season at 3,
    // this match adds one and the next none.
    if (LastSeason() < League.season) {
        LastSeason() = League.season;
        Season() += 1;
    }
    PlayerInstantRecord& match = player.instantRecord;
    if (const auto assists = AssistTable::Get(player.stat.POSTION); assists && match.AST >= 1) {
        // The match itself is changed, so UpdateStat may run only once for each match; a second
        // call would scale the assists and add everything again.
        match.AST = VX::Data::Whole(std::nearbyint(RandomPick(assists->NUM) * float(match.AST)));
    }
    ForEachCareerFigure([&]<class Number>(const BoxScoreLine& line, Number PlayerInstantRecord::*figure) {
        Stored<Number>(Key(line.name)) += match.*figure;
        Stored<Number>(SeasonKey(line.name)) += match.*figure;
    });
}

PlayerInstantRecord PlayerRecord::Sums(std::string (PlayerRecord::*key)(std::string_view) const) const {
    PlayerInstantRecord sums;
    ForEachCareerFigure([&]<class Number>(const BoxScoreLine& line, Number PlayerInstantRecord::*figure) {
        sums.*figure = Stored<Number>((this->*key)(line.name));
    });
    return sums;
}

void PlayerRecord::Delete() {
    std::vector<const char*> both = {"Game"};
    ForEachCareerFigure([&](const BoxScoreLine& line, auto) { both.push_back(line.name); });
    constexpr std::array career = {"Season", "LastSeason", "Regular",         "PlayOff",
                                   "Pickup", "BestDef",    "BestScorePlayer", "Best3P"};
    constexpr int longestCareer = 1000;  // seasons; only a broken reply tells of more
    const int64_t first = std::max<int64_t>(player.seasonBegin, int64_t(League.season) - longestCareer);
    for (const char* name : both) {
        Preferences::Delete(Key(name));
        // SeasonKey knows only the current season, so the keys are built here. Joined in season 3
        // and now in 5, he loses S3, S4 and S5 of each name.
        for (int64_t season = first; season <= League.season; season++) {
            Preferences::Delete(Format("{0}_S{1}", Key(name), season));
        }
    }
    for (const char* name : career) Preferences::Delete(Key(name));
}
