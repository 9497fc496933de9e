#include <sqlite3.h>

#include "game/lobby/GameSoundController.h"
#include "game/match_screens/PanelHuddle.h"
#include "game/records/League.h"
#include "tests/play/SeasonTest.h"

namespace {

/// A club that an earlier version of the game has saved, in the middle of a match. Its files stay as they are: whatever
/// is added, moved or renamed later, its player finds all that he had.
class SavedClubTest : public SeasonTest {
protected:
    SavedClubTest() {
        GoTo(9, 8.1);  // some minutes after it was saved
        std::filesystem::copy(saved, folder);
        std::filesystem::create_directory(clubs.parent_path());
        std::ifstream sql(saved / "clubs.sql");
        Run({std::istreambuf_iterator<char>(sql), {}});
    }
    Json Club() const { return Json::Parse(Run("SELECT club FROM accounts")); }

    /// What the one says and the other doesn't.
    static std::string Lost(const Json& before, const Json& after, const std::string& name = "") {
        if (!after || (!before.IsObject() && !before.IsList()))
            return before.RawText() == after.RawText() && after ? "" : name + " ";
        std::string all;
        size_t place = 0;
        for (const Json& part : before) {
            const std::string own(before.IsList() ? std::to_string(place) : part.Name());
            all += Lost(part, before.IsList() ? after[place] : after[own], name + "/" + own);
            place++;
        }
        return all;
    }

private:
    /// Hands back the last text of the last row.
    std::string Run(const std::string& sql) const {
        sqlite3* database = nullptr;
        std::string text;
        const auto read = [](void* text, int count, char** columns, char**) {
            *static_cast<std::string*>(text) = columns[count - 1];
            return 0;
        };
        EXPECT_EQ(sqlite3_open(clubs.c_str(), &database), SQLITE_OK);
        EXPECT_EQ(sqlite3_exec(database, sql.c_str(), read, &text, nullptr), SQLITE_OK) << sqlite3_errmsg(database);
        sqlite3_close(database);
        return text;
    }

    const std::filesystem::path saved = SOURCE_DIR "/tests/play/saved-club", clubs = folder / "clubs/clubs.db";
};

TEST_F(SavedClubTest, HasAllThatItHad) {
    const Json before = Club();
    Person person({folder});
    std::string seen;
    person.watch = [&] { seen += person.Sees("messageTxt") ? person.Read("messageTxt") : ""; };
    person.WaitFor([] { return GameInfo::IsPlaying(); }, "match that was broken off", 60);
    EXPECT_EQ(seen, "") << "there is nothing to explain";
    // Each spin draws the next slot itself, and the opponent follows from the table; the others had no meaning.
    EXPECT_EQ(Lost(before, Club()),
              "/seen /result/gameover /tournament/opponent /adverts/ballsCool /spins/0/turned /spins/1/turned ");
    EXPECT_EQ(Purse(), "234910 dollars, 85 gems, 1010 balls, chips 0 0 0 0 14, items 2 2 4 12 12");
    EXPECT_EQ(Format("{0}:{1} in quarter {2}", Match().me.point, Match().other.point, IngameInfo::quater),
              "13:18 in quarter 2");
    EXPECT_TRUE(GameSoundController::MuteMusic);

    PanelHuddle::knowsToLead = PanelHuddle::knowsToDefend = true;  // else the match would wait for his answers
    EndMatch(person, true);
    GoHome(person);
    EXPECT_EQ(VX::Data::League.playCountRegularToday, 3);
    ExpectAgreement(person);
}

}  // namespace
