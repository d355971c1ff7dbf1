/*
 * Measures whole frames of a scene built from a template, with forty animated fighters and a
 * particle system, once drawn and once with drawing turned off. The clock is driven by hand, a
 * sixtieth of a second for each frame, so the animation doesn't depend on the speed of the
 * machine.
 */
#include "engine/render/clips.h"
#include "engine/scene/loop.h"
#include "engine/render/particles.h"
#include "engine/core/time.h"
#include "engine/render/screen.h"
#include "engine/scene/scenes.h"
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

using namespace engine;

namespace {

// A crowded battle: forty fighters in motion and two hundred sparks, whole frames of it.
void Crowd(benchmark::State& state) {
    Time::Drive(639040536000000000);
    Screen::Open(1280, 720, true, "");
    Screen::drawFrames = state.range(0);
    Assets::Put("Scenes/Crowd", ".template.json", R"({"children": [
        {"position": [0, 2.6, -10], "name": "Camera", "components": {"Camera": {"size": 3.6, "clear": "Color"}}},
        {"name": "Sparks", "components": {"ParticleSystem": {"atlas": "Atlases/Effects", "sprites": ["ember"], "loop": true, "rate": 200, "prewarm": true, "emitter": "Box", "box": [12, 5],
            "startSize": {"min": 0.1, "max": 0.4}, "startSpeed": {"min": 0.5, "max": 1}}}}]})");
    // The template has to be stored under "Scenes/Crowd" before this call can find it.
    Scenes::Load("Crowd");
    Loop::Frame();
    const char* models[] = {"Characters/Group_1/1/guardian", "Characters/Group_1001/1/mire",
                            "Characters/Group_1002/1/moth"};
    const char* clips[] = {"Run", "Idle", "Skill1", "Stun"};
    // Three models and four clips give twelve pairings. The fighters stand from x = -6 to 5.7 in
    // four rows, 0.4 apart.
    for (int i = 0; i < 40; ++i) {
        auto fighter = Copy(Assets::Load<GameObject>(models[i % 3]));
        fighter->SetLocalPosition({float(i) * 0.3f - 6, float(i % 4) * 0.4f});
        fighter->Get<ClipPlayer>()->Play(clips[i % 4]);
    }
    // Half a second of frames passes unmeasured, so that work done only at the start isn't
    // counted.
    for (int i = 0; i < 30; ++i) {
        Time::Advance(1 / 60.0);
        Loop::Frame();
    }
    glFinish();
    for (auto _ : state) {
        Time::Advance(1 / 60.0);
        Loop::Frame();
        glFinish();
    }
    state.counters["frames"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
    Scenes::Close();
    // The switch is shared by the whole program, so the run with 0 must not leave it off.
    Screen::drawFrames = true;
    Screen::Close();
}
BENCHMARK(Crowd)
    ->Name("forty_fighters")
    ->ArgName("drawn")
    ->Arg(1)
    ->Arg(0)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

}
