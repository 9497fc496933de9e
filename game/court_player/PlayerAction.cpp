/*
 * Translates actions to their names and back, and swaps sides for the left basket. No table of
 * names is kept by hand: Spelled is instantiated for each candidate number, and what the compiler
 * prints for it becomes the entry in Names. ActionNamed turns that map round once, at its first
 * call.
 */
#include "game/court_player/PlayerAction.h"

using enum PlayerActionTypes;

namespace {

/// The compiler spells the name of a member, and a number for what is none.
template <PlayerActionTypes action>
constexpr std::string_view Spelled() {
    std::string_view text = __PRETTY_FUNCTION__;
    // Skips "action = ", 9 characters long. From "action = PlayerActionTypes::jumper]" the steps
    // below leave "jumper". A number without a member is printed as a cast, which begins with a
    // bracket.
    text.remove_prefix(text.find("action = ") + 9);
    text = text.substr(0, text.find_first_of(";]"));
    return text.front() == '(' ? "" : text.substr(text.rfind(':') + 1);
}

// Numbers tried from each marker on. The shots take 27, from 200 to 226; a member 30 or more past
// its marker would get no name.
constexpr int largestGroup = 30;

template <int first, int... next>
void AddGroup(std::map<PlayerActionTypes, std::string_view>& names, std::integer_sequence<int, next...>) {
    ((Spelled<PlayerActionTypes(first + next)>().empty()
          ? void()
          : void(names[PlayerActionTypes(first + next)] = Spelled<PlayerActionTypes(first + next)>())),
     ...);
}

template <PlayerActionTypes... groups>
std::map<PlayerActionTypes, std::string_view> NamesOf() {
    std::map<PlayerActionTypes, std::string_view> names;
    (AddGroup<int(groups)>(names, std::make_integer_sequence<int, largestGroup>()), ...);
    return names;
}

const std::map<PlayerActionTypes, std::string_view>& Names() {
    // A new group has to be listed here. The idle one needs no entry, as Posetion_End covers -1 to
    // 28.
    static const auto names = NamesOf<Posetion_End, ____DEFENSE____, ____SHOOT____, ____DUNK____, ____GET_PASS____,
                                      ____JUMP____, ____PASS____, ____MOVE____, ____SCREEN____, ____BOXOUT____,
                                      ____DRIBBLE____, ____DOWN____, ____ACTION____, ____SIGNATURE____>();
    return names;
}

}  // namespace

// The text lies in the compiler's own strings, so the view stays valid.
std::string_view NameOf(PlayerActionTypes action) {
    auto found = Names().find(action);
    return found == Names().end() ? "" : found->second;
}

std::optional<PlayerActionTypes> ActionNamed(std::string_view name) {
    static const auto actions = [] {
        std::map<std::string_view, PlayerActionTypes> actions;
        for (auto& [action, name] : Names()) actions[name] = action;
        return actions;
    }();
    auto found = actions.find(name);
    if (found == actions.end()) return {};
    return found->second;
}

PlayerActionTypes Mirrored(PlayerActionTypes action) {
    // Most pairs swap both ways, but spin_rayup and pass_onehands_behind only go to their left
    // forms, which then stay as they are. So mirroring twice doesn't always give back the first
    // action.
    switch (action) {
        case stepback_side_l:
            return stepback_side_r;
        case stepback_side_r:
            return stepback_side_l;
        case spin_rayup:
            return spin_rayup_l;
        case pass_onehands_behind:
            return pass_onehands_behind_left;
        case walk_side_l:
            return walk_side_r;
        case walk_side_r:
            return walk_side_l;
        case euro_l:
            return euro_r;
        case euro_r:
            return euro_l;
        case spinmove_l:
            return spinmove_r;
        case spinmove_r:
            return spinmove_l;
        case crossover_l:
            return crossover_r;
        case crossover_r:
            return crossover_l;
        case down_side_l:
            return down_side_r;
        case down_side_r:
            return down_side_l;
        default:
            return action;
    }
}
