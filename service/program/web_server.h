#pragma once
#include "service/program/door.h"
#include "service/service.h"
#include <functional>
#include <memory>
#include <string>

namespace service {

// HTTP for a port that anybody may find, by TLS for whoever begins with that. One thread holds all connections. Of a
// caller who doesn't know the word (door.h) it reads only the header; any other request is handled once all of it has
// come, within its time and size. Where connections or memory run short, the caller with most of them gives way.
// Passwords take long to check and have a thread of their own.
class WebServer {
public:
    using Handle = std::function<Answer(Request)>;  // without its time

    // Port 0 is any that is free. `certificate` is the server's, with its key, in PEM.
    WebServer(const std::string& host, int port, const std::string& certificate, Door& door, Handle handle,
              Report report);
    ~WebServer();
    std::string Address() const;                  // by which games in the same network reach it now; from any thread
    void Run(std::function<void()> everyMinute);  // until SIGINT or SIGTERM

private:
    class House;
    std::unique_ptr<House> house;
};

}
