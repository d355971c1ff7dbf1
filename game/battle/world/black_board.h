#pragma once
#include "engine/core/callback.h"
#include <functional>
#include <map>
#include <string>

namespace battle {
using namespace engine;

class Trigger;

// Objects that unrelated parts of a battle share by name.
class BlackBoard {
public:
    void SetEntry(std::string_view name, const Ref<Object>& intel);
    const Ref<Object>& GetEntry(std::string_view name) const;  // may be none
    template <class T>
    Ref<T> GetEntry(std::string_view name) const {  // raises when the entry is something else
        const Ref<Object>& entry = GetEntry(name);
        if (!entry) return {};
        auto wanted = Cast<T>(entry);
        if (!wanted) WrongType(name, typeid(T));
        return wanted;
    }
    void RemoveEntry(std::string_view name);
    void AtomicOperateOnEntry(const std::function<void(BlackBoard&)>& operation) { operation(*this); }
    void ClearEntry();  // triggers go too, without firing

    void AddTrigger(const Ref<Trigger>& trigger, bool evaluateNow = false);
    void RemoveTrigger(const Ref<Trigger>& trigger);
    std::vector<Ref<Trigger>>& TriggerList(std::string_view name);  // raises for a name that was never watched

private:
    [[noreturn]] static void WrongType(std::string_view name, const std::type_info& wanted);
    std::vector<Ref<Trigger>> Watchers(std::string_view name) const;
    std::map<std::string, Ref<Object>, std::less<>> intelligence;
    std::map<std::string, std::vector<Ref<Trigger>>, std::less<>> triggers;
};

enum class TriggerStateType { ValueAdded = 1, ValueRemoved = 16, ValueChanged = 256, TriggerAdded = 4096 };

// Fires when an entry that it watches is added, changed or removed, but not for what it writes itself.
class Trigger : public RegionObject {
public:
    explicit Trigger(std::vector<std::string> names) : WorldPropertiesMonitored(std::move(names)) {}
    void Fire(TriggerStateType reason);
    void RemoveThisTrigger();

    const std::vector<std::string> WorldPropertiesMonitored;
    BlackBoard* blackBoard = nullptr;
    TriggerStateType triggerStateType{};
    bool IsFired = false;  // only while it fires
    CallbackList<Ref<Trigger>> OnFire;

protected:
    virtual bool CheckConditionToFire() { return true; }
    virtual void CalledOnFire(TriggerStateType) {}
};

class TriggerMultiCondition : public Trigger {
public:
    using Condition = std::function<bool(BlackBoard&, TriggerStateType)>;
    TriggerMultiCondition(Condition condition, Callback<TriggerStateType> onFire, std::vector<std::string> names)
        : Trigger(std::move(names)), condition(std::move(condition)), onFire(std::move(onFire)) {}

private:
    bool CheckConditionToFire() override { return condition(*blackBoard, triggerStateType); }
    void CalledOnFire(TriggerStateType reason) override { onFire(reason); }
    Condition condition;
    Callback<TriggerStateType> onFire;
};

class SimpleTrigger : public TriggerMultiCondition {
public:
    SimpleTrigger(std::string name, Condition condition, Callback<TriggerStateType> onFire = {})
        : TriggerMultiCondition(std::move(condition), std::move(onFire), {std::move(name)}) {}
};

}
