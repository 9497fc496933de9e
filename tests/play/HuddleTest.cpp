/*
 * Plays real matches through a scripted person who looks at the screen and taps, and checks the
 * question asked in the break between two quarters. The usual path is to found a club in the
 * test's folder, cut a quarter short by writing to IngameInfo, wait for "men" or "zones" to
 * appear, answer or stay silent, and wait for the next quarter. Between these steps the tests
 * write straight into the shared match state behind Match() and Manager(), to set up the scores,
 * stamina or leader that a case needs. Such writes have to come at the right moment, because the
 * match plays on whenever the person waits.
 */
#include "engine/world/Camera.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/AutoGameManager.h"
#include "game/match_screens/PanelHuddle.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/AdReward.h"
#include "game/records/Missions.h"
#include "game/records/PlayerList.h"
#include "tests/play/PlayTest.h"

namespace {

/// In each break between two quarters the player is asked one thing about the next one.
class HuddleTest : public PlayTest {
protected:
    // Makes the attack now being played the last one of the given quarter, by overwriting the
    // counters. It returns before the break has come, so callers still have to wait for the
    // whistle or the question. The wait for a second attack also lets it be called right after
    // AwaitNextQuater, which returns during the first one.
    static void EndQuater(Person& person, int quater = 1) {
        person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        person.WaitFor([] { return IngameInfo::posetion > 1; }, "attack");
        IngameInfo::quater = quater;
        IngameInfo::posetion = IngameInfo::totalPosetion;
    }
    /// In this match the others have made so many twos and threes of nine shots.
    static void LetOthersScore(int twos, int threes) {
        // All records are emptied first, so that the side's totals come from one man alone.
        for (const Ref<Player>& man : Match().other.GetPlayers()) man->instantRecord().Clear();
        PlayerInstantRecord& record = Match().other.players[1]->instantRecord();
        // FGM and FGA count threes as well. With (4, 1) he has made 5 of 9, of which 1 of 3 were
        // threes, which leaves 4 of 6 twos. Without threes all nine shots are twos. With threes
        // there is room for six twos at most.
        record.FGM = twos + threes, record.FGA = 9;
        record.TPM = threes, record.TPA = threes > 0 ? 3 : 0;
    }
    /// His men have made so many of their shots: nobody's record looks like another's.
    static void LetHisMenShoot() {
        // Pairs of made and tried, by slot. The last man has tried nothing, so the picture also
        // shows a record of 0 of 0.
        constexpr std::array<std::pair<int, int>, 5> shots = {{{3, 5}, {0, 2}, {4, 5}, {1, 4}, {0, 0}}};
        for (size_t slot = 0; slot < shots.size(); slot++) {
            PlayerInstantRecord& record = Match().me.players[slot]->instantRecord();
            std::tie(record.FGM, record.FGA) = shots[slot];
        }
    }
    static void AwaitNextQuater(Person& person) {
        // The number is copied before the wait, as the counter itself changes meanwhile. Waiting
        // for attack 1 as well makes sure that the new quarter is really being played and not just
        // announced.
        const int quater = IngameInfo::quater;
        person.WaitFor([=] { return IngameInfo::quater > quater && IngameInfo::posetion == 1; }, "next quarter");
        EXPECT_FALSE(person.Sees("huddle"));
    }
    /// He reads the question first.
    static void Choose(Person& person, const char* among, size_t place) {
        // The second between finding and tapping matters: quick taps right after the question has
        // opened don't count as an answer, which OnlyAFingerThatHasRestedAnswers checks.
        person.Find(among);
        person.Wait(1);
        person.Tap(among, place);
    }
};

// The first person lives in an inner scope, so that the game is closed before the second one opens
// the same folder. Only the leader's item id is carried over, since the player objects belong to
// the match of the first run.
TEST_F(HuddleTest, WhoIsChosenLeadsEvenAfterARestart) {
    Person::FoundClub(folder);
    int leader = 0;
    {
        Person person({folder});
        EndQuater(person);
        // With a charged man on the court a tap could also be meant for a skill. The checks below
        // make sure that neither an offer nor a used skill comes of it while the question is open.
        Match().me.players[1]->condition.ChargeSkill();
        const std::vector<int> order = VX::Data::Deck.option;
        person.Find("men");
        EXPECT_FALSE(person.Sees("skillOffer")) << "a tap only answers the question";
        Choose(person, "men", 3);
        EXPECT_TRUE(Match().me.skillPlayers.empty());
        leader = Match().me.players[3]->data->itemId;
        // Written before the save that is awaited below, so that IsWatched after the restart can
        // tell whether this count came through as well.
        Match().me.led = {Match().me.leader, 3};
        AwaitNextQuater(person);
        EXPECT_TRUE(person.Sees("leaderSign"));
        EXPECT_EQ(VX::Data::Deck.option, order) << "in the next match the club's own order counts again";
        // Closing the game earlier could leave a save from the first quarter, and the second
        // person would then continue before the answer was given.
        person.WaitFor([] { return Json::Parse(Preferences::Text("SAVE"))["QUATER"].Int() == 2; }, "save", 60);
    }
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying(); }, "match that was broken off");
    ASSERT_TRUE(Match().me.leader);
    EXPECT_EQ(Match().me.leader->data->itemId, leader);
    EXPECT_TRUE(Huddle::IsWatched(*Match().me.leader)) << "the others have forgotten him";
}

/// Whatever the last shot of the quarter was: one from far away has the picture follow its shooter.
TEST_F(HuddleTest, HisMenAreSeenFromNearBy) {
    constexpr float large = 0.07f;  // of the picture's height, a unit
    Person::FoundClub(folder);
    Person person({folder});
    for (int breaks = 0; breaks < 8; breaks++) {
        // Runs through quarters 1, 2, 3, 1, 2, 3, 1, 2, so no break follows the last quarter and
        // the match goes on for all eight.
        EndQuater(person, 1 + breaks % 3);  // one quarter alone hasn't enough possessions for all of them
        person.WaitFor([&] { return person.Sees("huddle"); }, "break", 60);
        person.Wait(2);
        const glm::vec3 leader = Manager().stagePosetion.winner->object().WorldPosition();
        // Projects a point the given height above the man's feet. The difference between one unit
        // up and none is how tall a unit looks: from 0.40 to 0.48 would be 0.08 and pass, from
        // 0.40 to 0.45 would not.
        const auto high = [&](float up) { return Camera::Main()->ToViewport(leader + glm::vec3(0, up, 0)).y; };
        EXPECT_GT(high(1) - high(0), large) << "an empty floor, and his men far away";
        AwaitNextQuater(person);
    }
}

/// It comes while he still taps on the court, where his men stand.
TEST_F(HuddleTest, OnlyAFingerThatHasRestedAnswers) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person);
    person.Find("men");
    const glm::vec2 man = person.Find("men", 3).Get<Element>()->Middle();
    // Five taps of a tenth of a second, 0.3 seconds apart, all at the spot where the man stood
    // when the question opened. They must leave the leader unset, while the rested tap by Choose
    // on the same man is taken.
    for (int taps = 0; taps < 5; taps++) {
        Touches::Down(0, man);
        person.Wait(0.1f);
        Touches::Up(0);
        person.Wait(0.2f);
    }
    EXPECT_FALSE(Match().me.leader);
    Choose(person, "men", 3);
    EXPECT_EQ(Match().me.leader, Match().me.players[3]);
}

TEST_F(HuddleTest, WhoClosesTheGameInsteadOfAnsweringIsAskedAgain) {
    Person::FoundClub(folder);
    {
        Person person({folder});
        EndQuater(person);
        // Nearly exhausted, so that the rest in the break shows. If the break were counted again
        // after the restart, their stamina would come out higher than the limit checked below.
        for (const Ref<Player>& man : Match().me.players) man->condition.stamina = 1;
        person.Find("men");
    }
    Person person({folder});
    person.GoOnUntil([&] { return person.Sees("men"); }, "same question");
    EXPECT_EQ(IngameInfo::quater, 1);
    for (const Ref<Player>& man : Match().me.players) EXPECT_LT(man->condition.StaminaRatio(), 0.9f) << "rests twice";
    person.Wait(1);
    person.Look("64-asked-again");
    const glm::vec3 man = Manager().stagePosetion.winner->object().WorldPosition();
    // A positive depth means that the man is in front of the camera. After a restart in the break
    // the scene has to be set up without the attack that led to it.
    EXPECT_GT(Camera::Main()->ToViewport(man).z, 0) << "nobody stands there";
    Choose(person, "men", 3);
    AwaitNextQuater(person);
    EXPECT_EQ(IngameInfo::quater, 2);
}

TEST_F(HuddleTest, WhoSaysNothingChangesNothing) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person);
    person.Find("huddle");
    // Copied while the question is open, to be compared once it has gone unanswered.
    const std::vector<int> order = VX::Data::Deck.option;
    AwaitNextQuater(person);
    EXPECT_FALSE(Match().me.leader);
    EXPECT_EQ(VX::Data::Deck.option, order);
}

TEST_F(HuddleTest, WhoLooksAwayIsNotHeldForLong) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person);
    // The end of the speed-up is put ahead of the present time before InitSpeedUp is called, which
    // has to find it there. Together with the automatic skills this stands for someone who lets
    // the match run.
    VX::Data::AdReward.speedUpEndTime = LocalTime::Now(600);
    Tab().InitSpeedUp();
    Tab().EnableAutoSkill();
    person.Find("huddle");
    person.WaitFor([&] { return !person.Sees("huddle"); }, "end of the question", 4);
}

TEST_F(HuddleTest, TheFiveWhomHeSeesPlayOn) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person);
    const PlayInfo& me = Match().me;
    // A copy, whereas "me" refers to the live match: comparing the two later shows whether anyone
    // has been exchanged. One starter is sent off with a partly charged skill and another is worn
    // out, the two cases in which a substitution would be likeliest.
    const std::vector<Ref<Player>> starters = me.players;
    starters[1]->condition.ChargeSkill(0.6f);
    starters[1]->condition.Leave();
    starters[3]->condition.stamina = 1;
    EXPECT_FALSE(person.Sees("missionPill") || person.Sees("ShopBtn")) << "while the ball is played";
    person.Find("men");
    EXPECT_EQ(me.players, starters);
    EXPECT_GT(Tab().Get<PanelIngame>().players[1]->skillGauge->Part(), 0.3f) << "he is as ready as before";
    EXPECT_FALSE(person.Sees("missionPill") || person.Sees("ShopBtn")) << "the question comes first";
    person.Look("60-rested");
    Choose(person, "men", 3);
    EXPECT_TRUE(person.Sees("missionPill") && person.Sees("ShopBtn"));
    AwaitNextQuater(person);
    EXPECT_FALSE(person.Sees("missionPill") || person.Sees("ShopBtn"));
    // Looks again well into the quarter, as an exchange could also come some attacks after the
    // break.
    person.WaitFor([] { return IngameInfo::posetion == 7; }, "some attacks", 200);
    EXPECT_EQ(me.players, starters);
}

TEST_F(HuddleTest, TheMissionCanBeReadAfterTheQuestion) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person);
    // The mission's button is hidden until the question is answered, so the answer has to come
    // first.
    Choose(person, "men", 3);
    person.Tap("missionPill");
    person.Wait(0.3f);
    EXPECT_TRUE(person.Sees("guideMission") && person.Sees("men"));
    EXPECT_EQ(person.Find("missionStrip").Get<Element>()->Alpha(), 1);
    person.Look("60-mission");
    // The mission is replaced by one of a known type, so that the target of "btnMove" doesn't
    // depend on how far the new club has come. UpdateGuideMission has to follow, or the panel
    // would still show the old one.
    VX::Data::GuideMission.info = {1, VX::Data::GuideMissionType::GetBall, 1000, 2, 10, 0};
    Tab().UpdateGuideMission();
    person.Tap("btnMove");
    EXPECT_TRUE(person.Sees("builtObject")) << "though the lobby's tabs are hidden";
}

TEST_F(HuddleTest, WhoIsMarkedAtFirstHasScoredAndIsNotWatched) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person, 3);
    // After the whistle no shot of the last attack can change the records written below.
    person.WaitFor([] { return Manager().IsPosetionEnded(); }, "whistle");
    const auto& men = Match().me.players;
    // Man 4 has scored most, with 5, but has led and been counted 3 times. The question therefore
    // opens with man 2 and his 3 as leader, before anyone has tapped.
    for (const Ref<Player>& man : men) man->instantRecord().FGM = man == men[2] ? 3 : man == men[4] ? 5 : 0;
    Match().me.leader = men[4];
    Match().me.led = {men[4], 3};
    person.Find("men");
    EXPECT_EQ(Match().me.leader, men[2]);
    EXPECT_TRUE(person.Find("men", 2).GetBelow<HuddleAnswer>()->ring->Active());
    // Now it is 8 against 3. Opening the panel again lets it choose from the new numbers, and with
    // such a lead he is kept although he is watched.
    men[4]->instantRecord().FGM = 8;
    Match().me.leader = men[4];
    person.Find("huddle").GetBelow<PanelHuddle>()->Open();
    EXPECT_EQ(Match().me.leader, men[4]) << "nobody else comes near him";
}

TEST_F(HuddleTest, ASubstituteCanLeadToo) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person);
    PlayInfo& me = Match().me;
    person.Find("huddle");
    // The exchange happens while the question is already on the screen. The tap on place 3 must
    // lead to whoever stands there now and not to the man who was there when it opened.
    std::swap(me.players[3], me.subPlayers[3]);
    Choose(person, "men", 3);
    person.Wait(0.5f);
    EXPECT_EQ(me.leader, me.players[3]);
}

TEST_F(HuddleTest, NobodyIsAskedWhileTheClubPlaysByItself) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person);
    Tab().EnableAutoSkill();
    person.Find("huddle");  // who shoots without a skill, and what is guarded, he still decides himself
    // Automatic skills alone leave the question in place, as the line before shows. Only this flag
    // hands the decisions over, and it is set with the question already open.
    Hub().Get<AutoGameManager>().bAutoChekcing = true;
    AwaitNextQuater(person);
}

TEST_F(HuddleTest, TheShotsThatHeWantsStoppedAreAndTheEndOfTheQuarterTellsIt) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person, 2);
    // As long as this is false, the question about the zones waits for an answer without a clock.
    // The flag is static and outlives a match, so it is set here whatever other tests have done.
    PanelHuddle::knowsToDefend = false;
    person.WaitFor([] { return Manager().IsPosetionEnded(); }, "whistle");
    // Twos bring 8 points from 6 shots and threes 3 from 3, about 1.3 against 1 a shot. That is
    // close enough to be worth a question, unlike the 2 against 1 in
    // HeIsAskedForALeaderWhenItIsPlainWhatToStop.
    LetOthersScore(4, 1);
    person.Find("zones");
    EXPECT_EQ(person.Find("zones", 0).GetBelow<HuddleAnswer>()->txtShots->Get(), "4 of 6");
    EXPECT_EQ(person.Find("zones", 1).GetBelow<HuddleAnswer>()->txtShots->Get(), "1 of 3");
    person.Wait(20);
    ASSERT_TRUE(person.Sees("zones")) << "it is the first time, and he hasn't answered";
    EXPECT_FALSE(person.Sees("time")) << "nothing runs out";
    person.Tap("zones", 0);
    EXPECT_TRUE(PanelHuddle::knowsToDefend);
    person.watch = [&] { EXPECT_FALSE(person.Sees("men")) << "one question is enough"; };
    AwaitNextQuater(person);
    person.watch = {};

    const auto reads = [&](const char* field, const std::string& text) {
        return person.Sees(field) && person.Read(field) == text;
    };
    const std::string planned = kuJsonTable::getLocalData("Main_Lang", "NOTICE_STOPPED_TWO");
    // The checks in the watch below run only during a guarded attack in which the sign shows.
    // Without this flag the test would pass even if that never happened.
    bool seen = false;
    person.watch = [&] {
        if (!Manager().stagePosetion.guarded) return;
        EXPECT_FALSE(person.Sees("tapDefend")) << "it is agreed who stops him";
        if (!person.Sees("defenderSign")) return;
        seen = true;
        EXPECT_EQ(person.Find("defenderSign").GetBelow<Text>()->Get(),
                  kuJsonTable::getLocalData("Tuto_Lang", "PLANNED"));
    };
    person.WaitFor([&] { return reads("noticeMark", planned); }, "stop", 200);
    person.watch = {};
    EXPECT_TRUE(seen);
    person.Look("62-stopped");
    EXPECT_TRUE(Manager().stagePosetion.presser) << "one of his men has run at him";
    // The first shot stopped since the answer: tried and made differ by exactly one.
    EXPECT_EQ(Match().other.shots.tried - Match().other.shots.made, 1);

    // The counter is moved only once a new attack has begun, so that this one becomes the last of
    // the quarter.
    person.WaitFor([] { return !Manager().IsPosetionEnded(); }, "next attack");
    IngameInfo::posetion = IngameInfo::totalPosetion;
    // Builds the expected text anew at each look, since the last attack may still add to the
    // counts. The stopped shots are those tried less those made.
    const auto told = [&] {
        const auto& [tried, made] = Match().other.shots;
        const std::string whose = kuJsonTable::getLocalData("Main_Lang", "HUDDLE_THEIR_TWOS");
        return reads("txtNotice",
                     kuJsonTable::getLocalFormatData("Main_Lang", "HUDDLE_TOLD", whose, tried - made, tried));
    };
    person.WaitFor(told, "what it has come to", 60);
    person.Look("63-told");
    // The same numbers that led to the zones before. This time they must lead to the men, as the
    // last question was about the zones.
    LetOthersScore(4, 1);
    person.watch = [&] { EXPECT_FALSE(person.Sees("zones")) << "the same question twice in a row"; };
    person.Find("men");
}

/// Their twos bring them twice as much as their threes.
TEST_F(HuddleTest, HeIsAskedForALeaderWhenItIsPlainWhatToStop) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person, 2);
    person.WaitFor([] { return Manager().IsPosetionEnded(); }, "whistle");
    // Six of six twos are 2 points a shot and one of three threes is 1.
    LetOthersScore(6, 1);
    Player& man = *Match().me.players[3];
    // These 5 points come before he leads and are added to the team's as well, so that both sums
    // kept in beforeHeLed contain them.
    man.playerPoint = 5;
    Match().me.point += 5;
    person.watch = [&] { EXPECT_FALSE(person.Sees("zones")); };
    Choose(person, "men", 3);
    AwaitNextQuater(person);
    man.playerPoint += 2;
    // He has brought 2 of the team's 4 points since then. If somebody else led, the 0 makes the
    // check below fail instead of passing by chance.
    Match().me.point = Match().me.leader == &man ? Match().me.beforeHeLed.all + 4 : 0;
    const std::string name = ShortName(man.stat().NAME());
    EXPECT_EQ(PanelHuddle::Told().text, kuJsonTable::getLocalFormatData("Main_Lang", "HUDDLE_LED", name, 2, 4))
        << "nothing counts that he had scored before";
    // Raises the team's points to 7 while his stay at 2, and the news about him must then be
    // empty.
    Match().me.point += 3;
    EXPECT_FALSE(PanelHuddle::Told().man) << "two of seven are no praise";
}

/// Then the question tells it.
TEST_F(HuddleTest, HeIsAskedForALeaderAgainWhenTheFirstHasBroughtLittle) {
    Person::FoundClub(folder);
    Person person({folder});
    EndQuater(person);
    Choose(person, "men", 3);
    AwaitNextQuater(person);
    PlayInfo& me = Match().me;
    Player& man = *me.players[3];
    // Sets what he and the team have scored since he began to lead, counted from the sums kept at
    // that moment. The count in "led" is emptied so that being watched plays no part. EndQuater
    // writes the quarter back to 1, so each call ends in the same kind of break.
    const auto bring = [&](int his, int all) {
        man.instantRecord().FGM = 2;
        man.playerPoint = me.beforeHeLed.his + his;
        me.point = me.beforeHeLed.all + all;
        me.led = {};
        EndQuater(person);
    };
    // 12 of 16 points are three quarters of them, so he isn't put in question.
    bring(12, 16);
    person.watch = [&] { EXPECT_FALSE(person.Sees("men")); };
    AwaitNextQuater(person);
    person.watch = {};
    // 2 of 30 are far too few, and the tip above the men now begins with his name instead of the
    // usual text.
    bring(2, 30);
    person.Find("men");
    EXPECT_NE(person.Read("shotsTip"), kuJsonTable::getLocalData("Main_Lang", "HUDDLE_LEADER_TIP"));
    EXPECT_TRUE(person.Read("shotsTip").starts_with(ShortName(man.stat().NAME())));
}

/// To be looked at.
TEST_F(HuddleTest, FitsOnEachScreen) {
    if (!std::getenv("PLAY_PICTURES")) GTEST_SKIP();
    OnEachScreen([&](const Person::Device& device) {
        // Each device starts with a new club, or it would continue the match of the one before.
        std::filesystem::remove_all(folder);
        Person::FoundClub(folder);
        Person person(device);
        EndQuater(person);
        person.WaitFor([] { return Manager().IsPosetionEnded(); }, "whistle");
        LetHisMenShoot();
        person.Find("men");
        person.Wait(1);
        person.Look("60-leader");
        Choose(person, "men", 2);
        person.Wait(0.5f);
        person.Look("60-led-by");
        AwaitNextQuater(person);
        const auto lookAtNews = [&person](const char* picture) {
            // Told() is asked at each look, because points scored in the last attack change its
            // text.
            const auto told = [&] {
                return person.Sees("noticeMark") && person.Read("txtNotice") == PanelHuddle::Told().text;
            };
            person.WaitFor(told, "what it has come to", 60);
            person.Wait(0.5f);
            person.Look(picture);
        };
        // He gets half of what the team gains, enough for the news to be about him.
        Match().me.leader->playerPoint += 12;
        Match().me.point += 24;
        EndQuater(person, 2);
        LetOthersScore(4, 1);
        lookAtNews("61-led");
        person.Find("zones");
        person.Wait(1);
        person.Look("62-defence");
        Choose(person, "zones", 1);
        person.Wait(0.5f);
        person.Look("62-guarded");
        AwaitNextQuater(person);
        EndQuater(person, 3);
        // Five tried and two made, so the picture tells of three stopped.
        Match().other.shots = {5, 2};
        lookAtNews("63-stopped");
    });
}

}  // namespace
