/*
 * Holds the bodies of the system bases that decide when a system runs and what it is handed.
 * CheckProcessing feeds the world's Delta to a Timer, and ProcessEntities then passes members on
 * to Process. A delayed run needs StartDelayedRun first, since that creates the timer.
 */
#include "game/battle/world/system_kinds.h"

namespace battle {

// Returns true at most once a call: with a delay of 100, a delta of 250 gives true and keeps 150
// for the next call.
bool Timer::IsReached(std::int64_t deltaTicks) {
    AccumulatedTicks += deltaTicks;
    if (AccumulatedTicks < delayTicks) return false;
    AccumulatedTicks -= delayTicks;
    return true;
}

void EntityProcessingSystem::ProcessEntities(const MemberTable& entities) {
    for (const Ref<Entity>& entity : entities) Process(entity);
}

void DelayedEntitySystem::StartDelayedRun(std::int64_t delay) {
    InitialTimeDelay = delay;
    timer.emplace(delay);
    isRunning = true;
}

void DelayedEntitySystem::Stop() {
    if (!timer) Raise(ErrorKind::NullReference, "Call StartDelayRun before Stop.");
    isRunning = false;
    timer->Reset();
}

std::int64_t DelayedEntitySystem::GetRemainingTimeUntilProcessing() const {
    return isRunning ? InitialTimeDelay - timer->AccumulatedTicks : 0;
}

// The timer is asked before IsEnabled, so time also counts while the system is disabled.
bool DelayedEntitySystem::CheckProcessing() { return isRunning && timer->IsReached(entityWorld->Delta) && IsEnabled; }

void DelayedEntitySystem::ProcessEntities(const MemberTable& entities) {
    // IsReached has already taken off the delay, so only the excess is passed on: 30 when 130
    // ticks met a delay of 100. Stop zeroes it, hence comes after.
    ProcessEntities(entities, timer->AccumulatedTicks);
    Stop();
}

void DelayedEntityProcessingSystem::ProcessEntities(const MemberTable& entities, std::int64_t accumulatedDelta) {
    for (const Ref<Entity>& entity : entities) Process(entity, accumulatedDelta);
}

void TagSystem::ProcessSystem() {
    if (auto entity = entityWorld->tagManager->GetEntity(tag)) Process(entity);
}

}
