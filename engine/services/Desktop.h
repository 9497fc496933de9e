/// The system around the game. What it doesn't offer is silently left out.
#pragma once

#include "engine/Common.h"

namespace Desktop {

void CopyText(const std::string& text);
std::string CopiedText();
/// In the player's browser; nothing but web addresses.
bool OpenAddress(const std::string& address);
void Notify(const std::string& title, const std::string& text);
/// At that moment, even if the game has ended by then: the player's session keeps it, for as long as that lasts. There
/// is one at the most; a new one takes the place of the one before. Without a way to do so only the log hears of it.
void NotifyAt(double moment, const std::string& title, const std::string& text);
void CancelNotification();
/// Puts a picture and some words into a new mail, for the player to send. False when no program does that.
bool Share(const std::filesystem::path& picture, const std::string& subject, const std::string& text);
/// "en", or with a country "zh-TW"; "" when the system doesn't say.
std::string Language();
int MemoryInMegabytes();
/// The game's page there; a PC has no store.
inline void OpenStore() {}
/// A PC has no motor for this.
inline void Vibrate(int /*milliseconds*/) {}

}  // namespace Desktop
