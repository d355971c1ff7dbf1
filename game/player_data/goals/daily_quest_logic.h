#pragma once
#include "game/config/quests/daily_quest_config.h"
#include "game/player_data/goals/goal_setup.h"

namespace player_data {

namespace DailyQuest {

// What daily quests count. Specific monsters are told apart by their id, as the only cookie.
ENUM(MetricsList, GAIN_GOLD = 0, WIN_ANY_DUNGEON, UPGRADE_ANY_SKILL, ENHANCE_ANY_EQUIPMENT, KILL_ANY_MONSTER,
     USE_SPECIFIC_SKILL, KILL_ANY_BOSS, DIE, OBTAIN_ANY_EQUIPMENT, WATCH_ANY_VIDEO, SPEND_SOUL, SPEND_CRYSTAL,
     KILL_SPECIFIC_MONSTER, SAVE_GAME, ENTER_ARENA, ENTER_RAID, ENHANCE_ANY_PET, SALVAGE_ANY_EQUIPMENT,
     ENHANCE_ANY_MASTERY)
using enum MetricsList;

// Tells the current hero's quests what he has done: DailyQuest::Report(DailyQuest::SPEND_SOUL, price).
// Without a hero in play it does nothing, and a failure is only logged: it never undoes what was done.
void Report(MetricsList metric, int value, const std::vector<std::string>& cookies = {});

}

// What one draw from the pool gives.
struct GeneratedQuestData {
    config::DailyQuestConfig::Quests Quests;
    Ref<config::DailyQuestConfig::MasterQuestItem> MasterQuest;
};

// Which quests a hero can fulfil by now; none: all.
using QuestFilter = std::function<bool(const config::DailyQuestConfig::QuestItem& quest)>;

class QuestPool {
public:
    explicit QuestPool(Ref<config::DailyQuestConfig> config, QuestFilter isPossible = {})
        : config(std::move(config)), isPossible(std::move(isPossible)) {}
    GeneratedQuestData Obtain() const;

private:
    Ref<config::DailyQuestConfig::MasterQuestItem> PickMasterQuest() const;
    Ref<config::DailyQuestConfig> config;
    QuestFilter isPossible;
};

// The current hero's quests of the day. At midnight they stop counting, and others take their place as soon as nothing
// that was reached still waits for its claim. A logic made after midnight doesn't wait: `leftOver` then has the rewards
// that weren't claimed, and the code that has made the logic pays them.
class DailyQuestLogic : public Object {
public:
    using Entities = unlockable::UnlockableSystem::Entities;

    DailyQuestLogic(Ref<DailyQuestData> data, Ref<config::DailyQuestConfig> config, QuestFilter isPossible = {});

    Entities UpdateMetric(DailyQuest::MetricsList metric, int value, const std::vector<std::string>& cookies = {});
    void ManualResetQuest();
    void RenewWhenDue();                                        // after midnight, and after each claim
    bool IsOver() const;                                        // drawn on an earlier day: nothing counts any more
    bool WouldFulfilOne(DailyQuest::MetricsList metric) const;  // if it were counted once more

    // Both mark the reward as taken and say whether it could be; the caller grants it.
    bool ClaimQuest(int questId);
    bool ClaimMasterQuest();

    ItemList leftOver;

    CallbackList<int> onQuestUnlockedEvent;  // with its id
    CallbackList<> onMasterQuestUnlockedEvent;

private:
    ItemList Owed() const;
    void GenerateNewQuestData();
    void SetupUnlockableSystem();
    void UnlockMasterQuestWhenAllAre();
    bool Claim(DailyQuestStatus& status, const std::string& name);

    Ref<DailyQuestData> dailyQuestData;
    Ref<config::DailyQuestConfig> dailyQuestConfig;
    QuestPool pool;
    Ref<unlockable::UnlockableSystem> unlockableSystem;
};

// How screens see a quest.
namespace DailyQuestUtils {
using QuestItem = config::DailyQuestConfig::QuestItem;

inline int GetDailyQuestRequire(const QuestItem& quest) { return GoalRequirement(quest); }
inline int GetDailyQuestProgress(const QuestItem& quest, const DailyQuestData& data) {
    return GoalProgress(quest, data.progresses);
}
inline bool CanClaimDailyQuest(const QuestItem& quest, const DailyQuestData& data) { return data.IsCanClaim(quest.id); }
inline bool IsClaimedDailyQuest(const QuestItem& quest, const DailyQuestData& data) { return data.IsClaimed(quest.id); }

inline bool CanClaimMasterQuest(const DailyQuestData& data) { return data.IsUnlockMasterQuest(); }
inline bool IsClaimedMasterQuest(const DailyQuestData& data) { return data.IsClaimedMasterQuest(); }
inline int GetMasterQuestRequire(const DailyQuestData& data) { return int(data.questIds.size()); }
inline int GetMasterQuestProgress(const DailyQuestData& data) { return data.GetListQuestUnlocked(); }

config::DailyQuestConfig::Quests& SortDailyQuest(config::DailyQuestConfig::Quests& quests);
}

}
