/*
 * Builds a small battle without loading a stage. The constructor seeds the random draws, begins
 * the battle and puts the shared managers on the DungeonService board, where battle code looks
 * them up by name. Dummy then assembles a fighter by hand, one component after another, and Step
 * moves the world on without turning the scene. The board outlives a single Arena, so the
 * destructor has to empty it for the next test.
 */
#include "tests/unit/battle/arena.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/board/item_cooldowns.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/status/character_events.h"
#include "game/battle/status/character_status.h"
#include "game/dungeon/dungeon_data_manager.h"

namespace battle {

using Name = DungeonBlackBoardName;

namespace {

// Hands out the same abilities and basic objects at each call, so what Dummy writes into them
// after construction is what later callers read. There are no level stats: that getter returns an
// empty Ref.
struct DummyData : config::AbsHeroData {
    DummyData() : AbsHeroData(9999, 1, 1) {}
    Ref<config::EntityAbilities> GetTotalStats() override { return abilities; }
    Ref<config::HeroBasicStats> GetHeroBasicStats() override { return basic; }
    Ref<config::HeroLevelStats> GetHeroLevelStats() override { return {}; }
    Ref<config::EntityAbilities> abilities = Make<config::EntityAbilities>();
    Ref<config::HeroBasicStats> basic = Make<config::HeroBasicStats>();
};

Ref<GameObject> NewEdge(const char* name, const Ref<GameObject>& map, Vector3 place, Vector3 size) {
    auto edge = GameObject::New(name, map);
    edge->SetLayer(Layer::HardBlock);
    edge->SetPosition(place);
    edge->Add<BoxCollider>()->SetSize(size);
    return edge;
}

// The boxes are two units thick and centred one unit outside the field, so their inner faces bound
// it: the floor at -1 + 1 = 0, the ceiling at 41 - 1 = 40 and the sides at -100 and 100. The sides
// are 44 high, from -2 to 42, and so close the corners with the floor and the ceiling.
Ref<DungeonConfigCacheData> NewEnvironment() {
    auto map = GameObject::New("Map");
    auto edges = map->Add<MapColliderBoundariesConfig>();
    edges->bottom = NewEdge("bottom", map, {0, -1}, {200, 2, 10});
    edges->top = NewEdge("top", map, {0, 41}, {200, 2, 10});
    edges->left = NewEdge("left", map, {-101, 20}, {2, 44, 10});
    edges->right = NewEdge("right", map, {101, 20}, {2, 44, 10});
    auto cache = Make<DungeonConfigCacheData>();
    cache->dungeonColliderConfig = edges;
    return cache;
}

}

Arena::Arena() : world(Make<EntityWorld>()) {
    BattleUtils::InitRandomSeed(1);
    BattleUtils::BeginBattle();
    DungeonService::SetEntry(Name::ENTITY_WORLD, world);
    DungeonService::SetEntry(Name::DUNGEON_SIGNAL_MANAGER, Make<DungeonSignalManager>());
    DungeonService::SetEntry(Name::DUNGEON_DATA_MANAGER, Make<dungeon::DungeonDataManager>());
    DungeonService::SetEntry(Name::DUNGEON_CACHE_CONFIG, NewEnvironment());
    DungeonService::SetEntry(Name::SKILL_COOLDOWN_MANAGER, Make<SkillCooldownManager>());
    DungeonService::SetEntry(Name::DUNGEON_OBSERVER_MANAGER, Make<DungeonObserverManager>());
    DungeonService::SetEntry(Name::VFX_POOL, Make<EffectPool>());
}

Arena::~Arena() {
    // Goes over a copy of the roots, so that destroying one can't disturb the loop. The board is
    // cleared afterwards, which leaves its managers within reach of anything that runs while
    // objects are destroyed.
    for (auto& object : std::vector(Scenes::Roots())) object->Destroy();
    DungeonService::Clear();
}

void Arena::StartBattle(BattleMode mode) {
    AddBattleSystems(world, mode);
    EnableBattleSystems(world, true);
}

void Arena::Step(int steps) {
    // Each update gets the same fixed step, so the time that passes is steps times Time::step
    // however long the test really takes.
    for (int i = 0; i < steps; ++i) world->Update(Time::step);
}

Ref<Entity> Arena::Dummy() { return Dummy(DummyPlan()); }

Ref<Entity> Arena::Dummy(const DummyPlan& plan) {
    auto data = Make<DummyData>();
    data->abilities->TransferData(plan.stats);
    data->basic->keepCorpseWhenDie = plan.keepCorpse;
    auto model = GameObject::New("Dummy");
    model->Add<BoxCollider>();

    auto entity = world->CreateEntity();
    entity->SetGroup(plan.group);
    entity->SetTag(plan.tag);
    // Comes before the components are made, so the hero is already on the board while they are
    // built.
    if (entity->Tag() == BattleUtils::MAIN_CHARACTER_TAG) DungeonService::SetEntry(Name::MAIN_CHARACTER, entity);
    entity->MakeComponent<CacheTemplateArgsComponent>(
        Make<BaseHeroTemplateArgs>(data, data->abilities, plan.position, model, HpBarType::SMALL));
    auto mediator = entity->MakeComponent<CharacterMediatorComponent>(plan.position, model, Layer::NormalEntity);
    auto caching = entity->MakeComponent<CachingComponent>(CharacterObjectCaching::Of(model));
    // Health, attack and the template arguments get the same abilities object, already filled from
    // the plan above.
    auto health = entity->MakeComponent<HealthComponent>(data, data->abilities);
    entity->MakeComponent<AttackComponent>(data->abilities);
    entity->MakeComponent<CharacterStatusComponent>();
    entity->MakeComponent<CharacterEventComponent>(Make<CharacterEvent>());
    // The bar takes its numbers from the health component and its anchor from the caching one, so
    // both must exist by now.
    entity->MakeComponent<HUDMediatorComponent>(health->MaxHealth(), health->CurHealth(), caching->GetHeadPivot(),
                                                HpBarType::SMALL, false);
    model->Add<EntityReference>()->Attach(entity);

    DefaultSkillCharacter::Body body{.characterMediatorComponent = mediator,
                                     .cachingComponent = caching,
                                     .heroData = data,
                                     .group = plan.group,
                                     .id = entity->Id};
    // The character gets the mediator, the caching component and the entity's id through the body,
    // so it comes after them. The null arguments here and in the skill component stand where a
    // real fighter has skills; the component itself is still needed to bear modifiers.
    auto character = Make<DefaultSkillCharacter>(nullptr, body);
    entity->MakeComponent<SkillComponent>(entity, character, nullptr, nullptr, nullptr);
    return entity;
}

}
