#pragma once
#include "game/battle/terms/damage_terms.h"
#include "game/battle/world/entity_system.h"

namespace battle {

// They stand in order of rank: a status replaces those of its own kind and of the kinds after it.
ENUM(Status, Death = 0, Invulnerable, Vanish, Freeze, Shackle, Stun, Root, Knockback, Default)

class ICharacterStatus : public RegionObject {
public:
    virtual void Enter() {}
    virtual void Update(float) {}
    virtual void Exit() {}
    virtual bool IsExit() const { return false; }
    virtual Status CharacterStatus() const = 0;
};

// A status that does nothing and never ends by itself.
template <Status kind>
class LastingStatus : public ICharacterStatus {
public:
    Status CharacterStatus() const override { return kind; }
};
using DefaultStatus = LastingStatus<Status::Default>;
using InvulnerableStatus = LastingStatus<Status::Invulnerable>;
using VanishStatus = LastingStatus<Status::Vanish>;
using FreezeStatus = LastingStatus<Status::Freeze>;
using ShackleStatus = LastingStatus<Status::Shackle>;
using StunStatus = LastingStatus<Status::Stun>;
using RootStatus = LastingStatus<Status::Root>;
using KnockBackStatus = LastingStatus<Status::Knockback>;

class DeathStatus : public ICharacterStatus {
public:
    explicit DeathStatus(DeathReason reason, float duration = 3) : Reason(reason), duration(duration) {}
    DeathReason Reason;

    void Enter() override { time = duration; }
    void Update(float deltaTime) override { time -= deltaTime; }
    bool IsExit() const override { return time <= 0; }
    Status CharacterStatus() const override { return Status::Death; }
    float Left() const { return time; }  // seconds, until the body goes

private:
    float duration, time = 0;
};

// Whether a fighter is his usual self or dying. Only in the default status does he move on command.
// Stuns and the like are modifiers of his character, not statuses.
class CharacterStatusComponent : public IComponent {
public:
    Ref<ICharacterStatus> CurStatus = Make<DefaultStatus>();
    bool Is(Status kind) const { return CurStatus->CharacterStatus() == kind; }
    bool IsInvulnerable() const { return Is(Status::Invulnerable) && !CurStatus->IsExit(); }

    void ChangeStatus(const Ref<ICharacterStatus>& status);  // one that isn't available is dropped
    bool AvailableChangeStatus(const Ref<ICharacterStatus>& status) const;
    static float GetPriority(Status kind);  // the lower wins
};

class CharacterStatusSystem : public EntityProcessingSystemWithTime {
public:
    explicit CharacterStatusSystem(bool subscribeSimTime = true);

protected:
    void Process(const Ref<Entity>& entity, float deltaTime) override;
};

}
