#include "server/Moment.h"

#include <chrono>

using namespace std::chrono;

std::string Moment::Text() const {
    const sys_days midnight{days(Day())};
    const year_month_day date(midnight);
    const int rest = int(seconds % day);
    char text[64];
    std::snprintf(text, sizeof text, "%04d-%02u-%02u %02d:%02d:%02d", int(date.year()), unsigned(date.month()),
                  unsigned(date.day()), rest / 3600, rest / 60 % 60, rest % 60);
    return text;
}

std::string Moment::Date() const {
    const std::string text = Text();
    return text.substr(2, 2) + text.substr(5, 2) + text.substr(8, 2);
}

Moment Moment::Read(std::string_view text) {
    int year, hours, minutes, rest;
    unsigned month, dayOfMonth;
    const std::string copy(text);
    if (std::sscanf(copy.c_str(), "%d-%u-%u %d:%d:%d", &year, &month, &dayOfMonth, &hours, &minutes, &rest) != 6)
        return {};
    const sys_days midnight =
        year_month_day(std::chrono::year(year), std::chrono::month(month), std::chrono::day(dayOfMonth));
    return {midnight.time_since_epoch().count() * day + hours * hour + minutes * minute + rest};
}
