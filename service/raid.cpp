#include "service/raid.h"
#include "service/json.h"
#include <algorithm>
#include <array>

namespace service {

using boost::json::array;
using boost::json::object;
using boost::json::value;

constexpr std::int64_t longestBattle = 10LL * 60 * 1000;
constexpr std::int64_t shortestVictory = 5000;  // on average; the strongest heroes need twice as long
constexpr std::array<const char*, Raid::difficulties> difficultyNames = {"normal", "hard", "hell", "insane"};

std::int64_t RaidRecord::Counted() const { return std::min(kills, playTime / shortestVictory); }

bool RaidRecord::IsBefore(const RaidRecord& other) const {
    auto key = [](const RaidRecord& record) {
        return std::tuple(-record.kills, record.playTime, record.joined, std::string_view(record.hero));
    };
    return key(*this) < key(other);
}

Raid::Raid(Database& database, const Seasons& seasons, Heroes& heroes)
    : database(database), seasons(seasons), heroes(heroes) {}

void Raid::LoadBots() {
    constexpr std::string_view place = "raid/config/bots/ranking/progresses/";  // difficulty/bot
    bots.clear();
    for (Rows rows = database.Ask("SELECT path, json FROM tree WHERE path GLOB ?", std::string(place) + "*");
         rows.Next();) {
        std::string key = rows.Text(0).substr(place.size());
        object progress = ParsedObject(rows.Text(1));
        bots.push_back({.difficulty = key[0] - '0',
                        .atEnd = {.hero = key.substr(2),
                                  .battles = NumberIn(progress, "bc"),
                                  .kills = NumberIn(progress, "bk"),
                                  .playTime = NumberIn(progress, "tpt")}});
    }
}

Functions Raid::Callable() {
    return {
        {"raid-getSeasonData", Bound(this, &Raid::SeasonData)},
        {"raid-getUserProgress", Bound(this, &Raid::Progress)},
        {"raid-joinSeason", Bound(this, &Raid::Join)},
        {"raid-findParty", Bound(this, &Raid::FindParty)},
        {"raid-updateBattleResult", Bound(this, &Raid::BattleResult)},
        {"raid-getLeaderboard", Bound(this, &Raid::Leaderboard)},
        {"raid-getBossKillRank", Bound(this, &Raid::KillRank)},
    };
}

value Raid::SeasonData(const Call& call) {
    int season = seasons.Current(call.now);
    return {{"int_currentSeasonId", season},
            {"int_previousSeasonId", season > 1 ? season - 1 : -1},
            {"int_seasonCount", season},
            {"int_currentSeasonStartTime", seasons.Start(season)},
            {"int_currentSeasonEndTime", seasons.End(season)},
            {"isCurrentSeasonUnderTransition", seasons.IsUnderTransition(call.now)},
            {"isFirstSeason", season == 1}};
}

value Raid::Progress(const Call& call) {
    std::string hero = call.AnyHero("uid");
    array answer;
    for (const std::string& name : call.query.Words("ss", {"Current", "Previous"})) {
        int season = seasons.Current(call.now) - (name == "Previous" ? 1 : 0);
        object progress{{"joined", HasJoined(season, hero)}};
        for (int difficulty = 1; difficulty <= difficulties; ++difficulty) {
            RaidRecord record = Find(season, difficulty, hero, call.now);
            progress[difficultyNames[difficulty - 1]] =
                object{{"bc", record.battles}, {"bk", record.kills}, {"tpt", record.playTime}};
        }
        answer.push_back(progress);
    }
    return answer;
}

value Raid::Join(const Call& call) {
    std::string hero = call.OwnHero("uid");
    call.CheckVersion("cv");
    if (seasons.IsUnderTransition(call.now)) throw Refused{Refusal::UnderTransition};
    database.Do("INSERT OR IGNORE INTO raiders (season, hero, joined, device) VALUES (?, ?, ?, ?)",
                seasons.Current(call.now), hero, call.now, call.caller.device);
    return object();
}

// Opens the battle that the next result closes.
value Raid::FindParty(const Call& call) {
    std::string hero = call.OwnHero("uid");
    call.CheckVersion("cv");
    call.query.Number("gi", 0, INT32_MAX);
    int difficulty = int(call.query.Number("di", 1, difficulties));
    std::int64_t power = call.query.Number("p", 0, INT32_MAX);
    bool isAlone = call.query.Flag("sm");
    if (seasons.IsUnderTransition(call.now)) throw Refused{Refusal::UnderTransition};
    int season = seasons.Current(call.now);
    if (!HasJoined(season, hero)) throw Refused{Refusal::NotJoined};
    const bool isSearchedAgain =
        database.Number("SELECT count(*) FROM raid_battles WHERE hero = ? AND difficulty = ?", hero, difficulty);
    if (!isSearchedAgain) heroes.ForgetOffers(Heroes::Realm::Raid, hero, Heroes::Last::ComesAgain);
    std::string companion =
        isAlone ? "" : heroes.Draw(Heroes::Realm::Raid, hero, Companions(call, hero, power, season));
    database.Do("INSERT OR REPLACE INTO raid_battles (hero, season, difficulty, start) VALUES (?, ?, ?, ?)", hero,
                season, difficulty, call.now);
    std::int64_t companionPower = isAlone ? 0 : heroes.Of(Heroes::Realm::Raid, companion).power;
    return {{"userId", companion}, {"p", companionPower}};
}

// Half of a battle hangs on the companion, and another search costs nothing. So it brings somebody else, but nobody
// much stronger than the hero himself: those who are about as strong, people first, and then his weaker friends.
std::vector<Candidate> Raid::Companions(const Call& call, const std::string& hero, std::int64_t power, int season) {
    enum Rank { People, Bots, WeakerBots, WeakerPeople, Stronger };
    constexpr double weakest = 0.8, strongest = 1.1;  // of those who are about as strong as he
    constexpr std::size_t mostNear = 5, mostWeaker = 3;
    auto candidate = [&](const Rows& row, Rank ifNear, Rank ifWeaker) {
        const double share = double(row.Number(1)) / double(std::max<std::int64_t>(power, 1));
        const Rank rank = share > strongest ? Stronger : share < weakest ? ifWeaker : ifNear;
        return Candidate{row.Text(0), rank, Heroes::PowerApart(row.Number(1), power)};
    };
    std::vector<Candidate> found, standIns;
    const std::int64_t mostPower(strongest * double(std::max<std::int64_t>(power, 1)));
    for (Rows rows = database.Ask("SELECT hero, power FROM raiders JOIN heroes USING (hero) "
                                  "WHERE season = ? AND realm = ? AND power <= ?",
                                  season, int(Heroes::Realm::Raid), mostPower);
         rows.Next();)
        if (rows.Text(0) != hero && call.caller.MayMeet(rows.Text(0)))
            found.push_back(candidate(rows, People, WeakerPeople));

    for (Rows rows = database.Ask("SELECT hero, power FROM heroes WHERE realm = ? AND hero GLOB 'Bot_*'",
                                  int(Heroes::Realm::Raid));
         rows.Next();)
        standIns.push_back(candidate(rows, Bots, WeakerBots));
    std::ranges::sort(standIns, {}, [](const Candidate& bot) { return std::pair(bot.rank, bot.distance); });
    for (std::size_t place = 0; place < standIns.size(); ++place) {
        const int rank = standIns[place].rank;
        const std::size_t most = rank == Bots ? mostNear : rank == WeakerBots ? mostWeaker : 1;
        if (place < most) found.push_back(standIns[place]);
    }
    return found;
}

value Raid::BattleResult(const Call& call) {
    std::string hero = call.OwnHero("uid");
    int difficulty = int(call.query.Number("di", 1, difficulties));
    bool isBossDead = call.query.Flag("ibd");
    Rows battle =
        database.Ask("SELECT season, start FROM raid_battles WHERE hero = ? AND difficulty = ?", hero, difficulty);
    if (!battle.Next()) throw Refused{Refusal::BadParameter};
    int season = int(battle.Number(0));
    const std::int64_t passed = call.now - battle.Number(1);
    const std::int64_t duration = passed < 0 ? shortestVictory : std::min(passed, longestBattle);  // a clock was set
    if (!seasons.Accepts(season, call.now)) throw Refused{Refusal::NotJoined};

    RaidRecord record = Find(season, difficulty, hero, call.now);
    database.Do(
        "INSERT OR REPLACE INTO raid_records (season, difficulty, hero, battles, kills, play_time) "
        "VALUES (?, ?, ?, ?, ?, ?)",
        season, difficulty, hero, record.battles + 1, record.kills + isBossDead, record.playTime + duration);
    database.Do("DELETE FROM raid_battles WHERE hero = ?", hero);
    record = Find(season, difficulty, hero, call.now);
    return {{"bossKill", record.kills},
            {"battleCount", record.battles},
            {"totalPlayTime", record.playTime},
            {"rank", object{{"r", RankOf(season, difficulty, hero, call.now)}}}};
}

value Raid::Leaderboard(const Call& call) {
    int difficulty = int(call.query.Number("di", 1, difficulties));
    object rows;
    Records ranking = AllWhoKilled(seasons.Current(call.now), difficulty, call.now);
    std::ranges::sort(ranking, &RaidRecord::IsBefore);
    for (std::size_t place = 0; place < std::min(ranking.size(), Heroes::mostRanked); ++place) {
        const RaidRecord& record = ranking[place];
        const Portrait portrait = heroes.Of(Heroes::Realm::Raid, record.hero);
        rows[record.hero] = object{{"bc", record.battles}, {"bk", record.kills},       {"tpt", record.playTime},
                                   {"dn", portrait.name},  {"gi", portrait.heroClass}, {"l", portrait.level},
                                   {"p", portrait.power},  {"r", place + 1},           {"cc", portrait.country}};
    }
    return {{"existed", true}, {"data", rows}};
}

value Raid::KillRank(const Call& call) {
    std::string hero = call.AnyHero("uid");
    std::string which = call.query.Words("s", {"Current", "Previous"}).front();
    int season = seasons.Current(call.now);
    if (which == "Previous")
        season = call.PreviousSeason(season, [&](int past, bool isClaimBegun) {
            for (int difficulty = 1; difficulty <= difficulties; ++difficulty)
                if (Find(past, difficulty, hero, call.now).Counted() > 0 &&
                    (isClaimBegun || !IsClaimed(past, difficulty, hero)))
                    return true;
            return false;
        });
    object answer{{"season", season}};
    for (int difficulty = 1; difficulty <= difficulties; ++difficulty) {
        int rank = RankOf(season, difficulty, hero, call.now);
        answer[difficultyNames[difficulty - 1]] = object{{"isRankExisted", rank > 0},
                                                         {"int_rank", rank},
                                                         {"int_kills", Find(season, difficulty, hero, call.now).kills}};
    }
    return answer;
}

bool Raid::HasJoined(int season, const std::string& hero) {
    if (IsBot(hero)) return season > 0;
    return database.Number("SELECT count(*) FROM raiders WHERE season = ? AND hero = ?", season, hero) > 0;
}

bool Raid::IsClaimed(int season, int difficulty, const std::string& hero) {
    const std::string claim = "raid/seasons/" + std::to_string(season) + "/" + std::to_string(difficulty) +
                              "/usersWhoClaimRewardStatus/" + hero;
    return database.Number("SELECT count(*) FROM tree WHERE path = ?", claim) > 0;
}

static RaidRecord RecordIn(const Rows& row) {
    return {row.Text(0), row.Number(1), row.Number(2), row.Number(3), row.Number(4)};
}

RaidRecord Raid::Find(int season, int difficulty, const std::string& hero, std::int64_t now) {
    auto isMeant = [&](const Bot& bot) { return bot.difficulty == difficulty && bot.atEnd.hero == hero; };
    auto bot = std::ranges::find_if(bots, isMeant);
    if (bot != bots.end()) return Grown(*bot, season, now);
    Rows rows = database.Ask(
        "SELECT hero, battles, kills, play_time, joined FROM raid_records JOIN raiders USING (season, hero) "
        "WHERE season = ? AND difficulty = ? AND hero = ?",
        season, difficulty, hero);
    return rows.Next() ? RecordIn(rows) : RaidRecord{.hero = hero};
}

RaidRecord Raid::Grown(const Bot& bot, int season, std::int64_t now) const {
    if (season < 1) return {.hero = bot.atEnd.hero};
    std::int64_t start = seasons.Start(season);
    double share = std::clamp(double(now - start) / double(seasons.End(season) - start), 0.0, 1.0);
    auto grown = [share](std::int64_t atEnd) { return std::int64_t(double(atEnd) * share); };
    return {.hero = bot.atEnd.hero,
            .battles = grown(bot.atEnd.battles),
            .kills = grown(bot.atEnd.kills),
            .playTime = grown(bot.atEnd.playTime),
            .joined = INT64_MAX};  // people stand before equal bots
}

// No more victories count than the time allows.
Raid::Records Raid::AllWhoKilled(int season, int difficulty, std::int64_t now) {
    Records all;
    for (const Bot& bot : bots)
        if (bot.difficulty == difficulty) all.push_back(Grown(bot, season, now));
    for (Rows rows = database.Ask("SELECT hero, battles, kills, play_time, joined FROM raid_records "
                                  "JOIN raiders USING (season, hero) WHERE season = ? AND difficulty = ?",
                                  season, difficulty);
         rows.Next();)
        all.push_back(RecordIn(rows));
    for (RaidRecord& record : all) record.kills = record.Counted();
    std::erase_if(all, [](const RaidRecord& record) { return record.kills == 0; });
    return all;
}

int Raid::RankOf(int season, int difficulty, const std::string& hero, std::int64_t now) {
    RaidRecord own = Find(season, difficulty, hero, now);
    own.kills = own.Counted();
    if (own.kills == 0) return -1;
    return 1 + int(std::ranges::count_if(AllWhoKilled(season, difficulty, now),
                                         [&](const RaidRecord& other) { return other.IsBefore(own); }));
}

std::int64_t Raid::Kills(int season, int difficulty, std::int64_t now) {
    std::int64_t kills = 0;
    for (const RaidRecord& record : AllWhoKilled(season, difficulty, now)) kills += record.kills;
    return kills;
}

}
