#include "engine/core/posted.h"
#include "engine/core/log.h"
#include <mutex>
#include <thread>

namespace engine {

static const std::thread::id mainThread = std::this_thread::get_id();
static std::mutex guard;
static std::vector<std::function<void()>> waiting;

bool OnMainThread() { return std::this_thread::get_id() == mainThread; }

void Post(std::function<void()> work) {
    std::lock_guard lock(guard);
    waiting.push_back(std::move(work));
}

void RunPosted() {
    std::vector<std::function<void()>> due;
    {
        std::lock_guard lock(guard);
        due.swap(waiting);
    }
    for (auto& work : due) Guard(work);
}

}
