/*
 * Answers HTTP requests over a real loopback socket, so code under test can use its ordinary
 * network path. One thread accepts a connection, reads the request, asks the answer function for a
 * page and sends it, one client at a time. The pages and the record of requested paths are shared
 * with the test's thread and guarded by a mutex.
 */
#pragma once
#include <arpa/inet.h>
#include <fmt/format.h>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

// A web server on a free port of 127.0.0.1, for the length of one test. It serves pages by their path, or whatever a
// function makes of a request:
//     LocalServer server;
//     server.Set("/tables/list.txt", {"text"});
//     WebRequest::Get(server.address + "/tables/list.txt");
class LocalServer {
public:
    enum class End { Whole, Cut, Silent };  // the second half never comes: the connection ends, or stays open
    struct Page {
        std::string text;
        int status = 200;
        End end = End::Whole;
        std::string header = {};  // one more
    };
    using Answer = std::function<Page(const std::string& request)>;  // on the server's thread

    LocalServer() : LocalServer([this](const std::string& request) { return Find(request); }) {}
    explicit LocalServer(Answer answer) : answer(std::move(answer)) {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof place;
        // The port is still 0, which lets the system choose a free one; getsockname then reads it
        // back. Listening starts before the thread does, so a client may connect as soon as the
        // constructor returns.
        bind(listener, reinterpret_cast<sockaddr*>(&place), size);
        listen(listener, SOMAXCONN);
        getsockname(listener, reinterpret_cast<sockaddr*>(&place), &size);
        address = fmt::format("http://127.0.0.1:{}", ntohs(place.sin_port));
        thread = std::thread([this] { Serve(); });
    }
    ~LocalServer() {
        // Shutting the socket down wakes the thread from accept. It is closed only after the join,
        // so its number can't be reused while the thread still holds it.
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }
    LocalServer(const LocalServer&) = delete;

    // Any other path is answered by 404 and a page of words.
    void Set(const std::string& path, Page page) {
        std::lock_guard lock(guard);
        pages[path] = std::move(page);
    }
    // Filled by Find, so it stays false on a server made with an answer function of its own.
    bool WasAskedFor(const std::string& path) {
        std::lock_guard lock(guard);
        return asked.contains(path);
    }

    std::string address;

private:
    Page Find(const std::string& request) {
        std::lock_guard lock(guard);
        const std::size_t begin = request.find(' ') + 1;
        // For "GET /a.txt?x=1 HTTP/1.1" the path starts at 4 and ends before the question mark,
        // giving "/a.txt". An empty request gives an empty path, since npos + 1 is 0.
        const std::string path = request.substr(begin, request.find_first_of(" ?", begin) - begin);
        asked.insert(path);
        const auto page = pages.find(path);
        return page == pages.end() ? Page{"<html>There is no such page.</html>", 404} : page->second;
    }

    void Serve() {
        std::vector<int> silent;
        for (int client; (client = accept(listener, nullptr, nullptr)) >= 0;) {
            char text[4000];
            // A failed read returns -1 and is treated as an empty request. At most 4000 bytes are
            // passed on.
            const Page page = answer(std::string(text, std::max<ssize_t>(0, read(client, text, sizeof text))));
            const std::size_t length = page.end == End::Whole ? page.text.size() : page.text.size() / 2;
            // The announced length is that of the whole text even when half is sent: a cut page of
            // 10 bytes promises 10 and delivers 5, so the client can notice.
            Send(client, fmt::format("HTTP/1.1 {} x\r\nContent-Length: {}\r\nConnection: close\r\n{}\r\n", page.status,
                                     page.text.size(), page.header.empty() ? "" : page.header + "\r\n") +
                             page.text.substr(0, length));
            // Kept open until the server stops, so that the client has to give up by itself.
            if (page.end == End::Silent) silent.push_back(client);
            else close(client);
        }
        for (int client : silent) close(client);
    }

    static void Send(int client, std::string_view text) {
        while (!text.empty()) {
            // A call may take only part of the text, hence the loop. MSG_NOSIGNAL turns a vanished
            // client into an error instead of a signal that would end the process.
            const ssize_t sent = send(client, text.data(), text.size(), MSG_NOSIGNAL);
            if (sent <= 0) return;  // the client has gone
            text.remove_prefix(std::size_t(sent));
        }
    }

    const int listener = socket(AF_INET, SOCK_STREAM, 0);
    const Answer answer;
    std::mutex guard;
    std::map<std::string, Page> pages;
    std::set<std::string> asked;
    std::thread thread;
};
