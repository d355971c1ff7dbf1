/*
 * Runs the gallery screen: a list of cosmetics under two rows of tabs, and a model of the hero
 * wearing what is tried on. A main tab opens its row of sub-tabs, a sub-tab supplies a validator,
 * and ShowInventory fills the list with what it admits. The list and the hero's side don't call
 * each other. Trying an entry changes the shared data behind TriedOn(), and its onChangeEquipment
 * makes the slots, the model and the selection marks read that data again.
 */
#include "game/shop/gallery/gallery_popup.h"
#include "game/analytics/metric.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/of_hero.h"
#include "game/app/signals.h"
#include "game/bag/pets/pet_preview.h"
#include "game/battle/models/dressed_models.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/home_button.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/resource_bar.h"
#include "game/doors/try_signals.h"
#include "game/items/display/item_cell.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/current_hero.h"
#include "game/shop/gallery/gallery_signals.h"
#include "game/shop/packages/bundle_parameter.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/screens.h"

namespace items {

using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;

// Asked for anew at each use, so that the data belongs to the current hero. The callback list is
// static, so a listener added while one hero is current also hears changes made for another.
static const Ref<CosmeticGalleryPopupDataManager>& TriedOn() { return app::OfHero<CosmeticGalleryPopupDataManager>(); }

// ---- The hero's side

void CosmeticGalleryEquipmentSlotView::Init(EquipmentType slot, bool isLeft) {
    type = slot;
    // A slot on the left has its eye on its right side, and the other way round. Just the chosen
    // eye is switched on and made clickable.
    eye = isLeft ? sp_changeVisualEnableRight : sp_changeVisualEnableLeft;
    eye->gameObject->SetActive(true);
    OnClick(eye->gameObject).Add(this, &CosmeticGalleryEquipmentSlotView::OnClickBtnEnableVisual);
    // Draws the empty slot with its eye. The type and the eye have to be set before, as Show reads
    // both.
    Show({});
}

void CosmeticGalleryEquipmentSlotView::Show(const ICosmeticGalleryItemData::Look& look) {
    auto cell = GetBelow<ItemCell>(true);
    // The cell is emptied first, so that a slot whose look was taken off doesn't keep the old
    // icon.
    cell->ShowEmpty(type);
    // Stands before the early return, so the eye is also right on a slot without a look.
    ShowVisualIcon(eye, TriedOn()->IsEnableVisual(type));
    if (!look) return;
    auto hero = CurrentHero();
    Utils::GetEquipmentBgRarity(look->MaxRarity(), cell->sp_rarity);
    Utils::GetEquipmentIcon(look->GetIcon(hero->groupId, hero->subId), look->MaxRarity(), cell->sp_icon);
}

void CosmeticGalleryEquipmentSlotView::OnClickBtnEnableVisual() {
    // Nothing is redrawn here: SetEnableVisual calls the listeners, and UpdateCosmeticSlot redraws
    // the slots and the model.
    TriedOn()->SetEnableVisual(type, !TriedOn()->IsEnableVisual(type));
}

void CosmeticGalleryCharacterView::OnCreate() {
    for (auto type : CharacterEquipmentView::cosmeticTypes) {
        // The number of views made so far is the place of the next one. The first goes to slot 0,
        // on the left, the second to slot 1, on the right. at() throws if the prefab has fewer
        // slots than there are cosmetic types.
        auto view = Utils::InstantiatePrefab<CosmeticGalleryEquipmentSlotView>(
            "GUIPrefabs/Equipment/CosmeticGalleryEquipmentSlotView", slot.at(slotViews.size()));
        view->Init(type, slotViews.size() % 2 == 0);
        slotViews.push_back(view);
    }
    TriedOn()->onChangeEquipment.Add(this, &CosmeticGalleryCharacterView::UpdateCosmeticSlot);
    OnClick(btn_reset).Add([] { TriedOn()->ResetEquipment(); });
    OnClick(btn_test).Add(this, &CosmeticGalleryCharacterView::Test);
}

// Removes the model when the view goes off. Show brings it back through UpdateCosmeticSlot.
void CosmeticGalleryCharacterView::OnDisable() { battle::ClearModel(); }

void CosmeticGalleryCharacterView::Show() {
    CharacterSimpleStatView->UpdateData(*CurrentHero());
    UpdateCosmeticSlot();
}

void CosmeticGalleryCharacterView::UpdateCosmeticSlot() {
    for (auto& view : slotViews) view->Show(TriedOn()->GetEquipmentInfo(view->type));
    // The listener stays registered while the screen is closed, so a change can arrive then. The
    // slots are updated all the same, but a model is loaded only for an active view.
    if (ActiveAndEnabled()) ShowModelPreview();
}

static CharacterVisualInfo GetCharacterVisualInfo(EquipmentType type) {
    auto look = TriedOn()->GetEquipmentInfo(type);
    // A slot without a look and one hidden by its eye give the same answer, so the model can't
    // tell them apart.
    if (!look || !TriedOn()->IsEnableVisual(type)) return {0, Rarity::COMMON, false};
    return {look->visualId, look->MaxRarity(), true};
}

battle::DisplayCharacterInfo CosmeticGalleryCharacterView::GetCosmeticTestData(
    const player_data::MainCharacterData& hero) {
    // Begins with the hero's real looks and replaces the four cosmetic ones. A slot with nothing
    // tried on is therefore shown bare, even if the hero wears a cosmetic there.
    auto looks = battle::DisplayCharacterInfo::Of(hero);
    looks.cosmeticWeapon = GetCharacterVisualInfo(EquipmentType::COSMETIC_WEAPON);
    looks.cosmeticHelmet = GetCharacterVisualInfo(EquipmentType::COSMETIC_HELMET);
    looks.cosmeticChestArmor = GetCharacterVisualInfo(EquipmentType::COSMETIC_CHEST_ARMOR);
    looks.cosmeticWing = GetCharacterVisualInfo(EquipmentType::COSMETIC_WING);
    return looks;
}

void CosmeticGalleryCharacterView::ShowModelPreview() {
    auto hero = CurrentHero();
    // The model arrives through OnModelLoaded, and the screen may have been closed by then.
    battle::LoadModelReview(hero->groupId, hero->subId, GetCosmeticTestData(*hero),
                            Make<battle::DefaultLoadModelLogic>(modelRoot),
                            {this, &CosmeticGalleryCharacterView::OnModelLoaded});
}

void CosmeticGalleryCharacterView::OnModelLoaded(Ref<GameObject> model) {
    // OnDisable has already cleared the preview at that point, so the late model has to be
    // destroyed here or it would be left standing.
    if (!ActiveAndEnabled()) return model->Destroy();  // it came too late
    PetUtilities::LoadPetBeside(model, modelRoot, *CurrentHero());
}

void CosmeticGalleryCharacterView::Test() {
    // Takes the same looks as the preview, so pieces hidden by their eye are hidden in the trial
    // too.
    const dungeon::CosmeticTestData looks{GetCosmeticTestData(*CurrentHero()), {}};
    app::SignalManager::Get<dungeon::TryLooksSignal>()->Dispatch(looks, true);
}

// ---- An entry

static std::string TypeIcon(CosmeticGalleryItemType kind) {
    switch (kind) {
        case CosmeticGalleryItemType::WEAPON: return "icon_cosmetic_weapon";
        case CosmeticGalleryItemType::HELMET: return "icon_cosmetic_helmet";
        case CosmeticGalleryItemType::CHEST_ARMOR: return "icon_cosmetic_chestArmor";
        case CosmeticGalleryItemType::WING: return "icon_cosmetic_wing";
        default: return "";
    }
}

void CosmeticGalleryInventoryItemView::OnCreate() {
    OnClick(btn_try).Add(this, &CosmeticGalleryInventoryItemView::Try);
    OnClick(sp_icon->gameObject).Add(this, &CosmeticGalleryInventoryItemView::Try);
    OnClick(btn_buy).Add(this, &CosmeticGalleryInventoryItemView::Buy);
    // Registered once for the life of the cell, not in Show, which runs again whenever the cell
    // gets another entry and would add the listener again.
    TriedOn()->onChangeEquipment.Add(this, &CosmeticGalleryInventoryItemView::CheckIsSelect);
}

void CosmeticGalleryInventoryItemView::Show(const GalleryEntry& entry) {
    itemInfo = entry;
    Utils::GetEquipmentIcon(entry->Icon(), entry->Rarity(), sp_icon);
    Utils::GetEquipmentName(entry->Name(), entry->Rarity(), lb_name);
    Utils::GetEquipmentBgRarity(entry->Rarity(), sp_rarity);
    const std::string set = entry->SetName();
    lb_setName->text = set.empty() ? "" : LocalizationText::Format("SET_NAME_FORMAT", set);
    const std::string typeIcon = TypeIcon(entry->ItemType());
    // Set both ways on each call, because the same cell may have shown an entry of another type
    // before.
    sp_itemType->gameObject->SetActive(!typeIcon.empty());
    if (!typeIcon.empty()) Utils::UpdateIcon(sp_itemType, typeIcon, AtlasName::EQUIPMENT_ICON);
    CheckIsSelect();
}

void CosmeticGalleryInventoryItemView::CheckIsSelect() {
    // A change can be announced before Show has given this cell an entry, hence the test.
    wg_select->SetActive(itemInfo && TriedOn()->IsSelect(itemInfo));
}

// Changes just the shared data. The mark on this cell, and its removal from the one chosen before,
// come back through CheckIsSelect.
void CosmeticGalleryInventoryItemView::Try() { TriedOn()->EquipCosmetic(itemInfo); }

void CosmeticGalleryInventoryItemView::Buy() {
    auto& product = itemInfo->BundlePackageProductInfo();
    // Without a category there is no popup to choose, so the click does nothing. The product
    // itself needs no test, since SetupTable drops entries that lack one.
    if (product->category.empty()) return;
    const std::string category = product->category.front();
    auto shopTable = config::GetConfig<config::ShopConfig>();
    // The first category of the bundle decides. A category of the OneProduct type opens a popup
    // for this bundle alone.
    if (shopTable->GetBundlePackageCategoryInfo(category)->GetBundleCategoryType() ==
        config::BundleCategoryType::OneProduct) {
        return SignalManager::Get<shop::ShowBundlePackageOneProductPopupSignal>()->Dispatch(
            Make<shop::ShowBundlePackageInfoParameter>(product, category, services::ItemLocationId::CosmeticGallery));
    }
    // For other types of category the popup gets all bundles of that category, so the one
    // belonging to this entry is shown among its neighbours.
    SignalManager::Get<shop::ShowBundlePackageThreeProductPopupSignal>()->Dispatch(
        Make<shop::DefaultBundlePackageThreeProductParameter>(
            shopTable->GetBundlePackageProductInfosWithCategory(category), category, Callback<>(),
            services::ItemLocationId::CosmeticGallery));
}

// ---- Tabs

std::string CosmeticGalleryTabView::GetTabName(int) {
    return LocalizationText::GetString("COSMETIC_GALLERY_TAB_" + valueName);
}

// Opens a row at its first tab. The last choice in the row isn't kept, so returning to a main tab
// starts at tab 0 again.
void CosmeticGalleryPopup::TabInfo::ActiveTab() {
    container->SetActive(true);
    for (auto& view : tabViews) view->OnChangeTab(0);
}

// Builds a row from the views found below the container, one for each member of the enum in order.
// The views get plain numbers, so one view class serves all the rows.
template <class Tab>
CosmeticGalleryPopup::TabInfo CosmeticGalleryPopup::MakeRow(const Ref<GameObject>& container,
                                                            const Callback<int>& onSelect) {
    TabInfo row{container, {}};
    const auto values = EnumMembers<Tab>();
    for (auto& view : container->AllBelow<CosmeticGalleryTabView>(true)) {
        // Counts the views kept so far. With two members and three views, the first two get places
        // 0 and 1; the third finds place 2, is hidden and is skipped. With fewer views than
        // members, the last members have no tab.
        const std::size_t place = row.tabViews.size();
        view->gameObject->SetActive(place < values.size());
        if (place >= values.size()) continue;
        // valueName has to be set before Init, because GetTabName builds the text key from it.
        view->gameObject->name = view->valueName = ToText(values[place]);
        view->Init(int(place), onSelect);
        row.tabViews.push_back(view);
    }
    return row;
}

template <class SubTab>
void CosmeticGalleryPopup::AddSubRow(ICosmeticGalleryValidator (*validator)(SubTab)) {
    // The number of rows made so far picks the container, so the first call takes the first one.
    // The number that comes back from a view is cast to the sub-tab, which works because these
    // enums count up from 0 without gaps.
    subTabs.push_back(MakeRow<SubTab>(subTabContainers.at(subTabs.size()), [this, validator](int tab) {
        ShowInventory(validator(SubTab(tab)), CosmeticGalleryDefaultComparer);
    }));
}

// ---- The screen

void CosmeticGalleryPopup::OnCreate() {
    BasePopup::OnCreate();
    mainTab = MakeRow<CosmeticGalleryTabType>(tabContainer, {this, &CosmeticGalleryPopup::OnChangeTab});
    // These calls must follow the order of CosmeticGalleryTabType and of the containers in the
    // prefab, because OnChangeTab uses the main tab's number as the index of the row.
    AddSubRow(CosmeticGalleryRecommendValidator);
    AddSubRow(CosmeticGallerySetValidator);
    AddSubRow(CosmeticGalleryWeaponValidator);
    AddSubRow(CosmeticGalleryArmorValidator);
    AddSubRow(CosmeticGalleryWingValidator);
    lobby::InstantiateUserResourcesView({resourcesContainer,
                                         lobby::UserResourcesLeftCornerType::Back,
                                         {this, &CosmeticGalleryPopup::BackPopup},
                                         LocalizationText::GetString("COSMETIC_GALLERY_POPUP_TITLE")});
}

void CosmeticGalleryPopup::OnDisable() {
    BasePopup::OnDisable();
    // Ends the time tracking begun by ShowCosmeticGalleryPopupCmd.
    if (auto metric = services::Metric::Get())
        metric->Finish(services::MetricName::ShopAndIapPlayCostumeGallery, Time::Now());
}

void CosmeticGalleryPopup::Show() {
    // Comes first, because the character view loads its model only when it is active. Shown before
    // this, the hero would be missing until the next change.
    SetActive(true);
    characterView->Show();
    mainTab.ActiveTab();
}

void CosmeticGalleryPopup::OnChangeTab(int tab) {
    // All rows are closed before one is opened, so the previous tab needn't be remembered. Tab 3,
    // ARMOR, then opens the fourth row, which starts at HEAD.
    for (auto& row : subTabs) row.DeactiveTab();
    subTabs.at(std::size_t(tab)).ActiveTab();
}

void CosmeticGalleryPopup::ShowInventory(const ICosmeticGalleryValidator& validator,
                                         const ICosmeticGalleryComparer& comparer) {
    // The list of entries is copied into the callback below, so cells can still be filled from it
    // after this method has returned.
    const auto entries = config::GetConfig<CosmeticGalleryConfig>()->GetItemInfos(validator, comparer);
    emptyNote->SetActive(entries.empty());
    inventoryView->Show<CosmeticGalleryInventoryItemView>(
        int(entries.size()),
        [entries](CosmeticGalleryInventoryItemView& cell, int index) { cell.Show(entries[std::size_t(index)]); });
}

// Looked at anew each frame, so the shelf follows the list whenever its number of lines changes:
// on with none or one, off from two.
void CosmeticGalleryPopup::OnLateFrame() { shelf->SetActive(inventoryView->Lines() <= 1); }

namespace {

// Shows the screen, puts the background up and starts the time tracking, which OnDisable ends. The
// command holds no state of the gallery, so what was tried on earlier is still there when it opens
// again.
class ShowCosmeticGalleryPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<ui_services::ShowBackgroundPopupSignal> showBackground;
    void Execute() override {
        GetInstance<CosmeticGalleryPopup>("GUIPrefabs/Equipment/CosmeticGalleryPopup")->Show();
        showBackground->Dispatch("GUITextures/BG/BGinventory");
        services::StartTrackShopAndIapPlayCostumeGallery(services::ShopAndIapData(), Time::Now());
        services::SendViewItemList(services::ItemCategory::CostumeGallery);
    }
};

void BindGallery(Context& context) {
    context.commandBinder->Bind<ShowCosmeticGalleryPopupSignal>().To<ShowCosmeticGalleryPopupCmd>();
}

const Registered<CosmeticGalleryEquipmentSlotView, CosmeticGalleryCharacterView, CosmeticGalleryInventoryItemView,
                 CosmeticGalleryTabView, CosmeticGalleryPopup>
    views;
const app::Feature feature("gallery", BindGallery);
// Sends the signal that BindGallery ties to the command, so the button needs no knowledge of the
// popup.
const lobby::HomeButton homeButton({.place = "Side/Gallery",
                                    .open = lobby::Sending<ShowCosmeticGalleryPopupSignal>(),
                                    .feature = app::FeatureName::Gallery});
// Enters the gallery as a full screen and names the main scene's signal as its way back.
const ui_services::Screens screens([](ui_services::PopupManager& popups) {
    popups.AddFullScreen<CosmeticGalleryPopup>();
    popups.SetAutoBack<CosmeticGalleryPopup>(ui_services::Screens::By<lobby::ShowMainScenePopupSignal>());
});

}
}
