#pragma once
#include "game/battle/animation/animation.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/terms/movement_terms.h"

// What the templates read from a fighter's model, and how they set it going.
namespace battle {

class AttackComponent;
class SkillConfig;

using SkillConfigs = std::vector<Ref<SkillConfig>>;
SkillConfigs ActiveSkillsOn(const Ref<GameObject>& model);   // of all its lists, in their order
SkillConfigs PassiveSkillsOn(const Ref<GameObject>& model);  // may be none

// How fast each animation plays: the run by the speed bonus, a skill's by its time scale, the combo's by attack speed.
AnimationScales AnimationScalesOf(const BaseHeroTemplateArgs& args, const AttackComponent& attack);
void ScaleArcaneRay(AnimationScales& scales, const SkillConfig& skill);  // it has three clips; others: nothing
float BonusTimeScale(const SkillConfig& skill, float clipSeconds, const AttackComponent& attack);

// For whichever player the model has, with the effects of its animations. Raises when it has none.
Ref<Animation> CreateAnimationController(const BaseHeroTemplateArgs& args, const AttackComponent& attack);

}
