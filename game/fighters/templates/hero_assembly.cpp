/*
 * Turns a hero's loadout into a fighter that can act: equipped moves with their timings, a skill
 * character, and the requirements under which his skills may be cast. One HeroAssembly serves one
 * call of AssembleHero, and its steps hand their results on through its fields. The skill data has
 * to be complete before moves are equipped from it, and the character has to exist before
 * requirements are added to it. The equipped skills, cooldowns and charges are filled here and
 * shared with the SkillComponent.
 */
#include "game/fighters/templates/hero_assembly.h"
#include "engine/core/guard.h"
#include "game/battle/animation/character_animation.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/preload_pool.h"
#include "game/battle/effects/sound_effects_player.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/factory/skill_factory.h"
#include "game/battle/skills/fighter/model_renderers.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/terms/state_name.h"
#include "game/config/monster_config.h"
#include "game/config/skill_values.h"
#include "game/fighters/templates/arcane_swap.h"
#include "game/fighters/templates/skill_setup.h"
#include "game/player_data/skill_data_utils.h"

namespace battle {
using config::arcaneFormGroup;
using config::arcaneFormSkill;
using config::arcaneFormSubId;
using items::SkillConfigId;

namespace {

// Frame counts in the skill data become seconds at this rate, so 15 frames last 0.5 s.
constexpr float framesPerSecond = 30;
// A time scale or bonus below this counts as none, which also keeps the rate that frame counts are
// divided by away from zero.
constexpr double leastTimeScale = 0.001;

// A jump out of a dash takes off at once.
class DashJumpFrameAdjustment : public FrameAdjustment {
public:
    void SetHeroStateMachine(HeroStateMachine& machine) {
        machine.ListenToPreStateTransition({this, &DashJumpFrameAdjustment::OnPreStateTransition});
    }
    int Adjust(const EventFrameConfig& frame) override {
        // The flag is consumed only when the event is a Jump, since && stops before the exchange
        // otherwise. A jump authored at frame 6 is moved to 0 once, and the next one is back at 6
        // unless another dash came before it.
        bool isMoved = frame.eventType == EventType::Jump && std::exchange(shouldAdjust, false);
        return isMoved ? 0 : frame.frame;
    }

private:
    void OnPreStateTransition(const std::string& from, const std::string& to, bool) {
        // The flag outlasts later transitions and is cleared by the next Jump event that passes
        // through Adjust.
        if (from == StateName::DASH && to == StateName::JUMP_FALL) shouldAdjust = true;
    }
    bool shouldAdjust = false;
};

class HeroAssembly {
public:
    HeroAssembly(const Ref<Entity>& entity, FighterParts fighter, const HeroLoadout& loadout)
        : entity(entity), fighter(std::move(fighter)), loadout(loadout) {}
    Ref<HeroStateMachine> Build();

private:
    using Conditions = std::vector<Ref<Condition>>;

    void AddArcaneSkills(const Ref<PreloadPool>& preloadPool);
    EquippedSkill Equip(const std::string& skillId) const { return CreateEquipSkill(skillId, *skillData); }
    float ComboTimeScale(const std::string& skillId) const;
    void EquipMoves();
    void EquipDashAndJumps();
    void EquipActiveSkills();

    void Require(const std::string& skillId, const Ref<Cooldown>& cooldown, Conditions conditions);
    void Allow(const std::string& skillId, Conditions conditions = {});  // without a cooldown
    void AllowMoves();
    void AllowPassivesOf(int groupId, int subId);
    void AllowPassives();
    void RequireCooldownOf(const config::CharacterActiveSkillStat& stat);
    void RequireChargeOf(const EquippedAncient& ancient);

    const Ref<Entity> entity;
    FighterParts fighter;
    // Held by reference, so the loadout has to outlive Build. It is declared above the constants
    // that read it because members are initialized in the order of declaration.
    const HeroLoadout& loadout;
    const int group = loadout.heroData->groupId, sub = loadout.heroData->subId;
    // Holds for the form as well as for the hero who takes it, as they share a group; isArcaneForm
    // tells them apart.
    const bool isOrin = group == arcaneFormGroup;
    const bool isArcaneForm = config::IsArcaneForm(group, sub);
    const bool hasSecondJump = isOrin && !isArcaneForm;
    const Ref<config::HeroConfig> heroes = config::GetConfig<config::HeroConfig>();
    const Ref<AttackComponent> attack = entity->GetComponent<AttackComponent>();

    Ref<SkillEventFrameConfig> skillData;
    // A list of its own, so that AddArcaneSkills can append to it without touching the config.
    std::vector<Ref<config::CharacterActiveSkillStat>> activeStats =
        heroes->GetAllCharacterActiveSkillStats(group, sub);
    const Ref<EquippedSkills> equipped = Make<EquippedSkills>();
    const Ref<CooldownsCollection> cooldowns = Make<CooldownsCollection>();
    const Ref<AncientChargeContainer> charges = Make<AncientChargeContainer>();
};

Ref<HeroStateMachine> HeroAssembly::Build() {
    auto setup = CommonFactorySetup(entity, fighter, loadout.GatherSkills());
    if (BattleUtils::IsHelper(entity)) setup.soundGroup = ui_services::SoundGroup::COMPANION;
    auto voice = loadout.args->instance->Get<SoundEffectFollowCharacterState>();
    if (voice && entity->Tag() != BattleUtils::MAIN_CHARACTER_TAG) voice->group = ui_services::SoundGroup::COMPANION;
    // The same object that the setup hands to the factory, so skills appended to it later reach
    // the factory too.
    skillData = setup.skillEventFrameConfig;
    // Has to run before anything is equipped, because EquipActiveSkills looks up the form's skills
    // in the data that this step extends.
    AddArcaneSkills(setup.preloadPool);
    EquipMoves();
    EquipActiveSkills();

    Ref<DashJumpFrameAdjustment> adjustment;
    // Stays null for other heroes. It has to be in the setup before the factory takes that over,
    // but can listen to the state machine only once that is made, near the end of Build.
    if (group == int(config::CharacterName::Dodid)) adjustment = Make<DashJumpFrameAdjustment>();
    setup.frameAdjustment = adjustment;
    setup.monsterConfig = config::GetConfig<config::MonsterConfig>();
    auto factory = Make<HeroSkillFactory>(std::move(setup), loadout.levels, loadout.heroData);
    auto renderer = Make<CharacterRenderer>(loadout.args->instance);
    auto character = CreateSkillCharacter(entity, fighter, factory, renderer);
    // Require and the conditions on the ground read the character from here, so the calls that add
    // requirements have to come after this line.
    fighter.character = character;

    // Of two requirements for one skill, the later holds.
    AllowMoves();
    AllowPassives();
    // Runs after the moves and passives, so a real cooldown replaces a zero one that was
    // registered under the same id.
    for (auto& stat : activeStats) RequireCooldownOf(*stat);
    for (auto& ancient : loadout.ancients) RequireChargeOf(ancient);

    auto swap = Make<Character3Skill8Swap>(fighter.movement, entity->GetComponent<CharacterMediatorComponent>(),
                                           Cast<CharacterAnimation>(fighter.animation), fighter.userInput);
    entity->MakeComponent<SkillComponent>(entity, character, equipped, renderer, cooldowns, charges, swap);
    auto machine = CreateHeroStateMachine(group, sub, fighter, equipped);
    if (adjustment) adjustment->SetHeroStateMachine(*machine);
    return machine;
}

void HeroAssembly::AddArcaneSkills(const Ref<PreloadPool>& preloadPool) {
    const std::string path = GetCharacterPrefabPath(arcaneFormGroup, arcaneFormSubId);
    auto model = preloadPool ? preloadPool->FindPrefabByPath(path) : nullptr;
    // A missing pool and a missing model end alike: neither skills nor stats of the form are
    // added.
    if (!model) return;  // it is only loaded for battles in which somebody can take the form
    std::ranges::copy(ActiveSkillsOn(model), std::back_inserter(skillData->skillConfigs));
    std::ranges::copy(heroes->GetAllCharacterActiveSkillStats(arcaneFormGroup, arcaneFormSubId),
                      std::back_inserter(activeStats));
    std::ranges::copy(PassiveSkillsOn(model), std::back_inserter(skillData->skillConfigs));
}

// ---- What he is equipped with

// A blow takes less time as its skill speeds up, and leaves as much to ask for the next.
float HeroAssembly::ComboTimeScale(const std::string& skillId) const {
    // An error while the bonus is worked out is logged and answered with 0, which CreateEquipSkill
    // takes as the authored speed.
    try {
        auto skill = skillData->FindSkillConfigBySkillStatsId(skillId);
        float bonus = BonusTimeScale(*skill, fighter.animation->Duration(skill->animationName), *attack);
        // A negative or tiny bonus gives 0, for no change. One that scales to 0.25 gives 1.25, so
        // 30 authored frames pass in 0.8 s instead of 1 s.
        return bonus < leastTimeScale ? 0 : 1 + ScaledSeconds(bonus, skill->scaleTime);
    } catch (const Error& error) {
        LogError("{}", ErrorText(error));
        return 0;
    }
}

void HeroAssembly::EquipMoves() {
    for (auto& skillId : heroes->ListCombos(group, sub))
        equipped->AddCombo(CreateEquipSkill(skillId, *skillData, ComboTimeScale(skillId)));
    // A throw inside skips the moves that come after it in EquipDashAndJumps; those added before
    // it stay equipped.
    Guard(LogLevel::Error, [&] { EquipDashAndJumps(); });
    for (auto& skillId : heroes->ListJumpAttacks(group, sub)) equipped->AddJumpAtk(Equip(skillId));
}

void HeroAssembly::EquipDashAndJumps() {
    equipped->AddDash(Equip(heroes->Dash(group, sub)));
    // The form has a dash but no dash attack or jump of its own. AllowMoves draws the same line,
    // and the two have to stay in step.
    if (isArcaneForm) return;
    equipped->AddDashAtk(Equip(heroes->DashAtk(group, sub)));
    equipped->AddJump(Equip(heroes->Jump(group, sub)));
    if (hasSecondJump) equipped->Add2ndJump(Equip(heroes->SecondJump(group, sub)));
}

void HeroAssembly::EquipActiveSkills() {
    for (int skillNumber : loadout.activeSkills) {
        const std::string skillId = SkillConfigId(group, sub, skillNumber).ParseConfigId();
        // In the form, a button whose skill is not in the data is passed over. For other heroes
        // the skill is looked up regardless.
        if (!isArcaneForm || skillData->SkillOrNone(skillId)) equipped->AddActive(Equip(skillId));
    }
    // With the skill that brings the form on a button, the form's first two active skills and its
    // dash are equipped as well, behind his own. The config has to list at least two active skills
    // for the form, since at() throws otherwise.
    if (isOrin && std::ranges::count(loadout.activeSkills, arcaneFormSkill) > 0) {
        auto& ofTheForm = heroes->GetAllCharacterActiveSkillStats(arcaneFormGroup, arcaneFormSubId);
        equipped->AddActive(Equip(ofTheForm.at(0)->Id().ParseConfigId()));
        equipped->AddActive(Equip(ofTheForm.at(1)->Id().ParseConfigId()));
        equipped->AddActive(Equip(heroes->Dash(arcaneFormGroup, arcaneFormSubId)));
    }
    for (auto& ancient : loadout.ancients) equipped->AddAncient(Equip(ancient.skillId));
}

// ---- When he may cast what

void HeroAssembly::Require(const std::string& skillId, const Ref<Cooldown>& cooldown, Conditions conditions) {
    fighter.character->AddSkillCastingRequirement(skillId,
                                                  Make<SkillCastingRequirement>(cooldown, std::move(conditions)));
}

void HeroAssembly::Allow(const std::string& skillId, Conditions conditions) {
    // Even a free skill gets a cooldown object, of zero length. It is not entered in `cooldowns`,
    // which holds just those of active skills and ancients.
    Require(skillId, Make<TimeCooldown>(0.0f), std::move(conditions));
}

void HeroAssembly::AllowMoves() {
    for (auto& skillId : heroes->ListCombos(group, sub)) Allow(skillId);
    Allow(heroes->Dash(group, sub));
    if (!isArcaneForm) {
        Allow(heroes->DashAtk(group, sub));
        // The first jump depends on the hero's jump charge; the second jump, below, has no such
        // condition.
        Allow(heroes->Jump(group, sub), {Make<HeroHasEnoughJumpChargeCondition>(fighter.hero)});
    }
    if (hasSecondJump) Allow(heroes->SecondJump(group, sub));
    for (auto& skillId : heroes->ListJumpAttacks(group, sub)) Allow(skillId);
}

void HeroAssembly::AllowPassivesOf(int groupId, int subId) {
    // The form has no level of its own here: its passives are unlocked by the level of the hero.
    int level = loadout.heroData->level;
    for (auto& stat : items::SkillDataUtils::GetListPassiveSkillAvailableWithLevel(groupId, subId, level))
        Allow(SkillConfigId(groupId, subId, stat->skillId).ParseConfigId());
}

void HeroAssembly::AllowPassives() {
    AllowPassivesOf(group, sub);
    if (isOrin) {
        AllowPassivesOf(arcaneFormGroup, arcaneFormSubId);
        // The form's dash is equipped among the active skills, and gets its permission here
        // because AllowMoves covers just the dash of his own sub id.
        Allow(heroes->Dash(arcaneFormGroup, arcaneFormSubId));
    }
    for (auto& passive : loadout.heroData->ShowPassiveSkillsFromWeapons()) {
        auto name = ToEnum<items::WeaponPassiveSkillName>(passive.name);
        // The number of the enum value serves as the skill number in the id, and NameOfPassive in
        // the loadout reads it back the same way.
        Allow(SkillConfigId(group, sub, int(name)).ParseConfigId());
    }
    // Ancients with an active skill are left out, as RequireChargeOf gives them a cooldown and a
    // charge condition.
    for (auto& ancient : loadout.heroData->GetAncientSkills())
        if (!ancient.IsActiveSkill()) Allow(items::AncientSkillConfigId(ancient.id).ParseConfigId());
}

void HeroAssembly::RequireCooldownOf(const config::CharacterActiveSkillStat& stat) {
    Ref<config::HeroData> caster = loadout.heroData;
    // A skill of the form is valued with data made for the form at the hero's level, not with the
    // hero's own.
    if (config::IsArcaneForm(group, stat.subId))
        caster = Make<config::HeroData>(arcaneFormGroup, arcaneFormSubId, caster->level, config::GetConfigManager());
    SkillConfigId cooldownId(group, stat.subId, stat.skillId);
    double arcane = config::SkillRuneValue(stat.skillId, heroes, loadout.levels, caster).Arcane();
    float seconds = float(loadout.ReducedCooldown(cooldownId, arcane, *attack));

    Conditions conditions;
    // OnGround is the one name that adds a condition here; other names add nothing.
    for (auto name : stat.CastingConditionNames())
        if (name == ConditionName::OnGround) conditions.push_back(Make<CharacterOnGround>(fighter.character));

    Ref<Cooldown> cooldown;
    // Two or more charges take a ChargeCooldown, while 0 and 1 both mean a plain timer.
    if (stat.cooldownCharge >= 2) cooldown = Make<ChargeCooldown>(seconds, stat.cooldownCharge);
    else cooldown = Make<TimeCooldown>(seconds);
    // The collection and the requirement share one cooldown object, so both see the same state.
    cooldowns->AddCooldown(cooldownId.ParseConfigId(), cooldown);
    Require(stat.Id().ParseConfigId(), cooldown, std::move(conditions));
}

void HeroAssembly::RequireChargeOf(const EquippedAncient& ancient) {
    // The reduction is a fraction: 60 s at 0.25 become 45 s, and a reduction above 1 ends at 0
    // instead of below it. Weapon reductions, which ReducedCooldown applies to other active
    // skills, play no part.
    float seconds = std::max(0.0f, float((1 - attack->CurCooldownReduction()) * ancient.cooldown));
    auto cooldown = Make<AncientChargeCooldown>(ancient.skillId, entity, seconds);
    cooldowns->AddCooldown(ancient.skillId, cooldown);
    charges->AddCharge(ancient.skillId, ancient.level, ancient.usedCharge);
    Require(ancient.skillId, cooldown, {Make<AncientHasEnoughChargeCondition>(ancient.skillId, entity)});
}

}

Ref<HeroStateMachine> AssembleHero(const Ref<Entity>& entity, FighterParts fighter, const HeroLoadout& loadout) {
    return HeroAssembly(entity, std::move(fighter), loadout).Build();
}

EquippedSkill CreateEquipSkill(const std::string& skillId, const SkillEventFrameConfig& skillData, float timeScale) {
    auto skill = skillData.FindSkillConfigBySkillStatsId(skillId);
    // A scale of 1.25 raises the rate to 37.5 frames per second; 0 leaves it at 30.
    float fps = timeScale < leastTimeScale ? framesPerSecond : timeScale * framesPerSecond;
    auto seconds = [fps](int frames) { return float(frames) / fps; };
    int active = skill->AnimationActiveFrame();
    int recovery = skill->AnimationRecoveryFrame();
    // Splits the animation into the time before the active frame, the active part and the
    // recovery. With active 10, recovery 16 and length 30 these are 9, 7 and 14 frames, or 0.3,
    // 0.23 and 0.47 s at 30 per second. The -1 and +1 cancel out, so the parts add up to the full
    // length.
    auto frames = [&](float rate) {
        return AnimationFrame{float(active - 1) / rate, float(recovery - active + 1) / rate,
                              float(skill->AnimationLengthInFrame() - recovery) / rate};
    };
    // Taken at the authored rate whatever the time scale, so that nextBlow does not shrink when
    // the blow itself speeds up.
    const AnimationFrame unhurried = frames(framesPerSecond);
    return {
        .skillId = skillId,
        .ignoreInputWindow = {seconds(skill->RunIgnoreInputWindowStartFrame()),
                              seconds(skill->RunIgnoreInputWindowEndFrame())},
        .animationFrame = frames(fps),
        .nextBlow = {unhurried.ActiveFrameStart(), unhurried.RecoveryFrameStart()},
        .skillConfig = skill,
    };
}

}
