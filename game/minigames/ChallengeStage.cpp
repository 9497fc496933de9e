#include "game/minigames/ChallengeStage.h"

#include "game/core/Chance.h"
#include "game/core/GameSound.h"
#include "game/minigames/StageRun.h"

namespace {

/// Where a ball goes that misses, and how near the swipe's target stands: thumbs aim worse from far away.
struct Zone {
    float factor, MissingballY, HoopTrigger;
} constexpr zones[] = {{10, 4.5f, -19}, {11, 4.8f, -18}, {16, 5.1f, -15}, {16, 5.1f, -15}, {20, 5.5f, -9}};
constexpr int leftBasket = -1;

ChallengeStage& Street() { return *Ref(Find<ChallengeStage>()); }

}  // namespace

void ChallengeStage::Created() { MiniPlayer->MiniGamePlayer(PlayerStat::Stat_3Point); }

void ChallengeStage::Frame() {
    glm::vec3 place = backBoardObject->Position();
    if (std::abs(place.z) >= widest) way = place.z > 0 ? -1 : 1;
    place.z = std::clamp(place.z + way * BackBoardMoveSpeed * StageRun::Passed(), -widest, widest);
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
    constexpr float nearest = 10;
    const float distance = std::abs(place.WorldPosition().x - backBoardObject->WorldPosition().x);
    aimLine->SetScale({1, 1, distance / nearest});
}

void ChallengeStage::WalkBackTo(int where, std::function<void()> there) {
    const glm::vec3 to = AppearSpawnPosition.at(size_t(where))->WorldPosition();
    MiniPlayer->SetTrigger("mini_dribble_walk_back");
    constexpr float walk = 0.8f;
    Sequence().Owner(this).Then(MoveTo(&MiniPlayer->object(), to, walk).With(Ease::Linear)).Call([=, this] {
        MiniPlayer->SetTrigger("mini_dribble_stand");
        StandAt(where);
        there();
    });
}

// ---------------------------------------------------------------- A ball

void ChallengeStage::TakeBall(bool purple) {
    ball = MiniPlayer->TakeNewBall(purple);
    MiniPlayer->SetTrigger("mini_dribble_stand");
}

/// How far from the middle of the board that way leads: 1 is its edge. Nothing when it leads past it.
std::optional<float> ChallengeStage::Aside(const glm::vec3& along) const {
    constexpr float sight = 30;
    const RayHit hit = CastRay(MiniPlayer->object().WorldPosition(), along, sight, "Hoop");
    if (!hit || hit.collider->tag != "Hoop") return {};
    const float halfWidth = HoopTrigger->Get<BoxCollider>()->size.z / 2;
    return std::abs(hit.point.z - HoopTrigger->WorldPosition().z) / halfWidth;
}

void ChallengeStage::Aim(const glm::vec3& along) {
    constexpr Colour bright{1, 1, 1, 1}, red{0.95f, 0.15f, 0.1f, 0.7f};
    const Colour colour = Aside(along) ? bright : red;
    for (const Ref<Billboard>& light : aimLights) light->colour = colour;
    aimLine->SetWorldRotation(glm::angleAxis(std::atan2(along.x, along.z), glm::vec3(0, 1, 0)));
    aimLine->SetActive(true);
}

/// Tells where a place on the board will be when a ball gets there: the board slides on, and perhaps back again.
glm::vec3 ChallengeStage::Lead(const glm::vec3& place) const {
    constexpr float flight = 0.65f;
    const float now = backBoardObject->Position().z;
    float then = now + way * BackBoardMoveSpeed * (MiniGameShooter::untilReleased + flight);
    if (std::abs(then) > widest) then = way * 2 * widest - then;
    return place + glm::vec3(0, 0, then - now);
}

void ChallengeStage::Shoot(const glm::vec3& along) {
    HideAim();
    if (!std::exchange(made, false)) inRow = 0;
    const bool far = zone >= 3;
    float down = MiniGameShooter::surelyDown;
    MiniGameShooter::Throw shot{.way = &BallWay::challengeHit, .ring = {}, .side = leftBasket, .seconds = 0.7f};
    if (const auto aside = Aside(along)) {
        // Half of the balls go for the middle of the ring, the others for one side of it. When the user has aimed at
        // the middle of the board, those roll in over the iron. They spring off when he has aimed near its edge, and
        // from afar a little sooner.
        const std::array places = {court->LeftHoop, court->LeftHoop, court->Pos1, court->Pos2};
        constexpr float leastAstray = 0.25f;
        const float sure = 0.5f - 0.1f * float(zone);
        const float astray = std::max(glm::smoothstep(sure, 1.f, *aside), leastAstray);
        const Ref<Object> place = RandomPick(places);
        shot.ring = Lead(glm::mix(court->LeftHoop->WorldPosition(), place->WorldPosition(), astray));
        if (place != court->LeftHoop)
            shot.arrived = [self = Ref(this)](const std::string&) {
                if (self) self->PlayRimAniSmall();
            };
        shot.higher = far ? 3 : 2, shot.highest = far ? 7 : 6;
        if (zone == 4) shot.seconds = 0.6f;
    } else {
        const auto& [distance, height, target] = zones[zone];
        const glm::vec3 from = MiniPlayer->object().WorldPosition();
        shot.way = &BallWay::challengeMiss;
        shot.ring = from + along * distance;
        shot.ring.y = height;
        shot.higher = 3, shot.highest = 10.5f, shot.seconds = 1;
        down = 1.6f;  // seconds; then there is nothing more to see
    }
    MiniPlayer->SetTrigger("jumper_ready");
    MiniPlayer->Shoot(shot, [this, down, flying = ball] {
        flying->object().Find("trail")->SetActive(true);
        if (thrown) thrown();
        Sequence().Real().Owner(this).Wait(down).Call([=, this] {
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
    made = true;
    inRow++;
    constexpr int hot = 3, brightest = 8;
    GameSound::Play(inRow < hot ? "crowd_applause" : "crowd_roar");
    court->fx_Swish->SetScale(1 + 0.15f * float(std::min(inRow, brightest)));
    court->fx_Swish->SetActive(false);
    court->fx_Swish->SetActive(true);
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
    GameSound::Play("crowd_ooh");
}

void MiniShootingTrigger::OnTriggerEnter(Ref<Collider> other) {
    if (const auto* ball = other->Get<Ball>()) Street().OnBallDown(*ball);
}
