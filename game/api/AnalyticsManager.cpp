/*
 * Appends a line with the local time to a log in the player's folder for each accepted event.
 * Until Started has found or made a usable file, Write drops everything. Only then is Event handed
 * to GameInfo and the push service started, if there is one.
 */
#include "game/api/AnalyticsManager.h"

#include "engine/core/Log.h"
#include "engine/services/Calendar.h"
#include "engine/services/Files.h"
#include "game/core/GameInfo.h"

namespace {

constexpr const char* file = "usage.log";
constexpr size_t longest = 1'000'000;  // bytes; then the log begins anew

}  // namespace

void AnalyticsManager::Started() {
    if (bInited) return;
    std::error_code missing;
    const auto size = std::filesystem::file_size(PlayerFiles::Path(file), missing);
    // A log of up to 1,000,000 bytes is continued; a longer or missing one is replaced by an empty
    // file.
    bInited = (!missing && size <= longest) || PlayerFiles::Write(file, "");
    if (!bInited) return;  // the next title scene tries again
    GameInfo::LogEvent = Event;
    if (messages) messages->Start(OnTokenReceived, OnMessageReceived);
    Event("LOGIN");
}

void AnalyticsManager::Event(const std::string& name) {
    constexpr const char* allowed = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_";
    // Other names are dropped silently: "LOGIN" passes, "login" doesn't.
    if (!name.empty() && name.size() <= 40 && name.find_first_not_of(allowed) == name.npos) Write(name);
}

void AnalyticsManager::AdImpression(const JsonBuilder& details) { Write("ad_impression " + details.Text()); }

void AnalyticsManager::Write(const std::string& line) {
    if (!bInited) return;
    // The file is closed after each line, so a later crash loses none.
    std::ofstream(PlayerFiles::Path(file), std::ios::app)
        << Calendar::Text(Calendar::Now(), Calendar::Zone::Local) + " " + line + "\n";
}

void AnalyticsManager::OnTokenReceived(const std::string&) { Log::Info("Received a registration token."); }
void AnalyticsManager::OnMessageReceived(const std::string& sender) {
    Log::Info("Received a new message from: ", sender);
}
