#pragma once
#include "engine/core/ref.h"

namespace app {
using namespace engine;

// Told of every step of the simulation, in milliseconds.
struct SimTimeObserver {
    virtual void OnSimTime(std::uint32_t dt) = 0;
};
// Told of the time that passes on the screen, in seconds.
struct ViewPhysicsTimeObserver {
    virtual void OnViewPhysicsTime(float dt) = 0;
};
struct ViewFrameTimeObserver {
    virtual void OnViewFrameTime(float dt) = 0;
};
struct ClockTimeObserver {
    virtual void OnViewClockTime(float dt) = 0;
};

// The place in a list that is walked while members of it are removed.
class MutableIterator {
public:
    void Init(int length) {
        index = 0;
        count = length;
    }
    void Reset() { index = count = 0; }
    bool Active() const { return index < count; }
    void Next() { ++index; }
    void OnRemove(int i) {
        if (count >= 1) {
            --count;
            if (index >= i) --index;
        }
    }
    int Index() const { return index; }
    void SetIndex(int to) {  // of a walk that stands at its beginning
        if (index == 0) index = to;
    }
    int Count() const { return count; }

private:
    int index = 0, count = 0;
};

// Observers in order of registration, each once. Those added during a pass join the next one.
template <class T>
class ObserverList {
public:
    void Add(const Ref<T>& observer) {
        if (observer && Find(observer) < 0) list.push_back(observer);
    }
    void Remove(const Ref<T>& observer) {
        if (int i = Find(observer); i >= 0) RemoveAt(i);
    }
    void Clear() {
        list.clear();
        walk.Reset();
    }
    const std::vector<Ref<T>>& All() const { return list; }
    template <class F>
    void Each(F call) {
        struct Done {
            MutableIterator& walk;
            ~Done() { walk.Reset(); }
        } done{walk};
        for (walk.Init(int(list.size())); walk.Active(); walk.Next()) {
            Ref<T> observer = list[std::size_t(walk.Index())];
            if (observer) call(*observer);
            else RemoveAt(walk.Index());
        }
    }

private:
    int Find(const Ref<T>& observer) const {
        for (std::size_t i = 0; i < list.size(); ++i)
            if (list[i].GetLife() == observer.GetLife()) return int(i);
        return -1;
    }
    void RemoveAt(int i) {
        list.erase(list.begin() + i);
        walk.OnRemove(i);
    }
    std::vector<Ref<T>> list;
    MutableIterator walk;
};

// Runs the simulation in equal steps until it has caught up with the engine's time.
class SimTimeEngine {
public:
    explicit SimTimeEngine(std::uint32_t timePerFrame) : timePerFrame(timePerFrame), timeLast(Now()) {}
    ObserverList<SimTimeObserver> observers;
    void ScaleTime(float scale);  // 0 pauses; time spent paused is not caught up
    bool IsPaused() const { return int(scale) == 0; }
    void OnUpdate();

private:
    static std::uint32_t Now();
    std::uint32_t timePerFrame, timeLast;
    float scale = 1;
};

// Tells views how time passes: in slices of bounded length, frame by frame, and in ticks of a clock.
class ViewTimeEngine {
public:
    static constexpr int MAX_PHYS_FRAMES_PER_VIEW_FRAME = 5;
    explicit ViewTimeEngine(float timePerFrame);
    ObserverList<ViewPhysicsTimeObserver> physTimeObservers;
    ObserverList<ViewFrameTimeObserver> frameTimeObservers;
    // Observers of one tick size tick together.
    void RegisterClockTimeObserver(const Ref<ClockTimeObserver>& observer, float tickSize);
    void UnregisterClockTimeObserver(const Ref<ClockTimeObserver>& observer);
    void UnregisterAll();
    void OnUpdate();

private:
    struct Clock : Object {
        Clock(Ref<ClockTimeObserver> observer, float tickSize, float accumulator)
            : observer(std::move(observer)), tickSize(tickSize), accumulator(accumulator) {}
        Ref<ClockTimeObserver> observer;
        float tickSize, accumulator;
    };
    ObserverList<Clock> clocks;
    float timePerFrame, timeLast;
};

}
