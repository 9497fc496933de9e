/// What must be redrawn or told when a record counts on by itself. The lobby sets these; where it doesn't stand,
/// nothing happens.
#pragma once

#include "engine/Common.h"

namespace VX::Data {

struct Alarms {
    std::function<void()> lobby = [] {};         // the lobby's red dots
    std::function<void()> playTab = [] {};       // those of the play tab
    std::function<void()> guideMission = [] {};  // the guide mission's widget
    std::function<void(int badgeMissionType)> badgeUnlocked = [](int) {};
    std::function<void(const std::string& name)> eventOnce = [](const std::string&) {};  // to the server, once a device
};
inline Alarms alarms;

}  // namespace VX::Data
