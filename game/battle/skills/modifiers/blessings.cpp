#include "game/battle/skills/modifiers/blessings.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/hud/hud_mediator.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/terms/effect_path_index.h"

namespace battle {

using Fx = EffectPathIndex;

// ---- Heals

HpModifier::HpModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Hp, info.duration, true}, target), info(info) {}

void HpModifier::OnAttach(const Ref<Character>&) { ShowLoop(Fx::HpLoop, BodyPlace::Spine); }

void HpModifier::Update(float dt) {
    TimedModifier::Update(dt);
    elapsedSinceLastAddHp += dt;
    if (elapsedSinceLastAddHp < info.interval) return;
    float percent = record ? record->As<HpBuff>().percent : info.percent;
    Heal(std::trunc(health->MaxHealth() * percent));
    elapsedSinceLastAddHp -= info.interval;
}

InstantHpModifier::InstantHpModifier(Info info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::InstantHp, 0, true}, target), info(std::move(info)) {}

void InstantHpModifier::OnAttach(const Ref<Character>&) {
    if (info.percentage > 0) AddHealth(health->MaxHealth() * info.percentage);
    if (info.point > 0) AddHealth(info.point);
    ShowOnce(info.effectPath, PositionOf(BodyPlace::Spine));
}

void InstantHpModifier::AddHealth(float amount) {
    health->SetCurHealth(health->CurHealth() + amount);
    if (auto hud = target->GetComponent<HUDMediatorComponent>())
        hud->UpdateHpBar(health->CurHealth(), health->MaxHpForDisplay());
}

InstantHpModifierWithText::InstantHpModifierWithText(Info info, const Ref<Entity>& target, bool playFx, bool enableHud)
    : TimedModifier({ModifierType::InstantHp, 0, true}, target),
      info(std::move(info)),
      playFx(playFx),
      enableHud(enableHud) {}

void InstantHpModifierWithText::OnAttach(const Ref<Character>&) {
    if (info.percentage > 0) Heal(info.percentage * health->MaxHealth(), enableHud);
    if (info.point > 0) Heal(info.point, enableHud);
    if (playFx) ShowOnce(info.effectPath, PositionOf(BodyPlace::Spine));
}

InstantHpModifierWithText::InstantHpModifierWithText(const InstantHpBuff& buff, const Ref<Entity>& target)
    : InstantHpModifierWithText({buff.percent, buff.point, HeldEffect::PathOf(Fx::HpLoop)}, target, buff.playVfx,
                                buff.isShowDamage) {}

// ---- Blessings

BlessModifier::BlessModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Bless, info.duration, true}, target), info(info) {}

void BlessModifier::OnAttach(const Ref<Character>& character) {
    LendShareAsFarAsItGoes(Stat::AttackDamage, info.attackBonus * info.scalePower);
    LendShareAsFarAsItGoes(Stat::Def, info.defBonus * info.scalePower);
    float heal = health->MaxHealth() * (info.instantHp * info.scalePower);
    if (heal > 0) Heal(heal);
    ShowTimed({Fx::BlessStartup, Fx::BlessActive, Fx::BlessRecovery});
    vfxManager->FollowCharacterFacingDirection(character);
}

HolyModifier::HolyModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Holy, info.duration, true}, target), info(info) {}

void HolyModifier::OnAttach(const Ref<Character>& character) {
    character->InterruptOngoingDebuffModifiers();
    float heal = Read(Stat::AttackDamage) * (info.instantHp * info.scalePower);
    Lend(Stat::DamageReduction, info.damageReduction);
    LendShareAsFarAsItGoes(Stat::AttackDamage, info.attackBonus * info.scalePower);
    LendShare(Stat::AttackDamage, info.luckyAttackBonus);
    if (info.luckyAttackBonus > 0) ShowLoop(Fx::AttackUpLoop, BodyPlace::Head);
    if (heal > 0) Heal(heal);
    ShowOnce(HeldEffect::PathOf(Fx::HpLoop), PositionOf(BodyPlace::Spine));
    ShowTimed({Fx::HolyStartup, Fx::HolyActive, Fx::HolyRecovery});
}

PrayModifier::PrayModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Attack, info.duration, true}, target), info(info) {}

void PrayModifier::OnAttach(const Ref<Character>&) {
    Lend(Stat::AttackDamage, info.attackBonus);
    Lend(Stat::Def, info.defenseBonus);
    ShowLoop(Fx::PrayModifier, BodyPlace::Head);
    loopPlace = BodyPlace::Position;
}

// ---- Battle cries

WarcryModifier::WarcryModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::Warcry, info.duration, true}, target), info(info) {}

void WarcryModifier::OnAttach(const Ref<Character>&) {
    LendShareAsFarAsItGoes(Stat::AttackDamage, info.attackBonus * info.scalePower);
    LendShareAsFarAsItGoes(Stat::Def, info.defBonus * info.scalePower);
    Show();
}

void WarcryModifier::Show() { ShowTimed({Fx::WarcryStartup, Fx::WarcryActive, Fx::WarcryRecovery}); }

static WarcryBuff CryOf(const WarcryFxBuff& buff) {
    WarcryBuff cry{{buff.duration}, buff.defBonus, buff.attackBonus};
    cry.scalePower = buff.scalePower;
    return cry;
}

WarcryFxModifier::WarcryFxModifier(const WarcryFxBuff& buff, const Ref<Entity>& target)
    : WarcryModifier(CryOf(buff), target), look(buff) {}

void WarcryFxModifier::Show() {
    Vector3 place = PositionOf(BodyPlace::Feet) + look.offset;
    const Ref<GameObject>& model = ModelOf(target);
    startupVfx.Play(model, look.startupFx, place);
    activeVfx.Play(model, look.prefabFx, place);
}

void WarcryFxModifier::Update(float dt) {
    TimedModifier::Update(dt);
    if (IsFinish()) return;
    for (HeldEffect* effect : {&startupVfx, &activeVfx}) {
        effect->MoveTo(PositionOf(BodyPlace::Feet) + look.offset);
        if (Ref<GameObject> loaded = effect->Loaded()) loaded->SetLocalScale(look.scale);
    }
}

void WarcryFxModifier::End(const Ref<Character>& character) {
    TimedModifier::End(character);
    startupVfx.Stop();
    activeVfx.Stop();
}

WildHowlModifier::WildHowlModifier(const Info& info, const Ref<Entity>& target)
    : TimedModifier({ModifierType::WildHowl, info.duration, true}, target), info(info) {}

void WildHowlModifier::OnAttach(const Ref<Character>&) {
    LendShareAsFarAsItGoes(Stat::AttackDamage, info.attackBonus * info.scalePower);
    ShowTimed({Fx::WildHowlStartup, Fx::WildHowlActive, Fx::WildHowlRecovery});
}

}
