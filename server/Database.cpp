#include "server/Database.h"

#include <sqlite3.h>
#include <unistd.h>

bool Database::IsSound(const std::filesystem::path& file) {
    constexpr size_t smallest = 512;  // SQLite takes what is shorter for a new file
    if (std::filesystem::file_size(file) < smallest) return false;
    sqlite3* handle = nullptr;
    bool complains = false;
    const auto hear = [](void* complains, int, char** columns, char**) {
        *static_cast<bool*>(complains) = std::string_view(columns[0]) != "ok";
        return 0;
    };
    int outcome = sqlite3_open(file.c_str(), &handle);
    sqlite3_db_config(handle, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);  // closing would delete the log otherwise
    if (outcome == SQLITE_OK) outcome = sqlite3_exec(handle, "PRAGMA integrity_check(1)", hear, &complains, nullptr);
    // A damaged byte in the file's header can make it read-only.
    complains = complains || (sqlite3_db_readonly(handle, "main") == 1 && access(file.c_str(), W_OK) == 0);
    sqlite3_close(handle);
    // A full disk, or another program that works on the file, is no damage.
    return !complains && outcome != SQLITE_NOTADB && outcome != SQLITE_CORRUPT;
}

/// The file is closed again whatever fails, since the other constructor has done its part by then.
Database::Database(const std::filesystem::path& file) : Database() {
    if (sqlite3_open(file.c_str(), &handle) != SQLITE_OK) Fail(file.c_str());
    constexpr int patience = 2000;  // in milliseconds, while another server works on the same file
    sqlite3_busy_timeout(handle, patience);
    // With a write-ahead log, a commit survives a crash of the process at once. A power cut can only take the last
    // requests, and those as a whole.
    Run("PRAGMA journal_mode = WAL");
    Run("PRAGMA synchronous = NORMAL");
}

std::unique_ptr<Database> Database::OpenDamaged(const std::filesystem::path& file) {
    std::unique_ptr<Database> database(new Database());
    sqlite3_open_v2(file.c_str(), &database->handle, SQLITE_OPEN_READWRITE, nullptr);
    sqlite3_db_config(database->handle, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    // Without this, nothing could be read from a file that was cut short. Failures of the disk are still reported to
    // the reader.
    sqlite3_exec(database->handle, "PRAGMA writable_schema = ON", nullptr, nullptr, nullptr);
    return database;
}

Database::~Database() {
    for (const auto& [sql, statement] : statements) sqlite3_finalize(statement);
    sqlite3_close(handle);
}

/// A commit that failed may have ended the transaction by itself.
Database::Transaction::~Transaction() {
    if (!sqlite3_get_autocommit(database.handle)) sqlite3_exec(database.handle, "ROLLBACK", nullptr, nullptr, nullptr);
}

Database::Rows Database::Execute(const char* sql, const std::vector<Value>& values) {
    sqlite3_stmt*& statement = statements[sql];
    if (!statement && sqlite3_prepare_v2(handle, sql, -1, &statement, nullptr) != SQLITE_OK) {
        Fail(sql);
    }
    int place = 0;
    for (const Value& value : values) {
        ++place;
        if (const auto* number = std::get_if<int64_t>(&value)) {
            sqlite3_bind_int64(statement, place, *number);
        } else {
            const auto& text = std::get<std::string>(value);
            sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_STATIC);
        }
    }
    Rows rows;
    int outcome;
    while ((outcome = sqlite3_step(statement)) == SQLITE_ROW) {
        auto& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(statement); ++column) {
            const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            row.emplace_back(text ? text : "", size_t(sqlite3_column_bytes(statement, column)));
        }
    }
    sqlite3_reset(statement);
    if (outcome == SQLITE_DONE) return rows;
    Fail(sql);
}

/// On a full disk, the file that connections share is the first to fail. SQLite doesn't recognise a quota, but leaves
/// the system's error code as it was.
void Database::Fail(const char* sql) const {
    const int error = errno;
    const std::string failure = std::string(sql) + ": " + sqlite3_errmsg(handle);
    const int reason = sqlite3_extended_errcode(handle);
    if (reason == SQLITE_FULL || reason == SQLITE_IOERR_SHMSIZE) throw DiskFull(failure);
    const int kind = reason & 0xFF;
    if (kind == SQLITE_IOERR && DiskFull::Means(error)) throw DiskFull(failure);
    if (kind == SQLITE_CANTOPEN || kind == SQLITE_READONLY || kind == SQLITE_PERM) throw NotWritable(failure);
    if (kind == SQLITE_BUSY) throw Unusable(failure);
    throw std::runtime_error(failure);
}

namespace {
constexpr int few = 1000, many = 16'000;  // pages of 4 KB in the log
}

LogMover::LogMover(Database& database, const std::filesystem::path& file, std::mutex& commits)
    : database(database), own(file), commits(commits) {
    const auto tell = [](void* self, sqlite3*, const char*, int now) {
        auto& mover = *static_cast<LogMover*>(self);
        mover.pages = now;
        if (now >= few) mover.news.notify_one();
        return SQLITE_OK;
    };
    sqlite3_wal_hook(database.handle, tell, this);  // replaces SQLite's own hook, which moves the log inside the commit
    thread = std::thread([this] { Run(); });
}

LogMover::~LogMover() {
    {
        const std::scoped_lock none(commits);
        sqlite3_wal_hook(database.handle, nullptr, nullptr);
        over = true;
    }
    news.notify_one();
    thread.join();
}

/// After each move, the thread waits for another commit before it moves again. Once everything has been moved, that
/// commit begins the log anew, and SQLite (3.40 at least) could lose changes if a move began at the same moment.
///
/// The log can't begin anew while commits come without a pause. When it has become long, commits have to wait once, but
/// not for long: most of the log is on the disk by then.
void LogMover::Run() {
    std::unique_lock lock(commits);
    while (news.wait(lock, [this] { return over || pages >= few; }), !over) {
        const bool isLong = pages >= many;
        lock.unlock();
        Move(SQLITE_CHECKPOINT_PASSIVE);
        if (isLong) {
            sqlite3_file* file = nullptr;
            sqlite3_file_control(own.handle, nullptr, SQLITE_FCNTL_FILE_POINTER, &file);
            file->pMethods->xSync(file, SQLITE_SYNC_NORMAL);
        }
        lock.lock();
        if (isLong) Move(SQLITE_CHECKPOINT_PASSIVE);
        pages = 0;
    }
}

void LogMover::MoveAll() { Move(SQLITE_CHECKPOINT_TRUNCATE); }

/// On a full disk this fails. The log then keeps everything, and a later commit leads to another try.
void LogMover::Move(int mode) { sqlite3_wal_checkpoint_v2(own.handle, nullptr, mode, nullptr, nullptr); }
