#pragma once
#include "engine/core/dictionary.h"
#include "engine/core/ref.h"

// A small rule engine that turns counted events into reached goals. An event is a metric, which adds to the numbers of
// its properties; a goal is an entity, which unlocks once all of its properties are active.
//     system.defineSyncedValueProperty(7, number, Make<Cookies::ActiveIfGreaterThanOrEqual>(), 20, 0, {}, {"boss"});
//     system.defineMetric(monstersKilled, {7}, {});
//     system.defineEntity(1, {7}, false);
//     system.updateMetric(monstersKilled, 1, {"boss"});
//     for (auto& goal : system.checkEntities()) Celebrate(goal->id);
namespace player_data::unlockable {
using namespace engine;

using Ids = std::vector<int>;
using Texts = std::vector<std::string>;

namespace Cookies {

class ActivationRule : public Object {
public:
    virtual bool IsActive(int propertyValue, int activationValue) const = 0;
    virtual bool IsNewValueAllowed(int currentValue, int newValue) const = 0;
    virtual std::string toString() const = 0;
};

struct ActiveIfGreaterThan : ActivationRule {
    bool IsActive(int value, int activation) const override { return value > activation; }
    bool IsNewValueAllowed(int current, int next) const override { return next >= current; }
    std::string toString() const override { return "ActiveIfGreaterThan{}"; }
};
struct ActiveIfGreaterThanOrEqual : ActivationRule {
    bool IsActive(int value, int activation) const override { return value >= activation; }
    bool IsNewValueAllowed(int current, int next) const override { return next >= current; }
    std::string toString() const override { return "ActiveIfGreaterThanOrEqual{}"; }
};
struct ActiveIfLessThan : ActivationRule {
    bool IsActive(int value, int activation) const override { return value < activation; }
    bool IsNewValueAllowed(int current, int next) const override { return next < current; }
    std::string toString() const override { return "ActiveIfLessThan{}"; }
};

// Whether an event with these qualifying texts, its cookies, counts for a property with those.
class CookiesMatcher : public Object {
public:
    virtual bool Match(const Texts& propertyCookies, const Texts& updateCookies) const = 0;
};
struct DefaultCookiesMatcher : CookiesMatcher {
    bool Match(const Texts& ofProperty, const Texts& ofUpdate) const override { return ofProperty == ofUpdate; }
};

struct EntityNotFoundException : Error {
    explicit EntityNotFoundException(int id);
};
struct MetricNotFoundException : Error {
    explicit MetricNotFoundException(int id);
};
struct PropertyNotFoundException : Error {
    explicit PropertyNotFoundException(int id);
};
struct NotAllowedNewValueException : Error {
    NotAllowedNewValueException(int propertyId, int delta, int currentValue, int newValue);
    int propertyId, currentValue, newValue;
};

}

class Logger : public Object {
public:
    virtual void info(const Texts& values) = 0;
};

struct Entity : Object {
    Entity(int id, Ids properties, bool unlocked);
    std::string toString() const;

    int id;
    Ids properties;
    bool unlocked;
};

struct Metric : Object {
    Metric(int id, Ids properties, Texts tags);
    std::string toString() const;

    int id;
    Ids properties;
    Texts tags;
};

class Property : public Object {
public:
    virtual int getId() const = 0;
    virtual bool isActive() const = 0;
    virtual int getValue() const = 0;
    virtual void setValue(int value) = 0;
    virtual const Texts& getTags() const = 0;
    virtual const Texts& getCookies() const = 0;
    virtual void reset() = 0;
    virtual const Cookies::ActivationRule& getActivationRule() const = 0;
};

// A property whose number lives elsewhere, in the records of the one who defines it.
class SyncedValueProperty : public Property {
public:
    class Value : public Object {
    public:
        virtual int get() const = 0;
        virtual void set(int value) = 0;
    };

    SyncedValueProperty(int id, Ref<Value> syncedValue, Ref<Cookies::ActivationRule> activationRule,
                        int activationValue, int initialValue, Texts tags, Texts cookies);
    int getId() const override { return id; }
    bool isActive() const override { return activationRule->IsActive(getValue(), activationValue); }
    int getValue() const override { return syncedValue->get(); }
    void setValue(int value) override { syncedValue->set(value); }
    const Texts& getTags() const override { return tags; }
    const Texts& getCookies() const override { return cookies; }
    void reset() override { syncedValue->set(initialValue); }
    const Cookies::ActivationRule& getActivationRule() const override { return *activationRule; }
    std::string toString() const;

private:
    int id;
    Ref<Value> syncedValue;
    Ref<Cookies::ActivationRule> activationRule;
    int activationValue;
    int initialValue;
    Texts tags;
    Texts cookies;
};

class UnlockableSystem : public Object {
public:
    using Entities = std::vector<Ref<Entity>>;
    using Properties = std::vector<Ref<Property>>;

    explicit UnlockableSystem(Ref<Logger> logger = {}) : logger(std::move(logger)) {}

    // A second definition of an id replaces the first and takes its place in the order.
    Ref<Property> defineSyncedValueProperty(int id, Ref<SyncedValueProperty::Value> value,
                                            Ref<Cookies::ActivationRule> rule, int activationValue, int initialValue,
                                            Texts tags, Texts cookies);
    Ref<Metric> defineMetric(int id, Ids properties, Texts tags);
    Ref<Entity> defineEntity(int id, Ids properties, bool unlocked);
    void setCookiesMatcher(Ref<Cookies::CookiesMatcher> matcher) { cookiesMatcher = std::move(matcher); }

    // Events. A number that its rule refuses raises; what was added before that stays.
    void updateMetric(int metricId, int value, const Texts& cookies);
    void updateMetricWithPreferredProperties(int metricId, int value, const Texts& cookies, const Ids& preferred);
    void addPropertyValue(int propertyId, int delta);
    void addPropertiesValue(const Ids& propertyIds, int delta);

    // Goals: each is reported by one check in its life.
    Entities checkEntities();
    Ref<Entity> checkEntityById(int id);

    // Look-ups raise for an id that was never defined.
    Ref<Entity> getEntityById(int id) const;
    Ref<Property> getPropertyById(int id) const;
    Ref<Metric> getMetricById(int id) const;
    const Dictionary<int, Ref<Entity>>& getEntities() const { return entities; }
    const Dictionary<int, Ref<Property>>& getProperties() const { return properties; }
    int getPropertyValue(int id) const { return getPropertyById(id)->getValue(); }
    void setPropertyValue(int id, int value) { getPropertyById(id)->setValue(value); }  // whatever its rule says
    Properties findPropertiesByMetricId(int metricId, const Texts& cookies) const;
    Properties FindPropertiesByMetricIdWithoutCookies(int metricId) const;

    Properties resetProperties(const Texts& tags);  // those with any of these tags
    void dump() const {}

private:
    bool TryUnlock(Entity& entity) const;
    void Inform(std::string message) const;

    Ref<Cookies::CookiesMatcher> cookiesMatcher = Make<Cookies::DefaultCookiesMatcher>();
    Dictionary<int, Ref<Entity>> entities;
    Dictionary<int, Ref<Property>> properties;
    Dictionary<int, Ref<Metric>> metrics;
    Ref<Logger> logger;
};

}
