/*
 * Checks that preferences and secrets survive restarts, damaged files and a process killed while
 * writing, and that secrets never reach the folder in plain text. Preferences live in memory until
 * Save or Update writes them; Load drops what memory holds and reads the disk again, so the tests
 * use it in place of a restart. The fixture gives each test an empty folder and loads from it
 * first, which keeps values of one test out of the next.
 */
#include "engine/services/Preferences.h"

#include <signal.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/wait.h>

#include <chrono>

#include "engine/services/Secrets.h"
#include "tests/engine/services/PlayerFolder.h"

using PreferencesTest = PlayerFolder;
using SecretsTest = PlayerFolder;

TEST_F(PreferencesTest, OutliveTheProcess) {
    EXPECT_EQ(Preferences::Int("TUTORIAL", 7), 7);
    Preferences::Set("TUTORIAL", 0);
    Preferences::Set("Player7_REB", 1.0f);
    Preferences::Set("SAVE", "{\"VER\":\"1\", \"LIST\":[ \"2, 5,3, 1\" ]}\né");
    Preferences::Set("was a number", 1);
    Preferences::Set("was a number", "now a text");
    Preferences::Set("gone", 1);
    Preferences::Delete("gone");
    Preferences::Save();
    Preferences::Load();

    EXPECT_EQ(Preferences::Int("TUTORIAL", 7), 0);
    EXPECT_TRUE(Preferences::Has("TUTORIAL"));
    EXPECT_EQ(Preferences::Float("Player7_REB"), 1.0f);
    // The value was set as a float, and asking for an Int doesn't convert it but gives the
    // fallback.
    EXPECT_EQ(Preferences::Int("Player7_REB", 3), 3);
    EXPECT_EQ(Preferences::Text("SAVE"), "{\"VER\":\"1\", \"LIST\":[ \"2, 5,3, 1\" ]}\né");
    EXPECT_EQ(Preferences::Text("was a number"), "now a text");
    EXPECT_EQ(Preferences::Int("was a number"), 0);
    EXPECT_FALSE(Preferences::Has("gone"));

    struct stat status {};
    ASSERT_EQ(stat((folder / "preferences.json").c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0600u);
}

// The first Update writes at once and the second doesn't, so Load finds 1 and the 2 that was only
// in memory is lost.
TEST_F(PreferencesTest, AreWrittenByTheLoopWithoutBeingAsked) {
    Preferences::Set("A", 1);
    Preferences::Update();
    Preferences::Set("A", 2);
    Preferences::Update();  // too soon after the last writing
    Preferences::Load();
    EXPECT_EQ(Preferences::Int("A"), 1);
}

TEST_F(PreferencesTest, FallBackOnTheLastGoodFile) {
    Preferences::Set("A", 1);
    Preferences::Save();
    Preferences::Set("A", 2);
    Preferences::Save();
    // Cut to 12 bytes, the latest file is no longer complete. Load then takes the save before it,
    // where A is 1, and sets the broken file aside under another name.
    std::filesystem::resize_file(folder / "preferences.json", 12);
    Preferences::Load();
    EXPECT_EQ(Preferences::Int("A"), 1);
    EXPECT_EQ(std::filesystem::file_size(folder / "preferences.damaged.json"), 12u);

    Preferences::Set("A", 3);
    Preferences::Save();
    Preferences::Load();
    EXPECT_EQ(Preferences::Int("A"), 3);
}

TEST_F(PreferencesTest, SurviveBeingKilledWhileTheyAreWritten) {
    struct Progress {
        std::atomic<int> begun, saved;
    };
    // Shared memory, because after fork each process has its own copy of ordinary variables. begun
    // is set before a state is touched and saved after Save has returned, so the state on the disk
    // must lie between the two.
    auto* progress = static_cast<Progress*>(
        mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    constexpr int entries = 200;
    const auto writeState = [&](int state) {
        progress->begun = state;
        for (int i = 0; i < entries; ++i) Preferences::Set("entry " + std::to_string(i), state);
        Preferences::Save();
        progress->saved = state;
    };
    const auto start = std::chrono::steady_clock::now();
    for (int state = 1; state <= 10; ++state) writeState(state);
    const std::chrono::duration<double, std::micro> oneWriting = (std::chrono::steady_clock::now() - start) / 10;

    for (int round = 0; round < 200; ++round) {
        const int before = progress->saved;
        const pid_t child = fork();
        if (child == 0) {
            for (int state = before + 1;; ++state) writeState(state);
        }
        while (progress->begun == before) usleep(50);
        // Moves the kill through the time of about two writings: round 25 waits for half of one,
        // round 99 for 1.98.
        usleep(static_cast<useconds_t>(oneWriting.count() * (round % 100) / 50));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);

        Preferences::Load();
        const int state = Preferences::Int("entry 0");
        ASSERT_GE(state, progress->saved);
        ASSERT_LE(state, progress->begun);
        for (int i = 0; i < entries; ++i) {
            ASSERT_EQ(Preferences::Int("entry " + std::to_string(i)), state) << "a mixture in round " << round;
        }
        // The child may have died with begun at 12 and saved at 11. Both go back to the state that
        // was found, or the next round's wait for begun to move would end at once.
        progress->begun = progress->saved = state;
    }
    EXPECT_FALSE(std::filesystem::exists(folder / "preferences.damaged.json"));
}

namespace {

// Searches the raw bytes of each file in the folder, so a leftover copy under any name counts too.
bool StandsOnTheDisk(const std::filesystem::path& folder, std::string_view text) {
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        std::ifstream file(entry.path(), std::ios::binary);
        const std::string content(std::istreambuf_iterator<char>(file), {});
        if (content.find(text) != content.npos) return true;
    }
    return false;
}

}  // namespace

TEST_F(SecretsTest, AreSealedAndGoWithThePreferences) {
    EXPECT_EQ(Secrets::Text("USERKEY"), "");
    Secrets::Set("USERKEY", "user \"4711\"");
    Secrets::Set("SECRETKEY", "open sesame");
    EXPECT_EQ(Secrets::Text("USERKEY"), "user \"4711\"");
    EXPECT_EQ(Secrets::Text("SECRETKEY"), "open sesame");
    EXPECT_FALSE(StandsOnTheDisk(folder, "sesame"));
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        EXPECT_EQ(static_cast<int>(entry.status().permissions()), 0600) << entry.path();
    }

    Preferences::Set("NICK", "Ann");
    // Takes the secrets along as well, though they were set through another class.
    Preferences::DeleteAll();
    EXPECT_EQ(Secrets::Text("SECRETKEY"), "");
    EXPECT_FALSE(StandsOnTheDisk(folder, "Ann"));
}

TEST_F(SecretsTest, LeftInThePlainPreferencesAreMoved) {
    Preferences::Set("SECRETKEY", "open sesame");
    Preferences::Save();
    Preferences::Load();
    // Asking for the secret is what moves it: afterwards the plain entry is gone, from the disk
    // too, and the second question below is answered from the sealed copy.
    EXPECT_EQ(Secrets::Text("SECRETKEY"), "open sesame");
    EXPECT_FALSE(Preferences::Has("SECRETKEY"));
    EXPECT_FALSE(StandsOnTheDisk(folder, "sesame"));
    EXPECT_EQ(Secrets::Text("SECRETKEY"), "open sesame");
}

TEST_F(SecretsTest, ThatAreDamagedCountAsNone) {
    Secrets::Set("USERKEY", "4711");
    // Changes one byte in place. The temporary stream closes at the end of the statement, so the
    // damage is on the disk before the next line reads it.
    std::fstream(folder / "secrets").seekp(30).put('x');
    EXPECT_EQ(Secrets::Text("USERKEY"), "");
    Secrets::Set("USERKEY", "4712");
    EXPECT_EQ(Secrets::Text("USERKEY"), "4712");
}
