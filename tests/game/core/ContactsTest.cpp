/*
 * Lets a ball fall through a small scene and checks which contacts the components pass on, and to
 * which method. Heard puts the components of a case into the scene's text, loads it, runs it for
 * two seconds and returns what Listener has written down. Loading anew for each case brings a
 * Listener that has heard nothing yet.
 */
#include "game/core/Contacts.h"

#include "tests/game/core/Played.h"

namespace {

/// Tells what it hears.
struct Listener : Component {
    std::string heard;
    void OnTriggerEnter(Ref<Collider> other) { heard += "met " + other->object().name + "; "; }
    void OnCollisionExit(Ref<Collider> other) { heard += "left " + other->object().name + "; "; }
    void OnBall(Ref<Object> ball) { heard += "caught " + ball->name + "; "; }
    // Makes the methods known by name, which is how a scene file can ask for OnBall.
    NAMES(Listener, OnTriggerEnter, OnCollisionExit, OnBall)
};

/// A ball falls through a hoop's mouth on to the floor; what either touches is told to the referee.
const char* scene = R"(<Scene>
  <Object name="Referee"><Listener/></Object>
  <Object name="Ball" position="0 3 0"><SphereCollider radius="0.2"/><Body/></Object>
  <Object name="Mouth" position="0 2 0"><SphereCollider radius="0.3" trigger="yes"/>WATCH</Object>
  <Object name="Floor" position="0 -0.5 0"><BoxCollider size="9 1 9"/>FLOOR</Object>
</Scene>)";

std::string Heard(std::string file, const std::string& mouth, const std::string& floor) {
    // Both marks are five letters long; an empty text just takes them out.
    file.replace(file.find("WATCH"), 5, mouth);
    file.replace(file.find("FLOOR"), 5, floor);
    Scenes::SetReader([=](const std::string&) { return file; });
    Scenes::Load("hoop");
    for (int frame = 0; frame < 120; frame++) Loop::Step(1 / 60.f);
    return Find<Listener>()->heard;
}

}  // namespace

TEST_F(Played, ContactsAreHandedOn) {
    // useOnEnter="1" leads to OnTriggerEnter, "2" to the method named in onTriggerEnter, and "2"
    // without a name to nothing.
    const struct {
        const char *mouth, *floor, *heard;
    } cases[] = {
        {R"(<CheckCollision target="Referee" useOnEnter="1"/>)", "", "met Ball; "},
        {R"(<CheckCollision target="Referee" useOnEnter="2" onTriggerEnter="OnBall"/>)", "", "caught Ball; "},
        {R"(<CheckCollision target="Referee" useOnEnter="2"/>)", "", ""},
        {R"(<CheckCollision target="Referee"/>)", R"(<CheckCollision target="Referee" useOnExit="1"/>)", ""},
        {R"(<TriggerCollide obj="Referee" onCollide="OnBall"/>)", "", "caught Ball; "},
    };
    for (const auto& one : cases) EXPECT_EQ(Heard(scene, one.mouth, one.floor), one.heard) << one.mouth;
    // Just the beginning is compared, as the ball may leave the floor more often within the two
    // seconds.
    EXPECT_TRUE(Heard(scene, "", R"(<ChildCollisionDetector list="Referee"/>)").starts_with("left Ball; left Ball; "));
}
