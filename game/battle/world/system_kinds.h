#pragma once
#include "game/battle/world/entity_world.h"
#include <deque>

// More bases for systems. Their times are real, in ticks of 100 ns.

namespace battle {

class Timer {
public:
    explicit Timer(std::int64_t delayTicks) : delayTicks(delayTicks) {}
    bool IsReached(std::int64_t deltaTicks);  // the remainder carries over
    void Reset() { AccumulatedTicks = 0; }
    std::int64_t AccumulatedTicks = 0;

private:
    std::int64_t delayTicks;
};

// Handles each member, also those being deleted.
class EntityProcessingSystem : public EntitySystem {
public:
    using EntitySystem::EntitySystem;
    using EntitySystem::Process;

protected:
    void ProcessEntities(const MemberTable& entities) override;
    virtual void Process(const Ref<Entity>& entity) = 0;
};

// Handles each member, handed the components that it requires.
template <class... T>
class EntityComponentProcessingSystem : public EntitySystem {
public:
    explicit EntityComponentProcessingSystem(Aspect aspect = {}) : EntitySystem(aspect.GetAll<T...>()) {}
    using EntitySystem::Process;

protected:
    void ProcessEntities(const MemberTable& entities) override {
        for (const Ref<Entity>& entity : entities) Process(entity, entity->template GetComponent<T>()...);
    }
    virtual void Process(const Ref<Entity>& entity, const Ref<T>&... components) = 0;
};

// Runs once after each StartDelayedRun.
class DelayedEntitySystem : public EntitySystem {
public:
    using EntitySystem::EntitySystem;
    void StartDelayedRun(std::int64_t delay);
    void Stop();
    bool IsRunning() const { return isRunning; }
    std::int64_t GetRemainingTimeUntilProcessing() const;
    std::int64_t InitialTimeDelay = 0;

protected:
    bool CheckProcessing() override;
    void ProcessEntities(const MemberTable& entities) final;
    virtual void ProcessEntities(const MemberTable& entities, std::int64_t accumulatedDelta) = 0;

private:
    std::optional<Timer> timer;
    bool isRunning = false;
};

class DelayedEntityProcessingSystem : public DelayedEntitySystem {
public:
    using DelayedEntitySystem::DelayedEntitySystem;
    using EntitySystem::Process;

protected:
    void ProcessEntities(const MemberTable& entities, std::int64_t accumulatedDelta) final;
    virtual void Process(const Ref<Entity>& entity, std::int64_t accumulatedDelta) = 0;
};

// Has no members.
class ProcessingSystem : public EntitySystem {
public:
    void OnChange(const Ref<Entity>&) override {}

protected:
    void ProcessEntities(const MemberTable&) final { ProcessSystem(); }
    virtual void ProcessSystem() = 0;
};

// Handles the entity that has a tag.
class TagSystem : public ProcessingSystem {
public:
    explicit TagSystem(std::string tag) : tag(std::move(tag)) {}
    using EntitySystem::Process;

protected:
    void ProcessSystem() override;
    virtual void Process(const Ref<Entity>& entity) = 0;

private:
    std::string tag;
};

// Lets a system run only at intervals, and at most once in an update.
template <class System>
class AtIntervals : public System {
public:
    template <class Subject>
    AtIntervals(std::int64_t interval, Subject aspectOrTag) : System(std::move(aspectOrTag)), timer(interval) {}

protected:
    bool CheckProcessing() override { return timer.IsReached(this->entityWorld->Delta) && this->IsEnabled; }

private:
    Timer timer;
};
using IntervalEntitySystem = AtIntervals<EntitySystem>;
using IntervalEntityProcessingSystem = AtIntervals<EntityProcessingSystem>;
using IntervalTagSystem = AtIntervals<TagSystem>;

// Works off a queue, so much in each update. What joins during an update waits for the next.
// Other threads reach it through Post.
template <class Item = Ref<Entity>>
class QueueProcessingSystem : public ProcessingSystem {
public:
    using EntitySystem::Process;
    int EntitiesToProcessEachFrame = 50;
    void AddToQueue(Item item) { queue.push_back(std::move(item)); }
    int QueueCount() const { return int(queue.size()); }

protected:
    void ProcessSystem() override {
        for (int left = std::min(EntitiesToProcessEachFrame, QueueCount()); left > 0; --left) {
            Item item = std::move(queue.front());
            queue.pop_front();
            Process(item);
        }
    }
    virtual void Process(const Item& item) = 0;

private:
    std::deque<Item> queue;
};

}
