/*
 * Tests how a player is raised in his popup, and how his ratings and measures are written. The
 * fixture replaces the HTTP post function, collects the level counts that the popup reports and
 * sends the chosen answer a moment later. Open gives the club the exact price of some levels, so
 * that a test can tell from the money left how many were paid for. Levels and dollars change at
 * once while the finger is down; the server hears of them in one report after the release or the
 * closing.
 */
#include "game/team/PopupPlayer.h"

#include "engine/services/Files.h"
#include "engine/services/Preferences.h"
#include "game/api/HttpRequest.h"
#include "game/core/kuJsonTable.h"
#include "game/match/Simulation.h"
#include "game/people/PlayerFace.h"
#include "game/records/Account.h"
#include "tests/game/core/Played.h"

namespace Data = VX::Data;
using VX::Http::HttpRequest;

TEST(PanelPlayerStatsTest, ARatingIsWrittenWithItsLimitAndWhatHeHasGained) {
    // The limit is the gain still allowed above the base, so the bracket holds base plus limit: 60
    // + 8 = 68. Once the current value reaches that sum the whole line turns gold, which with a
    // limit of 0 is so from the start.
    const struct {
        int base, current, limit;
        const char* line;
    } cases[] = {{60, 60, 8, "60  <color=mute>(68)</color>"},
                 {60, 63, 8, "63  <color=mute>(68)</color>  <color=gain>+3</color>"},
                 {60, 68, 8, "<color=gold>68  (68)  +8</color>"},
                 {60, 60, 0, "<color=gold>60  (60)  +0</color>"}};
    for (const auto& one : cases)
        EXPECT_EQ(PanelPlayerStats::MakeStatString(one.base, one.current, one.limit), one.line);
}

namespace {

/// A player of the lowest grade in his popup. Five levels make a point of his rank, ten points the rank.
class PopupPlayerTest : public Played {
protected:
    void SetUp() override {
        Played::SetUp();
        Preferences::DeleteAll();
        LoadMatchTables();
        HttpRequest::post = [this](const std::string& uri, const Form& form, auto done) {
            EXPECT_TRUE(uri.ends_with("/player/levelUpCount"));
            for (const auto& [name, value] : form.Fields())
                if (name == "count") reported.push_back(std::stoi(value));
            // The member is read when the answer leaves, not when the request comes, so a test has
            // to set it before then.
            AfterReal(0.1f, [this, done] { done(answer); });
        };
    }
    void TearDown() override {
        PopUpController::Reset();
        HttpRequest::post = post;
        Data::ForgetAccount();
        Played::TearDown();
    }
    /// The club has dollars for so many levels.
    void Open(int levels) {
        player = std::make_shared<Data::Player>();
        player->SetData(208);
        Data::PlayerList.maxRank = 10;
        Data::Account.money = PriceOf(levels);
        popup = Screens::Open("PopupPlayer")->Get<PopupPlayer>();
        popup->Open(player);
        Wait(0.5);
    }
    // The price of going from level 1 up by so many levels: 3 adds the table's costs of levels 1,
    // 2 and 3, and 0 costs nothing.
    static uint64_t PriceOf(int levels) {
        uint64_t sum = 0;
        for (int level = 1; level <= levels; level++) sum += uint64_t(PlayerLevelTable::Get(level)->Cost(1));
        return sum;
    }

    const decltype(HttpRequest::post) post = HttpRequest::post;
    std::vector<int> reported;
    Http::Reply answer{Http::Outcome::Success, "{}"};
    std::shared_ptr<Data::Player> player;
    Ref<PopupPlayer> popup;
};

}  // namespace

TEST_F(PopupPlayerTest, AHeldButtonRaisesHimUntilItIsReleasedOrCanNoMore) {
    // One second gives 2 or 3 levels but three seconds at least 12, so the pace must grow during
    // the hold. A rank-up is due after 5 * 10 = 50 levels; there the raising stops although
    // dollars are left, and the button disappears.
    const struct {
        const char* when;
        int dollars;  // for so many levels
        double held;
        int least, most;
        bool rankUpDue = false;
    } cases[] = {{"a tap", 100, 0.1, 1, 1},       {"one second", 100, 1, 2, 3}, {"three seconds", 100, 3, 12, 20},
                 {"the last dollar", 3, 3, 3, 3}, {"not even one", 0, 2, 0, 0}, {"a rank-up", 100, 8, 50, 50, true}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.when);
        Open(one.dollars);
        reported.clear();
        Touches::Down(0, popup->btnUpgrade->Get<Element>()->Middle());
        Wait(one.held);
        Touches::Up(0);
        Wait(0.5);
        // A new player stands at level 1, so what he has gained is one less than his level.
        const int levels = player->levelHidden - 1;
        EXPECT_GE(levels, one.least);
        EXPECT_LE(levels, one.most);
        EXPECT_EQ(Data::Account.money, PriceOf(one.dollars) - PriceOf(levels));
        // A whole hold makes one report with the sum of its levels, and a hold that raised nothing
        // makes none.
        EXPECT_EQ(reported, levels ? std::vector{levels} : std::vector<int>());
        EXPECT_EQ(popup->btnUpgrade->object().Active(), !one.rankUpDue);
        popup->object().DestroyNow();
    }
}

TEST_F(PopupPlayerTest, WhatTheServerRefusesIsTakenBack) {
    answer = {Http::Outcome::Refused, "3001"};
    Open(100);
    Touches::Down(0, popup->btnUpgrade->Get<Element>()->Middle());
    Wait(1);
    // The levels are already his before the server has been asked; the refusal has to undo level,
    // experience and dollars together.
    EXPECT_GT(player->levelHidden, 1);
    Touches::Up(0);
    Wait(1);
    EXPECT_EQ(player->levelHidden, 1);
    EXPECT_EQ(player->exp, 0);
    EXPECT_EQ(Data::Account.money, PriceOf(100));
    EXPECT_TRUE(popup->btnUpgrade->Interactable());
}

/// The match goes on behind the popup. Its reports are answered with a balance that doesn't know of the held button
/// yet.
TEST_F(PopupPlayerTest, AMatchDoesntBringBackWhatAHoldHasSpent) {
    Open(20);
    Touches::Down(0, popup->btnUpgrade->Get<Element>()->Middle());
    Wait(2);
    ASSERT_GT(player->levelHidden, 5);
    // Stands for a balance from the server that still contains what the hold has spent. The popup
    // must take that off again: all in all 20 levels are paid, and the extra dollar is left over.
    // Without it he would rise beyond 20.
    Data::Account.money = PriceOf(20) + 1;
    Wait(2);
    Touches::Up(0);
    EXPECT_EQ(player->levelHidden - 1, 20);
    EXPECT_EQ(Data::Account.money, 1u);
}

/// The back key, for example, closes the popup while the button is held.
TEST_F(PopupPlayerTest, ClosingUnderTheFingerLosesNothing) {
    Open(100);
    Touches::Down(0, popup->btnUpgrade->Get<Element>()->Middle());
    Wait(1);
    // Closing has to send the report itself. The release that follows must not send a second one.
    popup->OnClose();
    Wait(1);
    const int levels = player->levelHidden - 1;
    EXPECT_GT(levels, 1);
    EXPECT_EQ(reported, std::vector{levels});
    Touches::Up(0);
    Wait(0.5);
    EXPECT_EQ(reported.size(), 1u);
}

TEST_F(PopupPlayerTest, DollarsThatArriveOpenTheButton) {
    Open(0);
    const auto& look = popup->btnUpgrade->Get<Element>()->node.look->name;
    EXPECT_EQ(look, "closed");
    Data::Account.money = 1000;
    Wait(0.1);
    // Asked anew, because the reference above stays with the name of the look the button had
    // before.
    EXPECT_EQ(popup->btnUpgrade->Get<Element>()->node.look->name, "primary");
}

TEST_F(PopupPlayerTest, HeightAndWeightAreToldAsReadersMeasure) {
    kuJsonTable::loadFromFile("LanguageTable/Team_Lang", "Team_Lang", "NAME");
    const PlayerFace face{.height = Object::Create("Height")->Add<Text>(),
                          .weight = Object::Create("Weight")->Add<Text>()};
    Data::Player man;
    man.stat.HEIGHT = "6-9", man.stat.WEIGHT = "238";
    // 6-9 is 6 * 12 + 9 = 81 inches, and 81 * 2.54 = 205.7 is rounded to 206 cm. 238 pounds are
    // 107.95 kg, rounded to 108.
    for (const auto& [language, height, weight] : {std::tuple("DE", "206 cm", "108 kg"), {"EN", "6′9″", "238 lbs"}}) {
        kuJsonTable::setLocalCode(language);
        face.Show(man, 0);
        EXPECT_EQ(face.height->Get(), height);
        EXPECT_EQ(face.weight->Get(), weight);
    }
}
