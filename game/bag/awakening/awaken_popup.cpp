// The awakening screen, the button that leads there, and the popup that shows what came of it.
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/awakening/awaken_views.h"
#include "game/bag/awakening/awakening.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/equipment/equipment_lists.h"
#include "game/bag/equipment/item_info_container.h"
#include "game/doors/resource_bar.h"
#include "game/doors/shop_signals.h"
#include "game/items/display/inventory_view.h"
#include "game/items/display/item_cell.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/items/display/number_texts.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/news.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/tab_view.h"

namespace items {
namespace {

using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;
using ui_services::BasePopup;
using ui_services::PopupCamera;
using Lacking = ShortCutFindItem::FindItemType;

// One row for each tab: its title, the category marked as seen when it opens, and what the
// shortcut should look for when its list is empty. The pet rows leave out the last of these, since
// ExplainEmptyList names pets itself.
struct AwakenTab {
    InventoryType type;
    const char* title;
    EquipmentCategory seen = EquipmentCategory::WEAPON;
    Lacking lacking = Lacking::WEAPON;

    // Relies on the order of InventoryType: the pet types must lie between PET and PET_MAGIC with
    // no other type among them.
    bool IsForPets() const { return type >= InventoryType::PET && type <= InventoryType::PET_MAGIC; }
};
// The popup makes its tabs in this order. The array's size has to follow the number of rows, as a
// size that is too large would add blank rows without a compile error.
constexpr std::array<AwakenTab, 9> tabs{{
    {InventoryType::WEAPON, "AWAKEN_TAB_WEAPON"},
    {InventoryType::ARMOR, "AWAKEN_TAB_ARMOR", EquipmentCategory::ARMOR, Lacking::ARMOR},
    {InventoryType::ACCESSORIES, "AWAKEN_TAB_ACCESSORY", EquipmentCategory::ACCESSORY, Lacking::ACCESSORY},
    {InventoryType::COSMETIC, "AWAKEN_TAB_COSMETIC", EquipmentCategory::COSMETIC, Lacking::COSMETIC},
    {InventoryType::PET_ALL, "RUNE_TAB_ALL"},
    {InventoryType::PET_LEGENDARY, "EQUIPMENT_RARITY_LEGENDARY"},
    {InventoryType::PET_RARE, "EQUIPMENT_RARITY_RARE"},
    {InventoryType::PET_MAGIC, "EQUIPMENT_RARITY_MAGIC"},
    {InventoryType::ANCIENT, "AWAKEN_TAB_ANCIENT", EquipmentCategory::ANCIENT, Lacking::ANCIENT},
}};
// The type must have a row in the table. The result of the search is dereferenced at once, so a
// type without one, such as a newly added one, would read past the end.
const AwakenTab& TabOf(InventoryType type) { return *std::ranges::find(tabs, type, &AwakenTab::type); }

class AwakenTabView : public ui_services::AbsTabView<InventoryType> {
    RECORD(AwakenTabView, ui_services::TabView)
    std::string GetTabName(InventoryType type) override { return LocalizationText::GetString(TabOf(type).title); }
};

class AwakenEquipmentInventoryItemView : public BaseInventoryItemView {
    RECORD(AwakenEquipmentInventoryItemView, BaseInventoryItemView)
protected:
    // The base fills the cell first, and sockets and skills are then put on top of what it has
    // drawn.
    void OnShow(const Ref<ICollectData>& item) override {
        BaseInventoryItemView::OnShow(item);
        Cell()->ShowSocketsAndSkills(Cast<EquipmentCollectData>(item));
    }
    std::vector<items::Overlay> Overlay() override {
        return {{Cell()->wg_inUse, AwakenChoice()->IsMaterial(Cast<IItem>(collectData)), 1}};
    }
    void Click() override {
        auto item = Cast<IItem>(collectData);
        // A chosen item can be taken out even when no more may be added, which is why the refusal
        // is asked for second. A refused click shows its reason and sends no signal.
        if (AwakenChoice()->IsMaterial(item)) SignalManager::Get<RemoveAwakenEquipmentMaterialSignal>()->Dispatch(item);
        else if (auto* refusal = AwakenChoice()->FindRefusal()) ui_services::Refuse(refusal);
        else SignalManager::Get<AddAwakenEquipmentMaterialSignal>()->Dispatch(item);
    }
};

// Holds the main item, the tab that is open and the views, while the chosen materials live in the
// shared AwakenChoice. Clicks go out as signals, the answers come back through the mediator, and
// each answer updates the material strip, the figures and the marks in the list.
class AwakenEquipmentPopup : public BasePopup {
    RECORD(AwakenEquipmentPopup, BasePopup)
    FIELD(Ref<AbstractInventoryView>, inventoryView);
    FIELD(Ref<GameObject>, tabRow);
    FIELD(Ref<GameObject>, tabPrefab);
    FIELD(Ref<Label>, lb_slotcount);
    FIELD(Ref<GameObject>, btn_buyslot);
    FIELD(Ref<AwakenMaterialContainer>, MaterialContainer);
    FIELD(Ref<AwakenEquipmentStatContainer>, statContainer);
    FIELD(Ref<GameObject>, resourcesContainer);
    FIELD(Ref<GameObject>, btn_close);

    void Show(const Ref<IItem>& item) {
        if (!gameObject->ActiveSelf()) inventoryView->BeginAnew();
        SetActive(true);
        // The steps build on each other: MainTab reads main, ActiveTab reads curTab, and the tab
        // change at the end fills the list through ShowInventoryWithTab. That last step needs the
        // popup to be active already, or UpdateInventory returns early.
        main = item;
        curTab = MainTab();
        ActiveTab();
        MaterialContainer->Show(item);
        statContainer->Show(item);
        for (auto& view : tabView) view->OnChangeTab(curTab);
    }
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Hide(); }

    // The strip is told about the one material that came or went, while ShowChoice rereads the
    // shared choice for everything else.
    void AddMaterial(Ref<IItem> material) {
        MaterialContainer->AddMaterial(material);
        ShowChoice();
    }
    void RemoveMaterial(Ref<IItem> material) {
        MaterialContainer->RemoveMaterial(material);
        ShowChoice();
    }
    // The cell of the main item goes along because the signal has a place for it; the result popup
    // in this file takes it without using it.
    void AwakenSuccess(Ref<IItem> item) {
        SignalManager::Get<ShowAwakenEquipmentSuccessPopupSignal>()->Dispatch(MaterialContainer->equipmentView, item);
    }
    // Show takes its argument by reference and assigns it to main. The temporary copy keeps the
    // two from being the same object.
    void UpdateLayout() { Show(Ref(main)); }

    void UpdateInventory() {
        // Purchases are announced to a hidden popup as well, and before the first Show main is
        // null, which MaterialList would dereference.
        if (!gameObject->Active()) return;
        SignalManager::Get<ShowInventorySignal>()->Dispatch(MaterialList());
        UpdateSlotCount();
        if (!inventoryView->collectdata.empty()) shortCutFindItem->Hide();
        else ExplainEmptyList();
    }
    void UpdateSlotCount() { lb_slotcount->text = SlotCountText(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        // Every row of the table gets a view here, whatever the main item is; ActiveTab later
        // decides which of them can be seen. Each view calls back with its own type.
        for (auto& tab : tabs) {
            auto made = Utils::AddChild(tabPrefab, tabRow);
            made->name = ToText(tab.type);
            tabView.push_back(made->Get<AwakenTabView>());
            tabView.back()->Init(tab.type, {this, &AwakenEquipmentPopup::ShowInventoryWithTab});
        }
        Callback<> hide(this, &BasePopup::Hide);
        lobby::InstantiateUserResourcesView(
            {resourcesContainer, lobby::UserResourcesLeftCornerType::Back, hide, LocalizationText::INVENTORY});
        shortCutFindItem = Utils::InstantiateShortCutFindItem(inventoryView->inventoryRect);
        shortCutFindItem->Hide();
        OnClick(btn_close).Add(this, &BasePopup::Hide);
        OnClick(btn_buyslot).Add([] { SignalManager::Get<ShowInventoryExpandPopupSignal>()->Dispatch(); });
    }

private:
    // An item that is not equipment fails the cast and is treated as a pet, so it opens on the tab
    // with all pets.
    InventoryType MainTab() const {
        auto equipment = Cast<EquipmentCollectData>(main);
        return equipment ? InventoryTypeOf(equipment->configId->EquipmentType) : InventoryType::PET_ALL;
    }
    // An empty list has two causes. On a pet tab, or on the main item's own tab, there is nothing
    // to spare, and the shortcut helps to find more. On another tab the item takes nothing of that
    // kind: with a weapon as the main item and the armor tab open, the text names the weapon tab's
    // title instead.
    void ExplainEmptyList() {
        const AwakenTab &shown = TabOf(curTab), &taken = TabOf(MainTab());
        if (shown.IsForPets()) shortCutFindItem->Show(Lacking::PET, "AWAKEN_NOTHING_SPARE");
        else if (shown.type == taken.type) shortCutFindItem->Show(shown.lacking, "AWAKEN_NOTHING_SPARE");
        else
            shortCutFindItem->Explain(
                LocalizationText::Format("AWAKEN_TAKES_ONLY", LocalizationText::GetString(taken.title)));
    }
    // Pets, ancients and all other gear each have tabs of their own.
    void ActiveTab() {
        // The pair is (true, false) for pets, (false, true) for ancients and (false, false) for
        // the rest. For a weapon, the four tabs of weapons, armor, accessories and cosmetics match
        // and stay visible, and the other five are hidden.
        auto family = [](const AwakenTab& tab) {
            return std::pair(tab.IsForPets(), tab.type == InventoryType::ANCIENT);
        };
        for (auto& view : tabView) view->gameObject->SetActive(family(TabOf(view->tabType)) == family(TabOf(curTab)));
    }
    void ShowInventoryWithTab(InventoryType tab) {
        // Set before the list is built, because both MaterialList and ExplainEmptyList go by
        // curTab.
        curTab = tab;
        player_data::NewItems()->SetSeen(TabOf(tab).seen);
        UpdateInventory();
    }
    ShowInventoryParameter MaterialList() const {
        // The branch goes by the open tab and not by the item. ActiveTab keeps the two in the same
        // family, so the cast to equipment below is reached with an item that is equipment. Gear
        // is also filtered by the hero's locks, which the pet rule is not given.
        if (TabOf(curTab).IsForPets())
            return {inventoryView, curTab, GetAwakenPetWithTypeRule(curTab, main->GetCollectID()), PetPowerComparer,
                    main->GetCollectID()};
        auto locks = CurrentHero()->equipmentLockData;
        auto rule = GetAwakenEquipmentWithTypeRule(Cast<EquipmentCollectData>(main), curTab, locks);
        return {inventoryView, curTab, rule, EquipmentPowerComparer(), main->GetCollectID()};
    }
    // The list is only redrawn: choosing a material changes its mark but not which items are on
    // offer.
    void ShowChoice() {
        statContainer->UpdateData();
        inventoryView->list->Refresh();
    }

    std::vector<Ref<AwakenTabView>> tabView;
    Ref<ShortCutFindItem> shortCutFindItem;
    Ref<IItem> main;
    InventoryType curTab = InventoryType::WEAPON;
};

class AwakenEquipmentPopupMediator : public MediatorOf<AwakenEquipmentPopup> {
    RECORD(AwakenEquipmentPopupMediator, Mediator)
    using Popup = AwakenEquipmentPopup;

    // Success leads to the result popup, and the update signal that this popup sends on closing
    // leads back to UpdateLayout, so the screen is rebuilt after the result has been seen.
    void OnRegister() override {
        Listen<OnAddAwakenEquipmentMaterialSignal>(&Popup::AddMaterial);
        Listen<OnRemoveAwakenEquipmentMaterialSignal>(&Popup::RemoveMaterial);
        Listen<OnAwakenEquipmentSuccessSignal>(&Popup::AwakenSuccess);
        Listen<HideAwakenEquipmentPopupSignal>(&Popup::Hide);
        Listen<UpdateAwakenEquipmentPopupSignal>(&Popup::UpdateLayout);
        Listen<OnExpandInventorySuccessSignal>(&Popup::UpdateSlotCount);
        Listen<shop::OnBuyTreasureSuccessSignal>(&Popup::UpdateInventory);
    }
};

class AwakenEquipmentSuccessPopup : public BasePopup {
    RECORD(AwakenEquipmentSuccessPopup, BasePopup)
    FIELD(Ref<GameObject>, detailContainer);
    FIELD(Ref<GameObject>, btnClick);
    FIELD(Ref<GameObject>, mas);  // the backdrop
    FIELD(Ref<Label>, lb_title);

    void Show(const Ref<ItemCell>&, const Ref<IItem>& item) {
        SetActive(true);
        auto logic = GetIItemLogic(item->EnhanceItemType());
        // A progress below 1 means that the first awakening has not been reached, and the title
        // gives the way there: 0.25 becomes 25. From 1 upward it announces success.
        const float level = logic->GetAwakenLvProgress(item->awakenExp(), item->Rarity(), item->Tier());
        lb_title->text = level < 1 ? LocalizationText::Format("AWAKEN_ON_THE_WAY", int(level * 100))
                                   : LocalizationText::GetString("AWAKEN_SUCCESS");
        // The left side is left empty, so the lines on the right describe the item by itself.
        auto stats = logic->CompareItem({}, item);
        // Both panels are kept between showings, so both are hidden first; otherwise a pet shown
        // after a weapon would leave the weapon's panel visible.
        equipmentInfoContainer->Hide();
        petInfoContainer->Hide();
        auto& panel = item->EnhanceItemType() == EnhanceItemType::PET ? petInfoContainer : equipmentInfoContainer;
        panel->Show(item, stats.mainRight, stats.subRight, {.isPreview = true});
        // There is one button for two panels, and it has to move into the footer of whichever is
        // shown. The position is cleared afterwards because it counts from the new parent.
        btnClick->SetParent(panel->widgetBottom->gameObject, false);
        btnClick->SetLocalPosition({});
    }
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Close(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        // Both panels are made once, up front, and Show picks between them by the item's type.
        equipmentInfoContainer = AddPanel("GUIPrefabs/Equipment/EquipmentInfoContainer");
        petInfoContainer = AddPanel("GUIPrefabs/Pet/PetInfoContainer");
        OnClick(btnClick).Add(this, &AwakenEquipmentSuccessPopup::Close);
        OnClick(mas).Add(this, &AwakenEquipmentSuccessPopup::Close);
    }

private:
    Ref<AbsItemInfoContainer> AddPanel(const char* path) {
        auto panel = Utils::InstantiatePrefab<AbsItemInfoContainer>(path, detailContainer);
        panel->onClose.Add(this, &AwakenEquipmentSuccessPopup::Close);
        return panel;
    }
    // The button, the backdrop, the panels and the back action all end here, so the awakening
    // screen is told to rebuild itself whichever way the player leaves.
    void Close() {
        Hide();
        SignalManager::Get<UpdateAwakenEquipmentPopupSignal>()->Dispatch();
    }

    Ref<AbsItemInfoContainer> equipmentInfoContainer, petInfoContainer;
};

class EquipmentInfoAwakenButton : public AbsEquipmentInfoButton {
    RECORD(EquipmentInfoAwakenButton, AbsEquipmentInfoButton)
protected:
    bool IsValid(const Ref<IItem>& item) override {
        auto equipment = Cast<EquipmentCollectData>(item);
        // Ancients never get this button, whatever CanBeAwakened would say of them. For a pet the
        // cast gives null, so the test is passed over and CanBeAwakened decides.
        if (equipment && equipment->configId->EquipmentType == EquipmentType::ANCIENT) return false;
        return CanBeAwakened(*item);
    }
    void OnShow(const Ref<IItem>& item) override { equipmentCollectData = item; }
    void OnClickButton(Ref<GameObject>) override {
        // The comparer is told to hide before the awakening screen is asked for, so that it does
        // not stay open along with it.
        SignalManager::Get<HideEquipmentComparerPopupSignal>()->Dispatch();
        SignalManager::Get<ShowAwakenEquipmentPopupSignal>()->Dispatch(equipmentCollectData);
    }

private:
    Ref<IItem> equipmentCollectData;
};

class ShowAwakenEquipmentPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<IItem> item;
    void Execute() override {
        // The choice outlives the popup, so leftovers from another item are cleared and the new
        // main item is set before Show, whose views read the choice.
        AwakenChoice()->Clear();
        AwakenChoice()->SetMainEquipment(item);
        GetInstance<AwakenEquipmentPopup>("GUIPrefabs/Equipment/AwakenEquipmentPopup", PopupCamera::UI_2)->Show(item);
        SignalManager::Get<ui_services::ShowBackgroundPopupSignal>()->Dispatch("GUITextures/BG/BGinventory");
    }
};

using ShowAwakenEquipmentSuccessPopupCmd =
    ui_services::ShowPopupCmd<AwakenEquipmentSuccessPopup, "GUIPrefabs/Equipment/AwakenEquipmentSuccessPopup",
                              PopupCamera::UI_2, ItemCell, IItem>;

void BindAwakeningScreens(Context& context) {
    context.commandBinder->Bind<ShowAwakenEquipmentPopupSignal>().To<ShowAwakenEquipmentPopupCmd>();
    context.commandBinder->Bind<ShowAwakenEquipmentSuccessPopupSignal>().To<ShowAwakenEquipmentSuccessPopupCmd>();
    context.mediationBinder->Bind<AwakenEquipmentPopup>().To<AwakenEquipmentPopupMediator>();
}
const app::Feature feature("awakening screens", BindAwakeningScreens);
Registered<AwakenEquipmentPopup, AwakenTabView, AwakenEquipmentInventoryItemView, AwakenEquipmentSuccessPopup,
           EquipmentInfoAwakenButton>
    registered;

}
}
