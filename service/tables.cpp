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
    CREATE INDEX IF NOT EXISTS accounts_of_device ON account_devices (device);
    CREATE TABLE IF NOT EXISTS last_players (hero TEXT PRIMARY KEY, device TEXT, account TEXT) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS last_heroes_of_device ON last_players (device);
    CREATE TABLE IF NOT EXISTS shares (path TEXT, device TEXT, place TEXT, PRIMARY KEY (path, device)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS shares_of_device ON shares (device, place);
)";

// The devices that brought heroes from one that wasn't here yet. In folders of former versions these are the ones that
// keep or brought some without having been in an account with that device, unless it was here before them.
constexpr const char* firstBringers = R"(
    CREATE TABLE first_bringers (origin TEXT PRIMARY KEY, device TEXT) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS brought_heroes (device TEXT, origin TEXT, PRIMARY KEY (device, origin)) WITHOUT ROWID;
    INSERT OR IGNORE INTO first_bringers (origin, device)
        SELECT origin, device
        FROM (SELECT substr(hero, 1, instr(hero, '_') - 1) AS origin, device FROM kept_heroes WHERE NOT borrowed
              UNION SELECT origin, device FROM brought_heroes) AS kept
        JOIN devices USING (device)
        WHERE device <> origin
        AND NOT EXISTS (SELECT 1 FROM devices AS own WHERE own.device = kept.origin AND own.came < devices.came)
        AND NOT EXISTS (
            SELECT 1 FROM account_devices AS his JOIN account_devices AS theirs USING (account)
            WHERE his.device = kept.device AND theirs.device = kept.origin)
        ORDER BY came;
)";

// Which device was here first with heroes of another: the one that brought them before that came, else that one itself.
// A folder that kept this view would also keep its text of today.
constexpr const char* firstHere = R"(
    CREATE TEMP VIEW first_here (origin, device) AS
        SELECT origin, device FROM first_bringers
        UNION ALL SELECT device, device FROM devices
                  WHERE NOT EXISTS (SELECT 1 FROM first_bringers WHERE origin = devices.device);
)";

// Gives heroes without a keeper (keepers.h) to the device that was here first with heroes of the one where they began:
// an operator may have taken keepers away, and former versions wrote down only some of them.
constexpr const char* keepersForAll = R"(
    INSERT OR IGNORE INTO kept_heroes (hero, device)
        SELECT hero, device
        FROM (SELECT DISTINCT hero, substr(hero, 1, instr(hero, '_') - 1) AS origin FROM heroes
              WHERE hero NOT IN (SELECT hero FROM kept_heroes))
        JOIN first_here USING (origin);
)";

// A device that kept a hero beside his first one had borrowed him from there.
constexpr const char* formerLoans = R"(
    UPDATE kept_heroes SET borrowed = 1 WHERE EXISTS (
        SELECT 1 FROM kept_heroes AS first WHERE first.hero = kept_heroes.hero AND first.device <> kept_heroes.device
        AND first.device = substr(first.hero, 1, instr(first.hero, '_') - 1));
)";

static bool HasTable(Database& database, const std::string& table) {
    return database.Number("SELECT count(*) FROM sqlite_schema WHERE type = 'table' AND name = ?", table) > 0;
}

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
    if (AddColumn(database, "kept_heroes", "borrowed", "INTEGER DEFAULT 0")) database.Run(formerLoans);
    AddColumn(database, "account_devices", "former", "INTEGER DEFAULT 0");
    AddColumn(database, "duels", "start", "INTEGER");
    AddColumn(database, "passwords", "device", "TEXT");  // that has taken the name
    AddColumn(database, "devices", "came", "INTEGER");
    AddColumn(database, "raiders", "device", "TEXT");  // that brought him into the season
    if (!HasTable(database, "first_bringers")) database.Run(firstBringers);
    database.Run(firstHere);
    database.Run(keepersForAll);
}

}
