#include "service/program/lane.h"

namespace service {

Lane::Lane() : thread([this] { Work(); }) {}

Lane::~Lane() {
    {
        std::lock_guard lock(guard);
        isOver = true;
    }
    ready.notify_one();
    thread.join();
}

void Lane::Add(const std::string& asker, Job job) {
    {
        std::lock_guard lock(guard);
        waiting[asker].push_back(std::move(job));
    }
    ready.notify_one();
}

void Lane::Work() {
    while (Job job = Next()) job();
}

Lane::Job Lane::Next() {
    std::unique_lock lock(guard);
    ready.wait(lock, [&] { return isOver || !waiting.empty(); });
    if (isOver) return {};
    auto turn = waiting.upper_bound(last);
    if (turn == waiting.end()) turn = waiting.begin();
    last = turn->first;
    Job job = std::move(turn->second.front());
    turn->second.pop_front();
    if (turn->second.empty()) waiting.erase(turn);
    return job;
}

}
