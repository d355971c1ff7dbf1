/*
 * Lists what the current hero owns in a grid and draws each cell by the kind of its item.
 * ShowInventorySignal runs ShowInventoryCmd, which collects the items with OwnedItems and hands
 * them to the view named in the request. The view stores them in collectdata, and its list fills
 * the cells from there by index. Derived classes join in through OnShowInventory for the grid, and
 * OnShow, Overlay and Click for a cell.
 */
#include "game/items/display/inventory_view.h"
#include "game/app/feature.h"
#include "game/items/display/item_cell.h"
#include "game/items/equipment/item_logic.h"
#include "game/player_data/current_hero.h"
#include "game/records/items/inventory.h"

namespace items {

using player_data::CurrentHero;

static const Registered<BaseInventoryItemView, AbstractInventoryView> views;

// ---- A cell

void BaseInventoryItemView::OnCreate() {
    View::OnCreate();
    OnClick(gameObject).Add(this, &BaseInventoryItemView::Tapped);
}

void BaseInventoryItemView::Tapped() {
    if (collectData && IsCanClick()) Click();
}

static bool IsLocked(const Ref<ICollectData>& listed) {
    // Entries that are not an IItem have no lock and count as unlocked.
    const auto item = Cast<IItem>(listed);
    return item && GetIItemLogic(item->EnhanceItemType())->IsLocked(*CurrentHero(), item);
}

void BaseInventoryItemView::Show(const Ref<ICollectData>& item) {
    if (!item) return Hide();
    // Both fields are set before OnShow and CheckOverLay: OnShow switches on collectType, and an
    // override of Overlay can rely on collectData.
    collectData = item;
    collectType = item->collectType();
    gameObject->SetActive(true);
    Cell()->icon_lock->SetActive(IsLocked(item));
    OnShow(item);
    CheckOverLay();
}

void BaseInventoryItemView::OnShow(const Ref<ICollectData>& item) {
    switch (collectType) {
        case CollectType::EQUIPMENT: return Cell()->ShowEquipment(Cast<EquipmentCollectData>(item));
        case CollectType::PET: return Cell()->ShowPet(Cast<PetCollectData>(item));
        case CollectType::RUNE: return Cell()->ShowRune(Cast<Rune>(item));
        case CollectType::MATERIAL: return Cell()->ShowMaterial(Cast<CraftingMaterial>(item));
        default: return Cell()->ShowEmpty();
    }
}

void BaseInventoryItemView::CheckOverLay() {
    // Puts out the marks of the former list first, since the new one need not contain them.
    for (auto& overlay : overLayConfig) overlay.mark->SetActive(false);
    overLayConfig = Overlay();
    const items::Overlay* seen = nullptr;
    for (auto& overlay : overLayConfig) {
        overlay.mark->SetActive(false);
        // On equal priority the later entry wins: of 1, 3 and 3, all applying, the third is seen.
        if (overlay.applies && (!seen || overlay.priority >= seen->priority)) seen = &overlay;
    }
    // Lit after the loop, for the loop switches off every mark, even one that two entries share.
    if (seen) seen->mark->SetActive(true);
}

int BaseInventoryItemView::GetCollectID() const { return collectData ? collectData->GetCollectID() : -1; }

Ref<ItemCell> BaseInventoryItemView::Cell() const { return gameObject->GetBelow<ItemCell>(true); }

// ---- The grid

void AbstractInventoryView::Show(CollectList items, const ShowInventoryParameter& request) {
    gameObject->SetActive(true);
    // A new rule or comparer does not count as another list: the same type and page keep the
    // scroll position. After BeginAnew the list starts from its top again.
    const bool isKnown = hasShown && parameter.type == request.type && parameter.page == request.page;
    hasShown = true;
    parameter = request;
    OnShowInventory(items, parameter);
    if (isKnown) return UpdateInventoryAndKeepPoint(std::move(items));
    collectdata = std::move(items);
    // The callback reads collectdata at the time of the call, so a later Refresh draws the new
    // items without another callback. That is why UpdateInventoryAndKeepPoint replaces collectdata
    // before it refreshes.
    list->Show<BaseInventoryItemView>(int(collectdata.size()), [this](BaseInventoryItemView& cell, int index) {
        cell.Show(collectdata[std::size_t(index)]);
    });
}

void AbstractInventoryView::UpdateInventoryAndKeepPoint(CollectList items) {
    collectdata = std::move(items);
    list->Refresh(int(collectdata.size()));
}

int AbstractInventoryView::FilledHeight() const {
    constexpr int shortCut = 250;
    return list->Lines() > 0 ? list->Lines() * int(list->cellSize.y) : shortCut;
}

void AbstractInventoryView::ShowShelf() {
    constexpr float uncovered = 0.6f;  // of its height; a list may hang before the rest
    if (!shelf) return;
    // With 300 of lines and a shelf 200 high, 420 is needed: a rect of 400 hides the shelf, one of
    // 420 shows it.
    const float needed = float(FilledHeight()) + uncovered * float(shelf->Height());
    shelf->gameObject->SetActive(needed <= float(inventoryRect->Height()));
}

void AbstractInventoryView::MoveToItemCollectID(int collectID) {
    auto found = std::ranges::find_if(collectdata, [&](auto& item) { return item->GetCollectID() == collectID; });
    // An id that is not listed leaves the position as it is.
    if (found != collectdata.end()) list->ScrollTo(int(found - collectdata.begin()));
}

static CollectList OwnedItems(const ShowInventoryParameter& request) {
    auto& inventory = CurrentHero()->inventoryData;
    CollectDataComparer order = request.comparer;
    if (!order) order = [](auto& x, auto& y) { return x->GetCollectID() - y->GetCollectID(); };
    using enum InventoryType;
    // These tests rely on the order of InventoryType: the pet kinds must stay adjacent and ANCIENT
    // last.
    if (request.type == CONSUME || request.type > ANCIENT) return {};
    if (request.type == RUNE) return inventory->GetRuneList(request.rule, order);
    if (request.type == CRAFTING_MATERIAL) return inventory->GetMaterialList(request.rule, order);
    if (request.type >= PET && request.type <= PET_MAGIC) return inventory->GetPetList(request.rule, order);
    // Weapons, armor, accessories, cosmetics and ancients all end here, and the type is not passed
    // on. The request's rule has to tell them apart; the same goes for the pet tabs above.
    return inventory->EquipmentList(request.rule, order);
}

namespace {
class ShowInventoryCmd : public Command {
    Inject<ShowInventoryParameter> request;
    void Execute() override { request->InventoryView->Show(OwnedItems(request), request); }
};
}

static void BindInventoryView(Context& context) {
    context.commandBinder->Bind<ShowInventorySignal>().To<ShowInventoryCmd>();
}
static const app::Feature feature("inventory view", BindInventoryView);

}
