/*
 * Links what happens on the lane to the DribbleChallengeManager, which holds the state of the run.
 * The runner's trigger calls Interact on what he touches, and each thing then tells the manager
 * what follows: a fall, gold or the shot. Things also watch in Frame whether he has passed them,
 * which yields near misses, missed gold and a hoop that can't be skipped. Nearly all of this waits
 * for IsRunning, so it stops once the run has ended.
 */
#include "game/minigames/DribbleChallengeActors.h"

#include "engine/core/Loop.h"
#include "engine/core/Touches.h"
#include "game/core/Chance.h"
#include "game/core/Rewards.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/minigames/DribbleChallengeManager.h"

namespace {

DribbleChallengeManager& Run() { return *Ref(Find<DribbleChallengeManager>()); }

/// Returns once how far beside the runner a thing was, when he has passed it.
std::optional<float> PassedAside(const Object& thing, bool& passed) {
    // The runner stays in place and the course moves towards lower z, so a positive z means that
    // the thing is still ahead.
    const glm::vec3 way = thing.WorldPosition() - Run().player->object().WorldPosition();
    if (passed || way.z > 0) return {};
    passed = true;
    return way.x;
}

}  // namespace

// ---------------------------------------------------------------- The runner

void DribbleChallengePlayer::Frame() {
    float moved = 0;
    if (const auto fingers = Touches::Now(); !fingers.empty()) {
        const Touch& touch = fingers.front();
        if (touch.phase == Touch::Began) {
            // A touch that begins on something covering the run doesn't steer, even if the finger
            // then slides off it.
            isTouch = !StageRun::IsCovered();
        } else if (isTouch && Run().IsRunning()) {  // a quick swipe may end in the frame in which it moves
            glm::vec3 place = object().WorldPosition();
            const float from = place.x, way = touch.place.x - lastTouchPos.x;
            // A quarter of the screen is 4.5 units. From 294 that would lead to 298.5, so he stops
            // at 297 and `moved` is 3, the way he really went.
            place.x = std::clamp(from + swipeSpeed * way / Camera::Screen().x, left, right);
            object().SetWorldPosition(place);
            moved = place.x - from;
        }
        if (touch.phase == Touch::Ended) isTouch = false;
        lastTouchPos = touch.place;
    }
    // Called without a finger too, so that he straightens up again. The test avoids dividing by
    // zero while the clock stands.
    if (Clock::realDelta > 0) Lean(moved / Clock::realDelta);
}

/// The runner leans into the bend and looks where he goes.
void DribbleChallengePlayer::Lean(float speed) {
    constexpr float most = 24, degrees = 1.6f, pace = 12;
    // The full 24 degrees are reached at 15 units a second. The exponential makes the pace
    // independent of the frame rate: at 60 frames a second, each closes about 18 percent of the
    // gap.
    lean += (std::clamp(speed * degrees, -most, most) - lean) * (1 - std::exp(-pace * Clock::realDelta));
    Object& body = Get<Player>()->character->object();
    body.SetRotation(glm::quat(glm::radians(glm::vec3(0, lean, -lean))));
}

void DribbleChallengePlayer::OnTriggerEnter(Ref<Collider> other) {
    if (auto* thing = other->Get<IDunkShotInteract>(); thing && Run().IsRunning()) thing->Interact();
}

// ---------------------------------------------------------------- In his way

void DribbleChallengeDefender::Shown() {
    if (currentState == Move) side = kuUtil::RandomResult_0_1(0.5f) ? 1 : -1;
}

/// The defender moves to one side, to the other and back, until he falls.
void DribbleChallengeDefender::Sweep() {
    if (currentState != Move || !Get<Collider>()->Enabled()) return;
    swept += StageRun::Passed() / duration;
    // A triangle wave: for `swept` at 0, 1, 2, 3 and 4 it gives 0, 1, 0, -1 and 0. With a duration
    // of 2, a full round takes 8 seconds.
    const float part = 1 - std::abs(std::fmod(swept + 1, 4.f) - 2);
    object().SetPosition({side * part * moveDistance, 0, 0});
}

void DribbleChallengeDefender::Frame() {
    Sweep();
    if (!Run().IsRunning()) return;
    // A defender who was run into makes no near miss, because Fall has ended the running by then.
    const auto aside = PassedAside(object(), passed);
    constexpr float close = 2.1f;
    if (!aside || std::abs(*aside) > close) return;
    const float side = *aside < 0 ? -1 : 1;
    Run().NearMiss(-side);
    constexpr float sways = 24;  // degrees
    Play(TurnBy(defenderModel.Get(), {0, 0, -side * sways}, 0.25f));
}

void DribbleChallengeDefender::Interact() {
    // Keeps him from being hit twice, and also stops Sweep, which tests this collider.
    Get<Collider>()->SetEnabled(false);
    constexpr float falls = 75;  // degrees, before he is gone
    sequence = Sequence()
                   .Then(TurnBy(defenderModel.Get(), {falls, 0, 0}, 0.22f).With(Ease::Out))
                   .Call([model = defenderModel] {
                       if (model) model->SetActive(false);
                   })
                   .Real();
    particle->SetActive(true);
    Run().Fall();
}

void DribbleChallengeGold::Frame() {
    if (Run().IsRunning() && PassedAside(object(), passed)) Run().row.Miss();
}

void DribbleChallengeGold::Interact() {
    Get<Collider>()->SetEnabled(false);
    // Otherwise Frame would count this bar as missed once he is past it, and break the row.
    passed = true;
    goldBarModel->SetActive(false);
    Run().row.Take(*particle);
    const glm::vec3 from = Camera::Main()->ToScreen(object().WorldPosition());
    const Ref<Image>& counter = Find<DribbleChallengeUI>()->topScoreImg;
    Rewards::Fly(counter->PictureName(), from, counter->object(), 1, [run = Ref(&Run())](bool) {
        if (run) run->GetCoin(1);
    });
}

// ---------------------------------------------------------------- The hoop

/// On a slow device one frame may carry the runner past it.
void DribbleChallengeHoop::Frame() {
    // After a normal touch AutoMoveEvent has already ended the running, so this doesn't start the
    // shot a second time.
    if (Run().IsRunning() && PassedAside(object(), passed)) Interact();
}

void DribbleChallengeHoop::Interact() {
    Get<Collider>()->SetEnabled(false);
    Run().AutoMoveEvent(targetPos);
}

void DribbleChallengeNet::OnTriggerEnter(Ref<Collider> other) {
    if (!other->Get<Ball>()) return;
    Get<Collider>()->SetEnabled(false);
    Run().Win();
}

void DribbleChallengeDetect::OnTriggerEnter(Ref<Collider> other) { Run().Retire(other->object()); }
