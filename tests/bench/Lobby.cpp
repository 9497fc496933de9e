/*
 * Measures what a player waits for around the lobby: the start, the way from title to lobby, first
 * openings, and frames in a match. Most budgets set up a Home, bring it to the wanted place
 * outside the clock and then time single frames. Where a hitch matters they keep the longest
 * frame, where steady speed matters the median. First openings can be measured only once in each
 * process.
 */
#include <chrono>
#include <thread>

#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "engine/services/Http.h"
#include "game/core/PopUpController.h"
#include "game/lobby/MainUIManager.h"
#include "game/records/Built.h"
#include "tests/bench/Bench.h"
#include "tests/bench/Home.h"

namespace {

Budget start{"start of the client to the drawn title scene", 0.8, "s", [] {
                 // Each run is a whole process, and the median of five is turned from milliseconds
                 // into seconds. The processor's time of a child process isn't part of this one's,
                 // so that column says little here.
                 return Milliseconds(5, [] { std::ignore = std::system(GAME " --start-only 2>/dev/null"); }) / 1000;
             }};

Budget loading{"the longest frame between title and lobby", 100, "ms", [] {
                   Home home;
                   DrawFrame();  // the title itself belongs to the start
                   double longest = 0;
                   while (Scenes::Active() != "UI") {
                       // With a single run the median is that run, so no slow frame is smoothed
                       // away.
                       longest = std::max(longest, Milliseconds(1, DrawFrame));
                       // Replies are awaited between the frames, outside the clock, so the
                       // server's time doesn't lengthen any of them.
                       for (; Http::Pending() > 0; Http::Poll())
                           std::this_thread::sleep_for(std::chrono::milliseconds(1));
                   }
                   return longest;
               }};

Budget lobby{"from the title to the lobby of an existing club", 1.5, "s", [] {
                 using Time = std::chrono::steady_clock;
                 using Seconds = std::chrono::duration<double>;
                 Home home;
                 DrawFrame();
                 const auto start = Time::now();
                 for (auto before = start; Scenes::Active() != "UI";) {
                     // Keeps the pace of a display with about 60 frames a second. After a frame
                     // that took longer than 16 ms it returns at once.
                     std::this_thread::sleep_until(before + std::chrono::milliseconds(16));
                     const auto now = Time::now();
                     // The exchange hands back the time of the previous frame and stores the new
                     // one. The game so gets the time that really passed: after a frame of 40 ms
                     // it steps by 0.04.
                     Loop::Step(float(Seconds(now - std::exchange(before, now)).count()));
                 }
                 Loop::Step(0);  // the first picture of it
                 return Seconds(Time::now() - start).count();
             }};

Budget team{"the longest frame when a club of three years first opens its team tab", 100, "ms", [] {
                Home home(Home::OfThreeYears);
                home.EnterLobby();
                home.Dismiss();
                Hub().bottomButtonTeam->Set(true);
                double longest = 0;
                // What opening sets off may come some frames later, so the longest of twenty
                // counts.
                for (int frames = 0; frames < 20; frames++)
                    longest = std::max(longest, Milliseconds(1, [] { Loop::Step(1 / 60.f); }));
                return longest;
            }};

Budget match{"a frame of a match with all its screens, 720 x 1280, drawn by Mesa", 12, "ms", [] {
                 Home home;
                 home.BeginMatch();
                 return Milliseconds(300, DrawFrame);
             }};

/// The town with all its buildings, each of which has balls.
struct FullTown : Home {
    FullTown() {
        EnterLobby();
        Dismiss();
        for (const auto& info : VX::Data::Built.building) {
            info->owned = true;
            // Spreads the levels from 1 to 23: building 22 gets level 23, building 23 gets level 1
            // again. The upgrade is looked up by this level and so has to follow it.
            info->level = 1 + info->building % 23;
            info->upgrade = VX::Data::Built.GetUpgradeInfo(info->level);
            info->last_gen_time = LocalTime::Now(-3600);
        }
    }
    // Choosing the tab and the first frame after it are timed together, as the work may fall into
    // either.
    static void Open() {
        Find<MainUIManager>()->bottomButtonBuilt->Set(true);
        Loop::Step(1 / 60.f);
    }
};

Budget opening{"the town opens for the first time", 100, "ms", [] {
                   FullTown town;
                   return Milliseconds(1, FullTown::Open);
               }};

// With a budget of 0, the test fails only if every one of the hundred frames allocates.
Budget settledMatch{"memory allocations in a settled frame of a match", 0, "", [] {
                        Home home;
                        home.BeginMatch();
                        return MemoryOfFrame();
                    }};

Budget settledLobby{"memory allocations in a settled frame of the lobby", 0, "", [] {
                        Home home;
                        home.EnterLobby();
                        home.Dismiss();
                        return MemoryOfFrame();
                    }};

Budget memory{"memory of the client in a match", 150, "MB", [] {
                  Home home;
                  home.BeginMatch();
                  for (int frames = 0; frames < 400; frames++) DrawFrame();  // so that all has been seen
                  return MemoryInUse();
              }};

}  // namespace
