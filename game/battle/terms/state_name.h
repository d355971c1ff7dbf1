#pragma once
#include <string>

// The action states of a fighter. The ground combo begins with its second name.
namespace battle::StateName {

inline const std::string UNDEFINED = "Undefined";
inline const std::string SPAWN = "Spawn";
inline const std::string IDLE = "Idle";
inline const std::string RUN = "Run";
inline const std::string DASH = "Dash";
inline const std::string JUMP_FALL = "JumpFall";
inline const std::string BE_HIT = "BeHit";
inline const std::string DIE = "Die";
inline const std::string DASH_ATTACK_1 = "DashAttack1";
inline const std::string JUMP_ATTACK_1 = "JumpAttack1";
inline const std::string JUMP_ATTACK_2 = "JumpAttack2";
inline const std::string COMBO_ATTACK = "ComboAttack";
inline const std::string COMBO_ATTACK_1 = "ComboAttack1";
inline const std::string COMBO_ATTACK_2 = "ComboAttack2";
inline const std::string COMBO_ATTACK_3 = "ComboAttack3";
inline const std::string COMBO_ATTACK_4 = "ComboAttack4";
inline const std::string SKILL = "Skill";
inline const std::string MODIFIER = "Modifier";

}
