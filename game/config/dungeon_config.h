#pragma once
#include "game/config/config_manager.h"
#include "game/records/scenario_difficulty.h"

namespace config {

ENUM(DungeonMode, SCENARIO = 0, TUTORIAL, TOWER)
ENUM(NodeBonusRewardType, None = 0, Soul, Exp, Equipment)

// The dungeon of any battle mode, as a dungeon run reads it. Asset names are completed by the mode.
class IDungeonInfo : public Object {
    RECORD(IDungeonInfo)
    FIELD(int, id) = 0;
    FIELD(std::string, cameraId);
    FIELD(std::string, terrainId);
    FIELD(std::string, terrainColliderId);
    FIELD(std::string, stageCameraId);
    FIELD(std::string, heroSpawnLocation);
    FIELD(std::vector<int>, stageIds);  // in the order in which they are played
    FIELD(std::vector<int>, gateIds);
    FIELD(std::vector<int>, stageActivatorIds);
    FIELD(std::string, nodeSpawner);  // the dungeon's layout
    FIELD(std::string, movementInfluenceId);
    FIELD(std::string, difficulty);
    FIELD(int, nodeOrder) = 0;
    FIELD(int, mapId) = 0;
    FIELD(int, maxPotion) = 0;

    ScenarioDifficulty GetDifficulty() const { return ToEnum(difficulty, ScenarioDifficulty::NORMAL); }
    virtual bool MayMimicAppear() const { return false; }
    virtual float MimicAppearRate() const { return 0; }
    virtual std::string MimicId() const;  // raises where no mimic can be
};

// A node of the world map. Its id is kept in saves.
class Dungeon : public IDungeonInfo {
    RECORD(Dungeon, IDungeonInfo)
    FIELD(std::string, mode);
    FIELD(std::string, name);
    FIELD(std::string, bonusType);
    FIELD(int, maxExp) = 0;
    FIELD(int, maxSoul) = 0;
    FIELD(int, staminaRequire) = 1;
    FIELD(int, averageTime) = 0;             // seconds that a good run takes
    FIELD(double, statScale) = 0;            // on attack, defence and health of all its monsters
    FIELD(std::vector<std::string>, mimic);  // none, or ["id=50_1_12", "rate=0.05"]

    DungeonMode GetMode() const;
    NodeBonusRewardType GetNodeBonusRewardType() const { return ToEnum(bonusType, NodeBonusRewardType::None); }
    void ParseMimicValue();
    bool MayMimicAppear() const override { return mimicMayAppear; }
    float MimicAppearRate() const override { return mimicAppearRate; }
    std::string MimicId() const override { return mimicId; }

private:
    std::string mimicId;
    float mimicAppearRate = 0;
    bool mimicMayAppear = false;
};

// What ends a stage with a victory: KillEnemyOfSpecificId.1_2_3.5 has the cookies 1_2_3 and 5.
struct Goal {
    explicit Goal(std::string rawValue);
    std::string name, rawValue;
    std::vector<std::string> cookies;
};

// What ends a stage with a defeat: CountdownTimer_120 has the cookie 120.
struct LosingCondition {
    static constexpr const char *HERO_DEAD = "HeroDead", *COUNTDOWN_TIMER = "CountdownTimer";
    explicit LosingCondition(std::string rawValue);
    std::string name, rawValue;
    std::vector<std::string> cookies;
};

class Stage : public Object {
    RECORD(Stage)
    FIELD(int, id) = 0;
    FIELD(std::vector<std::string>, goals);
    FIELD(std::vector<std::string>, losingConditions);
    FIELD(std::vector<int>, challengeIds);

    void ProcessGoals();
    void ProcessLosingConditions();
    const std::vector<Goal>& Goals() const { return processedGoals; }
    const std::vector<LosingCondition>& LosingConditions() const { return processedLosingConditions; }

private:
    std::vector<Goal> processedGoals;
    std::vector<LosingCondition> processedLosingConditions;
};
void ProcessStages(const OrderedMap<Ref<Stage>>& stages);  // for a table that has been read

class MapInfo : public Object {
    RECORD(MapInfo)
    FIELD(int, id) = 0;
    FIELD(std::string, name);
};

class ScenarioDifficultyInfo : public Object {
    RECORD(ScenarioDifficultyInfo)
    FIELD(std::string, difficulty);
    FIELD(int, requireStar) = 0;  // campaign stars that open it
    FIELD(bool, enable) = false;
    ScenarioDifficulty GetDifficulty() const { return ToEnum(difficulty, ScenarioDifficulty::NORMAL); }
};

struct DungeonConfigConstant {
    RECORD(DungeonConfigConstant)
    FIELD(double, ruleStarHpThreshold) = 0;  // share of the hero's health that the damage-taken star allows
    FIELD(bool, enableResurrectionInDungeon) = false;
};

struct MimicConfig {
    RECORD(MimicConfig)
    FIELD(int, randomEquipmentId) = 0;
};

// The campaign: maps, their dungeons in each difficulty, and the stages that these run.
class DungeonConfig : public IConfig {
    RECORD(DungeonConfig)
    FIELD(OrderedMap<DungeonConfigConstant>, constants);
    FIELD(OrderedMap<Ref<Dungeon>>, dungeons);
    FIELD(OrderedMap<Ref<Stage>>, stages);
    FIELD(OrderedMap<Ref<MapInfo>>, map);
    FIELD(OrderedMap<MimicConfig>, mimics);
    FIELD(OrderedMap<Ref<ScenarioDifficultyInfo>>, difficulty);
    FIELD(OrderedMap<Ref<Dungeon>>, dungeonTutorial);

    void OnMapValue(std::string_view content) override;

    Ref<MapInfo> GetFirstMap() const;  // by id
    Ref<MapInfo> GetHighestMap() const;
    Ref<MapInfo> GetMapInfo(int mapId) const;

    // Campaign dungeons ascending by id, and single ones; by id the tutorial's are found too.
    const std::vector<Ref<Dungeon>>& GetListDungeons(int mapId, ScenarioDifficulty difficulty) const;
    Ref<Dungeon> GetDungeonInfo(int id) const;
    Ref<Dungeon> GetDungeonInfo(int mapId, int nodeOrder, ScenarioDifficulty difficulty) const;
    std::optional<int> ParseNodeId(std::string_view text) const;  // of 3_10_HARD; what names no node is logged
    std::vector<int> DungeonIds() const;
    Ref<Dungeon> GetTutorialDungeon() const { return tutorial; }
    int GetMapIdOf(int dungeonId) const;                  // raises for an unknown one
    int GetDungeonIdOfLastDungeonOfMap(int mapId) const;  // -1 when there is none
    int GetDungeonIdOfLastDungeonOfMap(int mapId, ScenarioDifficulty difficulty) const;
    int GetDungeonIdOfFirstDungeonOfMap(int mapId, ScenarioDifficulty difficulty) const;  // 0 when there is none

    Ref<Stage> GetStageInfo(int stageId) const;  // raises for an unknown one
    Ref<ScenarioDifficultyInfo> GetDifficultyInfo(ScenarioDifficulty difficulty) const;
    const DungeonConfigConstant& GetDungeonConfigConstant() const { return constants.At("0"); }

private:
    OrderedMap<std::vector<Ref<Dungeon>>> tableMap;  // 3_HARD
    OrderedMap<Ref<Dungeon>> nodes;                  // 3_10_HARD
    Ref<Dungeon> tutorial;
};

inline Ref<DungeonConfig> Dungeons() { return GetConfig<DungeonConfig>(); }

}
