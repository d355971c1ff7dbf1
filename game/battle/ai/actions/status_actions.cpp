/*
 * Changes the state of the fighter or of his mind instead of moving him about: phases, stun,
 * immunity, a vulnerable pause and a free pair of buttons. A phase is a flag on the AI component,
 * and that flag both keeps the phase from starting again and allows it to end. The stun, immunity
 * and vulnerable actions keep their own clock, which the timed OnExecute moves and IsExit reads.
 * The table at the end registers them, with one FlagAction class serving five phases through
 * different traits.
 */
#include "game/battle/ai/action.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/modifiers/control_states.h"

// Actions that change the fighter's own state.

namespace battle {

namespace {

using Mind = const Ref<NewMonsterAIComponent>&;
using Config = const Ref<ActionConfig>&;

// Begins a phase.
class FlagAction : public AbsAction {
public:
    struct Traits {
        AIFlag flag;
        bool bypasses = true;  // it happens even while the fighter casts or is stunned
        bool requiresTarget = false;
        // When set, the base's exit conditions must hold as well as the flag; otherwise the phase
        // may end as soon as the flag is there.
        bool waitsForExitConditions = false;
        // When false, the base's OnExit is left out as the phase ends.
        bool tellsConditions = true;
    };
    FlagAction(Mind mind, Config config, Traits traits) : AbsAction(mind, config), traits(traits) {
        // Sets the two bypasses but doesn't clear them, so a phase with bypasses false keeps what
        // AbsAction gave it.
        if (traits.bypasses) bypassCheckState = bypassSkillState = true;
    }
    bool IsRequireTarget() const override { return traits.requiresTarget; }

private:
    bool HasBegun() const { return aiComponent->HasExecuteFlag(traits.flag); }
    // As long as the flag stays on the component, the phase can't begin a second time.
    bool IsEnable() const override { return !HasBegun(); }
    void OnExecute() override { aiComponent->AddFlag(traits.flag); }
    bool IsExit() const override { return (!traits.waitsForExitConditions || AbsAction::IsExit()) && HasBegun(); }
    void OnExit() override {
        if (traits.tellsConditions) AbsAction::OnExit();
    }
    Traits traits;
};

struct StunAction : AbsAction {
    using AbsAction::AbsAction;
    // One draw fills both fields: randomDuration goes to the modifier and time counts down here,
    // so the action lasts as long as the stun it gives.
    void OnChangeToAwake(bool) override { time = randomDuration = AITools::Pick(config->originalDuration); }
    void OnExecute() override {
        DefaultStunInfo info{.duration = randomDuration, .playVfx = config->playFx, .animTransitionTime = 0.3f};
        body.Character().AddModifier(Make<StunModifier>(info, body.entity));
    }
    void OnExecute(float deltaTime) override { time -= deltaTime; }
    bool IsExit() const override { return time <= 0; }
    void OnExit() override { time = 0; }
    float time = 0, randomDuration = 0;
};

// Keeps the mind busy for the longer of its durations.
struct ImmunityAction : AbsAction {
    using AbsAction::AbsAction;
    void OnExecute(float deltaTime) override { time += deltaTime; }
    // Reads the second entry, so originalDuration needs at least two. The clock counts up from 0
    // and is put back in OnExit, ready for the next run.
    bool IsExit() const override { return time >= config->originalDuration.at(1); }
    void OnExit() override { time = 0; }
    float time = 0;
};

struct InterruptAction : AbsAction {
    using AbsAction::AbsAction;
};

// Stands and stares, so that one who fights at close quarters can come up.
struct VulnerableAction : InterruptAction {
    using InterruptAction::InterruptAction;
    void MapValue() override {
        AbsAction::MapValue();
        vulnerableTime = config->originalDuration.at(1);
    }
    bool IsEnable() const override {
        AIBody target = Target();
        // Only a target with hero data who isn't a ranger will do, as a ranger has no need to come
        // up.
        if (!target || !target.HeroData() || target.IsRanger()) return false;
        // He must still be out of range when this begins; 0 switches the distance test off.
        return config->noTargetInRangeX == 0 || !body.IsWithinX(target, config->noTargetInRangeX);
    }
    bool AwakeCondition() override {
        if (!AbsAction::AwakeCondition()) return false;
        // The draw comes after the base conditions, so no chance is spent while those fail. A lost
        // draw resets the points before it refuses.
        if (AITools::RealChance(config->rate)) return true;
        ResetPoint();
        return false;
    }
    void OnChangeToAwake(bool) override { vulnerableTime = config->originalDuration.at(1); }
    void OnExecute() override { body.Face(body.Toward(Target())); }
    void OnExecute(float deltaTime) override { vulnerableTime -= deltaTime; }
    bool IsExit() const override {
        // Ends early when the target has come up. With noTargetInRangeX at 4, a target 3 away ends
        // the pause even with time left, provided the base's exit conditions hold.
        return AbsAction::IsExit() && (vulnerableTime <= 0 || body.IsWithinX(Target(), config->noTargetInRangeX));
    }
    // Left empty on purpose of the override: the base's OnExit doesn't run for this action.
    void OnExit() override {}
    float vulnerableTime = 0;
};

// Presses one button as it begins and another as it ends.
struct CustomAction : AbsAction {
    using AbsAction::AbsAction;
    void OnExecute() override {
        if (config->changeDirectionToTarget || config->changeDirectionMoveLeftTarget) Turn();
        body.Press(config->actionType);
    }
    void Turn() const {
        AIBody target = Target();
        if (!target) return;
        Direction toward = body.Toward(target);
        // changeDirectionToTarget wins when both options are set. When the two stand level, toward
        // is his own facing, so the other option turns him round.
        body.Face(config->changeDirectionToTarget ? toward : Opposite(toward));
    }
    void OnExit() override {
        AbsAction::OnExit();
        body.Press(config->actionTypeExit);
    }
};

ActionClasses::Class Phase(ActionName kind, const char* name, FlagAction::Traits traits) {
    // The name is handed over because all phases share one type and couldn't be told apart by it.
    return ActionClasses::Named<FlagAction>(kind, name, traits);
}

using enum ActionName;
const ActionClasses classes{
    Phase(NORMAL, "NormalAction", {.flag = AIFlag::NORMAL, .bypasses = false, .waitsForExitConditions = true}),
    Phase(RAGE, "RageAction", {.flag = AIFlag::RAGE, .requiresTarget = true, .waitsForExitConditions = true}),
    Phase(BERSERK, "BerserkAction", {.flag = AIFlag::BESERK, .waitsForExitConditions = true}),
    Phase(FURY, "FuryAction", {.flag = AIFlag::FURY}),
    Phase(FORTIFY, "FortifyAction", {.flag = AIFlag::FORTIFY, .tellsConditions = false}),
    ActionClasses::Of<StunAction>(STUN),
    ActionClasses::Of<ImmunityAction>(IMMUNITY),
    ActionClasses::Of<VulnerableAction>(VULNERABLE),
    ActionClasses::Of<CustomAction>(CUSTOM_ACTION),
};

}

}
