/*
 * Describes as records what a mind may do and whom it may pick as its target. ActionConfig is the
 * centre: it refers to the triggers that lower its point, the conditions that let it begin or end
 * and its buffs, and holds its target scores by value. AIEditorTools keeps the records of all mob
 * types in flat lists, and two tables lead from a kind of action or condition to the name of its
 * class. Lookups hand out the shared records themselves, so a change reaches whoever holds them;
 * Clone gives a separate record.
 */
#pragma once
#include "engine/scene/tween.h"
#include "game/battle/ai/ai_terms.h"
#include "game/battle/status/character_events.h"
#include "game/battle/terms/action_type.h"
#include "game/battle/terms/modifier_type.h"

// The records of which minds are made. They are written as temperaments (docs/fighters.md).
// A list of two numbers is a range from which a value is drawn. Times are seconds and rates percent.

namespace battle {

using FieldNames = std::vector<std::string>;

// How an editor labels a field.
struct ActionAttribute {
    // Label and unit are bare pointers, so they have to point to text that outlives the field, as
    // literals do. A label given alone has an empty unit, not a null one.
    const char* name;
    const char* additional = "";  // its unit
    const char* GetName() const { return name; }
    const char* GetAdditional() const { return additional; }
};

struct ActionPropertyName {
    // These are texts of their own, not the labels of the fields below: "Basic point" here and
    // "Basic Point" in ActionConfig differ in case, so an exact comparison fails.
    static constexpr const char* BASIC_POINT = "Basic point";
    static constexpr const char* DELAY_BEFORE_ACTION = "Delay Before Action";
    static constexpr const char* DEDUCT_POINT_OVER_TIME = "Deduct Point OverTime";
    static constexpr const char* COOLDOWN = "Cooldown";
    static constexpr const char* INTERRUPT_HP = "Interupt Hp";
};

// What lowers an action's point.
class ActionTriggerConfig : public Object {
    // All kinds of trigger share this record and `type` tells them apart, so a field that a kind
    // doesn't read simply keeps its default.
    RECORD(ActionTriggerConfig)
    FIELD(AITriggerLevel, triggerLevel, ActionAttribute{"Trigger Level"}) = AITriggerLevel::DEFAULT;
    // This and the next two have the same label, "Value"; only the unit shows an editor's user
    // which is per second, per hit or neither.
    FIELD(float, pointPerSeconds, ActionAttribute{"Value", "/s"}) = 0;
    FIELD(float, pointPerHit, ActionAttribute{"Value", "/hit"}) = 0;
    FIELD(float, pointDeduct, ActionAttribute{"Value"}) = 0;
    // Starts below 0, which no real distance is, so a range that was never set can be told from
    // one of 0. `range` and `rangeX` start at 0 and don't allow that.
    FIELD(float, atkRange, ActionAttribute{"Attack Range"}) = -1;
    FIELD(float, skillRange, ActionAttribute{"Skill Range"}) = -1;
    FIELD(float, range, ActionAttribute{"Range"}) = 0;
    FIELD(float, rangeX, ActionAttribute{"RangeX"}) = 0;
    FIELD(ActionName, actionName, ActionAttribute{"Action Name"}) = ActionName::CASTSKILL_1;
    // Has the same label as `actionName` but another type, so the two can't stand in for each
    // other.
    FIELD(EntityAction, entityAction, ActionAttribute{"Action Name"}) = EntityAction::CastSkill;
    // By their labels, this is a level to fall below and `hpLost` an amount that counts again each
    // time. With 30 in each, the first is met below 30 % of health, the second after every further
    // 30 % lost.
    FIELD(float, hpDrop, ActionAttribute{"Hp Threshold", "%(Excute when hp smaller than)"}) = 0;
    FIELD(float, hpLost, ActionAttribute{"Hp Lost", "%(Excute every time when lost x hp)"}) = 0;
    FIELD(int, actionId, ActionAttribute{"ACtion Id"}) = 0;
    FIELD(bool, ignoreY, ActionAttribute{"Ignore Y"}) = false;
    FIELD(float, rate, ActionAttribute{"Rate", "%"}) = 0;
    FIELD(ModifierType, modifier, ActionAttribute{"Modifier"}) = ModifierType::Attack;
    FIELD(int, attachTimesRequireInTime, ActionAttribute{"Trigger Require"}) = 1;
    FIELD(float, timeThreshold, ActionAttribute{"Time"}) = 1;
    FIELD(std::string, skillId, ActionAttribute{"SkillId"}) = "1_1_1001";
    FIELD(bool, resetCooldown, ActionAttribute{"Reset Cooldown"}) = false;
    FIELD(float, newCooldown, ActionAttribute{"New Cooldown"}) = 0;
    FIELD(Vector2, hitBoxSize, ActionAttribute{"Hit Box Size"});
    FIELD(int, entityGroupId, ActionAttribute{"Entity GroupId"}) = 1;
    FIELD(std::string, mobType);
    FIELD(ActionTriggerType, type) = {};

    // Clone makes a blank record and then fills it, so each record that has a Clone needs a
    // constructor that can be called without arguments.
    ActionTriggerConfig() = default;
    ActionTriggerConfig(std::string mobType, ActionTriggerType type) : mobType(std::move(mobType)), type(type) {}
    Ref<ActionTriggerConfig> Clone() const;
    FieldNames GetListPropertyAvailable() const;
};

// What lets an action begin, or ends it.
class ConditionConfig : public Object {
    RECORD(ConditionConfig)
    FIELD(bool, enable) = true;
    FIELD(bool, isRightEdge) = true;
    FIELD(bool, checkLeftRight) = false;  // only the side that isRightEdge names
    FIELD(float, pointPerSeconds) = 0;
    FIELD(Vector2, posOffset);  // of the box, for one who faces right
    FIELD(Vector2, hitBoxSizeMin);
    FIELD(Vector2, hitBoxSizeMax);
    FIELD(bool, checkTargetInFrontOf) = false;
    // Equal ends leave nothing to chance: {1, 1} is always one second, while {1, 3} gives a value
    // between the two.
    FIELD(std::vector<float>, originalDuration) = {1, 1};
    FIELD(bool, require) = true;  // of those that aren't required, one must hold
    FIELD(bool, reverse) = false;
    FIELD(bool, resetPoint) = false;  // when it refuses an action
    FIELD(float, shortTime) = 0;
    FIELD(std::string, skillId) = "1_1_1001";
    // Starts at 100 %, while the rate of a trigger starts at 0 %.
    FIELD(float, rate) = 100;
    FIELD(std::string, selfSkillId) = "1_1_1001";
    FIELD(float, threshold) = 1;  // a distance, or a share of health
    FIELD(Vector2, reactTime);
    FIELD(ModifierType, modifierType) = {};
    FIELD(Vector2, rangeX);
    FIELD(bool, drawGizmo) = false;
    FIELD(float, timeToDealDamageOfSkill) = 1;
    FIELD(bool, isSelf) = false;
    FIELD(int, groupId) = 0;
    FIELD(float, holdDuration) = 0.2f;
    FIELD(float, offsetY) = 0;
    // `{}` is the enum's zero value, so a record made without a kind still has one; set it before
    // the record is used.
    FIELD(ConditionType, type) = {};

    ConditionConfig() = default;
    // Unlike a trigger or a buff, a condition has no mob type. It belongs to whichever action
    // lists it, and several may share it.
    explicit ConditionConfig(ConditionType type) : type(type) {}
    Ref<ConditionConfig> Clone() const;
    FieldNames GetListPropertyAvailable() const;
};

// What an action does to its fighter's stats or to another action.
class AIBuffConfig : public Object {
    RECORD(AIBuffConfig)
    FIELD(float, value) = 0;     // percent
    // AbsAIBuff::IsPassive compares this with exactly 0, and only for a ONE_TIME buff: with 5 such
    // a buff isn't passive, whereas a PER_ACTION one is passive whatever stands here.
    FIELD(float, duration) = 0;  // of a ONE_TIME buff; 0: for life
    FIELD(ActionName, action) = {};
    FIELD(ActionStateExecuteBuff, excuteState) = ActionStateExecuteBuff::EXCUTE;
    FIELD(AIBuffType, buffType) = AIBuffType::PER_ACTION;
    FIELD(std::string, effectPath);
    FIELD(int, actionId) = 1;
    FIELD(float, cooldown) = 0;
    FIELD(AIBuffName, buffName) = {};
    FIELD(std::string, mobType);

    AIBuffConfig() = default;
    AIBuffConfig(std::string mobType, AIBuffName buffName) : buffName(buffName), mobType(std::move(mobType)) {}
    Ref<AIBuffConfig> Clone() const;
    FieldNames GetListPropertyAvailable() const;
};

// How much a mind cares for the members of a group or the bearer of a tag.
struct TargetScore {
    // A search goes through a group list by `group` and a tag list by `tag`, yet it looks up both
    // an entity's group and its tag in the list at hand. The field that an entry doesn't set is
    // therefore not blank: it still says ALLIANCE or PLAYER.
    RECORD(TargetScore)
    FIELD(EntityGroupType, group) = EntityGroupType::ALLIANCE;
    FIELD(EntityTagType, tag) = EntityTagType::PLAYER;
    // The values found for an entity's group and tag are added up, 2 and 3 to 5, and the highest
    // sum comes first. A value of 0 doesn't rule anyone out; it only ranks him lower than those
    // above it.
    FIELD(int, value) = 0;
    FIELD(float, applyScoreRange) = 100000;  // beyond it they are ignored; 0: never
};
using TargetScores = std::vector<TargetScore>;

struct ActionWarningEffect {
    RECORD(ActionWarningEffect)
    FIELD(float, delaySpawn) = 0;  // after the action has woken
    FIELD(float, lifeTime) = -1;   // below 0: until it exits
    FIELD(std::string, effectPath);
};

// The colour and the pulse of a fighter's rim light while an action runs.
struct AIMaterialColorEffect {
    RECORD(AIMaterialColorEffect)
    FIELD(Color, to) = {0, 0, 0, 0};
    // `to` can't show whether an effect is wanted, because its default is a colour like any other;
    // hence a switch.
    FIELD(bool, useEffect) = false;
};
struct AIMaterialFloatEffect {
    RECORD(AIMaterialFloatEffect)
    FIELD(float, to) = 0;
    FIELD(float, duration) = 0;
    // A straight line from 0 at time 0 to 1 at time 1, so 0.25 after a quarter of the way.
    FIELD(Curve, animationCurve) = Curve::Linear(0, 0, 1, 1);
    FIELD(bool, useEffect) = false;
};

// One curved flight. Each four points are a curve: its start, the handle of its end, that of its start, its end.
struct MovementInfo {
    RECORD(MovementInfo)
    FIELD(Vector2, distanceX) = {1, 1};  // the range of the factor for the points' x
    // {1, 1} leaves the points as they are. A factor of 2 would lift a point with a y of 0.5 to 1.
    FIELD(Vector2, distanceY) = {1, 1};
    FIELD(bool, enable) = true;
    FIELD(bool, overrideSpeed) = false;
    FIELD(float, speed) = 2;
    FIELD(bool, enableGraph) = false;
    // The length has to be a multiple of four: eight points are two curves. Mind that the handle
    // of the end comes before that of the start. The default is one curve from (0, 0) to (0, 0.7),
    // which leaves towards (1, 0.5) and arrives from (0.3, 0.5).
    FIELD(std::vector<Vector2>, controlPoint) = {{0, 0}, {0.3f, 0.5f}, {1, 0.5f}, {0, 0.7f}};
};

// One thing that a mind may decide to do. GetListPropertyAvailable tells which fields a kind reads.
class ActionConfig : public Object {
    RECORD(ActionConfig)
    FIELD(ActionName, actionName) = {};
    FIELD(std::string, mobType);
    FIELD(AIExecuteLevel, actionLevel, ActionAttribute{"Action Level"}) = AIExecuteLevel::DEFAULT;
    // The action is a candidate only while the mind's phase equals this, or in every phase if it
    // is ALL. Minds begin in NORMAL, so an action left at the default is available from the start.
    FIELD(AIFlag, flagEnable, ActionAttribute{"Flag Enable"}) = AIFlag::NORMAL;
    // Has to be unique within a mob type, since lookups by id stop at the first match. The default
    // 0 is an id like any other, so two records left at it collide.
    FIELD(int, id, ActionAttribute{"Id"}) = 0;
    // The constructor puts the default priority of the action's kind here instead of 0.
    FIELD(float, score, ActionAttribute{"Score"}) = 0;  // of several that are ready, the highest begins
    // The point from which the triggers count down. From 100, a trigger that takes 20 a second
    // needs 5 seconds to bring it to 0; from the default of 10000 the same trigger needs 500.
    FIELD(std::vector<float>, basicPoint, ActionAttribute{"Basic Point"}) = {10000, 10000};
    // The only range in this record that starts empty instead of with two numbers, so whoever
    // draws from it has to allow for a list without entries.
    FIELD(std::vector<float>, originalStartupTime, ActionAttribute{"Startup Time", "s"});
    FIELD(float, originalLocalCooldown, ActionAttribute{"Local Cooldown", "s"}) = 0;
    // The local cooldown is asked of the action itself, whereas the global one is a single clock
    // of the mind, shared by all its actions.
    FIELD(float, globalCooldown, ActionAttribute{"Global Cooldown", "s"}) = 0;
    FIELD(std::vector<float>, originalDuration, ActionAttribute{"Action Duration"}) = {1, 1};
    // About 115 days, which in a battle amounts to no limit.
    FIELD(float, totalTime, ActionAttribute{"Life Time", "/s"}) = 10000000;
    // Read when a mind is built: a record that is off gets no action at all, and switching it on
    // later doesn't change minds that already exist.
    FIELD(bool, enableAction, ActionAttribute{"Enable Action"}) = true;
    // Not the number by which an action is looked up; that is `id`.
    FIELD(float, actionId, ActionAttribute{"ActionId"}) = 1;
    FIELD(std::vector<float>, range, ActionAttribute{"Range"}) = {1, 1};
    FIELD(float, delayOverrideTarget, ActionAttribute{"Delay Get Target"}) = 0;
    FIELD(bool, checkisInFrontOf, ActionAttribute{"Check Is InFrontOf"}) = false;
    FIELD(ActionWarningEffect, warningEffect, ActionAttribute{"Warning Effect"});
    FIELD(bool, bypassCheckState, ActionAttribute{"Bypass Check Can Input"}) = false;
    FIELD(bool, playFx, ActionAttribute{"Play Fx"}) = false;
    FIELD(std::vector<MovementInfo>, movement, ActionAttribute{"Movement"});
    FIELD(AIMaterialColorEffect, materialColorEffect, ActionAttribute{"MaterialFloat"});
    FIELD(AIMaterialFloatEffect, materialFloatEffect, ActionAttribute{"MaterialColor"});
    FIELD(bool, overrideTarget, ActionAttribute{"Override Target"}) = false;  // it chooses by `group` and `tag`
    FIELD(bool, changeFaceDirection, ActionAttribute{"Change Face"}) = true;
    FIELD(float, interval, ActionAttribute{"Interval", "s"}) = 0;
    FIELD(float, amplitude, ActionAttribute{"Amplitude", "m"}) = 0;
    FIELD(float, verticalSpeed, ActionAttribute{"VerticalSpeed", "m/s"}) = 0;
    FIELD(std::vector<float>, offsetWithHead, ActionAttribute{"OffsetWithHead", "m"}) = {0, 0};
    FIELD(std::vector<float>, backwardY, ActionAttribute{"BackwardY"}) = {1, 1};
    FIELD(std::vector<float>, rangeX, ActionAttribute{"Range X"}) = {1, 1};
    FIELD(bool, reverse, ActionAttribute{"Reverse"}) = false;
    FIELD(float, noTargetInRangeX, ActionAttribute{"No Target In RangeX"}) = 0;
    FIELD(float, hasTargetInRangeX, ActionAttribute{"Has Target In RangeX"}) = 0;
    FIELD(float, hasTargetInRangeY, ActionAttribute{"Has Target In RangeY"}) = 1.5f;
    // A number, unlike the `skillId` of triggers and conditions, which is text in the form
    // "1_1_1001". The field for text here is `skillIdText`.
    FIELD(int, skillId, ActionAttribute{"Skill Id"}) = 0;
    FIELD(bool, changeDirectionOneTime, ActionAttribute{"Change Direction One Time"}) = false;
    FIELD(float, cooldownAllSkill, ActionAttribute{"Cooldown All Skill After Excute", "s"}) = 0;
    FIELD(float, rate, ActionAttribute{"Rate", "%"}) = 100;
    FIELD(Vector2, posOffset, ActionAttribute{"PosOffset"});
    FIELD(Vector2, hitBoxSize, ActionAttribute{"Hitbox Size", "%"});
    FIELD(bool, disableApproachTarget, ActionAttribute{"Disable Approach Target"}) = false;
    FIELD(bool, enableJump, ActionAttribute{"Enable Jump"}) = false;
    FIELD(bool, changeDirectionToTarget, ActionAttribute{"Change Direction To Target"}) = false;
    FIELD(bool, approachTarget, ActionAttribute{"Approach Target"}) = false;
    FIELD(float, distanceToEdgeChangeDirection, ActionAttribute{"DistanceToEdgeChangeDirection"}) = 4;
    FIELD(std::string, skillIdText, ActionAttribute{"Skill Id Text"});
    FIELD(ActionType, actionType, ActionAttribute{"Action Type"}) = ActionType::NONE;
    FIELD(ActionType, actionTypeExit, ActionAttribute{"Action On Exit"}) = ActionType::NONE;
    FIELD(bool, bypassSkillState, ActionAttribute{"Bypass Skill State"}) = false;
    FIELD(bool, changeDirectionMoveLeftTarget, ActionAttribute{"Change Direction Left Target"}) = false;
    FIELD(float, rateApproach, ActionAttribute{"Rate Approach", "%"}) = 0;
    FIELD(bool, moveRight, ActionAttribute{"Move Right"}) = true;
    FIELD(bool, turnRight, ActionAttribute{"Turn Right"}) = true;
    FIELD(bool, turnBack, ActionAttribute{"Turn Back"}) = false;
    FIELD(std::vector<Ref<AIBuffConfig>>, buff);
    FIELD(std::vector<Ref<ActionTriggerConfig>>, trigger);
    // Neither this nor `tag` starts empty, because the constructor puts an entry in each. Whoever
    // wants only his own entries has to clear them first.
    FIELD(std::vector<TargetScore>, group);
    FIELD(std::vector<TargetScore>, tag);
    FIELD(std::vector<Ref<ConditionConfig>>, awakeConditions);
    FIELD(std::vector<Ref<ConditionConfig>>, exitConditionConfigs);

    // Goes through the other constructor, so that a blank record gets its priority and target
    // entries as well.
    ActionConfig() : ActionConfig("", {}) {}
    ActionConfig(std::string mobType, ActionName name);
    void InitDefaultScore();
    Ref<ActionConfig> Clone() const;  // shares its buffs, triggers and conditions
    FieldNames GetListPropertyAvailable() const;

    void AddBuff(const Ref<AIBuffConfig>& record) { buff.push_back(record); }
    // Takes its record by value, as the other Remove methods here do: a caller may pass an element
    // of the list itself, and a reference to it would change while std::erase moves the elements
    // up.
    void RemoveBuff(Ref<AIBuffConfig> record) { std::erase(buff, record); }
    void AddTrigger(const Ref<ActionTriggerConfig>& record) { trigger.push_back(record); }
    void RemoveTrigger(Ref<ActionTriggerConfig> record) { std::erase(trigger, record); }
    void AddAwakeCondition(const Ref<ConditionConfig>& record) { awakeConditions.push_back(record); }
    void RemoveAwakeCondition(Ref<ConditionConfig> record) { std::erase(awakeConditions, record); }
    void AddExitCondition(const Ref<ConditionConfig>& record) { exitConditionConfigs.push_back(record); }
    void RemoveExitCondition(Ref<ConditionConfig> record) { std::erase(exitConditionConfigs, record); }
};
using ActionConfigs = std::vector<Ref<ActionConfig>>;

struct AIStateEffect {
    RECORD(AIStateEffect)
    FIELD(AIFlag, flag) = AIFlag::NORMAL;
    FIELD(std::string, effectPath);
};

// Whom a mind sees, and how soon it wakes.
class NewAIAdvanceConfig : public Object {
    RECORD(NewAIAdvanceConfig)
    FIELD(std::string, mobType);
    // Limits only the choice of a single target. The lists from GetTargetList may also contain
    // entities beyond it.
    FIELD(float, viewRange) = 0;
    FIELD(std::vector<TargetScore>, group);
    FIELD(std::vector<TargetScore>, tag);
    FIELD(std::vector<AIStateEffect>, stateEffects);
    // x is the least and y the greatest delay. Each mind draws its own, so fighters of one type
    // with a real range needn't all wake at the same moment.
    FIELD(Vector2, delayEnable);

    explicit NewAIAdvanceConfig(std::string mobType = "") : mobType(std::move(mobType)) { InitDefaultScore(); }
    void InitDefaultScore();  // the hero, wherever he is
    void AddStateEffect(AIFlag flag);
    // Returns a copy, so changing it leaves the settings as they were.
    AIStateEffect GetStateEffect(AIFlag flag) const;
    Ref<NewAIAdvanceConfig> Clone() const;
};

// Kept one per mob type by GetDelayEnableConfig, which adds the record when it is first asked for.
class NewAIDelayEnableConfig : public Object {
    RECORD(NewAIDelayEnableConfig)
    FIELD(std::string, mobType);
    FIELD(float, step) = 1;

    explicit NewAIDelayEnableConfig(std::string mobType = "") : mobType(std::move(mobType)) {}
    Ref<NewAIDelayEnableConfig> Clone() const;
};

struct ActionNameToClassConfig {
    RECORD(ActionNameToClassConfig)
    FIELD(ActionName, type) = {};
    // Written without the namespace, because AIClasses::Of cuts the type's name after its last
    // colon: battle::SeekAction is entered as SeekAction. AIClasses::Find raises for a name that
    // isn't registered.
    FIELD(std::string, className) = "";
};
struct ConditionTypeToClassConfig {
    RECORD(ConditionTypeToClassConfig)
    FIELD(ConditionType, type) = {};
    FIELD(std::string, className) = "";
};

// All minds, by their mob type.
class AIEditorTools : public Object {
    RECORD(AIEditorTools)
    FIELD(float, leaderHpLossThreshold) = 20;  // down to listMob: for editors alone
    FIELD(float, leaderKnockbackTime) = 0.2f;
    FIELD(float, pvpMeleeHpLostThreshold) = 20;
    FIELD(float, pvpMeleeKnockBackTime) = 0.2f;
    FIELD(float, pvpRangeHpLostThreshold) = 20;
    FIELD(float, pvpRangeKnockbackTime) = 0.2f;
    FIELD(bool, overrideMonsterSpawn) = false;
    FIELD(int, maxSpawn) = 1;
    FIELD(int, hp) = 100;
    FIELD(int, def) = 0;
    FIELD(std::vector<std::string>, listMob);
    // The actions of all mob types in one list, told apart by their `mobType`. Their order
    // matters: when two actions of a mob have the same class, the earlier is the one that
    // SetupInterrupt finds.
    FIELD(std::vector<Ref<ActionConfig>>, dic);
    FIELD(std::vector<Ref<NewAIDelayEnableConfig>>, delayEnable);
    FIELD(std::vector<Ref<NewAIAdvanceConfig>>, AdvanceConfigs);
    FIELD(std::vector<ActionNameToClassConfig>, ActionNameToClassConfigs);
    FIELD(std::vector<ConditionTypeToClassConfig>, ConditionTypeToClassConfigs);

    // The shipped ones. A kind for which they name no class gets the one that is registered for it.
    static const Ref<AIEditorTools>& Get();

    // The list is new but its records are the shared ones; Clone a record before changing it for
    // one fighter alone.
    ActionConfigs GetActionConfigs(std::string_view mobType) const;
    Ref<ActionConfig> GetActionConfigById(std::string_view mobType, int actionId) const;
    Ref<NewAIDelayEnableConfig> GetDelayEnableConfig(std::string_view mobType);     // adds a default one
    // Not const for that reason: merely asking about an unknown mob type alters the settings,
    // which Get() shares with everyone.
    Ref<NewAIAdvanceConfig> GetAdvanceConfig(std::string_view mobType);             // adds a default one
    // Points into the table, so it mustn't be kept while rows are added: the vector may move its
    // rows and leave the pointer dangling.
    ActionNameToClassConfig* GetActionNameToClassConfig(ActionName type);           // may be none
    ConditionTypeToClassConfig* GetConditionTypeToClassConfig(ConditionType type);  // may be none

    // Editing.
    Ref<ActionConfig> AddAction(const std::string& mobType, ActionName actionName, AIFlag flag);
    void AddAction(const Ref<ActionConfig>& record) { dic.push_back(record); }
    void RemoveAction(std::string_view mobType, Ref<ActionConfig> record);
    std::vector<std::pair<ActionName, int>> GetListActionAndId(std::string_view mobType) const;
    std::vector<std::string> GetListActionCanAdd(std::string_view mobType) const;
    void AddOverrideMonster(const std::string& name) { listMob.push_back(name); }
    // By value as well, since the name may come straight out of `listMob`.
    void RemoveMonster(std::string name) { std::erase(listMob, name); }
    void AddActionNameToClassConfig(ActionName type, const std::string& className = "");  // unless it has a row
    void AddConditionTypeToClassConfig(ConditionType type, const std::string& className = "");
};

}
