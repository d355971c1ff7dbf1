/*
 * Carries news of a battle to the code that reacts to it, over lists of callbacks at three ranges:
 * CharacterEvent for one fighter, DungeonObserverManager for the whole battle, and
 * EntityActionListenerComponent, which narrows the battle's casts down to one fighter's actions.
 * Listeners sign up first and are reached by the matching Notify call; these classes keep no past
 * news for latecomers. A listener is taken off with an equal callback, built again from the same
 * object and method.
 */
#pragma once
#include "engine/core/describe.h"
#include "game/battle/world/entity.h"

namespace battle {

class Modifier;
class Skill;
// Declared with its underlying type, the enum can be passed by value below without its definition,
// which must use int as well.
enum class CharacterState : int;

// What happens to one fighter, for his state machine, skills and sounds: events->ListenToDie({this, &Trail::Fade}).
class CharacterEvent : public RegionObject {
public:
    void ListenToDashEnd(Callback<> listener) { dashEnd.Add(std::move(listener)); }
    void UnlistenToDashEnd(const Callback<>& listener) { dashEnd.Remove(listener); }
    void NotifyDashEnd() { dashEnd(); }

    void ListenToFallEnd(Callback<> listener) { fallEnd.Add(std::move(listener)); }
    void UnlistenToFallEnd(const Callback<>& listener) { fallEnd.Remove(listener); }
    void NotifyFallEnd() { fallEnd(); }

    void ListenToBeHit(Callback<> listener) { beHit.Add(std::move(listener)); }
    void UnlistenToBeHit(const Callback<>& listener) { beHit.Remove(listener); }
    void NotifyBeHit() { beHit(); }

    // The only one of a fighter's events that brings a value; its handler takes a CharacterState,
    // as OnModifierState of the skill states does.
    void ListenToModifierState(Callback<CharacterState> listener) { modifierState.Add(std::move(listener)); }
    void UnlistenToModifierState(const Callback<CharacterState>& listener) { modifierState.Remove(listener); }
    void NotifyModifierState(CharacterState state) { modifierState(state); }

    void ListenToDie(Callback<> listener) { die.Add(std::move(listener)); }
    void UnlistenToDie(const Callback<>& listener) { die.Remove(listener); }
    void NotifyDie() { die(); }

    void ListenToResurrection(Callback<> listener) { resurrection.Add(std::move(listener)); }
    void UnlistenToResurrection(const Callback<>& listener) { resurrection.Remove(listener); }
    void NotifyResurrection() { resurrection(); }

private:
    // Five lists of one type, so the compiler won't notice a listener taken off the wrong one; it
    // would stay on its own.
    CallbackList<> dashEnd, fallEnd, beHit, die, resurrection;
    CallbackList<CharacterState> modifierState;
};

class CharacterEventComponent : public IComponent {
public:
    explicit CharacterEventComponent(Ref<CharacterEvent> characterEvent) : characterEvent(std::move(characterEvent)) {}
    // Const, so that listeners and notifiers who come through this component meet at the same
    // object as long as it lives.
    const Ref<CharacterEvent> characterEvent;

    void NotifyExitDash() { characterEvent->NotifyDashEnd(); }
    void NotifyExitFall() { characterEvent->NotifyFallEnd(); }
    void NotifyDeath() { characterEvent->NotifyDie(); }
};

// The casts and modifiers of all fighters of a battle, each told with the id of its entity.
class DungeonObserverManager : public RegionObject {
public:
    using SkillListener = Callback<int, std::string>;  // with the skill's id
    // Casts of all fighters come through here, so a listener has to compare the id itself, as
    // EntityActionListenerComponent::OnCastSkill does.
    void ListenOnCastSkill(SkillListener listener) { onCastSkill.Add(std::move(listener)); }
    void UnListenOnCastSkill(const SkillListener& listener) { onCastSkill.Remove(listener); }
    void NotifyCastSkill(int entityId, const std::string& skillId) { onCastSkill(entityId, skillId); }

    using SkillObjectListener = Callback<int, std::string, Ref<Skill>>;  // these hear of a cast first
    void ListenOnCastSkillObject(SkillObjectListener listener) { onCastSkillObject.Add(std::move(listener)); }
    void UnListenOnCastSkillObject(const SkillObjectListener& listener) { onCastSkillObject.Remove(listener); }
    // Reaches the object listeners alone. It doesn't call the two-argument overload, so a cast
    // that both groups should hear takes two calls, this one first.
    void NotifyCastSkill(int entityId, const std::string& skillId, const Ref<Skill>& skill) {
        onCastSkillObject(entityId, skillId, skill);
    }

    void ListenToSkillChannelingFinish(SkillListener listener) { onChannelingFinish.Add(std::move(listener)); }
    void UnlistenToSkillChannelingFinish(const SkillListener& listener) { onChannelingFinish.Remove(listener); }
    void NotifySkillChannelingFinish(int entityId, const std::string& skillId) {
        onChannelingFinish(entityId, skillId);
    }

    using ModifierListener = Callback<int, Ref<Modifier>>;
    void ListenOnAttachModifier(ModifierListener listener) { onAttachModifier.Add(std::move(listener)); }
    void UnListenOnAttachModifier(const ModifierListener& listener) { onAttachModifier.Remove(listener); }
    void NotifyOnAttachModifier(int entityId, const Ref<Modifier>& modifier) { onAttachModifier(entityId, modifier); }

private:
    CallbackList<int, std::string> onCastSkill, onChannelingFinish;
    CallbackList<int, std::string, Ref<Skill>> onCastSkillObject;
    CallbackList<int, Ref<Modifier>> onAttachModifier;
};

ENUM(EntityAction, CastSkill = 0)

// What one fighter does, for the minds that watch him.
class EntityActionListenerComponent : public IComponent {
public:
    // From now on his active skills count as actions.
    void WatchCasts(const Ref<Entity>& entity, const Ref<DungeonObserverManager>& observer);

    void Add(Callback<EntityAction> listener) { listeners.Add(std::move(listener)); }
    void Remove(const Callback<EntityAction>& listener) { listeners.Remove(listener); }
    void NotifyAction(EntityAction action) { listeners(action); }

private:
    void OnCastSkill(int entityId, const std::string& skillId);
    CallbackList<EntityAction> listeners;
    Ref<Entity> owner;
    // Kept so that OnCastSkill can unsubscribe without being handed the manager.
    Ref<DungeonObserverManager> watched;
    // Copied in WatchCasts, since owner alone can't show that its entity object has been given a
    // new identity.
    std::int64_t ownerUniqueId = 0;
};

}
