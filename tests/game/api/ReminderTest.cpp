/*
 * Checks the reminder and the usage log, with shell scripts in place of the desktop's programs.
 * The fixture writes them into its folder and puts this first in PATH, so a planned reminder
 * becomes a file that a test can read back. Calendar::Stop fixes the time, NetworkManager::Remind
 * plans or withdraws, and log collects what the game reports meanwhile.
 */
#include "engine/core/Log.h"
#include "engine/services/Calendar.h"
#include "game/api/AnalyticsManager.h"
#include "game/api/LocalNotification.h"
#include "game/api/NetworkManager.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "tests/engine/services/PlayerFolder.h"

namespace {

/// A session whose manager keeps its timers in files, as the real one does, and refuses a second one of the same name.
class Reminder : public PlayerFolder {
protected:
    Reminder() {
        // In this notation the sign counts westward, so the zone lies nine hours east of
        // Greenwich. The local times below thus mean the same on any machine.
        setenv("TZ", "UTC-9", 1);
        tzset();
        std::filesystem::create_directories(timer.parent_path());
        setenv("XDG_RUNTIME_DIR", folder.c_str(), 1);
        // Writes its arguments one to a line, first under another name, as mv shows the file
        // complete or not at all. It fails while a timer exists, so the old one has to be
        // withdrawn first.
        Program("systemd-run", "[ -e $TIMER ] && exit 1\nprintf '%s\\n' \"$@\" >$TIMER.new && mv $TIMER.new $TIMER");
        Program("systemctl", "rm $TIMER");
        Program("notify-send", "printf '%s\\n' \"$@\" >$TIMER.shown.new && mv $TIMER.shown.new $TIMER.shown");
        setenv("TIMER", timer.c_str(), 1);
        setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
        kuJsonTable::setLocalCode("EN");
        kuJsonTable::loadFromFile("LanguageTable/Main_Lang", "Main_Lang", "NAME");
        Log::Listen([this](auto line) { log += std::string(line) + "\n"; });
    }
    ~Reminder() override {
        Log::Listen({});
        // Remind outlives the test, so an empty function takes its place.
        NetworkManager::Remind = [](bool) {};
        Calendar::Resume();
        setenv("PATH", path.c_str(), 1);
    }
    // Called again with the same name it replaces the program, as the test without timers does.
    void Program(const char* name, const std::string& does) const {
        std::ofstream(folder / name) << "#!/bin/sh\n" << does << "\n";
        std::filesystem::permissions(folder / name, std::filesystem::perms::owner_all);
    }
    // A missing file reads as empty text.
    static std::string Read(const std::filesystem::path& file) {
        std::ifstream stream(file);
        return {std::istreambuf_iterator<char>(stream), {}};
    }

    // Read before the constructor changes PATH, since members are set up before its body runs.
    const std::string path = getenv("PATH");
    const std::filesystem::path timer = folder / "systemd/transient/rimward-reminder.timer";
    std::string log;
};

TEST_F(Reminder, ComesAtTheNextHalfPastTwelve) {
    // The text goes by the day on which the reminder is due, not the day of leaving: left on
    // Saturday at 12:31 it comes on Sunday with LOCALNOTI_PLAYOFF1, left on Sunday at 13:00 it
    // comes on Monday with LOCALNOTI_DAILY1.
    const struct {
        const char *left, *due, *text;
    } cases[] = {{"2027-01-02 12:29:59", "2027-01-02 12:30:00", "LOCALNOTI_DAILY1"},  // a Saturday
                 {"2027-01-02 12:31:00", "2027-01-03 12:30:00", "LOCALNOTI_PLAYOFF1"},
                 {"2027-01-03 13:00:00", "2027-01-04 12:30:00", "LOCALNOTI_DAILY1"},
                 {"2027-01-31 23:00:00", "2027-02-01 12:30:00", "LOCALNOTI_DAILY1"}};
    LocalNotification::Begin();
    for (const auto& c : cases) {
        Calendar::Stop(*Calendar::Read(c.left, Calendar::Zone::Local));
        NetworkManager::Remind(true);  // the one before is still there
        const std::string planned = Read(timer), text = kuJsonTable::getLocalData("Main_Lang", c.text);
        EXPECT_NE(planned.find(std::string("--on-calendar=") + c.due + "\n"), planned.npos) << planned;
        EXPECT_FALSE(text.empty());
        EXPECT_TRUE(planned.ends_with("--\nRimward\n" + text + "\n")) << planned;
    }
    NetworkManager::Remind(false);
    EXPECT_FALSE(std::filesystem::exists(timer));
    EXPECT_EQ(log, "");

    Calendar::Stop(*Calendar::Read("2027-01-02 12:30:00", Calendar::Zone::Local));
    NetworkManager::Remind(true);
    EXPECT_FALSE(std::filesystem::exists(timer)) << "it is shown at once";
    // The message may be shown a little after Remind returns, so this looks up to 500 times at 5
    // milliseconds, 2.5 seconds in all.
    for (int i = 0; i < 500 && !std::filesystem::exists(timer.string() + ".shown"); i++) usleep(5000);
    EXPECT_NE(Read(timer.string() + ".shown"), "");
}

TEST_F(Reminder, StaysSilentWithoutTimers) {
    Program("systemd-run", "exit 1");
    LocalNotification::SetNotification();
    EXPECT_NE(log.find("No reminder"), log.npos);
}

/// What a phone's service would bring.
struct StandIn : PushService {
    void Start(std::function<void(const std::string& token)> received,
               std::function<void(const std::string& sender)> message) override {
        // Both calls come from within Start, so the receiver has to be ready for them before it
        // starts the service.
        received("3f9c-secret");
        message("the club");
    }
};

TEST_F(Reminder, UsageIsWrittenDownWithoutSecrets) {
    AnalyticsManager::bInited = false;
    AnalyticsManager::messages = std::make_shared<StandIn>();
    Object* object = Object::Create("Usage");
    object->Add<AnalyticsManager>();
    Loop::Step(0.05f);
    AnalyticsManager::messages = {};
    GameInfo::LogEvent("TUTO_TEAM_CREATE_DONE");
    GameInfo::LogEvent("userKey=3f9c-secret");
    const std::string written = Read(PlayerFiles::Path("usage.log"));
    // LOGIN and the tutorial step are written; the event with the user's key is left out
    // altogether.
    EXPECT_EQ(std::ranges::count(written, '\n'), 2) << written;
    EXPECT_NE(written.find(" LOGIN\n"), written.npos);
    EXPECT_TRUE(written.ends_with(" TUTO_TEAM_CREATE_DONE\n"));
    EXPECT_NE(log.find("the club"), log.npos);
    EXPECT_EQ((written + log).find("secret"), written.npos);
    object->DestroyNow();
    GameInfo::LogEvent = [](const std::string&) {};
}

}  // namespace
