/// Rewards on their way to the counter that they belong to.
#pragma once

#include "engine/core/Object.h"

namespace Rewards {

/// Up to five icons hop out of a place on the screen and fly to the target, which jumps at each arrival. While the game
/// stands still they wait. `apart`: how far the second one hops aside at most.
void Fly(const std::string& picture, glm::vec2 from, Object& target, int count, std::function<void(bool first)> arrived,
         float apart = 30);
/// Gems from a minigame to the lobby's top bar, whose counter then runs. Does nothing without a lobby.
void AnimationGetGold(glm::vec2 from, int point = 5, std::function<void()> callback = {}, bool sound = true);
void PlayGetItemEffect(Object& target);
/// While this object is shown and nothing covers it, icons fly inside it instead of over everything: in a match they
/// pass behind the score.
extern Ref<Object> sky;
/// On: icons hop before they fly, so that one sees what they are. Off: they leave at once, where time is short.
extern bool hops;

/// A flying picture by itself, to be given back.
Object* TakeIcon(const std::string& picture, glm::vec3 screen);
void GiveIcon(Object* icon);

}  // namespace Rewards
