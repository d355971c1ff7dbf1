#pragma once
#include "game/app/battle_random.h"
#include "game/skills/core/character.h"

namespace skills {

// TODO(fight): the other helpers of skills
struct SkillUtils {
    // One of `density` evenly spaced values, `amplitude` from the first to the last, around the base.
    static float RandomAmplitude(float base, float amplitude, int density) {
        if (density < 1) return base;
        int k = app::BattleRandom::RandomRangeInteger(0, density);
        return density == 1 ? base : base - amplitude / 2 + float(k) * amplitude / float(density - 1);
    }

    // TODO(fight): only a DefaultSkill whose damage source is Skill counts
    static bool IsCharacterChannelingActiveSkill(const Ref<Character>& character) { return character->IsChanneling(); }
};

}
