#include "engine/core/posted.h"
#include "engine/io/backend.h"
#include "engine/io/web.h"
#include "tests/unit/temporary_folder.h"
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

using namespace engine;

// Answers each connection with the request it got; the path chooses status and delay.
struct EchoServer {
    int listener = socket(AF_INET, SOCK_STREAM, 0);
    std::string address;
    std::thread thread;
    EchoServer() {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof place;
        bind(listener, (sockaddr*)&place, size);
        listen(listener, 8);
        getsockname(listener, (sockaddr*)&place, &size);
        address = fmt::format("http://127.0.0.1:{}", ntohs(place.sin_port));
        thread = std::thread([this] {
            std::vector<int> silent;
            for (int client; (client = accept(listener, nullptr, nullptr)) >= 0;) {
                char text[4000];
                std::string request(text, std::max<ssize_t>(0, read(client, text, sizeof text)));
                if (request.find("/silent") != request.npos) {
                    silent.push_back(client);
                    continue;
                }
                auto answer =
                    fmt::format("HTTP/1.1 {} x\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}",
                                request.find("/missing") != request.npos ? 404 : 200, request.size(), request);
                if (write(client, answer.data(), answer.size()) < 0) perror("echo server");
                close(client);
            }
            for (int client : silent) close(client);
        });
    }
    ~EchoServer() {
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }
};

static void RunUntilDone(std::initializer_list<Ref<WebRequest>> requests) {
    for (auto& request : requests)
        for (int i = 0; i < 3000 && !request->Done(); ++i) {
            RunPosted();
            usleep(1000);
        }
}

TEST(Web, RequestsTravelTogetherInTheExactForm) {
    EchoServer server;
    int calls = 0;
    auto silent = WebRequest::Get(server.address + "/silent", 0.3f);
    auto aborted = WebRequest::Get(server.address + "/silent");
    auto get = WebRequest::Get(Query(server.address + "/a", {{"on", true}, {"n", 3}, {"name", "M& ư"}}));
    auto post = WebRequest::Post(server.address + "/b", "{\"x\":1}");
    auto missing = WebRequest::Get(server.address + "/missing");
    for (auto& request : {silent, aborted, get, post, missing})
        request->onDone.Add([&](const Ref<WebRequest>&) { ++calls; });
    aborted->Abort();
    EXPECT_FALSE(aborted->Done());
    RunUntilDone({get, post, missing, silent, aborted});

    EXPECT_EQ(get->Error(), "");
    EXPECT_TRUE(get->Text().starts_with("GET /a?on=True&n=3&name=M%26%20%C6%B0 HTTP/1.1\r\nHost: ")) << get->Text();
    EXPECT_EQ(post->Text(), "POST /b HTTP/1.1\r\nHost: " + server.address.substr(7) +
                                "\r\nContent-Type: text/plain\r\nContent-Length: 7\r\n\r\n{\"x\":1}");
    EXPECT_EQ(missing->Error(), "HTTP status 404");
    EXPECT_FALSE(missing->Text().empty());
    EXPECT_NE(silent->Error(), "");
    EXPECT_EQ(aborted->Error(), "aborted");
    EXPECT_EQ(calls, 5);
}

TEST(Web, OfflineFailsInTheNextFrame) {
    WebRequest::SetOffline(true);
    auto request = WebRequest::Get("http://127.0.0.1:1/");
    WebRequest::SetOffline(false);
    EXPECT_FALSE(request->Done());
    RunPosted();
    EXPECT_TRUE(request->Done());
    EXPECT_EQ(request->Error(), "offline");
}

TEST(Web, AnswersThatAreNotTheServicesEndItsCalls) {
    TemporaryFolder folder;
    EchoServer server;
    backend::Configure({.address = server.address, .seed = {}, .guestDomain = {}});
    auto first = WebRequest::Get("backend:currentTimeInMillis");
    RunUntilDone({first});
    auto second = WebRequest::Get("backend:currentTimeInMillis");
    RunUntilDone({second});
    EXPECT_EQ(first->Error(), "the service gave no token");
    EXPECT_EQ(second->Error(), "the service gave no token");
    backend::Configure({});
}
