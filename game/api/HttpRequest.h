/// The queue in which requests wait for their turn. A form goes out, the reply comes back as JSON and fills the
/// records, and then the screen that asked hears of it:
///
///     VX::Http::Player::RankUp(player->itemId, Bind(this, &PopupPlayer::ShowRankUp));
///     VX::Http::Shop::GetShopInfo(Bind(this, [this](int errorCode) { if (errorCode <= 0) Redraw(); }));
///
/// Account.h, League.h and the others here list what can be asked.
#pragma once

#include <list>

#include "engine/core/Ref.h"
#include "engine/json/Json.h"
#include "engine/services/Http.h"

namespace VX::Http {

/// An error code above 0 is a refusal, and there is no data then. A lost connection never comes here: the player is
/// asked, and the request goes out again.
using HttpResponseCallback = std::function<void(int errorCode, const Json& data)>;

/// Put together with |.
enum Flags : int {
    Silent = 0,
    needRetry = 1,        // sent up to three times, and again if the player wants that
    showLoading = 2,      // the screen is blocked until the answer
    needErrorPopup = 4,   // the player is told of a refusal
    bImmediately = 8,     // goes out at once, past the queue
    emptyIfRefused = 16,  // for the records, a refusal is a reply that holds nothing
    mayBeLost = 32,       // without an answer, nobody is told
    report = 64,          // the next report needn't wait for its answer: a slow line would never catch up with a match
    Usual = needRetry | showLoading | needErrorPopup
};

class HttpRequest {
public:
    static constexpr float RetryInterval = 3;
    static constexpr int RetryMaxCount = 3;

    /// Adds the fields that go with every form. By its number (`useReqSeq`) the server knows a repeated request: it
    /// answers again, but does nothing a second time.
    static Form MakePostData(Form data, bool useSession, bool useReqSeq);
    static void sendHttpPostRequest(std::string uri, Form data, std::vector<HttpResponseCallback> callbacks, int flags);
    /// Is called when the title begins anew. Nobody is told any more of requests that failed before.
    static void ClearList();

    /// 1 is normal, 2 a player who is locked out, anything else maintenance.
    static inline int _serviceState = 1;

    /// Posts a form; tests answer themselves.
    static std::function<void(const std::string& uri, const Form& data, std::function<void(::Http::Reply)> done)> post;

private:
    struct HttpRequestInfo {
        std::string uri;
        Form data;
        std::vector<HttpResponseCallback> callbacks;
        int flags;
        int generation;      // of the queue, see ClearList
        int retryCount = 0;  // how often the request has been sent
        int lastTry = 0;     // the number of the try after which the player is asked
        double sentAt = 0;
        bool out = false;  // sent, and neither answered nor given up yet
    };
    using Request = std::shared_ptr<HttpRequestInfo>;

    static void Frame();
    static Request Next();
    static void Append(const Request& request);
    static void Send(const Request& request);
    static void Receive(const Request& request, const ::Http::Reply& reply);
    static void Succeed(const Request& request, const Json& data);
    static void Refuse(const Request& request, int code);
    static void Lose(const Request& request, int code);
    static bool IsOpen(const Request& request);
    static std::function<void()> WayOn();
    static bool ShowError(int code, const std::function<void()>& onOk);
    static void Ask(int code, std::function<void()> onOk);
    static void Close(const Request& request);
    static void HideLoading();
    static int checkServerState(const Json& data);

    static inline std::list<Request> httpReqList;
    static inline std::vector<Request> awaited;  // requests for which the screen is blocked
    static inline std::vector<Request> lost;     // requests that wait until the player wants them to be sent again
    static inline float retryCoolTime = 0;       // seconds until the next one is sent, unless an answer comes before
    static inline int generation = 0;
};

}  // namespace VX::Http

/// A callback that belongs to the screen that asks: once the screen is gone, nothing is called. `call` may leave out
/// the data, or the code as well.
template <class Owner, class Call>
VX::Http::HttpResponseCallback Bind(Owner* owner, Call call) {
    if constexpr (std::is_member_pointer_v<Call>) {
        return Bind(owner, std::bind_front(call, owner));
    } else {
        return [owner = Ref<Owner>(owner), call = std::move(call)](int errorCode, const Json& data) mutable {
            if (!owner) return;
            if constexpr (std::is_invocable_v<Call&, int, const Json&>) {
                call(errorCode, data);
            } else if constexpr (std::is_invocable_v<Call&, int>) {
                call(errorCode);
            } else {
                call();
            }
        };
    }
}
