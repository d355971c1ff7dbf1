#pragma once
#include "game/config/items/ancient_formulas.h"

namespace player_data {
class MainCharacterData;
}

// What screens say of ancients, and which of them a hero wears. Their numbers come with the header above.
namespace items::AncientUtils {
using player_data::MainCharacterData;

// ---- Texts

Ref<config::SkillExtraStatConfig> GetSkillExtraStatConfig(config::SkillExtraStatType type);
std::string FormatStatValue(const config::SkillExtraStatConfig& form, double value, bool withSuffix);
std::string GetSkillFullTitle(const ChargedAncientSkill& skill);  // Gong II - Lv 4
std::string GetSkillDesc(const ChargedAncientSkill& skill);
// These describe an offer whose tier is yet to be rolled.
std::string GetSkillFullTitleMinMaxTierAtLevel1(const ChargedAncientSkill& skill, EquipmentTier min, EquipmentTier max);
std::string GetSkillMinMaxTierAtLevel1Desc(const ChargedAncientSkill& skill, EquipmentTier min, EquipmentTier max);

// ---- Wearing: two at most, and never two with the same skill. Lists go by slot.

std::vector<SlotType> GetEmptyAncientSlot(const MainCharacterData& hero);
bool IsSameAncientSkill(const Ref<IItem>& a, const Ref<IItem>& b);         // either may be none
Equipments GetListAncientToFillInEquipped(const MainCharacterData& hero);  // the best for his empty slots
// What the hero takes off for it: the one with its skill, nothing while a slot is free, else the weaker one.
Ref<EquipmentCollectData> GetAncientInPlaceOf(const MainCharacterData& hero, const Ref<EquipmentCollectData>& item);
// The strongest in the bag that beats one that the hero wears; or none. Auto equip leaves that one on, for the player
// may want its skill.
Ref<EquipmentCollectData> FindAncientToExchange(const MainCharacterData& hero);

// ---- Repairs of a save

void ValidateAncientSkill(EquipmentConfigId& ancient);  // its skill is that of its look
void ValidateAncientSkills(const MainCharacterData& hero);
void ValidateAncientSlot(const Ref<MainCharacterData>& hero);  // the second of two alike is taken off

}
