/*
 * Keeps both lists of a fighter's status icons free of duplicates by searching before each
 * insertion. Passives are told apart by reference, special infos by their type.
 */
#include "game/battle/hud/fighter_lists.h"

namespace battle {

void ModifierCacheComponent::AddPassive(const Ref<skills::Modifier>& modifier) {
    if (!IsPassive(modifier)) passives.push_back(modifier);
}

bool ModifierCacheComponent::IsPassive(const Ref<skills::Modifier>& modifier) const {
    return std::find(passives.begin(), passives.end(), modifier) != passives.end();
}

void ModifierCacheComponent::ForceRemoveModifier(const Ref<skills::Modifier>& modifier) {
    std::erase(passives, modifier);
}

// A second info of a type already listed is dropped and the first one stays.
void ModifierCacheComponent::AddSpecialModifierVisualInfo(const Ref<SpecialModifierVisualInfo>& info) {
    if (!GetSpecialModifier(info->Type())) specials.push_back(info);
}

Ref<SpecialModifierVisualInfo> ModifierCacheComponent::GetSpecialModifier(ModifierVisualType type) const {
    for (const auto& info : specials)
        if (info->Type() == type) return info;
    return {};
}

// Compares references, not types: an info that was turned away when added removes nothing here.
void ModifierCacheComponent::RemoveSpecialModifier(const Ref<SpecialModifierVisualInfo>& info) {
    std::erase(specials, info);
}

}
