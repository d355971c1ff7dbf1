/*
 * Turns the text of a skill id into three numbers and back: 1_1_1003 is group 1, sub-id 1, skill
 * 1003.
 */
#include "game/records/items/skill_config_id.h"
#include "game/records/row_key.h"

namespace items {

SkillConfigId::SkillConfigId(std::string_view text) {
    // Two underscores make three parts, which the fixed indexes below count on.
    if (std::ranges::count(text, '_') != 2)
        Raise(ErrorKind::BadData, "Invalid skill config id: '" + std::string(text) + "'");
    auto numbers = config::SplitNumbers(text);
    characterGroupId = numbers[0];
    characterSubId = numbers[1];
    skillId = numbers[2];
}
std::string SkillConfigId::ParseConfigId() const { return config::RowKey({characterGroupId, characterSubId, skillId}); }

}
