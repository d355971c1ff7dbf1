#pragma once
#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>

namespace service {

// One thread and its work. The askers take turns, so whoever asks for much keeps only himself waiting.
class Lane {
public:
    using Job = std::function<void()>;

    Lane();
    ~Lane();  // finishes the job at hand and drops the others
    Lane(const Lane&) = delete;
    void Add(const std::string& asker, Job job);

private:
    void Work();
    Job Next();  // empty at the end

    std::mutex guard;
    std::condition_variable ready;
    std::map<std::string, std::deque<Job>> waiting;
    std::string last;  // whose turn it was
    bool isOver = false;
    std::thread thread;
};

}
