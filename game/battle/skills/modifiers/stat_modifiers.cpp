#include "game/battle/skills/modifiers/stat_modifiers.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/skills/modifiers/arena_runes.h"
#include "game/battle/terms/effect_path_index.h"

namespace battle {

using Fx = EffectPathIndex;

AttackModifier::AttackModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Attack, info.duration, info.bonus >= 0}, target), info(info) {}

void AttackModifier::OnAttach(const Ref<Character>&) {
    LendShare(Stat::AttackDamage, info.bonus);
    if (info.playVfx) ShowLoop(IsBuff() ? Fx::AttackUpLoop : Fx::AttackDownLoop, BodyPlace::Head);
}

DefModifier::DefModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Def, info.duration, info.bonus >= 0}, target), info(info) {}

void DefModifier::OnAttach(const Ref<Character>&) {
    LendShare(Stat::Def, info.bonus);
    if (ShouldPlayVfx()) ShowLoop(IsBuff() ? Fx::DefUpLoop : Fx::DefDownLoop, BodyPlace::Head);
}

MovementSpeedModifier::MovementSpeedModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::MovementSpeed, info.duration, info.bonus >= 0, info.isLifeCycleDependOnParentSkill},
                    target),
      info(info) {}

void MovementSpeedModifier::OnAttach(const Ref<Character>& character) {
    LendRunSpeed(character, info.bonus);
    if (info.playVfx) ShowLoop(IsBuff() ? Fx::MovementSpeedUpLoop : Fx::MovementSpeedDownLoop, BodyPlace::Feet);
}

DamageReductionModifier::DamageReductionModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::DamageReduction, info.duration, info.bonus >= 0 && info.rawBonus >= 0}, target),
      info(info) {}

void DamageReductionModifier::OnAttach(const Ref<Character>&) {
    Lend(Stat::DamageReduction, health->originalDamageReduction * info.bonus + info.rawBonus);
    if (info.playVfx) ShowTimed({IsBuff() ? Fx::DamageReductionUp : Fx::DamageReductionDown});
}

SkillDamageModifier::SkillDamageModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::SkillDamage, info.duration, info.bonus >= 0}, target), info(info) {}

void SkillDamageModifier::OnAttach(const Ref<Character>&) {
    Lend(Stat::SkillDamage, attack->originalAttackDamage * info.bonus);
    ShowTimed({IsBuff() ? Fx::SkillDamageUp : Fx::SkillDamageDown});
}

// ---- Maximum health

void MaxHpOverrideModifier::OnAttach(const Ref<Character>& character) {
    StatOverrideModifier::OnAttach(character);
    if (info.fillsHealth) health->SetCurHealth(health->MaxHealth());
    RecordForTheRun();
}

void MaxHpOverrideModifier::OnBeReplaced(const Ref<Character>& character) {
    End(character);
    RecordForTheRun();
}

void MaxHpOverrideModifier::RecordForTheRun() const {
    if (target->Tag() != BattleUtils::MAIN_CHARACTER_TAG) return;
    if (auto signals = DungeonService::Signals())
        signals->Get<OnChangeMaxHealthSignal>()->Dispatch(health->MaxHealth());
}

ArenaRuneHealthModifier::ArenaRuneHealthModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::ArenaRuneHealth, info.duration, true}, target), info(info) {}

void ArenaRuneHealthModifier::OnAttach(const Ref<Character>&) {
    ShowLoop(Fx::HpLoop, BodyPlace::Spine);
    originalMaxHealth = health->MaxHealth();
    health->SetMaxHealth(originalMaxHealth + std::trunc(originalMaxHealth * info.percent));
    health->SetCurHealth(health->MaxHealth());
}

void ArenaRuneHealthModifier::End(const Ref<Character>& character) {
    TimedModifier::End(character);
    health->SetMaxHealth(originalMaxHealth);
    health->SetCurHealth(std::min(health->CurHealth(), health->MaxHealth()));
}

}
