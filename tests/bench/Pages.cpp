/*
 * Finds the slowest page or popup to open for a club that owns a great deal. The club is aged
 * directly in the server's database, before the client starts. Then each screen that the hub
 * hasn't made yet is opened, watched for some frames and closed, and the longest frame of all
 * decides. The helpers of Home defined here serve the other benchmarks too.
 */
#include <sqlite3.h>

#include <thread>

#include "engine/canvas/Element.h"
#include "engine/core/Log.h"
#include "engine/services/Http.h"
#include "game/api/Minigame.h"
#include "game/core/PageBase.h"
#include "game/lobby/MainUIManager.h"
#include "game/team/Town.h"
#include "tests/bench/Bench.h"
#include "tests/bench/Home.h"

std::vector<Ref<Object>> Home::UnopenedScreens() {
    std::vector<Ref<Object>> screens;
    Hub().object().Each([&](Object& object) {
        const auto* element = object.Get<Element>();
        const Binding* binding = element ? element->node.binding : nullptr;
        const bool exists = binding && !binding->type.empty() && Class::Find(binding->type);
        // A bound type that is a known class but has no object yet marks a screen that was never
        // opened.
        if (exists && !element->self) screens.push_back(&object);
    });
    return screens;
}

/// The town's pages are about the building that was touched last.
static void TouchABuilding() {
    // Does nothing before the town is made, and keeps a building that is already selected.
    // Otherwise the last root with a slot in it wins.
    auto* town = Hub().IfMade<Built>();
    if (!town || town->selectedSlot) return;
    for (const Object* root : World::roots)
        if (auto* slot = root->GetBelow<BuiltSlot>()) town->selectedSlot = slot;
}

void Home::LetThreeYearsPass() const {
    sqlite3* clubs = nullptr;
    sqlite3_open((folder / "clubs/clubs.db").c_str(), &clubs);
    // The table n counts from 1 to 400 and supplies the rows for every list. Letters take the
    // numbers 1 to 400 and presents 401 to 800, so they don't collide and stay below lastSeq,
    // 1000. The past seasons are 1 to 49, as the club is in its 50th. The stars keep their length:
    // a text of four becomes 3333.
    const int result = sqlite3_exec(clubs, R"(
        WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 400)
        UPDATE accounts SET proof = NULL, club = json_set(club,
            '$.level', 50, '$.season.number', 50, '$.lastSeq', 1000, '$.missions.shown', json('[1, 2, 3]'),
            '$.purse.goods', (SELECT json_group_array(1000000) FROM n WHERE i <= 14),
            '$.purse.chips', (SELECT json_group_array(1000) FROM n WHERE i <= 5),
            '$.missions.badges', (SELECT json_group_array(1000000) FROM n WHERE i <= 18),
            '$.players', (SELECT json_group_array(json_object('id', i, 'since', 50, 'level', 20)) FROM n WHERE i <= 240),
            '$.legends', (SELECT json_group_array(json_object('itemId', i, 'season', 12, 'rank', 6, 'overall', 90,
                                                              'text', '{}')) FROM n WHERE i <= 240),
            '$.records', (SELECT json_group_array(json_object('season', i, 'rank', 1, 'playoff', 4)) FROM n WHERE i < 50),
            '$.minigames.stars', (SELECT group_concat(3, '') FROM n WHERE i <= length(club ->> '$.minigames.stars')),
            '$.letters', (SELECT json_group_array(json_object('seq', i, 'subject', 'welcome', 'time', club ->> '$.seen'))
                          FROM n),
            '$.presents', (SELECT json_group_array(json_object('seq', 400 + i, 'title', 'code', 'type', 1, 'num', 200,
                                                               'time', club ->> '$.seen')) FROM n)))",
                                    nullptr, nullptr, nullptr);
    // The message belongs to the connection, so it is copied before that is closed.
    const std::string error = sqlite3_errmsg(clubs);
    sqlite3_close(clubs);
    if (result != SQLITE_OK) throw std::runtime_error("the club doesn't grow old: " + error);
}

double Home::OpenAndClose(const Ref<Object>& screen) {
    TouchABuilding();
    // Opening and the first frame count as one, since the player waits for both.
    double longest = Milliseconds(1, [&] {
        Guarded([&] { MainUIManager::Open(screen); }, screen->name);
        DrawFrame();
    });
    for (int frames = 0; frames < 12; frames++) {  // he looks at it
        // The pause gives the server time to answer and lies outside the clock. The frame that
        // fills the page with the answer is still among the twelve.
        if (Http::Pending() > 0) std::this_thread::sleep_for(std::chrono::milliseconds(5));
        longest = std::max(longest, Milliseconds(1, DrawFrame));
    }
    Dismiss();
    PageBase::CloseAll();
    // Hidden again, so the next screen isn't measured with this one behind it.
    if (screen) screen->SetActive(false);
    return longest;
}

namespace {

/// The fourth stage deals the cards of one page, the fifth one the numbers of another. Each opens the one after it.
void BeginStages() {
    for (int stage = 1; stage <= 5; stage++) {
        Person::Ask(VX::Http::MinigameRenewal::BeginGame, stage, true);
        Person::Ask(VX::Http::MinigameRenewal::EndGame, 1);
    }
}

/// Some complain, since they want to know whom or what they are for. They cost the same.
Budget pages{"the longest frame when a club of three years first opens a page or popup", 100, "ms", [] {
                 Home home(Home::OfThreeYears);
                 home.EnterLobby();
                 home.Dismiss();
                 BeginStages();
                 DrawFrame();
                 // Pairs compare by their milliseconds first, and by name only when these are
                 // equal.
                 std::pair<double, std::string> slowest;
                 for (const Ref<Object>& screen : Home::UnopenedScreens())
                     slowest = std::max(slowest, {home.OpenAndClose(screen), screen->name});
                 // The child ends without flushing stdout, but stderr isn't buffered, so this line
                 // gets through.
                 std::fprintf(stderr, "%s opens most slowly\n", slowest.second.c_str());
                 return slowest.first;
             }};

}  // namespace
