#pragma once
#include "engine/core/lists.h"
#include "engine/core/log.h"
#include "game/config/config_manager.h"
#include "game/records/item_info.h"

// What the tables of daily quests, achievements and the campaign have in common: goals with their conditions, and the
// metrics that say which conditions each counted action feeds.
namespace config {

ENUM(ActRule, gt)  // reached, or passed

// One condition of a goal. A table writes it as a text of five parts, which go by their place, not by their names:
//     "group=3 cookies=boss;elite gt=5 init=0 tags="
struct PropertyItem {
    RECORD(PropertyItem)
    FIELD(int, id) = 0;  // that of its goal
    FIELD(std::vector<std::string>, cookies);
    FIELD(std::string, activationRule);
    FIELD(int, activationValue) = 0;
    FIELD(int, initValue) = 0;
    int Group = 0;

    config::ActRule ActivationRule() const { return ToEnum<ActRule>(activationRule); }
};

struct MetricItem {
    RECORD(MetricItem)
    FIELD(int, id) = 0;
    FIELD(int, propertyGroup) = 0;
    std::vector<int> PropertyIds;  // of the conditions of its group

    void AddPropertyId(int propertyId) { PropertyIds.push_back(propertyId); }
};

class GoalItem : public Object {
    RECORD(GoalItem)
    FIELD(int, id) = 0;
    FIELD(std::vector<std::string>, properties);
    std::vector<int> PropertyIds;
    std::vector<PropertyItem> PropertyItems;

    void ParsePropertiesString();

    // Reads one part of a condition's text: what fails is logged with the part's label, and raised again.
    template <class Function>
    static auto Try(const std::string& property, const char* value, Function function) {
        try {
            return function();
        } catch (const std::exception& error) {
            LogError("Error parsing '{}' for property '{}'.\nError message:\n{}", value, property, ErrorText(error));
            throw;
        }
    }
};

// A goal with one reward.
class RewardedGoalItem : public GoalItem {
    RECORD(RewardedGoalItem, GoalItem)
    FIELD(std::string, localizationName);
    FIELD(std::string, localizationDescription);
    FIELD(std::string, rewardType);
    FIELD(int, rewardValue) = 0;
    FIELD(int, order) = 0;  // in the lists

    player_data::ItemType RewardType() const { return ToEnum<player_data::ItemType>(rewardType); }
    Ref<player_data::ItemInfo> GetReward() const { return Make<player_data::ItemInfo>(RewardType(), rewardValue, 1); }
};

// Reads the conditions of all goals, and gives each to the metrics of its group. A goal with several has one id for
// them: the last stays in `properties`.
template <class Goal, class Metric>
void LinkProperties(const OrderedMap<Ref<Goal>>& goals, OrderedMap<PropertyItem>& properties,
                    OrderedMap<Metric>& metrics) {
    for (auto& [key, goal] : goals) {
        goal->ParsePropertiesString();
        for (auto& condition : goal->PropertyItems) {
            properties[std::to_string(condition.id)] = condition;
            for (auto& [metricKey, metric] : metrics)
                if (metric.propertyGroup == condition.Group) metric.AddPropertyId(condition.id);
        }
    }
}

// The goals that each metric feeds, by its id; one with several conditions of its group stands there several times.
template <class Goal, class Metric>
void IndexByMetric(const OrderedMap<Ref<Goal>>& goals, const OrderedMap<Metric>& metrics,
                   Dictionary<int, std::vector<Ref<Goal>>>& index) {
    for (auto& [metricKey, metric] : metrics)
        for (int propertyId : metric.PropertyIds)
            for (auto& [key, goal] : goals)
                if (Holds(goal->PropertyIds, propertyId)) index[metric.id].push_back(goal);
}

}
