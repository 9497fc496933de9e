/// Short feedback that floats by: points over the hoop, income below its counter, praise, notices. A widget of a pool
/// shows it; without pools nothing happens.
#pragma once

#include "game/core/AniDownToUp.h"

namespace UIGood {

// ---- Matches. With a `parent`, the feedback is twice as large and moves with that.
/// Floats over a place of the court; nothing comes while hats are opened.
void ShowScore(int point, glm::vec3 court, glm::vec3 offset, Object* parent);
/// The same, also while hats are opened.
void ShowScore2(int point, glm::vec3 court, glm::vec3 offset, Object* parent);
/// Floats beside something on the screen. Here and in all that follow, `screen` is in pixels.
void ShowStaminaUse(int point, glm::vec3 screen, glm::vec3 offset, Object* parent);
/// Income below a counter of the top bar.
void ShowText(const std::string& text, glm::vec3 screen, glm::vec3 offset, Object* parent = nullptr);

// ---- Over a place of the court
void ShowPoint(int point, glm::vec3 court, float fontSize = 80);
void ShowGetCoin(int coins, glm::vec3 court);
void ShowGainStripe(int coins, glm::vec3 court);
void ShowTooSmall(glm::vec3 court);
/// Gems come out one after the other and fly to a place on the screen; `arrived` is called for each.
void ShowGetCoinMove(int coins, glm::vec3 court, glm::vec3 screen, std::function<void()> arrived = {});

// ---- In the middle of the screen, or so many units from there
void Show();       // any praise
void ShowFever();  // the highest
void ShowFeverPass();
void ShowMultiplePoint();
void ShowComingSoon();
void ShowTurnAround();
void ShowMsg(const std::string& text, glm::vec3 offset = {}, float fontSize = 50, Colour colour = {},
             float duration = 1.5f);
void ShowImage(const std::string& picture, Colour colour, glm::vec3 offset, glm::vec2 size, float duration = 1.5f);
void ShowImage(const char* pool, const std::string& picture, glm::vec3 offset, float duration = 1.5f);
void ShowImageBlink(const std::string& picture, glm::vec3 screen, glm::vec2 size, float duration = 1);

}  // namespace UIGood
