#pragma once
#include "engine/core/text.h"
#include "game/config/config_manager.h"
#include "game/records/items/item_types.h"

// How likely each tier, rarity and type of equipment is: in a reward, and in a dungeon.
namespace config {

// One weight, written RARE=35 or, for a grade, 2=35.
template <class Kind>
struct DropPercentage {
    Kind value;
    float percentage = 100;
    std::string rawValue;  // the text that it was read from
    float DropRate() const { return percentage / 100; }
};
using GradeDropPercentage = DropPercentage<items::EquipmentTier>;
using RarityDropPercentage = DropPercentage<items::Rarity>;
using TypeDropPercentage = DropPercentage<items::EquipmentType>;

template <class Kind, class Percent = double>
std::vector<DropPercentage<Kind>> ReadWeights(const std::vector<std::string>& texts) {  // raises
    std::vector<DropPercentage<Kind>> weights;
    for (auto& text : texts) {
        auto parts = Split(text, "=");
        if (parts.size() < 2) Raise(ErrorKind::BadData, "the weight '" + text + "' has no percentage");
        const auto name = Trim(parts[0]);
        const Kind kind = std::is_same_v<Kind, items::EquipmentTier> ? Kind(ToNumber<int>(name)) : ToEnum<Kind>(name);
        weights.push_back({kind, float(ToNumber<Percent>(Trim(parts[1]))), text});
    }
    return weights;
}

// A reward that becomes a rolled item when it is granted.
struct RandomEquipment {
    RECORD(RandomEquipment)
    FIELD(int, id) = 0;
    FIELD(std::vector<std::string>, grades);
    FIELD(std::vector<std::string>, rarities);  // in whole percent, like the types
    FIELD(std::vector<std::string>, types);
    FIELD(std::string, visualCategory);
    FIELD(std::string, localizeName);

    // Each raises for a text that it can't read.
    std::vector<GradeDropPercentage> GradeDropPercentages() const;
    std::vector<RarityDropPercentage> RarityDropPercentages() const;
    std::vector<TypeDropPercentage> TypeDropPercentages() const;
    const std::string& GetVisualCategory() const { return visualCategory; }
};

class JsonRandomEquipmentConfig : public IConfig {
    RECORD(JsonRandomEquipmentConfig)
    FIELD(OrderedMap<RandomEquipment>, equipments);

    void OnMapValue(std::string_view) override { ValidateEveryRatesEqual100(); }
    const RandomEquipment* FindRandomEquipment(int id) const;  // or none
    // The id of the first row that gives such equipment and nothing else.
    std::optional<int> FindRandomEquipmentId(items::EquipmentType type, items::Rarity rarity,
                                             std::string_view visualCategory) const;

private:
    void ValidateEveryRatesEqual100() const;
};

struct DungeonDrop {
    RECORD(DungeonDrop)
    FIELD(int, dungeonId) = 0;
    FIELD(int, maxDropCount) = 0;  // in one run
    FIELD(std::vector<std::string>, grades);
    FIELD(std::vector<std::string>, rarities);
    FIELD(std::vector<std::string>, types);
    FIELD(double, dropPercentage) = 0;  // for each monster that counts towards the goal

    std::vector<GradeDropPercentage> GradeDropPercentages() const;
    std::vector<RarityDropPercentage> RarityDropPercentages() const;
    std::vector<TypeDropPercentage> TypeDropPercentages() const;
};

class JsonDungeonDropConfig : public IConfig {
    RECORD(JsonDungeonDropConfig)
    FIELD(OrderedMap<DungeonDrop>, dungeon_1_3_NORMAL);
    FIELD(OrderedMap<DungeonDrop>, dungeon_1_3_HARD);
    FIELD(OrderedMap<DungeonDrop>, dungeon_1_3_HELL);
    FIELD(OrderedMap<DungeonDrop>, dungeon_1_3_INSANE);

    void OnMapValue(std::string_view content) override;
    const DungeonDrop* FindDungeonDrop(int dungeonId) const;  // or none

private:
    OrderedMap<const DungeonDrop*> dungeonDrops;
};

}
