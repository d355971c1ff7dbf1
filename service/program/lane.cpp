#include "service/program/lane.h"
#include <algorithm>
#include <utility>

namespace service {

constexpr int patience = 10;
constexpr std::chrono::seconds mostPatience{10};

Lane::Lane() : thread([this] { Work(); }) {}

Lane::~Lane() {
    {
        std::lock_guard lock(guard);
        isOver = true;
    }
    ready.notify_one();
    thread.join();
}

void Lane::Add(const std::string& name, const std::string& memberName, Job job) {
    {
        std::lock_guard lock(guard);
        Asker& asker = askers[std::hash<std::string>()(name)];
        if (!asker.IsWaiting()) asker.turn = std::max(asker.turn, Clock::now());
        const std::size_t member = std::hash<std::string>()(memberName);
        const auto last = std::ranges::find(asker.jobs.rbegin(), asker.jobs.rend(), member, &Waiting::member);
        const std::int64_t round = (last == asker.jobs.rend() ? asker.round : last->round) + 1;
        const auto place = std::ranges::upper_bound(asker.jobs, round, {}, &Waiting::round);
        asker.jobs.insert(place, {member, round, std::move(job)});
    }
    ready.notify_one();
}

void Lane::Work() {
    std::unique_lock lock(guard);
    while (true) {
        Asker* next = nullptr;
        ready.wait(lock, [&] { return isOver || (next = Next()); });
        if (isOver) return;
        next->round = next->jobs.front().round;
        Job job = std::move(next->jobs.front().job);
        next->jobs.pop_front();
        lock.unlock();
        const Clock::time_point start = Clock::now();
        std::exchange(job, {})();
        const Clock::duration taken = Clock::now() - start;
        lock.lock();
        const auto others = std::ranges::count_if(
            askers, [&](const auto& entry) { return entry.second.IsWaiting() && &entry.second != next; });
        next->turn = std::min(std::max(next->turn, start) + patience * others * taken, start + mostPatience);
    }
}

Lane::Asker* Lane::Next() {
    std::erase_if(askers, [now = Clock::now()](const auto& entry) {
        return !entry.second.IsWaiting() && entry.second.turn <= now;
    });
    Asker* next = nullptr;
    for (auto& [name, asker] : askers)
        if (asker.IsWaiting() && (!next || asker.turn < next->turn)) next = &asker;
    return next;
}

}
