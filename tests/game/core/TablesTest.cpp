/*
 * Checks how tables are loaded and read, how texts, numbers and times are written in the player's
 * language, and how server times are understood. Tables are written into a temporary folder that
 * is added to the resources. Language, calendar and log listener are global, so the fixture puts
 * them back after each test; tests that change environment variables unset them themselves.
 */
#include "engine/core/Log.h"
#include "engine/services/Calendar.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "tests/engine/services/PlayerFolder.h"

namespace {

class Tables : public PlayerFolder {
protected:
    Tables() {
        // Complaints are counted here instead of forbidden, because a damaged file has to cause
        // exactly one.
        Log::Listen([this](std::string_view) { complaints++; });
        Resources::AddFolder(folder / "assets");
        std::filesystem::create_directories(folder / "assets/tables");
        kuJsonTable::setLocalCode("EN");
    }
    ~Tables() override {
        Log::Listen({});
        Calendar::Resume();
        kuJsonTable::setLocalCode("EN");
    }

    // The stream is a temporary, so the file is closed and complete when the statement ends.
    void Write(const char* text) { std::ofstream(folder / "assets/tables/Test.json") << text; }
    int complaints = 0;
};

TEST_F(Tables, RowsAreFoundByTheTextOfTheirKey) {
    Write(
        R"({"data":[{"ID":3, "A":1, "N":"x\"y\\nz"}, {"ID":"12", "A":null, "F":2.5}, {"ID":""}, {"A":5}, {"ID":3, "A":7}]})");
    // Five rows leave two: the empty and the missing ID are dropped, and the second 3 replaces the
    // first. The number 3 and the text "3" are the same key.
    kuJsonTable::loadFromFile("9_Table/Test", "Test", "ID");
    EXPECT_EQ(kuJsonTable::getTableSize("Test"), 2);
    EXPECT_EQ(kuJsonTable::getInt("Test", 3, "A", -1), 7) << "the later one counts";
    // The later row replaces the earlier one as a whole; N is not carried over, so the default
    // comes back.
    EXPECT_EQ(kuJsonTable::getString("Test", "3", "N", "?"), "?");
    EXPECT_EQ(kuJsonTable::getString("Test", 12, "A", "?"), "null");
    // The value is there but isn't a whole number, which gives 0; the default -1 is for what is
    // absent.
    EXPECT_EQ(kuJsonTable::getInt("Test", 12, "F", -1), 0);
    EXPECT_EQ(kuJsonTable::getFloat("Test", 12, "F", -1), 2.5f);
    EXPECT_EQ(kuJsonTable::getInt("Test", 13, "A", -1), -1);
    EXPECT_EQ(kuJsonTable::getInt("Nothing", 3, "A", -1), -1);
    EXPECT_EQ(kuJsonTable::findKeys("Test", "A", 7).size(), 1u);
    // Unlike the getters, which fall back on their default, the search throws for an unknown
    // table.
    EXPECT_THROW(kuJsonTable::findKeys("Nothing", "A", 7), std::invalid_argument);

    // A damaged file leaves what was there.
    Write(R"({"data":[{"ID":1)");
    kuJsonTable::loadFromFile("9_Table/Test", "Test", "ID");
    EXPECT_EQ(complaints, 1);
    EXPECT_EQ(kuJsonTable::getTableSize("Test"), 2);

    Write(R"({"data":[{"A":3, "B":12, "N":"x\"y\\nz"}, {"A":3}]})");
    // A row needs both keys, so the second one, without B, is left out.
    kuJsonTable::loadFromFileWithTwoKeys("9_Table/Test", "Test", "A", "B");
    EXPECT_EQ(kuJsonTable::getTableSize("Test"), 1);
    // Reading a text drops its quotation marks and turns a written backslash and n into a line
    // break.
    EXPECT_EQ(kuJsonTable::getString("Test", {3, 12}, "N", ""), "xy\nz");
    kuJsonTable::clear("Test");
    EXPECT_EQ(kuJsonTable::getTableSize("Test"), 0);
}

TEST_F(Tables, TextsSpeakThePlayersLanguage) {
    for (const std::string name : {"Main_Lang", "Mission_Lang"})
        kuJsonTable::loadFromFile("LanguageTable/" + name, name, "NAME");
    // Puts the flag last with a default, as most cases leave it off.
    const auto timer = [](double seconds, int length, bool all = false) {
        return kuJsonTable::getLocalTimeFormat(seconds, all, length);
    };
    EXPECT_EQ(timer(-5, 2), "0s");
    EXPECT_EQ(timer(59.9, 2), "59s");
    // Beside hours the seconds are left out, even with room for three parts; the flag in the next
    // case brings them back.
    EXPECT_EQ(timer(3600 + 120 + 5, 3), "1h 2m");
    EXPECT_EQ(timer(3600 + 120 + 5, 3, true), "1h 2m 5s");
    EXPECT_EQ(timer(2 * 86400 + 3600 * 3, 2), "2d 3h");
    EXPECT_EQ(timer(2 * 86400 + 3600 * 3, 3), "2d 3h 0m");
    EXPECT_EQ(timer(2 * 86400 + 3600 * 3, 1), "3h 0m");
    EXPECT_EQ(kuJsonTable::getLocalTimeFormat(LocalTime("soon"), false, 2), "");
    EXPECT_EQ(kuJsonTable::getLocalRankFormat(2), "#2");
    EXPECT_EQ(kuJsonTable::getLocalRankFormat(0), "#?");
    EXPECT_EQ(kuJsonTable::getLocalRankFormat(12), "#12");
    EXPECT_EQ(kuJsonTable::AsTimeFormat("2024-01-10 07:05:28"), "07:05");

    EXPECT_EQ(Format("{0:n0} {1:0.0}", 1234567, 21.4), "1,234,567 21.4");
    kuJsonTable::setLocalCode("DE");
    EXPECT_NE(timer(86400, 2), "");
    EXPECT_EQ(Format("{0:n0} {1:0.0}", -1234567, 21.4), "-1.234.567 21,4");
    // The decimal comma of the language reaches shortened numbers as well.
    EXPECT_EQ(GameInfo::NumberToUnitString(21400, 2), "21,4K");
    kuJsonTable::setLocalCode("AR");
    EXPECT_EQ(kuJsonTable::getLocalRankFormat(12), "#١٢");
    // An unknown text gives the default, with its digits turned into Arabic ones too.
    EXPECT_EQ(kuJsonTable::getLocalData("Main_Lang", "no such text", "7"), "٧");
    EXPECT_EQ(kuJsonTable::getLocalData("Main_Lang", "no such text"), "");
    // Digits inside tags and places stay as they are, since they would no longer be understood
    // there. The vowel mark is dropped.
    EXPECT_EQ(ArabicText("<size=45>مَرحبا 5</size> {0}"), "<size=45>مرحبا ٥</size> {0}");
    kuJsonTable::setLocalCode("EN");
}

TEST_F(Tables, TheDeviceChoosesTheFirstLanguage) {
    // "XX" is no known language, so the device decides; a known stored code wins over the device.
    // The result shows the text language and then the voice, which starts as EN each time.
    const auto choose = [](const char* device, const char* stored) {
        setenv("LANGUAGE", "", 1);
        setenv("LC_ALL", device, 1);
        setenv("LANG", device, 1);
        kuJsonTable::setLocalCode(stored);
        kuJsonTable::setLocalVoiceCode("EN");
        kuJsonTable::InitLocalCode();
        return kuJsonTable::getLocalCode() + " " + kuJsonTable::getLocalVoiceCode();
    };
    EXPECT_EQ(choose("zh_TW.UTF-8", "XX"), "CN_OLD CN");
    EXPECT_EQ(choose("zh_MO.UTF-8", "XX"), "CN_OLD CN") << "Macau";
    EXPECT_EQ(choose("zh_CN.UTF-8", "XX"), "CN CN");
    // The code begins with the letters of Korean, so comparing just two letters would choose
    // wrongly.
    EXPECT_EQ(choose("kok_IN.UTF-8", "XX"), "EN EN") << "Konkani isn't Korean";
    EXPECT_EQ(choose("it_IT.UTF-8", "XX"), "IT EN");
    EXPECT_EQ(choose("fi_FI.UTF-8", "XX"), "EN EN");
    EXPECT_EQ(choose("it_IT.UTF-8", "DE"), "DE EN") << "the player has chosen";
    EXPECT_EQ(Preferences::Text("LOCAL_CODE"), "DE");
    for (const char* name : {"LANGUAGE", "LC_ALL", "LANG"}) unsetenv(name);
}

TEST_F(Tables, PlacesInTextsTakeValues) {
    // Padding counts digits without the sign, so -7 becomes -007. Halves are rounded up here:
    // 2.25, which a double holds exactly, gives 2.3, and 49.5 gives 50. Braces that name no given
    // value stay as written.
    const struct {
        const char* pattern;
        FormatValue value;
        const char* expected;
    } cases[] = {{"a {0} b {0}", int64_t(-5), "a -5 b -5"},
                 {"{0:D3}", int64_t(7), "007"},
                 {"{0:D3}", int64_t(-7), "-007"},
                 {"{0:D3}", int64_t(1234), "1234"},
                 {"{0:n0}", int64_t(1234567), "1,234,567"},
                 {"{0:N0}", 999.6, "1,000"},
                 {"{0:0.0}", 2.25, "2.3"},
                 {"{0:0.#}", 2.0, "2"},
                 {"{0:0.}%", 49.5, "50%"},
                 {"{0}", 0.1, "0.1"},
                 {"{0} {1}", std::string("x"), "x {1}"},
                 {"{x} {", std::string("x"), "{x} {"}};
    for (const auto& c : cases) EXPECT_EQ(FormatText(c.pattern, {&c.value, 1}), c.expected) << c.pattern;
    // The largest unsigned number would lose digits as a double and turn negative as a signed one.
    EXPECT_EQ(Format("{1}/{0}", uint64_t(18'446'744'073'709'551'615u), 1.5f), "1.5/18446744073709551615");
}

TEST_F(Tables, TimesKnowWhetherTheyHavePassed) {
    // Seoul is nine hours ahead of UTC, so the stopped clock shows 14:00:00 there. The C library
    // takes up the new zone at tzset.
    setenv("TZ", "Asia/Seoul", 1);
    tzset();
    Calendar::Stop(*Calendar::Read("2024-01-10T05:00:00Z", Calendar::Zone::Utc));
    // A time never set counts as passed, an empty or unreadable one doesn't. 04:55:28 from the
    // server is 13:55:28 local, 272 seconds ago. The year 1 is raised to the start of 2000, which
    // is 8775 days and 14 hours back, or 758210400 seconds.
    const struct {
        LocalTime time;
        LocalTime::State state;
        const char* text;
        bool passed;
        double remaining;
    } cases[] = {
        {{}, LocalTime::NeverSet, "", true, 0},
        {LocalTime::FromServer(""), LocalTime::Empty, "", false, 0},
        {LocalTime::FromServer("null"), LocalTime::Empty, "", false, 0},
        {LocalTime::FromServer("soon"), LocalTime::Unreadable, "", false, 0},
        {LocalTime::FromServer("2024-01-10 04:55:28"), LocalTime::Known, "2024-01-10 13:55:28", true, -272},
        {LocalTime::FromServer("2024-01-10T04:55:28.000Z"), LocalTime::Known, "2024-01-10 13:55:28", true, -272},
        {LocalTime::FromServer("0001-01-01 00:00:00"), LocalTime::Known, "2000-01-01 00:00:00", true, -758210400},
        {"2024-01-10 14:01:00", LocalTime::Known, "2024-01-10 14:01:00", false, 60}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        EXPECT_EQ(c.time.state, c.state);
        EXPECT_EQ(c.time.Text(), c.text);
        EXPECT_EQ(c.time.Passed(), c.passed);
        EXPECT_EQ(c.time.Remaining(), c.remaining);
    }
    LocalTime read;
    // The same text is Unreadable through FromServer above, but Empty when read out of a reply.
    read.ReadFrom(Json::Parse(R"(["soon"])")[0]);
    EXPECT_EQ(read.state, LocalTime::Empty) << "the rest of a reply still counts";
    unsetenv("TZ");
    tzset();
}

}  // namespace
