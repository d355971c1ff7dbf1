#pragma once
#include "game/config/quests/quest_rows.h"

namespace config {

// The pool of daily quests. A day's master quest says how many of them are drawn, and rewards a player who fulfils all.
class DailyQuestConfig : public IConfig {
    RECORD(DailyQuestConfig)

    class QuestItem : public RewardedGoalItem {
        RECORD(QuestItem, RewardedGoalItem)
        FIELD(bool, enable) = false;  // can be drawn ..
        FIELD(std::string, feature);  // .. once this is open, if it names one
        FIELD(std::string, deed);     // the sign on the scroll of what is asked
        static constexpr const char* icon = "icon_dailyQuest";
    };

    class MasterQuestItem : public Object {
        RECORD(MasterQuestItem)
        FIELD(int, id) = 0;
        FIELD(int, questCount) = 0;
        FIELD(std::string, rewardType);
        FIELD(int, rewardValue) = 0;
        FIELD(std::string, from);  // 24/12/2026: the only one from the start of this day until that of the other
        FIELD(std::string, to);
        static constexpr const char* icon = "icon_masterQuest";

        bool IsTimeBased() const { return !from.empty(); }
        bool IsTimeValid() const;  // by the device's clock
        player_data::ItemType RewardType() const { return ToEnum<player_data::ItemType>(rewardType); }
        Ref<player_data::ItemInfo> GetReward() const {
            return Make<player_data::ItemInfo>(RewardType(), rewardValue, 1);
        }
    };

    using PropertyItem = config::PropertyItem;
    using MetricItem = config::MetricItem;
    using Quests = std::vector<Ref<QuestItem>>;

    FIELD(OrderedMap<Ref<QuestItem>>, quests);  // all four by id
    FIELD(OrderedMap<Ref<MasterQuestItem>>, masterQuests);
    FIELD(OrderedMap<PropertyItem>, properties);
    FIELD(OrderedMap<MetricItem>, metrics);

    // An id without a row raises, but for GetAllDailyQuest, which passes over it.
    Quests GetAllDailyQuest(const std::vector<int>& questIds) const;
    Ref<QuestItem> GetDailyQuest(int questId) const { return quests.At(std::to_string(questId)); }
    Ref<MasterQuestItem> GetMasterQuestItem(int id) const { return masterQuests.At(std::to_string(id)); }
    const PropertyItem& GetDailyQuestPropertyItem(int id) const { return properties.At(std::to_string(id)); }

    // The master quests whose days had begun and not ended when the table was loaded.
    const std::vector<Ref<MasterQuestItem>>& ListAllValidTimeBasedMasterQuests() const { return validTimeBased; }

    void OnMapValue(std::string_view content) override;

private:
    std::vector<Ref<MasterQuestItem>> validTimeBased;
};

}
