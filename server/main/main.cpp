// The club server as a program: HTTP on one side, the clubs' file on the other.
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>

#include <iostream>

#include "server/main/HttpServer.h"
#include "server/main/Pages.h"
#include "server/Server.h"
#include "server/Storage.h"

namespace {

constexpr const char* usage =
    "club-server [--port N] [--data DIR] [--clock FILE] [--listen ADDRESS] [--assets DIR] [--attached]\n"
    "  --port N          0, the default, takes a free port; the one in use is printed\n"
    "  --data DIR        where the clubs are kept; by default the working directory; CLUBS_DAMAGED and a\n"
    "                    name follow the port when their file is damaged, kept under that name, and none could\n"
    "                    be saved; CHANGES_LOST when only the last changes before a crash are gone\n"
    "  --clock FILE      holds seconds to add to the time, read anew at each request\n"
    "  --listen ADDRESS  by default only this machine is heard\n"
    "  --assets DIR      the game's folder, with server/data, assets/tables and assets/texts\n"
    "  --attached        ends when its input is closed, and so with the program that started it\n";

struct Options {
    std::map<std::string, std::string> texts = {
        {"--port", "0"}, {"--data", "."}, {"--clock", ""}, {"--listen", "127.0.0.1"}, {"--assets", "."}};
    bool attached = false, help = false;

    /// Returns false at an unknown option.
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

/// The code for an error. With any of these codes the client asks again. Those about the disk tell the player what he
/// can do.
int CodeOf(const std::exception& error) {
    const auto* file = dynamic_cast<const std::filesystem::filesystem_error*>(&error);
    if (dynamic_cast<const Database::DiskFull*>(&error) || (file && Database::DiskFull::Means(file->code().value())))
        return ErrorCode::DiskFull;
    return file || dynamic_cast<const Database::NotWritable*>(&error) ? ErrorCode::NotWritable
                                                                      : ErrorCode::ConnectionLost;
}

/// Logs an error inside the server, without the request, since forms hold keys. The failed request has changed nothing,
/// and the code makes the client ask again.
void Complain(const httplib::Request& request, httplib::Response& response, const std::exception_ptr& error) {
    int code = ErrorCode::ConnectionLost;
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        code = CodeOf(exception);
        std::cerr << request.path << ": " << exception.what() << std::endl;
    }
    response.status = 500;
    response.set_content(std::to_string(code), "text/plain");
}

/// The server with the clubs' file. A server that a game has started goes on even if the disk is full or locked: each
/// request tries again, and the player is told what is wrong.
class Clubs {
public:
    explicit Clubs(Options& options) : options(options) {}

    /// Hands back what has to be told to the player.
    std::string Begin() {
        try {
            Open();
        } catch (const std::exception& exception) {
            if (!options.attached) throw;
            std::cerr << "club-server: " << exception.what() << std::endl;
        }
        begun = true;
        return told = News();
    }

    Server& Open() {
        const std::scoped_lock one(opening);
        if (server) return *server;
        const std::filesystem::path folder = options.texts["--data"];
        std::filesystem::create_directories(folder);
        Claim(folder);
        repair = RepairStorage(folder / "clubs.db");
        if (!repair.damaged.empty())
            std::cerr << "clubs.db was damaged and is kept as " << repair.damaged << "; clubs saved: " << repair.saved
                      << std::endl;
        if (begun && News() != told) std::_Exit(1);  // the game starts the server again, and reads the news then
        server.emplace(Server::Settings{folder / "clubs.db", options.texts["--clock"]});
        if (options.attached) server->Settle();  // servers that run alone have backups
        return *server;
    }

    /// At the end everything is moved into the one file: a damaged byte there costs less than one in the log.
    void End() {
        const std::scoped_lock one(opening);
        if (server) server->Settle();
    }

private:
    /// When the game is open twice, only one server works on the clubs: SQLite may lose changes when two move its log.
    void Claim(const std::filesystem::path& folder) {
        using namespace std::chrono_literals;
        if (claim < 0) claim = open(folder.c_str(), O_RDONLY | O_CLOEXEC);
        // At the start, the server of the last game may be about to end. Later there is no time to wait: a request
        // would be answered too late.
        const auto patience = std::chrono::steady_clock::now() + (begun ? 0s : 3s);
        while (flock(claim, LOCK_EX | LOCK_NB) != 0) {
            if (std::chrono::steady_clock::now() > patience)
                throw Database::NotWritable("another club server works in " + folder.string());
            std::this_thread::sleep_for(20ms);
        }
    }
    /// A text of the game, perhaps with the name of a file.
    std::string News() const {
        if (repair.lacksChanges) return "CHANGES_LOST";
        return repair.damaged.empty() || repair.saved ? "" : "CLUBS_DAMAGED " + repair.damaged;
    }

    Options& options;
    std::mutex opening;
    Repair repair;
    std::string told;
    std::optional<Server> server;
    int claim = -1;  // the folder, locked as long as this program runs
    bool begun = false;
};

/// Any form that the game sends is shorter. A packed one may unpack to far more than came.
constexpr size_t longestForm = 50'000;

void Answer(Clubs& clubs, const httplib::Request& request, httplib::Response& response,
            const httplib::ContentReader& read) {
    std::string form;
    const bool whole = read([&](const char* data, size_t size) {
        if (form.size() <= longestForm) form.append(data, size);
        return true;
    });
    const bool sound = whole && form.size() <= longestForm;
    const Server::Reply reply = sound ? clubs.Open().Answer(request.path, form) : Server::Reply{NotPossible, {}};
    response.status = reply.code ? 400 : 200;
    response.set_content(reply.code ? std::to_string(reply.code) : reply.text, "application/json");
}

void EndWithInput(Clubs& clubs) {
    std::thread([&clubs] {
        while (std::cin.get() != std::istream::traits_type::eof()) {
        }
        try {
            clubs.End();
        } catch (const std::exception& exception) {
            std::cerr << "club-server: " << exception.what() << std::endl;  // the next start will move the log
        }
        std::_Exit(0);
    }).detach();
}

void Serve(Options& options) {
    const std::filesystem::path assets = options.texts["--assets"];
    LoadData(assets / "server/data", assets / "assets/tables");
    Clubs clubs(options);
    const std::string news = clubs.Begin();

    HttpServer http;
    http.Post(".*", [&](const httplib::Request& request, httplib::Response& response,
                        const httplib::ContentReader& read) { Answer(clubs, request, response, read); });
    http.Get("/(terms|privacy)", [&](const httplib::Request& request, httplib::Response& response) {
        response.set_content(
            LegalPage(assets / "assets/texts", request.matches[1], request.get_param_value("language")),
            "text/html; charset=utf-8");
    });
    http.set_exception_handler(Complain);

    const int port = http.Bind(options.texts["--listen"], std::stoi(options.texts["--port"]));
    std::cout << port << ' ' << news << std::endl;
    if (options.attached) EndWithInput(clubs);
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
    umask(077);  // the clubs' file is nobody else's
    try {
        Serve(options);
        return 0;
    } catch (const std::exception& exception) {
        std::cerr << "club-server: " << exception.what() << '\n';
        return 1;
    }
}
