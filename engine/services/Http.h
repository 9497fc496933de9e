/// Sends forms to a server. Nothing waits for an answer; all callbacks come from within `Poll`.
#pragma once

#include "engine/Common.h"

/// Fields go out in the order in which they were first set.
class Form {
public:
    void Set(std::string_view name, std::string value);
    const std::vector<std::pair<std::string, std::string>>& Fields() const { return fields; }

private:
    std::vector<std::pair<std::string, std::string>> fields;
};

class Http {
public:
    enum class Outcome {
        Success,
        Refused,       // the server answered with another status than success
        NoConnection,  // no answer, not in time, or not a whole one
    };
    struct Reply {
        Outcome outcome;
        std::string text;
    };

    /// The time allowed is for the whole request. The callback comes once. Other machines are only reached
    /// by https.
    static void Post(const std::string& address, const Form& form, float seconds, std::function<void(Reply)> done);

    /// The loop calls this once a frame.
    static void Poll();
    /// Requests without an answer. Code that drives the clock polls until there are none, so that answers take no game
    /// time.
    static size_t Pending();
};
