#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <list>
#include <mutex>
#include <string>
#include <thread>

namespace service {

// One thread and its work. Callers take turns: whoever has many jobs keeps nobody waiting for more than one of them.
class Lane {
public:
    using Job = std::function<void()>;

    Lane();
    ~Lane();  // finishes the job at hand and drops the others
    Lane(const Lane&) = delete;
    void Add(const std::string& caller, Job job);

private:
    struct Caller {
        std::string name;
        std::deque<Job> jobs = {};
    };

    void Work();

    std::mutex guard;
    std::condition_variable ready;
    std::list<Caller> waiting;  // the first has the next turn
    bool isOver = false;
    std::thread thread;
};

}
