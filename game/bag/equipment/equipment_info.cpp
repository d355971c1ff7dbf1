/*
 * Fills the panel that describes one piece of equipment. OnInit builds the rows and the slot once,
 * and OnShow then refills them for each item, hiding the sections that have nothing to say. Stat
 * rows draw the value, its difference from another item and an arrow. The picture comes last, as
 * it gets only the height that the text leaves over. A mediator passes on the news of locking and
 * enhancing while the panel is in use.
 */
#include "game/bag/equipment/equipment_info.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/bag/ancients/ancient_skill_view.h"
#include "game/bag/equipment/equipment_cells.h"
#include "game/bag/equipment/skill_views.h"
#include "game/battle/effects/effect_table.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/ui_services/show_each.h"

namespace items {

using app::BBcodeColor;
using app::LocalizationText;

// The number of rows that OnInit builds. A passive skill shares the skill rows with the active
// ones.
static constexpr int mostSubstats = 6, mostSkills = 4;
static constexpr int smallestPicture = 100, largestPicture = 168;

// ---- A line

EquipmentSubstatView::ComparerResult::ComparerResult(float difference) : colorBBcode(BBcodeColor::WHITE) {
    // Equal values keep white and an empty arrow name, so the caller must not load an icon for
    // them.
    if (difference == 0) return;
    arrowName = difference > 0 ? "arrow_green" : "arrow_red";
    colorBBcode = difference > 0 ? BBcodeColor::STAT_STRONGER : BBcodeColor::STAT_WEAKER;
}

void EquipmentSubstatView::Init(const Ref<Widget>& anchor) { Get<Widget>()->width = anchor->Width(); }

void EquipmentSubstatView::Show(const ShowSubStatParameter& line) {
    gameObject->SetActive(true);
    const auto [multiplier, unit] = EquipmentTools::GetStatOnVisual(line.type);
    const std::string amount = Utils::SubstatValueFormat(line.type, float(multiplier) * line.comparerDiff);
    // A tiny difference can come out as "0" once it is formatted. It then counts as none, or the
    // row would show an arrow beside (+0).
    const bool isMarked = line.comparerDiff != 0 && amount != "0";
    lb_title->text = Utils::GetStatTypeLocalize(line.type);
    // The unit is written once, at the end of the line. With a value of 12, a difference of 3 and
    // % as the unit, the row reads 12 (+3)%, and without a difference 12%. So the value drops its
    // unit exactly when ShowDifference will write it.
    lb_value->text =
        fmt::format("[B8B1A6FF]{}{}[-]", Utils::SubstatValueFormat(line.type, float(multiplier) * line.value),
                    isMarked ? "" : unit);
    ShowDifference(isMarked ? line.comparerDiff : 0, amount, unit);
}

// Main stats are shown as they are, without the multiplier and unit that Show applies.
void EquipmentSubstatView::ShowMainStat(const ShowSubStatParameter& line) {
    lb_title->text = Utils::GetStatTypeLocalize(line.type);
    lb_value->text = Utils::SubstatValueFormat(line.type, line.value);
    ShowDifference(line.comparerDiff, Utils::SubstatValueFormat(line.type, line.comparerDiff), "");
}

void EquipmentSubstatView::ShowDifference(float difference, const std::string& amount, const std::string& unit) {
    const ComparerResult mark(difference);
    const bool isMarked = difference != 0;
    // Only the plus is added here, as a negative amount brings its own minus.
    lb_diff->text = fmt::format("[{}]({}{}){}[-]", mark.colorBBcode, difference > 0 ? "+" : "", amount, unit);
    lb_diff->gameObject->Parent()->SetActive(isMarked);
    // Cleared first, so that a row used again does not keep the arrow of the previous item.
    sp_arrow->sprite.clear();
    if (isMarked) Utils::UpdateIcon(sp_arrow, mark.arrowName, AtlasName::ICON_ATLAS);
    sp_arrow->gameObject->SetActive(isMarked);
    // Hiding or showing the difference and the arrow changes what takes up room on the right, so
    // the layout is redone last.
    rightContainer->Reposition();
}

// ---- The panel

battle::EffectPathIndex EquipmentInfoContainer::UpgradeEffectPathIndex() {
    return battle::EffectPathIndex::EquipmentUpgradeFx;
}

void EquipmentInfoContainer::OnInit() {
    for (int i = 0; i < mostSubstats; ++i) {
        substatViews.push_back(Utils::InstantiatePrefab<EquipmentSubstatView>(
            "GUIPrefabs/Equipment/EquipmentSubstatView", table_substat->gameObject));
        substatViews.back()->Init(subStatWidget);
    }
    for (int i = 0; i < mostSkills; ++i)
        equipmentSkillView.push_back(Utils::InstantiatePrefab<EquipmentSkillView>(
            "GUIPrefabs/Equipment/EquipmentSkillView", tableSkill->gameObject));
    equipmentSlotView =
        Utils::InstantiatePrefab<EquipmentSlotView>("GUIPrefabs/Equipment/EquipmentSlotView", baseInfoContainer);
    // The panel has a label of its own for the rarity, so the slot's would say it twice.
    equipmentSlotView->DisableRarityTitle();
}

// The item must be equipment, and mainStats needs at least one line. A second line, if there is
// one, is the stat when fully enhanced. Without subStats, the lines are made from the item itself.
void EquipmentInfoContainer::OnShow(const Ref<IItem>& item, const StatLines& mainStats, const StatLines& subStats,
                                    const Hero& hero, bool) {
    const auto equipment = Cast<EquipmentCollectData>(item);
    UpdateMainInfo(equipment, mainStats.at(0), hero);
    ShowEnhancedStat(mainStats);
    ShowSubStat(subStats.empty() ? EquipmentTools::GenerateShowSubStatParameters(equipment) : subStats);
    ShowSkill(equipment, hero->groupId);
    ShowAncientSkill(equipment);
    CheckShowRuneSlot(equipment);
    ShowReforge(equipment);
    ShowOwnerName(equipment);
    table_details->Reposition();
    scrollView->ResetPosition();
    // Must stay last: it measures table_details, whose height is right only after the sections are
    // filled and put in place.
    ShowPicture(equipment, hero);
}

void EquipmentInfoContainer::UpdateMainInfo(const Equipment& item, const ShowSubStatParameter& mainStat,
                                            const Hero& hero) {
    mainStatView->ShowMainStat(mainStat);
    Utils::GetEquipmentName(item->configId, hero->groupId, lb_name);
    Utils::GetEquipmentRarityTitle(item->Rarity(), lb_rarityTitle);
    equipmentSlotView->Equip(item, hero);
}

void EquipmentInfoContainer::ShowEnhancedStat(const StatLines& mainStats) {
    if (mainStats.size() < 2) return enhancedStatView->Hide();
    enhancedStatView->gameObject->SetActive(true);
    enhancedStatView->ShowMainStat(mainStats[1]);
    // Has to follow ShowMainStat, which writes the name of the stat into the same label.
    enhancedStatView->lb_title->text = LocalizationText::GetString("FULLY_ENHANCED");
}

void EquipmentInfoContainer::ShowSubStat(const StatLines& lines) {
    table_substat->gameObject->SetActive(!lines.empty());
    ui_services::ShowEach(substatViews, lines);
    table_substat->Reposition();
}

void EquipmentInfoContainer::ShowSkill(const Equipment& item, int groupId) {
    auto skills = item->configId->GetAllActiveSkillsInfo();
    // The passive skill goes first: with two active skills, the rows are passive, first active,
    // second active. The list is a local copy, so the insertion does not alter the item's config.
    if (auto passive = item->configId->GetPassiveSkillInfo()) skills.insert(skills.begin(), *passive);
    wgSkill->gameObject->SetActive(!skills.empty());
    ui_services::ShowEach(equipmentSkillView, skills, groupId);
    tableSkill->Reposition();
}

void EquipmentInfoContainer::ShowAncientSkill(const Equipment& item) {
    const auto skills = item->configId->GetAllAncientSkillInfos();
    widgetAncient->gameObject->SetActive(!skills.empty());
    // Leaves before skills[0] is read, which an item without ancient skills does not have. Only
    // the first skill is shown, and the charge count is taken from its id and level.
    if (skills.empty()) return;
    ancientSkillView->Show(skills[0], item->ancientExp(), item->Rarity());
    lb_chargeCount->text =
        LocalizationText::Format("ANCIENT_MAX_CHARGE", AncientUtils::GetMaxCharge(skills[0].skillId, skills[0].lv));
    widgetAncient->Get<Table>()->Reposition();
}

void EquipmentInfoContainer::CheckShowRuneSlot(const Equipment& item) {
    table_runeSlot->gameObject->SetActive(item->HasRuneSlot());
    // Goes through the views and not the sockets, so that views left over from a richer item are
    // hidden. With three views and sockets at 0 and 1, the third is hidden.
    for (std::size_t i = 0; i < RuneSlotViews.size(); ++i) {
        if (auto* socket = item->FindRuneSlot(int(i))) RuneSlotViews[i]->Show(item->configId->EquipmentType, *socket);
        else RuneSlotViews[i]->Hide();
    }
    table_runeSlot->Reposition();
}

void EquipmentInfoContainer::ShowReforge(const Equipment& item) {
    // Relies on the order of the enum: types up to AMULET can show a reforge count, later ones get
    // 0 and the label is hidden. A type added before AMULET would join the first group.
    const bool isBasic = item->configId->EquipmentType <= EquipmentType::AMULET;
    const int most = isBasic ? Utils::GetEquipmentMaxReforgeCount(item->Rarity()) : 0;
    lb_reforgeCount->gameObject->SetActive(most > 0);
    lb_reforgeCount->text = LocalizationText::Format("EQUIPMENT_REFORGE_COUNT", item->reforgeCount, most);
}

void EquipmentInfoContainer::ShowOwnerName(const Equipment& item) {
    lb_craftName->gameObject->SetActive(item->HasOwnerName());
    if (item->HasOwnerName()) lb_craftName->text = LocalizationText::Format("CRAFT_OWNER_NAME", *item->ownerName);
}

void EquipmentInfoContainer::ShowPicture(const Equipment& item, const Hero& hero) {
    auto stand = sp_picture->gameObject->Parent();
    // What remains of the room below the text. In a room of 500, text of 350 leaves 150, and the
    // picture is 150 - 12 = 138 wide and high. Text of 300 leaves 200, and 188 is cut to 168. Text
    // of 420 leaves 80, less than 100, so the stand is hidden and no icon is loaded.
    const int left = room->Height() - int(Widget::BoundsOf(table_details->gameObject, room->gameObject).height);
    stand->SetActive(left >= smallestPicture);
    if (left < smallestPicture) return;
    Utils::GetEquipmentIcon(hero->groupId, hero->subId, item->configId, sp_picture);
    const int size = std::min(left - 12, largestPicture);
    sp_picture->SetSize(size, size);
    // The stand takes the whole remaining height, even when the picture is held to its largest
    // size.
    stand->Get<Widget>()->height = left;
}

namespace {

class EquipmentInfoContainerMediator : public MediatorOf<EquipmentInfoContainer> {
    RECORD(EquipmentInfoContainerMediator, Mediator)
    void OnRegister() override {
        // Listens for success and not for the requests, so an enhancement refused for lack of soul
        // leaves the panel as it is.
        Listen<OnLockEquipmentSuccessSignal>(&EquipmentInfoContainer::OnLockEquipment);
        Listen<OnUnlockEquipmentSuccessSignal>(&EquipmentInfoContainer::OnUnlockEquipment);
        Listen<OnEnhanceEquipmentSuccessSignal>(&EquipmentInfoContainer::OnEnhanceEquipment);
    }
};

void BindInfoPanel(Context& context) {
    context.mediationBinder->Bind<EquipmentInfoContainer>().To<EquipmentInfoContainerMediator>();
}

const Registered<EquipmentSubstatView, EquipmentInfoContainer> views;
const app::Feature feature("equipment panel", BindInfoPanel);

}
}
