/*
 * Draws a set of quests and a master quest into the hero's record, counts metrics against them and
 * marks their rewards as claimed. The record is the shared state: the unlockable system writes its
 * numbers straight into the saved progresses, so a new draw has to be followed by
 * SetupUnlockableSystem. Once the day is over UpdateMetric counts nothing, and RenewWhenDue
 * replaces the set when no reward is owed.
 */
#include "game/player_data/goals/daily_quest_logic.h"
#include "engine/core/guard.h"
#include "game/app/service.h"
#include "game/app/time_utils.h"
#include "game/config/reading/rows.h"
#include "game/ui_services/utils.h"

namespace player_data {

using app::TimeUtils;
using config::DailyQuestConfig;

void DailyQuest::Report(MetricsList metric, int value, const std::vector<std::string>& cookies) {
    if (auto logic = app::Service::Get<DailyQuestLogic>())
        Guard(LogLevel::Error, [&] { logic->UpdateMetric(metric, value, cookies); });
}

// ---- The draw

template <class T>
static T TakeAny(std::vector<T>& list) {
    // The upper bound has to be exclusive, as it is the size of the list. An empty list makes the
    // access below throw, so callers need at least one entry.
    const int place = ui_services::Utils::RandomRange(0, int(list.size()));
    T taken = list.at(std::size_t(place));
    list.erase(list.begin() + place);
    return taken;
}

// While a time-based master quest is valid, only such quests are candidates; otherwise only the
// ordinary ones are. With three ordinary quests and one for a festival, the festival quest is
// certain during its time and out of the draw for the rest.
Ref<DailyQuestConfig::MasterQuestItem> QuestPool::PickMasterQuest() const {
    const bool isSpecialDay = !config->ListAllValidTimeBasedMasterQuests().empty();
    auto all = ValuesOf(config->masterQuests);
    auto candidates = all;
    std::erase_if(candidates, [&](auto& master) {
        return isSpecialDay ? !master->IsTimeBased() || !master->IsTimeValid() : master->IsTimeBased();
    });
    // Without a candidate the whole table is drawn from, whatever the date, instead of having no
    // master quest.
    return TakeAny(candidates.empty() ? all : candidates);
}

GeneratedQuestData QuestPool::Obtain() const {
    GeneratedQuestData drawn{{}, PickMasterQuest()};
    // The master quest is drawn first because it sets how many quests go with it.
    const int count = drawn.MasterQuest->questCount;
    auto all = ValuesOf(config->quests);
    auto enabled = all;
    std::erase_if(enabled, [&](auto& quest) { return !quest->enable || (isPossible && !isPossible(*quest)); });
    // Too few suitable quests bring back the whole table, disabled and impossible ones included:
    // with 5 wanted and 4 suitable, all 5 come from the full list. A table that is itself too
    // short gives a smaller set. Each quest taken leaves the pool, so none is drawn twice.
    auto& pool = std::ssize(enabled) < count ? all : enabled;
    while (std::ssize(drawn.Quests) < count && !pool.empty()) drawn.Quests.push_back(TakeAny(pool));
    return drawn;
}

// ---- A set of quests

DailyQuestLogic::DailyQuestLogic(Ref<DailyQuestData> data, Ref<DailyQuestConfig> config, QuestFilter isPossible)
    : dailyQuestData(std::move(data)),
      dailyQuestConfig(std::move(config)),
      pool(dailyQuestConfig, std::move(isPossible)) {
    if (IsOver()) {
        // Must be gathered before the draw, which wipes the statuses that tell what is owed.
        leftOver = Owed();
        GenerateNewQuestData();
    }
    SetupUnlockableSystem();
    for (int id : dailyQuestData->questIds) Log("quest id {}", id);
}

bool DailyQuestLogic::IsOver() const {
    return TimeUtils::IsThroughNewDay(dailyQuestData->lastRefreshTimeInSeconds, TimeUtils::CurrentTimeInSecond());
}

ItemList DailyQuestLogic::Owed() const {
    ItemList rewards;
    for (auto& quest : dailyQuestConfig->GetAllDailyQuest(dailyQuestData->questIds))
        if (dailyQuestData->IsWaiting(quest->id)) rewards.push_back(quest->GetReward());
    // A master quest that the table no longer has is not found and owes nothing.
    const auto* master = dailyQuestConfig->masterQuests.Find(std::to_string(dailyQuestData->masterQuestId));
    if (master && dailyQuestData->IsUnlockMasterQuest() && !dailyQuestData->IsClaimedMasterQuest())
        rewards.push_back((*master)->GetReward());
    return rewards;
}

// Replaces the set without asking what is still unclaimed; RenewWhenDue is the entry that checks
// this first.
void DailyQuestLogic::ManualResetQuest() {
    GenerateNewQuestData();
    SetupUnlockableSystem();
}

void DailyQuestLogic::RenewWhenDue() {
    if (IsOver() && Owed().empty()) ManualResetQuest();
}

void DailyQuestLogic::GenerateNewQuestData() {
    const auto drawn = pool.Obtain();
    auto& data = *dailyQuestData;
    data.lastRefreshTimeInSeconds = TimeUtils::CurrentTimeInSecond();
    data.questIds.clear();
    // Old progress must go, or a condition drawn again would start with the number from its last
    // time.
    data.progresses.clear();
    data.questStatuses.clear();
    for (auto& quest : drawn.Quests) {
        data.questIds.push_back(quest->id);
        for (auto& condition : quest->PropertyItems) data.AddProgress(Progress::NotReadyProgress(condition.id));
        // The key is the id as text, and both UpdateMetric and ClaimQuest look the status up by
        // it.
        data.questStatuses[std::to_string(quest->id)] = {.questId = quest->id};
    }
    data.masterQuestId = drawn.MasterQuest->id;
    data.masterQuestStatus = {.questId = drawn.MasterQuest->id};
}

void DailyQuestLogic::SetupUnlockableSystem() {
    DailyQuestConfig::Quests quests;
    std::vector<config::PropertyItem> conditions;
    for (auto& [key, quest] : dailyQuestConfig->quests) {
        // Only drawn quests are defined, as the others have no saved progress and DefineProperties
        // would raise an error for them.
        if (std::ranges::count(dailyQuestData->questIds, quest->id) == 0) continue;
        quests.push_back(quest);
        conditions.insert(conditions.end(), quest->PropertyItems.begin(), quest->PropertyItems.end());
    }
    // A fresh system, since definitions are added by id and those of the former quests would stay
    // in the old one. Subscribers aren't lost: the events belong to the logic.
    unlockableSystem = Make<unlockable::UnlockableSystem>(Make<DefaultLog>());
    DefineProperties(*unlockableSystem, conditions, dailyQuestData->progresses);
    // These rows also name conditions of quests that weren't drawn. The system skips a property it
    // doesn't know, so they do no harm.
    DefineMetrics(*unlockableSystem, dailyQuestConfig->metrics);
    DefineEntities(*unlockableSystem, quests);
    unlockableSystem->checkEntities();
}

// ---- Fulfilling them

DailyQuestLogic::Entities DailyQuestLogic::UpdateMetric(DailyQuest::MetricsList metric, int value,
                                                        const std::vector<std::string>& cookies) {
    if (IsOver()) return {};
    unlockableSystem->updateMetric(int(metric), value, cookies);
    auto fulfilled = unlockableSystem->checkEntities();
    for (auto& quest : fulfilled) {
        // Saved before the event goes out, so a subscriber that reads the record finds the quest
        // unlocked.
        dailyQuestData->questStatuses.At(std::to_string(quest->id)).isUnlock = true;
        onQuestUnlockedEvent(quest->id);
    }
    UnlockMasterQuestWhenAllAre();
    return fulfilled;
}

bool DailyQuestLogic::WouldFulfilOne(DailyQuest::MetricsList metric) const {
    if (IsOver()) return false;
    const std::vector<int> fed = config::RowOf(dailyQuestConfig->metrics, int(metric)).PropertyIds;
    return std::ranges::any_of(dailyQuestConfig->GetAllDailyQuest(dailyQuestData->questIds), [&](auto& quest) {
        const int reached = DailyQuestUtils::GetDailyQuestProgress(*quest, *dailyQuestData);
        // Equality leaves out quests that are already fulfilled: with 5 required, 4 reached gives
        // true, while 3 or 5 gives false.
        return Holds(fed, quest->id) && reached + 1 == DailyQuestUtils::GetDailyQuestRequire(*quest);
    });
}

void DailyQuestLogic::UnlockMasterQuestWhenAllAre() {
    auto& master = dailyQuestData->masterQuestStatus;
    // The flag keeps the event to one per draw. With 5 quests, 4 unlocked ones return here and the
    // fifth goes on.
    if (master.isUnlock || dailyQuestData->GetListQuestUnlocked() < std::ssize(dailyQuestData->questIds)) return;
    master.isUnlock = true;
    onMasterQuestUnlockedEvent();
}

// ---- Rewards

bool DailyQuestLogic::ClaimQuest(int questId) {
    const std::string name = fmt::format("Quest id '{}'", questId);
    if (auto* status = dailyQuestData->questStatuses.Find(std::to_string(questId))) return Claim(*status, name);
    LogError("{} not existed", name);
    return false;
}

bool DailyQuestLogic::ClaimMasterQuest() { return Claim(dailyQuestData->masterQuestStatus, "Master quest is"); }

bool DailyQuestLogic::Claim(DailyQuestStatus& status, const std::string& name) {
    if (!status.isUnlock || status.isClaimed) {
        LogError("{} {}", name, status.isUnlock ? "already claimed" : "not unlocked, cannot be claimed");
        return false;
    }
    // Marked before the renewal, because Owed would otherwise count this very reward and hold the
    // new draw back.
    status.isClaimed = true;
    // After midnight this may clear the statuses, so `status` must not be used past this point. A
    // caller that needs the quest for its reward should fetch it before claiming, as the record
    // may hold another set afterwards.
    RenewWhenDue();
    return true;
}

DailyQuestConfig::Quests& DailyQuestUtils::SortDailyQuest(DailyQuestConfig::Quests& quests) {
    std::ranges::stable_sort(quests, {}, &QuestItem::order);
    return quests;
}

}
