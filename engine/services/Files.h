/// The files that come with the game and those that it keeps for its player.
#pragma once

#include "engine/Common.h"

/// What stands under assets/: "tables/Player.json".
namespace Resources {

/// A text or the bytes of a file; nothing, and a line in the log, when there is no such file.
std::string Read(std::string_view path);
std::filesystem::path Path(std::string_view path);
/// Adds a folder that is searched before those known so far. At first there is only "assets".
void AddFolder(std::filesystem::path folder);

}  // namespace Resources

/// The player's own folder, which the system assigns. Only the player may read what stands there.
namespace PlayerFiles {

/// Nothing when there is no such file.
std::optional<std::string> Read(std::string_view name);
/// A crash at any moment leaves the old file or the new one, never half of one. The old one stays under the name
/// `previous`, if there is one.
bool Write(std::string_view name, std::string_view content, std::string_view previous = {});
void Delete(std::string_view name);

std::filesystem::path Path(std::string_view name);
void SetFolder(std::filesystem::path folder);
/// Uses a folder within the present one from now on. Its name may come from an address, for example. A new folder
/// begins with copies of the present files.
void EnterFolder(std::string name);

}  // namespace PlayerFiles
