/*
 * Turns the text weights of reward and dungeon rows into typed percentages, and raises in
 * OnMapValue when the weights of a row don't add up to 100. Reward rows are all checked, with a
 * log line for each bad list, before one raise ends the pass. Dungeon rows are first gathered from
 * four sheets into one index, and there the first bad total raises at once. The parsed weights
 * aren't kept: each getter reads the texts again.
 */
#include "game/config/items/drop_tables.h"
#include "engine/core/log.h"
#include "game/config/reading/rows.h"

namespace config {
using items::EquipmentTier;
using items::EquipmentType;
using items::Rarity;

static const Tables<JsonRandomEquipmentConfig, JsonDungeonDropConfig> tables;

namespace {

// Adds the weights as whole numbers, so the comparison with 100 is exact. 35, 40 and 25 pass; an
// empty list sums to 0, which is logged with the row's key and fails.
template <class Kind>
bool WholePartsMake100(const std::vector<DropPercentage<Kind>>& weights, const char* complaint,
                       const std::string& rowKey) {
    std::int64_t total = 0;
    for (auto& weight : weights) total += ToWhole(weight.percentage);
    if (total != 100) LogError("{}{}", complaint, rowKey);
    return total == 100;
}

template <class Kind>
void CheckTotal(const std::vector<DropPercentage<Kind>>& weights, const char* what, int dungeonId) {
    // The float sum has to be exactly 100, as with 62.5 and 37.5. An empty list stays at 0 and
    // raises.
    float total = 0;
    for (auto& weight : weights) total += weight.percentage;
    if (total != 100)
        Raise(ErrorKind::BadData,
              fmt::format("Dungeon id '{}' has invalid of {}: total percentage is not 100", dungeonId, what));
}

template <class Kind>
bool IsOnly(const std::vector<DropPercentage<Kind>>& weights, Kind wanted) {
    // A second entry rules the row out even at 0 percent, since the size is tested and not just
    // the share.
    return weights.size() == 1 && weights[0].value == wanted && weights[0].percentage == 100;
}

}

std::vector<GradeDropPercentage> RandomEquipment::GradeDropPercentages() const {
    return ReadWeights<EquipmentTier>(grades);
}
std::vector<RarityDropPercentage> RandomEquipment::RarityDropPercentages() const {
    return ReadWeights<Rarity, int>(rarities);
}
std::vector<TypeDropPercentage> RandomEquipment::TypeDropPercentages() const {
    return ReadWeights<EquipmentType, int>(types);
}

void JsonRandomEquipmentConfig::ValidateEveryRatesEqual100() const {
    bool sound = true;
    for (auto& [key, row] : equipments) {
        // `&=` doesn't short-circuit as `&&` would, so the later checks still run and log after a
        // failed one.
        sound &= WholePartsMake100(row.GradeDropPercentages(),
                                   "Total grades droprate is not 100. RandomEquipment id: ", key);
        sound &= WholePartsMake100(row.RarityDropPercentages(),
                                   "Total rarity drop rate is not 100. RandomEquipmment id: ", key);
        sound &=
            WholePartsMake100(row.TypeDropPercentages(), "Total type drop rate is not 100. RandomEquipment id: ", key);
    }
    if (!sound) Raise(ErrorKind::BadData, "There is error of RandomEquipmentConfig");
}

const RandomEquipment* JsonRandomEquipmentConfig::FindRandomEquipment(int id) const {
    return equipments.Find(ToText(id));
}

std::optional<int> JsonRandomEquipmentConfig::FindRandomEquipmentId(EquipmentType type, Rarity rarity,
                                                                    std::string_view visualCategory) const {
    // The map's order decides between several matches. Comparing the category first spares the
    // parsing of weights for rows of another look, and the answer is the row's own id field, not
    // its key.
    for (auto& [key, row] : equipments)
        if (row.visualCategory == visualCategory && IsOnly(row.TypeDropPercentages(), type) &&
            IsOnly(row.RarityDropPercentages(), rarity))
            return row.id;
    return {};
}

std::vector<GradeDropPercentage> DungeonDrop::GradeDropPercentages() const {
    return ReadWeights<EquipmentTier>(grades);
}
std::vector<RarityDropPercentage> DungeonDrop::RarityDropPercentages() const { return ReadWeights<Rarity>(rarities); }
std::vector<TypeDropPercentage> DungeonDrop::TypeDropPercentages() const { return ReadWeights<EquipmentType>(types); }

void JsonDungeonDropConfig::OnMapValue(std::string_view) {
    // The index points into the four sheets, so it is emptied before it is built again. For a key
    // found in two sheets the earlier one in the list wins, NORMAL before HARD.
    dungeonDrops.clear();
    for (auto* sheet : {&dungeon_1_3_NORMAL, &dungeon_1_3_HARD, &dungeon_1_3_HELL, &dungeon_1_3_INSANE})
        for (auto& [key, row] : *sheet)
            if (!dungeonDrops.Contains(key)) dungeonDrops[key] = &row;
    for (auto& [key, row] : dungeonDrops) CheckTotal(row->GradeDropPercentages(), "grades", row->dungeonId);
    for (auto& [key, row] : dungeonDrops) CheckTotal(row->RarityDropPercentages(), "rarities", row->dungeonId);
    for (auto& [key, row] : dungeonDrops) CheckTotal(row->TypeDropPercentages(), "types", row->dungeonId);
}

const DungeonDrop* JsonDungeonDropConfig::FindDungeonDrop(int dungeonId) const {
    return RowOf(dungeonDrops, dungeonId);
}

}
