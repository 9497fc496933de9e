/// A stretch of a match as one picture: moment by moment what the player sees, and below it the ball from close by.
#pragma once

#include "engine/app/App.h"

/// Runs the game for so many seconds. Each row shows one second; a long film takes several files.
void SaveFilm(App& app, const std::filesystem::path& file, float seconds, int perSecond);
