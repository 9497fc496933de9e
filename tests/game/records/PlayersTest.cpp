/*
 * Checks the reckoning behind single players: growth, ratings, season and career records, legends,
 * tactics and set plays, and whether names fit their boxes. The tests build a Player or fill a
 * list from short JSON, change a few figures by hand and compare with numbers worked out
 * beforehand. A match goes into instantRecord first, and UpdateStat then carries it over to the
 * season and the career. Rows got from a table are shared, so a figure changed in one is seen by
 * the code that looks it up later.
 */
#include "engine/json/JsonBuilder.h"
#include "engine/text/TextBlock.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/records/League.h"
#include "game/records/MatchTables.h"
#include "game/records/PlayerList.h"
#include "tests/game/records/Club.h"

namespace VX::Data {
namespace {

TEST_F(Club, PlayersGrowUpToTheirNextRank) {
    Player player;
    player.SetData(24);
    const int cost = player.Cost();
    int levels = 0;
    // LevelUp answers false once the rank is full, which ends the loop at rankLv 10. The hidden
    // level counts from 1, hence one more than the steps taken.
    for (; player.LevelUp(); levels++) EXPECT_EQ(player.Rank(), 1) << "another rank is the server's to give";
    EXPECT_EQ(player.rankLv, 10);
    EXPECT_EQ(player.RankPoint(), 10);
    EXPECT_EQ(player.levelHidden, levels + 1);
    EXPECT_GT(player.Cost(), cost);

    // The last two lists belong together by place: stat 3 gains 12 and stat 7 gains 9. There is no
    // stat 99, so the 5 is dropped.
    player.UpdateRankUp(0, 51, 11, {12, 9, 5}, {3, 7, 99});
    EXPECT_EQ(player.Rank(), 2);
    EXPECT_EQ(player.RankPoint(), 0);
    EXPECT_EQ(player.Stat(3), player.stat.STAT[3] + 12);
    EXPECT_EQ(player.Stat(7), player.stat.STAT[7] + 9);
    EXPECT_EQ(player.Stat(4), player.stat.STAT[4]);
    EXPECT_TRUE(player.IsStatMax(11));
    player.statIncrement[3] = player.stat.STAT_MAX[3] + 1;
    EXPECT_TRUE(player.IsStatMax(3)) << "new tables may leave him less room than he has used";
}

TEST_F(Club, RatingsAreRoundedAsTheTablesCount) {
    PlayerStat stat;
    // The numbers fit a tenth of the sum plus 5, with halves going to the even neighbour: 62.5
    // becomes 62 and gives 67, 63.5 becomes 64 and gives 69. Rounding halves up would give 68 for
    // the first.
    for (const auto& [sum, overall] : {std::pair(625, 67), std::pair(635, 69), std::pair(634, 68)}) {
        stat.STAT.fill(0);
        stat.STAT[1] = sum;
        EXPECT_EQ(stat.Overall(), overall) << sum;
    }
    Player player;
    // InitStats reads the increments and the condition through this pointer. From 80 + 5 = 85,
    // fatigue leaves nine tenths, 76.5 and so 76, and injury eight tenths, 68.
    player.stat.player = &player;
    player.stat.STAT[6] = 80;
    player.statIncrement[6] = 5;
    for (const auto& [condition, rating] :
         {std::pair(PlayerCondition::Normal + 0, 85), std::pair(PlayerCondition::Fatigue + 0, 76),
          std::pair(PlayerCondition::Injury + 0, 68), std::pair(0, 85)}) {
        player.condition = condition;
        player.stat.InitStats();
        EXPECT_EQ(player.stat.match[PlayerStat::Stat_Physical], rating) << condition;
    }
}

TEST_F(Club, TheBenchIsChosenByTwoTypesForEachPlace) {
    std::filesystem::create_directories(folder / "assets/tables");
    // The unnamed stream is closed at the end of this statement, so the file is complete before
    // Load reads it. Its second row must be ignored, and columns that are missing count as 0.
    std::ofstream(folder / "assets/tables/BenchSelect.json")
        << R"({"data": [{"P1_TYPE_1": 1, "P1_TYPE_2": 2, "P3_TYPE_1": 5, "P5_TYPE_2": 9}, {"P1_TYPE_1": 2, "P1_TYPE_2": 4}]})";
    Resources::AddFolder(folder / "assets");
    PlayerSelectBench bench;
    bench.Load();
    EXPECT_EQ(bench.TYPE, (decltype(bench.TYPE){{{1, 2}, {0, 0}, {5, 0}, {0, 0}, {0, 9}}}));
}

TEST_F(Club, TheRosterKeepsWhoIsHeldAndForgetsWhoLeaves) {
    League.season = 7;
    // A card for twelve seasons and one for eight; neither nonsense nor a ghost gets in.
    PlayerList.SetData(Json::Parse("[[1,1,0,1,-5], [11,1,0,1,6], 7, [], [0,1]]"));
    ASSERT_EQ(PlayerList.list.size(), 2u);
    ASSERT_EQ(PlayerList.retireList.size(), 1u);
    const std::shared_ptr<Player> held = PlayerList.Get(1);
    // Set once but counted twice, since UpdateStat adds instantRecord without emptying it: 20
    // points in season 7 and 20 in season 8 make 40. Rebounds keep their fractions in the sum.
    held->instantRecord.PTS = 20;
    held->instantRecord.REB = 0.75f;
    held->record.UpdateStat();
    League.season = 8;
    held->record.UpdateStat();
    EXPECT_EQ(held->record.Career().PTS, 40);
    EXPECT_EQ(held->record.ThisSeason().PTS, 20);
    EXPECT_EQ(held->record.Career().REB, 1.5f);
    EXPECT_EQ(held->record.Season(), 2);

    PlayerList.Remove(PlayerList.retireList.front());
    EXPECT_TRUE(PlayerList.retireList.empty()) << "who has gone can't retire";
    PlayerList.SetData(Json::Parse("[[11]]"));
    EXPECT_EQ(held->stat.ID, 1) << "a screen still shows him";
    PlayerList.AddNewPlayer(1);
    EXPECT_EQ(PlayerList.Get(1)->record.Career().PTS, 0);
    EXPECT_EQ(PlayerList.Get(1)->record.LastSeason(), 0);
    EXPECT_EQ(PlayerList.Get(1)->seasonBegin, 8);
}

TEST_F(Club, EachNameFitsInEachLanguage) {
    constexpr struct {
        const char* where;
        float size, width, height;
        bool family;  // without his first name
    } places[] = {{"small card", 36, 178, 90, false},
                  {"box score", 36, 218, 34, true},
                  {"title of a popup", 96, 320, 166, false}};
    for (const std::string language :
         {"EN", "KR", "FR", "JP", "CN", "CN_OLD", "DE", "ES", "PT", "RU", "TR", "IT", "AR"}) {
        // The language holds for the whole program, so it has to be set before names are read, and
        // English is put back after the loops.
        kuJsonTable::setLocalCode(language);
        Typesetter typesetter(language);
        for (int id = 1; id <= kuJsonTable::getTableSize("Player"); id++) {
            Player player;
            player.SetData(id);
            for (const auto& [where, size, width, height, family] : places) {
                TextBlock name;
                name.type = {Font::BebasNeue, size, 0.86f, 0.09f};
                name.text = family ? ShortName(player.stat.NAME()) : player.stat.NAME();
                name.Shape(typesetter);
                name.Fit(width, height);
                EXPECT_FALSE(name.text.empty() || name.IsCut()) << language << " " << name.text << ", " << where;
            }
        }
    }
    kuJsonTable::setLocalCode("EN");
}

TEST_F(Club, AssistsAreScaledToTheEvenSide) {
    const auto row = AssistTable::Get(1);
    row->NUM = {1.5f, 1.5f, 1.5f};
    Player player;
    player.SetData(1);
    // Times 1.5 these are 4.5 and 7.5, which go to the even 4 and 8. The scaled figure replaces
    // the raw one before it is added up, so the career has 4 + 8 + 0 = 12.
    for (const auto& [assists, counted] : {std::pair(3, 4), std::pair(5, 8), std::pair(0, 0)}) {
        player.instantRecord.AST = assists;
        player.record.UpdateStat();
        EXPECT_EQ(player.instantRecord.AST, counted);
    }
    EXPECT_EQ(player.record.Career().AST, 12);
    EXPECT_EQ(Percent(7, 9), 77);
    EXPECT_EQ(Percent(3, 0), 0);
}

TEST_F(Club, LegendsComeBackAsTheyWere) {
    Player player;
    player.SetData(Json::Parse("[7,23,0,80,3, 1,2,3,4,5,6,7,8,9,10, 1,2,3,4,5,6,7,8,9,10, 1]"));
    player.instantRecord.REB = 12.5f;
    player.instantRecord.FTM = 4;
    player.record.UpdateStat();
    player.record.Game() = 301;
    player.record.BestDef() = 2;
    const std::string packed = Legend::PackLegendData(player);
    EXPECT_TRUE(packed.starts_with(R"({"ID":"7", "SEASON":"3", "RANK":"3", "OVR":")")) << packed;

    // Stored data may come as an object or as text packed inside another reply, and both must give
    // the same legend. The empty reply after it must not wipe what was read.
    for (const Json& stored :
         {Json::Parse(packed),
          Json::Parse(JsonBuilder(std::map<std::string, std::string>{{"data", packed}}).Text())["data"]}) {
        Legend legend;
        legend.SetData(Json::Parse("[7, 3, 1, 1]"));
        legend.SetDataStats(stored);
        legend.SetDataStats(Json::Parse("{}"));
        EXPECT_EQ(legend.itemId, 7);
        EXPECT_EQ(legend.seasonBegin, 3);
        EXPECT_EQ(legend.rankId, 3);
        EXPECT_EQ(legend.overall, player.stat.Overall());
        EXPECT_EQ(legend.statIncrement, player.statIncrement);
        EXPECT_EQ(legend.stat.STAT_MAX, player.stat.STAT_MAX);
        EXPECT_EQ(legend.recordLegend.Game, 301);
        EXPECT_EQ(legend.recordLegend.REB, 12);
        EXPECT_EQ(legend.recordLegend.FTM, 4);
        EXPECT_EQ(legend.recordLegend.BestDef, 2);
    }
}

TEST_F(Club, TacticsHelpByTheirLevel) {
    // A buff is the third number of its level's row, plus the fourth if POS_BOUNS is 1, in
    // thousandths. Level 2 gives 60, so 0.06; level 99 falls back to the first row, 50 + 20, so
    // 0.07. Tactic 77 doesn't exist.
    TacticsOff.SetData(Json::Parse(R"({"list":[[1, 2], [4, 99], [77, 3]], "lvTable":[[1,5,50,20], [2,9,60,30]]})"));
    const auto own = TacticsOffense::Get(1), beyond = TacticsOffense::Get(4);
    own->BUFF = 2;
    own->POS_BOUNS = 0;
    beyond->POS_BOUNS = 1;
    EXPECT_EQ(own->GetBuffValueIf(PointType::TwoPoint), 0.06f);
    EXPECT_EQ(own->GetBuffValueIf(PointType::ThreePoint), 0);
    EXPECT_EQ(beyond->BuffValue(), 0.07f) << "beyond the table its first row counts";
    EXPECT_EQ(TacticsOffense::Get(1, 1)->BuffValue(), 0.05f);
    EXPECT_EQ(own->level, 2) << "an opponent's level is his own";

    // The first two plays are in use at level 2. The first scores three and has rate 35, plus its
    // own 10 for position 4, so 45; the second has 30, and the average without extras is 32.5. Of
    // the two not in use, the fourth asks for 90 and isn't open yet, so one is missing.
    SetPlay.SetData(Json::Parse(R"({"list":[[1,3,9,4,0,10,0,2,1], [2,2,9,1,0,0,0,2,1], [3,2,9,1,0,0,0,1,2],
                                            [4,2,9,1,0,0,90,1,2]],
                                    "lvTable":[[1,1,1,20,25], [2,1,1,30,35]]})"));
    EXPECT_EQ(SetPlay.GetUsedCount(), 2);
    EXPECT_EQ(SetPlay.GetMissingCount(), 1) << "nobody is called to what his level doesn't open yet";
    EXPECT_EQ(SetPlay.GetRate(*SetPlay.list[0], 4), 45);
    EXPECT_EQ(SetPlay.GetRate(*SetPlay.list[0], 5), 35);
    EXPECT_EQ(SetPlay.GetRate(2, 4), 0);
    EXPECT_EQ(SetPlay.GetAVG(), 32.5f);

    TacticsList::Load(1);
    std::vector<int> plays = TacticsList::Get(1, 1);
    EXPECT_GE(plays.size(), 15u);
    // Emptying the list that a caller got must leave the table's own list whole.
    plays.clear();
    EXPECT_FALSE(TacticsList::Get(1, 1).empty());
    EXPECT_TRUE(TacticsList::Get(2, 7).empty());
}

}  // namespace
}  // namespace VX::Data
