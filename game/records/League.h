#pragma once

#include "game/core/Protocol.h"
#include "game/records/Tactics.h"

namespace VX::Data {

/// An opponent club, as every competition hands it to the match.
struct LeagueOpponentInfo {
    /// Reads "oppInfo". If the reply has none, or one that can't field a team, the old opponent stays.
    void SetData(const Json& reply);
    /// Is called before a match, since the table of levels may have come after the opponent.
    void UpdateBuff();
    /// Plays are made for the best starters first.
    void SetDefaultOption();

    std::string nick;
    int emblem = 0, level = 0;
    int tactic_off = 0, tactic_off_lv = 0, tactic_def = 0;
    std::shared_ptr<TacticsOffense> tacticsOffense;  // at the opponent's level
    std::vector<int> main, sub, option;              // as in Deck, by table ids
    std::array<std::vector<int>, 10> stats;          // each player's gains on his ratings, starters first
    Rows<SetPlayInfo> setplay;
    std::vector<std::pair<int, int>> build;  // buildings and their levels
    int staminaBuff = 0;
};

/// The season: the club's place in it, and the next opponent.
struct League {
    void SetData(const Json& reply);
    /// "League 3"
    std::string LeagueString() const;
    /// The club has been founded in this season.
    bool IsFirst() const;
    /// Today's games are played.
    bool IsRegularComplete() const { return playCountRegularToday >= playCountRegularMax; }

    int season = 0, days = 1;          // days of seven
    int league = 6, league_group = 1;  // the top league is 1
    int win = 0, lose = 0, point = 0;
    int playCount = 0, playCountRegularToday = 0, playCountPickupToday = 0;
    int playCountRegularMax = 6, playCountPickupMax = 6;
    int gameType = 0;                                     // of the competition that is chosen or played, 0 before
    int fullGameRewardValue = 0, fullGameRewardType = 0;  // for all games of a day
    int po_round = 0, po_win = 0, po_lose = 0,
        po_max = 0;              // the playoff series: round 3 is the final; wins that decide it
    int starCab = 25;            // stars that the line-up may have
    int possesionEarn = 0;       // dollars for each possession
    bool bForceRegular = false;  // a season without playoffs
    LocalTime timeEnd;           // of the league's day; kept until the title scene empties it
    LocalTime timePickupPlay;

    bool prevPlay = false;  // a match was on when the client last stopped
    int prevPlayGameType = GameType::NA;

    /// The opponent of the next match: one of those below, or that of another competition.
    std::shared_ptr<LeagueOpponentInfo> oppInfo = std::make_shared<LeagueOpponentInfo>();
    std::shared_ptr<LeagueOpponentInfo> oppInfoRegular = std::make_shared<LeagueOpponentInfo>();
    std::shared_ptr<LeagueOpponentInfo> oppInfoPickup = std::make_shared<LeagueOpponentInfo>();
};
extern Only<struct League> League;

}  // namespace VX::Data
