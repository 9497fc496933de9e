/*
 * Plays through the whole client as a long evening would and reports the most memory in use at any
 * stop. Each visit ends at home, and the memory is read both at the place and after the return, so
 * the log on stderr shows what a place leaves behind. The state of the lobby carries over from
 * stop to stop, which makes the order of visits matter.
 */
#include "engine/world/WorldPainter.h"
#include "game/api/Dual.h"
#include "game/api/Minigame.h"
#include "game/core/GameProperty.h"
#include "game/lobby/MainUIManager.h"
#include "game/match/IngameInfo.h"
#include "game/match_screens/PlayPage.h"
#include "game/match_screens/VictoryScene.h"
#include "game/minigames/PopupMiniGameSelect.h"
#include "game/records/Minigame.h"
#include "game/shop/DraftScene.h"
#include "tests/bench/Bench.h"
#include "tests/bench/Home.h"

namespace {

/// Whoever plays for hours comes to each world and each page again and again.
struct Evening : Home {
    Evening() {
        EnterLobby();
        for (int stage = 1; stage <= 5; stage++) {  // there are pages that show the fourth and the fifth
            Person::Ask(VX::Http::MinigameRenewal::BeginGame, stage, true);
            Person::Ask(VX::Http::MinigameRenewal::EndGame, 3);
        }
        GoHome("the beginning");
        // Collected once, before any is opened. The second round needs this list, since pages that
        // have been made no longer count as unopened.
        pages = UnopenedScreens();
    }

    /// Hands back the megabytes of the place that takes most.
    double VisitAll() {
        // Each round starts afresh, so the second one reports its own peak and not that of the
        // first.
        most = 0;
        person->GoOnUntil([] { return GameInfo::IsPlaying(); }, "match");
        PlayMatch();
        GoHome("a match");

        Hub().bottomButtonBuilt->Set(true);
        Stay();
        GoHome("the town");

        bool opened = false;
        Screens::Open("DraftScene")->Get<DraftScene>()->Init(1, 1, 1, [&] { opened = true; });
        Stay();
        // The callback writes to a local variable, so it has to have run before this scope ends.
        person->WaitFor([&] { return opened; }, "opened hat");
        GoHome("a hat");

        Person::Ask(VX::Http::Dual::GetInfo);
        Tab().MovePage(PlayPageFlow::ArenaPage);
        person->GoOnUntil([] { return GameInfo::IsPlaying(); }, "match in the arena");
        PlayMatch();
        person->GoOnUntil([&] { return person->Sees("arenaPanelList"); }, "rivals");
        GoHome("the arena");

        for (size_t stage = 0; stage < std::size(minigames); stage++) {
            PlayMinigame(stage);
            GoHome(minigames[stage]);
        }

        bool over = false;
        Screens::Open("VictoryScene")->Get<VictoryScene>()->Begin([&] { over = true; });
        Stay();
        person->Tap("panelSkip");
        person->WaitFor([&] { return over; }, "end of the ceremony");
        GoHome("the ceremony");

        // The references are checked because a page can be gone by the time its turn comes, above
        // all in the second round.
        for (const Ref<Object>& page : pages)
            if (page) OpenAndClose(page);
        GoHome("all pages");
        return most;
    }

private:
    static constexpr const char* minigames[] = {"the contest", "dunk shot", "the dribble run"};  // the first stages
    std::vector<Ref<Object>> pages;
    double most = 0;

    double Look() {
        // His frames look slow to the game, which then draws the world smaller.
        WorldPainter::resolution = 1;
        // At 1/60 of a second each, 500 frames are a good eight seconds of game time.
        for (int frames = 0; frames < 500; frames++) DrawFrame();  // until what he left has gone
        const double memory = MemoryInUse();
        // Readings at home count towards the peak as well, not just those at the places.
        most = std::max(most, memory);
        return memory;
    }
    void Stay() { std::fprintf(stderr, "%4.0f MB there, ", Look()); }
    void GoHome(const char* from) {
        // The tab and the page are chosen anew, since the visits leave the hub at different ones.
        // Popups are dismissed only once the home page can be seen.
        Hub().bottomButtonPlay->Set(true);
        Tab().MovePage(PlayPageFlow::MainPage);
        person->GoOnUntil([&] { return person->Sees("btnRegularGame"); }, "home");
        Dismiss();
        std::fprintf(stderr, "%4.0f MB at home after %s\n", Look(), from);
    }
    void PlayMatch() {
        person->WaitFor([] { return GameInfo::IsPlaying(); }, "match", 30);
        person->WaitFor([&] { return !person->Sees("groupStadium"); }, "court");
        person->Wait(2);
        Stay();
        GameInfo::Property()->useTestForceTotalPosetion = true;  // short quarters
        GameInfo::Property()->testTotalPosetion = 2;
        // Checked again and again while the match runs. In the fourth quarter it keeps his club
        // nine points ahead, 29 to 20 for instance, so the result doesn't depend on how the match
        // was played.
        const auto over = [&] {
            if (IngameInfo::quater == 4) Match().me.point = Match().other.point + 9;
            return person->Sees("btnConfirm");
        };
        person->WaitFor(over, "result", 300);
    }
    void PlayMinigame(size_t stage) {
        Tab().MovePage(PlayPageFlow::MiniGamePage);
        Dismiss();
        // The index follows the order of the stage list, and `at` throws if the list has fewer
        // stages than there are names above.
        Hub().Get<PopupMiniGameSelect>().Open(VX::Data::MinigameRenewal.stageList.at(stage));
        person->Tap("Main_Lang.BTN_START");
        person->Find("Main_Lang.HOW_TO_PLAY");
        Stay();
        person->PressBack();
        person->Tap("Main_Lang.MINIGAME_EXIT_BUTTON");
        // The minigame is a scene beside the lobby's, so he is back when only one scene is left.
        person->WaitFor([] { return Scenes::Count() == 1; }, "lobby");
    }
};

Budget evening{"memory of the client wherever a long evening leads", 150, "MB", [] {
                   Evening evening;
                   // The first round only warms up: whatever is loaded once and kept is there
                   // afterwards. The second shows what remains in use when everything has been
                   // visited before.
                   evening.VisitAll();
                   return evening.VisitAll();
               }};

}  // namespace
