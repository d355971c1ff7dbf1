/*
 * Runs the panel where the player picks a rune for a piece of equipment, sees what the reforge
 * could change, and starts it. Show, SetRune and Refresh set the rune through Choose, which
 * redraws selection, card, preview, hint and price together, so that they agree. The preview turns
 * the piece and the kind of reforge into two lists of text lines, what it has now on the left and
 * what it may get on the right, and fills rows made in advance. Either reforge button leads to
 * PressReforge, which refuses, asks or sends the signal; the command behind that signal does the
 * actual work.
 */
#include "game/bag/runes/reforge_panel.h"
#include "game/app/signals.h"
#include "game/bag/runes/reforge.h"
#include "game/bag/runes/rune_signals.h"
#include "game/bag/runes/rune_utils.h"
#include "game/bag/runes/rune_views.h"
#include "game/items/display/item_cell.h"
#include "game/items/display/item_texts.h"
#include "game/items/display/number_texts.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_each.h"

namespace items {
using app::LocalizationText;
using app::SignalManager;
using ui_services::Refuse;

static Registered<ReforgeStatRowView, ReforgeChangePreview, RuneManagerPopupEquipmentForge> registered;

// ---- The lines of the preview

namespace {

using Item = const Ref<EquipmentCollectData>&;
using Lines = std::vector<ReforgeLine>;

Ref<AbsCharacterGenerateEquipmentLogic> Generator() {
    return EquipmentTools::GenerateEquipmentLogic(player_data::CurrentHero()->groupId);
}
EquipmentDropConfig Tables() { return Generator()->GetEquipmentDropConfig(); }

// One value stands for an exact figure and two for a range; the row view tells them apart by their
// number alone.
ReforgeLine StatLine(StatType type, std::initializer_list<float> values) {
    ReforgeLine line{Utils::GetStatTypeLocalize(type), {}};
    for (float value : values) line.values.push_back(StatValueText(type, value));
    return line;
}

Lines Unknown(int count, const char* key) {
    // A negative count is raised to 0 before the cast, which would otherwise turn it into a huge
    // size. The lines have no values, so only the name is shown.
    return Lines(std::size_t(std::max(count, 0)), {LocalizationText::GetString(key), {}});
}

Lines BonusStats(Item item) {
    Lines lines;
    for (auto& stat : EquipmentTools::GenerateShowSubStatParameters(item))
        lines.push_back(StatLine(stat.type, {stat.value}));
    return lines;
}

Lines BonusStatRanges(Item item) {
    auto& rolled = *item->configId;
    // The table gives ranges before awakening. With a bonus of 0.1 the factor is 1.1, and a range
    // of 10 to 20 is shown as 11 to 22.
    float awakened = 1 + EquipmentTools::GetAwakenSubStatBonus(EquipmentTools::GetAwakenLv(*item));
    Lines lines;
    for (auto& stat : EquipmentTools::GetEquipmentSubStatsRaw(rolled)) {
        auto range = Tables().FindStatsConfigOfBonusStats(rolled.EquipmentType, stat.type, rolled.Rarity);
        if (range) lines.push_back(StatLine(stat.type, {range->least * awakened, range->most * awakened}));
        else lines.push_back(StatLine(stat.type, {stat.value, stat.value}));
    }
    return lines;
}

// As the item would show it at one end of a tier's range; as it is now where the table lacks the tier.
float MainStatAt(Item item, EquipmentTier tier, float StatsConfig::*end) {
    // Works on a deep copy, since tier and value are overwritten and the owned piece must not
    // change. The copy then goes through the same calculation as a real item, so that both columns
    // of the preview can be compared.
    auto copy = ReforgeUtils::CloneEquipment(item);
    if (auto range = Tables().FindMainStatsConfigOf(copy->configId->EquipmentType, tier, copy->Rarity())) {
        copy->configId->Tier = tier;
        copy->configId->MainStat.value = (*range).*end;
    }
    return EquipmentTools::GenerateMainStatParameter(copy)->value;
}

Lines Skills(Item item, bool withNextLevel) {
    auto level = [](int number) { return LocalizationText::Format("EQUIPMENT_ACTIVE_SKILL_LEVEL", number); };
    Lines lines;
    for (auto& skill : item->configId->GetAllActiveSkillsInfo()) {
        lines.push_back({Utils::GetEquipmentSkillName(skill), {level(skill.lv)}});
        // A skill at level 3 gets the values 3 and 4 and is shown as a range; one at its highest
        // level keeps a single value and looks unchanged.
        if (withNextLevel && !ReforgeUtils::IsActiveSkillMaxLevel(skill))
            lines.back().values.push_back(level(skill.lv + 1));
    }
    return lines;
}

int MostSkills(Item item) {
    int most = 0;
    // Without a row for the piece the answer is 0, and the preview has no skill lines.
    if (auto* row = Generator()->GetWeaponActiveSkillConfig(*item))
        for (auto& entry : row->skillCountValues) most = std::max(most, entry.count);
    return most;
}

int MostBonusStats(Item item) {
    auto count = Tables().FindBonusStatsCount(item->configId->EquipmentType, item->Rarity());
    return count ? count->most : 0;
}

void Fill(const Ref<Table>& column, const Lines& lines) {
    auto rows = column->gameObject->AllBelow<ReforgeStatRowView>(true);
    ui_services::ShowEach(rows, lines);
    // Laid out last, when it is settled which rows are filled.
    column->Reposition();
}

}

Lines ReforgeChangePreview::Current(Item item, ReforgeType type) {
    switch (type) {
        case ReforgeType::REFORGE_SOCKET:
            return {{LocalizationText::GetString("SOCKETS"), {ToText(item->configId->runeSlotCount)}}};
        case ReforgeType::REFORGE_STAT_TYPE:
        case ReforgeType::REFORGE_STAT_VALUE: return BonusStats(item);
        case ReforgeType::REFORGE_TIER:
            return {StatLine(item->configId->MainStat.type, {EquipmentTools::GenerateMainStatParameter(item)->value})};
        case ReforgeType::REFORGE_SKILL_TYPE:
        case ReforgeType::REFORGE_SKILL_LEVEL: return Skills(item, false);
        case ReforgeType::Undefined: break;
    }
    return {};
}

Lines ReforgeChangePreview::Prediction(Item item, ReforgeType type) {
    switch (type) {
        case ReforgeType::REFORGE_SOCKET: {
            // The new number of sockets may be anything from none to the most for this type and
            // rarity, whatever the piece has now.
            int most = Tables().GetMaxRuneSlotCount(item->configId->EquipmentType, item->Rarity());
            return {{LocalizationText::GetString("SOCKETS"), {"0", ToText(most)}}};
        }
        case ReforgeType::REFORGE_STAT_TYPE: return Unknown(MostBonusStats(item), "NEW_STAT");
        case ReforgeType::REFORGE_STAT_VALUE: return BonusStatRanges(item);
        case ReforgeType::REFORGE_TIER: {
            // The new tier is not known beforehand, so the range runs from the low end of tier one
            // to the high end of tier three. If these were 10 to 20 and 40 to 60, it would show 10
            // to 60.
            float least = MainStatAt(item, EquipmentTier::ONE, &StatsConfig::least);
            float most = MainStatAt(item, EquipmentTier::THREE, &StatsConfig::most);
            return {StatLine(item->configId->MainStat.type, {least, most})};
        }
        case ReforgeType::REFORGE_SKILL_TYPE: return Unknown(MostSkills(item), "NEW_SKILL");
        case ReforgeType::REFORGE_SKILL_LEVEL: return Skills(item, true);
        case ReforgeType::Undefined: break;
    }
    return {};
}

// ---- The preview

void ReforgeStatRowView::Show(const ReforgeLine& line) {
    const std::string plain = "[B8B1A6FF]";
    const std::string range = "[A2CB27FF]";
    gameObject->SetActive(true);
    lb_value->gameObject->SetActive(!line.values.empty());
    lb_type->text = line.values.empty() ? line.name : plain + line.name;
    // The values "5" and "8" become "5 - 8" in the range colour, a single "5" stays in the plain
    // one. A line without values shows its name in the label's own colour and hides the value.
    lb_value->text = line.values.empty() ? "" : (line.values.size() > 1 ? range : plain) + Join(line.values, " - ");
}

void ReforgeChangePreview::OnCreate() {
    // The rows are made once and used again for each preview, so maxRow limits how many lines a
    // column has rows for.
    for (auto& column : {leftContainer, rightContainer})
        for (int i = 0; i < maxRow; ++i) Utils::AddChild(rowPrefab, column->gameObject);
}

void ReforgeChangePreview::Show(Item item, ReforgeType type) {
    if (type == ReforgeType::Undefined) return Hide();
    gameObject->SetActive(true);
    Fill(leftContainer, Current(item, type));
    Fill(rightContainer, Prediction(item, type));
    // Measured after the right column is filled, because the arrow is centred on the height of the
    // rows that it holds now.
    Rect rows = Widget::BoundsOf(rightContainer->gameObject, rightContainer->gameObject);
    arrow->SetLocalPosition({0, rows.Center().y, 0});
}

// ---- The panel

using Forge = RuneManagerPopupEquipmentForge;

void Forge::OnCreate() {
    OnClick(btnClose).Add(this, &Forge::Close);
    OnClick(btnReforgeFree).Add(this, &Forge::PressReforge);
    OnClick(btnReforgePrice).Add(this, &Forge::PressReforge);
}

void Forge::Show(Item item) {
    // Must come before Choose, which takes the preview and the price from the stored piece. The
    // empty choice then drops a rune picked for an earlier piece.
    ShowItem(item);
    Choose({});
}

void Forge::SetRune(const Ref<Rune>& rune) {
    // A refused rune leaves the present choice as it was. No rune at all skips the question and
    // clears the choice.
    if (auto* refusal = rune ? ReforgeUtils::FindRefusal(equipmentCollectData, rune->type) : nullptr)
        return Refuse(refusal);
    // Picking a rune of the type already chosen takes it off again.
    bool isChosen = rune && runeData && runeData->type == rune->type;
    Choose(isChosen ? nullptr : rune);
}

void Forge::Refresh(Item item) {
    ShowItem(item);
    auto inventory = player_data::CurrentHero()->inventoryData;
    // A reforge uses up a rune: if it was the last one, the count is now 0 and the choice is
    // cleared. Otherwise the rune stays for another go, unless the piece now refuses it. This
    // calls Choose directly, since SetRune would take the same rune off.
    bool isHeld = runeData && inventory->GetRuneCount(runeData->type, runeData->rarity) > 0;
    Choose(isHeld && !ReforgeUtils::FindRefusal(item, runeData->type) ? runeData : nullptr);
}

static const char* Advice(Item item) {
    // Missing sockets are mentioned first, then the reason why no ore would work, and only then
    // the general hint.
    if (!item->HasRuneSlot()) return ReforgeUtils::DescribeNoSockets(item);
    auto* refusal = ReforgeUtils::FindRefusal(item);
    return refusal ? refusal : "REFORGE_HINT";
}

void Forge::ShowItem(Item item) {
    gameObject->SetActive(true);
    equipmentCollectData = item;
    equipmentCard->ShowEquipment(item);
    int limit = Utils::GetEquipmentMaxReforgeCount(item->Rarity());
    lbReforeTime->text = LocalizationText::Format("REFORGE_TIMES", limit, item->reforgeCount);
    hint->text = LocalizationText::GetString(Advice(item));
}

void Forge::Choose(Ref<Rune> rune) {
    runeData = rune;
    RuneChoice()->SelectRune(rune);
    runeCard->Show(rune);
    hint->gameObject->SetActive(!rune);
    changePreview->Show(equipmentCollectData, rune ? RuneUtils::ToReforgeType(rune->type) : ReforgeType::Undefined);

    // Without a rune the price is 0, so the free button is the one shown; pressing it leads to the
    // refusal in PressReforge. The limit of 1 matches the one in the command, so the free button
    // never stands for a reforge that costs souls.
    int price = rune ? ReforgeUtils::GetReforgePrice(equipmentCollectData, rune->type) : 0;
    btnReforgeFree->SetActive(price < 1);
    btnReforgePrice->SetActive(price >= 1);
    lbReforePrice->text = Utils::NumberQuantityFormat(price);
    tablePrice->Reposition();
}

void Forge::PressReforge() {
    if (!runeData) {
        auto* refusal = ReforgeUtils::FindRefusal(equipmentCollectData);
        return Refuse(refusal ? refusal : "NO_RUNE_TO_REFORGE");
    }
    // A socket reforge empties the slots of the new piece, so the player is asked first if any of
    // them holds a rune.
    if (runeData->type != RuneType::REFORGE_SOCKET || !equipmentCollectData->HasNotEmptyRuneSlot())
        return SendReforge();
    ui_services::AskYesOrNo(LocalizationText::GetString("CONFIRM_REFORGE_SOCKET"), {this, &Forge::SendReforge});
}

void Forge::SendReforge() {
    // Passes a reference of its own, so that the rune being used stays the same even if Choose
    // sets runeData anew while the signal is handled.
    SignalManager::Get<ReforgeEquipmentWithRuneSignal>()->Dispatch(equipmentCollectData, Ref(runeData));
}

void Forge::Close() {
    Hide();
    onClose();
}

}
