/*
 * Provides bit sets, the process-wide numbering of component classes, and the entity's own calls.
 * The number of a class is both its index in an entity's component list and its bit in TypeBits,
 * so the two must be kept in step. An entity does little itself: it passes the work to the
 * managers of its world, where removals, refreshes and deletions wait for the next update.
 */
#include "game/battle/world/entity.h"
#include "game/battle/world/component_pool.h"
#include "game/battle/world/entity_world.h"

namespace battle {

void BitSet::Add(int bit) {
    // Bit 70 needs two words and becomes bit 6 of words[1].
    if (bit / 64 >= int(words.size())) words.resize(bit / 64 + 1);
    words[bit / 64] |= std::uint64_t(1) << bit % 64;
}

void BitSet::Remove(int bit) {
    // The XOR clears the bit only because Has has just found it set; on an unset bit it would add
    // it.
    if (Has(bit)) words[bit / 64] ^= std::uint64_t(1) << bit % 64;
}

bool BitSet::Has(int bit) const { return bit >= 0 && bit / 64 < int(words.size()) && words[bit / 64] >> bit % 64 & 1; }

// A set meets itself exactly when some word is nonzero, so words that Remove left at zero still
// count as empty.
bool BitSet::IsEmpty() const { return !Meets(*this); }

bool BitSet::Contains(const BitSet& other) const {
    // Words that this set lacks count as zero, and an empty other is contained in every set.
    for (std::size_t i = 0; i < other.words.size(); ++i)
        if (other.words[i] & ~(i < words.size() ? words[i] : 0)) return false;
    return true;
}

bool BitSet::Meets(const BitSet& other) const {
    for (std::size_t i = 0; i < words.size() && i < other.words.size(); ++i)
        if (words[i] & other.words[i]) return true;
    return false;
}

namespace {

struct ComponentClasses {
    std::map<std::type_index, ComponentType> types;
    std::vector<const std::type_info*> inOrder;
    int nextId = 0;
};

ComponentClasses& Classes() {
    static ComponentClasses classes;
    return classes;
}

// GetComponent returns a reference, so an absent type needs an empty handle that outlives the
// call.
const Ref<IComponent> noComponent;

}

ComponentType ComponentTypeManager::GetTypeFor(const std::type_info& componentClass) {
    auto& classes = Classes();
    if (!classes.types.contains(componentClass)) SetTypeFor(componentClass, {classes.nextId++});
    return classes.types[componentClass];
}

void ComponentTypeManager::SetTypeFor(const std::type_info& componentClass, ComponentType type) {
    if (!Classes().types.emplace(componentClass, type).second)
        Raise(ErrorKind::InvalidOperation, TypeName(componentClass) + " has a component type already");
    Classes().inOrder.push_back(&componentClass);
}

std::vector<const std::type_info*> ComponentTypeManager::GetTypesFromBits(const BitSet& bits) {
    std::vector<const std::type_info*> found;
    // The result follows the order of registration, not the numbers. inOrder holds only classes
    // that have a number, so GetTypeFor adds none during the loop.
    for (auto* componentClass : Classes().inOrder)
        if (bits.Has(GetTypeFor(*componentClass).Id)) found.push_back(componentClass);
    return found;
}

Entity::Entity(Ref<EntityWorld> entityWorld, int id) : Id(id), entityWorld(std::move(entityWorld)) {}

void Entity::AddComponent(const Ref<IComponent>& component) {
    // typeid of the reference gives the object's actual class, so a component passed as a plain
    // IComponent still lands under its own number.
    const IComponent& added = *component;
    AddComponent(component, ComponentTypeManager::GetTypeFor(typeid(added)));
}

void Entity::AddComponent(const Ref<IComponent>& component, ComponentType type) {
    entityWorld->entityManager->AddComponent(this, component, type);
}

Ref<IComponent> Entity::TakeFromPool(const std::type_info& componentClass) const {
    return entityWorld->GetComponentFromPool(componentClass);
}

const Ref<IComponent>& Entity::GetComponent(ComponentType type) const {
    return type.Id < int(components.size()) ? components[type.Id] : noComponent;
}

Bag<Ref<IComponent>> Entity::Components() const {
    Bag<Ref<IComponent>> all;
    for (const auto& component : components)
        if (component) all.Add(component);
    return all;
}

void Entity::RemoveComponent(ComponentType type) { entityWorld->entityManager->RemoveComponent(this, type); }

const std::string& Entity::Tag() const { return entityWorld->tagManager->GetTagOfEntity(const_cast<Entity*>(this)); }

void Entity::SetTag(std::string_view tag) {
    if (tag == Tag()) return;
    entityWorld->tagManager->Unregister(Ref(this));
    if (!tag.empty()) entityWorld->tagManager->Register(tag, this);
}

const std::string& Entity::Group() const { return entityWorld->groupManager->GetGroupOf(const_cast<Entity*>(this)); }

void Entity::SetGroup(std::string_view group) { entityWorld->groupManager->Set(group, this); }

bool Entity::IsActive() const { return entityWorld->entityManager->IsActive(Id); }

void Entity::Refresh() {
    // The flag keeps the entity from being queued twice; EntityWorld::OfferRefreshed lowers it
    // once the systems have seen the change.
    if (!std::exchange(RefreshingState, true)) entityWorld->RefreshEntity(this);
}

void Entity::Delete() {
    // Removing it a second time would offer its id to two newcomers.
    if (entityWorld->GetEntity(Id).Raw() != this) return;
    if (!std::exchange(DeletingState, true)) entityWorld->DeleteEntity(this);
}

void Entity::Reset() {
    TypeBits.Clear();
    SystemBits.Clear();
    IsEnabled = true;
}

std::string Entity::ToString() const { return fmt::format("Entity{{{}}}", Id); }

}
