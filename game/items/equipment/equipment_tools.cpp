#include "game/items/equipment/equipment_tools.h"
#include "engine/core/text.h"
#include "game/config/hero_config.h"
#include "game/config/items/rune_tables.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/sound_manager.h"
#include <algorithm>

namespace items {
using ui_services::UISfx;

namespace EquipmentTools {

// ---- Comparing

std::optional<ShowSubStatParameter> GenerateMainStatParameter(const Ref<EquipmentCollectData>& item) {
    if (!item) return {};
    const auto stat = GetEquipmentMainStatFinal(*item);
    return ShowSubStatParameter{stat.type, stat.value};
}

StatLines GenerateShowSubStatParameters(const Ref<EquipmentCollectData>& item) {
    StatLines lines;
    if (item)
        for (auto& stat : GetEquipmentSubStatsAwaken(*item)) lines.push_back({stat.type, stat.value});
    return lines;
}

static double DifferenceOnVisual(StatType type, float from, float to) {
    const int multiplier = GetStatOnVisual(type).multiplier;
    auto shown = [&](float value) { return Utils::RoundStat(type, float(multiplier) * value); };
    return (shown(to) - shown(from)) / multiplier;
}

void MarkDifferences(const StatLines& left, StatLines& right) {
    for (auto& line : right)
        if (auto partner = std::ranges::find(left, line.type, &ShowSubStatParameter::type); partner != left.end())
            line.comparerDiff = float(DifferenceOnVisual(line.type, partner->value, line.value));
}

static bool Has(const StatLines& lines, StatType type) {
    return std::ranges::count(lines, type, &ShowSubStatParameter::type) > 0;
}

void MarkNew(const StatLines& left, StatLines& right) {
    for (auto& line : right)
        if (!Has(left, line.type)) line.comparerDiff = line.value;
}

static void AddLosses(const StatLines& left, StatLines& right) {
    for (auto& line : left)
        if (!Has(right, line.type)) right.push_back({line.type, 0, -line.value});
}

static std::vector<EquipmentStat> GetRuneStats(const EquipmentCollectData& item) {
    const auto table = config::GetConfig<config::RuneConfig>();
    std::vector<EquipmentStat> stats;
    for (auto& slot : item.runeSlots) {
        if (slot.IsEmpty()) continue;
        if (auto* row = table->FindRuneStatsBySlot(slot.runeType, item.configId->EquipmentType))
            stats.push_back({float(row->FindStatsValueOfRuneRarity(slot.runeRarity).value_or(0)), row->statsType});
    }
    return stats;
}

static float WithRunes(EquipmentStat mainStat, const EquipmentCollectData& item) {
    for (auto& rune : GetRuneStats(item))
        if (rune.type == mainStat.type) mainStat.value += rune.value;
    return mainStat.value;
}

// Sockets are shown without arrows, so what goes with the left one's runes stands among the bonus stats.
static void AddLostRunes(const EquipmentCollectData& left, const EquipmentCollectData& right, StatLines& lines) {
    auto lost = GetRuneStats(left);
    for (auto& rune : GetRuneStats(right)) lost.push_back({-rune.value, rune.type});
    for (auto& stat : SortEquipmentStats(lost)) {
        if (stat.value <= 0 || stat.type == left.configId->MainStat.type) continue;
        auto line = std::ranges::find(lines, stat.type, &ShowSubStatParameter::type);
        if (line == lines.end()) line = lines.insert(line, {stat.type});
        line->comparerDiff -= stat.value;
    }
}

ComparerItemResult ComparerTwoEquipment(const Ref<EquipmentCollectData>& left, const Ref<EquipmentCollectData>& right) {
    ComparerItemResult result;
    if (left) result.mainLeft = {*GenerateMainStatParameter(left)};
    if (right) result.mainRight = {*GenerateMainStatParameter(right)};
    result.subLeft = GenerateShowSubStatParameters(left);
    result.subRight = GenerateShowSubStatParameters(right);
    if (left && right) result.mainRight[0].comparerDiff = float(GainOver(left, *right));
    MarkDifferences(result.subLeft, result.subRight);
    if (right) AddLosses(result.subLeft, result.subRight);
    if (left && right) AddLostRunes(*left, *right, result.subRight);
    if (const float gain = GainOnceEnhanced(left, right) - GainOnceEnhanced(right, left); gain != 0) {
        result.mainLeft.push_back({result.mainLeft[0].type, GetEquipmentMainStatFullyEnhanced(*left).value});
        result.mainRight.push_back({result.mainRight[0].type, GetEquipmentMainStatFullyEnhanced(*right).value, gain});
    }
    return result;
}

int GainOver(const Ref<EquipmentCollectData>& worn, const EquipmentCollectData& item) {
    auto shown = [](const EquipmentCollectData& piece) {
        return ToWhole(RoundToEven(WithRunes(GetEquipmentMainStatFinal(piece), piece)));
    };
    return shown(item) - (worn ? shown(*worn) : 0);
}

Ref<EquipmentCollectData> WornInPlaceOf(const MainCharacterData& hero, const Ref<EquipmentCollectData>& item) {
    const EquipmentType type = item->configId->EquipmentType;
    if (EquipmentTypeMethods::IsAncient(type)) return AncientUtils::GetAncientInPlaceOf(hero, item);
    return GetEquipmentEquippedInSlot(hero, type);
}

// ---- Choosing

// In parts of what the bare hero has. A stat that is neither attack, defence nor health counts a little.
static double WorthOf(const EquipmentStat& stat, const config::HeroLevelStats& bareHero) {
    switch (stat.type) {
        case StatType::BONUS_ATK: return stat.value / bareHero.Atk;
        case StatType::BONUS_DEF: return stat.value / bareHero.Def;
        case StatType::BONUS_HP: return stat.value / bareHero.HP;
        case StatType::BONUS_ATK_PERCENT:
        case StatType::BONUS_DEF_PERCENT:
        case StatType::BONUS_HP_PERCENT: return stat.value;
        default: return 0.01;
    }
}

static double Worth(const EquipmentStat& mainStat, const EquipmentCollectData& item) {
    const auto hero = player_data::CurrentHero();
    const int level = player_data::UserDataUtils::GetCharacterLevel(*hero);
    const auto bareHero =
        config::GetConfig<config::HeroConfig>()->FindHeroBasicStats(hero->groupId, hero->subId, level);
    double worth = WorthOf(mainStat, *bareHero);
    for (auto& stats : {GetEquipmentSubStatsAwaken(item), GetRuneStats(item)})
        for (auto& stat : stats) worth += WorthOf(stat, *bareHero);
    return worth;
}

Strength::Strength(const EquipmentCollectData& item)
    : collectID(item.collectID), worth(Worth(GetEquipmentMainStatFinal(item), item)) {}

bool Strength::IsBehind(const Strength& other) const { return worth < other.worth; }

bool Strength::IsBeatenBy(const Strength& other) const { return collectID != other.collectID && IsBehind(other); }

bool IsEquipmentStronger(const Ref<EquipmentCollectData>& current, const Ref<EquipmentCollectData>& target) {
    return !current || Strength(*current).IsBeatenBy(Strength(*target));
}

static std::pair<Rarity, EquipmentTier> MakeOf(const EquipmentCollectData& item) {
    return {item.Rarity(), item.configId->Tier};
}

float GainOnceEnhanced(const Ref<EquipmentCollectData>& current, const Ref<EquipmentCollectData>& target) {
    if (!current || !target || current->configId->EquipmentType != target->configId->EquipmentType) return 0;
    if (MakeOf(*target) <= MakeOf(*current) || Strength(*current).IsBehind(Strength(*target))) return 0;
    constexpr float worthItsSoul = 0.1f;
    const auto before = GetEquipmentMainStatFullyEnhanced(*current), after = GetEquipmentMainStatFullyEnhanced(*target);
    const float old = WithRunes(before, *current), gain = WithRunes(after, *target) - old;
    return gain >= old * worthItsSoul && Worth(after, *target) > Worth(before, *current) ? gain : 0;
}

float PromisedGain(const MainCharacterData& hero, const Ref<EquipmentCollectData>& worn,
                   const Ref<EquipmentCollectData>& item) {
    const float gain = GainOnceEnhanced(worn, item);
    auto outdoesIt = [&, strength = GetEquipmentMainStatFullyEnhanced(*item).value](auto& other) {
        return other->configId->EquipmentType == item->configId->EquipmentType && MakeOf(*other) >= MakeOf(*item) &&
               IsEquipmentStronger(item, other) && GetEquipmentMainStatFullyEnhanced(*other).value > strength &&
               !IsEquippedEquipment(hero, other->collectID);
    };
    return gain > 0 && std::ranges::none_of(hero.inventoryData->GetAllEquipmentCollectDatas(), outdoesIt) ? gain : 0;
}

Equipments GetListEquipmentStrongerThanCurrentEquippedEquipment(const MainCharacterData& hero) {
    Dictionary<EquipmentType, Ref<EquipmentCollectData>> best;
    for (auto type : GetListEquipmentTypes())
        if (!EquipmentTypeMethods::IsAncient(type)) best[type] = GetEquipmentEquippedInSlot(hero, type);
    for (auto& item : hero.inventoryData->GetAllEquipmentCollectDatas()) {
        auto* sofar = best.Find(item->configId->EquipmentType);
        if (sofar && !hero.inventoryData->FindPetWearing(item->collectID) && IsEquipmentStronger(*sofar, item))
            *sofar = item;
    }
    Equipments chosen;
    for (auto& [type, item] : best)
        if (item) chosen.push_back(item);
    return chosen;
}

Promise FindPromise(const MainCharacterData& hero, const Equipments& chosen) {
    for (auto& piece : chosen) {
        Promise best;
        for (auto& item : hero.inventoryData->GetAllEquipmentCollectDatas()) {
            const float gain = GainOnceEnhanced(piece, item);
            if (gain > best.gain && !hero.inventoryData->FindPetWearing(item->collectID)) best = {item, gain};
        }
        if (best.item) return best;
    }
    return {};
}

// ---- Sounds

static UISfx SoundOf(EquipmentCategory category, UISfx weapon, UISfx armor, UISfx accessory) {
    switch (category) {
        case EquipmentCategory::WEAPON: return weapon;
        case EquipmentCategory::ARMOR: return armor;
        case EquipmentCategory::ACCESSORY: return accessory;
        default: return UISfx::NONE;
    }
}

UISfx GetSfxEquipEquipment(EquipmentCategory category) {
    return SoundOf(category, UISfx::EQUIP_WEAPON, UISfx::EQUIP_ARMOR, UISfx::EQUIP_ACCESSORY);
}

UISfx GetSfxUnEquipEquipment(EquipmentCategory category) {
    return SoundOf(category, UISfx::UNEQUIP_WEAPON, UISfx::UNEQUIP_ARMOR, UISfx::UNEQUIP_ACCESSORY);
}

}

IGetCollectDataRule GetAllEquipmentCanSellRule(std::vector<EquipmentCombinedType> categories,
                                               std::vector<Rarity> rarities) {
    auto hero = player_data::CurrentHero();
    return [=](const Ref<ICollectData>& entry) {
        auto item = Cast<EquipmentCollectData>(entry);
        if (!item || hero->equipmentLockData->IsLocked(item->collectID)) return false;
        if (EquipmentTools::IsEquippedEquipment(*hero, item->collectID)) return false;
        return std::ranges::count(categories,
                                  EquipmentTools::GetEquipmentCombinedType(item->configId->EquipmentType)) &&
               std::ranges::count(rarities, item->Rarity());
    };
}

}
