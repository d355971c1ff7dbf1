/*
 * Holds per-fighter lists that a display can read: status icons in ModifierCacheComponent, pets in
 * PetListComponent. Modifiers and special infos are kept apart, since the latter carry their own
 * type and remaining time. Nothing here counts that time down; it changes when UpdateRemainingTime
 * is called.
 */
#pragma once
#include "game/battle/world/entity.h"

namespace items {
class PetCollectData;
}
namespace skills {
class Modifier;
}

namespace battle {

// Naming the underlying type lets the enum be stored by value without its list of values.
enum class ModifierVisualType : int;

// A status icon that no modifier stands behind: a boost item, a weapon's passive, the arcane form.
class SpecialModifierVisualInfo : public RegionObject {
public:
    explicit SpecialModifierVisualInfo(ModifierVisualType type) : type(type) {}
    ModifierVisualType Type() const { return type; }
    float RemainingTime() const { return remainingTime; }
    // Negative time becomes 0, and so does NaN, since it fails the comparison.
    void UpdateRemainingTime(float time) { remainingTime = time > 0 ? time : 0; }

private:
    ModifierVisualType type;
    float remainingTime = 0;
};

// The status icons of one fighter.
// TODO(dungeon): the icons of modifiers (GetModifierVisualInfo)
class ModifierCacheComponent : public IComponent {
public:
    void AddPassive(const Ref<skills::Modifier>& modifier);
    bool IsPassive(const Ref<skills::Modifier>& modifier) const;
    void ForceRemoveModifier(const Ref<skills::Modifier>& modifier);

    void AddSpecialModifierVisualInfo(const Ref<SpecialModifierVisualInfo>& info);  // one of each type
    Ref<SpecialModifierVisualInfo> GetSpecialModifier(ModifierVisualType type) const;
    void RemoveSpecialModifier(const Ref<SpecialModifierVisualInfo>& info);
    // This is the live list, so don't add or remove infos while walking through it.
    const std::vector<Ref<SpecialModifierVisualInfo>>& GetListSpecialModifierVisualInfos() const { return specials; }

private:
    std::vector<Ref<skills::Modifier>> passives;
    std::vector<Ref<SpecialModifierVisualInfo>> specials;
};

class PetListComponent : public IComponent {
public:
    // Filled separately from petEntities; nothing here ties an index in one to the other.
    std::vector<Ref<items::PetCollectData>> PetCollectDatas;
    void AddPetData(const Ref<items::PetCollectData>& data) { PetCollectDatas.push_back(data); }
    void AddPetEntity(const Ref<Entity>& pet) { petEntities.push_back(pet); }
    const std::vector<Ref<Entity>>& GetPets() const { return petEntities; }

private:
    std::vector<Ref<Entity>> petEntities;
};

}
