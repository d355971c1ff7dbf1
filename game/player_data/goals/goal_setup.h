#pragma once
#include "game/config/quests/quest_rows.h"
#include "game/player_data/goals/unlockable_system.h"
#include "game/records/feature_records.h"

// What daily quests, achievements and the campaign share: goals out of a table, whose numbers lie in a hero's records.
//     DefineProperties(*system, conditions, progresses);
//     DefineMetrics(*system, table->metrics);
//     DefineEntities(*system, goals);
//     system->checkEntities();  // what was reached before is no news
namespace player_data {

// The number of a property is that of a saved progress.
class DefaultValue : public unlockable::SyncedValueProperty::Value {
public:
    explicit DefaultValue(Ref<Progress> progress) : progress(std::move(progress)) {}
    int get() const override { return progress->GetProgressValue(); }
    void set(int value) override { progress->SetProgressValue(value); }

private:
    Ref<Progress> progress;
};

struct DefaultLog : unlockable::Logger {
    void info(const unlockable::Texts&) override {}
};

// For conditions that the table has won since the record was made.
void AddMissingProgresses(const OrderedMap<config::PropertyItem>& conditions, Progresses& progresses);

// Each condition needs its progress among the saved ones; one that was never begun starts at the condition's value.
void DefineProperties(unlockable::UnlockableSystem& system, const std::vector<config::PropertyItem>& conditions,
                      const Progresses& progresses);

template <class Metric>
void DefineMetrics(unlockable::UnlockableSystem& system, const OrderedMap<Metric>& metrics) {
    for (auto& [key, metric] : metrics) system.defineMetric(metric.id, metric.PropertyIds, {});
}
template <class Goals>
void DefineEntities(unlockable::UnlockableSystem& system, const Goals& goals) {
    for (auto& goal : goals) system.defineEntity(goal->id, goal->PropertyIds, false);
}

// Screens measure a goal by its first condition.
int GoalRequirement(const config::GoalItem& goal);
int GoalProgress(const config::GoalItem& goal, const Progresses& progresses);

}
