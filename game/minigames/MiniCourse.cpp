/*
 * Counts a piece of gold and lets its burst grow with the row: 1.48 for the sixth, 1.8 from the
 * tenth on.
 */
#include "game/minigames/MiniCourse.h"

#include "game/core/GameSound.h"

void GoldRow::Take(Object& burst) {
    length++;
    constexpr int praised = 6, brightest = 10;
    GameSound::Play(GameSound::gem);
    if (length > 1) GameSound::Play("get_dollar_001");  // whose notes climb
    if (length % praised == 0) GameSound::Play("crowd_applause");
    burst.SetScale(1 + 0.08f * float(std::min(length, brightest)));
    burst.SetActive(true);
}
