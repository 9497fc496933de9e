/// Plays minigames with a finger, through their own physics.
#pragma once

#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "game/api/Minigame.h"
#include "game/core/Format.h"
#include "game/match_screens/PlayPage.h"
#include "game/records/Minigame.h"
#include "tests/play/PlayTest.h"

class SkillGameTest : public PlayTest {
protected:
    /// A club that has won all stages before this one.
    void Found(int stage) {
        namespace Server = VX::Http::MinigameRenewal;
        Person::FoundClub(folder, [stage] {
            for (int before = 1; before < stage; before++) {
                Person::Ask(Server::BeginGame, before, true);
                Person::Ask(Server::EndGame, 3);
            }
        });
    }
    /// Enters the next stage, which the map offers.
    void Enter(Person& person) {
        EnterLobby(person);
        Tab().MovePage(PlayPageFlow::MiniGamePage);
        VX::Http::HttpRequest::post = [this](const std::string& uri, const Form& form, auto done) {
            reports += uri.ends_with("/endGame") || uri.ends_with("/failGame") || uri.ends_with("/passGame");
            usual(uri, form, done);
        };
        Begin(person);
    }
    static void Begin(Person& person) {
        person.Tap("Main_Lang.BTN_START");
        person.frame = 1 / 60.f;
        person.WaitFor([] { return Scenes::Count() == 2; }, "game");
        person.Wait(0.1f);
        Touches::Down(0, Camera::Screen() / 2.f);  // the second of two taps
        person.Wait(0.1f);
        Touches::Up(0);
        person.Wait(0.4f);
        EXPECT_TRUE(person.Sees("Main_Lang.HOW_TO_PLAY"));
    }

    /// The result says so, and so does the map.
    void ExpectAllStars(Person& person) {
        EXPECT_EQ(person.Read("stageClearInfoText"), "Stage clear!");
        EXPECT_EQ(reports, 1);
        person.Tap("Common_Lang.NEXT");
        ExpectMap(person);
        EXPECT_EQ(Stars(), 3);
    }
    /// `lose` plays without winning anything. Then he tries again, changes his mind and leaves.
    void LoseRetryAndLeave(Person& person, const std::function<void()>& lose) {
        lose();
        person.Find("passButton");
        EXPECT_EQ(person.Read("stageClearInfoText"), "Game over") << "it wasn't close";
        EXPECT_EQ(reports, 0) << "the stage can still be passed";
        person.Tap("Main_Lang.MINIGAME_RETRY_BUTTON");
        person.Find("Main_Lang.HOW_TO_PLAY");
        EXPECT_EQ(Scenes::Count(), 2) << "the first game has gone";
        EXPECT_EQ(reports, 1);

        person.PressBack();
        person.Wait(0.5f);
        Touches::Down(0, Camera::Screen() * glm::vec2(0.5f, 0.1f));  // beside the question
        person.Wait(0.1f);
        Touches::Up(0);
        person.Tap("Main_Lang.MINIGAME_CANCEL_BUTTON");
        person.Wait(0.5f);
        EXPECT_TRUE(person.Sees("Main_Lang.HOW_TO_PLAY")) << "while he is asked, nothing is a touch of the game";
        person.PressBack();
        person.Tap("Main_Lang.MINIGAME_EXIT_BUTTON");
        ExpectMap(person);
        EXPECT_EQ(reports, 2);
    }
    /// In a minimised window, but not behind the question whether to leave.
    static void ExpectWaits(Person& person, const Component& course) {
        const auto moves = [&] {
            const glm::vec3 before = course.object().Position();
            person.Wait(2);
            return course.object().Position() != before;
        };
        Loop::Pause(true);
        EXPECT_FALSE(moves());
        Loop::Pause(false);
        person.PressBack();
        EXPECT_TRUE(moves());
    }
    /// As it was before the game.
    static void ExpectMap(Person& person) {
        person.Find("popupMiniGameSelect");
        person.Wait(0.5f);
        EXPECT_EQ(Scenes::Count(), 1);
        EXPECT_EQ(Clock::scale, 2);
        EXPECT_TRUE(Hub().panelTopMenu->object().Active());
    }
    /// Of the stage that was played last, as the server knows it.
    static int Stars() {
        const auto& games = VX::Data::MinigameRenewal;
        Person::Ask(VX::Http::MinigameRenewal::GetInfo);
        return games.stageList.at(size_t(games.curPlayStageId - 1))->star;
    }
    int reports = 0;  // how often the server has heard of the end of a stage

    /// From now on there are pictures of what he sees, for whoever looks.
    static void Film(Person& person, const std::string& name) {
        if (!std::getenv("PLAY_PICTURES")) return;
        person.watch = [&person, name, steps = 0]() mutable {
            constexpr int apart = 15;
            if (steps++ % apart == 0) person.Look(Format("{0}-{1:D3}", name, steps / apart));
        };
    }
};
