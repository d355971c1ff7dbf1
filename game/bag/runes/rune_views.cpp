/*
 * Fills the bag's rune panels and turns their buttons into signals. A Show keeps the rune, or the
 * equipment with its socket index, and later clicks act on what was kept, so Show has to come
 * before any click. Stats, prices and stack sizes come from the rune config each time they are
 * needed. Nothing here changes the inventory: selling, combining, equipping and taking out are
 * dispatched as signals for others to carry out.
 */
#include "game/bag/runes/rune_views.h"
#include "game/app/signals.h"
#include "game/bag/equipment/confirm_with_soul.h"
#include "game/bag/runes/reforge.h"
#include "game/bag/runes/rune_signals.h"
#include "game/bag/runes/rune_utils.h"
#include "game/doors/feature_unlock.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/current_hero.h"
#include "game/ui_services/common_popups.h"

namespace items {
using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;
using ui_services::Refuse;
using ui_services::ShowTooltip;

static Registered<RuneSimpleInfoView, RuneInfoView, EquipmentRuneSlotView, RuneManagerPopupEquipmentRuneSlot,
                  RuneManagerPopupEquipmentSelectInfo, EquipmentInfoRuneButton>
    registered;

// Read anew at each call, so a change of choice counts at once. May be none, and callers test for
// that.
static Ref<EquipmentCollectData> SelectedEquipment() { return RuneChoice()->EquipmentCollectData; }

// Null when the config has no higher rarity of this type.
static const config::RuneItemConfig* NextRarity(const Rune& rune) {
    return RuneUtils::FindHigherRuneRarityItemConfig(rune.type, rune.rarity, RuneUtils::GetRuneConfig());
}

// Labels are matched to kinds by position: weapon, chest armour, amulet. The shorter list sets the
// end, so with two labels the amulet is left out, and a fourth label would keep whatever text it
// had.
static void ShowStats(const std::vector<Ref<Label>>& labels, RuneType type, RuneRarity rarity, bool coloured) {
    constexpr std::array kinds{EquipmentType::WEAPON, EquipmentType::CHEST_ARMOR, EquipmentType::AMULET};
    for (std::size_t i = 0; i < std::min(labels.size(), kinds.size()); ++i)
        labels[i]->text = RuneUtils::GetRuneStatDesc(type, rarity, kinds[i], RuneUtils::GetRuneConfig(),
                                                     {.showEquipmentType = true, .useBBColor = coloured});
}

void RuneSimpleInfoView::SetQuantity(std::string text) { Cell()->lb_quantity->text = std::move(text); }

// ---- A rune's details

void RuneInfoView::OnCreate() {
    OnClick(btn_close).Add(this, &RuneInfoView::Close);
    OnClick(btn_oke).Add(this, &RuneInfoView::Close);
    OnClick(btn_sell).Add(this, &RuneInfoView::Sell);
    OnClick(btn_disassemble).Add(this, &RuneInfoView::Disassemble);
    OnClick(btn_synthesize).Add(this, &RuneInfoView::Combine);
    OnClick(btn_equip).Add(this, &RuneInfoView::Equip);
    OnClick(btn_craft).Add(this, &RuneInfoView::Craft);
}

// The rune is stored first because ShowNextRarity and ShowButtons read the member. The view type
// is not kept; another set of buttons takes another Show.
void RuneInfoView::Show(const Ref<Rune>& shown, ViewRuneInfoType viewType) {
    gameObject->SetActive(true);
    rune = shown;
    runeSimpleInfoView->Show(rune);

    bool isOre = RuneTypeExtends::IsReforgeRune(rune->type);
    // An ore has a text of its own, keyed by its type, while other runes share RUNE_INFO_TIP_1.
    if (lb_info) lb_info->text = LocalizationText::GetString("RUNE_INFO_" + (isOre ? ToText(rune->type) : "TIP_1"));
    statsContainer->SetActive(!isOre);
    oreContainer->SetActive(isOre);
    if (isOre) Utils::GetRuneIcon(rune->type, rune->rarity, sp_ore);
    ShowStats(lb_stat, rune->type, rune->rarity, true);
    auto* row = RuneUtils::GetRuneConfig()->FindRuneItemConfig(rune->type, rune->rarity);
    // Without a config row there is no stack limit to tell, and the label is emptied so that the
    // last rune's limit does not linger.
    lb_maxStack->text = row ? LocalizationText::Format("MAX_STACK_AMOUNT", row->stackCount) : "";
    ShowNextRarity();
    ShowButtons(viewType);
}

// A new rune gets btn_oke alone. A rune in the inventory that is no ore and has a higher rarity
// gets btn_sell and btn_synthesize; when choosing for a piece of equipment, btn_equip takes the
// place of btn_sell.
void RuneInfoView::ShowButtons(ViewRuneInfoType viewType) {
    bool isOwned = viewType != ViewRuneInfoType::NEW_RUNE;
    btn_oke->SetActive(!isOwned);
    btn_sell->SetActive(viewType == ViewRuneInfoType::IN_INVENTORY);
    btn_equip->SetActive(viewType == ViewRuneInfoType::INVENTORY_SELECT_TO_EQUIP && SelectedEquipment());
    btn_disassemble->SetActive(false);
    btn_synthesize->SetActive(isOwned && NextRarity(*rune));
    btn_craft->SetActive(isOwned && RuneTypeExtends::IsReforgeRune(rune->type));
}

void RuneInfoView::ShowNextRarity() {
    auto* next = NextRarity(*rune);
    wgLevelUpStat->SetActive(next != nullptr);
    // The labels below keep their old texts, but the block that shows them has just been hidden.
    if (!next) return;
    Utils::GetRuneIcon(next->runeType, next->runeRarity, sp_runeNextLevel);
    Utils::GetRuneBgRarity(next->runeType, next->runeRarity, sp_qualityNextLevel);
    Utils::GetRuneName(next->runeType, next->runeRarity, lb_nextRuneName);
    ShowStats(lb_nextRarityStat, next->runeType, next->runeRarity, false);
}

void RuneInfoView::Sell() { SignalManager::Get<ShowSellRunePopupSignal>()->Dispatch(rune); }

void RuneInfoView::Disassemble() { SignalManager::Get<ShowDisassembleRunePopupSignal>()->Dispatch(rune); }

void RuneInfoView::Combine() {
    // ShowButtons offers this button only where NextRarity finds a row, so the row is used without
    // a test. A new caller must make sure of that too.
    int needed = NextRarity(*rune)->lowerRuneCombinationRequirement;
    // Counts what the hero holds of this type and rarity, not just the stack on show. If 3 are
    // needed, 2 bring the tooltip and 3 go on to the popup.
    if (CurrentHero()->inventoryData->GetRuneCount(rune->type, rune->rarity) < needed)
        return ShowTooltip(LocalizationText::Format("COMBINE_REQUIRE_RUNE_AMOUNT", needed));
    SignalManager::Get<ShowCombineRunePopupSignal>()->Dispatch(rune);
}

void RuneInfoView::Equip() {
    // The choice is looked up again at the click, since it may have gone after the button was
    // shown; then the click does nothing.
    if (auto item = SelectedEquipment()) SignalManager::Get<EquipRuneToSlotSignal>()->Dispatch(item, rune);
}

void RuneInfoView::Craft() { Refuse("COMING_SOON"); }

// ---- Sockets

static bool HasEffect(EquipmentType type, const RuneSlot& slot) {
    // A rune may sit in a socket and still give nothing, when the config has no stat for it on
    // this type of equipment.
    return !slot.IsEmpty() && RuneUtils::GetRuneConfig()->FindStat(slot.runeType, slot.runeRarity, type);
}

static std::string DescribeEmpty() {
    const std::string gate = GetRuneGate();
    if (gate.empty()) return LocalizationText::GetString("EMPTY_RUNE_SLOT");
    return LocalizationText::Format("CLOSED_RUNE_SLOT", gate);
}

// Emptiness is tested first, because HasEffect is false for an empty socket as well and would have
// it described as an invalid rune.
std::string EquipmentRuneSlotView::Describe(EquipmentType type, const RuneSlot& slot) {
    if (slot.IsEmpty()) return DescribeEmpty();
    if (!HasEffect(type, slot)) return LocalizationText::GetString("EQUIPMENT_RUNE_STAT_INVALID");
    return RuneUtils::GetRuneStatDesc(slot.runeType, slot.runeRarity, type, RuneUtils::GetRuneConfig());
}

void EquipmentRuneSlotView::Show(EquipmentType type, const RuneSlot& slot) {
    gameObject->SetActive(true);
    sp_icon->gameObject->SetActive(!slot.IsEmpty());
    if (!slot.IsEmpty()) Utils::GetRuneIcon(slot.runeType, slot.runeRarity, sp_icon);
    lb_desc->text = Describe(type, slot);
}

void RuneManagerPopupEquipmentRuneSlot::OnCreate() {
    OnClick(btn_remove).Add(this, &RuneManagerPopupEquipmentRuneSlot::Remove);
}

void RuneManagerPopupEquipmentRuneSlot::Show(const Ref<EquipmentCollectData>& item, int index) {
    equipmentCollectData = item;
    // Item and index are kept for Remove, which looks the socket up by them at the click.
    slot = index;
    auto* socket = item->FindRuneSlot(index);
    if (!socket) return Hide();
    // The qualified name is needed, since this class's own Show hides the one it inherits.
    EquipmentRuneSlotView::Show(item->configId->EquipmentType, *socket);
    btn_remove->SetActive(HasEffect(item->configId->EquipmentType, *socket));
}

void RuneManagerPopupEquipmentRuneSlot::Remove() {
    auto* socket = equipmentCollectData->FindRuneSlot(slot);
    if (!socket) return;
    int price = RuneUtils::GetUnequipRunePrice(socket->runeType, socket->runeRarity, RuneUtils::GetRuneConfig());
    // Holds copies of the item and index rather than this object, so the answer still concerns the
    // socket that was asked about if the line shows another by then. The rune stays in its socket
    // until this runs.
    auto takeOut = [item = equipmentCollectData, index = slot] {
        SignalManager::Get<UnequipRuneSignal>()->Dispatch(item, index);
    };
    SignalManager::Get<ShowConfirmWithSoulPopupSignal>()->Dispatch(
        {LocalizationText::TITLE_NOTE, LocalizationText::GetString("UNEQUIP_RUNE_TIP"), price, takeOut});
}

void RuneManagerPopupEquipmentSelectInfo::OnCreate() {
    OnClick(btn_close).Add(this, &RuneManagerPopupEquipmentSelectInfo::Close);
}

void RuneManagerPopupEquipmentSelectInfo::Show(const Ref<EquipmentCollectData>& item) {
    gameObject->SetActive(true);
    equipmentCollectData = item;
    equipmentCardInfo->ShowEquipment(item);
    UpdateSlotInfo();
}

// Can be called alone to refresh the lines after a change, but only once Show has set the
// equipment. With three lines and two sockets, the third line hides itself.
void RuneManagerPopupEquipmentSelectInfo::UpdateSlotInfo() {
    for (std::size_t i = 0; i < Slots.size(); ++i) Slots[i]->Show(equipmentCollectData, int(i));
    auto& sockets = equipmentCollectData->runeSlots;
    // The hint goes away only when there are sockets and each one is filled.
    lb_hint->gameObject->SetActive(sockets.empty() || std::ranges::any_of(sockets, &RuneSlot::IsEmpty));
    lb_hint->text = LocalizationText::GetString(sockets.empty() ? ReforgeUtils::DescribeNoSockets(equipmentCollectData)
                                                                : "RUNE_SOCKET_HINT");
}

void RuneManagerPopupEquipmentSelectInfo::Close() {
    // Hiding comes before the callback, so a listener that shows this panel again is not undone.
    Hide();
    onClose();
}

bool EquipmentInfoRuneButton::IsValid(const Ref<IItem>& item) {
    auto equipment = Cast<EquipmentCollectData>(item);
    if (!equipment || !lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::Rune)) return false;
    auto subType = EquipmentTypeMethods::SubType(equipment->configId->EquipmentType);
    if (subType == EquipmentSubType::Cosmetic || subType == EquipmentSubType::Ancient) return false;
    // The piece is looked up by its id among the current hero's own, so equipment that he does not
    // hold gets no button.
    return bool(CurrentHero()->inventoryData->GetEquipmentCollectData(equipment->collectID));
}

void EquipmentInfoRuneButton::OnClickButton(Ref<GameObject>) {
    // The panel hands over a plain IItem, so it is cast again here.
    if (auto equipment = Cast<EquipmentCollectData>(equipmentCollectData))
        SignalManager::Get<ShowChangeRunePopupSignal>()->Dispatch(equipment);
}

}
