#pragma once
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/terms/damage_terms.h"
#include "game/config/skill_stats.h"

namespace battle {

// The numbers of one cast, as the factory has worked them out.
struct SkillData {
    float scalePower = 0;
    float skillPower = 0;
    DamageType damageType = DamageType::Physical;
    bool isActiveSkill = false;
    Ref<SkillConfig> skillConfig{};
    std::unordered_map<config::SkillExtraStatType, double> extraStats{};

    float GetExtraStat(config::SkillExtraStatType type) const {
        auto found = extraStats.find(type);
        return found == extraStats.end() ? 0 : float(found->second);
    }
};

}
