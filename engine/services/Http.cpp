#include "engine/services/Http.h"

#include <curl/curl.h>

#include <chrono>

#include "engine/core/Log.h"

namespace {

struct Request {
    std::string text;
    std::function<void(Http::Reply)> done;
};

struct Client {
    Client() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        transfers = curl_multi_init();
    }

    CURLM* transfers;
    std::map<CURL*, Request> requests;
};

/// Never destroyed, since the last requests may outlive everything else at the program's end.
Client& TheClient() {
    static Client& client = *new Client;
    return client;
}

size_t Receive(const char* bytes, size_t, size_t count, void* text) {
    static_cast<std::string*>(text)->append(bytes, count);
    return count;
}

std::string Encoded(const Form& form) {
    std::string body;
    const auto append = [&](const std::string& text) {
        char* escaped = curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size()));
        body += escaped;
        curl_free(escaped);
    };
    for (const auto& [name, value] : form.Fields()) {
        if (!body.empty()) body += '&';
        append(name);
        body += '=';
        append(value);
    }
    return body;
}

Http::Outcome OutcomeOf(CURL* transfer, CURLcode result) {
    long status = 0;
    curl_easy_getinfo(transfer, CURLINFO_RESPONSE_CODE, &status);
    if (result != CURLE_OK) return Http::Outcome::NoConnection;
    return status >= 200 && status < 300 ? Http::Outcome::Success : Http::Outcome::Refused;
}

/// Whether a form may be sent there. Forms hold keys, so they leave this machine only encrypted.
bool IsPrivate(const std::string& address) {
    CURLU* url = curl_url();
    char *scheme = nullptr, *host = nullptr;
    curl_url_set(url, CURLUPART_URL, address.c_str(), 0);
    curl_url_get(url, CURLUPART_SCHEME, &scheme, 0);
    curl_url_get(url, CURLUPART_HOST, &host, 0);
    constexpr std::array here = {"localhost", "127.0.0.1", "[::1]"};
    const bool known = scheme && host;
    const bool result = known && (std::string_view(scheme) == "https" || std::ranges::count(here, std::string(host)));
    curl_free(scheme);
    curl_free(host);
    curl_url_cleanup(url);
    return result;
}

/// Ends the transfer and forgets the request.
Request Release(CURL* transfer) {
    Client& client = TheClient();
    Request request = std::move(client.requests.extract(transfer).mapped());
    curl_multi_remove_handle(client.transfers, transfer);
    curl_easy_cleanup(transfer);
    return request;
}

}  // namespace

void Form::Set(std::string_view name, std::string value) {
    for (auto& [known, old] : fields) {
        if (known == name) {
            old = std::move(value);
            return;
        }
    }
    fields.emplace_back(name, std::move(value));
}

void Http::Post(const std::string& address, const Form& form, float seconds, std::function<void(Reply)> done) {
    Client& client = TheClient();
    CURL* transfer = curl_easy_init();
    Request& request = client.requests.emplace(transfer, Request{{}, std::move(done)}).first->second;

    const std::string body = Encoded(form);
    // Without an address it fails like any other that can't be reached.
    curl_easy_setopt(transfer, CURLOPT_URL, IsPrivate(address) ? address.c_str() : "");
    curl_easy_setopt(transfer, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(transfer, CURLOPT_NOPROXY, "localhost,127.0.0.1,::1");  // where forms go unsealed
    curl_easy_setopt(transfer, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(transfer, CURLOPT_TIMEOUT_MS, static_cast<long>(seconds * 1000));
    curl_easy_setopt(transfer, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
    curl_easy_setopt(transfer, CURLOPT_COPYPOSTFIELDS, body.data());
    curl_easy_setopt(transfer, CURLOPT_WRITEFUNCTION, Receive);
    curl_easy_setopt(transfer, CURLOPT_WRITEDATA, &request.text);
    curl_multi_add_handle(client.transfers, transfer);
    int count = 0;
    curl_multi_perform(client.transfers, &count);  // the request leaves now, not with the next frame
}

namespace {

/// Calls back for all that have ended; false when there are none.
bool HandOver() {
    Client& client = TheClient();
    int count = 0;
    bool any = false;
    curl_multi_perform(client.transfers, &count);
    while (const CURLMsg* message = curl_multi_info_read(client.transfers, &count)) {
        const Http::Outcome outcome = OutcomeOf(message->easy_handle, message->data.result);
        Request request = Release(message->easy_handle);
        if (outcome == Http::Outcome::NoConnection) request.text.clear();
        Guarded([&] { request.done({outcome, std::move(request.text)}); }, "an answer from the server");
        any = true;
    }
    return any;
}

}  // namespace

/// An answer often leads to the next request, and a server on the same machine answers that within a millisecond.
/// Waiting for it here takes less time than waiting for the next frame.
void Http::Poll() {
    using namespace std::chrono;
    constexpr milliseconds patience(8);
    if (!HandOver()) return;
    const auto begin = steady_clock::now();
    for (auto left = patience; Pending() > 0 && left.count() > 0;) {
        curl_multi_poll(TheClient().transfers, nullptr, 0, int(left.count()), nullptr);
        HandOver();
        left = patience - duration_cast<milliseconds>(steady_clock::now() - begin);
    }
}

size_t Http::Pending() { return TheClient().requests.size(); }
