#pragma once
#include "engine/core/describe.h"

namespace items {
using namespace engine;

// Names a skill of a hero, a monster or (group and sub-id 0) an ancient; written 1_1_1003.
struct SkillConfigId {
    SkillConfigId() = default;
    SkillConfigId(int groupId, int subId, int skillId)
        : characterGroupId(groupId), characterSubId(subId), skillId(skillId) {}
    explicit SkillConfigId(std::string_view text);
    std::string ParseConfigId() const;
    int SkillId() const { return skillId; }
    bool IsAncient() const { return characterGroupId == 0 && characterSubId == 0; }
    bool operator==(const SkillConfigId&) const = default;

    int characterGroupId = 0, characterSubId = 0, skillId = 0;
};

struct AncientSkillConfigId : SkillConfigId {
    explicit AncientSkillConfigId(int skillId) : SkillConfigId(0, 0, skillId) {}
    explicit AncientSkillConfigId(std::string_view text) : SkillConfigId(text) {}
};

// The three ways to raise an active skill.
ENUM(SkillRuneType, Power = 0, Arcane, Tactic)
ENUM(SignatureSkillCategory, Attack = 0, Dash, Aerial, Jump)

}
