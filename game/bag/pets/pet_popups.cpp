// The list of the hero's pets, and the screen on which one of them is raised and dressed.
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/bag/awakening/awakening.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/equipment/equipment_cells.h"
#include "game/bag/equipment/equipment_lists.h"
#include "game/bag/equipment/equipment_popup.h"
#include "game/bag/pets/pet_preview.h"
#include "game/bag/pets/pet_signals.h"
#include "game/bag/pets/pet_views.h"
#include "game/bag/runes/rune_manager_popup.h"
#include "game/battle/models/model_loading.h"
#include "game/doors/home_button.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/popup_notify.h"
#include "game/doors/resource_bar.h"
#include "game/doors/shop_signals.h"
#include "game/items/display/item_cell.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/leave_list.h"
#include "game/items/display/number_texts.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/news.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/screens.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils_screens.h"

namespace items {
namespace {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using player_data::CurrentHero;
using ui_services::BasePopup;
using ui_services::PopupCamera;
using ui_services::Screens;
using Pet = Ref<PetCollectData>;
using Lacking = ShortCutFindItem::FindItemType;

// What both screens have: the resource bar, a grid that says what it lacks while it is empty, and a pet that stands
// below it while it is short.
class PetScreen : public BasePopup {
    RECORD(PetScreen, BasePopup)
    FIELD(Ref<AbstractInventoryView>, InventoryView);
    FIELD(Ref<GameObject>, resourcesContainer);
    FIELD(Ref<GameObject>, modelRoot);
    // Its height follows the room that the grid leaves free; at 0 there is no room for the pet.
    FIELD(Ref<Widget>, stage);

    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        lobby::InstantiateUserResourcesView({resourcesContainer,
                                             lobby::UserResourcesLeftCornerType::Back,
                                             {this, &BasePopup::BackPopup},
                                             LocalizationText::GetString("PET_LIST")});
        // It takes the place of the grid's rectangle and stays hidden until Fill finds the list
        // empty.
        shortCutFindItem = Utils::InstantiateShortCutFindItem(InventoryView->inventoryRect);
        shortCutFindItem->Hide();
    }
    // The list is read right after the dispatch, so the signal has to be handled within that call,
    // not a frame later.
    void Fill(const ShowInventoryParameter& request, Lacking lacking) {
        SignalManager::Get<ShowInventorySignal>()->Dispatch(request);
        if (InventoryView->collectdata.empty()) shortCutFindItem->Show(lacking);
        else shortCutFindItem->Hide();
    }
    // Only notes the wish. The model is exchanged in OnLateFrame, so several calls within a frame
    // load at most one model.
    void ShowOnShelf(const Pet& pet) { chosen = pet; }
    // Compares the wanted pet with the one on the shelf and loads only on a change. A hidden shelf
    // wants none, which removes the model. As shown is set before loading, a pet without a model
    // isn't tried again on the next frame.
    void OnLateFrame() override {
        FitStage();
        const Pet wanted = InventoryView->shelf->gameObject->ActiveSelf() ? chosen : nullptr;
        if (wanted == shown) return;
        ClearShelf();
        shown = wanted;
        if (shown) StepOnShelf();
    }
    // The chosen pet is kept, so the model comes back by itself when the screen is opened again.
    void OnDisable() override {
        BasePopup::OnDisable();
        ClearShelf();
    }

private:
    // Gives the stage what is left below the filled rows, less 54 for board and gap. With a grid
    // 700 high and 500 filled, 146 remain; with 300 filled, 346 is cut to 200; with 660 filled,
    // -14 becomes 0.
    void FitStage() {
        constexpr int board = 30, gap = 24, highest = 200;
        const int left = InventoryView->inventoryRect->Height() - InventoryView->FilledHeight();
        stage->height = std::clamp(left - board - gap, 0, highest);
    }
    void StepOnShelf() {
        model = PetUtilities::LoadPetPreview(shown->PetConfigId, Make<battle::PvpTestLoadModel>(modelRoot), {}, {});
        // A pet without a prefab gives no model.
        if (model) model->Add<ui_services::ParticleRenderquere>();
    }
    // Forgets both the model and its pet. If shown kept its value, OnLateFrame would see no change
    // and leave the shelf empty.
    void ClearShelf() {
        if (model) model->Destroy();
        model = nullptr;
        shown = nullptr;
    }

    Ref<ShortCutFindItem> shortCutFindItem;
    Ref<GameObject> model;
    // The pet that the screen asked for, and the one whose model was last put on the shelf.
    Pet chosen, shown;
};

// ---- The list

class PetListTabView : public ui_services::AbsTabView<PetListTabType> {
    RECORD(PetListTabView, ui_services::TabView)
    std::string GetTabName(PetListTabType tab) override {
        return LocalizationText::GetString("PET_LIST_TAB_" + ToText(tab));
    }
};

class PetListInventoryItemView : public BaseInventoryItemView {
    RECORD(PetListInventoryItemView, BaseInventoryItemView)

protected:
    void OnShow(const Ref<ICollectData>& item) override {
        BaseInventoryItemView::OnShow(item);
        // Compared by collect id with the pets that the hero has equipped.
        Cell()->wg_inUse->SetActive(CurrentHero()->petEquippedData->IsEquipped(item->GetCollectID()));
    }
    void Click() override {
        SignalManager::Get<ShowPetManagerPopupSignal>()->Dispatch(Cast<PetCollectData>(collectData));
    }
};

// Lists the hero's pets by tab and puts one of them on the shelf. Tab changes and the mediator's
// signals all end in UpdateInventory, which builds the list anew from curTab.
class PetListPopup : public PetScreen {
    RECORD(PetListPopup, PetScreen)
    FIELD(std::vector<Ref<PetListTabView>>, PetListTabViews);
    FIELD(Ref<GameObject>, btn_sellAll);

    void Show() {
        // Must come before the tabs change, since UpdateInventory does nothing on an inactive
        // popup.
        SetActive(true);
        for (auto& tab : PetListTabViews) tab->OnChangeTab(PetListTabType::ALL);
    }
    void UpdateInventory() {
        // The signals of the mediator can come while the list is closed.
        if (!gameObject->Active()) return;
        Fill({InventoryView, InventoryType::PET, GetPetRule(curTab), PetPowerComparer, int(curTab)}, Lacking::PET);
        auto& listed = InventoryView->collectdata;
        Ref<ICollectData> pet = PetUtilities::GetCurrentPetEquipped(*CurrentHero());
        // The shelf prefers the equipped pet, but only if the tab lists it. With a rare pet
        // equipped, the legendary tab shows its first legendary pet instead, and an empty tab
        // shows none. Having no pet equipped also leads to the first one listed.
        if (std::ranges::count(listed, pet) == 0) pet = listed.empty() ? nullptr : listed.front();
        ShowOnShelf(Cast<PetCollectData>(pet));
    }

protected:
    void OnCreate() override {
        PetScreen::OnCreate();
        using enum PetListTabType;
        std::size_t place = 0;
        // Views and tabs are paired by position, so the prefab must hold the five views in this
        // order; at() throws if there are fewer.
        for (auto tab : {ALL, ULTIMATE, LEGENDARY, RARE, MAGIC})
            PetListTabViews.at(place++)->Init(tab, {this, &PetListPopup::ShowInventoryWithTab});
        OnClick(btn_sellAll).Add([] {
            SignalManager::Get<ShowSellAllEquipmentPopupSignal>()->Dispatch(EquipmentCombinedType::PET);
        });
    }
    void onEnable() override {
        BasePopup::onEnable();
        // Notifications are left out while the loading scene is still up.
        if (!app::Session()->IsInLoadingScene()) Service::Get<PopupNotifyManager>()->Check("petList", {});
    }

private:
    void ShowInventoryWithTab(PetListTabType tab) {
        // Set first, because UpdateInventory takes filter and request from it.
        curTab = tab;
        UpdateInventory();
    }

    PetListTabType curTab = PetListTabType::ALL;
};

class PetListPopupMediator : public MediatorOf<PetListPopup> {
    RECORD(PetListPopupMediator, Mediator)
    void OnRegister() override {
        // These can change which pets the hero has, so the whole list is built again.
        Listen<OnSellAllEquipmentSuccessSignal, UpdatePetListInventorySignal, shop::OnBuyTreasureSuccessSignal>(
            &PetListPopup::UpdateInventory);
    }
};

// ---- One pet, beside the equipment that it could wear

Pet PetOfScreen(const Component& part);

// A piece of equipment in the grid of the pet screen. It is compared with what the shown pet wears
// in the same slot, not with the hero's gear.
class PetManagerInventoryItemView : public BaseInventoryItemView {
    RECORD(PetManagerInventoryItemView, BaseInventoryItemView)

protected:
    void OnShow(const Ref<ICollectData>& shown) override {
        auto item = Cast<EquipmentCollectData>(shown);
        // Anything that isn't equipment gets no more than an early return here, as the calls below
        // need an equipment item.
        if (!item) return;
        Cell()->ShowEquipment(item);
        Cell()->ShowSocketsAndSkills(item);
        EquipmentInventoryItemView::CheckAndShowStatDiff(item, WornInPlaceOf(item), Cell());
    }
    void Click() override {
        auto item = Cast<EquipmentCollectData>(collectData);
        // The worn piece goes left and the tapped one right. The wearer is passed along so that
        // the buttons equip the pet and not the hero.
        SignalManager::Get<ShowItemComparerPopupSignal>()->Dispatch(
            {.LeftCollectData = WornInPlaceOf(item), .rightCollectData = item, .wearer = PetOfScreen(*this)});
    }

private:
    // The slot follows from the item's own equipment type, and the pet from the popup above this
    // cell.
    Ref<EquipmentCollectData> WornInPlaceOf(const Ref<EquipmentCollectData>& item) {
        return PetUtilities::GetEquipmentEquippedInSlot(*CurrentHero(), PetOfScreen(*this),
                                                        item->configId->EquipmentType);
    }
};

// The grid of equipment on the pet screen, with the slot count and the buttons that dress or
// undress the whole pet. Both take the pet from the popup at the moment of the tap, so they follow
// a change of pet.
class PetManagerInventoryView : public AbstractInventoryView {
    RECORD(PetManagerInventoryView, AbstractInventoryView)
    FIELD(Ref<Label>, lb_slotcount);
    FIELD(Ref<GameObject>, btn_buyslot);
    FIELD(Ref<GameObject>, btn_autoEquip);
    FIELD(Ref<GameObject>, btn_unequip);

    void UpdateSlotCount() {
        if (gameObject->Active()) lb_slotcount->text = SlotCountText();
    }

protected:
    void OnCreate() override {
        AbstractInventoryView::OnCreate();
        OnClick(btn_buyslot).Add([] { SignalManager::Get<ShowInventoryExpandPopupSignal>()->Dispatch(); });
        OnClick(btn_autoEquip).Add(this, &PetManagerInventoryView::AutoEquip);
        OnClick(btn_unequip).Add(this, &PetManagerInventoryView::UnequipAll);
    }
    // The count is written again whenever the inventory is shown, and by the mediator after an
    // expansion.
    void OnShowInventory(const CollectList&, const ShowInventoryParameter&) override { UpdateSlotCount(); }

private:
    // Equips nothing itself. It gathers the stronger pieces, lets LeaveOutLosses weigh sets of
    // gear by the abilities the pet would have after wearing them, and sends the resulting
    // proposal to a popup. Without any stronger piece the player gets a refusal instead.
    void AutoEquip() {
        const Pet pet = PetOfScreen(*this);
        const auto strongest = PetUtilities::GetListEquipmentStrongerThanCurrentEquippedEquipment(pet, *CurrentHero());
        if (strongest.empty()) return ui_services::Refuse("NO_EQUIPMENT_TO_AUTO_EQUIP");
        // Used twice: to work out the abilities for a set that is being weighed, and to make the
        // final request. It captures by reference, so it must not outlive this call.
        const auto propose = [&](const Equipments& gear) {
            return Make<AutoEquipEquipmentToPetParameter>(pet, gear, *CurrentHero());
        };
        const auto best = LeaveOutLosses(strongest, PetUtilities::GetListEquipmentEquipped(pet, *CurrentHero()),
                                         [&](auto& gear) { return propose(gear)->EntityAbilitiesAfter(); });
        SignalManager::Get<ShowAutoEquipEquipmentPopupSignal>()->Dispatch(propose(best));
    }
    void UnequipAll() {
        const Pet pet = PetOfScreen(*this);
        // A pet that wears nothing sends no signal.
        if (!PetUtilities::GetListEquipmentEquipped(pet, *CurrentHero()).empty())
            SignalManager::Get<UnequipAllEquipmentSignal>()->Dispatch(Make<UnequipAllEquipmentOfPetParameter>(pet));
    }
};

// What belongs to one tab of equipment: the inventory to list, the category whose news it clears,
// and the hint for an empty grid.
struct GearTab {
    InventoryType type;
    EquipmentCategory category;
    Lacking lacking;
};
// The order is also that of the tab views in the prefab, which OnCreate pairs by position.
constexpr GearTab gearTabs[] = {{InventoryType::WEAPON, EquipmentCategory::WEAPON, Lacking::WEAPON},
                                {InventoryType::ARMOR, EquipmentCategory::ARMOR, Lacking::ARMOR},
                                {InventoryType::ACCESSORIES, EquipmentCategory::ACCESSORY, Lacking::ACCESSORY}};

// An inventory type outside the table gets the weapon row, so the result is never missing. A
// caller that must know whether the type was found compares the row's type with its own, as
// UpdateInventory does. The reference points into the constant table and stays valid.
const GearTab& GearTabOf(InventoryType type) {
    auto* found = std::ranges::find(gearTabs, type, &GearTab::type);
    return found == std::end(gearTabs) ? gearTabs[0] : *found;
}

// Shows one pet with its stats and the equipment it could wear. The pet is kept in petCollectData,
// which the cells and the grid's buttons read through PetOfScreen. UpdateData refreshes
// everything, UpdateInventory only the grid and the shelf.
class PetManagerPopup : public PetScreen {
    RECORD(PetManagerPopup, PetScreen)
    FIELD(Ref<PetInfoContainer>, petInfoContainer);
    FIELD(std::vector<Ref<EquipmentInventoryTabView>>, tabView);

    // The pet is stored and the popup activated first, because the calls after that do nothing
    // while it is inactive and need the pet. ChangeTab loads nothing itself if the weapon tab is
    // already current, so UpdateData fills the panel and grid in any case.
    void Show(Pet pet) {
        petCollectData = pet;
        SetActive(true);
        ChangeTab(InventoryType::WEAPON);
        UpdateData();
    }
    // Opens the screen again with the pet it showed last; before the first Show there is none, and
    // nothing happens.
    void Reshow() {
        if (petCollectData) Show(petCollectData);
    }
    const Pet& ShownPet() const { return petCollectData; }

    // These do nothing while it is hidden.
    void UpdateData() {
        if (!gameObject->Active()) return;
        petInfoContainer->Show(petCollectData, true);
        // Goes by the pet's id, as the marks in the list do.
        petInfoContainer->SetActiveWgInUse(CurrentHero()->petEquippedData->IsEquipped(petCollectData->collectID));
        UpdateInventory();
    }
    void ChangeTab(InventoryType tab) {
        if (!gameObject->Active()) return;
        for (auto& view : tabView) view->OnChangeTab(tab);
        // Skips the reload if the tab is current already, also when a tab view has switched to it
        // through its callback just before.
        if (curTab != tab) ShowInventoryWithTab(tab);
    }
    void UpdateInventoryView() { ShowInventoryWithTab(curTab); }
    void UpdateInventory() {
        if (!gameObject->Active()) return;
        ShowInventoryParameter request{InventoryView, curTab};
        // The equipment tabs add a filter by type and an order by power. For another type the
        // plain request stands, since GearTabOf then returns a row of a different type.
        if (GearTabOf(curTab).type == curTab)
            request = {InventoryView, curTab, GetEquipmentWithTypeRule(curTab), EquipmentPowerComparer()};
        Fill(request, GearTabOf(curTab).lacking);
        ShowOnShelf(petCollectData);
    }
    // A piece of equipment put on or taken off refreshes the screen. If the item is the shown pet
    // itself, the screen closes; news of another pet is ignored.
    void OnEquipSuccess(Ref<IItem> item) {
        if (item->EnhanceItemType() == EnhanceItemType::EQUIPMENT) UpdateData();
        else if (gameObject->Active() && Cast<PetCollectData>(item) == petCollectData) BackPopup();
    }
    void OnSell() {
        if (gameObject->Active()) BackPopup();
    }

protected:
    void OnCreate() override {
        PetScreen::OnCreate();
        std::size_t place = 0;
        for (auto& tab : gearTabs) tabView.at(place++)->Init(tab.type, {this, &PetManagerPopup::ShowInventoryWithTab});
        petInfoContainer->onClose.Add(this, &BasePopup::BackPopup);
    }
    // The base takes the model off the shelf. The panel's buttons must be hidden here too, since
    // until then some keep their places for quick taps.
    void OnDisable() override {
        PetScreen::OnDisable();
        petInfoContainer->HideButtons();
    }

private:
    void ShowInventoryWithTab(InventoryType tab) {
        if (!gameObject->Active()) return;
        curTab = tab;
        // Opening a tab counts as having seen the new items of its category.
        player_data::NewItems()->SetSeen(GearTabOf(tab).category);
        UpdateInventory();
    }

    Pet petCollectData;
    InventoryType curTab = InventoryType::WEAPON;
};

// Defined down here because it needs the whole popup class. The part must lie below a
// PetManagerPopup in the scene, as the result of the search is used without a check.
Pet PetOfScreen(const Component& part) { return part.GetAbove<PetManagerPopup>()->ShownPet(); }

class PetManagerPopupMediator : public MediatorOf<PetManagerPopup> {
    RECORD(PetManagerPopupMediator, Mediator)
    using Popup = PetManagerPopup;

    void OnRegister() override {
        Listen<OnEquipEquipmentSuccessSignal, OnUnequipEquipmentSuccessSignal>(&Popup::OnEquipSuccess);
        // These go through Refresh because they carry an item, while UpdateData takes no argument.
        Listen<OnEnhanceEquipmentSuccessSignal, OnLockEquipmentSuccessSignal, OnUnlockEquipmentSuccessSignal,
               OnAwakenEquipmentSuccessSignal>(this, &PetManagerPopupMediator::Refresh);
        Listen<OnAutoEquipEquipmentSuccessSignal, OnUnequipAllEquipmentSuccessSignal>(&Popup::UpdateData);
        Listen<OnSellOneEquipmentSuccessSignal>(&Popup::OnSell);
        Listen<OnSellAllEquipmentSuccessSignal, shop::OnBuyTreasureSuccessSignal>(&Popup::UpdateInventoryView);
        Listen<ChangeEquipmentInventoryTabSignal>(&Popup::ChangeTab);
        Listen<ReShowPetManagerPopupSignal>(&Popup::Reshow);
    }
    void Refresh(Ref<IItem>) { view->UpdateData(); }
};

class PetManagerInventoryMediator : public MediatorOf<PetManagerInventoryView> {
    RECORD(PetManagerInventoryMediator, Mediator)
    void OnRegister() override { Listen<OnExpandInventorySuccessSignal>(&PetManagerInventoryView::UpdateSlotCount); }
};

// ---- Commands

using ShowPetListPopupCmd = ui_services::ShowPopupCmd<PetListPopup, "GUIPrefabs/Pet/PetListPopup", PopupCamera::UI_2>;
using ShowPetManagerPopupCmd =
    ui_services::ShowPopupCmd<PetManagerPopup, "GUIPrefabs/Pet/PetManagerPopup", PopupCamera::UI_2, PetCollectData>;

// Does what follows once a pet is dressed: it plays the sound of the category, notes the hero's
// highest stats and asks for a save. The equipping itself is not done here.
class EquipEquipmentForPetCmd : public Command {
    Inject<EquipmentCollectData> item;

    void Execute() override {
        const auto category = EquipmentTools::GetEquipmentCategory(item->configId->EquipmentType);
        // Categories without a tab on the pet screen stay silent.
        if (std::ranges::count(gearTabs, category, &GearTab::category) > 0)
            Service::Get<ui_services::SoundManager>()->PlaySfx(EquipmentTools::GetSfxEquipEquipment(category));
        // Noted before the save is requested, so that the new highest stats can be part of it.
        player_data::UserDataUtils::NoteHighestStats(*CurrentHero());
        player_data::SaveSoon();
    }
};

void BindPets(Context& context) {
    // These two start no command and only reach listeners, so they are bound by themselves; the
    // signals below are bound together with their commands.
    context.injectionBinder->BindSingle<UpdatePetListInventorySignal>();
    context.injectionBinder->BindSingle<ReShowPetManagerPopupSignal>();
    context.commandBinder->Bind<ShowPetListPopupSignal>().To<ShowPetListPopupCmd>();
    context.commandBinder->Bind<ShowPetManagerPopupSignal>().To<ShowPetManagerPopupCmd>();
    context.commandBinder->Bind<EquipEquipmentForPetSignal>().To<EquipEquipmentForPetCmd>();
    context.mediationBinder->Bind<PetManagerInventoryView>().To<PetManagerInventoryMediator>();
    context.mediationBinder->Bind<PetManagerPopup>().To<PetManagerPopupMediator>();
    context.mediationBinder->Bind<PetListPopup>().To<PetListPopupMediator>();
}
const app::Feature feature("pets", BindPets);
const lobby::HomeButton homeButton({.place = "Belongings/Pets",
                                    .open = lobby::Sending<ShowPetListPopupSignal>(),
                                    .feature = app::FeatureName::Pet});

const Screens screens([](ui_services::PopupManager& popups) {
    popups.AddFullScreen<PetListPopup>();
    popups.AddFullScreen<PetManagerPopup>();
    // Going back leads from the list to the main scene, and from a single pet to the list.
    popups.SetAutoBack<PetListPopup>(LeaveList<PetListPopup>(Screens::By<lobby::ShowMainScenePopupSignal>()));
    popups.SetAutoBack<PetManagerPopup>(LeaveList<PetManagerPopup>(Screens::By<ShowPetListPopupSignal>()));
    popups.AddToBackPrePopupSystem<PetListPopup, EquipmentPopup>(Screens::By<ShowEquipmentPopupSignal>());
    popups.AddToBackPrePopupSystem<PetManagerPopup, EquipmentPopup>(Screens::By<ShowEquipmentPopupSignal>());
    // The way back from the runes needs no pet in its signal, because the pet popup still holds
    // the one it showed.
    popups.AddToBackPrePopupSystem<RuneManagerPopup, PetManagerPopup>(Screens::By<ReShowPetManagerPopupSignal>());
});

const Registered<PetListTabView, PetListInventoryItemView, PetListPopup, PetManagerInventoryItemView,
                 PetManagerInventoryView, PetManagerPopup>
    registered;

}
}
