/*
 * Decides what fallen monsters leave behind, lays it on the road, and gives it to the hero. A
 * normal death of an enemy goes through DungeonEquipmentDropLogic, and an item that comes out
 * becomes an entity in listDropDatas. Process moves these pieces, calls them to the hero once the
 * stage is cleared, and takes those that touch him. Taking adds the reward to the run and queues a
 * notice, and notices are shown one at a time. InitDropItemSystemCmd joins these parts and needs
 * the dungeon and the main character to exist already.
 */
#include "game/dungeon/drops/item_drops.h"
#include "engine/render/fetching.h"
#include "engine/render/world_renderers.h"
#include "engine/scene/assets.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"
#include "game/battle/battle_field.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/soul_view.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/hud/hud_mediator.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/world/entity_world.h"
#include "game/config/dungeon_config.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/monster_config.h"
#include "game/config/stat_builders.h"
#include "game/dungeon/drops/loot_view.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/stages/dungeon.h"
#include "game/fighters/templates/template_manager.h"
#include "game/items/display/item_icons.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/records/character_data.h"
#include "game/records/item_info.h"
#include "game/records/user_data.h"
#include "game/ui_services/sound_manager.h"

namespace dungeon {
using items::EquipmentConfigId;
using items::EquipmentType;
using items::Rarity;
using player_data::ItemInfo;
using ui_services::UISfx;

// ---- What drops

DungeonEquipmentDropLogic::DungeonEquipmentDropLogic(items::EquipmentDropLogic equipmentDropLogic,
                                                     Ref<config::EquipmentVisualConfig> equipmentConfig,
                                                     Ref<config::DungeonConfig> dungeonConfig,
                                                     const Ref<Dungeon>& dungeon)
    : equipmentDropLogic(std::move(equipmentDropLogic)),
      equipmentConfig(std::move(equipmentConfig)),
      dungeonConfig(std::move(dungeonConfig)) {
    // Drop has no stage among its arguments; it relies on the order last reported here.
    dungeon->ListenToStageCycle({this, [this](int order, StageCycle) { stageOrder = order; }});
}

// Passes through its conditions in turn: a configuration, a monster that is a goal of the stage,
// room under the limit, then luck. An item is generated after all of them hold; otherwise the
// result is null.
Ref<EquipmentConfigId> DungeonEquipmentDropLogic::Drop(items::HeroClass characterId, int fromDungeonId,
                                                       const config::MonsterId& monsterId, float dropRateBonus) {
    auto drops = items::FindDungeonDropConfig(fromDungeonId);
    if (!drops) {
        LogError("There is no drop config found for dungeon id {}", fromDungeonId);
        return {};
    }
    auto stage = CurrentStage(fromDungeonId);
    bool isGoalMonster = stage && IsGoalMonster(*stage, monsterId);
    Log("Monster {} belong to goal monster: {}", monsterId.RawValue, ToText(isGoalMonster));
    if (!isGoalMonster) return {};

    // An id not seen before starts at 0. The count belongs to this object and is kept for each
    // dungeon id, not for each stage.
    int& count = dropCountByDungeonId[fromDungeonId];
    if (count >= drops->MaxDropCount) return {};
    // The bonus is a fraction that multiplies the configured percentage: 0.5 on 20 percent gives
    // 1.5 * 20 / 100 = 0.3. It doesn't add percentage points.
    if (!BattleUtils::RandomHit((dropRateBonus + 1) * drops->DropPercentage / 100)) return {};
    // Counted after the roll has succeeded, so failed rolls don't use up the limit.
    ++count;
    const std::string visualCategory = "equipment";
    auto item = equipmentDropLogic.Drop(characterId, drops->grades, drops->rarities, drops->types, visualCategory);
    // The roll gives an ancient the category of its skill.
    return items::EquipmentTools::ValidateEquipmentHasGenerated(item, *equipmentConfig, item->GetVisualCategory());
}

Ref<config::Stage> DungeonEquipmentDropLogic::CurrentStage(int dungeonId) const {
    auto& stageIds = dungeonConfig->GetDungeonInfo(dungeonId)->stageIds;
    // Orders count from 1 and the list from 0: order 3 reads stageIds[2]. An order outside the
    // list gives no stage, and then nothing drops.
    if (stageOrder < 1 || stageOrder > int(stageIds.size())) return {};
    return dungeonConfig->GetStageInfo(stageIds[std::size_t(stageOrder - 1)]);
}

bool DungeonEquipmentDropLogic::IsGoalMonster(const config::Stage& stage, const config::MonsterId& monsterId) {
    return std::ranges::any_of(stage.Goals(), [&](const config::Goal& goal) {
        // Where all enemies must fall, each monster is a goal. Otherwise its raw id has to equal
        // the first cookie of a goal for a specific monster, and such a goal must have one, as
        // at(0) throws on an empty list.
        if (goal.name == "KillAllEnemy") return true;
        return goal.name == "KillEnemyOfSpecificId" && goal.cookies.at(0) == monsterId.RawValue;
    });
}

// ---- How it looks and sounds

static Ref<GameObject> DropEffect(Rarity rarity) {
    // Ultimate items share the legendary effect. A rarity absent here gives null instead of an
    // effect.
    static const std::map<Rarity, EffectPathIndex> effects = {
        {Rarity::DAMAGED, EffectPathIndex::DropItemDamaged},     {Rarity::COMMON, EffectPathIndex::DropItemCommon},
        {Rarity::MAGIC, EffectPathIndex::DropItemMagic},         {Rarity::RARE, EffectPathIndex::DropItemRare},
        {Rarity::LEGENDARY, EffectPathIndex::DropItemLegendary}, {Rarity::ULTIMATE, EffectPathIndex::DropItemLegendary},
    };
    auto found = effects.find(rarity);
    if (found == effects.end()) return {};
    return Assets::Load<GameObject>(HackToolsForEffector::Get()->GetEffectPath(found->second));
}

static void GenerateIcon(const EquipmentConfigId& item, const Ref<GameObject>& dropped) {
    static const std::map<EquipmentType, std::string> names = {
        {EquipmentType::WEAPON, "weapon"},   {EquipmentType::CHEST_ARMOR, "armor"}, {EquipmentType::HELMET, "helmet"},
        {EquipmentType::PANT, "pant"},       {EquipmentType::RING, "ring"},         {EquipmentType::AMULET, "amulet"},
        {EquipmentType::ANCIENT, "ancient"},
    };
    auto icon = dropped->GetBelow<SpriteRenderer>();
    auto name = names.find(item.EquipmentType);
    // Without a renderer, or for a type not named above, the piece keeps the look it came with.
    if (icon && name != names.end()) icon->texture = Assets::Load<Texture>("GUITextures/IconDrop/" + name->second);
}

static UISfx GetUISFX(items::EquipmentCategory category) {
    switch (category) {
        case items::EquipmentCategory::WEAPON: return UISfx::DUNGEON_DROP_WEAPON;
        case items::EquipmentCategory::ARMOR: return UISfx::DUNGEON_DROP_ARMOR;
        case items::EquipmentCategory::ACCESSORY: return UISfx::DUNGEON_DROP_ACCESSORY;
        // Categories without a sound of their own get NONE, which is still handed to the sound
        // manager.
        default: return UISfx::NONE;
    }
}

// ---- On the road

static Ref<config::AbsHeroData> DataOf(const Ref<Entity>& fighter) {
    // The arguments a fighter was built from are kept with it, so its ids and level can be read
    // even at its death.
    return fighter->GetComponent<CacheTemplateArgsComponent>()->args->heroData;
}

// What the notice of it shows; none for what is no gear.
static Ref<Texture> PictureOf(const Ref<EquipmentConfigId>& item) {
    if (!item) return {};
    // The icon depends on the current hero's group and sub id, not on the item alone.
    auto hero = app::Service::Get<player_data::UserData>()->GetCurrentCharacterData();
    const auto icon = items::Utils::GetEquipmentIcon3D(hero->groupId, hero->subId, item);
    // This is the texture of the whole atlas that holds the icon, as that is what has to be loaded
    // before the icon can be drawn.
    return icon.atlas ? icon.atlas->texture : nullptr;
}

DungeonItemDropSystem::DungeonItemDropSystem(Ref<DungeonEquipmentDropLogic> dungeonEquipmentDropLogic,
                                             float dropRateBonus)
    : dungeonEquipmentDropLogic(std::move(dungeonEquipmentDropLogic)), dropRateBonus(dropRateBonus) {
    DamageCalculationSystem::ListenToEntityDeath(
        {this, &DungeonItemDropSystem::DamageCalculationSystemOnEntityDeathEvent});
    // The flag opens the way for CallWhatLies from the next Process on. BringAlong closes it again
    // when a stage is entered.
    RunSignal<OnDungeonStageClearSignal>()->Add(this, [this] { isWayFree = true; });
    RunSignal<OnEnterDungeonStageSignal>()->Add(this, &DungeonItemDropSystem::BringAlong);
}

void DungeonItemDropSystem::DamageCalculationSystemOnEntityDeathEvent(Ref<Entity> entity) {
    // Other groups, deaths for another reason and monsters spawned by others leave nothing, so
    // summoned ones can't be used to gather items or souls.
    if (entity->Group() != BattleUtils::ENEMY_GROUP) return;
    if (entity->GetComponent<HealthComponent>()->deathReason != DeathReason::Normally) return;
    if (entity->GetComponent<SkillComponent>()->isSpawnByOther) return;
    DropEquipment(entity);
    // The soul doesn't depend on the item: it comes even when DropEquipment gave nothing.
    DropSoulToMainCharacter(entity->GetComponent<CachingComponent>()->GetBodyPosition(), 0);
}

void DungeonItemDropSystem::DropEquipment(const Ref<Entity>& entity) {
    auto run = RunData();
    auto monster = DataOf(entity);
    auto hero = DataOf(DungeonService::MainCharacter());
    // The item is rolled for the main character's class, while the monster's ids and level decide
    // whether it is a goal.
    auto item = dungeonEquipmentDropLogic->Drop({hero->groupId, hero->subId}, run->GetNode(),
                                                {monster->groupId, monster->subId, monster->level}, dropRateBonus);
    if (!item) return;

    auto body = entity->GetComponent<CachingComponent>()->GetBodyPosition();
    // Chosen before the new piece joins the list, so it is compared with earlier pieces alone.
    const Vector3 place = PlaceBeside(entity->GetComponent<CharacterMediatorComponent>()->Position());
    auto templates = DungeonService::GetEntry<EntityTemplateManager>(DungeonBlackBoardName::ENTITY_TEMPLATE);
    Ref<Entity> dropped = templates->CreateItemDropped({DropEffect(item->Rarity), place, item});
    auto mediator = dropped->GetComponent<CharacterMediatorComponent>();
    GenerateIcon(*item, mediator->GetGameObject());
    auto view = mediator->GetGameObject()->Add<LootView>();
    // The piece leaps from the monster's body to its place. The sound is worked out now and
    // captured by value, so the callback doesn't need the item.
    view->LeapOut(body, place, [sound = GetUISFX(items::EquipmentTools::GetEquipmentCategory(item->EquipmentType))] {
        app::Service::Get<ui_services::SoundManager>()->PlaySfx(sound);
    });
    // The stage is noted for AutoPickAllEquipmentOfCurrentStage, and the picture so that Process
    // can begin fetching it long before the notice needs it.
    listDropDatas.push_back({dropped, item, mediator, view, PictureOf(item), run->GetCurrentStage()});
}

static Ref<CharacterMediatorComponent> BodyOfHero() {
    auto hero = DungeonService::MainCharacter();
    return hero ? hero->GetComponent<CharacterMediatorComponent>() : nullptr;
}

// Where a flying piece touches him: low on his body.
static Vector3 ReachOfHero() { return BodyOfHero()->Position() + Vector3(0, 0.35f, 0); }

// Away from the hero, where nothing lies yet, and within the stage.
Vector3 DungeonItemDropSystem::PlaceBeside(const Vector3& fallen) const {
    constexpr float room = 0.55f, fromEdge = 0.8f;
    // A monster to the left of the hero drops to the left, others to the right, so that the piece
    // doesn't land on him and get taken at once.
    const float away = fallen.x < ReachOfHero().x ? -1.0f : 1.0f;
    const auto stage = CameraComponent::OfBattle()->GetBoundaries();
    Vector3 place = fallen;
    // For a monster at 5 with the hero at 4, the first try is 5.7. If a piece lies at 5.5, that is
    // closer than 0.55, and the next try is 6.3. Negative values turn back towards the hero. If
    // all five are taken, the last one stands and pieces may overlap.
    for (float aside : {0.7f, 1.3f, -0.7f, 1.9f, -1.3f}) {
        // Near an edge several tries can end at the same x: with the right edge at 6, both 5.7 and
        // 6.3 become 5.2, and the next try goes the other way. The stage must be at least 1.6
        // wide, or the bounds of the clamp would cross.
        place.x = std::clamp(fallen.x + away * aside, stage.left.position + fromEdge, stage.right.position - fromEdge);
        auto liesThere = [&](const DropData& drop) { return std::abs(drop.view->Place().x - place.x) < room; };
        if (std::ranges::none_of(listDropDatas, liesThere)) break;
    }
    return BattleUtils::ClampPositionToGround(place);
}

bool DungeonItemDropSystem::DropData::IsTrigger() const {
    constexpr float reach = 0.5f;
    // A piece still in its leap can't be taken, even if it passes through the hero.
    if (view->IsLeaping()) return false;
    Vector3 apart = BodyOfHero()->Position() - characterMediator->Position();
    // Each axis is checked by itself, so the reach is a square of 0.5 to each side, and depth
    // doesn't count.
    return std::abs(apart.x) <= reach && std::abs(apart.y) <= reach;
}

void DungeonItemDropSystem::Process(float deltaTime) {
    // The steps below read the hero's position without checking for him, so they need this return.
    if (!BodyOfHero()) return;  // the field is being cleared
    // Repeated in each step while the way is free, because a piece that fell last may not have
    // lain long enough at first.
    if (isWayFree) CallWhatLies();
    for (auto& drop : listDropDatas) {
        // The hero's place is passed anew each time, so a flying piece can follow him as he runs.
        drop.view->Step(deltaTime, ReachOfHero());
        // Asked for while the piece is still on the road, so that its notice has less to wait for.
        Fetch(drop.icon);
    }
    TouchWhatIsNear();
}

// One after another, once each has been seen on the road.
void DungeonItemDropSystem::CallWhatLies() {
    constexpr float rest = 0.4f, apart = 0.12f;
    float delay = 0;
    for (auto& drop : listDropDatas) {
        // A piece skipped here uses up no delay: three that are ready get 0, 0.12 and 0.24
        // whatever lies between them.
        if (!drop.view->HasLain(rest)) continue;
        drop.view->Call(delay);
        delay += apart;
    }
}

// What is still on its way when the gate closes behind him.
void DungeonItemDropSystem::BringAlong() {
    // Pieces of the new stage then stay on the road until that stage is cleared as well.
    isWayFree = false;
    for (auto& drop : listDropDatas) drop.view->BringTo(ReachOfHero());
}

void DungeonItemDropSystem::TouchWhatIsNear() {
    for (auto& drop : listDropDatas) {
        if (!drop.IsTrigger()) continue;
        // A piece already granted by AutoPickAllEquipmentOfCurrentStage is just removed, so
        // touching it doesn't give the reward a second time.
        if (!drop.isOwned) PickItem(drop);
        Remove(drop);
    }
    // Remove destroys the piece's object, after which its view tests as false. Erasing after the
    // loop keeps the loop's references valid.
    std::erase_if(listDropDatas, [](const DropData& drop) { return !drop.view; });
}

void DungeonItemDropSystem::AutoPickAllEquipmentOfCurrentStage() {
    // Grants the rewards but leaves the pieces on the road; they go when they touch the hero.
    // Pieces from another stage aren't granted here.
    for (auto& drop : listDropDatas)
        if (drop.stage == RunData()->GetCurrentStage()) PickItem(drop);
}

void DungeonItemDropSystem::PickItem(DropData& dropData) {
    // Marks the piece as granted, which is what TouchWhatIsNear looks at before it picks.
    dropData.isOwned = true;
    auto item = Make<ItemInfo>(dropData.EquipmentConfigId);
    // The same record goes to the run's rewards and to the notice, so the player is told of
    // exactly what he got.
    RunData()->AddReward(item);
    DungeonEquipmentObtainedNotifyCache::OfRun()->AddToQueue(item);
}

void DungeonItemDropSystem::Remove(const DropData& dropData) {
    // The effect needs the piece's position, so it has to come before the object is destroyed.
    SpawnEffect("Effects/Loot/Taken", dropData.view->gameObject->Position() + Vector3(0, 0.5f, 0));
    SoundArrival();
    // The parts go before the entity they belong to, as they are reached through it and its
    // mediator.
    dropData.Entity->GetComponent<MonsterNavigatorComponent>()->Remove();
    dropData.characterMediator->DestroyGameObject();
    dropData.Entity->Delete();
}

// ---- Telling of it

Ref<DungeonEquipmentObtainedNotifyCache> DungeonEquipmentObtainedNotifyCache::OfRun() {
    return DungeonService::GetEntry<DungeonEquipmentObtainedNotifyCache>(
        DungeonBlackBoardName::DUNGEON_EQUIPMENT_OBTAINED_NOTIFY_CACHE);
}

void DungeonEquipmentObtainedNotifyCache::AddToQueue(const Ref<ItemInfo>& itemInfo) {
    // Added before Notify is called, since that looks at the queue. While a notice is up, the item
    // just waits; the end of that notice brings the next.
    queue.push_back(itemInfo);
    if (!isStartQueue) Notify();
}

// Its picture may still be on the way, and the game would wait for it.
static Routine Tell(Ref<ItemInfo> item, Callback<> onHide) {
    // The picture is worked out once and kept in the condition, which is asked again until Fetch
    // says it is there. Both parameters are taken by value, as the routine outlives the call that
    // started it.
    co_yield Until{[picture = PictureOf(item->EquipmentConfigId)] { return Fetch(picture); }};
    RunSignal<ShowDungeonPickupPopupSignal>()->Dispatch({item, onHide});
}

// Runs once to start and then at the end of each notice. With items A, B and C, A is shown at
// once, hiding it shows B, and hiding B shows C. Hiding C finds the queue empty and clears the
// flag, so the next item starts anew.
void DungeonEquipmentObtainedNotifyCache::Notify() {
    isStartQueue = !queue.empty();
    if (!isStartQueue) return;
    // Copied out of the queue, because the next line removes the entry.
    Ref<ItemInfo> item = queue.front();
    queue.pop_front();
    app::VORNCoroutiner::StartCoroutine(Tell(item, {this, &DungeonEquipmentObtainedNotifyCache::Notify}));
}

void InitDropItemSystemCmd::Execute() {
    auto dungeon = DungeonService::Binder()->Get<Dungeon>();
    auto generator = items::EquipmentTools::GenerateEquipmentLogic(RunningMode()->MainCharacterData()->groupId);
    auto logic = Make<DungeonEquipmentDropLogic>(items::EquipmentDropLogic(generator->GetEquipmentDropConfig()),
                                                 config::GetConfig<config::EquipmentVisualConfig>(), config::Dungeons(),
                                                 dungeon);
    // Read once at set-up: a bonus that changes later in the run has no effect on drops.
    auto stats = DungeonService::MainCharacter()->GetComponent<HealthComponent>()->StatConfig;
    // The two bonuses are added before they are applied: 0.2 and 0.1 make 0.3, so Drop multiplies
    // its percentage by 1.3, not by 1.2 and then 1.1.
    float dropRateBonus = lobby::SoulLinkUtils::GetDropRateBonus(RunningMode()->MainCharacterData()) +
                          float(stats->FinalBonusItemDropRate());
    DungeonService::World()->systemManager->SetSystem(Make<DungeonItemDropSystem>(logic, dropRateBonus),
                                                      GameLoopType::Update, BattleLayer::deaths);
}

}
