#include "server/main/HttpServer.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <chrono>

namespace {

using std::chrono::steady_clock, std::chrono::seconds;

constexpr size_t longestRequest = 100'000;  // bytes, headers included
constexpr seconds slowestRequest{10}, idle{5};

class Threads : public httplib::TaskQueue {
    void enqueue(std::function<void()> connection) override {
        try {
            std::thread(connection).detach();
        } catch (const std::system_error&) {
            connection();  // there are too many: the next one waits for this one
        }
    }
    void shutdown() override { std::_Exit(1); }  // the server can't accept connections any more
};

/// The library's own stream would read headers without end.
class Connection : public httplib::Stream {
public:
    explicit Connection(socket_t handle) : handle(handle) {}
    ~Connection() override {
        ::shutdown(handle, SHUT_RDWR);
        ::close(handle);
    }

    /// False when no other request comes.
    bool AwaitRequest() {
        if (!allowed) return false;  // the rest of the last request would be taken for a new one
        allowed = longestRequest;
        deadline = steady_clock::now() + idle;
        const bool comes = next < end || IsReady(POLLIN);
        deadline = steady_clock::now() + slowestRequest;
        return comes;
    }

    ssize_t read(char* to, size_t size) override {
        if (next == end) {
            if (!allowed || !IsReady(POLLIN)) return -1;
            const ssize_t received = ::recv(handle, buffer.data(), std::min(buffer.size(), allowed), 0);
            if (received <= 0) return received;
            allowed -= size_t(received);
            next = 0;
            end = size_t(received);
        }
        size = std::min(size, end - next);
        std::copy_n(&buffer[next], size, to);
        next += size;
        return ssize_t(size);
    }
    ssize_t write(const char* from, size_t size) override {
        return IsReady(POLLOUT) ? ::send(handle, from, size, MSG_NOSIGNAL) : -1;
    }

    bool is_readable() const override { return next < end || IsReady(POLLIN); }
    bool is_writable() const override { return IsReady(POLLOUT); }
    socket_t socket() const override { return handle; }
    void get_remote_ip_and_port(std::string&, int&) const override {}  // the library's caller never needs them
    void get_local_ip_and_port(std::string&, int&) const override {}

private:
    /// Waits until the deadline.
    bool IsReady(short what) const {
        using std::chrono::milliseconds;
        const auto left = std::chrono::duration_cast<milliseconds>(deadline - steady_clock::now());
        pollfd wanted{handle, what, 0};
        return ::poll(&wanted, 1, int(std::max(left, milliseconds(0)).count())) > 0;
    }

    socket_t handle;
    std::array<char, 4096> buffer{};
    size_t next = 0, end = 0;  // bytes that have come and haven't been read yet
    size_t allowed = longestRequest;
    steady_clock::time_point deadline;
};

}  // namespace

HttpServer::HttpServer() {
    set_tcp_nodelay(true);
    new_task_queue = [] { return new Threads; };
}

int HttpServer::Bind(const std::string& address, int port) {
    const int bound = port ? (bind_to_port(address, port) ? port : -1) : bind_to_any_port(address);
    if (bound < 0) throw std::runtime_error("port " + std::to_string(port) + " is taken");
    // The library lets only five connections wait. Others that come at the same time would try again a second later.
    ::listen(svr_sock_, SOMAXCONN);
    return bound;
}

bool HttpServer::process_and_close_socket(socket_t socket) {
    Connection connection(socket);
    bool closed = false;
    while (!closed && connection.AwaitRequest() && process_request(connection, false, closed, nullptr)) {
    }
    return true;
}
