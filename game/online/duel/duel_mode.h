#pragma once
#include "game/config/dungeon_config.h"
#include "game/dungeon/modes/default_parts.h"
#include "game/online/arena/duel_records.h"

namespace battle {
class Entity;
}

// A duel: the player's hero against another player's, whom his mind leads.
namespace online {

// What a duel begins with: both heroes, and the opponent's place in the arena.
class ArenaModeParameter : public Object {
public:
    ArenaModeParameter(Ref<MainCharacterData> left, Ref<MainCharacterData> right, online::ArenaTier tier,
                       online::ArenaDivision division = online::ArenaDivision::FIVE, int rank = 0,
                       std::string opponentId = {})
        : leftData(std::move(left)),
          rightData(std::move(right)),
          ArenaTier(tier),
          ArenaDivision(division),
          rank(rank),
          OpponentId(std::move(opponentId)) {}
    // That duel is shown again, and nothing counts.
    Ref<ArenaModeParameter> Replay(Ref<online::ArenaReplayData> data, bool wasWon);
    bool IsReplay() const { return bool(ArenaReplayData); }

    Ref<MainCharacterData> leftData, rightData;  // the player's hero, his opponent
    online::ArenaTier ArenaTier;                 // the opponent's, as all that follows
    Ref<online::ArenaReplayData> ArenaReplayData;
    online::ArenaDivision ArenaDivision;
    int rank;  // among the champions; 0: none
    std::string OpponentId;
    std::string duelId;   // by which the server knows it
    bool wasWon = false;  // of a replay, whose fight may end otherwise under newer rules
};

class ArenaDungeonInfo : public config::IDungeonInfo {
public:
    ArenaDungeonInfo() { id = 200001; }
};

class ArenaEnvironmentAssetsPath : public battle::IBattleEnvironmentAssetsPath {
public:
    ArenaEnvironmentAssetsPath(Ref<config::IDungeonInfo> info, Ref<config::Stage> stage)
        : arenaDungeonInfo(std::move(info)), stage(std::move(stage)) {}
    std::string CameraPath() const override { return "MapConfig/Camera/camera_1"; }
    std::string TerrainPath() const override;  // with the season's banner
    std::string TerrainColliderPath() const override { return "MapConfig/Arena/TerrainCollider/arena_collider_1"; }
    std::string PrefabConfigMonsterSpawnPath() const override { return "MapConfig/Arena/Info/stageInfo"; }
    std::string StageCameraPath() const override { return "MapConfig/Arena/StageCamera/stageCamera_1"; }
    std::string EnvironmentInfluenceConfigPath() const override { return "MapConfig/Influence/Influence_1"; }
    Ref<dungeon::Configs::DungeonConfig> DungeonConfigAdapter(
        const Ref<dungeon::DungeonConfigInspector>& inspector) const override;

    static Vector3 HeroSpawnPosition();  // of the field that has been loaded
    static Vector3 EnemySpawnPosition();

private:
    Ref<config::IDungeonInfo> arenaDungeonInfo;
    Ref<config::Stage> stage;
};

// Multiplies a fighter's health, defence and attack as the opponent's tier has it.
void ArenaStatModify(const Ref<battle::Entity>& entity, bool isEnemy, ArenaTier tier);

// One duel, or its replay:
//     SignalManager::Get<LoadDungeonSignal>()->Dispatch(Make<ArenaModeLogic>(parameter));
class ArenaModeLogic : public dungeon::BasicModeLogic {
public:
    explicit ArenaModeLogic(Ref<ArenaModeParameter> parameter);

    battle::BattleMode BattleMode() const override { return battle::BattleMode::Arena; }
    Ref<player_data::MainCharacterData> MainCharacterData() const override { return Parameter->leftData; }
    items::SkillPreset GetPreset() const override { return items::SkillPreset::PVP; }
    bool IsReplay() const override { return Parameter->IsReplay(); }
    Ref<config::IDungeonInfo> FindDungeonInfo(int) const override { return CurrentlyEnterDungeonInfo(); }
    Ref<config::Stage> GetStageInfo(int) const override { return stage; }

    void FitOutDuellist(const Ref<battle::Entity>& fighter, bool isOpponent) const override;
    float KeennessOfMinds() const override;
    void OnStartLoadScene() override;  // a replay draws as its duel did
    void MapBindingContext(Context& context) override;
    Ref<config::MonsterData> GenerateMonsterData(int groupId, int subId, int level) override;  // raises: none comes
    bool IsCanResurrection() const override { return false; }
    int KeyRequire() const override;

    const Ref<ArenaModeParameter> Parameter;

private:
    Ref<config::Stage> stage;
};

Ref<ArenaModeParameter> RunningDuel();  // raises in any other mode

}
