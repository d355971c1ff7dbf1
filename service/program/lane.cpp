/*
 * Runs jobs one after another on its own thread. Add queues a job under its caller's name, and
 * Work takes one from the first caller, who then goes to the end: with A, A, B added, the order is
 * A, B, A.
 */
#include "service/program/lane.h"
#include <algorithm>
#include <utility>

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

void Lane::Add(const std::string& caller, Job job) {
    {
        std::lock_guard lock(guard);
        auto place = std::ranges::find(waiting, caller, &Caller::name);
        if (place == waiting.end()) place = waiting.insert(place, {caller});
        place->jobs.push_back(std::move(job));
    }
    ready.notify_one();
}

void Lane::Work() {
    std::unique_lock lock(guard);
    while (true) {
        ready.wait(lock, [&] { return isOver || !waiting.empty(); });
        if (isOver) return;
        Caller& next = waiting.front();
        Job job = std::move(next.jobs.front());
        next.jobs.pop_front();
        // Callers without jobs leave the list, so the front one always has a job to take.
        if (next.jobs.empty()) waiting.pop_front();
        else waiting.splice(waiting.end(), waiting, waiting.begin());
        lock.unlock();
        // Destroys the job and what it holds before the lock is taken again.
        std::exchange(job, {})();
        lock.lock();
    }
}

}
