/*
 * Compares pieces of equipment and picks the better ones for a hero. Two questions are kept apart:
 * which piece is stronger as it stands, answered by Strength, and which would be stronger once
 * fully enhanced, answered by GainByMake and the functions built on it. The comparison of two
 * pieces uses both, as does the search for a promising item. The rest picks sounds by category and
 * builds the filter for what can be sold.
 */
#include "game/items/equipment/equipment_tools.h"
#include "engine/core/text.h"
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

// Rounds both values as they are displayed before subtracting, so the difference agrees with the
// numbers on screen, then scales back to the stat's own unit. With a multiplier of 100 and
// rounding to whole numbers, 0.124 and 0.126 show as 12 and 13, so the result is 0.01 and not
// 0.002.
static double DifferenceOnVisual(StatType type, float from, float to) {
    const int multiplier = GetStatOnVisual(type).multiplier;
    auto shown = [&](float value) { return Utils::RoundStat(type, float(multiplier) * value); };
    return (shown(to) - shown(from)) / multiplier;
}

// A line on the right without a partner of its type on the left is left as it was; MarkNew deals
// with those.
void MarkDifferences(const StatLines& left, StatLines& right) {
    for (auto& line : right)
        if (auto partner = std::ranges::find(left, line.type, &ShowSubStatParameter::type); partner != left.end())
            line.comparerDiff = float(DifferenceOnVisual(line.type, partner->value, line.value));
}

static bool Has(const StatLines& lines, StatType type) {
    return std::ranges::count(lines, type, &ShowSubStatParameter::type) > 0;
}

// A stat the left side lacks counts as gained in full. ComparerTwoEquipment does not call this, so
// a caller who wants new lines marked must do so afterwards.
void MarkNew(const StatLines& left, StatLines& right) {
    for (auto& line : right)
        if (!Has(left, line.type)) line.comparerDiff = line.value;
}

// Either side may be null and then has no lines. Differences are written to the right side only,
// as the change from left to right.
ComparerItemResult ComparerTwoEquipment(const Ref<EquipmentCollectData>& left, const Ref<EquipmentCollectData>& right) {
    ComparerItemResult result;
    if (left) result.mainLeft = {*GenerateMainStatParameter(left)};
    if (right) result.mainRight = {*GenerateMainStatParameter(right)};
    result.subLeft = GenerateShowSubStatParameters(left);
    result.subRight = GenerateShowSubStatParameters(right);
    if (left && right) result.mainRight[0].comparerDiff = float(GainOver(left, *right));
    MarkDifferences(result.subLeft, result.subRight);
    // A null on either side makes both gains 0, so inside the branch both pieces exist. At most
    // one gain is not 0, as only one piece can be of the better make; the difference is thus
    // positive if that is the right one and negative if it is the left. The second main line then
    // shows both at full enhancement.
    if (const float gain = GainOnceEnhanced(left, right) - GainOnceEnhanced(right, left); gain != 0) {
        result.mainLeft.push_back({result.mainLeft[0].type, GetEquipmentMainStatFullyEnhanced(*left).value});
        result.mainRight.push_back({result.mainRight[0].type, GetEquipmentMainStatFullyEnhanced(*right).value, gain});
    }
    return result;
}

// Each value is rounded before subtracting: 10.4 and 12.6 count as 10 and 13, a gain of 3. With
// nothing worn the item's whole value is the gain.
int GainOver(const Ref<EquipmentCollectData>& worn, const EquipmentCollectData& item) {
    auto shown = [](const EquipmentCollectData& piece) {
        return ToWhole(RoundToEven(GetEquipmentMainStatFinal(piece).value));
    };
    return shown(item) - (worn ? shown(*worn) : 0);
}

// The item must not be null. Ancients are matched by the item itself, since their type alone does
// not settle which one it would replace.
Ref<EquipmentCollectData> WornInPlaceOf(const MainCharacterData& hero, const Ref<EquipmentCollectData>& item) {
    const EquipmentType type = item->configId->EquipmentType;
    if (EquipmentTypeMethods::IsAncient(type)) return AncientUtils::GetAncientInPlaceOf(hero, item);
    return GetEquipmentEquippedInSlot(hero, type);
}

// ---- Choosing

Strength::Strength(const EquipmentCollectData& item)
    : collectID(item.collectID),
      mainStat(GetEquipmentMainStatFinal(item).value),
      bonusStats(item.configId->Stats.size()) {}

// Compares the whole part of the main stat first, then the number of bonus stats, and the exact
// main stat last. So 12.2 with one bonus is behind 12.1 with two: both count as 12, and the
// bonuses decide before the fraction does.
bool Strength::IsBehind(const Strength& other) const {
    const auto rank = [](const Strength& one) {
        return std::tuple(ToWhole(one.mainStat), one.bonusStats, one.mainStat);
    };
    return rank(*this) < rank(other);
}

bool Strength::IsBeatenBy(const Strength& other) const { return collectID != other.collectID && IsBehind(other); }

// Anything beats an empty slot, but a tie does not count as stronger. The target must not be null.
bool IsEquipmentStronger(const Ref<EquipmentCollectData>& current, const Ref<EquipmentCollectData>& target) {
    return !current || Strength(*current).IsBeatenBy(Strength(*target));
}

// Pairs compare by rarity first; the tier matters only between equal rarities.
static std::pair<Rarity, EquipmentTier> MakeOf(const EquipmentCollectData& item) {
    return {item.Rarity(), item.configId->Tier};
}

// What the target would add with both fully enhanced, or 0 unless it is of the same type, of a
// better make and at least a tenth stronger. From 200 to 215 gives 0, as 15 is below 20; from 200
// to 230 gives 30.
static float GainByMake(const EquipmentCollectData& current, const EquipmentCollectData& target) {
    if (current.configId->EquipmentType != target.configId->EquipmentType || MakeOf(target) <= MakeOf(current))
        return 0;
    constexpr float worthItsSoul = 0.1f;
    const float old = GetEquipmentMainStatFullyEnhanced(current).value;
    const float gain = GetEquipmentMainStatFullyEnhanced(target).value - old;
    return gain >= old * worthItsSoul ? gain : 0;
}

// Gives 0 when the target is already ahead as it stands, so a gain here means an item that looks
// no better now but would be after enhancing.
float GainOnceEnhanced(const Ref<EquipmentCollectData>& current, const Ref<EquipmentCollectData>& target) {
    if (!current || !target || Strength(*current).IsBehind(Strength(*target))) return 0;
    return GainByMake(*current, *target);
}

// Withdraws the gain if the inventory has another item, not worn by the hero, that is of the same
// type and no lesser make and beats this one both now and fully enhanced. Only the worn piece may
// be null.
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

// Starts from what is worn, so a worn piece that nothing beats is in the result too. Ancients are
// left out.
Equipments GetListEquipmentStrongerThanCurrentEquippedEquipment(const MainCharacterData& hero) {
    Dictionary<EquipmentType, Ref<EquipmentCollectData>> best;
    for (auto type : GetListEquipmentTypes())
        if (!EquipmentTypeMethods::IsAncient(type)) best[type] = GetEquipmentEquippedInSlot(hero, type);
    for (auto& item : hero.inventoryData->GetAllEquipmentCollectDatas()) {
        // A type missing from the map gives null here and is skipped, while an empty slot is
        // present with a null item, which the first candidate fills.
        auto* sofar = best.Find(item->configId->EquipmentType);
        if (sofar && !hero.inventoryData->FindPetWearing(item->collectID) && IsEquipmentStronger(*sofar, item))
            *sofar = item;
    }
    Equipments chosen;
    for (auto& [type, item] : best)
        if (item) chosen.push_back(item);
    return chosen;
}

// An item at its highest level has no enhancing left, so it can promise nothing more.
static bool CanBeEnhanced(const EquipmentCollectData& item) {
    return !IsMaxEnhanceLevel(item.enhanceLevel(), item.configId->EquipmentType, item.Tier(), item.Rarity());
}

// Stops at the first chosen piece for which a better make exists, so the order of the pieces
// matters: the gain is the largest for that piece, not among all. On equal gains the earlier item
// stays. An empty promise means none was found.
Promise FindPromise(const MainCharacterData& hero, const Equipments& chosen) {
    for (auto& piece : chosen) {
        Promise best;
        for (auto& item : hero.inventoryData->GetAllEquipmentCollectDatas()) {
            const float gain = GainByMake(*piece, *item);
            if (gain > best.gain && CanBeEnhanced(*item) && !hero.inventoryData->FindPetWearing(item->collectID))
                best = {item, gain};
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
        // Other categories are silent.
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

// The hero is fixed when the rule is made, so a change of hero needs a new rule. Locks and worn
// pieces are looked up at each call.
IGetCollectDataRule GetAllEquipmentCanSellRule(std::vector<EquipmentCombinedType> categories,
                                               std::vector<Rarity> rarities) {
    auto hero = player_data::CurrentHero();
    return [=](const Ref<ICollectData>& entry) {
        auto item = Cast<EquipmentCollectData>(entry);
        if (!item || hero->equipmentLockData->IsLocked(item->collectID)) return false;
        if (EquipmentTools::IsEquippedEquipment(*hero, item->collectID)) return false;
        // Both lists must match, so an empty one lets nothing through.
        return std::ranges::count(categories,
                                  EquipmentTools::GetEquipmentCombinedType(item->configId->EquipmentType)) &&
               std::ranges::count(rarities, item->Rarity());
    };
}

}
