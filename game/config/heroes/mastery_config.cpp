/*
 * Turns the mastery tables into sorted lists and works out which step a sum of experience has paid
 * for. OnMapValue must run first, since the getters and FindReachedStep read only the lists it
 * builds. A step's price comes from its rune rarity and count, through ConvertToExp.
 */
#include "game/config/heroes/mastery_config.h"
#include "game/config/reading/enum_parse.h"
#include "game/config/reading/rows.h"

namespace config {

static const Tables<MasteryConfig> tables;

items::StatType MasteryInfo::GetStatType() const { return EnumParseUtils::Parse(statType, items::StatType::BONUS_ATK); }
items::RuneType MasteryInfo::GetRuneType() const {
    return EnumParseUtils::Parse(runeTypeRequireToLevelUp, items::RuneType::DEFENSE);
}
items::RuneRarity MasteryLevelUpInfo::GetRuneRarity() const {
    return EnumParseUtils::Parse(runeRarity, items::RuneRarity::COMMON);
}

void MasteryConfig::OnMapValue(std::string_view) {
    infos = SortedBy(&MasteryInfo::order, masteryInfo);
    const OrderedMap<Ref<MasteryLevelUpInfo>>* tracks[] = {&mastery1, &mastery2, &mastery3, &mastery4,
                                                           &mastery5, &mastery6, &mastery7, &mastery8};
    for (std::size_t i = 0; i < levels.size(); ++i) levels[i] = SortedBy(&MasteryLevelUpInfo::level, *tracks[i]);
}
const std::vector<Ref<MasteryLevelUpInfo>>& MasteryConfig::GetMasteryLevelUpInfos(int masteryId) const {
    // Ids count from 1, so mastery 8 is in slot 7.
    if (masteryId < 1 || masteryId > int(levels.size()))
        Raise(ErrorKind::MissingKey, "there is no mastery " + std::to_string(masteryId));
    return levels[masteryId - 1];
}
int MasteryLevelUpInfo::ConvertToExp(items::RuneRarity rarity) {
    switch (rarity) {
        case items::RuneRarity::DAMAGED: return 100;
        case items::RuneRarity::COMMON: return 500;
        case items::RuneRarity::MAGIC: return 2500;
        case items::RuneRarity::RARE: return 12500;
        case items::RuneRarity::LEGENDARY: return 62500;
    }
    // A rarity outside the cases is worth 0, so a step asking for it is reached together with the
    // one before it.
    return 0;
}

// Each step is paid from what the earlier ones left. With steps of 500 and 1000, 1200 leaves 700
// and then -300, so the first is returned; 499 returns none, and exactly 1500 reaches the second.
Ref<MasteryLevelUpInfo> MasteryConfig::FindReachedStep(int masteryId, int exp) const {
    Ref<MasteryLevelUpInfo> reached;
    std::int64_t left = exp;
    for (auto& step : GetMasteryLevelUpInfos(masteryId)) {
        left -= step->GetExpRequire();
        if (left < 0) break;
        reached = step;
    }
    return reached;
}

void MasteryConfig::ValidateLevelUpInfo(const OrderedMap<Ref<MasteryLevelUpInfo>>& rows) {
    // The result is dropped because the parse itself is the check.
    for (auto& [key, row] : rows) row->GetRuneRarity();
}

}
