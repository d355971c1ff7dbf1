#pragma once
#include "service/call.h"
#include "service/heroes.h"
#include "service/seasons.h"

namespace service {

// A hero's way through one season. A tier has 25 stars in five divisions; above the last one, champions are ranked by
// their rating.
struct Duellist {
    static constexpr int mostStars = 150;
    static constexpr int championStars = 126;

    std::string hero;
    std::int64_t stars = 1, rating = 1000;
    std::int64_t wins = 0, losses = 0, winStreak = 0, lossStreak = 0;
    std::int64_t joined = 0;

    int Tier() const { return int(stars - 1) / 25; }
    int Division() const { return 5 - int(stars - 1) % 25 / 5; }
    bool IsChampion() const { return stars >= championStars; }
    std::int64_t WinRate() const;  // percent
    void Win();
    void Lose();
    bool MayHaveRevenge() const;                 // against the rival who has just beaten him
    bool IsBefore(const Duellist& other) const;  // in the ranking
    boost::json::object Progress() const;
};

// The duels' side of the service: seasons to join, opponents, results and ranks. Bots stand in where people are few.
class Arena {
public:
    Arena(Database& database, const Seasons& seasons, Heroes& heroes);
    void LoadBots();

    Functions Callable();  // a POST has its values in the scrambled body

private:
    using Ranking = std::vector<Duellist>;

    boost::json::value SeasonInfo(const Call& call);
    boost::json::value PreviousSeason(const Call& call);
    boost::json::value SeasonProgress(const Call& call);
    boost::json::value Progresses(const Call& call);
    boost::json::value Join(const Call& call);
    boost::json::value FindOpponent(const Call& call);
    boost::json::value DuelResult(const Call& call);
    boost::json::value MmrRank(const Call& call);
    boost::json::value Leaderboards(const Call& call);
    boost::json::value DivisionLeaderboard(const Call& call);

    std::optional<Duellist> Find(int season, const std::string& hero);
    bool IsClaimed(int season, const std::string& hero);
    boost::json::object JoinedAnswer(int season, const std::string& hero);
    void Keep(int season, const Duellist& duellist);
    int OpenSeason(std::int64_t now) const;  // refuses during the gap
    Ranking AllWith(std::int64_t leastStars, int season);
    Ranking RankingOf(int season);
    int RankOf(int season, const Duellist& duellist);  // 0 below champion
    boost::json::object RankAnswer(int season, const std::string& hero);
    boost::json::object Board(const Ranking& ranking);
    std::vector<Candidate> Opponents(const Call& call, int season, const Duellist& hero);

    Database& database;
    const Seasons& seasons;
    Heroes& heroes;
    Ranking bots;  // by stars
};

}
