/*
 * Moves a rig with a camera below it and checks where both stand after a while. SetUp defines the
 * scene in code, and Show runs that code, which fills rig, camera and goal. The camera's z is
 * relative to the rig, so a distance of 5 reads as -5.
 */
#include "game/core/FollowCamera.h"
#include "tests/game/core/Played.h"

namespace {

/// A rig at the height of 5 with its camera ten behind, and something to look at.
class FollowCameraTest : public Played {
protected:
    void SetUp() override {
        Played::SetUp();
        Scenes::Define("rig", [this] {
            rig = Object::Create("rig")->Add<FollowCamera>();
            FindName(*rig, "offset")->Set(*rig, std::string("0 5 -10"));
            camera = Object::Create("camera", &rig->object());
            camera->Add<Camera>()->main = true;
            goal = Object::Create("goal");
            goal->SetPosition({4, 0, 20});
        });
        Show("rig");
        ASSERT_TRUE(rig) << complaints;
    }

    Ref<FollowCamera> rig;
    Ref<Object> camera, goal;
};

}  // namespace

TEST_F(FollowCameraTest, GoesToItsTargetAndRoundIt) {
    rig->ChangeTarget(goal.Get());
    Wait(0.2);
    // The goal's z of 20 less ten gives 10, while x stays 0 although the goal is at 4.
    EXPECT_NEAR(glm::distance(rig->object().Position(), {0, 0, 10}), 0, 1e-3) << "along z alone";
    rig->TurnLeft();
    Wait(0.4);
    EXPECT_NEAR(rig->object().Forward().x, -1, 1e-3);
    rig->SetUseAllAxis(true);
    rig->ChangeTarget(goal.Get());
    Wait(0.2);
    // The rig looks along -x by now, so ten behind the goal is 4 + 10 = 14.
    EXPECT_NEAR(glm::distance(rig->object().Position(), {14, 0, 20}), 0, 1e-3) << "ten beside it now";
}

TEST_F(FollowCameraTest, TheCameraKeepsItsDistance) {
    rig->SetDistance(5);
    Wait(1);
    EXPECT_NEAR(camera->Position().z, -5, 1e-3);
    rig->SetDistance(4);
    Wait(0.08);
    EXPECT_NEAR(camera->Position().z, -5, 1e-3) << "it waits before it turns back";
    Wait(0.3);
    EXPECT_NEAR(camera->Position().z, -4, 1e-3);

    rig->DistanceOff();
    rig->CameraDistance(0, 0.1f, 0);
    Wait(0.2);
    rig->MoveBackAndForward(2, 1, 0.5f);
    // Added up, the looks come at 0.45, 1.05, 1.45 and 2.15 seconds: not yet moved, two back,
    // still there, and home again.
    for (const auto& [seconds, place] : {std::pair(0.45, 0.f), {0.6, -2.f}, {0.4, -2.f}, {0.7, 0.f}}) {
        Wait(seconds);
        EXPECT_NEAR(camera->Position().z, place, 1e-3);
    }
}
