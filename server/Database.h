/// An SQLite file. Every statement is prepared; values never become part of its text.
#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/Common.h"

struct sqlite3;
struct sqlite3_stmt;

class Database {
public:
    using Value = std::variant<int64_t, std::string>;
    using Rows = std::vector<std::vector<std::string>>;

    /// An error although nothing is wrong with the file itself.
    struct Unusable : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    /// Nothing can be written until somebody makes room.
    struct DiskFull : Unusable {
        using Unusable::Unusable;
        /// Whether an error of the system means this. There may be room on the disk, but not for this user or this
        /// file.
        static bool Means(int error) { return error == ENOSPC || error == EDQUOT || error == EFBIG; }
    };
    /// Nothing can be written until somebody allows it.
    struct NotWritable : Unusable {
        using Unusable::Unusable;
    };
    /// Whether every part of a file can be read, indices included.
    static bool IsSound(const std::filesystem::path& file);
    explicit Database(const std::filesystem::path& file);
    /// Opens a damaged file to read what is left of it. The file stays as it is.
    static std::unique_ptr<Database> OpenDamaged(const std::filesystem::path& file);
    ~Database();
    Database(const Database&) = delete;

    /// Runs one statement and hands back its rows, all columns as text. The statement is a literal.
    template <class... Values>
    Rows Run(const char* sql, const Values&... values) {
        return Execute(sql, {Bound(values)...});
    }

    /// Everything until Commit happens together, or not at all.
    class Transaction {
    public:
        explicit Transaction(Database& database) : database(database) { database.Run("BEGIN IMMEDIATE"); }
        ~Transaction();
        void Commit() { database.Run("COMMIT"); }

    private:
        Database& database;
    };

private:
    friend class LogMover;
    Database() = default;
    static Value Bound(std::string_view text) { return std::string(text); }
    static Value Bound(std::integral auto number) { return int64_t(number); }
    Rows Execute(const char* sql, const std::vector<Value>& values);
    [[noreturn]] void Fail(const char* sql) const;

    sqlite3* handle = nullptr;
    std::unordered_map<const char*, sqlite3_stmt*> statements;
};

/// Moves changes from the write-ahead log into the file, on a thread and a connection of its own, so that commits don't
/// wait for the disk. If the server is killed, changes that haven't been moved yet are still in the log.
class LogMover {
public:
    /// `commits` has to be locked during each commit.
    LogMover(Database& database, const std::filesystem::path& file, std::mutex& commits);
    ~LogMover();
    /// Empties the log at once, after a move that is under way. The caller has locked `commits`.
    void MoveAll();

private:
    void Run();
    void Move(int mode);

    Database& database;
    Database own;
    std::mutex& commits;
    int pages = 0;  // in the log after the last commit
    bool over = false;
    std::condition_variable news;  // tells the thread that one of these two has changed
    std::thread thread;
};
