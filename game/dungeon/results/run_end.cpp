/*
 * Leads a run from its last moment to its result, or back into battle. BindRunEnd ties four
 * signals to commands: a victory goes straight to the mode's win logic, while a failure is first
 * shown in slow motion. After that the hero may be offered resurrection, or LoseBattleSignal
 * settles the defeat. The commands share a few switches, namely the stage system's updates, the
 * lock on input and AI, and the battle interface, and ResumeRun has to turn back on what the fall
 * turned off.
 */
#include "game/dungeon/results/run_end.h"
#include "engine/render/clips.h"
#include "engine/scene/assets.h"
#include "game/analytics/run_events.h"
#include "game/app/coroutiner.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/camera/camera_controls.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_helpers.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/hud/hud_mediator.h"
#include "game/battle/input/input_system.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/skills/modifiers/protections.h"
#include "game/battle/states/state_machine_component.h"
#include "game/battle/status/character_events.h"
#include "game/battle/status/character_status.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/world/entity_world.h"
#include "game/config/stat_builders.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/setup/spawning.h"
#include "game/dungeon/stages/dungeon_systems.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace dungeon {
using app::VORNCoroutiner;

static Vector3 PositionOf(const Ref<Entity>& entity) {
    return entity->GetComponent<CharacterMediatorComponent>()->Position();
}

void LastDeadMonsterPositionTrackingCommand::Execute() {
    DamageCalculationSystem::ListenToEntityDeath([](Ref<Entity> dead) {
        // Each enemy's death overwrites the position, so after the last one its place remains. It
        // is copied at once, while the entity still has its body.
        if (dead->Group() == BattleUtils::ENEMY_GROUP) RunData()->DeathPositionOfLastMonster = PositionOf(dead);
    });
}

void ShowBattleInterface(bool shown) {
    // Hides the interface by switching off its camera; the widgets themselves keep their state.
    ui_services::Utils::GetCamera(ui_services::PopupCamera::UI_1)->Get<Camera>()->SetEnabled(shown);
}

// The timing of a defeat by the clock, in seconds.
class DungeonLoseByTimeEffectEditor : public Component {
    RECORD(DungeonLoseByTimeEffectEditor, Component)
    FIELD(float, SCALE_TIME) = 0.3f;  // a time scale
    FIELD(float, SCALE_TIME_DURATION) = 0.4f;
    FIELD(float, DELAY_AFTER_RESUME_SCALE) = 1;
};
static Registered<DungeonLoseByTimeEffectEditor> loseByTimeEffectEditor;

namespace {

// Expects the hero's entity to exist, as it is used without a check.
template <class T>
Ref<T> PartOfHero() {
    return DungeonService::MainCharacter()->GetComponent<T>();
}

Ref<ClipPlayer> HeroClips() { return ClipsOf(DungeonService::MainCharacter()); }

// Halts only the DungeonSystem. Other systems go on updating, which is why input and AI are locked
// separately.
void RunStages(bool on) { DungeonService::World()->systemManager->GetSystem<DungeonSystem>()->enableUpdate = on; }

Routine SlowMotion(float scale, float duration, float delayAfter) {
    auto scaleTime = app::SignalManager::Get<ui_services::ScaleGameTimeSignal>();
    scaleTime->Dispatch(scale);
    co_yield Seconds{duration};
    // Normal speed returns before the second wait. A routine stopped during the first one would
    // leave the game slowed.
    scaleTime->Dispatch(1);
    co_yield Seconds{delayAfter};
}

// ---- A victory

// A late shot or a burn could still fell the winner.
void ProtectWinners(const char* group) {
    for (Ref<Entity> winner : DungeonService::World()->groupManager->GetEntities(group)) {
        auto health = winner->GetComponent<HealthComponent>();
        if (!health) continue;
        // Hits already queued are dropped, and the flag then covers those still to come.
        health->damageList.clear();
        health->SetBeatable(false);
    }
}

class DungeonWinCommand : public Command {
    Inject<IBattleModeLogic> battleModeLogic;

    void Execute() override {
        RunStages(false);
        ProtectWinners(BattleUtils::ALLIANCE_GROUP);
        RunData()->SetDungeonEnd();
        RunSignal<DisableInputAndAISignal>()->Dispatch(true);
        // Comes last, so the rewards are settled only after the stages stand still and the winners
        // can no longer fall.
        battleModeLogic->OnDungeonWinLogic()->OnExecute();
    }
};

// ---- A defeat: the hero has fallen, or time is up

class DungeonFailedCmd : public Command {
    Inject<IBattleModeLogic> battleModeLogic;

    void Execute() override {
        // Where the mode allows resurrection the enemies must stay beatable, since the fight may
        // go on and ResumeRun does not undo this protection.
        if (!battleModeLogic->IsCanResurrection()) ProtectWinners(BattleUtils::ENEMY_GROUP);
        ShowBattleInterface(false);
        RunSignal<DisableInputAndAISignal>()->Dispatch(true);
        // A hero still alive at a failure means that the clock has run out.
        if (PartOfHero<HealthComponent>()->IsAlive()) VORNCoroutiner::StartCoroutine(RunOutOfTime());
        else Fall();
    }

    // Ends in defeat without asking CanRise: resurrection is offered only after a fall.
    static Routine RunOutOfTime() {
        auto stored = Assets::Load<GameObject>("Config/Prefabs/DungeonLoseByTimeEffectEditor");
        auto timing = stored->Get<DungeonLoseByTimeEffectEditor>();
        // He still has health, but whoever waits for his death is told all the same. His state
        // machine is then switched off, so that it does not drive him while the stun clip plays.
        PartOfHero<CharacterEventComponent>()->NotifyDeath();
        PartOfHero<CharacterStateMachineComponent>()->SetEnable(false);
        HeroClips()->Play("Stun");
        RunStages(false);
        DungeonService::World()->systemManager->GetSystem<UniversalInputSystem>()->enableUpdate = false;
        co_yield SlowMotion(timing->SCALE_TIME, timing->SCALE_TIME_DURATION, timing->DELAY_AFTER_RESUME_SCALE);
        RunSignal<LoseBattleSignal>()->Dispatch(DungeonLoseReason::OutOfTime);
    }

    static void Fall() {
        RunSignal<SetEnableWarningMaskSignal>()->Dispatch(false);
        VORNCoroutiner::StartCoroutine(ShowFall());
        if (services::IsTrackingPlayerProgressionDieInDungeonMode()) services::SendPlayerProgressionDieInDungeonMode();
    }

    static Routine ShowFall() {
        auto timing = CharacterDeathEffectEditor::Load();
        constexpr float untilHeIsAsked = 3;
        app::Service::Get<ui_services::SoundManager>()->StepAside(untilHeIsAsked);
        // Buttons held at the moment of death are let go, so that they do not carry over if he
        // rises.
        PartOfHero<CharacterInputComponent>()->characterInput->ReleaseAllInput();
        PartOfHero<CharacterEventComponent>()->NotifyDeath();
        // The stages stop before the slow motion, or they would run on during its waits.
        RunStages(false);
        co_yield SlowMotion(timing->SCALE_TIME, timing->SCALE_TIME_DURATION, timing->DELAY_AFTER_RESUME_SCALE);
        if (CanRise()) RunSignal<ShowDungeonResurrectionPopupSignal>()->Dispatch();  // who declines there loses
        else RunSignal<LoseBattleSignal>()->Dispatch(DungeonLoseReason::MainCharacterDeath);
    }

    // Both must agree: the mode has to allow resurrection at all, and this run must still have one
    // to give.
    static bool CanRise() { return RunningMode()->IsCanResurrection() && RunData()->CanResurrection(); }
};

class LoseBattleCmd : public Command {
    Inject<DungeonLoseReason> reason;
    Inject<IBattleModeLogic> battleModeLogic;

    void Execute() override {
        RunSignal<DisableInputAndAISignal>()->Dispatch(true);
        // The run is marked as ended here and not in DungeonFailedCmd, because until this signal
        // the hero could still rise.
        RunData()->SetDungeonEnd();
        RunStages(false);
        battleModeLogic->OnDungeonLoseLogic()->OnExecute(reason);
    }
};

// ---- Rising again

constexpr float distanceBeKnockback = 2;
constexpr float immuneSeconds = 3;  // after he stands again

Routine PlaySound(float time) {
    // Starts the sound 0.35 seconds ahead of the given moment, so the time passed in must not be
    // shorter than that.
    co_yield Seconds{time - 0.35f};
    app::Service::Get<ui_services::SoundManager>()->PlaySfx(ui_services::UISfx::RESURRECTION);
}

// Restores the hero in steps: health and its displays, status, interrupted skills, passives, then
// the clip and the immunity. His state machine stays off until RaiseMainCharacter turns it on a
// frame later.
void Revive() {
    auto health = PartOfHero<HealthComponent>();
    health->damageList.clear();  // hits that came with the deadly one would ignore his immunity
    health->SetCurHealth(health->MaxHealth());
    PartOfHero<HUDMediatorComponent>()->UpdateHpBar(health->CurHealth(), health->MaxHpForDisplay());
    RunSignal<UpdateMainCharacterHealthSignal>()->Dispatch(1.0f);
    PartOfHero<CharacterStatusComponent>()->CurStatus = Make<DefaultStatus>();
    PartOfHero<CharacterStateMachineComponent>()->SetEnable(false);
    PartOfHero<CharacterEventComponent>()->characterEvent->NotifyResurrection();
    // Skills cut short by the death are ended before the passives are cast anew.
    PartOfHero<SkillComponent>()->character->EndInterruptedSkills();
    CastHeroPassives(DungeonService::MainCharacter());

    HeroClips()->Play("Spawn");
    // For a clip of 1.5 seconds this gives 1.75: the sound then starts at 1.4, and the immunity
    // lasts 4.75 seconds in all.
    float rising = HeroClips()->Find("Spawn")->Length() + 0.25f;
    VORNCoroutiner::StartCoroutine(PlaySound(rising));
    ImmuneBuff immunity{{rising + immuneSeconds}};
    immunity.physical = immunity.magical = immunity.pure = immunity.playFlashVfx = true;
    PartOfHero<SkillComponent>()->character->AddModifier(
        Make<ImmuneModifier>(immunity, DungeonService::MainCharacter()));
}

// Bosses, immovable monsters and those not held to the ground are left where they stand.
bool IsAvailableToKnockBack(const Ref<Entity>& monster) {
    auto stats = monster->GetComponent<CacheTemplateArgsComponent>()->args->heroData->GetHeroBasicStats();
    return stats->movable && stats->clampPositionToGround && monster->Tag() != BattleUtils::BOSS_TAG;
}

void KnockBackMonster() {
    PartOfHero<CharacterStatusComponent>()->CurStatus = Make<DefaultStatus>();
    Ref<Entity> hero = DungeonService::MainCharacter();
    for (Ref<Entity> monster : DungeonService::World()->groupManager->GetEntities(BattleUtils::ENEMY_GROUP)) {
        float toHero = PositionOf(hero).x - PositionOf(monster).x;
        float distance = std::abs(toHero);
        // A monster at exactly the hero's position has no side to be pushed to, so it is skipped
        // along with those beyond the reach of 2.
        if (distance == 0 || distance > distanceBeKnockback || !IsAvailableToKnockBack(monster)) continue;
        // The nearer the monster, the stronger the push: at a distance of 0.5, left is 1.5 and the
        // dash gets 2.0 and 0.35.
        float left = distanceBeKnockback - distance;
        DefaultKnockBackInfo push{.dashInfo = {left + 0.5f, left * 0.2f * 0.5f + 0.2f}, .knockbackLevel = 1};
        // The contact lies 0.2 from the monster on the side facing the hero. For one standing to
        // his right, toHero is negative and the point moves left.
        Vector3 origin = PositionOf(monster) + Vector3(toHero < 0 ? -0.2f : 0.2f, 0, 0);
        monster->GetComponent<SkillComponent>()->character->AddModifier(
            Make<KnockbackModifier>(push, hero, monster, ProjectileContact{origin}));
    }
}

Routine Explosion() {
    co_yield Seconds{0.32f};
    // Without a stored shake the camera stays still, but the monsters are pushed back all the
    // same.
    if (auto* shake = ShakeCameraConfig::Get()->GetConfig(ShakeCameraConfigId::Critical))
        CameraComponent::OfBattle()->AddControl(Make<ShakeCameraControl>(CameraAccessLevel::God, *shake));
    KnockBackMonster();
}

}

Routine RaiseMainCharacter(Callback<> whenHeStands) {
    Revive();
    co_yield NextFrame{};
    auto hero = DungeonService::MainCharacter();
    const std::string& wings = HackToolsForEffector::Get()->GetEffectPath(EffectPathIndex::Resurrection);
    GoAlong(ModelOf(hero), SpawnEffect(wings, PositionOf(hero)));
    // Started but not waited for: the push comes 0.32 seconds later, when whenHeStands has already
    // been called.
    VORNCoroutiner::StartCoroutine(Explosion());
    PartOfHero<CharacterStateMachineComponent>()->SetEnable(true);
    whenHeStands();
}

namespace {

class MainCharacterResurrectionSuccessCmd : public Command {
    Inject<IBattleModeLogic> battleModeLogic;

    void Execute() override {
        RunSignal<SetEnableWarningMaskSignal>()->Dispatch(true);
        RunData()->ResurrectionSuccess();
        // The command does not wait for the hero to stand, so the metric below is sent at once,
        // while ResumeRun follows when the routine ends.
        VORNCoroutiner::StartCoroutine(RaiseMainCharacter(&ResumeRun));
        battleModeLogic->SendResurrectionMetric();
    }

    static void ResumeRun() {
        RunStages(true);
        auto dungeon = DungeonService::GetEntry<Dungeon>(DungeonBlackBoardName::DUNGEON_MONITOR);
        // The old result is cleared before the restart, and input and AI are released only after
        // both, so the fight does not resume on the defeat just undone.
        dungeon->ResetResult();
        dungeon->Restart();
        RunSignal<DisableInputAndAISignal>()->Dispatch(false);
        ShowBattleInterface(true);
    }
};

// DungeonFailedSignal only opens a defeat and may still lead to resurrection, while
// LoseBattleSignal settles it. Whoever wants the final result should dispatch the second.
void BindRunEnd(Context& context) {
    CommandBinder& commands = *context.commandBinder;
    commands.Bind<DungeonWinSignal>().To<DungeonWinCommand>();
    commands.Bind<DungeonFailedSignal>().To<DungeonFailedCmd>();
    commands.Bind<LoseBattleSignal>().To<LoseBattleCmd>();
    commands.Bind<MainCharacterResurrectionSuccessSignal>().To<MainCharacterResurrectionSuccessCmd>();
}
const Bindings bindings("run end", BindRunEnd);

}
}
