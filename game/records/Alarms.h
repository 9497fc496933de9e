/// What has to be redrawn or reported when a record changes without a reply. The lobby sets these functions; without a
/// lobby nothing happens.
#pragma once

#include "engine/Common.h"

namespace VX::Data {

struct Alarms {
    std::function<void()> lobby = [] {};         // the lobby's red dots
    std::function<void()> playTab = [] {};       // those of the play tab
    std::function<void()> guideMission = [] {};  // the guide mission's widget
    std::function<void(int badgeMissionType)> badgeUnlocked = [](int) {};
    std::function<void(const std::string& name)> eventOnce = [](const std::string&) {};  // reports once a device
};
inline Alarms alarms;

}  // namespace VX::Data
