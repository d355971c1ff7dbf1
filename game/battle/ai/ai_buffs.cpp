/*
 * Gives a monster's mind its buffs and runs them until they end. Create picks a class by the
 * configured name; Enter applies it, shows its effect and adds it to the AIBuffComponent of the
 * entity. The component then asks each buff in Update whether it is over, and either exits it or
 * lets it run on. Stat buffs keep a modifier on the character for as long as they last, while
 * action buffs change one action as they enter and take nothing back.
 */
#include "game/battle/ai/ai_buffs.h"
#include "engine/core/lists.h"
#include "game/battle/ai/action.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/ai/ai_log.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/walks.h"
#include "game/battle/skills/modifiers/stat_modifiers.h"
#include "game/battle/skills/modifiers/status_icons.h"

namespace battle {

namespace {

// A modifier that lasts until its buff ends it.
template <class Modifier>
class HeldByBuff : public Modifier {
public:
    using Modifier::Modifier;
    void ForceExit() { isFinish = true; }

private:
    // Replaces the modifier's own test of its end, so its duration doesn't finish it; only
    // ForceExit does.
    bool IsModifierFinish() const override { return isFinish; }
    bool isFinish = false;
};
using AIDamageModifier = HeldByBuff<AttackModifier>;
using AIMovementSpeedModifier = HeldByBuff<MovementSpeedModifier>;

template <class Modifier, bool shouldPlayVfx>
class StatBuff : public AbsAIBuff {
public:
    using AbsAIBuff::AbsAIBuff;

private:
    float Duration() const { return IsPassive() ? 99999 : config->duration; }

    void OnEnter() override {
        // Clears what an earlier entry left, so entering twice replaces the modifier and doesn't
        // stack a second one.
        OnExit();
        // The configured value is a percentage: 200 is handed on as 2.
        const typename Modifier::Info info{{Duration()}, config->value / 100, shouldPlayVfx};
        modifier = Make<Modifier>(info, self.entity);
        if (auto icons = Icons()) icons->AddPassive(modifier);
        self.Character().AddModifier(modifier);
    }

    void OnExit() override {
        if (!modifier) return;
        if (auto icons = Icons()) icons->ForceRemoveModifier(modifier);
        modifier->ForceExit();
        // Forgetting the modifier makes a second OnExit do nothing and keeps Return from bringing
        // it back.
        modifier = nullptr;
    }

    void Return() override {
        // The buff still holds its modifier but the character no longer has one of that type, so
        // something else took it off. OnEnter then builds a new one.
        if (modifier && !self.Character().HasModifier(modifier->Type())) OnEnter();
    }

    Ref<ModifierCacheComponent> Icons() const { return self.entity->template GetComponent<ModifierCacheComponent>(); }
    Ref<Modifier> modifier;
};

struct AIDamageBuff : StatBuff<AIDamageModifier, true> {
    using StatBuff::StatBuff;
};
struct AIMovementSpeedBuff : StatBuff<AIMovementSpeedModifier, false> {
    using StatBuff::StatBuff;
};

struct ActionBuff : AbsAIBuff {
    using AbsAIBuff::AbsAIBuff;
    virtual void Change(AbsAction& action) const = 0;
    void OnEnter() override {
        // An actionId that the mind doesn't have is passed over without effect.
        if (auto action = aiComponent->GetAction(config->actionId)) Change(*action);
    }
};

struct AIPointReduceBuff : ActionBuff {
    using ActionBuff::ActionBuff;
    // The share is taken of randomBasicPoint, not of the points left, so a value of 100 takes off
    // the whole basic amount however often points were reduced before.
    void Change(AbsAction& action) const override { action.ReducePoint(config->value / 100 * action.randomBasicPoint); }
};
struct AIResetPointBuff : ActionBuff {
    using ActionBuff::ActionBuff;
    void Change(AbsAction& action) const override { action.ResetPoint(); }
};
struct AIIncreaseLocalCooldownBuff : ActionBuff {
    using ActionBuff::ActionBuff;
    void Change(AbsAction& action) const override { action.IncreaseLocalCooldown(config->cooldown); }
};

}

Ref<AbsAIBuff> AbsAIBuff::Create(const Ref<NewMonsterAIComponent>& aiComponent, const Ref<AIBuffConfig>& config) {
    switch (config->buffName) {
        case AIBuffName::DAMAGE: return Make<AIDamageBuff>(aiComponent, config);
        case AIBuffName::POINT_REDUCE: return Make<AIPointReduceBuff>(aiComponent, config);
        case AIBuffName::MOVEMENT_SPEED: return Make<AIMovementSpeedBuff>(aiComponent, config);
        case AIBuffName::RESET_POINT: return Make<AIResetPointBuff>(aiComponent, config);
        case AIBuffName::INCREASE_COOLDOWN: return Make<AIIncreaseLocalCooldownBuff>(aiComponent, config);
    }
    // A name outside the list gives an empty Ref, which the caller has to check.
    return {};
}

AbsAIBuff::AbsAIBuff(const Ref<NewMonsterAIComponent>& aiComponent, const Ref<AIBuffConfig>& config)
    : aiComponent(aiComponent), config(config), self(aiComponent->self), effect(config->effectPath) {}

std::string AbsAIBuff::GetName() const {
    std::string name = TypeName(typeid(*this));
    // Keeps what follows the last colon of the type name. Without a colon, rfind gives npos, and
    // adding 1 wraps to 0, so the whole name stays.
    return std::string(AbsAction::classSpace) + name.substr(name.rfind(':') + 1);
}

void AbsAIBuff::Enter() {
    // The clock and the exit mark are put back before OnEnter, so a buff that is entered again
    // runs its full time.
    time = 0;
    hasExecuted = true;
    isExitByAction = false;
    OnEnter();
    effect.Spawn();
    effect.MoveTo(self);
    self.entity->GetComponent<AIBuffComponent>()->AddBuff(this);
    Log("Enter buff: ");
}

void AbsAIBuff::Update(float deltaTime) {
    // Only one-time buffs age; the others wait for their action or stay on.
    if (GetBuffType() == AIBuffType::ONE_TIME && config->duration >= 0) time += deltaTime;
    effect.MoveTo(self);
}

bool AbsAIBuff::IsExit() const {
    // A duration of 0 or less means no end by time, so such a buff stays until it is removed. With
    // 5 it ends in the first check that finds time at 5 or more.
    if (GetBuffType() == AIBuffType::ONE_TIME) return config->duration > 0 && time >= config->duration;
    return GetBuffType() == AIBuffType::PER_ACTION && isExitByAction;
}

void AbsAIBuff::Exit() {
    effect.Destroy();
    OnExit();
    Log("Exit buff: ");
}

void AbsAIBuff::Log(const char* opening) const {
    if (GameAILog::Tools().AI_logBuffDuration) GameAILog::LogAIBuffDuration(opening + GetName());
}

// ---- The running ones

void AIBuffComponent::AddBuff(const Ref<AbsAIBuff>& buff) { AddOnce(buffs, buff); }

// The copy matters: the argument may refer to an element of buffs itself, which the erasing moves
// about while it still compares against it.
void AIBuffComponent::RemoveBuff(const Ref<AbsAIBuff>& buff) { std::erase(buffs, Ref(buff)); }

void AIBuffComponent::Update(float deltaTime) {
    // Exit and Update run inside the erasing, so they must not add to or remove from buffs. The
    // check comes before the ageing, so a buff that reaches its duration in this step ends in the
    // next one.
    std::erase_if(buffs, [&](const Ref<AbsAIBuff>& buff) {
        bool ends = buff->IsExit();
        if (ends) buff->Exit();
        else buff->Update(deltaTime);
        return ends;
    });
    // Comes after the erasing, so only buffs that are still running may restore their modifiers.
    NewestFirst(buffs, [](const Ref<AbsAIBuff>& buff) { buff->Return(); });
}

void AIBuffComponent::EndThoseOfExitedActions() {
    std::erase_if(buffs, [](const Ref<AbsAIBuff>& buff) {
        // Doesn't wait for the next Update, so a buff tied to an action goes as soon as this is
        // called after the action's exit.
        bool ends = buff->GetBuffType() == AIBuffType::PER_ACTION && buff->IsExit();
        if (ends) buff->Exit();
        return ends;
    });
}

void AIBuffComponent::ClearAllBuff() {
    // Clearing the list alone would leave modifiers and effects behind, so each buff is exited
    // first.
    for (const Ref<AbsAIBuff>& buff : buffs) buff->Exit();
    buffs.clear();
}

}
