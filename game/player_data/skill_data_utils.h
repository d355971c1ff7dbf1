#pragma once
#include "game/config/skill_stats.h"
#include "game/records/character_data.h"
#include "game/records/items/hero_skills.h"

namespace config {
class EntityAbilities;
}

namespace items {

using SkillRows = std::vector<Ref<config::ISkillStat>>;
struct UnlockedSkills {
    SkillRows active, signature, passive;
};

// The rules around a hero's skills. Slots count from 1; the fourth takes an ultimate and nothing else.
struct SkillDataUtils {
    using Hero = player_data::MainCharacterData;
    static constexpr int ultimateSlot = 4;

    // ---- Points
    static int GetSkillPointByLevel(const Hero& hero) { return hero.characterSkillData->GetPointNormal(); }
    static int GetSkillPointByPurchased(const Hero& hero) { return hero.skillPointPurchased; }
    static int GetSkillPointTotal(const Hero& hero);
    static int GetSkillPointRemaining(const Hero& hero, SkillPreset preset);
    // That a hero of his class and level can have, with all that are bought and found; gift codes may bring more.
    static int GetMostSkillPoints(const Hero& hero);

    // ---- Loadouts
    static Ref<SkillEquippedData> GetSkillEquippedData(const Hero& hero, SkillPreset preset);
    // In the order of the slots, without those that the table lacks or his level doesn't allow.
    static std::vector<int> GetListActiveSkillEquipped(const Hero& hero, SkillPreset preset);
    // The rows of all that is equipped, whatever his level; none for a skill that the table lacks.
    static std::vector<Ref<config::CharacterActiveSkillStat>> GetActiveSkillStatsEquipped(const Hero& hero,
                                                                                          SkillPreset preset);
    static void AutoGenerateActiveSkillEquippedWithCurrentLevel(Hero& hero, SkillPreset preset);  // fills free slots
    static void GenerateSkillDataInit(int skillPointBonus, Hero& hero, SkillPreset preset);
    // A working copy, with points and loadouts of its own. Gear, bag and pets are shared with the hero.
    static Ref<Hero> CloneMainCharacterData(const Hero& hero);
    static bool HasModifyCharacterSkillData(const Hero& copy, SkillPreset preset);  // against the selected hero

    // ---- What a level opens
    // May be none.
    static Ref<config::CharacterActiveSkillStat> GetCharacterActiveSkillStatDefaultInSlot(const Hero& hero, int slot);
    static int GetLevelRequireToUnlockSkillSlot(const Hero& hero, int slot);
    static bool IsUnlockedSkillSlot(const Hero& hero, int slot);
    static std::vector<Ref<config::CharacterActiveSkillStat>> GetListActiveSkillAvailableWithLevel(int groupId,
                                                                                                   int subId,
                                                                                                   int level);
    static std::vector<int> GetListActiveSkillAvailableWithLevel(const Hero& hero);
    static std::vector<Ref<config::CharacterSignatureSkillStat>> GetListSignatureSkillStatsAvailableWithLevel(
        int groupId, int subId, int level);
    static std::vector<Ref<config::CharacterPassiveSkillStat>> GetListPassiveSkillAvailableWithLevel(int groupId,
                                                                                                     int subId,
                                                                                                     int level);
    static UnlockedSkills GetNewSkillUnlocked(int groupId, int subId, int levelBefore, int levelAfter);

    // ---- Values
    // The stat of a passive that isn't cast: what a run brings, or the damage reduction. None for the others.
    static double* GainRaisedBy(const config::CharacterPassiveSkillStat& skill, config::EntityAbilities& abilities);
    static void ApplyPassiveSkill(int groupId, int subId, int characterLevel, SkillEquippedData& skillData,
                                  config::EntityAbilities& abilities);
};

}
