#pragma once
#include "service/database.h"
#include "service/limits.h"
#include "service/seasons.h"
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
    std::string home = {};  // a bot has none
};

// Counts those who stand before a hero in a ranking. Only the best few of each home count, for one may bring hundreds.
// A home is a whole network, since some people have one with hundreds of households to themselves.
class Ranks {
public:
    static constexpr std::size_t mostRows = 50;  // of a leaderboard

    int Next() const { return 1 + counted; }  // of one who comes after all who were added
    bool Add(const std::string& home) {       // false when he doesn't count; a bot has no home
        const bool counts = home.empty() || ++ofHomes[home] <= limits::heroesOnALeaderboard;
        counted += counts;
        return counts;
    }

private:
    std::map<std::string, int> ofHomes;
    int counted = 0;
};

// The copies of heroes that other players fight, beside or against. Arena and raid keep one each.
class Heroes {
public:
    enum class Realm { Arena, Raid };
    using Numbers = std::map<std::string, std::int64_t>;  // of those who were offered: the latest has the highest

    // A question for people that reads only a few hundred of them, since strangers may bring ten thousands. It begins
    // with the home ?1: if that is a RandomId, each home comes as often as any other.
    static std::string SomeOf(const std::string& people);

    explicit Heroes(Database& database) : database(database) {}
    void Keep(Realm realm, const std::string& hero, const boost::json::object& snapshot,
              const std::string& device = "");  // that shows him
    bool IsKnown(Realm realm, const std::string& hero);
    Portrait Of(Realm realm, const std::string& hero);  // with the name alone, before the first upload

    // Notes who is ranked in the seasons after `settled` up to `ended`, and from which home. Their rankings stay so,
    // whomever these homes show later, since a reward may be claimed after years.
    void SettleRanks(int settled, int ended);

    // One of the nearest few of a home, which is one of the nearest few. Whom a hero was offered since his last battle
    // comes again only after all others: his game may be unable to read him, or the player has asked for somebody else.
    // In a raid all others of his home wait with him every other time, or a stranger's many heroes would keep away
    // friends who are less near in power. Each fourth is a bot, whom all games read.
    std::string Draw(Realm realm, const std::string& hero, std::vector<Candidate> candidates);

    // The hero has fought, or asks for another difficulty. The last one whom he was offered may come again at once if
    // that is a player.
    enum class Last { ComesAgain, Waits };
    void ForgetOffers(Realm realm, const std::string& hero, Last last);

    static double PowerApart(std::int64_t one, std::int64_t other);  // 1: the stronger one has twice as much

private:
    Numbers Offers(Realm realm, const std::string& hero);
    Numbers OffersOfHomes(Realm realm, const std::string& hero);
    Database& database;
};

}
