#pragma once
#include "service/callers.h"
#include "service/heroes.h"
#include "service/seasons.h"
#include <functional>

namespace service {

// The database that the game sees: one tree of JSON values, reached by paths such as "config/ShopConfig/meta". Only
// the places listed in tree.cpp exist, each with its own rights; everything else is Denied, above them too. Values are
// kept as the texts that came.
class Tree {
public:
    using Keys = std::vector<std::string_view>;  // of a path

    Tree(Database& database, const Seasons& seasons) : database(database), seasons(seasons), heroes(database) {}

    // How many bosses fell in a season, which only the raid can tell.
    std::function<std::int64_t(int season, int difficulty, std::int64_t now)> countKills;

    std::string Read(const Caller& caller, std::string_view path, std::int64_t now);  // "null" where nothing is
    static std::size_t MostBytes(std::string_view path);                              // that may be set there
    static std::string Plain(std::string_view path);                                  // without slashes too many
    bool IsNewSave(std::string_view path);  // not yet there, and may become large

    // A claim, as the use of a gift code, carries an id, so that one whose answer was lost succeeds when it comes
    // again.
    void Set(const Caller& caller, std::string_view path, std::string_view json, std::string_view claimId,
             std::int64_t now);
    void Remove(const Caller& caller, std::string_view path);

    // The use of a gift code is the one change of several places at once. Whether the code may be used is tested again.
    void Redeem(const Caller& caller, const boost::json::object& entries, std::string_view claimId, std::int64_t now);

    // The operator's side
    void Seed(std::string_view path, std::string_view json);
    int ImportGiftCodes(const boost::json::object& feed);  // how many were new

private:
    std::string Stored(std::string_view path);
    void Store(std::string_view path, std::string_view json);
    void Delete(std::string_view path);
    void Count(const Caller& caller, std::string_view path, std::string_view place, int most);
    std::string GiftCodeUsage(const Caller& caller, const Keys& keys);
    std::int64_t GiftCodeUses(std::string_view code);
    bool HasUsedGiftCode(const Caller& caller, std::string_view user, std::string_view code);
    bool HasUsedGiftCodeGroup(const Caller& caller, std::string_view user, std::int64_t group);
    void KeepSnapshot(Heroes::Realm realm, const Caller& caller, const Keys& keys, std::string_view json,
                      std::int64_t now);
    void Claim(const Keys& keys, std::string_view json, std::string_view claimId, std::int64_t now);
    void ClaimMore(const Keys& keys, std::string_view json, std::string_view claimId, std::int64_t now);
    bool IsRepeat(std::string_view path, std::string_view claimId);
    void KeepClaim(std::string_view path, std::string_view claimId);

    Database& database;
    const Seasons& seasons;
    Heroes heroes;
};

}
