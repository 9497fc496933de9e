/// What the game tells its developers, a line each, on the error stream.
#pragma once

#include "engine/Common.h"

namespace Log {

/// Sends every line to the listener instead of the error stream, so that tests can read complaints. An empty listener
/// brings the stream back.
void Listen(std::function<void(std::string_view)> listener);
void Write(const std::string& line);
/// Writes the same line only once, for what goes wrong again and again.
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

/// Calls back into code that may fail: an error ends only this call and is logged with `where`. False when there was
/// one.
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
