/*
 * Plays through the season pass: taking rewards, buying steps with gems, gaining points from a
 * match, and coming to the end of gems or steps. Tests act through a Person on the screen and then
 * compare the screen with Data::BattlePass and the purse. PassTest holds the way to a reward's
 * button and a one-line account of the state. ChampionTest builds on it with a club that has won a
 * whole season before the Person starts. The flag OneDayBattlePassPopup decides whether the better
 * passes introduce themselves, so tests that need a free view of the list clear it before
 * OpenPass.
 */
#include "game/api/Account.h"
#include "game/api/League.h"
#include "game/core/Format.h"
#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/core/kuJsonTable.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/match_screens/PopupAuto.h"
#include "game/records/Account.h"
#include "game/records/BattlePass.h"
#include "game/records/Inventory.h"
#include "game/records/Reward.h"
#include "game/shop/BattlePassPage.h"
#include "game/shop/PassOffers.h"
#include "game/shop/ShopNew.h"
#include "tests/play/PlayTest.h"

namespace {

namespace Data = VX::Data;

/// The season pass. Whatever becomes of the first try, a step is paid once and each of its rewards received once.
class PassTest : public PlayTest {
protected:
    // The order is that of the buttons within a row, since Gift and Tap use the value as an
    // offset.
    enum Track { Free, Premium, Diamond };
    static constexpr int tracks = 3;

    static void OpenPass(Person& person) {
        person.Tap("bottomButtonShop");
        person.Tap("toggleBtnArr", 1);
        person.Find("myList");
        person.Wait(1);
    }
    // The buttons lie in one flat list, three to a step, and steps count from 1. Step 2 on the
    // diamond track is (2 - 1) * 3 + 2, which is item 5.
    static Object& Gift(Person& person, int step, Track track) {
        return person.Find("items", (step - 1) * tracks + track);
    }
    static void Tap(Person& person, int step, Track track) { person.Tap("items", (step - 1) * tracks + track); }
    // Puts purse, step, points and the taken rewards into one line, so that a single comparison
    // covers them. A step with only its free reward taken adds 100, one with nothing taken 000. It
    // is handed to ExpectAgreement as a function, so it reads the records when called.
    static std::string Told() {
        const auto& pass = Data::BattlePass;
        std::ostringstream all;
        all << Purse() << ", step " << pass.step << " with " << pass.point << " of " << pass.maxPoint << ", taken";
        for (const auto& step : pass.list) all << " " << step->freeReward << step->passReward << step->vvipReward;
        return all.str();
    }
};

TEST_F(PassTest, EachStepIsPaidOnceAndEachRewardReceivedOnce) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    OpenPass(person);
    person.Find("popupallBattlePass");  // the better passes introduce themselves once a season
    Close(person, "popupallBattlePass");

    // The club holds only the free pass, so this tap must bring the offer of the better passes and
    // not the reward.
    Tap(person, 1, Diamond);
    person.Find("popupallBattlePass");
    Close(person, "popupallBattlePass");
    EXPECT_FALSE(Gift(person, 2, Free).Get<Button>()->Interactable()) << "it lies ahead";

    const auto held = [] {
        return std::tuple(Data::Account.ball, Data::Account.money,
                          Data::Inventory.GetNum(Data::RewardType::SetplayCoin));
    };
    // Taken once before the loop, so the sums at the end cover three rewards together.
    const auto [balls, dollars, coins] = held();
    for (const Trouble trouble : {Refused, Lost, Late}) {
        SCOPED_TRACE(trouble);
        // Read anew in each round, because a round ends one step higher and 60 gems poorer. Three
        // rounds need 180 gems.
        const int step = Data::BattlePass.step;
        const uint64_t gems = Data::Account.cash;
        Press(
            person, [&] { Tap(person, step, Free); }, "/battlepass/getReward", trouble);
        EXPECT_TRUE(Data::BattlePass.list[size_t(step) - 1]->freeReward);
        EXPECT_FALSE(Gift(person, step, Free).Get<Button>()->Interactable());

        person.Tap("Btns");
        person.Find("popupNoticeGemBuyBattlepass");
        Press(person, "btnBuy", "/battlepass/unlockStepByGem", trouble);
        // The popup closes only after the purchase has gone through, trouble included. Step and
        // gems are not settled before that.
        person.WaitFor([&] { return !person.Sees("popupNoticeGemBuyBattlepass"); }, "end of the question");
        person.Wait(1);
        EXPECT_EQ(Data::BattlePass.step, step + 1);
        EXPECT_EQ(Data::Account.cash, gems - 60);
        EXPECT_EQ(person.Find("battleNumber", 0).GetBelow<Text>()->Get(), std::to_string(step + 1));
        ExpectAgreement(Told);
    }
    // The totals of three different free rewards, not three times the same one. A reward received
    // twice after a lost or late answer would raise them.
    EXPECT_EQ(held(), std::tuple(balls + 60, dollars + 1500, coins + 4));

    // Coming back another day he finds the list where he left it, and nobody offers him anything.
    person.Tap("bottomButtonPlay");
    OpenPass(person);
    EXPECT_FALSE(PopUpController::IsAnyOpen());
    EXPECT_TRUE(person.Find("Btns").Get<Button>()->IsInReach());
}

/// Below it lies the button that costs gems.
TEST_F(PassTest, OnTheFirstVisitAHandLeadsToWhatWaits) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    // Keeps the better passes from introducing themselves, whose popup would cover the list and
    // the hand.
    BattlePassPage::OneDayBattlePassPopup = false;
    OpenPass(person);
    const Object& hand = person.Find("scrollHint");
    const auto& gift = *Gift(person, 1, Free).Get<Element>();
    // The hand counts as there when it is less than one button's height from the middle of the
    // reward. With a height of 100, a distance of 99 will do and 100 will not.
    const auto isThere = [&] {
        const glm::vec2 way = glm::vec2(hand.WorldPosition()) - gift.Middle();
        return glm::length(way) < gift.Corners()[2].y - gift.Corners()[0].y;
    };
    person.WaitFor(isThere, "hand on the reward", 3);
    person.Look("90-hand");
}

/// Only matches that follow each other by themselves go on unseen.
TEST_F(PassTest, AMatchThatEndsMeanwhileFillsIt) {
    Person::FoundClub(folder);
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying() && Tab().Get<PanelIngame>().IsCourtFree(); }, "match");
    BattlePassPage::OneDayBattlePassPopup = false;
    // Lets matches follow each other by themselves, the condition for this one to go on while he
    // is in the shop.
    Hub().Get<AutoGameManager>().bAutoChekcing = true;
    OpenPass(person);
    EXPECT_EQ(person.Read("gaugeTxt"), "0/" + std::to_string(Data::BattlePass.maxPoint));
    // Cuts the match down to two possessions, so that its end comes within the wait below. The
    // gauge was read before, while it still stood at 0.
    GameInfo::Property()->useTestForceTotalPosetion = true;
    GameInfo::Property()->testTotalPosetion = 2;
    person.WaitFor([] { return Data::BattlePass.point > 0; }, "end of the match", 300);
    // The record changes first, and the gauge gets a moment to follow.
    person.Wait(0.2f);
    EXPECT_EQ(person.Read("gaugeTxt"), Format("{0}/{1}", Data::BattlePass.point, Data::BattlePass.maxPoint));
}

/// From a popup on another tab, and the passes introduce themselves just once.
TEST_F(PassTest, APopupsBannerLeadsToThePass) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    Hub().Get<PopupAuto>().InitAutoSkill();
    person.Tap("battlePassAd");
    person.Find("popupallBattlePass");
    Close(person, "popupallBattlePass");
    // The popup that held the banner must be gone too, not just the one that introduced the
    // passes.
    EXPECT_FALSE(PopUpController::IsAnyOpen());
    EXPECT_TRUE(person.Sees("myList"));

    Data::BattlePass.buyBattlepass = Data::BattlePassType::DIA;
    Hub().Get<PopupAuto>().InitAutoSkill();
    person.Wait(1);
    EXPECT_FALSE(person.Sees("battlePassAd")) << "he has all there is";
}

/// Nothing can be bought after the last step, nor with too few gems.
TEST_F(PassTest, TheLadderEnds) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    BattlePassPage::OneDayBattlePassPopup = false;
    OpenPass(person);
    // Buys until less than the price of a step is left: 200 gems would pay for three steps and
    // leave 20. Waiting for the step to rise before looking at the gems again keeps the loop from
    // deciding by the old sum.
    while (Data::Account.cash >= 60) {
        const int step = Data::BattlePass.step;
        person.Tap("Btns");
        person.Tap("btnBuy");
        person.WaitFor([&] { return Data::BattlePass.step > step; }, "next step");
        person.WaitFor([] { return !PopUpController::IsAnyOpen(); }, "end of the question");
    }
    const int step = Data::BattlePass.step;
    person.Tap("Btns");
    person.Tap("btnBuy");
    // No must close both the question about the gems and the one about the step beneath it. Yes,
    // further down, leads to the gems on sale instead, and neither answer may raise the step.
    person.Tap("txtYesNo_No");
    person.Wait(1);
    EXPECT_FALSE(PopUpController::IsAnyOpen());
    person.Tap("Btns");
    person.Tap("btnBuy");
    person.Tap("txtYesNo_Yes");
    person.Wait(1);
    EXPECT_EQ(Data::BattlePass.step, step);
    EXPECT_TRUE(person.Sees("goldList")) << "where there are gems";
    EXPECT_FALSE(PopUpController::IsAnyOpen());

    // The gems are spent, so the last step is set in the record. Tapping the tab again makes the
    // page show it.
    Data::BattlePass.step = int(Data::BattlePass.list.size());
    person.Tap("toggleBtnArr", 1);
    person.Wait(1);
    EXPECT_EQ(person.Read("gaugeTxt"), kuJsonTable::getLocalData("Common_Lang", "COMPLETE"));
    EXPECT_FALSE(person.Sees("Btns"));
    EXPECT_TRUE(person.Sees("battleNumberCheck"));
}

/// Who wins the title has the diamond pass for the next season, and the premium one with it.
class ChampionTest : public PassTest {
protected:
    // Wins a season while the club is founded, before there is a Person. Days 0 to 5 bring six
    // regular games each, 36 in all, and day 6 eight playoff games. On day 7 he only logs in,
    // which opens the next season with the diamond pass. Each day starts with a login, before its
    // games.
    ChampionTest() {
        Person::FoundClub(folder, [] {
            // A game has to be begun before it can be ended, and the two kinds are ended by
            // different calls. Each is won 80 to 70.
            const auto win = [](int type) {
                Person::Ask(VX::Http::League::BeginGame, VX::Http::Possessions{28, 28, 28, 28}, type);
                type == GameType::Playoff ? Person::Ask(VX::Http::League::EndGamePlayoff, 1, 80, 70)
                                          : Person::Ask(VX::Http::League::EndGame, 1, 80, 70, std::string());
            };
            for (int today = 0; today <= 7; today++) {
                GoTo(today);
                Person::Ask(VX::Http::Account::Login);
                for (int game = 0; today < 6 && game < 6; game++) win(GameType::Regular);
                for (int game = 0; today == 6 && game < 8; game++) win(GameType::Playoff);
            }
        });
    }
};

TEST_F(ChampionTest, TakesTheRewardsOfAllThreeTracks) {
    Person person({folder});
    GoHome(person);
    // The introduction is due, so its absence below comes from the pass he holds and not from the
    // flag.
    BattlePassPage::OneDayBattlePassPopup = true;
    OpenPass(person);
    EXPECT_TRUE(Data::BattlePass.IsDia());
    EXPECT_FALSE(PopUpController::IsAnyOpen()) << "he has all there is";
    EXPECT_TRUE(person.Sees("diamondHeld"));
    const int step = Data::BattlePass.step;
    // The rows before this step are needed further down, so the test stops here if the season has
    // brought too few.
    ASSERT_GT(step, 3);
    const auto place = [&](int of) { return Gift(person, of, Free).Get<Element>()->Middle(); };
    // Measured before anything is taken, because the list moves once the row is empty.
    const glm::vec2 finger = place(step);
    for (const Track track : {Free, Premium, Diamond}) {
        Press(
            person, [&] { Tap(person, step, track); }, "/battlepass/getReward", Late);
        // Only some rewards are chips and show this result, which has to be put away before the
        // next tap.
        if (person.Sees("popupBuyChipResult")) person.Tap("glory");
        person.Wait(1);
        EXPECT_FALSE(Gift(person, step, track).Get<Button>()->Interactable()) << track;
    }
    // With the three rewards of his step gone, the row before it must have moved to where that one
    // was, to within 2 units. He can go on taking without moving his finger.
    EXPECT_LT(glm::distance(place(step - 1), finger), 2) << "the next ones to take come under the finger";
    ExpectAgreement(Told);
    person.Look("92-champion");
}

/// For the eyes: PLAY_PICTURES=folder keeps these screens.
TEST_F(ChampionTest, ThePassCanBeLookedAt) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    const Person::Device devices[] = {
        {folder, "EN", 1080, 1920}, {folder, "DE", 1080, 2400}, {folder, "AR", 540, 960}, {folder, "EN", 1536, 2048}};
    for (const auto& device : devices) {
        Person person(device);
        GoHome(person);
        // Replaces the diamond pass he has won, in the client's record only, so that the pictures
        // show tracks that are still closed: two of them in German, one in the other languages.
        Data::BattlePass.buyBattlepass =
            device.language == "DE" ? Data::BattlePassType::FREE : Data::BattlePassType::PREMIUM;
        OpenPass(person);
        // The introduction does not come on every device, so it is pictured and closed only if it
        // is there.
        if (PopUpController::IsAnyOpen()) {
            person.Look("90-passes");
            Close(person, "popupallBattlePass");
        }
        person.Look("91-pass");
        person.Tap("Btns");
        person.Wait(1);
        person.Look("93-next-step");
        Close(person, "popupNoticeGemBuyBattlepass");
        // Opened directly, since no step of this test leads to it.
        Hub().Open<PopupDiamondPass>();
        person.Wait(1);
        person.Look("94-diamond");
    }
}

}  // namespace
