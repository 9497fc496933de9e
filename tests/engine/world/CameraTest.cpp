/*
 * Checks how a camera turns places in the world into positions on the screen and back into rays,
 * how its view adapts to the shape of the screen, and which camera counts as the main one. The
 * screen's size is set for the class as a whole, not for one camera, so the tests that measure set
 * it first.
 */
#include "engine/world/Camera.h"

#include "tests/engine/world/WorldTest.h"

namespace {

class CameraTest : public WorldTest {};

void ExpectNear(const glm::vec3& a, const glm::vec3& b) {
    EXPECT_LT(glm::distance(a, b), 0.01f) << a.x << ' ' << a.y << ' ' << a.z;
}

TEST_F(CameraTest, TellsWhereThingsAreOnTheScreen) {
    Camera::SetScreen(900, 1600);
    auto* camera = Put<Camera>({1, 2, 3}, [](Camera& it) { it.view = 90; });
    // A view of 90 degrees sees 20 units of height at a depth of 10, so 1600 pixels give 80 to the
    // unit: one unit to the right lands at 450 + 80 = 530.
    ExpectNear(camera->ToScreen({1, 2, 13}), {450, 800, 10});
    ExpectNear(camera->ToScreen({1, 12, 13}), {450, 1600, 10});  // 45 degrees above
    ExpectNear(camera->ToScreen({2, 2, 13}), {530, 800, 10});    // the right is on the right
    EXPECT_LT(camera->ToScreen({1, 2, 0}).z, 0);                 // behind it

    camera->object().SetRotation(glm::angleAxis(glm::half_pi<float>(), glm::vec3(0, 1, 0)));  // looks along x
    ExpectNear(camera->ToViewport({11, 2, 3}), {0.5f, 0.5f, 10});

    const Camera::Ray ray = camera->RayAt({450, 1600});
    ExpectNear(ray.along, glm::normalize(glm::vec3(1, 1, 0)));
}

TEST_F(CameraTest, TallScreensSeeAsWideAndHigher) {
    auto* camera = Put<Camera>({0, 0, 0}, [](Camera& it) { it.view = 56; });
    const auto edges = [&](int width, int height) {
        Camera::SetScreen(width, height);
        const glm::vec2 at = glm::vec2(camera->ToViewport({3, 5, 10})) - 0.5f;
        return at;
    };
    const glm::vec2 usual = edges(1080, 1920), tall = edges(1080, 2400), tablet = edges(1536, 2048);
    EXPECT_NEAR(tall.x, usual.x, 1e-4f);
    // Viewport positions are fractions of the screen. Times the height they are pixels, which must
    // agree because both screens are 1080 wide.
    EXPECT_NEAR(tall.y * 2400, usual.y * 1920, 0.1f);
    // This screen is wider for its height than the usual one: the height seen stays, more is seen
    // at the sides, and x moves towards the middle.
    EXPECT_NEAR(tablet.y, usual.y, 1e-4f);
    EXPECT_LT(tablet.x, usual.x);
}

TEST_F(CameraTest, FindsTheMainCamera) {
    EXPECT_EQ(Camera::Main(), nullptr);
    Put<Camera>({0, 0, 0}, [](Camera& it) { it.panel = true; });
    EXPECT_EQ(Camera::Main(), nullptr);
    Camera* any = Put<Camera>({0, 0, 0});
    EXPECT_EQ(Camera::Main(), any);
    Camera* main = Put<Camera>({0, 0, 0}, [](Camera& it) { it.main = true; });
    EXPECT_EQ(Camera::Main(), main);
    // An inactive camera doesn't count, even when marked as main, so the choice falls back to the
    // other one.
    main->object().SetActive(false);
    EXPECT_EQ(Camera::Main(), any);
}

}  // namespace
