#pragma once
#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>

namespace service {

// One thread and its work. Whoever has had a turn lets the others go first, the longer the more time it took and the
// more of them wait, but for some seconds at most. So those who ask for much keep hardly anybody but themselves
// waiting. The members of one asker, such as a network's players, take turns within his.
class Lane {
public:
    using Job = std::function<void()>;

    Lane();
    ~Lane();  // finishes the job at hand and drops the others
    Lane(const Lane&) = delete;
    void Add(const std::string& asker, const std::string& member, Job job);

private:
    using Clock = std::chrono::steady_clock;
    struct Waiting {
        std::size_t member;
        std::int64_t round;
        Job job;
    };
    struct Asker {
        std::deque<Waiting> jobs = {};  // by their rounds
        std::int64_t round = 0;
        Clock::time_point turn = {};  // the earliest goes first

        bool IsWaiting() const { return !jobs.empty(); }
    };

    void Work();
    Asker* Next();  // none when nothing waits

    std::mutex guard;
    std::condition_variable ready;
    std::map<std::size_t, Asker> askers;  // by a hash, since names may be long
    bool isOver = false;
    std::thread thread;
};

}
