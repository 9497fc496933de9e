/// What happens to a club while the days pass.
#pragma once

#include "server/Request.h"

/// Everything that a new club starts with, but the players.
void Found(Club& club, Moment now);
/// What is new each day.
void BeginDay(Club& club);
/// Ends the days since the last request and begins the running one. A match begun before midnight still belongs to the
/// old day, so this waits for its end unless the user comes in anew.
void PassDays(Database& database, Club& club, Moment now, bool login = false);

/// Weeks begin on Mondays.
int WeekOf(int day);
int FirstDayOf(int week);
