#include "game/dungeon/setup/spawning.h"
#include "game/battle/battle_utils.h"
#include "game/battle/effects/afterimages.h"
#include "game/battle/templates/hero_templates.h"
#include "game/battle/templates/monster_templates.h"
#include "game/battle/templates/template_manager.h"
#include "game/battle/world/entity_world.h"
#include "game/config/monster_config.h"
#include "game/config/stat_builders.h"
#include "game/dungeon/dungeon_service.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/items/weapon_passives.h"
#include "game/skills/fighter/equipped_skills.h"
#include "game/skills/fighter/skill_component.h"

namespace dungeon {
using battle::BattleUtils;
using battle::Entity;
using skills::SkillComponent;

// ---- A hero

Ref<battle::MainCharacterTemplateArgs> HeroTemplateArgs(const Ref<player_data::MainCharacterData>& hero,
                                                        const Ref<GameObject>& prefab, const Vector3& position) {
    using player_data::UserDataUtils;
    auto data = UserDataUtils::GenerateHeroDataWithEquipment(*hero, UserDataUtils::GetCharacterLevel(*hero));
    // TODO(heroes): what his passives add to soul, experience and drops; casting the others
    auto model = battle::MainCharacterTemplate::CreateModelFromTemplate(prefab);
    if (auto shadow = model->Get<battle::DashShadow>()) shadow->Prepare();
    auto args = Make<battle::MainCharacterTemplateArgs>(data, data->GetTotalStats(),
                                                        BattleUtils::ClampPositionToGround(position), model, hero,
                                                        battle::HpBarType::MEDIUM);
    args->name = hero->displayName;
    return args;
}

void CastWeaponPassiveSkills(const Ref<Entity>& hero) {
    auto data = Cast<config::HeroData>(hero->GetComponent<battle::CacheTemplateArgsComponent>()->args->heroData);
    for (auto& passive : data->ShowPassiveSkillsFromWeapons()) {
        auto name = ToEnum<items::WeaponPassiveSkillName>(passive.name);
        if (name == items::WeaponPassiveSkillName::DeadlyHeal) continue;
        items::SkillConfigId id(data->groupId, data->subId, int(name));
        hero->GetComponent<SkillComponent>()->character->CastSkill(id.ParseConfigId());
    }
}

// ---- A monster

namespace {

Ref<Entity> CreateByType(const std::string& type, const Ref<battle::BaseHeroTemplateArgs>& args) {
    auto templates = DungeonService::GetEntry<battle::EntityTemplateManager>(DungeonBlackBoardName::ENTITY_TEMPLATE);
    if (type == "miniboss" || type == "miniboss_2" || type == "miniboss_3" || type == "miniboss_4")
        return templates->CreateMiniBoss(args);
    if (type == "mob_static") return templates->CreateMobStatic(args);
    if (type != "boss") return templates->CreateNormalMob(args);
    args->HpBarType = battle::HpBarType::NONE;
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
    bool stands = data->GetHeroBasicStats()->clampPositionToGround;
    Vector3 position = stands ? BattleUtils::ClampPositionToGround(info.position) : info.position;
    auto model = battle::BaseMonsterTemplate::CreateModelFromTemplate(prefab);
    auto args = Make<battle::BaseHeroTemplateArgs>(data, data->GetTotalStats(), position, model,
                                                   battle::HpBarType::SMALL, info.ticketId, info.spawnSource);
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
    auto character = dead->GetComponent<SkillComponent>()->character;
    auto& entities = dead->entityWorld->entityManager->ActiveEntities;
    for (int id = 0; id < entities.Capacity(); ++id) {
        Ref<Entity> other = entities[id];
        auto skills = other && other != dead ? other->GetComponent<SkillComponent>() : nullptr;
        if (skills && skills->character) skills->character->OnCharacterDeath(character);
    }
}

}
