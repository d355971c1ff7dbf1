#pragma once
#include "engine/core/callback.h"
#include "engine/core/describe.h"

namespace engine {

ENUM(AnalyticsResult, Ok = 0, AnalyticsDisabled)

// The door to an analytics service. While none listens here, events go nowhere.
struct Analytics {
    static inline CallbackList<std::string, std::string> services;  // the event's name, and its values as JSON
    static AnalyticsResult CustomEvent(const std::string& name, const std::string& values) {
        if (services.Empty()) return AnalyticsResult::AnalyticsDisabled;
        services(name, values);
        return AnalyticsResult::Ok;
    }
};

}
