#pragma once
#include "engine/core/signal.h"
#include "game/battle/world/entity.h"

namespace dungeon {
using namespace engine;

// The signals of the running battle by their classes, for code that nothing injects:
//     DungeonService::Signals()->Get<UseHpPotionSignal>()->Dispatch(1);
class DungeonSignalManager : public Object {
public:
    // Those of the dungeon's context; without one, signals of its own.
    explicit DungeonSignalManager(Ref<InjectionBinder> context = Make<InjectionBinder>())
        : context(std::move(context)) {}
    template <class S>
    Ref<S> Get() {
        if (!context->HasOwn<S>()) context->BindSingle<S>();
        return context->Get<S>();
    }

private:
    Ref<InjectionBinder> context;
};

// TODO(dungeon): the signals of stages, interface, winning and losing, and DungeonBindingConfig with their commands
class OnDungeonStartSignal : public Signal<> {};
class ClearAllCoprseSignal : public Signal<> {};
class UpdateMainCharacterHealthSignal : public Signal<float> {};  // of his maximum
class UseHpPotionSignal : public Signal<int> {};                  // how many
class StopAllAISignal : public Signal<bool> {};

class ChangeToArcaneFormSignal : public Signal<Ref<battle::Entity>> {};
class UpdateArcaneFormRemainingDurationSignal : public Signal<Ref<battle::Entity>, float> {};
class ArcaneFormReduceDurationByTakingDamageSignal : public Signal<Ref<battle::Entity>, float> {};
class BackToNormalFormSignal : public Signal<Ref<battle::Entity>> {};

struct OnUsedAncientSkillParams {
    std::string skillId;
};
class OnUsedAncientSkillSignal : public Signal<OnUsedAncientSkillParams> {};

}
