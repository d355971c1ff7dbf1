#include "engine/core/posted.h"
#include "engine/io/backend.h"
#include "engine/io/web.h"
#include "tests/unit/await.h"
#include "tests/unit/local_server.h"
#include "tests/unit/temporary_folder.h"
#include <gtest/gtest.h>

using namespace engine;

// Answers each connection with the request it got; the path chooses status and delay.
struct EchoServer : LocalServer {
    EchoServer() : LocalServer(Echo) {}
    static Page Echo(const std::string& request) {
        const bool isMissing = request.find("/missing") != request.npos;
        const bool isSilent = request.find("/silent") != request.npos;
        return {request, isMissing ? 404 : 200, isSilent ? End::Silent : End::Whole};
    }
};

static void RunUntilDone(std::initializer_list<Ref<WebRequest>> requests) {
    for (auto& request : requests) Await([&] { return request->Done(); }, RunPosted);
}

TEST(Web, RequestsTravelTogetherInTheExactForm) {
    EchoServer server;
    int calls = 0;
    WebRequest::SetLeastLimit(0);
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
    LocalServer server([](const std::string& request) { return LocalServer::Page{request}; });
    backend::Configure({.address = server.address, .seed = {}, .guestDomain = {}});
    auto first = WebRequest::Get("backend:currentTimeInMillis");
    RunUntilDone({first});
    auto second = WebRequest::Get("backend:currentTimeInMillis");
    RunUntilDone({second});
    EXPECT_EQ(first->Error(), "no lantern_server is there");
    EXPECT_EQ(second->Error(), "no lantern_server is there");
    backend::Configure({});
}
