#pragma once
#include "game/dungeon/modes/adventure_mode.h"

namespace config {
class TestLevelDesignDungeonConfig;
}

namespace devtools {
using namespace engine;

// Plays a dungeon that a level designer has put together, by the tables made for that. Nothing is won in it, and its
// exits lead back to the designer's scene.
//     SignalManager::Get<LoadDungeonSignal>()->Dispatch(Make<TestLevelDesignModeLogic>(dungeonInfo));
class TestLevelDesignModeLogic : public dungeon::BasicModeLogic {
public:
    explicit TestLevelDesignModeLogic(const Ref<config::Dungeon>& dungeonInfo);  // with whole resource paths

    battle::BattleMode BattleMode() const override { return battle::BattleMode::Adventure; }
    Ref<player_data::MainCharacterData> MainCharacterData() const override;
    Ref<config::IDungeonInfo> FindDungeonInfo(int) const override { return dungeonInfo; }
    Ref<config::Stage> GetStageInfo(int stageId) const override;  // stage 0, or an empty one, for an unknown one

    void MapBindingContext(Context& context) override;
    Ref<config::MonsterData> GenerateMonsterData(int groupId, int subId, int level) override;

    bool IsCanResurrection() const override { return true; }
    int KeyRequire() const override { return 0; }

private:
    Ref<config::TestLevelDesignDungeonConfig> table;
    Ref<config::Dungeon> dungeonInfo;
};

}
