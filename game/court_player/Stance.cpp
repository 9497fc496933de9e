#include "game/court_player/Stance.h"

#include "engine/core/Loop.h"
#include "game/court_player/CourtPlay.h"
#include "game/court_player/Player.h"
#include "game/court_player/PlayInfo.h"

namespace {

// A side has five men, so each list has at least five stances.
using Stances = std::vector<std::string>;
const Stances lively{"easy", "folded", "stand_swing_arm", "wipe", "hips", "breathe"},
    gloomy{"breathe", "hips", "hands_on_head", "wipe", "easy", "folded"};

bool IsTaken(const Player& man, const std::string& stance) {
    return std::ranges::any_of(man.playInfo->players, [&](const Ref<Player>& other) {
        return other != &man && other->object().Active() && other->animator->State() == stance;
    });
}

/// He is tired, or his side is behind.
bool IsGloomy(const Player& man) {
    constexpr float weary = 0.5f;
    const auto leads = [&](const PlayInfo* team) { return team && team->point > man.playInfo->point; };
    return man.condition.StaminaRatio() < weary || std::ranges::any_of(CourtPlay::Get().teams, leads);
}

}  // namespace

const std::string& Stance::Next(const Player& man) {
    constexpr double changes = 5;  // seconds, so that he doesn't go through the list in its order
    const Stances& all = IsGloomy(man) ? gloomy : lively;
    const size_t first = size_t(man.index) + size_t(Clock::now / changes);
    for (size_t n = 0; n < all.size(); n++)
        if (const std::string& next = all[(first + n) % all.size()];
            next != man.animator->State() && !IsTaken(man, next))
            return next;
    return all[first % all.size()];
}

bool Stance::IsFine(const Player& man) {
    constexpr float rounds = 1.4f;  // of his clip, in which he may have begun anywhere
    const Clip& clip = *man.animator->Playing();
    const bool isOver = man.animator->Progress() >= rounds;
    return !clip.loop || (clip.stride == 0 && !isOver && !IsTaken(man, man.animator->State()));
}
