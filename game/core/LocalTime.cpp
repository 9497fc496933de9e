/*
 * Turns text into a moment with a state, and back into text in this device's zone. The constructor
 * and `FromServer` share `ReadTime` and differ in the zone they pass. Whatever uses `moment`
 * checks `state` first, since a time that couldn't be read leaves 0 there.
 */
#include "game/core/LocalTime.h"

#include "engine/core/Log.h"
#include "engine/services/Calendar.h"

namespace {

constexpr double longAgo = 6e10;  // seconds, nearly 2,000 years

LocalTime ReadTime(std::string_view text, Calendar::Zone zone) {
    LocalTime time;
    time.state = LocalTime::Empty;
    if (text.empty()) return time;
    const std::optional<double> moment = Calendar::Read(text, zone);
    time.state = moment ? LocalTime::Known : LocalTime::Unreadable;
    time.moment = moment.value_or(0);
    return time;
}

}  // namespace

LocalTime::LocalTime(std::string_view text) : LocalTime(ReadTime(text, Calendar::Zone::Local)) {}

LocalTime LocalTime::FromServer(std::string_view text) {
    // "null" becomes Empty rather than Unreadable, so `ReadFrom` logs no error for it.
    LocalTime time = ReadTime(text == "null" ? std::string_view() : text, Calendar::Zone::Utc);
    // Servers write the first day of the year 1 for what has never happened; screens couldn't show that year.
    if (time.moment < -longAgo) time.moment = Calendar::Read("2000-01-01", Calendar::Zone::Local).value();
    return time;
}

LocalTime LocalTime::Now(double secondsLater) {
    LocalTime time;
    time.state = Known;
    time.moment = Calendar::Now() + secondsLater;
    return time;
}

void LocalTime::ReadFrom(const Json& json) {
    *this = FromServer(json.Text());
    if (state != Unreadable) return;
    Log::Error("the server sent \"", json.Text(), "\" as a time");
    state = Empty;
}

std::string LocalTime::Text() const { return state == Known ? Calendar::Text(moment, Calendar::Zone::Local) : ""; }
// Without a space, `find` returns npos and the whole text stays, so no time gives "".
std::string LocalTime::Date() const { return Text().substr(0, Text().find(' ')); }

double LocalTime::Elapsed() const {
    if (state == NeverSet) return longAgo;
    return state == Known ? Calendar::Now() - moment : 0;
}

// Negative once the moment has passed: -60 a minute later.
double LocalTime::Remaining() const { return state == Known ? moment - Calendar::Now() : 0; }
