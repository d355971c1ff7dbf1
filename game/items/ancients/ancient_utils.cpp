/*
 * Words the titles and descriptions of ancient skills, picks the ancients a hero should put on or
 * exchange, and mends ancients in a save. The texts run through Title and Describe; Describe takes
 * two rows, so one routine serves both a known tier and a span of tiers. The choices rest on
 * IsEquipmentStronger(holder, candidate), which asks whether the second beats the first, and on
 * IsSameAncientSkill, which keeps two alike apart. The repairs change stored data, while the texts
 * and the choices just return a result.
 */
#include "game/items/ancients/ancient_utils.h"
#include "game/app/localization.h"
#include "game/items/display/item_texts.h"
#include "game/items/equipment/item_logic.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/gear/worn_ancients.h"
#include "game/player_data/gear/worn_equipment.h"

namespace items::AncientUtils {
using app::LocalizationText;

// ---- Texts

Ref<config::SkillExtraStatConfig> GetSkillExtraStatConfig(config::SkillExtraStatType type) {
    return Config()->GetExtraStatConfig(type);
}

std::string FormatStatValue(const config::SkillExtraStatConfig& form, double value, bool withSuffix) {
    // Scales before it rounds: 0.256 with multiply 100, roundDigits 0 and extra "%" gives "26%",
    // or "26" without the suffix.
    return Format("{0}{1}", RoundAway(value * form.multiply, form.roundDigits), withSuffix ? form.extra : "");
}

static std::string TierTitle(EquipmentTier tier) { return Utils::GetEquipmentTierTitle(tier, true); }

static std::string Title(const ChargedAncientSkill& skill, const std::string& tiers) {
    auto& row = RowOf(skill);
    return Format("{0} {1} - {2} {3}", LocalizationText::GetString(row.localizeName), tiers,
                  std::string(LocalizationText::LV), GetEnhancedLevel(skill, row.maxEnhancedLevel));
}

std::string GetSkillFullTitle(const ChargedAncientSkill& skill) {
    // The level of a ChargedAncientSkill is its tier and is cast as such; the number after LV is a
    // different one, from GetEnhancedLevel.
    return Title(skill, TierTitle(EquipmentTier(skill.level)));
}

std::string GetSkillFullTitleMinMaxTierAtLevel1(const ChargedAncientSkill& skill, EquipmentTier min,
                                                EquipmentTier max) {
    return Title(skill, min == max ? TierTitle(EquipmentTier::ONE) : TierTitle(min) + "[-]~" + TierTitle(max));
}

// Each figure as it is in both rows, or as the range between them.
static std::string Describe(const SkillRow& low, const SkillRow& high, int level) {
    // Compares the finished texts, not the numbers, so values that differ only beyond the rounding
    // collapse to one figure: "10" and "15" give "10~15", "10" and "10" give "10".
    auto range = [](const std::string& from, const std::string& to) { return from == to ? from : from + "~" + to; };
    auto format = [](config::SkillExtraStatType type, double value) {
        return FormatStatValue(*GetSkillExtraStatConfig(type), value, false);
    };
    auto power = [&](const SkillRow& row) {
        return format(config::SkillExtraStatType::scalePower, GetAncientSkillPower(row, level));
    };
    auto cooldown = [&](const SkillRow& row) {
        return format(config::SkillExtraStatType::cooldown, GetCooldown(row, level));
    };

    // The wording comes from the low row alone; the high row adds nothing but figures.
    std::string text = LocalizationText::GetString(low.localizeDescription + "_NEW");
    const auto highStats = GetAncientSkillExtraStats(high, level);
    for (auto& stat : GetAncientSkillExtraStats(low, level)) {
        auto other = std::ranges::find(highStats, stat.Type, &config::SkillExtraStat::Type);
        // A stat that the high row lacks keeps its low value on both sides, so range prints it as
        // a single figure.
        const double most = other == highStats.end() ? stat.Value : other->Value;
        text =
            Replace(text, "{" + ToText(stat.Type) + "}", range(format(stat.Type, stat.Value), format(stat.Type, most)));
    }
    // The named placeholders are replaced before this, which leaves {0} for the power and {1} for
    // the cooldown.
    return Format(text, range(power(low), power(high)), range(cooldown(low), cooldown(high)));
}

std::string GetSkillDesc(const ChargedAncientSkill& skill) {
    auto& row = RowOf(skill);
    // The same row on both sides makes every range collapse to a plain figure.
    return Describe(row, row, GetEnhancedLevel(skill, row.maxEnhancedLevel));
}

std::string GetSkillMinMaxTierAtLevel1Desc(const ChargedAncientSkill& skill, EquipmentTier min, EquipmentTier max) {
    return Describe(RowOf({skill.id, int(min)}), RowOf({skill.id, int(max)}), 1);
}

// ---- Wearing

static bool IsAncient(const Ref<EquipmentCollectData>& item) {
    return item && item->configId->EquipmentType == EquipmentType::ANCIENT;
}

std::vector<SlotType> GetEmptyAncientSlot(const MainCharacterData& hero) {
    auto slots = AncientSlotTypes();
    std::erase_if(slots, [&](SlotType slot) {
        // A collect id of 0 is a valid item; a negative one marks the slot as empty.
        return hero._characterEquippedEquipmentData->GetEquippedEquipmentCollectId(EquipmentType::ANCIENT, slot) >= 0;
    });
    return slots;
}

// An empty place or an item of another kind is never "the same", so callers may pass places that
// are still unfilled.
bool IsSameAncientSkill(const Ref<IItem>& a, const Ref<IItem>& b) {
    auto first = Cast<EquipmentCollectData>(a);
    auto second = Cast<EquipmentCollectData>(b);
    return IsAncient(first) && IsAncient(second) &&
           first->configId->AncientSkillId() == second->configId->AncientSkillId();
}

// The item takes the first place whose holder it beats, unless another place has its skill. The replaced holder then
// goes on to the next places.
static void Propose(Ref<EquipmentCollectData> item, Equipments& places) {
    // With places A5 and B3 (skill and strength), C6 takes the first, A5 moves on and takes the
    // second, and B3 drops out. B7 instead skips the first place, because the second has its
    // skill, and replaces B3 there. After a swap, item is the replaced holder, and hasItsSkill
    // tests that one since it captures by reference.
    for (auto& place : places) {
        auto hasItsSkill = [&](auto& other) { return &other != &place && IsSameAncientSkill(other, item); };
        if (!EquipmentTools::IsEquipmentStronger(place, item) || std::ranges::any_of(places, hasItsSkill)) continue;
        std::swap(place, item);
        // The swap met an empty place, so no holder is left to pass on.
        if (!item) return;
    }
}

Equipments GetListAncientToFillInEquipped(const MainCharacterData& hero) {
    const Equipments worn = GetEquippedAncients(hero);
    // The sizes are unsigned, so no more ancients may be worn than there are slots. With all slots
    // taken there are no places and the result is empty.
    Equipments places(AncientSlotTypes().size() - worn.size());
    for (auto& item : hero.inventoryData->GetAllEquipmentCollectDatas()) {
        if (!IsAncient(item) || PetUtilities::IsEquippedEquipment(hero, item->collectID)) continue;
        // Propose sees just the new places, so skills that are already worn have to be ruled out
        // here.
        if (std::ranges::none_of(worn, [&](auto& other) { return IsSameAncientSkill(other, item); }))
            Propose(item, places);
    }
    // With fewer candidates than free slots some places stay empty; callers get a list without
    // gaps that may be shorter than the number of slots.
    std::erase_if(places, [](auto& place) { return !place; });
    return places;
}

Ref<EquipmentCollectData> GetAncientInPlaceOf(const MainCharacterData& hero, const Ref<EquipmentCollectData>& item) {
    const Equipments worn = GetEquippedAncients(hero);
    // The skill is checked before the free slots: even with a slot free, an item must replace the
    // one that shares its skill.
    for (auto& other : worn)
        if (IsSameAncientSkill(other, item)) return other;
    if (worn.size() < AncientSlotTypes().size()) return {};
    // Both slots are taken here, so both indexes exist. On a tie the first one is given up.
    return EquipmentTools::IsEquipmentStronger(worn[1], worn[0]) ? worn[1] : worn[0];
}

Ref<EquipmentCollectData> FindAncientToExchange(const MainCharacterData& hero) {
    Ref<EquipmentCollectData> best;
    for (auto& item : hero.inventoryData->GetAllEquipmentCollectDatas()) {
        if (!IsAncient(item) || EquipmentTools::IsEquippedEquipment(hero, item->collectID)) continue;
        const auto worn = GetAncientInPlaceOf(hero, item);
        // Each item is measured against the one it would replace, not against the weakest. With A5
        // and B3 worn, A4 fails against A5, while C4 beats B3 and becomes best. No worn item means
        // a free slot, which is left to GetListAncientToFillInEquipped.
        if (worn && EquipmentTools::IsEquipmentStronger(worn, item) && EquipmentTools::IsEquipmentStronger(best, item))
            best = item;
    }
    return best;
}

// ---- Repairs

void ValidateAncientSkill(EquipmentConfigId& ancient) {
    const int skillId = ancient.AncientSkillId();
    // The visualId decides: a skill id of -1 or 2 beside a visualId of 3 becomes 3.
    if (skillId < 0 || skillId != ancient.visualId) ancient.SetAncientSkillId(ancient.visualId);
}

void ValidateAncientSkills(const MainCharacterData& hero) {
    for (auto& item : EquipmentTools::GetStoredEquipments(hero))
        if (item->EquipmentType == EquipmentType::ANCIENT) ValidateAncientSkill(*item);
}

void ValidateAncientSlot(const Ref<MainCharacterData>& hero) {
    const Equipments worn = GetEquippedAncients(*hero);
    // The comparison goes by skill id, so ValidateAncientSkills must come first if mended ids are
    // to count. The size test guards both indexes.
    if (worn.size() == 2 && IsSameAncientSkill(worn[0], worn[1]))
        Make<CharacterUnEquipEquipmentLogic>(worn[1], hero)->UnEquip();
}

}
