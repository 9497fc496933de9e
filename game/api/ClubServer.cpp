#include "game/api/ClubServer.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "game/api/NetworkManager.h"

ClubServer::ClubServer(std::vector<std::string> given) : options(std::move(given)) {
    options.push_back("--attached");
    Start();
}

void ClubServer::Start() {
    std::error_code none;
    std::string program = std::filesystem::read_symlink("/proc/self/exe", none).replace_filename("club-server");
    std::vector<char*> arguments = {program.data()};
    for (std::string& option : options) arguments.push_back(option.data());
    arguments.push_back(nullptr);

    std::array<int, 2> in{}, out{};
    if (pipe2(in.data(), O_CLOEXEC) != 0) return;
    if (pipe2(out.data(), O_CLOEXEC) != 0) {
        close(in[0]);
        close(in[1]);
        return;
    }
    posix_spawn_file_actions_t ends;
    posix_spawn_file_actions_init(&ends);
    posix_spawn_file_actions_adddup2(&ends, in[0], STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&ends, out[1], STDOUT_FILENO);
    // Other threads may be talking to programs of their own at this moment. If the server inherited an end of their
    // pipes, these threads would wait for ever.
    posix_spawn_file_actions_addclosefrom_np(&ends, STDERR_FILENO + 1);
    // Ctrl+C in a terminal ends the game, but must not end its server first: the last requests would stay unanswered.
    posix_spawnattr_t apart;
    posix_spawnattr_init(&apart);
    posix_spawnattr_setflags(&apart, POSIX_SPAWN_SETPGROUP);
    const bool started = posix_spawn(&process, program.c_str(), &ends, &apart, arguments.data(), environ) == 0;
    posix_spawnattr_destroy(&apart);
    posix_spawn_file_actions_destroy(&ends);
    close(in[0]);
    close(out[1]);
    input = in[1];

    // The server's first line holds its port, and perhaps news of the clubs' file.
    std::string said;
    for (char letter = 0; started && read(out[0], &letter, 1) == 1 && letter != '\n';) said += letter;
    close(out[0]);
    std::string port;
    std::istringstream(said) >> port >> news.text >> news.file;
    if (port.empty()) {
        Log::Error("the club server can't be started: ", program);
        return Stop();
    }
    if (address.empty()) options.insert(options.end(), {"--port", port});  // for the next time
    address = "http://127.0.0.1:" + port;
}

void ClubServer::KeepRunning() { Loop::At(Phase::Requests, std::bind_front(&ClubServer::Revive, this), this); }

void ClubServer::Revive() {
    if (process > 0 && waitpid(process, nullptr, WNOHANG) != process) return;
    constexpr double pause = 3;  // in seconds, when it can't be started
    if (process <= 0 && Clock::realNow - lastStart < pause) return;
    lastStart = Clock::realNow;
    Log::Error("the club server doesn't run and is started again");
    process = 0;
    Stop();
    Start();
    if (NetworkManager::_addrGameServer.empty()) NetworkManager::_addrGameServer = address;
}

void ClubServer::Stop() {
    if (input >= 0) close(std::exchange(input, -1));
    if (process > 0) waitpid(std::exchange(process, 0), nullptr, 0);
}

ClubServer::~ClubServer() {
    Loop::Forget(this);
    Stop();
}
