/*
 * Prepares the tables of both seasons after they are read, and finds rows in them. The OnMapValue
 * methods turn texts into enums and sort the rewards by level, so they have to run before a lookup
 * by quest kind or level gives anything useful.
 */
#include "game/live/seasons/season_tables.h"
#include "engine/core/lists.h"
#include "game/config/reading/difficulty_sheets.h"
#include <cmath>

namespace live {

using config::EnumParseUtils, config::FindWhere;

static const config::Tables<XmasEventConfig, FirstAnniversaryEventConfig> tables;

// ---- The winter event

void XmasWarQuest::MapValue() {
    warQuestType = EnumParseUtils::Parse(actionType, XmasWarQuestType::KILL_MONSTER);
    battleMode = EnumParseUtils::Parse(mode, battle::BattleMode::Adventure);
    scenarioDifficulty = config::DifficultyOf(difficulty);
}

int XmasWarQuest::GetPoints(int baseCount, int bonusCount) const {
    if (battleMode == battle::BattleMode::BloodyTower)
        return int(std::ceil(float(bonusFactor) * float(bonusCount)) * float(basePoint * baseCount));
    return basePoint * baseCount + int(bonusFactor * bonusCount);
}

void XmasEventConfig::OnMapValue(std::string_view content) {
    loginRewards.Load(content, "loginRewards_Lv", loginRewards_Lv1, &LoginRewardInfo::day);
    onlineRewards.Load(content, "onlineRewards_Lv", onlineRewards_Lv1, &OnlineRewardInfo::order);
    // GetWarQuest compares the enums, which hold nothing from the sheet until this has run.
    for (auto& [key, quest] : warQuests) quest.MapValue();
}

const XmasWarQuest* XmasEventConfig::GetWarQuest(XmasWarQuestType type, battle::BattleMode mode,
                                                 config::ScenarioDifficulty difficulty) const {
    return FindWhere(warQuests, [&](auto& quest) {
        return quest.warQuestType == type && quest.battleMode == mode && quest.scenarioDifficulty == difficulty;
    });
}

// ---- The anniversary

void FirstAnniversaryEventConfig::OnMapValue(std::string_view content) {
    cache.Load(content, SheetPrefix(), loginRewards_Lv1, &LoginRewardInfo::day);
}

std::vector<FirstAnniversaryQuestConstant> FirstAnniversaryEventConfig::GetQuestInfos() const {
    return ValuesOf(questInfo);
}
const FirstAnniversaryQuestConstant* FirstAnniversaryEventConfig::GetFirstAnniversaryQuestConstant(
    QuestType questType) const {
    return FindWhere(questInfo, [&](auto& row) { return row.GetQuestType() == questType; });
}
const MilestoneInfo* FirstAnniversaryEventConfig::GetMilestoneInfo(int questCount) const {
    return FindWhere(milestoneInfo, [&](auto& row) { return row.questCount == questCount; });
}
const QuestDescInfo* FirstAnniversaryEventConfig::GetQuestDescInfo(QuestType questType) const {
    return FindWhere(questDesc, [&](auto& row) { return row.GetQuestType() == questType; });
}

}
