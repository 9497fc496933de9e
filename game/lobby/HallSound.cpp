// The people in the hall: they murmur louder while a play goes on, chant, and keep quiet while somebody speaks to them.

#include "game/core/Chance.h"
#include "game/core/GameInfo.h"
#include "game/core/kuUtil.h"
#include "game/court_player/Player.h"
#include "game/lobby/GameSoundController.h"
#include "game/match/IngameInfo.h"
#include "game/match/PosetionManager.h"

namespace {

/// Where a few friends look on.
bool IsStreet(const PosetionManager* match) { return match && match->courtPickup && match->courtPickup->Active(); }

}  // namespace

void GameSoundController::BeginPlay() {
    playBegan = Clock::realNow;
    if (chant.IsPlaying()) {
        chantFade = Sequence()
                        .Then(VolumeTo(&chant, 0, 0.7f))
                        .Call([self = Ref(&chant)] {
                            if (self) self->Stop();
                        })
                        .Real();
        return;
    }
    const auto* match = Find<PosetionManager>();
    if (!match || IsStreet(match) || !ambience.IsPlaying() || Clock::realNow < chantAt || HoldsBreath()) return;
    chantAt = Clock::realNow + (match->IsThriller() ? kuUtil::Random(5, 9) : kuUtil::Random(25, 45));
    chant.clip = match->IsPlayerTurn() ? "sounds/crowd/crowd_chant_go.ogg" : "sounds/crowd/crowd_chant_defence.ogg";
    chant.volume = 0.7f;
    chantFade.Kill();
    chant.Play();
}

/// While one of the player's men is at the free throw line.
bool GameSoundController::HoldsBreath() const {
    constexpr double applause = 0.7;
    const auto* match = Find<PosetionManager>();
    return match && match->IsFreeThrow() && match->IsPlayerTurn() && Clock::realNow > answeredAt + applause;
}

void GameSoundController::Balance() {
    const auto approach = [](float& value, float wanted, float pace) {
        value += (wanted - value) * (1 - std::exp(-pace * Clock::realDelta));
    };
    const bool speaks = announcer.IsSpeaking(), hush = HoldsBreath();
    approach(room, speaks ? 0.22f : 1, speaks ? 14 : 3);
    for (SoundSource* source : {&bgmList[0], &bgmList[1], &startGame, &chant}) source->share = room;
    audioSource.share = std::sqrt(room);  // ball and shoes are part of what he tells of

    approach(crowd.share, hush ? 0.2f : speaks ? 0.28f : 1, speaks ? 9 : 3);

    constexpr float longest = 6;  // a play that takes longer has ended
    const float passed = float(Clock::realNow - playBegan);
    const auto* match = Find<PosetionManager>();
    const float mood = IsStreet(match)                ? 0.3f
                       : hush                         ? 0.25f
                       : match && match->IsThriller() ? 1.25f  // nobody sits down any more
                       : passed < longest             ? 0.6f + 0.15f * std::min(passed, 3.f)
                                                      : 1;
    approach(tension, mood, 3);
    ambience.share = std::sqrt(room) * tension;
}

/// Whoever stops or turns at full speed is heard.
void GameSoundController::Squeak() {
    const auto* match = Find<IngameInfo>();
    if (!match || !GameInfo::IsPlaying() || Clock::delta <= 0 || Player::InClutchTime()) return;
    constexpr float sharp = 7, jump = 60;  // a player who is put elsewhere doesn't run
    auto run = runs.begin();
    for (const PlayInfo* side : {&match->me, &match->other})
        for (const Ref<Player>& player : side->players) {
            if (!player || run == runs.end()) continue;
            const glm::vec3 place = player->object().WorldPosition(), speed = (place - run->place) / Clock::delta;
            const float change = glm::distance(speed, run->speed);
            if (change > sharp && change < jump && kuUtil::RandomResult_0_1(0.15f)) PlayEffect("sneaker_squeak");
            *run++ = {place, speed};
        }
}
