/*
 * Keeps a plain pointer to the play in use and answers questions about it from its lists, `side`
 * and ball. Use sets the pointer; without one, Get falls back to a shared default play.
 */
#include "game/court_player/CourtPlay.h"

#include "engine/core/Loop.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Character_Base.h"
#include "game/court_player/Player.h"

namespace {
CourtPlay* used = nullptr;
}

CourtPlay& CourtPlay::Get() {
    static CourtPlay none;
    return used ? *used : none;
}

void CourtPlay::Use() { used = this; }

CourtPlay::~CourtPlay() {
    // A play that has already been replaced must not unset its successor.
    if (used == this) used = nullptr;
}

bool CourtPlay::Attacks(const Player& man) const { return std::ranges::count(offense, &man, &Ref<Player>::Get) > 0; }

bool CourtPlay::IsDefenceBack(const Player& man) const {
    const auto isBack = [this](const Ref<Player>& one) {
        return one->character && float(side) * one->character->object().WorldPosition().x > 0;
    };
    // Doubling avoids rounding: of five defenders three must be back, since 6 > 5 but 4 is not.
    // With no defenders it is false.
    return Attacks(man) && 2 * std::ranges::count_if(defense, isBack) > std::ssize(defense);
}

Player* CourtPlay::FindBallPlayer() const {
    const auto holder = std::ranges::find_if(offense, [](const auto& man) { return bool(man->ball); });
    return holder == offense.end() ? nullptr : holder->Get();
}

Player* CourtPlay::Holder() const { return ball ? BallHandling::HolderOf(*ball) : nullptr; }

glm::vec3 CourtPlay::WillBe(const Player& man, double when) const {
    // Extrapolates in a straight line: at a pace of 4 along x, half a second ahead adds 2.
    return man.character->object().WorldPosition() + man.body.Pace() * float(when - Clock::now);
}
