/*
 * Turns changes of a hero's soul and crystal into events of gain or loss, each with its source and
 * quantity. ReportCurrenciesOf hangs one listener on each of the hero's two signals; a change then
 * picks its sender, which goes through SendChange to Metric::Send.
 */
#include "game/analytics/currency_events.h"
#include "game/analytics/metric.h"
#include "game/records/character_data.h"

namespace services {

static void SendChange(MetricName name, const CoreloopData& data, const std::string& source, int quantity) {
    Metric::Send(name, [&] { return data.Common().AddSource(source).AddQuantity(quantity); });
}

void SendCoreLoopSoulIn(const CoreloopData& data, const std::string& source, int quantity) {
    SendChange(MetricName::CoreloopSoulIn, data, source, quantity);
}
void SendCoreLoopSoulOut(const CoreloopData& data, const std::string& source, int quantity) {
    SendChange(MetricName::CoreloopSoulOut, data, source, quantity);
}
void SendCoreLoopCrystalIn(const CoreloopData& data, const std::string& source, int quantity) {
    SendChange(MetricName::CoreloopCrystalIn, data, source, quantity);
}
void SendCoreLoopCrystalOut(const CoreloopData& data, const std::string& source, int quantity) {
    SendChange(MetricName::CoreloopCrystalOut, data, source, quantity);
}

// The listeners end with their hero, who holds them.
void ReportCurrenciesOf(player_data::MainCharacterData& hero) {
    using Send = void (*)(const CoreloopData&, const std::string&, int);
    auto tell = [&hero](Send gained, Send spent) {
        // The two senders are copied because tell's parameters end when it returns; hero still
        // refers to the caller's object.
        return [&hero, gained, spent](int before, int after, const std::string& source) {
            if (after == before) return;
            // From 100 to 70 the spent sender gets 30, without a sign; the direction lies in the
            // event's name alone.
            const Send send = after > before ? gained : spent;
            send(CoreloopData(Ref(&hero)), source, std::abs(after - before));
        };
    };
    hero.OnSoulChanged.Add(tell(SendCoreLoopSoulIn, SendCoreLoopSoulOut));
    hero.OnCrystalChanged.Add(tell(SendCoreLoopCrystalIn, SendCoreLoopCrystalOut));
}

}
