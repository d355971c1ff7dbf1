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

static const std::string people = Heroes::SomeOf(
    "SELECT hero, power, home FROM heroes CROSS JOIN raiders USING (hero) "
    "WHERE realm = ?2 AND season = ?3 AND power <= ?4");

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
        return Candidate{row.Text(0), rank, Heroes::PowerApart(row.Number(1), power), row.Text(2)};
    };
    std::vector<Candidate> found, standIns;
    const std::int64_t mostPower(strongest * double(std::max<std::int64_t>(power, 1)));
    for (Rows rows = database.Ask(people, RandomId(), int(Heroes::Realm::Raid), season, mostPower); rows.Next();)
        if (rows.Text(0) != hero && call.caller.MayMeet(rows.Text(0)))
            found.push_back(candidate(rows, People, WeakerPeople));

    for (Rows rows = database.Ask("SELECT hero, power, home FROM heroes WHERE realm = ? AND hero GLOB 'Bot_*'",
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

    const bool isUnshared = isBossDead && !sharedKills.Take(call.caller.origin.network, call.now);
    RaidRecord record = Find(season, difficulty, hero, call.now);
    database.Do(
        "INSERT OR REPLACE INTO raid_records (season, difficulty, hero, battles, kills, play_time, unshared) "
        "VALUES (?, ?, ?, ?, ?, ?, ?)",
        season, difficulty, hero, record.battles + 1, record.kills + isBossDead, record.playTime + duration,
        record.unshared + isUnshared);
    database.Do("DELETE FROM raid_battles WHERE hero = ?", hero);
    record = Find(season, difficulty, hero, call.now);
    return {{"bossKill", record.kills},
            {"battleCount", record.battles},
            {"totalPlayTime", record.playTime},
            {"rank", object{{"r", RankOf(season, difficulty, hero, call)}}}};
}

value Raid::Leaderboard(const Call& call) {
    int difficulty = int(call.query.Number("di", 1, difficulties));
    object rows;
    Records ranking = AllWhoKilled(1, seasons.Current(call.now), difficulty, call);
    std::ranges::sort(ranking, &RaidRecord::IsBefore);
    Ranks ranks;
    for (const RaidRecord& record : ranking) {
        const int rank = ranks.Next();
        if (!ranks.Add(record.home) && !call.caller.heroes.contains(record.hero)) continue;
        if (rows.size() == Ranks::mostRows) break;
        const Portrait portrait = heroes.Of(Heroes::Realm::Raid, record.hero);
        rows[record.hero] =
            object{{"bc", record.battles},     {"bk", record.kills},  {"tpt", record.playTime}, {"dn", portrait.name},
                   {"gi", portrait.heroClass}, {"l", portrait.level}, {"p", portrait.power},    {"r", rank},
                   {"cc", portrait.country}};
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
        int rank = RankOf(season, difficulty, hero, call);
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

RaidRecord Raid::Find(int season, int difficulty, const std::string& hero, std::int64_t now) {
    auto isMeant = [&](const Bot& bot) { return bot.difficulty == difficulty && bot.atEnd.hero == hero; };
    auto bot = std::ranges::find_if(bots, isMeant);
    if (bot != bots.end()) return Grown(*bot, season, now);
    Rows rows = database.Ask(
        "SELECT battles, kills, play_time, joined, unshared FROM raid_records JOIN raiders USING (season, hero) "
        "WHERE season = ? AND difficulty = ? AND hero = ?",
        season, difficulty, hero);
    if (!rows.Next()) return {.hero = hero};
    return {.hero = hero,
            .battles = rows.Number(0),
            .kills = rows.Number(1),
            .playTime = rows.Number(2),
            .joined = rows.Number(3),
            .unshared = rows.Number(4)};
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

Raid::Records Raid::BotsWhoKilled(int season, int difficulty, std::int64_t now) const {
    Records found;
    for (const Bot& bot : bots)
        if (bot.difficulty == difficulty) found.push_back(Grown(bot, season, now));
    std::erase_if(found, [](const RaidRecord& record) { return record.kills == 0; });
    return found;
}

// Of people those whom others can meet, and all heroes of the caller. No more victories count than the time allows. A
// past season's ranking stays as it was.
Raid::Records Raid::AllWhoKilled(std::int64_t leastKills, int season, int difficulty, const Call& call) {
    Records all = BotsWhoKilled(season, difficulty, call.now);
    auto add = [&](const std::string& from, const auto&... hero) {
        for (Rows rows =
                 database.Ask("SELECT hero, battles, min(kills, play_time / ?) AS counted, play_time, joined, " + from +
                                  " AND season = ? AND difficulty = ? AND counted >= ?",
                              shortestVictory, hero..., season, difficulty, leastKills);
             rows.Next();) {
            all.push_back({.hero = rows.Text(0),
                           .battles = rows.Number(1),
                           .kills = rows.Number(2),
                           .playTime = rows.Number(3),
                           .joined = rows.Number(4),
                           .home = rows.Text(5)});
        }
    };
    if (season <= seasons.settled) {
        add("final_home FROM raiders INDEXED BY ranked_raiders CROSS JOIN raid_records USING (season, hero) "
            "WHERE final_home IS NOT NULL");
        return all;
    }
    const std::string shown =
        "home FROM heroes CROSS JOIN raid_records USING (hero) JOIN raiders USING (season, hero) WHERE realm = " +
        std::to_string(int(Heroes::Realm::Raid)) + " AND turn ";
    add(shown + "IS NOT 0");
    for (const std::string& hero : call.caller.heroes) add(shown + "= 0 AND hero = ?", hero);
    return all;
}

int Raid::RankOf(int season, int difficulty, const std::string& hero, const Call& call) {
    RaidRecord own = Find(season, difficulty, hero, call.now);
    own.kills = own.Counted();
    if (own.kills == 0) return -1;
    Ranks ranks;
    for (const RaidRecord& record : AllWhoKilled(own.kills, season, difficulty, call))
        if (record.IsBefore(own)) ranks.Add(record.home);
    return ranks.Next();
}

std::int64_t Raid::Kills(int season, int difficulty, std::int64_t now) {
    std::int64_t kills = database.Number(
        "SELECT sum(max(min(kills, play_time / ?) - unshared, 0)) FROM raid_records JOIN raiders USING (season, hero) "
        "WHERE season = ? AND difficulty = ? AND kills > unshared",
        shortestVictory, season, difficulty);
    for (const RaidRecord& bot : BotsWhoKilled(season, difficulty, now)) kills += bot.kills;
    return kills;
}

}
