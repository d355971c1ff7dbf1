#include "engine/scene/loop.h"
#include "engine/scene/assets.h"
#include "engine/core/log.h"
#include "engine/core/posted.h"
#include "engine/scene/scenes.h"
#include <chrono>
#include <thread>

namespace engine {

// Members leave holes, so that a list may change while it is called.
static std::array<std::vector<Component*>, 3> lists;
static std::vector<Ref<Component>> starting;
static std::vector<std::tuple<Loop::Phase, int, void (*)()>>& Parts() {
    static std::vector<std::tuple<Loop::Phase, int, void (*)()>> all;
    return all;
}

Loop::Part::Part(Phase phase, int place, void (*run)()) {
    Parts().push_back({phase, place, run});
    std::sort(Parts().begin(), Parts().end(), [](auto& a, auto& b) {
        return std::tie(std::get<0>(a), std::get<1>(a)) < std::tie(std::get<0>(b), std::get<1>(b));
    });
}
void Loop::Turn(Phase phase) {
    for (auto& [when, place, run] : Parts())
        if (when == phase) Guard(run);
}

void Loop::Add(Component* c) {
    for (int i = 0; i < 3; ++i)
        if (c->type->callbacks >> i & 1) {
            c->slots[std::size_t(i)] = int(lists[std::size_t(i)].size());
            lists[std::size_t(i)].push_back(c);
        }
    if (!c->started) starting.push_back(Ref(c));
}
void Loop::Remove(Component* c) {
    for (std::size_t i = 0; i < 3; ++i)
        if (int slot = std::exchange(c->slots[i], -1); slot >= 0) lists[i][std::size_t(slot)] = nullptr;
}

void Loop::Start() {
    while (!starting.empty())
        for (auto& c : std::exchange(starting, {}))
            if (c && c->live && !std::exchange(c->started, true)) Guard([&] { c->OnStart(); });
}

void Loop::Call(List list) {
    auto& all = lists[list];
    std::size_t count = all.size();
    for (std::size_t i = 0; i < count; ++i)
        if (Component* c = all[i]; c && c->started) {
            Ref<Component> keep(c);
            Guard([&] { list == Steps ? c->OnStep() : list == Frames ? c->OnFrame() : c->OnLateFrame(); });
        }
    std::size_t kept = 0;
    for (auto* c : all)
        if (c) {
            c->slots[list] = int(kept);
            all[kept++] = c;
        }
    all.resize(kept);
}

void Loop::Frame() {
    Time::BeginFrame();
    if (auto* scene = Region::Current()) scene->Sweep();
    Region::Process().Sweep();
    Turn(Events);
    Scenes::Switch();
    Start();
    RunPosted();
    Assets::Answer();
    for (; Time::steps + Time::step <= Time::scaled + 1e-9; Time::steps += Time::step) {
        Call(Steps);
        tasks.Step();
    }
    tasks.Frame();
    Start();
    Turn(Touches);
    Call(Frames);
    Turn(Animations);
    Start();
    Call(LateFrames);
    Turn(Layout);
    if (tasks.EndFrameDue() || !starting.empty()) {
        tasks.EndFrame();
        Start();
        Turn(Layout);
    }
    Turn(Draw);
}

void Loop::Run() {
    using namespace std::chrono;
    for (auto next = steady_clock::now(); !quitting;) {
        Frame();
        auto now = steady_clock::now();
        next += duration_cast<steady_clock::duration>(duration<double>(1.0 / std::max(Time::targetRate, 1)));
        if (next - now > 2ms) std::this_thread::sleep_until(next);
        else next = now;  // the screen itself sets the pace
    }
}

void Loop::End() {
    Scenes::Close();
    tasks.Clear();
    for (auto& root : std::vector(Scenes::Roots()))
        if (root) root->Destroy();
    Region::Process().End();
}

}
