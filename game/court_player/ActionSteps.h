/// What each action does besides showing its clip, and when: plays are timed by this table. `tools/plays` and the clips
/// use the same moments.
#pragma once

#include "game/court_player/PlayerAction.h"

class Player;

struct ActionSteps {
    using Step = std::function<void(Player&, const PlayerAction&)>;

    static const ActionSteps& Of(PlayerActionTypes action);

    std::vector<Step> atOnce{};
    std::vector<std::pair<float, Step>> then{};  // so many seconds after it has begun
    float round = 0;                             // they are repeated after so many seconds, as long as the action lasts
    bool needsTarget = false;

    // The action whose clip it shows; its own when that is empty.
    std::string_view clip{};
    static constexpr std::string_view none = "none";        // the present clip goes on
    static constexpr std::string_view passing = "passing";  // and so does the present action
};
