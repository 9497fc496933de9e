/*
 * Fills the records of playoffs, tournament, event games and season prizes from the server's
 * replies. A league game passes through LeagueGameResult twice: SetBefore notes its type and the
 * standings before play, then SetData reads what the game brought. SetData hands the shared
 * end-of-game members to ReadGameEnd, which also changes players, the account and the battle pass.
 * LevelUpDollars chooses by the noted type, so that type must be set first.
 */
#include "game/records/Competitions.h"

#include "game/records/Account.h"
#include "game/records/BattlePass.h"
#include "game/records/Dual.h"
#include "game/records/PickupGame.h"
#include "game/records/PlayerList.h"
#include "game/records/Ranking.h"

namespace VX::Data {

Only<struct LeaguePlayoff> LeaguePlayoff;
Only<struct LeagueTournament> LeagueTournament;
Only<struct LeagueEventGame> LeagueEventGame;
Only<struct LeagueGameResult> LeagueGameResult;
Only<struct LeagueSeasonReward> LeagueSeasonReward;

// ---- Playoffs

void LeaguePlayoffTable::Clear() {
    // The league, the places in the bracket, the win table and playoffNotice stay. The user goes
    // together with the list, since it points to one of its teams.
    step = gameover = 0;
    teamList.clear();
    user = nullptr;
}

// An empty reply changes nothing. Otherwise the teams come first, because the bracket's slots name
// them by number and can only be resolved against a full list.
void LeaguePlayoffTable::SetData(const Json& reply) {
    if (!reply) return;
    league = reply["league"].Int();
    Clear();
    for (const Json& row : reply["list"]) {
        const auto team = std::make_shared<LeaguePlayoffTableInfo>();
        team->nick = row["nick"].Text();
        team->lv = row["lv"].Int();
        team->emblem = row["emblem"].Int();
        team->number = row["number"].Int();
        teamList.push_back(team);
        // With no team of the account's nick, user stays null.
        if (team->nick == Account.nick) user = team;
    }
    const auto wins = [&](const std::string& slot) { return reply[slot + "_win"].Int(); };
    const auto teamIn = [&](const std::string& slot) {
        return Find(teamList, &LeaguePlayoffTableInfo::number, reply[slot].Int());
    };
    for (int n = 1; n <= 8; n++) {
        const std::string slot = "match" + std::to_string(n);
        if (const auto team = teamIn(slot)) {
            // In the first round -1 means knocked out. It becomes a score of 0 with the fail mark,
            // because a matchScore of -1 stands for a round not yet played. So match3 = 5 with
            // match3_win = -1 gives team 5 fail and 0 wins.
            team->fail = wins(slot) == -1;
            team->matchScore = team->fail ? 0 : wins(slot);
        }
    }
    for (const char* slot : {"semi1", "semi2", "semi3", "semi4"}) {
        // A slot that names no known team is skipped, so teams that didn't get this far keep -1.
        if (const auto team = teamIn(slot)) team->semiScore = wins(slot);
    }
    for (const char* slot : {"final1", "final2"}) {
        if (const auto team = teamIn(slot)) team->finalScore = wins(slot);
    }
    step = reply["step"].Int();
    matchPos = reply["match_pos"].Int();
    matchPosOpp = reply["match_pos_opp"].Int();
    semiPos = reply["semi_pos"].Int();
    semiPosOpp = reply["semi_pos_opp"].Int();
    finalPos = reply["final_pos"].Int();
    finalPosOpp = reply["final_pos_opp"].Int();
    gameover = reply["gameover"].Int();
    reply.ReadMember("win", winTable);
}

// ---- Every day

void LeagueTournament::SetData(const Json& reply) {
    // The reply's step is one behind the stage: step 2 makes stage 3.
    if (const Json step = reply["step"]) stage = Sum(step.Int(), 1);
    reply.ReadMember("gameover", gameover);
    if (const Json rewards = reply["reward"]) {
        rewardList.clear();
        for (const Json& reward : rewards) rewardList.emplace_back(reward[0].Int(), reward[1].Int());
    }
    reply.ReadMember("match", stageList);
    // A new object for each reply, so that nothing of the former opponent remains and whoever
    // still holds the old one sees no change.
    oppInfo = std::make_shared<LeagueOpponentInfo>();
    oppInfo->SetData(reply);
}

std::pair<int, int> LeagueTournament::GetReward() const {
    // Stage 1 has the first entry. Stage 0, as before any reply, must be caught here, or the index
    // would wrap around to a huge number. Past the last reward the answer is also no gold.
    if (stage < 1 || size_t(stage) > rewardList.size()) return {RewardType::Gold, 0};
    return rewardList[size_t(stage) - 1];
}

void LeagueEventGame::SetData(const Json& reply) {
    *this = {};
    // Takes the first four places, which are the same for each type of game. What follows them
    // depends on the type.
    reply.ReadRow(playCount, maxGold, maxPlayCount, gameType);
    if (gameType == EventGameType::ThreePoint || gameType == EventGameType::Dribble) {
        // Reading starts again at the front of the row, so the four values already taken are
        // skipped and the ball values come from places 4 to 7.
        reply.ReadRow(std::ignore, std::ignore, std::ignore, std::ignore, ballPoint1, ballPoint2, ballGold1, ballGold2);
    } else if (gameType == EventGameType::Dunk || gameType == 4) {  // the fourth kind has no name
        point = reply[4].Int();
    }
}

// ---- What it brought

int ReadGameEnd(const Json& reply) {
    // A player in more than one list ends with the condition of the last: injury over fatigue over
    // normal. Ids that the club doesn't have are skipped, and players in no list keep their
    // condition.
    for (const auto& [name, condition] :
         {std::pair("n", PlayerCondition::Normal), std::pair("f", PlayerCondition::Fatigue),
          std::pair("i", PlayerCondition::Injury)}) {
        for (const Json& id : reply["con"][name]) {
            if (const auto player = PlayerList.Get(id.Int())) player->condition = condition;
        }
    }
    // Sent in tenths, so 15 becomes 1.5. The store factor below is sent whole.
    if (const Json multiply = reply["multi"]) Account.dollarRewardMultiply = float(multiply.Int()) / 10;
    if (const Json store = reply["store"]) Account.lvCoinStoreMul = float(store.Int());
    if (const Json pass = reply["bpInfo"]) BattlePass.SetData(pass);
    return reply["lvupReward"].Int();
}

void GameRewards::ReadRewards(const Json& reply) {
    // Without this member the amounts stay as they were; LeagueGameResult::Clear sets them to 0.
    if (const Json reward = reply["rewardInfo"]) {
        rewardCash = reward["cash"].Int();
        rewardMoney = reward["money"].Int();
        rewardExp = reward["exp"].Int();
        rewardBP = reward["bp"].Int();
    }
}

// Call it before the reply is read, since SetData can renew League and the old standings would be
// gone. For types other than the three below only the type is noted.
void LeagueGameResult::SetBefore(int type) {
    gameType = type;
    const auto remember = [this](int count, int most, int kind, int value) {
        playCount = count, playCountMax = most;
        rewardType = kind, rewardValue = value;
    };
    if (type == GameType::Regular)
        remember(League.playCountRegularToday, League.playCountRegularMax, League.fullGameRewardType,
                 League.fullGameRewardValue);
    if (type == GameType::Pickup) {  // after the last game of a day the count begins anew
        // With 5 of 5 games played it notes 0 of 5; with 3 of 5 it notes 3 of 5.
        const bool full = League.playCountPickupToday >= League.playCountPickupMax;
        remember(full ? 0 : League.playCountPickupToday, League.playCountPickupMax, League.fullGameRewardType,
                 League.fullGameRewardValue);
    }
    if (type != GameType::Playoff) return;
    // Playoffs count wins instead of games played and have no reward for a full count.
    remember(League.po_win, League.po_max, 0, 0);
    winCount = League.po_win, loseCount = League.po_lose, round = League.po_round;
}

void LeagueGameResult::SetData(const Json& reply) {
    if (reply.Has("info")) League.SetData(reply);
    League.oppInfo->SetData(reply);
    ReadRewards(reply);
    Reward.SetDataAsset(reply);
    reply.ReadMember("myRank", rankTo);
    if (const Json table = reply["ranking"]) LeagueRanking.ranking.SetData(table);
    const Json box = reply["boxReward"];
    boxReward = bool(box);
    // Is called even when no box came; boxReward tells the two cases apart.
    Reward.SetBoxRewardData(box);
    lvupRewardDollar = ReadGameEnd(reply);
    rewardTwiceKey = reply["rewardTwiceKey"].Text();
    boxRewardTwiceKey = reply["boxRewardTwiceKey"].Text();
    // The result and the playoff table get the same value, so that they agree.
    gameover = LeaguePlayoff.table.gameover = reply["gameover"].Int();
}

int LevelUpDollars() {
    // Each competition keeps its own amount, and LeagueGameResult.gameType tells which was played
    // last, for arena and pickup games too.
    switch (LeagueGameResult.gameType) {
        case GameType::ArenaGame:
            return DualResult.lvupRewardDollar;
        case GameType::Pickup:
            return PickupGameResult.lvupRewardDollar;
        default:
            return LeagueGameResult.lvupRewardDollar;
    }
}

void LeagueSeasonRewardInfo::SetData(const Json& reply) {
    type = reply["type"].Int();
    value = reply["value"].Int();
    // The award's number has a different name for each kind of award, and all of them end up in
    // point.
    for (const char* name : {"point", "threePoint", "rebound"}) reply.ReadMember(name, point);
    rank = reply["rank"].Int();
    count = reply["playCount"].Int();
    itemId = reply["itemId"].Int();
}

void LeagueSeasonReward::SetData(const Json& reply) {
    season = reply["season"].Int();
    league = reply["league"].Int();
    nextLeague = reply["nextLeague"].Int();
    group = reply["group"].Int();
    const Json rewards = reply["rewardInfo"];
    // Without results, those of the former reply stay and no award is counted.
    if (!rewards) return;

    const auto read = [&](const char* name) -> std::shared_ptr<LeagueSeasonRewardInfo> {
        // A missing result becomes null, so that one from an earlier season can't remain.
        if (!rewards.Has(name)) return nullptr;
        const auto info = std::make_shared<LeagueSeasonRewardInfo>();
        info->SetData(rewards[name]);
        return info;
    };
    leagueResult = read("league");
    playoffResult = read("playoff");
    bestScoreResult = read("bestScore");
    best3PointResult = read("best3Point");
    bestReboundResult = read("bestRebound");

    // The result comes with each login until its reward is taken, but its awards count only once.
    Stored<int> counted("AWARDSEASON", -1);
    // At the first login after season 12 the stored number differs, so 12 is stored and the awards
    // are added. The next login finds 12 and stops here.
    if (counted == season) return;
    counted = season;
    const auto award = [](const auto& info, Stored<int> (PlayerRecord::*count)() const) {
        // The function pointer chooses the counter to raise. A missing result, or a player who is
        // no longer in the list, counts nothing.
        if (const auto player = info ? PlayerList.Get(info->itemId) : nullptr) (player->record.*count)() += 1;
    };
    award(bestScoreResult, &PlayerRecord::BestScorePlayer);
    award(best3PointResult, &PlayerRecord::Best3P);
    award(bestReboundResult, &PlayerRecord::BestDef);
}

void LeagueSeasonReward::SetDataSeasonReward(const Json& reply) {
    const Json row = reply["list"];
    rewardLeague = row[0].Int();
    rankReward.clear();
    poReward.clear();
    // Place 0 of the row is the league, so rankReward[0] is the prize for first place, and
    // poReward[0] comes from place 9.
    for (size_t place = 1; place <= 8; place++) rankReward.push_back(row[place].Int());
    for (size_t place = 9; place <= 12; place++) poReward.push_back(row[place].Int());
}

}  // namespace VX::Data
