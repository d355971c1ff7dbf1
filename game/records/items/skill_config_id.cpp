#include "game/records/items/skill_config_id.h"
#include "game/records/row_key.h"

namespace items {

SkillConfigId::SkillConfigId(std::string_view text) {
    auto numbers = config::SplitNumbers(text);
    if (numbers.size() != 3) Raise(ErrorKind::BadData, "Invalid skill config id: '" + std::string(text) + "'");
    characterGroupId = numbers[0];
    characterSubId = numbers[1];
    skillId = numbers[2];
}
std::string SkillConfigId::ParseConfigId() const { return config::RowKey({characterGroupId, characterSubId, skillId}); }

}
