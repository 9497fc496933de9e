/// A time as the server tells it, or one of three ways of having none. A time that was never set lies in the far past
/// and so counts as passed. An empty or unreadable time neither has passed nor is still to come.
#pragma once

#include "engine/json/Json.h"

class LocalTime {
public:
    enum State : uint8_t { NeverSet, Empty, Unreadable, Known };

    LocalTime() = default;
    /// Reads what `Text` writes; a zone that the text names counts.
    LocalTime(std::string_view text);
    LocalTime(const std::string& text) : LocalTime(std::string_view(text)) {}
    LocalTime(const char* text) : LocalTime(std::string_view(text)) {}
    /// Servers write universal time, and "null" for no time.
    static LocalTime FromServer(std::string_view text);
    static LocalTime Now(double secondsLater = 0);

    /// Reads a reply. What can't be read becomes the empty time, so that the rest of the reply still counts.
    void ReadFrom(const Json& json);

    State state = NeverSet;
    double moment = 0;  // of the calendar, when known

    /// Writes "2024-01-10 13:55:28" by this device's clock; "" for no time.
    std::string Text() const;
    /// Writes the day alone.
    std::string Date() const;
    /// Tells the seconds since then.
    double Elapsed() const;
    /// Tells the seconds until then; 0 when there is no time.
    double Remaining() const;
    bool Passed() const { return Elapsed() > 0; }

    friend bool operator==(const LocalTime&, const LocalTime&) = default;
};
