#pragma once
#include "engine/core/callback.h"
#include "game/battle/world/bag.h"
#include <string>
#include <string_view>

namespace battle {
using namespace engine;

class EntityWorld;

// One side of an entity: its health, its movement, its mind. An entity has at most one of each class.
class IComponent : public RegionObject {};

// A set of small numbers without a limit.
class BitSet {
public:
    void Add(int bit);
    void Remove(int bit);
    void Clear() { words.clear(); }
    bool Has(int bit) const;
    bool IsEmpty() const;
    bool Contains(const BitSet& other) const;
    bool Meets(const BitSet& other) const;

private:
    std::vector<std::uint64_t> words;
};

// The number of a component class, which is also its bit. Classes are numbered at first use, for the whole process.
struct ComponentType {
    int Id = 0;
    bool operator==(const ComponentType&) const = default;
};

struct ComponentTypeManager {
    static ComponentType GetTypeFor(const std::type_info& componentClass);
    template <class T>
    static ComponentType GetTypeFor() {
        static_assert(std::is_base_of_v<IComponent, T>);
        static const ComponentType type = GetTypeFor(typeid(T));
        return type;
    }
    template <class... T>
    static void Initialize() {
        (GetTypeFor<T>(), ...);
    }
    template <class T>
    static void SetTypeFor(ComponentType type) {  // raises when the class has a number
        SetTypeFor(typeid(T), type);
    }
    static std::vector<const std::type_info*> GetTypesFromBits(const BitSet& bits);

private:
    static void SetTypeFor(const std::type_info& componentClass, ComponentType type);
};

// A hero, monster, shot or camera: an id with components. The object is used again after its removal, so a handle kept
// beyond that may stand for somebody else. Systems learn of all changes at the beginning of the next update.
class Entity : public RegionObject {
public:
    Entity(Ref<EntityWorld> entityWorld, int id);

    const int Id;
    const Ref<EntityWorld> entityWorld;
    std::int64_t UniqueId = 0;
    bool IsEnabled = true;  // for systems from the next Refresh on
    bool DeletingState = false;
    bool RefreshingState = false;
    BitSet TypeBits, SystemBits;

    void AddComponent(const Ref<IComponent>& component);  // under its own class
    void AddComponent(const Ref<IComponent>& component, ComponentType type);
    template <class T>
    void AddComponent(const std::type_identity_t<Ref<T>>& component) {
        AddComponent(component, ComponentTypeManager::GetTypeFor<T>());
    }
    template <class T, class... A>
    Ref<T> MakeComponent(A&&... arguments) {
        auto component = Make<T>(std::forward<A>(arguments)...);
        AddComponent<T>(component);
        return component;
    }
    template <class T>
    Ref<T> AddComponentFromPool(const Callback<Ref<T>>& init = {}) {
        auto component = Cast<T>(TakeFromPool(typeid(T)));
        init(component);
        AddComponent<T>(component);
        return component;
    }

    template <class T>
    Ref<T> GetComponent() const {
        const Ref<IComponent>& found = GetComponent(ComponentTypeManager::GetTypeFor<T>());
        return Ref<T>(static_cast<T*>(found.Raw()), found.GetLife());
    }
    const Ref<IComponent>& GetComponent(ComponentType type) const;
    template <class T>
    bool HasComponent() const {
        return bool(GetComponent(ComponentTypeManager::GetTypeFor<T>()));
    }
    Bag<Ref<IComponent>> Components() const;  // ascending by type

    template <class T>
    void RemoveComponent() {  // it stays readable until the next update
        RemoveComponent(ComponentTypeManager::GetTypeFor<T>());
    }
    void RemoveComponent(ComponentType type);

    const std::string& Tag() const;     // empty for none
    void SetTag(std::string_view tag);  // raises when another entity has it
    const std::string& Group() const;
    void SetGroup(std::string_view group);

    bool IsActive() const;
    void Refresh();
    void Delete();
    void Reset();
    std::string ToString() const;

private:
    friend class EntityManager;
    Ref<IComponent> TakeFromPool(const std::type_info& componentClass) const;
    std::vector<Ref<IComponent>> components;  // by type
};

using EntityBag = Bag<Ref<Entity>>;

// The component of one class, for any entity.
template <class T>
struct ComponentMapper {
    Ref<T> Get(const Ref<Entity>& entity) const { return entity->GetComponent<T>(); }
};

}
