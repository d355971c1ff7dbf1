#pragma once
#include "game/devtools/test_scenes.h"
#include "game/dungeon/modes/try_modes.h"

// Watching monsters fight: a field without stages, on which a developer spawns whom he wants to see.
namespace devtools {

// A try with the account's current hero. The run lasts until the pause leads back to the scene that it was opened from.
class TestAIBattleModeLogic : public dungeon::TryModeLogic {
public:
    TestAIBattleModeLogic(TestAIInMode mode, config::ScenarioDifficulty difficulty,  // the tower has only its own
                          const std::string& from = "AIPrepareScene");

    battle::BattleMode BattleMode() const override;
    Ref<config::IDungeonInfo> CurrentlyEnterDungeonInfo() const override { return dungeonInfo; }
    Ref<config::IDungeonInfo> FindDungeonInfo(int) const override { return dungeonInfo; }
    std::vector<std::string> MonstersBesideTheLayout() const override { return {}; }
    Ref<config::MonsterData> GenerateMonsterData(int groupId, int subId, int level) override;

protected:
    void ProtectMapBindingContext(Context& context) override;
    virtual void AddPanelStep(CommandBinding& steps) const;

private:
    const TestAIInMode mode;
    Ref<config::IDungeonInfo> dungeonInfo;
};

}
