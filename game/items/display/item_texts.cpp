/*
 * Turns item ids, ranks, stats and skills into display text, and paints labels in the style of a
 * rank. The plain getters find or build a localization key, often from enum names, and look it up
 * through Words. Their overloads with a label take the same text and pass it to Write, which reads
 * the colours from the HUD config. Because so many keys are built from enum names, renaming a
 * member changes which text is looked up. Random cards take their colour from the lowest rank that
 * their chance table can yield.
 */
#include "game/items/display/item_texts.h"
#include "game/app/localization.h"
#include "game/battle/terms/hud_config.h"
#include "game/config/hero_config.h"
#include "game/config/items/equipment_config.h"
#include "game/config/items/generation_tables.h"
#include "game/items/display/item_lookups.h"
#include "game/records/items/weapon_passives.h"

namespace items::Utils {

using app::LocalizationText;

static std::string Words(std::string_view key) { return LocalizationText::GetString(key); }

// ---- Ranks

Ref<battle::HUDConfig> GetHudConfig() { return Assets::Settings<battle::HUDConfig>(); }

// The default covers DAMAGED and values outside the enum alike, so the lookup in the HUD config
// gets a text type for whatever rank comes in.
static battle::HUDTextType TextTypeOf(Rarity rarity) {
    using enum battle::HUDTextType;
    switch (rarity) {
        case Rarity::COMMON: return EQUIPMENT_NAME_COMMON;
        case Rarity::MAGIC: return EQUIPMENT_NAME_MAGIC;
        case Rarity::RARE: return EQUIPMENT_NAME_RARE;
        case Rarity::LEGENDARY: return EQUIPMENT_NAME_LEGENDARY;
        case Rarity::ULTIMATE: return EQUIPMENT_NAME_ULTIMATE;
        default: return EQUIPMENT_NAME_DAMAGED;
    }
}

const battle::HUDTextInfo* GetTextInfo(Rarity rarity) { return GetHudConfig()->GetHUDTextInfo(TextTypeOf(rarity)); }

// A rank without a style in the HUD config gets the default colour, the same one that
// ClearRarityStyle sets.
Color GetRarityColor(Rarity rarity) {
    auto* style = GetTextInfo(rarity);
    return style ? style->color : Color();
}

// Channels are expected between 0 and 1, since a larger one could print more than two hex digits
// and spoil the tag. The colour (1, 0.5, 0) gives 255, 128 and 0, so the text is wrapped as
// [b][FF8000]text[-][/b].
std::string InRarityColor(std::string_view text, Rarity rarity) {
    const Color color = GetRarityColor(rarity);
    auto byte = [](float part) { return std::lround(part * 255); };
    return fmt::format("[b][{:02X}{:02X}{:02X}]{}[-][/b]", byte(color.r), byte(color.g), byte(color.b), text);
}

// Both gradient ends are reset along with the colour, because a label that is used again may still
// carry the gradient of the rank it showed before.
void ClearRarityStyle(const Ref<Label>& label) { label->color = label->gradientTop = label->gradientBottom = Color(); }

// How much of a rank's style Write applies. Each step includes the one before: the colour, then
// the outline and the upper gradient colour, then the lower gradient colour.
enum class Style { ColorOnly, Full, WithGradient };

// The text is set before the style is looked up, so a rank without a style still gets its words
// and the label keeps the colours it had.
static void Write(const Ref<Label>& label, std::string_view text, Rarity rarity, Style strength) {
    label->text = text;
    auto* style = GetTextInfo(rarity);
    if (!style) return;
    label->color = style->color;
    // Labels of random cards stop here and keep their own outline and gradient.
    if (strength == Style::ColorOnly) return;
    label->outlineColor = style->outlineColor;
    label->gradientTop = style->gradientTop;
    if (strength == Style::WithGradient) label->gradientBottom = style->gradientBot;
}

// COMMON has no case of its own: it shares the default with values outside the enum.
Rarity ConvertRarity(RuneRarity rarity) {
    switch (rarity) {
        case RuneRarity::DAMAGED: return Rarity::DAMAGED;
        case RuneRarity::MAGIC: return Rarity::MAGIC;
        case RuneRarity::RARE: return Rarity::RARE;
        case RuneRarity::LEGENDARY: return Rarity::LEGENDARY;
        default: return Rarity::COMMON;
    }
}

// Converts by name and not by number, so the two enums may number their members differently, but
// the ranks from DAMAGED to LEGENDARY must be spelled alike in both.
RuneRarity ConvertToRuneRarity(Rarity rarity) {
    if (rarity < Rarity::DAMAGED || rarity > Rarity::LEGENDARY)
        Raise(ErrorKind::InvalidOperation, "no rune is " + ToText(rarity));
    return ToEnum<RuneRarity>(ToText(rarity));
}

// ---- Names

std::string GetEquipmentName(const Ref<EquipmentConfigId>& equipment, int groupId) {
    return Words(LookOf(*equipment, groupId, 1).localizeName);
}

// Resolves the hero's name for the piece, then goes through the overload below, so both ways of
// naming equipment end in the same style.
void GetEquipmentName(const Ref<EquipmentConfigId>& equipment, int groupId, const Ref<Label>& label) {
    GetEquipmentName(GetEquipmentName(equipment, groupId), equipment->Rarity, label);
}

void GetEquipmentName(std::string_view name, Rarity rarity, const Ref<Label>& label) {
    Write(label, name, rarity, Style::Full);
}

std::string GetPetName(const Ref<PetConfigId>& pet) { return Words(LookOf(*pet).localizeName); }

void GetPetName(const Ref<PetConfigId>& pet, const Ref<Label>& label) {
    Write(label, GetPetName(pet), pet->Rarity, Style::Full);
}

// The key is the two enum names joined: OFFENSE and MAGIC ask for OFFENSE_MAGIC.
std::string GetRuneName(RuneType type, RuneRarity rarity) { return Words(ToText(type) + "_" + ToText(rarity)); }

void GetRuneName(RuneType type, RuneRarity rarity, const Ref<Label>& label) {
    Write(label, GetRuneName(type, rarity), ConvertRarity(rarity), Style::Full);
}

std::string GetMaterialName(CraftingMaterialType type, Rarity rarity) {
    return Words(ToText(type) + "_" + ToText(rarity));
}

// Materials also get the lower gradient colour, which the names of equipment, pets and runes leave
// alone.
void GetMaterialName(CraftingMaterialType type, Rarity rarity, const Ref<Label>& label) {
    Write(label, GetMaterialName(type, rarity), rarity, Style::WithGradient);
}

// The id must belong to a known material, because type and rarity are read straight from the row
// that is found.
void GetMaterialName(int configId, const Ref<Label>& label) {
    auto material = FindMaterial(configId, 0);
    GetMaterialName(material->type, material->rarity, label);
}

// ---- Random cards

template <class Rank>
static Rank LowestPossible(const std::vector<Chance<Rank>>& chances, Rank lowest) {
    // Rows without a chance are passed over. A card with DAMAGED at 0, RARE at 70 and LEGENDARY at
    // 30 gives RARE. When no row has a chance, the rank passed in comes back, so callers pass the
    // highest one they allow.
    for (auto& chance : chances)
        if (chance.percentage > 0) lowest = std::min(lowest, chance.kind);
    return lowest;
}

// An unknown card or one without rows counts as COMMON, while one whose rows all have a zero
// chance comes out as ULTIMATE.
Rarity GetRandomEquipmentMinRarity(int id) {
    auto card = FindEquipmentCard(id);
    return card && !card->rarities.empty() ? LowestPossible(card->rarities, Rarity::ULTIMATE) : Rarity::COMMON;
}

// Needs no test for an empty table: the search starts from LEGENDARY, which is also the answer for
// an unknown card.
RuneRarity GetRandomRuneMinRarity(int id) {
    auto card = FindRuneCard(id);
    return card ? LowestPossible(card->rarities, RuneRarity::LEGENDARY) : RuneRarity::LEGENDARY;
}

// Works as for equipment, but falls back to MAGIC.
Rarity GetRandomPetMinRarity(int id) {
    auto card = FindPetCard(id);
    return card && !card->rarities.empty() ? LowestPossible(card->rarities, Rarity::ULTIMATE) : Rarity::MAGIC;
}

std::string GetRandomEquipmentCardName(int id) {
    auto card = FindEquipmentCard(id);
    return card ? Words(card->localizeName) : "";
}

// For an unknown id the label is emptied, yet it still takes the colour of the fallback rank.
void GetRandomEquipmentCardName(int id, const Ref<Label>& label) {
    Write(label, GetRandomEquipmentCardName(id), GetRandomEquipmentMinRarity(id), Style::ColorOnly);
}

std::string GetRandomRuneCardName(int id) {
    auto card = FindRuneCard(id);
    if (!card) return "";
    // Fine ore is asked about first, so a card that answers yes to both questions is named as fine
    // ore. An ordinary card whose lowest rank is MAGIC gets the key MAGIC_RUNE_CARD.
    const char* kind = card->IsFineOre() ? "_FINE_ORE_RUNE_CARD" : card->IsOre() ? "_ORE_RUNE_CARD" : "_RUNE_CARD";
    return Words(ToText(GetRandomRuneMinRarity(id)) + kind);
}

void GetRandomRuneCardName(int id, const Ref<Label>& label) {
    // The rune rank is converted first, because the HUD styles are kept by Rarity.
    Write(label, GetRandomRuneCardName(id), ConvertRarity(GetRandomRuneMinRarity(id)), Style::ColorOnly);
}

std::string GetRandomPetCardName(int id) {
    auto card = FindPetCard(id);
    return card ? Words(card->localizeName) : "";
}

// Unlike the other forms with a label, this one also returns the text it wrote.
std::string GetRandomPetCardName(int id, const Ref<Label>& label) {
    Write(label, GetRandomPetCardName(id), GetRandomPetMinRarity(id), Style::ColorOnly);
    return label->text;
}

// ---- Titles and stats

std::string GetEquipmentRarityTitle(Rarity rarity) {
    // DAMAGED lies inside the range tested next, so it has to be answered before a key is built
    // from its name.
    if (rarity == Rarity::DAMAGED) return LocalizationText::EQUIPEMNT_RARITY_DAMAGED;
    if (rarity < Rarity::DAMAGED || rarity > Rarity::ULTIMATE) return LocalizationText::EQUIPMENT_RARITY_INVALID;
    return Words("EQUIPMENT_RARITY_" + ToText(rarity));
}

void GetEquipmentRarityTitle(Rarity rarity, const Ref<Label>& label) {
    Write(label, GetEquipmentRarityTitle(rarity), rarity, Style::WithGradient);
}

std::string GetEquipmentTierTitle(EquipmentTier tier, bool useBBCode) {
    const bool isKnown = tier >= EquipmentTier::ONE && tier <= EquipmentTier::THREE;
    return (useBBCode ? "[FFED00FF]" : "") + std::string(isKnown ? std::size_t(tier) : 0, 'I');
}

std::string GetEquipmentCategoryTitle(EquipmentCategory category) {
    using enum EquipmentCategory;
    // PET lies between WEAPON and ANCIENT in the enum and is therefore excluded by name. It gets
    // the same fixed, untranslated word as values outside the range.
    const bool hasTitle = category >= WEAPON && category <= ANCIENT && category != PET;
    return hasTitle ? Words("EQUIPMENT_CATEGORY_" + ToText(category)) : "Undifined";
}

// Uses the same key prefix as the categories, so members with the same name in both enums share
// one text.
std::string GetEquipmentCombinedTypeTitle(EquipmentCombinedType type) {
    using enum EquipmentCombinedType;
    return type >= WEAPON && type <= ANCIENT ? Words("EQUIPMENT_CATEGORY_" + ToText(type)) : "Undifined";
}

namespace {
// How a stat is written. A row is found by the number of its StatType, so a stat added in the
// middle of the enum needs its row at the same place here.
struct StatWriting {
    const char* key;
    // Places kept after the point. They apply to the number handed to RoundStat, so a caller that
    // scales a value for display has to do so first.
    int decimals;
};
}

// In the order of StatType.
static constexpr StatWriting statWritings[] = {{"STAT_ATTACK", 0},
                                               {"STAT_DEFENSE", 0},
                                               {"STAT_HP", 0},
                                               {"STAT_MAGIC_RESIST", 0},
                                               {"STAT_DAMAGE_BLOCK", 0},
                                               {"STAT_MAGIC_DAMAGE_BARRIER", 0},
                                               {"STAT_MOV_PSD", 0},
                                               {"STAT_ATTACK_PERCENT", 2},
                                               {"STAT_DEFENSE_PERCEN", 2},
                                               {"STAT_HP_PERCENT", 2},
                                               {"STAT_CRIT_CHANCE", 2},
                                               {"STAT_CRIT_DAMAGE", 2},
                                               {"STAT_DAMAGE_REDUCTION", 2},
                                               {"STAT_BONUS_ITEM_DROP", 2},
                                               {"STAT_BONUS_EXP_GAIN", 2},
                                               {"STAT_BONUS_SOUL_GAIN", 2},
                                               {"STAT_BONUS_SKILL_DAMAGE", 0},
                                               {"STAT_BONUS_HP_PER_HIT", 0},
                                               {"STAT_BONUS_DAMAGE_AGAINST_BOSS", 2},
                                               {"STAT_ATTACK_SPD", 1},
                                               {"STAT_BONUS_COOLDOWN_REDUCTION", 2},
                                               {"STAT_DODGE_CHANCE", 2},
                                               {"STAT_BLOCK_CHANCE", 2},
                                               {"STAT_BOSS_DAMAGE_REDUCTION", 2},
                                               {"STAT_HP_PER_SECOND", 0},
                                               {"STAT_LIFE_STEAL", 2},
                                               {"STAT_BONUS_HP_PER_KILL", 0},
                                               {"STAT_BONUS_SKILL_CRIT_CHANCE", 2},
                                               {"STAT_BONUS_SKILL_CRIT_DAMAGE", 2},
                                               {"STAT_BONUS_DAMAGE_PVP", 2}};

// A negative type becomes a huge number in the cast, so the single comparison rejects both ends.
// Stats beyond the table give null, and callers fall back to a key from the enum name and to whole
// numbers.
static const StatWriting* WritingOf(StatType type) {
    return std::size_t(type) < std::size(statWritings) ? &statWritings[int(type)] : nullptr;
}

std::string GetStatTypeLocalize(StatType type) {
    auto* writing = WritingOf(type);
    return Words(writing ? writing->key : "STAT_" + ToText(type));
}

// A half goes to the even neighbour: for a stat without decimals, 12.5 becomes 12 and 13.5 becomes
// 14.
double RoundStat(StatType type, double value) {
    auto* writing = WritingOf(type);
    return RoundToEven(value, writing ? writing->decimals : 0);
}

std::string SubstatValueFormat(StatType type, double value) { return ToText(RoundStat(type, value)); }

// ---- Skills of heroes and of equipment

std::string GetSkillName(const Ref<config::ISkillStat>& skill) { return Words(skill->localizeName); }
std::string GetActiveSkillName(const Ref<config::ISkillStat>& skill) { return GetSkillName(skill); }
std::string GetSkillDescription(const Ref<config::ISkillStat>& skill) { return Words(skill->localizeDescription); }

// The category follows from the class of the skill record and not from a field. Capitals are made
// after the lookup, so they apply to the translated word.
std::string GetSkillCategoryName(const Ref<config::ISkillStat>& skill) {
    if (Cast<config::CharacterActiveSkillStat>(skill)) return ToUpper(Words("CATEGORY_ACTIVE_SKILL"));
    if (Cast<config::CharacterSignatureSkillStat>(skill)) return ToUpper(Words("CATEGORY_COMBO_SKILL"));
    if (Cast<config::CharacterPassiveSkillStat>(skill)) return ToUpper(Words("CATEGORY_PASSIVE_SKILL"));
    return "UNKNOWN";
}

// The active skill on a piece of equipment is looked up among the heroes' active skills by its id.
// The result may be null, which the callers test.
static Ref<config::CharacterActiveSkillStat> ActiveSkillOf(const EquipmentSkillInfo& skill) {
    return config::GetConfig<config::HeroConfig>()->GetCharacterActiveSkillStat(SkillConfigId(skill.skillId));
}

std::string GetEquipmentSkillName(const EquipmentSkillInfo& skill) {
    auto stat = ActiveSkillOf(skill);
    return stat ? LocalizationText::Format("EQUIPMENT_ACTIVE_SKILL_NAME", GetSkillName(stat)) : "";
}

std::string GetEquipmentSkillLv(const EquipmentSkillInfo& skill) {
    return LocalizationText::Format("EQUIPMENT_ACTIVE_SKILL_LEVEL", skill.lv);
}

// Needs two sources: the hero config must know the skill, and the drop table of the hero's group
// must hold its power and cooldown. If either is missing the description is empty.
std::string GetEquipmentSkillDesc(const EquipmentSkillInfo& skill, int groupId) {
    auto* gift = EquipmentTools::GetJsonEquipmentDropConfig(groupId)->FindWeaponActiveSkillStats(skill);
    if (!ActiveSkillOf(skill) || !gift) return "";
    // The wording depends on which gifts are above zero. Power 0 with cooldown 2 takes the
    // cooldown text, power 1.5 with cooldown 0 takes the power text with 150, and 1.5 with 2 takes
    // the text with both.
    if (gift->power <= 0) return LocalizationText::Format("WEAPON_SKILL_DESC_1_COOLDOWN", gift->cooldownReduction);
    // In doubles 1.15 * 100 is 114.99999999999999; the small addition lifts it past 115 before it
    // is made whole.
    const int percent = ToWhole(gift->power * 100 + 1e-6);  // tables are written in decimals
    if (gift->cooldownReduction <= 0) return LocalizationText::Format("WEAPON_SKILL_DESC_1_POWER", percent);
    return LocalizationText::Format("WEAPON_SKILL_DESC_2", percent, gift->cooldownReduction);
}

// The id is put in capitals for the key: AutoHeal becomes EQUIPMENT_PASSIVE_SKILL_AUTOHEAL, to
// which callers add _NAME or one of the description endings.
static std::string PassiveKey(const EquipmentSkillInfo& skill) {
    return "EQUIPMENT_PASSIVE_SKILL_" + ToUpper(skill.skillId);
}

std::string GetEquipmentPassiveSkillName(const EquipmentSkillInfo& skill) { return Words(PassiveKey(skill) + "_NAME"); }
std::string GetEquipmentPassiveSkillLv(const EquipmentSkillInfo& skill) { return GetEquipmentSkillLv(skill); }

// The five values named here are shown as the table has them. The rest count as fractions and are
// multiplied by 100, so a new plain value has to be added to this list.
static bool IsShownAsPercent(WeaponPassiveSkillValueEnum name) {
    using enum WeaponPassiveSkillValueEnum;
    return name != rawPower && name != cooldown && name != duration && name != stack && name != duration2;
}

std::string GetEquipmentPassiveSkillDesc(const EquipmentSkillInfo& skill, int groupId) {
    const auto passive = ToEnum<WeaponPassiveSkillName>(skill.skillId);
    // Passives up to AutoHeal in enum order use the newer description key. A member inserted
    // before it would therefore use that key as well.
    std::string text = Words(PassiveKey(skill) + (passive <= WeaponPassiveSkillName::AutoHeal ? "_DESC_NEW" : "_DESC"));
    auto* stats =
        EquipmentTools::GetJsonEquipmentDropConfig(groupId)->FindWeaponPassiveSkillStats(groupId, 1, passive, skill.lv);
    // Without stats for this level the text goes out with its placeholders unfilled.
    if (!stats) return text;
    for (auto [name, value] : stats->Values()) {
        // Rounding comes after scaling, so a percentage keeps two places of its own: 0.12344 is
        // shown as 12.34.
        const double shown = RoundAway(IsShownAsPercent(name) ? value * 100 : value, 2);
        // Each value fills the placeholder that bears its enum name, such as {duration}. A value
        // that the text does not mention changes nothing.
        text = Replace(text, "{" + ToText(name) + "}", ToText(shown));
    }
    return text;
}

// Rows are found by the name of the rank, and a rank without a row allows no reforging.
int GetEquipmentMaxReforgeCount(Rarity rarity) {
    auto* row = config::GetConfig<config::EquipmentConfig>()->reforge.Find(ToText(rarity));
    return row ? row->maxReforge : 0;
}

}
