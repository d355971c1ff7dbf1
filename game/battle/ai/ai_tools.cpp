/*
 * Gathers the static helpers that minds share: settings per mob type, the translation of enum
 * values into group names and tags, target scores, random draws and the comparison of levels.
 * Apart from a constant table, the only state kept here is the cache of action settings, which
 * GetActionConfigs fills on demand and ClearCache empties.
 */
#include "game/battle/ai/ai_tools.h"
#include "engine/core/text.h"
#include "game/battle/battle_utils.h"
#include "game/battle/movement/movement_component.h"
#include "game/records/items/skill_config_id.h"
#include <map>

namespace battle {

// The transparent comparison lets find take a string_view without building a string first.
static std::map<std::string, ActionConfigs, std::less<>> actionConfigs;

const ActionConfigs& AITools::GetActionConfigs(std::string_view mobType) {
    if (auto known = actionConfigs.find(mobType); known != actionConfigs.end()) return known->second;
    // The list is copied and each record in it is then replaced by its clone, so the cache does
    // not share record objects with the editor's settings. Later edits there show up only after
    // ClearCache.
    ActionConfigs copies = AIEditorTools::Get()->GetActionConfigs(mobType);
    for (Ref<ActionConfig>& record : copies) record = record->Clone();
    // An empty list is cached as well. Adding to a std::map does not move its other entries, so
    // references returned earlier stay valid as more mob types are loaded.
    return actionConfigs.emplace(mobType, std::move(copies)).first->second;
}

// This ends every reference that GetActionConfigs has returned; callers must ask again afterwards.
void AITools::ClearCache() { actionConfigs.clear(); }

float AITools::GetDefaultPriority(ActionName name) {
    using enum ActionName;
    // The numbered casts climb by a tenth from 1.1 to 1.9, and CASTSKILL_10 takes 1.99, which
    // keeps it above the ninth but still below 2. An action that is not listed gets 500000000, far
    // beyond the highest entry, 4.
    static const std::map<ActionName, float> defaultPriority{{FLY_IDLE, 0.09f},
                                                             {ROTATE, 0.1f},
                                                             {FORWARD, 0.2f},
                                                             {MOVE_BACKWARD, 0.21f},
                                                             {BEE_FORWARD, 0.22f},
                                                             {BEE_BACKWARD, 0.23f},
                                                             {CASTSKILL_1, 1.1f},
                                                             {CASTSKILL_2, 1.2f},
                                                             {CASTSKILL_3, 1.3f},
                                                             {CASTSKILL_4, 1.4f},
                                                             {CASTSKILL_5, 1.5f},
                                                             {CASTSKILL_6, 1.6f},
                                                             {CASTSKILL_7, 1.7f},
                                                             {CASTSKILL_8, 1.8f},
                                                             {CASTSKILL_9, 1.9f},
                                                             {CASTSKILL_10, 1.99f},
                                                             {RAGE, 3.1f},
                                                             {BERSERK, 3.2f},
                                                             {FURY, 3.3f},
                                                             {FORTIFY, 3.4f},
                                                             {IMMUNITY, 3.5f},
                                                             {VULNERABLE, 3.6f},
                                                             {STUN, 4}};
    auto listed = defaultPriority.find(name);
    return listed == defaultPriority.end() ? 500000000.0f : listed->second;
}

MobType AITools::GetMobType(std::string_view tags) {
    // The whole text must match, apart from case. Tags that match no type fall back to
    // SCENARIO_NORMAL_MELEE and raise no error.
    for (MobType type : EnumMembers<MobType>())
        if (SameIgnoringCase(ToText(type), tags)) return type;
    return MobType::SCENARIO_NORMAL_MELEE;
}

std::string_view AITools::GetGroupTarget(const Ref<Entity>& self, EntityGroupType type) {
    constexpr std::string_view allies = BattleUtils::ALLIANCE_GROUP, enemies = BattleUtils::ENEMY_GROUP;
    switch (type) {
        case EntityGroupType::ALLIANCE: return allies;
        case EntityGroupType::ENEMY: return enemies;
        // ARENA means the side opposite to self and TEAM his own side. Any group other than the
        // alliance counts as the enemy side, so for such a fighter ARENA gives the allies and TEAM
        // the enemies. Only these two cases read self.
        case EntityGroupType::ARENA: return self->Group() == allies ? enemies : allies;
        case EntityGroupType::TEAM: return self->Group() == allies ? allies : enemies;
    }
    return {};
}

std::string_view AITools::GetTagName(EntityTagType type) {
    switch (type) {
        case EntityTagType::PLAYER: return BattleUtils::MAIN_CHARACTER_TAG;
        case EntityTagType::BOSS: return BattleUtils::BOSS_TAG;
        case EntityTagType::MINIBOSS: return BattleUtils::MINIBOSS_TAG_1;
        case EntityTagType::MINIBOSS_2: return BattleUtils::MINIBOSS_TAG_2;
        case EntityTagType::MINIBOSS_3: return BattleUtils::MINIBOSS_TAG_3;
        case EntityTagType::MINIBOSS_4: return BattleUtils::MINIBOSS_TAG_4;
        default: return {};
    }
}

// Returns the first entry that fits, as a pointer into the caller's list, so it is good only as
// long as that list lives unchanged.
const TargetScore* AITools::GetTargetScoreConfigByGroup(const Ref<Entity>& self, const TargetScores& list,
                                                        std::string_view groupName) {
    for (const TargetScore& entry : list)
        if (GetGroupTarget(self, entry.group) == groupName) return &entry;
    return nullptr;
}

const TargetScore* AITools::GetTargetScoreConfigByTag(const TargetScores& list, std::string_view tagName) {
    // GetTagName gives an empty text for tags it does not list. Without this test an empty name
    // would match the first such entry.
    if (tagName.empty()) return nullptr;
    for (const TargetScore& entry : list)
        if (GetTagName(entry.tag) == tagName) return &entry;
    return nullptr;
}

// No entry and an entry worth 0 give the same answer; use GetTargetScoreConfigByGroup to tell them
// apart.
int AITools::GetScoreByGroup(const Ref<Entity>& self, const TargetScores& list, std::string_view groupName) {
    const TargetScore* entry = GetTargetScoreConfigByGroup(self, list, groupName);
    return entry ? entry->value : 0;
}

int AITools::GetScoreByTag(const TargetScores& list, std::string_view tagName) {
    const TargetScore* entry = GetTargetScoreConfigByTag(list, tagName);
    return entry ? entry->value : 0;
}

int AITools::DrawTenth() { return BattleUtils::RandomRange(0, 10); }

float AITools::Pick(const std::vector<float>& range, int tenth) {
    if (range.size() < 2) Raise(ErrorKind::Index, "A range needs two values");
    // Moves from the first value to the second in tenths: with 2 and 4, a tenth of 5 gives 2 + 2 *
    // 5 / 10 = 3. Values after the second are ignored.
    return range[0] + (range[1] - range[0]) * float(tenth) / 10;
}

// The draw is a whole number, so a fraction in the rate has no effect: 30.5 passes for the same
// draws as 30. RealChance draws a real number, and there the fraction counts.
bool AITools::WholeChance(float rate) { return rate >= float(BattleUtils::RandomRange(0, 100)); }
bool AITools::RealChance(float rate) { return rate >= BattleUtils::RandomRange(0.0f, 100.0f); }

bool AITools::ExecuteLevelIsBigger(AIExecuteLevel curLevel, AIExecuteLevel nextLevel) {
    using enum AIExecuteLevel;
    // SUPER counts as bigger even than another SUPER. Otherwise only a step up from SUB_ACTION
    // counts: SUB_ACTION to DEFAULT is true, DEFAULT to BYPASS_GLOBAL_COOLDOWN is false.
    return nextLevel == SUPER || (nextLevel != SUB_ACTION && curLevel == SUB_ACTION);
}

// The bound itself is excluded: 1000 is not active, 1001 is.
bool AITools::IsActiveSkill(std::string_view skillId) { return items::SkillConfigId(skillId).skillId > 1000; }

float AITools::Round(float value) { return float(RoundToEven(value, 3)); }

void AITools::ForceStopMove(const Ref<Entity>& entity) {
    auto movement = entity->GetComponent<MovementComponent>();
    // Nothing is deleted when no request is under way. The entity must have a MovementComponent,
    // since it is used without a test.
    if (movement->currentRequest) movement->DeleteMovingRequest();
}

}
