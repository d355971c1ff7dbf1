#pragma once
#include <sqlite3.h>
#include <chrono>
#include <concepts>
#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

namespace service {

struct StorageError : std::runtime_error {
    using runtime_error::runtime_error;
};
struct FullStorage : StorageError {  // the disk, or the room that it may take
    using StorageError::StorageError;
};
struct DamagedStorage : StorageError {  // the file is no database, or not a whole one
    using StorageError::StorageError;
};

// The answer to one question, row by row:
//     for (Rows rows = database.Ask("SELECT hero, stars FROM duellists WHERE season = ?", season); rows.Next();)
//         Add(rows.Text(0), rows.Number(1));
class Rows {
public:
    explicit Rows(sqlite3_stmt* statement) : statement(statement) {}
    Rows(Rows&& other) noexcept : statement(std::exchange(other.statement, nullptr)) {}
    ~Rows();
    bool Next();
    std::int64_t Number(int column) const { return sqlite3_column_int64(statement, column); }
    std::string Text(int column) const;

private:
    sqlite3_stmt* statement;
};

using Texts = std::set<std::string, std::less<>>;

// One SQLite file, for one thread at a time. Values are always bound, never written into a statement's text.
class Database {
public:
    // What another program writes is waited for, but no longer than `mostPatience`.
    explicit Database(const std::filesystem::path& file,
                      std::chrono::milliseconds mostPatience = std::chrono::seconds(5));
    ~Database();
    Database(const Database&) = delete;

    void Limit(std::int64_t mostBytes) noexcept;           // from now on; what is there already stays
    std::int64_t UsedBytes();                              // also by what isn't committed yet
    void Run(const char* statements);                      // without values
    void BackUp(const std::filesystem::path& file) const;  // to one file, while others write
    template <class... Values>
    Rows Ask(std::string_view sql, const Values&... values) {
        sqlite3_stmt* statement = Prepare(sql);
        int place = 0;
        (Bind(statement, ++place, values), ...);
        return Rows(statement);
    }
    template <class... Values>
    int Do(std::string_view sql, const Values&... values) {  // how many rows it changed
        Ask(sql, values...).Next();
        return sqlite3_changes(handle);
    }
    template <class... Values>
    std::optional<std::string> Text(std::string_view sql, const Values&... values) {  // of the first row
        Rows rows = Ask(sql, values...);
        return rows.Next() ? std::optional(rows.Text(0)) : std::nullopt;
    }
    template <class... Values>
    Texts AllTexts(std::string_view sql, const Values&... values) {  // of all rows
        Texts texts;
        for (Rows rows = Ask(sql, values...); rows.Next();) texts.insert(rows.Text(0));
        return texts;
    }
    template <class... Values>
    std::int64_t Number(std::string_view sql, const Values&... values) {  // 0 without a row
        Rows rows = Ask(sql, values...);
        return rows.Next() ? rows.Number(0) : 0;
    }

private:
    sqlite3_stmt* Prepare(std::string_view sql);
    static void Bind(sqlite3_stmt* statement, int place, std::integral auto number) {
        sqlite3_bind_int64(statement, place, number);
    }
    static void Bind(sqlite3_stmt* statement, int place, std::string_view text) {
        sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_TRANSIENT);
    }

    sqlite3* handle = nullptr;
    std::int64_t pageSize = 0;
    std::map<std::string, sqlite3_stmt*, std::less<>> statements;
};

// All or nothing: what is not committed is undone at the end of the scope.
class Transaction {
public:
    explicit Transaction(Database& database) : database(database) { database.Do("BEGIN IMMEDIATE"); }
    ~Transaction();
    Transaction(const Transaction&) = delete;
    void Commit();

private:
    Database& database;
    bool committed = false;
};

}
