/// Reads all tables and texts that come with the game. Once, before the first scene: nothing changes them.
#pragma once

void LoadTables();
