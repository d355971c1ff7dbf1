#pragma once

namespace battle {

// The clips that skills and states ask fighters to play.
struct AnimationName {
    static constexpr const char* SPAWN = "Spawn";
    static constexpr const char* IDLE = "Idle";
    static constexpr const char* IDLE_RELAX = "Idle_Relax";
    static constexpr const char* RUN = "Run";
    static constexpr const char* DASH = "Dash";
    static constexpr const char* DIE = "Die";
    static constexpr const char* JUMP = "Idle_Jump";
    static constexpr const char* JUMP_2 = "Jump2";
    static constexpr const char* JUMP_LOOP = "Jump_Loop";
    static constexpr const char* JUMP_FALL = "Jump_Fall";
    static constexpr const char* FALL_LOOP = "Fall_Loop";
    static constexpr const char* FALL_IDLE = "Fall_Idle";
    static constexpr const char* ATTACK1 = "Attack1";
    static constexpr const char* ATTACK2 = "Attack2";
    static constexpr const char* ATTACK3 = "Attack3";
    static constexpr const char* ATTACK4 = "Attack4";
    static constexpr const char* BE_HIT = "BeHit";
    static constexpr const char* DASH_ATTACK1 = "DashAttack";
    static constexpr const char* JUMP_ATTACK1 = "JumpAttack1";
    static constexpr const char* JUMP_ATTACK2 = "JumpAttack2";
    static constexpr const char* SKILL_1 = "Skill1";
    static constexpr const char* SKILL_2 = "Skill2";
    static constexpr const char* SKILL_3 = "Skill3";
    static constexpr const char* SKILL_3_Air = "Skill3_Air";
    static constexpr const char* SKILL_4 = "Skill4";
    static constexpr const char* SKILL_4_Air = "Skill4_Air";
    static constexpr const char* SKILL_5 = "Skill5";
    static constexpr const char* SKILL_5_Air = "Skill5_Air";
    static constexpr const char* SKILL_6 = "Skill6";
    static constexpr const char* SKILL_7 = "Skill7";
    static constexpr const char* KNOCKDOWN = "Knockdown";
    static constexpr const char* TAUNT = "Taunt";
    static constexpr const char* STUN = "Stun";
    static constexpr const char* TIER_1_SKILL_1 = "Tier1_Skill1";
    static constexpr const char* TIER_1_SKILL_3 = "Tier1_Skill3";
    static constexpr const char* SHACKLE = "Shackle";
    static constexpr const char* VICTORY = "Victory";
};

}
