#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "game/lobby/GameSoundController.h"
#include "tests/engine/services/PlayerFolder.h"

namespace {

struct GameSounds : PlayerFolder {
    ~GameSounds() override { Find<GameSoundController>()->object().DestroyNow(); }
    void Wait(float seconds) {
        for (; seconds > 0; seconds -= 0.1f) {
            Loop::Step(0.1f);
            Sounds::Step(0.1f);
        }
    }
    int Track() const { return sounds.bgmList[0].IsPlaying() - sounds.bgmList[1].IsPlaying(); }

    GameSoundController& sounds = *Object::Create("Sounds")->Add<GameSoundController>();
};

}  // namespace

TEST_F(GameSounds, OneTrackFollowsTheOther) {
    std::vector<int> heard;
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

/// The game was closed while it wound a match forward.
TEST_F(GameSounds, TheAnnouncerSpeaksAgainInTheNextRun) {
    GameSoundController::bClutchShotVoiceSound = true;
    sounds.object().DestroyNow();
    Object::Create("Sounds")->Add<GameSoundController>();
    EXPECT_FALSE(GameSoundController::bClutchShotVoiceSound);
}

/// A fast match asks for more than anybody could say.
TEST_F(GameSounds, TheAnnouncerHasOneMouth) {
    using enum GameSound::Speech;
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

    Wait(0.6f);
    sounds.PlayVoice(Shout, "Bang");
    EXPECT_FALSE(hears("Bang")) << "he ends his word";
    Wait(1);
    const std::string words = heard("Bang");
    EXPECT_NE(words, "");

    Wait(4);
    sounds.PlayVoice(Shout, "Bang");
    EXPECT_TRUE(hears("Bang"));
    EXPECT_NE(heard("Bang"), words) << "he has other words for it";

    Wait(4);
    sounds.PlayVoice(Shout, "Ankle_Breaker");
    EXPECT_TRUE(hears("Ankle_Breaker"));
    Wait(4);
    sounds.PlayVoice(Shout, "Ankle_Breaker");
    EXPECT_FALSE(hears("Ankle_Breaker")) << "said just now";
    Wait(30);
    sounds.PlayVoice(Shout, "Ankle_Breaker");
    EXPECT_TRUE(hears("Ankle_Breaker"));
}

TEST_F(GameSounds, TheOthersStepBackWhileHeSpeaks) {
    const auto loud = [] {
        for (const auto& one : Sounds::Now())
            if (one.clip.find("ambience") != std::string::npos) return one.volume;
        return 0.f;
    };
    sounds.PlayAmbienceSound();
    Wait(1);
    const float before = loud();
    sounds.PlayVoice(GameSound::Speech::Greeting, "Regular_day");
    Wait(1);
    EXPECT_LT(loud(), 0.6f * before);
    Wait(9);
    EXPECT_NEAR(loud(), before, 0.1f * before);
}
