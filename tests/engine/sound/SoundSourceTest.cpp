/*
 * Checks the sound both by its bookkeeping and by the samples that come out. The clips are square
 * tones written to a temporary folder, which is added to the resources once for the suite, so that
 * sources find them by name. One test lets a child process play into a file through SDL's disk
 * driver and measures the loudness there. The others move time on with Sounds::Step and ask
 * IsPlaying, without waiting for real time to pass.
 */
#include "engine/sound/SoundSource.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/services/Files.h"
#include "tests/TemporaryFolder.h"

namespace {

const TemporaryFolder folder;

/// A steady tone at a fifth of the highest level.
void WriteTone(const std::string& name, double seconds) {
    constexpr int frequency = 44100, level = 6554;
    std::vector<int16_t> samples(static_cast<size_t>(seconds * frequency));
    // Changes sign every 50 samples, which makes 441 Hz at 44100 samples a second.
    for (size_t i = 0; i < samples.size(); ++i) samples[i] = i / 50 % 2 ? level : -level;
    std::ofstream file(folder / name, std::ios::binary);
    // Writes as many bytes as the argument's type has, so the types in the calls below make up the
    // header's layout: 16u takes four bytes, uint16_t{1} two.
    const auto write = [&](auto number) { file.write(reinterpret_cast<const char*>(&number), sizeof number); };
    // Two bytes a sample, on one channel. The RIFF length adds the 36 bytes of header that follow
    // it.
    const auto size = static_cast<uint32_t>(samples.size() * 2);
    file << "RIFF", write(size + 36), file << "WAVEfmt ", write(16u), write(uint16_t{1}), write(uint16_t{1});
    write(uint32_t{frequency}), write(uint32_t{frequency * 2}), write(uint16_t{2}), write(uint16_t{16});
    file << "data", write(size), file.write(reinterpret_cast<const char*>(samples.data()), size);
}

class SoundSourceTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        Resources::AddFolder(folder);
        WriteTone("second.wav", 1);
        WriteTone("short.wav", 0.3);
        WriteTone("long.wav", 6);
        WriteTone("music.wav", 60);
        WriteTone("other music.wav", 70);
    }
};

}  // namespace

/// Has a process of its own, whose sound device is a file. The first test, since it must come before this process has
/// opened one.
TEST_F(SoundSourceTest, IsHeard) {
    const std::filesystem::path heard = folder / "heard.raw";
    const pid_t child = fork();
    if (child == 0) {
        // Must be set before the first sound opens the device, and in the child only.
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
        // Until so much more has been heard: a busy machine takes longer for it.
        const auto wait = [&](double seconds) {
            const auto size = [&] { return std::filesystem::exists(heard) ? std::filesystem::file_size(heard) : 0; };
            // Four bytes a frame: two channels of 16 bits. The loop gives up after 2000 steps of
            // 10 ms, about 20 seconds.
            const auto until = size() + size_t(seconds * 44100 * 4);
            for (int steps = 0; size() < until && steps < 2000; steps++) {
                usleep(10000);
                Sounds::Step(0.01f);
            }
        };
        SoundSource source;
        source.volume = 0.5f;
        source.PlayOnce("long.wav", 0);  // until it has been decoded
        wait(0.4);
        // Heard at 0.5 * 0.6 = 0.3 of the tone. The next clip adds 0.5 to make 0.8, and a volume
        // of 1 then lifts both to 0.6 + 1 = 1.6, so a change of volume reaches clips that already
        // play.
        source.PlayOnce("long.wav", 0.6f);
        wait(0.4);
        source.PlayOnce("long.wav");
        wait(0.4);
        source.volume = 1;
        wait(0.4);
        source.Stop();
        wait(0.4);
        source.clip = "music.wav";
        source.volume = 0.1f;
        source.Play();
        wait(0.4);
        // Leaves without running the parent's remaining tests or its cleanup in the child.
        _exit(0);
    }
    waitpid(child, nullptr, 0);

    std::vector<int16_t> samples(std::filesystem::file_size(heard) / 2);
    std::ifstream(heard, std::ios::binary).read(reinterpret_cast<char*>(samples.data()), samples.size() * 2);
    // In tenths of the tone's, after the first silence, without those that hold for less than 30 ms.
    std::vector<int> levels;
    // A block is 200 frames on two channels, about 4.5 ms and two full waves, so its peak is the
    // true level. Seven of them last about 32 ms.
    constexpr size_t block = 400, blocksHeld = 7;
    for (size_t at = 0, held = 1, last = 0; at + block < samples.size(); at += block) {
        const int16_t peak = *std::max_element(samples.begin() + at, samples.begin() + at + block);
        // Adding half of 6554 rounds to the nearest tenth: a peak of 1966 gives 22937 / 6554 = 3.
        const auto level = static_cast<size_t>((peak * 10 + 3277) / 6554);
        held = level == last ? held + 1 : 1;
        last = level;
        // Compares with == so that a level is listed once, however long it holds.
        if (held == blocksHeld && (level || !levels.empty())) levels.push_back(static_cast<int>(level));
    }
    const std::vector expected{3, 8, 16, 0, 1};
    EXPECT_EQ(levels, expected);
}

TEST_F(SoundSourceTest, PlaysForAsLongAsItsClipsLast) {
    SoundSource source;
    source.clip = "second.wav";
    source.Play();
    source.PlayOnce("short.wav");
    Sounds::Step(0.5f);
    EXPECT_TRUE(source.IsPlaying());
    source.Play();
    // 1.2 seconds after the first Play but only 0.7 after the second, which started the one-second
    // clip from its beginning.
    Sounds::Step(0.7f);
    EXPECT_TRUE(source.IsPlaying()) << "it began anew";
    Sounds::SetPaused(true);
    Sounds::Step(10);
    EXPECT_TRUE(source.IsPlaying()) << "the application was paused";
    Sounds::SetPaused(false);
    // The ten paused seconds don't count, so the clip stands at 0.7 + 0.35 = 1.05 seconds and is
    // over.
    Sounds::Step(0.35f);
    EXPECT_FALSE(source.IsPlaying());

    source.loop = true;
    source.Play();
    Sounds::Step(100);
    EXPECT_TRUE(source.IsPlaying());
    source.Stop();
    EXPECT_FALSE(source.IsPlaying());
    source.PlayOnce("there is none.wav");
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundSourceTest, OneMusicFollowsAnother) {
    SoundSource lobby, match, effects;
    lobby.clip = "music.wav";
    match.clip = "other music.wav";
    effects.PlayOnce("second.wav");
    lobby.Play();
    match.Play();
    // Starting the second music ends the first, though they belong to different sources; the
    // effect from PlayOnce plays on.
    EXPECT_FALSE(lobby.IsPlaying());
    EXPECT_TRUE(match.IsPlaying());
    EXPECT_TRUE(effects.IsPlaying());
}
