/*
 * Turns loaded prefabs and character data into fighters, and handles what follows when one dies. A
 * hero is built in stages: HeroTemplateArgs gathers stats, model and place, DressHero changes that
 * model, the caller creates the entity, and CastHeroPassives then works from the arguments cached
 * on it. A monster needs only SpawnMonster, which picks the template by type and casts the
 * passives. Skill levels and a hero's looks are asked of the running mode, so they can differ
 * between modes.
 */
#include "game/dungeon/setup/spawning.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/afterimages.h"
#include "game/battle/models/dressing.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/skills/fighter/equipped_skills.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/status_icons.h"
#include "game/battle/terms/modifier_visual_type.h"
#include "game/battle/world/entity_world.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/monster_config.h"
#include "game/config/stat_builders.h"
#include "game/fighters/templates/hero_templates.h"
#include "game/fighters/templates/monster_templates.h"
#include "game/fighters/templates/template_manager.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/items/weapon_passives.h"

namespace dungeon {

// ---- A hero

namespace {

using player_data::MainCharacterData;

bool IsArcaneForm(const config::AbsHeroData& data) { return config::IsArcaneForm(data.groupId, data.subId); }

auto PassivesOfLevel(const config::AbsHeroData& data) {
    return items::SkillDataUtils::GetListPassiveSkillAvailableWithLevel(data.groupId, data.subId, data.level);
}

int LevelLearnt(const MainCharacterData& hero, const config::CharacterPassiveSkillStat& skill) {
    return items::SkillDataUtils::GetSkillEquippedData(hero, RunningMode()->GetPreset())
        ->GetPassiveSkillLevel(skill.skillId);
}

// ApplyPassiveSkill changes the abilities in place, so the stats that go into the hero's arguments
// already have passives worked in before anything is cast.
Ref<config::EntityAbilities> StatsWithPassives(const MainCharacterData& hero, config::HeroData& data) {
    auto abilities = data.GetTotalStats();
    items::SkillDataUtils::ApplyPassiveSkill(
        data.groupId, data.subId, data.level,
        *items::SkillDataUtils::GetSkillEquippedData(hero, RunningMode()->GetPreset()), *abilities);
    return abilities;
}

void AdjustDashShadow(const Ref<GameObject>& armor, const Wearer& wearer) {
    using enum config::CharacterName;
    auto name = config::CharacterName(wearer.groupId);
    auto shadow = wearer.model->Get<DashShadow>();
    // Only these three heroes are prepared, and only with armour and a DashShadow on the model.
    // Armour without a ColorConfig still counts, but passes no colour.
    if (!armor || !shadow || (name != Max && name != Revad && name != Dodid)) return;
    auto tint = armor->Get<ColorConfig>();
    shadow->Prepare(tint ? std::optional(tint->color) : std::nullopt);
}

// A hero who has risen again casts his passives once more, but for those that work once in a run.
void CastPassive(battle::Character& character, const std::string& id) {
    if (character.IsSkillCastable(id)) character.CastSkill(id);
}

void CastPassivesOfLevel(const Ref<Entity>& entity, const MainCharacterTemplateArgs& args) {
    auto& character = entity->GetComponent<SkillComponent>()->character;
    auto& data = *args.heroData;
    for (auto& skill : PassivesOfLevel(data)) {
        // These abilities come from StatsWithPassives; a skill whose gain is found in them is not
        // cast on top.
        if (items::SkillDataUtils::GainRaisedBy(*skill, *args.abilities)) continue;
        // Arcane forms cast what their level gives. Others need the skill learnt in the current
        // preset: level 0 is skipped, level 1 is cast.
        if (!IsArcaneForm(data) && LevelLearnt(*args.MainCharacterData, *skill) < 1) continue;
        CastPassive(*character, items::SkillConfigId(data.groupId, data.subId, skill->skillId).ParseConfigId());
    }
    // Collected before CastEquipmentPassives runs, so modifiers that weapon or ancient passives
    // bring are not among them.
    for (auto& modifier : character->GetListModifiers())
        entity->GetComponent<ModifierCacheComponent>()->AddPassive(modifier);
}

void AddWeaponPassiveIcons(const Ref<Entity>& entity, const MainCharacterData& hero) {
    auto weapon = items::EquipmentTools::GetEquipmentEquippedInSlot(hero, items::EquipmentType::WEAPON);
    if (!weapon) return;
    for (auto& passive : weapon->configId->passiveSkills) {
        constexpr auto unknown = items::WeaponPassiveSkillName(-1);
        // Two lookups tell two cases apart: a name that is no weapon passive is passed over
        // silently, while a known passive without an icon is logged.
        if (ToEnum(passive.name, unknown) == unknown) continue;
        auto icon = ToEnum(passive.name, ModifierVisualType::Invalid);
        if (icon != ModifierVisualType::Invalid) AddStatusIcon(entity, icon);
        else LogWarning("The weapon passive {} has no icon", passive.name);
    }
}

void CastEquipmentPassives(battle::Character& character, config::HeroData& data) {
    for (auto& passive : data.ShowPassiveSkillsFromWeapons()) {
        auto name = ToEnum<items::WeaponPassiveSkillName>(passive.name);
        if (name == items::WeaponPassiveSkillName::DeadlyHeal) continue;
        // The number of the enum value serves as the skill's id, so renumbering
        // WeaponPassiveSkillName would change which skills are cast.
        CastPassive(character, items::SkillConfigId(data.groupId, data.subId, int(name)).ParseConfigId());
    }
    for (auto& ancient : data.GetAncientSkills())
        if (!ancient.IsActiveSkill()) CastPassive(character, items::AncientSkillConfigId(ancient.id).ParseConfigId());
}

}

Ref<config::HeroData> HeroDataOf(const MainCharacterData& hero) {
    using player_data::UserDataUtils;
    return UserDataUtils::GenerateHeroDataWithEquipment(hero, UserDataUtils::GetCharacterLevel(hero));
}

// Creates the model at once but no entity, so DressHero can work on the instance before an entity
// is made from it. The given position need not lie on the ground, since it is clamped.
Ref<MainCharacterTemplateArgs> HeroTemplateArgs(const Ref<MainCharacterData>& hero, const Ref<GameObject>& prefab,
                                                const Vector3& position) {
    auto data = HeroDataOf(*hero);
    auto model = MainCharacterTemplate::CreateModelFromTemplate(prefab);
    auto args =
        Make<MainCharacterTemplateArgs>(data, StatsWithPassives(*hero, *data),
                                        BattleUtils::ClampPositionToGround(position), model, hero, HpBarType::MEDIUM);
    args->name = hero->displayName;
    return args;
}

void DressHero(const MainCharacterTemplateArgs& args) {
    // An arcane form keeps the looks of its prefab.
    if (IsArcaneForm(*args.heroData)) return;
    auto& hero = *args.MainCharacterData;
    auto looks = RunningMode()->EquippedEquipmentVisualInfo();
    auto& visuals = *config::GetConfig<config::EquipmentVisualConfig>();
    Wearer wearer{hero.groupId, hero.subId, args.instance};
    items::CharacterVisualInfo item, cosmetic, wing;

    // The variables item and cosmetic are reused for armour, helmet and weapon, so each Replace
    // call must come before the next getter writes to them. The armour's result is kept for the
    // dash shadow.
    looks->GetChestArmorInfo(hero, item, cosmetic);
    auto armor = ReplaceCharacterChestArmor(wearer, item, cosmetic, visuals);
    looks->GetHelmetInfo(hero, item, cosmetic);
    ReplaceCharacterHelmet(wearer, item, cosmetic, visuals);
    looks->GetWeaponInfo(hero, item, cosmetic);
    ReplaceCharacterWeapon(wearer, item, cosmetic, visuals);
    looks->GetWingInfo(hero, wing);
    if (wing.available)
        AddWingToCharacterModelAction(visuals).Act(wearer.model, hero.groupId, hero.subId, wing.visualId, wing.Rarity,
                                                   {}, true);
    // An error in the shadow is logged and does not stop the hero from entering.
    Guard(LogLevel::Error, [&] { AdjustDashShadow(armor.source, wearer); });
}

void CastHeroPassives(const Ref<Entity>& hero) {
    // The arguments are read back from the entity, so the passives can be cast again for a hero
    // who rises without the caller having kept anything.
    auto args = Cast<MainCharacterTemplateArgs>(hero->GetComponent<CacheTemplateArgsComponent>()->args);
    CastPassivesOfLevel(hero, *args);
    AddWeaponPassiveIcons(hero, *args->MainCharacterData);
    CastEquipmentPassives(*hero->GetComponent<SkillComponent>()->character, *Cast<config::HeroData>(args->heroData));
}

void AddStatusIcon(const Ref<Entity>& fighter, ModifierVisualType type) {
    auto icons = fighter->GetComponent<ModifierCacheComponent>();
    icons->AddSpecialModifierVisualInfo(Make<SpecialModifierVisualInfo>(type));
}

// ---- A monster

namespace {

Ref<Entity> CreateByType(const std::string& type, const Ref<BaseHeroTemplateArgs>& args) {
    auto templates = DungeonService::GetEntry<EntityTemplateManager>(DungeonBlackBoardName::ENTITY_TEMPLATE);
    // A type not named in this function becomes a normal mob: "miniboss_3" gives a mini boss, but
    // "miniboss_5" would give a normal mob.
    if (type == "miniboss" || type == "miniboss_2" || type == "miniboss_3" || type == "miniboss_4")
        return templates->CreateMiniBoss(args);
    if (type == "mob_static") return templates->CreateMobStatic(args);
    if (type != "boss") return templates->CreateNormalMob(args);
    // Replaces the SMALL bar set by SpawnMonster, and must precede CreateBoss, which receives
    // these arguments.
    args->HpBarType = HpBarType::NONE;
    return templates->CreateBoss(args);
}

void CastPassiveSkills(const Ref<Entity>& monster, const config::MonsterData& data) {
    auto& character = monster->GetComponent<SkillComponent>()->character;
    for (auto& id : config::GetConfig<config::MonsterConfig>()->ListAllSkillsBy(data.groupId, data.subId, false))
        if (character->IsSkillCastable(id)) character->CastSkill(id);  // not once the hero has fallen
}

}

Ref<Entity> SpawnMonster(const MobSpawnInfo& info, const Ref<GameObject>& prefab) {
    auto& data = info.monsterData;
    // Both kinds of stats must be present here; SpawnMonsterCmd checks them before it loads. A
    // monster without the clamp flag keeps the height it was requested at.
    bool stands = data->GetHeroBasicStats()->clampPositionToGround;
    Vector3 position = stands ? BattleUtils::ClampPositionToGround(info.position) : info.position;
    auto model = BaseMonsterTemplate::CreateModelFromTemplate(prefab);
    auto args = Make<BaseHeroTemplateArgs>(data, data->GetTotalStats(), position, model, HpBarType::SMALL,
                                           info.ticketId, info.spawnSource);
    auto monster = CreateByType(data->GetHeroLevelStats()->type, args);
    CastPassiveSkills(monster, *data);
    return monster;
}

// ---- Death

void InterruptTheDead(const Ref<Entity>& dead) {
    auto& character = dead->GetComponent<SkillComponent>()->character;
    character->InterruptOngoingSkills();
    character->InterruptOngoingModifiers();
}

void TellOthersOfDeath(const Ref<Entity>& dead) {
    // Held by value, so the dead fighter's character lives through the calls even if a reaction
    // drops his entity.
    auto character = dead->GetComponent<SkillComponent>()->character;
    auto& entities = dead->entityWorld->entityManager->ActiveEntities;
    // Goes over slots, not over a list of fighters: empty ones are skipped, as are the dead
    // himself and entities without skills. Capacity is read anew on each pass, and other keeps its
    // entity alive during the call.
    for (int id = 0; id < entities.Capacity(); ++id) {
        Ref<Entity> other = entities[id];
        auto skills = other && other != dead ? other->GetComponent<SkillComponent>() : nullptr;
        if (skills && skills->character) skills->character->OnCharacterDeath(character);
    }
}

}
