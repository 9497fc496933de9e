/// Texts that nobody else may read, such as an account's credentials. They are sealed on the disk and deleted together
/// with the preferences.
#pragma once

#include "engine/Common.h"

namespace Secrets {

/// "" when there is none. What an earlier version left in the plain preferences is moved here.
std::string Text(std::string_view name);
/// On the disk when it returns.
void Set(std::string_view name, std::string_view text);
void DeleteAll();

}  // namespace Secrets
