/// A club as the server knew it after its first week, for tests of the records. It is Monday, the 11th of January 2027.
#pragma once

#include "engine/core/Tween.h"
#include "engine/json/Json.h"
#include "engine/services/Calendar.h"
#include "tests/engine/services/PlayerFolder.h"

class Club : public PlayerFolder {
protected:
    Club();
    ~Club() override;

    /// What the club server answered; replies.py has asked it.
    static const Json& Replies();
    /// Hands each of these replies to its record, as the client does when it starts.
    static void Fill(const Json& replies);
    /// All that screens can read, those things included that are reckoned at each question.
    static std::string Told();

    static constexpr double now = 1799654400;
};
