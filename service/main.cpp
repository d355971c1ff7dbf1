#include "service/service.h"
#include <boost/json.hpp>
#include <httplib.h>
#include <charconv>
#include <chrono>
#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <iostream>
#include <iterator>
#include <sys/file.h>

// The service as a program, for people who want to play together:
//     lantern_server --data DIR [--listen HOST:PORT] [--room GIGABYTES] [--seed FILE] [--import FEED]
// The folders resources and assets lie beside it, as beside the game: there are its bots, its gift codes and the domain
// of the guests' addresses. Port 0 stands for any that is free.

struct Options {
    std::string data, seed, feed;
    std::string host = "127.0.0.1";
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
    return ReadNumber(options.port, std::string_view(text).substr(colon + 1), 65535);
}

static bool Read(Options& options, int count, char** words) {
    for (int i = 1; i + 1 < count; i += 2) {
        std::string name = words[i], value = words[i + 1];
        if (name == "--data") {
            options.data = value;
        } else if (name == "--seed") {
            options.seed = value;
        } else if (name == "--import") {
            options.feed = value;
        } else if (name == "--room") {
            if (!ReadNumber(options.room, value, mostRoom)) return false;
        } else if (name != "--listen" || !ReadAddress(options, value)) {
            return false;
        }
    }
    return count % 2 == 1 && !options.data.empty();
}

// Two services on one folder would each know half of what happens.
static bool TakeFolder(const std::string& path) {
    std::filesystem::create_directories(path);
    const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);  // stays open
    return folder < 0 || flock(folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

// A full disk fails every request, but is told once a minute.
static void Tell(const std::string& fault) {
    static std::string last;
    static std::int64_t told = 0;
    const std::int64_t now = Now();
    if (fault == last && now - told < 60'000) return;
    last = fault;
    told = now;
    std::cerr << fault << std::endl;
}

static httplib::Server server;

// The library would let a second program answer on the same port.
static void TakePortAlone(int socket) {
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
}

static int Serve(service::Service& backend, const Options& options) {
    auto handle = [&](const httplib::Request& request, httplib::Response& response) {
        service::Answer answer = backend.Handle({request.method, request.target, request.body, Now()});
        response.status = answer.status;
        response.set_content(answer.body, "application/json");
    };
    server.set_payload_max_length(9 << 20);
    server.set_tcp_nodelay(true);
    server.set_socket_options(TakePortAlone);
    server.set_keep_alive_max_count(1);  // an idle connection would hold one of the few threads
    server.Get(".*", handle);
    server.Post(".*", handle);
    std::signal(SIGINT, [](int) { server.stop(); });
    std::signal(SIGTERM, [](int) { server.stop(); });
    bool isAny = options.port == 0;
    int port = isAny ? server.bind_to_any_port(options.host) : options.port;
    if (port < 0 || (!isAny && !server.bind_to_port(options.host, port))) {
        std::cerr << "can't listen on " << options.host << ":" << options.port << "\n";
        return 1;
    }
    std::cout << "Lantern Road's service listens on " << options.host << ":" << port << std::endl;
    return server.listen_after_bind() ? 0 : 1;
}

int main(int count, char** words) {
    Options options;
    if (!Read(options, count, words)) {
        std::cerr
            << "lantern_server --data DIR [--listen HOST:PORT] [--room GIGABYTES] [--seed FILE] [--import FEED]\n";
        return 2;
    }
    try {
        if (!TakeFolder(options.data)) throw std::runtime_error("another service already runs on " + options.data);
        std::string seed = Contents(options.seed.empty() ? Beside("resources/Service/Seed.json") : options.seed);
        std::filesystem::path database = std::filesystem::path(options.data) / "backend.sqlite";
        service::Service backend({database, seed, GuestDomain(), std::int64_t(options.room) << 30, Tell}, Now());
        if (!options.feed.empty()) std::cout << backend.ImportGiftCodes(Contents(options.feed)) << " new gift codes\n";
        return Serve(backend, options);
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
