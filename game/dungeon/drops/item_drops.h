#pragma once
#include "engine/scene/context.h"
#include "game/battle/world/entity_system.h"
#include "game/player_data/gear/equipment_roll.h"
#include <deque>

namespace battle {
class CharacterMediatorComponent;
}
namespace config {
class DungeonConfig;
class EquipmentVisualConfig;
class Stage;
struct MonsterId;
}
namespace player_data {
class ItemInfo;
}

// Equipment that monsters leave on the road. It is the hero's only once the run is won.
namespace dungeon {
using namespace engine;
using namespace battle;

class Dungeon;
class LootView;

// Whether a dead monster leaves something, and what.
class DungeonEquipmentDropLogic : public RegionObject {
public:
    DungeonEquipmentDropLogic(items::EquipmentDropLogic equipmentDropLogic,
                              Ref<config::EquipmentVisualConfig> equipmentConfig,
                              Ref<config::DungeonConfig> dungeonConfig, const Ref<Dungeon>& dungeon);
    // Mostly none. The bonus is a share of the dungeon's chance.
    Ref<items::EquipmentConfigId> Drop(items::HeroClass characterId, int fromDungeonId,
                                       const config::MonsterId& monsterId, float dropRateBonus);
    // Only those for whom a stage's goals ask may leave anything.
    static bool IsGoalMonster(const config::Stage& stage, const config::MonsterId& monsterId);

private:
    Ref<config::Stage> CurrentStage(int dungeonId) const;

    items::EquipmentDropLogic equipmentDropLogic;
    Ref<config::EquipmentVisualConfig> equipmentConfig;
    Ref<config::DungeonConfig> dungeonConfig;
    std::map<int, int> dropCountByDungeonId;
    int stageOrder = 1;
};

// Lays down what the dead leave, and lets the hero pick it up by walking over it. Once his way is free, what still lies
// there comes to him.
class DungeonItemDropSystem : public EntitySystemWithTime {
public:
    DungeonItemDropSystem(Ref<DungeonEquipmentDropLogic> dungeonEquipmentDropLogic, float dropRateBonus);
    void AutoPickAllEquipmentOfCurrentStage();

protected:
    void Process(float deltaTime) override;

private:
    struct DropData {
        Ref<battle::Entity> Entity;
        Ref<items::EquipmentConfigId> EquipmentConfigId;
        Ref<CharacterMediatorComponent> characterMediator;
        Ref<LootView> view;
        Ref<Texture> icon;  // for the notice of it
        int stage = 0;
        bool isOwned = false;  // and only still to be seen
        bool IsTrigger() const;
    };
    void DamageCalculationSystemOnEntityDeathEvent(Ref<Entity> entity);
    void DropEquipment(const Ref<Entity>& entity);
    Vector3 PlaceBeside(const Vector3& fallen) const;
    void BringAlong();
    void CallWhatLies();
    void TouchWhatIsNear();
    static void PickItem(DropData& dropData);
    static void Remove(const DropData& dropData);

    Ref<DungeonEquipmentDropLogic> dungeonEquipmentDropLogic;
    float dropRateBonus;
    std::vector<DropData> listDropDatas;
    bool isWayFree = false;
};

// Announces what was picked up, one item after another.
class DungeonEquipmentObtainedNotifyCache : public RegionObject {
public:
    static Ref<DungeonEquipmentObtainedNotifyCache> OfRun();
    void AddToQueue(const Ref<player_data::ItemInfo>& itemInfo);
    void Notify();

private:
    std::deque<Ref<player_data::ItemInfo>> queue;
    bool isStartQueue = false;
};

// A step of a set-up, after the hero and the stages.
class InitDropItemSystemCmd : public Command {
    void Execute() override;
};

}
