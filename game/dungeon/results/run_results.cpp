#include "game/dungeon/results/run_results.h"
#include "game/app/localization.h"
#include "game/dungeon/dungeon_data_manager.h"

namespace dungeon {
using app::LocalizationText;

std::string CompleteAllObjectiveStarRule::Description() const {
    return LocalizationText::GetString("STAR_RULE_COMPLETE_ALL_OBJECTIVE");
}

std::string ClearWithinTimeStarRule::Description() const {
    return LocalizationText::Format("STAR_RULE_CLEAR_WITHIN_TIME", _timeThreshold);
}

std::string DamageTakenStarRule::Description() const {
    return LocalizationText::Format("STAR_RULE_DAMAGE_TAKEN", ToWhole(_hpThreshold * 100));
}

std::string NoHpPotionUsedStarRule::Description() const {
    return LocalizationText::GetString("STAR_RULE_NO_USED_HP_POTION");
}

std::string NoUsedSkillStar::Description() const { return LocalizationText::GetString("STAR_RULE_NO_USED_SKILL"); }

DungeonWinParameter::DungeonWinParameter(const StarRuleList& rules) {
    for (auto& rule : rules) {
        if (!rule) continue;
        StarRules.push_back(rule);
        if (rule->IsComplete()) ++star;
    }
    StarRules = Sort(StarRules);
}

StarRuleList DungeonWinParameter::Sort(StarRuleList rules) {
    std::ranges::stable_sort(rules, [](auto& a, auto& b) { return Comparer(a, b) < 0; });
    return rules;
}

int DungeonWinParameter::Comparer(const Ref<IDungeonGetStarRule>& a, const Ref<IDungeonGetStarRule>& b) {
    if (a->IsComplete() != b->IsComplete()) return a->IsComplete() ? -1 : 1;
    return a->Priority() - b->Priority();
}

DungeonWinCinematicData::DungeonWinCinematicData(const DungeonDataManager& dungeonDataManager,
                                                 const DungeonWinParameter& winParameter)
    : enableSlowMotion(!winParameter.memoryShardInfo),
      enableShowWinPopup(!dungeonDataManager.IsTestMode()),
      enableShowWinAnimation(!dungeonDataManager.IsTestMode()) {}

}
