#include "engine/core/Loop.h"
#include "engine/services/Files.h"
#include "game/api/Account.h"
#include "game/api/ClubServer.h"
#include "game/api/NetworkManager.h"
#include "game/api/Player.h"
#include "game/core/kuJsonTable.h"
#include "game/records/PlayerTables.h"
#include "game/records/Tactics.h"
#include "tests/bench/Bench.h"

namespace {

template <class Request, class... Arguments>
void Ask(const Request& request, const Arguments&... arguments) {
    bool answered = false;
    request(arguments..., [&](int, const Json&) { answered = true; });
    while (!answered) {
        Loop::Step(0.01f);
        Http::Poll();
    }
}

/// What the server tells of a new club, which has its players, its town and all the prices already.
std::string LoginReply() {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "rimward-bench";
    std::filesystem::remove_all(folder);
    PlayerFiles::SetFolder(folder);
    const ClubServer server({"--data", folder / "clubs"});
    NetworkManager::_addrGameServer = server.address;
    std::string text;
    const auto usual = std::exchange(VX::Http::HttpRequest::post, [&](const std::string& uri, const Form& data,
                                                                      std::function<void(Http::Reply)> done) {
        Http::Post(uri, data, 3, [&text, done](const Http::Reply& reply) {
            text = reply.text;
            done(reply);
        });
    });
    Ask(VX::Http::Account::Create, "Hoopers");
    Ask(VX::Http::Account::Login);
    Ask(VX::Http::Player::AddNewPlayer, std::vector{1, 2, 3, 1, 4});
    Ask(VX::Http::Account::GetInfo);
    VX::Http::HttpRequest::post = usual;
    std::filesystem::remove_all(folder);
    return text;
}

Budget login{"the login reply of a club, copied into the records", 5, "ms", [] {
                 kuJsonTable::loadFromFile("9_Table/Player", "Player", "ID");
                 TacticsOffense::Load();
                 TacticsDefense::Load();
                 PlayerLevelTable::Load();
                 PlayerRankTable::Load();
                 const std::string reply = LoginReply();
                 return Milliseconds(100, [&] { VX::Http::AccountRes::GetInfo(Json::Parse(reply)); });
             }};

}  // namespace
