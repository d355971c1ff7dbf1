#pragma once
#include "game/config/dungeons/tower_config.h"
#include "game/config/stat_builders.h"
#include "game/dungeon/modes/adventure_monsters.h"
#include "game/dungeon/modes/default_parts.h"

namespace dungeon {

class DungeonWinParameter;

class BloodyTowerEnvironmentAssetsPath : public FolderAssetsPath {
public:
    using FolderAssetsPath::FolderAssetsPath;
    std::string MapConfigFolder() const override { return "MapConfig/Tower"; }
    std::string PrefabConfigMonsterSpawnPath() const override;
    Ref<Configs::DungeonConfig> DungeonConfigAdapter(const Ref<DungeonConfigInspector>& inspector) const override;
};

// A floor says how strong its monsters are; all else about them is as in the campaign.
class BloodyTowerModeFindMonsterLevelStats : public config::IFindLevelStats {
public:
    BloodyTowerModeFindMonsterLevelStats(int groupId, int subId, int level, int floor)
        : groupId(groupId), subId(subId), level(level), floor(floor) {}
    Ref<config::HeroLevelStats> HeroLevelStats() override;  // none when the floor's sheet lacks him

private:
    int groupId, subId, level, floor;
};
using BloodyTowerModeFindMonsterBasicStats = AdventureModeFindMonsterBasicStats;

// Each star of a floor pays once; its soul is paid for every victory.
class OnBloodyTowerWinLogic : public IOnBattleWinLogic {
public:
    OnBloodyTowerWinLogic(Ref<config::BloodyTowerFloorInfo> floorInfo, Ref<player_data::MainCharacterData> hero);
    void OnExecute() override;
    std::vector<Ref<player_data::ItemInfo>> GenerateReward(int star) const;  // of the stars that he lacks so far
    const Ref<DungeonWinParameter>& GenerateDungeonWinParameter() const { return parameter; }
    int CurrentFloor() const { return floorInfo->floor; }

private:
    static Ref<player_data::ItemInfo> ValidateItemInfo(const Ref<player_data::ItemInfo>& item);  // rolls a random one
    void Prepare();
    void Win();

    Ref<config::BloodyTowerFloorInfo> floorInfo;
    Ref<player_data::MainCharacterData> mainCharacterData;
    Ref<DungeonWinParameter> parameter;
};

// One floor of the tower:
//     SignalManager::Get<LoadDungeonSignal>()->Dispatch(Make<BloodyTowerModeLogic>(floor));
class BloodyTowerModeLogic : public BasicModeLogic {
public:
    explicit BloodyTowerModeLogic(const Ref<config::BloodyTowerFloorInfo>& info);

    battle::BattleMode BattleMode() const override { return battle::BattleMode::BloodyTower; }
    Ref<player_data::MainCharacterData> MainCharacterData() const override;
    Ref<config::IDungeonInfo> FindDungeonInfo(int id) const override;
    Ref<config::Stage> GetStageInfo(int stageId) const override;

    void MapBindingContext(Context& context) override;
    Ref<config::MonsterData> GenerateMonsterData(int groupId, int subId, int level) override;

    bool IsCanResurrection() const override;
    int KeyRequire() const override { return info->staminaRequire; }

private:
    Ref<config::BloodyTowerFloorInfo> info;
};

}
