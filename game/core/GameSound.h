/// The short sounds of buttons, popups and rewards, by the names of their clips. GameSoundController sets
/// these functions; without it all is silent. Buttons and toggles click by themselves, unless they play another sound;
/// what isn't meant to be tapped plays `none`.
#pragma once

#include "engine/Common.h"

namespace GameSound {

inline std::function<void(const std::string& key)> Play = [](const std::string&) {};

/// The announcer greets a match, calls a play, or shouts about its end; none of them cuts short another one.
enum class Speech { Greeting, Call, Shout };
/// That phrase in the player's language, such as "Bang".
inline std::function<void(Speech kind, const std::string& phrase)> Say = [](Speech, const std::string&) {};

inline constexpr const char *click = "elec-comp-mouse-click1", *tab = "sport-basketball-bounce", *close = "btn_x",
                            *open = "clear_ui_open", *gem = "HIT-METAL-COIN-MULTIPLE", *none = "";

}  // namespace GameSound
