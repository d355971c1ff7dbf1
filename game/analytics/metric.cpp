/*
 * Carries events from the game to the analytics services and times those that last. Send resolves
 * the name, builds the values and passes both to the callbacks on Sender::onSend; Deliver hands
 * them to a new EngineAnalyticsTarget instead. Timed events wait in the pending map under their
 * name: StartTrack puts one there, and Finish ends it and sends its duration. The work runs inside
 * Try, so errors are logged and play goes on.
 */
#include "game/analytics/metric.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/io/analytics.h"
#include "game/app/dbug.h"
#include "game/app/feature.h"
#include "game/app/service.h"

namespace services {

std::string DurationMetric::ShortName() const {
    const std::string full = MetricNameMethods::Value(name);
    // "ShopAndIap.PlayCardShop" becomes "PlayCardShop". Without a dot, rfind gives npos, and
    // adding 1 wraps to 0, so the whole name is kept.
    return full.substr(full.rfind('.') + 1);
}

void DurationMetric::Log(const std::string& text) const { engine::Log("{}: {}", ShortName(), text); }

void DurationMetric::StartTrack(float currentTime) {
    Log("StartTrack@" + ToText(currentTime));
    start = currentTime;
    finish = false;
}

void DurationMetric::EndTrack(float currentTime) {
    Log("EndTrack@" + ToText(currentTime));
    // An end equal to the start is allowed and gives 0. The check comes before the fields change,
    // so a refused end leaves the event still tracking.
    if (currentTime < start) Raise(ErrorKind::InvalidOperation, "End time is less than start time");
    end = currentTime;
    finish = true;
}

float DurationMetric::Duration() const {
    if (!finish)
        Raise(ErrorKind::InvalidOperation,
              ShortName() + " hasnot been finished. May be EndTrack() has not been called.");
    return end - start;
}

void DurationMetric::Send() {
    // Duration() is evaluated for the log text, so an unfinished event raises here and never
    // reaches OnSend.
    Log("Send, duration " + ToText(Duration()));
    OnSend();
}

void TimedEvent::OnSend() {
    Metric::Send(Name(), [&] {
        CustomEventData values = common();
        // addSeconds points to the CustomEventData method that stores the time, so each event can
        // choose its own field. The method returns a reference to the local values, but the lambda
        // returns a copy.
        return (values.*addSeconds)(Duration());
    });
}

Metric::Metric() {
    Sender::AddTarget(Make<FirebaseTarget>());
    Sender::AddTarget(Make<EngineAnalyticsTarget>());
}

Ref<Metric> Metric::Get() { return app::Service::Get<Metric>(); }

void Metric::Try(FunctionRef<void()> action) { Guard(LogLevel::Error, action); }

void Metric::Send(MetricName name, Values values, std::string_view suffix) {
    // Name lookup can raise as well, so it stands inside the guard together with the building of
    // the values.
    Try([&] { Sender::Send(MetricNameMethods::Value(name).append(suffix), values()); });
}

void Metric::Deliver(MetricName name, Values values) {
    Try([&] { Make<EngineAnalyticsTarget>()->Receive(MetricNameMethods::Value(name), values()); });
}

void Metric::StartTrack(const Ref<DurationMetric>& event, float currentTime) {
    // Held before the start, so the event replaces an older one of its name even if starting it
    // fails.
    Hold(event);
    Try([&] { event->StartTrack(currentTime); });
}

Ref<DurationMetric> Metric::Pending(MetricName name) const {
    auto found = pending.find(name);
    return found == pending.end() ? nullptr : found->second;
}

bool Metric::IsTracking(MetricName name) const {
    auto event = Pending(name);
    return event && event->IsTracking();
}

void Metric::EndTrack(MetricName name, float currentTime) {
    Try([&] { Pending(name)->EndTrack(currentTime); });
}

void Metric::SendTracked(MetricName name) {
    Try([&] { Pending(name)->Send(); });
}

void Metric::Finish(MetricName name, float currentTime) {
    // An event that was never held or has already ended is skipped, so a second Finish sends
    // nothing. If EndTrack is refused, the event is unfinished, SendTracked fails in its own
    // guard, and nothing goes out.
    if (!IsTracking(name)) return;
    EndTrack(name, currentTime);
    SendTracked(name);
}

void FirebaseTarget::Receive(const std::string& eventName, const CustomEventData& data) {
    // The full name has 42 characters and Firebase allows 40, so this one event gets a shorter
    // name. The comparison uses the dotted form and must come before the dots are replaced.
    const bool tooLong = eventName == MetricNameMethods::Value(MetricName::PlayerProgressionUseHpPotionInDungeonMode);
    app::Dbug::Log(Replace(tooLong ? "PlayerProgression.UseHpPotion" : eventName, ".", "_"), " ", data.Json());
}

void EngineAnalyticsTarget::Receive(const std::string& eventName, const CustomEventData& data) {
    const std::string values = data.Json();
    const auto result = Analytics::CustomEvent(eventName, values);
    Log("{} {} {}", eventName, ToText(result), values);
}

void Sender::AddTarget(const Ref<Target>& target) {
    if (target) targets.push_back(target);
}

static void InitMetric(Context& context) {
    auto metric = Make<Metric>();
    context.injectionBinder->BindValue<Metric>(metric).CrossContext();
    // The same instance goes to the binder and to Service, so injected users and Metric::Get()
    // share one pending map.
    app::Service::Set<Metric>(metric);
}
static const app::Feature feature("analytics", InitMetric);

}
