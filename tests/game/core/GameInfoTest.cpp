/*
 * Checks remembered values, shortened numbers, the match state, the countdown and the random
 * draws. Remembered values go through Preferences, so the tests change them from either side and
 * compare. The countdown runs on a stopped calendar that is moved on by hand together with the
 * loop, so no real time has to pass.
 */
#include "game/core/GameInfo.h"

#include "engine/core/Loop.h"
#include "engine/core/Tween.h"
#include "engine/services/Calendar.h"
#include "game/core/kuUtil.h"
#include "game/core/Stored.h"
#include "tests/engine/services/PlayerFolder.h"

namespace {

struct Remembered : PlayerFolder {};

Daily<bool> bSpinOfDay{"bSpinOfDay", true};
Daily<int> regularWin{"regularWin"}, pickupWin{"pickupWin"};
Stored<bool> bTuto{"bTuto", true};
Stored<int> tacticsOffenseId{"tacticsOffenseId", 1};

TEST_F(Remembered, FlagsAndCountersOutliveTheRun) {
    EXPECT_TRUE(bSpinOfDay);
    // Writes past the variable, straight into Preferences; the next read has to follow it.
    Preferences::Set("bSpinOfDay", 2);
    EXPECT_FALSE(bSpinOfDay) << "only a 1 is on";
    regularWin += 3;
    pickupWin = regularWin;
    bTuto = false;
    EXPECT_EQ(Preferences::Int("pickupWin"), 3);
    EXPECT_EQ(tacticsOffenseId, 1);

    // Daily values return to their defaults here: the counter goes from 3 to 0 and the flag back
    // to true. Stored ones keep what was set.
    BeginDay();
    EXPECT_EQ(regularWin, 0);
    EXPECT_TRUE(bSpinOfDay);
    EXPECT_FALSE(bTuto) << "a new day doesn't make a new player";
}

TEST(GameInfo, LargeNumbersAreCut) {
    // Decimals are cut, not rounded, and zeros at the end are dropped: 12345 gives 12.34K, and
    // 1005 is 1.005K, cut to 1.00 and shown as 1K.
    const struct {
        uint64_t number;
        int decimals;
        const char* text;
    } cases[] = {{0, 2, "0"},           {999, 2, "999"},    {1000, 2, "1K"},    {1005, 2, "1K"},
                 {1050, 2, "1.05K"},    {1099, 2, "1.09K"}, {1204, 2, "1.2K"},  {12345, 2, "12.34K"},
                 {1234567, 2, "1.23M"}, {1234567, 0, "1M"}, {1230, 4, "1.23K"}, {UINT64_MAX, 2, "18.44QT"}};
    for (const auto& c : cases) EXPECT_EQ(GameInfo::NumberToUnitString(c.number, c.decimals), c.text);
    EXPECT_EQ(GameInfo::Pow(5, 3), 125u);
    EXPECT_EQ(GameInfo::Pow(5, 0), 5u);
}

TEST(GameInfo, AMinigameLeavesTheMatchAlone) {
    Object* lobby = Object::Create("lobby");
    lobby->Add<GameInfo>();
    GameInfo::state = GameState::Playing;
    // A second GameInfo beside a living one must keep the state. Once all objects are gone, the
    // next one begins at Ready.
    Object::Create("minigame")->Add<GameInfo>();
    EXPECT_TRUE(GameInfo::IsPlaying());
    World::DestroyAll();
    Object::Create("title")->Add<GameInfo>();
    EXPECT_EQ(GameInfo::state, GameState::Ready);
    World::DestroyAll();
}

TEST(Timer, TellsTheTimeLeftAndCallsBackOnce) {
    const double begin = 1.8e9;
    Calendar::Stop(begin);
    std::vector<std::string> told;
    int ended = 0;
    const auto start = [&](LocalTime end, Cancellation cancellation = {}) {
        kuUtil::Timer([&](const std::string& left) { told.push_back(left); }, end, "left {0}", [&] { ended++; },
                      cancellation);
    };
    // Calendar and loop move by the same quarter second, a step that floating point holds exactly,
    // so wait(3) is exactly 12 steps.
    const auto wait = [](double seconds) {
        for (; seconds > 0; seconds -= 0.25) {
            Calendar::Advance(0.25);
            Loop::Step(0.25f);
        }
    };
    start(LocalTime::Now(-1));
    EXPECT_EQ(ended, 1) << "at once when it has passed";
    EXPECT_TRUE(told.empty());
    // An unreadable end starts nothing: no callback here, and the single text counted after the
    // next start shows that nothing was told either.
    start("when?");
    EXPECT_EQ(ended, 1);

    // One text comes at once and two more follow while the 1.2 seconds run out; the callback
    // raises the count from 1 to 2.
    start(LocalTime::Now(1.2));
    EXPECT_EQ(told.size(), 1u);
    wait(3);
    EXPECT_EQ(told.size(), 3u);
    EXPECT_EQ(ended, 2);

    // The timer gets a copy, so copies have to share their state for Cancel to reach it.
    const Cancellation cancellation;
    start(LocalTime::Now(1), cancellation);
    wait(0.25);
    cancellation.Cancel();
    wait(3);
    EXPECT_EQ(ended, 2) << "its screen has gone";
    Calendar::Resume();
}

// RandomSlice takes out what it returns, which is what ends the loop; six different numbers show
// that none came twice.
TEST(Chance, DrawsFromWholeLists) {
    std::vector<int> order = {1, 2, 3, 4, 5, 6};
    Shuffle(order);
    std::set<int> drawn;
    while (!order.empty()) drawn.insert(RandomSlice(order));
    EXPECT_EQ(drawn.size(), 6u);
    EXPECT_THROW(RandomPick(order), std::out_of_range);
    std::set<int> ends;
    // Both ends can be drawn. In 200 draws the chance of missing one of three numbers is
    // negligible.
    for (int i = 0; i < 200; i++) ends.insert(kuUtil::Random(1, 3));
    EXPECT_EQ(ends, (std::set{1, 2, 3}));
    for (int i = 0; i < 1000; i++) EXPECT_TRUE(kuUtil::RandomResult_0_1(1) && !kuUtil::RandomResult_0_1(0));
}

TEST(Chance, SeededSequencesComeAgain) {
    kuRandom random;
    const auto draws = [](kuRandom::Generator generator) {
        std::vector<float> three(3);
        for (float& one : three) one = kuRandom::Range(generator, 10, 20);
        return three;
    };
    const std::vector<float> fresh = draws(kuRandom::MakeGenerator(7));
    // The extra call draws one number, so the generator kept as "dice" has moved on. With true it
    // is continued, with false it starts again from its seed.
    random.InitGenerator("dice", 7, true)();
    EXPECT_NE(draws(random.InitGenerator("dice", 7, true)), fresh) << "it goes on where it was";
    EXPECT_EQ(draws(random.InitGenerator("dice", 7, false)), fresh);
    EXPECT_NE(draws(kuRandom::MakeGenerator()), fresh);
    for (float one : fresh) EXPECT_TRUE(one >= 10 && one <= 20);
}

}  // namespace
