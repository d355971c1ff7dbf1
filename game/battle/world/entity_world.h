#pragma once
#include "game/battle/world/entity_system.h"
#include <any>
#include <map>
#include <optional>
#include <typeindex>
#include <unordered_map>

namespace battle {

class ComponentPoolable;
class IComponentPool;

// Makes entities, uses their objects and ids again, and tells what comes and goes.
class EntityManager : public RegionObject {
public:
    explicit EntityManager(Ref<EntityWorld> entityWorld);

    Ref<Entity> Create(std::optional<std::int64_t> uniqueId = {});
    Ref<Entity> GetEntity(int entityId) const { return ActiveEntities[entityId]; }  // raises beyond the table
    Ref<Entity> GetEntityByUniqueId(std::int64_t uniqueId) const;
    EntityBag GetEntities(const Aspect& aspect) const;  // ascending by id
    bool IsActive(int entityId) const { return bool(ActiveEntities[entityId]); }

    void AddComponent(const Ref<Entity>& entity, const Ref<IComponent>& component, ComponentType type);
    void RemoveComponent(const Ref<Entity>& entity, ComponentType type);

    EntityBag ActiveEntities;  // by id, with gaps
    int RemovedEntitiesRetention = 100;
    CallbackList<Ref<Entity>> AddedEntityEvent, RemovedEntityEvent;
    CallbackList<Ref<Entity>, Ref<IComponent>> AddedComponentEvent, RemovedComponentEvent;

private:
    friend class EntityWorld;
    void RemoveMarkedComponents();
    void Remove(const Ref<Entity>& entity);
    void RemoveComponentsOfEntity(const Ref<Entity>& entity);
    void DropComponent(const Ref<Entity>& entity, int type);
    void Refresh(const Ref<Entity>& entity);
    void ReturnToPool(Ref<Entity> entity, Ref<IComponent> component);

    Ref<EntityWorld> entityWorld;
    EntityBag removedAndAvailable;
    Bag<int> identifierPool{4};
    int nextAvailableId = 0;
    std::vector<std::pair<Ref<Entity>, ComponentType>> componentsToBeRemoved;
    std::unordered_map<std::int64_t, Ref<Entity>> uniqueIdToEntities;
};

// Names for single entities: the hero, the boss.
class TagManager : public RegionObject {
public:
    void Register(std::string_view tag, const Ref<Entity>& entity);  // raises when the tag is taken
    void Unregister(std::string_view tag);
    void Unregister(const Ref<Entity>& entity);
    bool IsRegistered(std::string_view tag) const;
    Ref<Entity> GetEntity(std::string_view tag);
    const std::string& GetTagOfEntity(const Ref<Entity>& entity) const;  // empty for none

private:
    std::vector<std::pair<std::string, Ref<Entity>>> entityByTag;
};

// Names for sets of entities: the two sides, the shots. An entity is in one group at most.
class GroupManager : public RegionObject {
public:
    void Set(std::string_view group, const Ref<Entity>& entity);
    void Remove(const Ref<Entity>& entity);
    const EntityBag& GetEntities(std::string_view group) const;      // changes as entities join and leave
    const std::string& GetGroupOf(const Ref<Entity>& entity) const;  // empty for none
    bool IsGrouped(const Ref<Entity>& entity) const { return Find(entity); }

private:
    using Group = std::pair<const std::string, EntityBag>;
    Group* Find(const Ref<Entity>& entity) const;
    const EntityBag emptyBag;
    std::map<std::string, EntityBag, std::less<>> entitiesByGroup;
    Bag<Group*> groupByEntity;
};

enum class GameLoopType { Update, Draw };
enum class ExecutionType { Synchronous, Asynchronous };  // the latter run last in their layer, each despite the others

// Runs the systems by ascending layer, and within a layer in the order of their registration.
class SystemManager : public RegionObject {
public:
    explicit SystemManager(Ref<EntityWorld> entityWorld) : entityWorld(std::move(entityWorld)) {}

    // Entities that exist already join it at their next refresh.
    template <class T>
    Ref<T> SetSystem(const Ref<T>& system, GameLoopType gameLoopType, int layer = 0,
                     ExecutionType executionType = ExecutionType::Synchronous) {
        Register(system, gameLoopType, layer, executionType);
        return system;
    }
    template <class T>
    Ref<T> GetSystem() const {  // raises unless there is exactly one of this very class
        return Ref<T>(static_cast<T*>(Single(typeid(T))));
    }
    template <class T>
    std::vector<Ref<T>> GetSystems() const {
        std::vector<Ref<T>> all;
        for (const auto& system : OfClass(typeid(T))) all.push_back(static_cast<T*>(system.Raw()));
        return all;
    }
    const Bag<Ref<EntitySystem>>& Systems() const { return mergedBag; }

    void InitializeAll();
    void Update() { Process(updateLayers); }
    void Draw() { Process(drawLayers); }
    void TerminateAll();

private:
    struct SystemLayer {
        Bag<Ref<EntitySystem>> Synchronous, Asynchronous;
    };
    using Layers = std::map<int, SystemLayer>;
    void Register(const Ref<EntitySystem>& system, GameLoopType gameLoopType, int layer, ExecutionType executionType);
    const std::vector<Ref<EntitySystem>>& OfClass(const std::type_info& systemClass) const;
    EntitySystem* Single(const std::type_info& systemClass) const;
    static void Process(const Layers& layers);

    Ref<EntityWorld> entityWorld;
    std::map<std::type_index, std::vector<Ref<EntitySystem>>> systems;
    Bag<Ref<EntitySystem>> mergedBag;
    Layers updateLayers, drawLayers;
    int nextBit = 0;
};

// Gives an empty entity its components, tag and group. Each template says what its arguments are.
using TemplateArgs = std::vector<std::any>;
class IEntityTemplate : public RegionObject {
public:
    virtual Ref<Entity> BuildEntity(const Ref<Entity>& entity, const Ref<EntityWorld>& entityWorld,
                                    const TemplateArgs& args) = 0;
};

class MissingEntityTemplateException : public Error {
public:
    explicit MissingEntityTemplateException(std::string_view name);
};

// All entities and systems of one battle. An update first carries out the removals, deletions and refreshes asked for
// since the last one, then runs the systems; an error ends it where it was raised.
class EntityWorld : public RegionObject {
public:
    explicit EntityWorld(bool isSortedEntities = false);

    const bool IsSortedEntities;
    const Ref<EntityManager> entityManager;
    const Ref<SystemManager> systemManager;
    const Ref<TagManager> tagManager;
    const Ref<GroupManager> groupManager;

    // Setting up. A module registers systems, templates and pools; the modules of the first call alone are run.
    using Module = void (*)(EntityWorld&);
    void InitializeAll(std::initializer_list<Module> modules = {});
    void SetEntityTemplate(std::string_view name, const Ref<IEntityTemplate>& entityTemplate);
    void SetPool(const std::type_info& componentClass, const Ref<IComponentPool>& pool);
    Ref<IComponentPool> GetPool(const std::type_info& componentClass) const;
    Ref<ComponentPoolable> GetComponentFromPool(const std::type_info& componentClass) const;

    // Entities. One whose template fails is deleted again.
    Ref<Entity> CreateEntity(std::optional<std::int64_t> uniqueId = {}) { return entityManager->Create(uniqueId); }
    Ref<Entity> CreateEntityFromTemplate(std::string_view name, const TemplateArgs& args = {});
    Ref<Entity> CreateEntityFromTemplate(std::optional<std::int64_t> uniqueId, std::string_view name,
                                         const TemplateArgs& args);
    Ref<Entity> GetEntity(int entityId) const { return entityManager->GetEntity(entityId); }
    using EntityState = std::pair<Ref<Entity>, Bag<Ref<IComponent>>>;
    std::vector<EntityState> CurrentState() const;
    Ref<Entity> LoadEntityState(std::string_view templateName, std::string_view groupName,
                                const Bag<Ref<IComponent>>& components, const TemplateArgs& args = {});

    // Time.
    void Update(float deltaTime);
    void Update();
    void UpdateTicks(std::int64_t deltaTicks);
    void Draw(float deltaTime);
    bool enableUpdate = true;
    float SimTimeDelta = 0, ViewTimeDelta = 0;
    std::int64_t Delta = 0;  // real time since the update before, in ticks of 100 ns
    int PoolCleanupDelay = 10;

    void Clear();  // deletes every entity and updates once more
    void UnloadContent() { systemManager->TerminateAll(); }

private:
    friend class Entity;
    friend class EntityManager;
    void DeleteEntity(const Ref<Entity>& entity) { deleted.Add(entity); }
    void RefreshEntity(const Ref<Entity>& entity) { refreshed.push_back(entity); }
    void CleanUpPools();
    void RemoveDeleted();
    void OfferRefreshed();

    EntityBag deleted;
    std::vector<Ref<Entity>> refreshed;
    std::map<std::string, Ref<IEntityTemplate>, std::less<>> entityTemplates;
    std::map<std::type_index, Ref<IComponentPool>> pools;
    std::int64_t dateTime;
    int poolCleanupDelayCounter = 0;
    bool isInitialized = false;
};

}
