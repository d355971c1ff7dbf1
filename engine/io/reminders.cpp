#include "engine/io/reminders.h"
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>

extern char** environ;

namespace engine::reminders {

namespace {

using Clock = std::chrono::steady_clock;

struct Notice {
    std::string title, text;
};

// Without a shell, so that no word of a notice can be a command. Where the program isn't there, nothing is shown.
void Show(Notice notice) {
    std::string program = "notify-send", name = "--app-name=Lantern Road", end = "--";
    char* words[] = {program.data(), name.data(), end.data(), notice.title.data(), notice.text.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, program.c_str(), nullptr, nullptr, words, environ) == 0) waitpid(child, nullptr, 0);
}

class Schedule {
public:
    ~Schedule() {
        {
            std::lock_guard lock(guard);
            isEnding = true;
        }
        changed.notify_one();
        if (thread.joinable()) thread.join();
    }

    int Add(double seconds, Notice notice) {
        std::lock_guard lock(guard);
        const auto time =
            Clock::now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
        waiting.emplace(time, std::move(notice));
        if (!thread.joinable()) thread = std::thread([this] { Work(); });
        changed.notify_one();
        return ++lastId;
    }

    void Clear() {
        std::lock_guard lock(guard);
        waiting.clear();
    }

private:
    void Work() {
        std::unique_lock lock(guard);
        while (!isEnding) {
            if (waiting.empty()) {
                changed.wait(lock);
            } else if (const auto next = waiting.begin()->first; next > Clock::now()) {
                changed.wait_until(lock, next);
            } else {
                Notice due = std::move(waiting.extract(waiting.begin()).mapped());
                lock.unlock();
                if (areShown) Show(std::move(due));
                lock.lock();
            }
        }
    }

    std::mutex guard;
    std::condition_variable changed;
    std::multimap<Clock::time_point, Notice> waiting;
    std::thread thread;
    int lastId = 0;
    bool isEnding = false;
};

Schedule& TheSchedule() {
    static Schedule schedule;
    return schedule;
}

}

int Post(double seconds, const std::string& title, const std::string& text) {
    return TheSchedule().Add(seconds, {title, text});
}

void CancelAll() { TheSchedule().Clear(); }

}
