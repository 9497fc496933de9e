/// HTTP for clients who may be slow, or mean harm. Each connection has a thread of its own, and ends when a request is
/// longer than any that the game sends, or takes too long.
#pragma once

#include <httplib.h>

class HttpServer : public httplib::Server {
public:
    HttpServer();
    /// Returns the port in use; 0 takes a free one.
    int Bind(const std::string& address, int port);

private:
    bool process_and_close_socket(socket_t socket) override;
};
