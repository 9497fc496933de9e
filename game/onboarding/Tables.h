/// Reads all tables and texts that come with the game. Once, before the first scene: nothing changes them.
#pragma once

#include "engine/Common.h"

void LoadTables();
/// The text that a screen's file means by TABLE.KEY, in the user's language.
std::string TextForScreen(const std::string& key);
