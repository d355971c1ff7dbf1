#include "game/items/display/item_sheet.h"
#include "engine/core/text.h"
#include "game/items/display/item_texts.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/items/runes/rune_views.h"
#include "game/player_data/user_data_utils.h"

namespace items {

static Registered<ItemSheet> registered;

static constexpr float widestStep = 42;
static constexpr float margin = 10;

std::string StatValueText(StatType type, double value) {
    auto visual = EquipmentTools::GetStatOnVisual(type);
    return Utils::SubstatValueFormat(type, value * visual.multiplier) + visual.ext;
}

// Nothing where the amount shows as 0.
static std::string ChangeText(float difference, const std::string& amount) {
    if (amount.find_first_of("123456789") == std::string::npos) return "";
    return (difference > 0 ? "[7EE8A4]+" : "[FF4D5E]-") + amount;
}

void ItemSheet::Show(const Ref<IItem>& item, const StatLines& mainStats, const StatLines& subStats,
                     const SkillGains& gains) {
    gameObject->SetActive(true);
    ShowHeading(item);
    lines.clear();
    AddStats(Part::MainStats, mainStats);
    AddStats(Part::BonusStats, subStats);
    AddSocketsAndSkills(item, gains);
    LayOut();
}

void ItemSheet::ShowHeading(const Ref<IItem>& item) {
    if (auto pet = Cast<PetCollectData>(item)) {
        cell->ShowPet(pet);
        Utils::GetPetName(pet->PetConfigId, lb_name);
    } else {
        auto equipment = Cast<EquipmentCollectData>(item);
        cell->ShowEquipment(equipment);
        int groupId = player_data::UserDataUtils::GetMainCharacterData()->groupId;
        Utils::GetEquipmentName(equipment->configId, groupId, lb_name);
    }
    lb_kind->text =
        Utils::GetEquipmentRarityTitle(item->Rarity()) + " " + Utils::GetEquipmentTierTitle(item->Tier(), false);
}

void ItemSheet::AddStats(Part part, const StatLines& stats) {
    std::string style = part == Part::MainStats ? "[FFF1D6][b]" : "[BDB6D6]";
    for (auto& stat : stats)
        lines.push_back({part, style + Utils::GetStatTypeLocalize(stat.type), StatValueText(stat.type, stat.value),
                         ChangeText(stat.comparerDiff, StatValueText(stat.type, std::abs(stat.comparerDiff)))});
}

void ItemSheet::AddSocketsAndSkills(const Ref<IItem>& item, const SkillGains& gains) {
    auto equipment = Cast<EquipmentCollectData>(item);
    if (!equipment) return;
    auto& rolled = *equipment->configId;
    for (auto& socket : equipment->runeSlots)
        lines.push_back({Part::BonusStats, EquipmentRuneSlotView::Describe(rolled.EquipmentType, socket), "", ""});

    auto addSkill = [&](const EquipmentSkillInfo& skill, const std::string& name, const std::string& level) {
        auto found = gains.find(skill.skillId);
        int gain = found == gains.end() ? 0 : found->second;
        lines.push_back({Part::Skills, "[FFC46B]" + name, level, ChangeText(float(gain), ToText(std::abs(gain)))});
    };
    if (auto skill = rolled.GetPassiveSkillInfo())
        addSkill(*skill, Utils::GetEquipmentPassiveSkillName(*skill), Utils::GetEquipmentPassiveSkillLv(*skill));
    for (auto& skill : rolled.GetAllActiveSkillsInfo())
        addSkill(skill, Utils::GetEquipmentSkillName(skill), Utils::GetEquipmentSkillLv(skill));
}

// A row has the labels Title, Value and Change. One that has nothing to say leaves its room to the title.
void ItemSheet::LayOut() {
    rows->DestroyChildren();
    step = std::min(widestStep, (room - 2 * margin) / float(std::max<std::size_t>(lines.size(), 1)));
    bool hasChanges = std::ranges::any_of(lines, [](const Line& line) { return !line.change.empty(); });
    float y = -margin - step / 2;
    for (auto& line : lines) {
        auto row = Utils::AddChild(rowPrefab, rows);
        row->SetLocalPosition({0, y, 0});
        y -= step;
        auto title = row->Find("Title")->Get<Label>();
        auto value = row->Find("Value")->Get<Label>();
        title->text = line.title;
        value->text = line.value;
        row->Find("Change")->Get<Label>()->text = line.change;
        int spare = hasChanges ? 0 : -value->right.offset;
        value->left.offset += spare;
        value->right.offset += spare;
        title->right.offset = line.value.empty() ? 0 : title->right.offset + spare;
    }
}

Ref<GameObject> ItemSheet::BoundOf(Part part) {
    auto count = float(std::ranges::count(lines, part, &Line::part));
    if (count == 0) return {};
    auto first = float(std::ranges::find(lines, part, &Line::part) - lines.begin());
    bound->height = int(count * step);
    bound->gameObject->SetLocalPosition(rows->LocalPosition() + Vector3{0, -margin - (first + count / 2) * step, 0});
    return bound->gameObject;
}

}
