#pragma once
#include "engine/core/describe.h"

namespace player_data {
class MainCharacterData;
}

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
     MOVE_TO_POSITION, COMPLETE_MOVE_TO_POSITION, ENEMY_STAGE_1_WAVE_1_CLEAR, ENEMY_STAGE_2_WAVE_1_CLEAR,
     REACH_DASH_COMPLETE_POSITION, ENEMY_STAGE_2_WAVE_2_CLEAR, BOSS_CAST_SKILL_SPAWN_SPIDER, FINISH_BOSS_BATTLE,
     FINISH_FADEIN, BOSS_STEALTH_ATTACK_FINISH)

class ITutorialGroup;

// The door through which the game talks to the tutorial: screens tell it their moments, and it chooses the group of
// lessons that plays. Only which groups are complete is saved; one that was left half done begins anew.
class TutorialManager : public Object {
public:
    static constexpr const char* MASK = "tutMask";  // tags what a pointer doesn't count as touched

    void InitTutorial(const Ref<player_data::MainCharacterData>& hero, const std::vector<Ref<ITutorialGroup>>& lessons);
    void Register(const Ref<ITutorialGroup>& group);  // earlier ones are asked first
    void LoadTutorialProgress(std::vector<int> stepsComplete);
    bool Enable = false;

    // True when a group took the key. While a stage is starting or shown, keys are dropped.
    bool Dispatch(TutorialKey key);
    void SkipDialog(TutorialKey key);
    void SetSuspendTutorial(int groupId);   // until the next start
    void AddTutorialComplete(int groupId);  // until the next start

    bool IsInTutorialWithKey(TutorialKey key) const;  // a group would take it, or a stage is shown
    bool HasLessonFor(TutorialKey key) const;         // more than a hint would take it
    bool PointsSomewhereAt(TutorialKey key) const;    // more than a talk would take it
    bool IsInTutorial() const;
    bool HoldsBackKey() const;              // a stage is shown that isn't only a hint
    int GetCurrentTutorialGroupId() const;  // -1 for none
    bool IsCompleteFirstDungeon() const { return CheckComplete(0); }
    bool CheckComplete(int groupId) const;
    bool CompleteTutorial(int groupId) const;  // by its stages; true for a group that isn't there
    std::vector<int> GetTotalGroupIds() const;

private:
    bool HasListener(TutorialKey key) const;
    bool CurrentListensTo(TutorialKey key) const;
    Ref<ITutorialGroup> FirstThatWants(TutorialKey key) const;
    void ForgetShownStage();

    std::vector<Ref<ITutorialGroup>> groups;
    Ref<ITutorialGroup> currentTutorial;
    std::vector<int> tutorialComplete, tutorialSuspend;
};

void TellTutorial(TutorialKey key);  // for those who needn't know whether a group took it

}
