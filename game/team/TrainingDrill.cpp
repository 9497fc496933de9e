/*
 * Plays a short exercise from a table of timed clips, body movements and ball throws. Of finds or
 * builds the one drill of a studio, Begin picks a table by rating and sets the clock to 0, and
 * LateFrame advances the clock, starts clips and then places the man before the ball, because the
 * ball follows his hands. When the clock reaches the table's end, End sends man and camera back
 * and calls the stored callback. Hidden cleans up without any movement, since nobody sees it. A
 * null drill means that none is running.
 */
#include "game/team/TrainingDrill.h"

#include "engine/core/Loop.h"
#include "engine/core/Scenes.h"
#include "engine/core/Tween.h"
#include "game/core/GameSound.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/Player.h"

// ---------------------------------------------------------------- The drills

/// All times are those of the clips.
struct Drill {
    // Cues must be sorted by time: LateFrame goes through them with a single index and stops at
    // the first one that isn't due.
    struct Cue {
        float at;
        const char* clip;
    };
    // The ways of a drill add up in the order of the table. Only Ahead and Up read far; Slam and
    // Down work out their distance from where the man and the ring are.
    struct Way {  // of the man
        float at, lasts;
        enum { Ahead, Up, Slam, Down } kind;
        float far = 0;
    };
    // Sorted by time as well. A throw that begins replaces the one before, finished or not.
    // MoveBall divides by lasts, so it must not be 0.
    struct Throw {  // before the first one, he has the ball in his right hand
        float at, lasts;
        enum { Right, Left, Ring, Away } to;
        float bow = 0;  // how high it rises above the straight line; 0 on the way to a hand: it bounces off the floor
    };
    glm::vec3 eye;
    float turn;        // where he looks: at 180 towards the camera, at 90 towards the basket
    float basket = 0;  // how far away the basket is; 0 when there is none
    std::vector<Cue> clips;
    std::vector<Way> ways = {};
    std::vector<Throw> throws;
    float ends;
    // Any drill with a Slam way needs this, because MoveMan looks the part up through it. It also
    // picks the sound of the ball at the ring and sets the rim moving.
    Ref<Object> Character_Base::*slam = nullptr;  // the part of the body that a dunk brings to the ring
};

namespace {

// Begin gives the animator this speed and LateFrame runs the clock by it, so the tables can keep
// the times of the clips. A drill that ends at 2.75 lasts 2.75 / 1.5, about 1.8 real seconds.
constexpr float pace = 1.5f;
// Heights above the hoop's own position and above the drill's. The ball's position doesn't sink
// below onFloor when it bounces or falls from the ring.
constexpr float ringHeight = 5.4f, onFloor = 0.25f;
// The camera stands on the negative z side, and Eye() takes -z as its distance from the man.
const glm::vec3 wide{2.3f, 2.85f, -14}, close{0.6f, 1.9f, -10.5f};

// The ball leaves the hand at 0.96 and reaches the ring at 2.26. What is left until 2.75 shows it
// falling through.
const Drill threePointer{.eye = wide,
                         .turn = 85,
                         .basket = 4.6f,
                         .clips = {{0, "jumper"}},
                         .throws = {{0.96f, 1.3f, Drill::Throw::Ring, 1.05f}},
                         .ends = 2.75f};
const Drill stepBack{.eye = wide,
                     .turn = 85,
                     .basket = 4.2f,
                     .clips = {{0, "stepback"}},
                     .throws = {{0.96f, 1.2f, Drill::Throw::Ring, 1}},
                     .ends = 2.65f};
const Drill hook{.eye = wide,
                 .turn = 85,
                 .basket = 3.4f,
                 .clips = {{0, "dribble_postup_02"}, {0.63f, "hook"}},
                 .throws = {{0.1f, 0.25f, Drill::Throw::Right}, {1.13f, 1, Drill::Throw::Ring, 1.2f}},
                 .ends = 2.6f};
const Drill freeThrow{.eye = wide,
                      .turn = 85,
                      .basket = 4.4f,
                      .clips = {{0, "free_throw"}},
                      .throws = {{0.24f, 0.3f, Drill::Throw::Right},
                                 {0.6f, 0.3f, Drill::Throw::Right},
                                 {1.7f, 1.2f, Drill::Throw::Ring, 1.05f}},
                      .ends = 3.3f};
const Drill dribbling{.eye = close,
                      .turn = 180,
                      .clips = {{0, "legthough_1"}, {1.8f, "crossover_r"}},
                      .throws = {{0.1f, 0.2f, Drill::Throw::Left},
                                 {0.55f, 0.2f, Drill::Throw::Right},
                                 {1, 0.2f, Drill::Throw::Left},
                                 {1.45f, 0.2f, Drill::Throw::Right},
                                 {1.83f, 0.2f, Drill::Throw::Left},
                                 {2.16f, 0.2f, Drill::Throw::Right}},
                      .ends = 2.9f};
// The leap lasts from 0.7 to 1.48. He then hangs at the ring until Down begins at 1.9, and the
// ball has to leave his hand within that time, at 1.7.
const Drill flight{
    .eye = wide,
    .turn = 85,
    .basket = 4.9f,
    .clips = {{0, "dribble_run_forward"}, {0.6f, "sky_dunk"}},
    .ways = {{0, 0.7f, Drill::Way::Ahead, 1.5f}, {0.7f, 0.78f, Drill::Way::Slam}, {1.9f, 0.4f, Drill::Way::Down}},
    .throws = {{0.1f, 0.3f, Drill::Throw::Right}, {1.7f, 0.08f, Drill::Throw::Ring}},
    .ends = 2.7f,
    .slam = &Character_Base::onehandDunkPosition};
const Drill powerDunk{
    .eye = wide,
    .turn = 85,
    .basket = 3.6f,
    .clips = {{0, "dribble_postup_02"}, {0.6f, "dunk_twohands"}},
    .ways = {{0, 0.6f, Drill::Way::Ahead, 0.8f}, {0.7f, 0.45f, Drill::Way::Slam}, {1.75f, 0.4f, Drill::Way::Down}},
    .throws = {{0.1f, 0.25f, Drill::Throw::Right}, {1.35f, 0.08f, Drill::Throw::Ring}},
    .ends = 2.6f,
    .slam = &Character_Base::twohandDunkPosition};
const Drill spinLayup{.eye = wide,
                      .turn = 85,
                      .basket = 4.6f,
                      .clips = {{0, "spin_rayup"}},
                      .ways = {{0, 1.05f, Drill::Way::Ahead, 2.4f}},
                      .throws = {{1.05f, 0.7f, Drill::Throw::Ring, 0.8f}},
                      .ends = 2.2f};
/// One pass behind his back and, when the ball has come back, one from the chest.
const Drill passes{.eye = {1.8f, 2.2f, -12},
                   .turn = 125,
                   .clips = {{0, "pass_onehands_behind"}, {1, "get_twohands"}, {1.7f, "pass_twohands"}},
                   .throws = {{0.2f, 0.5f, Drill::Throw::Away},
                              {0.75f, 0.45f, Drill::Throw::Right, 0.3f},
                              {1.9f, 0.5f, Drill::Throw::Away}},
                   .ends = 2.5f};
// The first throw takes the ball 7 units away almost at once, so that it can come flying at him
// from 0.5 on. It meets his right hand at 1.16, while he is in the air, and at 1.17 it is knocked
// away.
const Drill block{.eye = wide,
                  .turn = 100,
                  .clips = {{0, "stand_up_arm"}, {0.5f, "onehand_jump"}},
                  .ways = {{0.9f, 0.25f, Drill::Way::Up, 0.4f}, {1.2f, 0.25f, Drill::Way::Down}},
                  .throws = {{0, 0.01f, Drill::Throw::Away},
                             {0.5f, 0.66f, Drill::Throw::Right, 0.6f},
                             {1.17f, 0.4f, Drill::Throw::Away}},
                  .ends = 2};

// The order is that of the ratings: rating 1 gets the first entry. Begin clamps, so ratings above
// the length of the list get the last one.
const Drill* const drills[] = {&threePointer, &stepBack,  &hook,      &freeThrow, &dribbling,
                               &flight,       &powerDunk, &spinLayup, &passes,    &block};

glm::quat Turned(float degrees) { return glm::angleAxis(glm::radians(degrees), glm::vec3(0, 1, 0)); }

}  // namespace

// ---------------------------------------------------------------- Beginning and end

TrainingDrill& TrainingDrill::Of(PlayerFigure& figure) {
    Object* studio = figure.player->object().Parent();
    // A studio keeps its drill once it is built, and the figure is set anew at each call.
    auto* drill = studio->GetBelow<TrainingDrill>();
    if (!drill) drill = Scenes::Build("gym", "Drill", studio)->Get<TrainingDrill>();
    drill->figure = &figure;
    return *drill;
}

void TrainingDrill::Begin(int rating, std::function<void()> then) {
    // A drill that is still running is ended first, so that its callback is called and not
    // overwritten. Without one this does nothing.
    End();
    drill = drills[std::clamp(rating, 1, int(std::size(drills))) - 1];
    worked = std::move(then);
    now = 0;
    clips = throws = 0;
    Player& man = *figure->player;
    man.animator->fireEvents = false;  // the clips' events are meant for a match
    man.animator->real = true;
    man.animator->speed = pace;
    Object &body = man.object(), &eye = figure->camera->object();
    // The movements back from the last End may still be running and would pull against the new
    // ones. The sequence that hides the hoop belongs to the camera's object, so it has to go too.
    for (Object* moved : {&body, &eye}) Tween::KillOf(moved);
    body.SetPosition(glm::vec3(0));
    figure->Widen(true);
    PlayReal(TurnTo(&body, Turned(drill->turn), 0.2f));
    PlayReal(MoveTo(&eye, Eye(), 0.4f).With(Ease::InOut));
    hoop->SetPosition({drill->basket, 0, 0.6f * drill->basket});
    hoop->SetActive(drill->basket > 0);
    // Put into the right hand before it is shown, or it would appear for a moment where the last
    // drill left it.
    ball->SetWorldPosition(Hand(false));
    for (const auto& thing : {ball, mark}) thing->SetActive(true);
}

/// Where the camera stands. In a narrow picture it goes back, so that player and basket stay in view, and rises, so
/// that the floor stays at the bottom.
glm::vec3 TrainingDrill::Eye() const {
    constexpr float usual = 1.19f;  // times as wide as high
    const auto corners = figure->Get<Image>()->Corners();
    const glm::vec2 pixels = corners[2] - corners[0];
    // In a square picture this is 1.19 - 1 = 0.19 of the distance: an eye at z = -14 goes back by
    // 2.66. From 1.19 times as wide as high upwards it is 0.
    const float back = std::max(usual * pixels.y / pixels.x - 1, 0.f) * -drill->eye.z;
    return drill->eye + glm::vec3(0, back * std::tan(glm::radians(figure->camera->view / 2)), -back);
}

void TrainingDrill::End() {
    if (!drill) return;
    // Must come before the new movements, because it kills those of both objects. It also clears
    // drill, so the callback below can begin another one.
    StandBack();
    Object &body = figure->player->object(), &eye = figure->camera->object();
    PlayReal(MoveTo(&body, glm::vec3(0), 0.3f));
    PlayReal(TurnTo(&body, Turned(180), 0.3f));
    // The hoop and the wide picture stay until the camera is back. The component may be gone by
    // then, hence the check of self.
    Sequence()
        .Real()
        .Owner(&eye)
        .Then(MoveTo(&eye, figure->UsualEye(), 0.3f).With(Ease::InOut))
        .Call([self = Ref(this)] {
            if (!self) return;
            self->hoop->SetActive(false);
            self->figure->Widen(false);
        });
    std::exchange(worked, {})();
}

/// The drill is out of sight, and the next player to be shown here may be another one.
void TrainingDrill::Hidden() {
    if (!figure || !figure->player || !figure->player->animator) return;
    StandBack();
    figure->player->object().SetPosition(glm::vec3(0));
    figure->player->object().SetRotation(Turned(180));
    figure->Widen(false);
    // Also called when the drill was cut short, so the caller gets its answer in any case. After
    // End, worked is empty and nothing is called twice.
    if (const auto call = std::exchange(worked, {})) call();
}

// What End and Hidden have in common. Where man and camera go, and when the picture gets narrow
// again, is left to them.
void TrainingDrill::StandBack() {
    drill = nullptr;
    Player& man = *figure->player;
    man.animator->real = false;
    man.animator->speed = 1;
    for (Object* moved : {&man.object(), &figure->camera->object()}) Tween::KillOf(moved);
    for (const auto& thing : {ball, mark}) thing->SetActive(false);
}

// ---------------------------------------------------------------- Each frame

void TrainingDrill::LateFrame() {
    if (!drill) return;
    now += Clock::realDelta * pace;
    // A loop, so that a slow frame that passes several cues still triggers each of them in order.
    for (; clips < drill->clips.size() && now >= drill->clips[clips].at; clips++)
        figure->player->animator->SetTrigger(drill->clips[clips].clip);
    MoveMan();
    MoveBall();
    if (now >= drill->ends) End();
}

glm::vec3 TrainingDrill::Ring() const { return hoop->WorldPosition() + glm::vec3(0, ringHeight, 0); }

glm::vec3 TrainingDrill::Hand(bool left) const {
    const Character_Base& body = *figure->player->character;
    return (left ? body.leftHand : body.rightHand)->WorldPosition();
}

// The place is worked out from zero in each frame: a finished way counts in full, a coming one not
// at all. So no error adds up, whatever the frame rate.
void TrainingDrill::MoveMan() {
    Player& man = *figure->player;
    glm::vec3 place{0};
    for (const Drill::Way& way : drill->ways) {
        const float part = std::clamp((now - way.at) / way.lasts, 0.f, 1.f);
        glm::vec3 by{0};
        if (way.kind == Drill::Way::Ahead) by.x = way.far;
        if (way.kind == Drill::Way::Up) by.y = way.far;
        // Takes back whatever height the ways before it have reached, so that he lands at 0.
        if (way.kind == Drill::Way::Down) by.y = -place.y;
        // Brings the marked part of the body, not his feet, to the ring. The clip moves that part,
        // so the distance is measured again in each frame, less what the earlier ways have
        // covered.
        if (way.kind == Drill::Way::Slam) {
            const Ref<Object>& mark = man.character.Get()->*drill->slam;
            by = Ring() - object().WorldPosition() - (mark->WorldPosition() - man.object().WorldPosition()) - place;
        }
        // He rises fast and slows down, and falls the other way round: after half the time he has
        // 0.75 of the height going up, but only 0.25 of the way down behind him. Sideways he moves
        // evenly.
        place += by * glm::vec3(part, by.y > 0 ? part * (2 - part) : part * part, part);
    }
    man.object().SetPosition(place);
}

void TrainingDrill::MoveBall() {
    if (throws < drill->throws.size() && now >= drill->throws[throws].at) {
        // The new throw starts where the ball is now, so it doesn't jump even if the last one was
        // cut off.
        from = ball->WorldPosition();
        heard = false;
        throws++;
    }
    if (throws == 0) return ball->SetWorldPosition(Hand(false));

    const Drill::Throw& way = drill->throws[throws - 1];
    const float part = std::min((now - way.at) / way.lasts, 1.f);
    const bool toHand = way.to == way.Right || way.to == way.Left, bounces = toHand && way.bow == 0;
    // The hand is read in each frame. So the ball meets a moving hand and, as part stays at 1,
    // sticks to it until the next throw.
    const glm::vec3 to = toHand ? Hand(way.to == way.Left) : way.to == way.Ring ? Ring() : from + glm::vec3(7, 0.5f, 0);
    glm::vec3 place = glm::mix(from, to, part);
    // A parabola that is 0 at both ends and highest in the middle: a bow of 1.05 gives 4 * 1.05 *
    // 0.25 = 1.05.
    place.y += 4 * way.bow * part * (1 - part);
    const float floor = object().WorldPosition().y + onFloor;
    // Down to the floor in the first half, up to the hand in the second. From a height of 1.25 to
    // a floor at 0.25, a quarter of the way gives 0.75.
    if (bounces) place.y = glm::mix(part < 0.5f ? from.y : to.y, floor, 1 - std::abs(2 * part - 1));
    if (way.to == way.Ring && part == 1) {
        // Divided by pace to get real seconds, so the ball doesn't fall faster because the clips
        // do. After 0.25 s it is 1 + 0.5 = 1.5 below the ring.
        const float falls = (now - way.at - way.lasts) / pace;
        place.y = std::max(place.y - 4 * falls - 8 * falls * falls, floor);
    }
    ball->SetWorldPosition(place);

    // The moment of the sound comes once in a throw: halfway for a bounce, otherwise on arrival. A
    // ball that reaches a hand without a bounce, or flies away, makes none.
    if (heard || part < (bounces ? 0.5f : 1.f)) return;
    heard = true;
    if (bounces) GameSound::Play(Ball::bounce);
    if (way.to != way.Ring) return;
    GameSound::Play(drill->slam ? "rim_smash_001" : "shoot_clean_001");
    net->SetTrigger("Clean_Big");
    if (drill->slam) rim->Play("Rim_Ani_02");
}
