#pragma once
#include "engine/core/math.h"
#include "game/config/dungeons/raid_config.h"
#include "game/config/stat_builders.h"

namespace battle {
class Entity;
class EntityWorld;
}
namespace player_data {
class MainCharacterData;
}

// One raid battle: its boss, how much damage each hero has dealt, and what a hero's death means for his pets.
namespace online {
using namespace engine;
using player_data::MainCharacterData;

// Makes the boss so strong that the fight lasts about as many blows as the table says, for any hero.
class RaidMonsterStatsLogic : public Object {
public:
    explicit RaidMonsterStatsLogic(const MainCharacterData& hero);
    Ref<config::HeroLevelStats> GenerateLevelStats(const config::RaidBossConfig::RaidMonsterLevelStats& row);
    Vector2 GetHitCount() const;  // of the last one: until the hero falls, until the monster does

private:
    Ref<config::EntityAbilities> heroAbilities;
    int heroPower;
    int hitCountToKillHero = 0, hitCountUntilDie = 0;
};

// Stands on the blackboard as RAID_BATTLE_DATA.
class RaidBattleData : public RegionObject {
public:
    struct Record {
        int id = 0;  // of the contributor's entity
        int level = 0;
        std::string name;
        float totalDamage = 0;
    };
    explicit RaidBattleData(Ref<battle::EntityWorld> world) : entityWorld(std::move(world)) {}

    void CreateRecord(const Ref<battle::Entity>& entity, const MainCharacterData& hero, bool isMain);
    void OnEntityDealDamage(int id, float damage);
    Record* GetContributorRecord(int id);  // a pet's damage is its owner's; none for all others
    const std::vector<Record>& GetContributorRecords() const { return records; }
    std::vector<Record> GetSortedContributorRecords() const;  // the best first
    int GetMainCharacterRank() const;                         // from 1

private:
    Ref<battle::EntityWorld> entityWorld;
    std::vector<Record> records;
    int mainCharacterId = -1;
};

// Stands there as RAID_BATTLE_LOGIC.
class RaidBattleLogic : public RegionObject {
public:
    RaidBattleLogic();
    // The boss falls before everybody's eyes; pets of a fallen hero rest, if the table has it so.
    void OnEntityDie(const Ref<battle::Entity>& entity);

private:
    bool disablePetAfterCharacterDie;
};

}
