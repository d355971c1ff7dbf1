#pragma once
#include "service/database.h"
#include "service/seasons.h"
#include <boost/json.hpp>

namespace service {

// What a leaderboard shows of a hero: the name in his id, and what the copy says that his game uploads.
struct Portrait {
    std::string name;
    std::string country;
    int heroClass = 0;
    int level = 0;
    std::int64_t power = 0;
};

// The copies of heroes that other players fight, beside or against. Arena and raid keep one each.
class Heroes {
public:
    enum class Realm { Arena, Raid };

    explicit Heroes(Database& database) : database(database) {}
    void Keep(Realm realm, const std::string& hero, const boost::json::object& snapshot);
    bool IsKnown(Realm realm, const std::string& hero);
    Portrait Of(Realm realm, const std::string& hero);  // with the name alone, before the first upload

private:
    Database& database;
};

}
