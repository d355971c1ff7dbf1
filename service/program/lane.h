#pragma once
#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <list>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace service {

// One thread and its work. A caller who has had a turn lets the others go first, the longer the more time it took and
// the more of them wait, but for `mostPatience` at most. So those who ask for much keep hardly anybody but themselves
// waiting. The members of one asker, such as a network's households, take turns within his by the same rule, and so do
// theirs.
class Lane {
public:
    using Job = std::function<void()>;

    explicit Lane(std::chrono::seconds mostPatience = std::chrono::seconds(10));
    ~Lane();  // finishes the job at hand and drops the others
    Lane(const Lane&) = delete;
    void Add(const std::vector<std::string>& names, Job job);  // the asker, his member, that one's …

private:
    using Clock = std::chrono::steady_clock;
    struct Group {
        std::size_t name = 0;  // its hash, since names may be long
        std::deque<Job> jobs = {};
        std::list<Group> members = {};
        std::size_t waiting = 0;      // of all these jobs
        Clock::time_point turn = {};  // the earliest goes first

        Group& Member(std::size_t name);
        Group& Next();  // of the members that wait
    };

    void Work();

    const std::chrono::seconds mostPatience;
    std::mutex guard;
    std::condition_variable ready;
    Group all;
    bool isOver = false;
    std::thread thread;
};

}
