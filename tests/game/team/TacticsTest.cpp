/*
 * Checks that the popup with a tactic's details tells the same story from both sides, bears a
 * reply without prices, and that plays are shared out sensibly among five places. The fixture
 * opens the popup on match tables and a small price table. Rivals reads the strong or the weak
 * column of the tactic now shown, so a test has to open one before it calls Rivals.
 */
#include "game/core/Format.h"
#include "game/match/Simulation.h"
#include "game/team/PopupTacticsDetail.h"
#include "tests/game/core/Played.h"

/// An attack and a defence, how much the better side gains by it, and whether that is the attack.
using Meeting = std::tuple<std::string, std::string, std::string, bool>;

class PopupTacticsDetailTest : public Played {
protected:
    void SetUp() override {
        Played::SetUp();
        LoadMatchTables();
        VX::Data::TacticsOff.SetData(Json::Parse(R"({"lvTable": [[1, 3, 6, 0], [2, 4, 9, 1]]})"));
        popup = Screens::Open("PopupTacticsDetail")->Get<PopupTacticsDetail>();
    }
    void TearDown() override {
        PopUpController::Reset();
        VX::Data::ForgetAccount();
        Played::TearDown();
    }
    /// Lists picture and points of all that it beats, or that it fears: a plus is good for whoever plays it.
    std::vector<std::pair<std::string, std::string>> Rivals(const char* side) {
        std::vector<std::pair<std::string, std::string>> rivals;
        popup->object().Each([&](Object& object) {
            if (object.name != side) return;
            for (auto* rival : object.AllBelow<PanelTacticsDetailStrongWeak>())
                if (Object* data = rival->object().Find("panelData"); data->Active())
                    rivals.emplace_back(data->Find("icon")->Get<Image>()->PictureName(),
                                        data->Find("txtBonus")->Get<Text>()->Get());
            // The sign is checked and then cut off, so that "+5" of the attack and "-5" of the
            // defence compare as equal. Just one object may bear the name of the side, else the
            // points found first would be cut twice.
            for (auto& [picture, points] : rivals) {
                EXPECT_EQ(points.front(), std::string_view(side) == "strong" ? '+' : '-');
                points.erase(0, 1);
            }
        });
        return rivals;
    }
    Ref<PopupTacticsDetail> popup;
};

TEST_F(PopupTacticsDetailTest, StrengthsOfAnAttackAreWeaknessesOfTheDefence) {
    std::set<Meeting> attacks, defences;
    // Both loops fill in the same kind of tuple, with the attack first. The strong column of a
    // defence lists attacks that lose to it, so the last field is turned round there: a defence's
    // strength and the attack's weakness both end as false.
    for (const bool good : {true, false}) {
        const char* side = good ? "strong" : "weak";
        for (const auto& attack : TacticsOffense::list) {
            popup->Open(attack);
            for (const auto& [defence, points] : Rivals(side))
                attacks.emplace(Format("attack-{0}", attack->KEY), defence, points, good);
        }
        for (const auto& defence : TacticsDefense::list) {
            popup->Open(defence);
            for (const auto& [attack, points] : Rivals(side))
                defences.emplace(attack, Format("defence-{0}", defence->KEY), points, !good);
        }
    }
    // Two empty sets would be equal too, so this makes sure that the columns were really read.
    EXPECT_GT(attacks.size(), 20u);
    EXPECT_EQ(attacks, defences);
}

TEST_F(PopupTacticsDetailTest, SurvivesAReplyWithoutPrices) {
    popup->Open(TacticsOffense::list.front());
    // Replaces the table under the open popup. The press on upgrade must then neither crash nor
    // leave the button open.
    VX::Data::TacticsOff.SetData(Json::Parse(R"({"lvTable": []})"));
    TacticsOffense::Get(TacticsOffense::list.front()->KEY);  // any screen may look him up meanwhile
    popup->OnUpgrade();
    // Starts as true, so that the test also fails if no such button is found.
    bool open = true;
    popup->object().Each([&](Object& part) {
        if (part.name == "btnUpgrade") open = part.Get<Button>()->Interactable();
    });
    EXPECT_FALSE(open);
}

TEST_F(PopupTacticsDetailTest, WhoIsEarlierInTheOrderGetsMoreOfAHundredPlays) {
    for (const auto& attack : TacticsOffense::list) {
        // A hundred is the bound for the first place; after that each place is bound by the one
        // before it. The sum may miss 100 by 2, which leaves room for the rounding of five shares.
        int all = 0, before = 100;
        for (int place = 1; place <= 5; place++) {
            const int plays = TacticsPlayer::PlaysFor(attack->KEY, place);
            EXPECT_LE(plays, before);
            all += before = plays;
        }
        EXPECT_NEAR(all, 100, 2);
    }
}
