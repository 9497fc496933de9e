/*
 * Drives the dribble run from laying the course to its result. While CurrentState is GameStart,
 * Frame scrolls this object with the course below it past the runner. The run then ends in one of
 * two ways: Fall empties the gold and leads to GameOver, while AutoMoveEvent stops the scrolling,
 * moves runner and camera to the spot and goes on through Shoot and Win to GameOver. The timed
 * steps hang on run.Moves().
 */
#include "game/minigames/DribbleChallengeManager.h"

#include "engine/core/Loop.h"
#include "game/core/GameSound.h"
#include "game/court_player/Ball.h"
#include "game/records/Minigame.h"

using State = DribbleChallengeManager::EDribbleChallengeState;

namespace {

const auto& Stage() { return VX::Data::MinigameRenewal.stageInfoDribble; }

}  // namespace

// ---------------------------------------------------------------- Before the start

void DribbleChallengeManager::Created() {
    player->object().SetWorldPosition(spawnPos);
    player->MiniGamePlayer(PlayerStat::Stat_Dribble);
    player->TakeBall(Ball::Make(&object()));
    player->SetTrigger("minidribble_stand");
}

void DribbleChallengeManager::Started() {
    run.Begin(Find<DribbleChallengeUI>()->popupMiniGameEnd, Stage(), [] { Scenes::Unload("DribbleChallenge"); });
    // The stage's speed is a percentage: 120 turns 24 units a second into 28.8.
    objectMoveSpeed *= float(Stage().speed) / 100;
    BuildCourse();
}

/// One piece a frame, while the player still reads what to do.
Routine DribbleChallengeManager::BuildCourse() {
    float begin = 0, end = 0;
    for (const auto& piece : SelectPieces("run-pieces", Stage())) {
        const Assembly assembly;
        Object* laid = piece->Build(&object());
        laid->SetPosition(offsetAdd + glm::vec3(0, 0, begin));
        for (Object* thing : laid->Children()) {
            // Things start asleep; WakeObjects switches them on as they come near.
            thing->SetActive(false);
            allSpawnedObjects.push_back(thing);
            end = std::max(end, laid->Position().z + thing->Position().z);
        }
        // Takes back half of the offset that the next piece adds again. If the farthest thing lies
        // at 140, begin is 120 and the next piece starts at 160, which leaves 20 between them.
        begin = end - offsetAdd.z / 2;
        co_await NextFrame{};
    }
    hoopObject->SetPosition(hoopOffsetPos + glm::vec3(0, 0, end));
    hoopObject->SetActive(true);
    // Goes on after the course is laid, and looks at once the first time. Things farther off than
    // the limit wait for a later look.
    for (;; co_await Seconds(0.3f)) WakeObjects();
}

void DribbleChallengeManager::WakeObjects() {
    constexpr float inTime = 5;  // before the next look
    const glm::vec3 here = player->object().WorldPosition();
    for (const Ref<Object>& thing : allSpawnedObjects)
        if (!thing->OwnActive() && glm::distance(thing->WorldPosition(), here) < activationDistance + inTime)
            thing->SetActive(true);
}

void DribbleChallengeManager::Retire(Object& thing) {
    // The collider may sit on a part of the thing, so this climbs to the ancestor that is in the
    // list. Erasing it there matters: WakeObjects would otherwise switch it on again. Where no
    // ancestor is listed, nothing happens.
    for (Object* at = &thing; at; at = at->Parent())
        if (std::erase(allSpawnedObjects, at)) return at->SetActive(false);
}

// ---------------------------------------------------------------- Running

void DribbleChallengeManager::StartRun() {
    CurrentState = State::GameStart;
    player->SetTrigger("minidribble_runforward");
    GameSound::Play("sport-whistle1");
    constexpr float wider = 5;  // the faster, the wider one sees
    run.Moves().Real().Then(AnimateBy(
        eye.Get(), [this] { return eye->view; }, [this](float view) { eye->view = view; }, wider, 0.7f));
}

void DribbleChallengeManager::Frame() {
    if (IsRunning()) Scroll(objectMoveSpeed * StageRun::Passed());
}

void DribbleChallengeManager::Scroll(float way) {
    object().SetPosition(object().Position() - glm::vec3(0, 0, way));
    const float run = spawnPos.z - object().Position().z;
    // Waits until the runner has left a whole stretch behind, counted from spawnPos.
    if (run < float(stretchesPassed + 1) * stretchLength) return;
    Object& passed = *stretches[stretchesPassed++ % stretches.size()];
    // Puts the stretch just passed in front of all the others. With two of them it jumps 795.378
    // units, and the counter's remainder picks the other one next time. The list must not be
    // empty.
    passed.SetPosition(passed.Position() + glm::vec3(0, 0, float(stretches.size()) * stretchLength));
}

/// The camera goes along with him a little, so that he is seen at the lane's edges as well.
void DribbleChallengeManager::LateFrame() {
    constexpr float share = 0.4f, pace = 9;
    // At the lane's edge, 3 units from the middle, the camera aims for 1.2 units. Only x is
    // written back, so the way forward in AutoMoveEvent is left alone.
    const float to = spawnPos.x + (player->object().WorldPosition().x - spawnPos.x) * share;
    glm::vec3 place = cameraObject->Position();
    place.x += (to - place.x) * (1 - std::exp(-pace * Clock::realDelta));
    cameraObject->SetPosition(place);
}

void DribbleChallengeManager::GetCoin(int amount) {
    CurrentCoin += amount;
    Find<DribbleChallengeUI>()->UpdateCoinCount(CurrentCoin);
}

void DribbleChallengeManager::NearMiss(float side) {
    GameSound::Play("sport-golf-swing-whoosh");
    run.Moves().Real().Then(PunchPosition(&eye->object(), {side * 0.35f, 0, 0}, 0.3f, 4));
}

void DribbleChallengeManager::Shake(float by) {
    run.Moves().Real().Then(PunchPosition(&eye->object(), {by, by, 0}, 0.45f, 12));
}

// ---------------------------------------------------------------- Its end

void DribbleChallengeManager::Fall() {
    // Comes first, since it stops scrolling, steering and further touches at once.
    CurrentState = State::GameOver;
    GetCoin(-CurrentCoin);  // a fall costs all gold
    player->SetTrigger("down_back");
    player->DropBall({0, 4, 7});
    GameSound::Play("rim_smash_001");
    GameSound::Play("crowd_groan");
    Shake(0.5f);
    run.Moves().Real().Wait(1).Call([this] { GameOver(); });
}

void DribbleChallengeManager::AutoMoveEvent(const Ref<Object>& targetPos) {
    // The course stands still from here on, so the runner and the camera themselves have to cover
    // the rest of the way.
    CurrentState = State::GameEvent;
    const float to = targetPos->WorldPosition().z;
    Object &man = player->object(), &camera = *cameraObject;
    run.Moves()
        .Then(MoveBy(&man, {0, 0, to - man.Position().z}, moveDuration))
        .With(MoveBy(&camera, {0, 0, to - eventCameraDistance - camera.Position().z}, moveDuration))
        .With(player->PaceTo(0.5f, moveDuration))
        .Call([this] { Shoot(); });
}

void DribbleChallengeManager::Shoot() {
    const glm::vec3 ring = rim->WorldPosition();
    // Only the sound and the net's movement; the win comes from the volume in the net or from the
    // timer below.
    const auto arrived = [self = Ref(this)](const std::string& net) {
        if (!self) return;
        GameSound::Play("shoot_clean_001");
        self->cortAnimator->SetTrigger(net);
    };
    player->Face(ring);
    player->SetTrigger("jumper_ready");
    player->Shoot({.way = BallWay::Find(ShotSuccessType::CleanShot), .ring = ring, .arrived = arrived}, {});
    // Wins even if the ball never touches the net's volume, so whoever reaches the hoop completes
    // the run.
    constexpr float untilSurelyThrough = 3.6f;
    run.Moves().Real().Wait(untilSurelyThrough).Call([this] { Win(); });
}

void DribbleChallengeManager::Win() {
    // The net and the timer may both call this; only the first call cheers and schedules the end.
    if (std::exchange(IsWin, true)) return;
    GameSound::Play("crowd_roar");
    cheer->SetActive(true);
    player->SetTrigger("fist");
    run.Moves().Real().Wait(1.5f).Call([this] { GameOver(); });
}

void DribbleChallengeManager::GameOver() {
    CurrentState = State::GameOver;
    // The gold is turned into a result only after a win; without one it is 0, whatever CurrentCoin
    // holds.
    run.End(IsWin ? run.aims.Reached(CurrentCoin) : 0, CurrentCoin);
}
