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

#define EFFECT(list, Add, Info, Type)                               \
    void DamageInfo::Add(const Info& info) {                        \
        list.push_back(info);                                       \
        AddModifierObjectAndModifierType(info, ModifierType::Type); \
    }
BATTLE_ON_HIT_EFFECTS(EFFECT)
#undef EFFECT

template <class Visit>
static void ForEachList(DamageInfo& hit, Visit visit) {
#define EFFECT(list, Add, Info, Type) visit(hit.list, ModifierType::Type);
    BATTLE_ON_HIT_EFFECTS(EFFECT)
#undef EFFECT
}

template <class Info>
static void RemoveAt(std::vector<Info>& list, int index) {
    if (index >= 0 && index < int(list.size())) list.erase(list.begin() + index);
}

void DamageInfo::RemoveKnockbackInfoAt(int index) { RemoveAt(knockbackInfos, index); }

void DamageInfo::RemoveKnockdownInfoAt(int index) { RemoveAt(knockdownInfos, index); }

void DamageInfo::ClearModifiersInfo() {
    ForEachList(*this, [](auto& list, ModifierType) { list.clear(); });
}

void DamageInfo::ClearModifierOtherThan(ModifierType toKeep, const std::vector<ModifierType>& whiteList) {
    ForEachList(*this, [&](auto& list, ModifierType type) {
        if (type != toKeep && std::ranges::find(whiteList, type) == whiteList.end()) list.clear();
    });
}

void DamageInfo::KeepModifierAt(int index, const std::vector<ModifierType>& whiteList) {
    if (index < 0 || index >= int(modifierTypes.size()))
        Raise(ErrorKind::Index, fmt::format("The hit carries no effect number {}", index));
    ModifierType kept = modifierTypes[index];
    ClearModifierOtherThan(kept, whiteList);
    auto fromThereOn = std::count(modifierTypes.begin() + index, modifierTypes.end(), kept);
    ForEachList(*this, [&](auto& list, ModifierType type) {
        if (type != kept) return;
        if (std::ssize(list) < fromThereOn) list.clear();  // it has been taken out before
        else list.erase(list.begin(), list.end() - fromThereOn);
    });
}

void DamageInfo::AddModifierObjectAndModifierType(std::any record, ModifierType type) {
    modifierObjects.push_back(std::move(record));
    modifierTypes.push_back(type);
}

}
