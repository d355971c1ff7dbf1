#pragma once
#include "game/battle/world/entity.h"

namespace battle {

// The entities that a system wants: Aspect::All<HealthComponent, AttackComponent>().GetExclude<PetComponent>().
class Aspect {
public:
    static Aspect Empty() { return {}; }  // wants nothing
    template <class... T>
    static Aspect All() {
        return Aspect().GetAll<T...>();
    }
    template <class... T>
    static Aspect One() {
        return Aspect().GetOne<T...>();
    }
    template <class... T>
    static Aspect Exclude() {
        return Aspect().GetExclude<T...>();
    }
    template <class... T>
    Aspect& GetAll() {
        return With<T...>(ContainsTypesMap);
    }
    template <class... T>
    Aspect& GetOne() {
        return With<T...>(OneTypesMap);
    }
    template <class... T>
    Aspect& GetExclude() {
        return With<T...>(ExcludeTypesMap);
    }

    bool Interests(const Ref<Entity>& entity) const;
    std::string ToString() const;

private:
    template <class... T>
    Aspect& With(BitSet& mask) {
        (mask.Add(ComponentTypeManager::GetTypeFor<T>().Id), ...);
        return *this;
    }
    BitSet ContainsTypesMap, ExcludeTypesMap, OneTypesMap;
};

// The enabled members of a system. A new one takes the place vacated last, unless the table is sorted by id.
class MemberTable {
public:
    explicit MemberTable(bool sorted = false) : sorted(sorted) {}
    bool Add(const Ref<Entity>& entity);  // false when it is there already
    bool Remove(const Ref<Entity>& entity);
    int Count() const { return count; }

    struct Walk {
        const Ref<Entity>*at, *end;
        Walk& SkipVacant();
        const Ref<Entity>& operator*() const { return *at; }
        void operator++() {
            ++at;
            SkipVacant();
        }
        bool operator!=(const Walk& other) const { return at != other.at; }
    };
    Walk begin() const { return Walk{slots.data(), slots.data() + slots.size()}.SkipVacant(); }
    Walk end() const { return {slots.data() + slots.size(), nullptr}; }

private:
    int TakeSlot(int id);
    std::vector<Ref<Entity>> slots;
    std::vector<int> slotById, vacated;
    int count = 0;
    bool sorted;
};

// One kind of behaviour, run once in each update over the entities of its aspect.
class EntitySystem : public RegionObject {
public:
    explicit EntitySystem(Aspect aspect = {}) : aspect(std::move(aspect)) {}

    Ref<EntityWorld> entityWorld;  // from its registration on
    const Aspect aspect;
    int Bit = -1;
    bool IsEnabled = true;
    void Toggle() { IsEnabled = !IsEnabled; }
    const MemberTable& ActiveEntities() const { return actives; }

    virtual void LoadContent() {}
    virtual void UnloadContent() {}
    virtual void OnChange(const Ref<Entity>& entity);  // decides whether it is a member
    virtual bool Interests(const Ref<Entity>& entity) const { return aspect.Interests(entity); }
    virtual void Process();

protected:
    // These four may not add, remove, refresh or delete anything.
    virtual void OnAdded(const Ref<Entity>&) {}
    virtual void OnEnabled(const Ref<Entity>&) {}
    virtual void OnDisabled(const Ref<Entity>&) {}
    virtual void OnRemoved(const Ref<Entity>&) {}

    virtual bool CheckProcessing() { return IsEnabled; }
    virtual void Begin() {}
    virtual void ProcessEntities(const MemberTable&) {}
    virtual void End() {}

private:
    friend class SystemManager;
    void Add(const Ref<Entity>& entity);
    void Remove(const Ref<Entity>& entity);
    void Enable(const Ref<Entity>& entity);
    void Disable(const Ref<Entity>& entity);
    MemberTable actives;
};

// A system without members. It runs in every update, enabled or not.
class EntitySystemWithTime : public EntitySystem {
public:
    void Process() final;

protected:
    virtual void Process(float deltaTime) = 0;
};

// A system that handles each member that isn't being deleted.
class EntityProcessingSystemWithTime : public EntitySystem {
public:
    explicit EntityProcessingSystemWithTime(Aspect aspect, bool subscribeSimTime = true)
        : EntitySystem(std::move(aspect)), subscribeSimTime(subscribeSimTime) {}
    using EntitySystem::Process;
    bool enableUpdate = true;  // else its members wait

protected:
    void ProcessEntities(const MemberTable& entities) override;
    virtual void Process(const Ref<Entity>& entity, float deltaTime) = 0;

private:
    bool subscribeSimTime;  // else the time of the picture
};

}
