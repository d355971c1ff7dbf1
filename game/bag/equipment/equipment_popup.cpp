/*
 * Runs the bag screen: a grid of unworn items beside the hero who wears the rest. The chosen tab
 * is kept in curTab; from it come the filter and order of the grid, the category marked as seen
 * and the hint shown for an empty grid. A mediator turns signals about equipping, selling,
 * enhancing and buying into redraws of the hero, the grid or both. Redraws are skipped while the
 * screen is inactive, so showing it has to activate it first and then fill it.
 */
#include "game/bag/equipment/equipment_popup.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/ancients/ancient_enhancement.h"
#include "game/bag/awakening/awakening.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/equipment/equipment_lists.h"
#include "game/bag/equipment/hero_view.h"
#include "game/bag/equipment/item_info_container.h"
#include "game/bag/runes/rune_manager_popup.h"
#include "game/doors/home_button.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/popup_notify.h"
#include "game/doors/resource_bar.h"
#include "game/doors/shop_signals.h"
#include "game/items/display/leave_list.h"
#include "game/items/display/number_texts.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/items/equipment/item_logic.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/news.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/screens.h"

namespace items {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using player_data::CurrentHero;

namespace {

using FindItemType = ShortCutFindItem::FindItemType;

// Ties together what the screen needs to know of one tab: the list it shows, the category it marks
// as seen, where to find such items, and the key of its title.
struct Tab {
    InventoryType type;
    EquipmentCategory category;
    FindItemType source;
    const char* title;
};
// The order matters: OnCreate pairs these with the tab views by index.
constexpr Tab tabs[] = {
    {InventoryType::WEAPON, EquipmentCategory::WEAPON, FindItemType::WEAPON, "BAG_TAB_WEAPON"},
    {InventoryType::ARMOR, EquipmentCategory::ARMOR, FindItemType::ARMOR, "BAG_TAB_ARMOR"},
    {InventoryType::ACCESSORIES, EquipmentCategory::ACCESSORY, FindItemType::ACCESSORY, "BAG_TAB_ACCESSORY"},
    {InventoryType::COSMETIC, EquipmentCategory::COSMETIC, FindItemType::COSMETIC, "BAG_TAB_COSMETIC"},
    {InventoryType::ANCIENT, EquipmentCategory::ANCIENT, FindItemType::ANCIENT, "BAG_TAB_ANCIENT"}};

// A list without a tab counts as the first.
const Tab& TabOf(InventoryType type) {
    // Because of the fallback, TabOf(x).type == x is the test used below for whether a list has a
    // tab of its own. For PET it yields the weapon tab, so the test fails.
    auto found = std::ranges::find(tabs, type, &Tab::type);
    return found == std::end(tabs) ? tabs[0] : *found;
}

}

std::string EquipmentInventoryTabView::GetTabName(InventoryType tab) {
    return LocalizationText::GetString(TabOf(tab).title);
}

// ---- The grid

void EquipmentInventoryView::OnCreate() {
    AbstractInventoryView::OnCreate();
    OnClick(btn_autoEquip).Add(this, &EquipmentInventoryView::AutoEquip);
    OnClick(btn_sellAll).Add(this, &EquipmentInventoryView::SellAll);
    OnClick(btn_buyslot).Add(this, &EquipmentInventoryView::BuySlot);
}

void EquipmentInventoryView::UpdateSlotCount() { lb_slotcount->text = SlotCountText(); }

void EquipmentInventoryView::AutoEquip() {
    // An empty proposal means there is nothing to put on, and the player is told so instead of
    // seeing an empty popup.
    if (auto best = ProposeBestGear()) SignalManager::Get<ShowAutoEquipEquipmentPopupSignal>()->Dispatch(best);
    else ui_services::Refuse("NO_EQUIPMENT_TO_AUTO_EQUIP");
}

void EquipmentInventoryView::SellAll() {
    SignalManager::Get<ShowSellAllEquipmentPopupSignal>()->Dispatch(EquipmentCombinedType::WEAPON);
}

void EquipmentInventoryView::BuySlot() { SignalManager::Get<ShowInventoryExpandPopupSignal>()->Dispatch(); }

// ---- The screen

void EquipmentPopup::OnCreate() {
    BasePopup::OnCreate();
    // The prefab must hold at least as many tab views as there are tabs, in the same order; at()
    // throws if one is lacking.
    for (std::size_t i = 0; i < std::size(tabs); ++i)
        tabView.at(i)->Init(tabs[i].type, {this, &EquipmentPopup::ShowInventoryWithTab});
    lobby::InstantiateUserResourcesView({resourcesContainer,
                                         lobby::UserResourcesLeftCornerType::Back,
                                         {this, &EquipmentPopup::BackPopup},
                                         LocalizationText::INVENTORY});
    shortCutFindItem = Utils::InstantiateShortCutFindItem(inventoryView->inventoryRect);
    shortCutFindItem->Hide();
}

void EquipmentPopup::onEnable() {
    BasePopup::onEnable();
    // The list of stats may still be open from the last visit. It is hidden directly, without the
    // signal, and the hero view resets its own covered state when it is enabled.
    CharacterStatDetail->Hide();
    Service::Get<PopupNotifyManager>()->Check("inventory", [] { TellTutorial(tutorial::TutorialKey::SHOW_INVENTORY); });
}

void EquipmentPopup::Show() {
    // This has to come first: the hero view loads no model and the grid is not filled while they
    // are inactive.
    SetActive(true);
    CharacterEquipmentView->Show(CurrentHero(), true);
    ShowTab();
}

void EquipmentPopup::ExecuteBack() {
    // Sent as a signal rather than hidden here, because the hero view must hear it too in order to
    // bring its model back.
    if (CharacterStatDetail->gameObject->ActiveSelf()) SignalManager::Get<HideCharacterStatDetailSignal>()->Dispatch();
    else BackPopup();
}

void EquipmentPopup::ChangeTab(InventoryType tab) {
    if (!gameObject->Active()) return;
    // The tab is stored before the row of tabs is told, since ShowTab reads it from there.
    curTab = tab;
    ShowTab();
}

void EquipmentPopup::ShowTab() {
    for (auto& tab : tabView) tab->OnChangeTab(curTab);
    // A list without a tab, such as PET, has no view in the row to stand for it, so it is filled
    // directly.
    if (TabOf(curTab).type != curTab) ShowInventoryWithTab(curTab);
}

void EquipmentPopup::ShowInventoryWithTab(InventoryType tab) {
    if (!gameObject->Active()) return;
    curTab = tab;
    UpdateInventory();
    // The hero view swaps its worn gear for the worn cosmetics or back, and ignores tabs it has no
    // panel for.
    CharacterEquipmentView->ChangeTab(tab);
}

void EquipmentPopup::NotifySeenCategory(InventoryType tab) {
    // Pets are named apart because they have no entry among the tabs.
    player_data::NewItems()->SetSeen(tab == InventoryType::PET ? EquipmentCategory::PET : TabOf(tab).category);
}

void EquipmentPopup::UpdateInventory() {
    if (!gameObject->Active()) return;
    NotifySeenCategory(curTab);
    // Rule and comparer start out empty and stay so for a list that is neither a tab nor the pets.
    ShowInventoryParameter request{inventoryView, curTab, {}, {}};
    if (TabOf(curTab).type == curTab) {
        request.rule = GetEquipmentWithTypeRule(curTab);
        // Made anew for each request, as it remembers the strength of what it has weighed. A kept
        // one would sort an enhanced item by its old strength.
        request.comparer = EquipmentPowerComparer();
    } else if (curTab == InventoryType::PET) {
        request.rule = GetPetRule(PetListTabType::ALL);
        request.comparer = PetPowerComparer;
    }
    SignalManager::Get<ShowInventorySignal>()->Dispatch(request);
    // Must follow the dispatch, because it looks at what the grid now holds.
    CheckEnableShortCut();
}

void EquipmentPopup::CheckEnableShortCut() {
    if (inventoryView->collectdata.empty()) shortCutFindItem->Show(TabOf(curTab).source);
    else shortCutFindItem->Hide();
}

void EquipmentPopup::UpdateInventoryAndCharacterEquipment(bool updateVisual) {
    if (!gameObject->Active()) return;
    // updateVisual decides whether the 3D model is loaded again; the slots and numbers are
    // refreshed either way.
    CharacterEquipmentView->Show(CurrentHero(), updateVisual);
    UpdateInventory();
}

namespace {

// It speaks for the grid and the list of all stats too: they may be hidden when the screen wakes.
class EquipmentPopupMediator : public MediatorOf<EquipmentPopup> {
    RECORD(EquipmentPopupMediator, Mediator)
    void OnRegister() override {
        // Comes from a click on one of the hero's slots, so that the grid turns to items of that
        // kind.
        Listen<ChangeEquipmentInventoryTabSignal>(&EquipmentPopup::ChangeTab);
        // These change what the hero wears, and so may change his looks: the model is reloaded.
        Listen<OnEquipEquipmentSuccessSignal, OnUnequipEquipmentSuccessSignal, OnAutoEquipEquipmentSuccessSignal>(
            this, &EquipmentPopupMediator::Redress);
        // These leave his outfit as it is, so the slots, stats and grid are redrawn but the model
        // is spared a reload.
        Listen<OnEnhanceEquipmentSuccessSignal, OnSellOneEquipmentSuccessSignal, OnSellAllEquipmentSuccessSignal,
               OnLockEquipmentSuccessSignal, OnUnlockEquipmentSuccessSignal, OnAwakenEquipmentSuccessSignal,
               OnEnhanceAncientSuccessSignal>(this, &EquipmentPopupMediator::Refresh);
        // A purchase can add items but puts nothing on the hero, so the grid alone is refreshed.
        Listen<shop::OnBuyTreasureSuccessSignal>(&EquipmentPopup::UpdateInventory);
        // More room changes no item; updating the count is enough.
        Listen<OnExpandInventorySuccessSignal>(view->inventoryView, &EquipmentInventoryView::UpdateSlotCount);

        auto& detail = view->CharacterStatDetail;
        Listen<ShowCharacterStatDetailSignal>(detail, &CharacterStatDetail::Show);
        Listen<HideCharacterStatDetailSignal>(detail, &CharacterStatDetail::Hide);
        // Refresh does nothing while the list is hidden, as Show recomputes the numbers anyway.
        Listen<OnEquipEquipmentSuccessSignal, OnAutoEquipEquipmentSuccessSignal>(detail, &CharacterStatDetail::Refresh);
    }

    void Redress() { view->UpdateInventoryAndCharacterEquipment(true); }
    void Refresh() { view->UpdateInventoryAndCharacterEquipment(false); }
};

class ShowEquipmentPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<ui_services::ShowBackgroundPopupSignal> showBackground;
    void Execute() override {
        ui_services::SceneLoader::Get()->ForceDestroyLoadingScreen();
        GetInstance<EquipmentPopup>("GUIPrefabs/Equipment/EquipmentPopup")->Show();
        showBackground->Dispatch("GUITextures/BG/BGinventory");
    }
};

void BindBag(Context& context) {
    context.commandBinder->Bind<ShowEquipmentPopupSignal>().To<ShowEquipmentPopupCmd>();
    context.mediationBinder->Bind<EquipmentPopup>().To<EquipmentPopupMediator>();
}

// Nothing refers to these objects by name. They do their work through their constructors when the
// program starts, so they must stay even though they look unused.
const Registered<EquipmentInventoryTabView, EquipmentInventoryView, EquipmentPopup> views;
const app::Feature feature("bag", BindBag);
const lobby::HomeButton homeButton({.place = "Belongings/Bag",
                                    .open = lobby::Sending<ShowEquipmentPopupSignal>(),
                                    .anchor = tutorial::TutAnchorObject::BTN_OPEN_INVENTORY});
const ui_services::Screens screens([](ui_services::PopupManager& popups) {
    popups.AddFullScreen<EquipmentPopup>();
    popups.SetAutoBack<EquipmentPopup>(
        LeaveList<EquipmentPopup>(ui_services::Screens::By<lobby::ShowMainScenePopupSignal>()));
    popups.AddToBackPrePopupSystem<RuneManagerPopup, EquipmentPopup>(
        ui_services::Screens::By<ShowEquipmentPopupSignal>());
});

}
}
