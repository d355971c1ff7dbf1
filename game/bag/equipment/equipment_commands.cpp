/*
 * Carries out what the bag asks for: enhancing, wearing, showing looks, locking, selling and
 * buying room. Each request signal is bound to a command, which gets its input by injection,
 * changes the current hero, and dispatches a signal about the result for the views to follow.
 * Enhancing, locking and selling treat equipment and pets alike through the logic for the item's
 * kind. Soul and crystal are not touched directly but go through signals of their own, with a
 * reason attached.
 */
#include "game/analytics/item_events.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/config/items/equipment_config.h"
#include "game/doors/campaign_signals.h"
#include "game/doors/deeds.h"
#include "game/doors/payment.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/player_data/goals/achievement_listeners.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/saturated.h"
#include "game/records/soul_change_sources.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/sound_manager.h"

namespace items {
namespace {

using app::Service;
using player_data::CurrentHero;
using player_data::SaveSoon;
using player_data::SoulChangeSources;
using player_data::SourceText;
using player_data::UserDataUtils;
namespace DailyQuest = player_data::DailyQuest;
using services::Metric;
using tutorial::TutorialKey;
using ui_services::UISfx;

// Picks the rules by the kind of item, so the commands below need a cast only where equipment and
// pets are reported or counted differently.
Ref<IItemLogic> LogicOf(const Ref<IItem>& item) { return GetIItemLogic(item->EnhanceItemType()); }

class BagCommand : public Command {
protected:
    static void Play(UISfx sfx) { Service::Get<ui_services::SoundManager>()->PlaySfx(sfx); }

    // Read once, when the command is made, so all its steps work on the same hero.
    Ref<MainCharacterData> hero = CurrentHero();
};

// ---- Enhancing

class EnhanceEquipmentCmd : public BagCommand {
    Inject<IItem> item;
    Inject<OnEnhanceEquipmentSuccessSignal> enhanced;
    Inject<player_data::ConsumeSoulSignal> consumeSoul;
    Inject<live::UpdateFirstAnniversaryQuestProgressSignal> progress;

    // The price is for the next level: an item at level 4 asks for that of level 5, and having
    // exactly that much soul is enough. Soul is checked before the level, so a hero who is short
    // of it hears about soul even when the item is already at its highest level.
    void Execute() override {
        auto logic = LogicOf(item);
        const int price = logic->GetEnhanceEquipmentPrice(item, item->enhanceLevel() + 1);
        if (hero->GetSoul() < price) return ui_services::Refuse("NOT_ENOUGH_SOUL");
        if (item->enhanceLevel() < logic->GetMaxEnhanceLevel(item)) Enhance(price);
        else ui_services::Refuse("EQUIPMENT_REACHED_MAX_ENHANCE_LEVEL");
        UserDataUtils::NoteHighestStats(*hero);
    }

    void Enhance(int price) {
        // Both reports come before the level rises, so the metric carries the old level: going
        // from 4 to 5 reports 4. Moving them below SetEnhanceLevel would shift the numbers.
        Metric::Try([&] { Report(); });
        Metric::Try([&] { CountForQuests(); });
        item->SetEnhanceLevel(item->enhanceLevel() + 1);
        enhanced->Dispatch(item);
        // Uses the price worked out before the level rose. Asked for again here, it would be that
        // of one level further: going from 4 to 5 would cost as much as reaching 6.
        consumeSoul->Dispatch(price, SourceText(SoulChangeSources::EnhanceEquipment));
        Service::Get<ui_services::SoundManager>()->PlayInRun(UISfx::EQUIPMENT_ENHANCE);
        progress->Dispatch(live::QuestType::UPGRADE_EQUIPMENT, 1);
        TellTutorial(TutorialKey::UPGRADE_EQUIPMENT_SUCCESS);
        auto equipment = Cast<EquipmentCollectData>(Ref<IItem>(item));
        // The level is already the new one, so with a maximum of 10 this holds on the step from 9
        // to 10. It cannot repeat for the same item at that level, because Execute refuses a
        // further step. Pets are left out by the cast.
        if (equipment && item->enhanceLevel() == LogicOf(item)->GetMaxEnhanceLevel(item))
            player_data::EquipmentUpgradeToMaxLevelListener().OnEquipmentUpgradeToMaxLevel(
                item->Rarity(), equipment->configId->EquipmentType);
    }

    void Report() {
        const services::CoreloopData data(hero);
        const std::string rarity = ToText(item->Rarity());
        if (auto equipment = Cast<EquipmentCollectData>(Ref<IItem>(item))) {
            auto& rolled = *equipment->configId;
            services::SendCoreloopUpgradeItem(data, ToText(rolled.EquipmentType), rarity, item->enhanceLevel(),
                                              rolled.visualId);
        } else {
            services::SendCoreLoopUpgradePet(data, LogicOf(item)->GetName(*hero, item), rarity, item->enhanceLevel());
        }
    }

    // Equipment counts for both the daily quest and the campaign, a pet only for its own daily
    // quest.
    void CountForQuests() {
        if (Cast<EquipmentCollectData>(Ref<IItem>(item))) {
            DailyQuest::Report(DailyQuest::ENHANCE_ANY_EQUIPMENT, 1);
            live::ReportToCampaign(live::CampaignMetrics::ENHANCE_ANY_EQUIPMENT);
        } else {
            DailyQuest::Report(DailyQuest::ENHANCE_ANY_PET, 1);
        }
    }
};

// ---- Wearing

class EquipEquipmentCmd : public BagCommand {
    // The injected logic holds both the item and the way to put it on, so this command does not
    // need to know the kind or the slot.
    Inject<AbsEquipItemLogic> logic;
    Inject<OnEquipEquipmentSuccessSignal> equipped;
    void Execute() override {
        logic->Equip();
        // Sent after the change, so that listeners who read the hero find the item already worn.
        // The highest stats are noted after it for the same reason: before it they would miss the
        // new item.
        equipped->Dispatch(logic->ItemSelect());
        UserDataUtils::NoteHighestStats(*hero);
        SaveSoon();
        TellTutorial(TutorialKey::EQUIP_EQUIPMENT_SUCCESS);
    }
};

class UnEquipEquipmentCmd : public BagCommand {
    Inject<AbsUnEquipItemLogic> logic;
    Inject<OnUnequipEquipmentSuccessSignal> unequipped;
    void Execute() override {
        logic->UnEquip();
        unequipped->Dispatch(logic->ItemSelect());
        SaveSoon();
    }
};

class UnequipAllEquipmentCmd : public BagCommand {
    Inject<IUnequipAllEquipmentParameter> parameter;
    Inject<OnUnequipAllEquipmentSuccessSignal> unequipped;
    void Execute() override {
        parameter->Execute();
        Play(UISfx::UNEQUIP_WEAPON);
        SaveSoon();
        unequipped->Dispatch();
    }
};

class AutoEquipEquipmentCmd : public BagCommand {
    Inject<IAutoEquipEquipmentParameter> parameter;
    Inject<OnAutoEquipEquipmentSuccessSignal> equipped;
    void Execute() override {
        parameter->Equip();
        Play(UISfx::EQUIP_WEAPON);
        equipped->Dispatch();
        SaveSoon();
    }
};

template <bool shown, class Done>
class SwitchVisualCmd : public BagCommand {
    Inject<EquipmentType> type;
    Inject<Done> switched;
    void Execute() override {
        auto& slots = *hero->_characterEquippedEquipmentData;
        // The template argument is the state that is wanted. When the type is already in it,
        // nothing is signalled or saved, so a repeated request costs nothing.
        if (slots.IsEnableVisual(type) == shown) return;
        slots.SetEnableVisual(type, shown);
        switched->Dispatch(type);
        SaveSoon();
    }
};
using EnableEquipmentVisualCmd = SwitchVisualCmd<true, OnEnableEquipmentVisualSignal>;
using DisableEquipmentVisualCmd = SwitchVisualCmd<false, OnDisableEquipmentVisualSignal>;

// ---- Locking

template <bool locked, class Done>
class SwitchLockCmd : public BagCommand {
    Inject<IItem> item;
    Inject<Done> switched;
    void Execute() override {
        auto logic = LogicOf(item);
        // As with the looks, asking for the state the item is already in ends here, without a
        // signal or a save.
        if (logic->IsLocked(*hero, item) == locked) return;
        if (locked) logic->LockItem(*hero, item);
        else logic->UnLockItem(*hero, item);
        switched->Dispatch(item);
        SaveSoon();
    }
};
using LockEquipmentCmd = SwitchLockCmd<true, OnLockEquipmentSuccessSignal>;
using UnlockEquipmentCmd = SwitchLockCmd<false, OnUnlockEquipmentSuccessSignal>;

// ---- Selling

class SellCommand : public BagCommand {
protected:
    // Looks the item up by its id among what the hero has now. This keeps a second request for the
    // same item, such as a double tap, from being paid again.
    bool IsOwned(const Ref<IItem>& item) const { return bool(LogicOf(item)->GetItem(*hero, item->GetCollectID())); }
    void Pay(int price) { addSoul->Dispatch(price, SourceText(SoulChangeSources::SellEquipment)); }

    void Report(const Ref<IItem>& item) const {
        Metric::Try([&] {
            const services::CoreloopData data(hero);
            const std::string rarity = ToText(item->Rarity());
            if (auto equipment = Cast<EquipmentCollectData>(item))
                services::SendCoreloopSellItem(data, ToText(equipment->configId->EquipmentType), rarity);
            else services::SendCoreLoopSellPet(data, LogicOf(item)->GetName(*hero, item), rarity);
        });
    }

private:
    Inject<player_data::AddCharacterSoulSignal> addSoul;
};

class SellOneEquipmentCmd : public SellCommand {
    Inject<IItem> item;
    Inject<OnSellOneEquipmentSuccessSignal> sold;
    void Execute() override {
        if (!IsOwned(item)) return;
        auto logic = LogicOf(item);
        // The price is taken while the hero still has the item. Payment, deletion and signal
        // follow in that order, so listeners to the sale find the soul requested and the item
        // gone.
        Pay(logic->GetSellPrice(item));
        logic->DeleteItem(*hero, item);
        sold->Dispatch();
        Play(UISfx::EQUIPMENT_SELL);
        SaveSoon();
        Report(item);
    }
};

class SellAllEquipmentCmd : public SellCommand {
    Inject<std::vector<Ref<IItem>>> listEquipment;
    Inject<OnSellAllEquipmentSuccessSignal> sold;
    void Execute() override {
        const std::vector<Ref<IItem>>& list = listEquipment;
        // Summed in 64 bits, since many prices together can pass the range of int: two items at
        // 1,500,000,000 make 3,000,000,000, above the limit of 2,147,483,647. The sum is narrowed
        // once, when it is paid.
        std::int64_t total = 0;
        for (auto item = list.rbegin(); item != list.rend(); ++item) {
            // Ownership is checked right before each deletion and not for the whole list in
            // advance, so an item listed twice is paid once.
            if (!IsOwned(*item)) continue;
            auto logic = LogicOf(*item);
            total += logic->GetSellPrice(*item);
            logic->DeleteItem(*hero, *item);
        }
        ForgetNewsOfEmptied(*hero, list);
        // One payment for the whole list, so listeners to the soul see a single change with a
        // single source.
        Pay(player_data::Saturated(total));
        sold->Dispatch();
        Play(UISfx::EQUIPMENT_SELL);
        SaveSoon();
        for (auto& item : list) Report(item);
    }
};

// ---- More room

class ExpandInventoryCmd : public BagCommand {
    Inject<int> valueIncrease;
    Inject<shop::CheckAndConsumeResourcesToPurchaseSignal> purchase;

    void Execute() override {
        const auto rules = config::GetConfig<config::InventoryExpandConfig>()->constant;
        // Keeps a level between 0 and the highest allowed. It takes 64 bits, so that a huge
        // increase is cut down instead of overflowing.
        auto inRange = [&](std::int64_t level) {
            return std::max<std::int64_t>(std::min<std::int64_t>(level, rules.maxExpandLevel), 0);
        };
        const std::int64_t current = hero->inventoryData->GetInventoryExpandLevel();
        // The inner call limits the level to be reached, the outer one the number of levels to
        // buy. With a maximum of 10, a current level of 8 and an increase of 5, the target 13
        // becomes 10 and 2 levels are bought. An increase of -3 gives 5 - 8 = -3, which becomes 0,
        // so nothing is bought. A hero already above the maximum also ends at 0.
        const int levels = int(inRange(inRange(current + valueIncrease) - current));
        if (levels >= 1) Buy(levels, player_data::Saturated(std::int64_t(rules.crystalPerLevel) * levels));
        SaveSoon();
    }

    void Buy(int levels, int price) {
        // The room grows only when the purchase calls this action, not when it is requested. The
        // action holds the hero, levels and price by value and not the command, so it still works
        // if the purchase finishes after the command is gone.
        auto expand = [buyer = hero, levels, price] {
            buyer->inventoryData->IncreaseInventoryExpandLevel(levels);
            app::SignalManager::Get<OnExpandInventorySuccessSignal>()->Dispatch();
            Metric::Try([&] {
                services::SendCoreloopExpandInventoryCapacity(services::CoreloopData(buyer), levels, float(price),
                                                              "crystal");
            });
        };
        purchase->Dispatch(shop::Currency::Crystal, price, expand, player_data::Reason::ExpandInventory);
    }
};

// A command does nothing until its signal is bound here. The looks and locks are each one template
// bound twice, once for either state.
void BindEquipmentCommands(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<EnhanceEquipmentSignal>().To<EnhanceEquipmentCmd>();
    commands.Bind<EquipEquipmentSignal>().To<EquipEquipmentCmd>();
    commands.Bind<UnEquipEquipmentSignal>().To<UnEquipEquipmentCmd>();
    commands.Bind<UnequipAllEquipmentSignal>().To<UnequipAllEquipmentCmd>();
    commands.Bind<AutoEquipEquipmentSignal>().To<AutoEquipEquipmentCmd>();
    commands.Bind<EnableEquipmentVisualSignal>().To<EnableEquipmentVisualCmd>();
    commands.Bind<DisableEquipmentVisualSignal>().To<DisableEquipmentVisualCmd>();
    commands.Bind<LockEquipmentSignal>().To<LockEquipmentCmd>();
    commands.Bind<UnlockEquipmentSignal>().To<UnlockEquipmentCmd>();
    commands.Bind<SellOneEquipmentSignal>().To<SellOneEquipmentCmd>();
    commands.Bind<SellAllEquipmentSignal>().To<SellAllEquipmentCmd>();
    commands.Bind<ExpandInventorySignal>().To<ExpandInventoryCmd>();
}
const app::Feature feature("equipment commands", BindEquipmentCommands);

}
}
