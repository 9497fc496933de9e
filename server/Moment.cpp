#include "server/Moment.h"

#include <charconv>
#include <chrono>

using namespace std::chrono;

// A club may hold hundreds of moments, all of which are read and written at each request: with scanf and printf that
// took a quarter of its time.

std::string Moment::Text() const {
    const year_month_day date{sys_days{days{Day()}}};
    const int years = int(date.year()), rest = int(seconds % day);
    std::string text = "0000-00-00 00:00:00";
    const auto write = [&](size_t at, int number) {  // writes the number's last two digits
        text[at] += char(number / 10 % 10);
        text[at + 1] += char(number % 10);
    };
    write(0, years / 100);
    write(2, years);
    write(5, int(unsigned(date.month())));
    write(8, int(unsigned(date.day())));
    write(11, rest / 3600);
    write(14, rest / 60 % 60);
    write(17, rest % 60);
    return text;
}

std::string Moment::Date() const {
    const std::string text = Text();
    return text.substr(2, 2) + text.substr(5, 2) + text.substr(8, 2);
}

Moment Moment::Read(std::string_view text) {
    std::array<int, 6> parts;  // from the year to the second
    const char *next = text.data(), *const end = next + text.size();
    for (int& part : parts) {
        const auto [after, error] = std::from_chars(next, end, part);
        if (error != std::errc()) return {};
        next = after < end ? after + 1 : end;
    }
    const auto [years, months, days, hours, minutes, rest] = parts;
    const sys_days midnight = year(years) / months / days;
    return {midnight.time_since_epoch().count() * day + hours * hour + minutes * minute + rest};
}
