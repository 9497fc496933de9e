/*
 * Moves the ball and settles what happens when it meets something. DunkShotManager scrolls the
 * course while physics moves the ball's body, so the things on the course measure with Way, whose
 * x falls below 0 once the ball has passed them. Contacts arrive at DunkShotBall::OnTriggerEnter,
 * which calls the thing's Interact; that reports coins or the end to the manager, whose GameOver
 * calls Burst back on the ball.
 */
#include "game/minigames/DunkShotActors.h"

#include "engine/core/Loop.h"
#include "engine/core/Touches.h"
#include "engine/core/Tween.h"
#include "game/core/GameSound.h"
#include "game/minigames/DunkShotManager.h"

namespace {

DunkShotManager& Run() { return *Ref(Find<DunkShotManager>()); }
/// The way from the ball to the thing.
glm::vec2 Way(const Object& thing) { return thing.WorldPosition() - Run().ball->object().WorldPosition(); }

}  // namespace

// ---------------------------------------------------------------- The ball

void DunkShotBall::Rise() {
    auto* body = Get<Body>();
    body->gravity = true;
    body->SetVelocity({0, upSpeed, 0});
    GameSound::Play("sport-basketball-bounce");
    // A tap may come in the middle of the last squeeze. Full size is restored and the old tween
    // ended, so that squeezes don't add up.
    basketBall->SetScale(size);
    Tween::KillOf(basketBall.Get());
    Play(PunchScale(basketBall.Get(), size * glm::vec3(-0.22f, 0.28f, 0), 0.3f, 6));
}

void DunkShotBall::Frame() {
    // FixedStep takes off each step's length again, so ahead is the time since the last step: 0.05
    // s of frames less two steps of 0.02 s leave 0.01 s.
    ahead += Clock::delta;
    ShowBetweenSteps();
    if (!Run().IsRunning()) return;
    const auto fingers = Touches::Now();
    if (!fingers.empty() && fingers.front().phase == Touch::Began && !StageRun::IsCovered()) Rise();
    const float behind = -Way(Run().BasketObject->object()).x;
    if (behind < 0) return;
    // The ball is past the basket's middle, so the floor turns from a trigger into solid ground.
    for (const Ref<Collider>& floor : detectBottom) floor->trigger = false;
    if (behind >= offsetX) Run().GameOver(true);
}

void DunkShotBall::FixedStep() { ahead -= Clock::fixedStep; }

/// Moves the ball's picture between two fixed steps, or it would tremble, since frames come at other times. Before the
/// start, the picture bounces in its place.
void DunkShotBall::ShowBetweenSteps() {
    if (Run().CurrentState == DunkShotManager::EDunkShotGameState::None) {
        constexpr double bounce = 0.7;  // seconds
        const float part = float(std::fmod(Clock::realNow, bounce) / bounce);
        // A parabola: 0 at both ends and 2.4 * 0.5 * 0.5 = 0.6 units high halfway.
        return basketBall->SetPosition({0, 2.4f * part * (1 - part), 0});
    }
    const float speed = Get<Body>()->Velocity().y;
    basketBall->SetPosition({0, speed * ahead, 0});
    constexpr float turns = 150;  // degrees in a real second, as if it rolled along the course
    if (Run().IsRunning())
        leather->SetRotation(glm::angleAxis(-glm::radians(turns) * Clock::realDelta, glm::vec3(0, 0, 1)) *
                             leather->Rotation());
}

void DunkShotBall::Burst() {
    GameSound::Play("get_basketball");
    Get<Body>()->gravity = false;
    constexpr float lowest = 0.6f;  // so that the floor doesn't swallow the burst
    glm::vec3 place = object().WorldPosition();
    place.y = std::max(place.y, lowest);
    object().SetWorldPosition(place);
    Get<Body>()->SetVelocity(glm::vec3(0));
    basketBall->SetActive(false);
    particle->SetActive(true);
}

void DunkShotBall::OnTriggerEnter(Ref<Collider> other) {
    if (!Run().IsRunning()) return;
    const bool fromAbove = object().WorldPosition().y >= other->object().WorldPosition().y;
    if (other->tag == "DunkShotEnter" && fromAbove) {
        Get<Body>()->gravity = false;
        Get<Body>()->SetVelocity(glm::vec3(0));
        Get<Collider>()->SetEnabled(false);
        Run().BasketObject->Interact();
    }
    if (auto* thing = other->Get<IDunkShotInteract>()) thing->Interact();
}

// ---------------------------------------------------------------- What it may touch

void DunkShotGold::Interact() {
    Get<Collider>()->SetEnabled(false);
    goldBar->SetActive(false);
    Run().row.Take(*particle);
    Run().GetCoin(1);
}

void DunkShotGold::Frame() {
    constexpr float gone = -1;
    // Gold still shown more than one unit behind the ball was missed. It breaks the row once, as
    // the component then switches itself off.
    if (Run().IsRunning() && goldBar->OwnActive() && Way(object()).x < gone) {
        Run().row.Miss();
        SetEnabled(false);
    }
}

void DunkShotObstacle::Interact() {
    Get<Collider>()->SetEnabled(false);
    Run().GameOver(false);
}

/// Once the obstacle is behind the ball, checks how close they were.
void DunkShotObstacle::Frame() {
    if (passed || !Run().IsRunning() || Way(object()).x > 0) return;
    passed = true;
    constexpr float close = 0.35f;
    const auto& box = *Get<BoxCollider>();
    const auto& ball = *Run().ball->Get<SphereCollider>();
    // The gap between the ball's edge and the box: centres 1.5 apart, a box 2 high and a radius of
    // 0.25 leave 1.5 - 1 - 0.25 = 0.25, which is close.
    if (std::abs(Way(object()).y + box.centre.y) - box.size.y / 2 - ball.radius < close) Run().NearMiss();
}

void DunkShotDetect::Interact() {
    Get<Collider>()->SetEnabled(false);
    Run().GameOver(false);
}

void DunkshotRim::Interact() {
    GameSound::Play("hit-explosion-fireworks2");
    particle->SetActive(true);
    // Added before GameOver, which works out the stars from Coin.
    Run().GetCoin(goldAdd);
    Run().GameOver(true);
}
