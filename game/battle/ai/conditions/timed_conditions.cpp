/*
 * Holds the conditions that need a memory: countdowns, and flags set by casts, hits and changes of
 * form. Events may arrive at any moment and only change the fields; IsMeetCondition then reads
 * them without changing anything. Countdowns move in the step of the list that a condition is
 * meant for, so in the other list their time would stand still. What clears a flag differs by
 * class: the awakening, the action's exit, a timer or an opposite event.
 */
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "game/battle/ai/ai_log.h"
#include "game/battle/ai/conditions/condition.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/world/entity_world.h"
#include "game/config/stat_builders.h"

// Conditions that count time or remember what has happened. Each counts in one of the two lists only.

namespace battle {

namespace {

// For the exit list.
struct DurationCondition : AbsCondition {
    using AbsCondition::AbsCondition;
    // Drawn at the awakening but spent only while the action executes, so waiting in between costs
    // nothing. The range's end is never drawn: 1 to 2 gives 1.0, 1.1 and so on up to 1.9.
    void OnChangeToAwake() override { randomDuration = AITools::Pick(config->originalDuration); }
    void OnExecuteAction(float deltaTime) override { randomDuration -= deltaTime; }
    bool IsMeetCondition() override { return randomDuration <= 0; }
    float randomDuration = 0;
};

// For the awake list: the action hesitates after its point has come down.
struct ReactTimeCondition : AbsCondition {
    using AbsCondition::AbsCondition;
    void OnExecuteOutOfAction(float deltaTime) override {
        if (absAction->point > 0) {
            // Just some value above 0 that keeps the condition from holding; it is never counted
            // down, because clearing `set` forces a new draw first.
            time = 1;
            set = false;
            return;
        }
        // One draw for each time the point comes down. Drawing in every step would keep replacing
        // the time that is being counted. The step of the draw already counts: 0.25 with steps of
        // 0.1 holds in the third.
        if (!set) time = BattleUtils::RandomRange(config->reactTime.x, config->reactTime.y);
        set = true;
        time -= deltaTime;
    }
    bool IsMeetCondition() override { return time <= 0; }
    float time = 0;
    bool set = false;
};

// Holds while its flag is set.
struct FlagCondition : AbsCondition {
    using AbsCondition::AbsCondition;
    bool IsMeetCondition() override { return flag; }
    bool flag = false;
};

// For the exit list: the action ends when its triggers stop lowering its point.
struct PointUnChangeCondition : FlagCondition {
    using FlagCondition::FlagCondition;
    void OnChangeToAwake() override {
        flag = false;
        previousPoint = absAction->point;
        // A short grace, so that the action isn't ended before its triggers have had time to lower
        // the point.
        delay = 0.04f;
        GameAILog::AILog("Awake");
    }
    void OnExecute() override { GameAILog::AILog("Excute"); }
    void OnExecuteAction(float deltaTime) override {
        delay -= deltaTime;
        // Checked here as well to spare the formatting in every step when the log is off.
        if (GameAILog::Tools().AI_enableLog)
            GameAILog::AILog(Format("{0} {1} {2}", delay, absAction->point, previousPoint));
        // Must come before `previousPoint` is renewed, or the two would always be equal. Once the
        // delay is over, points of 5, 4, 4 set the flag at the second 4. It then stays set until
        // the exit or the next awakening, even if the point moves again.
        if (delay <= 0 && absAction->point == previousPoint) flag = true;
        previousPoint = absAction->point;
    }
    void OnExitAction() override { flag = false; }
    float previousPoint = 0, delay = 0;
};

// ---- Own casts

struct OwnCastCondition : FlagCondition {
    // Hears every cast in the battle and passes on only those of the own fighter, so subclasses
    // needn't check the caster.
    OwnCastCondition(const Ref<AbsAction>& action, const Ref<ConditionConfig>& config) : FlagCondition(action, config) {
        DungeonService::Observer()->ListenOnCastSkill({this, &OwnCastCondition::OnCastSkill});
    }
    void OnCastSkill(int casterId, const std::string& skillId) {
        if (absAction->IsSelf(casterId)) OnOwnCast(skillId);
    }
    virtual void OnOwnCast(const std::string& skillId) = 0;
};

struct CastSkillSuccessCondition : OwnCastCondition {
    using OwnCastCondition::OwnCastCondition;
    // Adds to the flag and doesn't overwrite it: a later cast of another skill leaves it set until
    // the action exits.
    void OnOwnCast(const std::string& skillId) override { flag |= skillId == config->selfSkillId; }
    void OnExitAction() override { flag = false; }
};

// For the awake list.
struct UseSkillInAShortTimeCondition : OwnCastCondition {
    using OwnCastCondition::OwnCastCondition;
    void OnOwnCast(const std::string& skillId) override {
        Guard(LogLevel::Error, [&] {
            if (!AITools::IsActiveSkill(skillId)) return;
            flag = true;
            // A new timer replaces the running one, so the time counts from the latest cast. With
            // a `shortTime` of 2, casts at 0 and 1.5 keep the flag until 3.5.
            timerAction = TimerAction(config->shortTime, [this] { flag = false; });
        });
    }
    void OnExecuteOutOfAction(float deltaTime) override { timerAction.Update(deltaTime); }
    bool IsMeetCondition() override { return Reversible(flag); }
    TimerAction timerAction;
};

// For the awake list: the target was hurt by some skill soon after the own one was cast.
struct TargetHitBySkillCondition : OwnCastCondition {
    TargetHitBySkillCondition(const Ref<AbsAction>& action, const Ref<ConditionConfig>& config)
        : OwnCastCondition(action, config) {
        DamageCalculationSystem::ListenOnBeDealDamage({this, &TargetHitBySkillCondition::BeDealDamage});
    }
    void OnOwnCast(const std::string& skillId) override {
        // The own skill opens the window, and the next cast of any other closes it at once.
        t = skillId == config->selfSkillId ? config->timeToDealDamageOfSkill : 0;
    }
    void BeDealDamage(int entityId, int, float, DamageSource source) {
        // The damage must come from a skill while the window is open, but which skill it was isn't
        // asked. The flag outlives the window and falls only at the next awakening.
        if (absAction->IsTarget(entityId, true) && source == DamageSource::Skill && t > 0) flag = true;
    }
    void OnChangeToAwake() override { flag = false; }
    void OnExecuteOutOfAction(float deltaTime) override { t -= deltaTime; }
    float t = 0;
};

// ---- Hits

// For the awake list.
struct BeHitByGroupIdCondition : FlagCondition {
    BeHitByGroupIdCondition(const Ref<AbsAction>& action, const Ref<ConditionConfig>& config)
        : FlagCondition(action, config) {
        DamageCalculationSystem::ListenOnBeDealDamage({this, &BeHitByGroupIdCondition::BeDealDamage});
    }
    void BeDealDamage(int entityId, int casterId, float damage, DamageSource) {
        // Hits that take nothing off don't count.
        if (damage <= 0 || !absAction->IsSelf(entityId)) return;
        const Ref<Entity> caster = own.entity->entityWorld->GetEntity(casterId);  // a shot may outlive him
        const auto data = caster ? AIBody(caster).HeroData() : nullptr;
        if (!data || data->groupId != config->groupId) return;
        flag = true;
        // Another hit starts the hold afresh and doesn't add to it.
        time = config->holdDuration;
    }
    void OnExecuteOutOfAction(float deltaTime) override {
        time -= deltaTime;
        if (time <= 0) flag = false;
    }
    float time = 0;
};

// ---- The arcane form

struct FormCondition : FlagCondition {
    // Learns of changes only: the flag starts out false whatever form a hero is in when the
    // condition is built. Both signals lead to OnForm, so that one rule covers both ways.
    FormCondition(const Ref<AbsAction>& action, const Ref<ConditionConfig>& config) : FlagCondition(action, config) {
        auto signals = DungeonService::Signals();
        signals->Get<ChangeToArcaneFormSignal>()->Add(this,
                                                      [this](const Ref<Entity>& hero) { OnForm(hero->Id, true); });
        signals->Get<BackToNormalFormSignal>()->Add(this, [this](const Ref<Entity>& hero) { OnForm(hero->Id, false); });
    }
    virtual void OnForm(int entityId, bool isArcane) = 0;
};

struct OnChangeToArcaneFormCondition : FormCondition {
    using FormCondition::FormCondition;
    void OnForm(int entityId, bool isArcane) override {
        if (absAction->IsSelf(entityId)) flag = isArcane;
    }
};

// Not the same as the negation of the condition above: before the first change neither of them
// holds.
struct OnBackToNormalFormCondition : FormCondition {
    using FormCondition::FormCondition;
    void OnForm(int entityId, bool isArcane) override {
        if (absAction->IsSelf(entityId)) flag = !isArcane;
    }
};

struct TargetInArcaneFormCondition : FormCondition {
    using FormCondition::FormCondition;
    void OnForm(int entityId, bool isArcane) override {
        // Whether the hero is the target is asked when the signal comes, not when the condition is
        // read.
        if (absAction->IsTarget(entityId)) flag = isArcane;
    }
    bool IsMeetCondition() override { return Reversible(flag); }
};

using enum ConditionType;
const ConditionClasses classes{
    ConditionClasses::Of<DurationCondition>(DURATION),
    ConditionClasses::Of<ReactTimeCondition>(REACT_TIME),
    ConditionClasses::Of<PointUnChangeCondition>(POINT_UNCHANGE),
    ConditionClasses::Of<CastSkillSuccessCondition>(CAST_SKILL_SUCCESS),
    ConditionClasses::Of<UseSkillInAShortTimeCondition>(USED_SKILL_IN_A_SHORT_TIME),
    ConditionClasses::Of<TargetHitBySkillCondition>(TARGET_HIT_BY_SKILL),
    ConditionClasses::Of<BeHitByGroupIdCondition>(BEHIT_BY_GROUP_ID),
    ConditionClasses::Of<OnChangeToArcaneFormCondition>(ON_CHANGE_TO_ARCANE_FORM),
    ConditionClasses::Of<OnBackToNormalFormCondition>(ON_BACK_FROM_ARCANE_FORM),
    ConditionClasses::Of<TargetInArcaneFormCondition>(TARGET_IN_ARCANE_FORM),
};

}

}
