#include "service/service.h"
#include "service/arena.h"
#include "service/json.h"
#include "service/raid.h"
#include "service/tables.h"
#include "service/tree.h"
#include <sodium.h>
#include <algorithm>
#include <functional>
#include <map>
#include <mutex>

namespace service {

using boost::json::object;
using boost::json::value;

// The last 64th of the room takes no new saves, so that all can go on with what they have.
constexpr std::int64_t partsKeptFree = 64;
constexpr const char* fullRoom = "database or disk is full";  // as the database says it
constexpr std::chrono::minutes longestCall{4};                // until a game has sent it for the last time

struct Service::House {
    using Save = std::pair<std::string, std::string>;  // its path, and the device that sent it
    struct Sent {
        std::chrono::steady_clock::time_point began;
        std::string claim;
    };

    House(const Settings& settings, std::int64_t now)
        : room(settings.mostBytes ? settings.mostBytes : INT64_MAX),
          report(settings.report),
          database(Opened(settings.database)),
          seasons(FirstStart(now)),
          heroes(database),
          callers(database, settings.guestDomain, settings.report),
          tree(database, seasons),
          arena(database, seasons, heroes),
          raid(database, seasons, heroes) {
        tree.countKills = [this](int season, int difficulty, std::int64_t time) {
            return raid.Kills(season, difficulty, time);
        };
        if (!settings.seed.empty()) Sow(settings.seed);
        arena.LoadBots();
        raid.LoadBots();
        functions.merge(arena.Callable());
        functions.merge(raid.Callable());
        database.Limit(room);
    }

    // For as long as it lives, the database may grow beyond its room.
    struct NoLimit {
        House& house;
        explicit NoLimit(House& house) : house(house) { house.database.Limit(INT64_MAX); }
        ~NoLimit() { house.database.Limit(house.room); }
        NoLimit(const NoLimit&) = delete;
    };

    static const std::filesystem::path& Opened(const std::filesystem::path& file) {
        if (sodium_init() < 0) throw StorageError("no source of randomness");
        return file;
    }

    std::int64_t FirstStart(std::int64_t now) {
        Transaction transaction(database);
        PrepareTables(database);
        database.Do("INSERT OR IGNORE INTO facts (name, value) VALUES ('first_season', ?)", std::to_string(now));
        std::int64_t start = database.Number("SELECT CAST(value AS INTEGER) FROM facts WHERE name = 'first_season'");
        transaction.Commit();
        return start;
    }

    void Sow(const std::string& seed) {
        std::string mark = std::to_string(std::hash<std::string>{}(seed));
        if (database.Text("SELECT value FROM facts WHERE name = 'seed'") == mark) return;
        object parsed = ParsedObject(seed);
        Transaction transaction(database);
        database.Run("DELETE FROM tree WHERE path GLOB 'arena/config/*' OR path GLOB 'raid/config/*'");
        database.Run("DELETE FROM heroes WHERE hero GLOB 'Bot_*'");
        for (const auto& [path, json] : parsed["tree"].as_object()) {
            tree.Seed(path, boost::json::serialize(json));
            KeepBot(std::string(path), json);
        }
        tree.ImportGiftCodes(parsed["giftCodes"].as_object());
        database.Do("INSERT OR REPLACE INTO facts (name, value) VALUES ('seed', ?)", mark);
        transaction.Commit();
    }

    void KeepBot(const std::string& path, const value& json) {
        constexpr std::string_view folder = "/config/bots/mainCharactersData/";
        std::size_t at = path.find(folder);
        if (at == path.npos) return;
        heroes.Keep(path.starts_with("arena") ? Heroes::Realm::Arena : Heroes::Realm::Raid,
                    path.substr(at + folder.size()), json.as_object());
    }

    Answer Route(const Request& request, std::unique_lock<Turns>& lock);
    Answer CallFunction(std::string_view name, const Query& query, const Request& request, const Proven& device);
    Answer UseTree(std::string_view operation, const Query& query, const Request& request, const Proven& device);
    // What comes again because its answer was lost is stored already, and another device may have saved since.
    bool IsRepeat(const Save& save, const std::string& claim) const {
        const auto last = latestSaves.find(save);
        return !claim.empty() && last != latestSaves.end() && last->second.claim == claim;
    }
    // A save that broke off may arrive after the next one, which it must not replace. But what another device still
    // waits for is kept, or its player would lose what he is told is saved.
    bool IsOutdated(const Save& save, const Request& request) const {
        return std::ranges::any_of(latestSaves, [&](const auto& other) {
            const auto& [path, device] = other.first;
            const bool isLater = path == save.first && request.began < other.second.began;
            return isLater && (device == save.second || request.isGivenUp);
        });
    }
    void NoteSave(const Save& save, const Request& request, const std::string& claim) {
        std::erase_if(latestSaves, [&](const auto& other) { return other.second.began + longestCall < request.began; });
        if (Tree::MostBytes(save.first) == mostBody) latestSaves[save] = {request.began, claim};
    }

    const std::int64_t room;
    std::map<Save, Sent> latestSaves;
    Report report;
    Turns mutex;
    Database database;
    Seasons seasons;
    Heroes heroes;
    Callers callers;
    Tree tree;
    Arena arena;
    Raid raid;
    Functions functions{{"currentTimeInMillis", [this](const Call& call) -> value {
                             return {{"value", std::max(call.now, seasons.Start(1))}};
                         }}};
};

static Answer Failure(const Denied& denied) {
    return {denied.status, boost::json::serialize(object{{"code", denied.code}, {"name", denied.name}})};
}

// What the operator hands in may be damaged too.
template <class Work>
static auto TakeIn(const char* what, Work work) {
    try {
        return work();
    } catch (const Denied&) {
        throw std::runtime_error(std::string(what) + " can't be read");
    }
}

Service::Service(Settings settings, std::int64_t now)
    : house(TakeIn("the seed", [&] { return std::make_unique<House>(settings, now); })) {}
Service::~Service() = default;

static std::vector<std::string_view> PiecesOf(std::string_view target) {
    target = target.substr(0, target.find('?'));
    while (target.starts_with('/')) target.remove_prefix(1);
    return Split(target, '/');
}

static Query QueryOf(std::string_view target) {
    const std::size_t end = target.find('?');
    return Query(end == target.npos ? std::string_view() : target.substr(end + 1));
}

std::size_t MostBytesOfBody(std::string_view target) {
    constexpr std::size_t mostOfWords = 16 << 10;  // of a form, a proof or a sign-in
    const std::vector<std::string_view> pieces = PiecesOf(target);
    const bool isStored = pieces.size() == 3 && pieces[1] == "db" && pieces[2] == "set";
    return isStored ? Tree::MostBytes(QueryOf(target).Optional("path")) : mostOfWords;
}

bool ChecksPassword(std::string_view target, std::string_view body) {
    const std::vector<std::string_view> pieces = PiecesOf(target);
    try {
        return pieces.size() == 3 && pieces[1] == "auth" && MembersOf(body, {"password"}).contains("password");
    } catch (const Denied&) {  // as it will be told in its turn
        return false;
    }
}

Answer Service::Handle(Request request) {
    if (request.body.size() > MostBytesOfBody(request.target)) return Failure({413, 1, "TooLarge"});
    std::unique_lock lock(house->mutex);
    try {
        return house->Route(request, lock);
    } catch (const Denied& denied) {
        return Failure(denied);
    } catch (const FullStorage& error) {
        house->report(error.what());
        return Failure({507, 1, "ServerFull"});
    } catch (const std::exception& error) {  // of the storage, or no memory
        house->report(error.what());
        return Failure({500, 1, "InternalError"});
    }
}

int Service::ImportGiftCodes(std::string_view feed) {
    std::scoped_lock lock(house->mutex);
    return TakeIn("the feed of gift codes", [&] {
        const House::NoLimit operatorsOwn(*house);
        Transaction transaction(house->database);
        int added = house->tree.ImportGiftCodes(ParsedObject(feed));
        transaction.Commit();
        return added;
    });
}

void Service::Checkpoint() {
    std::scoped_lock lock(house->mutex);
    try {
        house->database.Run("PRAGMA wal_checkpoint(PASSIVE)");
    } catch (const StorageError& error) {  // such as a full disk; what was stored stays where it is
        house->report(error.what());
    }
}

// There are none yet. A page speaks to players of all languages.
static Answer ShowPromotion(std::string_view document) {
    if (document == "CrossPromotionConfig.txt") return {200, R"({"items": {}})"};
    return {200,
            "<p>No other games yet. The fire is warm, though.</p><p>Chưa có trò chơi nào khác. Nhưng lửa vẫn ấm.</p>"};
}

// The target's pieces: the token, a function's name or a group with its operation, and the values.
Answer Service::House::Route(const Request& request, std::unique_lock<Turns>& lock) {
    Query query = QueryOf(request.target);
    std::vector<std::string_view> pieces = PiecesOf(request.target);
    bool isPost = request.method == "POST";
    if (!isPost && request.method != "GET") return {405, "wrong method"};

    if (pieces.size() == 1 && pieces[0] == "token") {
        if (!isPost) return {405, "wrong method"};
        return callers.IssueToken(MembersOf(request.body, {"device", "secret"}), request.now);
    }
    const Proven device = callers.DeviceWith(pieces[0], request.now);
    if (pieces.size() > 1 && pieces[1] == "promotion") return ShowPromotion(pieces.back());
    if (pieces.size() == 2) return CallFunction(pieces[1], query, request, device);
    if (pieces.size() != 3 || (pieces[1] != "auth" && pieces[1] != "db")) return {404, "unknown name"};
    if (!isPost) return {405, "wrong method"};
    if (pieces[1] == "db") return UseTree(pieces[2], query, request, device);
    Caller caller = callers.Find(device);
    const object asked = MembersOf(request.body, {"provider", "email", "password", "token", "name", "create"});
    value answer = callers.Authenticate(pieces[2], {asked, std::move(caller), request.now, lock});
    return {200, boost::json::serialize(answer)};
}

Answer Service::House::UseTree(std::string_view operation, const Query& query, const Request& request,
                               const Proven& device) {
    const std::string path = query.Optional("path"), claim = query.Optional("claim");
    std::string answer = "null";
    Transaction transaction(database);
    const Caller caller = callers.Find(device);
    const bool isNewSave = operation == "set" && tree.IsNewSave(path);
    if (operation == "read") {
        answer = tree.Read(caller, path, request.now);
    } else if (operation == "set") {
        const Save save{Tree::Plain(path), caller.device};
        tree.Set(caller, path, request.body, claim, request.now);
        if (IsRepeat(save, claim) || IsOutdated(save, request))
            return {200, answer};  // as if it had come before others
    } else if (operation == "remove") {
        tree.Remove(caller, path);
    } else if (operation == "update") {
        tree.Redeem(caller, ParsedObject(request.body), claim, request.now);
    } else {
        return {404, "unknown name"};
    }
    if (isNewSave && database.UsedBytes() > room - room / partsKeptFree) throw FullStorage(fullRoom);
    transaction.Commit();
    if (operation == "set") NoteSave({Tree::Plain(path), caller.device}, request, claim);
    return {200, answer};
}

Answer Service::House::CallFunction(std::string_view name, const Query& query, const Request& request,
                                    const Proven& device) {
    const auto function = functions.find(name);
    if (function == functions.end()) return {404, "unknown name"};
    bool wantsPost = name == "arena-updateDuelResult";
    if (wantsPost != (request.method == "POST")) return {405, "wrong method"};

    object envelope{{"statusCode", 1}, {"message", ""}, {"result", nullptr}};
    try {
        Transaction transaction(database);
        const Caller caller = callers.Find(device);
        Query form(wantsPost ? Scramble(request.body) : std::string());
        envelope["result"] = function->second({wantsPost ? form : query, caller, request.now});
        transaction.Commit();
    } catch (const Refused& refused) {
        envelope["statusCode"] = int(refused.code);
    } catch (const FullStorage&) {
        throw;
    } catch (const std::exception& error) {
        report(error.what());
        envelope["statusCode"] = int(Refusal::Internal);
        envelope["result"] = nullptr;
    }
    return {200, boost::json::serialize(envelope)};
}

}
