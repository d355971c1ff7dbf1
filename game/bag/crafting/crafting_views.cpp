/*
 * Draws the recipe tab and the salvage tab of the crafting screen, and turns taps into signals or
 * changes of the shared CraftChoice(). Recipes are grouped under a header key, cut into lines and
 * kept in a vector from which the list draws its rows by index. In the salvage tab a tapped card
 * only asks to be removed; the pile is laid out again when OnSelectSalvageItemSignal arrives.
 * Cards and powder cells are made once in OnCreate, then shown or hidden as needed.
 */
#include "game/bag/crafting/crafting_views.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/bag/crafting/crafting_info.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/ui_services/show_each.h"
#include "game/ui_services/utils_screens.h"

namespace items {
using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;

static constexpr std::size_t recipesPerLine = 4;
// ShowPowders walks over this many cells, so a fifth possible powder would not be drawn.
static constexpr int powdersShown = 4;
static constexpr float smallCard = 0.7f, cardGap = 4;

// ---- Cells

void CraftingMaterialView::OnCreate() { OnClick(gameObject).Add(this, &CraftingMaterialView::Click); }

void CraftingMaterialView::Show(const Ref<CraftingMaterial>& shown) {
    gameObject->SetActive(true);
    material = shown;
    cell->ShowMaterial(shown);
    sp_random->SetActive(false);
}

// The label is written after Show, so it replaces whatever the cell put there. Only fewer than
// required counts as lacking: 3 of 10 gets the weaker colour, 10 of 10 stays white.
void CraftingMaterialView::Show(const Ref<CraftingMaterial>& owned, int requiredQuantity) {
    Show(owned);
    const bool lacks = owned->quantity < requiredQuantity;
    cell->lb_quantity->text =
        fmt::format("[{}]{}/{}[-]", lacks ? app::BBcodeColor::STAT_WEAKER : app::BBcodeColor::WHITE,
                    Utils::NumberQuantityFormat(owned->quantity), Utils::NumberQuantityFormat(requiredQuantity));
}

void CraftingMaterialView::ShowRandomQuantity(const Ref<CraftingMaterial>& shown) {
    Show(shown);
    // Has to follow Show, which turns this marker off.
    sp_random->SetActive(true);
}

void CraftingMaterialView::Click() { SignalManager::Get<ShowCraftingMaterialInfoPopupSignal>()->Dispatch(material); }

void CraftingPreviewItemView::Show(const CraftableItem& item) {
    gameObject->SetActive(true);
    // Null when the recipe makes no equipment; the data is then shown as a rune, without the
    // random marker.
    auto equipment = Cast<EquipmentCollectData>(item.CollectData);
    if (equipment) {
        cell->ShowEquipment(equipment, true);
        Utils::GetEquipmentRarityTitle(item.Rarity, cell->lb_name);
    } else cell->ShowRune(Cast<Rune>(item.CollectData));
    sp_random->SetActive(bool(equipment));
    // Cleared last, so that nothing ShowEquipment or ShowRune wrote into the cell remains beside
    // the preview.
    cell->wg_tier->SetActive(false);
    for (auto& label : {cell->lb_leftTop, cell->lb_rightTop, cell->lb_quantity}) label->text.clear();
}

namespace {

class CraftableItemView : public Component {
    RECORD(CraftableItemView, Component)
    FIELD(Ref<CraftingPreviewItemView>, previewItemView);
    FIELD(Ref<GameObject>, notifyContainer);  // the powder suffices

    void Show(const Ref<CraftableItem>& item) {
        gameObject->SetActive(true);
        gameObject->name = "Recipe" + ToText(item->RecipeID);
        itemData = item;
        previewItemView->Show(*item);
        // Worked out only when the row is shown, so after a change in the powder owned the list
        // has to be refreshed, as OnUpdateCraftingData does.
        notifyContainer->SetActive(CraftUtils::IsEnoughMaterials(item));
    }

protected:
    void OnCreate() override { OnClick(gameObject).Add(this, &CraftableItemView::Select); }

private:
    // Only hands the recipe to CraftChoice(); the info panel is filled by
    // CraftingPopupCraftView::UpdateData, which listens to onChangeCraftable.
    void Select() { CraftChoice()->SelectCraftableItem(itemData); }
    Ref<CraftableItem> itemData;
};

class CraftableItemHeaderView : public Component {
    RECORD(CraftableItemHeaderView, Component)
    FIELD(Ref<Label>, lbName);
    FIELD(std::vector<Ref<CraftableItemView>>, ItemViews);

    void Show(const std::string& title, const CraftableItems& recipes) {
        lbName->text = title;
        // Lines that continue a group come with an empty title and hide the label.
        lbName->gameObject->SetActive(!title.empty());
        ui_services::ShowEach(ItemViews, recipes);
    }
};

}

// A card of the pile. Its widget is the strip of it that the next card leaves free.
class SalvageEquipmentView : public Component {
    RECORD(SalvageEquipmentView, Component)
    FIELD(Ref<ItemCell>, cell);

    void Show(const Ref<IItem>& shown) {
        gameObject->SetActive(true);
        item = shown;
        auto equipment = Cast<EquipmentCollectData>(item);
        cell->ShowEquipment(equipment);
        cell->ShowSocketsAndSkills(equipment);
    }

protected:
    void OnCreate() override { OnClick(gameObject).Add(this, &SalvageEquipmentView::Remove); }

private:
    void Remove() { SignalManager::Get<SelectItemToSalvageSignal>()->Dispatch({.item = item, .isAdd = false}); }
    Ref<IItem> item;
};

static const Registered<CraftingMaterialView, CraftingPreviewItemView, CraftableItemView, CraftableItemHeaderView,
                        SalvageEquipmentView, CraftingPopupCraftView, CraftingPopupSalvageView>
    registered;

// ---- Recipes

void CraftingPopupCraftView::OnCreate() {
    View::OnCreate();
    craftingInfoContainerView->onSuccessCraft.Add(this, &CraftingPopupCraftView::OnSuccessCraft);
    OnClick(btnFilter).Add([] { SignalManager::Get<ShowCraftableItemFilterPopupSignal>()->Dispatch(); });
    CraftChoice()->onChangeCraftable.Add(this, &CraftingPopupCraftView::UpdateData);
    SignalManager::Get<OnCraftItemSuccessSignal>()->Add(this, &CraftingPopupCraftView::OnCraftSuccess);
    SignalManager::Get<OnUpdateCraftingDataSignal>()->Add(this, &CraftingPopupCraftView::OnUpdateCraftingData);
}

void CraftingPopupCraftView::Show(CraftingTabType tab) {
    // Read before SetActive, after which it would always be false. Changing the tab on an open
    // view therefore lists other recipes but does not start collecting again.
    const bool wasHidden = !gameObject->ActiveSelf();
    gameObject->SetActive(true);
    tabType = tab;
    CraftChoice()->ClearCraftable();
    ShowCraftableItems();
    if (wasHidden) CollectPendingCrafts();
}

// Receives stored crafts one by one. It returns after the first dispatch, and the callback, run
// once the player has seen the popup, starts the method over with a fresh list. With two crafts
// stored, the second thus waits for the first popup. The chain relies on a received craft having
// left the hero's data by then, and it ends when no progress is left whose recipe the config
// knows. Being static, it needs no live view when the callback comes.
void CraftingPopupCraftView::CollectPendingCrafts() {
    auto pending = CurrentHero()->craftingData->GetAllCraftItemProgresses();
    for (auto& progress : pending)
        if (CraftUtils::GetConfig()->GetCraftRecipe(progress.recipeId))
            return SignalManager::Get<ReceiveCraftItemSignal>()->Dispatch({progress, [] { CollectPendingCrafts(); }});
}

// The key both groups the recipes and becomes part of the localization key of the title. The rune
// tab has one key, so all its recipes fall into a single group.
static std::string HeaderKey(CraftingTabType tab, const CraftableItem& item) {
    if (tab == CraftingTabType::CraftReforgeRune) return "RUNE";
    return ToUpper(Format("{0}_{1}", ToText(item.ItemType), item.RawSubType));
}

void CraftingPopupCraftView::FillLines() {
    // Kept so that OnUpdateCraftingData can tell whether the filter has changed since the list was
    // built.
    listedRarities = CraftChoice()->filterRarities;
    OrderedMap<CraftableItems> groups;
    for (auto& item : CraftUtils::GetCraftableItems(tabType, listedRarities))
        groups[HeaderKey(tabType, *item)].push_back(item);
    lines.clear();
    for (auto& [key, recipes] : groups) AddGroup(key, recipes);
    objEmptyList->SetActive(lines.empty());
    // Also holds for no lines at all, when the shelf appears together with the empty notice.
    shelf->SetActive(lines.size() <= 1);
}

void CraftingPopupCraftView::ShowCraftableItems() {
    FillLines();
    list->cellSize.x = float(listArea->Width());
    // Rows read from lines when they are drawn, not here, so the count the list knows must not
    // exceed lines.size(). That is why OnCraftSuccess passes the new count after refilling.
    list->Show<CraftableItemHeaderView>(int(lines.size()), [this](CraftableItemHeaderView& view, int index) {
        view.Get<Widget>()->width = listArea->Width();
        view.Show(lines[std::size_t(index)].title, lines[std::size_t(index)].recipes);
    });
}

void CraftingPopupCraftView::AddGroup(const std::string& key, const CraftableItems& recipes) {
    // front() needs a group with at least one recipe; FillLines creates a group only in order to
    // push into it. Weapon titles differ by hero: with groupId 3 the key ends in _HERO3.
    const bool isWeapon = recipes.front()->EquipmentType == EquipmentType::WEAPON;
    const std::string suffix = isWeapon ? "_HERO" + ToText(CurrentHero()->groupId) : "";
    lines.push_back({LocalizationText::GetString("HEADER_" + key + suffix), {}});
    for (auto& recipe : recipes) {
        // Checked before the push, so a group of exactly 4 leaves no empty line behind, while 9
        // recipes give lines of 4, 4 and 1. The added line has no title.
        if (lines.back().recipes.size() == recipesPerLine) lines.emplace_back();
        lines.back().recipes.push_back(recipe);
    }
}

void CraftingPopupCraftView::UpdateData() {
    if (auto item = CraftChoice()->GetCraftableItem()) craftingInfoContainerView->Show(item);
    else craftingInfoContainerView->Hide();
}

// Only a new filter makes a new list: that draws the looks anew.
void CraftingPopupCraftView::OnUpdateCraftingData() {
    // The order of the rarities does not matter: the same ones picked in another order still count
    // as the same filter.
    if (std::ranges::is_permutation(listedRarities, CraftChoice()->filterRarities)) list->Refresh();
    else ShowCraftableItems();
    UpdateData();
}

// The list keeps its place.
void CraftingPopupCraftView::OnCraftSuccess() {
    FillLines();
    list->Refresh(int(lines.size()));
    UpdateData();
}

// Answers the info panel's own callback, unlike OnCraftSuccess, which answers the global signal
// and refills the list. After a failure the recipe stays chosen.
void CraftingPopupCraftView::OnSuccessCraft(bool success) {
    if (success) CraftChoice()->ClearCraftable();
}

// ---- Salvage

template <class T>
static std::vector<Ref<T>> MakeCells(const Ref<GameObject>& parent, int count) {
    std::vector<Ref<T>> cells;
    for (int i = 0; i < count; ++i) {
        // The prefab is found by the type's record name, so renaming the record means renaming the
        // prefab too.
        cells.push_back(Utils::InstantiatePrefab<T>(std::string("GUIPrefabs/Crafting/") + T::recordName, parent));
        cells.back()->gameObject->name = "Cell" + ToText(i);
        cells.back()->gameObject->SetActive(false);
    }
    return cells;
}

void CraftingPopupSalvageView::OnCreate() {
    View::OnCreate();
    // ShowPile makes no cards of its own, so there has to be one for each item the pile can hold.
    equipmentViews =
        MakeCells<SalvageEquipmentView>(gridEquipments->gameObject, CraftingDataManager::MAX_SALVAGE_QUANTITY);
    materialViews = MakeCells<CraftingMaterialView>(gridMaterials->gameObject, powdersShown);
    OnClick(btnSalvage).Add(this, &CraftingPopupSalvageView::Salvage);
    SignalManager::Get<OnSelectSalvageItemSignal>()->Add(this, &CraftingPopupSalvageView::UpdateData);
}

void CraftingPopupSalvageView::Show() {
    gameObject->SetActive(true);
    CraftChoice()->ClearSalvage();
    UpdateData();
    lbDesc->text = lobby::SoulLinkUtils::Describe("SALVAGE_SOUL_LINK_BONUS_DESC",
                                                  lobby::BonusType::INCREASE_CHANCE_HIGHER_ESSENCE);
}

void CraftingPopupSalvageView::Hide() {
    // Emptied before the dispatch, so that listeners, this view's UpdateData among them, find no
    // items left.
    CraftChoice()->ClearSalvage();
    SignalManager::Get<OnSelectSalvageItemSignal>()->Dispatch();
    gameObject->SetActive(false);
}

void CraftingPopupSalvageView::UpdateData() {
    auto& chosen = CraftChoice()->GetSalvageItems();
    objEmptyItem->SetActive(chosen.empty());
    lbEquipmentCount->text = Format("{0}/{1}", chosen.size(), CraftingDataManager::MAX_SALVAGE_QUANTITY);
    ShowPile(chosen);
    ShowPowders(CraftUtils::GetPossibleMaterials(chosen));
}

// One row, or two of small cards. Where these are still too many, each covers a part of the one before.
void CraftingPopupSalvageView::ShowPile(const std::vector<Ref<IItem>>& chosen) {
    const float width = float(gridEquipments->Width()), wholeCard = float(gridEquipments->Height());
    // For an area 400 wide and 100 high, 4 items still fit in one row; 21 take two rows, with 11
    // in the first and 10 in the second, on cards of 70.
    const bool hasTwoRows = float(chosen.size()) * wholeCard > width;
    const std::size_t inRow = hasTwoRows ? (chosen.size() + 1) / 2 : chosen.size();
    const float scale = hasTwoRows ? smallCard : 1;
    const float card = wholeCard * scale;
    // At least 1, so that a row of one card, or none, does not divide by zero.
    const float steps = float(std::max<std::size_t>(inRow, 2) - 1);
    // Cards stand a gap apart while there is room and otherwise move together until the row just
    // fills the width. With 11 cards of 70 in 400, the step is min(74, 330 / 10) = 33, and left
    // becomes -200.
    const float step = std::min(card + cardGap, (width - card) / steps);
    const float left = -(float(inRow) * step - step + card) / 2;
    for (std::size_t i = 0; i < equipmentViews.size(); ++i) {
        auto& view = equipmentViews[i];
        view->gameObject->SetActive(i < chosen.size());
        // Also keeps i % inRow below from dividing by zero when the pile is empty.
        if (i >= chosen.size()) continue;
        // Nothing covers the last card of a row, so its whole width takes taps.
        const bool isLast = i % inRow + 1 == inRow || i + 1 == chosen.size();
        const float free = isLast ? card : std::min(card, step);
        const float y = hasTwoRows ? (card + cardGap) * (i < inRow ? 0.5f : -0.5f) : 0;
        view->Show(chosen[i]);
        // The widget is scaled with its object, so the width is divided by the scale first: a
        // strip of 33 at 0.7 gives 47.
        view->Get<Widget>()->width = int(free / scale);
        view->gameObject->SetLocalScale({scale, scale, 1});
        view->gameObject->SetLocalPosition({left + float(i % inRow) * step + free / 2, y, 0});
        // The object sits at the middle of the free strip, so the full card is moved right by half
        // of its covered part, which makes their left edges meet. In the example that is 18.5 on
        // screen, or about 26.4 before scaling.
        view->cell->gameObject->SetLocalPosition({(card - free) / 2 / scale, 0, 0});
    }
}

void CraftingPopupSalvageView::ShowPowders(const Powders& possible) {
    for (std::size_t i = 0; i < materialViews.size(); ++i)
        if (i < possible.size()) materialViews[i]->ShowRandomQuantity(possible[i]);
        else materialViews[i]->Hide();
    gridMaterials->Reposition();
}

void CraftingPopupSalvageView::Salvage() {
    SignalManager::Get<ExtractItemToMaterialSignal>()->Dispatch({CraftChoice()->GetSalvageItems()});
}

}
