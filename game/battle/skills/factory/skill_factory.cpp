#include "game/battle/skills/factory/skill_factory.h"
#include "game/battle/animation/animation.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/skills/core/event_trigger.h"
#include "game/battle/skills/data/animation_name.h"
#include "game/battle/skills/factory/frame_conversion.h"
#include "game/battle/skills/fighter/entity_environment.h"
#include "game/battle/skills/modifiers/buff_factory.h"
#include "game/battle/skills/modifiers/stats_adjustment.h"
#include "game/battle/terms/bonus_time_scale.h"
#include "game/config/items/ancient_formulas.h"
#include "game/config/items/generation_tables.h"
#include "game/config/skill_values.h"

namespace battle {
namespace {

using items::SkillConfigId;

bool IsOfArcaneForm(const SkillConfigId& id) { return config::IsArcaneForm(id.characterGroupId, id.characterSubId); }
bool IsWeaponPassive(int skillNumber) { return skillNumber >= 500 && skillNumber <= 599; }
bool IsAncientNumber(int skillNumber) { return skillNumber >= 7000 && skillNumber <= 7999; }

int PartOfId(std::string_view skillId, std::size_t index) {
    auto parts = Split(skillId, "_");
    if (index >= parts.size()) Raise(ErrorKind::Index, "Invalid skill config id: '" + std::string(skillId) + "'");
    return ToNumber<int>(parts[index]);
}

Ref<Skill> NewSkill(const std::string& skillClassName, const Dependencies& dependencies) {
    auto* skillClass = SkillClass::Find(skillClassName);
    if (!skillClass)
        Raise(ErrorKind::MissingKey,
              "There is no skill class " + DefaultSkillFactory::ConstructSkillClassFullName(skillClassName));
    return skillClass->make(dependencies);
}

SkillFactorySetup WithHeroData(SkillFactorySetup setup, const Ref<config::HeroData>& heroData) {
    setup.heroData = heroData;
    return setup;
}

}

DefaultSkillFactory::DefaultSkillFactory(SkillFactorySetup given)
    : setup(std::move(given)),
      environment(Make<EntityEnvironment>(setup.entityWorld, setup.effectPool, setup.userInput, setup.areEffectsFaint,
                                          setup.soundGroup)) {}

Ref<Skill> DefaultSkillFactory::Create(const std::string& skillId) {
    try {
        return Build(skillId);
    } catch (const std::exception& error) {
        Raise(ErrorKind::InvalidOperation, "Error creating skill of id " + skillId + "\n" + ErrorText(error));
    }
}

Ref<Skill> DefaultSkillFactory::Build(const std::string& skillId) {
    auto stats = GetSkillStats(skillId);
    auto skillConfig = FindSkillConfig(skillId);
    float timeScale = skillConfig->TimeScale() + GuardedBonusTimeScale(*skillConfig);
    SkillConfigId ownId = OwnIdOf(skillId);
    Dependencies dependencies = Gather(WorkOutNumbers(skillId, ownId, *stats, skillConfig), ownId);

    auto skill = NewSkill(skillConfig->skillClassName, dependencies);
    EventTriggers triggers;
    try {
        ConstructEventTriggers(*skillConfig, skill, dependencies, &triggers);
        FrameConverter(setup, *this, skillId, ownId, *skillConfig, timeScale).AddFramesTo(*skill);
    } catch (...) {  // skill and triggers may be listening already
        for (auto& trigger : triggers) Destroy(trigger.Raw());
        Destroy(skill.Raw());
        throw;
    }
    return skill;
}

float DefaultSkillFactory::GuardedBonusTimeScale(const SkillConfig& skillConfig) {
    try {
        return BonusTimeScale(skillConfig);
    } catch (const Error& error) {
        LogError("{}", ErrorText(error));
        return 0;
    }
}

SkillConfigId DefaultSkillFactory::OwnIdOf(const std::string& skillId) const {
    SkillConfigId asked(skillId);
    int subId = IsOfArcaneForm(asked) ? asked.characterSubId : setup.heroData->subId;
    return {setup.heroData->groupId, subId, asked.skillId};
}

bool DefaultSkillFactory::IsActiveSkill(const std::string& skillId, const SkillConfigId& ownId) const {
    auto [groupId, subId, number] = ownId;
    return std::ranges::count(setup.heroConfig->GetAllCharacterActiveSkillStatsId(groupId, subId), skillId) ||
           (setup.monsterConfig &&
            std::ranges::count(setup.monsterConfig->ListAllSkillsBy(groupId, subId, true), skillId)) ||
           SkillConfigId(skillId).IsAncient();
}

SkillData DefaultSkillFactory::WorkOutNumbers(const std::string& skillId, const SkillConfigId& ownId,
                                              const config::AdvancedSkillStats& stats,
                                              const Ref<SkillConfig>& skillConfig) {
    return {
        .scalePower = AdjustScalePower(ownId, float(stats.baseStats->scalePower)),
        .skillPower = AdjustSkillPower(ownId, float(stats.baseStats->skillPower)),
        .damageType = DamageType(stats.baseStats->damageType),
        .isActiveSkill = IsActiveSkill(skillId, ownId),
        .skillConfig = skillConfig,
        .extraStats = stats.extraStats,
    };
}

Dependencies DefaultSkillFactory::Gather(SkillData skillData, const SkillConfigId& ownId) {
    auto adjustment = ConstructModifierStatsAdjustment(ownId);
    auto buffFactory = Make<DefaultBuffFactory>(setup.entityWorld, adjustment, skillData.scalePower);
    return {
        .skillData = std::move(skillData),
        .projectileFactory = setup.projectileFactory,
        .projectileEntityFactory = setup.projectileEntityFactory,
        .entityWorld = setup.entityWorld,
        .monsterSpawner = setup.monsterSpawner,
        .environment = environment,
        .buffFactory = buffFactory,
        .modifierStatsAdjustment = adjustment,
        .onHitTargetListener = Make<OnHitTargetListener>(),
        .characterEvent = setup.characterEvent,
        .heroConfig = setup.heroConfig,
        .heroData = setup.heroData,
        .hero = setup.hero,
    };
}

int DefaultSkillFactory::ExtractGroupIdFrom(std::string_view skillId) { return PartOfId(skillId, 0); }
int DefaultSkillFactory::ExtractSubIdFrom(std::string_view skillId) { return PartOfId(skillId, 1); }
int DefaultSkillFactory::ExtractIdFrom(std::string_view skillId) { return PartOfId(skillId, 2); }

bool DefaultSkillFactory::IsHeroDashSkill(const SkillConfig& skillConfig) {
    return skillConfig.animationName == AnimationName::DASH;
}

std::string DefaultSkillFactory::ConstructSkillClassFullName(std::string_view skillClassName) {
    static constexpr std::string_view families[] = {
        "Character2",   "Character4",     "Monster75001",   "Monster75002", "Monster75003", "Monster75004",
        "Monster75005", "Monster75006",   "Monster75007",   "Monster75009", "Monster75011", "Monster75012",
        "Character32",  "Monster2000001", "Monster2000003", "Ancient",      "Monster2002",  "Monster3005",
        "Monster3100",  "Monster4001",    "Monster4002",    "Monster4003",  "Monster4004",  "Monster4005",
        "Monster4006",  "Monster4007",    "Monster4100",    "Monster4101",  "Monster4200",  "Monster4201",
        "Monster10001", "Monster9100"};
    for (auto family : families)
        if (skillClassName.find(family) != skillClassName.npos)
            return fmt::format("{}.Logic.{}.{}", dataNamespace, family, skillClassName);
    return fmt::format("{}.Logic.{}", dataNamespace, skillClassName);
}

void DefaultSkillFactory::ConstructEventTriggers(const SkillConfig& skillConfig, const Ref<Skill>& skill,
                                                 const Dependencies& dependencies, EventTriggers* made) {
    using authored::TriggerType;
    auto add = [&](EventTriggerClasses::Maker make) {
        auto trigger = make(skill, dependencies);
        if (made) made->push_back(trigger);
        skill->AddEventTrigger(trigger);
    };
    for (auto& entry : skillConfig.modifierConfigs) {
        if (auto make = EventTriggerClasses::For(entry->triggerType, entry->modifierType)) add(make);
        else if (entry->triggerType == TriggerType::OnBeHit || entry->triggerType == TriggerType::OnHpDrop)
            LogError("Missing logic to contruct EventTrigger for trigger type '{}' modifier type '{}'",
                     ToText(entry->triggerType), ToText(entry->modifierType));
    }
    if (skillConfig.skillStatsId.empty()) return;
    if (auto make = EventTriggerClasses::ForSkillNumber(ExtractIdFrom(skillConfig.skillStatsId))) add(make);
}

Ref<config::AdvancedSkillStats> DefaultSkillFactory::GetSkillStats(const std::string& skillId) {
    return Make<config::AdvancedSkillStats>(setup.monsterConfig->FindSkillStatsById(skillId));
}

Ref<SkillConfig> DefaultSkillFactory::FindSkillConfig(const std::string& skillId) {
    SkillConfigId id(skillId);
    auto listed = setup.monsterConfig->ListAllActiveAndPassiveSkills(id.characterGroupId, id.characterSubId);
    auto place = std::size_t(std::ranges::find(listed, skillId) - listed.begin());
    auto& authoredSkills = setup.skillEventFrameConfig->skillConfigs;
    if (place >= listed.size() || place >= authoredSkills.size())
        Raise(ErrorKind::MissingKey,
              "Cannot find config for skill of id '" + skillId + "'. Please check monster's prefab");
    return authoredSkills[place];
}

float DefaultSkillFactory::BonusTimeScale(const SkillConfig& skillConfig) {
    if (skillConfig.animationName.empty()) return 0;
    float clipSeconds = setup.animation->Duration(skillConfig.animationName);
    if (clipSeconds == 0) return 0;
    float playsPerSecond = skillConfig.TimeScale() / clipSeconds;
    return battle::BonusTimeScale(playsPerSecond, setup.attackComponent->BonusAttackSpeed(), clipSeconds,
                                  skillConfig.TimeScale());
}

Ref<ModifierStatsAdjustment> DefaultSkillFactory::ConstructModifierStatsAdjustment(const SkillConfigId&) {
    return Make<ModifierStatsAdjustmentWithOriginValue>();
}

// ---- Heroes

static double WeaponPassivePower(config::HeroData& hero, const SkillConfigId& id) {
    const auto name = items::WeaponPassiveSkillName(id.skillId);
    int level = 1;
    for (auto& passive : hero.ShowPassiveSkillsFromWeapons())
        if (passive.name == ToText(name)) level = std::max(level, passive.level);
    auto table = config::EquipmentGenerationConfig(hero.ConfigManager())
                     .GetEquipmentGenerationConfig(id.characterGroupId, id.characterSubId);
    auto* row = table->FindWeaponPassiveSkillStats(id.characterGroupId, id.characterSubId, name, level);
    auto* power = row ? row->Find(items::WeaponPassiveSkillValueEnum::scalePower) : nullptr;
    return power ? power->value : 0;
}

static Ref<config::AdvancedSkillStats> AncientSkillStats(config::HeroData& hero, int number) {
    using namespace items::AncientUtils;
    items::ChargedAncientSkill skill{{number, 1}};
    for (auto& worn : hero.GetAncientSkills())
        if (worn.id == number && worn.level >= skill.level) skill = worn;
    auto& row = RowOf(skill);
    const int level = GetEnhancedLevel(skill, row.maxEnhancedLevel);

    auto stats = Make<config::AdvancedSkillStats>();
    stats->baseStats->scalePower = GetAncientSkillPower(row, level);
    stats->baseStats->skillPower = row.skillPower;
    stats->baseStats->damageType = row.damageType;
    for (auto& extra : GetAncientSkillExtraStats(row, level)) stats->extraStats.emplace(extra.Type, extra.Value);
    return stats;
}

HeroSkillFactory::HeroSkillFactory(SkillFactorySetup setup, Ref<items::SkillEquippedData> characterSkillData,
                                   Ref<config::HeroData> heroData)
    : DefaultSkillFactory(WithHeroData(std::move(setup), heroData)),
      characterSkillData(std::move(characterSkillData)),
      heroData(std::move(heroData)) {}

Ref<config::AdvancedSkillStats> HeroSkillFactory::GetSkillStats(const std::string& skillId) {
    auto [groupId, subId, number] = SkillConfigId(skillId);
    auto stats = Make<config::AdvancedSkillStats>();
    if (IsWeaponPassive(number)) {
        stats->baseStats->scalePower = WeaponPassivePower(*heroData, SkillConfigId(skillId));
        return stats;
    }
    if (IsAncientNumber(number)) return AncientSkillStats(*heroData, number);
    auto row = setup.heroConfig->GetSkillStatsFromAllStatsLists(groupId, subId, number);
    stats->baseStats->damageType = row->damageType;
    stats->baseStats->scalePower = row->scalePower;
    stats->baseStats->skillPower = row->skillPower;
    return stats;
}

Ref<SkillConfig> HeroSkillFactory::FindSkillConfig(const std::string& skillId) {
    return setup.skillEventFrameConfig->FindSkillConfigBySkillStatsId(skillId);
}

float HeroSkillFactory::BonusTimeScale(const SkillConfig& skillConfig) {
    if (!combos) combos = setup.heroConfig->ListCombos(heroData->groupId, heroData->subId);
    bool isCombo = std::ranges::count(*combos, skillConfig.skillStatsId);
    return isCombo ? DefaultSkillFactory::BonusTimeScale(skillConfig) : 0;
}

float HeroSkillFactory::AdjustScalePower(const SkillConfigId& id, float scalePower) {
    if (IsOfArcaneForm(id)) return float(RunePower(config::arcaneFormSkill)) * scalePower;
    std::string text = id.ParseConfigId();
    if (setup.heroConfig->IsSignatureSkill(text))
        return config::SignatureSkillValue(id, setup.heroConfig, characterSkillData);
    if (!setup.heroConfig->IsActiveSkill(text)) return scalePower;
    auto* fromWeapon = heroData->FindPowerAndCooldownOfSkill(id);
    return float(RunePower(id.skillId)) + (fromWeapon ? fromWeapon->Power : 0);
}

// The hero's own skill damage is added to each hit, so skills of the arcane form, which hit all the time, go without.
float HeroSkillFactory::AdjustSkillPower(const SkillConfigId& id, float skillPower) {
    if (IsOfArcaneForm(id) || setup.heroConfig->IsSignatureSkill(id.ParseConfigId())) return skillPower;
    return setup.attackComponent->CurSkillDamage() + skillPower;
}

Ref<ModifierStatsAdjustment> HeroSkillFactory::ConstructModifierStatsAdjustment(const SkillConfigId& id) {
    return Make<HeroModifierStatsAdjustment>(id, setup.heroConfig, characterSkillData, heroData);
}

double HeroSkillFactory::RunePower(int skillNumber) const {
    return config::SkillRuneValue(skillNumber, setup.heroConfig, characterSkillData, heroData).Power();
}

}
