/*
 * Declares the campaign's battle mode and two parts made for it, the paths of the battlefield and
 * the texts and exits of the interface. The mode stores its parts in the base class, which hands
 * them out during the run. Derived modes vary it through protected hooks: MapBindingContext asks
 * IsPlaceOnMap, then calls ProtectMapBindingContext, which finishes with AddLastStep.
 */
#pragma once
#include "game/config/dungeon_config.h"
#include "game/dungeon/modes/default_parts.h"

namespace dungeon {

// The battlefield of a node of the campaign.
class AdventureBattleEnvironmentAssetsPath : public FolderAssetsPath {
public:
    explicit AdventureBattleEnvironmentAssetsPath(const Ref<config::Dungeon>& dungeon)
        : FolderAssetsPath(dungeon), dungeon(dungeon) {}
    std::string MapConfigFolder() const override;  // raises for a record that is neither scenario nor tutorial
    // Taken whole from the record, with no folder put in front, unlike the paths of the terrain
    // and the cameras.
    std::string PrefabConfigMonsterSpawnPath() const override { return info->nodeSpawner; }
    Ref<Configs::DungeonConfig> DungeonConfigAdapter(const Ref<DungeonConfigInspector>& inspector) const override;

private:
    // The same record as info in the base, kept under its own type to ask for its mode.
    Ref<config::Dungeon> dungeon;
};

class AdventureBattleInterfaceLogic : public IDungeonInterfaceLogic {
public:
    explicit AdventureBattleInterfaceLogic(Ref<config::Dungeon> dungeonInfo) : dungeonInfo(std::move(dungeonInfo)) {}

    std::string GetDungeonName() const override;
    std::string GetStageDesc() const override;
    bool EnableStartWarning() const override { return true; }
    std::string StartWarningMainText() const override;
    std::string StartWarningSubText() const override;

    // Must come before SetActiveButtonInWinPopup, since buttonContainer is empty until this has
    // run.
    void InstantiateButtonInWinPopup(const Ref<GameObject>& parent) override;
    void SetActiveButtonInWinPopup(bool active) override;
    bool IsEnableWatchAdsToDoubleReward() const override { return true; }
    bool WarningWhenClickExitInPopupPause() const override { return true; }
    void DungeonPausePopupExit() override;
    void DungeonLosePopupClickExit() override;

private:
    Ref<config::Dungeon> dungeonInfo;
    Ref<GameObject> buttonContainer;  // of the win popup shown last
};

// One node of the world map:
//     SignalManager::Get<LoadDungeonSignal>()->Dispatch(Make<AdventureModeLogic>(node));
class AdventureModeLogic : public BasicModeLogic {
public:
    explicit AdventureModeLogic(const Ref<config::Dungeon>& dungeon);  // with the selected hero
    AdventureModeLogic(const Ref<config::Dungeon>& dungeon, Ref<player_data::MainCharacterData> data);

    battle::BattleMode BattleMode() const override { return battle::BattleMode::Adventure; }
    Ref<player_data::MainCharacterData> MainCharacterData() const override { return mainCharacterData; }
    Ref<config::IDungeonInfo> FindDungeonInfo(int id) const override;
    Ref<config::Stage> GetStageInfo(int stageId) const override;

    void MapBindingContext(Context& context) override;
    Ref<config::MonsterData> GenerateMonsterData(int groupId, int subId, int level) override;
    void SendUseHpPotionMetric(const Ref<player_data::MainCharacterData>& hero, const HealthComponent& health) override;
    void SendResurrectionMetric() const override;

    bool IsCanResurrection() const override;
    int KeyRequire() const override;

protected:
    // An override that doesn't call this one has to bind the whole sequence itself, from
    // BeginSetup on. To change the ending alone, override AddLastStep.
    virtual void ProtectMapBindingContext(Context& context);  // binds the set-up
    virtual void AddLastStep(CommandBinding& steps) const;    // of the set-up
    // When this is false, lastAdventureDungeonId keeps the value it had before the run.
    virtual bool IsPlaceOnMap() const { return true; }        // where the map opens next

private:
    // The record the base returns as the entered dungeon, held here under its own type for its
    // difficulty and statScale.
    Ref<config::Dungeon> dungeon;
    Ref<player_data::MainCharacterData> mainCharacterData;
};

}
