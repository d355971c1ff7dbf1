#pragma once
#include "game/config/config_manager.h"
#include "game/records/items/item_types.h"
#include <array>

namespace config {

// A stat that a hero trains with runes.
class MasteryInfo : public Object {
    RECORD(MasteryInfo)
    FIELD(int, id) = 0;
    FIELD(std::string, name);
    FIELD(std::string, icon);
    FIELD(std::string, statType);
    FIELD(std::string, runeTypeRequireToLevelUp);
    FIELD(bool, enable) = false;  // off: shown as coming soon
    FIELD(std::string, localizeName);
    FIELD(int, order) = 0;

    items::StatType GetStatType() const;
    items::RuneType GetRuneType() const;
};

class MasteryLevelUpInfo : public Object {
    RECORD(MasteryLevelUpInfo)
    FIELD(int, level) = 0;
    FIELD(int, soulRequire) = 0;
    FIELD(int, runeRequire) = 0;  // counted in runes of runeRarity
    FIELD(std::string, runeRarity);
    FIELD(double, stat) = 0;  // what the mastery gives at this level

    items::RuneRarity GetRuneRarity() const;
    static int ConvertToExp(items::RuneRarity rarity);  // what one rune gives
    std::int64_t GetExpRequire() const { return std::int64_t(ConvertToExp(GetRuneRarity())) * runeRequire; }
};

class MasteryConfig : public IConfig {
    RECORD(MasteryConfig)
    FIELD(OrderedMap<Ref<MasteryInfo>>, masteryInfo);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery1);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery2);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery3);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery4);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery5);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery6);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery7);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery8);

    void OnMapValue(std::string_view content) override;
    const std::vector<Ref<MasteryInfo>>& GetMasteryInfos() const { return infos; }  // by order
    // The steps of a mastery by level; raises for an unknown one.
    const std::vector<Ref<MasteryLevelUpInfo>>& GetMasteryLevelUpInfos(int masteryId) const;
    Ref<MasteryLevelUpInfo> FindReachedStep(int masteryId, int exp) const;             // the last one paid for, or none
    static void ValidateLevelUpInfo(const OrderedMap<Ref<MasteryLevelUpInfo>>& rows);  // logs unknown rarities

private:
    std::vector<Ref<MasteryInfo>> infos;
    std::array<std::vector<Ref<MasteryLevelUpInfo>>, 8> levels;
};

}
