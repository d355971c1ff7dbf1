#include "service/program/lane.h"
#include <algorithm>
#include <utility>

namespace service {

constexpr int patience = 10;

Lane::Lane(std::chrono::seconds mostPatience) : mostPatience(mostPatience), thread([this] { Work(); }) {}

Lane::~Lane() {
    {
        std::lock_guard lock(guard);
        isOver = true;
    }
    ready.notify_one();
    thread.join();
}

Lane::Group& Lane::Group::Member(std::size_t name) {
    const auto member = std::ranges::find(members, name, &Group::name);
    return member != members.end() ? *member : members.emplace_back(Group{name});
}

Lane::Group& Lane::Group::Next() {
    std::erase_if(members, [now = Clock::now()](const Group& member) { return !member.waiting && member.turn <= now; });
    return *std::ranges::min_element(members, {},
                                     [](const Group& member) { return std::pair(!member.waiting, member.turn); });
}

void Lane::Add(const std::vector<std::string>& names, Job job) {
    {
        std::lock_guard lock(guard);
        Group* group = &all;
        ++group->waiting;
        for (const std::string& name : names) {
            group = &group->Member(std::hash<std::string>()(name));
            if (!group->waiting++) group->turn = std::max(group->turn, Clock::now());
        }
        group->jobs.push_back(std::move(job));
    }
    ready.notify_one();
}

void Lane::Work() {
    std::unique_lock lock(guard);
    while (true) {
        ready.wait(lock, [&] { return isOver || all.waiting; });
        if (isOver) return;
        std::vector<Group*> path{&all};
        while (path.back()->jobs.empty()) path.push_back(&path.back()->Next());
        for (Group* group : path) --group->waiting;
        Job job = std::move(path.back()->jobs.front());
        path.back()->jobs.pop_front();
        lock.unlock();
        const Clock::time_point start = Clock::now();
        std::exchange(job, {})();
        const Clock::duration taken = Clock::now() - start;
        lock.lock();
        for (std::size_t i = 1; i < path.size(); ++i) {
            Group& group = *path[i];
            const auto others = std::ranges::count_if(
                path[i - 1]->members, [&](const Group& other) { return other.waiting && &other != &group; });
            group.turn = std::min(std::max(group.turn, start) + patience * others * taken, start + mostPatience);
        }
    }
}

}
