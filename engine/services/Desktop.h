/// The system around the game. What it doesn't offer is silently left out.
#pragma once

#include "engine/Common.h"

namespace Desktop {

void CopyText(const std::string& text);
std::string CopiedText();
/// In the player's browser; nothing but web addresses.
bool OpenAddress(const std::string& address);
void Notify(const std::string& title, const std::string& text);
/// "en", or with a country "zh-TW"; "" when the system doesn't say.
std::string Language();
int MemoryInMegabytes();
/// The game's page there; a PC has no store.
inline void OpenStore() {}
/// A PC has no motor for this.
inline void Vibrate(int /*milliseconds*/) {}

}  // namespace Desktop
