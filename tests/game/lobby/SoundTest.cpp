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
