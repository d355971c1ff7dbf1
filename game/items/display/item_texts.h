#pragma once
#include "game/records/item_info.h"
#include "game/ui_services/utils.h"

namespace battle {
class HUDConfig;
struct HUDTextInfo;
}
namespace config {
class ISkillStat;
}

namespace items {
struct EquipmentSkillInfo;
}

// What items, their ranks, stats and skills are called. The forms with a label write in the colours of the rank.
namespace items::Utils {
using namespace ui_services::Utils;

// ---- Ranks

Ref<battle::HUDConfig> GetHudConfig();
const battle::HUDTextInfo* GetTextInfo(Rarity rarity);  // may be none
Color GetRarityColor(Rarity rarity);
std::string InRarityColor(std::string_view text, Rarity rarity);  // and bold, as mark-up
void ClearRarityStyle(const Ref<Label>& label);                   // plain white again
Rarity ConvertRarity(RuneRarity rarity);
RuneRarity ConvertToRuneRarity(Rarity rarity);  // raises for ULTIMATE

// ---- Names

std::string GetEquipmentName(const Ref<EquipmentConfigId>& equipment, int groupId);
void GetEquipmentName(const Ref<EquipmentConfigId>& equipment, int groupId, const Ref<Label>& label);
void GetEquipmentName(std::string_view name, Rarity rarity, const Ref<Label>& label);
std::string GetPetName(const Ref<PetConfigId>& pet);
void GetPetName(const Ref<PetConfigId>& pet, const Ref<Label>& label);
std::string GetRuneName(RuneType type, RuneRarity rarity);
void GetRuneName(RuneType type, RuneRarity rarity, const Ref<Label>& label);
std::string GetMaterialName(CraftingMaterialType type, Rarity rarity);
void GetMaterialName(CraftingMaterialType type, Rarity rarity, const Ref<Label>& label);
void GetMaterialName(int configId, const Ref<Label>& label);

// ---- Random cards, by their table row. An unknown one has no name.

std::string GetRandomEquipmentCardName(int id);
void GetRandomEquipmentCardName(int id, const Ref<Label>& label);
std::string GetRandomRuneCardName(int id);
void GetRandomRuneCardName(int id, const Ref<Label>& label);
std::string GetRandomPetCardName(int id);
std::string GetRandomPetCardName(int id, const Ref<Label>& label);
Rarity GetRandomEquipmentMinRarity(int id);
RuneRarity GetRandomRuneMinRarity(int id);
Rarity GetRandomPetMinRarity(int id);

// ---- Titles and stats

std::string GetEquipmentRarityTitle(Rarity rarity);
void GetEquipmentRarityTitle(Rarity rarity, const Ref<Label>& label);
std::string GetEquipmentTierTitle(EquipmentTier tier, bool useBBCode);  // I, II, III
std::string GetEquipmentCategoryTitle(EquipmentCategory category);
std::string GetEquipmentCombinedTypeTitle(EquipmentCombinedType type);
std::string GetStatTypeLocalize(StatType type);
double RoundStat(StatType type, double value);                // as the stat asks
std::string SubstatValueFormat(StatType type, double value);  // rounded as the stat asks, without a unit

// ---- Skills of heroes and of equipment

std::string GetSkillName(const Ref<config::ISkillStat>& skill);
std::string GetActiveSkillName(const Ref<config::ISkillStat>& skill);
std::string GetSkillDescription(const Ref<config::ISkillStat>& skill);
std::string GetSkillCategoryName(const Ref<config::ISkillStat>& skill);
std::string GetEquipmentSkillName(const EquipmentSkillInfo& skill);
std::string GetEquipmentSkillLv(const EquipmentSkillInfo& skill);
std::string GetEquipmentSkillDesc(const EquipmentSkillInfo& skill, int groupId);  // by that hero's drop table
std::string GetEquipmentPassiveSkillName(const EquipmentSkillInfo& skill);
std::string GetEquipmentPassiveSkillLv(const EquipmentSkillInfo& skill);
std::string GetEquipmentPassiveSkillDesc(const EquipmentSkillInfo& skill, int groupId);
int GetEquipmentMaxReforgeCount(Rarity rarity);

}
