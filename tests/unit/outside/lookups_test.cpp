/*
 * Tests the country and time lookups against a tiny HTTP server on its own thread, which gives one
 * prepared answer per connection. Serve has to come first, since it points both service addresses
 * at the server. The test then runs frames until the lookup's callback has written into `calls`,
 * and joins the thread before it reads `requests`.
 */
#include "engine/scene/assets.h"
#include "game/app/build_config.h"
#include "game/outside/lookups.h"
#include "tests/unit/await.h"
#include "tests/unit/stage.h"
#include <arpa/inet.h>
#include <unistd.h>

using namespace services;

// Stands for both services, and gives its answers in turn.
struct Lookups : Stage {
    void Serve(std::vector<std::string> answers) {
        // The port stays zero, so the system picks a free one, and getsockname reads it back for
        // the address.
        sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof place;
        ASSERT_EQ(bind(listener, (sockaddr*)&place, size), 0);
        listen(listener, 8);
        getsockname(listener, (sockaddr*)&place, &size);
        build->countryServiceAddress = fmt::format("http://127.0.0.1:{}", ntohs(place.sin_port));
        build->timeServiceAddress = build->countryServiceAddress;
        server = std::thread([this, answers] {
            for (auto& body : answers) Answer(accept(listener, nullptr, nullptr), body);
        });
    }
    void Answer(int client, const std::string& body) {
        // accept fails once the listener is shut down, so answers that nobody asked for are passed
        // over.
        if (client < 0) return;
        char request[2000];
        requests.append(request, std::max<ssize_t>(0, read(client, request, sizeof request)));
        auto text =
            fmt::format("HTTP/1.1 200 x\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}", body.size(), body);
        EXPECT_GT(write(client, text.data(), text.size()), 0);
        close(client);
    }
    void WaitForTheCall() {
        Await([&] { return !calls.empty(); }, [&] { Frame(0.1); });
        // Running on after the first call gives a repeated callback time to show up; it would add
        // a second entry and fail the comparison.
        Run(3);
        // Wakes a thread still blocked in accept; without it join would hang when fewer requests
        // came than answers were prepared.
        shutdown(listener, SHUT_RDWR);
        server.join();
    }
    ~Lookups() override {
        close(listener);
        build->countryServiceAddress = build->timeServiceAddress = "";
    }

    Ref<app::BuildConfig> build = Assets::Settings<app::BuildConfig>();
    int listener = socket(AF_INET, SOCK_STREAM, 0);
    std::thread server;
    std::string requests;
    std::vector<std::string> calls;
};

TEST_F(Lookups, TheCountryIsAskedForUntilAnAnswerIsWhole) {
    // The first answer is not JSON and the second lacks the code and zone, so both are asked
    // again. The third is whole, and its stray spaces are trimmed: "PE " becomes "PE".
    Serve({"<html>", R"({"country": "Peru"})", R"({"country": " Peru", "countryCode": "PE ", "timezone": "A/Lima"})"});
    GetCountryApi([&](bool, const Ref<CountryInfo>& country) { calls.push_back(json::From(country, false)); });
    WaitForTheCall();
    EXPECT_EQ(calls, std::vector<std::string>{
                         R"({"CountryName":"Peru","CountryCode":"PE","timeZone":"A/Lima","hasFound":true})"});
}

TEST_F(Lookups, TheTimeComesWithItsZone) {
    // The first answer carries numbers but a FAILED status, so 1 and 2 must not reach the caller.
    Serve({R"({"status": "FAILED", "gmtOffset": 1, "timestamp": 2})",
           R"({"status": "OK", "gmtOffset": -60, "timestamp": 1800000000})"});
    GetUtcTimeApi("A/Lima", [&](bool success, UtcTimeInfo time) {
        calls.push_back(fmt::format("{} {} {}", success, time.gmtOffset, time.timestamp));
    });
    WaitForTheCall();
    EXPECT_EQ(calls, std::vector<std::string>{"true -60 1800000000"});
    // The slash in the zone's name has to be escaped to travel as a query value.
    EXPECT_NE(requests.find("format=json&by=zone&zone=A%2FLima"), std::string::npos) << requests;
}

TEST_F(Lookups, FiveRefusalsAreOneFailure) {
    // An empty object has no status, so each answer is a refusal; the caller hears of one failure,
    // not five.
    Serve(std::vector<std::string>(5, "{}"));
    GetUtcTimeApi("", [&](bool success, UtcTimeInfo) { calls.push_back(success ? "found" : "failed"); });
    WaitForTheCall();
    EXPECT_EQ(calls, std::vector<std::string>{"failed"});
}
