/*
 * Steps the game loop by hand and checks how bodies move and which contacts their components hear
 * of. The fixture gives its objects a Feeler, which appends each contact to the shared story; a
 * test builds a scene, advances it with Run or Loop::Step, then compares positions or takes the
 * story. World, clock and story are global, so the fixture resets them around each test.
 */
#include "engine/physics/Physics.h"

#include <gtest/gtest.h>

#include "engine/core/Loop.h"
#include "engine/core/Tween.h"

namespace {

std::string story;

struct Feeler : Component {
    void OnTriggerEnter(Ref<Collider> other) { Tell("meets ", other); }
    void OnTriggerExit(Ref<Collider> other) { Tell("leaves ", other); }
    void OnCollisionEnter(Ref<Collider> other) { Tell("hits ", other); }
    void Tell(const char* what, Ref<Collider> other) {
        // The name has to be read before a greedy Feeler destroys the other object.
        story += object().name + " " + what + other->object().name + ", ";
        if (greedy) other->object().DestroyNow();
    }
    bool greedy = false;
    NAMES(Feeler, OnTriggerEnter, OnTriggerExit, OnCollisionEnter)
};

class PhysicsTest : public testing::Test {
protected:
    PhysicsTest() { story.clear(); }
    ~PhysicsTest() override {
        World::DestroyAll();
        // One test doubles the scale, which would otherwise speed up those after it.
        Clock::scale = 1;
    }

    static Object* Make(const std::string& name, glm::vec3 place) {
        Object* object = Object::Create(name);
        object->SetPosition(place);
        object->Add<Feeler>();
        return object;
    }
    // Two high around y = -1, so its surface lies at 0.
    static void Floor() { Make("floor", {0, -1, 0})->Add<BoxCollider>()->size = {50, 2, 50}; }
    static Body* Ball(glm::vec3 place) {
        Object* ball = Make("ball", place);
        auto* form = ball->Add<SphereCollider>();
        form->radius = 0.2f;
        form->bounce = 0.7f;
        return ball->Add<Body>();
    }
    static void Run(float seconds, float frame = 1 / 50.f) {
        // Starting half a frame in keeps rounding from adding or losing a step: 0.2 seconds at
        // 0.02 make ten.
        for (float time = frame / 2; time < seconds; time += frame) Loop::Step(frame);
    }
    // Also empties the story, so the next call tells only what came since.
    static std::string Story() { return std::exchange(story, ""); }
};

}  // namespace

TEST_F(PhysicsTest, ABallBounces) {
    Floor();
    Body* ball = Ball({0, 3.2f, 0});
    std::vector<float> tops;
    for (float before = 0; tops.size() < 3;) {
        Run(0.02f);
        ASSERT_GT(ball->object().Position().y, 0.1f) << "sinks into the floor";
        float speed = ball->Velocity().y;
        // The top is where the speed turns from upward to zero or below; taking off the radius
        // gives the height of the ball's underside.
        if (before > 0 && speed <= 0) tops.push_back(ball->object().Position().y - 0.2f);
        before = speed;
    }
    // A bounce of 0.7 keeps 0.7 of the speed and so 0.49 of the height: from 3 the tops are 1.47,
    // 0.72 and 0.35.
    for (int i = 0; i < 3; i++) EXPECT_NEAR(tops[size_t(i)], 3 * std::pow(0.49f, i + 1), 0.03f);
    EXPECT_EQ(Story().substr(0, 32), "floor hits ball, ball hits floor");
}

TEST_F(PhysicsTest, FindsWhatRushesPast) {
    Clock::scale = 2;
    auto* man = Make("man", {0, 0, 0});
    man->Add<SphereCollider>()->trigger = true;
    man->Add<Body>()->gravity = false;
    std::string each;
    std::vector<Object*> posts;
    for (int i = 0; i < 10; i++) {
        posts.push_back(Make("post", {0, 0, 10 + 4.7f * float(i)}));
        posts.back()->Add<BoxCollider>()->size = {2, 2, 1.5f};
        each += "man meets post, post meets man, man leaves post, post leaves man, ";
    }
    for (float frame : {1 / 60.f, 1 / 30.f}) {
        for (float way = 0; way < 70; way += 30 * frame) {
            // Half a unit a step in the first round and a whole one in the second. After 70 units
            // even the last post, which starts at 52.3, has passed the man.
            for (Object* post : posts) post->SetPosition(post->Position() - glm::vec3(0, 0, 30 * frame));
            Loop::Step(frame);
        }
        EXPECT_EQ(Story(), each) << frame;
        // The posts jump back across the man here, and the next story must show no contact from
        // that.
        for (size_t i = 0; i < posts.size(); i++) posts[i]->SetPosition({0, 0, 10 + 4.7f * float(i)});
    }
    EXPECT_EQ(man->Position(), glm::vec3(0));
}

TEST_F(PhysicsTest, ABallFollowsItsPathUntilItIsReleased) {
    for (float frame : {0.02f, 0.04f}) {  // with one fixed step each, and with two
        Body* ball = Ball({0, 1, 0});
        bool released = false;
        Sequence().Then(MoveTo(&ball->object(), {4, 5, 0}, 1).With(Ease::Linear)).Call([&] {
            // Clears the speed left over from the path, so that the push alone sets the 5 expected
            // below.
            ball->SetVelocity({0, 0, 0});
            ball->Push({0, 5, 0});
            released = true;
        });
        Run(0.52f, frame);
        // 0.52 of the way from (0, 1) to (4, 5) is (2.08, 3.08).
        EXPECT_NEAR(ball->object().Position().x, 2.08f, 0.01f);
        EXPECT_NEAR(ball->object().Position().y, 3.08f, 0.01f) << "gravity is on, yet the path holds";
        while (!released) Run(frame, frame);
        Run(0.52f, frame);
        EXPECT_NEAR(ball->Velocity().y, 5 - 9.81f * 0.52f, 0.01f) << "falls from the release on";
        EXPECT_NEAR(ball->object().Position().y, 5 + 5 * 0.52f - 9.81f * 0.52f * 0.52f / 2, 0.06f);
    }
}

TEST_F(PhysicsTest, ABallHangsOnAHandAndDropsFromIt) {
    Floor();
    Object* hand = Make("hand", {0, 2, 0});
    // A scale other than 1 shows whether the ball gets its own size back once it is let go.
    hand->SetScale(1.7f);
    Body* ball = Ball({5, 0.5f, 0});
    ball->object().SetParent(hand);
    ball->object().SetPosition({0, 0, 0});
    for (int i = 0; i < 20; i++) {
        hand->SetPosition({0.1f * float(i), 2, 0});
        Run(0.02f);
        ASSERT_EQ(ball->object().Position(), glm::vec3(0));
    }
    ball->object().SetParent(nullptr);
    Run(0.5f);
    // The hand stopped at 0.1 * 19, and the ball must drop from there without drifting sideways.
    EXPECT_NEAR(ball->object().Position().x, 1.9f, 0.01f);
    EXPECT_LT(ball->object().Position().y, 1);
    EXPECT_NEAR(ball->object().Scale().x, 1, 0.001f);
    ball->Get<Collider>()->SetEnabled(false);
    Run(1);
    EXPECT_LT(ball->object().Position().y, -2) << "falls through the floor";
}

TEST_F(PhysicsTest, WhoHearsOfAContactMayEndTheOther) {
    Make("eater", {0, 0, 0})->Add<SphereCollider>()->trigger = true;
    // The eater is the last root only until the ball is made.
    World::roots.back()->Get<Feeler>()->greedy = true;
    Ref<Body> ball = Ball({0, 0.3f, 0});
    Run(0.2f);
    EXPECT_FALSE(ball);
    // The ball is gone before its own side is told, so neither its meeting nor a leaving is heard.
    EXPECT_EQ(Story(), "eater meets ball, ");
}

TEST_F(PhysicsTest, RaysFindTheNearestOfTheirLayer) {
    for (float x : {3.f, 6.f, 9.f}) {
        auto* wall = Make("wall" + std::to_string(int(x)), {x, 0, 0})->Add<BoxCollider>();
        if (x > 3) wall->layer = "Hoop";
    }
    const struct {
        float length;
        // An empty layer means all of them. The direction's length must not stretch the ray: at 5
        // it ends before wall6, whose face is at 5.5, though the direction is 2 long.
        std::string layer, found;
    } rays[] = {{30, "", "wall3"}, {30, "Hoop", "wall6"}, {5, "Hoop", ""}, {30, "Town", ""}};
    for (auto& [length, layer, found] : rays) {
        RayHit hit = CastRay({0, 0, 0}, {2, 0, 0}, length, layer);
        EXPECT_EQ(hit ? hit.collider->object().name : "", found);
    }
    // Puts the first wall behind wall6 without a step in between, so the ray must use the new
    // place to hit 6 - 0.5.
    World::roots[0]->SetPosition({8, 0, 0});
    EXPECT_NEAR(CastRay({0, 0, 0}, {1, 0, 0}, 30).point.x, 5.5f, 0.01f) << "sees where things are now";
}
