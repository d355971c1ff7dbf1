/*
 * Runs the world that entities, names and systems share. An update first carries out what was
 * queued since the last one: marked components are dropped, pools are cleaned from time to time,
 * deleted entities are removed and changed ones are offered to the systems. Only then do the
 * systems run. Entity ids index the bags of active entities and of groups, so an id may pass to a
 * new entity only after the names and components of the old one are gone.
 */
#include "game/battle/world/entity_world.h"
#include "engine/core/random.h"
#include "game/battle/world/component_pool.h"

namespace battle {

static const std::string noName;

static std::int64_t NewUniqueId() {
    static Random random;
    std::int64_t high = random.Range(0, INT32_MAX);
    // Two 31-bit halves give a number that is never negative: high 1 and low 5 make 2147483653.
    return high << 31 | random.Range(0, INT32_MAX);
}

static std::int64_t RealTicks() { return std::int64_t(Time::Real() * 1e7); }

// ---- Entities

EntityManager::EntityManager(Ref<EntityWorld> entityWorld) : entityWorld(std::move(entityWorld)) {
    // DropComponent raises this event for a component it takes out, which is how pooled ones find
    // their way back.
    RemovedComponentEvent.Add(this, &EntityManager::ReturnToPool);
}

Ref<Entity> EntityManager::Create(std::optional<std::int64_t> uniqueId) {
    // A kept object comes back with its old id. Only when there is none is an object made, with an
    // id freed by Remove or else a new one, so ids stay small enough to index bags.
    Ref<Entity> entity = removedAndAvailable.RemoveLast();
    if (entity) entity->Reset();
    else entity = Make<Entity>(entityWorld, identifierPool.IsEmpty() ? nextAvailableId++ : identifierPool.RemoveLast());
    entity->UniqueId = uniqueId ? *uniqueId : NewUniqueId();
    uniqueIdToEntities[entity->UniqueId] = entity;
    ActiveEntities.Set(entity->Id, entity);
    AddedEntityEvent(entity);
    return entity;
}

Ref<Entity> EntityManager::GetEntityByUniqueId(std::int64_t uniqueId) const {
    auto found = uniqueIdToEntities.find(uniqueId);
    return found == uniqueIdToEntities.end() ? nullptr : found->second;
}

EntityBag EntityManager::GetEntities(const Aspect& aspect) const {
    EntityBag wanted;
    // TypeBits change as soon as a component is added, so this can find entities that the systems
    // haven't been offered yet. The places of removed entities are null.
    for (const auto& entity : ActiveEntities)
        if (entity && aspect.Interests(entity)) wanted.Add(entity);
    return wanted;
}

void EntityManager::AddComponent(const Ref<Entity>& entity, const Ref<IComponent>& component, ComponentType type) {
    if (type.Id >= int(entity->components.size())) entity->components.resize(type.Id + 1);
    entity->components[type.Id] = component;
    entity->TypeBits.Add(type.Id);
    AddedComponentEvent(entity, component);
    entity->Refresh();
}

void EntityManager::RemoveComponent(const Ref<Entity>& entity, ComponentType type) {
    std::pair removal(entity, type);
    // The component stays in place until RemoveMarkedComponents; a second request for it adds no
    // second entry.
    if (std::ranges::find(componentsToBeRemoved, removal) == componentsToBeRemoved.end())
        componentsToBeRemoved.push_back(removal);
}

void EntityManager::RemoveMarkedComponents() {
    for (const auto& [entity, type] : componentsToBeRemoved) {
        if (type.Id >= int(entity->components.size())) continue;
        DropComponent(entity, type.Id);
        entity->TypeBits.Remove(type.Id);
        entity->Refresh();
    }
    componentsToBeRemoved.clear();
}

void EntityManager::DropComponent(const Ref<Entity>& entity, int type) {
    try {
        // The place is emptied only after the event, so listeners still find the component in the
        // entity. An empty place raises nothing.
        if (Ref<IComponent> component = entity->components[type]) RemovedComponentEvent(entity, component);
    } catch (...) {
        entity->components[type] = nullptr;  // or its pool would get it twice
        throw;
    }
    entity->components[type] = nullptr;
}

void EntityManager::Remove(const Ref<Entity>& entity) {
    ActiveEntities.Set(entity->Id, nullptr);
    RemoveComponentsOfEntity(entity);
    // Either the object is kept together with its id or the id alone is; keeping both would let
    // Create give one id to two entities.
    if (removedAndAvailable.Count() < RemovedEntitiesRetention) removedAndAvailable.Add(entity);
    else identifierPool.Add(entity->Id);
    RemovedEntityEvent(entity);
    // Erased last, so listeners of RemovedEntityEvent can still look the entity up by its unique
    // id.
    uniqueIdToEntities.erase(entity->UniqueId);
}

void EntityManager::RemoveComponentsOfEntity(const Ref<Entity>& entity) {
    // The bits go before the components. The refresh queued here reaches the systems in the same
    // update, as OfferRefreshed follows RemoveDeleted.
    entity->TypeBits.Clear();
    entity->Refresh();
    for (int type = int(entity->components.size()) - 1; type >= 0; --type) DropComponent(entity, type);
}

void EntityManager::Refresh(const Ref<Entity>& entity) {
    for (const auto& system : entityWorld->systemManager->Systems()) system->OnChange(entity);
}

void EntityManager::ReturnToPool(Ref<Entity>, Ref<IComponent> component) {
    if (entityWorld->pools.empty()) return;
    auto poolable = Cast<ComponentPoolable>(component);
    if (!poolable || poolable->PoolId < 0) return;
    const IComponent& removed = *component;
    auto pool = entityWorld->pools.find(typeid(removed));
    if (pool != entityWorld->pools.end()) pool->second->ReturnObject(poolable);
}

// ---- Their names

void TagManager::Register(std::string_view tag, const Ref<Entity>& entity) {
    if (IsRegistered(tag)) Raise(ErrorKind::InvalidOperation, fmt::format("The tag '{}' is taken", tag));
    entityByTag.emplace_back(tag, entity);
}

void TagManager::Unregister(std::string_view tag) {
    std::erase_if(entityByTag, [tag](const auto& entry) { return entry.first == tag; });
}

void TagManager::Unregister(const Ref<Entity>& entity) {
    // A copy is needed: GetTagOfEntity returns a reference into the very entry that Unregister
    // erases.
    std::string tag = GetTagOfEntity(entity);
    if (!tag.empty()) Unregister(tag);
}

bool TagManager::IsRegistered(std::string_view tag) const {
    return std::ranges::any_of(entityByTag, [tag](const auto& entry) { return entry.first == tag; });
}

Ref<Entity> TagManager::GetEntity(std::string_view tag) {
    for (const auto& [name, entity] : entityByTag)
        if (name == tag && entity && entity->IsActive()) return entity;
    // Reached when the tag is unknown or its entity is gone or inactive; a stale entry is dropped,
    // which frees the tag.
    Unregister(tag);
    return {};
}

const std::string& TagManager::GetTagOfEntity(const Ref<Entity>& entity) const {
    for (const auto& [name, tagged] : entityByTag)
        if (tagged == entity) return name;
    return noName;
}

void GroupManager::Set(std::string_view group, const Ref<Entity>& entity) {
    Remove(entity);
    Group& joined = *entitiesByGroup.try_emplace(std::string(group)).first;
    joined.second.Add(entity);
    // This points at the group's entry itself, so entries must stay where they are. Remove leaves
    // a group in the map even when it is empty.
    groupByEntity.Set(entity->Id, &joined);
}

void GroupManager::Remove(const Ref<Entity>& entity) {
    Group* group = Find(entity);
    if (!group) return;
    groupByEntity.Set(entity->Id, nullptr);
    group->second.Remove(entity);
}

const EntityBag& GroupManager::GetEntities(std::string_view group) const {
    auto found = entitiesByGroup.find(group);
    return found == entitiesByGroup.end() ? emptyBag : found->second;
}

const std::string& GroupManager::GetGroupOf(const Ref<Entity>& entity) const {
    Group* group = Find(entity);
    return group ? group->first : noName;
}

GroupManager::Group* GroupManager::Find(const Ref<Entity>& entity) const {
    return entity->Id < groupByEntity.Capacity() ? groupByEntity[entity->Id] : nullptr;
}

// ---- Systems

void SystemManager::Register(const Ref<EntitySystem>& system, GameLoopType gameLoopType, int layer,
                             ExecutionType executionType) {
    system->entityWorld = entityWorld;
    system->actives = MemberTable(entityWorld->IsSortedEntities);
    const EntitySystem& registered = *system;
    systems[typeid(registered)].push_back(system);

    SystemLayer& place = (gameLoopType == GameLoopType::Update ? updateLayers : drawLayers)[layer];
    auto& bag = executionType == ExecutionType::Synchronous ? place.Synchronous : place.Asynchronous;
    if (!bag.Contains(system)) bag.Add(system);
    // A system may stand in several layers but gets one bit, as entities record their membership
    // under it.
    if (mergedBag.Contains(system)) return;
    mergedBag.Add(system);
    system->Bit = nextBit++;
}

const std::vector<Ref<EntitySystem>>& SystemManager::OfClass(const std::type_info& systemClass) const {
    static const std::vector<Ref<EntitySystem>> none;
    auto found = systems.find(systemClass);
    return found == systems.end() ? none : found->second;
}

EntitySystem* SystemManager::Single(const std::type_info& systemClass) const {
    const auto& found = OfClass(systemClass);
    if (found.empty()) Raise(ErrorKind::MissingKey, "There is no system of type " + TypeName(systemClass));
    if (found.size() > 1)
        Raise(ErrorKind::InvalidOperation,
              "System list contains more than one element of type " + TypeName(systemClass));
    return &*found.front();
}

void SystemManager::InitializeAll() {
    for (const auto& system : mergedBag) system->LoadContent();
}

void SystemManager::TerminateAll() {
    for (const auto& system : mergedBag) system->UnloadContent();
    mergedBag.Clear();
}

// Handles belong to the main thread, so these take turns on it.
static void ProcessIndependently(const Bag<Ref<EntitySystem>>& systems) {
    std::exception_ptr failure;
    for (const auto& system : systems) {
        try {
            system->Process();
        } catch (const std::exception&) {
            // Only the first failure is kept. If the second of three systems throws, the third
            // still runs, and then the second's error goes on to the caller.
            if (!failure) failure = std::current_exception();
        }
    }
    if (failure) std::rethrow_exception(failure);
}

void SystemManager::Process(const Layers& layers) {
    for (const auto& [number, layer] : layers) {
        // The count is read beforehand and places are reached by index, so a system that joins
        // this bag meanwhile waits for the next round. A failure here ends the round at once,
        // unlike in the asynchronous group.
        for (int i = 0, count = layer.Synchronous.Count(); i < count; ++i) layer.Synchronous[i]->Process();
        if (!layer.Asynchronous.IsEmpty()) ProcessIndependently(layer.Asynchronous);
    }
}

// ---- The world

MissingEntityTemplateException::MissingEntityTemplateException(std::string_view name)
    : Error(ErrorKind::MissingKey, fmt::format("EntityTemplate for the tag {} was not registered.", name)) {}

EntityWorld::EntityWorld(bool isSortedEntities)
    : IsSortedEntities(isSortedEntities),
      entityManager(Make<EntityManager>(this)),
      systemManager(Make<SystemManager>(this)),
      tagManager(Make<TagManager>()),
      groupManager(Make<GroupManager>()),
      dateTime(RealTicks()) {}

void EntityWorld::InitializeAll(std::initializer_list<Module> modules) {
    // Set before the modules run, so a repeated or nested call does nothing. Modules come first so
    // that any system they register gets its LoadContent.
    if (std::exchange(isInitialized, true)) return;
    for (Module module : modules) module(*this);
    systemManager->InitializeAll();
}

void EntityWorld::SetEntityTemplate(std::string_view name, const Ref<IEntityTemplate>& entityTemplate) {
    if (!entityTemplates.emplace(name, entityTemplate).second)
        Raise(ErrorKind::InvalidOperation, fmt::format("The entity template '{}' is registered already", name));
}

void EntityWorld::SetPool(const std::type_info& componentClass, const Ref<IComponentPool>& pool) {
    if (!pools.emplace(componentClass, pool).second)
        Raise(ErrorKind::InvalidOperation, TypeName(componentClass) + " has a pool already");
}

Ref<IComponentPool> EntityWorld::GetPool(const std::type_info& componentClass) const {
    auto found = pools.find(componentClass);
    if (found == pools.end())
        Raise(ErrorKind::MissingKey, "There is no pool for the specified type " + TypeName(componentClass));
    return found->second;
}

Ref<ComponentPoolable> EntityWorld::GetComponentFromPool(const std::type_info& componentClass) const {
    return GetPool(componentClass)->New();
}

Ref<Entity> EntityWorld::CreateEntityFromTemplate(std::string_view name, const TemplateArgs& args) {
    return CreateEntityFromTemplate(std::nullopt, name, args);
}

Ref<Entity> EntityWorld::CreateEntityFromTemplate(std::optional<std::int64_t> uniqueId, std::string_view name,
                                                  const TemplateArgs& args) {
    Ref<Entity> entity = CreateEntity(uniqueId);
    try {
        auto found = entityTemplates.find(name);
        if (found == entityTemplates.end()) throw MissingEntityTemplateException(name);
        Ref<Entity> built = found->second->BuildEntity(entity, this, args);
        built->Refresh();
        return built;
    } catch (...) {
        // Delete takes effect only in the next update, so the tag and group are given up now and
        // can be used again at once.
        tagManager->Unregister(entity);
        groupManager->Remove(entity);
        entity->Delete();
        throw;
    }
}

std::vector<EntityWorld::EntityState> EntityWorld::CurrentState() const {
    std::vector<EntityState> state;
    for (const auto& entity : entityManager->ActiveEntities)
        if (entity) state.emplace_back(entity, entity->Components());
    return state;
}

Ref<Entity> EntityWorld::LoadEntityState(std::string_view templateName, std::string_view groupName,
                                         const Bag<Ref<IComponent>>& components, const TemplateArgs& args) {
    Ref<Entity> entity = templateName.empty() ? CreateEntity() : CreateEntityFromTemplate(templateName, {-1, args});
    if (!groupName.empty()) entity->SetGroup(groupName);
    // These come after the template's, so a component of the same class replaces the one it put
    // in.
    for (const auto& component : components) entity->AddComponent(component);
    return entity;
}

void EntityWorld::Update(float deltaTime) {
    // Systems get the caller's time, whereas Delta is measured from the clock; a plain Update
    // leaves SimTimeDelta at its last value.
    SimTimeDelta = deltaTime;
    Update();
}

void EntityWorld::Update() {
    std::int64_t now = RealTicks();
    // Going from 50000000 to 50166667 makes 166667 ticks. dateTime moves on even while
    // enableUpdate is off, so a pause doesn't show up in a later Delta.
    UpdateTicks(now - std::exchange(dateTime, now));
}

void EntityWorld::UpdateTicks(std::int64_t deltaTicks) {
    if (!enableUpdate) return;
    Delta = deltaTicks;
    // The marks go first, as they name entity objects that Create may hand out as somebody else
    // once RemoveDeleted has run. Refreshes are offered after both removals so that the systems
    // start with up-to-date members.
    entityManager->RemoveMarkedComponents();
    CleanUpPools();
    RemoveDeleted();
    OfferRefreshed();
    systemManager->Update();
}

void EntityWorld::CleanUpPools() {
    // With a delay of 10, the pools are cleaned at each eleventh update.
    if (++poolCleanupDelayCounter <= PoolCleanupDelay) return;
    poolCleanupDelayCounter = 0;
    for (const auto& [componentClass, pool] : pools) pool->CleanUp();
}

void EntityWorld::RemoveDeleted() {
    // The loop ends when the list is empty, so it also takes entities that listeners delete
    // meanwhile. Names go before EntityManager::Remove, after which the object and its id may be
    // used again.
    while (Ref<Entity> entity = deleted.RemoveLast()) {
        tagManager->Unregister(entity);
        groupManager->Remove(entity);
        entityManager->Remove(entity);
        // The object may be handed out again, and with the flag still up its next Delete would do
        // nothing.
        entity->DeletingState = false;
    }
}

// After a failure the next update takes up the rest; offering an entity again changes nothing.
void EntityWorld::OfferRefreshed() {
    for (std::size_t i = 0; i < refreshed.size(); ++i) {
        // A handle of its own, as the list may grow during the call. The flag falls only
        // afterwards, so a refresh of this entity from a system's hook is ignored.
        Ref<Entity> entity = refreshed[i];
        entityManager->Refresh(entity);
        entity->RefreshingState = false;
    }
    refreshed.clear();
}

void EntityWorld::Draw(float deltaTime) {
    ViewTimeDelta = deltaTime;
    systemManager->Draw();
}

void EntityWorld::Clear() {
    // Delete only queues the entity, so the bag can be walked. While enableUpdate is on, the
    // Update below does the removal and also runs the systems once.
    for (const auto& entity : entityManager->ActiveEntities)
        if (entity) entity->Delete();
    Update();
}

}
