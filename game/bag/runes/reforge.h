#pragma once
#include "game/records/items/equipment.h"
#include "game/records/items/rune_kinds.h"

namespace items {

// One line of skills in the comparison of a reforge.
struct ShowDiffSkillParameter {
    std::string skillId;  // "null" where there is no passive skill
    int lv = 0;
    EquipmentSkillType skillType = EquipmentSkillType::ActiveSkill;
    float comparerDiff = 0;  // levels above the owned item's
};

struct ReforgeSkillComparerResult {
    std::vector<ShowDiffSkillParameter> skillLeft, skillRight;
};

// What a reforge costs, whether it may begin, and what it has changed. The reforge itself is asked for by its signal.
struct ReforgeUtils {
    using Item = Ref<EquipmentCollectData>;

    static int GetReforgePrice(const Item& item, RuneType ore);  // soul; 0: free
    static bool IsActiveSkillMaxLevel(const EquipmentSkillInfo& skill);
    static const char* FindRefusal(const Item& item, RuneType ore);  // the key of its reason; none when it may begin
    static const char* FindRefusal(const Item& item);                // of any ore
    static const char* DescribeNoSockets(const Item& item);          // the key of what is said of a piece without any
    static bool IsEnableKeep(ReforgeType type);
    static Item CloneEquipment(const Item& item);

    static std::vector<ShowDiffSkillParameter> GenerateShowDiffSkillParameters(const Item& item);  // the passive first
    static ReforgeSkillComparerResult CompareReforgedSkill(const Item& owned, const Item& reforged);

    static void EndChoice(ReforgeType type, const Item& chosen, const std::string& action);  // "Take" or "Keep"
};

}
