/*
 * Builds the tutorial battle from the adventure battle, giving it the tutorial dungeon and a
 * character made for it. The constructor hands both to the base class and then sets the interface
 * and win logic that take away pausing, advertising and earnings. AddLastStep puts in a finishing
 * command that leaves the loading screen to the script.
 */
#include "game/lessons/tutorial_mode.h"
#include "engine/scene/context.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/modes/try_modes.h"
#include "game/dungeon/setup/finish_setup.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"

namespace tutorial {
namespace {

class TutorialInterfaceLogic : public dungeon::AdventureBattleInterfaceLogic {
public:
    using AdventureBattleInterfaceLogic::AdventureBattleInterfaceLogic;
    bool CanBePaused() const override { return false; }
    bool EnableStartWarning() const override { return false; }
    void InstantiateButtonInWinPopup(const Ref<GameObject>&) override {}
    void SetActiveButtonInWinPopup(bool) override {}
    bool IsEnableWatchAdsToDoubleReward() const override { return false; }
};

class TutorialWinLogic : public dungeon::OnCharacterTestWinLogic {
    void OnExecute() override {
        // The save is asked for before the base class handles the win, so it does not wait on
        // anything done there.
        player_data::SaveNow();
        OnCharacterTestWinLogic::OnExecute();
    }
    Ref<dungeon::DungeonWinParameter> GenerateDungeonWinParameter() override {
        auto result = dungeon::RunData()->GenerateWinParameter(0, 0);
        // The generated parameter keeps its other fields; experience, souls and rewards are
        // emptied so that it reports no earnings.
        result->expCollected = result->expBonus = result->soulCollected = result->soulBonus = 0;
        result->rewards.clear();
        return result;
    }
};

class TutorialFinishSetupDungeonCmd : public dungeon::AdventureModeFinishSetupDungeonCmd {
    bool DestroyLoadingScreen() override { return false; }  // the script lifts it, once it has hidden the controls
};

}

TutorialModeLogic::TutorialModeLogic()
    : AdventureModeLogic(config::Dungeons()->GetTutorialDungeon(),
                         player_data::UserDataUtils::GetTutorialMainCharacterData()) {
    interfaceLogic = Make<TutorialInterfaceLogic>(Cast<config::Dungeon>(CurrentlyEnterDungeonInfo()));
    winLogic = Make<TutorialWinLogic>();
}

void TutorialModeLogic::AddLastStep(CommandBinding& steps) const { steps.To<TutorialFinishSetupDungeonCmd>(); }

}
