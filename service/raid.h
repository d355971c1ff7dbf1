#pragma once
#include "service/call.h"
#include "service/heroes.h"
#include "service/seasons.h"

namespace service {

// What a hero has done against the raid's boss in one season and difficulty.
struct RaidRecord {
    std::string hero;
    std::int64_t battles = 0, kills = 0, playTime = 0;  // milliseconds
    std::int64_t joined = 0;

    std::int64_t Counted() const;                  // no more kills than the time allows
    bool IsBefore(const RaidRecord& other) const;  // more kills, then less time, then the earlier join
};

// The raid's side of the service: parties, results, ranks, and the kills that all have done together.
class Raid {
public:
    static constexpr int difficulties = 4;

    Raid(Database& database, const Seasons& seasons, Heroes& heroes);
    void LoadBots();
    Functions Callable();
    std::int64_t Kills(int season, int difficulty, std::int64_t now);

private:
    struct Bot {
        int difficulty;
        RaidRecord atEnd;  // its figures grow evenly over a season up to these
    };
    using Records = std::vector<RaidRecord>;

    boost::json::value SeasonData(const Call& call);
    boost::json::value Progress(const Call& call);
    boost::json::value Join(const Call& call);
    boost::json::value FindParty(const Call& call);
    boost::json::value BattleResult(const Call& call);
    boost::json::value Leaderboard(const Call& call);
    boost::json::value KillRank(const Call& call);

    bool HasJoined(int season, const std::string& hero);
    bool IsClaimed(int season, int difficulty, const std::string& hero);
    RaidRecord Find(int season, int difficulty, const std::string& hero, std::int64_t now);
    RaidRecord Grown(const Bot& bot, int season, std::int64_t now) const;
    std::vector<Candidate> Companions(const Call& call, const std::string& hero, std::int64_t power, int season);
    Records AllWhoKilled(int season, int difficulty, std::int64_t now);
    int RankOf(int season, int difficulty, const std::string& hero, std::int64_t now);  // -1: none

    Database& database;
    const Seasons& seasons;
    Heroes& heroes;
    std::vector<Bot> bots;
};

}
