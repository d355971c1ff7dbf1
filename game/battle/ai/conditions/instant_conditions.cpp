/*
 * Answers questions about the battle's present state, mostly through small stateless tests.
 * InstantCondition picks the subject, hands it to its test in a Look and applies `reverse`; the
 * table at the end pairs each type with a subject, a test and the say that `reverse` has.
 * Questions that need more than one subject, a drawn size or a look at the fighter's companions
 * have classes of their own. Target, cooldowns and positions are read anew at each call, while the
 * drawn box size and the scaled rate are kept.
 */
#include "engine/scene/physics.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/ai/conditions/condition.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/cooldowns.h"
#include "game/battle/skills/fighter/equipped_skills.h"
#include "game/battle/terms/state_name.h"
#include "game/battle/world/entity_world.h"

// Conditions that look at the battle as it is now.

namespace battle {

namespace {

// What a test looks at: `subject` is the own fighter or the target, as the table below says.
struct Look {
    // These are references to what lives in the caller, so a Look must not outlast the one call of
    // its test.
    const AIBody& own;
    const AIBody& subject;
    const ConditionConfig& config;
};

// Enough for HAS_TARGET, because InstantCondition calls a test only when the subject is there.
bool IsThere(const Look&) { return true; }
bool IsOnAir(const Look& look) { return BattleUtils::IsOnAir(look.subject.Position().y); }
bool IsOnGround(const Look& look) { return !IsOnAir(look); }
bool IsRunning(const Look& look) { return look.subject.IsIn(StateName::RUN); }
bool IsInDash(const Look& look) { return look.subject.Movement().isDash; }
bool HasInput(const AIBody& fighter) { return fighter.entity->HasComponent<CharacterInputComponent>(); }
// The component is looked for first, so a fighter without one fails the test before its input is
// read.
bool IsInputAttack(const Look& look) { return HasInput(look.subject) && look.subject.Input().IsInputAttack(); }
bool IsRanger(const Look& look) { return look.subject.IsRanger(); }
bool IsBeingKnockDown(const Look& look) { return look.subject.Character().HasModifier(ModifierType::Knockdown); }
bool IsImmune(const Look& look) { return look.subject.Character().HasModifier(ModifierType::Immune); }
bool HasModifier(const Look& look) { return look.subject.Character().HasModifier(look.config.modifierType); }
bool CanCastSkill(const Look& look) { return look.subject.IsReady(look.config.skillId); }
// A skill counts as equipped when the fighter has a cooldown for it, whether or not that is
// running.
bool IsEquipSkill(const Look& look) { return bool(look.subject.CooldownOf(look.config.skillId)); }
bool IsHurt(const Look& look) { return look.subject.HealthShare() <= look.config.threshold; }

// Orders count from 1 up to and including the number of active skills. With none equipped the loop
// doesn't run and the answer is no.
bool HasSkillCanExecute(const Look& look) {
    const EquippedSkills& equipped = look.subject.Skills();
    for (int order = 1; order <= equipped.GetActiveCount(); ++order)
        if (look.subject.IsReady(equipped.GetActive(order).skillId)) return true;
    return false;
}

template <bool toward>
bool Runs(const Look& look) {
    const AIBody& runner = look.subject;
    // `toward` states which outcome of the comparison is wanted: Runs<true> needs the movement's
    // direction to equal the one toward the own fighter, Runs<false> needs it to differ.
    if (!HasInput(runner) || (runner.Movement().direction == runner.Toward(look.own)) != toward) return false;
    // The direction alone isn't enough, as it says nothing of whether the fighter is running: the
    // input must ask for it and the movement must be open to it.
    return runner.Input().IsInputRun() && IsAvailableInputMove(runner.entity);
}

// With a facing of 1 behind is -1, and `reverse` asks for 1 instead. This is no plain negation: a
// side that is neither of the two fails both ways.
bool IsInTheBack(const Look& look) {
    int behind = -IntValue(look.own.Facing());
    return look.own.SideOf(look.subject) == (look.config.reverse ? -behind : behind);
}

// An even height counts as higher: a head at 2 with an offset of 0.5 reaches a fighter standing at
// 2.5.
bool IsHeadHigher(const Look& look) {
    return (look.subject.Head().y + look.config.offsetY >= look.own.Position().y) != look.config.reverse;
}

bool IsNearWall(const Look& look) {
    const ConditionConfig& config = look.config;
    // A threshold of 0 stands for a reach of 1, and a negative one loses its sign.
    float reach = config.threshold == 0 ? 1 : std::abs(config.threshold);
    auto hits = [&](float side) {
        return bool(Physics::Raycast(look.subject.Position(), {side, 0}, reach, Mask(Layer::Gate, Layer::HardBlock)));
    };
    // With `checkLeftRight` only the side named by `isRightEdge` is probed; otherwise a wall on
    // either side will do.
    if (config.checkLeftRight) return hits(config.isRightEdge ? 1.0f : -1.0f);
    return hits(1) || hits(-1);
}

// The edges are those of the camera, not walls. The subject must be nearer to one than the
// threshold and no farther from it than the own fighter, so that he has the edge at his back. With
// the edge at 10 and a threshold of 3, a target at 8 is cornered by a fighter at 5, but not by one
// at 9.
bool IsCornered(const Look& look) {
    CameraBoundariesData boundaries = CameraComponent::OfBattle()->GetBoundaries();
    auto isAt = [&](float edge) {
        float distance = std::abs(edge - look.subject.Position().x);
        return distance < look.config.threshold && distance <= std::abs(edge - look.own.Position().x);
    };
    return isAt(boundaries.left.position) || isAt(boundaries.right.position);
}

enum class Of { Own, Target, Either };  // the last: as `isSelf` says
// Ignored suits both tests that read `reverse` themselves and those on which the setting has no
// effect.
enum class Reverse { Inverts, Ignored };

// Holds when its subject is there and passes the test.
class InstantCondition : public AbsCondition {
public:
    using Test = bool (*)(const Look&);
    InstantCondition(const Ref<AbsAction>& action, const Ref<ConditionConfig>& config, Of of, Test test,
                     Reverse reverse)
        : AbsCondition(action, config),
          isOfOwn(of == Of::Own || (of == Of::Either && config->isSelf)),
          test(test),
          inverts(reverse == Reverse::Inverts && config->reverse) {}

    bool IsMeetCondition() override {
        AIBody subject = isOfOwn ? own : absAction->Target();
        // A missing subject counts as a failed test, and the inversion comes after that. So a
        // reversed TARGET_RUNNING holds when there is no target at all, whereas with
        // Reverse::Ignored a missing target always means no.
        return (subject && test({own, subject, *config})) != inverts;
    }

private:
    bool isOfOwn;
    Test test;
    bool inverts;
};

// The size of its box is drawn when it is built, and in the exit list again with each run.
class TargetInRangeCondition : public AbsCondition {
public:
    TargetInRangeCondition(const Ref<AbsAction>& action, const Ref<ConditionConfig>& config)
        : AbsCondition(action, config) {
        // The awake list is never told of OnExecute, so without this draw its box would have no
        // size.
        RandomSize();
    }
    void OnExecute() override { RandomSize(); }
    bool IsMeetCondition() override {
        const AIBody target(absAction->GetCurrentTarget());
        if (!target) return false;
        auto facing = float(own.Facing());
        const Vector3 place = target.Position();
        // The box may reach behind the fighter, hence the second test. An offset of 1 and a width
        // of 4 cover -1 to 3 around a fighter at 0 with a facing of 1: a target at -0.5 is in the
        // box but not in front. One at the very same x isn't in front either.
        if (config->checkTargetInFrontOf) return IsInBox(place, facing) && facing * (place.x - own.Position().x) > 0;
        return IsInBox(place, facing) || IsInBox(place, -facing);
    }

private:
    // The offset gives the box's centre, mirrored by `facing`, and the edges belong to the box.
    bool IsInBox(const Vector3& place, float facing) const {
        const Vector3 from = own.Position();
        return std::abs(place.x - (from.x + facing * config->posOffset.x)) <= boxSize.x / 2 &&
               std::abs(place.y - (from.y + config->posOffset.y)) <= boxSize.y / 2;
    }
    void RandomSize() {
        boxSize.x = BattleUtils::RandomRange(config->hitBoxSizeMin.x, config->hitBoxSizeMax.x);
        boxSize.y = BattleUtils::RandomRange(config->hitBoxSizeMin.y, config->hitBoxSizeMax.y);
    }
    Vector2 boxSize;
};

// Also holds when there is no target. It draws a box of its own, so with a range of sizes it isn't
// the exact opposite of a TARGET_IN_RANGE with the same settings.
struct TargetNotInRangeCondition : TargetInRangeCondition {
    using TargetInRangeCondition::TargetInRangeCondition;
    bool IsMeetCondition() override { return !TargetInRangeCondition::IsMeetCondition(); }
};

// Looks through the whole target list and not just at the current target. Both ends of the range
// count, height doesn't, and an empty list fails.
struct HasAnyTargetInRangeXCondition : AbsCondition {
    using AbsCondition::AbsCondition;
    bool IsMeetCondition() override {
        for (const Ref<Entity>& target : absAction->GetTargetList()) {
            float distance = std::abs(AIBody(target).Position().x - own.Position().x);
            if (distance >= config->rangeX.x && distance <= config->rangeX.y) return true;
        }
        return false;
    }
};

// Fighters of one side don't strike the same target at once: no other's blow lands within `shortTime` of this one.
struct InTurnCondition : AbsCondition {
    using AbsCondition::AbsCondition;
    bool IsMeetCondition() override {
        const float blow = absAction->SecondsToBlow();
        const Ref<Entity> target = absAction->GetCurrentTarget();
        for (const Ref<Entity>& other : own.entity->entityWorld->groupManager->GetEntities(own.entity->Group())) {
            // The fighter is in its own group and must be passed over, or its own blow could hold
            // it back. Members without this kind of mind never stand in the way.
            const auto mind = other == own.entity ? nullptr : other->GetComponent<NewMonsterAIComponent>();
            if (mind && mind->StrikesNear(blow, config->shortTime) && mind->currentTarget == target) return false;
        }
        return true;
    }
    // Announced when the action wakes and not when the check succeeds, as a check may pass while
    // other conditions still keep the action waiting.
    void OnChangeToAwake() override { absAction->aiComponent->AnnounceBlow(*absAction); }
};

// The own skill, cast now, would be back before the target's.
struct CooldownSkillSmallerThanCondition : AbsCondition {
    using AbsCondition::AbsCondition;
    bool IsMeetCondition() override {
        auto mine = own.CooldownOf(config->selfSkillId);
        // Without the own skill there is nothing to compare and the answer is no; if only the
        // target's is missing, or the target himself, the answer is yes.
        if (!mine) return false;
        AIBody target = absAction->Target();
        auto theirs = target ? target.CooldownOf(config->skillId) : nullptr;
        if (!theirs) return true;
        // The own skill counts with its full duration, since the cast would start it, and the
        // target's with what is left. 6 against 8 holds, 6 against 6 doesn't. A charge in hand
        // makes either side 0, so a target with one can't be outwaited.
        float ownTime = AIBody::HasCharge(mine) ? 0 : mine->Duration();
        float theirTime = AIBody::HasCharge(theirs) ? 0 : theirs->Remaining();
        return ownTime < theirTime;
    }
};

// Without a running mode the rates stay as the settings give them.
float KeennessOfMinds() {
    const auto mode = RunningMode();
    return mode ? mode->KeennessOfMinds() : 1;
}

struct RateCondition : AbsCondition {
    using AbsCondition::AbsCondition;
    // Each call draws again, so a condition that is asked in many steps has as many chances to
    // hold.
    bool IsMeetCondition() override { return AITools::WholeChance(rate); }
    // Scaled once, when the condition is built: a rate of 40 with a keenness of 1.5 is drawn as 60
    // from then on.
    const float rate = config->rate * KeennessOfMinds();
};

// All these types share one class, so the name by which the settings find them has to be passed
// along.
ConditionClasses::Class Instant(ConditionType type, const char* name, Of of, InstantCondition::Test test,
                                Reverse reverse = Reverse::Inverts) {
    return ConditionClasses::Named<InstantCondition>(type, name, of, test, reverse);
}

using enum ConditionType;
// One test may serve several types with different rules: IsOnAir heeds `reverse` for the own
// fighter and ignores it for the target.
const ConditionClasses classes{
    Instant(ON_AIR, "OnAirCondition", Of::Own, IsOnAir),
    Instant(IN_DASH_STATE, "InDashStateCondition", Of::Own, IsInDash),
    Instant(NEAR_EDGE, "NearEdgeCondition", Of::Own, IsNearWall),
    Instant(HP_THRESHOLD, "HpThresholdCondition", Of::Own, IsHurt, Reverse::Ignored),
    Instant(EQUIP_SKILL, "EquipSkillCondition", Of::Own, IsEquipSkill),
    Instant(CAN_CAST_SKILL, "CanCastSkillCondition", Of::Own, CanCastSkill),
    Instant(HAS_SKILL_CAN_EXCUTE, "HasSkillCanExcuteCondition", Of::Own, HasSkillCanExecute),
    Instant(HAS_MODIFIER, "HasModifierCondition", Of::Either, HasModifier),

    Instant(HAS_TARGET, "HasTarget", Of::Target, IsThere, Reverse::Ignored),
    Instant(TARGET_ON_AIR, "TargetOnAirCondition", Of::Target, IsOnAir, Reverse::Ignored),
    Instant(TARGET_ON_GROUND, "TargetOnGroundCondition", Of::Target, IsOnGround, Reverse::Ignored),
    Instant(TARGET_NEAR_EDGE, "TargetNearEdgeCondition", Of::Target, IsCornered, Reverse::Ignored),
    Instant(TARGET_RUNNING, "TargetRunningCondition", Of::Target, IsRunning),
    Instant(TARGET_RUN_AWAY, "TargetRunAwayCondition", Of::Target, Runs<false>),
    Instant(TARGET_RUN_TOWARD, "TargetRuneTowardCondition", Of::Target, Runs<true>),
    Instant(TARGET_IS_INPUT_ATTACK, "TargetIsInputAttackCondition", Of::Target, IsInputAttack),
    Instant(TARGET_IS_RANGER, "TargetIsRangerCondition", Of::Target, IsRanger),
    Instant(TARGET_IS_IMMUNE, "TargetIsImmuneCondition", Of::Target, IsImmune),
    Instant(TARGET_BEING_KNOCKDOWN, "TargetBeingKnockDownCondition", Of::Target, IsBeingKnockDown),
    Instant(TARGET_EQUIP_SKILL, "TargetEquipSkillCondition", Of::Target, IsEquipSkill),
    Instant(TARGET_CAN_CAST_SKILL, "TargetCanCastSkillCondition", Of::Target, CanCastSkill),
    // These two read `reverse` themselves: without a target they never hold.
    Instant(OPPONENT_IN_THE_BACK, "OpponentInTheBackCondition", Of::Target, IsInTheBack, Reverse::Ignored),
    Instant(TARGET_HEAD_HIGHER_THAN, "TargetHeadHigherThanCondition", Of::Target, IsHeadHigher, Reverse::Ignored),

    ConditionClasses::Of<TargetInRangeCondition>(TARGET_IN_RANGE),
    ConditionClasses::Of<TargetNotInRangeCondition>(TARGET_NOT_INRANGE),
    ConditionClasses::Of<HasAnyTargetInRangeXCondition>(ANY_TARGET_IN_RANGEX),
    ConditionClasses::Of<InTurnCondition>(IN_TURN),
    ConditionClasses::Of<CooldownSkillSmallerThanCondition>(COOLDOWN_SKILL_IS_SMALLER_THAN),
    ConditionClasses::Of<RateCondition>(RATE),
};

}

}
