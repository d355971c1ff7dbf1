/*
 * Sets up a battle in an empty scene and lets tests drive it. Begin puts camera, edges, world,
 * spawner and asset pools into DungeonService, and then creates the hero from them; later steps
 * look up what earlier ones have entered, so their order matters. Input goes through
 * UniversalInputSystem, and the questions about fighters are answered from their components. The
 * world moves with the game loop's simulated time or by calls to Step. When the scene goes,
 * OnDestroy resets the shared settings and clears the entries.
 */
#include "tests/runner/battle.h"
#include "engine/render/battle_camera.h"
#include "engine/scene/loop.h"
#include "engine/scene/physics.h"
#include "engine/scene/scenes.h"
#include "engine/scene/stillness.h"
#include "game/app/chance.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/system.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/battle_field.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/board/game_object_spawner.h"
#include "game/battle/board/item_cooldowns.h"
#include "game/battle/board/monster_pool.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/input/input_mapping.h"
#include "game/battle/input/input_system.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/fighter/entity_environment.h"
#include "game/battle/states/hero_state_machine.h"
#include "game/battle/states/state_machine_component.h"
#include "game/battle/status/character_events.h"
#include "game/config/items/pet_tables.h"
#include "game/config/monster_config.h"
#include "game/config/stat_builders.h"
#include "game/devtools/hit_boxes.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/modes/adventure_mode.h"
#include "game/dungeon/modes/adventure_monsters.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/setup/battle_assets.h"
#include "game/dungeon/setup/setup_steps.h"
#include "game/dungeon/setup/spawning.h"
#include "game/fighters/templates/hero_loadout.h"
#include "game/fighters/templates/summon_pet.h"
#include "game/fighters/templates/template_manager.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/user_data_utils.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {

using namespace battle;
using player_data::CurrentHero;
using player_data::MainCharacterData;
using player_data::UserDataUtils;
using Name = DungeonBlackBoardName;

static Registered<Battle> registered;

namespace {

constexpr int dashBufferFrames = 9;
constexpr float stageLength = 45;

// Waits only if the session is lacking or its start has not begun, so a second battle goes ahead
// at once.
void WaitForAccount() {
    auto& session = app::Session();
    if (!session || !session->hasStartInit) WaitForTitle();
}

// Ends the run with the path in the message, so that callers need not check for a missing asset.
Ref<GameObject> Stored(const std::string& path) {
    auto stored = Assets::Load<GameObject>(path);
    if (!stored) Fail("there is no " + path);
    return stored;
}

Ref<GameObject> TemplateOf(const config::MonsterId& id) { return Stored(GetCharacterPrefabPath(id.GroupId, id.SubId)); }

Ref<GameObject> TemplateOf(const MainCharacterData& hero) {
    return Stored(GetCharacterPrefabPath(hero.groupId, hero.subId));
}

Ref<app::GameLoop> GameLoop() { return app::Service::Get<app::DefaultSystem>()->GetSubSystem<app::GameLoop>(); }

// Steps are cut from the engine's clock, and flights and cooldowns read it.
void RestartClockAndDice(int seed) {
    // Repeatable battles all start at this same moment, so that steps cut from the clock fall
    // alike each time.
    constexpr double firstMoment = 600;
    Time::scale = 1;
    GameLoop()->Scale(0);
    Loop::SetScaledTime(firstMoment);
    GameLoop()->Scale(1);
    // Both loose generators get the plan's seed; the battle's own is seeded in Begin, whether the
    // plan is repeatable or not.
    gameRandom.Seed(seed);
    app::RandomEx::Entity.Seed(seed);
}

// Serves the tests through Spawn and summoning skills through the override. Both draw on one
// ticket counter, so the monsters of a battle are numbered from 1 without repeats.
class Spawner : public GameObjectSpawner {
public:
    explicit Spawner(config::ScenarioDifficulty difficulty) : difficulty(difficulty) {}

    Ref<Entity> Spawn(const std::string& monsterId, Vector2 place, SpawnSource source) {
        config::MonsterId id(monsterId);
        auto data = dungeon::CampaignMonsterData(id.GroupId, id.SubId, id.Level, difficulty);
        // Data without stats for its level is taken to mean that the id names no monster.
        if (!data->GetHeroLevelStats()) Fail("there is no monster " + monsterId);
        return dungeon::SpawnMonster({place, id.GroupId, id.SubId, id.Level, ++tickets, source, data}, TemplateOf(id));
    }

    Ref<GameObject> SpawnMonster(const std::string& id, float x, float y, SpawnSource source,
                                 Callback<Ref<GameObject>, int> onSpawnSuccess) override {
        auto monster = Spawn(id, {x, y}, source);
        // The counter still holds the ticket that Spawn has just given to this monster.
        onSpawnSuccess(ModelOf(monster), tickets);
        return ModelOf(monster);
    }

private:
    const config::ScenarioDifficulty difficulty;
    int tickets = 0;
};
// Battle::Spawn finds the plain spawner under this name, since the entry for skills holds it
// wrapped in a DefaultMonsterSpawner.
constexpr std::string_view spawnerEntry = "spawner";

// The hero only falls and lies there: in the game it is the dungeon that decides what becomes of him.
void OnDeath(const Ref<Entity>& dead) {
    dungeon::InterruptTheDead(dead);
    // One who is neither an enemy nor the main character is interrupted and nothing more.
    if (dead->Group() == BattleUtils::ENEMY_GROUP) dungeon::TellOthersOfDeath(dead);
    if (dead == DungeonService::MainCharacter()) dead->GetComponent<CharacterEventComponent>()->NotifyDeath();
}

// With those that they summon, each once.
std::vector<Ref<GameObject>> MonsterTemplates(std::vector<std::string> ids) {
    std::vector<Ref<GameObject>> all;
    // The loop goes by index because ids grows while it runs, which would invalidate iterators.
    // The list is a copy, so the plan keeps its own.
    for (std::size_t i = 0; i < ids.size(); ++i) {
        auto prefab = TemplateOf(config::MonsterId(ids[i]));
        // Level is no part of the path, so "1001_1_1" and "1001_1_3" share a template. Skipping
        // known ones also ends the search when monsters summon each other.
        if (std::ranges::count(all, prefab) > 0) continue;
        all.push_back(prefab);
        std::ranges::copy(dungeon::FindMinionsOfSpawnerSkill(prefab), std::back_inserter(ids));
    }
    return all;
}

std::vector<Ref<GameObject>> WeaponPassivesOf(const MainCharacterData& hero) {
    std::vector<Ref<GameObject>> all;
    auto data = dungeon::HeroDataOf(hero);
    for (auto& path : dungeon::WeaponPassivePaths(*data)) all.push_back(Stored(path));
    return all;
}

std::vector<Ref<GameObject>> AncientSkillsOf(const MainCharacterData& hero) {
    std::vector<Ref<GameObject>> all;
    auto data = dungeon::HeroDataOf(hero);
    for (auto& ancient : data->GetAncientSkills()) all.push_back(Stored(AncientSkillPath(ancient.id, ancient.level)));
    return all;
}

// The hero and his allies are both made from these arguments, so passives, ancient skills and
// dress are settled here for either.
Ref<MainCharacterTemplateArgs> ArgsOf(const Ref<MainCharacterData>& hero, float x, bool dressed) {
    auto args = dungeon::HeroTemplateArgs(hero, TemplateOf(*hero), {x, 0, 0});
    args->weaponPassiveSkillTemplates = WeaponPassivesOf(*hero);
    args->ancientSkillTemplates = AncientSkillsOf(*hero);
    if (dressed) dungeon::DressHero(*args);
    return args;
}

Ref<EntityTemplateManager> Templates() {
    return DungeonService::GetEntry<EntityTemplateManager>(Name::ENTITY_TEMPLATE);
}

// Actions without a parameter type of their own carry just the fighter's id. JOYSTICK_MOVE is not
// built here, since it needs a direction; OnFrame sends it.
Ref<AbsInputParameter> ParameterOf(ActionType action, int id) {
    if (action == ActionType::JUMP) return Make<JumpParameter>(id);
    if (action == ActionType::DASH) return Make<DashParameter>(id, dashBufferFrames);
    if (action == ActionType::JOYSTICK_END) return Make<JoyStickMoveEndParameter>(id);
    return Make<EmptyParameter>(id);
}

}

// ---- Setting up

Ref<Battle> Battle::Begin(const BattlePlan& plan) {
    WaitForAccount();
    Assets::Put("Scenes/Battlefield", ".template.json", R"({"children": []})");
    Scenes::Load("Battlefield");
    // The scene before must be gone before BuildPlace: its battle clears DungeonService in
    // OnDestroy, which would wipe the entries of this one.
    Frame();
    // After the loading and its frame, so that neither can move the clock or draw from the
    // generators once they are set.
    if (plan.repeatable) RestartClockAndDice(plan.seed);

    auto battle = GameObject::New("Battle")->Add<Battle>();
    battle->plan = plan;
    // Filled in the battle's own copy of the plan, which the steps below read; the caller's plan
    // stays as it was.
    if (!plan.hero) battle->plan.hero = CurrentHero();
    app::Session()->SetBattleModeLogic(Make<dungeon::AdventureModeLogic>(nullptr, battle->plan.hero));
    dungeon::PublishRunManagers(Make<DungeonSignalManager>());
    battle->BuildPlace();
    battle->BuildWorld();
    battle->LoadFighters();
    Make<dungeon::InitBattleCameraCmd>()->Execute();
    BattleUtils::InitRandomSeed(plan.seed);
    BattleUtils::BeginBattle();
    // Shared by the whole run, not kept per battle, so OnDestroy turns it back on.
    isMotionSeen = plan.isSeen;
    battle->SpawnHero();
    battle->Run();
    return battle;
}

Ref<Battle> Battle::Current() {
    auto battle = Scenes::First<Battle>();
    if (!battle) Fail("no battle has begun");
    return battle;
}

// Makes a hero apart from the account, with an empty bag and nothing equipped but the given active
// skills. He can stand in a plan or join as an ally.
Ref<MainCharacterData> Battle::NewHero(int groupId, int level, std::vector<int> activeSkills) {
    WaitForAccount();
    auto record = Make<MainCharacterData>();
    record->groupId = groupId;
    record->subId = 1;
    record->inventoryData = Make<items::InventoryData>();
    record->_characterEquippedEquipmentData = Make<items::CharacterEquippedEquipmentData>();
    record->petEquippedData = Make<items::PetEquippedData>();
    // The level is set by way of experience: he gets the amount needed to reach it.
    record->SetExp(UserDataUtils::GetExpNeedToUpToLevel(groupId, 1, level));
    record->pvePresetData->skillEquippedData->listActiveSkillEquipped = std::move(activeSkills);
    return record;
}

void Battle::BuildPlace() {
    std::string folder = "MapConfig/" + plan.map;
    auto cache = DungeonService::ConfigCache();
    cache->mainCamera = Copy(Stored("MapConfig/Camera/Default"));
    // Without terrain there is no visual to load, and BuildWorld then adds no hit boxes either.
    if (!plan.terrain.empty()) cache->dungeonVisual = Copy(Stored(folder + "/Terrain/" + plan.terrain));
    auto edges = Copy(Stored(fmt::format("{}/TerrainCollider/Stages{}", folder, plan.stages)));
    cache->dungeonColliderConfig = edges->Get<MapColliderBoundariesConfig>();
    cache->dungeonCameraConfig = Stored(fmt::format("{}/StageCamera/Stages{}", folder, plan.stages));
    // Three stages move the right limit by 45 * 2 = 90, and a single one leaves it alone. The
    // camera is a copy; shifting the stored template would carry the change into the next battle.
    cache->mainCamera->Get<BattleCamera>()->right.position += stageLength * float(plan.stages - 1);
}

void Battle::BuildWorld() {
    world = Make<EntityWorld>();
    auto spawner = Make<Spawner>(plan.difficulty);
    // The entries are set before the commands below run, so that these can already look them up.
    DungeonService::SetEntry(Name::ENTITY_WORLD, world);
    DungeonService::SetEntry(Name::SKILL_MONSTER_SPAWNER, Make<DefaultMonsterSpawner>(spawner));
    DungeonService::SetEntry(spawnerEntry, spawner);
    Make<dungeon::InitEntityTemplateCmd>()->Execute();
    AddBattleSystems(world, BattleMode::Adventure);
    // Errors that the monsters' AI system drops would otherwise pass without a trace in the log.
    world->systemManager->GetSystem<NewMonsterAISystem>()->onDroppedError.Add(
        [](const std::string& text) { LogError("in a mind: {}", text); });
    Make<InitBattleGizmoDrawCmd>()->Execute();
    if (!plan.terrain.empty()) gameObject->Add<devtools::HitBoxes>();
    DamageCalculationSystem::ListenToEntityDeath(OnDeath);
}

// Without a hero entity this only serves to ask which pet is equipped, as LoadFighters does;
// SpawnHero passes the entity in and executes it.
static SummonPet PetOf(const Ref<MainCharacterData>& record, const Ref<Entity>& hero = {}) {
    return {items::PetUtilities::GetCurrentPetEquipped(*record), record, BattleUtils::ALLIANCE_GROUP, hero};
}

// Collects the prefabs that may carry skills, reads the skill paths out of them and fills the
// pools before anyone fights. A monster that is not in the plan, nor summoned by one that is, is
// not in these pools.
void Battle::LoadFighters() {
    auto monsters = MonsterTemplates(plan.monsters);
    auto holders = WeaponPassivesOf(*plan.hero);
    std::ranges::copy(AncientSkillsOf(*plan.hero), std::back_inserter(holders));
    holders.push_back(TemplateOf(*plan.hero));
    // The arcane form has a prefab of its own, with skills that the hero's prefab need not list,
    // so it joins the search when its skill is equipped.
    auto& equipped = plan.hero->pvePresetData->skillEquippedData->listActiveSkillEquipped;
    if (plan.hero->groupId == config::arcaneFormGroup && std::ranges::count(equipped, config::arcaneFormSkill))
        holders.push_back(Stored(GetCharacterPrefabPath(config::arcaneFormGroup, config::arcaneFormSubId)));
    // The info is null when there is no pet to load.
    if (auto* pet = PetOf(plan.hero).GetPetInfo()) holders.push_back(Stored(pet->GetPath()));
    std::ranges::copy(monsters, std::back_inserter(holders));
    std::vector<std::string> paths;
    for (auto& holder : holders) std::ranges::copy(dungeon::SkillPathInPrefab(holder), std::back_inserter(paths));

    for (auto& path : paths) Stored(path);  // what is at hand answers at once, so no frame passes
    auto skillAssets = Make<PreloadPool>(nullptr, paths);
    skillAssets->Preload();
    DungeonService::SetEntry(Name::SKILL_PREFAB_POOL, skillAssets);
    // This pool takes the monster templates alone, while the skill search above also covered hero,
    // pet and passives.
    auto models = Make<MonsterPool>(monsters);
    models->Warmup();
    DungeonService::SetEntry(Name::MONSTER_PREFAB_POOL, models);
    // Built from the loaded skills, so it has to follow Preload.
    DungeonService::SetEntry(Name::VFX_POOL, dungeon::BuildEffectPool(*skillAssets));
}

void Battle::SpawnHero() {
    auto args = ArgsOf(plan.hero, plan.heroX, plan.dressed);
    // Taken from the same arguments that create him, so the run's maximum agrees with his
    // abilities.
    dungeon::RunData()->SetMaxHp(float(args->abilities->FinalHp()));
    hero = Templates()->CreateMainCharacter(args);
    dungeon::CastHeroPassives(hero);
    DungeonService::SetEntry(Name::MAIN_CHARACTER, hero);
    DungeonService::GetEntry<InputMappingDataManager>(Name::INPUT_MAPPING_DATA)->SetMain(hero);
    auto camera = CameraComponent::OfBattle();
    camera->SetTarget(ModelOf(hero), CameraAccessLevel::AI);
    // Brings the camera to him now, so that the battle doesn't open on another part of the map.
    camera->Controller()->MoveToTargets();
    // The pet comes last because it needs the hero's entity.
    PetOf(plan.hero, hero).Execute();
}

// The systems are switched on only once hero and pet have been set up. With runsByItself off no
// clock is made, and the world stands still until Step is called.
void Battle::Run() {
    EnableBattleSystems(world, true);
    if (!plan.runsByItself) return;
    clock = Make<DungeonFrameTimeSubscribe>();
    clock->SubscribeUpdate(world);
    GameLoop()->RegisterSimTimeObserver(clock);
}

void Battle::OnDestroy() {
    if (clock) clock->UnSubscribeUpdate();
    clock = nullptr;
    // Scale and motion belong to the whole process and would otherwise leak into whatever runs
    // next.
    Time::scale = 1;
    isMotionSeen = true;
    DungeonService::Clear();
}

// ---- Playing

Ref<Entity> Battle::Spawn(const std::string& monsterId, Vector2 place) {
    return DungeonService::GetEntry<Spawner>(spawnerEntry)->Spawn(monsterId, place, SpawnSource::Dungeon_System);
}

Ref<Entity> Battle::SpawnAlly(const Ref<MainCharacterData>& record, float x) {
    return Templates()->CreateRaidCompanion(ArgsOf(record, x, plan.dressed));
}

// Advances by the fixed step, whatever time has really passed. A held stick is not pushed again
// here, as that is the work of OnFrame.
void Battle::Step(int steps) {
    for (int i = 0; i < steps; ++i) world->Update(Time::step);
}

void Battle::Press(ActionType action, const Ref<Entity>& fighter) {
    // If no fighter is given and the hero is not there yet, the press is dropped.
    if (auto& who = fighter ? fighter : hero)
        world->systemManager->GetSystem<UniversalInputSystem>()->CallBack(action, ParameterOf(action, who->Id));
}

void Battle::Release(ActionType action, const Ref<Entity>& fighter) { Press(ReleaseOf(action), fighter); }

void Battle::Steer(float direction) {
    // Stored first, since OnFrame reads it. Calling that directly makes the first push arrive now
    // instead of with the next frame, while 0 sends a single end of the movement.
    stick = direction;
    if (stick == 0) Press(ActionType::JOYSTICK_END);
    else OnFrame();
}

// Repeats the push on every frame for as long as the stick is held.
void Battle::OnFrame() {
    if (stick == 0 || !hero) return;
    auto push = Make<JoyStickMoveParameter>(hero->Id, Vector2(stick, 0));
    world->systemManager->GetSystem<UniversalInputSystem>()->CallBack(ActionType::JOYSTICK_MOVE, push);
}

void Battle::SetMind(const Ref<Entity>& fighter, bool on) {
    fighter->GetComponent<NewMonsterAIComponent>()->SetEnable(on);
}

std::string Battle::StateOf(const Ref<Entity>& fighter) {
    // An empty reference and an entity that has lost its state machine both count as gone.
    auto machine = fighter ? fighter->GetComponent<CharacterStateMachineComponent>() : nullptr;
    return machine ? machine->HeroStateMachine->GetCurrentStateName() : "Gone";
}

// Half of the maximum gives 0.5; a fighter who has gone gives 0, just like one without health
// left.
float Battle::HealthOf(const Ref<Entity>& fighter) {
    auto health = fighter ? fighter->GetComponent<HealthComponent>() : nullptr;
    return health ? health->CurHealth() / health->MaxHealth() : 0;
}

// Unlike the two above, this needs a fighter who is still in the world.
Vector3 Battle::PlaceOf(const Ref<Entity>& fighter) {
    return fighter->GetComponent<CharacterMediatorComponent>()->Position();
}

void Battle::MakeUndying(const Ref<Entity>& fighter) {
    auto health = fighter->GetComponent<HealthComponent>();
    health->originalMaxHealth = 4'000'000;
    // Raising the maximum doesn't fill him up, so the current health is set as well, from
    // MaxHealth as it stands after the change.
    health->SetCurHealth(health->MaxHealth());
}

std::vector<Ref<Entity>> Battle::Fighters() const {
    std::vector<Ref<Entity>> all;
    auto& entities = world->entityManager->ActiveEntities;
    // Walks the slots in order of id and passes over the empty ones; entities without a state
    // machine are not fighters.
    for (int id = 0; id < entities.Capacity(); ++id)
        if (entities[id] && entities[id]->HasComponent<CharacterStateMachineComponent>()) all.push_back(entities[id]);
    return all;
}

}
