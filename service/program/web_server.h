#pragma once
#include "service/service.h"
#include <functional>
#include <memory>
#include <string>

namespace service {

// HTTP for a port that strangers reach, by TLS for whoever begins with that. One thread holds all connections; a
// request is handled once all of it has come, within its time and size. Where connections or room run short, the caller
// with most of them gives way, with what has taken much for long: neither slow ones nor greedy ones keep others out.
// Passwords take long to check and have a thread of their own.
class WebServer {
public:
    using Handle = std::function<Answer(Request)>;  // without its time

    // Port 0 is any that is free. `certificate` is the server's, with its key, in PEM. One address may send
    // `mostOfADay` bytes in a day.
    WebServer(const std::string& host, int port, const std::string& certificate, std::int64_t mostOfADay, Handle handle,
              Report report);
    ~WebServer();
    int Port() const;
    void Run(std::function<void()> everyMinute);  // until SIGINT or SIGTERM

private:
    class House;
    std::unique_ptr<House> house;
};

}
