/*
 * Answers which fields an editor should show for a record, and changes the records that the editor
 * holds. Each GetListPropertyAvailable takes a list of common names and appends what the
 * FurtherFields overload for that record's kind returns, so the order of the names here is the
 * order of the result. The AIEditorTools methods work on the tool's own lists: they add and remove
 * action records, work out which actions may still be added to a mob type, and tie enum values to
 * class names.
 */
#include "game/battle/ai/ai_config.h"

// What an editor of minds needs: the fields that each kind reads, and changes to the settings.

namespace battle {

namespace {

// The first list is taken by value, so the names are appended to a copy and the caller's list
// stays as it was. Duplicates are kept: a name that stands in both lists would appear twice, so a
// common field must not be repeated in a FurtherFields case.
FieldNames operator+(FieldNames first, const FieldNames& more) {
    first.insert(first.end(), more.begin(), more.end());
    return first;
}

// Asks nth for the names numbered 1 to count and stops at the first match. Numbering starts at 1,
// and a count of 0 gives false.
bool IsAmong(ActionName name, ActionName (*nth)(int), int count) {
    for (int n = 1; n <= count; ++n)
        if (nth(n) == name) return true;
    return false;
}

// The numbered casts are tested before the switch because their names come from MonsterCast and
// HeroCast, not from a list of cases. A name found there never reaches the switch, so a case added
// below for such a cast would have no effect.
FieldNames FurtherFields(ActionName name) {
    if (IsAmong(name, MonsterCast, monsterCasts)) return {"hasTargetInRangeX", "checkisInFrontOf", "warningEffect"};
    if (IsAmong(name, HeroCast, heroCasts))
        return {"skillId", "skillIdText", "changeDirectionToTarget", "cooldownAllSkill"};
    switch (name) {
        using enum ActionName;
        case FORWARD: return {"originalDuration", "range", "changeDirectionOneTime"};
        case VULNERABLE: return {"rate", "noTargetInRangeX", "originalDuration"};
        case ROTATE: return {"warningEffect", "turnBack"};
        case MOVE_BACKWARD: return {"originalDuration", "range", "changeFaceDirection"};
        case FLY_IDLE: return {"interval", "amplitude"};
        case BEE_FORWARD:
            return {"originalDuration", "rangeX",    "offsetWithHead",        "verticalSpeed",
                    "interval",         "amplitude", "changeDirectionOneTime"};
        case FLY_ACTION: return {"interval", "amplitude", "changeDirectionOneTime"};
        case BEE_BACKWARD:
            return {"originalDuration", "backwardY", "verticalSpeed", "interval", "amplitude", "reverse"};
        case STUN: return {"playFx", "originalDuration"};
        case ATTACK: return {"originalDuration", "rangeX"};
        case MELEE_ATTACK_ON_AIR: return {"rangeX"};
        case DASH: return {"noTargetInRangeX", "checkisInFrontOf", "originalDuration"};
        case DASH_LEFT_TARGET:
            return {"originalDuration", "approachTarget", "rateApproach", "distanceToEdgeChangeDirection"};
        case EVADE_SKILL: return {"disableApproachTarget", "originalDuration"};
        case DASH_JUMP: return {"rate", "rangeX", "originalDuration"};
        case DASH_ATTACK: return {"enableJump", "hasTargetInRangeX", "hasTargetInRangeY"};
        case MOVE_FORWARD2: return {"changeDirectionOneTime"};
        case MOVE_FORWARD_DOWN: return {"rangeX", "verticalSpeed", "changeDirectionOneTime"};
        case MOVE_FORWARD_UP: return {"verticalSpeed"};
        case CUSTOM_ACTION:
            return {"changeDirectionToTarget", "changeDirectionMoveLeftTarget", "actionType", "actionTypeExit"};
        case FLIER_BACKWARD:
        case FLIER_FORWARD: return {"movement"};
        case MOVE: return {"moveRight"};
        case TURN: return {"turnRight"};
        // An action with no case here still gets the common fields from GetListPropertyAvailable;
        // it merely adds none of its own.
        default: return {};
    }
}

// Cases that share a return read the same fields. When one of them gains a field of its own, split
// it off, or the editor will show that field for its neighbours too.
FieldNames FurtherFields(ActionTriggerType type) {
    switch (type) {
        using enum ActionTriggerType;
        case FUTHER_THAN_RANGE:
        case CLOSER_THAN_RANGE: return {"pointPerSeconds", "range", "ignoreY"};
        case DEDUCT_OVER_TIME:
        case TARGET_HOLD_ATTACK: return {"pointPerSeconds"};
        case CLOSER_THAN_RANGE_X:
        case FUTHER_THAN_RANGE_X:
        case TARGET_ON_AIR: return {"pointPerSeconds", "rangeX"};
        case AFTER_ACTION: return {"actionId", "pointDeduct", "resetCooldown", "newCooldown"};
        case CLOSER_THAN_RANGE_X_BUT_OUT_OF_RANGE: return {"pointPerSeconds", "rangeX", "range"};
        case HP_THRESHOLD:
        case BOSS_HP_THRESHOLD: return {"pointDeduct", "hpDrop"};
        case HP_LOST: return {"pointDeduct", "hpLost"};
        case AFTER_TARGET_ACTION: return {"entityAction", "rate", "pointDeduct"};
        case ON_EXCUTE_ACTION:
        case ON_RUN_ACTION: return {"actionId", "rate", "pointDeduct"};
        case ON_ATTACH_MODIFIER:
            return {"modifier", "attachTimesRequireInTime", "timeThreshold", "rate", "pointDeduct"};
        case ON_TARGET_BEATTACH_MODIFIER: return {"modifier", "rate", "pointDeduct"};
        case AFTER_TARGET_CAST_SKILL: return {"skillId", "rate", "pointDeduct"};
        case HP_LOST_IN_TIME: return {"pointDeduct", "hpLost", "timeThreshold"};
        case IN_TARGET_SKILL_PROJECTILE_RANGE: return {"pointDeduct", "skillId", "hitBoxSize"};
        case TARGET_APPROACHED: return {"pointDeduct", "range"};
        case ON_ENTITY_SPAWN:
        case ON_ENTITY_DEATH: return {"entityGroupId", "pointDeduct"};
        case IN_TARGET_SKILL_RANGE:
        case ONE_TIME_TRIGGER: return {"pointDeduct"};
        default: return {};
    }
}

// A type that is not listed yields no further fields, so a new condition shows only the common
// ones until it gets a case here.
FieldNames FurtherFields(ConditionType type) {
    switch (type) {
        using enum ConditionType;
        case TARGET_IN_RANGE:
        case TARGET_NOT_INRANGE:
            return {"drawGizmo", "checkTargetInFrontOf", "posOffset", "hitBoxSizeMin", "hitBoxSizeMax"};
        case DURATION: return {"originalDuration"};
        case OPPONENT_IN_THE_BACK:
        case HAS_SKILL_CAN_EXCUTE:
        case TARGET_RUN_AWAY:
        case DANGEROUS_AREA_BEFORE:
        case TARGET_RUNNING:
        case IN_DANGEROUS_AREA:
        case TARGET_BEING_KNOCKDOWN:
        case TARGET_IS_RANGER:
        case TARGET_IS_IMMUNE:
        case ON_AIR:
        case TARGET_IS_INPUT_ATTACK:
        case IN_DASH_STATE:
        case TARGET_RUN_TOWARD:
        case TARGET_IN_ARCANE_FORM: return {"reverse"};
        case TARGET_NEAR_EDGE:
        case HP_THRESHOLD: return {"threshold"};
        case NEAR_EDGE: return {"threshold", "reverse", "isRightEdge", "checkLeftRight"};
        case USED_SKILL_IN_A_SHORT_TIME: return {"reverse", "shortTime"};
        case TARGET_CAN_CAST_SKILL:
        case CAN_CAST_SKILL:
        case TARGET_EQUIP_SKILL:
        case EQUIP_SKILL: return {"reverse", "skillId"};
        case IN_TURN: return {"shortTime"};
        case RATE: return {"rate"};
        case COOLDOWN_SKILL_IS_SMALLER_THAN: return {"selfSkillId", "skillId"};
        case CAST_SKILL_SUCCESS: return {"selfSkillId"};
        case REACT_TIME: return {"reactTime"};
        case HAS_MODIFIER: return {"isSelf", "reverse", "modifierType"};
        case TARGET_HIT_BY_SKILL: return {"selfSkillId", "timeToDealDamageOfSkill"};
        case TARGET_HEAD_HIGHER_THAN: return {"reverse", "offsetY"};
        case ANY_TARGET_IN_RANGEX: return {"rangeX"};
        case BEHIT_BY_GROUP_ID: return {"groupId", "holdDuration"};
        default: return {};
    }
}

// There is no default case, so a compiler that warns about unhandled enumerators can point here
// when a buff name is added. The return after the switch covers values outside the listed ones.
FieldNames FurtherFields(AIBuffName name) {
    switch (name) {
        using enum AIBuffName;
        case DAMAGE:
        case MOVEMENT_SPEED: return {"value"};
        case POINT_REDUCE: return {"value", "actionId"};
        case RESET_POINT: return {"actionId"};
        case INCREASE_COOLDOWN: return {"actionId", "cooldown"};
    }
    return {};
}

// Tells whether a mob type that already has this action should not be offered it again. The first
// five names are single for everyone. The next four are single only for those who are not heroes,
// so a hero with one ATTACK may be given a second.
bool IsSingleUse(ActionName name, bool ofHero) {
    switch (name) {
        using enum ActionName;
        case VULNERABLE:
        case FURY:
        case RAGE:
        case BERSERK:
        case FORTIFY: return true;
        case ATTACK:
        case SEEK:
        case DASH:
        case MELEE_ATTACK_ON_AIR: return !ofHero;
        // For a hero, all other actions may repeat. For the rest, hero casts 1 to 8 are single;
        // the limit is written out here and does not follow heroCasts.
        default: return !ofHero && IsAmong(name, HeroCast, 8);
    }
}

}

FieldNames ActionConfig::GetListPropertyAvailable() const {
    FieldNames common{"enableAction",
                      "overrideTarget",
                      "actionLevel",
                      "flagEnable",
                      "id",
                      "score",
                      "basicPoint",
                      "originalStartupTime",
                      "originalLocalCooldown",
                      "globalCooldown",
                      "bypassCheckState",
                      "bypassSkillState"};
    // FORWARD, for example, gives the 12 common names followed by originalDuration, range and
    // changeDirectionOneTime, 15 in all.
    return common + FurtherFields(actionName);
}

FieldNames ActionTriggerConfig::GetListPropertyAvailable() const {
    // The level always leads: HP_LOST gives triggerLevel, pointDeduct, hpLost.
    return FieldNames{"triggerLevel"} + FurtherFields(type);
}

FieldNames ConditionConfig::GetListPropertyAvailable() const {
    FieldNames common{"enable", "resetPoint", "require"};
    // A REACT_TIME condition does not offer resetPoint, so its list is enable, require, reactTime.
    if (type == ConditionType::REACT_TIME) std::erase(common, "resetPoint");
    return common + FurtherFields(type);
}

FieldNames AIBuffConfig::GetListPropertyAvailable() const {
    FieldNames common{"excuteState", "buffType"};
    // Only a ONE_TIME buff shows a duration. With DAMAGE its list reads excuteState, buffType,
    // duration, value, effectPath; with any other buff type the duration drops out.
    if (buffType == AIBuffType::ONE_TIME) common.push_back("duration");
    return common + FurtherFields(buffName) + FieldNames{"effectPath"};
}

Ref<ActionConfig> AIEditorTools::AddAction(const std::string& mobType, ActionName actionName, AIFlag flag) {
    auto record = Make<ActionConfig>(mobType, actionName);
    // The flag is set before the record is handed to the other AddAction, so that overload already
    // sees it.
    record->flagEnable = flag;
    AddAction(record);
    return record;
}

// A record of another mob type is left alone, and the record must not be null. It is taken by
// value for a reason: if a caller passes an element of dic itself, a reference to it would change
// under std::erase while the remaining elements move up.
void AIEditorTools::RemoveAction(std::string_view mobType, Ref<ActionConfig> record) {
    if (record->mobType == mobType) std::erase(dic, record);
}

// Pairs follow the order of the records. An action that the mob type has twice is listed twice,
// each time with its own record's id.
std::vector<std::pair<ActionName, int>> AIEditorTools::GetListActionAndId(std::string_view mobType) const {
    std::vector<std::pair<ActionName, int>> all;
    for (const Ref<ActionConfig>& record : GetActionConfigs(mobType)) all.emplace_back(record->actionName, record->id);
    return all;
}

std::vector<std::string> AIEditorTools::GetListActionCanAdd(std::string_view mobType) const {
    // The text may stand anywhere in the mob type, but upper and lower case must match.
    bool ofHero = mobType.find("MAIN_CHARACTER") != mobType.npos;
    std::vector<std::string> offered;
    // Starts from every action there is and then strikes out the single-use ones already present.
    // Both steps go through ToText, so the texts match exactly. A second record of the same action
    // finds nothing left to erase, which does no harm.
    for (ActionName name : EnumMembers<ActionName>()) offered.push_back(ToText(name));
    for (const Ref<ActionConfig>& record : GetActionConfigs(mobType))
        if (IsSingleUse(record->actionName, ofHero)) std::erase(offered, ToText(record->actionName));
    return offered;
}

// The first class name given for an action stays. A later call with the same action and another
// name changes nothing.
void AIEditorTools::AddActionNameToClassConfig(ActionName type, const std::string& className) {
    if (!GetActionNameToClassConfig(type)) ActionNameToClassConfigs.push_back({type, className});
}

// Follows the same rule as for actions: a condition type that already has a class name keeps it.
void AIEditorTools::AddConditionTypeToClassConfig(ConditionType type, const std::string& className) {
    if (!GetConditionTypeToClassConfig(type)) ConditionTypeToClassConfigs.push_back({type, className});
}

}
