#include "game/api/HttpRequest.h"

#include <charconv>

#include "engine/core/Log.h"
#include "engine/core/Tween.h"
#include "game/api/NetworkManager.h"
#include "game/api/RequestScreen.h"
#include "game/core/GameInfo.h"
#include "game/core/kuJsonTable.h"
#include "game/core/Lobby.h"
#include "game/records/Account.h"

namespace VX::Http {
namespace {

constexpr float timeOut = 3;  // for the whole request
constexpr float beforeMessage = 0.1f;

/// Servers refuse with a code and nothing else; 0 for any other text, such as a proxy's.
int CodeIn(const std::string& text) {
    int code = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), code);
    return error == std::errc() && end == text.data() + text.size() ? std::max(code, 0) : 0;
}

void ShowLoading() {
    if (RequestScreen* screen = RequestScreen::Current()) screen->ShowLoading(true);
}

void Call(const std::vector<HttpResponseCallback>& callbacks, int code, const Json& data) {
    for (const HttpResponseCallback& callback : callbacks) {
        if (callback) Guarded([&] { callback(code, data); }, "a reply");
    }
}

}  // namespace

decltype(HttpRequest::post) HttpRequest::post = [](const std::string& uri, const Form& data, auto done) {
    ::Http::Post(uri, data, timeOut, std::move(done));
};

Form HttpRequest::MakePostData(Form data, bool useSession, bool useReqSeq) {
    data.Set("version", NetworkManager::_version);
    data.Set("language", kuJsonTable::getLocalCode());
    data.Set("platform", "ANDROID");
    if (useSession) data.Set("sessionKey", NetworkManager::_sessionKey);
    if (useReqSeq) data.Set("reqseq", std::to_string(NetworkManager::_reqSeq++));
    return data;
}

void HttpRequest::sendHttpPostRequest(std::string uri, Form data, std::vector<HttpResponseCallback> callbacks,
                                      int flags) {
    if (flags & showLoading) {
        ShowLoading();
        // A user who asks for something has no message before him any more, so the lost requests that waited for his
        // answer go first.
        if (std::ranges::any_of(lost, [](const Request& one) { return one->flags & report; })) WayOn()();
    }
    const auto request = std::make_shared<HttpRequestInfo>(
        HttpRequestInfo{std::move(uri), std::move(data), std::move(callbacks), flags, generation});
    if (flags & bImmediately) {
        Send(request);
    } else {
        Append(request);
    }
}

void HttpRequest::ClearList() {
    httpReqList.clear();
    awaited.clear();
    lost.clear();
    retryCoolTime = 0;
    generation++;
}

void HttpRequest::Append(const Request& request) {
    static const bool stepping = (Loop::At(Phase::Frames, Frame), true);
    (void)stepping;
    request->lastTry = request->retryCount + (request->flags & needRetry ? RetryMaxCount : 1);
    httpReqList.push_back(request);
    if (request->flags & showLoading) awaited.push_back(request);
}

void HttpRequest::Frame() {
    if (retryCoolTime > 0) {
        retryCoolTime -= Clock::realDelta;
        return;
    }
    const Request request = Next();
    if (!request) return;
    constexpr float betweenReports = 1;
    const bool reports = request->flags & report;
    retryCoolTime = reports ? betweenReports : RetryInterval;
    // A report keeps its place in the queue until it is answered. If a match's result overtook it, the report wouldn't
    // be paid.
    if (!reports && request->retryCount + 1 == request->lastTry) httpReqList.remove(request);
    Send(request);
}

/// Finds the request that can be sent now. A request isn't sent again before its last try has ended, so that it is
/// answered only once. Reports don't wait for the answers to earlier reports; all other requests wait for those before
/// them. Behind a lost request everything waits for the player.
HttpRequest::Request HttpRequest::Next() {
    for (const Request& request : httpReqList) {
        if (!(request->flags & report)) return request->out || request != httpReqList.front() ? nullptr : request;
        if (!request->out && request->retryCount == request->lastTry) return nullptr;
        const bool early = request->retryCount && Clock::realNow - request->sentAt < RetryInterval;
        if (!request->out && !early) return request;
    }
    return nullptr;
}

void HttpRequest::Send(const Request& request) {
    request->retryCount++;
    request->sentAt = Clock::realNow;
    request->out = true;
    post(request->uri, request->data, [request](const ::Http::Reply& reply) { Receive(request, reply); });
}

void HttpRequest::Receive(const Request& request, const ::Http::Reply& reply) {
    request->out = false;
    const bool success = reply.outcome == ::Http::Outcome::Success;
    if (const Json data = success ? Json::Parse(reply.text) : Json()) return Succeed(request, data);
    if (request->generation != generation) return;
    const int code = reply.outcome == ::Http::Outcome::Refused ? CodeIn(reply.text) : 0;
    if (ErrorCode::IsAboutDisk(code)) return Lose(request, code);
    // When the server itself sends this code, the connection works, and the player needn't look for a fault in his
    // network.
    if (code == ErrorCode::ConnectionLost && request->flags & needRetry) return Lose(request, ErrorCode::NoReason);
    code == 0 || code == ErrorCode::ConnectionLost ? Lose(request, ErrorCode::ConnectionLost) : Refuse(request, code);
}

void HttpRequest::Succeed(const Request& request, const Json& data) {
    Close(request);
    HideLoading();
    const int code = checkServerState(data);
    // In the lobby, maintenance leads back to the title. The reply then holds no answer to the request.
    if (code == 0 && _serviceState != 1 && Find<Lobby>()) return;
    Call(request->callbacks, code, data);
    if (retryCoolTime <= 0) Frame();  // the next request leaves now, while Http::Poll is still waiting for answers
}

void HttpRequest::Refuse(const Request& request, int code) {
    Close(request);
    if (code == ErrorCode::SessionEnded) return Ask(code, NetworkManager::RestartClient);
    HideLoading();
    if (!(request->flags & needErrorPopup)) return Call(request->callbacks, code, {});
    AfterReal(beforeMessage, [=] {
        if (!GameInfo::IsPlaying()) ShowError(code, WayOn());
        Call(request->callbacks, code, {});
    });
}

/// A lost request is sent again, and after the last try the player is asked. A request that hasn't blocked the screen
/// does so now, but only if the next try isn't answered at once either, and never over a match, which can go on.
void HttpRequest::Lose(const Request& request, int code) {
    const bool forGood = request->retryCount >= request->lastTry;
    if (forGood && !(request->flags & report)) httpReqList.remove(request);
    if (request->flags & mayBeLost) return;
    constexpr float moment = 0.4f;
    if (request->flags & showLoading)
        ShowLoading();
    else
        AfterReal(moment, [=] {
            if (IsOpen(request) && !GameInfo::IsPlaying()) ShowLoading();
        });
    if (!forGood) return;
    std::erase(awaited, request);
    if (request->flags & needRetry) lost.push_back(request);
    Ask(code, WayOn());
}

bool HttpRequest::IsOpen(const Request& request) {
    const bool waits = request->retryCount < request->lastTry && std::ranges::count(httpReqList, request);
    return request->generation == generation && (request->out || waits);
}

/// A message may replace one that the player hasn't answered yet, so the answer to any of them counts for all lost
/// requests.
std::function<void()> HttpRequest::WayOn() {
    if (lost.empty()) return {};
    return [] {
        for (const Request& request : std::exchange(lost, {})) {
            ShowLoading();
            if (request->flags & report)
                request->lastTry += RetryMaxCount;
            else
                Append(request);
        }
    };
}

/// Shows the message instead of the loading sign. While another answer is awaited, the screen stays blocked behind a
/// mere message. False when there is no screen that could show it.
bool HttpRequest::ShowError(int code, const std::function<void()>& onOk) {
    RequestScreen* screen = RequestScreen::Current();
    if (!screen) return false;
    if (onOk || awaited.empty()) screen->HideLoading();
    screen->ShowErrorPopup(code, onOk);
    return true;
}

/// Asks the player. Without a screen that could do so, the client goes on as if he had pressed OK, since he would wait
/// for ever otherwise.
void HttpRequest::Ask(int code, std::function<void()> onOk) {
    AfterReal(beforeMessage, [code, onOk = std::move(onOk)] {
        if (!ShowError(code, onOk) && onOk) onOk();
    });
}

/// Ends a request, after which the next one may go out at once.
void HttpRequest::Close(const Request& request) {
    httpReqList.remove(request);
    std::erase(awaited, request);
    retryCoolTime = 0;
}

/// The screen is free only when no awaited request is left: otherwise a second tap could buy a second time.
void HttpRequest::HideLoading() {
    RequestScreen* screen = awaited.empty() ? RequestScreen::Current() : nullptr;
    if (screen) screen->HideLoading();
}

int HttpRequest::checkServerState(const Json& data) {
    int code = 0;
    if (const Json maintenance = data["maintenance"]) {
        _serviceState = maintenance["state"].Int();
    } else if (const Json block = data["userBlock"]) {
        _serviceState = 2;
        Data::Account.lastCSCode = block["CSCode"].Text();
        code = ErrorCode::UserBlocked;
    } else {
        _serviceState = 1;
    }
    if (_serviceState != 1) {
        After(beforeMessage, [] {
            if (RequestScreen* screen = RequestScreen::Current()) screen->StartCheckServerState();
        });
    }
    return code;
}

}  // namespace VX::Http

// ---- Whoever shows it

namespace {

std::vector<RequestScreen*>& Standing() {
    static std::vector<RequestScreen*> screens;
    return screens;
}

}  // namespace

RequestScreen::RequestScreen() { Standing().push_back(this); }
RequestScreen::~RequestScreen() { std::erase(Standing(), this); }
RequestScreen* RequestScreen::Current() { return Standing().empty() ? nullptr : Standing().back(); }
