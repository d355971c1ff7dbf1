/*
 * Turns the campaign's sheets into rewards, linked conditions and an index of quests by metric,
 * then answers look-ups from them. OnMapValue does all the deriving, so the getters rely on it
 * having run. Daily and master quests share one set of conditions and metrics, and therefore one
 * range of ids.
 */
#include "game/config/quests/campaign_config.h"
#include "game/config/reading/rows.h"
#include <algorithm>

namespace config {

using player_data::ItemInfo;
using player_data::ItemType;

static const Tables<CampaignConfig> tables;

void CampaignQuestItem::ParseRewards() {
    RewardItems.clear();
    // The shortest column decides: 3 types, 3 values and 2 quantities give 2 rewards.
    const auto count = std::min({rewardType.size(), rewardValue.size(), rewardQuantity.size()});
    for (std::size_t i = 0; i < count; ++i)
        RewardItems.push_back(Make<ItemInfo>(ToEnum<ItemType>(rewardType[i]), rewardValue[i], rewardQuantity[i]));
}

void CampaignConfig::OnMapValue(std::string_view) {
    std::size_t conditions = 0;
    for (auto* sheet : {&quests, &masterQuests}) {
        for (auto& [key, quest] : *sheet) {
            quest->ParseRewards();
            conditions += quest->properties.size();
        }
        LinkProperties(*sheet, properties, metrics);
    }
    // Conditions are stored under their quest's id, so a shared id overwrites: 30 conditions with
    // two under id 7 leave 29 entries. A quest with two conditions fails here too.
    if (properties.size() < conditions) Raise(ErrorKind::BadData, "two conditions of the campaign have the same id");
    // Runs after both sheets are linked, since it reads the ids that linking gave to the metrics.
    for (auto* sheet : {&quests, &masterQuests}) IndexByMetric(*sheet, metrics, metricIdToQuest);
    for (auto& [key, quest] : quests) latestDay = std::max(latestDay, quest->day);
}

CampaignConfig::Quests CampaignConfig::GetDayQuests() const { return ValuesOf(quests); }

CampaignConfig::Quests CampaignConfig::GetQuestsByDay(int day) const {
    auto ofDay = SortedBy(&CampaignQuestItem::order, quests);
    std::erase_if(ofDay, [day](auto& quest) { return quest->day != day; });
    return ofDay;
}

CampaignConfig::Quests CampaignConfig::GetMasterQuests() const {
    return SortedBy(&CampaignQuestItem::order, masterQuests);
}

CampaignConfig::Quests CampaignConfig::GetAllQuests() const {
    auto all = ValuesOf(masterQuests);
    for (auto& [key, quest] : quests) all.push_back(quest);
    return all;
}

CampaignConfig::Quests CampaignConfig::GetQuestWithMetric(int metricId) const {
    return RowOf(metricIdToQuest, metricId);
}

}
