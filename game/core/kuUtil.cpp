/*
 * Turns the clock into day texts and yes-or-no answers, runs countdowns as coroutines, and builds
 * small scale tweens, angles and vibration pulses. Day questions share one date pattern and one
 * helper, so a day begins at local midnight except where UTC is asked for. The countdown that
 * writes into a text only wraps the general one. What is kept between calls is the stored
 * vibration switch, which Vibrate reads before each pulse.
 */
#include "game/core/kuUtil.h"

#include "engine/services/Calendar.h"
#include "engine/services/Desktop.h"
#include "game/core/kuJsonTable.h"
#include "game/core/ScreenParts.h"
#include "game/core/Stored.h"

using Calendar::Zone;

namespace {

constexpr const char* day = "%y%m%d";

// Built at the first call rather than at program start. Without a stored value it reads 1, so
// vibration begins switched on.
Stored<int>& Vibration() {
    static Stored<int> vibration("kuUtil.Vibrate", 1);
    return vibration;
}

// Any state but Known falls back to the present moment, which is why Here({}) means now.
std::tm Here(const LocalTime& time) {
    return Calendar::Parts(time.state == LocalTime::Known ? time.moment : Calendar::Now(), Zone::Local);
}

}  // namespace

std::string kuUtil::GetDate() { return Calendar::Text(Calendar::Now(), Zone::Local, day); }
std::string kuUtil::GetDate_UTC() { return Calendar::Text(Calendar::Now(), Zone::Utc, day); }

std::string kuUtil::DateToFormat(std::string_view date) {
    if (date.size() != 6) return "";
    const std::string text = Format("20{0}-{1}-{2}", date.substr(0, 2), date.substr(2, 2), date.substr(4));
    // The text is read back only to reject what is no day: "240110" passes as "2024-01-10", while
    // "241399" has no such month and gives "".
    return Calendar::Read(text, Zone::Utc) ? text : "";
}

bool kuUtil::IsTimeToday(const LocalTime& time) {
    return time.state == LocalTime::Known && Calendar::Text(time.moment, Zone::Local, day) == GetDate();
}

bool kuUtil::IsSaturday(const LocalTime& time) { return Here(time).tm_wday == 6; }
int kuUtil::GetDayOfWeek() { return Here({}).tm_wday; }

bool kuUtil::IsNight() {
    const int hour = Here({}).tm_hour;
    return hour > 18 || hour < 6;
}

FreeRoutine kuUtil::Timer(std::function<void(const std::string& left)> show, LocalTime end, std::string format,
                          std::function<void()> callback, Cancellation cancellation, int timerLength) {
    // The end is tested before each wait, so a time already past skips the loop and falls through
    // to the callback without showing anything.
    for (; end.Remaining() > 0; co_await RealSeconds(0.5f)) {
        if (cancellation.Cancelled()) co_return;
        if (show) show(Format(format, kuJsonTable::getLocalTimeFormat(end, false, timerLength)));
    }
    if (callback && !cancellation.Cancelled() && end.state != LocalTime::Unreadable) callback();
}

FreeRoutine kuUtil::Timer(const Ref<Text>& text, LocalTime end, std::string format, std::function<void()> callback,
                          Cancellation cancellation, int timerLength) {
    const auto show = [text](const std::string& left) { Put(text, left); };
    return Timer(show, end, std::move(format), std::move(callback), cancellation, timerLength);
}

void kuUtil::Vibrate(VibrateLevel level) {
    // Indexed by VibrateLevel, so the order and number of entries must follow the enum; One_sec
    // gives 400.
    constexpr int milliseconds[] = {0, 15, 40, 90, 400};
    if (Vibration() != 0 && level != VibrateLevel::None) Desktop::Vibrate(milliseconds[int(level)]);
}
void kuUtil::VibrateOn() { Vibration() = 1; }
void kuUtil::VibrateOff() { Vibration() = 0; }
bool kuUtil::IsVibrateOn() { return Vibration() == 1; }

Tween kuUtil::DOBigToSmall(Object* object, float big, float small, float duration) {
    return Sequence()
        .Then(ScaleBy(object, glm::vec3(big), duration / 2))
        .Then(ScaleBy(object, glm::vec3(small), duration / 2))
        .Real();
}

Tween kuUtil::DOBigToSmallFixed(Object* object, float big, float small, float duration) {
    return Sequence()
        .Then(ScaleTo(object, glm::vec3(big), duration / 2))
        .Then(ScaleTo(object, glm::vec3(small), duration / 2))
        .Real();
}

void kuUtil::AniBounce(Object* object, float value, float duration, float delay) {
    Sequence()
        .Wait(delay)
        .Then(ScaleBy(object, glm::vec3(value), duration / 2))
        .Then(ScaleBy(object, glm::vec3(-value), duration / 2));
}

float kuUtil::GetAngle(glm::vec3 from, glm::vec3 to) { return glm::degrees(std::atan2(to.y - from.y, to.x - from.x)); }
float kuUtil::GetAngleXZ(glm::vec3 from, glm::vec3 to) {
    return glm::degrees(std::atan2(to.z - from.z, to.x - from.x));
}

uint64_t kuUtil::Lerp(uint64_t from, uint64_t to, float part) {
    // Mixing in double lets the value fall as well as rise without unsigned wrap: from 100 to 40
    // at 0.5 gives 20 + 50 = 70. Above 2^53 the low digits are rounded.
    return uint64_t(double(to) * part + (1.0 - part) * double(from));
}
