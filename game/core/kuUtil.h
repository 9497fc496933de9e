/// Small things that screens and records need everywhere: days, countdowns, vibration, a few movements.
#pragma once

#include "engine/core/Routine.h"
#include "engine/core/Tween.h"
#include "game/core/Chance.h"
#include "game/core/LocalTime.h"

class Text;

namespace kuUtil {

// ---- Days

/// Writes "yyMMdd", by which the game remembers what it has done today.
std::string GetDate();
std::string GetDate_UTC();
/// Writes "240110" as "2024-01-10"; "" when it is no day.
std::string DateToFormat(std::string_view date);
bool IsTimeToday(const LocalTime& time);
/// Tells it for today when `time` is no time.
bool IsSaturday(const LocalTime& time);
/// Counts from 0, Sunday.
int GetDayOfWeek();
/// It is dark from seven in the evening to six in the morning.
bool IsNight();

/// Counts down to `end`. Twice a second it calls `show`, if there is one, with the time that is left, put into
/// `format`. It calls back at the end, or at once when `end` has passed, but never when `end` can't be read.
FreeRoutine Timer(std::function<void(const std::string& left)> show, LocalTime end, std::string format,
                  std::function<void()> callback, Cancellation cancellation = {}, int timerLength = 2);
/// The same, but writes into a text as long as that exists.
FreeRoutine Timer(const Ref<Text>& text, LocalTime end, std::string format, std::function<void()> callback,
                  Cancellation cancellation = {}, int timerLength = 2);

// ---- Vibration, which the player can switch off

enum class VibrateLevel { None, Light, Medium, Heavy, One_sec };
void Vibrate(VibrateLevel level);
void VibrateOn();
void VibrateOff();
bool IsVibrateOn();

// ---- Movements

/// Grows by `big` and then by `small`, which is negative, on top of whatever else moves it.
Tween DOBigToSmall(Object* object, float big, float small, float duration);
/// Changes the size to `big` and then to `small`.
Tween DOBigToSmallFixed(Object* object, float big, float small, float duration);
/// Grows by `value` and back, in game time.
void AniBounce(Object* object, float value, float duration, float delay = 0);

// ---- Reckoning

/// Tells the degrees of the direction from one place to another, seen from the front and from above.
float GetAngle(glm::vec3 from, glm::vec3 to);
float GetAngleXZ(glm::vec3 from, glm::vec3 to);
uint64_t Lerp(uint64_t from, uint64_t to, float part);

}  // namespace kuUtil
