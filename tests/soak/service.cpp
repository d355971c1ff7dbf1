/*
 * Runs 200 players, each in a thread of its own, against a real server process, while the main
 * thread kills that process every few seconds and starts it again on the same data. A player
 * repeats a request until an answer comes, and counts for himself what was acknowledged. World
 * carries the address of the running server to the players and the first fault back. When time is
 * up or a fault is found, the players compare their counts with the server's, and RunService then
 * checks the gifts and ends the server.
 */
#include "service/query.h"
#include "tests/lantern_server.h"
#include "tests/runner/arguments.h"
#include "tests/runner/game.h"
#include "tests/soak/soak.h"
#include <boost/asio.hpp>
#include <boost/beast.hpp>
#include <boost/json.hpp>
#include <fmt/format.h>
#include <fstream>
#include <mutex>
#include <thread>

// Many players ask one server at once, which is killed and started again meanwhile. What it has acknowledged stays, and
// what is asked again because no answer came counts once.
namespace soak {
namespace {

using boost::json::object;
using boost::json::value;

constexpr int players = 200;
constexpr int usesOfTheCode = 50;
constexpr int secondsBetweenDeaths = 4;
// With 50 ms of sleep after each failure this is at least 100 seconds without a server, far more
// than one restart should take.
constexpr int mostAttempts = 2000;

// The code's usageCount has to equal usesOfTheCode, which RunService compares with the gifts paid.
constexpr const char* seed = R"({
    "tree": {
        "arena/config/bots/mainCharactersData/Bot_Minh_1": {"level": 5, "power": 90},
        "arena/config/bots/progress/Bot_Minh_1": {"s": 3},
        "arena/config/bots/mainCharactersData/Bot_Lan_2": {"level": 6, "power": 95},
        "arena/config/bots/progress/Bot_Lan_2": {"s": 4},
        "raid/config/bots/mainCharactersData/Bot_Tam_3": {"level": 20, "power": 400},
        "raid/config/bots/ranking/progresses/1/Bot_Tam_3": {"bc": 50, "bk": 40, "tpt": 4000000}
    },
    "giftCodes": {
        "SOAK": {"code": "SOAK", "group": -1, "usageCount": 50, "expireTimeInSeconds": 9000000000, "rewards": []}
    }
})";

// What all players share.
struct World {
    // Guards address and fault, which are strings; the atomics below do without it.
    std::mutex guard;
    std::string address;  // of the server that runs now
    std::string fault;    // the first that was found
    // Set when time is up and also by the first fault, so one failing player stops the others.
    std::atomic<bool> isOver = false;
    std::atomic<int> joined = 0;
    std::atomic<int> requests = 0;
    std::atomic<int> gifts = 0;

    std::string Address() {
        std::lock_guard lock(guard);
        return address;
    }
    // Keeps the first fault and drops later ones. It doesn't throw, so a caller that can't go on
    // after a failure has to return by itself.
    void Expect(bool isTrue, const std::string& what) {
        if (isTrue) return;
        std::lock_guard lock(guard);
        if (fault.empty()) fault = what;
        isOver = true;
    }
};

struct Reply {
    int status;
    std::string body;
};

// One request over a connection of its own, as the game sends it; no answer from a server that dies.
std::optional<Reply> Fetch(const std::string& address, const std::string& target,
                           const std::optional<std::string>& body) try {
    namespace http = boost::beast::http;
    // The host is taken from behind the double slash, the port from behind the last colon, and the
    // word from the last slash on, slash included. The path of an address may therefore hold one
    // word and no more.
    const std::size_t host = address.find("//") + 2, port = address.rfind(':') + 1, word = address.rfind('/');
    boost::asio::io_context loop;
    boost::asio::ip::tcp::socket socket(loop);
    boost::asio::connect(socket, boost::asio::ip::tcp::resolver(loop).resolve(address.substr(host, port - 1 - host),
                                                                              address.substr(port, word - port)));
    // A body makes it a POST even when it is empty, which is why db/read is asked with an empty
    // string; without a body it is a GET. 11 stands for HTTP/1.1.
    http::request<http::string_body> request(body ? http::verb::post : http::verb::get, address.substr(word) + target,
                                             11, body.value_or(""));
    // Sets the length of the body in the header, without which the server couldn't tell where it
    // ends.
    request.prepare_payload();
    http::write(socket, request);
    boost::beast::flat_buffer buffer;
    http::response<http::string_body> response;
    http::read(socket, buffer, response);
    return Reply{int(response.result_int()), response.body()};
} catch (const boost::system::system_error&) {
    // This doesn't tell whether the request was carried out: the server may have died before it or
    // just before the answer. Other exceptions pass through and end the player.
    return std::nullopt;
}

// One hero on one device. His counters belong to his thread alone; what is shared goes through
// World.
class Player {
public:
    // The neighbours form a ring: player 0 has player 1 for a neighbour, and player 199 has player
    // 0.
    Player(World& world, int number)
        : world(world),
          device(fmt::format("d{}", number)),
          hero(device + "_Kai_17"),
          neighbour(fmt::format("d{}_Kai_17", (number + 1) % players)) {}

    // Catches what the calls throw, such as a reply that isn't JSON or lacks a field, and makes it
    // the fault. An exception that left the thread would end the whole process.
    void Play() try {
        Join();
        ++world.joined;
        RedeemTheCode();
        do {
            Duel();
            Raid();
            ClaimTheNextMilestone();
            TryToCheat();
        } while (!world.isOver);
        // The server still runs at this point, because RunService ends it only after it has joined
        // the threads.
        CheckWhatIsKept();
    } catch (const std::exception& error) {
        world.Expect(false, error.what());
    }

private:
    // Until an answer comes.
    Reply Ask(const std::string& target, const std::optional<std::string>& body = {}) {
        for (int attempt = 0; attempt < mostAttempts; ++attempt) {
            // The address is fetched anew for each attempt, since a restarted server may have
            // another one.
            const std::optional<Reply> answer = Fetch(world.Address(), "/" + token + "/" + target, body);
            if (!answer) {
                std::this_thread::sleep_for(std::chrono::milliseconds(50));
                continue;
            }
            ++world.requests;
            // A token that isn't accepted is replaced and the same request sent again, so callers
            // never see a 401.
            if (answer->status != 401) return *answer;
            TakeToken();
        }
        throw std::runtime_error("the server answers no more");
    }
    // Uses Fetch and not Ask, which would call back here. If it fails the old token stays, and the
    // next attempt of Ask meets the 401 again.
    void TakeToken() {
        std::string proof = boost::json::serialize(object{{"device", device}, {"secret", device + "'s"}});
        const std::optional<Reply> answer = Fetch(world.Address(), "/token", proof);
        if (answer && answer->status == 200) token = boost::json::parse(answer->body).at("token").as_string();
    }
    value Call(const std::string& function, const std::optional<std::string>& form = {}) {
        return boost::json::parse(Ask(function, form).body);
    }
    // The claim gives the request a name, by which a repetition can be told from a new demand for
    // the same thing.
    Reply Set(const std::string& path, const std::string& json, const std::string& claim = {}) {
        return Ask("db/set?path=" + path + "&claim=" + claim, json);
    }

    void Join() {
        for (std::string realm : {"arena", "raid"}) {
            Reply reply = Set(realm + "/usersData/mainCharactersData/" + hero, copy);
            world.Expect(reply.status == 200, "a hero's copy isn't taken: " + reply.body);
        }
        world.Expect(Call("arena-joinSeason?clientVersion=1&l=7&p=100&userId=" + hero).at("statusCode") == 1,
                     "no arena");
        world.Expect(Call("raid-joinSeason?cv=1&uid=" + hero).at("statusCode") == 1, "no raid");
    }

    void RedeemTheCode() {
        std::string user = "Kai_" + device;
        object entries{{"giftCodeUsage/SOAK/count", 1},
                       {"giftCodeUsage/SOAK/" + user, true},
                       {"giftCodeUser/" + user + "/SOAK", true}};
        std::string body = boost::json::serialize(entries);
        // 200 players ask for 50 uses, so a refusal is no fault here. If the answer gets lost, Ask
        // repeats the same claim, which has to be answered with 200 again or the gift would go
        // uncounted.
        bool isPaid = Ask("db/update?claim=first" + device, body).status == 200;
        world.gifts += isPaid;
        // The same entries under another claim are a new demand and must be refused, whether he
        // was paid before or came too late.
        world.Expect(Ask("db/update?claim=second" + device, body).status == 403, "a gift code is paid twice");
    }

    void Duel() {
        value found = Call("arena-findOpponent?clientVersion=1&userId=" + hero);
        world.Expect(found.at("statusCode") == 1, "no opponent: " + boost::json::serialize(found));
        // Expect doesn't stop the function, and without an opponent there is no duel to read.
        if (found.at("statusCode") != 1) return;
        // Scramble serves both ways: it reads the reply here and writes the form below.
        value duel = boost::json::parse(service::Scramble(std::string(found.at("result").at("v").as_string())));
        // The first duel and each third one after it are lost: duels of 0, 3 and 6 give -1, the
        // others 1. The duel's id goes along, so a repeated report names the same duel.
        std::string form = fmt::format("userId={}&opponentId={}&result={}&duelId={}&l=7&p=100", hero,
                                       duel.at("o").at("userId").as_string().c_str(), duels % 3 ? 1 : -1,
                                       duel.at("di").as_string().c_str());
        value result = Call("arena-updateDuelResult", service::Scramble(form));
        world.Expect(result.at("statusCode") == 1, "a duel isn't booked: " + boost::json::serialize(result));
        ++duels;
    }

    void Raid() {
        value party = Call("raid-findParty?di=1&gi=1&p=100&sm=False&cv=1&uid=" + hero);
        world.Expect(party.at("statusCode") == 1, "no party: " + boost::json::serialize(party));
        value result = Call("raid-updateBattleResult?di=1&ibd=True&uid=" + hero);
        // When the server dies after booking but before answering, the repeated call gets 101.
        // Both replies stand for one battle, and battles grows by one.
        bool isBooked = result.at("statusCode") == 1 || result.at("statusCode") == 101;  // by the call before
        world.Expect(isBooked, "a battle isn't booked: " + boost::json::serialize(result));
        ++battles;
    }

    void ClaimTheNextMilestone() {
        // Raid has just added a battle, so the list grows by one number a round: after the third
        // battle it reads 1,2,3.
        milestones += (milestones.empty() ? "" : ",") + std::to_string(battles);
        std::string path = "raid/seasons/1/1/usersClaimGlobalRewardStatus/" + hero;
        std::string json = '"' + milestones + '"';
        // Claim a3 must be paid, even when it is repeated after a lost answer. Claim b3 with the
        // same list brings nothing new and must be refused.
        world.Expect(Set(path, json, fmt::format("a{}", battles)).status == 200, "a milestone isn't paid");
        world.Expect(Set(path, json, fmt::format("b{}", battles)).status == 403, "a milestone is paid twice");
    }

    void TryToCheat() {
        if (world.joined < players) return;  // a hero whose own device has never been here may be brought along
        std::string theirs = "arena/usersData/mainCharactersData/" + neighbour;
        world.Expect(Set(theirs, "{\"level\":1}").status == 403, "somebody else's hero is overwritten");
        Reply secret = Ask("db/read?path=raid/seasons/1/1/usersClaimGlobalRewardStatus/" + neighbour, "");
        world.Expect(secret.status == 403, "somebody else's claims are read");
    }

    // Compares the server's books with his own. Too few means that something acknowledged was lost
    // in a kill, too many that a repeated request was counted twice.
    void CheckWhatIsKept() {
        value progress = Call("arena-getUserSeasonProgress?seasonId=1&userId=" + hero).at("result").at("data");
        std::int64_t fought = progress.at("w").as_int64() + progress.at("l").as_int64();
        world.Expect(fought == duels, fmt::format("{} has fought {} duels, not {}", hero, fought, duels));
        value raids = Call("raid-getUserProgress?ss=Current&uid=" + hero).at("result").at(0).at("normal");
        world.Expect(raids.at("bc") == battles && raids.at("bk") == battles,
                     fmt::format("{} has {}, not {} battles", hero, boost::json::serialize(raids), battles));
        Reply kept = Ask("db/read?path=arena/usersData/mainCharactersData/" + hero, "");
        // Compared as text, so the server has to return the copy character for character. It would
        // also show if the neighbour's attempt to overwrite it had got through.
        world.Expect(kept.body == copy, "a hero's copy has changed: " + kept.body);
    }

    World& world;
    const std::string device, hero, neighbour;
    // Declared after device, whose length it uses: d7 gives a power of 102, d150 one of 104.
    const std::string copy = fmt::format(R"({{"displayName":"Kai","level":7,"power":{}}})", 100 + device.size());
    std::string token = "none";
    std::string milestones;
    std::int64_t duels = 0, battles = 0;
};

Result RunService(double minutes) {
    // Writing to a connection whose server is gone can raise SIGPIPE, which by default ends the
    // process. Ignored, it becomes an error that Fetch turns into no answer.
    std::signal(SIGPIPE, SIG_IGN);
    const std::string data = runner::options.data, seedFile = data + "/seed.json";
    std::filesystem::create_directories(data);
    std::ofstream(seedFile) << seed;

    World world;
    std::optional<LanternServer> server(std::in_place, data, seedFile);
    world.address = server->Address();
    std::vector<std::thread> threads;
    // The number is captured by value, as i changes while the threads start; world is captured by
    // reference and has to outlive them.
    for (int i = 0; i < players; ++i) threads.emplace_back([&world, i] { Player(world, i).Play(); });

    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    auto seconds = [&] { return std::chrono::duration<double>(Clock::now() - start).count(); };
    int deaths = 0;
    while (seconds() < minutes * 60 && !world.isOver) {
        std::this_thread::sleep_for(std::chrono::seconds(secondsBetweenDeaths));
        // SIGKILL can't be caught, so the server gets no chance to save anything on its way out.
        // The next one has to find in data whatever was acknowledged.
        server->End(SIGKILL);
        server.emplace(data, seedFile);
        ++deaths;
        // Until the new address is set the players go on asking the old one, get no answer and try
        // again.
        std::lock_guard lock(world.guard);
        world.address = server->Address();
    }
    world.isOver = true;
    // The threads have to be joined before the gifts are counted and the server is ended, for they
    // still ask it in CheckWhatIsKept.
    for (std::thread& thread : threads) thread.join();
    // Fewer than 50 means that a use was lost, more that the code was paid too often.
    world.Expect(world.gifts == usesOfTheCode, fmt::format("{} gifts for {} uses", world.gifts.load(), usesOfTheCode));
    world.Expect(server->End(SIGTERM), "the server didn't end well");
    return {world.fault.empty(),
            fmt::format("{} players, {:.0f} requests a second, killed {} times{}{}", players,
                        world.requests / seconds(), deaths, world.fault.empty() ? "" : ": ", world.fault)};
}

const Kind service("service", "many players on one server, which is killed again and again", RunService);

}
}
