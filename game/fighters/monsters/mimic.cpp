// The mimic: a shield that it is born with, and its flight.
#include "game/battle/skills/modifiers/modifier.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

namespace {

class Monster1000001PassiveSkill1 : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;
};

// It is never seen again, so its frames must end with a Suicide.
class Monster1000001Skill1 : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;

    void OnCast(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnCast(caster);
        if (Ref<Modifier> shield = caster->FindModifier(ModifierType::DamageBlock)) shield->OnDetach(caster);
    }

    // If its flight is cut short, it lives on: it must be seen again, or nobody could win the stage.
    void OnFinish(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnFinish(caster);
        if (!IsInterrupted()) ModelOf(EntityOf(caster))->SetActive(false);
    }
};

}

static const SkillClasses<Monster1000001PassiveSkill1, Monster1000001Skill1> classes;

}
