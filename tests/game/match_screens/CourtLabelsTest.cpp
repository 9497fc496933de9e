/*
 * Hangs a name plate on a player in front of a camera and gives it different visible stretches of
 * the screen. The plate sits at the man's head, moves down to fit under the upper edge, and is
 * switched off when the head is below the lower edge or no court is seen.
 */
#include "game/match_screens/CourtLabels.h"

#include "engine/world/Camera.h"
#include "game/core/GameInfo.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/Player.h"
#include "game/match/Simulation.h"
#include "tests/game/core/Played.h"

using CourtLabelsTest = Played;

TEST_F(CourtLabelsTest, ANameStaysBetweenThePanels) {
    const Simulation tables;
    Camera::SetScreen(1080, 1920);
    Object* eye = Object::Create("Eye");
    eye->SetPosition({0, 3, -20});
    eye->Add<Camera>();
    Player& man = *Object::Create("Man")->Add<Player>();
    man.InitCharacter(1, 1, false, GameType::Regular);
    constexpr float height = 40;
    Object* screen = Screens::Open("MissMatchPlayer");  // any will do
    Object* plate = Object::Create("Name", screen);
    auto* element = plate->Add<Element>();
    element->SetWidth(200), element->SetHeight(height);
    auto* name = plate->Add<ShotPlayerName>();
    name->Follow(&man);
    Wait(0.1);
    const float head = Camera::Main()->ToScreen(man.character->NamePosition->WorldPosition()).y;

    const auto place = [&](const CourtSight& sight) { name->Place(&sight); };
    place({0, 1920});
    EXPECT_NEAR(name->object().WorldPosition().y, head, 1);

    // The upper edge is at the head itself, so a plate 40 high has to hang 40 lower.
    place({0, head});
    EXPECT_NEAR(name->object().WorldPosition().y, head - height, 1) << "he stands under the news";
    place({head + 1, 1920});
    EXPECT_FALSE(name->object().Active()) << "he stands behind the cards";
    // Shown again first, so that the null below has something to hide.
    place({0, 1920});
    EXPECT_TRUE(name->object().Active());
    name->Place(nullptr);
    EXPECT_FALSE(name->object().Active()) << "the court is covered";
}
