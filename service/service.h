#pragma once
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

// What stands behind the game's online features: accounts and their saves, the arena, the raid, gift codes. The game
// runs it inside itself, or reaches it as a program of its own (program/main.cpp) to meet other people.
namespace service {

// POST /token                 {"device": …, "secret": …}: the answer begins all further targets for an hour, or
//                             proves that the device is known by another secret (query.h)
// POST /TOKEN/auth/OPERATION  signing in (callers.h)
// POST /TOKEN/db/OPERATION?path=…   read, set, remove and update (tree.h); a value is the body
// GET  /TOKEN/promotion/…     the page of other games, and the list of them
// GET  /TOKEN/FUNCTION?…      answers {"statusCode", "message", "result"}; 1 is success
struct Request {
    std::string method;
    std::string target;
    std::string body;
    std::int64_t now = 0;                                                            // milliseconds since 1970, UTC
    std::chrono::steady_clock::time_point began = std::chrono::steady_clock::now();  // to come
    bool isGivenUp = false;                                                          // nobody waits for the answer
};
struct Answer {
    int status = 200;
    std::string body;
};

inline constexpr std::size_t mostBody = 8 << 20;                      // where whole accounts are saved
std::size_t MostBytesOfBody(std::string_view target);                 // known before the body comes
bool ChecksPassword(std::string_view target, std::string_view body);  // which takes long

// Tells the operator what has gone wrong, in a line without secrets. What stands before a colon is always the same.
using Report = std::function<void(const std::string&)>;

struct Settings {
    std::filesystem::path database;
    std::string seed = {};         // JSON: what the operator puts into the tree ("tree"), and "giftCodes"
    std::string guestDomain = {};  // of the guests' e-mail addresses
    std::int64_t mostBytes = 0;    // of the database: what needs more room fails; 0 is no limit
    Report report = [](const std::string&) {};
};

class Service {
public:
    explicit Service(Settings settings, std::int64_t now);
    ~Service();

    Answer Handle(Request request);              // from any thread
    int ImportGiftCodes(std::string_view feed);  // how many were new
    void Checkpoint();                           // now and then: the file alone then has all until here

private:
    struct House;
    std::unique_ptr<House> house;
};

}
