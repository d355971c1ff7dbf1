#pragma once
#include "service/database.h"
#include <boost/json.hpp>
#include <map>
#include <vector>

namespace service {

// What a leaderboard shows of a hero: the name in his id, and what the copy says that his game uploads.
struct Portrait {
    std::string name;
    std::string country;
    int heroClass = 0;
    int level = 0;
    std::int64_t power = 0;
};

// Whom a search may bring. While there are some of a lower rank, nobody else is drawn.
struct Candidate {
    std::string hero;
    int rank = 0;
    double distance = 0;
};

// The copies of heroes that other players fight, beside or against. Arena and raid keep one each.
class Heroes {
public:
    enum class Realm { Arena, Raid };
    static constexpr std::size_t mostRanked = 50;  // on a leaderboard

    explicit Heroes(Database& database) : database(database) {}
    void Keep(Realm realm, const std::string& hero, const boost::json::object& snapshot);
    bool IsKnown(Realm realm, const std::string& hero);
    Portrait Of(Realm realm, const std::string& hero);  // with the name alone, before the first upload

    // One of the nearest few, or now and then of all. Whom a hero was offered since his last battle comes again only
    // after all others: his game may be unable to read him, or the player has asked for somebody else. Each fourth is a
    // bot, whom all games read.
    std::string Draw(Realm realm, const std::string& hero, std::vector<Candidate> candidates);

    // The hero has fought, or asks for another difficulty. The last one whom he was offered may come again at once if
    // that is a player.
    enum class Last { ComesAgain, Waits };
    void ForgetOffers(Realm realm, const std::string& hero, Last last);

    static double PowerApart(std::int64_t one, std::int64_t other);  // 1: the stronger one has twice as much

private:
    using Numbers = std::map<std::string, std::int64_t>;  // of those who were offered: the latest has the highest
    Numbers Offers(Realm realm, const std::string& hero);
    Database& database;
};

}
