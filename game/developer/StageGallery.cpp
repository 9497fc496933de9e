/*
 * Fills a list with one button per entry of a constant table and runs the chosen operation on a
 * small stage. A press first calls Bring, which makes sure that the right screen is on the stage,
 * and then the entry's function, which looks that screen up with Find and uses it at once. The
 * order therefore matters: without Bring there may be nothing to find. Operations that take a
 * callback report their end through txtAnswer.
 */
#include "game/developer/StageGallery.h"

#include "engine/canvas/Screens.h"
#include "engine/core/Loop.h"
#include "game/core/StageGame.h"
#include "game/developer/StageScreens.h"

namespace {

constexpr glm::vec3 ahead(0, 2, 5);

/// What a stage game would do with its screens. `done` is to be called when the operation is over.
const struct {
    // `screen` is the name that Bring opens and compares, so it has to fit the type that `show`
    // looks up.
    const char *screen, *operation;
    void (*show)(const std::function<void()>& done);
} all[] = {
    {"UIMain", "Show", [](auto&) { Find<UIMain>()->Show(); }},
    {"UIMain", "UpdateScore", [](auto&) { Find<UIMain>()->UpdateScore(12); }},
    {"UIMain", "ShowOptionBox", [](auto&) { Find<UIMain>()->ShowOptionBox(); }},
    {"UIMain", "ShowOfflineEarning", [](auto&) { Find<UIMain>()->ShowOfflineEarning(250); }},
    {"UIMenu", "Show", [](auto&) { Find<UIMenu>()->Show(); }},
    {"UISplash", "In", [](auto&) { Find<UISplash>()->In(0.5f, 1); }},
    {"UIFade", "OutIn", [](auto& done) { Find<UIFade>()->OutIn(0.5f, 0.5f, done); }},
    {"UIBackground", "Show", [](auto&) { Find<UIBackground>()->Show(); }},
    {"UICountDown", "ShowCountDown", [](auto& done) { Find<UICountDown>()->ShowCountDown(done); }},
    {"UIAlert", "Show", [](auto&) { Find<UIAlert>()->Show(); }},
    {"UIEffect", "ShowPositive", [](auto&) { Find<UIEffect>()->ShowPositive(); }},
    {"UICameraSpace", "GainSingle", [](auto&) { Find<UICameraSpace>()->ShowGainShurikenSingle(ahead); }},
    {"UICameraSpace", "GainBoss", [](auto&) { Find<UICameraSpace>()->ShowGainShurikenBoss(ahead, 7); }},
    {"UIIngame", "Show",
     [](auto&) {
         Find<UIIngame>()->Show();
         Find<UIIngame>()->ShowButtons();
     }},
    {"UIIngame", "ShowGainCoin", [](auto&) { Find<UIIngame>()->ShowGainCoin(5, ahead); }},
    {"UIIngame", "CloserCountdown", [](auto&) { Find<UIIngame>()->ShowCloserCountdown(); }},
    {"UIIngame", "ShowTutoStep", [](auto&) { Find<UIIngame>()->ShowTutoStep(1); }},
    {"UIIngame", "UpdateFuel", [](auto&) { Find<UIIngame>()->UpdateFuel(0.3f); }},
    {"UITutorial", "Show", [](auto& done) { Find<UITutorial>()->Show(done); }},
    {"UITutorial", "ShowTapGuide", [](auto& done) { Find<UITutorial>()->ShowTapGuide(done); }},
    {"UISuccess", "ShowClear", [](auto&) { Find<UISuccess>()->ShowClear(); }},
    {"UIFail", "Show", [](auto&) { Find<UIFail>()->Show(); }},
    {"UIResult", "ShowWin", [](auto&) { Find<UIResult>()->ShowWin(); }},
    {"UIResult", "ShowLose", [](auto&) { Find<UIResult>()->ShowLose(); }},
};

}  // namespace

void StageGallery::Started() {
    // The scale is shared, and UIIngame::OnPause sets it to 0; a value left over from a pause
    // would carry on here.
    Clock::scale = 1;
    StageGame::Reward = 60;
    StageGame::RewardBonus = 30;
    for (const auto& one : all) {
        Object* button = show->Copy();
        button->name = std::string(one.screen) + "." + one.operation;
        std::string_view label = one.operation;
        // "ShowClear" becomes "Clear", while a bare "Show" has just four letters and stays, or its
        // label would be empty.
        if (label.size() > 4 && label.starts_with("Show")) label.remove_prefix(4);
        button->GetBelow<Text>()->Set(std::string(one.screen) + "\n" + std::string(label));
        button->Add<Button>()->SetAction([=, this] {
            Bring(one.screen);
            // Holds the text instead of the gallery and tests it, because a countdown calls back
            // only after three seconds.
            one.show([answer = txtAnswer, one] {
                if (answer) answer->Set(std::string(one.screen) + " is done");
            });
        });
    }
    // If a button was pressed within this time, its screen stays and UIMain is not opened.
    After(0.1f, [self = Ref(this)] {  // its place has been measured by then
        if (!self || !self->stage->Children().empty()) return;
        self->Bring("UIMain");
        Find<UIMain>()->Show();
    });
}

void StageGallery::Bring(const std::string& screen) {
    const std::vector<Object*>& there = stage->Children();
    // A screen that is already there is kept with its state, so several operations can be tried on
    // it in turn.
    if (!there.empty() && there.front()->name == screen) return;
    // Goes through a copy, so that the loop stays valid if Destroy takes the child out of the
    // list.
    for (Object* other : std::vector(there)) other->Destroy();
    // Only the heights count: a stage 540 high in a gallery 1080 high gives a scale of 0.5.
    stage->SetScale(stage->Get<Element>()->Size().y / Get<Element>()->Size().y);  // the whole screen, smaller
    Screens::Open(screen, stage.Get());
}
