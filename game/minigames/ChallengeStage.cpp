#include "game/minigames/ChallengeStage.h"

#include "engine/core/Loop.h"
#include "game/core/Chance.h"
#include "game/core/GameSound.h"

namespace {

/// Where a ball goes that misses, and how near the swipe's target stands: thumbs aim worse from far away.
struct Zone {
    float factor, MissingballY, HoopTrigger;
} constexpr zones[] = {{10, 4.5f, -19}, {11, 4.8f, -18}, {16, 5.1f, -15}, {16, 5.1f, -15}, {20, 5.5f, -9}};
constexpr int leftBasket = -1;
constexpr float untilReleased = 0.62f;

ChallengeStage& Street() { return *Ref(Find<ChallengeStage>()); }

}  // namespace

void ChallengeStage::Created() { MiniPlayer->MiniGamePlayer(); }

void ChallengeStage::Frame() {
    glm::vec3 place = backBoardObject->Position();
    if (std::abs(place.z) >= widest) way = place.z > 0 ? -1 : 1;
    place.z = std::clamp(place.z + way * BackBoardMoveSpeed * Clock::realDelta, -widest, widest);
    backBoardObject->SetPosition(place);
}

// ---------------------------------------------------------------- From spot to spot

void ChallengeStage::StandAt(int where) {
    zone = where;
    const Object& place = *AppearSpawnPosition.at(size_t(zone));
    MiniPlayer->object().SetWorldPosition(place.WorldPosition());
    glm::vec3 target = HoopTrigger->WorldPosition();
    target.x = zones[zone].HoopTrigger;
    HoopTrigger->SetWorldPosition(target);
}

void ChallengeStage::WalkBackTo(int where, std::function<void()> there) {
    const glm::vec3 to = AppearSpawnPosition.at(size_t(where))->WorldPosition();
    MiniPlayer->SetTrigger("mini_dribble_walk_back");
    constexpr float walk = 0.8f;
    Sequence().Owner(this).Then(MoveTo(&MiniPlayer->object(), to, walk).With(Ease::Linear)).Call([=, this] {
        StandAt(where);
        there();
    });
}

// ---------------------------------------------------------------- A ball

void ChallengeStage::TakeBall(bool purple) {
    ball = MiniPlayer->TakeNewBall(purple);
    MiniPlayer->SetTrigger("mini_dribble_stand");
}

/// Where it will be when a ball gets there: the board slides on.
glm::vec3 ChallengeStage::Lead(const Object& place) const {
    constexpr float flight = 0.6f;
    const float slides = way * BackBoardMoveSpeed * (untilReleased + flight);
    return place.WorldPosition() + glm::vec3(0, 0, slides);
}

void ChallengeStage::Shoot(const glm::vec3& along) {
    constexpr float sight = 30;
    const glm::vec3 from = MiniPlayer->object().WorldPosition();
    const RayHit hit = CastRay(from, along, sight, "Hoop");
    const bool far = zone >= 3;
    MiniGameShooter::Throw shot{.way = &BallWay::challengeHit, .ring = {}, .side = leftBasket, .seconds = 0.7f};
    if (hit && hit.collider->tag == "Hoop") {
        const std::array places = {court->LeftHoop, court->LeftHoop, court->Pos1, court->Pos2};
        shot.ring = Lead(*RandomPick(places));
        shot.higher = far ? 3 : 2, shot.highest = far ? 7 : 6;
        if (zone == 4) shot.seconds = 0.6f;
    } else {
        const auto& [distance, height, target] = zones[zone];
        shot.way = &BallWay::challengeMiss;
        shot.ring = from + along * distance;
        shot.ring.y = height;
        shot.higher = 3, shot.highest = 10.5f, shot.seconds = 1;
    }
    MiniPlayer->SetTrigger("jumper_ready");
    MiniPlayer->Shoot(shot, [this, flying = ball] {
        flying->object().Find("trail")->SetActive(true);
        Sequence().Real().Owner(this).Wait(MiniGameShooter::surelyDown).Call([=, this] {
            if (flying) OnBallDown(*flying);
        });
    });
}

void ChallengeStage::OnBallDown(const Ball& which) {
    if (ball != &which) return;
    ball->object().Find("trail")->SetActive(false);
    ball = nullptr;
    if (arrived) arrived();
}

void ChallengeStage::OnGoal(const Ball& which) {
    court->PlayNetAni(leftBasket, "Clean_Big");
    GameSound::Play("shoot_clean_001");
    if (scored) scored(which.object().name == "PurpleBall");
}

void ChallengeStage::PlayRimAniSmall() const {
    court->PlayRimAni(leftBasket, "Rim_Ani_01");
    GameSound::Play("rim_smash_001");
}

// ---------------------------------------------------------------- Around the board

void MiniShootingGoalTrigger::OnTriggerExit(Ref<Collider> other) {
    if (const auto* ball = other->Get<Ball>()) Street().OnGoal(*ball);
}

void MiniShootingHoopSide::OnTriggerEnter(Ref<Collider> other) {
    const auto* ball = other->Get<Ball>();
    if (!ball) return;
    ball->rb->SetSpin(glm::vec3(0));
    ball->rb->SetVelocity({0, 5, 5 * side});
    Street().PlayRimAniSmall();
    GameSound::Play("crowd_ooh");
}

void MiniShootingTrigger::OnTriggerEnter(Ref<Collider> other) {
    if (const auto* ball = other->Get<Ball>()) Street().OnBallDown(*ball);
}
