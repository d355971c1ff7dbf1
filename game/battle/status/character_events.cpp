/*
 * Turns the battle's notices of casts into actions of one fighter. WatchCasts stores the fighter
 * and subscribes; OnCastSkill then lets through the casts that bear his id and an active skill's.
 */
#include "game/battle/status/character_events.h"
#include <charconv>

namespace battle {

// The third number of an id such as 4_1_1007 is above 1000 for active skills.
static bool IsActiveSkill(std::string_view skillId) {
    for (int passed = 0; passed < 2; ++passed) {
        auto separator = skillId.find('_');
        if (separator == skillId.npos) return false;
        skillId.remove_prefix(separator + 1);
    }
    std::string_view third = skillId.substr(0, skillId.find('_'));
    int number = 0;
    auto read = std::from_chars(third.data(), third.data() + third.size(), number);
    // The whole piece must read as a number: 1007a stops early and fails, while an empty or
    // overflowing one leaves 0 and fails too.
    return read.ptr == third.data() + third.size() && number > 1000;
}

void EntityActionListenerComponent::WatchCasts(const Ref<Entity>& entity, const Ref<DungeonObserverManager>& observer) {
    owner = entity;
    ownerUniqueId = entity->UniqueId;
    watched = observer;
    observer->ListenOnCastSkill({this, &EntityActionListenerComponent::OnCastSkill});
}

void EntityActionListenerComponent::OnCastSkill(int entityId, const std::string& skillId) {
    if (entityId != owner->Id) return;
    bool passedOn = owner->UniqueId != ownerUniqueId;  // his id is a newcomer's now
    // He unsubscribes only here, when a cast matches the owner's present id.
    if (passedOn) watched->UnListenOnCastSkill({this, &EntityActionListenerComponent::OnCastSkill});
    else if (IsActiveSkill(skillId)) NotifyAction(EntityAction::CastSkill);
}

}
