/// The system around the game. What it doesn't offer is silently left out.
#pragma once

#include "engine/Common.h"

namespace Desktop {

void CopyText(const std::string& text);
std::string CopiedText();
/// Opens the address in the player's browser. Only web addresses are allowed.
bool OpenAddress(const std::string& address);
void Notify(const std::string& title, const std::string& text);
/// Notifies the player at that moment, even if the game has ended by then, as long as he stays logged in on the device.
/// There is only one such notification; a new one replaces it. Where the system can't do that, only the log says so.
void NotifyAt(double moment, const std::string& title, const std::string& text);
void CancelNotification();
/// Puts a picture and some words into a new mail, for the player to send. False when no program does that.
bool Share(const std::filesystem::path& picture, const std::string& subject, const std::string& text);
/// "en", or with a country "zh-TW"; "" when the system doesn't say.
std::string Language();
int MemoryInMegabytes();
/// Opens the game's page in the device's store; a PC has none.
inline void OpenStore() {}
/// A PC has no motor for this.
inline void Vibrate(int /*milliseconds*/) {}

}  // namespace Desktop
