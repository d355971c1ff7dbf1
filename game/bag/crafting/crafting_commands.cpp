/*
 * Starts and receives crafts, salvages equipment, sells powder and gives the first gifts, with one
 * command for each signal bound at the end. A craft passes through two commands: CraftItemCmd
 * takes soul and powder and records the craft as running, and ReceiveCraftItemCmd later rolls the
 * item, stores it and clears the record. Salvage rolls powder out of the chosen items, grants it
 * and then deletes them. The commands work on the current hero's data, and the choice of items to
 * salvage lives in CraftChoice(). Signals that tell of a change go out after the data has changed,
 * so that listeners read the new state.
 */
#include "game/analytics/ancient_events.h"
#include "game/analytics/item_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/bag/crafting/craft_rules.h"
#include "game/bag/rewards/granting.h"
#include "game/bag/runes/rune_utils.h"
#include "game/doors/payment.h"
#include "game/items/equipment/item_logic.h"
#include "game/items/equipment/seeded_roll.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/goals/achievement_listeners.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/news.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/sound_manager.h"

namespace items {
namespace {

using app::Service;
using app::SignalManager;
using player_data::GiveRewards;
using player_data::ItemInfo;
using player_data::ItemList;
using player_data::ItemType;
using player_data::RewardReason;
using player_data::SaveSoon;
using ui_services::Refuse;
namespace DailyQuest = player_data::DailyQuest;

class CraftingCommand : public Command {
protected:
    // Looked up when the command is made, so that all steps of one command work on the same hero.
    Ref<player_data::MainCharacterData> hero = player_data::CurrentHero();
};

class ClaimCraftInitRewardsCmd : public CraftingCommand {
    Inject<CraftFeature> feature;

    void Execute() override {
        // Each feature, crafting or salvage, has its own claim, so the signal can be sent at every
        // opening of a tab and the gift still comes once.
        if (hero->craftingData->IsClaimedInitRewards(feature)) return;
        ItemList rewards;
        for (auto* row : CraftUtils::GetConfig()->GetInitRewards(feature)) rewards.push_back(row->ParseToItemInfo());
        if (!rewards.empty()) GiveRewards(rewards, RewardReason::CraftInitReward);
        // Claimed even when the config has no rows for the feature; the check above then ends
        // later calls early.
        hero->craftingData->ClaimInitRewards(feature);
        SaveSoon();
    }
};

class CraftItemCmd : public CraftingCommand {
    Inject<CraftItemParameter> parameter;
    Inject<OnUpdateCraftingDataSignal> updateDataSignal;

    void Execute() override {
        auto& item = parameter->item;
        // Recipe and look together name a running craft. This comes before the payment, so a
        // refused repeat costs no soul.
        if (hero->craftingData->IsCrafting(item->RecipeID, item->VisualID)) return Refuse("CRAFT_ALREADY_RUNNING");
        auto logic = CraftUtils::GetCraftingLogic(item);
        // Start is handed over as a callback: the craft is recorded and its powder taken only when
        // the payment calls it. The lambda holds its own Ref to logic, which would otherwise end
        // with Execute.
        SignalManager::Get<shop::CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(
            shop::Currency::Soul, logic->GetSoulCost(), [this, logic] { Start(*parameter->item, *logic); },
            shop::Reason::CraftItem);
    }

    void Start(const CraftableItem& item, const ItemCraftingLogic& logic) {
        hero->craftingData->CraftItem(item.RecipeID, item.VisualID, app::TimeUtils::CurrentTimeInSecond());
        for (auto& required : logic.GetRequiredMaterials())
            hero->inventoryData->ConsumeMaterial(required->type, required->rarity, required->quantity);
        player_data::NewItems()->SetSeen(ItemType::CraftingMaterial);
        SaveSoon();
        // Sent after the craft is recorded and the powder taken, because the crafting popup
        // answers by listing the inventory again.
        updateDataSignal->Dispatch();
        player_data::EquipmentCraftListener().OnCraft(item.ItemType, item.Rarity);
        services::SendCoreLoopCraft(services::CoreloopData(hero), item.RawSubType, ToText(item.Rarity));
        if (item.EquipmentType == EquipmentType::ANCIENT)
            services::SendAncientCraft(services::BaseData(hero),
                                       services::AncientEquipmentMetric::Of(1, item.VisualID));
    }
};

// The craft keeps running until its item is safe in the bag.
class ReceiveCraftItemCmd : public CraftingCommand {
    Inject<ReceiveCraftItemParams> parameter;
    Inject<OnCraftItemSuccessSignal> onSuccess;

    void Execute() override {
        const auto progress = parameter->Progress;
        auto* recipe = CraftUtils::GetConfig()->GetCraftRecipe(progress.recipeId);
        // Without its recipe the item can't be rebuilt, so the craft is left running and nothing
        // is sent.
        if (!recipe) return LogError("Not found craft recipe: {}", progress.recipeId);
        // The item is built again from the two saved ids. An empty result from Store means that it
        // found no room, and then the record of the craft stays, to be received later. The
        // remaining time plays no part here, as crafting at once receives a craft right after
        // starting it.
        if (auto received = Store(Roll(Make<CraftableItem>(*recipe, progress.visualId)))) {
            hero->craftingData->ReceiveItem(progress.recipeId, progress.visualId);
            SaveSoon();
            SignalManager::Get<ShowCraftItemSuccessPopupSignal>()->Dispatch({received, parameter->callback});
        }
        onSuccess->Dispatch();
    }

    // Equipment draws from a seed kept for its type and rarity; a rune goes in with no seed.
    Ref<ICollectData> Roll(const Ref<CraftableItem>& item) {
        auto logic = CraftUtils::GetCraftingLogic(item);
        std::optional<int> seed;
        if (item->ItemType == ItemType::Equipment) {
            auto key = CraftRandomSeedKey(item->EquipmentType, item->Rarity);
            seed = hero->GetRandomSeedData()->craftRandomSeedData.GetRandomSeed(key);
        }
        // A named local, so that it lives until Craft() has drawn; a temporary would be gone
        // before.
        SeededRoll roll(seed);
        return logic->Craft();
    }

    // Craft() must give a rune or equipment, since whatever is not a rune is read as equipment
    // without a further check.
    Ref<ICollectData> Store(const Ref<ICollectData>& crafted) {
        if (auto rune = Cast<Rune>(crafted)) return AddRune(rune);
        return AddEquipment(Cast<EquipmentCollectData>(crafted)->configId);
    }

    Ref<ICollectData> AddEquipment(const Ref<EquipmentConfigId>& rolled) {
        // The namespace is spelled out because the member Store hides the free function of that
        // name.
        auto stored = items::Store(rolled);
        stored->ownerName = hero->displayName;
        player_data::ObtainItemListener().OnObtain(player_data::ItemInfo(rolled));
        return stored;
    }

    Ref<ICollectData> AddRune(const Ref<Rune>& rune) {
        // The empty Ref tells Execute to keep the craft, so a rune that finds no room is not lost.
        if (!hero->inventoryData->AddRune(rune->type, rune->rarity, rune->count())) {
            Refuse("CRAFT_NO_ROOM_FOR_RUNE");
            return {};
        }
        MarkAsNew(rune->type);
        return rune;
    }
};

class SelectItemToSalvageCmd : public CraftingCommand {
    Inject<SelectItemToSalvageParameter> parameter;
    Inject<OnSelectSalvageItemSignal> onSelect;

    void Execute() override {
        auto chosen = CraftChoice();
        // Only adding has a limit: with 20 chosen a further item is refused, while one can still
        // be taken out.
        if (parameter->isAdd && chosen->IsFullSalvage()) return Refuse("AWAKEN_REACH_MAX_MATERIAL");
        if (parameter->isAdd) chosen->AddSalvageItem(parameter->item);
        else chosen->RemoveSalvageItem(parameter->item);
        onSelect->Dispatch();
    }
};

class ExtractItemToMaterialCmd : public CraftingCommand {
    Inject<ExtractItemToMaterialParameter> parameter;
    Inject<OnSalvageItemSuccessSignal> onSuccess;

    void Execute() override {
        auto& salvaged = parameter->Items;
        Powders gained;
        // Every item is rolled before any is deleted, since the roll reads the item's own data.
        for (auto& item : salvaged) std::ranges::copy(Extract(*item), std::back_inserter(gained));
        // Several items may give powder of one rarity; the stacks are brought to one for each
        // rarity before they become rewards.
        GiveRewards(AsRewards(ItemExtractionLogic::ValidateMaterials(gained)), RewardReason::SalvageItem);
        services::SendCoreLoopSalvage(services::CoreloopData(hero), int(salvaged.size()));
        // Counts items, not acts: salvaging 7 at once reports 7.
        DailyQuest::Report(DailyQuest::SALVAGE_ANY_EQUIPMENT, int(salvaged.size()));
        for (auto& item : salvaged) GetIItemLogic(item->EnhanceItemType())->DeleteItem(*hero, item);
        ForgetNewsOfEmptied(*hero, salvaged);
        CraftChoice()->ClearSalvage();
        SaveSoon();
        onSuccess->Dispatch();
    }

    Powders Extract(const IItem& item) {
        auto streams = hero->GetRandomSeedData();
        // The seed is picked by a key made from the item, and the roll stays alive until Extract()
        // has returned.
        SeededRoll roll(streams->salvageItemRandomSeedData.GetRandomSeed(SalvageItemRandomSeedKey(item)));
        return ItemExtractionLogic(CraftUtils::GetConfig(), ItemType::Equipment, item.Rarity()).Extract();
    }

    static ItemList AsRewards(const Powders& powders) {
        ItemList rewards;
        for (auto& powder : powders) {
            // A reward names its powder by the id of a config row. A missing row is raised before
            // its id is read, which is also before any reward is given or item deleted.
            auto* row = CraftUtils::GetConfig()->GetMaterialInfo(powder->type, powder->rarity);
            if (!row) RaiseNone(typeid(CraftingMaterialInfo));
            rewards.push_back(Make<ItemInfo>(ItemType::CraftingMaterial, row->id, powder->quantity));
        }
        return rewards;
    }
};

class SellMaterialCmd : public CraftingCommand {
    Inject<CraftingMaterial> material;
    Inject<int> quantity;
    Inject<OnSellMaterialSuccessSignal> onSuccess;

    void Execute() override {
        auto& inventory = hero->inventoryData;
        // A quantity below 1, or above what the hero owns, ends the sale without a message.
        if (*quantity < 1 || inventory->GetMaterialCount(material->type, material->rarity) < *quantity) return;
        // Capped by the stack that was passed in: with 50 owned, 30 asked for and a stack of 20,
        // the checks pass and 20 are priced and taken.
        const int amount = std::min(*quantity, material->quantity);
        const int price = CraftUtils::GetMaterialSellPrice(material->rarity, amount);
        // The powder goes first, so that a failed withdrawal is never paid for.
        if (!inventory->ConsumeMaterial(material->rarity, amount)) return Refuse("CRAFTING_MATERIAL_NOT_FOUND");
        Service::Get<ui_services::SoundManager>()->PlaySfx(ui_services::UISfx::SELL_RUNE);
        PayForSale(price, RewardReason::SellMaterial, **onSuccess);
    }
};

void BindCrafting(Context& context) {
    auto& commands = context.commandBinder;
    commands->Bind<SelectItemToSalvageSignal>().To<SelectItemToSalvageCmd>();
    commands->Bind<ExtractItemToMaterialSignal>().To<ExtractItemToMaterialCmd>();
    commands->Bind<CraftItemSignal>().To<CraftItemCmd>();
    commands->Bind<SellMaterialSignal>().To<SellMaterialCmd>();
    commands->Bind<ReceiveCraftItemSignal>().To<ReceiveCraftItemCmd>();
    commands->Bind<ClaimCraftInitRewardsSignal>().To<ClaimCraftInitRewardsCmd>();
}
// Nothing here calls BindCrafting by name; it is handed over when this object is built at
// start-up.
const app::Feature feature("crafting", BindCrafting);

}
}
