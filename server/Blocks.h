/// The blocks of the login reply; some of them come back in the replies of their area.
#pragma once

#include "server/League.h"
#include "server/Missions.h"
#include "server/Shop.h"

JsonBuilder AdvertsOf(const Club& club, Moment now);
JsonBuilder SpinsOf(const Club& club);
JsonBuilder PlayersOf(const Club& club);
JsonBuilder LineupOf(const Club& club);
JsonBuilder SetPlaysOf(const Club& club);
JsonBuilder TownOf(const Club& club);
/// Lists the letters that came after the letter with the number `after`.
JsonBuilder LettersOf(const Club& club, std::string_view language, int after = 0);
JsonBuilder AttendanceOf(const Club& club);
