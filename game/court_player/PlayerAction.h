/// What players do in a play: a script for each is a list of actions, one after the other.
///
/// The name of an action is also that of the clip that shows it. Plays hold the numbers.
#pragma once

#include <glm/vec3.hpp>

#include "engine/Common.h"

enum class PlayerActionTypes : int32_t {
    Posetion_End = -1,  // the play is over; its duration is the pause before the next one

    ____IDLE____ = 0,
    stand,
    stand_low,
    stand_turn,
    stand_swing_arm,
    stand_up_arm,
    angry,
    ui_idle,
    lookhoop,
    lookback,
    dropball,
    lookball,
    looktarget,
    pivot,
    pivot_back,

    ____DEFENSE____ = 100,
    trying_steal,
    position_01,
    position_02,
    rebound_01,
    rebound_02,

    ____SHOOT____ = 200,
    jumper,
    fadeaway_l,
    fadeaway_r,
    stepback,
    stepback_side_l,
    stepback_side_r,
    paintzone,
    hook,
    layup,
    layup_reverse,
    layup_double,
    floater,
    free_throw,
    hook_r,
    contact_shoot,
    shoot_fake,
    midrange_higher,
    layup_scoop,
    up_under,
    spin_rayup,
    tipin_shoot,
    tipin_shoot2,
    tipin_shoot3,
    jumper_fail,
    layup_fail,
    spin_rayup_l,

    ____DUNK____ = 250,
    dunk_twohands,
    dunk_twohands_super,
    dunk_twohands_hang,
    dunk_onehand,
    dunk_onehand_super,
    dunk_onehand_hang,
    dunk_backhands,
    dunk_backhands_super,
    dunk_backhands_hang,
    dunk_windmil,
    dunk_windmil_super,
    dunk_double,
    dunk_spin,
    dunk_spin_super,
    dunk_alley_oop,
    dunk_alley_oop_miss_ball,
    sky_dunk,
    t_hawk_dunk,
    twohand_dunk_hang2,

    ____GET_PASS____ = 300,
    get_twohands,
    get_onehand,
    get_twohands_jump,
    get_onehand_jump,

    ____JUMP____ = 400,
    twohands_jump,
    onehand_jump,
    onehand_jump_foward,
    onehand_jump_move,
    onehand_jump_moveforwarding,

    ____PASS____ = 500,
    pass_twohands,
    pass_onehands,
    pass_twohands_up,
    pass_onehands_up,
    pass_onehands_behind,
    pass_onehands_jump,
    handoff,
    pass_onehands_behind_left,
    handoff_stay,
    pass_twohands_bound,
    pass_twohands_roll,
    pass_twohands_miss,
    pass_onehands_miss,
    pass_onehands_jump_miss,
    pass_twohands_up_miss,
    pass_twohands_up_fake,
    pass_twohands_fake,
    pass_layup_pass,

    ____MOVE____ = 600,
    walk_forward,
    run_forward,
    walk_side_l,
    walk_side_r,
    walk_back,
    slowturn_01,
    slowturn_02,
    jogging_01,
    jogging_02,

    ____SCREEN____ = 700,
    cross_arm,
    hit_01,
    hit_02,

    ____BOXOUT____ = 800,
    stand_against,

    ____DRIBBLE____ = 900,
    dribble_stand,
    dribble_walk_forward,
    dribble_run_forward,
    dribble_walk_back,
    dribble_postup_01,
    dribble_postup_02,
    euro_l,
    euro_r,
    spinmove_l,
    spinmove_r,
    crossover_l,
    crossover_r,
    legthough_1,
    dribble_postup_pushback,
    dribble_stepback,
    dribble_stepback_punch,
    postup_pivot,
    stop_cross_over,

    ____DOWN____ = 1000,
    down_back,
    down_back_Up,
    down_forward,
    down_forwardfar,
    down_forward_Up,
    down_side_l,
    down_Side_L_Up,
    down_side_r,
    down_Side_R_Up,

    ____ACTION____ = 10000,
    Steal,
    Foul,
    Foul_Back_Forward,
    Foul_Forward_Back,
    Foul_Back_Back,
    Foul_Forward_Forward,
    StealShot,
    Violation,
    Missed,

    ____SIGNATURE____ = 11000,
    BackboardAndDunk
};

/// Where an action leads: a place as the play is written, and the man of the play who begins there, if there is one.
struct ActionTarget {
    glm::vec3 place{0};  // CourtPlay::Place tells where that is on the court
    int man = 0;         // 1 to 5 for the attackers, -1 to -5 for the defenders, 0 for a mere place
};

struct PlayerAction {
    PlayerActionTypes action = PlayerActionTypes::stand;
    float duration = 0;  // seconds until the player's next action; most moves and looks last as long
    std::optional<ActionTarget> target;
};

/// Returns "" for a number that is no action.
std::string_view NameOf(PlayerActionTypes action);
/// Returns none for a name that is no action.
std::optional<PlayerActionTypes> ActionNamed(std::string_view name);

constexpr bool IsDunk(PlayerActionTypes action) {
    using enum PlayerActionTypes;
    return (action > ____DUNK____ && action < ____GET_PASS____) || action == BackboardAndDunk;
}

/// He throws the ball at the basket: a shot or a dunk, but no fake.
constexpr bool IsShot(PlayerActionTypes action) {
    using enum PlayerActionTypes;
    return (action > ____SHOOT____ && action < ____DUNK____ && action != shoot_fake) || IsDunk(action);
}

/// He walks or runs without the ball.
constexpr bool IsRun(PlayerActionTypes action) {
    using enum PlayerActionTypes;
    return action > ____MOVE____ && action < ____SCREEN____;
}

constexpr bool IsDribble(PlayerActionTypes action) {
    using enum PlayerActionTypes;
    return action > ____DRIBBLE____ && action < ____DOWN____;
}

/// What an action becomes toward the left basket. Plays are written toward the right one; what has a side changes it.
PlayerActionTypes Mirrored(PlayerActionTypes action);
