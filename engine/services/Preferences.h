/// Small things that the game remembers between its runs: whole numbers, floats and texts by name. What was never
/// written reads as the caller's default, which is not the same as 0.
#pragma once

#include "engine/Common.h"

namespace Preferences {

int Int(std::string_view name, int otherwise = 0);
float Float(std::string_view name, float otherwise = 0);
std::string Text(std::string_view name, std::string_view otherwise = {});
bool Has(std::string_view name);

void Set(std::string_view name, int number);
void Set(std::string_view name, float number);
void Set(std::string_view name, std::string text);
void Delete(std::string_view name);
/// The secrets go with them.
void DeleteAll();
/// The secrets stay.
void Clear();

/// The loop calls this in every frame: changes reach the disk about once a second, without holding up the frame.
void Update();
/// Returns when all changes are on the disk.
void Save();
/// Forgets what is in memory and reads the file again.
void Load();
/// Deletes the value, and every copy of it on the disk, before it returns.
void Erase(std::string_view name);

}  // namespace Preferences
