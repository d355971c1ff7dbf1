/*
 * Copies, fills and looks up the records of the settings. AIEditorTools::Get reads the shipped
 * settings once and completes their class tables from the registered classes; the same object is
 * then handed to every caller. Lookups scan flat lists for the mob type and return shared records,
 * and those for delays and advance settings add a default record when there is none.
 */
#include "game/battle/ai/ai_config.h"
#include "engine/scene/assets.h"
#include "game/battle/ai/conditions/condition.h"

namespace battle {

namespace {

const Registered<AIEditorTools> settings;

template <class T>
Ref<T> ShallowCopy(const T& record) {
    // CopyFields copies references as they are, so lists inside the copy are its own, but the
    // records they refer to remain shared with the original.
    auto copy = Make<T>();
    CopyFields(*copy, record);
    return copy;
}

template <class T>
Ref<T> FindOrAdd(std::vector<Ref<T>>& records, std::string_view mobType) {
    for (const Ref<T>& record : records)
        if (record->mobType == mobType) return record;
    // The new record stays in the list, so the next call for this mob type returns the same one.
    return records.emplace_back(Make<T>(std::string(mobType)));
}

template <class Row, class Kind>
Row* FindRow(std::vector<Row>& rows, Kind type) {
    auto found = std::ranges::find(rows, type, &Row::type);
    return found == rows.end() ? nullptr : &*found;
}

}

// ---- Records

Ref<ActionTriggerConfig> ActionTriggerConfig::Clone() const { return ShallowCopy(*this); }
Ref<ConditionConfig> ConditionConfig::Clone() const { return ShallowCopy(*this); }
Ref<AIBuffConfig> AIBuffConfig::Clone() const { return ShallowCopy(*this); }
Ref<ActionConfig> ActionConfig::Clone() const { return ShallowCopy(*this); }
Ref<NewAIAdvanceConfig> NewAIAdvanceConfig::Clone() const { return ShallowCopy(*this); }
Ref<NewAIDelayEnableConfig> NewAIDelayEnableConfig::Clone() const { return ShallowCopy(*this); }

ActionConfig::ActionConfig(std::string mobType, ActionName name)
    : actionName(name), mobType(std::move(mobType)), score(AITools::GetDefaultPriority(name)) {
    InitDefaultScore();
}

void ActionConfig::InitDefaultScore() {
    // Every new action thus starts with ALLIANCE at value 0 and PLAYER at value 1.
    group.push_back({});
    tag.push_back({.value = 1});
}

void NewAIAdvanceConfig::InitDefaultScore() {
    // Replaces the field's default of 0.
    viewRange = 1000000;
    group.clear();
    tag.push_back({.value = 1});
}

void NewAIAdvanceConfig::AddStateEffect(AIFlag flag) {
    // Keeps one entry per flag; an existing path is left alone.
    if (std::ranges::count(stateEffects, flag, &AIStateEffect::flag) == 0) stateEffects.push_back({flag, ""});
}

AIStateEffect NewAIAdvanceConfig::GetStateEffect(AIFlag flag) const {
    auto found = std::ranges::find(stateEffects, flag, &AIStateEffect::flag);
    // A flag without an entry gets a temporary one that isn't stored.
    return found == stateEffects.end() ? AIStateEffect{flag, ""} : *found;
}

// ---- The settings

const Ref<AIEditorTools>& AIEditorTools::Get() {
    static const Ref<AIEditorTools> shipped = [] {
        auto read = Assets::Settings<AIEditorTools>();
        // Runs within the first call, so a class registered after that gets no row. A row from the
        // settings wins over the registered name.
        for (const auto& known : ActionClasses::All()) read->AddActionNameToClassConfig(known.kind, known.name);
        for (const auto& known : ConditionClasses::All()) read->AddConditionTypeToClassConfig(known.kind, known.name);
        return read;
    }();
    return shipped;
}

ActionConfigs AIEditorTools::GetActionConfigs(std::string_view mobType) const {
    ActionConfigs found;
    // Keeps the order of `dic`, which decides which of several actions of one class is the first.
    for (const Ref<ActionConfig>& record : dic)
        if (record->mobType == mobType) found.push_back(record);
    return found;
}

Ref<ActionConfig> AIEditorTools::GetActionConfigById(std::string_view mobType, int actionId) const {
    for (const Ref<ActionConfig>& record : dic)
        if (record->mobType == mobType && record->id == actionId) return record;
    return {};
}

Ref<NewAIDelayEnableConfig> AIEditorTools::GetDelayEnableConfig(std::string_view mobType) {
    return FindOrAdd(delayEnable, mobType);
}

Ref<NewAIAdvanceConfig> AIEditorTools::GetAdvanceConfig(std::string_view mobType) {
    return FindOrAdd(AdvanceConfigs, mobType);
}

ActionNameToClassConfig* AIEditorTools::GetActionNameToClassConfig(ActionName type) {
    return FindRow(ActionNameToClassConfigs, type);
}

ConditionTypeToClassConfig* AIEditorTools::GetConditionTypeToClassConfig(ConditionType type) {
    return FindRow(ConditionTypeToClassConfigs, type);
}

}
