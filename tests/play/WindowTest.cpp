/*
 * Pushes made-up SDL events and checks what the engine makes of them: touches, a pause for the
 * components, and rest in the background. The helpers only queue events; a step of the app takes
 * them in, so what they cause can be checked only after a step. Loop, Clock and Touches are
 * reached through static members, not through the fixture.
 */
#include <gtest/gtest.h>
#include <SDL.h>

#include "engine/app/App.h"
#include "engine/core/Loop.h"
#include "engine/core/Touches.h"

namespace {

class WindowTest : public testing::Test {
protected:
    App app{{.title = "window", .width = 200, .height = 300, .window = false, .built = BUILT_ASSETS}};

    // SDL copies the event into its queue, so the address of a parameter that dies here is enough.
    static void Tell(SDL_Event event) { SDL_PushEvent(&event); }
    static void TellMouse(uint32_t type, int x, int y, uint32_t source = 0) {
        SDL_Event event{.type = type};
        if (type == SDL_MOUSEMOTION)
            event.motion.x = x, event.motion.y = y, event.motion.which = source;
        else
            event.button.x = x, event.button.y = y, event.button.which = source, event.button.button = SDL_BUTTON_LEFT;
        Tell(event);
    }
    static void TellFinger(uint32_t type, int finger, float x, float y) {
        SDL_Event event{.type = type};
        event.tfinger.fingerId = finger, event.tfinger.x = x, event.tfinger.y = y;
        Tell(event);
    }
    /// Finger, phase and place of each touch in the next frame.
    std::string Next() {
        app.Step(0.01f);
        std::ostringstream said;
        // The phase's number picks the letter, so reordering the phases would change the expected
        // texts.
        for (const Touch& touch : Touches::Now())
            said << touch.finger << "bmse"[touch.phase] << touch.place.x << ',' << touch.place.y << ' ';
        return said.str();
    }
};

}  // namespace

TEST_F(WindowTest, MouseAndFingersBecomeTouches) {
    TellMouse(SDL_MOUSEBUTTONDOWN, 20, 50);
    // Touches count y from the bottom: 300 - 50 = 250.
    EXPECT_EQ(Next(), "0b20,250 ");
    TellMouse(SDL_MOUSEMOTION, 30, 40);
    EXPECT_EQ(Next(), "0m30,260 ");
    TellMouse(SDL_MOUSEBUTTONUP, 30, 40);
    EXPECT_EQ(Next(), "0e30,260 ");

    // Fingers are told in shares of the screen: 0.5 * 200 = 100, and 300 - 0.25 * 300 = 225.
    TellFinger(SDL_FINGERDOWN, 3, 0.5f, 0.25f);
    TellMouse(SDL_MOUSEBUTTONDOWN, 100, 75, SDL_TOUCH_MOUSEID);  // the same finger, told once more
    EXPECT_EQ(Next(), "3b100,225 ");
    TellFinger(SDL_FINGERUP, 3, 0.5f, 0.25f);
    EXPECT_EQ(Next(), "3e100,225 ");
}

TEST_F(WindowTest, WhoClosesTheGameIsAway) {
    struct Host : Component {
        void Paused(bool on) override { guestsAway = on; }
        bool guestsAway = false;
    };
    const auto* host = Object::Create("Host")->Add<Host>();
    App::Leave();
    app.Run();
    EXPECT_TRUE(host->guestsAway);
    // The pause was set through static state, so it is lifted here by hand and not left to the
    // fixture.
    Loop::Pause(false);
}

TEST_F(WindowTest, TheGameRestsWhileNobodySeesIt) {
    auto* camera = Object::Create("Eye")->Add<Camera>();
    app.Step(0.01f);
    // Set after the first frame, so red can reach the picture only if a later step draws.
    camera->background = {1, 0, 0, 1};
    for (const auto& [news, passes] :
         {std::pair(SDL_APP_WILLENTERBACKGROUND, false), {SDL_APP_DIDENTERFOREGROUND, true}}) {
        Tell({.type = uint32_t(news)});
        app.Step(0.01f);
        // The step before takes in the news; time is measured over the next one alone.
        const double before = Clock::now;
        app.Step(0.01f);
        EXPECT_EQ(Clock::now > before, passes);
        EXPECT_EQ(App::Picture().pixels[0], passes ? 255 : 0);  // nothing is drawn either
    }
}
