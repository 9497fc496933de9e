/*
 * Lets time pass in steps of a tenth of a second and listens to what the sound controller plays.
 * Every test gets a controller of its own, made with the fixture and destroyed with it, while the
 * mute switch is static and has to be put back by hand. Clips are found by a part of their name,
 * and a clip that isn't playing has the volume 0, so silence and absence look the same.
 */
#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "game/lobby/GameSoundController.h"
#include "game/match/PosetionManager.h"
#include "tests/engine/services/PlayerFolder.h"

namespace {

struct GameSounds : PlayerFolder {
    // Looks the controller up again instead of using sounds, because a test may have destroyed
    // that one and made another.
    ~GameSounds() override { Find<GameSoundController>()->object().DestroyNow(); }
    void Wait(float seconds) {
        for (; seconds > 0; seconds -= 0.1f) {
            Loop::Step(0.1f);
            Sounds::Step(0.1f);
        }
    }
    static float Volume(const std::string& clip) {
        for (const auto& one : Sounds::Now())
            if (one.clip.find(clip) != std::string::npos) return one.volume;
        return 0;
    }
    // 1 for the first track, -1 for the second, and 0 if both or neither play.
    int Track() const { return sounds.bgmList[0].IsPlaying() - sounds.bgmList[1].IsPlaying(); }

    GameSoundController& sounds = *Object::Create("Sounds")->Add<GameSoundController>();
};

}  // namespace

TEST_F(GameSounds, OneTrackFollowsTheOther) {
    std::vector<int> heard;
    // 40 parts of 10 seconds. Repeats aren't written down, so two entries mean that the track has
    // changed at least once.
    for (int part = 0; part < 40; part++) {
        Wait(10);
        EXPECT_NE(Track(), 0) << "one plays, and only one";
        if (heard.empty() || heard.back() != Track()) heard.push_back(Track());
    }
    EXPECT_GE(heard.size(), 2u);
}

TEST_F(GameSounds, MusicIsOffAsLongAsThePlayerWantsIt) {
    sounds.PlayAmbienceSound();
    sounds.OnMusicOff();
    // OnMusicOff ends what is playing; this flag must also hold back whatever is started later, so
    // three ways to start something follow.
    GameSoundController::MuteMusic = true;
    sounds.PlayRandomPlayList();
    sounds.PlayAmbienceSound();
    sounds.PlayStartGame();
    Wait(1);
    EXPECT_EQ(Track(), 0);
    EXPECT_FALSE(sounds.ambience.IsPlaying());

    GameSoundController::MuteMusic = false;
    sounds.OnMusicOn();
    EXPECT_NE(Track(), 0);
    EXPECT_FALSE(sounds.ambience.IsPlaying()) << "nobody plays a match";
}

TEST_F(GameSounds, TheAnnouncerIsSilentInClutchTimeButNotInTheNextRun) {
    const auto speaks = [](GameSoundController& sounds) {
        sounds.PlayVoice(GameSound::Speech::Call, "Trey");
        return Volume("Trey") > 0;
    };
    EXPECT_TRUE(speaks(sounds));
    sounds.SetClutchTime(true);
    // Clutch time also cuts off the word that he is just saying.
    EXPECT_EQ(Volume("Trey"), 0);
    Wait(30);
    EXPECT_FALSE(speaks(sounds));
    // The reference sounds is dead from here on. The new controller mustn't take over the clutch
    // time.
    sounds.object().DestroyNow();
    EXPECT_TRUE(speaks(*Object::Create("Sounds")->Add<GameSoundController>()));
}

/// A fast match asks for more than anybody could say.
TEST_F(GameSounds, TheAnnouncerHasOneMouth) {
    using enum GameSound::Speech;
    // The slash and the underscore mark the ends of the phrase, so a longer name that contains it
    // doesn't match. The whole clip name is returned, because it tells one wording from another.
    const auto heard = [](const std::string& phrase) -> std::string {
        for (const auto& one : Sounds::Now())
            if (one.clip.find("/" + phrase + "_") != std::string::npos) return one.clip;
        return "";
    };
    const auto hears = [&](const std::string& phrase) { return !heard(phrase).empty(); };
    sounds.PlayVoice(Call, "Drive_in");
    Wait(0.2f);
    sounds.PlayVoice(Call, "Wide_Open");
    EXPECT_TRUE(hears("Drive_in"));
    EXPECT_FALSE(hears("Wide_Open")) << "too late: he is at the drive";

    // A call that comes while he speaks is dropped, but a shout waits: 0.8 seconds after he began
    // it isn't heard yet, a second later it is.
    Wait(0.6f);
    sounds.PlayVoice(Shout, "Bang");
    EXPECT_FALSE(hears("Bang")) << "he ends his word";
    Wait(1);
    const std::string words = heard("Bang");
    EXPECT_NE(words, "");

    const auto shout = [&](const std::string& phrase) {
        sounds.PlayVoice(Shout, phrase);
        sounds.PlayVoice(Call, "Trey");  // must not come before it
        Wait(0.5f);
        return hears(phrase);
    };
    Wait(4);
    EXPECT_TRUE(shout("Bang"));
    EXPECT_NE(heard("Bang"), words) << "he has other words for it";
    // Some 4 seconds are enough for "Bang", which has another wording, but not for a second
    // "Ankle_Breaker"; that one is refused until a longer time has passed.
    Wait(4);
    EXPECT_TRUE(shout("Ankle_Breaker"));
    Wait(4);
    EXPECT_FALSE(shout("Ankle_Breaker")) << "said just now";
    Wait(30);
    EXPECT_TRUE(shout("Ankle_Breaker"));
}

TEST_F(GameSounds, TheOthersStepBackWhileHeSpeaks) {
    sounds.PlayAmbienceSound();
    Wait(1);
    const float before = Volume("ambience");
    sounds.PlayVoice(GameSound::Speech::Greeting, "Regular_day");
    Wait(1);
    EXPECT_LT(Volume("ambience"), 0.6f * before);
    sounds.PlayEffect("crowd_roar");
    // Checked before any time passes: the roar starts at full volume and is turned down only while
    // he goes on speaking.
    EXPECT_EQ(Volume("roar"), 1) << "nobody in the hall waits for him";
    Wait(1);
    EXPECT_LT(Volume("roar"), 0.4f);
    Wait(8);
    EXPECT_NEAR(Volume("ambience"), before, 0.1f * before);
}

TEST_F(GameSounds, TheHallHoldsItsBreathWhenItsOwnManThrows) {
    Object* court = Object::Create("Match");
    auto& match = *court->Add<PosetionManager>();
    Posetion freeThrow;
    freeThrow.pointType = PointType::FreeThrow;
    // The match points to a local variable, so the court has to be destroyed before the test
    // returns.
    match.curPosetion = &freeThrow;
    match.dir = match.playerDir;
    sounds.PlayAmbienceSound();
    Wait(2);
    const float quiet = Volume("ambience");
    sounds.PlayEffect("crowd_applause");
    Wait(0.5f);
    EXPECT_GT(Volume("ambience"), 1.5f * quiet);
    // Now the other side throws. Against the volume measured while the player's man was at the
    // line, applause alone brings more than 1.5 times as much, and this more than 3 times.
    match.dir = -match.playerDir;
    Wait(2);
    EXPECT_GT(Volume("ambience"), 3 * quiet);
    court->DestroyNow();
}
