// From a node's Enter button into its dungeon.
#include "game/analytics/ancient_events.h"
#include "game/analytics/general_events.h"
#include "game/analytics/run_events.h"
#include "game/app/feature.h"
#include "game/config/dungeon_config.h"
#include "game/doors/boost_items.h"
#include "game/doors/world_map_signals.h"
#include "game/dungeon/modes/adventure_mode.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/lobby/world_map/death_penalty.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/items/inventory.h"
#include "game/ui_services/common_popups.h"

namespace lobby {
namespace {

using items::BoostItemType;
using player_data::CurrentHero;
using services::Metric;

// Looks only at the switch, not at the stock, so callers must check the quantity themselves.
bool IsSelected(BoostItemType type) { return dungeon::IsUsedBoostItem(type, battle::BattleMode::Adventure); }

class NodeCommand : public Command {
protected:
    // Used for both the check and the payment, so the two can't differ in how they work out the
    // cost.
    int StaminaCost() { return WorldMapUtils::GetStaminaRequireToEnterNode(nodeId, *dungeons); }

    Inject<int> nodeId;
    Ref<config::DungeonConfig> dungeons = config::Dungeons();
    Ref<player_data::MainCharacterData> hero = CurrentHero();
};

// The gate before a dungeon: stamina, then room in the bag, then the death penalty. Nothing is
// paid here, so a refusal or a cancelled warning costs the player nothing.
class CheckEnterNodeCmd : public NodeCommand {
    Inject<EnterDungeonSignal> enter;

    void Execute() override {
        Log("enter node: {}", nodeId.Get());
        if (int(hero->stamina.CurrentKeyNow()) < StaminaCost()) return ui_services::Refuse("NOT_ENOUGH_STAMINA");
        if (items::EquipmentTools::IsBagFull()) return ui_services::Refuse("EQUIPMENT_INVENTORY_FULL");
        // The answer may come long after Execute has returned, so the lambda holds a Ref to the
        // command to keep enter and nodeId alive.
        AcceptDeathPenalty(dungeons->GetDungeonInfo(nodeId)->GetDifficulty(),
                           [self = Ref(this)] { self->enter->Dispatch(self->nodeId); });
    }
};

// Pays and loads without repeating the checks. Whoever dispatches EnterDungeonSignal must have
// made them, as CheckEnterNodeCmd does.
class EnterAdventureDungeonCmd : public NodeCommand {
    Inject<dungeon::LoadDungeonSignal> loadDungeon;

    void Execute() override {
        CheckAndConsumeBoostItem();
        hero->stamina.ConsumeKey(StaminaCost());
        // Follows both payments, so that tickets and stamina are covered by the same save.
        player_data::SaveSoon();
        SendMetrics();
        loadDungeon->Dispatch(Make<dungeon::AdventureModeLogic>(dungeons->GetDungeonInfo(nodeId)));
    }

    void CheckAndConsumeBoostItem() {
        using enum BoostItemType;
        // HpPotion is left out on purpose: entering a dungeon uses up tickets but no potions.
        for (BoostItemType type : {BonusExpGainTicket, BonusSoulGainTicket, AutoTicket}) {
            if (!IsSelected(type) || (type == BonusExpGainTicket && !dungeon::CanGainExp(*hero))) continue;
            // A ticket that is switched on but out of stock is switched off instead of consumed.
            // SendMetrics, which runs later, then no longer finds it selected.
            if (hero->inventoryData->GetQuantityOfBoostItem(type) < 1) dungeon::SetUseBoostItem(type, false);
            else hero->inventoryData->ConsumeBoostItem(type);
        }
    }

    void SendMetrics() {
        using namespace services;
        using enum BoostItemType;
        StartTrackEnterDungeonMode(BaseData(hero), Time::Now());
        Metric::Try([&] {
            // The potion switch can stay on with an empty stock, so the stock is checked as well
            // before a potion is reported as taken along.
            const bool hasPotion = hero->inventoryData->GetQuantityOfBoostItem(HpPotion) > 0;
            SendPlayerProgressionEnterDungeonMode({hero, nodeId}, IsSelected(BonusExpGainTicket),
                                                  IsSelected(BonusSoulGainTicket), hasPotion && IsSelected(HpPotion));
        });
        Metric::Try([&] { StartTrackPlayerProgressionDieInDungeonMode({hero, nodeId}); });
        Metric::Try([&] { StartTrackPlayerProgressionWinDungeonMode({hero, nodeId}, Time::Now()); });
        Metric::Try([&] { SendAncientsEnterPvE(hero); });
    }
};

void BindNodeEntry(Context& context) {
    context.commandBinder->Bind<CheckEnterNodeSignal>().To<CheckEnterNodeCmd>();
    context.commandBinder->Bind<EnterDungeonSignal>().To<EnterAdventureDungeonCmd>();
}
const app::Feature feature("node entry", BindNodeEntry);

}
}
