/*
 * Plays whole matches without a court and prints their averages, so that the balance of the game
 * can be judged in numbers. The constructor loads the tables and sets the levels, then each match
 * needs MakeClubs followed by PlayMatch. Both work on shared state such as Deck, League,
 * PlayerList, SetPlay and Match(), so a match's results must be read before the next one is set
 * up. Simulate drives this twice: first with equal clubs, whose figures a Tally gathers, then with
 * one club better by a fixed margin.
 */
#include "game/match/Simulation.h"

#include <numeric>

#include "engine/json/JsonBuilder.h"
#include "engine/services/Random.h"
#include "game/core/Chance.h"
#include "game/core/kuJsonTable.h"
#include "game/court_player/MatchView.h"
#include "game/court_player/Player.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/records/League.h"
#include "game/records/MatchTables.h"
#include "game/records/PlayerList.h"

using VX::Data::Deck;
using VX::Data::League;

namespace {

constexpr int topLeague = 1, tacticsLevel = 8;

/// Reads what the club server would send: its own files hold objects where its replies have rows.
Json FromServer(const std::string& file) {
    // The path is relative, so the program has to be started from the folder that holds
    // server/data.
    std::ifstream in("server/data/" + file);
    return Json::Parse(std::string(std::istreambuf_iterator<char>(in), {}));
}
// The keys are dropped and only the values stay, so that {"a": 1, "b": 2} becomes the row [1, 2].
// From then on a value is known by its place alone.
JsonBuilder Rows(const Json& objects) {
    std::vector<std::vector<JsonBuilder>> rows;
    for (const Json& object : objects) {
        rows.emplace_back();
        for (const Json& value : object) rows.back().push_back(value);
    }
    return rows;
}
Json Reply(const JsonBuilder& reply) { return Json::Parse(reply.Text()); }

// TacticsOffense::list must be loaded already, because the levels are written straight into its
// entries.
void LearnTactics() {
    JsonBuilder tactics;
    tactics["lvTable"] = Rows(FromServer("tactics-levels.json"));
    for (const auto& tactic : TacticsOffense::list) tactic->level = tacticsLevel;
    VX::Data::TacticsOff.SetData(Reply(tactics));

    const Json plays = FromServer("setplays.json");
    JsonBuilder known;
    known["lvTable"] = Rows(plays["levels"]);
    known["list"] = Rows(plays["plays"]);
    VX::Data::SetPlay.SetData(Reply(known));
    for (const auto& play : VX::Data::SetPlay.list) play->level = tacticsLevel;
}

/// Chooses the five set plays that work best with that offence.
void ChooseSetPlays(int offense) {
    // This copies the list but not the plays it points to: sorting leaves the shared order alone,
    // while the flags set below reach the real plays. A rate of 40 for 3 points (120) goes before
    // a rate of 50 for 2 points (100), and equal products keep their order.
    auto plays = VX::Data::SetPlay.list;
    std::ranges::stable_sort(plays, std::greater(),
                             [=](const auto& play) { return VX::Data::SetPlay.GetRate(*play, offense) * play->point; });
    // The flag is written for the plays that miss the cut too, so each call replaces the choice of
    // the one before.
    for (size_t n = 0; n < plays.size(); n++) plays[n]->used = n < VX::Data::SetPlay::MaxCount;
}

/// Guards, forwards and a centre with three to five stars, first the starters, then the bench.
std::vector<int> DrawPlayers() {
    constexpr int positions[] = {3, 3, 2, 2, 1};
    std::vector<int> ids;
    // Draws until all ten places are filled, so the table needs at least four different players
    // for position 3, four for position 2 and two for position 1, all with grade 3 or more. The
    // place decides the position: with 7 men drawn, 7 % 5 = 2 asks for a 2.
    while (ids.size() < 10) {
        const int id = kuUtil::Random(1, kuJsonTable::getTableSize("Player"));
        const bool fits = kuJsonTable::getInt("Player", id, "POSTION", 0) == positions[ids.size() % 5] &&
                          kuJsonTable::getInt("Player", id, "GRADE", 0) >= 3;
        if (fits && std::ranges::count(ids, id) == 0) ids.push_back(id);
    }
    return ids;
}

/// Returns what has to be added to each of the player's ratings.
std::vector<int> ToMean(int id, int mean) {
    PlayerStat stat;
    stat.Load(id);
    const int sum = std::accumulate(stat.STAT.begin(), stat.STAT.end(), 0);
    // All ten ratings get the same shift, so a player's strengths and weaknesses stay as far apart
    // as they were. With a sum of 683 and a mean of 75, 75 - 68.3 = 6.7 is rounded to 7, which
    // makes the new mean 75.3. The shift is negative for a player who is above the mean.
    return std::vector<int>(10, int(std::lround(mean - float(sum) / 10)));
}

}  // namespace

void LoadMatchTables() {
    kuJsonTable::loadFromFile("9_Table/Player", "Player", "ID");
    // These tables are keyed by STAT_POINT instead of an ID.
    for (const char* shots : {"Shot3Point", "Shot2Point", "ShotPaintZone", "ShotFreeThrow"})
        kuJsonTable::loadFromFile(std::string("9_Table/") + shots, shots, "STAT_POINT");
    TacticsOffense::Load();
    TacticsDefense::Load();
    LeaguePosetion::Load();
    for (int family = 1; family <= TacticsList::families; family++) TacticsList::Load(family);
    TacticsPlayer::Load();
    ReboundTable::Load();
    AssistTable::Load();
    PlayerLevelTable::Load();
    PlayerRankTable::Load();
}

Simulation::Simulation() {
    LoadMatchTables();
    League.league = topLeague;
    GameInfo::gameType = GameType::Regular;
    LearnTactics();
    // If a scene already has an IngameInfo, that one is used and own stays empty, so the
    // destructor removes only what was made here.
    if (!Find<IngameInfo>()) {
        own = Object::Create("Match");
        own->Add<IngameInfo>();
        own->Add<PosetionManager>();
    }
    Match().me.bAutoSkill = true;
}

Simulation::~Simulation() {
    if (own) own->DestroyNow();
}

void Simulation::MakeClubs(int myMean, int otherMean) {
    const std::vector<int> ids = DrawPlayers();
    VX::Data::LeagueOpponentInfo& opponent = *League.oppInfoRegular;
    Deck.main = opponent.main = {ids.begin(), ids.begin() + 5};
    Deck.sub = opponent.sub = {ids.begin() + 5, ids.end()};
    // Without this the players of earlier matches would pile up in the list.
    VX::Data::PlayerList.list.clear();
    for (size_t n = 0; n < ids.size(); n++) {
        VX::Data::PlayerList.AddNewPlayer(ids[n]);
        VX::Data::PlayerList.list.back()->InitStats(ToMean(ids[n], myMean));
        // The opponent's shifts are stored by place, in the order of ids: 0 to 4 are the starters
        // and 5 to 9 the bench.
        opponent.stats[n] = ToMean(ids[n], otherMean);
    }
    TacticsOffense::tacticsOffenseId = RandomPick(TacticsOffense::list)->KEY;
    TacticsDefense::tacticsDefenseId = RandomPick(TacticsDefense::list)->KEY;
    opponent.tactic_off = RandomPick(TacticsOffense::list)->KEY;
    opponent.tactic_off_lv = tacticsLevel;
    opponent.tactic_def = RandomPick(TacticsDefense::list)->KEY;
    // Both clubs choose through the same used flags, so the order matters. The opponent's plays
    // are chosen first and copied, and only then does the last call set the flags for the user's
    // own offence.
    ChooseSetPlays(opponent.tactic_off);
    opponent.setplay.clear();
    for (const auto& play : VX::Data::SetPlay.GetUsedList())
        opponent.setplay.push_back(std::make_shared<VX::Data::SetPlayInfo>(*play));
    ChooseSetPlays(TacticsOffense::tacticsOffenseId);
}

void Simulation::PlayMatch() {
    IngameInfo& match = Match();
    match.InitOpponent();
    match.InitTactics();
    Manager().SimulateMatch();
    Loop::Step(0);  // in each frame the engine forgets the men who have left the court
}

// ---- Measuring

namespace {

/// Sums up what both clubs do.
struct Tally : MatchView {
    Tally() { Use(); }
    void UpdatePosetion() override {
        // A possession that ends up without a shooter counts as a turnover, whichever club had the
        // ball.
        turnovers += !Manager().stagePosetion.shotPlayer;
        // Only the user's club is counted here, which is enough for the bench's share.
        for (const Ref<Player>& man : Match().me.players) (man->bSubPlayer ? bench : starters)++;
    }
    void Add(const PlayInfo& side) {
        points += side.point;
        for (const Ref<Player>& player : side.GetPlayers()) {
            const PlayerInstantRecord& record = player->instantRecord();
            fga += record.FGA, fgm += record.FGM, tpa += record.TPA, tpm += record.TPM;
            fta += record.FTA, ftm += record.FTM, rebounds += record.REB, assists += record.AST;
        }
    }

    // These are doubles so that the averages and percentages made from them keep their fractions.
    double points = 0, fga = 0, fgm = 0, tpa = 0, tpm = 0, fta = 0, ftm = 0, rebounds = 0, assists = 0, turnovers = 0;
    double starters = 0, bench = 0;  // possessions that each of them has played
};

}  // namespace

void Simulate(int matches, uint64_t seed) {
    constexpr int usual = 75;
    // Seeding comes before the first draw, so that a run can be repeated with the same seed.
    Random::Seed(seed);
    Simulation simulation;
    const IngameInfo& match = Match();

    Tally tally;
    int overtimes = 0;
    double leads = 0;
    // The clock starts once the tables are loaded, so it measures only the making of clubs and the
    // matches.
    const auto begin = std::chrono::steady_clock::now();
    for (int n = 0; n < matches; n++) {
        simulation.MakeClubs(usual, usual);
        simulation.PlayMatch();
        tally.Add(match.me);
        tally.Add(match.other);
        // Squaring keeps leads of opposite sign from cancelling out: +6 and -8 give the root of
        // (36 + 64) / 2, about 7.1.
        leads += std::pow(match.Lead(), 2);
        overtimes += IngameInfo::quater > IngameInfo::MaxQuater();
    }
    const std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - begin;
    // Each match adds two clubs to the tally, so points and the like are averages for one club in
    // one match. The number of matches must be above 0, since it is a divisor below.
    const int clubs = 2 * matches;
    const std::pair<const char*, double> figures[] = {{"points", tally.points / clubs},
                                                      {"field goals %", 100 * tally.fgm / tally.fga},
                                                      {"three-pointers %", 100 * tally.tpm / tally.tpa},
                                                      {"free throws %", 100 * tally.ftm / tally.fta},
                                                      {"turnovers", tally.turnovers / clubs},
                                                      {"rebounds", tally.rebounds / clubs},
                                                      {"assists", tally.assists / clubs},
                                                      {"bench %", 100 * tally.bench / (tally.starters + tally.bench)},
                                                      {"overtime %", 100. * overtimes / matches},
                                                      {"spread of the leads", std::sqrt(leads / matches)}};
    for (const auto& [name, value] : figures) std::printf("%s: %.1f\n", name, value);

    for (const int better : {1, 4, 8, 15}) {
        int wins = 0, clear = 0, ahead = 0;
        for (int n = 0; n < matches; n++) {
            // The better club changes sides with each match, so an advantage of either side evens
            // out. With better = 4, match 0 is played at 75 against 79 and match 1 at 79 against
            // 75.
            const bool mine = n % 2;
            simulation.MakeClubs(usual + mine * better, usual + !mine * better);
            simulation.PlayMatch();
            // Turned so that a positive lead means that the better club has won, whichever side it
            // played on.
            const int lead = mine ? match.Lead() : -match.Lead();
            wins += lead > 0;
            clear += lead >= 6;
            ahead += lead;
        }
        std::printf("%d points better: wins %.0f %%, by 6 or more %.0f %%, %+.1f on average\n", better,
                    100. * wins / matches, 100. * clear / matches, double(ahead) / matches);
    }
    // The time covers the first series only, hence the division by matches and not by all that
    // were played.
    std::printf("milliseconds a match: %.2f\n", passed.count() / matches);
}
