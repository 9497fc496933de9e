/*
 * Covers the smaller services: times, random numbers, resource files, the player's folder and the
 * desktop. Much of their state belongs to the whole process, such as the clock, the seed, the
 * log's listener and the environment, so the tests that stop the clock, listen to the log or
 * change PATH put it back at their end. Where a service starts other programs, scripts placed
 * first in PATH stand in for them and write down their arguments.
 */
#include <sys/stat.h>

#include <chrono>
#include <thread>

#include "engine/core/Log.h"
#include "engine/services/Calendar.h"
#include "engine/services/Desktop.h"
#include "engine/services/Random.h"
#include "tests/engine/services/PlayerFolder.h"

using ResourcesTest = PlayerFolder;
using DesktopTest = PlayerFolder;

TEST(Calendar, ReadsAndWritesTimes) {
    // POSIX counts these offsets westward, so the minus means ahead of UTC: 04:55:28 UTC is
    // 13:55:28 here.
    setenv("TZ", "UTC-9", 1);  // nine hours ahead
    tzset();
    using enum Calendar::Zone;
    struct Case {
        const char* text;
        Calendar::Zone zone;
        const char* local;
    };
    // The zone counts only for a text that names none. With +02:00, 04:55:28 is 02:55:28 UTC and
    // so 11:55:28 here, although Utc was passed. Days and hours that don't exist are refused and
    // not carried over, and so is anything after the time.
    const Case cases[] = {
        {"2024-01-10 04:55:28", Utc, "2024-01-10 13:55:28"},
        {"2024-01-10 04:55:28", Local, "2024-01-10 04:55:28"},
        {"2024-01-10T04:55:28.000Z", Local, "2024-01-10 13:55:28"},
        {"2024-01-10T04:55:28+02:00", Utc, "2024-01-10 11:55:28"},
        {"2024-02-29", Local, "2024-02-29 00:00:00"},
        {"1969-12-31 23:59:59", Local, "1969-12-31 23:59:59"},
        {"2023-02-29 00:00:00", Utc, "unreadable"},
        {"2024-01-10 24:00:00", Utc, "unreadable"},
        {"2024-01-10 04:55:28 later", Utc, "unreadable"},
        {"null", Utc, "unreadable"},
        {"", Utc, "unreadable"},
    };
    for (const Case& c : cases) {
        // An optional, since a moment before 1970 is negative and still valid: the 1969 case is
        // -32401.
        const std::optional<double> moment = Calendar::Read(c.text, c.zone);
        EXPECT_EQ(moment ? Calendar::Text(*moment, Local) : "unreadable", c.local) << c.text;
    }
    EXPECT_EQ(Calendar::Text(0.5, Utc, "%y%m%d"), "700101");

    std::tm day = Calendar::Parts(*Calendar::Read("2024-02-28 15:00:00", Local), Local);
    // Gives the 30th of February, which Moment must carry over: 2024 has a 29th, so it becomes the
    // 1st of March.
    day.tm_mday += 2;
    day.tm_hour = 0;
    EXPECT_EQ(Calendar::Text(Calendar::Moment(day, Local), Local), "2024-03-01 00:00:00");
}

TEST(Calendar, StandsStillForTests) {
    Calendar::Stop(1000);
    Calendar::Advance(0.5);
    EXPECT_EQ(Calendar::Now(), 1000.5);
    Calendar::Resume();
    EXPECT_GT(Calendar::Now(), 1.7e9);
}

TEST(Random, StaysInRangeAndRepeatsItself) {
    Random::Seed(7);
    std::map<int, int> drawn;
    double sum = 0;
    for (int i = 0; i < 30000; ++i) {
        // The upper end is left out, so only -1, 0 and 1 can come, each about 10000 times in 30000
        // draws.
        ++drawn[Random::Int(-1, 2)];
        const float part = Random::Float();
        ASSERT_TRUE(part >= 0 && part < 1);
        sum += part;
    }
    ASSERT_EQ(drawn.size(), 3u);
    for (const auto& [number, count] : drawn) EXPECT_NEAR(count, 10000, 400) << number;
    EXPECT_NEAR(sum / 30000, 0.5, 0.01);
    // An empty range gives its lower end.
    EXPECT_EQ(Random::Int(5, 5), 5);
    // The span of 4294967295 doesn't fit an int; this draw only has to get through without
    // failing.
    Random::Int(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());

    Random::Seed(7);
    const int first = Random::Int(0, 1000000);
    Random::Seed(7);
    EXPECT_EQ(Random::Int(0, 1000000), first);
}

TEST_F(ResourcesTest, ComeFromTheLatestFolderThatHasThem) {
    std::string complaints;
    Log::Listen([&](std::string_view line) { complaints += line; });
    for (const char* place : {"first", "second"}) {
        std::filesystem::create_directories(folder / place);
        std::ofstream(folder / place / "both.txt") << place;
        Resources::AddFolder(folder / place);
    }
    // The length is given because a plain literal would end at the zero byte, which Read has to
    // keep.
    std::ofstream(folder / "first" / "one.txt") << std::string("a\0b", 3);
    EXPECT_EQ(Resources::Read("both.txt"), "second");
    EXPECT_EQ(Resources::Read("one.txt"), std::string("a\0b", 3));
    EXPECT_EQ(complaints, "");
    EXPECT_EQ(Resources::Read("none.txt"), "");
    EXPECT_NE(complaints.find("none.txt"), complaints.npos);
    // The listener refers to complaints, which ends with this test.
    Log::Listen({});
}

/// In a process of its own, since the folder is chosen only once.
TEST(PlayerFiles, AreNotKeptInTheRootOfTheDisk) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // With XDG_DATA_HOME set but empty, the path must come from HOME and not begin at "/". The
    // lambda returns before _exit is called, so home is still destroyed; _exit itself runs no
    // destructors.
    const auto choose = [] {
        const TemporaryFolder home;
        setenv("HOME", home.c_str(), 1);
        setenv("XDG_DATA_HOME", "", 1);
        return PlayerFiles::Path("clubs") == home / ".local/share/rimward/clubs" ? 0 : 1;
    };
    EXPECT_EXIT(_exit(choose()), testing::ExitedWithCode(0), "");
}

/// Programs of our own under the names of the system's openers write down what they are started with.
TEST_F(DesktopTest, StartsProgramsWithoutAShell) {
    const std::filesystem::path heard = folder / "heard";
    for (const char* program : {"xdg-open", "notify-send"}) {
        // The script prints each argument in brackets on a line of its own. It writes to another
        // name and then renames, so whoever waits for the file never reads half of it.
        std::ofstream(folder / program) << "#!/bin/sh\nfor each; do echo \"<$each>\"; done >" << heard << ".new\nmv "
                                        << heard << ".new " << heard << "\n";
        std::filesystem::permissions(folder / program, std::filesystem::perms::owner_all);
    }
    // Copied, because setenv may make the pointer from getenv invalid.
    const std::string path = getenv("PATH");
    setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
    // Waits up to 500 times 5 ms for the started program, then removes the file so that the next
    // call can't read old news.
    const auto whatWasHeard = [&] {
        for (int i = 0; i < 500 && !std::filesystem::exists(heard); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        std::ifstream file(heard);
        std::string text(std::istreambuf_iterator<char>(file), {});
        std::filesystem::remove(heard);
        return text;
    };
    // A shell would split this at & and ; and run what stands in $( ) and backquotes; it must
    // arrive unchanged as one argument.
    const std::string address = "https://example.org/?a=1&b=$(touch broken);`true`";
    EXPECT_TRUE(Desktop::OpenAddress(address));
    EXPECT_EQ(whatWasHeard(), "<" + address + ">\n");
    // The title looks like an option, so "--" has to come before it.
    Desktop::Notify("--help", "Your players are waiting; come back");
    EXPECT_EQ(whatWasHeard(), "<--app-name=Rimward>\n<-->\n<--help>\n<Your players are waiting; come back>\n");
    for (const char* other : {"file:///etc/passwd", "javascript:alert(1)", "--version", ""}) {
        EXPECT_FALSE(Desktop::OpenAddress(other)) << other;
    }
    setenv("PATH", path.c_str(), 1);
}

TEST(Desktop, KnowsTheSystem) {
    setenv("LANG", "zh_TW.UTF-8", 1);
    // Keeps the machine's own setting from having a say in the result.
    unsetenv("LANGUAGE");
    EXPECT_EQ(Desktop::Language(), "zh-TW");
    setenv("LANG", "C", 1);
    EXPECT_EQ(Desktop::Language(), "");
    EXPECT_GT(Desktop::MemoryInMegabytes(), 100);
}
