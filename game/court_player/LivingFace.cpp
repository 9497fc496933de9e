#include "game/court_player/LivingFace.h"

#include "engine/animation/Animator.h"
#include "engine/core/Loop.h"

namespace {

/// How far the lids are shut. Two rhythms together look like none.
float Lids(double now) {
    constexpr double rhythms[] = {4.1, 6.7}, lasts = 0.16;
    double shut = 0;
    for (const double rhythm : rhythms) shut = std::max(shut, 1 - std::abs(2 * std::fmod(now, rhythm) / lasts - 1));
    return float(shut);
}

/// Whether that is one of these movements.
template <size_t Count>
bool Is(std::string_view state, const std::string_view (&names)[Count]) {
    return std::ranges::find(names, state) != std::end(names);
}
constexpr std::string_view joy[] = {"joy1", "joy2", "joy3", "Upgrade", "PickUp_Rare"},
                           content[] = {"ui_idle_2", "ui_idle_4"}, trouble[] = {"grief1", "grief", "Training"};

/// It changes at an even pace, so that the face is still once it is there.
void Approach(float& value, float goal) {
    constexpr float seconds = 0.25f;
    const float step = Clock::realDelta / seconds;
    value = std::clamp(goal, value - step, value + step);
}

}  // namespace

void LivingFace::Frame() {
    const std::string& state = body->State();
    Approach(glad, smile < 0 ? 0 : Is(state, joy) ? 1 : Is(state, content) ? std::max(smile, 0.5f) : smile);
    Approach(tense, Is(state, trouble) ? 1 : std::max(-smile, 0.f));
    Show("smile", glad * (1 - tense));
    Show("effort", tense);
    Show("blink", Lids(Clock::realNow + offset));
}

void LivingFace::Show(std::string_view shape, float weight) const {
    for (const Ref<Model>& part : parts) part->SetShape(shape, weight);
}
