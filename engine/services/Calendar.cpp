/*
 * Turns moments, broken-down times and text into one another and serves a clock that tests can
 * stop. Read consumes its text from the front with the small Take functions and returns nothing
 * when something is left over or the date doesn't exist. Whole seconds pass through the C library;
 * fractions are added afterwards.
 */
#include "engine/services/Calendar.h"

#include <charconv>
#include <chrono>

namespace {

std::optional<double> stoppedAt;

bool Take(std::string_view& text, char expected) {
    if (text.empty() || text.front() != expected) return false;
    text.remove_prefix(1);
    return true;
}

/// Takes a number of exactly so many digits from the text.
bool Take(std::string_view& text, size_t digits, int& number) {
    const std::string_view part = text.substr(0, digits);
    // from_chars would also take a minus sign, so the characters are checked first.
    if (part.size() < digits || part.find_first_not_of("0123456789") != part.npos) return false;
    std::from_chars(part.data(), part.data() + digits, number);
    text.remove_prefix(digits);
    return true;
}

double TakeFraction(std::string_view& text) {
    double fraction = 0;
    if (!text.starts_with('.')) return fraction;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), fraction);
    text.remove_prefix(static_cast<size_t>(end - text.data()));
    return fraction;
}

/// Reads how many seconds the zone lies east of UTC.
std::optional<int> TakeZone(std::string_view& text) {
    if (Take(text, 'Z')) return 0;
    const int sign = Take(text, '+') ? 1 : Take(text, '-') ? -1 : 0;
    int hours = 0, minutes = 0;
    if (sign == 0 || !Take(text, 2, hours)) return std::nullopt;
    Take(text, ':');
    Take(text, 2, minutes);
    // "+05:30" and "+0530" give 5 * 3600 + 30 * 60 = 19800, and "+05" gives 18000.
    return sign * (hours * 3600 + minutes * 60);
}

}  // namespace

double Calendar::Now() {
    const std::chrono::duration<double> now = std::chrono::system_clock::now().time_since_epoch();
    return stoppedAt.value_or(now.count());
}

std::string Calendar::Text(double moment, Zone zone, const char* pattern) {
    const std::tm parts = Parts(moment, zone);
    std::array<char, 64> text;
    // strftime returns 0 for a text that doesn't fit, and then the result is empty.
    return {text.data(), std::strftime(text.data(), text.size(), pattern, &parts)};
}

std::optional<double> Calendar::Read(std::string_view text, Zone zone) {
    std::tm parts{};
    double fraction = 0;
    std::optional<int> offset;
    if (!Take(text, 4, parts.tm_year) || !Take(text, '-') || !Take(text, 2, parts.tm_mon) || !Take(text, '-') ||
        !Take(text, 2, parts.tm_mday)) {
        return std::nullopt;
    }
    if (Take(text, ' ') || Take(text, 'T')) {
        if (!Take(text, 2, parts.tm_hour) || !Take(text, ':') || !Take(text, 2, parts.tm_min)) return std::nullopt;
        if (Take(text, ':') && !Take(text, 2, parts.tm_sec)) return std::nullopt;
        fraction = TakeFraction(text);
        offset = TakeZone(text);
    }
    parts.tm_year -= 1900;
    parts.tm_mon -= 1;

    // A day or an hour that doesn't exist would be carried over and come back as another one.
    std::tm carried = parts;
    // timegm knows no summer time, so a changed field comes from the carrying alone: February 30
    // becomes March 1 or 2 and is refused. An hour above 23 shows in the day.
    const auto moment = static_cast<double>(timegm(&carried));
    if (!text.empty() || carried.tm_mon != parts.tm_mon || carried.tm_mday != parts.tm_mday ||
        carried.tm_min != parts.tm_min || carried.tm_sec != parts.tm_sec) {
        return std::nullopt;
    }
    // Clocks east of UTC are ahead, so the offset is subtracted: 12:00+02:00 is 10:00 UTC.
    return (offset ? moment - *offset : Moment(parts, zone)) + fraction;
}

std::tm Calendar::Parts(double moment, Zone zone) {
    // Rounds down before 1970 too: -0.5 belongs to second -1, whereas a cast alone would give 0.
    const auto seconds = static_cast<std::time_t>(std::floor(moment));
    std::tm parts{};
    zone == Zone::Utc ? gmtime_r(&seconds, &parts) : localtime_r(&seconds, &parts);
    return parts;
}

double Calendar::Moment(std::tm parts, Zone zone) {
    // Lets mktime work out summer time itself; the flag from Parts may no longer fit once the date
    // was changed.
    parts.tm_isdst = -1;
    return static_cast<double>(zone == Zone::Utc ? timegm(&parts) : mktime(&parts));
}

void Calendar::Stop(double now) { stoppedAt = now; }
// Also stops a clock that was running.
void Calendar::Advance(double seconds) { stoppedAt = Now() + seconds; }
void Calendar::Resume() { stoppedAt.reset(); }
