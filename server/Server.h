/// The club server: answers requests, one after another, for all clubs that are kept in one file. Whatever stands
/// between it and the clients (a network, a test) only hands over texts.
#pragma once

#include <mutex>

#include "server/Database.h"
#include "server/Request.h"

class Server {
public:
    struct Settings {
        std::filesystem::path file;   // where the clubs are kept
        std::filesystem::path clock;  // a file with seconds to add to the time, read at each request; may be empty
    };
    explicit Server(const Settings& settings);

    /// A JSON text with the code 0, or the code of the refusal without any text.
    struct Reply {
        int code = 0;
        std::string text;
    };
    Reply Answer(std::string_view path, std::string_view form);
    /// Moves what was written ahead into the clubs' file, and copies that.
    void Settle();
    /// The paths of all operations.
    std::vector<std::string_view> Paths() const;

private:
    Moment Now() const;
    Reply AnswerAnyone(const Operation& operation, const Form& form, Moment now);
    Reply AnswerClub(const Operation& operation, const Form& form, Moment now, std::string_view hash);

    Settings settings;
    Database database;
    std::unordered_map<std::string_view, const Operation*> operations;
    std::mutex mutex;
    LogMover mover;
};
