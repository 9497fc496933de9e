/// Texts that nobody else may read, such as an account's credentials. They are sealed on the disk and deleted together
/// with the preferences.
#pragma once

#include "engine/Common.h"

namespace Secrets {

/// "" when there is none. What an earlier version left in the plain preferences is moved here.
std::string Text(std::string_view name);
/// When it returns, all texts are on the disk. If the power fails, either all or none are.
void Set(std::initializer_list<std::pair<std::string_view, std::string_view>> texts);
/// If the secrets can't be opened any more, the name under which their file is kept once there are new ones.
std::string Damaged();
void DeleteAll();

}  // namespace Secrets
