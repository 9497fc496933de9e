/// What tests answer in place of the club server. It comes as real answers do: in the next frame, in the phase of the
/// requests, and never inside the call that asks.
#pragma once

#include "engine/core/Log.h"
#include "engine/core/Loop.h"

namespace answers {

inline std::vector<std::function<void()>> waiting;

inline void Give() {
    for (const auto& answer : std::exchange(waiting, {})) Guarded(answer, "a test's answer");
}
inline const bool listening = (Loop::At(Phase::Requests, Give), true);

}  // namespace answers

inline void AnswerLater(std::function<void()> answer) { answers::waiting.push_back(std::move(answer)); }
