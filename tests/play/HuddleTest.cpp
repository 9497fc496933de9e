#include "game/core/kuJsonTable.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/PanelHuddle.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Account.h"
#include "game/records/PlayerList.h"
#include "tests/play/PlayTest.h"

namespace {

/// In the break between two quarters the player is asked about the next one.
class HuddleTest : public PlayTest {
protected:
    static void EndQuater(Person& person) {
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        person.WaitFor([] { return IngameInfo::posetion > 1; }, "attack");
        IngameInfo::posetion = IngameInfo::totalPosetion;
    }
    static void AwaitNextQuater(Person& person) {
        const int quater = IngameInfo::quater;
        person.WaitFor([=] { return IngameInfo::quater > quater && IngameInfo::posetion == 1; }, "next quarter");
        EXPECT_FALSE(person.Sees("huddle"));
    }
    /// He reads the question first.
    static void Choose(Person& person, const char* among, size_t place) {
        person.Find(among);
        person.Wait(1);
        person.Tap(among, place);
    }
};

TEST_F(HuddleTest, WhoIsChosenLeadsEvenAfterARestart) {
    Person::FoundClub(folder);
    int leader = 0;
    {
        Person person({folder});
        EndQuater(person);
        Match().me.players[1]->condition.ChargeSkill();
        person.Tap("men", 1);
        EXPECT_FALSE(Match().me.leader) << "the tap was meant for his card";
        EXPECT_FALSE(Match().me.skillPlayers.empty()) << "which was golden";
        Choose(person, "men", 3);
        leader = Match().me.players[3]->data->itemId;
        Match().me.led = {Match().me.leader, 3};
        AwaitNextQuater(person);
        EXPECT_TRUE(person.Sees("leads"));
        EXPECT_EQ(VX::Data::Deck.option.front(), 3);
        person.WaitFor([] { return Json::Parse(Preferences::Text("SAVE"))["QUATER"].Int() == 2; }, "save", 60);
    }
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match that was broken off");
    ASSERT_TRUE(Match().me.leader);
    EXPECT_EQ(Match().me.leader->data->itemId, leader);
    EXPECT_TRUE(Huddle::IsWatched(*Match().me.leader)) << "the others have forgotten him";
    EXPECT_EQ(VX::Data::Deck.option.front(), 3);
}

TEST_F(HuddleTest, WhoSaysNothingChangesNothing) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person);
    person.Find("huddle");
    const std::vector<int> order = VX::Data::Deck.option;
    AwaitNextQuater(person);
    EXPECT_FALSE(Match().me.leader);
    EXPECT_EQ(VX::Data::Deck.option, order);
}

TEST_F(HuddleTest, TheOrderOfPlayIsOneOfStarters) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person);
    PlayInfo& me = Match().me;
    person.Find("huddle");
    const std::vector<int> order = VX::Data::Deck.option;
    std::swap(me.players[3], me.subPlayers[3]);
    Choose(person, "men", 3);
    person.Wait(0.5f);
    EXPECT_EQ(me.leader, me.players[3]);
    EXPECT_EQ(VX::Data::Deck.option, order);
}

TEST_F(HuddleTest, NobodyIsAskedWhileTheClubPlaysByItself) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person);
    Tab().EnableAutoSkill();
    person.watch = [&] { EXPECT_FALSE(person.Sees("huddle")); };
    AwaitNextQuater(person);
}

TEST_F(HuddleTest, OthersWhoHaveBeenStoppedAttackInAnotherWay) {
    for (const int scored : {1, 4}) {
        SCOPED_TRACE(scored);
        std::filesystem::remove_all(folder);
        Person::FoundClub(folder);
        Person person({folder});
        EndQuater(person);
        VX::Data::Account.level = 3;  // which knows three defences
        Choose(person, "men", 0);
        const int before = Match().other.tacticsOffenseId, defended = Match().me.tacticsDefenseId;
        Match().other.shots = {.tried = 7, .threes = 5, .made = scored};
        PanelHuddle::knowsToDefend = false;
        person.Find("defences");
        person.Wait(20);
        ASSERT_TRUE(person.Sees("defences")) << "it is the first time, and he hasn't answered";
        EXPECT_EQ(Match().me.tacticsDefenseId, defended) << "the choice is his";
        Choose(person, "defences", 1);
        EXPECT_TRUE(PanelHuddle::knowsToDefend);
        EXPECT_EQ(Match().other.tacticsOffenseId == before, scored == 4);
        const int defence = Match().me.tacticsDefenseId;
        EXPECT_EQ(defence, TacticsDefense::tacticsDefenseId);
        AwaitNextQuater(person);
        const int bonus = TacticsDefense::Get(defence)->Bonus(Match().other.tacticsOffenseId);
        EXPECT_EQ(Match().me.defenseBonus, bonus);

        // What it comes to is told once.
        const bool right = bonus > 0;
        const auto told = [&] {
            const QuaterShots& shots = Match().other.shots;
            return person.Sees("txtNotice") &&
                   person.Read("txtNotice") ==
                       kuJsonTable::getLocalFormatData("Main_Lang", right ? "HUDDLE_MISSED" : "HUDDLE_MADE",
                                                       right ? shots.tried - shots.made : shots.made, shots.tried);
        };
        Match().other.shots = {.tried = 20, .made = right ? 1 : 19};
        Match().other.luck = right ? 100 : -100;  // the next shots fail, or fall
        person.WaitFor(told, "verdict", 60);
        person.Look("62-verdict");
        person.WaitFor([&] { return !told(); }, "other news");
        person.watch = [&] { EXPECT_FALSE(told()); };
        person.Wait(20);
    }
}

/// To be looked at.
TEST_F(HuddleTest, FitsOnEachScreen) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    OnEachScreen([&](const Person::Device& device) {
        std::filesystem::remove_all(folder);
        Person::FoundClub(folder);
        Person person(device);
        EndQuater(person);
        VX::Data::Account.level = 3;
        Match().other.shots = {.tried = 7, .threes = 5, .made = 2};
        person.Find("huddle");
        person.Wait(1);
        person.Look("60-leader");
        Choose(person, "men", 3);
        person.Find("defences");
        person.Wait(1);
        person.Look("61-defence");
    });
}

}  // namespace
