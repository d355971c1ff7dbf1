#pragma once
#include "engine/core/describe.h"

namespace tutorial {
using namespace engine;

// The moments at which a lesson may begin.
ENUM(TutorialKey, DUNGEON_START = 0, ENEMY_APPEAR, SHOW_MAIN, SHOW_NODE_INFO, SHOW_WORLD_MAP, SHOW_INVENTORY,
     SHOW_EQUIPMENT_INFO_POPUP, UPGRADE_EQUIPMENT_SUCCESS, SHOW_ACHIEVEMENT_POPUP, INVEST_ACTIVE_SKILL,
     SHOW_SKILL_POPUP, ENTER_STAGE, REQUIRE_JUMP, REQUIRE_DASH, REQUIRE_SKILL, SHOW_DUNGEON_WIN_POPUP, CLEAR_STAGE,
     REQUIRE_JUMP_ATTACK, EQUIP_EQUIPMENT_SUCCESS, FINISH_CLAIM_REWARD, FINISH_EFFECT_DUNGEON_WIN, FINISH_CLIP,
     FINISH_FADEOUT, DUNGEON_WIN_ENABLE_BUTTON, SPIDER_APPEAR_FINISH, SPIDER_LOST_HP_1, SPIDER_FINISH_STEALTH,
     CLEAR_ALL_ENEMY_AFTER_USE_SKILL, SHOW_MASTERY, TRAIN_MASTERY_SUCCESS, SHOW_CHALLENGEMAP,
     SHOW_ARENA_JOIN_SEASON_POPUP, HIDE_JOIN_SEASON_POPUP, SHOW_ARENA_SEASONAL_REWARD_POPUP,
     HIDE_ARENA_SEASONAL_REWARD_POPUP, SHOW_DUEL_ARENA, SHOW_TRAIN_MASTERY_LAYOUT, SHOW_BLOODY_TOWER, SHOW_JOYSTICK,
     MOVE_TO_POSITION, COMPELTE_MOVE_TO_POSITION, ENEMY_STAGE_1_WAVE_1_CLEAR, ENEMY_STAGE_2_WAVE_1_CLEAR,
     REACH_DASH_COMPLETE_POSITION, ENEMY_STAGE_2_WAVE_2_CLEAR, BOSS_CAST_SKILL_SPAWN_SPIDER, FINISH_BOSS_BATTLE,
     FINISH_FADEIN, BOSS_STEALTH_ATTACK_FINISH)

// The door through which the game talks to the tutorial. It has no lessons yet and stays disabled, so every key is
// dropped.
class TutorialManager : public Object {
public:
    bool Dispatch(TutorialKey) { return false; }  // true when a lesson took the key
    bool IsInTutorialWithKey(TutorialKey) const { return false; }
    bool IsInTutorial() const { return false; }
    int GetCurrentTutorialGroupId() const { return -1; }
    bool IsCompleteFirstDungeon() const { return true; }
};

}
