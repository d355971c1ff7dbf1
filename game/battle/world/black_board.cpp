#include "game/battle/world/black_board.h"

namespace battle {

static void FireAll(const std::vector<Ref<Trigger>>& triggers, TriggerStateType reason) {
    for (const auto& trigger : triggers)
        if (trigger && !trigger->IsFired) trigger->Fire(reason);
}

void BlackBoard::SetEntry(std::string_view name, const Ref<Object>& intel) {
    bool added = intelligence.insert_or_assign(std::string(name), intel).second;
    FireAll(Watchers(name), added ? TriggerStateType::ValueAdded : TriggerStateType::ValueChanged);
}

const Ref<Object>& BlackBoard::GetEntry(std::string_view name) const {
    static const Ref<Object> none;
    auto found = intelligence.find(name);
    return found == intelligence.end() ? none : found->second;
}

void BlackBoard::WrongType(std::string_view name, const std::type_info& wanted) {
    Raise(ErrorKind::InvalidCast, fmt::format("The blackboard's entry '{}' is no {}", name, TypeName(wanted)));
}

void BlackBoard::RemoveEntry(std::string_view name) {
    intelligence.erase(std::string(name));
    FireAll(Watchers(name), TriggerStateType::ValueRemoved);
}

void BlackBoard::ClearEntry() {
    auto entries = std::exchange(intelligence, {});  // whatever ends with them finds the board empty
    triggers.clear();
}

void BlackBoard::AddTrigger(const Ref<Trigger>& trigger, bool evaluateNow) {
    trigger->blackBoard = this;
    for (const auto& name : trigger->WorldPropertiesMonitored) triggers[name].push_back(trigger);
    if (evaluateNow) FireAll({trigger}, TriggerStateType::TriggerAdded);
}

void BlackBoard::RemoveTrigger(const Ref<Trigger>& trigger) {
    for (const auto& name : trigger->WorldPropertiesMonitored) {
        auto& list = TriggerList(name);
        if (auto found = std::ranges::find(list, trigger); found != list.end()) list.erase(found);
    }
}

std::vector<Ref<Trigger>>& BlackBoard::TriggerList(std::string_view name) {
    auto found = triggers.find(name);
    if (found == triggers.end()) Raise(ErrorKind::MissingKey, fmt::format("No trigger watches '{}'", name));
    return found->second;
}

std::vector<Ref<Trigger>> BlackBoard::Watchers(std::string_view name) const {
    auto found = triggers.find(name);
    return found == triggers.end() ? std::vector<Ref<Trigger>>() : found->second;
}

void Trigger::Fire(TriggerStateType reason) {
    struct Firing {
        bool& isFired;
        ~Firing() { isFired = false; }
    } firing{IsFired = true};
    triggerStateType = reason;
    if (!CheckConditionToFire()) return;
    CalledOnFire(reason);
    OnFire(this);
}

void Trigger::RemoveThisTrigger() {
    if (!blackBoard) RaiseNone(typeid(BlackBoard));
    blackBoard->RemoveTrigger(this);
}

}
