#include "service/service.h"
#include <boost/json.hpp>
#include <cstdlib>
#include <filesystem>
#include <memory>

// Whatever a device sends, the service answers, and goes on answering.
// The text's first line is the target behind the token, the rest the body; an empty body is a GET.
namespace {

constexpr std::int64_t now = 1'800'000'000'000;

struct Server {
    std::string folder = std::filesystem::temp_directory_path() / "lantern-service-XXXXXX";
    std::unique_ptr<service::Service> service;
    std::string token;

    Server() {
        mkdtemp(folder.data());
        service = std::make_unique<service::Service>(
            service::Settings{.database = std::filesystem::path(folder) / "backend.sqlite"}, now);
        const std::string answer = service->Handle({"POST", "/token", R"({"device":"a1","secret":"s"})", now}).body;
        token = boost::json::parse(answer).at("token").as_string();
    }
    ~Server() {
        service.reset();
        std::filesystem::remove_all(folder);
    }
};

}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    static Server server;
    std::string text(reinterpret_cast<const char*>(data), size);
    std::size_t end = text.find('\n');
    std::string body = end == text.npos ? "" : text.substr(end + 1);
    std::string target = "/" + server.token + "/" + text.substr(0, end);
    service::Answer answer = server.service->Handle({body.empty() ? "GET" : "POST", target, body, now});
    service::Answer clock = server.service->Handle({"GET", "/" + server.token + "/currentTimeInMillis", "", now});
    bool isSound = answer.status >= 200 && answer.status < 500 && clock.status == 200;
    if (!isSound) std::abort();
    return 0;
}
