/*
 * Turns the data on a fighter's model into an animation controller with a speed for its clips.
 * CreateAnimationController finds out which player the model has, gets the table of time scales
 * from AnimationScalesOf and hands both to the matching animation class, with an effects player if
 * the model has a config for one. The table is filled in a fixed order, the run first, then active
 * skills, then passive ones, and this order decides which value stays when two of them share a
 * clip name.
 */
#include "game/fighters/templates/model_setup.h"
#include "game/battle/animation/character_animation.h"
#include "game/battle/animation/skeletal_animation.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effects_player.h"
#include "game/battle/movement/movement_data.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/terms/bonus_time_scale.h"
#include "game/config/stat_builders.h"

namespace battle {

namespace {

// A model has one of the two.
struct Players {
    explicit Players(const Ref<GameObject>& model)
        : keyframes(model->GetBelow<ClipPlayer>()), skeletal(model->GetBelow<SkeletalPlayer>()) {}

    // A clip that the keyframe player lacks counts as speed 1 here, whereas Length raises for it.
    // A skeletal player has one time scale for all its clips, so the name plays no part.
    float BaseTimeScale(std::string_view name) const {
        if (!keyframes) return skeletal ? skeletal->timeScale : 1;
        auto state = keyframes->Find(name);
        return state ? state->speed : 1;
    }
    float Length(std::string_view name) const {  // raises for a clip that it lacks
        return keyframes ? keyframes->Find(name)->Length() : skeletal->clips->Find(name)->length;
    }

    Ref<ClipPlayer> keyframes;
    Ref<SkeletalPlayer> skeletal;
};

// An error, such as a missing clip, costs the skill only its bonus: it is logged, and the 0 leaves
// the skill at its plain time scale.
float ComboBonus(const Players& players, const SkillConfig& skill, const AttackComponent& attack) {
    try {
        return BonusTimeScale(skill, players.Length(skill.animationName), attack);
    } catch (const Error& error) {
        LogError("{}", ErrorText(error));
        return 0;
    }
}

void ScaleRun(AnimationScales& scales, const BaseHeroTemplateArgs& args, const Players& players) {
    if (double bonus = args.abilities->FinalBonusMovSpd(); bonus > 0) {
        double base = players.BaseTimeScale("Run");
        double moveSpeed = args.instance->Get<SimpleMovementConfigData>()->moveSpeed;
        // The bonus is in hundredths of a speed unit and is taken relative to the model's own move
        // speed. With a bonus of 50, a move speed of 2 and a base of 1 this gives 50 / 100 / 2 * 1
        // + 1 = 1.25. The check keeps a speed of 0 out of the division.
        if (moveSpeed > 0) scales["Run"] = float(bonus / 100 / moveSpeed * base + base);
    }
    auto cap = config::GetConfig<config::HeroConfig>()->FindStatsCap(args.heroData->groupId, args.heroData->subId);
    if (!cap) return;
    // A run without a bonus has no entry yet and is capped from 1. With a cap of 1.2, the 1.25
    // from above becomes 1.2 and a plain 1 stays.
    float uncapped = scales.Contains("Run") ? scales.At("Run") : 1;
    scales["Run"] = std::min(uncapped, float(cap->runAnimationTimeScale));
}

Ref<Animation> AnimateKeyframes(const Ref<ClipPlayer>& player, const AnimationScales& scales, int groupId,
                                const Ref<EffectsPlayer>& effects) {
    Ref<Animation> animation;
    if (groupId == int(config::CharacterName::Dodid)) animation = Make<Character2Animation>(player, scales);
    else animation = Make<CharacterAnimation>(player, scales);
    // Here the effects hear only of the start of death. The listener holds its own reference, so
    // the effects player lives as long as the listener does.
    if (effects)
        animation->ListenTo(AnimationMoment::DieAnimationStart, [effects] { effects->OnAnimationStart("Die"); });
    return animation;
}

Ref<Animation> AnimateSkeleton(const Ref<SkeletalPlayer>& player, const AnimationScales& scales,
                               const Ref<EffectsPlayer>& effects) {
    auto animation = Make<SkeletalAnimation>(player, scales);
    // A skeletal animation reports each start and end to the effects, not just death.
    if (effects)
        animation->Listen({effects, &EffectsPlayer::OnAnimationStart}, {effects, &EffectsPlayer::OnAnimationEnd});
    return animation;
}

}

SkillConfigs ActiveSkillsOn(const Ref<GameObject>& model) {
    SkillConfigs all;
    for (auto& list : model->All<ActiveSkillEventFrameConfig>())
        all.insert(all.end(), list->skillConfigs.begin(), list->skillConfigs.end());
    return all;
}

SkillConfigs PassiveSkillsOn(const Ref<GameObject>& model) {
    auto list = model->Get<PassiveSkillEventFrameConfig>();
    return list ? list->skillConfigs : SkillConfigs();
}

AnimationScales AnimationScalesOf(const BaseHeroTemplateArgs& args, const AttackComponent& attack) {
    auto& data = *args.heroData;
    auto combos = config::GetConfig<config::HeroConfig>()->ListCombos(data.groupId, data.subId);
    bool isArcaneForm = config::IsArcaneForm(data.groupId, data.subId);
    Players players(args.instance);

    AnimationScales scales;
    ScaleRun(scales, args, players);
    for (auto& skill : ActiveSkillsOn(args.instance)) {
        // The first active skill to name a clip sets its scale; later ones with the same clip are
        // passed over, and so is their ray.
        if (scales.Contains(skill->animationName)) continue;
        bool isCombo = std::ranges::count(combos, skill->skillStatsId) > 0;
        // The combo's bonus is added to the time scale, not multiplied: 1.2 with a bonus of 0.3
        // plays at 1.5, while a skill outside the combo stays at 1.2.
        scales[skill->animationName] = (isCombo ? ComboBonus(players, *skill, attack) : 0) + skill->scaleTime;
        if (isArcaneForm) ScaleArcaneRay(scales, *skill);
    }
    // Passive skills overwrite what an active skill has set for the same clip. Those without an
    // animation are left out, or they would make an entry with an empty name.
    for (auto& skill : PassiveSkillsOn(args.instance))
        if (!skill->animationName.empty()) scales[skill->animationName] = skill->scaleTime;
    return scales;
}

// Only the skill whose id ends in this number has the ray. Its scale replaces earlier entries for
// the three clips.
void ScaleArcaneRay(AnimationScales& scales, const SkillConfig& skill) {
    if (!skill.skillStatsId.ends_with("1001")) return;
    for (const char* name : {"Attack_Loop", "Attack_Recovery", "Attack_Startup"}) scales[name] = skill.scaleTime;
}

float BonusTimeScale(const SkillConfig& skill, float clipSeconds, const AttackComponent& attack) {
    // A clip without length can't be divided by and earns no bonus.
    if (clipSeconds == 0) return 0;
    // Plays per second: a clip of 0.5 seconds at a time scale of 1.5 gives 3.
    float attackSpeed = skill.scaleTime / clipSeconds;
    return BonusTimeScale(attackSpeed, attack.originalBonusAttackSpeed, clipSeconds, skill.scaleTime);
}

Ref<Animation> CreateAnimationController(const BaseHeroTemplateArgs& args, const AttackComponent& attack) {
    Players players(args.instance);
    // This comes before the scales are worked out, because Players::Length relies on one of the
    // two players being there.
    if (!players.keyframes && !players.skeletal)
        Raise(ErrorKind::NotSupported,
              "Cannot create animation controller for game object named '" + args.instance->name + "'");
    AnimationScales scales = AnimationScalesOf(args, attack);
    auto effectConfig = args.instance->Get<EffectFollowAnimationConfig>();
    auto effects = effectConfig ? Make<EffectsPlayer>(effectConfig) : Ref<EffectsPlayer>();
    if (players.keyframes) return AnimateKeyframes(players.keyframes, scales, args.heroData->groupId, effects);
    return AnimateSkeleton(players.skeletal, scales, effects);
}

}
