/// The connection to the club server: the server's address, who is logged in there, and what happens when the player
/// was away. The title scene brings it along; the first one stays.
#pragma once

#include "game/core/MonoSingleton.h"
#include "game/core/Protocol.h"
#include "game/core/Stored.h"

class NetworkManager : public MonoSingleton<NetworkManager> {
public:
    static constexpr const char* PROTOCOL_PREFIX = protocolPrefix;
    static constexpr const char* _version = gameVersion;

    /// Is set before the first scene comes, and has no slash at its end.
    static inline std::string _addrGameServer;
    static inline std::string _sessionKey;  // of this run's login; empty before it
    static inline int _reqSeq = 0;          // of the next request

    // What this device remembers of its account, empty for a new player
    static std::string _nick();
    static std::string _userKey();
    static std::string _secretKey();
    static inline Stored<bool> bFounding{"CREATE_TEAM"};    // the account's club is still to be founded
    static inline Stored<bool> bEarnsAway{"OfflineBegin"};  // the player was away and isn't paid for that yet

    /// Leads back to the title scene, which logs in and loads everything anew.
    static void RestartClient();

    // ---- What the services around the game bring in

    /// While an advert or a purchase covers the game, the player isn't away.
    static inline std::function<bool()> IsPurchaseProcessing = [] { return false; };
    /// Plans the reminder for a player who stays away, or cancels all of them.
    static inline std::function<void(bool away)> Remind = [](bool) {};

private:
    void Created() override;
    void Paused(bool paused) override;

    std::optional<double> pauseTime;
    bool beginsOffline = false;  // whether the last pause began an absence that is still to be paid

    NAMES(NetworkManager)
};
