#include "game/dungeon/controls/hero_facts.h"
#include "engine/scene/physics.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/requests.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/states/state_machine_component.h"

namespace dungeon {

// The hero comes before his parts, and stays longer.
bool HeroFacts::IsHere() const { return hero && hero->HasComponent<MovementComponent>(); }

float HeroFacts::Looks() const {
    const auto body = hero ? hero->GetComponent<CharacterMediatorComponent>() : nullptr;
    return body ? float(int(body->GetDirection())) : 0;
}

bool HeroFacts::IsGrounded() const { return hero->GetComponent<CharacterMediatorComponent>()->IsGrounded(); }

bool HeroFacts::TurnsOutOfDash() const {
    return hero->GetComponent<CharacterStateMachineComponent>()->HeroStateMachine->TurnsOutOfDash();
}

bool HeroFacts::IsUntouchable() const {
    return !hero->GetComponent<CharacterMediatorComponent>()->GetGameObject()->Get<Collider>()->Enabled();
}

// In the moment in which a blow lifts the hero a dash would move him nowhere.
bool HeroFacts::CanDash() const {
    const auto lifts = [](auto& request) { return request->accessLevel > AccessLevel::UserAccess; };
    return Movement().CanDash() && Movement().minimumAccessLevel <= AccessLevel::UserAccess &&
           std::ranges::none_of(Movement().movingRequestQueue, lifts);
}

// Just above the ground the hero stands already, but a jump would be his second one.
bool HeroFacts::CanJump() const {
    const auto& character = *hero->GetComponent<SkillComponent>()->character;
    if (IsGrounded()) return true;
    return !IsAtBlow() && !StandsOrRuns() && character.IsSkillCastable(Skills().GetJump().skillId);
}

const std::string& HeroFacts::State() const {
    return hero->GetComponent<CharacterStateMachineComponent>()->GetCurrentStateName();
}

bool HeroFacts::IsReady(Button button) const {
    const auto* skill = SkillOf(button);
    return skill && hero->GetComponent<SkillComponent>()->character->IsSkillCastable(skill->skillId);
}

bool HeroFacts::HasCooledDown(Button button) const {
    const auto cooldown = CooldownOf(button);
    return cooldown && cooldown->IsComplete();
}

bool HeroFacts::CoolsDownSoon(Button button) const {
    const auto cooldown = CooldownOf(button);
    return cooldown && cooldown->Remaining() > 0 && cooldown->Remaining() <= lastMomentOfCooldown;
}

bool HeroFacts::IsCasting(Button button) const {
    const auto* skill = SkillOf(button);
    return skill && hero->GetComponent<SkillComponent>()->character->IsSkillOngoing(skill->skillId);
}

// What takes the controls for a while, such as a boss's entrance, lets go of all he holds. A skill that he is told to
// cast while he still changes his form is forgotten, and so is one that isn't ready.
bool HeroFacts::HasForgotten(Button button) const {
    const auto& latched = *hero->GetComponent<CharacterInputComponent>()->characterInput;
    if (button == Button::ATTACK) return !latched.IsInputAttack();
    if (button == Button::JUMP) return !latched.IsInputJump();
    if (button == Button::DASH) return !latched.IsInputDash();
    const bool isLatched = latched.IsInputSkill() && Answers(latched.SkillId(), button);
    return !isLatched && !IsAt(StateName::SKILL);
}

bool HeroFacts::Answers(const std::string& skillId, Button button) const {
    const auto& skills = Skills();
    if (button == Button::ATTACK) return BlowOf(skillId);
    if (button == Button::DASH) return skillId == skills.GetDash().skillId;
    if (button == Button::JUMP)
        return skillId == skills.GetJump().skillId || (skills.Has2ndJump() && skillId == skills.Get2ndJump().skillId);
    const auto* skill = SkillOf(button);
    return skill && skillId == skill->skillId;
}

const EquippedSkill* HeroFacts::BlowOf(const std::string& skillId) const {
    const auto& skills = Skills();
    for (int order = 1; order <= skills.ComboCount(); ++order)
        if (skillId == skills.GetCombo(order).skillId) return &skills.GetCombo(order);
    for (int order = 1; order <= skills.JumpAtkCount(); ++order)
        if (skillId == skills.GetJumpAtk(order).skillId) return &skills.GetJumpAtk(order);
    return skills.HasDashAtk() && skillId == skills.GetDashAtk().skillId ? &skills.GetDashAtk() : nullptr;
}

const EquippedSkill* HeroFacts::SkillOf(Button button) const {
    return Skills().FindByOrder(EquippedSkills::OrderOf(button));
}

Ref<Cooldown> HeroFacts::CooldownOf(Button button) const {
    const auto& character = *hero->GetComponent<SkillComponent>()->character;
    const auto* skill = SkillOf(button);
    return skill ? character.GetSkillCastingRequirement(skill->skillId)->GetCooldown() : nullptr;
}

const EquippedSkills& HeroFacts::Skills() const { return *hero->GetComponent<SkillComponent>()->equippedSkills; }

int StepsToHit(const EquippedSkill& blow) {
    constexpr int toHurt = 2;  // from the frame in which it strikes
    const float hurry = blow.animationFrame.RecoveryFrameStart() / blow.nextBlow.end;
    const float windUp = blow.skillConfig->WindUp() * hurry;
    return int((windUp > 0 ? windUp : blow.animationFrame.ActiveFrameStart()) / Time::step) + toHurt;
}

int StepsToNext(const EquippedSkill& blow) {
    constexpr int early = 2;  // who asks later begins the combo anew
    return int(std::max(blow.nextBlow.start, blow.animationFrame.RecoveryFrameStart()) / Time::step) - early;
}

}
