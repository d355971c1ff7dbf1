/*
 * Wraps one SQLite connection. Statements are prepared once and kept by their text until the
 * database closes; Rows steps through one and resets it for the next use. Check turns error codes
 * into exceptions for full, damaged or otherwise failing storage, and a Transaction that isn't
 * committed rolls back.
 */
#include "service/database.h"

namespace service {

// SQLite doesn't say so where it can't make a file beside the database.
static bool IsDiskFull(sqlite3* handle) {
    constexpr std::uintmax_t leastRoom = 64 << 10;
    const char* file = sqlite3_db_filename(handle, "main");
    std::error_code error;
    // If the space can't be read, available is the largest possible number, so that doesn't pass
    // for a full disk.
    return file && std::filesystem::space(file, error).available < leastRoom;
}

static void Check(int code, sqlite3* handle) {
    // The low byte of an extended code is its basic kind: SQLITE_IOERR_WRITE is 778, and 778 & 255
    // gives 10, SQLITE_IOERR.
    const int kind = code & 0xff;
    if (kind == SQLITE_FULL) throw FullStorage(sqlite3_errmsg(handle));
    if (kind == SQLITE_IOERR && IsDiskFull(handle)) throw FullStorage("the disk is full");
    if (kind == SQLITE_NOTADB || kind == SQLITE_CORRUPT) throw DamagedStorage(sqlite3_errmsg(handle));
    if (code != SQLITE_OK && code != SQLITE_DONE && code != SQLITE_ROW) throw StorageError(sqlite3_errmsg(handle));
}

Rows::~Rows() {
    if (!statement) return;
    // The reset repeats the error of the last step, which Next has already thrown, so its result
    // isn't needed.
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
}

bool Rows::Next() {
    int code = sqlite3_step(statement);
    Check(code, sqlite3_db_handle(statement));
    return code == SQLITE_ROW;
}

std::string Rows::Text(int column) const {
    auto text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
    // The length is asked for after the text, since the conversion to text may change it. NULL
    // becomes an empty string.
    return text ? std::string(text, sqlite3_column_bytes(statement, column)) : std::string();
}

Database::Database(const std::filesystem::path& file, std::chrono::milliseconds mostPatience) {
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    constexpr int mode = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    if (sqlite3_open_v2(file.c_str(), &handle, mode, nullptr) != SQLITE_OK) {
        // Even a failed open leaves a handle, which owns the message, so the message is copied
        // before closing.
        StorageError error(sqlite3_errmsg(handle));
        sqlite3_close(handle);
        throw error;
    }
    using std::filesystem::perms;
    std::filesystem::permissions(file, perms::owner_read | perms::owner_write);
    sqlite3_busy_timeout(handle, int(mostPatience.count()));
    try {
        Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL");
        Run("PRAGMA cache_size = -10000");            // the largest save fits, which else is written twice
        Run("PRAGMA wal_autocheckpoint = 250");       // each is short: on a slow disk all wait for it
        Run("PRAGMA journal_size_limit = 16000000");  // a backup lets the log grow, which else keeps that room
        pageSize = Number("PRAGMA page_size");
    } catch (const StorageError&) {
        // The destructor doesn't run for a constructor that throws, so the handle is closed here.
        sqlite3_close(handle);
        throw;
    }
}

Database::~Database() {
    for (auto& [sql, statement] : statements) sqlite3_finalize(statement);
    sqlite3_close(handle);
}

void Database::Limit(std::int64_t mostBytes) noexcept {
    // Rounds down to whole pages: 1000000 bytes at 4096 a page allow 244.
    const std::string limit = "PRAGMA max_page_count = " + std::to_string(mostBytes / pageSize);
    sqlite3_exec(handle, limit.c_str(), nullptr, nullptr, nullptr);
}

std::int64_t Database::UsedBytes() {
    return (Number("PRAGMA page_count") - Number("PRAGMA freelist_count")) * pageSize;
}

void Database::Run(const char* text) { Check(sqlite3_exec(handle, text, nullptr, nullptr, nullptr), handle); }

void Database::BackUp(const std::filesystem::path& file) const {
    // The copy grows under another name, so an earlier backup stays whole until the rename
    // replaces it.
    const std::filesystem::path part = file.string() + ".part";
    std::filesystem::remove(part);
    sqlite3* copy = nullptr;
    int code = sqlite3_open(part.c_str(), &copy);
    if (sqlite3_backup* backup = sqlite3_backup_init(copy, "main", handle, "main")) {
        sqlite3_backup_step(backup, -1);
        sqlite3_backup_finish(backup);
    }
    code = code ? code : sqlite3_errcode(copy);
    // The copy inherits WAL mode from the source; this makes it a single file that needs no log
    // beside it.
    if (!code) code = sqlite3_exec(copy, "PRAGMA journal_mode = DELETE", nullptr, nullptr, nullptr);
    const std::string fault = sqlite3_errmsg(copy);
    sqlite3_close(copy);
    if (code) {
        std::filesystem::remove(part);
        throw StorageError("can't write " + file.string() + ", " + fault);
    }
    std::filesystem::rename(part, file);
}

sqlite3_stmt* Database::Prepare(std::string_view sql) {
    auto found = statements.find(sql);
    if (found != statements.end()) return found->second;
    sqlite3_stmt* statement = nullptr;
    Check(sqlite3_prepare_v3(handle, sql.data(), int(sql.size()), SQLITE_PREPARE_PERSISTENT, &statement, nullptr),
          handle);
    return statements.emplace(sql, statement).first->second;
}

Transaction::~Transaction() {
    if (committed) return;
    try {
        database.Run("ROLLBACK");
    } catch (const StorageError&) {  // the failure that ended it has rolled back already
    }
}

void Transaction::Commit() {
    database.Do("COMMIT");
    // Set only after COMMIT has succeeded, so if that throws, the destructor still rolls back.
    committed = true;
}

}
