#pragma once
#include "game/config/skill_stats.h"
#include "game/records/character_data.h"
#include "game/records/items/hero_skills.h"

namespace items {

// The rules around a hero's skills.
// TODO(heroes): unlocking and equipping
struct SkillDataUtils {
    using Hero = player_data::MainCharacterData;

    static int GetSkillPointByLevel(const Hero& hero) { return hero.characterSkillData->GetPointNormal(); }
    static int GetSkillPointByPurchased(const Hero& hero) { return hero.skillPointPurchased; }
    static int GetSkillPointTotal(const Hero& hero);
    static int GetSkillPointRemaining(const Hero& hero, SkillPreset preset);

    static Ref<SkillEquippedData> GetSkillEquippedData(const Hero& hero, SkillPreset preset);
    // In the order of the slots, without those that the table lacks or his level doesn't allow.
    static std::vector<int> GetListActiveSkillEquipped(const Hero& hero, SkillPreset preset);
    // The skill whose level opens a slot (from 1); may be none.
    static Ref<config::CharacterActiveSkillStat> GetCharacterActiveSkillStatDefaultInSlot(const Hero& hero, int slot);
    static std::vector<Ref<config::CharacterPassiveSkillStat>> GetListPassiveSkillAvailableWithLevel(int groupId,
                                                                                                     int subId,
                                                                                                     int level);
};

}
