#include "service/database.h"
#include "service/query.h"
#include "service/service.h"
#include <benchmark/benchmark.h>
#include <boost/json.hpp>
#include <fmt/format.h>
#include <unistd.h>

// The booking of a duel's result, against the least that it has to write.
namespace {

using boost::json::value;

constexpr std::int64_t now = 1'800'000'000'000;

struct Folder {
    std::filesystem::path path =
        std::filesystem::temp_directory_path() / fmt::format("lantern-service-benchmark-{}", getpid());
    ~Folder() { std::filesystem::remove_all(path); }
};

class Duels {
public:
    Duels() {
        token = "/" + std::string(Ask("/token", R"({"device":"a1","secret":"s"})").at("token").as_string()) + "/";
        Ask(token + "db/set?path=arena/usersData/mainCharactersData/a1_Kai_17", R"({"level":7})");
        Ask(token + "arena-joinSeason?userId=a1_Kai_17&clientVersion=1&l=7&p=100");
    }
    std::string Search() {
        value found = Ask(token + "arena-findOpponent?userId=a1_Kai_17&clientVersion=1");
        value duel = boost::json::parse(service::Scramble(std::string(found.at("result").at("v").as_string())));
        return service::Scramble(fmt::format("userId=a1_Kai_17&opponentId={}&result=1&duelId={}&l=7&p=100",
                                             duel.at("o").at("userId").as_string().c_str(),
                                             duel.at("di").as_string().c_str()));
    }
    bool Book(const std::string& form) { return Ask(token + "arena-updateDuelResult", form).at("statusCode") == 1; }

private:
    value Ask(const std::string& target, const std::string& body = {}) {
        return boost::json::parse(house.Handle({body.empty() ? "GET" : "POST", target, body, now}).body);
    }

    static constexpr const char* seed = R"({"tree": {
        "arena/config/bots/progress/Bot_Minh_1": {"s": 70}, "arena/config/bots/progress/Bot_Lan_2": {"s": 71},
        "arena/config/bots/progress/Bot_Tam_3": {"s": 20}, "arena/config/bots/progress/Bot_Vy_4": {"s": 21},
        "arena/config/bots/progress/Bot_An_5": {"s": 120}, "arena/config/bots/progress/Bot_Bao_6": {"s": 140},
        "arena/config/bots/progress/Bot_Chi_7": {"s": 145}, "arena/config/bots/progress/Bot_Duy_8": {"s": 95},
        "arena/config/bots/progress/Bot_Ha_9": {"s": 45}}, "giftCodes": {}})";
    Folder folder;
    service::Service house{{folder.path / "backend.sqlite", seed}, now};
    std::string token;
};

void Served(benchmark::State& state) {
    Duels duels;
    for (auto _ : state) {
        state.PauseTiming();
        std::string form = duels.Search();
        state.ResumeTiming();
        if (!duels.Book(form)) state.SkipWithError("a duel isn't booked");
    }
}

void Bare(benchmark::State& state) {
    Folder folder;
    service::Database database(folder.path / "bare.sqlite");
    database.Run(
        "CREATE TABLE duellists (hero TEXT PRIMARY KEY, stars INTEGER); INSERT INTO duellists VALUES ('a', 0)");
    database.Run("CREATE TABLE duels (hero TEXT PRIMARY KEY, reply TEXT); INSERT INTO duels VALUES ('a', '')");
    const std::string reply(150, 'x');
    for (auto _ : state) {
        service::Transaction transaction(database);
        database.Do("UPDATE duellists SET stars = stars + 1 WHERE hero = ?", "a");
        database.Do("UPDATE duels SET reply = ? WHERE hero = ?", reply, "a");
        transaction.Commit();
    }
}

BENCHMARK(Served)->Name("service_against_sqlite/ours");
BENCHMARK(Bare)->Name("service_against_sqlite/peer");

}
