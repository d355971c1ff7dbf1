#include "game/battle/damage/damage_info.h"

namespace battle {

DamageInfo::DamageInfo(DamageSource damageSource, DamageType damageType, Ref<Entity> caster, Ref<Entity> target,
                       float damage, bool playBeHitVfx, bool isHealer)
    : damageType(damageType),
      damageSource(damageSource),
      damage(damage),
      caster(std::move(caster)),
      target(std::move(target)),
      playBeHitVfx(playBeHitVfx),
      IsHealer(isHealer) {}

DamageInfo::DamageInfo(DamageSource damageSource, DamageType damageType, Ref<Entity> caster, Ref<Entity> target,
                       float damage, Vector3 collidedProjectilePosition, Vector3 collidedProjectileVelocity,
                       Vector2 collidedProjectileSize, std::vector<ImmuneType> targetImmuneTypes, bool isCcImmune,
                       bool isWindbox, bool playBeHitVfx, bool isHealer, bool isIgnoreDef,
                       Callback<float> onDamageDealt)
    : DamageInfo(damageSource, damageType, std::move(caster), std::move(target), damage, playBeHitVfx, isHealer) {
    this->collidedProjectilePosition = collidedProjectilePosition;
    this->collidedProjectileVelocity = collidedProjectileVelocity;
    this->collidedProjectileSize = collidedProjectileSize;
    this->targetImmuneTypes = std::move(targetImmuneTypes);
    this->isCcImmune = isCcImmune;
    this->isWindbox = isWindbox;
    this->isIgnoreDef = isIgnoreDef;
    this->onDamageDealt = std::move(onDamageDealt);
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

std::vector<std::any> DamageInfo::ClearModifierOtherThan(ModifierType toKeep,
                                                         const std::vector<ModifierType>& whiteList) {
    std::vector<std::any> kept;
    ForEachList(*this, [&](auto& list, ModifierType type) {
        if (type == toKeep)
            for (const auto& info : list) kept.push_back(info);
        else if (std::ranges::find(whiteList, type) == whiteList.end()) list.clear();
    });
    return kept;
}

void DamageInfo::AddModifierObjectAndModifierType(std::any record, ModifierType type) {
    modifierObjects.push_back(std::move(record));
    modifierTypes.push_back(type);
}

}
