/*
 * Checks the text of a box score line and the rings shown on a player's record panel. The first
 * test calls the formatter directly. The ring test replaces the HTTP post function with one that
 * answers at once, opens the real panel and reads its active pictures and texts back as one
 * string.
 */
#include "engine/services/Preferences.h"
#include "game/api/HttpRequest.h"
#include "game/match/Simulation.h"
#include "game/team/PanelPlayerRecord.h"
#include "tests/game/core/Played.h"

namespace Data = VX::Data;

TEST(PanelPlayerRecordTest, ALineTellsTheMeanOfAGameAndTheSum) {
    const auto& [points, attempts, hits, percent] = std::tie(boxScore[0], boxScore[1], boxScore[2], boxScore[3]);
    const BoxScoreLine& rebounds = boxScore[7];
    // Zero games or attempts must give 0 instead of a division by zero. The mean keeps one decimal
    // and drops an empty one: 10 / 3 gives 3.3, 9 / 3 gives 3. The percentage is cut, not rounded:
    // 2 of 3 is 66.67 and reads 66%.
    const struct {
        const BoxScoreLine& line;
        PlayerInstantRecord sums;
        int games;
        const char* text;
    } cases[] = {{points, {.PTS = 7}, 2, "3.5  <color=mute>(7)</color>"},
                 {points, {.PTS = 9}, 3, "3  <color=mute>(9)</color>"},
                 {attempts, {}, 0, "0  <color=mute>(0)</color>"},
                 {hits, {.FGM = 10}, 3, "3.3  <color=mute>(10)</color>"},
                 {rebounds, {.REB = 12.5f}, 5, "2.5  <color=mute>(12)</color>"},  // halves to the even number
                 {rebounds, {.REB = 13.5f}, 5, "2.7  <color=mute>(14)</color>"},
                 {percent, {.FGA = 3, .FGM = 2}, 1, "66%"},
                 {percent, {}, 0, "0%"}};
    for (const auto& one : cases) EXPECT_EQ(PanelPlayerRecord::MakeStatString(one.line, one.sums, one.games), one.text);
}

namespace {

class PlayerRingsTest : public Played {
protected:
    void SetUp() override {
        Played::SetUp();
        Preferences::DeleteAll();
        LoadMatchTables();
    }
    void TearDown() override {
        VX::Http::HttpRequest::post = post;
        Data::ForgetAccount();
        Played::TearDown();
    }
    // Saved when the fixture is built, before a test can replace it, so that TearDown can put it
    // back.
    const decltype(VX::Http::HttpRequest::post) post = VX::Http::HttpRequest::post;
};

}  // namespace

/// A server may know fewer leagues, and another player's rings must not stay.
TEST_F(PlayerRingsTest, EachLeagueHasItsRingOrAnEmptyBox) {
    std::string reply;
    // Holds reply by reference, so each new text assigned below becomes the next answer.
    VX::Http::HttpRequest::post = [&](const std::string&, const Form&, auto done) {
        done({Http::Outcome::Success, reply});
    };
    for (int id : {208, 112}) Data::PlayerList.AddNewPlayer(id);
    auto* panel = Screens::Open("PanelPlayerRecord")->Get<PanelPlayerRecord>();
    const auto rings = [&](int id) {
        panel->object().SetActive(false);
        panel->object().SetActive(true);
        panel->InitRecordPanel(Data::PlayerList.Get(id), true);
        Wait(0.1);
        Press(*panel->object().AllBelow<Toggle>()[1]);
        Wait(0.5);
        std::string seen;
        panel->object().Each([&](Object& part) {
            if (!part.Active()) return;
            if (part.name == "imgRing") seen += part.Get<Image>()->PictureName() + " ";
            if (part.name == "txtLeagueWinner") seen += part.Get<Text>()->Get() + " ";
        });
        return seen;
    };
    reply = R"({"id": 208, "vring": [2, 0, 1]})";
    // Six boxes are read: 2, 0 and 1 come from the reply, and the three it leaves out read 0. A
    // box with 0 shows no ring picture.
    EXPECT_EQ(rings(208), "ring_6 2 0 ring_4 1 0 0 0 ");
    reply = R"({"id": 208, "vring": [3]})";
    EXPECT_EQ(rings(208), "ring_6 3 0 0 0 0 0 ");
    reply = "{}";
    EXPECT_EQ(rings(112), "0 0 0 0 0 0 ");
}
