#pragma once
#include "engine/core/callback.h"
#include "engine/core/math.h"
#include "game/dungeon/results/run_results.h"
#include "game/dungeon/results/run_trackers.h"
#include "game/records/items/item_types.h"
#include <set>

namespace battle {
class IBattleModeLogic;
}
namespace config {
class BloodyTowerFloorInfo;
class Dungeon;
class DungeonConfig;
}
namespace player_data {
class MainCharacterData;
}

namespace dungeon {

// What has happened in the current run, and what it has earned. Nothing of it is saved.
class DungeonDataManager : public RegionObject {
public:
    using Rewards = std::vector<Ref<player_data::ItemInfo>>;
    DungeonDataManager();  // for the battle mode, its dungeon and its hero
    int GetNode() const;   // the id of the dungeon that is played

    // ---- Setting up. Bonuses are shares: 0.3 adds 30 %.
    float GetMaxHp() const { return mainMaxHp; }  // the hero's
    void SetMaxHp(float value) { mainMaxHp = value; }
    bool IsUsedBoostItem(items::BoostItemType type) const { return usedBoostItems.contains(type); }
    void SetUseBoostItem(items::BoostItemType type, bool used);
    void AddBonusExpGained(float share) { bonusExpGained += share; }
    void AddBonusSoulGained(float share) { bonusSoulGained += share; }
    void SetDoubleExp();
    void CountDamageAndDeaths();  // from now on the trackers listen to the damage system

    // ---- In play
    void Update(float deltaTime);
    void ListenOnUpdate(Callback<float> action) { onUpdate.Add(std::move(action)); }
    void RemoveListenOnUpdate(const Callback<float>& action) { onUpdate.Remove(action); }
    void SetCurrentStage(int stageOrder) { curStage = stageOrder; }
    int GetCurrentStage() const { return curStage; }
    void SetCurrentWave(int wave) { curWave = wave; }
    int GetCurrentWave() const { return curWave; }

    void UseHpPotion() { ++hpPotionsUsed; }
    int GetNumOfHpPotionUsed() const { return hpPotionsUsed; }
    void DungeonSkillUsed() { skillUsed = true; }
    bool CheckDungeonSkillUsed() const { return skillUsed; }
    void AddReward(const Ref<player_data::ItemInfo>& item) { ListReward.push_back(item); }
    Rewards GetRewards() const { return ListReward; }
    void ResurrectionSuccess() { --resurrectionRemaining; }
    bool CanResurrection() const { return resurrectionRemaining > 0; }

    int GetTimePlayed() const { return dungeonPlayTime->GetTimePlayed(); }
    int GetDamageTaken() const { return dungeonDamageTaken->GetDamageTaken(); }
    std::string GetDisplayName() const;
    const Ref<dungeon::DungeonPlayTime>& DungeonPlayTime() const { return dungeonPlayTime; }
    const Ref<DungeonDamageTaken>& GetDungeonDamageTakenData() const { return dungeonDamageTaken; }
    const Ref<DungeonObjectiveManager>& GetDungeonObjectiveManager() const { return dungeonObjectiveManager; }
    const Ref<DungeonMonsterKilledManager>& GetDungeonMonsterKilledManager() const {
        return dungeonMonsterKilledManager;
    }
    Vector3 DeathPositionOfLastMonster;

    // ---- The end, and how a victory is shown
    void SetDungeonEnd() { isDungeonEnd = true; }
    bool IsDungeonEnd() const { return isDungeonEnd; }
    void SetTestMode() { isTestMode = true; }
    bool IsTestMode() const { return isTestMode; }
    void DisableSlowMotionWhenWin() { enableSlowMotionWhenWin = false; }
    bool IsEnableSlowMotionWhenWin() const { return enableSlowMotionWhenWin; }
    void SetDelayReEnableInputWhenWill(bool on) { isDelayReEnableInputWhenWin = on; }
    bool IsDelayReEnableInputWhenWill() const { return isDelayReEnableInputWhenWin; }
    void SetDelayShowUIWinUntilRelease(bool on) { isDelayShowWinUIUntilRelease = on; }
    bool IsDelayShowUIWinUntilRelease() const { return isDelayShowWinUIUntilRelease; }

    // ---- What a node of the campaign has earned
    Ref<config::DungeonConfig> GetDungeonConfig() const;
    Ref<config::Dungeon> GetDungeon() const;  // none in other modes
    int DungeonMaxMonster() const;            // as many as its goals ask for
    int CalculateDungeonDamageTakenToPoint() const;
    int CalculateDungeonItemUsedToPoint() const;
    int CalculateDungeonTimePlayToPoint() const;
    int GetStar() const;  // by those points; it weighs experience and soul, and is not what the player is shown
    void CalculateExp(int& baseExp, int& bonusExp) const;
    void CalculateSoul(int& baseSoul, int& bonusSoul) const;
    Ref<config::MemoryShardInfo> GetShardDrop() const;  // a draw; mostly none
    Ref<DungeonWinParameter> GenerateWinParameter() const {
        return GenerateWinParameter(GetDamageTaken(), GetTimePlayed());
    }
    Ref<DungeonWinParameter> GenerateWinParameter(int damageTaken, int seconds) const;

    // ---- And a floor of the tower
    static constexpr float towerStarSeconds = 150;
    StarRuleList GetBloodyTowerStarRule() const;
    int GetBloodyTowerWinStar() const;
    Ref<DungeonWinParameter> GenerateBloodyWinParameter(const config::BloodyTowerFloorInfo& floorInfo,
                                                        Rewards rewardInfos) const;

    // For modes with results of their own: who won, how fast and how badly hurt.
    void Describe(DungeonWinParameter& result) const;

private:
    struct Earned {
        int base, bonus;
    };
    Earned Calculate(std::string_view what, int most, float bonusShare) const;

    Ref<battle::IBattleModeLogic> mode;
    Ref<dungeon::DungeonPlayTime> dungeonPlayTime;
    Ref<DungeonDamageTaken> dungeonDamageTaken;
    Ref<DungeonObjectiveManager> dungeonObjectiveManager;
    Ref<DungeonMonsterKilledManager> dungeonMonsterKilledManager;
    Ref<player_data::MainCharacterData> mainCharacterData;
    CallbackList<float> onUpdate;
    Rewards ListReward;
    std::set<items::BoostItemType> usedBoostItems;
    float mainMaxHp = 0, bonusExpGained = 0, bonusSoulGained = 0;
    int hpPotionsUsed = 0, resurrectionRemaining = 1, curStage = 0, curWave = 0;
    bool isDoubleExp = false, skillUsed = false, isDungeonEnd = false, isTestMode = false;
    bool enableSlowMotionWhenWin = true, isDelayReEnableInputWhenWin = false, isDelayShowWinUIUntilRelease = false;
};

Ref<DungeonDataManager> RunData();  // of the running battle, or none

}
