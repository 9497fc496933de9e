/*
 * Builds one posed player on creation; if `title` and `ball` are both set, each late frame also
 * places a spinning ball on his fingertip.
 */
#include "game/onboarding/TitlePlayer.h"

#include "engine/core/Loop.h"
#include "engine/world/Model.h"
#include "game/core/GameInfo.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/LivingFace.h"
#include "game/court_player/Player.h"

void TitlePlayer::Created() {
    man = object().Add<Player>();
    man->bNear = near;
    man->bFar = !near;
    man->InitMainPageCharacter(id, emblem, false, GameType::Regular);
    if (title) {
        man->animator->controller = "title-men";
        man->animator->real = true;
    }
    man->animator->Play(state);
    if (auto* face = object().GetBelow<LivingFace>()) face->smile = smile;
    if (!ball) return;
    // Hung on the hand, this ball needs no placing, so `spinning` stays empty and `LateFrame`
    // returns at once.
    if (!title) return man->character->rightHand->Add<Model>()->Show("arena/ball", "");
    spinning = Object::Create("Ball", &object());
    spinning->Add<Model>()->Show("arena/ball", "");
}

void TitlePlayer::LateFrame() {
    if (!spinning) return;
    constexpr float radius = 0.2f, turnsEvery = 0.45f;
    spinning->SetWorldPosition(man->character->rightHandEnd->WorldPosition() + glm::vec3(0, radius, 0));
    // At 1.0 s the remainder is 0.1, so 0.1 / 0.45 of a turn, or 80 degrees.
    const float turn = float(std::fmod(Clock::realNow, turnsEvery)) / turnsEvery * glm::two_pi<float>();
    // The spin applies first, then the lean; swapped, the ball's axis would circle instead of
    // keeping its tilt.
    spinning->SetWorldRotation(glm::angleAxis(0.22f, glm::vec3(0, 0, 1)) * glm::angleAxis(turn, glm::vec3(0, 1, 0)));
}
