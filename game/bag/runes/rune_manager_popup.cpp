/*
 * Runs the rune screen, which either browses the rune inventory or works on one piece of
 * equipment; equipmentCollectData is null in the first case. Both Show methods set the tabs and
 * notify the tab views, whose callbacks lead through the main tab and sub tab to
 * ShowInventoryWithTab and UpdateInventory, where the list is filled. Tiles send signals when
 * clicked, and the mediator brings these and the results of rune commands back to the popup. Popup
 * and tiles share RuneChoice, which holds the chosen rune and piece and is reset when the popup is
 * disabled.
 */
#include "game/bag/runes/rune_manager_popup.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/rewards/chest_popup.h"
#include "game/bag/runes/reforge_panel.h"
#include "game/bag/runes/rune_lists.h"
#include "game/bag/runes/rune_signals.h"
#include "game/bag/runes/rune_utils.h"
#include "game/doors/resource_bar.h"
#include "game/doors/shop_signals.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/news.h"
#include "game/ui_services/badge.h"
#include "game/ui_services/screens.h"

namespace items {
using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;
using player_data::NewItems;
using Tab = RuneInventoryTabType;

// The order is part of the logic: the position of a type is used as its number in the inventory
// tabs and in the chest tabs.
static constexpr std::array socketTypes{RuneType::OFFENSE, RuneType::DEFENSE, RuneType::SURVIVAL, RuneType::TACTIC};

static Tab SubTabOf(RuneType type) {
    auto found = std::ranges::find(socketTypes, type);
    return found == socketTypes.end() ? Tab::ALL_EQUIPPABLE_RUNE : Tab(found - socketTypes.begin());
}

static RuneType TypeSeenOn(Tab tab) {
    if (tab == Tab::ORE) return RuneType::FORGE;
    // Only tabs up to TACTIC serve as an index; the rest get a fixed type, so the array isn't read
    // past its end.
    return tab <= Tab::TACTIC ? socketTypes[std::size_t(tab)] : RuneType::OFFENSE;
}

std::string RuneInventoryTabView::GetTabName(Tab tab) {
    if (tab == Tab::RUNE) return LocalizationText::GetString("RUNE_TAB_RUNES");
    if (tab == Tab::ORE) return LocalizationText::GetString("RUNE_TAB_ORES");
    return tab == Tab::ALL_EQUIPPABLE_RUNE ? LocalizationText::GetString("RUNE_TAB_ALL") : "";
}

void RuneManagerPopup::OnCreate() {
    BasePopup::OnCreate();
    // The callbacks must be in place before a Show, which reaches the lists through these tab
    // views.
    RuneAndOreTabViews.at(0)->Init(Tab::RUNE, {this, &RuneManagerPopup::ShowInventoryWithMainTab});
    RuneAndOreTabViews.at(1)->Init(Tab::ORE, {this, &RuneManagerPopup::ShowInventoryWithMainTab});
    constexpr std::array subTabs{Tab::ALL_EQUIPPABLE_RUNE, Tab::OFFENSE, Tab::DEFENSE, Tab::SURVIVAL, Tab::TACTIC};
    for (std::size_t i = 0; i < subTabs.size(); ++i)
        RuneInventoryTabViews.at(i)->Init(subTabs[i], {this, &RuneManagerPopup::ShowInventoryWithSubTab});

    Callback<> back(this, &BasePopup::BackPopup);
    lobby::InstantiateUserResourcesView(
        {resourcesContainer, lobby::UserResourcesLeftCornerType::Back, back, LocalizationText::RUNE_INVENTORY_TITLE});
    equipmentInfo->ListenerOnClose(back);
    equipmentForge->ListenerOnClose(back);
    shortCutFindItem = Utils::InstantiateShortCutFindItem(InventoryView->inventoryRect);
    shortCutFindItem->Hide();
}

void RuneManagerPopup::OnDisable() {
    BasePopup::OnDisable();
    RuneChoice()->Reset();
}

// Browsing mode. The rune is selected and the piece cleared before the tabs are set, since the
// tiles and the tab methods read them.
void RuneManagerPopup::Show(const Ref<Rune>& shown) {
    SetActive(true);
    RuneChoice()->SelectRune(shown);
    equipmentCollectData = nullptr;
    equipmentInfo->Hide();
    equipmentForge->Hide();
    curMainTab = RuneTypeExtends::IsReforgeRune(shown->type) ? Tab::ORE : Tab::RUNE;
    // The tab of all runes already contains the shown one and is kept. From DEFENSE, a TACTIC rune
    // switches to TACTIC, and an ore switches to the tab of all.
    if (curSubTab != Tab::ALL_EQUIPPABLE_RUNE) curSubTab = SubTabOf(shown->type);
    viewType = ViewRuneInfoType::IN_INVENTORY;
    PlaceRuneInfo(runeInfoContainer, {this, &BasePopup::BackPopup});
    SelectMainTab();
    ShowRuneInfo(shown, viewType);
    // Scrolling comes last, as the list is filled only by selecting the tab.
    List()->MoveToItemCollectID(shown->collectId);
}

// Equipment mode. A piece without sockets can take no rune, so it opens on the ores. Closing the
// rune info here only hides it, where in browsing mode it leaves the popup.
void RuneManagerPopup::Show(const Ref<EquipmentCollectData>& item) {
    equipmentCollectData = item;
    SetActive(true);
    curMainTab = item->HasRuneSlot() ? Tab::RUNE : Tab::ORE;
    viewType = ViewRuneInfoType::INVENTORY_SELECT_TO_EQUIP;
    PlaceRuneInfo(runeInfoContainerRight, {runeInfoView, &RuneInfoView::Hide});
    SelectMainTab();
}

void RuneManagerPopup::ExecuteBack() {
    // Over a piece of equipment the first step back closes the rune info, and the next one leaves
    // the popup.
    if (equipmentCollectData && runeInfoView->gameObject->ActiveSelf()) runeInfoView->Hide();
    else BackPopup();
}

void RuneManagerPopup::PlaceRuneInfo(const Ref<GameObject>& container, Callback<> onClose) {
    // Both modes share one info view, which is moved between the containers.
    container->AddChild(runeInfoView->gameObject);
    runeInfoView->ListenerOnClose(std::move(onClose));
}

void RuneManagerPopup::ShowRuneInfo(const Ref<Rune>& shown, ViewRuneInfoType how) {
    // Remembered for OnStackChanged and OnNewRunes, which show this rune again.
    rune = shown;
    NewItems()->SetSeen(rune->type);  // on the tab of all runes too
    runeInfoView->Show(rune, how);
}

// ---- Tabs and lists

void RuneManagerPopup::SelectMainTab() {
    for (auto& view : RuneAndOreTabViews) view->OnChangeTab(curMainTab);
}

void RuneManagerPopup::ShowInventoryWithMainTab(Tab tab) {
    curMainTab = tab;
    if (equipmentCollectData) runeInfoView->Hide();
    subTabContainer->SetActive(tab != Tab::ORE);
    // Ores have no sub tabs, so their list is shown directly; for runes the current sub tab view
    // leads there.
    if (tab == Tab::ORE) return ShowInventoryWithTab(tab);
    for (auto& view : RuneInventoryTabViews) view->OnChangeTab(curSubTab);
}

void RuneManagerPopup::ShowInventoryWithSubTab(Tab tab) {
    curSubTab = tab;
    ShowInventoryWithTab(tab);
}

// With a piece at hand, exactly one of the two panels is visible: the forge for ores, the
// equipment info otherwise. While browsing, neither is touched.
void RuneManagerPopup::ShowInventoryWithTab(Tab tab) {
    if (equipmentCollectData && tab == Tab::ORE) {
        equipmentForge->Show(equipmentCollectData);
        equipmentInfo->Hide();
    } else if (equipmentCollectData) {
        equipmentForge->Hide();
        equipmentInfo->Show(equipmentCollectData);
    }
    UpdateInventory();
}

void RuneManagerPopup::UpdateInventory() {
    // Signals can also arrive while the popup is closed.
    if (!gameObject->Active()) return;
    const bool showsOres = curMainTab == Tab::ORE;
    const Tab shown = showsOres ? Tab::ORE : curSubTab;
    NewItems()->SetSeen(TypeSeenOn(shown));
    InventoryView->gameObject->SetActive(!showsOres);
    InventoryViewOre->gameObject->SetActive(showsOres);
    auto rule = GetRuneWithTypeRule(shown);
    SignalManager::Get<ShowInventorySignal>()->Dispatch(
        {List(), InventoryType::RUNE, rule, MixedRuneComparer, int(shown)});
    // Reads the list that the signal above has just filled, so that signal has to be handled at
    // once and not later.
    if (List()->collectdata.empty()) shortCutFindItem->Show(ShortCutFindItem::FindItemType::RUNE);
    else shortCutFindItem->Hide();
}

// ---- What happens on it

void RuneManagerPopup::SelectRune(Ref<Rune> picked) {
    // On the rune tabs a click only opens the info from which the rune can be equipped. An ore
    // goes straight to the forge, and the list is redrawn so that its selection mark follows.
    if (curMainTab != Tab::ORE) return ShowRuneInfo(picked, ViewRuneInfoType::INVENTORY_SELECT_TO_EQUIP);
    equipmentForge->SetRune(picked);
    UpdateInventory();
}

void RuneManagerPopup::OnStackChanged() {
    if (!gameObject->Active() || !rune) return;
    auto stack = CurrentHero()->inventoryData->FindRune(rune->type, rune->rarity);
    // When the stack is used up, browsing has nothing left to show and goes back. With a piece at
    // hand the popup stays and only the info is hidden. A stack that can't be found goes back in
    // both modes.
    if (!stack || (stack->count() == 0 && !RuneChoice()->EquipmentCollectData)) return BackPopup();
    if (stack->count() > 0) ShowRuneInfo(stack, viewType);
    else runeInfoView->Hide();
    // The main tab is enough here: ShowInventoryWithTab only asks whether it is ORE, and
    // UpdateInventory takes the sub tab from curSubTab.
    ShowInventoryWithTab(curMainTab);
}

void RuneManagerPopup::OnSocketChanged() {
    ShowInventoryWithTab(curMainTab);
    runeInfoView->Hide();
}

void RuneManagerPopup::OnNewRunes() {
    UpdateInventory();
    if (runeInfoView->gameObject->Active()) ShowRuneInfo(rune, viewType);
}

void RuneManagerPopup::OnReforgeSuccess() {
    if (!equipmentCollectData) return;
    // Show would drop the chosen ore; Refresh lets the player reforge again with it.
    equipmentForge->Refresh(equipmentCollectData);
    UpdateInventory();
}

void RuneManagerPopup::OnReforgeResultConfirmed() {
    if (!equipmentCollectData) return;
    // The piece is fetched again by its id, because the confirmed choice may have put another
    // object in its place. The shared choice is updated as well, if it holds a piece.
    equipmentCollectData = CurrentHero()->inventoryData->GetEquipmentCollectData(equipmentCollectData->collectID);
    if (RuneChoice()->EquipmentCollectData) RuneChoice()->SelectEquipment(equipmentCollectData);
    OnReforgeSuccess();
}

namespace {

class RuneInventoryItemView : public BaseInventoryItemView {
    RECORD(RuneInventoryItemView, BaseInventoryItemView)
protected:
    void Click() override {
        auto rune = Cast<Rune>(collectData);
        // With a piece chosen the click goes to SelectRune of the open popup; otherwise it asks
        // for the popup to show this rune.
        if (RuneChoice()->EquipmentCollectData) SignalManager::Get<SelectRuneToEquipSignal>()->Dispatch(rune);
        else SignalManager::Get<ShowRuneManagerPopupSignal>()->Dispatch(rune);
    }
    // With a piece of equipment at hand only an ore stays chosen.
    std::vector<items::Overlay> Overlay() override {
        auto rune = Cast<Rune>(collectData);
        bool canBeChosen = !RuneChoice()->EquipmentCollectData || RuneTypeExtends::IsReforgeRune(rune->type);
        return {{Cell()->wg_select, canBeChosen && RuneChoice()->Rune == rune, 1}};
    }
};

class RuneInventoryTabNotify : public ui_services::AbsButtonNotify {
    RECORD(RuneInventoryTabNotify, AbsButtonNotify)
    FIELD(items::RuneType, RuneType) = items::RuneType::OFFENSE;
    bool IsNotify() override { return NewItems()->Has(RuneType); }
};

class ChestTabNotify : public ui_services::AbsButtonNotify {
    RECORD(ChestTabNotify, AbsButtonNotify)
    FIELD(items::ChestTabType, ChestTabType) = items::ChestTabType::RUNE_OFFENSE;
    bool IsNotify() override {
        if (ChestTabType == items::ChestTabType::CRAFTING_MATERIAL)
            return NewItems()->Has(player_data::ItemType::CraftingMaterial);
        if (ChestTabType == items::ChestTabType::RUNE_FORGE) return NewItems()->Has(RuneType::FORGE);
        auto place = std::size_t(ChestTabType);
        // Tabs beyond the four socket types, apart from the two handled above, have no news to
        // report.
        return place < socketTypes.size() && NewItems()->Has(socketTypes[place]);
    }
};

class MainSceneButtonRuneNotify : public ui_services::AbsButtonNotify {
    RECORD(MainSceneButtonRuneNotify, AbsButtonNotify)
    bool IsNotify() override {
        // New ores alone don't light this button, as FORGE isn't among the socket types.
        return std::ranges::any_of(socketTypes, [&](RuneType type) { return NewItems()->Has(type); });
    }
};

class RuneManagerPopupMediator : public MediatorOf<RuneManagerPopup> {
    RECORD(RuneManagerPopupMediator, Mediator)
    void OnRegister() override {
        view->OnRegister();
        // A sale leaves the popup, whereas combining and disassembling let it decide by what is
        // left of the stack.
        Listen<OnSellRuneSuccessSignal>(&RuneManagerPopup::BackPopup);
        Listen<OnCombineRuneSuccessSignal, OnDisassembleRuneSuccessSignal>(&RuneManagerPopup::OnStackChanged);
        Listen<SelectRuneToEquipSignal>(&RuneManagerPopup::SelectRune);
        Listen<OnEquipRuneSuccessSignal, OnUnEquipRuneSuccessSignal>(&RuneManagerPopup::OnSocketChanged);
        Listen<OnReforgeEquipmentWithRuneSuccessSignal>(&RuneManagerPopup::OnReforgeSuccess);
        Listen<OnReforgeResultConfirmedSignal>(&RuneManagerPopup::OnReforgeResultConfirmed);
        Listen<shop::OnBuyTreasureSuccessSignal>(&RuneManagerPopup::OnNewRunes);
    }
};

class RuneManagerCmd : public ui_services::BaseShowPopupCmd {
protected:
    Ref<RuneManagerPopup> Popup() {
        return GetInstance<RuneManagerPopup>("GUIPrefabs/Rune/RuneManagerPopup", ui_services::PopupCamera::UI_2);
    }
};

class ShowRuneManagerPopupCmd : public RuneManagerCmd {
    Inject<Rune> rune;
    void Execute() override { Popup()->Show(*rune); }
};

class ShowChangeRunePopupCmd : public RuneManagerCmd {
    Inject<EquipmentCollectData> item;
    void Execute() override {
        auto popup = Popup();
        // Chosen between fetching and showing: disabling the popup resets the choice, and the
        // tiles drawn by Show already depend on it.
        RuneChoice()->SelectEquipment(item);
        popup->Show(*item);
    }
};

void BindRuneScreen(Context& context) {
    context.commandBinder->Bind<ShowRuneManagerPopupSignal>().To<ShowRuneManagerPopupCmd>();
    context.commandBinder->Bind<ShowChangeRunePopupSignal>().To<ShowChangeRunePopupCmd>();
    context.mediationBinder->Bind<RuneManagerPopup>().To<RuneManagerPopupMediator>();
}
const ui_services::Screens screens([](ui_services::PopupManager& popups) {
    popups.AddFullScreen<RuneManagerPopup>();
    // Opening the chest popup makes this screen go back by itself.
    popups.SetAutoBack<RuneManagerPopup>(ui_services::Screens::By<ShowChestPopupSignal>());
});
const app::Feature feature("rune screen", BindRuneScreen);
Registered<RuneManagerPopup, RuneInventoryTabView, RuneInventoryItemView, RuneInventoryTabNotify, ChestTabNotify,
           MainSceneButtonRuneNotify>
    registered;

}
}
