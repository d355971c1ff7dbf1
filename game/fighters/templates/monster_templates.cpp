/*
 * Builds the monsters of a dungeon, from the common mob to the boss, and the pets that fight
 * beside a hero. A model comes from the pool or is copied, then GetHeroStateMachine joins the
 * skills found on it with those that the config table lists, and OnBuild and Final add the mind,
 * movement settings and extra components. Subclasses change the outcome through virtual methods
 * for the skill table, cooldowns, tag and indicator. Pets use the same path, with their own table
 * translated into the form that it expects.
 */
#include "game/fighters/templates/monster_templates.h"
#include "engine/scene/physics.h"
#include "game/app/coroutiner.h"
#include "game/battle/ai/ai_buffs.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/ai/ai_tools.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/monster_marks.h"
#include "game/battle/board/monster_pool.h"
#include "game/battle/crowd/monster_indicator.h"
#include "game/battle/crowd/place_in_crowd.h"
#include "game/battle/effects/foot_dust.h"
#include "game/battle/crowd/wind_up_outline.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/fading_fallen.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/core/environment.h"
#include "game/battle/skills/factory/skill_factory.h"
#include "game/battle/skills/fighter/model_renderers.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/states/hero_state_machine.h"
#include "game/config/items/pet_tables.h"
#include "game/config/monster_config.h"
#include "game/config/stat_builders.h"
#include "game/fighters/templates/skill_setup.h"

namespace battle {

// The pool serves only templates that carry a MonsterModelItem, and only if the battle has a pool;
// otherwise the model is a plain copy.
static Ref<GameObject> ObtainModel(const Ref<GameObject>& modelTemplate) {
    auto pool = DungeonService::GetEntry<MonsterPool>(DungeonBlackBoardName::MONSTER_PREFAB_POOL);
    if (!pool || !modelTemplate->Get<MonsterModelItem>()) return Copy(modelTemplate);
    auto model = pool->Obtain(modelTemplate);
    // Clears the undo action, so that none left on the item carries over to this fighter.
    model->Get<MonsterModelItem>()->SetUndoAction({});
    return model;
}

Ref<GameObject> BaseMonsterTemplate::CreateModelFromTemplate(const Ref<GameObject>& modelTemplate) {
    auto model = ObtainModel(modelTemplate);
    auto skeletal = model->GetBelow<SkeletalPlayer>();
    auto cached = model->GetBelow<CacheSkeledataAssets>();
    // The clips are replaced only when the model has both a skeletal player and a cached asset; a
    // keyframe model passes through unchanged.
    if (skeletal && cached) skeletal->clips = cached->SkeletonDataAsset;
    return model;
}

Ref<NewMonsterAIComponent> BaseMonsterTemplate::GetNewMonsterAiComponent(const Ref<Entity>& entity,
                                                                         const std::string& mobType) {
    auto actions = AITools::GetActionConfigs(mobType);
    auto advance = AIEditorTools::Get()->GetAdvanceConfig(mobType);
    return Make<NewMonsterAIComponent>(entity, actions, advance, mobType);
}

std::string BaseMonsterTemplate::GetGroup() const { return BattleUtils::ENEMY_GROUP; }

Ref<config::AbsHeroConfig> BaseMonsterTemplate::GetFactoryMonsterConfig() const {
    return config::GetConfig<config::MonsterConfig>();
}

// The model must have an active skill list, though it may be empty, while passive skills may be
// missing altogether. Active ones come first, so a search by id finds them before a passive one
// with the same id.
static SkillConfigs SkillsOfMonster(const Ref<GameObject>& model) {
    SkillConfigs all = model->Get<ActiveSkillEventFrameConfig>()->skillConfigs;
    std::ranges::copy(PassiveSkillsOn(model), std::back_inserter(all));
    return all;
}

// The common setup gets its own copy of the skill list, as the loop below still searches this one.
// The monster's table and spawner are added before the factory takes the setup over.
Ref<HeroStateMachine> BaseMonsterTemplate::GetHeroStateMachine(const Ref<Entity>& entity, FighterParts fighter) {
    auto table = GetFactoryMonsterConfig();
    const SkillConfigs skillsOnModel = SkillsOfMonster(args->instance);
    auto setup = CommonFactorySetup(entity, fighter, skillsOnModel);
    setup.monsterConfig = table;
    setup.monsterSpawner = DungeonService::GetEntry<MonsterSpawner>(DungeonBlackBoardName::SKILL_MONSTER_SPAWNER);
    auto factory = Make<DefaultSkillFactory>(std::move(setup));
    auto character = CreateSkillCharacter(entity, fighter, factory, Make<MonsterRenderer>(args->instance));

    auto equipped = Make<EquippedSkills>();
    auto cooldowns = Make<CooldownsCollection>();
    // The table decides which skills the monster has, and the model only supplies their configs. A
    // skill that the model lacks is still equipped, with a null config. Passive skills go through
    // AddActive as well.
    for (auto& skillId : table->ListAllActiveAndPassiveSkills(args->heroData->groupId, args->heroData->subId)) {
        const auto config = std::ranges::find(skillsOnModel, skillId, &SkillConfig::skillStatsId);
        equipped->AddActive(
            EquippedSkill{.skillId = skillId, .skillConfig = config == skillsOnModel.end() ? nullptr : *config});
        // One cooldown object serves both sides: the casting requirement always gets it, and the
        // collection that the skill component shows gets it only if CountCooldown says so. For a
        // pet the two thus agree, and for other monsters the collection stays empty.
        auto cooldown = Make<TimeCooldown>(ShowSkillCooldown(skillId));
        if (CountCooldown()) cooldowns->AddCooldown(skillId, cooldown);
        // Being off cooldown isn't enough: the skill also asks that the main character be alive.
        std::vector<Ref<Condition>> conditions{Make<MainCharacterIsAliveCondition>()};
        character->AddSkillCastingRequirement(skillId, Make<SkillCastingRequirement>(cooldown, conditions));
    }
    entity->MakeComponent<SkillComponent>(entity, character, equipped, nullptr, cooldowns);
    // The state machine is made from these parts, so the character must be among them first.
    fighter.character = character;
    return Make<MonsterStateMachine>(fighter);
}

void BaseMonsterTemplate::OnBuild(const Ref<Entity>& entity) {
    // The level row's tag names the mind's table. Without the flag the monster gets no mind here,
    // but still its buff component.
    if (args->shouldAddAiComponent)
        entity->AddComponent<NewMonsterAIComponent>(
            GetNewMonsterAiComponent(entity, args->heroData->GetHeroLevelStats()->aiTag));
    entity->MakeComponent<AIBuffComponent>();
    auto movement = entity->GetComponent<MovementComponent>();
    movement->isApplyGravity = args->heroData->GetHeroBasicStats()->clampPositionToGround;
    // Both fields must start out equal, since the second holds the gravity setting to go back to.
    movement->cacheIsApplyGravity = movement->isApplyGravity;
    Face(entity, Direction::Left);
}

void BaseMonsterTemplate::OverrideSetupFromModel(const Ref<Entity>& entity) {
    float runSpeed = float(args->heroData->GetHeroLevelStats()->MoveSpeed);
    // A speed of 0 or less in the level row means no override, and the run data stays as it was.
    if (runSpeed > 0) entity->GetComponent<MovementComponent>()->runData = {runSpeed};
}

// ---- The monsters of a dungeon

void DungeonMonsterTemplate::OnBuild(const Ref<Entity>& entity) {
    BaseMonsterTemplate::OnBuild(entity);
    auto& data = *args->heroData;
    // The id is made of group, sub id and level, so the same monster at another level has another
    // id. The indicator gets the same string as the id component.
    std::string monsterId = config::MonsterId(data.groupId, data.subId, data.level).RawValue;
    entity->MakeComponent<MonsterNavigatorComponent>(true);
    entity->MakeComponent<SpawnedMonsterTicketComponent>(args->spawnedTicketId);
    entity->MakeComponent<MonsterIdEntityComponent>(monsterId);
    if (HasIndicator()) entity->MakeComponent<MonsterIndicatorComponent>(monsterId);
    ApplyIndividualMaterial(entity);
    // GetOrAdd spares a model that already has the outline a second one; Final in the subclasses
    // does likewise.
    args->instance->GetOrAdd<WindUpOutline>();
}

// The entity is taken by value, because the routine outlives the call that starts it. It may be
// gone after the two frames, hence the check before it is used.
static Routine FlashOnSpawn(Ref<Entity> entity) {
    co_yield NextFrame{};
    co_yield NextFrame{};
    if (!entity) co_return;
    if (auto caching = entity->GetComponent<CachingComponent>()) caching->SetHitFlash(FlashType::Spawn);
}

void NormalMonsterTemplate::Final(const Ref<Entity>& entity) {
    DungeonMonsterTemplate::Final(entity);
    args->instance->GetOrAdd<PlaceInCrowd>();
    args->instance->GetOrAdd<FootDust>()->isOneOfMany = true;
    // A monster whose basic stats keep the corpse must not fade away, so it doesn't get this
    // component.
    if (!args->heroData->GetHeroBasicStats()->keepCorpseWhenDie) args->instance->GetOrAdd<FadingFallen>();
    app::VORNCoroutiner::StartCoroutine(FlashOnSpawn(entity));
}

void MobStaticTemplate::Final(const Ref<Entity>& entity) {
    DungeonMonsterTemplate::Final(entity);
    if (auto collider = args->instance->Get<Collider>()) collider->SetEnabled(false);
}

void MasterTemplate::Final(const Ref<Entity>& entity) {
    DungeonMonsterTemplate::Final(entity);
    args->instance->GetOrAdd<MasterInCrowd>();
}

// Types other than the three named here share the first tag, the plain mini boss among them.
static const char* MiniBossTag(std::string_view type) {
    if (type == "miniboss_2") return BattleUtils::MINIBOSS_TAG_2;
    if (type == "miniboss_3") return BattleUtils::MINIBOSS_TAG_3;
    if (type == "miniboss_4") return BattleUtils::MINIBOSS_TAG_4;
    return BattleUtils::MINIBOSS_TAG_1;
}

std::string MiniBossTemplate::GetTag(const Ref<EntityWorld>& world) const {
    std::string tag = MiniBossTag(args->heroData->GetHeroLevelStats()->type);
    // A tag belongs to one entity at a time. If two monsters of type miniboss_3 are in the world,
    // the second gets an empty tag, and looking up the tag still finds the first.
    if (!world->tagManager->GetEntity(tag)) return tag;
    LogWarning("Tag '{}' is taken; mini boss {} goes without one", tag, args->instance->name);
    return {};
}

std::string BossTemplate::GetTag(const Ref<EntityWorld>&) const { return BattleUtils::BOSS_TAG; }

// ---- Pets

namespace {

// The skills of the pet table, in the form in which skill factories read those of monsters.
class PetConfigToFactoryMonsterConfig : public config::AbsHeroConfig {
public:
    explicit PetConfigToFactoryMonsterConfig(const config::PetConfig& pets) {
        for (auto& [key, row] : pets.skillStats) skillStats[key] = row;
        OnMapValue({});
    }
};

}

// Each call builds a new table from all pet rows, so a caller should keep the result, as
// GetHeroStateMachine does.
Ref<config::AbsHeroConfig> PetTemplate::GetFactoryMonsterConfig() const {
    return Make<PetConfigToFactoryMonsterConfig>(*config::GetConfig<config::PetConfig>());
}

float PetTemplate::ShowSkillCooldown(const std::string& skillId) const {
    // The seconds come from the pet's row, where other monsters have a fixed 1. An id without a
    // row is logged and gets 0.
    if (auto* row = config::GetConfig<config::PetConfig>()->skillStats.Find(skillId)) return float((*row)->cooldown);
    LogError("PetTemplate: Cannot find SkillState for skill of id: {}", skillId);
    return 0;
}

// Each skill row of this pet gives a priority, stored under the full id built from group, sub id
// and skill number. A pet without rows gets an input without priorities.
Ref<CharacterInput> PetTemplate::GetCharacterInput() const {
    auto input = Make<PrioritizedCharacterInput>();
    auto& pet = *args->heroData;
    for (auto& row : config::GetConfig<config::PetConfig>()->GetAllSkillStats(pet.groupId, pet.subId))
        input->AddPriority(items::SkillConfigId(pet.groupId, pet.subId, row->skillId).ParseConfigId(), row->priority);
    return input;
}

void PetTemplate::OnBuild(const Ref<Entity>& entity) {
    BaseMonsterTemplate::OnBuild(entity);
    // The layer and the unbeatable health are the same as for the ghost of a fallen hero.
    entity->GetComponent<CharacterMediatorComponent>()->SetLayerMask(Layer::Corpse);
    entity->GetComponent<HealthComponent>()->SetBeatable(false);
}

}
