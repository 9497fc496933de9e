/// How a man waits while no ball is played.
#pragma once

#include <string>

class Player;

namespace Stance {

/// A state of his animator that suits his strength and the score. No teammate is in it, and neither is he.
const std::string& Next(const Player& man);
/// He hasn't had enough of his present one yet, and no teammate stands like him.
bool IsFine(const Player& man);

}  // namespace Stance
