// From a floor's start button into its battle.
#include "game/analytics/ancient_events.h"
#include "game/analytics/metric.h"
#include "game/analytics/run_events.h"
#include "game/app/feature.h"
#include "game/config/dungeons/tower_config.h"
#include "game/doors/deeds.h"
#include "game/doors/tower_signals.h"
#include "game/doors/tower_utils.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/live/seasons/anniversary.h"
#include "game/lobby/tower/tower_mode.h"
#include "game/online/arena/arena_state.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/common_popups.h"

namespace lobby {
namespace {

using player_data::CurrentHero;

// Turns a floor number into that floor's info. A refusal ends the command, so
// EnterBloodyTowerSignal goes out only to a player with a valid arena key and a bag that isn't
// full. The key is asked about first, so a player who fails both tests is told only of the key.
class CheckEnterBloodyTowerFloorCmd : public Command {
    Inject<int> floor;
    Inject<EnterBloodyTowerSignal> enter;

    void Execute() override {
        if (!online::ArenaUtilities::IsValidArenaKey()) return ui_services::Refuse("NOT_ENOUGH_ARENA_KEY");
        auto info = BloodyTowerUtils::GetBloodyTowerConfig()->GetBloodyTowerFloorInfo(floor);
        Log("enter floor: {}", floor.Get());
        if (items::EquipmentTools::IsBagFull()) return ui_services::Refuse("EQUIPMENT_INVENTORY_FULL");
        enter->Dispatch(info);
    }
};

// Runs once the checks have passed. The hero's arena and tower records and the quest take note of
// the entry before the save is asked for and the dungeon load is dispatched. The floor's info
// travels on inside the mode logic, which serves the whole battle.
class EnterBloodyTowerCmd : public Command {
    Inject<config::BloodyTowerFloorInfo> info;
    Inject<dungeon::LoadDungeonSignal> loadDungeon;
    Inject<live::UpdateFirstAnniversaryQuestProgressSignal> progress;

    void Execute() override {
        auto hero = CurrentHero();
        hero->duelArenaData->OnEnterTower();
        hero->bloodyTowerProgressData->OnEnterTower();
        progress->Dispatch(live::QuestType::PLAY_TOWER, 1);
        player_data::SaveSoon();
        loadDungeon->Dispatch(Make<dungeon::BloodyTowerModeLogic>(info.Get()));
        services::SendPlayerProgressionEnterTowerMode({hero, info->id});
        services::Metric::Try([&] { services::SendAncientsEnterPvE(hero); });
    }
};

class UnlockTowerByLevelCmd : public Command {
    Inject<int> level;
    void Execute() override { BloodyTowerUtils::CheckUnLockBloodyTower(*BloodyTowerUtils::Progress(), level); }
};

void BindTowerEntry(Context& context) {
    context.commandBinder->Bind<CheckEnterBloodyTowerFloorSignal>().To<CheckEnterBloodyTowerFloorCmd>();
    context.commandBinder->Bind<EnterBloodyTowerSignal>().To<EnterBloodyTowerCmd>();
    context.commandBinder->Bind<player_data::LevelReachedSignal>().To<UnlockTowerByLevelCmd>();
    // The tower can open in two ways: by a level reached, through the command above, or by an
    // adventure won, whose number is ignored here.
    context.injectionBinder->Get<live::OnAdventureWonSignal>()->Add([](int) { BloodyTowerUtils::CheckUnlockTower(); });
}
const app::Feature feature("tower entry", BindTowerEntry);

}
}
