/*
 * Shows what the chosen materials would do for an item: one component has the strip of materials,
 * the price and the level bars, the other a list of stats before and after. Both read experience
 * and levels from AwakenChoice(), so the choice has to be changed before their UpdateData() runs.
 * Show() stores the item and binds the list, then UpdateData() fills the vector that the cells
 * index into and refreshes the list. Clicks go out as signals, and the strip follows once
 * AddMaterial() or RemoveMaterial() is called.
 */
#include "game/bag/awakening/awaken_views.h"
#include "game/app/level_text.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/bag/awakening/awakening.h"
#include "game/items/display/inventory_view.h"
#include "game/items/display/item_cell.h"
#include "game/items/display/item_texts.h"
#include "game/items/display/number_texts.h"
#include "game/items/equipment/item_logic.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/ui_services/small_widgets.h"

namespace items {
using app::LocalizationText;
using app::SignalManager;

namespace {

class AwakenMaterialView : public BaseInventoryItemView {
    RECORD(AwakenMaterialView, BaseInventoryItemView)
protected:
    void Click() override {
        SignalManager::Get<RemoveAwakenEquipmentMaterialSignal>()->Dispatch(Cast<IItem>(collectData));
    }
};

Registered<AwakenMaterialView, AwakenMaterialContainer, AwakenStatRowView, AwakenEquipmentStatContainer> registered;

}

void AwakenMaterialContainer::OnCreate() { OnClick(btn_awaken).Add(this, &AwakenMaterialContainer::Awaken); }

void AwakenMaterialContainer::Show(const Ref<IItem>& item) {
    equipmentCollectData = item;
    if (auto pet = Cast<PetCollectData>(item)) equipmentView->ShowPet(pet);
    else equipmentView->ShowEquipment(Cast<EquipmentCollectData>(item));
    // Makes all twenty places free, which also drops whatever an earlier Show() left in them.
    places.assign(AwakenEquipmentMaterialData::maxMaterials, nullptr);
    strip->Show<AwakenMaterialView>(0, [this](auto& cell, int index) { cell.Show(shown[std::size_t(index)]); });
    UpdateData();
    lbDesc->text = lobby::SoulLinkUtils::Describe("AWAKEN_SOUL_LINK_BONUS_DESC", lobby::BonusType::INCREASE_AWAKEN_EXP);
    if (item->EnhanceItemType() == EnhanceItemType::PET) lbDesc->text.clear();  // pets gain nothing by it
}

void AwakenMaterialContainer::AddMaterial(Ref<IItem> material) {
    auto free = std::ranges::find_if(places, [](auto& held) { return !held; });
    // A full strip, or a material that already has a place, leaves everything as it was.
    if (free == places.end() || std::ranges::count(places, material) > 0) return;
    *free = material;
    UpdateData();
    // No gap comes before the first free place, so its index in places is also the material's
    // index in shown. The iterator still holds because UpdateData() doesn't resize places.
    strip->ScrollTo(int(free - places.begin()));
}

void AwakenMaterialContainer::RemoveMaterial(Ref<IItem> material) {
    // Matches by collect ID. The place is emptied and not erased, so places keeps its length and
    // AddMaterial() can fill the gap later.
    for (auto& held : places)
        if (held && held->GetCollectID() == material->GetCollectID()) held = nullptr;
    UpdateData();
}

void AwakenMaterialContainer::UpdateData() {
    // The strip gets a copy without gaps: places A, none, C give shown A, C. This comes before
    // Refresh() because the cells read shown by index.
    shown = places;
    std::erase_if(shown, [](auto& held) { return !held; });
    strip->Refresh(int(shown.size()));
    hint->SetActive(shown.empty());

    int count = AwakenChoice()->MaterialCount();
    lb_materialCount->text = Format("{0}/{1}", count, AwakenEquipmentMaterialData::maxMaterials);
    lb_price->text = Utils::NumberQuantityFormat(GetAwakenPrice(equipmentCollectData, count));
    table_price->Reposition();
    ShowLevel();
}

// The whole part of the progress is the level and the rest fills the bars. With 3.75 reached and
// 3.25 without the soul link, the label says level 3 and 75%, ProgressBar gets 0.25 and
// ExtraProgressBar 0.75.
void AwakenMaterialContainer::ShowLevel() {
    auto selection = AwakenChoice();
    float reached = selection->GetLevelProgress(selection->GetMaterialsExpWithSoulLink());
    float unaided = selection->GetLevelProgress(selection->GetRawMaterialsExp());
    float level = std::trunc(reached);
    bool isTop = int(level) >= GetIItemLogic(equipmentCollectData->EnhanceItemType())->GetAwakenMaxLevel();
    lb_lv->text = app::LevelText(int(level));
    lb_percent->text = isTop ? LocalizationText::GetString("LEVEL_MAX") : ToText(int((reached - level) * 100)) + "%";
    ProgressBar->SetValue(isTop ? 1 : unaided - level);
    ExtraProgressBar->SetValue(reached - level);
}

void AwakenMaterialContainer::Awaken() {
    // A copy, since the awakening clears the choice's own list when it succeeds.
    auto materials = AwakenChoice()->listMaterial;
    SignalManager::Get<AwakenEquipmentSignal>()->Dispatch(equipmentCollectData, materials);
}

// ---- The stats

std::vector<AwakenStatCompare> CompareAwakenLevels(const Ref<IItem>& item, int before, int after) {
    auto logic = GetIItemLogic(item->EnhanceItemType());
    auto enhanced = logic->GetMainStatsWithEnhance(item, item->enhanceLevel());
    auto plain = logic->GetMainStatsWithEnhance(item, 0);
    std::vector<AwakenStatCompare> stats;
    for (std::size_t i = 0; i < enhanced.size(); ++i) {
        // A stat that only the enhanced list has gets base 0, so awakening adds nothing to it and
        // it isn't marked as main.
        float base = i < plain.size() ? plain[i].value : 0;
        // The awakening bonus is a share of the unenhanced value, added to the enhanced one: base
        // 100, enhanced 180 and a bonus of 0.2 give 200.
        auto at = [&](int level) { return base * logic->GetAwakenMainStatBonus(level) + enhanced[i].value; };
        stats.push_back({enhanced[i].type, at(before), at(after), i < plain.size()});
    }
    for (auto& stat : logic->GetEquipmentSubStatsRaw(item)) {
        // Sub-stats grow by a share of themselves: 40 with a bonus of 0.25 becomes 50.
        auto at = [&](int level) { return stat.value * EquipmentTools::GetAwakenSubStatBonus(level) + stat.value; };
        stats.push_back({stat.type, at(before), at(after), false});
    }
    return stats;
}

void AwakenStatRowView::Show(const AwakenStatCompare& stat) {
    std::string colour = stat.isMain ? "[FFFFFFFF]" : "[B8B1A6FF]";
    // Exact comparison is enough, because at equal levels both values come from the same
    // calculation.
    std::string colourAfter = stat.valueBefore == stat.valueAfter ? "[E3DBB4FF]" : "[A2CB27FF]";
    lb_type->text = colour + Utils::GetStatTypeLocalize(stat.type);
    lb_before->text = colour + StatValueText(stat.type, stat.valueBefore);
    lb_after->text = colourAfter + StatValueText(stat.type, stat.valueAfter);
    sp_dot->SetActive(!stat.isMain);
    lb_type->gameObject->SetLocalPosition({stat.isMain ? -189.0f : -175.0f, 0, 0});
}

void AwakenEquipmentStatContainer::OnCreate() {
    auto names = gameObject->Add<ui_services::EvenLetters>();
    // The list makes its cells later, so their labels are gathered as they appear.
    list->onCellMade.Add(names, [names](Ref<GameObject> cell) {
        names->lines.push_back(cell->GetBelow<AwakenStatRowView>(true)->lb_type);
    });
}

void AwakenEquipmentStatContainer::Show(const Ref<IItem>& item) {
    equipmentCollectData = item;
    list->Show<AwakenStatRowView>(0, [this](auto& row, int index) { row.Show(stats[std::size_t(index)]); });
    UpdateData();
}

// The levels belong to the choice's main item but the stats to equipmentCollectData, so both must
// be the same item. Fractions are cut off: going from 3.25 to 5.9 compares levels 3 and 5, and
// progress within a level changes no stat.
void AwakenEquipmentStatContainer::UpdateData() {
    auto selection = AwakenChoice();
    int before = int(selection->GetLevelProgress(0));
    int after = int(selection->GetLevelProgress(selection->GetMaterialsExpWithSoulLink()));
    stats = CompareAwakenLevels(equipmentCollectData, before, after);
    list->Refresh(int(stats.size()));
}

}
