#include "service/tables.h"

namespace service {

constexpr const char* firstTables = R"(
    CREATE TABLE facts (name TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID;
    CREATE TABLE devices (device TEXT PRIMARY KEY, secret TEXT, account TEXT) WITHOUT ROWID;
    CREATE TABLE account_devices (account TEXT, device TEXT, PRIMARY KEY (account, device)) WITHOUT ROWID;
    CREATE TABLE credentials (provider TEXT, subject TEXT, account TEXT, PRIMARY KEY (provider, subject)) WITHOUT ROWID;
    CREATE TABLE passwords (kind INTEGER, name TEXT, hash TEXT, PRIMARY KEY (kind, name)) WITHOUT ROWID;
    CREATE TABLE tree (path TEXT PRIMARY KEY, json TEXT);
    CREATE TABLE claims (path TEXT PRIMARY KEY, id TEXT) WITHOUT ROWID;
    CREATE TABLE gift_uses (code TEXT, user TEXT, code_group INTEGER, PRIMARY KEY (code, user)) WITHOUT ROWID;
    CREATE TABLE heroes (realm INTEGER, hero TEXT, country TEXT, class INTEGER, level INTEGER, power INTEGER,
                         PRIMARY KEY (realm, hero)) WITHOUT ROWID;
    CREATE TABLE duellists (season INTEGER, hero TEXT, stars INTEGER, rating INTEGER, wins INTEGER, losses INTEGER,
                            win_streak INTEGER, loss_streak INTEGER, joined INTEGER,
                            PRIMARY KEY (season, hero)) WITHOUT ROWID;
    CREATE TABLE duels (hero TEXT PRIMARY KEY, id TEXT, season INTEGER, opponent TEXT, reply TEXT) WITHOUT ROWID;
    CREATE TABLE raiders (season INTEGER, hero TEXT, joined INTEGER, PRIMARY KEY (season, hero)) WITHOUT ROWID;
    CREATE TABLE raid_records (season INTEGER, difficulty INTEGER, hero TEXT, battles INTEGER, kills INTEGER,
                               play_time INTEGER, PRIMARY KEY (season, difficulty, hero)) WITHOUT ROWID;
    CREATE TABLE raid_battles (hero TEXT PRIMARY KEY, season INTEGER, difficulty INTEGER, start INTEGER) WITHOUT ROWID;
    PRAGMA user_version = 1;
)";

constexpr const char* laterTables = R"(
    CREATE TABLE IF NOT EXISTS offers (realm INTEGER, hero TEXT, other TEXT, number INTEGER,
                                       PRIMARY KEY (realm, hero, other)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS kept_heroes (hero TEXT, device TEXT, PRIMARY KEY (hero, device)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS kept_heroes_of_device ON kept_heroes (device);
    CREATE INDEX IF NOT EXISTS heroes_by_power ON heroes (realm, power);
    CREATE INDEX IF NOT EXISTS accounts_of_device ON account_devices (device);
    CREATE TABLE IF NOT EXISTS last_players (hero TEXT PRIMARY KEY, device TEXT, account TEXT) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS shares (path TEXT, device TEXT, place TEXT, PRIMARY KEY (path, device)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS shares_of_device ON shares (device, place);
)";

// Gives heroes without a keeper (keepers.h) to the device where they began. docs/server.md takes keepers away for that,
// and former versions wrote down only some of them, or just who had brought heroes from which other device.
constexpr const char* keepersForAll = R"(
    CREATE TABLE IF NOT EXISTS brought_heroes (device TEXT, origin TEXT, PRIMARY KEY (device, origin)) WITHOUT ROWID;
    INSERT OR IGNORE INTO kept_heroes (hero, device)
        SELECT hero, device FROM heroes
        JOIN (SELECT device, device AS origin FROM devices UNION SELECT device, origin FROM brought_heroes)
        ON origin = substr(hero, 1, instr(hero, '_') - 1)
        WHERE hero NOT IN (SELECT hero FROM kept_heroes);
    DELETE FROM brought_heroes;
)";

// Whoever kept a hero beside his first device had borrowed him from there.
constexpr const char* formerLoans = R"(
    UPDATE kept_heroes SET borrowed = 1 WHERE EXISTS (
        SELECT 1 FROM kept_heroes AS first WHERE first.hero = kept_heroes.hero AND first.device <> kept_heroes.device
        AND first.device = substr(first.hero, 1, instr(first.hero, '_') - 1));
)";

static bool AddColumn(Database& database, const std::string& table, const std::string& column, const char* type) {
    if (database.Number("SELECT count(*) FROM pragma_table_info(?) WHERE name = ?", table, column)) return false;
    database.Run(("ALTER TABLE " + table + " ADD COLUMN " + column + " " + type).c_str());
    return true;
}

void PrepareTables(Database& database) {
    const std::int64_t version = database.Number("PRAGMA user_version");
    if (version > 1) throw StorageError("a newer version of the service has made this database");
    if (version == 0) database.Run(firstTables);
    database.Run(laterTables);
    database.Run(keepersForAll);
    if (AddColumn(database, "kept_heroes", "borrowed", "INTEGER DEFAULT 0")) database.Run(formerLoans);
    AddColumn(database, "account_devices", "former", "INTEGER DEFAULT 0");
    AddColumn(database, "duels", "start", "INTEGER");
    AddColumn(database, "devices", "came", "INTEGER");
    AddColumn(database, "raid_records", "unshared", "INTEGER DEFAULT 0");
}

}
