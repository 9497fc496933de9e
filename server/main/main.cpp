/// The club server as a program: HTTP on one side, the clubs' file on the other.
#include <iostream>

#include "server/main/HttpServer.h"
#include "server/main/Pages.h"
#include "server/Server.h"
#include "server/Storage.h"

namespace {

constexpr const char* usage =
    "club-server [--port N] [--data DIR] [--clock FILE] [--listen ADDRESS] [--assets DIR] [--attached]\n"
    "  --port N          0, the default, takes a free port; the one in use is printed\n"
    "  --data DIR        where the clubs are kept; by default the working directory; when their file is\n"
    "                    damaged and none can be saved, the name under which it is kept follows the port\n"
    "  --clock FILE      holds seconds to add to the time, read anew at each request\n"
    "  --listen ADDRESS  by default only this machine is heard\n"
    "  --assets DIR      the game's folder, with server/data, assets/tables and assets/texts\n"
    "  --attached        ends when its input is closed, and so with the program that started it\n";

struct Options {
    std::map<std::string, std::string> texts = {
        {"--port", "0"}, {"--data", "."}, {"--clock", ""}, {"--listen", "127.0.0.1"}, {"--assets", "."}};
    bool attached = false, help = false;

    /// False at what it doesn't know.
    bool Read(std::span<char*> words) {
        for (size_t n = 0; n < words.size(); ++n) {
            const std::string name = words[n];
            if (name == "--help")
                help = true;
            else if (name == "--attached")
                attached = true;
            else if (texts.contains(name) && n + 1 < words.size())
                texts[name] = words[++n];
            else
                return false;
        }
        return true;
    }
};

/// Whatever goes wrong inside is told here, without the request: forms hold keys. Nothing has been changed by it, and
/// with these codes the client asks again.
void Complain(const httplib::Request& request, httplib::Response& response, const std::exception_ptr& error) {
    int code = ErrorCode::ConnectionLost;
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        if (dynamic_cast<const Database::DiskFull*>(&exception)) code = ErrorCode::DiskFull;
        std::cerr << request.path << ": " << exception.what() << std::endl;
    }
    response.status = 500;
    response.set_content(std::to_string(code), "text/plain");
}

/// Any form that the game sends is shorter. A packed one may unpack to far more than came.
constexpr size_t longestForm = 50'000;

void Answer(Server& server, const httplib::Request& request, httplib::Response& response,
            const httplib::ContentReader& read) {
    std::string form;
    const bool whole = read([&](const char* data, size_t size) {
        if (form.size() <= longestForm) form.append(data, size);
        return true;
    });
    const bool sound = whole && form.size() <= longestForm;
    const Server::Reply reply = sound ? server.Answer(request.path, form) : Server::Reply{NotPossible, {}};
    response.status = reply.code ? 400 : 200;
    response.set_content(reply.code ? std::to_string(reply.code) : reply.text, "application/json");
}

void EndWithInput() {
    std::thread([] {
        while (std::cin.get() != std::istream::traits_type::eof()) {
        }
        std::_Exit(0);  // nothing has to be put away: whatever was answered is in the file
    }).detach();
}

void Serve(Options& options) {
    const std::filesystem::path assets = options.texts["--assets"], folder = options.texts["--data"];
    std::filesystem::create_directories(folder);
    LoadData(assets / "server/data", assets / "assets/tables");
    const Repair repair = RepairStorage(folder / "clubs.db");
    if (!repair.damaged.empty())
        std::cerr << "clubs.db was damaged and is kept as " << repair.damaged << "; clubs saved: " << repair.saved
                  << '\n';
    const std::string& address = options.texts["--listen"];
    Server server({folder / "clubs.db", options.texts["--clock"], address == "127.0.0.1"});

    HttpServer http;
    http.Post(".*", [&](const httplib::Request& request, httplib::Response& response,
                        const httplib::ContentReader& read) { Answer(server, request, response, read); });
    http.Get("/(terms|privacy)", [&](const httplib::Request& request, httplib::Response& response) {
        response.set_content(
            LegalPage(assets / "assets/texts", request.matches[1], request.get_param_value("language")),
            "text/html; charset=utf-8");
    });
    http.set_exception_handler(Complain);

    const int port = http.Bind(address, std::stoi(options.texts["--port"]));
    std::cout << port << ' ' << (repair.saved ? "" : repair.damaged) << std::endl;
    if (options.attached) EndWithInput();
    http.listen_after_bind();
}

}  // namespace

int main(int count, char** arguments) {
    Options options;
    const bool known = options.Read({arguments + 1, size_t(count) - 1});
    if (!known || options.help) {
        (known ? std::cout : std::cerr) << usage;
        return known ? 0 : 2;
    }
    try {
        Serve(options);
        return 0;
    } catch (const std::exception& exception) {
        std::cerr << "club-server: " << exception.what() << '\n';
        return 1;
    }
}
