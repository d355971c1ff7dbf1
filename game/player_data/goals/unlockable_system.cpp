/*
 * Counts events towards goals in three layers joined by id: a metric names the properties it
 * feeds, a property holds a number and the rule that makes it active, and an entity is unlocked
 * when its properties all are active. Updating a metric changes numbers only; checkEntities has to
 * follow to find out what was reached. Ids are resolved at use, so definitions may come in
 * whatever order, but an entity's properties must exist by the first check.
 */
#include "game/player_data/goals/unlockable_system.h"
#include "game/records/saturated.h"
#include <fmt/ranges.h>

namespace player_data::unlockable {

namespace Cookies {

EntityNotFoundException::EntityNotFoundException(int id)
    : Error(ErrorKind::MissingKey, fmt::format("Entity id {}", id)) {}
MetricNotFoundException::MetricNotFoundException(int id)
    : Error(ErrorKind::MissingKey, fmt::format("Metric id {}", id)) {}
PropertyNotFoundException::PropertyNotFoundException(int id)
    : Error(ErrorKind::MissingKey, fmt::format("Property id {}", id)) {}
// The message gives the delta that was refused; the values before and after it are in the fields.
NotAllowedNewValueException::NotAllowedNewValueException(int propertyId, int delta, int currentValue, int newValue)
    : Error(ErrorKind::InvalidOperation, fmt::format("Property id '{}' value '{}'", propertyId, delta)),
      propertyId(propertyId),
      currentValue(currentValue),
      newValue(newValue) {}

}

// ---- What is defined

Entity::Entity(int id, Ids properties, bool unlocked) : id(id), properties(std::move(properties)), unlocked(unlocked) {}
std::string Entity::toString() const {
    return fmt::format("Entity{{id={}, properties={}, unlocked={}}}", id, properties, unlocked);
}

Metric::Metric(int id, Ids properties, Texts tags) : id(id), properties(std::move(properties)), tags(std::move(tags)) {}
std::string Metric::toString() const {
    return fmt::format("Metric{{id='{}', properties={}, tags={}}}", id, properties, tags);
}

SyncedValueProperty::SyncedValueProperty(int id, Ref<Value> value, Ref<Cookies::ActivationRule> rule,
                                         int activationValue, int initialValue, Texts tags, Texts cookies)
    : id(id),
      syncedValue(std::move(value)),
      activationRule(std::move(rule)),
      activationValue(activationValue),
      initialValue(initialValue),
      tags(std::move(tags)),
      cookies(std::move(cookies)) {
    // Tests the members, since the parameters have been moved from by now.
    if (!syncedValue) Raise(ErrorKind::NullReference, "Synced value cannot be null");
    if (!activationRule) Raise(ErrorKind::NullReference, "Activation rule cannot be null");
}
std::string SyncedValueProperty::toString() const {
    return fmt::format(
        "Property{{id={}, syncedValue={}, activationRule={}, activationValue={}, initialValue={}, tags={}, "
        "cookies={}}}",
        id, syncedValue->get(), activationRule->toString(), activationValue, initialValue, tags, cookies);
}

Ref<Property> UnlockableSystem::defineSyncedValueProperty(int id, Ref<SyncedValueProperty::Value> value,
                                                          Ref<Cookies::ActivationRule> rule, int activationValue,
                                                          int initialValue, Texts tags, Texts cookies) {
    // Defining an id again replaces the earlier property. A reference handed out before then still
    // points to the old one, which the system no longer updates.
    return properties[id] = Make<SyncedValueProperty>(id, std::move(value), std::move(rule), activationValue,
                                                      initialValue, std::move(tags), std::move(cookies));
}
Ref<Metric> UnlockableSystem::defineMetric(int id, Ids propertyIds, Texts tags) {
    return metrics[id] = Make<Metric>(id, std::move(propertyIds), std::move(tags));
}
Ref<Entity> UnlockableSystem::defineEntity(int id, Ids propertyIds, bool unlocked) {
    // An entity defined as unlocked is never tested and so never reported as reached.
    return entities[id] = Make<Entity>(id, std::move(propertyIds), unlocked);
}

// ---- Look-ups

template <class Missing, class T>
static Ref<T> Find(const Dictionary<int, Ref<T>>& defined, int id) {
    // The caller names the exception type and the entry type follows from the dictionary, which
    // lets the three look-ups share this code.
    auto* found = defined.Find(id);
    if (!found) throw Missing(id);
    return *found;
}
Ref<Entity> UnlockableSystem::getEntityById(int id) const {
    return Find<Cookies::EntityNotFoundException>(entities, id);
}
Ref<Property> UnlockableSystem::getPropertyById(int id) const {
    return Find<Cookies::PropertyNotFoundException>(properties, id);
}
Ref<Metric> UnlockableSystem::getMetricById(int id) const {
    return Find<Cookies::MetricNotFoundException>(metrics, id);
}

// An unknown metric throws, but an unknown property is only logged and skipped. Daily quests
// depend on that, because their metrics also list conditions of quests that weren't drawn.
UnlockableSystem::Properties UnlockableSystem::findPropertiesByMetricId(int metricId, const Texts& cookies) const {
    Properties found;
    for (int id : getMetricById(metricId)->properties) {
        auto* property = properties.Find(id);
        if (!property) Inform(fmt::format("No property found for metric id '{}' cookies '{}'", metricId, cookies));
        else if (cookiesMatcher->Match((*property)->getCookies(), cookies)) found.push_back(*property);
    }
    return found;
}
// Gives what the metric could feed under whatever cookies, by the same treatment of unknown ids.
UnlockableSystem::Properties UnlockableSystem::FindPropertiesByMetricIdWithoutCookies(int metricId) const {
    Properties found;
    for (int id : getMetricById(metricId)->properties) {
        if (auto* property = properties.Find(id)) found.push_back(*property);
        else Inform(fmt::format("No property found for metric id '{}'", metricId));
    }
    return found;
}

void UnlockableSystem::Inform(std::string message) const {
    if (logger) logger->info({std::move(message)});
}

// ---- Events

void UnlockableSystem::updateMetric(int metricId, int value, const Texts& cookies) {
    // Properties are updated one after another, so one whose rule refuses the value throws and
    // leaves those before it changed.
    for (auto& property : findPropertiesByMetricId(metricId, cookies)) addPropertyValue(property->getId(), value);
}
void UnlockableSystem::updateMetricWithPreferredProperties(int metricId, int value, const Texts& cookies,
                                                           const Ids& preferred) {
    // Narrows the matches to the preferred ids; a preferred property that the metric doesn't feed,
    // or whose cookies don't match, gets nothing.
    for (auto& property : findPropertiesByMetricId(metricId, cookies))
        if (std::ranges::count(preferred, property->getId()) > 0) addPropertyValue(property->getId(), value);
}

void UnlockableSystem::addPropertyValue(int propertyId, int delta) {
    auto property = getPropertyById(propertyId);
    const int current = property->getValue();
    // The sum is made in 64 bits, so that two large ints can't overflow before Saturated brings
    // the result back into range.
    const int next = Saturated(std::int64_t(current) + delta);
    // The rule is asked before the write, so a refused value leaves the property as it was.
    if (!property->getActivationRule().IsNewValueAllowed(current, next))
        throw Cookies::NotAllowedNewValueException(propertyId, delta, current, next);
    property->setValue(next);
}
void UnlockableSystem::addPropertiesValue(const Ids& propertyIds, int delta) {
    // Looks up each id first, so an unknown one throws before a number has changed. A refusal by a
    // rule can still stop the second loop halfway.
    for (int id : propertyIds) getPropertyById(id);
    for (int id : propertyIds) addPropertyValue(id, delta);
}

UnlockableSystem::Properties UnlockableSystem::resetProperties(const Texts& tags) {
    Properties changed;
    for (auto& [id, property] : properties) {
        // One shared tag is enough, and a property without tags is never reset. Entities aren't
        // touched: a goal unlocked earlier stays so after its numbers go back.
        if (std::ranges::find_first_of(property->getTags(), tags) == property->getTags().end()) continue;
        property->reset();
        changed.push_back(property);
    }
    return changed;
}

// ---- Goals

bool UnlockableSystem::TryUnlock(Entity& entity) const {
    const auto active =
        std::ranges::count_if(entity.properties, [&](int id) { return getPropertyById(id)->isActive(); });
    // With 2 of 3 properties active the entity stays locked. One without properties compares 0
    // with 0 and unlocks at its first check. An id that was never defined throws from the count
    // above.
    entity.unlocked = active == std::ssize(entity.properties);
    return entity.unlocked;
}

UnlockableSystem::Entities UnlockableSystem::checkEntities() {
    Entities reached;
    for (auto& [id, entity] : entities)
        if (!entity->unlocked && TryUnlock(*entity)) reached.push_back(entity);
    return reached;
}
Ref<Entity> UnlockableSystem::checkEntityById(int id) {
    auto entity = getEntityById(id);
    // Unlocks without telling anyone but the caller: a goal reached here is missing from the
    // result of the next checkEntities.
    if (!entity->unlocked) TryUnlock(*entity);
    return entity;
}

}
