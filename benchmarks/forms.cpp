/*
 * Holds three parts of the engine against a yardstick: a signal against a list of function
 * objects, a frame with sleeping tasks against one without, and a popup made from its template
 * against a fixed time. The global operator new is replaced to count allocations, which the
 * signal's benchmark uses to prove that a dispatch makes none.
 */
#include "engine/scene/assets.h"
#include "engine/core/signal.h"
#include "engine/scene/loop.h"
#include <benchmark/benchmark.h>
#include <cstdlib>
#include <new>

using namespace engine;

static std::size_t allocations = 0;
// This replaces the operator for the whole program, not just for these benchmarks. Memory comes
// from malloc, so the matching deletes below have to give it back with free.
void* operator new(std::size_t size) {
    ++allocations;
    if (void* place = std::malloc(size)) return place;
    throw std::bad_alloc();
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    ++allocations;
    return std::malloc(size);
}
void operator delete(void* place) noexcept { std::free(place); }
void operator delete(void* place, std::size_t) noexcept { std::free(place); }

namespace {

// ---- A signal with one listener, beside a plain function object

struct Step : Signal<float> {};
struct Listener : Object {
    float sum = 0;
    void Add(float dt) { sum += dt; }
};

void SignalOurs(benchmark::State& state) {
    auto signal = Make<Step>();
    auto listener = Make<Listener>();
    signal->Add(listener.Raw(), &Listener::Add);
    // One dispatch goes ahead of the count, so anything the signal sets up on first use isn't held
    // against it. After that a single allocation fails the benchmark.
    signal->Dispatch(0.02f);
    std::size_t before = allocations;
    for (auto _ : state) signal->Dispatch(0.02f);
    if (allocations != before) state.SkipWithError("a dispatch allocates");
}
void SignalPeer(benchmark::State& state) {
    auto keep = Make<Listener>();
    Listener* listener = keep.Raw();
    std::vector<std::function<void(float)>> list{[=](float dt) { listener->Add(dt); }};
    for (auto _ : state) {
        for (auto& call : list) call(0.02f);
        // Makes the compiler treat the sum as read, so it can't merge or drop the additions.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(SignalOurs)->Name("signal_with_one_listener/ours");
BENCHMARK(SignalPeer)->Name("signal_with_one_listener/peer");

// ---- A frame of ten thousand sleeping tasks, beside one without any

Routine Sleep() { co_yield Seconds{1e6f}; }
void Frames(benchmark::State& state, int sleeping) {
    for (int i = 0; i < sleeping; ++i) tasks.Start(Sleep());
    for (auto _ : state) {
        tasks.Step();
        tasks.Frame();
        tasks.EndFrame();
    }
    // The task list outlives this benchmark, so sleepers left in it would slow down whatever runs
    // next.
    tasks.Clear();
}
BENCHMARK_CAPTURE(Frames, ours, 10000)->Name("ten_thousand_sleeping_tasks/ours");
BENCHMARK_CAPTURE(Frames, peer, 0)->Name("ten_thousand_sleeping_tasks/peer");

// ---- A popup of sixty objects made from its template, beside the time that it may take of a picture's sixteen
// milliseconds

std::string PopupText() {
    // One root and 59 rows make the sixty objects. A comma goes before each row but the first.
    std::string text = R"({"name": "Popup", "components": {"Panel": {}}, "children": [)";
    for (int i = 0; i < 59; ++i)
        text +=
            (i ? "," : "") + std::string(R"({"name": "Row)") + std::to_string(i) +
            R"(", "position": [0, 10], "components": {"Sprite": {"width": 300, "height": 40, "depth": 2}, "TouchArea": {}}})";
    return text + "]}";
}
void PopupOurs(benchmark::State& state) {
    Assets::Put("Test/Popup", ".template.json", PopupText());
    auto stored = Assets::Load<GameObject>("Test/Popup");
    for (auto _ : state) {
        Copy(stored)->Destroy();
        Loop::Frame();  // whoever waits for his first frame would stay in memory
    }
}
void PopupAllowed(benchmark::State& state) {
    for (auto _ : state) state.SetIterationTime(0.001);
}
BENCHMARK(PopupOurs)->Name("popup_of_sixty_objects/ours");
BENCHMARK(PopupAllowed)->Name("popup_of_sixty_objects/peer")->UseManualTime()->Iterations(1);

}
