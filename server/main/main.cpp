/// The club server as a program: HTTP on one side, the clubs' file on the other.
#include <httplib.h>
#include <iostream>

#include "server/Server.h"

namespace {

constexpr const char* usage =
    "club-server [--port N] [--data DIR] [--clock FILE] [--listen ADDRESS] [--assets DIR] [--attached]\n"
    "  --port N          0, the default, takes a free port; the one in use is printed\n"
    "  --data DIR        where the clubs are kept; by default the working directory\n"
    "  --clock FILE      holds seconds to add to the time, read anew at each request\n"
    "  --listen ADDRESS  by default only this machine is heard\n"
    "  --assets DIR      the game's folder, with server/data and assets/tables\n"
    "  --attached        ends when its input is closed, and so with the program that started it\n";

}  // namespace

int main(int count, char** arguments) {
    std::map<std::string, std::string> options = {
        {"--port", "0"}, {"--data", "."}, {"--clock", ""}, {"--listen", "127.0.0.1"}, {"--assets", "."}};
    bool attached = false;
    for (int n = 1; n < count; ++n) {
        const std::string name = arguments[n];
        if (name == "--help") {
            std::cout << usage;
            return 0;
        }
        if (name == "--attached") {
            attached = true;
        } else if (options.contains(name) && n + 1 < count) {
            options[name] = arguments[++n];
        } else {
            std::cerr << usage;
            return 2;
        }
    }

    try {
        const std::filesystem::path assets = options["--assets"], folder = options["--data"];
        std::filesystem::create_directories(folder);
        LoadData(assets / "server/data", assets / "assets/tables");
        const std::string& address = options["--listen"];
        Server server({folder / "clubs.db", options["--clock"], address == "127.0.0.1"});

        httplib::Server http;
        http.set_tcp_nodelay(true);
        http.set_keep_alive_max_count(1'000'000);
        // Each open connection holds a thread.
        http.new_task_queue = [] { return new httplib::ThreadPool(64); };
        http.Post(".*", [&](const httplib::Request& request, httplib::Response& response) {
            const Server::Reply reply = server.Answer(request.path, request.body);
            response.status = reply.code ? 400 : 200;
            response.set_content(reply.code ? std::to_string(reply.code) : reply.text, "application/json");
        });
        // Whatever goes wrong inside is told here, without the request: forms hold keys. Nothing has been changed by
        // it, and with this code the client asks again.
        http.set_exception_handler(
            [](const httplib::Request& request, httplib::Response& response, std::exception_ptr error) {
                try {
                    std::rethrow_exception(error);
                } catch (const std::exception& exception) {
                    std::cerr << request.path << ": " << exception.what() << std::endl;
                }
                response.status = 500;
                response.set_content("100", "text/plain");
            });

        const int wanted = std::stoi(options["--port"]);
        const int port = wanted ? (http.bind_to_port(address.c_str(), wanted) ? wanted : -1)
                                : http.bind_to_any_port(address.c_str());
        if (port < 0) throw std::runtime_error("port " + options["--port"] + " is taken");
        std::cout << port << std::endl;
        if (attached) {
            // Nothing has to be put away: whatever was answered is in the file.
            std::thread([] {
                while (std::cin.get() != std::istream::traits_type::eof()) {
                }
                std::_Exit(0);
            }).detach();
        }
        http.listen_after_bind();
        return 0;
    } catch (const std::exception& exception) {
        std::cerr << "club-server: " << exception.what() << '\n';
        return 1;
    }
}
