/*
 * Plays through the club's line-up screens: swapping players, ordering whom plays are made for,
 * raising levels, and advice on who should start. The screen tests open a page, tap cards, press
 * buttons by name and wait, while SetUp has put a fake server in place of the HTTP post. The deck
 * is compared after a refusal and again after a success, because it may change only once the
 * server has agreed. Other tests ask Fives directly, which works on its own copy of the deck.
 * Cases in a loop share one club, so the loops set again what an earlier case may have changed.
 */
#include "game/api/HttpRequest.h"
#include "game/court_player/Posetion.h"
#include "game/people/PlayerCard.h"
#include "game/records/League.h"
#include "game/records/Missions.h"
#include "game/team/PageTeamOption.h"
#include "game/team/PageTeamSubstitution.h"
#include "game/team/TeamPage.h"
#include "tests/game/lobby/InLobby.h"

namespace Data = VX::Data;

namespace {

using Order = std::vector<int>;

/// A club of twelve: 1 to 5 start, 6 to 10 come on for them, 11 and 12 look on. Its league allows the 25 stars that it
/// has. Each level costs 10 dollars.
class LineupTest : public InLobby {
protected:
    void SetUp() override {
        InLobby::SetUp();
        for (const std::string table : {"Team_Lang", "Tuto_Lang"})
            kuJsonTable::loadFromFile("LanguageTable/" + table, table, "NAME");
        // The ten who play have 5 x 3 + 5 x 2 = 25 stars, exactly the limit. Of the two who look
        // on, 11 has 4 and 12 has 2, so that swaps can go over the limit, keep to it or fall below
        // it.
        constexpr int grades[] = {3, 3, 3, 3, 3, 2, 2, 2, 2, 2, 4, 2};
        const auto level = std::make_shared<PlayerLevelTable>(
            1, Json::Parse(R"({"COST_2": 10, "COST_3": 10, "COST_4": 10, "INCOME_3": 1})"));
        const auto rank = std::make_shared<PlayerRankTable>(1, Json::Parse(R"({"RANK_ID": 1, "RANK_LV_STACK": 100})"));
        Data::PlayerList.maxRank = 7;
        for (int id = 1; id <= 12; id++) {
            const auto player = std::make_shared<Data::Player>();
            player->itemId = player->stat.ID = id;
            player->stat.GRADE = grades[id - 1];
            player->levelTable = level;
            player->rankTable = rank;
            Data::PlayerList.list.push_back(player);
        }
        Data::Deck.main = {1, 2, 3, 4, 5};
        Data::Deck.sub = {6, 7, 8, 9, 10};
        Data::League.starCab = 25;
        // The fake server. Requests under /player/ use up one character of refusals whether they
        // are refused or not, so -x lets the first pass and refuses the second; a /deck/ request
        // uses one up only if it is an x. The balance is set before the refusal is answered, as if
        // a match had paid in between. The answer goes through AnswerLater, so callers can't count
        // on having it when post returns.
        VX::Http::HttpRequest::post = [this](const std::string& uri, const Form& form, auto done) {
            const bool player = uri.find("/player/") != std::string::npos;
            const bool refused = (player || uri.find("/deck/") != std::string::npos) && refusals.starts_with('x');
            if (player || refused) refusals.erase(0, 1);
            if (refused && balance) Data::Account.money = balance;
            for (const auto& [name, id] : form.Fields())
                if (name == "itemId") asked += (uri.ends_with("/rankUp") ? " r" : " ") + id;
            AnswerLater([=] {
                done(refused ? Http::Reply{Http::Outcome::Refused, "3001"} : Http::Reply{Http::Outcome::Success, "{}"});
            });
        };
    }
    // The records are global and outlive the test, so they are emptied here, after the lobby that
    // shows them has been taken down.
    void TearDown() override {
        InLobby::TearDown();
        Data::ForgetAccount();
    }
    static std::shared_ptr<Data::Player> Man(int id) { return Data::PlayerList.Get(id); }
    /// The cards on the boards of that page, by slot.
    static PlayerCard& Card(const Component& page, int slot) {
        // The slot is the place among the cards whose name starts with list; others on the page
        // are skipped. A slot that isn't there throws instead of pressing a wrong card.
        std::vector<PlayerCard*> cards;
        for (PlayerCard* card : page.object().AllBelow<PlayerCard>(false))
            if (card->object().name.starts_with("list")) cards.push_back(card);
        return *cards.at(size_t(slot));
    }
    static void Tap(const Component& page, int slot) { Press(Card(page, slot)); }

    std::string refusals;  // an x for each request that the server refuses
    uint64_t balance = 0;  // known before a refusal comes; 0: no other than before
    std::string asked;     // whose level, or with an r whose rank
};

TEST_F(LineupTest, APlayerTakesAnothersPlace) {
    // Swapping 11 for a starter makes 25 - 3 + 4 = 26 stars, fine with a limit of 26 and refused
    // with 25. A club already over its limit, 25 against 20, may still swap as long as the sum
    // doesn't rise. When a starter looks for a replacement, 12 is shown in slot 0 and moves the
    // bench along by one, which is why slot 3 is 8 and not 9.
    const struct {
        const char* what;
        int in;
        bool starters;  // are shown
        int slot;
        Order main, sub;  // none: it is against the rules
        int stars = 25;
    } cases[] = {
        {"two starters", 2, true, 3, {1, 4, 3, 2, 5}, {6, 7, 8, 9, 10}},
        {"from the bench", 7, true, 0, {7, 2, 3, 4, 5}, {6, 1, 8, 9, 10}},
        {"from the bench for a starter", 1, false, 3, {8, 2, 3, 4, 5}, {6, 7, 1, 9, 10}},
        {"the new one for a starter comes first", 1, false, 0, {12, 2, 3, 4, 5}, {6, 7, 8, 9, 10}},
        {"a new one", 12, false, 4, {1, 2, 3, 4, 5}, {6, 7, 8, 9, 12}},
        {"a star", 11, true, 4, {1, 2, 3, 4, 11}, {6, 7, 8, 9, 10}, 26},
        {"a star too many", 11, true, 4, {}, {}},
        {"stars that the club has anyway", 7, true, 0, {7, 2, 3, 4, 5}, {6, 1, 8, 9, 10}, 20},
        {"as many stars as before", 12, false, 0, {1, 2, 3, 4, 5}, {12, 7, 8, 9, 10}, 20},
        {"fewer", 12, true, 0, {12, 2, 3, 4, 5}, {6, 7, 8, 9, 10}, 20},
    };
    const Order option = Data::Deck.option = {2, 0, 4, 1, 3};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        const Order main = Data::Deck.main = {1, 2, 3, 4, 5}, sub = Data::Deck.sub = {6, 7, 8, 9, 10};
        Data::League.starCab = one.stars;
        PageTeamSubstitution& page = lobby->Get<PageTeamSubstitution>();
        // The page is the same object in each case, so the mark of an earlier swap has to go.
        page.bDone = false;
        page.Open(Man(one.in), one.starters, true);
        Wait(0.5);
        // Cards that may not be chosen are dimmed. Tapping one gives the hint about stars and
        // leaves the page open, so it is closed by hand before the next case.
        EXPECT_EQ(Card(page, one.slot).Get<Element>()->Alpha() < 1, one.main.empty());
        Tap(page, one.slot);
        if (one.main.empty()) {
            EXPECT_EQ(Heard(), kuJsonTable::getLocalData("Tuto_Lang", "TIP_STARCAB_001"));
            EXPECT_FALSE(page.bDone);
            page.Close();
            continue;
        }
        // This second tap must change nothing. The deck is still the old one here, since a swap
        // waits for OnSave.
        Tap(page, (one.slot + 1) % 5);  // one swap at a time
        EXPECT_EQ(Data::Deck.main, main);
        // The one x is used up by the first save, so the same button succeeds the second time.
        // That also shows that a refusal keeps both the page and the chosen swap.
        refusals = "x";
        Press("OnSave");
        Wait(0.5);
        EXPECT_NE(Heard(), "");
        EXPECT_EQ(Data::Deck.main, main) << "the server has refused";
        EXPECT_EQ(Data::Deck.sub, sub);
        Press("OnSave");
        Wait(0.5);
        EXPECT_EQ(Data::Deck.main, one.main);
        EXPECT_EQ(Data::Deck.sub, one.sub);
        EXPECT_EQ(Data::Deck.option, option) << "only he changes whom plays are made for first";
        EXPECT_FALSE(page.IsShown());
    }
}

/// The others keep the order that the player has given them.
TEST_F(LineupTest, PlaysAreMadeForANewStarterBeforeWeakerOnes) {
    // Player 7 takes slot 0. Without that slot the old order is 2, 4, 1, 3 with ratings 80, 74, 70
    // and 65, and he goes in front of the first who is weaker: with 90 at the head, with 75 after
    // slot 2, with 60 at the end. The place that slot 0 had before doesn't count.
    const struct {
        int rating;
        Order order;
    } cases[] = {{90, {0, 2, 4, 1, 3}}, {75, {2, 0, 4, 1, 3}}, {60, {2, 4, 1, 3, 0}}};
    constexpr int ratings[] = {50, 70, 80, 65, 74};
    for (size_t slot = 0; slot < 5; slot++) Man(int(slot) + 1)->stat.STAT.fill(ratings[slot]);
    for (const auto& one : cases) {
        SCOPED_TRACE(one.rating);
        Data::Deck.main = {1, 2, 3, 4, 5};
        Data::Deck.option = {2, 4, 1, 0, 3};
        Man(7)->stat.STAT.fill(one.rating);
        Fives fives = Fives::Present();
        ASSERT_TRUE(fives.Swap(Man(7), Man(1)));
        EXPECT_EQ(fives.OrderWith({Man(7), Man(1)}), one.order);
    }
}

/// The best come first; of equal ones, guards come before centers.
TEST_F(LineupTest, TheCoachRecommendsAnOrder) {
    // In the first case the guard goes before the center, both at 80, and GF before FC, both at
    // 75. The order doesn't simply follow these numbers: in the second, FC in slot 2 goes ahead of
    // F in slot 4. In the third the center leads by rating alone, and equal guards keep the order
    // of their slots.
    enum { C = 1, CF, FC, F, FG, GF, G };
    const struct {
        std::vector<std::pair<int, int>> ratings;  // and positions
        Order order;
    } cases[] = {{{{85, F}, {80, C}, {80, G}, {75, FC}, {75, GF}}, {0, 2, 1, 4, 3}},
                 {{{70, C}, {70, CF}, {70, FC}, {70, FG}, {70, F}}, {3, 2, 4, 1, 0}},
                 {{{70, G}, {70, G}, {71, G}, {70, G}, {72, C}}, {4, 2, 0, 1, 3}}};
    PageTeamOption& page = lobby->Get<PageTeamOption>();
    for (const auto& one : cases) {
        for (size_t slot = 0; slot < 5; slot++) {
            PlayerStat& stat = Man(int(slot) + 1)->stat;
            stat.STAT.fill(one.ratings[slot].first);
            stat.POSTION_DETAIL = one.ratings[slot].second;
        }
        page.Init();
        Wait(0.5);
        Press("RecommandButton");
        Wait(0.5);
        Press("OnSave");
        Wait(0.5);
        EXPECT_EQ(Data::Deck.option, one.order);
        EXPECT_FALSE(page.IsShown());
    }
}

TEST_F(LineupTest, ThePlayerChoosesAnOrder) {
    PageTeamOption& page = lobby->Get<PageTeamOption>();
    page.Init();
    Wait(0.5);
    Tap(page, 4);  // nobody has asked for another order yet
    Press("OnEdit");
    Wait(0.1);
    // The second tap on slot 0 is ignored, so only four slots are chosen and the order is
    // unfinished. Later the same taps with slot 3 added give 2, 0, 4, 1, 3, which would fail if
    // cancelling had left old choices behind.
    for (int slot : {2, 0, 0, 4, 1}) Tap(page, slot);
    Press("OnCancel");  // an unfinished order is given up
    Wait(0.1);
    Press("OnEdit");
    Wait(0.1);
    for (int slot : {2, 0, 0, 4, 1, 3}) Tap(page, slot);
    refusals = "x";
    Press("OnSave");
    Wait(0.5);
    EXPECT_NE(Heard(), "");
    EXPECT_EQ(Data::Deck.option, Order());
    Press("OnSave");
    Wait(0.5);
    EXPECT_EQ(Data::Deck.option, Order({2, 0, 4, 1, 3}));

    // This time all five are chosen, so it is the missing OnSave alone that keeps the old order.
    page.Init();
    Wait(0.5);
    Press("OnEdit");
    Wait(0.1);
    for (int slot = 0; slot < 5; slot++) Tap(page, slot);
    page.Close();
    EXPECT_EQ(Data::Deck.option, Order({2, 0, 4, 1, 3})) << "left without saving";
}

TEST_F(LineupTest, WhoeverIsBetterIsOfferedAPlace) {
    enum { Center = 1, Forward, Guard, FG = 5 };
    constexpr int two = 1, three = 4;  // skills that score so much
    ASSERT_EQ(PosetionList::Get().SkillPoint(two), 2);
    ASSERT_EQ(PosetionList::Get().SkillPoint(three), 3);
    // Starters 1 and 2 are guards, 3 and 4 forwards, 5 a center; mostly they rate 61 to 65, and
    // the bench 10. Newcomer 12 takes the place of the weakest in his position, so a guard
    // replaces 1 but a forward 3. With FG the third starter can also stand in as a guard, and a
    // forward may then replace 1. At 13 he is just 3 above the bench, too little for advice. As a
    // center of 61 he doesn't beat the 65 of 5 and gets the place of 10.
    const struct {
        const char* what;
        int rating, position, grade, condition, out;  // out: whose place he could take, 0 nobody's
        int hero = 0;                                 // of the last win
        int shooter = 0;                              // whose skill scores three
        int better = 1;                               // how much each starter is than the one before
        int detail = 0;                               // positions of the third starter
    } cases[] = {{"the weakest", 80, Guard, 2, Data::PlayerCondition::Normal, 1},
                 {"nobody is much worse", 13, Guard, 2, Data::PlayerCondition::Normal, 0},
                 {"a star too many", 80, Guard, 4, Data::PlayerCondition::Normal, 0},
                 {"he is injured", 80, Guard, 2, Data::PlayerCondition::Injury, 0},
                 {"never the hero", 80, Guard, 2, Data::PlayerCondition::Normal, 2, 1},
                 {"so does the shooter", 80, Guard, 2, Data::PlayerCondition::Normal, 2, 0, 1, 0},
                 {"a forward, although the guards are weaker", 80, Forward, 2, Data::PlayerCondition::Normal, 3},
                 {"for a guard, since the third starter is one too", 80, Forward, 2, Data::PlayerCondition::Normal, 1,
                  0, 0, 1, FG},
                 {"nobody is worse but on the bench", 61, Center, 2, Data::PlayerCondition::Normal, 10}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        for (int id = 1; id <= 12; id++) {
            PlayerStat& stat = Man(id)->stat;
            stat.POSTION = id <= 2 ? Guard : id <= 4 ? Forward : Center;
            // In the shooter's case better is 0 and all starters rate 60, so that nothing but the
            // skill tells 1 from 2.
            stat.STAT.fill(id > 5 ? 10 : 60 + id * one.better);
            stat.S_SKILL = id == one.shooter ? three : two;
        }
        Man(3)->stat.POSTION_DETAIL = one.detail;
        Data::Player& man = *Man(12);
        man.stat.POSTION = one.position;
        man.stat.GRADE = one.grade;
        man.condition = one.condition;
        man.stat.STAT.fill(one.rating);
        Fives::hero = one.hero;
        const Fives::Exchange advice = Fives::Present().Advice();
        const auto& [in, out, moves] = advice;
        EXPECT_EQ(out ? out->itemId : 0, one.out);
        EXPECT_EQ(in, out ? Man(12) : nullptr);
        Fives fives = Fives::Present();
        const bool fit = one.condition == Data::PlayerCondition::Normal, allowed = one.grade == 2;
        // This list is wider than the advice: with a rating of 13 he still heads it, being the
        // best of those who don't start, though no swap is recommended.
        EXPECT_EQ(fives.Substitutes(Man(1)).front() == Man(12), fit && allowed) << "who could play for a starter";
        // Following advice without a swap must do no harm. A starter who makes way goes to the
        // bench, whereas 10, put out from the bench, leaves the ten.
        fives.Follow(advice);
        EXPECT_EQ(out && std::ranges::count(fives.sub, out), one.out >= 1 && one.out <= 5) << "a starter stays there";
    }
}

/// The club's server answers without figures, so that only the dollars change.
TEST_F(LineupTest, TheFiveGrowUntilTheDollarsRunOut) {
    // Levels go round the five in turn, so 75 dollars buy seven and leave 5. Whoever has been
    // refused is passed over in the next round. In the third case the first level leaves 50, the
    // refusal brings 55, and five more levels take that down to 5. A refusal of the fifth ends the
    // run with 30 unspent and without the closing message. A full rank, exp 100 of 100, is raised
    // without cost; at rank 7, which is maxRank, such a player is skipped.
    const struct {
        const char* what;
        uint64_t money;
        std::string refusals, asked;
        uint64_t left = 0;
        bool done = true;  // he is told so
        std::function<void()> given = [] {};
        uint64_t balance = 0;  // that a match brings before the refusal
    } cases[] = {
        {"once round and on", 75, "", " 1 2 3 4 5 1 2", 5},
        {"a refusal on the way", 60, "-x", " 1 2 3 4 5 1 3", 0},
        {"a match earns 5 before a refusal", 60, "-x", " 1 2 3 4 5 1 3", 5, true, [] {}, 55},
        {"a refusal at the end", 70, "----x", " 1 2 3 4 5", 30, false},
        {"a rank is full", 20, "", " 1 r2 3", 0, true, [] { Man(2)->exp = 100; }},
        {"at the top", 60, "", " 1 2 4 5 1 2", 0, true,
         [] {
             Man(3)->rankTable =
                 std::make_shared<PlayerRankTable>(61, Json::Parse(R"({"RANK_ID": 7, "RANK_LV_STACK": 100})"));
             Man(3)->exp = 100;
         }},
        {"the bench", 20, "", " 6 7", 0, true, [] { Press("OnSwitchTeam"); }},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        // Leaving for another tab and coming back opens the team page anew, so the bench shown by
        // one case isn't carried into the next.
        lobby->bottomButtonPlay->Set(true);
        lobby->bottomButtonTeam->Set(true);
        Wait(0.5);
        // Player 6 still has the rank table from SetUp, which undoes the table of rank 7. It has
        // to happen before given, or the case's own settings would be lost.
        for (int id = 1; id <= 5; id++) Man(id)->exp = 0, Man(id)->rankTable = Man(6)->rankTable;
        one.given();
        Data::Account.money = one.money;
        Wait(0.1);
        Press("OnUpgradeAll");
        Wait(0.5);
        // Cleared and set just before the confirmation, so that requests made while the page was
        // opening neither show in asked nor use up a refusal.
        asked.clear();
        refusals = one.refusals;
        balance = one.balance;
        Press("OnOkRelease");
        Wait(2);
        EXPECT_EQ(asked, one.asked);
        EXPECT_EQ(Data::Account.money, one.left);
        EXPECT_EQ(Heard().starts_with(kuJsonTable::getLocalData("Team_Lang", "DES_TEAM_0009")), one.done);
    }
    Data::Account.money = 9;
    Wait(0.1);
    Press("OnUpgradeAll");
    EXPECT_EQ(Heard(), "") << "he is asked for dollars that he hasn't got";
}

/// The ten are at their limit of stars, and the weakest on the bench has too few to make room.
TEST_F(LineupTest, WhoeverMakesWayStaysInTheTenIfHeIsBetterThanSomebody) {
    // The ten have 9 x 2 + 1 = 19 stars. Newcomer 12 with 70 replaces 5, the weakest starter with
    // 58. He in turn beats the 40 of 6, but taking that place would make 20 stars, so he has to
    // displace one of those rated 50. It can't be 7, the only one with position 2, which leaves 8,
    // 9 or 10.
    const std::map<int, int> ratings = {{5, 58}, {6, 40}, {12, 70}};
    for (int id = 1; id <= 12; id++) {
        PlayerStat& stat = Man(id)->stat;
        stat.GRADE = id == 6 ? 1 : 2;
        stat.POSTION = id == 7 ? 2 : 1;
        stat.STAT.fill(ratings.contains(id) ? ratings.at(id) : id <= 5 ? 60 : 50);
    }
    Data::League.starCab = 19;
    Fives fives = Fives::Present();
    fives.Follow(fives.Advice());
    EXPECT_EQ(std::ranges::count(fives.main, Man(12)), 1);
    EXPECT_EQ(std::ranges::count(fives.sub, Man(5)), 1);
    EXPECT_EQ(fives.sub[1], Man(7)) << "nobody else there plays his position";
}

/// Once the guide has come so far, the club's crest has a ring round it, until it has been seen twice.
TEST_F(LineupTest, TheCrestIsPointedOutTwice) {
    // The visits build on each other and can't be reordered. Mission 9 shows no ring at first, but
    // does after 10 has been reached; these are the two sightings, and from then on even mission
    // 10 shows none.
    const std::pair<int, bool> visits[] = {{9, false}, {10, true}, {9, true}, {10, false}, {11, false}};
    for (const auto& [mission, ring] : visits) {
        Data::GuideMission.info.id = mission;
        lobby->bottomButtonPlay->Set(true);
        lobby->bottomButtonTeam->Set(true);
        bool seen = false;
        // The ring counts only if it is active, since an object that is merely there but switched
        // off isn't seen.
        lobby->Get<TeamPage>().object().Each(
            [&](const Object& object) { seen |= object.name == "TopMainTeamFoucsfxRing" && object.Active(); });
        EXPECT_EQ(seen, ring) << mission;
    }
}

}  // namespace
