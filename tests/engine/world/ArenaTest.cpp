/*
 * Builds an arena scene, fills it with ten posed players, draws it through one camera and judges
 * the picture by the colours at chosen points. Show does all the setting up and ends with a drawn
 * picture. Floor comes after it, since it uses the camera that Show made to find where a point of
 * the court lies in that picture. After a change to the painter, a test must call Draw again
 * before it reads new colours.
 */
#include "engine/animation/ClipPlayer.h"
#include "engine/core/Scenes.h"
#include "tests/engine/world/Squad.h"
#include "tests/engine/world/WorldTest.h"

namespace {

/// The cameras of the match: across, up, back; degrees down, height of view.
struct Place {
    const char *name, *moment;
    float x, y, z, down, view, softness = 1;
};
constexpr Place usual{"normal", "shot", 16.5f, 15, -24, 27.5f, 56};

class ArenaTest : public PictureTest {
protected:
    void Show(const Place& place, const char* scene = "Hall") {
        ASSERT_TRUE(Scenes::Piece("arena", scene)->Build(nullptr)->GetBelow<ClipPlayer>()) << "which moves the ring";
        squad = std::make_unique<Squad>(place.moment);
        camera = Put<Camera>({place.x, place.y, place.z}, [&](Camera& it) {
            it.view = place.view;
            it.softness = place.softness;
        });
        // Unturned, the camera looks along +z, and a positive turn about x lowers that view: 27.5
        // degrees give the direction (0, -0.46, 0.89).
        camera->object().SetRotation(glm::angleAxis(glm::radians(place.down), glm::vec3(1, 0, 0)));
        Camera::SetScreen(width, height);
        Draw();
        // WORLD_PICTURES=folder keeps them, to be looked at.
        if (const char* folder = std::getenv("WORLD_PICTURES"))
            picture.SavePng(std::filesystem::path(folder) / (std::string(place.name) + ".png"));
    }
    Colour Floor(float x, float z) const { return At(glm::vec2(camera->ToScreen({x, 0, z})), 3); }

    std::unique_ptr<Squad> squad;
    Camera* camera = nullptr;
};

TEST_F(ArenaTest, LightLeadsTheEyeToTheCourt) {
    Show(usual);
    const Colour maple = Floor(10, -5), stands = At({180, 560}, 20);
    EXPECT_GT(maple.r, 0.75f);
    EXPECT_GT(maple.r, maple.g);
    EXPECT_GT(maple.g, maple.b);
    EXPECT_LT(stands.r + stands.g + stands.b, 0.4f * (maple.r + maple.g + maple.b));
    EXPECT_GT(stands.b, stands.r);
}

TEST_F(ArenaTest, ShadowsFallUnderThePlayers) {
    Show(usual);
    // The shooter stands at x 12.2, z -4.8, so the first point is under him and the second 2.3
    // units to the side, at the same depth.
    const Colour shadow = Floor(12.1f, -4.6f), beside = Floor(9.8f, -4.6f);  // below the shooter, in the air
    EXPECT_LT(shadow.g, 0.88f * beside.g);
    painter->quality = 0;
    Draw();
    EXPECT_LT(Floor(12.1f, -4.6f).g, 0.88f * beside.g) << "a soft spot takes its place";
}

TEST_F(ArenaTest, EveryPlaceCanBeDrawn) {
    for (const Place& place :
         {Place{"wide", "shot", 13.2f, 23, -34, 31.5f, 58}, Place{"close", "dunk", 19.6f, 4.6f, -13.5f, 8.2f, 58, 3.5f},
          Place{"intro", "shot", 0, 17, -46, 5, 70}}) {
        Show(place);
        EXPECT_GT(painter->DrawCalls(), 50) << place.name;
        // Show builds a whole scene and squad each time, so the world is emptied before the next
        // place adds its own.
        World::DestroyAll();
    }
    Show({"street", "shot", 15.6f, 9.6f, -25.5f, 15, 58}, "Street");
}

}  // namespace
