#pragma once
#include "engine/core/signal.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/mob_spawn_info.h"
#include "game/battle/world/entity.h"

namespace config {
class MemoryShardInfo;
}
namespace dungeon {
class DungeonWinCinematicData;
class DungeonWinParameter;
class StageGoal;
enum class BonusItemType : int;
enum class ButtonSkillType : int;
}
namespace items {
class EquipmentConfigId;
}
namespace player_data {
class ItemInfo;
}

// The signals of a run. Each run has its own: list a new one in DungeonBindingConfig if no command is bound to it, or
// bind it in the dungeon::Bindings of its feature.
namespace battle {
using namespace engine;

class IDungeonInterfaceLogic;

// The signals of a battle by their classes.
class DungeonSignalManager : public Object {
public:
    // Gives the signals of the dungeon's context; without one, signals of its own.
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

// One of the running battle, for code that nothing injects: RunSignal<UseHpPotionSignal>()->Dispatch(1);
template <class S>
Ref<S> RunSignal() {
    return DungeonService::Signals()->Get<S>();
}

// ---- From the scene to the start of play, and back

class DungeonStartSignal : public Signal<> {};       // the context stands
class FinishLoadDungeonSignal : public Signal<> {};  // each mode binds its set-up to it
class InitDungeonInterfaceSignal : public Signal<Ref<IDungeonInterfaceLogic>> {};
class InitBattleCameraSignal : public Signal<> {};
class DungeonPrepareSignal : public Signal<Callback<>> {};  // what follows the opening effect
class OnDungeonStartSignal : public Signal<> {};
class ClearBattleFieldSignal : public Signal<> {};

// ---- Fighters

class SpawnMainCharacterSignal : public Signal<> {};
class OnSpawnMainCharacterSignal : public Signal<Ref<Entity>> {};
class OnSpawnPetOfEntitySignal : public Signal<Ref<Entity>> {};
// The callback gets the monster, or none when it could not be made.
class SpawnMonsterSignal : public Signal<MobSpawnInfo, Callback<Ref<Entity>>> {};
class FinishSpawnMonsterSignal : public Signal<Ref<Entity>> {};
class ClearAllCorpseSignal : public Signal<> {};

// ---- Stages

class OnEnterDungeonStageSignal : public Signal<int> {};  // stages and waves count from 1
class OnEnterDungeonStageSuccessSignal : public Signal<> {};
class OnDungeonStageClearSignal : public Signal<int> {};
class ChangeDungeonWaveSignal : public Signal<int> {};
class OnChangeDungeonWaveSignal : public Signal<int> {};
class UpdateDungeonObjectiveListStageSignal : public Signal<std::vector<Ref<dungeon::StageGoal>>> {};
class UpdateDungeonObjectiveStageItemViewSignal : public Signal<Ref<dungeon::StageGoal>> {};

class StartBossWarningEffectSignal : public Signal<Ref<Entity>> {};
class ShowBossNamePopupSignal : public Signal<std::string, float> {};  // the boss's name, a delay
class HideBossNamePopupSignal : public Signal<> {};

// ---- Play

class PauseDungeonTimeSignal : public Signal<bool> {};
class ShowDungeonPausePopupSignal : public Signal<> {};
class DisableInputAndAISignal : public Signal<bool> {};
class StopAllAISignal : public Signal<bool> {};
class SetEnableAISignal : public Signal<bool> {};  // the hero's own mind
class ClickButtonSkillSignal : public Signal<> {};

class UseHpPotionSignal : public Signal<int> {};  // how many
class OnUseHpPotionSuccessSignal : public Signal<> {};
class OnChangeMaxHealthSignal : public Signal<float> {};          // the hero's
class UpdateMainCharacterHealthSignal : public Signal<float> {};  // a share of the hero's maximum

class ChangeToArcaneFormSignal : public Signal<Ref<Entity>> {};
class UpdateArcaneFormRemainingDurationSignal : public Signal<Ref<Entity>, float> {};
class ArcaneFormReduceDurationByTakingDamageSignal : public Signal<Ref<Entity>, float> {};
class BackToNormalFormSignal : public Signal<Ref<Entity>> {};

struct OnUsedAncientSkillParams {
    std::string skillId;
};
class OnUsedAncientSkillSignal : public Signal<OnUsedAncientSkillParams> {};

struct DungeonPickupParameters {
    Ref<player_data::ItemInfo> itemInfo;
    Callback<> onHide;
};
class ShowDungeonPickupPopupSignal : public Signal<DungeonPickupParameters> {};

// ---- Parts of the interface, which lessons show and hide

class SetEnableWarningMaskSignal : public Signal<bool> {};
class ShowJoyStickSignal : public Signal<> {};
class StopMoveJoyStickSignal : public Signal<> {};
class HideDungeonObjectiveSignal : public Signal<bool> {};
class HideMainCharacterHealthInfoSignal : public Signal<bool> {};
class HideDungeonStageViewSignal : public Signal<bool> {};
class HideUserButtonSignal : public Signal<bool> {};
class HideHpPotionViewSignal : public Signal<bool> {};
class ShowDungeonEffectGoNextStageSignal : public Signal<bool> {};
class ShowButtonAttackSignal : public Signal<> {};
class ShowButtonJumpSignal : public Signal<> {};
class ShowButtonDashSignal : public Signal<> {};
class ShowButtonSkillSignal : public Signal<std::vector<dungeon::ButtonSkillType>> {};
class HideAllButtonAndOnlyShowLobbySignal : public Signal<> {};
class ClickBtnLobbySignal : public Signal<> {};

// ---- Defeat

enum class DungeonLoseReason : int { MainCharacterDeath = 0, OutOfTime };
struct ShowDungeonLosePopupParameters {
    DungeonLoseReason Reason = DungeonLoseReason::MainCharacterDeath;
    bool enableVideo = true;
};

class DungeonFailedSignal : public Signal<> {};
class ShowDungeonResurrectionPopupSignal : public Signal<> {};
class MainCharacterResurrectionSuccessSignal : public Signal<> {};
class LoseBattleSignal : public Signal<DungeonLoseReason> {};
class ShowDungeonLosePopupSignal : public Signal<ShowDungeonLosePopupParameters> {};
class WatchVodRetainResourcesSignal : public Signal<Callback<>> {};

// ---- Victory

class DungeonWinSignal : public Signal<> {};
class ShowDungeonWinEffectSignal
    : public Signal<Ref<dungeon::DungeonWinParameter>, Ref<dungeon::DungeonWinCinematicData>> {};
class ShowDropMemoryShardEffectSignal : public Signal<Ref<config::MemoryShardInfo>> {};
class ShowDungeonWinPopupSignal : public Signal<Ref<dungeon::DungeonWinParameter>> {};
class ShowDungeonWinBonusRewardPopupSignal : public Signal<std::vector<Ref<player_data::ItemInfo>>> {};
class ReceiveX2ItemSignal : public Signal<std::vector<Ref<player_data::ItemInfo>>> {};
class OnReceiveX2ItemSignal : public Signal<> {};
class AddBonusSoulFromWatchVodSignal : public Signal<int> {};
class AddBonusExpFromWatchVodSignal : public Signal<int> {};
class AddEquipmentFromWatchVodSignal : public Signal<Ref<items::EquipmentConfigId>> {};

}
