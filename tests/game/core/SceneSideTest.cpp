/*
 * Plays parts that work beside a scene: touch input, the mask over a scene change, the club names
 * of the chapters and the choice of a stage. Two tests define a tiny scene of their own and set
 * the component's field by name before the first frame. The others compare game data with the
 * files it has to agree with, or give the reader a made-up asset.
 */
#include "engine/json/Json.h"
#include "game/core/GameInfo.h"
#include "game/core/GameProperty.h"
#include "game/core/PopUpController.h"
#include "game/core/StageManager.h"
#include "game/core/TouchInput.h"
#include "game/core/Transition.h"
#include "tests/game/core/Played.h"

namespace {

struct Town : Component {
    // Each call adds a word, so one comparison checks both the calls and their order.
    std::string heard;
    void OnTouchDown(const TouchInfo&) { heard += "down "; }
    // A finger moving up the screen arrives as a positive z, not y.
    void OnTouchMove(const TouchInfo& touch) { heard += touch.offset.z > 0 ? "up " : "rest "; }
    void OnTouchUp(const TouchInfo&) { heard += "lifted "; }
    void OnMultiTouchDistance(float pixels) { heard += std::to_string(int(pixels)) + " "; }
    void OnMultiTouchEnded() { heard += "apart "; }
    NAMES(Town, OnTouchDown, OnTouchMove, OnTouchUp, OnMultiTouchDistance, OnMultiTouchEnded)
};

class SceneSideTest : public Played {};

}  // namespace

TEST_F(SceneSideTest, OneFingerDragsTwoPinch) {
    Scenes::Define("town", [] {
        Object* object = Object::Create("town");
        object->Add<Town>();
        auto* input = object->Add<TouchInput>();
        FindName(*input, "subscriptionList")->Set(*input, Ref<Object>(object));
    });
    Show("town");
    Touches::SetMulti(true);
    const double frame = 1 / 60.0;
    Touches::Down(0, {100, 100});
    Wait(frame);
    Touches::Move(0, {100, 150});
    Wait(frame);
    Wait(frame);
    Touches::Down(1, {400, 150});
    Wait(frame);
    Touches::Up(1);
    Wait(3 * frame);
    Touches::Up(0);
    Wait(2 * frame);
    Touches::SetMulti(false);
    // The move of 50 pixels is "up" and the still frame after it "rest". The second finger lands
    // 400 - 100 = 300 pixels away. When it lifts, the pinch ends and the remaining finger starts
    // afresh with a "down" of its own.
    EXPECT_EQ(Find<Town>()->heard, "down up rest 300 apart down lifted ");
}

TEST_F(SceneSideTest, TheMaskHidesTheChange) {
    Scenes::Define("curtain", [] {
        Object* mask = Object::Create("mask", Object::Create("curtain"));
        mask->SetActive(false);
        auto* transition = mask->Parent()->Add<Transition>();
        FindName(*transition, "mask")->Set(*transition, Ref<Object>(mask));
    });
    Show("curtain");
    Object* mask = Find<Transition>()->object().Children()[0];
    // The game stands still, and the transition has to run all the same.
    Clock::scale = 0;
    bool changed = false;
    // Notes whether the mask was visible at the moment of the change. That moment lies between
    // 0.45 and 0.55 seconds, and the mask goes between 1.55 and 1.65.
    Find<Transition>()->Show([&] { changed = mask->Active(); });
    EXPECT_TRUE(mask->Active());
    Wait(0.45);
    EXPECT_FALSE(changed);
    Wait(0.1);
    EXPECT_TRUE(changed);
    Wait(1);
    EXPECT_TRUE(mask->Active());
    Wait(0.1);
    EXPECT_FALSE(mask->Active());

    // An open popup keeps the mask from appearing at all.
    Object::Create("popup")->Add<PopUpController>()->OpenPopupImmediately();
    Find<Transition>()->Show();
    EXPECT_FALSE(mask->Active()) << "over a popup that somebody reads";
    Wait(1.7);  // to its end
}

TEST_F(SceneSideTest, EachChapterOfTheStreetHasItsClub) {
    const GameProperty* property = GameInfo::Property();
    ASSERT_TRUE(property);
    // Three sources have to agree: the property's names, the server's pickup list in number, and
    // the baked clubs in number and order. Adding a club means changing all of them.
    EXPECT_EQ(property->TeamNameList.size(), Json::Parse(*Read("server/data/pickup.json")).Size());
    const Json clubs = Json::Parse(*Read("assets/baked/players/players.json"))["clubs"];  // whose crests they wear
    ASSERT_EQ(property->TeamNameList.size(), clubs.Size());
    for (size_t i = 0; i < clubs.Size(); i++) EXPECT_EQ(property->TeamNameList[i], clubs[i]["name"].Text());
}

TEST_F(SceneSideTest, StagesBeginAnewAfterTheLastOne) {
    // Any path that begins like a stage gets an empty asset, so "stage-test" is found as well.
    Scenes::SetReader([](const std::string& path) -> std::optional<std::string> {
        return path.starts_with("properties/stage") ? std::optional("<StageAsset/>") : std::nullopt;
    });
    StageList stages;
    EXPECT_FALSE(stages.GetStageInfo(1));
    stages.stageList = {"stage1", "stage2", "stage3"};
    EXPECT_TRUE(stages.GetStageInfo(1));
    // Stages count from 1 and wrap: with three of them, 4 is the first again and 6 the third. An
    // empty list gives none.
    EXPECT_EQ(stages.GetStageInfo(4), stages.GetStageInfo(1));
    EXPECT_EQ(stages.GetStageInfo(6), stages.GetStageInfo(3));
    // In this mode the number is ignored and the test stage is given.
    stages.mode = 1;
    stages.testStage = "stage-test";
    EXPECT_EQ(stages.GetStageInfo(2), Properties<StageAsset>("stage-test"));
}
