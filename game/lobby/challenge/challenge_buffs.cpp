/*
 * Turns the buff picked between two rounds into a lasting change of the hero.
 * SelectChallengeBuffCmd looks up the row for the id, has DailyChallengeBuffGenerator make the
 * matching modifier, adds it to the hero's character and then shows or counts up its icon. The
 * modifiers do their work in OnAttach, reckoning from the original stats, so a second pick gives
 * as much as the first instead of compounding. The command reports completion whether or not a
 * buff was applied.
 */
#include "game/lobby/challenge/challenge_buffs.h"
#include "game/app/feature.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/hud/hud_mediator.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/terms/modifier_visual_type.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/stages/gates.h"
#include "game/lobby/challenge/challenge_signals.h"
#include "game/lobby/challenge/challenge_utils.h"

namespace live {
using namespace battle;
using config::BuffType;

// ---- What each kind does

void ChallengeAttackModifier::OnAttach(const Ref<Character>&) {
    // With a base attack of 100 and a bonus of 0.2 this lends 20, and a second pick lends 20
    // again, not 24.
    Lend(Stat::AttackDamage, attack->originalAttackDamage * info.bonus);
}

void ChallengeDefenseModifier::OnAttach(const Ref<Character>&) { Lend(Stat::Def, health->originalDef * info.bonus); }

// Serves three kinds of buff. The fields that a kind does not use stay 0, so their lines change
// nothing.
void ChallengeBargainModifier::OnAttach(const Ref<Character>&) {
    Lend(Stat::AttackDamage, attack->originalAttackDamage * info.atkBonus);
    // A flat amount on top of the current value, so repeated picks add up.
    attack->SetCurHpPerHit(attack->CurHpPerHit() + info.hpPerHitBonus);
    // The bonus applies to the damage that gets through, not to the reduction. With a base
    // reduction of 0.2 and a bonus of 0.5 it lends -0.4: the share let through rises from 0.8 to
    // 1.2, which is 0.8 times 1.5.
    Lend(Stat::DamageReduction, -(1 - health->originalDamageReduction) * info.dmgReceiveBonus);
    if (info.maxHpReduction != 0) LowerMaxHealth();
}

void ChallengeBargainModifier::LowerMaxHealth() {
    // The maximum has to fall before the current health is set again. With a base of 1000 and a
    // reduction of 0.3 it falls by 300; a hero at 900 of 1000 is then cut to 700, while one at 500
    // keeps his 500.
    Lend(Stat::MaxHealth, -health->originalMaxHealth * info.maxHpReduction);
    health->SetCurHealth(health->CurHealth());  // which keeps it below the new maximum
    // The bar is told by hand, since no hit has taken place, and without a floating number.
    target->GetComponent<HUDMediatorComponent>()->ChangeHp({.damageType = DamageType::Pure,
                                                            .curHp = health->CurHealth(),
                                                            .maxHp = health->MaxHpForDisplay(),
                                                            .displayText = false});
}

// ---- From a row to a modifier

Ref<Modifier> DailyChallengeBuffGenerator::Generator(const DailyChallengeConfig::Buff& buff, const Ref<Entity>& hero) {
    // ATTACK and DEFENSE read one power from the row, the three bargains read two. What the second
    // one means depends on the kind: more damage received, or less maximum health.
    constexpr float duration = DEFAULT_BUFF_DURATION;
    auto power = [&](std::size_t index) { return float(buff.power.at(index)); };
    switch (buff.GetBuffType()) {
        case BuffType::ATTACK: return Make<ChallengeAttackModifier>(AttackBuff{{duration}, power(0), false}, hero);
        case BuffType::DEFENSE: return Make<ChallengeDefenseModifier>(DefBuff{{duration}, power(0)}, hero);
        case BuffType::BERSERK:
            return Make<ChallengeBerserkModifier>(
                ChallengeBargain{.atkBonus = power(0), .dmgReceiveBonus = power(1), .duration = duration}, hero);
        case BuffType::BLOODLUST:
            return Make<ChallengeBloodlustModifier>(
                ChallengeBargain{.hpPerHitBonus = power(0), .dmgReceiveBonus = power(1), .duration = duration}, hero);
        case BuffType::SACRIFICE:
            return Make<ChallengeSacrificeModifier>(
                ChallengeBargain{.atkBonus = power(0), .maxHpReduction = power(1), .duration = duration}, hero);
        // A kind without a modifier here gets an attack bonus of 0, so callers receive a modifier
        // for every row.
        default: return Make<AttackModifier>(AttackBuff{{}, 0, false}, hero);
    }
}

ModifierVisualType ChallengeModifierVisualInfo::TransferType(BuffType type) {
    // Shifts by a fixed distance, so both enums must list the challenge kinds in the same order
    // and without gaps between ATTACK and SACRIFICE. A kind added to one has to be added at the
    // same place in the other.
    constexpr int fromBuffToVisual = int(ModifierVisualType::ChallengeAttack) - int(BuffType::ATTACK);
    const bool isKnown = type >= BuffType::ATTACK && type <= BuffType::SACRIFICE;
    return isKnown ? ModifierVisualType(int(type) + fromBuffToVisual) : ModifierVisualType::Invalid;
}

// ---- The choice

namespace {

class SelectChallengeBuffCmd : public Command {
    Inject<SelectChallengeBuffParameters> parameters;
    Inject<dungeon::OnSelectChallengeBuffCompletedSignal> completed;

    void Execute() override {
        // The id may belong to no row, as the popup's -1 does when there was nothing to choose.
        // Then nothing is applied, but completion is still dispatched, so that whoever waits for
        // it can go on.
        if (auto* buff = DailyChallengeUtils::GetBuff(parameters->buffId)) ApplyBuff(*buff);
        completed->Dispatch();
    }

    static void ApplyBuff(const DailyChallengeConfig::Buff& buff) {
        auto hero = DungeonService::World()->tagManager->GetEntity(BattleUtils::MAIN_CHARACTER_TAG);
        auto skills = hero ? hero->GetComponent<SkillComponent>() : nullptr;
        // Without a main character, or without his skills, neither the modifier nor the icon is
        // added.
        if (!skills) return;
        skills->character->AddModifier(DailyChallengeBuffGenerator::Generator(buff, hero));
        ShowBuffIcon(hero, buff);
    }

    static void ShowBuffIcon(const Ref<Entity>& hero, const DailyChallengeConfig::Buff& buff) {
        auto icons = hero->GetComponent<ModifierCacheComponent>();
        const BuffType type = buff.GetBuffType();
        // Icons are found by kind. The first pick makes an icon whose stack is 1 and shows no
        // text; the second finds it and raises the stack, which then reads "x2".
        auto shown = icons->GetSpecialModifier(ChallengeModifierVisualInfo::TransferType(type));
        if (shown) Cast<ChallengeModifierVisualInfo>(shown)->AddStack(1);
        else icons->AddSpecialModifierVisualInfo(Make<ChallengeModifierVisualInfo>(type, buff.icon));
    }
};

const app::Feature feature("daily challenge buffs", [](Context& context) {
    context.commandBinder->Bind<SelectChallengeBuffSignal>().To<SelectChallengeBuffCmd>();
});

}
}
