/*
 * Plays with the town as a finger would: it taps, drags and pinches, opens the popups of buildings
 * and changes tabs. The fixture enters the lobby with a recorded set of buildings and switches to
 * the town's tab. LookAt moves the camera to a building and tells where it is on the screen; Slide
 * makes a touch from there, and IsChosen and Place tell what came of it. Camera, slots and
 * calendar are shared by the cases of a test, so the loops put back what the next case relies on.
 */
#include "game/team/PopupBuilt.h"
#include "game/team/Town.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/services/Calendar.h"
#include "engine/world/Floor.h"
#include "engine/world/Light.h"
#include "engine/world/Model.h"
#include "game/core/Tour.h"
#include "game/team/PageTeamOption.h"
#include "tests/game/lobby/InLobby.h"

namespace Data = VX::Data;

namespace {

/// A club of the first week has opened its town; five buildings stand.
class TownTest : public InLobby {
protected:
    void SetUp() override {
        ClipPlayer(), Floor(), Light(), Model();  // the town's file names them
        InLobby::SetUp();
        Data::Built.SetData(Json::Parse(*Read("tests/game/records/replies.json"))["/account/info"]["built"]);
        // Production counts from now, whatever time the recorded reply holds.
        for (const auto& info : Data::Built.building) info->last_gen_time = LocalTime::Now();
        Data::Account.level = 6;
        // The touches below rely on this size: 540, 960 is its middle.
        Camera::SetScreen(1080, 1920);
        lobby->bottomButtonBuilt->Set(true);
        Wait(1);
    }
    static Built& Town() { return Built::Get(); }
    static BuiltSlot& SlotOf(int id) {
        // The result is used without a check, so the id must belong to one of the town's slots.
        return **std::ranges::find(Town().slots, id, [](const auto& slot) { return slot->buildingId; });
    }
    /// Brings it into the middle and answers where that is.
    static glm::vec2 LookAt(int id) {
        Town().MoveToSlot(SlotOf(id));
        // The camera has to arrive first, for the point on the screen depends on where it stands.
        Wait(0.5);
        return Town().builtCamera->ToScreen(SlotOf(id).Roof() - glm::vec3(0, 1, 0));
    }
    static glm::vec3 Place() { return Town().builtCamera->object().WorldPosition(); }
    // Moves in five equal steps, as a real finger gives many small moves. Without a distance it is
    // a tap of about a third of a second: five waits of 0.05 and one of 0.1.
    static void Slide(glm::vec2 from, glm::vec2 by) {
        Touches::Down(0, from);
        for (int step = 1; step <= 5; step++) {
            Wait(0.05);
            Touches::Move(0, from + by * (float(step) / 5));
        }
        Wait(0.1);
        Touches::Up(0);
        Wait(0.1);
    }
    static bool IsChosen() { return Town().btnBuildAndBall->object().Active(); }
};

}  // namespace

TEST_F(TownTest, AFingerMovesTheTownOrChoosesABuilding) {
    // A tremble of 50 pixels each way moves the town a little and still counts as a tap. With 120
    // pixels in one direction it is a drag, which chooses nothing.
    const struct {
        const char* what;
        int building;
        glm::vec2 by;
        bool chooses, moves;
        bool led = false;
    } cases[] = {{"a tap", 2, {}, true, false},
                 {"a finger that trembles", 2, {50, 50}, true, true},
                 {"a drag", 2, {0, 120}, false, true},
                 {"a tap on an empty plot", 20, {}, false, false},
                 {"a player who is led by the hand", 2, {0, 120}, false, false, true}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        // The two cases before the drag leave a building chosen, while the drag and those after it
        // expect none.
        Town().CancelTouch();
        const glm::vec2 finger = LookAt(one.building);
        Tour::running = one.led;
        // Taken after LookAt, so that the comparison sees just what the finger has moved.
        const glm::vec3 before = Place();
        Slide(finger, one.by);
        EXPECT_EQ(IsChosen(), one.chooses);
        EXPECT_EQ(Place() != before, one.moves);
    }
    // The flag is static and would otherwise hold back touches in later tests.
    Tour::running = false;
}

/// It brings the hall along as its background.
TEST_F(TownTest, NoPageOfAnotherTabHidesTheTown) {
    lobby->bottomButtonTeam->Set(true);
    lobby->Get<PageTeamOption>().Init();
    Wait(0.5);
    lobby->bottomButtonBuilt->Set(true);
    Wait(0.5);
    EXPECT_FALSE(lobby->object().Find("bgGroup")->Active());
}

/// The light also changes while the town is shown.
TEST_F(TownTest, TheLightFollowsTheClock) {
    lobby->bottomButtonTeam->Set(true);
    // The clock is stopped while another tab is shown, half a minute before the light changes. The
    // town therefore opens by day, and one minute later, at 17:30:30, it must be evening without
    // being opened again.
    Calendar::Stop(*Calendar::Read("2026-07-01 17:29:30", Calendar::Zone::Local));
    lobby->bottomButtonBuilt->Set(true);
    // The lights hang under the topmost object of the town, so the search climbs there from the
    // camera.
    const Object* land = &Town().builtCamera->object();
    while (land->Parent()) land = land->Parent();
    const auto shines = [&](const std::string& light) { return land->Find("Hours/" + light)->OwnActive(); };
    Wait(0.5);
    EXPECT_TRUE(shines("Day"));
    Calendar::Advance(60);
    Wait(60);
    EXPECT_TRUE(shines("Evening"));
    EXPECT_FALSE(shines("Day"));
    Calendar::Resume();
}

TEST_F(TownTest, TheTownHasAnEndInEachDirection) {
    // The way the target has already gone is taken off, which gives the camera's place over the
    // middle of the town.
    const glm::vec3 middle = Place() - Town().btnBuild->target->object().Position();
    for (const glm::vec2 way : {glm::vec2(1, 0), {-1, 0}, {0, 1}, {0, -1}}) {
        // Eight slides make 4000 pixels, enough to reach the end even from the opposite one, where
        // the direction before has left the camera.
        for (int i = 0; i < 8; i++) Slide({540, 960}, way * 500.f);
        Wait(1);
        EXPECT_NEAR(glm::length(Place() - middle), 20, 0.5f);
    }
}

/// The second finger leaves the glass a moment later, which chooses nothing.
TEST_F(TownTest, TwoFingersZoom) {
    const glm::vec2 middle = LookAt(2);
    // Each case goes on from the size the last one left. Fingers that close by 100 pixels turn 10
    // into 20. The second and the last case run against the ends: spreading stops at 10, closing
    // at 45.
    const struct { float from, to, size; } cases[] = {{200, 250, 11}, {200, 600, 10}, {300, 200, 20}, {900, 100, 45}};
    for (const auto& one : cases) {
        Touches::Down(0, middle);
        Wait(0.05);
        Touches::Down(1, middle + glm::vec2(one.from, 0));
        Wait(0.05);
        Touches::Move(1, middle + glm::vec2(one.to, 0));
        Wait(0.05);
        Touches::Up(1);
        Wait(0.05);
        Touches::Up(0);
        Wait(0.1);
        EXPECT_NEAR(Town().builtCamera->size, one.size, 0.01f) << one.from << " to " << one.to;
        EXPECT_FALSE(IsChosen());
    }
    // The pinch must leave nothing behind that keeps the next single finger from choosing.
    Slide(LookAt(2), {});
    EXPECT_TRUE(IsChosen()) << "a tap is one again";
}

/// Which buttons the popup shows, by the building's kind and level and the club's level.
TEST_F(TownTest, ABuildingsPopupOffersItsNextStep) {
    const struct {
        int building, level;  // 0: not built yet
        std::string sees;
    } cases[] = {{1, 1, "panelBottom_Stamina panelNextLevel btnUpgradeLoneType "},
                 {1, 25, "panelBottom_Stamina "},
                 {2, 1, "panelBottom_Training panelNextLevel btnUpgrade btnTraining "},
                 {2, 25, "panelBottom_Training btnTraining "},
                 {6, 0, "panelBottom_Training btnConstruct "},
                 {1, 0, "panelBottom_Stamina btnConstruct priceFree "},
                 {12, 0, "panelBottom_Normal panelLocked "},
                 {12, 3, "panelBottom_Normal panelNextLevel btnUpgradeLoneType "}};
    for (const auto& one : cases) {
        SCOPED_TRACE(std::to_string(one.building) + " at " + std::to_string(one.level));
        const auto info = Data::Built.GetBuildingInfo(one.building);
        // Level 0 stands for a building that isn't owned; its record still holds level 1, as the
        // level never goes below that here.
        info->owned = one.level > 0;
        info->level = std::max(one.level, 1);
        Town().OpenSlotPopup(one.building);
        Wait(0.5);
        std::string sees;
        PopUpController::curOpenPopup->object().Each([&](const Object& part) {
            // Cuts the name at its first dot, so that only the part before it is compared. The
            // names come in the order of the object tree, each with a space after it.
            const std::string name = part.name.substr(0, part.name.find('.'));
            const bool step = name.starts_with("btn") && name != "btnX";
            if (part.Active() && (step || name.starts_with("panel") || name == "priceFree")) sees += name + " ";
        });
        EXPECT_EQ(sees, one.sees);
        // The back key must also lift the town's touch block, or the town would stay deaf after
        // the popup.
        Touches::PressBack();
        Wait(0.5);
        EXPECT_FALSE(PopUpController::IsAnyOpen());
        EXPECT_FALSE(Town().bTouchBlock);
    }
}

/// The popup gives way for a building that changes its shape.
TEST_F(TownTest, APopupComesBackOnlyToItsTown) {
    const struct {
        const char* what;
        bool leaves, closes, comesBack;
    } cases[] = {{"he waits", false, false, true},
                 {"he presses the back key at the last moment", false, true, false},
                 {"he goes to another tab", true, false, false}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        const auto info = Data::Built.GetBuildingInfo(2);
        // Level 10 brings a new shape, so each case is set back to 9 and the building drawn anew;
        // the case before has left it at 10.
        info->level = 9;
        SlotOf(2).InitBuilding(false);
        Data::Account.money = 1'000'000;
        VX::Http::HttpRequest::post = [](const std::string&, const Form&, auto done) {
            AnswerLater([=] { done({Http::Outcome::Success, R"({"id":2})"}); });
        };
        Town().OpenSlotPopup(2);
        Wait(0.5);
        Press("OnUpgrade");
        Wait(0.3);
        EXPECT_EQ(info->level, 10);
        EXPECT_FALSE(lobby->Place<PopupBuilt>()->Active());
        // This is the last case, so nothing has to lead back to the town.
        if (one.leaves) lobby->bottomButtonPlay->Set(true);
        // The back key falls 0.3 + 1.15 = 1.45 seconds after the press on upgrade, while the popup
        // is still away. At 2.3 seconds it must have come back, or have stayed away for good.
        Wait(1.15);
        if (one.closes) Touches::PressBack();
        Wait(0.85);
        EXPECT_EQ(lobby->Place<PopupBuilt>()->Active(), one.comesBack);
        // A popup that is hidden for good must not count as open either, for then the back key
        // would be spent on it.
        EXPECT_EQ(PopUpController::IsAnyOpen(), one.comesBack);
        if (one.comesBack) Press("OnClose");
        Wait(0.5);
    }
}
