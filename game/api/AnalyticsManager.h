/// Writes down what is used in the game, to help its developers: a line for each event in `usage.log` in the player's
/// folder. The file is never sent anywhere.
#pragma once

#include "engine/core/Object.h"
#include "engine/json/JsonBuilder.h"

/// Brings push messages. Each platform has its own service; a PC has none.
class PushService {
public:
    virtual ~PushService() = default;
    virtual void Start(std::function<void(const std::string& token)> received,
                       std::function<void(const std::string& sender)> message) = 0;
};

class AnalyticsManager : public Component {
public:
    static inline bool bInited = false;  // the log can be written
    static inline std::shared_ptr<PushService> messages;

    /// Names are constants in capitals. Nothing else is ever written, so that no key or name of a player gets in.
    static void Event(const std::string& name);
    /// What an advert service tells of an advert that was shown.
    static void AdImpression(const JsonBuilder& details);

private:
    void Started() override;
    static void Write(const std::string& line);
    /// The token is not written down: whoever has it could send messages to this device.
    static void OnTokenReceived(const std::string& token);
    static void OnMessageReceived(const std::string& sender);

    NAMES(AnalyticsManager)
};
