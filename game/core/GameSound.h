/// The short sounds of buttons, popups and rewards, by the names of their clips. GameSoundController sets these
/// functions; without it all is silent. Buttons and toggles click by themselves, unless they play another sound;
/// buttons that aren't meant to be heard play `none`.
#pragma once

#include "engine/Common.h"

namespace GameSound {

inline std::function<void(const std::string& key)> Play = [](const std::string&) {};

/// What the announcer says: a greeting before a match, a call of a play, or a shout about its end. None of these
/// interrupts another.
enum class Speech { Greeting, Call, Shout };
/// Speaks a phrase, such as "Bang", in the player's language.
inline std::function<void(Speech kind, const std::string& phrase)> Say = [](Speech, const std::string&) {};

inline constexpr const char *click = "elec-comp-mouse-click1", *tab = "sport-basketball-bounce", *close = "btn_x",
                            *open = "clear_ui_open", *gem = "HIT-METAL-COIN-MULTIPLE", *none = "";

}  // namespace GameSound
