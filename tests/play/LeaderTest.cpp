#include "game/core/kuJsonTable.h"
#include "game/court_player/Player.h"
#include "game/match/Huddle.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"
#include "game/match_screens/PanelIngame.h"
#include "game/match_screens/PlayPage.h"
#include "tests/play/PlayTest.h"

namespace {

/// A tap on a man whose skill isn't charged sends him at the ball while the others have it. While his side attacks, he
/// gets the ball, and at any other time the next attack.
class LeaderTest : public PlayTest {
protected:
    static void AwaitAttack(Person& person) {
        const auto theirs = [] { return IngameInfo::posetion > 0 && !Manager().IsPlayerTurn(); };
        person.WaitFor(theirs, "their attack", 60);
        person.WaitFor([] { return Manager().IsPlayerTurn() && Manager().stagePosetion.shotPlayer; }, "attack", 60);
    }
};

TEST_F(LeaderTest, WhoeverIsTappedShootsNextAndIsWatchedAfterSomeShots) {
    Person::FoundClub(folder);
    Person person({folder});
    person.GoOnUntil([] { return GameInfo::IsPlaying() && IngameInfo::posetion > 0; }, "match");
    PlayInfo& me = Match().me;
    for (const Ref<Player>& man : me.GetPlayers()) man->stat().S_SKILL_COOL = 999;
    me.posetionSetPlayQuater = me.posetionFreeThrowQuater = me.posetionFreeThreeThrowQuater = {};

    person.WaitFor([&] { return person.Sees("tapPress"); }, "their attack", 60);
    person.Look("60-tap-to-press");
    person.Tap("players", 1);
    EXPECT_EQ(person.Read("refusal"), kuJsonTable::getLocalData("Tuto_Lang", "PRESS"));
    EXPECT_EQ(Manager().stagePosetion.presser, me.players[1]);
    EXPECT_FALSE(me.leader);
    person.Look("61-press");
    for (const char* line : {"tapPress", "tapBall"}) EXPECT_FALSE(person.Sees(line)) << line;

    person.Tap("players", 3);
    EXPECT_EQ(person.Read("refusal"), kuJsonTable::getLocalData("Tuto_Lang", "NEXT_UP"));
    EXPECT_TRUE(person.Sees("leads"));
    person.Look("62-next");
    const Ref<Player> man = me.players[3];
    ASSERT_EQ(me.leader, man);
    AwaitAttack(person);
    EXPECT_EQ(Manager().stagePosetion.shotPlayer, man);

    person.WaitFor([&] { return Huddle::IsWatched(*man); }, "watched leader", 200);
    const auto shows = [&](const char* what) {
        man->condition.stamina = man->condition.staminaMax;  // or that he is tired would matter more
        const auto& mark = Tab().Get<PanelIngame>().CardOf(*man)->mark;
        return mark->object().Active() && mark->PictureName() == what;
    };
    person.WaitFor([&] { return shows("watched"); }, "eye", 60);
    EXPECT_EQ(person.Read("refusal"), kuJsonTable::getLocalData("Tuto_Lang", "WATCHED"));
    person.Wait(0.3f);
    person.Look("63-watched");
    person.WaitFor([&] { return Manager().stagePosetion.CanPress() && !person.Sees("refusal"); }, "their attack", 60);
    const auto canAsk = [&] { return Manager().CanAsk() && Manager().stagePosetion.shotPlayer != me.players[1]; };
    person.WaitFor(canAsk, "attack that can change", 60);
    person.Tap("players", 1);
    EXPECT_EQ(person.Read("refusal"), kuJsonTable::getLocalData("Tuto_Lang", "BALL_TO_HIM"));
    EXPECT_EQ(me.leader, me.players[1]);
    person.WaitFor([&] { return Manager().stagePosetion.shotPlayer == me.players[1]; }, "his shot", 2);
    person.Look("63-ball-to-him");
    person.WaitFor([&] { return !Huddle::IsWatched(*man); }, "shot of another one", 60);
    person.WaitFor([&] { return !shows("watched"); }, "end of the eye", 60);
    person.Look("64-free-again");
}

}  // namespace
