/*
 * Declares what sets a raid's battle apart from other dungeon modes: where its field is found, how
 * its monsters get their stats, and the mode that joins these. The mode owns one stats logic, and
 * each monster it generates gets a level stats finder that shares it. The boss isn't known when
 * the mode is made; he appears when GenerateMonsterData first meets a monster of type "boss", and
 * the callbacks then tell those who wait for him.
 */
#pragma once
#include "game/config/stat_builders.h"
#include "game/dungeon/modes/adventure_monsters.h"
#include "game/dungeon/modes/default_parts.h"
#include "game/online/raid/raid_signals.h"

namespace online {

class RaidMonsterStatsLogic;

class RaidBossEnvironmentAssetsPath : public dungeon::FolderAssetsPath {
public:
    using FolderAssetsPath::FolderAssetsPath;
    std::string MapConfigFolder() const override { return "MapConfig/Raid"; }
    std::string PrefabConfigMonsterSpawnPath() const override;
    Ref<dungeon::Configs::DungeonConfig> DungeonConfigAdapter(
        const Ref<dungeon::DungeonConfigInspector>& inspector) const override;
    static Vector3 SpawnPosition();  // of the field that has been loaded; each hero gets another one
};

// The table says how long a monster stands; the hero who fights it, how strong that makes it.
class RaidBossModeFindMonsterLevelStats : public config::IFindLevelStats {
public:
    RaidBossModeFindMonsterLevelStats(int groupId, int subId, int level, config::ScenarioDifficulty difficulty,
                                      Ref<RaidMonsterStatsLogic> statsLogic)
        : groupId(groupId),
          subId(subId),
          level(level),
          scenarioDifficulty(difficulty),
          monsterStatsLogic(std::move(statsLogic)) {}
    Ref<config::HeroLevelStats> HeroLevelStats() override;  // none when the difficulty's sheet lacks it

private:
    int groupId, subId, level;
    config::ScenarioDifficulty scenarioDifficulty;
    Ref<RaidMonsterStatsLogic> monsterStatsLogic;
};
using RaidBossModeFindMonsterBasicStats = dungeon::AdventureModeFindMonsterBasicStats;

// One battle against the raid's boss:
//     SignalManager::Get<LoadDungeonSignal>()->Dispatch(Make<RaidBossModeLogic>(room, team));
class RaidBossModeLogic : public dungeon::BasicModeLogic {
public:
    RaidBossModeLogic(const Ref<RaidRoom>& roomInfo, const Ref<RaidTeamData>& teamData);

    battle::BattleMode BattleMode() const override { return battle::BattleMode::RaidBoss; }
    Ref<player_data::MainCharacterData> MainCharacterData() const override;
    Ref<config::IDungeonInfo> FindDungeonInfo(int id) const override;
    Ref<config::Stage> GetStageInfo(int stageId) const override;

    void MapBindingContext(Context& context) override;

    Ref<config::MonsterData> GenerateMonsterData(int groupId, int subId, int level) override;
    // Add the callback before the monsters are generated, since the list is run just once, when
    // the boss is found. Whoever comes later should look at BossData first. Several callbacks can
    // be added, and none replaces another.
    void SetOnBossHasDataCallback(Callback<> callback) { onBossHasDataCallback.Add(std::move(callback)); }
    const Ref<config::MonsterData>& BossData() const { return bossData; }  // none until he is made
    const Ref<RaidTeamData>& TeamData() const { return teamData; }
    // Within this class the plain name means this method, so the type has to be written with
    // online:: here and in the field below.
    const Ref<online::RaidMonsterStatsLogic>& RaidMonsterStatsLogic() const { return monsterStatsLogic; }

    bool IsCanResurrection() const override;
    int KeyRequire() const override { return roomInfo->staminaRequire; }

private:
    Ref<RaidRoom> roomInfo;
    Ref<RaidTeamData> teamData;
    Ref<online::RaidMonsterStatsLogic> monsterStatsLogic;
    // Written only by GenerateMonsterData, and not changed again once it is set.
    Ref<config::MonsterData> bossData;
    CallbackList<> onBossHasDataCallback;
};

Ref<RaidBossModeLogic> RunningRaid();  // none in any other mode

}
