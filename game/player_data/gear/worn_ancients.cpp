/*
 * Looks into the ancient slots in order, skips the empty ones, and gathers the skills of the items
 * it finds.
 */
#include "game/player_data/gear/worn_ancients.h"
#include "game/records/character_data.h"

namespace items::AncientUtils {
using player_data::MainCharacterData;

Equipments GetEquippedAncients(const MainCharacterData& hero) {
    Equipments worn;
    for (auto slot : AncientSlotTypes())
        if (auto item = EquipmentTools::GetEquipmentEquippedInSlot(hero, EquipmentType::ANCIENT, slot))
            worn.push_back(item);
    return worn;
}

// The first holder of a skill id wins: if both slots had skill 7, only the entry from slot 1 would
// stay, with its charge.
std::vector<ChargedAncientSkill> GetListAncientSkillEquipped(const MainCharacterData& hero) {
    std::vector<ChargedAncientSkill> skills;
    for (auto& item : GetEquippedAncients(hero))
        for (auto& skill : item->GetAncientSkillsWithCharge())
            if (std::ranges::count(skills, skill.id, &AncientSkill::id) == 0) skills.push_back(skill);
    return skills;
}

}
