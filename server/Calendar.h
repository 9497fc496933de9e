/// What happens to a club while the days pass.
#pragma once

#include "server/Request.h"

/// Gives a new club everything that it starts with, except for the players.
void Found(Club& club, Moment now);
/// Renews everything that begins anew each day.
void BeginDay(Club& club);
/// Ends the days since the last request and begins the running one. A match begun before midnight still belongs to the
/// old day, so this waits for its end, except at a login.
void PassDays(Database& database, Club& club, Moment now, bool login = false);

/// Weeks begin on Mondays.
int WeekOf(int day);
int FirstDayOf(int week);
