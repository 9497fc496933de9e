/// A second of universal time. Clients read it as "yyyy-MM-dd HH:mm:ss"; a moment that was never set lies in the past.
#pragma once

#include "engine/Common.h"

struct Moment {
    static constexpr int64_t minute = 60, hour = 3600, day = 86400;

    int64_t seconds = 946684800;

    /// Midnight at the start of the day with that number.
    static Moment OfDay(int day) { return {day * Moment::day}; }
    /// Returns a moment in the past when the text is no time.
    static Moment Read(std::string_view text);
    std::string Text() const;
    /// Writes its day alone, as "yyMMdd".
    std::string Date() const;
    /// `Day` counts the days since 1970, `Weekday` from 1, Monday, to 7.
    int Day() const { return int(seconds / day); }
    static int Weekday(int day) { return (day + 3) % 7 + 1; }

    friend Moment operator+(Moment time, int64_t seconds) { return {time.seconds + seconds}; }
    friend int64_t operator-(Moment later, Moment earlier) { return later.seconds - earlier.seconds; }
    friend auto operator<=>(const Moment&, const Moment&) = default;
};
