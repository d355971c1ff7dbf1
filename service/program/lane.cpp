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

void Lane::Group::Add(std::span<const std::size_t> names, Job job) {
    if (names.empty()) return jobs.push_back(std::move(job));
    auto member = std::ranges::find(members, names.front(), &Group::name);
    if (member == members.end()) member = members.insert(members.end(), {names.front()});
    member->Add(names.subspan(1), std::move(job));
}

Lane::Job Lane::Group::Take() {
    if (members.empty()) {
        Job job = std::move(jobs.front());
        jobs.pop_front();
        return job;
    }
    const auto next = members.begin();
    Job job = next->Take();
    if (next->IsWaiting()) members.splice(members.end(), members, next);
    else members.erase(next);
    return job;
}

void Lane::Add(const std::vector<std::string>& names, Job job) {
    std::vector<std::size_t> hashes(names.size());
    std::ranges::transform(names, hashes.begin(), std::hash<std::string>());
    {
        std::lock_guard lock(guard);
        Asker& asker = askers[hashes.front()];
        if (!asker.IsWaiting()) asker.turn = std::max(asker.turn, Clock::now());
        asker.Add(std::span(hashes).subspan(1), std::move(job));
    }
    ready.notify_one();
}

void Lane::Work() {
    std::unique_lock lock(guard);
    while (true) {
        Asker* next = nullptr;
        ready.wait(lock, [&] { return isOver || (next = Next()); });
        if (isOver) return;
        Job job = next->Take();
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
