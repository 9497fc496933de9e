/*
 * Sets the stage for the tests of the records: loads the tables, stops the clock, and passes each
 * recorded reply to the record that reads it. Fill walks a table of paths and functions in a fixed
 * order, where a login reply is spread over many records by a second table. Told then writes what
 * the records answer as one text, so that two states can be compared as strings and the getters
 * are run over whatever was filled in. The records are global and outlive the fixture, so the
 * destructor has to clear them for the next test.
 */
#include "tests/game/records/Club.h"

#include "engine/core/Log.h"
#include "game/core/kuJsonTable.h"
#include "game/records/Account.h"
#include "game/records/AdReward.h"
#include "game/records/Badge.h"
#include "game/records/BattlePass.h"
#include "game/records/Built.h"
#include "game/records/Competitions.h"
#include "game/records/Dormant.h"
#include "game/records/Dual.h"
#include "game/records/Games.h"
#include "game/records/Inventory.h"
#include "game/records/Mail.h"
#include "game/records/MatchTables.h"
#include "game/records/Minigame.h"
#include "game/records/Missions.h"
#include "game/records/Offers.h"
#include "game/records/PickupGame.h"
#include "game/records/PlayerList.h"
#include "game/records/Ranking.h"
#include "game/records/Shop.h"
#include "game/records/Spin.h"

using namespace VX::Data;

namespace {

using Filling = void (*)(const Json& reply);

/// The parts of the login reply in the order that they need: opponents count the town's levels, retirements the season.
const std::pair<const char*, Filling> loginParts[] = {
    {"setplay", [](const Json& part) { SetPlay.SetData(part); }},
    {"built", [](const Json& part) { Built.SetData(part); }},
    {"league", [](const Json& part) { League.SetData(part); }},
    {"player", [](const Json& part) { PlayerList.SetData(part["list"]); }},
    {"deck", [](const Json& part) { Deck.SetData(part); }},
    {"ranking", [](const Json& part) { LeagueRanking.ranking.SetData(part); }},
    {"leagueLastResult", [](const Json& part) { LeagueSeasonReward.SetData(part); }},
    {"shop", [](const Json& part) { Shop.SetData(part); }},
    {"mission", [](const Json& part) { DailyMission.SetData(part); }},
    {"mission_guide", [](const Json& part) { GuideMission.SetData(part); }},
    {"adReward", [](const Json& part) { AdReward.SetData(part); }},
    {"giftCount", [](const Json& part) { GiftBox.UpdateGiftCount(part); }},
    {"getMailBox", [](const Json& part) { MailBox.SetData(part); }},
    {"battlepass", [](const Json& part) { BattlePass.SetData(part); }},
    {"spinInfo", [](const Json& part) { Spin.SetData(part); }},
    {"attendance", [](const Json& part) { Attendance.SetData(part); }},
};

// The account is filled first and then the parts in the order of their table. A part that the
// reply lacks is still passed on, so each SetData has to cope with a missing value.
void FillLogin(const Json& reply) {
    Account.SetData(reply);
    for (const auto& [name, fill] : loginParts) fill(reply[name]);
}

// The order counts here too. Both login replies go through the same function, and "/account/info"
// comes second so that it has the last word. Where two paths fill one record, as the two league
// results do, the later is laid over the earlier. To cover another reply, add its path and
// function here and its text to the recorded replies.
const std::pair<const char*, Filling> fillings[] = {
    {"playoffs", FillLogin},
    {"/account/info", FillLogin},
    {"/inventory/list", [](const Json& reply) { Inventory.SetData(reply); }},
    {"/league/tacticslist", [](const Json& reply) { TacticsOff.SetData(reply); }},
    {"/Shop/eventInfo", [](const Json& reply) { ShopEventNewInfo.SetData(reply); }},
    {"/league_eventgame/getInfo", [](const Json& reply) { LeagueEventGame.SetData(reply); }},
    {"/badge/info", [](const Json& reply) { Badge.SetData(reply); }},
    {"/pickup/getInfo", [](const Json& reply) { PickupGame.SetData(reply); }},
    {"/minigamestar/getTable", [](const Json& reply) { MinigameRenewal.SetTableData(reply); }},
    {"/minigamestar/getInfo", [](const Json& reply) { MinigameRenewal.SetData(reply); }},
    {"/minigamestar/beginGame", [](const Json& reply) { MinigameRenewal.SetStageData(reply); }},
    {"/chipshop/getChipShop", [](const Json& reply) { Shop.SetDataChipShop(reply); }},
    {"/mission/getSpecialMission", [](const Json& reply) { SpecialMission.SetData(reply); }},
    {"/dual/getInfo", [](const Json& reply) { Dual.SetData(reply); }},
    {"/dual/getOpponentInfo", [](const Json& reply) { Dual.SetDataOpponent(reply); }},
    {"/dual/getRankingRewardInfo", [](const Json& reply) { Dual.SetDataSeasonRewardTable(reply); }},
    {"/dual/endGame", [](const Json& reply) { DualResult.SetData(reply); }},
    {"/league/endGame", [](const Json& reply) { LeagueGameResult.SetData(reply); }},
    {"/league/endGamePlayoff", [](const Json& reply) { LeagueGameResult.SetData(reply); }},
    {"/pickup/endGame", [](const Json& reply) { PickupGameResult.SetData(reply); }},
    {"/ranking/getUserRanking", [](const Json& reply) { UserRanking.ranking.SetDataUserRanking(reply); }},
    {"/ranking/getMyUserRanking", [](const Json& reply) { UserRanking.ranking.SetDataMyRank(reply); }},
    {"/league/getPrevRanking", [](const Json& reply) { LeagueRankingPrev.ranking.SetData(reply); }},
    {"/league/getSeasonReward", [](const Json& reply) { LeagueSeasonReward.SetDataSeasonReward(reply); }},
    {"/league/getPlayInfo", [](const Json& reply) { PlayInfoList.SetData(reply); }},
    {"/league/getSeasonRecord", [](const Json& reply) { SeasonRecord.SetData(reply); }},
    {"/giftbox/getList", [](const Json& reply) { GiftBox.SetData(reply); }},
    {"/built/getMinigameInfo", [](const Json& reply) { Minigame.SetDataInfo(reply); }},
};

}  // namespace

Club::Club() {
    Log::Listen([](std::string_view) {});  // many of these replies deserve a complaint
    // Regrown tickets, gathered balls and remaining times depend on the clock. With it stopped,
    // the same replies give the same answers however long a test runs.
    Calendar::Stop(now);
    kuJsonTable::setLocalCode("EN");
    // The names are made into std::string because they are joined with literals by +, which two
    // plain character pointers don't allow.
    for (const std::string name : {"Main", "Team", "Built", "Shop", "Mission", "PlayerName"}) {
        kuJsonTable::loadFromFile("LanguageTable/" + name + "_Lang", name + "_Lang", "NAME");
    }
    // Rows are found by the ID column here, while the language tables above go by NAME.
    kuJsonTable::loadFromFile("9_Table/Player", "Player", "ID");
    TacticsOffense::Load();
    TacticsDefense::Load();
    AssistTable::Load();
    PlayerLevelTable::Load();
    PlayerRankTable::Load();
}

// Undoes the constructor from the inside out: running tweens end first, then the records are
// emptied while the clock still stands and the log is still silent. Without ForgetAccount the next
// test would begin with this one's club.
Club::~Club() {
    Tween::KillAll();
    ForgetAccount();
    Calendar::Resume();
    Log::Listen({});
}

const Json& Club::Replies() {
    // Read and parsed on the first call only and then kept until the program ends, so the
    // reference stays valid and many tests share one copy. Callers must not expect a fresh one.
    static const Json replies = [] {
        // SOURCE_DIR is a literal joined to the path at compile time, so the file is found
        // whatever directory the tests are started from.
        std::ifstream file(SOURCE_DIR "/tests/game/records/replies.json");
        // The empty braces make the end iterator, so the whole file is taken, white space
        // included.
        return Json::Parse({std::istreambuf_iterator<char>(file), {}});
    }();
    return replies;
}

// Every path in the table is run, even if the replies have nothing under it. Nothing is cleared
// first: a second Fill is laid over the first, and whoever wants a blank start calls ForgetAccount
// before it.
void Club::Fill(const Json& replies) {
    for (const auto& [path, fill] : fillings) fill(replies[path]);
}

// The text is meant for comparison and not for reading back. All that goes into it must depend
// only on the replies, the stored preferences and the stopped clock; an address or the real time
// would make equal states differ.
std::string Club::Told() {
    std::ostringstream told;
    // Writes the name, then each value with a space before it, then ends the line. Any number of
    // values will do, even none, but each needs an output operator.
    const auto tell = [&](const char* name, const auto&... values) {
        told << name;
        ((told << ' ' << values), ...);
        told << '\n';
    };
    // The state is written next to the text, so that times of different states are told apart even
    // if their texts are alike.
    const auto tellTime = [&](const char* name, const LocalTime& time) { tell(name, time.state, time.Text()); };
    const auto tellOpponent = [&](const LeagueOpponentInfo& info) {
        // An opponent may have no offensive tactic, and -1 stands for that here instead of
        // following a null pointer.
        tell("opponent", info.nick, info.emblem, info.level, info.tactic_off, info.tactic_off_lv, info.tactic_def,
             info.staminaBuff, info.tacticsOffense ? info.tacticsOffense->BuffValue() : -1);
        // Pointers keep the lists from being copied, and all five have to be of one type for this
        // loop. The numbers end without a line break, so whatever is told next continues on the
        // same line.
        for (const auto* list : {&info.main, &info.sub, &info.option, &info.stats[0], &info.stats[9]}) {
            for (int number : *list) told << number << ' ';
        }
        for (const auto& play : info.setplay) tell("plays", play->id, SetPlay.GetRate(*play, info.tactic_off));
    };

    tell("account", Account.nick, Account.level, Account.exp, Account.maxExp, Account.money, Account.cash, Account.ball,
         Account.dollarRewardMultiply, Account.lvCoinStoreMul, Account.tutorial_step, Account.IsSkipRewardAds(),
         Account.emblem, Account.firstSeason, Account.loginDay, Account.stamina);
    // Chips and badges are told one to a line, so a list that is too long or too short shows up as
    // well as a wrong number.
    for (int number : Account.chip) tell("chips", number);
    for (int id : Account.badge) tell("badge", id);
    tellTime("season end", Account.seasonEndTime);
    tell("reward", Reward.chestId, Reward.list.size(), Reward.lists.size(), Reward.boxRewardList.size());
    for (const auto& item : Inventory.list) tell("item", item->id, item->num);

    tell("league", League.season, League.days, League.league, League.win, League.lose, League.gameType, League.po_round,
         League.starCab, League.possesionEarn, League.IsRegularComplete());
    tellTime("day end", League.timeEnd);
    // Opponents are followed without a check, so each of these records must hold one at all times,
    // even if no reply has filled it yet.
    for (const auto& opponent :
         {League.oppInfo, League.oppInfoPickup, Dual.oppInfo, PickupGame.oppInfo, LeagueTournament.oppInfo}) {
        tellOpponent(*opponent);
    }
    const auto& playoffs = LeaguePlayoff.table;
    // The user is told only as present or not, since the team list below gives the names and
    // scores.
    tell("playoffs", LeaguePlayoff.isPlayoffDay, playoffs.step, playoffs.matchPos, playoffs.gameover,
         bool(playoffs.user));
    for (const auto& team : playoffs.teamList)
        tell("team", team->nick, team->matchScore, team->semiScore, team->finalScore, team->fail);
    tell("tournament", LeagueTournament.stage, LeagueTournament.GetReward().second, LeagueTournament.stageList.size());
    tell("result", LeagueGameResult.rankTo, LeagueGameResult.rewardMoney, LeagueGameResult.gameover,
         LeagueGameResult.boxReward);
    tell("season", LeagueSeasonReward.league, LeagueSeasonReward.nextLeague, bool(LeagueSeasonReward.leagueResult),
         LeagueSeasonReward.rankReward.size());
    // The three rankings are reached through their common type by pointer, so none is copied. The
    // rank by name uses the account's nick, which ties this line to the login reply as well.
    for (const RankingHolder* holder : {&LeagueRanking, &LeagueRankingPrev, &UserRanking}) {
        const Ranking& ranking = holder->ranking;
        tell("ranking", ranking.list.size(), ranking.myRank, ranking.league, ranking.GetRankWithNick(Account.nick));
    }

    for (const auto& player : PlayerList.list) {
        const PlayerRecord& record = player->record;
        tell("player", player->itemId, player->stat.NAME(), player->stat.PositionDetail(), player->Rank(),
             player->RankPoint(), player->Cost(), player->Income(), player->SeasonAvailable(), player->stat.Overall(),
             player->stat.GemRetire(), player->IsStatAllMax(), player->DeckId(), player->condition, record.Game(),
             record.BestScorePlayer());
        // InitStats comes after the figures above are written and before stat.match is read, so
        // the ratings told are those it has just worked out. It acts on the player in the records
        // and not on a copy, so Told is more than a mere reader.
        player->stat.InitStats();
        for (int rating : player->stat.match) told << rating << ' ';
    }
    tell("team", PlayerList.GetMainTeam().size(), PlayerList.GetSubTeam().size(), PlayerList.retireList.size(),
         PlayerList.IsMax());
    tell("set plays", SetPlay.GetUsedCount(), SetPlay.GetAVG(), SetPlay.RedDotState(), TacticsOffense::NeedUpgrade());
    // The balls are worked out from the stopped clock, so a building's line changes if a test
    // advances the time between two calls.
    for (const auto& building : Built.building) {
        tell("building", building->Name(), building->owned, building->level, building->GetGenBall(),
             building->IsMaxBall());
    }
    tell("town", Built.staminaBuff, Built.BuiltDollar, Built.GetGenBall(), Built.GetTrainMax());

    tell("shop", Shop.draftTable.size(), Shop.hatTable.size(), Shop.hatStack, Shop.IsAvailableGoldAd(),
         Shop.superDraftAvailable);
    // The text behind c_str() lasts until the end of this statement even if name() returns a
    // temporary, and tell has written it by then.
    for (const auto& row : Shop.dollarTable) tell(row->name().c_str(), row->itemId, row->num, row->price);
    for (const auto& slot : Shop.chipshopTable) tell("chip shop", slot->slotId, slot->price, slot->slotBuy);
    const auto& offers = ShopEventNewInfo;
    tell("offers", offers.starterPack.isAvailable, offers.leaguePack.isAvailable,
         offers.thankyouPurchasePack.isAvailable, offers.thankyouPurchasePack.isDiasble,
         offers.piggyBankWin.GOLD_STACK());
    tell("adverts", AdReward.GetAvailableCount(), AdReward.freeBoxAvailable(), AdReward.adBoxAvailable,
         AdReward.clutchCount);
    tell("pass", BattlePass.step, BattlePass.point, BattlePass.IsAvailableReward(), BattlePass.IsItAllUnlocked());
    for (const auto& slot : Spin.freeSpinList) tell("spin", slot->Num());
    tell("spins", Spin.isAvailableFree(), Spin.isAvailableGem(), Spin.freeSpinIndex);
    // Desc and Counter are asked even if no mission was filled in, so both must have an answer for
    // an empty one.
    tell("missions", DailyMission.GetCompleteCount(), DailyMission.point, GuideMission.info.Desc(),
         GuideMission.info.Counter(), GuideMission.isDone, SpecialMission.IsTimeOver(),
         SpecialMission.GetAvailableRewardCount());
    for (const auto& badge : Badge.list) tell("badge", badge->id, badge->counter, badge->unlocked);
    tell("attendance", Attendance.day, Attendance.isAttendance, bool(Attendance.GetCurrent()));
    tell("letters", GiftBox.GetGiftCount(), MailBox.list.size());
    tell("arena", Dual.tier, Dual.flag, Dual.ticket.Get(), Dual.opponentList.size(), Dual.seasonRewardTable.size(),
         DualResult.win);
    // The chapter comes straight from the reply, so ChapterClearReward has to accept numbers for
    // which there is no chapter.
    tell("pickup", PickupGame.chapter, PickupGame.stage, PickupGame.ticket.Get(),
         PickupGame.ChapterClearReward(PickupGame.chapter));
    tell("minigames", MinigameRenewal.TotalStar(), MinigameRenewal.stageList.size(), Minigame.minigameCoin1.Coin(),
         Minigame.minigameCoin1.GetRemainTime(), LeagueEventGame.maxGold);
    return told.str();
}
