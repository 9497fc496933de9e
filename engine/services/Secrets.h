/// Texts that nobody else may read, such as an account's credentials. They are sealed on the disk and deleted together
/// with the preferences.
#pragma once

#include "engine/Common.h"

namespace Secrets {

/// "" when there is none. What an earlier version left in the plain preferences is moved here.
std::string Text(std::string_view name);
/// On the disk when it returns: all of them, or none if the power fails.
void Set(std::initializer_list<std::pair<std::string_view, std::string_view>> texts);
/// When none of them can be opened any more: the name under which their file is kept once there are others.
std::string Damaged();
void DeleteAll();

}  // namespace Secrets
