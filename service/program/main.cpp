#include "service/program/care.h"
#include "service/program/certificate.h"
#include "service/program/door.h"
#include "service/program/journal.h"
#include "service/program/web_server.h"
#include "service/service.h"
#include <boost/json.hpp>
#include <charconv>
#include <chrono>
#include <fcntl.h>
#include <fstream>
#include <functional>
#include <iostream>
#include <iterator>
#include <malloc.h>
#include <map>
#include <sys/file.h>
#include <sys/stat.h>

// The service as a program, for people who want to play together:
//     lantern_server --data DIR [--listen HOST:PORT] [--room GIGABYTES] [--seed FILE] [--import FEED]
// or takes care of one that may be running:
//     lantern_server --data DIR --backup FILE | --admit DEVICE:KEY | --password PLAYER | --shut-out HERO |
//                               --new-word
// The folders resources and assets lie beside it, as beside the game: there are its bots, its gift codes and the domain
// of the guests' addresses. Port 0 stands for any that is free.

struct Options {
    std::string data, seed, feed;
    std::string backup, admitted, forgetful, unwanted;
    bool isWordNew = false;
    std::string host = "::";  // all addresses, also those of IPv4
    int port = 8480;
    int room = 10;  // gigabytes, so that nobody fills the disk
};

constexpr int mostRoom = 1 << 20;

static bool ReadNumber(int& number, std::string_view text, int most) {
    const char* end = text.data() + text.size();
    const auto [read, error] = std::from_chars(text.data(), end, number);
    return read == end && error == std::errc() && number >= 0 && number <= most;
}

static std::string Contents(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw std::runtime_error("can't read " + file);
    return {std::istreambuf_iterator<char>(stream), {}};
}

static std::string Beside(const std::string& file) {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / file;
}

static std::string GuestDomain() {
    boost::json::value settings = boost::json::parse(Contents(Beside("assets/Settings/BuildConfig.json")));
    return std::string(settings.at("guestDomain").as_string());
}

static std::int64_t Now() {
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
        .count();
}

static bool ReadAddress(Options& options, const std::string& text) {
    std::size_t colon = text.rfind(':');
    if (colon == text.npos) return false;
    options.host = text.substr(0, colon);
    if (options.host.starts_with('[') && options.host.ends_with(']')) options.host = options.host.substr(1, colon - 2);
    return ReadNumber(options.port, std::string_view(text).substr(colon + 1), 65535);
}

static bool Read(Options& options, int count, char** words) {
    const std::map<std::string_view, std::string*> texts = {
        {"--data", &options.data},        {"--seed", &options.seed},      {"--import", &options.feed},
        {"--backup", &options.backup},    {"--admit", &options.admitted}, {"--password", &options.forgetful},
        {"--shut-out", &options.unwanted}};
    for (int i = 1; i < count; ++i) {
        const std::string name = words[i];
        if (name == "--new-word") {
            options.isWordNew = true;
            continue;
        }
        if (++i == count) return false;
        const std::string value = words[i];
        if (auto text = texts.find(name); text != texts.end()) {
            *text->second = value;
        } else if (name == "--room") {
            if (!ReadNumber(options.room, value, mostRoom)) return false;
        } else if (name != "--listen" || !ReadAddress(options, value)) {
            return false;
        }
    }
    return !options.data.empty();
}

// Two services on one folder would each know half of what happens.
static bool TakeFolder(const std::string& path) {
    std::filesystem::create_directories(path);
    const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);  // stays open
    return folder < 0 || flock(folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

static void TellWord(const std::string& word) {
    std::cout << "From now on, the address that friends type ends in /" << word << "\n";
}

static bool TakeCare(const Options& options, const std::filesystem::path& database) {
    if (!options.backup.empty()) service::BackUp(database, options.backup);
    else if (!options.admitted.empty()) service::Admit(database, options.admitted);
    else if (!options.forgetful.empty()) service::ChangePassword(database, options.forgetful);
    else if (!options.unwanted.empty()) TellWord(service::ShutOut(database, options.unwanted));
    else if (options.isWordNew) TellWord(service::ChangeWord(database));
    else return false;
    return true;
}

static std::int64_t SizeOf(const std::filesystem::path& file) {
    return std::filesystem::exists(file) ? std::int64_t(std::filesystem::file_size(file)) : 0;
}

// In bytes. On a small disk there is less, or it would be full before friends have what is kept for their saves. What
// is left for SQLite's log stays the same however often the server starts.
static std::int64_t RoomFor(const Options& options, const std::filesystem::path& database) {
    constexpr std::int64_t mostOfLog = 64 << 20;
    const std::int64_t wanted = std::int64_t(options.room) << 30;
    const std::int64_t disk = SizeOf(database) + SizeOf(database.string() + "-wal") +
                              std::int64_t(std::filesystem::space(options.data).available);
    return std::min(wanted, disk - std::min(disk / 8, mostOfLog));
}

// Digits and address may change at any time. The last line for friends in the log has those of today.
static void TellIfNew(const std::function<std::string()>& makeLine, std::string& told) {
    try {
        const std::string line = makeLine();
        if (line != told) std::cerr << line << std::endl;
        told = line;
    } catch (const std::exception&) {  // a minute later it may be known
    }
}

static void Serve(const Options& options, const std::filesystem::path& database) {
    if (!TakeFolder(options.data)) throw std::runtime_error("another service already runs on " + options.data);
    if (!std::filesystem::exists(database)) std::cerr << "a new service begins in " << database.string() << std::endl;
    service::Journal journal;
    auto report = [&](const std::string& fault) { journal.Tell(fault); };
    const std::string seed = Contents(options.seed.empty() ? Beside("resources/Service/Seed.json") : options.seed);
    service::Service backend({database, seed, GuestDomain(), RoomFor(options, database), report}, Now());
    if (!options.feed.empty()) std::cout << backend.ImportGiftCodes(Contents(options.feed)) << " new gift codes\n";
    auto handle = [&](service::Request request) {
        request.now = Now();
        return backend.Handle(std::move(request));
    };
    service::Door door(database), sign(database);  // one for each thread
    service::WebServer server(options.host, options.port, service::OwnCertificate(database), door, handle, report);
    auto lineForFriends = [&] { return "Friends play with ./play --server " + server.Address() + "/" + sign.Word(); };
    std::string told = lineForFriends();
    std::cout << told << std::endl;
    server.Run([&] {
        backend.Checkpoint();
        TellIfNew(lineForFriends, told);
    });
}

int main(int count, char** words) {
    Options options;
    if (!Read(options, count, words)) {
        std::cerr << "lantern_server --data DIR [--listen HOST:PORT] [--room GIGABYTES] [--seed FILE] [--import FEED]\n"
                     "lantern_server --data DIR --backup FILE | --admit DEVICE:KEY | --password PLAYER |\n"
                     "                          --shut-out HERO | --new-word\n";
        return 2;
    }
    umask(S_IRWXG | S_IRWXO);
    mallopt(M_MMAP_THRESHOLD, 128 << 10);  // what a large request took is given back at once
    mallopt(M_TRIM_THRESHOLD, 1 << 20);    // but not the little that each question to the database takes
    try {
        const std::filesystem::path database = std::filesystem::path(options.data) / "backend.sqlite";
        if (!TakeCare(options, database)) Serve(options, database);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
