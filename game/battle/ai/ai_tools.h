#pragma once
#include "game/battle/ai/ai_config.h"
#include "game/battle/world/entity.h"

namespace battle {

// What all minds share: their actions, how they name and score their targets, and their draws.
struct AITools {
    static const ActionConfigs& GetActionConfigs(std::string_view mobType);  // copies, shared by all who ask
    static void ClearCache();
    static float GetDefaultPriority(ActionName name);
    static MobType GetMobType(std::string_view tags);

    // Targets.
    static std::string_view GetGroupTarget(const Ref<Entity>& self, EntityGroupType type);
    static std::string_view GetTagName(EntityTagType type);  // empty for none
    static const TargetScore* GetTargetScoreConfigByGroup(const Ref<Entity>& self, const TargetScores& list,
                                                          std::string_view groupName);
    static const TargetScore* GetTargetScoreConfigByTag(const TargetScores& list, std::string_view tagName);
    static int GetScoreByGroup(const Ref<Entity>& self, const TargetScores& list, std::string_view groupName);
    static int GetScoreByTag(const TargetScores& list, std::string_view tagName);

    // Draws of the battle. A pick is one of ten even steps from the range's first value, never its second.
    static int DrawTenth();
    static float Pick(const std::vector<float>& range, int tenth);
    static float Pick(const std::vector<float>& range) { return Pick(range, DrawTenth()); }
    static bool WholeChance(float rate);  // against 0 to 99, so that a rate of 0 holds once in a hundred
    static bool RealChance(float rate);

    static bool ExecuteLevelIsBigger(AIExecuteLevel curLevel, AIExecuteLevel nextLevel);
    static bool IsActiveSkill(std::string_view skillId);  // raises for what is no skill's id
    static float Round(float value);                      // to three decimals
    static void ForceStopMove(const Ref<Entity>& entity);
    static inline int spawnCount = 0;
};

}
