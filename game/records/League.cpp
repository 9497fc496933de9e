/*
 * Reads the season's state and builds the opponents that matches are played against.
 * League.SetData takes the standing first, then the opponent from the same reply, and passes the
 * playoff and tournament parts on to their own objects. LeagueOpponentInfo.SetData checks the
 * line-up before it changes a field and ends with UpdateBuff, which derives the tactics and the
 * stamina bonus from tables. UpdateBuff can run again at any time, since it works from the stored
 * numbers.
 */
#include "game/records/League.h"

#include "game/core/FirstRivals.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Tour.h"
#include "game/records/Account.h"
#include "game/records/Built.h"
#include "game/records/Competitions.h"
#include "game/records/PlayerStat.h"

namespace VX::Data {

Only<struct League> League;

bool League::IsFirst() const { return season <= Account.firstSeason; }

void LeagueOpponentInfo::SetData(const Json& reply) {
    constexpr size_t starters = 5;
    const Json info = reply["oppInfo"];
    // Leaves before the first assignment, so the old opponent is never half overwritten. Only a
    // "main" of fewer than five is refused; a reply without "main" goes on.
    if (!info || (info.Has("main") && info["main"].Ints().size() < starters)) return;

    nick = info["nick"].Text();
    emblem = info["emblem"].Int();
    level = info["level"].Int();
    const int offense = info["tactic_off"].Int(), defense = info["tactic_def"].Int();
    tactic_off = offense == 0 ? 1 : offense;
    // Set first, so that a reply without a level doesn't inherit that of the previous opponent.
    tactic_off_lv = 1;
    info.ReadMember("tactic_off_lv", tactic_off_lv);
    tactic_def = defense == 0 ? 1 : defense;

    info.ReadMember("main", main);
    info.ReadMember("sub", sub);
    info.ReadMember("option", option);
    // Cuts longer teams to five, but doesn't fill up shorter ones.
    for (std::vector<int>* team : {&main, &sub}) team->resize(std::min(team->size(), starters));
    const bool allGained = info.Has("stat_plus");
    for (size_t n = 0; n < stats.size(); n++) {
        // "stat_plus" is one gain for all: 3 gives each of the ten players a list of ten threes.
        // Otherwise "p1" to "p10" hold a list for each player.
        stats[n] = allGained ? std::vector<int>(10, info["stat_plus"].Int()) : info["p" + std::to_string(n + 1)].Ints();
    }
    // Stands after the line-up and the gains have been read, since it replaces both.
    // League.SetData stores wins and losses before it calls this method, so the test sees the new
    // standing.
    if (Tour::IsFirstEvening() && League.win + League.lose == 0) {
        // The first opponents are always the same, and no better than their cards.
        main.assign(firstRivals.begin(), firstRivals.begin() + starters);
        sub.assign(firstRivals.begin() + starters, firstRivals.end());
        stats = {};
    }

    setplay.clear();
    for (const Json& row : info["setplay"]) {
        const auto play = std::make_shared<SetPlayInfo>();
        row.ReadRow(play->id, play->level);
        play->used = true;
        setplay.push_back(play);
    }
    build.clear();
    for (const Json& row : info["build"]) build.emplace_back(row[0].Int(), row[1].Int());
    // Comes last because it needs the tactics and the buildings read above.
    UpdateBuff();
}

void LeagueOpponentInfo::UpdateBuff() {
    tacticsOffense = TacticsOffense::Get(tactic_off, tactic_off_lv);
    // An unknown tactic or level falls back to tactic 1 at level 1. The assignments inside the
    // call correct the stored numbers too.
    if (!tacticsOffense) tacticsOffense = TacticsOffense::Get(tactic_off = 1, tactic_off_lv = 1);
    if (!TacticsDefense::Get(tactic_def)) tactic_def = 1;
    // Starts from 0, so that repeated calls don't add the same buildings again.
    staminaBuff = 0;
    for (const auto& [building, buildingLevel] : build) {
        if (const auto row = Built.GetUpgradeInfo(buildingLevel)) staminaBuff = Sum(staminaBuff, row->stamina);
    }
}

// `option` holds slots of `main`, not card ids: overall ratings of 70, 85 and 80 give 1, 2, 0.
// Equal players keep their order in the line-up.
void LeagueOpponentInfo::SetDefaultOption() {
    if (main.empty()) return;
    std::vector<int> overall;
    option.clear();
    for (int id : main) {
        PlayerStat stat;
        stat.Load(id);
        overall.push_back(stat.Overall());
        // The size before the push is the slot's own index: 0, 1, 2 and so on.
        option.push_back(int(option.size()));
    }
    std::ranges::stable_sort(option, std::greater(), [&](int slot) { return overall[size_t(slot)]; });
}

void League::SetData(const Json& reply) {
    season = reply["season"].Int();
    if (const Json info = reply["info"]) {
        league = info["league"].Int();
        league_group = info["league_group"].Int();
        win = info["win"].Int();
        lose = info["lose"].Int();
        point = info["point"].Int();
        playCount = info["playCount"].Int();
        playCountRegularToday = info["playCountRegularToday"].Int();
        playCountPickupToday = info["playCountPickupToday"].Int();
        po_round = info["round"].Int();
        po_win = info["roundWin"].Int();
        po_lose = info["roundLose"].Int();
        po_max = info["roundMax"].Int();
        days = info["days"].Int();
        info.ReadMember("pickupGameTime", timePickupPlay);
    }
    oppInfoRegular->SetData(reply);
    // Both pointers now share one object, and an opponent set by another competition is replaced.
    oppInfo = oppInfoRegular;
    // Read only while the time isn't known; later replies don't move it.
    if (timeEnd.state != LocalTime::Known) timeEnd.ReadFrom(reply["endTime"]);
    reply.ReadMember("gameType", gameType);
    bForceRegular = reply["forceRegular"].Int() == 1;
    reply.ReadMember("reward", fullGameRewardValue);
    reply.ReadMember("rewardType", fullGameRewardType);
    if (gameType == GameType::Pickup) {
        // A new object, so whoever still holds the previous pickup opponent keeps it unchanged. It
        // doesn't become `oppInfo` here.
        oppInfoPickup = std::make_shared<LeagueOpponentInfo>();
        oppInfoPickup->SetData(reply);
    }
    reply.ReadMember("STARCAB", starCab);
    reply.ReadMember("POSSESION_EARN", possesionEarn);
    reply.ReadMember("maxRegular", playCountRegularMax);
    reply.ReadMember("maxPickup", playCountPickupMax);

    const Json playoff = reply["playoff"];
    // Set on each reply, so the flag falls again when there is no playoff part, while the table
    // keeps its last contents.
    LeaguePlayoff.isPlayoffDay = bool(playoff);
    if (playoff) LeaguePlayoff.table.SetData(playoff);
    // The notice is shown on that day only.
    LeaguePlayoff.table.playoffNotice = playoff && Preferences::Int(Format("PLAYOFFNOTICE_{0}", season)) != 1;
    if (const Json tournament = reply["tournament"]) LeagueTournament.SetData(tournament);
}

std::string League::LeagueString() const {
    return kuJsonTable::getLocalFormatData("Main_Lang", "INFOTEXT_LEAGUE_0001", league);
}

}  // namespace VX::Data
