/*
 * Keeps the state of one run and turns it into results. Update feeds the clock, the damage system
 * feeds the trackers once CountDamageAndDeaths has been called, and the setters collect bonuses
 * and rewards. In the campaign three point figures add up to the stars of GetStar, which Calculate
 * weighs with objectives and kills into experience and soul; GenerateWinParameter gathers the
 * outcome. Tower floors are judged by star rules alone. Results are computed when asked for, so
 * they are final only once the trackers have stopped.
 */
#include "game/dungeon/dungeon_data_manager.h"
#include "engine/core/random.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/hits/damage_system.h"
#include "game/config/dungeon_config.h"
#include "game/config/dungeons/tower_config.h"
#include "game/config/heroes/memory_shard_config.h"
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"

namespace dungeon {

Ref<DungeonDataManager> RunData() {
    return DungeonService::GetEntry<DungeonDataManager>(DungeonBlackBoardName::DUNGEON_DATA_MANAGER);
}

constexpr int fullPoints = 1000, pointsPerSecondLate = 10;
constexpr int twoStarsAbove = 2500, threeStarsAbove = 2900;

DungeonDataManager::DungeonDataManager()
    : mode(RunningMode()),
      dungeonPlayTime(Make<dungeon::DungeonPlayTime>()),
      dungeonDamageTaken(Make<DungeonDamageTaken>()),
      dungeonObjectiveManager(Make<DungeonObjectiveManager>()),
      dungeonMonsterKilledManager(Make<DungeonMonsterKilledManager>()) {
    // Without a battle mode the hero stays unset too, and then neither GetNode nor GetDisplayName
    // may be called.
    if (mode) mainCharacterData = mode->MainCharacterData();
    if (auto signals = DungeonService::Signals())
        signals->Get<OnChangeMaxHealthSignal>()->Add(this, &DungeonDataManager::SetMaxHp);
}

void DungeonDataManager::SetUseBoostItem(items::BoostItemType type, bool used) {
    if (used) usedBoostItems.insert(type);
    else usedBoostItems.erase(type);
}

void DungeonDataManager::SetDoubleExp() {
    isDoubleExp = true;
    // One whole share more, added to the others: with a bonus of 0.3 already there, the bonus
    // becomes 130 % of the base.
    bonusExpGained += 1;
}

void DungeonDataManager::CountDamageAndDeaths() {
    using Damage = DamageCalculationSystem;
    Damage::ListenOnBeDealDamage({this, [this](int target, int, float damage, DamageSource) {
                                      dungeonDamageTaken->OnEntityBeDealDamage(target, damage);
                                  }});
    Damage::ListenToEntityDeath(
        {dungeonObjectiveManager, &DungeonObjectiveManager::DamageCalculationSystemOnEntityDeathEvent});
    Damage::ListenToEntityDeath(
        {dungeonMonsterKilledManager, &DungeonMonsterKilledManager::DamageCalculationSystemOnEntityDeathEvent});
}

void DungeonDataManager::Update(float deltaTime) {
    // The clock goes first, so that listeners who ask for the time played get it with this step
    // included.
    dungeonPlayTime->Update(deltaTime);
    onUpdate(deltaTime);
}

std::string DungeonDataManager::GetDisplayName() const { return mainCharacterData->displayName; }

int DungeonDataManager::GetNode() const { return mode->CurrentlyEnterDungeonId(); }

// ---- The campaign

Ref<config::DungeonConfig> DungeonDataManager::GetDungeonConfig() const { return config::Dungeons(); }

Ref<config::Dungeon> DungeonDataManager::GetDungeon() const {
    return Cast<config::Dungeon>(mode->CurrentlyEnterDungeonInfo());
}

int DungeonDataManager::DungeonMaxMonster() const {
    int monsters = 0;
    for (int stageId : GetDungeon()->stageIds)
        for (auto& goal : GetDungeonConfig()->GetStageInfo(stageId)->goals)
            monsters += Make<StageGoal>(0, goal)->GetRequire();
    return monsters;
}

int DungeonDataManager::CalculateDungeonDamageTakenToPoint() const {
    float damage = float(GetDamageTaken());
    float half = mainMaxHp * 0.5f;
    // Up to half the maximum health costs nothing; beyond that the points may fall below zero.
    // With 200 health, 100 damage gives 1000 points and 150 gives -500. Testing this first also
    // means that an unset maximum with no damage counts as full, and the next line keeps one with
    // damage from dividing by zero.
    if (damage <= half) return fullPoints;
    if (half == 0) return 0;
    return ToWhole(fullPoints - damage / half * fullPoints);
}

// The same for every run, and the thresholds for the stars count on it: without these points no
// run could pass 2500.
int DungeonDataManager::CalculateDungeonItemUsedToPoint() const { return fullPoints; }

int DungeonDataManager::CalculateDungeonTimePlayToPoint() const {
    // Being early brings nothing extra, and being late has no lower limit: 15 seconds over the
    // average gives 850, 130 seconds over gives -300.
    return fullPoints - pointsPerSecondLate * std::max(0, GetTimePlayed() - GetDungeon()->averageTime);
}

int DungeonDataManager::GetStar() const {
    std::int64_t total = std::int64_t(CalculateDungeonDamageTakenToPoint()) + CalculateDungeonItemUsedToPoint() +
                         CalculateDungeonTimePlayToPoint();
    // Both limits are exclusive. With full points for damage, 9 seconds late makes 2910 and three
    // stars, 10 seconds late makes 2900 and two, and 50 seconds late makes 2500 and one.
    if (total > threeStarsAbove) return 3;
    return total > twoStarsAbove ? 2 : 1;
}

// Each objective brings a fifth and each star a twentieth; the monsters share what the objectives leave of 85 %.
DungeonDataManager::Earned DungeonDataManager::Calculate(std::string_view what, int most, float bonusShare) const {
    int objectives = dungeonObjectiveManager->GetNumOfObjectiveCompleted();
    int monsters = DungeonMaxMonster();
    // Kills beyond what the goals ask for earn nothing, so extra monsters cannot raise the share.
    int killed = std::max(0, std::min(dungeonMonsterKilledManager->GetListMonsterKilledExcludeSpawner(), monsters));
    int star = GetStar();

    // The more objectives are done, the less the monsters are worth. For a maximum of 1000 with 2
    // objectives, 5 of 10 monsters and 2 stars: 400 from objectives, 45 % or 450 halved to 225
    // from monsters, 100 from stars, so 725 in all.
    float monsterShare = float(double(0.85f) - 0.2 * objectives);
    float fromObjectives = float(most) * 0.2f * float(objectives);
    float fromMonsters = monsters == 0 ? 0 : float(most) * monsterShare / float(monsters) * float(killed);
    float fromStars = float(most) * 0.05f * float(star);
    int sum = ToWhole(fromObjectives + fromMonsters + fromStars);
    bool anyoneToBeat = monsters > 0;
    // The base stays between 0 and the maximum, and is 0 when the goals ask for no monsters,
    // whatever the objectives and stars bring. The bonus is taken from this limited base and may
    // itself exceed the maximum.
    int base = anyoneToBeat ? std::max(0, std::min(sum, most)) : 0;
    int bonus = ToWhole(bonusShare * float(base));

    Log("Max{0}: {2}|NumofObjectiveCompleted: {3}|dungeonMaxMonster: {4}|monsterKilled: {5}|star: {6}|"
        "{1}FromObjective: {7}|{1}FromMonster: {8}|{1}FromStar: {9}|base{0}: {10}|bonus{0}: {11}",
        what, ToLower(what), most, objectives, monsters, killed, star, ToText(fromObjectives), ToText(fromMonsters),
        ToText(fromStars), base, bonus);
    return {base, bonus};
}

void DungeonDataManager::CalculateExp(int& baseExp, int& bonusExp) const {
    Earned exp = Calculate("Exp", GetDungeon()->maxExp, bonusExpGained);
    baseExp = exp.base;
    bonusExp = exp.bonus;
}

void DungeonDataManager::CalculateSoul(int& baseSoul, int& bonusSoul) const {
    Earned soul = Calculate("Soul", GetDungeon()->maxSoul, bonusSoulGained);
    baseSoul = soul.base;
    bonusSoul = soul.bonus;
}

Ref<config::MemoryShardInfo> DungeonDataManager::GetShardDrop() const {
    auto shard = config::GetConfig<config::MemoryShardConfig>()->GetShardDropByDungeon(GetNode());
    if (!shard || mainCharacterData->inventoryData->HasCollectedShard(shard->mirror, shard->shard)) return {};
    int draw = gameRandom.Range(0, 100);
    // The second test matters for a draw of 0, which would otherwise grant a shard whose rate is
    // 0.
    return draw <= shard->rate && shard->rate >= 1 ? shard : nullptr;
}

void DungeonDataManager::Describe(DungeonWinParameter& result) const {
    result.name = GetDisplayName();
    result.expBefore = mainCharacterData->GetExp();
    result.damageTaken = GetDamageTaken();
    result.battleTime = GetTimePlayed();
}

Ref<DungeonWinParameter> DungeonDataManager::GenerateWinParameter(int damageTaken, int seconds) const {
    float allowedLoss = float(GetDungeonConfig()->GetDungeonConfigConstant().ruleStarHpThreshold);
    // A share of the maximum health, to be compared with the threshold: 50 damage of 200 is 0.25.
    // An unknown maximum counts as no loss.
    float loss = mainMaxHp == 0 ? 0 : float(damageTaken) / mainMaxHp;

    auto result = Make<DungeonWinParameter>(StarRuleList{
        Make<CompleteAllObjectiveStarRule>(),
        Make<ClearWithinTimeStarRule>(float(GetDungeon()->averageTime), float(seconds)),
        Make<DamageTakenStarRule>(allowedLoss, loss),
    });
    // This writes the trackers' own damage and time, so the values passed in have to be set after
    // it.
    Describe(*result);
    result->dungeonId = GetNode();
    result->damageTaken = damageTaken;
    result->battleTime = seconds;
    CalculateExp(result->expCollected, result->expBonus);
    CalculateSoul(result->soulCollected, result->soulBonus);
    result->rewards = ListReward;
    // Drawn anew on each call, so two results of the same run may differ in their shard. Make the
    // result once and pass it on.
    result->memoryShardInfo = GetShardDrop();
    result->isDoubleExpBuff = isDoubleExp;
    return result;
}

// ---- The tower

StarRuleList DungeonDataManager::GetBloodyTowerStarRule() const {
    // Reads the run as it stands, so a star for time can still be lost while the clock runs.
    return {Make<ClearWithinTimeStarRule>(towerStarSeconds, float(GetTimePlayed())),
            Make<NoHpPotionUsedStarRule>(hpPotionsUsed, 0), Make<NoUsedSkillStar>(!skillUsed)};
}

int DungeonDataManager::GetBloodyTowerWinStar() const {
    return int(std::ranges::count_if(GetBloodyTowerStarRule(), [](auto& rule) { return rule->IsComplete(); }));
}

Ref<DungeonWinParameter> DungeonDataManager::GenerateBloodyWinParameter(const config::BloodyTowerFloorInfo& floorInfo,
                                                                        Rewards rewardInfos) const {
    auto result = Make<DungeonWinParameter>(GetBloodyTowerStarRule());
    Describe(*result);
    result->dungeonId = floorInfo.id;
    // The soul is the floor's fixed gift; neither stars nor bonus shares change it.
    result->soulCollected = floorInfo.giftPassFloor;
    result->rewards = std::move(rewardInfos);
    return result;
}

}
