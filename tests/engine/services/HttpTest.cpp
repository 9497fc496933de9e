/*
 * Runs the HTTP client against a small server in the same process and checks the outcome, the text
 * and the order that its callbacks get. Http::Post returns without calling back; the callbacks run
 * inside Http::Poll, on the test's own thread, so they can change the test's variables without a
 * lock. Each test therefore posts first and then polls until nothing is pending, while all that
 * the callbacks refer to is still in scope.
 */
#include "engine/services/Http.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <thread>

namespace {

/// Answers each connection by the path that it asks for.
class TinyServer {
public:
    TinyServer() {
        listening = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof place;
        bind(listening, reinterpret_cast<sockaddr*>(&place), size);
        listen(listening, 16);
        // The port was left at zero, so the system has picked a free one, which is read back here
        // for the address.
        getsockname(listening, reinterpret_cast<sockaddr*>(&place), &size);
        address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
        accepting = std::thread([this] {
            for (int peer; (peer = accept(listening, nullptr, nullptr)) >= 0;) {
                answering.emplace_back([peer] { Answer(peer); });
            }
        });
    }
    // Shutdown makes the waiting accept fail, which ends the accepting thread. It is joined before
    // the descriptor is closed and before answering is walked, since until then it still uses
    // both.
    ~TinyServer() {
        shutdown(listening, SHUT_RDWR);
        accepting.join();
        close(listening);
        for (std::thread& thread : answering) thread.join();
    }

    std::string address;

private:
    static void Answer(int peer) {
        std::string request;
        std::array<char, 4096> part;
        size_t head = request.npos;
        const auto expected = [&] { return std::stoul(request.substr(request.find("Content-Length: ") + 16)); };
        // Reads up to the blank line and then as many bytes as the header promises. The || keeps
        // expected from looking for a length before the header is complete.
        while ((head = request.find("\r\n\r\n")) == request.npos || request.size() < head + 4 + expected()) {
            const ssize_t count = read(peer, part.data(), part.size());
            if (count <= 0) break;
            request.append(part.data(), static_cast<size_t>(count));
        }
        const std::string body = request.substr(std::min(request.size(), head + 4));
        // Skips the five characters of "POST ": in "POST /echo HTTP/1.1" the next space is at 10,
        // so the path has 10 - 5 characters.
        const std::string path = request.substr(5, request.find(' ', 5) - 5);
        std::string status = "200 OK", more;
        size_t length = body.size();
        if (path == "/refuse") status = "400 Bad Request";
        if (path == "/elsewhere") status = "302 Found", more = "Location: /echo\r\n";
        if (path == "/broken") length += 100;
        if (path == "/slow") std::this_thread::sleep_for(std::chrono::milliseconds(400));
        const std::string answer = "HTTP/1.1 " + status + "\r\nConnection: close\r\n" + more +
                                   "Content-Length: " + std::to_string(length) + "\r\n\r\n" + body;
        // A client whose time ran out may have hung up already; without MSG_NOSIGNAL the write
        // could raise SIGPIPE and end the whole test process.
        send(peer, answer.data(), answer.size(), MSG_NOSIGNAL);
        close(peer);
    }

    int listening;
    std::thread accepting;
    std::vector<std::thread> answering;
};

// Asks anew after each Poll, so requests that a callback posts are waited for too.
void PollUntilAnswered() {
    while (Http::Pending() > 0) {
        Http::Poll();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

}  // namespace

TEST(Http, HasThreeOutcomes) {
    TinyServer server;
    Form form;
    form.Set("id", "7");
    form.Set("name", "Ann & Bob=é");
    // Replaces the first value, yet id keeps its place before name.
    form.Set("id", "8");
    const std::string sent = "id=8&name=Ann%20%26%20Bob%3D%C3%A9";

    struct Case {
        std::string address;
        Http::Outcome outcome;
        std::string text;
    };
    // A status such as 400 or 302 still hands over the body. The redirect isn't followed, or /echo
    // would have made it a Success.
    const Case cases[] = {
        {server.address + "/echo", Http::Outcome::Success, sent},
        {server.address + "/refuse", Http::Outcome::Refused, sent},
        {server.address + "/elsewhere", Http::Outcome::Refused, sent},
        {server.address + "/broken", Http::Outcome::NoConnection, ""},
        {server.address + "/slow", Http::Outcome::NoConnection, ""},
        {"http://127.0.0.1:1/echo", Http::Outcome::NoConnection, ""},
        // This name isn't known to be this machine's, and the form would travel in the open.
        {"http://localhost." + server.address.substr(server.address.rfind(':')) + "/echo", Http::Outcome::NoConnection,
         ""},
        {"file:///etc/passwd", Http::Outcome::NoConnection, ""},
        {"", Http::Outcome::NoConnection, ""},
    };
    int answers = 0;
    for (const Case& c : cases) {
        // The limit of 0.2 seconds runs out while /slow still sleeps its 400 ms.
        Http::Post(c.address, form, 0.2f, [&](const Http::Reply& reply) {
            ++answers;
            EXPECT_EQ(reply.outcome, c.outcome) << c.address;
            EXPECT_EQ(reply.text, c.text) << c.address;
        });
    }
    EXPECT_EQ(answers, 0) << "an answer came from outside Poll";
    PollUntilAnswered();
    EXPECT_EQ(answers, static_cast<int>(std::size(cases)));
}

/// They go in the open, so no proxy may see them.
TEST(Http, SendsFormsWithinThisMachineDirectly) {
    TinyServer proxy;
    // A request that went through this server would come back with a 200 and count as a Success.
    setenv("http_proxy", proxy.address.c_str(), 1);
    for (const char* address : {"http://localhost:1/", "http://127.0.0.1:1/", "http://[::1]:1/"})
        Http::Post(address, {}, 2, [address](const Http::Reply& reply) {
            EXPECT_EQ(reply.outcome, Http::Outcome::NoConnection) << address;
        });
    PollUntilAnswered();
    unsetenv("http_proxy");
}

TEST(Http, SendsSeveralAtOnce) {
    TinyServer server;
    std::string order;
    Http::Post(server.address + "/slow", {}, 2, [&](const Http::Reply&) { order += "slow "; });
    Http::Post(server.address + "/echo", {}, 2, [&](const Http::Reply&) {
        order += "quick ";
        Http::Post(server.address + "/echo", {}, 2, [&](const Http::Reply&) { order += "next "; });
        // The error must neither leave Poll nor keep the two other callbacks from running.
        throw std::runtime_error("this callback fails");
    });
    PollUntilAnswered();
    EXPECT_EQ(order, "quick next slow ");
}
