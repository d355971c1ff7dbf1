/*
 * Reads from a hero's record what he takes into battle, and merges the skills of his model,
 * weapons and ancients into one sorted list. The constructor picks levels, buttons and ancients by
 * battle mode; GatherSkills then builds the list from the templates in the arguments. On the way,
 * weapon passives get the numbers of their level, and a visible cosmetic weapon lends its effects
 * to skills with the same id. Templates are cloned before such changes, so that one hero's numbers
 * and looks stay out of the shared data.
 */
#include "game/fighters/templates/hero_loadout.h"
#include "engine/core/guard.h"
#include "engine/scene/assets.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/config/items/generation_tables.h"
#include "game/config/stat_builders.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/player_data/gear/worn_ancients.h"
#include "game/player_data/skill_data_utils.h"

namespace battle {
using items::WeaponPassiveSkillName;

// ---- Weapon passives

namespace {

// The modifier entry that holds the numbers of each passive.
struct WeaponPassive {
    WeaponPassiveSkillName name;
    // Modifier and trigger together pick the entry; a match on one of them is not enough.
    authored::ModifierType modifier;
    authored::TriggerType trigger;
};

const WeaponPassive* FindWeaponPassive(WeaponPassiveSkillName name) {
    using enum WeaponPassiveSkillName;
    using enum authored::ModifierType;
    using enum authored::TriggerType;
    // A passive without a row here keeps its authored numbers, and MappingWeaponPassiveSkillData
    // logs a warning, so a new passive needs its row as well as its logic.
    static constexpr WeaponPassive all[] = {
        {Shockwave, CastShockwave, OnComboDamageFrame},
        {LastStand, HpDropAttackBuff, OnHpDrop},
        {Blastwave, CastBlastWave, OnBeHit},
        {AutoHeal, HpDropUsePotion, OnHpDrop},
        {InnateFighter, HitTargetAttackBuff, OnHitTarget},
        {Weakness, HitTargetDealDamage, OnHitTarget},
        {MagicArt, CaskSkillDamageBuff, OnCastSkil},
        {Rage, HpDropMultipleAttackBuff, OnHpDrop},
        {MagicBarrier, CastMagicDamageBlockBuff, OnBeHit},
        {HardMuscle, BeCritDmgReductionBuff, OnBeHit},
        {ReflectAttack, CastReflectAttack, OnBeHit},
        {Endurance, BeHitDefBuff, OnBeHit},
        {LastHope, HpDropImmuneBuff, OnHpDrop},
        {NaturalHealing, HpDropHpBuff, OnHpDrop},
        {AllIn, HpDropAllIn, OnHpDrop},
        {BestFriend, BuffByPetStats, OnHpDrop},
        {Mobility, DashSpeedBuff, OnDashEnd},
        {LegendaryHunter, EnterRaidBuff, OnEnterRaid},
    };
    auto found = std::ranges::find(all, name, &WeaponPassive::name);
    return found == std::end(all) ? nullptr : found;
}

WeaponPassiveSkillName NameOfPassive(const SkillConfig& skill) {
    // The skill number inside the id is the enum value itself, so renumbering the enum would break
    // the link to the ids.
    return WeaponPassiveSkillName(items::SkillConfigId(skill.skillStatsId).SkillId());
}

// Gives null when the passive has no row in the table or the skill has no matching entry. Of
// several matching entries the first is used.
Ref<ModifierConfig> EntryOfPassive(const SkillConfig& skill) {
    auto* passive = FindWeaponPassive(NameOfPassive(skill));
    if (!passive) return {};
    auto entries = skill.FindAllModifierConfigOf(passive->trigger, passive->modifier);
    return entries.empty() ? nullptr : entries.front();
}

WeaponPassiveValues ValuesOfPassive(const config::HeroData& hero, WeaponPassiveSkillName name, int level) {
    auto table = items::EquipmentTools::GetJsonEquipmentDropConfig(hero.groupId);
    WeaponPassiveValues values;
    // Without a row for this hero, passive and level the list stays empty, and the skill then
    // keeps what was authored.
    if (auto* row = table->FindWeaponPassiveSkillStats(hero.groupId, hero.subId, name, level))
        for (auto [kind, value] : row->Values()) values.emplace_back(kind, value);
    return values;
}

// Expects a clone, since it writes into the skill. Numbers are written when the passive is in the
// table and the hero owns it; otherwise the skill stays as it is.
void MappingWeaponPassiveSkillData(config::HeroData& heroData, SkillConfig& skill) {
    WeaponPassiveSkillName name = NameOfPassive(skill);
    if (!FindWeaponPassive(name)) {
        LogWarning(
            "[2]Missing logic handle for weapon passive skill of name '{}'. Use default value from prefab instead",
            ToText(name));
        return;
    }
    if (auto* owned = heroData.FindPassiveSkillOf(ToText(name)))
        WriteWeaponPassiveValues(skill, ValuesOfPassive(heroData, name, owned->level));
}

Ref<SkillConfig> LoadWeaponPassiveSkillConfig(const HeroLoadout& loadout, const Ref<GameObject>& holder) {
    SkillConfigs authoredSkills = PassiveSkillsOn(holder);
    // The error is not caught in this code, so a template without a passive skill stops
    // GatherSkills.
    if (authoredSkills.empty()) Raise(ErrorKind::Index, "'" + holder->name + "' holds no passive skill");
    // Just the first passive on the template counts. It is cloned because the numbers written next
    // belong to this hero's level.
    auto skill = authoredSkills.front()->Clone();
    MappingWeaponPassiveSkillData(*loadout.heroData, *skill);
    // The name is tested first, so the blast wave config is read for Blastwave alone.
    bool drawsGizmos = NameOfPassive(*skill) == WeaponPassiveSkillName::Blastwave &&
                       EntryOfPassive(*skill)->beHitBlastWaveConfig->drawGizmos;
    // The component gets the same skill object that is returned, so both work on the same numbers.
    if (drawsGizmos) loadout.args->instance->Add<PassiveSkillEventFrameConfig>()->skillConfigs = {skill};
    return skill;
}

}

// Needs a skill for which EntryOfPassive finds an entry, unless the list is empty. Given cooldown
// 8 and stack 3, it sets those two and leaves the other numbers alone.
void WriteWeaponPassiveValues(SkillConfig& skill, const WeaponPassiveValues& values) {
    using enum items::WeaponPassiveSkillValueEnum;
    for (auto [kind, value] : values) {
        auto numbers = EntryOfPassive(skill)->GetPassiveSkillConfig();
        switch (kind) {
            case rawPower: numbers->rawPower = float(value); break;
            case hpThreshold: numbers->hpThreshold = float(value); break;
            case successRate: numbers->successRate = float(value); break;
            case hpPercent: numbers->hpPercent = float(value); break;
            case scalePower: numbers->scalePower = float(value); break;
            case cooldown: numbers->cooldown = float(value); break;
            case duration: numbers->duration = float(value); break;
            // The stack is a whole number and goes through ToWhole, while the others are narrowed
            // to float.
            case stack: numbers->stack = ToWhole(value); break;
            case duration2: numbers->duration2 = float(value); break;
            case scalePower2: numbers->scalePower2 = float(value); break;
        }
    }
}

// ---- The effects of a cosmetic weapon

namespace {

bool IsVfx(const EventFrameConfig& frame) { return frame.eventType == EventType::Vfx; }
bool IsVfxOnBone(const EventFrameConfig& frame) { return frame.eventType == EventType::VfxFollowBone; }

bool IsDamageBy(const EventFrameConfig& frame, authored::ActionType action) {
    // The event type is checked first, so the action config is read on Damage frames only.
    return frame.eventType == EventType::Damage && frame.actionFrameConfig->actionType == action;
}
bool IsBlow(const EventFrameConfig& frame) { return IsDamageBy(frame, authored::ActionType::CastMeleeProjectile); }
bool IsShot(const EventFrameConfig& frame) {
    return IsDamageBy(frame, authored::ActionType::CastRangerProjectile) ||
           IsDamageBy(frame, authored::ActionType::CastRangerPenetrateProjectile);
}

void Replace(std::string& path, const std::string& by) {
    // Logged before the assignment, while the old path is still there to show.
    Log("Replace '{}' with '{}'", path, by);
    path = by;
}

void TakeVfx(EventFrameConfig& to, const EventFrameConfig& from) { Replace(to.vfxPrefabPath, from.vfxPrefabPath); }

// Changes the looks of the shot and of its impact and end; the rest of the projectile config stays
// the skill's own.
void TakeShot(EventFrameConfig& to, const EventFrameConfig& from) {
    auto& own = *to.actionFrameConfig->rangerProjectileConfig;
    auto& other = *from.actionFrameConfig->rangerProjectileConfig;
    Replace(own.rangerProjectileDestroyVfxPrefabPath, other.rangerProjectileDestroyVfxPrefabPath);
    Replace(own.rangerProjectileImpactVfxPrefabPath, other.rangerProjectileImpactVfxPrefabPath);
    Replace(own.rangerProjectilePrefabPath, other.rangerProjectilePrefabPath);
}

void TakeVfxOnBone(EventFrameConfig& to, const EventFrameConfig& from) {
    Replace(to.vfxFollowBoneString, from.vfxFollowBoneString);
    to.vfxFollowBoneConfig = from.vfxFollowBoneConfig;
}

void TakeImpact(EventFrameConfig& to, const EventFrameConfig& from) {
    // Takes over the impact effect and nothing else, so the blow still hits as its own skill says.
    to.actionFrameConfig->meleeImpactVfxPrefabPath = from.actionFrameConfig->meleeImpactVfxPrefabPath;
}

struct KindOfEffect {
    bool (*is)(const EventFrameConfig&);
    void (*take)(EventFrameConfig& to, const EventFrameConfig& from);

    std::vector<Ref<EventFrameConfig>> FramesOf(const SkillConfig& skill) const {
        // Copies the list but not the frames behind it. Dropping frames here leaves the skill
        // whole, while changes to the frames returned do reach the skill.
        auto frames = skill.eventFrameConfigs;
        std::erase_if(frames, [this](auto& frame) { return !is(*frame); });
        return frames;
    }
};
constexpr KindOfEffect kindsOfEffect[] = {
    {IsVfx, TakeVfx}, {IsShot, TakeShot}, {IsVfxOnBone, TakeVfxOnBone}, {IsBlow, TakeImpact}};

bool ShowsCosmeticWeapon(const player_data::MainCharacterData& record) {
    auto& worn = record._characterEquippedEquipmentData;
    // With no record of worn equipment the cosmetic weapon counts as shown.
    return !worn || worn->IsEnableVisual(items::EquipmentType::COSMETIC_WEAPON);
}

void ReplaceAllVfx(SkillConfigs& own, const std::vector<Ref<SkillEventFrameConfig>>& cosmetics) {
    // A throw ends the whole loop: skills handled before it keep their new effects, and later ones
    // keep their authored ones.
    Guard(LogLevel::Error, [&] {
        for (auto& skill : own) {
            auto shared = skill;
            for (auto& list : cosmetics)
                for (auto& replacement : list->skillConfigs) {
                    if (replacement->skillStatsId != skill->skillStatsId) continue;
                    // Cloned on the first match, so skills without a replacement stay shared.
                    // Further matches work on the same clone, and the last one wins where they
                    // touch the same effect.
                    if (skill == shared) skill = shared->Clone();
                    ReplaceSkillVfx(*skill, *replacement);
                }
        }
    });
}

}

void ReplaceSkillVfx(SkillConfig& skill, const SkillConfig& replacement) {
    Log("replace skill {}", skill.skillStatsId);
    for (auto& kind : kindsOfEffect) {
        auto own = kind.FramesOf(skill);
        auto other = kind.FramesOf(replacement);
        // Frames are paired by position within one kind. With three own effects and two
        // replacements, the first two change and the third stays; surplus replacements are
        // ignored.
        for (std::size_t i = 0; i < std::min(own.size(), other.size()); ++i) kind.take(*own[i], *other[i]);
    }
}

// ---- The loadout

std::string AncientSkillPath(int skillId, int level) {
    // Skill 12 at level 3 gives "Skills/Equipments/Ancients/12/12_3".
    return fmt::format("Skills/Equipments/Ancients/{0}/{0}_{1}", skillId, level);
}

std::vector<EquippedAncient> EquippedAncients(const player_data::MainCharacterData& record) {
    using namespace items::AncientUtils;
    std::vector<EquippedAncient> ancients;
    for (auto& skill : GetListAncientSkillEquipped(record)) {
        // The path includes the level, so an ancient can drop out at one level and not at another.
        // One left out here gets no cooldown or charge in HeroAssembly either, as that walks this
        // list.
        if (!Assets::Exists(AncientSkillPath(skill.id, skill.level))) continue;
        auto& row = RowOf(skill);
        // The cooldown is that of the enhanced level, before the hero's own reduction, which
        // RequireChargeOf takes off.
        ancients.push_back({items::AncientSkillConfigId(skill.id).ParseConfigId(), GetAIName(skill.id), skill.level,
                            skill.usedCharge, GetCooldown(row, GetEnhancedLevel(skill, row.maxEnhancedLevel))});
    }
    return ancients;
}

// The record is read through `args`, so `args` has to stay declared before it. The mode is used
// during construction and not kept.
HeroLoadout::HeroLoadout(const Ref<BaseHeroTemplateArgs>& given, const IBattleModeLogic& mode)
    : args(Cast<MainCharacterTemplateArgs>(given)),
      heroData(Cast<config::HeroData>(given->heroData)),
      record(args->MainCharacterData) {
    auto preset = BattleUtils::IsUsePvPPreset(mode.BattleMode()) ? items::SkillPreset::PVP : items::SkillPreset::PVE;
    levels = items::SkillDataUtils::GetSkillEquippedData(*record, preset);
    activeSkills = items::SkillDataUtils::GetListActiveSkillEquipped(*record, mode.GetPreset());
    ancients = EquippedAncients(*record);
}

SkillConfigs HeroLoadout::GatherSkills() const {
    SkillConfigs all;
    auto addSkillsOn = [&](const Ref<GameObject>& holder) {
        std::ranges::copy(ActiveSkillsOn(holder), std::back_inserter(all));
        std::ranges::copy(PassiveSkillsOn(holder), std::back_inserter(all));
    };
    addSkillsOn(args->instance);
    for (auto& holder : args->weaponPassiveSkillTemplates) all.push_back(LoadWeaponPassiveSkillConfig(*this, holder));
    for (auto& holder : args->ancientSkillTemplates) addSkillsOn(holder);
    // Comes after the gathering, so that skills from weapons and ancients can take cosmetic
    // effects as well as those of the model.
    if (ShowsCosmeticWeapon(*record)) ReplaceAllVfx(all, args->comboVfxToReplace);
    // Ids are compared as text, so "10" comes before "9". Skills with equal ids keep the order of
    // gathering: model, weapon passives, ancients.
    std::ranges::stable_sort(all, {}, [](auto& skill) -> const std::string& { return skill->skillStatsId; });
    return all;
}

double HeroLoadout::ReducedCooldown(const items::SkillConfigId& id, double seconds,
                                    const AttackComponent& attack) const {
    // The weapon takes off seconds first, then the stat takes a fraction of what is left: 10 s
    // less 1 s at 0.2 gives 7.2 s. The other way round it would be 7 s.
    if (auto* fromWeapon = heroData->FindPowerAndCooldownOfSkill(id)) seconds -= fromWeapon->CooldownReduction;
    return std::max(seconds * (1 - attack.CurCooldownReduction()), 0.0);
}

}
