/// What the game tells its developers, a line each, on the error stream.
#pragma once

#include "engine/Common.h"

namespace Log {

/// Takes every line instead of the error stream; tests read complaints with it. An empty one gives the stream back.
void Listen(std::function<void(std::string_view)> listener);
void Write(const std::string& line);
/// For what goes wrong again and again: the same line is written once.
void WriteOnce(const std::string& line);

template <class... Parts>
std::string Line(const Parts&... parts) {
    std::ostringstream line;
    (line << ... << parts);
    return line.str();
}
template <class... Parts>
void Info(const Parts&... parts) {
    Write(Line(parts...));
}
template <class... Parts>
void Error(const Parts&... parts) {
    WriteOnce(Line("error: ", parts...));
}

}  // namespace Log

/// Calls back into code that may fail: an error ends only this call and is logged with the place.
template <class Call, class... Where>
bool Guarded(Call&& call, const Where&... where) {
    try {
        call();
        return true;
    } catch (const std::exception& error) {
        Log::Error(where..., ": ", error.what());
        return false;
    }
}
