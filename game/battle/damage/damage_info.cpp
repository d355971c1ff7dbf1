#include "game/battle/damage/damage_info.h"

namespace battle {

DamageInfo::DamageInfo(DamageSource damageSource, DamageType damageType, Ref<Entity> caster, Ref<Entity> target,
                       float damage)
    : damageType(damageType),
      damageSource(damageSource),
      damage(damage),
      caster(std::move(caster)),
      target(std::move(target)) {}

Ref<DamageInfo> DamageInfo::Heal(const Ref<Entity>& target, float amount) {
    auto heal = Make<DamageInfo>(DamageSource::Skill, DamageType::Pure, target, target, amount);
    heal->playBeHitVfx = false;
    heal->IsHealer = true;
    return heal;
}

DamageInfo::~DamageInfo() = default;

Ref<DamageInfo> DamageInfo::SetEnableHUD(bool on) {
    enableHud = on;
    return this;
}

void DamageInfo::RemoveAt(ModifierType type, int index) {
    for (Brought& modifier : modifiers)
        if (!modifier.isRemoved && modifier.type == type && index-- == 0) modifier.isRemoved = true;
}

void DamageInfo::ClearModifiersInfo() {
    for (Brought& modifier : modifiers) modifier.isRemoved = true;
}

void DamageInfo::ClearModifierOtherThan(ModifierType toKeep, const std::vector<ModifierType>& whiteList) {
    for (Brought& modifier : modifiers)
        if (modifier.type != toKeep && std::ranges::find(whiteList, modifier.type) == whiteList.end())
            modifier.isRemoved = true;
}

void DamageInfo::KeepModifierAt(int index, const std::vector<ModifierType>& whiteList) {
    if (index < 0 || index >= int(modifiers.size()))
        Raise(ErrorKind::Index, fmt::format("The hit brings no modifier number {}", index));
    const ModifierType kept = modifiers[std::size_t(index)].type;
    ClearModifierOtherThan(kept, whiteList);
    while (index-- > 0)
        if (modifiers[std::size_t(index)].type == kept) modifiers[std::size_t(index)].isRemoved = true;
}

}
