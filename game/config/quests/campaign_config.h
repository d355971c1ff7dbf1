#pragma once
#include "game/config/quests/quest_rows.h"

namespace config {

// A quest of the seven-day campaign. It has one condition.
class CampaignQuestItem : public GoalItem {
    RECORD(CampaignQuestItem, GoalItem)
    FIELD(int, day) = 0;  // from which it can be claimed; master quests have none
    FIELD(int, order) = 0;
    FIELD(bool, enable) = false;  // stands in its day's list
    FIELD(std::string, name);     // for the table's authors
    FIELD(std::string, icon);
    FIELD(std::string, localizationName);
    FIELD(std::string, localizationDesc);
    FIELD(std::vector<std::string>, rewardType);  // the rewards, column by column
    FIELD(std::vector<int>, rewardValue);
    FIELD(std::vector<int>, rewardQuantity);
    FIELD(std::vector<float>, offset);  // of the figure that a master quest shows
    FIELD(float, scale) = 1;
    player_data::ItemList RewardItems;

    void ParseRewards();  // raises for what is no kind of item
};

ENUM(LifetimeMode, SingleDay = 0, EventTime)

// The quests of a hero's first days, and the master quests, of whose rewards he takes one at the end.
class CampaignConfig : public IConfig {
    RECORD(CampaignConfig)

    struct Constants {
        RECORD(Constants)
        FIELD(int, durationByDay) = 0;
    };
    struct MetricItem : config::MetricItem {
        RECORD(MetricItem, config::MetricItem)
        FIELD(LifetimeMode, lifetime) = LifetimeMode::SingleDay;
    };
    using PropertyItem = config::PropertyItem;
    using Quests = std::vector<Ref<CampaignQuestItem>>;

    FIELD(OrderedMap<Constants>, constants);
    FIELD(OrderedMap<Ref<CampaignQuestItem>>, masterQuests);
    FIELD(OrderedMap<Ref<CampaignQuestItem>>, quests);
    FIELD(OrderedMap<MetricItem>, metrics);

    void OnMapValue(std::string_view content) override;

    const Constants& GetConstants() const { return constants.At("0"); }  // raises without it
    Quests GetDayQuests() const;                                         // as the table has them
    Quests GetQuestsByDay(int day) const;                                // by order
    Quests GetMasterQuests() const;                                      // by order
    Quests GetAllQuests() const;                                         // first the master quests
    Quests GetQuestWithMetric(int metricId) const;                       // that it advances
    int GetLatestDay() const { return latestDay; }

    const OrderedMap<PropertyItem>& GetAllProperties() const { return properties; }
    const PropertyItem& GetPropertyItem(int id) const { return properties.At(std::to_string(id)); }  // or raises

private:
    OrderedMap<PropertyItem> properties;
    Dictionary<int, Quests> metricIdToQuest;
    int latestDay = 0;
};

}
