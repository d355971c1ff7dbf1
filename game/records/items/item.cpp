/*
 * Answers what follows from the type of an equipment and how a stat is shown, without keeping any
 * state. One constant table holds a row per known type, and the lookups go through the same linear
 * search in it. For a type without a row, the group and the main stat raise NotSupported, while
 * the sub-type, category and combined type come back as undefined, so those can be asked of any
 * value.
 */
#include "game/records/items/item.h"

namespace items {
namespace {

using Category = EquipmentCategory;
using Combined = EquipmentCombinedType;
using enum EquipmentSubType;
using enum StatType;

// The rows below fill these fields by position, so a field that is moved or inserted here must be
// moved or inserted in each row too.
struct TypeFacts {
    EquipmentType type;
    const char* group;
    EquipmentSubType subType;
    Category category;
    Combined combinedType;
    StatType mainStat;
};

constexpr TypeFacts typeFacts[] = {
    {EquipmentType::WEAPON, "weapon", Basic, Category::WEAPON, Combined::WEAPON, BONUS_ATK},
    {EquipmentType::CHEST_ARMOR, "armor", Basic, Category::ARMOR, Combined::ARMOR, BONUS_DEF},
    {EquipmentType::HELMET, "armor", Basic, Category::ARMOR, Combined::ARMOR, BONUS_DEF},
    {EquipmentType::PANT, "armor", Basic, Category::ARMOR, Combined::ARMOR, BONUS_DEF},
    {EquipmentType::RING, "accessory", Basic, Category::ACCESSORY, Combined::ACCESSORY, BONUS_HP},
    {EquipmentType::AMULET, "accessory", Basic, Category::ACCESSORY, Combined::ACCESSORY, BONUS_HP},
    {EquipmentType::COSMETIC_WEAPON, "weapon", Cosmetic, Category::COSMETIC, Combined::COSMETIC_WEAPON, BONUS_ATK},
    {EquipmentType::COSMETIC_CHEST_ARMOR, "armor", Cosmetic, Category::COSMETIC, Combined::COSMETIC_ARMOR, BONUS_DEF},
    {EquipmentType::COSMETIC_HELMET, "armor", Cosmetic, Category::COSMETIC, Combined::COSMETIC_ARMOR, BONUS_DEF},
    {EquipmentType::COSMETIC_WING, "wing", Cosmetic, Category::COSMETIC, Combined::COSMETIC_WING, BONUS_HP},
    {EquipmentType::ANCIENT, "ancient", Ancient, Category::ANCIENT, Combined::ANCIENT, BONUS_ATK},
};

// Null for a type without a row, such as the undefined one, so callers test the result before they
// use it.
const TypeFacts* FactsOf(EquipmentType type) {
    for (auto& facts : typeFacts)
        if (facts.type == type) return &facts;
    return nullptr;
}

bool IsPercentStat(StatType type) {
    switch (type) {
        case BONUS_SKILL_DAMAGE:
        case BONUS_HP_PER_HIT:
        case BONUS_ATTACK_SPEED:
        case BONUS_HP_PER_SECOND: return false;
        // The range relies on the order of the enum: a stat declared between these two counts as a
        // percentage unless it is listed above.
        default: return type >= BONUS_ATK_PERCENT && type <= BONUS_DAMAGE_PVP;
    }
}

}

std::string EquipmentTypeMethods::Group(EquipmentType type) {
    if (auto* facts = FactsOf(type)) return facts->group;
    Raise(ErrorKind::NotSupported, "Unknown group of equipment type '" + ToText(type) + "'");
}

EquipmentSubType EquipmentTypeMethods::SubType(EquipmentType type) {
    auto* facts = FactsOf(type);
    return facts ? facts->subType : Undefined;
}

std::vector<EquipmentType> EquipmentTools::GetListEquipmentTypes() { return EnumMembers<EquipmentType>(); }

EquipmentCategory EquipmentTools::GetEquipmentCategory(EquipmentType type) {
    auto* facts = FactsOf(type);
    return facts ? facts->category : Category::UNDEFINED;
}

EquipmentCombinedType EquipmentTools::GetEquipmentCombinedType(EquipmentType type) {
    auto* facts = FactsOf(type);
    return facts ? facts->combinedType : Combined::UNDEFINED;
}

StatType EquipmentTools::GetStatType(EquipmentType type) {
    if (auto* facts = FactsOf(type)) return facts->mainStat;
    Raise(ErrorKind::NotSupported, "Cannot generate main stats for equipment of type " + ToText(type));
}

bool EquipmentTools::IsCosmeticEquipment(EquipmentType type) { return EquipmentTypeMethods::SubType(type) == Cosmetic; }

// A percent stat of 0.05 is shown as 0.05 * 100 = 5 followed by "%"; a flat stat of 20 stays 20
// with nothing after it.
EquipmentTools::StatOnVisual EquipmentTools::GetStatOnVisual(StatType type) {
    return IsPercentStat(type) ? StatOnVisual{100, "%"} : StatOnVisual{1, ""};
}

}
