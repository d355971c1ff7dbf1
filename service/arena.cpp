/*
 * Runs the arena: people join a season, are given opponents, report duels and are ranked by stars
 * and rating. The database holds the people's progress per season and the last duel of a hero;
 * bots live in memory, belong to every season and don't change through duels. A hero joins first,
 * then searches, which opens a duel, and then reports its result, which closes it. Find and Keep
 * move a Duellist between table and code, and the ranking methods merge people and bots and order
 * them by IsBefore.
 */
#include "service/arena.h"
#include "service/json.h"
#include <sodium.h>
#include <algorithm>
#include <array>

namespace service {

using boost::json::array;
using boost::json::object;
using boost::json::value;

constexpr int searchWidth = 25;  // stars between opponents
constexpr std::int64_t ratingStep = 20;
constexpr int streakOfTwoStars = 3;               // from this win in a row on
constexpr std::int64_t shortestVictory = 10'000;  // from the search on; the strongest heroes need twice as long
constexpr std::array<const char*, 6> tiers = {"Bronze", "Silver", "Gold", "Platinum", "Diamond", "GrandChampion"};

// Cut to whole percents: 2 wins and 1 loss give 66. Without wins it is 0 at once, which also
// avoids dividing zero by zero for a hero who never fought.
std::int64_t Duellist::WinRate() const { return wins ? std::int64_t(float(wins) / float(losses + wins) * 100) : 0; }

void Duellist::Win() {
    ++wins;
    ++winStreak;
    lossStreak = 0;
    // Settled before the stars change, so the rating moves only for one who was a champion before
    // this result.
    if (IsChampion()) rating += ratingStep;
    // The streak already counts this win: the third in a row brings two stars, the first and
    // second one each.
    stars = std::min<std::int64_t>(stars + (winStreak >= streakOfTwoStars ? 2 : 1), mostStars);
}

void Duellist::Lose() {
    ++losses;
    ++lossStreak;
    winStreak = 0;
    if (IsChampion()) rating = std::max<std::int64_t>(rating - ratingStep, 0);
    // A loss never leads out of a tier. With Tier() at 1 the floor is 26, so 27 falls to 26, and
    // 26 stays.
    stars = std::max<std::int64_t>(stars - 1, Tier() * 25 + 1);
}

// Once: who always loses to the same player needs others to rise.
bool Duellist::MayHaveRevenge() const { return lossStreak == 1; }

// Champions come first, by rating; then stars, win rate and the earlier join decide. High values
// are negated because tuples compare upwards. The hero's id at the end lets no two different
// heroes tie, so a place is given only once.
bool Duellist::IsBefore(const Duellist& other) const {
    auto key = [](const Duellist& d) {
        return std::tuple(!d.IsChampion(), d.IsChampion() ? -d.rating : 0, -d.stars, -d.WinRate(), d.joined,
                          std::string_view(d.hero));
    };
    return key(*this) < key(other);
}

// The combined keys put the win rate, at most 100, below a larger number times 1000, so that one
// number sorts by both: 30 stars at 66 percent give 30066. For a champion with rating 120 it is
// 120066, and 100120066 with the added offset, where the others have 0.
object Duellist::Progress() const {
    std::int64_t rate = WinRate();
    std::int64_t ratingKey = IsChampion() ? rating * 1000 + rate : 0;
    return {{"l", losses},
            {"ls", lossStreak},
            {"m", rating},
            {"m_wr", ratingKey},
            {"s", stars},
            {"s_wr", stars * 1000 + rate},
            {"t", tiers[Tier()]},
            {"t_m_wr", IsChampion() ? ratingKey + 100'000'000 : 0},
            {"t_wr", Tier() * 1000 + rate},
            {"w", wins},
            {"wr", rate},
            {"ws", winStreak}};
}

Arena::Arena(Database& database, const Seasons& seasons, Heroes& heroes)
    : database(database), seasons(seasons), heroes(heroes) {}

// May be called again, as the list is built anew. Stars are raised to at least 1, because
// RankingOf asks for 1 or more. Opponents relies on the order by stars to find the lowest bot that
// is strong enough.
void Arena::LoadBots() {
    constexpr std::string_view place = "arena/config/bots/progress/";
    bots.clear();
    for (Rows rows = database.Ask("SELECT path, json FROM tree WHERE path GLOB ?", std::string(place) + "*");
         rows.Next();) {
        object progress = ParsedObject(rows.Text(1));
        bots.push_back({.hero = rows.Text(0).substr(place.size()),
                        .stars = std::clamp<std::int64_t>(NumberIn(progress, "s"), 1, Duellist::mostStars),
                        .rating = NumberIn(progress, "m"),
                        .wins = NumberIn(progress, "w"),
                        .losses = NumberIn(progress, "l"),
                        .joined = INT64_MAX});  // people stand before equal bots
    }
    std::ranges::sort(bots, {}, &Duellist::stars);
}

Functions Arena::Callable() {
    return {
        {"arena-getCurrentSeasonInfo", Bound(this, &Arena::SeasonInfo)},
        {"arena-getPreviousSeasonId", Bound(this, &Arena::PreviousSeason)},
        {"arena-getUserSeasonProgress", Bound(this, &Arena::SeasonProgress)},
        {"arena-getUserSeasonProgressesAndRewardStatus", Bound(this, &Arena::Progresses)},
        {"arena-joinSeason", Bound(this, &Arena::Join)},
        {"arena-findOpponent", Bound(this, &Arena::FindOpponent)},
        {"arena-updateDuelResult", Bound(this, &Arena::DuelResult)},
        {"arena-getUserMmrRank", Bound(this, &Arena::MmrRank)},
        {"arena-getLeaderboard", Bound(this, &Arena::Leaderboards)},
        {"arena-getDivisionLeaderboard", Bound(this, &Arena::DivisionLeaderboard)},
    };
}

value Arena::SeasonInfo(const Call& call) {
    int season = seasons.Current(call.now);
    return {{"seasonId", season},
            {"seasonCount", season},
            {"currentSeasonStartTime", seasons.Start(season)},
            {"currentSeasonEndTime", seasons.End(season)}};
}

value Arena::PreviousSeason(const Call& call) {
    int season = seasons.Current(call.now) - 1;
    if (season < 1) throw Refused{Refusal::NoPreviousSeason};
    return {{"id", season}};
}

// Who has not joined still gets a full set of fields, those of a fresh Duellist, with joined at
// false.
object Arena::JoinedAnswer(int season, const std::string& hero) {
    const std::optional<Duellist> duellist = Find(season, hero);
    return {{"joined", duellist.has_value()}, {"season", season}, {"data", duellist.value_or(Duellist{}).Progress()}};
}

value Arena::SeasonProgress(const Call& call) {
    return JoinedAnswer(int(call.query.Number("seasonId", 0, INT32_MAX)), call.AnyHero("userId"));
}

bool Arena::IsClaimed(int season, const std::string& hero) {
    const std::string claim = "arena/seasonal/seasons/" + std::to_string(season) + "/usersWhoClaimRewardStatus/" + hero;
    return database.Number("SELECT count(*) FROM tree WHERE path = ?", claim) > 0;
}

value Arena::Progresses(const Call& call) {
    // The words choose nothing: the answer has the same five parts in the same order each time.
    call.query.Words("seasonsAndReward", {"current", "previous", "reward"});
    std::string hero = call.AnyHero("userId");
    const int current = seasons.Current(call.now);
    // True for a season that the hero joined and whose reward is unclaimed; with isClaimBegun a
    // claimed one counts too.
    const int previous = call.PreviousSeason(current, [&](int season, bool isClaimBegun) {
        return Find(season, hero) && (isClaimBegun || !IsClaimed(season, hero));
    });
    return array{JoinedAnswer(current, hero), JoinedAnswer(previous, hero), IsClaimed(previous, hero),
                 RankAnswer(current, hero), RankAnswer(previous, hero)};
}

// Join and FindOpponent are refused between seasons. DuelResult goes by the season of the duel
// instead, so it doesn't ask here.
int Arena::OpenSeason(std::int64_t now) const {
    if (seasons.IsUnderTransition(now)) throw Refused{Refusal::UnderTransition};
    return seasons.Current(now);
}

// A second join gives the progress that there is, so that a lost answer locks nobody out.
value Arena::Join(const Call& call) {
    std::string hero = call.OwnHero("userId");
    call.CheckVersion("clientVersion");
    call.query.Number("l", 0, INT32_MAX);
    call.query.Number("p", 0, INT64_MAX);
    int season = OpenSeason(call.now);
    // FindOpponent will need this hero's power, so a hero that is not known can't join.
    if (!heroes.IsKnown(Heroes::Realm::Arena, hero)) throw Refused{Refusal::NoSnapshot};
    std::optional<Duellist> duellist = Find(season, hero);
    if (!duellist) {
        duellist = Duellist{.hero = hero, .joined = call.now};
        Keep(season, *duellist);
    }
    object info{{"seasonCount", season},
                {"seasonId", season},
                {"currentSeasonStartTime", seasons.Start(season)},
                {"previousSeasonStartTime", season > 1 ? seasons.Start(season - 1) : 0}};
    return {{"currentSeasonInfo", info}, {"newSeasonProgress", duellist->Progress()}};
}

value Arena::FindOpponent(const Call& call) {
    std::string hero = call.OwnHero("userId");
    call.CheckVersion("clientVersion");
    int season = OpenSeason(call.now);
    std::optional<Duellist> own = Find(season, hero);
    if (!own) throw Refused{Refusal::NotJoined};
    // An empty reply marks a duel whose result was never reported. Searching again after such a
    // duel leaves the offers as they were.
    const bool hasFought = !database.Text("SELECT reply FROM duels WHERE hero = ?", hero).value_or("").empty();
    if (hasFought) {
        const Heroes::Last last = own->MayHaveRevenge() ? Heroes::Last::ComesAgain : Heroes::Last::Waits;
        heroes.ForgetOffers(Heroes::Realm::Arena, hero, last);
    }
    const std::string drawn = heroes.Draw(Heroes::Realm::Arena, hero, Opponents(call, season, *own));
    Duellist opponent = Find(season, drawn).value();
    std::string duel = RandomId();
    // Replaces the hero's earlier duel, so that one can no longer be reported. The start time lets
    // DuelResult tell a victory that came too soon.
    database.Do("INSERT OR REPLACE INTO duels (hero, id, season, opponent, reply, start) VALUES (?, ?, ?, ?, '', ?)",
                hero, duel, season, opponent.hero, call.now);
    object answer = opponent.Progress();
    answer["userId"] = opponent.hero;
    answer["p"] = heroes.Of(Heroes::Realm::Arena, opponent.hero).power;
    std::string text = boost::json::serialize(object{{"o", answer}, {"di", duel}});
    return {{"v", Scramble(OnlyAscii(text))}};
}

// People who are near in stars and power come first, then the others and bots. But one search in ten begins with the
// others, so that two friends of unlike strength still meet now and then; no more often, for the weaker one has no
// chance. A hero who is stronger than his stars tell, as in his first duels, meets bots with most of his power, but not
// all of it, or he would never rise to where they are.
std::vector<Candidate> Arena::Opponents(const Call& call, int season, const Duellist& hero) {
    // Lower ranks come first. Usually they begin with Near; in the one search in ten, people of
    // unlike power get First and so pass Near.
    enum Rank { First, Near, Others, Distant };
    const bool areOthersFirst = randombytes_uniform(10) == 0;
    const std::int64_t power = heroes.Of(Heroes::Realm::Arena, hero.hero).power;
    // Captured by reference below: people are measured from the hero's own stars, and bots from
    // the value that is raised after them.
    std::int64_t place = hero.stars;
    auto distance = [&](std::int64_t stars, std::int64_t theirPower) {  // a tier weighs as much as twice the power
        return double(std::abs(stars - place)) / searchWidth + Heroes::PowerApart(power, theirPower);
    };
    std::vector<Candidate> found;
    for (Rows rows = database.Ask("SELECT hero, stars, power FROM duellists JOIN heroes USING (hero) "
                                  "WHERE season = ? AND realm = ? AND abs(stars - ?) <= ?",
                                  season, int(Heroes::Realm::Arena), hero.stars, searchWidth);
         rows.Next();) {
        const std::string other = rows.Text(0);
        if (other == hero.hero || !call.caller.MayMeet(other)) continue;
        const bool isNear = Heroes::PowerApart(power, rows.Number(2)) <= 1;
        const Rank rank = isNear ? Near : areOthersFirst ? First : Others;
        found.push_back({other, rank, distance(rows.Number(1), rows.Number(2))});
    }
    auto powerOf = [&](const Duellist& bot) { return heroes.Of(Heroes::Realm::Arena, bot.hero).power; };
    // Bots are sorted by stars, so this is the lowest one with three fifths of the hero's power:
    // for 1000, the first with 600 or more. If none is so strong, place goes to the top.
    const auto match = std::ranges::find_if(bots, [&](const Duellist& bot) { return powerOf(bot) >= power * 3 / 5; });
    place = std::max<std::int64_t>(place, match == bots.end() ? Duellist::mostStars : match->stars);
    for (const Duellist& bot : bots) {
        const std::int64_t theirPower = powerOf(bot);
        // Take a hero with 10 stars and power 1000 whose place is 60. A bot with 50 stars and
        // power 700 becomes Others, for 700 is within 800. With power 900 it would be Distant,
        // being 40 stars above him. Distant bots stay in the list, so that it has candidates even
        // when nobody is near.
        const bool isInReach = bot.stars - hero.stars <= searchWidth || theirPower <= power * 4 / 5;
        const bool isNear = isInReach && std::abs(bot.stars - place) <= searchWidth;
        found.push_back({bot.hero, isNear ? Others : Distant, distance(bot.stars, theirPower)});
    }
    return found;
}

// A duel counts once, for the hero who asked for it; his opponent's progress stays. A victory that nobody has fought
// for brings no star.
value Arena::DuelResult(const Call& call) {
    std::string hero = call.OwnHero("userId");
    std::string opponent = call.query.Text("opponentId");
    std::string duel = call.query.Text("duelId");
    std::int64_t result = call.query.Number("result", -1, 1);
    call.query.Number("l", 0, INT32_MAX);
    call.query.Number("p", 0, INT64_MAX);

    Rows rows = database.Ask("SELECT id, season, opponent, reply, start FROM duels WHERE hero = ?", hero);
    bool isOpen = rows.Next() && rows.Text(0) == duel && rows.Text(2) == opponent;
    // Only the last search counts, and both ids must match it. The range above lets a result of 0
    // through, so it is refused here.
    if (!isOpen || result == 0) throw Refused{Refusal::BadParameter};
    int season = int(rows.Number(1));
    std::string reply = rows.Text(3);
    // A repeated report gets the stored answer and counts nothing again, even when the season has
    // closed since.
    if (!reply.empty()) return Parsed(reply);
    const std::int64_t time = call.now - rows.Number(4);
    // In milliseconds: 9,999 after the search is too soon, 10,000 is enough. A negative time
    // counts as fought.
    const bool wasFought = time < 0 || time >= shortestVictory;  // the clock may have been set

    std::optional<Duellist> duellist = Find(season, hero);
    if (!seasons.Accepts(season, call.now) || !duellist) throw Refused{Refusal::NotJoined};
    const std::int64_t starsBefore = duellist->stars;
    // A loss counts however quick it was. A victory that came too soon only raises wins, so the
    // win rate may move, but stars, rating and both streaks stay.
    if (result < 0) duellist->Lose();
    else if (wasFought) duellist->Win();
    else ++duellist->wins;
    // Must come before RankOf, which reads the champions from the table: after a loss, the old row
    // would stand before the new progress and push the rank down by one.
    Keep(season, *duellist);
    object answer = duellist->Progress();
    answer["sb"] = starsBefore;
    answer["rank"] = RankOf(season, *duellist);
    database.Do("UPDATE duels SET reply = ? WHERE hero = ?", boost::json::serialize(answer), hero);
    return answer;
}

value Arena::MmrRank(const Call& call) {
    int season = seasons.Current(call.now);
    std::optional<Duellist> duellist = Find(season, call.AnyHero("userId"));
    if (!duellist) throw Refused{Refusal::NotJoined};
    if (!duellist->IsChampion()) throw Refused{Refusal::NoChampion};
    return {{"rank", RankOf(season, *duellist)}};
}

value Arena::Leaderboards(const Call& call) {
    object boards;
    for (const std::string& name : call.query.Words("seasons", {"current", "previous"})) {
        // In season 1 the previous one is 0, which gives an empty board with existed at false.
        int season = seasons.Current(call.now) - (name == "previous" ? 1 : 0);
        boards[name] = object{{"existed", season > 0}, {"data", season > 0 ? Board(RankingOf(season)) : object()}};
    }
    return boards;
}

value Arena::DivisionLeaderboard(const Call& call) {
    std::string wanted = call.query.Words("tier", {tiers.begin(), tiers.end()}).front();
    std::int64_t division = call.query.Number("division", 1, 5);
    Ranking ranking = RankingOf(seasons.Current(call.now));
    // Erasing keeps the order, so the places in Board count from 1 within the division.
    std::erase_if(ranking, [&](const Duellist& duellist) {
        return tiers[duellist.Tier()] != wanted || duellist.Division() != division;
    });
    return {{"existed", true}, {"data", Board(ranking)}};
}

object Arena::Board(const Ranking& ranking) {
    object rows;
    for (std::size_t place = 0; place < std::min(ranking.size(), Heroes::mostRanked); ++place) {
        const Duellist& duellist = ranking[place];
        const Portrait portrait = heroes.Of(Heroes::Realm::Arena, duellist.hero);
        object details{{"dn", portrait.name}, {"l", portrait.level},      {"p", portrait.power},
                       {"s", duellist.stars}, {"gi", portrait.heroClass}, {"cc", portrait.country}};
        rows[duellist.hero] = object{{"r", place + 1}, {"d", details}};
    }
    return rows;
}

// The columns must be selected in the order of Duellist's fields, as Find and AllWith do.
static Duellist DuellistIn(const Rows& row) {
    return {row.Text(0),   row.Number(1), row.Number(2), row.Number(3),
            row.Number(4), row.Number(5), row.Number(6), row.Number(7)};
}

// Gives a copy, so changes last only through Keep. Bots are found in any season from 1 on, with
// the same progress.
std::optional<Duellist> Arena::Find(int season, const std::string& hero) {
    if (IsBot(hero)) {
        auto bot = std::ranges::find(bots, hero, &Duellist::hero);
        return bot == bots.end() || season < 1 ? std::nullopt : std::optional(*bot);
    }
    Rows rows = database.Ask(
        "SELECT hero, stars, rating, wins, losses, win_streak, loss_streak, joined FROM duellists "
        "WHERE season = ? AND hero = ?",
        season, hero);
    return rows.Next() ? std::optional(DuellistIn(rows)) : std::nullopt;
}

void Arena::Keep(int season, const Duellist& d) {
    database.Do(
        "INSERT OR REPLACE INTO duellists (season, hero, stars, rating, wins, losses, win_streak, loss_streak, "
        "joined) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
        season, d.hero, d.stars, d.rating, d.wins, d.losses, d.winStreak, d.lossStreak, d.joined);
}

Arena::Ranking Arena::AllWith(std::int64_t leastStars, int season) {
    Ranking all;
    std::ranges::copy_if(bots, std::back_inserter(all), [&](const Duellist& bot) { return bot.stars >= leastStars; });
    for (Rows rows =
             database.Ask("SELECT hero, stars, rating, wins, losses, win_streak, loss_streak, joined FROM duellists "
                          "WHERE season = ? AND stars >= ?",
                          season, leastStars);
         rows.Next();)
        all.push_back(DuellistIn(rows));
    return all;
}

Arena::Ranking Arena::RankingOf(int season) {
    Ranking ranking = AllWith(1, season);
    std::ranges::sort(ranking, &Duellist::IsBefore);
    return ranking;
}

// Counts who stands before instead of sorting: with three before, the rank is 4, and 0 means no
// rank. The duellist's own row adds nothing, as nobody is before himself.
int Arena::RankOf(int season, const Duellist& duellist) {
    if (!duellist.IsChampion()) return 0;
    return 1 + int(std::ranges::count_if(AllWith(Duellist::championStars, season),
                                         [&](const Duellist& other) { return other.IsBefore(duellist); }));
}

// Tells in the answer what MmrRank throws, so that Progresses can still give its other parts:
// statusCode is 1 with a rank, else the number of the refusal.
object Arena::RankAnswer(int season, const std::string& hero) {
    const std::optional<Duellist> duellist = Find(season, hero);
    int rank = duellist ? RankOf(season, *duellist) : 0;
    int code = rank ? 1 : int(duellist ? Refusal::NoChampion : Refusal::NotJoined);
    return {{"existed", rank > 0}, {"message", ""}, {"statusCode", code}, {"rank", rank}};
}

}
