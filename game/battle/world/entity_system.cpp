/*
 * Decides which entities a system holds and runs the system over them. A changed entity reaches
 * OnChange, which weighs its TypeBits against the aspect. The system's bit in SystemBits records
 * membership, while the table of actives holds only the enabled members. Process walks that table,
 * so it works with the state of the last refresh.
 */
#include "game/battle/world/entity_system.h"
#include "game/battle/world/entity_world.h"

namespace battle {

bool Aspect::Interests(const Ref<Entity>& entity) const {
    // Three empty masks would pass every test below and match every entity.
    if (ContainsTypesMap.IsEmpty() && ExcludeTypesMap.IsEmpty() && OneTypesMap.IsEmpty()) return false;
    const BitSet& has = entity->TypeBits;
    return (OneTypesMap.IsEmpty() || has.Meets(OneTypesMap)) && has.Contains(ContainsTypesMap) &&
           !has.Meets(ExcludeTypesMap);
}

static std::string Describe(const char* heading, const BitSet& mask) {
    if (mask.IsEmpty()) return "";
    std::string text = fmt::format("{}\n", heading);
    for (auto* componentClass : ComponentTypeManager::GetTypesFromBits(mask))
        text += fmt::format(", {}\n", TypeName(*componentClass));
    return text;
}

std::string Aspect::ToString() const {
    return "Aspect :\n" + Describe(" Requires the components : ", ContainsTypesMap) +
           Describe(" Has none of the components : ", ExcludeTypesMap) +
           Describe(" Has atleast one of the components : ", OneTypesMap);
}

bool MemberTable::Add(const Ref<Entity>& entity) {
    int id = entity->Id;
    if (id >= int(slotById.size())) slotById.resize(id + 1, -1);
    if (slotById[id] >= 0) return false;
    // Unsorted, ids 7 and 3 get slots 0 and 1; once 7 has left, id 9 takes slot 0. Sorted, the
    // slot is the id, so a walk runs in ascending id and skips the gaps.
    int slot = slotById[id] = TakeSlot(id);
    // Walk points straight into slots, so the table must not grow during a loop over it.
    if (slot >= int(slots.size())) slots.resize(slot + 1);
    slots[slot] = entity;
    ++count;
    return true;
}

int MemberTable::TakeSlot(int id) {
    if (sorted) return id;
    if (vacated.empty()) return int(slots.size());
    int slot = vacated.back();
    vacated.pop_back();
    return slot;
}

bool MemberTable::Remove(const Ref<Entity>& entity) {
    if (entity->Id >= int(slotById.size()) || slotById[entity->Id] < 0) return false;
    int slot = std::exchange(slotById[entity->Id], -1);
    slots[slot] = nullptr;
    if (!sorted) vacated.push_back(slot);
    --count;
    return true;
}

MemberTable::Walk& MemberTable::Walk::SkipVacant() {
    while (at != end && !*at) ++at;
    return *this;
}

void EntitySystem::OnChange(const Ref<Entity>& entity) {
    bool member = entity->SystemBits.Has(Bit);
    bool interested = aspect.Interests(entity);
    if (interested && !member) Add(entity);
    else if (member && !interested) Remove(entity);
    else if (member && entity->IsEnabled) Enable(entity);
    else if (member) Disable(entity);
}

// OnEnabled comes before OnAdded, and an entity that is switched off joins without OnEnabled.
void EntitySystem::Add(const Ref<Entity>& entity) {
    entity->SystemBits.Add(Bit);
    if (entity->IsEnabled) Enable(entity);
    OnAdded(entity);
}

void EntitySystem::Remove(const Ref<Entity>& entity) {
    entity->SystemBits.Remove(Bit);
    Disable(entity);  // also one that was switched off since its last refresh
    OnRemoved(entity);
}

void EntitySystem::Enable(const Ref<Entity>& entity) {
    // Add reports whether the entity was missing, so repeated refreshes don't repeat the hook.
    if (actives.Add(entity)) OnEnabled(entity);
}

void EntitySystem::Disable(const Ref<Entity>& entity) {
    if (actives.Remove(entity)) OnDisabled(entity);
}

void EntitySystem::Process() {
    if (!CheckProcessing()) return;
    Begin();
    ProcessEntities(actives);
    End();
}

void EntitySystemWithTime::Process() { Process(entityWorld->SimTimeDelta); }

void EntityProcessingSystemWithTime::ProcessEntities(const MemberTable& entities) {
    if (!enableUpdate) return;
    float deltaTime = subscribeSimTime ? entityWorld->SimTimeDelta : entityWorld->ViewTimeDelta;
    // Deletion waits for the next update, so a deleted entity can still be in the table and is
    // passed over here.
    for (const Ref<Entity>& entity : entities)
        if (!entity->DeletingState) Process(entity, deltaTime);
}

}
