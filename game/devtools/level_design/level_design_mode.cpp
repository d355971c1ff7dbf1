/*
 * Supplies the rules of a dungeon under design by plugging test versions into the ordinary mode
 * logic. The constructor sets the asset paths, interface, win and lose logic, while
 * MapBindingContext chooses the last step of the setup. The dungeon record passed in is shared by
 * the paths, the interface and the monster lookup, so its fields must be filled in before the mode
 * is dispatched. Stages, monster levels and the layout's raw data come from the test tables.
 */
#include "game/devtools/level_design/level_design_mode.h"
#include "game/app/signals.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/config/dungeons/dungeon_tables.h"
#include "game/config/monster_config.h"
#include "game/devtools/test_scenes.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/layout/mix_adapter.h"
#include "game/dungeon/layout/raw_tables.h"
#include "game/dungeon/modes/adventure_monsters.h"
#include "game/dungeon/modes/try_modes.h"
#include "game/dungeon/setup/finish_setup.h"
#include "game/player_data/current_hero.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace devtools {
namespace {

using namespace dungeon;

Ref<config::TestLevelDesignDungeonConfig> Table() { return config::GetConfig<config::TestLevelDesignDungeonConfig>(); }

// The record names terrain, colliders and camera by their whole paths.
class TestLevelDesignBattleEnvironmentAssetsPath : public FolderAssetsPath {
public:
    using FolderAssetsPath::FolderAssetsPath;
    // There is no common folder to build on, since the paths below are taken from the record as
    // they are.
    std::string MapConfigFolder() const override { return {}; }
    std::string TerrainPath() const override { return info->terrainId; }
    std::string TerrainColliderPath() const override { return info->terrainColliderId; }
    std::string StageCameraPath() const override { return info->stageCameraId; }
    std::string PrefabConfigMonsterSpawnPath() const override { return info->nodeSpawner; }
    // The layout has two sources: the test table, wrapped as raw dungeon data, and the inspector
    // of the loaded prefab. The mix adapter joins them.
    Ref<Configs::DungeonConfig> DungeonConfigAdapter(const Ref<DungeonConfigInspector>& inspector) const override {
        return Make<MixDungeonConfigAdapter>(Make<TestLevelDesignConfigToRawDungeonConfigAdapter>(Table()), inspector);
    }
};

// Holds the key of a monster and looks its stats up in the test monster table when they are asked
// for, not on construction.
class TestLevelDesignModeFindMonsterLevelStats : public config::IFindLevelStats {
public:
    TestLevelDesignModeFindMonsterLevelStats(int groupId, int subId, int level, config::ScenarioDifficulty difficulty)
        : groupId(groupId), subId(subId), level(level), difficulty(difficulty) {}
    Ref<config::HeroLevelStats> HeroLevelStats() override {
        return config::GetConfig<config::TestLevelDesignMonsterConfig>()->FindMonsterStats(groupId, subId, level,
                                                                                           difficulty);
    }

private:
    int groupId, subId, level;
    config::ScenarioDifficulty difficulty;
};

class TestLevelDesignBattleInterfaceLogic : public TryBattleInterfaceLogic {
public:
    // The callback handed to the base class is the way out: it dispatches the signal that loads
    // the designer's scene again.
    explicit TestLevelDesignBattleInterfaceLogic(Ref<config::Dungeon> dungeon)
        : TryBattleInterfaceLogic(std::move(dungeon),
                                  [] { app::SignalManager::Get<LoadTestLevelDesignSceneSignal>()->Dispatch(); }) {}
    void Instantiate() override {
        // The base builds the usual interface first; the boss health display is an addition to it,
        // not a replacement.
        TryBattleInterfaceLogic::Instantiate();
        namespace Utils = ui_services::Utils;
        auto place = Utils::PopupsRoot(Utils::GetCamera(ui_services::PopupCamera::UI_1));
        Utils::AddChild("GUIPrefabs/Dungeon/TestBossHp", place);
    }
    std::string GetDungeonName() const override { return "Dungeon Name"; }
    std::string GetStageDesc() const override { return "Stage Desc"; }
    std::string StartWarningMainText() const override { return "Warning Main"; }
    std::string StartWarningSubText() const override { return "Warning Sub"; }
};

// Rates a win by three stars: all objectives met, time and damage taken. Its parameter holds these
// rules and what the run itself describes, and no rewards are put in here.
class OnTestLevelDesignWinLogic : public OnCharacterTestWinLogic {
    Ref<DungeonWinParameter> GenerateDungeonWinParameter() override {
        auto run = RunData();
        const float allowedLoss = float(run->GetDungeonConfig()->GetDungeonConfigConstant().ruleStarHpThreshold);
        // The loss is a share of the maximum health: 300 damage out of 1200 gives 0.25. The cast
        // keeps the division from being done in integers, and a maximum of 0 counts as no loss
        // instead of dividing by zero.
        const float loss = run->GetMaxHp() == 0 ? 0 : float(run->GetDamageTaken()) / run->GetMaxHp();
        auto result = Make<DungeonWinParameter>(StarRuleList{
            Make<CompleteAllObjectiveStarRule>(),
            Make<ClearWithinTimeStarRule>(float(Table()->GetDungeonById(0)->averageTime), float(run->GetTimePlayed())),
            Make<DamageTakenStarRule>(allowedLoss, loss),
        });
        run->Describe(*result);
        return result;
    }
};

class TestLevelDesignFinishSetupDungeonCmd : public BaseFinishSetupDungeonCmd {
    // The empty override means that this step of the setup starts no music.
    void PlayBgm() override {}
};

}

// The parameter hides the member of the same name in this body, but both refer to the same record.
TestLevelDesignModeLogic::TestLevelDesignModeLogic(const Ref<config::Dungeon>& dungeonInfo)
    : BasicModeLogic(dungeonInfo), table(Table()), dungeonInfo(dungeonInfo) {
    assetsPath = Make<TestLevelDesignBattleEnvironmentAssetsPath>(dungeonInfo);
    interfaceLogic = Make<TestLevelDesignBattleInterfaceLogic>(dungeonInfo);
    winLogic = Make<OnTestLevelDesignWinLogic>();
    loseLogic = Make<OnCharacterTestLoseLogic>();
}

Ref<player_data::MainCharacterData> TestLevelDesignModeLogic::MainCharacterData() const {
    return player_data::CurrentHero();
}

// The result is never null: the stage asked for, else stage 0, else a blank one. An unknown id 7
// therefore plays as stage 0, and a table without stage 0 still yields an object.
Ref<config::Stage> TestLevelDesignModeLogic::GetStageInfo(int stageId) const {
    if (auto stage = table->FindStageById(stageId)) return stage;
    auto first = table->FindStageById(0);
    return first ? first : Make<config::Stage>();
}

// Two tables meet here: the stats that depend on level and difficulty come from the designer's
// monster table, the basic ones from the lookup of the adventure mode. A monster must therefore be
// known to both.
Ref<config::MonsterData> TestLevelDesignModeLogic::GenerateMonsterData(int groupId, int subId, int level) {
    return Make<config::MonsterData>(
        groupId, subId, level,
        Make<TestLevelDesignModeFindMonsterLevelStats>(groupId, subId, level, dungeonInfo->GetDifficulty()),
        Make<AdventureModeFindMonsterBasicStats>(groupId, subId));
}

void TestLevelDesignModeLogic::MapBindingContext(Context& context) {
    BeginTrySetup(context).To<TestLevelDesignFinishSetupDungeonCmd>();
}

}
