/// The wall clock and its texts. A moment is the number of seconds since 1970 began in UTC.
#pragma once

#include <ctime>

#include "engine/Common.h"

namespace Calendar {

enum class Zone { Local, Utc };

double Now();
/// Writes "2024-01-10 13:55:28", or what a pattern of strftime asks for.
std::string Text(double moment, Zone zone, const char* pattern = "%Y-%m-%d %H:%M:%S");
/// Reads such a text, a day alone, and "2024-01-10T04:55:28.000Z"; a zone named in the text counts before `zone`.
std::optional<double> Read(std::string_view text, Zone zone);

/// Year, month and so on, for reckoning with them; surplus days or seconds are carried over on the way back.
std::tm Parts(double moment, Zone zone);
double Moment(std::tm parts, Zone zone);

/// For tests: from here on the clock only moves when it is told to.
void Stop(double now);
void Advance(double seconds);
void Resume();

}  // namespace Calendar
