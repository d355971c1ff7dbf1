#pragma once
#include "engine/core/callback.h"
#include "game/analytics/custom_event_data.h"
#include "game/analytics/metric_name.h"
#include <functional>
#include <map>

namespace services {

// An event that tells how long something took, in seconds of the engine's scaled time.
class DurationMetric : public Object {
public:
    explicit DurationMetric(MetricName name) : name(name) {}
    void StartTrack(float currentTime);
    void EndTrack(float currentTime);  // raises for a time before the start
    bool IsTracking() const { return !finish; }
    float Duration() const;  // raises before the end
    void Send();
    MetricName Name() const { return name; }

protected:
    virtual void OnSend() = 0;  // builds the values and hands them to the Sender

private:
    std::string ShortName() const;  // in the log: "PlayCardShop"
    void Log(const std::string& text) const;
    const MetricName name;
    float start = 0;
    float end = 0;
    bool finish = false;
};

// One that tells nothing but this time, after the values that its family has in common.
class TimedEvent : public DurationMetric {
public:
    using Common = std::function<CustomEventData()>;
    using AddSeconds = CustomEventData& (CustomEventData::*)(float);
    TimedEvent(MetricName name, Common common, AddSeconds addSeconds)
        : DurationMetric(name), common(std::move(common)), addSeconds(addSeconds) {}

private:
    void OnSend() override;
    Common common;
    AddSeconds addSeconds;
};

// Reports what the player does. The values are built inside a guard: an event that fails is logged and lost, and play
// goes on. Each family of events has a file beside this one (general_events.h).
//     Metric::Send(MetricName::CoreloopSellItem, [&] { return BaseData(hero).Common().AddRarity(rarity); });
class Metric : public Object {
public:
    using Values = FunctionRef<CustomEventData()>;
    static constexpr const char* EQUIP_ITEM_TUT = "equipItemTut";

    Metric();  // registers the targets
    static Ref<Metric> Get();

    static void Send(MetricName name, Values values, std::string_view suffix = {});
    static void Deliver(MetricName name, Values values);  // past the Sender, straight to the engine's service
    static void Try(FunctionRef<void()> action);

    // Timed events. A start replaces the pending one of its name; Finish ends and sends it if it is still tracking.
    void Hold(const Ref<DurationMetric>& event) { pending[event->Name()] = event; }  // without a start
    void StartTrack(const Ref<DurationMetric>& event, float currentTime);
    void Finish(MetricName name, float currentTime);
    bool IsTracking(MetricName name) const;
    void EndTrack(MetricName name, float currentTime);
    void SendTracked(MetricName name);
    Ref<DurationMetric> Pending(MetricName name) const;  // none before the first start

private:
    std::map<MetricName, Ref<DurationMetric>> pending;
};

// ---- The road towards the services

class Target : public Object {
public:
    virtual void Receive(const std::string& eventName, const CustomEventData& data) = 0;
};

// The backend's analytics service, whose names have no dots.
class FirebaseTarget : public Target {
public:
    void Receive(const std::string& eventName, const CustomEventData& data) override;
};

class EngineAnalyticsTarget : public Target {
public:
    void Receive(const std::string& eventName, const CustomEventData& data) override;
};

// Where events end: it knows its targets, and hands them nothing.
struct Sender {
    static void AddTarget(const Ref<Target>& target);
    static void Send(const std::string& eventName, const CustomEventData& data) { onSend(eventName, data); }
    static inline CallbackList<std::string, CustomEventData> onSend;  // for tests, which read along
    static inline std::vector<Ref<Target>> targets;
};

}
