/// Lists of games that are over: those played while the user was away, this season's, and the results of past seasons.
/// And the bet on nations.
#pragma once

#include "game/records/Record.h"

namespace VX::Data {

struct OfflineMatchInfo {
    std::string nick;
    int level = 0, league = 0, emblem = 0, ovr = 0, win = 0, dollar = 0;

    void SetData(const Json& row) { row.ReadRow(nick, level, league, emblem, ovr, win, dollar); }
};

/// Games that the club has played without its user.
struct OfflineMatch {
    void SetData(const Json& reply) {
        Refill(list, reply["list"]);
        date = reply["date"].Text();
    }

    Rows<OfflineMatchInfo> list;
    std::string date;
};
extern Only<struct OfflineMatch> OfflineMatch;

/// A game of the season's log: the club on the left, its opponent on the right.
struct PlayInfo {
    int number = 0;  // from 1
    int level = 0, emblem = 0, win = 0, score = 0, levelRight = 0, emblemRight = 0, scoreRight = 0;
    std::string nick, nickRight;

    void SetData(const Json& row) {
        row.ReadRow(level, nick, emblem, win, score, levelRight, nickRight, emblemRight, scoreRight);
    }
};

/// The newest game first.
struct PlayInfoList {
    void SetData(const Json& reply) { Read(reply, list); }
    void SetDataPlayoff(const Json& reply) { Read(reply, listPlayoff); }

    Rows<PlayInfo> list, listPlayoff;

private:
    static void Read(const Json& reply, Rows<PlayInfo>& games);
};
extern Only<struct PlayInfoList> PlayInfoList;

struct SeasonRecordInfo {
    int season = 0, ranking = 0;
    int playoff = 0;  // the round that was reached, 4 for a title, 0 for none

    void SetData(const Json& row) { row.ReadRow(season, ranking, playoff); }
};

/// The club's history, the newest season first.
struct SeasonRecord {
    void SetData(const Json& reply);

    Rows<SeasonRecordInfo> list;
};
extern Only<struct SeasonRecord> SeasonRecord;

/// The user bets on two nations.
struct Olympic24Info {
    void SetData(const Json& reply);
    bool IsSelected() const { return man > 0 && woman > 0; }

    bool available = false;
    LocalTime timeBegin, timeEnd;
    int man = 0, woman = 0;  // the nations picked; 0 before
};

struct EventInfo {
    Olympic24Info olympic24Info;
};
extern Only<struct EventInfo> EventInfo;

}  // namespace VX::Data
