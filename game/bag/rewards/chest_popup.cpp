/*
 * Shows the current hero's runes, ores and crafting materials in one screen with tabs. Choosing a
 * tab leads through ShowInventoryWithTab to UpdateInventory, which marks the tab's things as seen,
 * sends the matching list to the inventory view and renews the captions. The same refresh follows
 * a purchase or a salvage by way of the mediator. RunesOf ties each rune tab to its title, type
 * and list, while the material tab is handled apart wherever a tab is looked up.
 */
#include "game/bag/rewards/chest_popup.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/bag/crafting/craft_rules.h"
#include "game/bag/equipment/item_info_container.h"
#include "game/bag/runes/rune_lists.h"
#include "game/bag/runes/rune_signals.h"
#include "game/bag/runes/rune_utils.h"
#include "game/doors/home_button.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/popup_notify.h"
#include "game/doors/resource_bar.h"
#include "game/doors/shop_signals.h"
#include "game/items/display/leave_list.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/news.h"
#include "game/ui_services/screens.h"
#include "game/ui_services/show_popup.h"

namespace items {

using app::LocalizationText;
using app::Service;
using app::SignalManager;

namespace {
// The kind serves counting and the marks of new things, the list serves the inventory's filter;
// they are separate enums and have to agree within a row.
struct RuneTab {
    const char* title;
    RuneType type;
    RuneInventoryTabType list;
};
}

// Rows are indexed by the tab's number, from RUNE_OFFENSE at 0 to RUNE_FORGE at 4.
// CRAFTING_MATERIAL is 5 and has no row, so callers must branch off before they ask.
static const RuneTab& RunesOf(ChestTabType tab) {
    static constexpr RuneTab tabs[] = {
        {"RUNE_INVENTORY_TAB_OFFENSE", RuneType::OFFENSE, RuneInventoryTabType::OFFENSE},
        {"RUNE_INVENTORY_TAB_DEFENSE", RuneType::DEFENSE, RuneInventoryTabType::DEFENSE},
        {"RUNE_INVENTORY_TAB_SURVIVAL", RuneType::SURVIVAL, RuneInventoryTabType::SURVIVAL},
        {"RUNE_INVENTORY_TAB_TACTIC", RuneType::TACTIC, RuneInventoryTabType::TACTIC},
        {"RUNE_INVENTORY_TAB_REFORGE", RuneType::FORGE, RuneInventoryTabType::ORE}};
    return tabs[int(tab)];
}

// ---- Tabs and cells

static std::int64_t CountBehind(ChestTabType tab) {
    // Counts pieces, not stacks: two stacks of 5 and 3 make 8.
    auto& inventory = *player_data::CurrentHero()->inventoryData;
    std::int64_t count = 0;
    if (tab == ChestTabType::CRAFTING_MATERIAL) {
        for (auto& material : inventory.materials) count += material->quantity;
        return count;
    }
    for (auto& rune : inventory.runes) {
        // The forge tab asks IsReforgeRune instead of comparing with the type in its row.
        const bool belongs = tab == ChestTabType::RUNE_FORGE ? RuneTypeExtends::IsReforgeRune(rune->type)
                                                             : rune->type == RunesOf(tab).type;
        if (belongs) count += rune->count();
    }
    return count;
}

// Counts the bag anew at each call, so a caption is only as fresh as the last UpdateTabText.
std::string ChestTabView::GetTabName(ChestTabType tab) {
    const char* title = tab == ChestTabType::CRAFTING_MATERIAL ? "CRAFTING_MATERIAL_INVENTORY_TAB" : RunesOf(tab).title;
    return fmt::format("{} ({})", LocalizationText::GetString(title), CountBehind(tab));
}

// The cast that succeeds picks the screen; a cell that holds neither kind ignores the tap.
void ChestItemView::Click() {
    if (auto material = Cast<CraftingMaterial>(collectData))
        SignalManager::Get<ShowCraftingMaterialManagerPopupSignal>()->Dispatch(material);
    else if (auto rune = Cast<Rune>(collectData)) SignalManager::Get<ShowRuneManagerPopupSignal>()->Dispatch(rune);
}

// ---- The screen

void ChestPopup::OnCreate() {
    BasePopup::OnCreate();
    // The position in the list becomes the tab type, so the order of the views in the prefab
    // decides what each one opens.
    for (std::size_t i = 0; i < RuneInventoryTabViews.size(); ++i)
        RuneInventoryTabViews[i]->Init(ChestTabType(i), {this, &ChestPopup::ShowInventoryWithTab});
    lobby::InstantiateUserResourcesView({resourcesContainer,
                                         lobby::UserResourcesLeftCornerType::Back,
                                         {this, &ChestPopup::BackPopup},
                                         LocalizationText::CHEST_POPUP_TITLE});
    // The hint for finding items lies over the list and stays hidden until UpdateInventory meets
    // an empty one.
    shortCutFindItem = Utils::InstantiateShortCutFindItem(InventoryView->inventoryRect);
    shortCutFindItem->Hide();
}

void ChestPopup::onEnable() {
    BasePopup::onEnable();
    if (!app::Session()->IsInLoadingScene()) Service::Get<PopupNotifyManager>()->Check("chest", {});
}

void ChestPopup::Show() {
    // Activation comes first, since UpdateInventory does nothing on an inactive popup.
    SetActive(true);
    for (auto& tab : RuneInventoryTabViews) tab->OnChangeTab(curTab);
}

void ChestPopup::ShowInventoryWithTab(ChestTabType tab) {
    curTab = tab;
    UpdateInventory();
}

// Materials share a single mark, whereas runes are marked by type, so opening one rune tab leaves
// the marks of the others.
static void MarkAsSeen(ChestTabType tab) {
    if (tab == ChestTabType::CRAFTING_MATERIAL)
        player_data::NewItems()->SetSeen(player_data::ItemType::CraftingMaterial);
    else player_data::NewItems()->SetSeen(RunesOf(tab).type);
}

// A rune list gets a rule made for its tab and the tab's number; materials have one rule for all.
static ShowInventoryParameter ListOf(ChestTabType tab, const Ref<AbstractInventoryView>& view) {
    if (tab != ChestTabType::CRAFTING_MATERIAL)
        return {view, InventoryType::RUNE, GetRuneWithTypeRule(RunesOf(tab).list), RuneComparer, int(tab)};
    return {view, InventoryType::CRAFTING_MATERIAL, GetCraftingMaterialRule, CraftingMaterialComparer};
}

void ChestPopup::UpdateInventory() {
    // Purchases and salvages are reported while the chest is closed too. Without this check they
    // would mark things as seen that the player has not looked at.
    if (!gameObject->ActiveSelf()) return;
    MarkAsSeen(curTab);
    SignalManager::Get<ShowInventorySignal>()->Dispatch(ListOf(curTab, InventoryView));
    // All captions are renewed, because a purchase can add to tabs other than the open one.
    for (auto& tab : RuneInventoryTabViews) tab->UpdateTabText();
    using enum ShortCutFindItem::FindItemType;
    // Reads the view right after the dispatch, so whoever answers ShowInventorySignal has to fill
    // collectdata before returning.
    if (!InventoryView->collectdata.empty()) shortCutFindItem->Hide();
    else shortCutFindItem->Show(curTab == ChestTabType::CRAFTING_MATERIAL ? CRAFTING_MATERIAL : RUNE);
}

namespace {

class ChestPopupMediator : public MediatorOf<ChestPopup> {
    RECORD(ChestPopupMediator, Mediator)
    void OnRegister() override {
        Listen<shop::OnBuyTreasureSuccessSignal, OnSalvageItemSuccessSignal>(&ChestPopup::UpdateInventory);
    }
};

using ShowChestPopupCmd =
    ui_services::ShowPopupCmd<ChestPopup, "GUIPrefabs/Popups/ChestPopup", ui_services::PopupCamera::UI_2>;

void BindChest(Context& context) {
    context.commandBinder->Bind<ShowChestPopupSignal>().To<ShowChestPopupCmd>();
    context.mediationBinder->Bind<ChestPopup>().To<ChestPopupMediator>();
}

const Registered<ChestTabView, ChestItemView, ChestPopup> views;
const app::Feature feature("chest", BindChest);
const lobby::HomeButton homeButton({.place = "Belongings/Storage",
                                    .open = lobby::Sending<ShowChestPopupSignal>(),
                                    .feature = app::FeatureName::Rune});
// The chest takes the full screen, and its automatic way back is given the signal that shows the
// main scene.
const ui_services::Screens screens([](ui_services::PopupManager& popups) {
    popups.AddFullScreen<ChestPopup>();
    popups.SetAutoBack<ChestPopup>(LeaveList<ChestPopup>(ui_services::Screens::By<lobby::ShowMainScenePopupSignal>()));
});

}
}
