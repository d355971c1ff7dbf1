/*
 * Turns modifiers and passive skill codes into status icon types and keeps a fighter's icon
 * entries in two lists. Entries for modifiers are found by the modifier and made on demand, while
 * special entries are added by the caller and found by icon type. Both mapping functions answer
 * Invalid for a value they don't list. Entries stay until one of the remove methods is called,
 * since nothing here drops them when their time runs out.
 */
#include "game/battle/skills/modifiers/modifier.h"
#include "game/battle/skills/modifiers/status_icons.h"
#include "game/battle/terms/modifier_visual_type.h"
#include "game/config/skill_stats.h"

namespace battle {

DefaultModifierVisualInfo::DefaultModifierVisualInfo(const Ref<Modifier>& modifier, bool isPassive)
    : modifier(modifier), isPassive(isPassive), visualType(TransferType(modifier->Type())) {}

// Asked of the modifier on each call and passed on unclamped, so it follows changes to the
// duration.
float DefaultModifierVisualInfo::TimeRemaining() const { return modifier->TimeRemaining(); }

// Several types may share an icon: Attack and AttackOverride both give Visual::Attack. The two
// enums share names such as Burn, so only ModifierType is opened with using enum and the other
// goes by an alias.
ModifierVisualType DefaultModifierVisualInfo::TransferType(ModifierType type) {
    using enum ModifierType;
    using Visual = ModifierVisualType;
    switch (type) {
        case MovementSpeed: return Visual::MovementSpeed;
        case Attack:
        case AttackOverride: return Visual::Attack;
        case Def:
        case DefOverride: return Visual::Def;
        case Hp:
        case MaxHpOverride: return Visual::Hp;
        case Burn: return Visual::Burn;
        case ReduceDamageByDistance:
        case ReduceDamagePercentage: return Visual::ReduceDmg;
        case CritDamageOverride: return Visual::CritDmg;
        case CritRateOverride: return Visual::CritRate;
        case MagicResistOverride: return Visual::MagicResist;
        case Scream: return Visual::Scream;
        case Cursed: return Visual::Cursed;
        case ArenaRuneAttack: return Visual::ArenaRuneAttack;
        case ArenaRuneArcane: return Visual::ArenaRuneArcane;
        case ArenaRuneHealth: return Visual::ArenaRuneHealth;
        case ArenaRuneHaste: return Visual::ArenaRuneHaste;
        case Root: return Visual::Root;
        case Stun: return Visual::Stun;
        case Shackle: return Visual::Shackle;
        case Pertrified: return Visual::Pertrified;
        case Freeze: return Visual::Freeze;
        case Vanish: return Visual::Vanish;
        case Immune: return Visual::Immue;
        case Immaterial: return Visual::Immaterial;
        default: return Visual::Invalid;
    }
}

ModifierVisualType SpecialModifierVisualInfo::Transfer(config::PassiveSkillCode code) {
    switch (code) {
        case config::PassiveSkillCode::BonusItemDropRate: return ModifierVisualType::BonusItemDrop;
        case config::PassiveSkillCode::BonusExpGain: return ModifierVisualType::BonusExp;
        case config::PassiveSkillCode::BonusSoulGain: return ModifierVisualType::BonusSoul;
        default: return ModifierVisualType::Invalid;
    }
}

// A repeated call returns the same entry, so a passive mark set by AddPassive is kept. Asking
// again after ForceRemoveModifier makes a new entry that is not passive.
Ref<DefaultModifierVisualInfo> ModifierCacheComponent::GetModifierVisualInfo(const Ref<Modifier>& modifier) {
    for (const auto& info : ofModifiers)
        if (info->modifier == modifier) return info;
    return ofModifiers.emplace_back(Make<DefaultModifierVisualInfo>(modifier, false));
}

void ModifierCacheComponent::ForceRemoveModifier(const Ref<Modifier>& modifier) {
    std::erase_if(ofModifiers, [&](const auto& info) { return info->modifier == modifier; });
}

// The first entry of a type wins and a later one is dropped silently. To renew the time of an icon
// already there, fetch it with GetSpecialModifier and update that one.
void ModifierCacheComponent::AddSpecialModifierVisualInfo(const Ref<IModifierVisualInfo>& info) {
    if (!GetSpecialModifier(info->Type())) specials.push_back(info);
}

Ref<IModifierVisualInfo> ModifierCacheComponent::GetSpecialModifier(ModifierVisualType type) const {
    for (const auto& info : specials)
        if (info->Type() == type) return info;
    return {};
}

// Matches the Ref, not the Type(), so pass the entry that the list holds.
void ModifierCacheComponent::RemoveSpecialModifier(const Ref<IModifierVisualInfo>& info) { std::erase(specials, info); }

}
