/*
 * Saves clips to a scratch path and loads them again, first whole, then cut short, then with
 * changed bytes, and finally looks into a clip file from the assets. The scratch path is shared,
 * so a test writes it before reading. Loading reports a damaged file by throwing, which a helper
 * turns into text that the tests can compare.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/animation/ClipData.h"
#include "tests/TemporaryFolder.h"

namespace {

const TemporaryFolder folder;
// Built from the folder above, so it has to stay below it: objects in one source file are
// initialised in the order of their definitions.
const std::filesystem::path scratch = folder / "clips";

// Gives the loader's message, or an empty string if the bytes were accepted. Just
// std::runtime_error is caught, so running out of memory or a std::length_error would leave here
// and fail the test.
std::string Complaint(const std::string& bytes) {
    std::ofstream(scratch, std::ios::binary) << bytes;
    try {
        ClipData::Load(scratch);
        return "";
    } catch (const std::runtime_error& error) {
        return error.what();
    }
}

glm::quat Yaw(float degrees) { return glm::angleAxis(glm::radians(degrees), glm::vec3(0, 1, 0)); }

ClipData Wave() {
    ClipData wave;
    wave.name = "wave";
    wave.length = 1.133f;
    wave.loop = true;
    wave.stride = 2.5f;
    wave.events = {{0, "AttachBall", 0}, {0.5f, "DribbleBegin", 0.25f}};
    wave.turns = {{"hand.R", {0, 0.5f, 1}, {Yaw(0), Yaw(90), Yaw(170)}}};
    wave.places = {{"hips", {0.2f}, {{0, 1, 0}}}};
    return wave;
}

TEST(ClipDataTest, ComesBackAsItWasSaved) {
    // An empty clip goes first, so the second is read properly just if the first took up exactly
    // its own bytes.
    ClipData::Save(std::array{ClipData(), Wave()}, scratch);
    const std::vector<ClipData> clips = ClipData::Load(scratch);
    ASSERT_EQ(clips.size(), 2u);
    const ClipData& wave = clips[1];
    EXPECT_EQ(wave.name, "wave");
    EXPECT_EQ(wave.length, 1.133f);
    EXPECT_TRUE(wave.loop);
    EXPECT_FALSE(wave.hold);
    EXPECT_EQ(wave.stride, 2.5f);
    EXPECT_EQ(wave.events[1].name, "DribbleBegin");
    EXPECT_EQ(wave.events[1].argument, 0.25f);

    const struct {
        float time, yaw;
    } moments[] = {{-1, 0}, {0, 0}, {0.25f, 45}, {0.5f, 90}, {0.75f, 130}, {1, 170}, {9, 170}};
    // Between keys the turn is in proportion: 0.75 lies halfway from 90 to 170, so 130. Outside
    // them the nearest key holds. A quaternion and its negative are the same turn, hence the abs,
    // and 0.9999 allows about 1.6 degrees.
    for (const auto& [time, yaw] : moments)
        EXPECT_GT(std::abs(glm::dot(wave.turns[0].At(time), Yaw(yaw))), 0.9999f) << time;
    EXPECT_EQ(wave.places[0].At(0), glm::vec3(0, 1, 0));
}

TEST(ClipDataTest, DamagedFilesAreRefusedWithTheirPath) {
    ClipData::Save(std::array{Wave()}, scratch);
    std::ifstream file(scratch, std::ios::binary);
    const std::string sound{std::istreambuf_iterator<char>(file), {}};
    ASSERT_EQ(Complaint(sound), "");

    // Runs from the empty file up to one byte short of the whole, so a missing tail must be
    // noticed wherever it begins.
    for (std::size_t length = 0; length < sound.size(); ++length)
        EXPECT_NE(Complaint(sound.substr(0, length)).find(scratch.string()), std::string::npos) << length;

    // A fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 random(7);
    for (int round = 0; round < 1000; ++round) {
        std::string damaged = sound;
        for (int changes = 0; changes < 3; ++changes) damaged[random() % damaged.size()] = static_cast<char>(random());
        Complaint(damaged);  // a wrong length is no error; a crash is
    }
}

TEST(ClipDataTest, PlayersHaveTheirClips) {
    const std::vector<ClipData> clips = ClipData::Load("assets/baked/players/player.clips");
    const auto found =
        std::find_if(clips.begin(), clips.end(), [](const ClipData& clip) { return clip.name == "get_onehand_jump"; });
    // Stops the test here if the clip is missing, since found is dereferenced below.
    ASSERT_NE(found, clips.end());
    ASSERT_EQ(found->events.size(), 2u);
    EXPECT_EQ(found->events[0].name, "JumpHalf");
    EXPECT_FLOAT_EQ(found->events[1].time, 0.66f);
}

}  // namespace
