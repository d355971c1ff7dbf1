// The script that is laid over a new player's first battle. It shows one control after another, and ends the run itself
// after a scene with the boss.
#include "game/analytics/tutorial_events.h"
#include "game/app/signals.h"
#include "game/battle/ai/action.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/input/input_system.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/dressing.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/blessings.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/states/state_machine_component.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/terms/state_name.h"
#include "game/battle/world/entity_world.h"
#include "game/config/dungeon_config.h"
#include "game/config/stat_builders.h"
#include "game/config/tutorial_config.h"
#include "game/doors/main_scene_entry.h"
#include "game/dungeon/controls/input_layout.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/results/run_trackers.h"
#include "game/dungeon/setup/spawning.h"
#include "game/dungeon/stages/dungeon_systems.h"
#include "game/lessons/lessons.h"
#include "game/lessons/tutorial_mode.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/world_map_utils.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/scene_loader.h"

namespace tutorial {
namespace {

using namespace battle;
using namespace dungeon;
using enum TutorialKey;
using enum TutAnchorObject;
using enum TutorialNpc;
using app::SignalManager;
using services::CombatTutorialStep;
using ui_services::ShowBlackMaskPopupSignal;
namespace Utils = ui_services::Utils;

// The goal of the first walk. Only its x is compared with the hero's.
const Vector3 navigatorPos{15, 0, 0};
// The right edge of the camera while the dash is taught. The hero has arrived 2 before it, at 55.
constexpr float posCompleteDash = 57;
// These are the sizes of single waves, but the watchers compare them with one running total: 3
// after the first wave, 3 + 1 = 4 after the second and 4 + 4 = 8 after the third. If a wave
// changes in the dungeon's config, its number must change here, or the script waits for ever or
// moves on too soon.
constexpr int enemyWave1 = 3, enemyStag2Wave1 = 1, enemyStag2Wave2 = 4;
constexpr int untilMoth = enemyWave1 + enemyStag2Wave1;
constexpr int treantGroup = 1008;
constexpr float timeToSpawnSpider = 15;
// The fight with the boss ends at whichever comes first, a health share of 0.8 or 20 seconds of
// checks.
constexpr float hpToChangeScene = 0.8f, timeToForChangeScene = 20;
// Seconds between two looks at the boss, and between two steps of the camera.
constexpr float checkStep = 0.02f;
constexpr float apart = 3.4f, thrown = 3.8f, sceneRoom = 7;  // how the last scene stands
constexpr float hitsTheGround = 0.7f;                        // after the blow

// ---- Levers of the battle

const config::TutorialConfig& Settings() { return *Assets::Settings<config::TutorialConfig>(); }
// None once the run has ended. Watchers that may outlive the run must check it, as IsIn and
// AutoRecoveryHp do, while HeroX and DisableMainCharacterInput count on a hero.
Ref<Entity> Fighter() { return DungeonService::MainCharacter(); }
Ref<battle::Character> CharacterOf(const Ref<Entity>& who) { return who->GetComponent<SkillComponent>()->character; }
float HeroX() { return Fighter()->GetComponent<CharacterMediatorComponent>()->Position().x; }
CharacterInput& InputOf(const Ref<Entity>& who) {
    return *who->GetComponent<CharacterInputComponent>()->characterInput;
}
// Does not wait: the routine runs on beside the caller and beside the stages.
void Start(Routine routine) { app::VORNCoroutiner::StartCoroutine(std::move(routine)); }

template <class S, class... V>
void Tell(V... values) {
    RunSignal<S>()->Dispatch(values...);
}

// What the hero does; nothing once the run has ended.
bool IsIn(const std::string& state) {
    // Only the beginning of the name is compared, so one word covers all states whose names start
    // with it, such as the single blows of a combo.
    auto hero = Fighter();
    return hero && hero->GetComponent<CharacterStateMachineComponent>()->GetCurrentStateName().starts_with(state);
}

// The lessons ask for slots 1 and 4 here, while ShowSkills counts its buttons from 0.
bool IsCasting(int slot) {
    auto hero = Fighter();
    auto skills = hero ? hero->GetComponent<SkillComponent>() : nullptr;
    return skills && skills->character->IsSkillOngoing(skills->equippedSkills->GetActive(slot).skillId);
}

bool IsEnemy(const Ref<Entity>& entity) {
    return DungeonService::World()->groupManager->GetGroupOf(entity) == BattleUtils::ENEMY_GROUP;
}

bool HasEnemies() { return DungeonService::World()->groupManager->GetEntities(BattleUtils::ENEMY_GROUP).Count() > 0; }

// From 0 to 1: 80 of 100 gives 0.8.
float HealthShare(const Ref<Entity>& who) {
    auto health = who->GetComponent<HealthComponent>();
    return health->CurHealth() / health->MaxHealth();
}

// A percent of 50 makes the maximum 1.5 times as large, and a second call would multiply it again.
// The health is filled afterwards, so that the fight starts with a full bar.
void BuffHealth(HealthComponent& health, float percent) {
    health.originalMaxHealth *= percent / 100 + 1;  // by which the bars measure
    health.SetCurHealth(health.MaxHealth());
}

void DisableMainCharacterInput(bool disable) {
    Fighter()->GetComponent<InputValidatorComponent>()->enableInput = !disable;
    // Released both when input is taken away and when it is given back, so that a stick still held
    // does not keep him running.
    InputOf(Fighter()).ReleaseAllInput();
}

// Halts the dungeon's own system alone. The world goes on, so the hero can walk and fight while no
// new wave or stage comes.
void PauseDungeonUpdate(bool pause) {
    DungeonService::World()->systemManager->GetSystem<DungeonSystem>()->enableUpdate = !pause;
}

// Stops the world as well, for talk in the middle of a fight.
void PauseDungeon() {
    PauseDungeonUpdate(true);
    DungeonService::World()->enableUpdate = false;
}

// Lifts both halts, also one that was set by PauseDungeonUpdate alone.
void ResumeDungeon() {
    PauseDungeonUpdate(false);
    DungeonService::World()->enableUpdate = true;
}

// The count runs from the first button, so each call names all that are to be seen: 3 shows
// buttons 0, 1 and 2.
void ShowSkills(int count) {
    std::vector<ButtonSkillType> shown;
    for (int slot = 0; slot < count; ++slot) shown.push_back(ButtonSkillType(slot));
    Tell<ShowButtonSkillSignal>(shown);
}

void SetRightBoundary(float x) {
    auto camera = CameraComponent::OfBattle();
    // The other edges are read and written back unchanged.
    auto boundaries = camera->GetBoundaries();
    boundaries.right.position = x;
    camera->SetBoundaries(boundaries);
}

Routine Tut0ForwardCamera(float target) {
    constexpr float duration = 0.35f;
    const Curve ease = Curve::EaseInOut(0, 0, 1, 1);
    // Read once. The steps must start from a fixed edge, since each of them moves it.
    const float origin = CameraComponent::OfBattle()->GetBoundaries().right.position;
    // The first step comes at once and the others after a wait. In 0.35 seconds at 0.02 apiece
    // that makes 18 steps, counted by waits and not by the real clock.
    for (float time = 0; time < duration; time += checkStep) {
        if (time > 0) co_yield Seconds{checkStep};
        SetRightBoundary(origin + ease.At(time / duration) * (target - origin));
    }
}

// The hero's state is read at the moment of the call, so a step has to be reported just when it is
// reached.
void Report(CombatTutorialStep step) {
    services::Metric::Try([step] {
        auto hero = player_data::CurrentHero();
        auto dungeons = config::Dungeons();
        auto highest = lobby::WorldMapUtils::GetHighestPlayableNode(*hero->worldMapData, *dungeons);
        services::SendTutorialCombatStep({config::CharacterName(hero->groupId),
                                          {highest->nodeId, dungeons},
                                          hero->GetSoul(),
                                          hero->GetCrystal(),
                                          float(hero->totalTimePlayed2)},
                                         step);
    });
}

// Turns a step into a hook, so that the report is made when the stage starts and not while the
// script is being put together.
TutorialStage::Hook Reporting(CombatTutorialStep step) {
    return [step] { Report(step); };
}

// ---- Watchers

Routine Frames(int count) {
    while (count-- > 0) co_yield NextFrame{};
}

Routine Await(std::function<bool()> isTrue) {
    while (!isTrue()) co_yield NextFrame{};
}

// A key waits for the stage that is running: dropped, it would halt a dungeon that has no exit.
Routine Send(TutorialKey key) {
    while (TutorialStage::IsRunning()) co_yield NextFrame{};
    TellTutorial(key);
}

// Two waits in a row: first for the event itself, then until no stage is running.
Routine SendAfter(Routine wait, TutorialKey key) {
    co_yield std::move(wait);
    co_yield Send(key);
}

// Makes a plain delay into a routine, so that it can be handed to SendAfter.
Routine Pause(float seconds) { co_yield Seconds{seconds}; }

void SendWhen(std::function<bool()> isTrue, TutorialKey key) { Start(SendAfter(Await(std::move(isTrue)), key)); }

// The dungeon sends these keys too, but maybe before the script is ready for them.
void AwaitDungeonStage(int number) {
    // At least this number, not exactly: if the dungeon is there already, the key goes out as soon
    // as no stage is running.
    SendWhen([number] { return dungeon::RunData()->GetCurrentStage() >= number; }, ENTER_STAGE);
}

Routine LiftLoadingScreen() {
    co_yield NextFrame{};
    ui_services::SceneLoader::Get()->ForceDestroyLoadingScreen();
    co_yield EndOfFrame{};  // the run's opening has released the stages by now
    // Halted any sooner, the dungeon would be set going again by the opening. It stays halted
    // until the walk is over.
    PauseDungeonUpdate(true);
}

Routine CheckInputMove() {
    co_yield Await([] { return InputOf(Fighter()).IsInputRun(); });
    // Half a second of walking lets the player feel the stick before the goal appears.
    co_yield Seconds{0.5f};
    co_yield Send(MOVE_TO_POSITION);
}

// Keeps a new player from dying. It looks ten times a second and has no end of its own, so it must
// be started only once. A hero at 60 of 100 is healed, at 70 of 100 he is not.
Routine AutoRecoveryHp() {
    for (;; co_yield Seconds{0.1f}) {
        auto hero = Fighter();
        if (!hero || HealthShare(hero) >= 0.7f) continue;
        if (!hero->GetComponent<InputValidatorComponent>()->enableInput) continue;  // he is to fall in the last scene
        // A short delay, so that the blow is seen on the health bar before it fills.
        co_yield Seconds{0.1f};
        const InstantHpInfo whole{1, 0, HackToolsForEffector::Get()->GetEffectPath(EffectPathIndex::HpLoop)};
        CharacterOf(hero)->AddModifier(Make<InstantHpModifier>(whole, hero));
    }
}

Routine ShowJumpAttackBubble() {
    co_yield Seconds{0.1f};
    std::vector<Ref<GameObject>> copies;
    // Each button is drawn at its own scale, so both need a number here.
    for (auto [kind, scale] : {std::pair(BTN_DUNGEON_JUMP, 0.664f), std::pair(BTN_ATTACK, 0.4f)}) {
        auto button = TutorialTools::GetAnchorObj(kind);
        copies.push_back(Utils::CloneObjectClearComponent(button->Parent(), button));
        copies.back()->SetLocalScale({scale, scale, scale});
        // The hint for the key belongs to the real button and not to a picture in a bubble.
        if (auto hint = copies.back()->Find("KeyHint")) hint->Destroy();
    }
    Fighter()->GetComponent<HUDMediatorComponent>()->AddObjectOnHead(
        copies, app::LocalizationText::GetString("BUBBLE_DESC_JUMPATTACK"));
}

Routine ShowSkill23() {
    co_yield Seconds{Settings().delayShowSkill23};
    // Three and not two, because the first skill has to stay in the list.
    ShowSkills(3);
}

// Called for every component that any entity gets. It acts when either of the two it needs arrives
// and both are there, so their order does not matter. In spite of the name it goes through
// BuffHealth: a setting of -40 leaves 0.6 of the health, a positive one adds to it.
void ReduceTreantHp(Ref<Entity> entity, Ref<IComponent> added) {
    if (!IsEnemy(entity) || !(Cast<HealthComponent>(added) || Cast<CacheTemplateArgsComponent>(added))) return;
    auto health = entity->GetComponent<HealthComponent>();
    auto origin = entity->GetComponent<CacheTemplateArgsComponent>();
    if (health && origin && origin->args->heroData->groupId == treantGroup)
        BuffHealth(*health, Settings().treantHpBuff);
}

Routine Fade(float seconds, float from, float to) {
    // Shared with the callback, which may be called after this routine has gone.
    auto isDone = std::make_shared<bool>(false);
    SignalManager::Get<ShowBlackMaskPopupSignal>()->Dispatch(
        {seconds, from, to, to == 0, [isDone] { *isDone = true; }});
    while (!*isDone) co_yield NextFrame{};
}

// Input is taken away before the dark and not given back here. The last scene relies on that,
// since AutoRecoveryHp heals nobody who has no input.
Routine FadeInOutScreen(std::function<void()> inTheDark) {
    co_yield Seconds{Settings().delaySpawnBossAfterClearStage};
    DisableMainCharacterInput(true);
    co_yield Fade(Settings().bossAppearFadeInDuration, 0, 1);
    // Whatever jumps from place to place must happen between the two fades.
    inTheDark();
    co_yield Seconds{0.5f};
    // The controls vanish while all is black, so nobody sees them go.
    Utils::GetCamera(ui_services::PopupCamera::UI_1)->Get<Camera>()->SetEnabled(false);
    co_yield Fade(Settings().bossAppearFadeOutDuration, 1, 0);
}

void ShowMainScreen() { SignalManager::Get<lobby::ShowMainScenePopupSignal>()->Dispatch(); }

// Reported before the scene is left. The main screen is handed over as a callback and not opened
// from here.
void LeaveForMainScene() {
    Report(CombatTutorialStep::finishBattle);
    SignalManager::Get<lobby::CheckAndLoadMainSceneSignal>()->Dispatch(false, ShowMainScreen, 0);
}

// ---- The script

class TutorialGroup0 : public ITutorialGroup {
public:
    // Lays down the whole script at once, in the order of play. Stages that share a key form a
    // chain in which ThenNext leads to the following one. Where the chain ends, Then starts a
    // watcher, and the watcher sends the key of the next chain when the player or the dungeon has
    // got that far. A stage put in the wrong place therefore breaks the chain around it.
    explicit TutorialGroup0(const Hero& hero) : ITutorialGroup(0, "First Dungeon", hero) {
        AddOpening();
        AddWalk();
        AddAttack();
        AddJump();
        AddDash();
        AddSkills();
        AddBossFight();
        AddLastScene();
    }

    // The key does not matter: the script answers only in the tutorial mode.
    bool Condition(TutorialKey) const override { return bool(Cast<TutorialModeLogic>(battle::RunningMode())); }

private:
    // Nearly every stage is made here, which marks it as closing. Dialogs and the stage that
    // starts the tutorial are added in other ways.
    TutorialStage& Step(TutorialKey key, TutParameter shown = {}) { return AddStage(key, std::move(shown)).Closing(); }

    // It leaves the battle bright, and the other controls free.
    static PointerTutParameter AtButton(TutAnchorObject button, const char* words) {
        return PointerTutParameter(button, words).SetClone().SetDisableMask().SetBeside();  // above is the fight
    }

    // The hero must really do it: while he is struck or held, a press does nothing, and the player still has to learn
    // it.
    static PointerTutParameter AtMove(TutAnchorObject button, const char* words, const std::string& state) {
        return AtButton(button, words).SetDeed([state] { return IsIn(state); });
    }

    // The slot is the one of IsCasting: 1 for the first skill and 4 for the ultimate.
    static PointerTutParameter AtSkill(TutAnchorObject button, const char* words, int slot) {
        return AtButton(button, words).SetDeed([slot] { return IsCasting(slot); });
    }

    // ---- Opening and walking

    void AddOpening() {
        Step(DUNGEON_START).OnStart([this] { HideAllUI(); }).ThenNext();
        AddStage(DUNGEON_START).OnStart(StartCombatTut).ThenNext();
        AddDialog(DUNGEON_START, {{18, NpcRequest::LeftScreen(Max)}, {19, Max}});
        // The group is completed here, after the opening talk and long before its last stage.
        Step(DUNGEON_START).OnStart([this] { Complete(); }).Then(JoyStickStart);
    }

    // Besides clearing the screen it starts the two records that the later watchers read, the
    // number of the fallen and the cleared stage. That must happen before the first enemy can die.
    void HideAllUI() {
        Tell<HideDungeonObjectiveSignal>(true);
        Tell<HideMainCharacterHealthInfoSignal>(true);
        Tell<HideDungeonStageViewSignal>(true);
        Tell<HideUserButtonSignal>(true);
        Tell<ShowDungeonEffectGoNextStageSignal>(false);
        Tell<HideHpPotionViewSignal>(true);
        auto attack = Fighter()->GetComponent<AttackComponent>();
        // Base and current damage are both set, so that neither still holds the hero's real value.
        attack->originalAttackDamage = float(Settings().attackOverride);
        attack->SetCurAttackDamage(attack->originalAttackDamage);
        Start(LiftLoadingScreen());
        // Deaths of others count for nothing: IsEnemy adds 1 or 0.
        DamageCalculationSystem::ListenToEntityDeath({this, [this](Ref<Entity> dead) { fallen += IsEnemy(dead); }});
        // Kept as a flag, because the signal may come while the script is busy with something else
        // and would then be missed.
        RunSignal<OnDungeonStageClearSignal>()->Add(this, [this] { hasClearedStage = true; });
    }

    static void StartCombatTut() {
        dungeon::RunData()->DisableSlowMotionWhenWin();
        // His health is raised before the first fight, and he starts it unhurt.
        BuffHealth(*Fighter()->GetComponent<HealthComponent>(), Settings().chacterHpBuff);
        Report(CombatTutorialStep::startCombatTut);
    }

    static void JoyStickStart() {
        Tell<ShowJoyStickSignal>();
        // Two frames give the stick time to appear, since the next stage points at it.
        Start(SendAfter(Frames(2), SHOW_JOYSTICK));
    }

    void AddWalk() {
        const auto stick = AtButton(BTN_JOYSTICK, "TAP_HERE_BUTTON_MOVE")
                               .SetCanDrag()
                               .SetCompleteCondition(TutPointerCompleteCondition::PARENT);
        Step(SHOW_JOYSTICK, stick).Then([] { Start(CheckInputMove()); });
        // The goal is set up when the stage starts, and the watcher follows when the stage is
        // over.
        Step(MOVE_TO_POSITION).OnStart([this] { SpawnNavigator(); }).Then([this] { Start(CheckMovePassNavigator()); });
        // Only now may the dungeon run, so the first wave can't come while the hero is still
        // learning to walk.
        Step(COMPLETE_MOVE_TO_POSITION).OnStart([] { PauseDungeonUpdate(false); }).Then([] {
            SendWhen(HasEnemies, ENEMY_APPEAR);
        });
    }

    void SpawnNavigator() {
        navigator = BattleUtils::Spawn(HackToolsForEffector::Get()->GetEffectPath(EffectPathIndex::Tutorial0Navigator));
        // Put on the ground, as the constant gives no height that fits the terrain.
        navigator->SetLocalPosition(BattleUtils::ClampPositionToGround(navigatorPos));
    }

    Routine CheckMovePassNavigator() {
        // He need not stand exactly on it: with the goal at 15, an x of 14.5 is enough.
        co_yield Await([] { return HeroX() + 0.5f >= navigatorPos.x; });
        if (navigator) navigator->Destroy();
        // He stays without input through the coming talk, until StartStepAttack gives it back.
        DisableMainCharacterInput(true);
        co_yield Send(COMPLETE_MOVE_TO_POSITION);
    }

    // ---- Fighting. The fallen are counted from the beginning, so none is missed behind a pointer.

    void AddAttack() {
        Step(ENEMY_APPEAR).OnStart(Reporting(CombatTutorialStep::move)).ThenNext();
        // The enemies are there already, so the whole world has to stand still for the dialog.
        Step(ENEMY_APPEAR).OnStart(PauseDungeon).ThenNext();
        AddDialog(ENEMY_APPEAR,
                  {{20, NpcRequest::LeftScreen(Max)}, {21, NpcRequest::RightScreen(Mina_Unk)}, {22, Max}});
        Step(ENEMY_APPEAR).OnStart(StartStepAttack).ThenNext();
        Step(ENEMY_APPEAR, AtMove(BTN_ATTACK, "TAP_HERE_BUTTON_ATTACK", StateName::COMBO_ATTACK))
            .Then(ResumeDungeon)
            .ThenNext();
        // A total and not a number of new deaths, so enemies killed while the pointer was up are
        // included.
        Step(ENEMY_APPEAR).Then([this] { Start(SendAfter(Fallen(enemyWave1), ENEMY_STAGE_1_WAVE_1_CLEAR)); });
        // The last death and the clearing of the stage are two events, and the script waits for
        // both.
        Step(ENEMY_STAGE_1_WAVE_1_CLEAR).OnStart(ShowObjective).Then([this] {
            SendWhen([this] { return hasClearedStage; }, CLEAR_STAGE);
        });
        Step(CLEAR_STAGE).OnStart(Reporting(CombatTutorialStep::attack)).Then([] { AwaitDungeonStage(2); });
    }

    Routine Fallen(int count) {
        while (fallen < count) co_yield NextFrame{};
    }

    static void StartStepAttack() {
        ResumeDungeon();
        DisableMainCharacterInput(false);  // no sooner, or he would run on the spot while they talk
        Tell<HideMainCharacterHealthInfoSignal>(false);
        Tell<ShowButtonAttackSignal>();
        // Healing starts with the first fight, and this is its one place.
        Start(AutoRecoveryHp());
    }

    static void ShowObjective() {
        Tell<HideDungeonObjectiveSignal>(false);
        // The list was hidden while the run went on, so it is brought up to date after it is
        // shown.
        dungeon::RunData()->GetDungeonObjectiveManager()->ReUpdateListGoal();
    }

    void AddJump() {
        // The key for entering a stage is used twice, here for the second stage and in
        // AddBossFight for the third.
        Step(ENTER_STAGE).Then([this] { Start(CheckJumpAttack()); });
        // Kept, because CheckJumpAttack may have to end this lesson from outside.
        stageJump = &Step(REQUIRE_JUMP, AtMove(BTN_DUNGEON_JUMP, "TAP_HERE_BUTTON_JUMPATTACK", StateName::JUMP_FALL))
                         .ThenNext();
        Step(REQUIRE_JUMP).OnStart([this] { AdviseJumpAttack(); }).ThenNext();
        // The next wave must wait for the lesson in dashing. EndDash lets it come.
        Step(REQUIRE_JUMP).OnStart([] { PauseDungeonUpdate(true); }).ThenNext();
        Step(REQUIRE_JUMP).Then([this] { Start(SendAfter(Fallen(untilMoth), ENEMY_STAGE_2_WAVE_1_CLEAR)); });
        Step(ENEMY_STAGE_2_WAVE_1_CLEAR).OnStart(Reporting(CombatTutorialStep::jumpAttack)).Then(LeadOnToDash);
    }

    Routine CheckJumpAttack() {
        // The button is of use only when there is something to jump at.
        co_yield Await(HasEnemies);
        co_yield NextFrame{};
        Tell<ShowButtonJumpSignal>();
        co_yield Send(REQUIRE_JUMP);
        co_yield Fallen(untilMoth);
        // Halted here too, since the enemy may have died before the stage that halts the dungeon
        // was reached.
        PauseDungeonUpdate(true);
        // The check keeps a lesson that the player has already finished from being completed
        // twice.
        if (!stageJump->IsComplete) stageJump->OnComplete();  // there is nothing left to jump at
    }

    void AdviseJumpAttack() {
        // The enemy may be dead before the advice can be given.
        if (fallen < untilMoth) Start(ShowJumpAttackBubble());
    }

    static void LeadOnToDash() {
        // Hooked in while the dungeon is still halted, so it is listening before the next wave
        // gets its components.
        DungeonService::World()->entityManager->AddedComponentEvent.Add(ReduceTreantHp);
        Start(Send(REQUIRE_DASH));
    }

    void AddDash() {
        Step(REQUIRE_DASH).OnStart([] { Tell<ShowButtonDashSignal>(); }).ThenNext();
        // The watcher starts before the pointer is shown, so it also sees a hero who runs off at
        // once.
        Step(REQUIRE_DASH).OnStart([this] { Start(CheckDashReachPos()); }).ThenNext();
        const auto dash = AtMove(BTN_DUNGEON_DASH, "TAP_HERE_BUTTON_DASH", StateName::DASH);
        stageDash = &Step(REQUIRE_DASH, dash);
        Step(REACH_DASH_COMPLETE_POSITION).OnStart(EndDash).Then([] { Start(SendAfter(Pause(0.3f), REQUIRE_SKILL)); });
    }

    // Two ways lead to the end of the dash lesson. Arrival is at 57 - 2 = 55, and 55 - 13 = 42
    // divides them. A hero at 45 is too near, so it is the dash itself that counts. A hero at 30
    // gets an arrow and an edge at 57, and has to come to 55.
    Routine CheckDashReachPos() {
        // Remembered before the edge is changed, as the camera has to go back to it in the end.
        const float gate2X = CameraComponent::OfBattle()->GetBoundaries().right.position;
        constexpr float there = posCompleteDash - 2;
        constexpr float runWhileReading = 13;
        if (HeroX() >= there - runWhileReading) {  // the hero would be there before the lesson is read
            co_yield Await([this] { return stageDash->IsComplete; });
        } else {
            Tell<ShowDungeonEffectGoNextStageSignal>(true);
            SetRightBoundary(posCompleteDash);
            co_yield Await([] { return HeroX() >= there; });
        }
        // He must stand still while the edge moves.
        DisableMainCharacterInput(true);
        co_yield Tut0ForwardCamera(gate2X);
        // Send waits as long as a stage is running, so the pointer has to be ended first, or the
        // key would not go out.
        stageDash->OnComplete();
        co_yield Send(REACH_DASH_COMPLETE_POSITION);
    }

    // Takes back what the lesson had set: the arrow, the locked input and the halted dungeon. The
    // third wave can come from here on.
    static void EndDash() {
        Report(CombatTutorialStep::dash);
        Tell<ShowDungeonEffectGoNextStageSignal>(false);
        DisableMainCharacterInput(false);
        PauseDungeonUpdate(false);
    }

    void AddSkills() {
        Step(REQUIRE_SKILL).OnStart([] { ShowSkills(1); }).ThenNext();
        // The watcher is started ahead of the pointer, so the wave may fall without the skill ever
        // being used.
        Step(REQUIRE_SKILL).Then([this] { Start(CheckEnemyStage2Wave2Clear()); }).ThenNext();
        stageSkill = &Step(REQUIRE_SKILL, AtSkill(BTN_DUNGEON_SKILL, "TAP_HERE_BUTTON_SKILL", 1)).Optional();
        Step(ENEMY_STAGE_2_WAVE_2_CLEAR).OnStart(EndSkill1).Then([] { AwaitDungeonStage(3); });
    }

    Routine CheckEnemyStage2Wave2Clear() {
        // One frame, so that the stage with the pointer can open before it may be closed.
        co_yield NextFrame{};
        // 4 + 4 = 8 enemies since the beginning of the run.
        co_yield Fallen(untilMoth + enemyStag2Wave2);
        stageSkill->OnComplete();
        co_yield Send(ENEMY_STAGE_2_WAVE_2_CLEAR);
    }

    static void EndSkill1() {
        Report(CombatTutorialStep::castSkill);
        // The other two skills come after a delay and without a lesson of their own.
        Start(ShowSkill23());
    }

    // ---- The boss

    void AddBossFight() {
        Step(ENTER_STAGE).OnStart(Reporting(CombatTutorialStep::bossAppear)).Then([this] {
            Start(CheckThenCastBossSkillSpawn());
        });
        Step(BOSS_CAST_SKILL_SPAWN_SPIDER).OnStart([] { ShowSkills(4); }).ThenNext();
        // The clock of the last fight starts with this pointer, whether or not the player follows
        // it. The watcher may therefore end the lesson, which is why the stage is kept.
        stageUltimate =
            &Step(BOSS_CAST_SKILL_SPAWN_SPIDER, AtSkill(BTN_DUNGEON_SKILL_ULTIMATE, "TAP_HERE_BUTTON_ULTIMATE", 4))
                 .OnStart([this] {
                     Report(CombatTutorialStep::showUltimate);
                     Start(CheckFinishBossBattle());
                 });
    }

    // Valid only after FindBoss, which sets the boss.
    Ref<NewMonsterAIComponent> Mind() const { return boss->GetComponent<NewMonsterAIComponent>(); }

    Routine FindBoss() {
        // The boss may not be there yet when the stage is entered, so it is looked for until it is
        // found.
        while (!(boss = DungeonService::World()->tagManager->GetEntity(BattleUtils::BOSS_TAG)))
            co_yield Seconds{checkStep};
        BuffHealth(*boss->GetComponent<HealthComponent>(), Settings().bossHpBuff);
        // This skill is kept back for the script, which casts it itself at the right moment. The
        // ban is not lifted, so the boss does not repeat it when its mind is switched on again.
        for (auto& action : Mind()->GetActionsWithType(ActionName::CASTSKILL_5)) action->forceDisable = true;
    }

    // In the middle of a skill a press would be lost.
    Routine BossIsFree() {
        while (!IsAvailableInputMove(boss) || CharacterOf(boss)->IsChanneling()) co_yield NextFrame{};
    }

    // The clock counts checks, not seconds.
    Routine FightUntil(float healthShare, float clock) {
        bool isOver = false;
        // 15 seconds make 15 / 0.02 = 750 checks and 20 seconds make 1000. The quotient is
        // rounded, because 0.02 is not exact in binary and a plain cut could lose a check. The
        // count falls at every check, whatever the health.
        for (int checks = int(std::lround(clock / checkStep)); !isOver; co_yield Seconds{checkStep})
            isOver = --checks <= 0 || HealthShare(boss) <= healthShare;
    }

    Routine CastSkill(ActionType press, int frames, ActionType release) {
        // The boss is moved as a player would be, by press and release, and its id says whom they
        // are meant for.
        auto input = DungeonService::World()->systemManager->GetSystem<UniversalInputSystem>();
        input->CallBack(press, Make<EmptyParameter>(boss->Id));
        co_yield Frames(frames);
        // Four frames last 67 milliseconds at 60 a second but only 17 at 240, so 40 milliseconds
        // are added to any number of frames.
        co_yield Seconds{2 * checkStep};  // on a fast screen, so that the battle has seen the press
        input->CallBack(release, Make<EmptyParameter>(boss->Id));
    }

    Routine CheckThenCastBossSkillSpawn() {
        co_yield FindBoss();
        co_yield FightUntil(Settings().spierHpEnableUltimate, timeToSpawnSpider);
        // The mind is switched off and its held keys are released first, or its own orders would
        // mix with the script's. Then the skill under way has to end before the press can count.
        Mind()->SetEnable(false);
        InputOf(boss).ReleaseAllInput();
        co_yield BossIsFree();
        co_yield NextFrame{};
        co_yield CastSkill(ActionType::CAST_SKILL5, 4, ActionType::CAST_SKILL_5_RELEASE);
        co_yield NextFrame{};
        // From here the boss fights by itself again, until CheckFinishBossBattle stops it for
        // good.
        Mind()->SetEnable(true);
        co_yield Seconds{1};
        co_yield Send(BOSS_CAST_SKILL_SPAWN_SPIDER);
    }

    Routine CheckFinishBossBattle() {
        co_yield FightUntil(hpToChangeScene, timeToForChangeScene);
        // Not switched on again: in the last scene the boss does only what CastSkill tells it.
        Mind()->SetEnable(false);
        InputOf(boss).ReleaseAllInput();
        // The player may not have used the ultimate, and an open pointer would hold back the next
        // key.
        stageUltimate->OnComplete();
        co_yield Send(FINISH_BOSS_BATTLE);
    }

    // ---- The last scene: she hides, falls upon him, and unravels all that he wears and knows

    void AddLastScene() {
        Step(FINISH_BOSS_BATTLE).OnStart([this] {
            Report(CombatTutorialStep::castUltimate);
            // The scene is set in the dark, and the key follows only when the picture is back.
            Start(SendAfter(FadeInOutScreen([this] { SetTheScene(); }), FINISH_FADEIN));
        });
        Step(FINISH_FADEIN).OnStart([this] { Start(BossStealth()); });
        Step(SPIDER_FINISH_STEALTH).Then([this] { Start(BossCastSkillStealthAttack()); });
        const auto first = DialogTutParameter(42, {Qirathna, Position::RightOutOfScreen, Position::FourFifth10})
                               .AddSubNpc({.npc = Max, .startPosition = Position::OneFifth})
                               .AddSubNpc({.npc = Mina_Unk, .startPosition = Position::TwoFifth});
        DialogTutParameter defiance(46, Max);
        // Ends the pause that BossCastSkillStealthAttack set when he lay on the ground. Without it
        // he would speak this line lying down.
        defiance.onStart = [] { CharacterOf(Fighter())->UnpauseAnimation(); };  // he stands up
        AddDialog(BOSS_STEALTH_ATTACK_FINISH,
                  {first, {44, Max}, {45, Qirathna}, defiance, {47, Qirathna}, {48, Qirathna}, {49, Max}});
        Step(BOSS_STEALTH_ATTACK_FINISH).OnStart(LeaveForMainScene);
    }

    // The two alone, apart and face to face, neither slowed nor in chains.
    void SetTheScene() {
        // Helpers of the boss would disturb the scene. No watcher reads the number of the fallen
        // any more, so these deaths do no harm to the script.
        for (auto enemy : DungeonService::World()->groupManager->GetEntities(BattleUtils::ENEMY_GROUP))
            if (enemy != boss) enemy->GetComponent<HealthComponent>()->ChangeToDeath(DeathReason::InstantKill);
        const auto bounds = CameraComponent::OfBattle()->GetBoundaries();
        // Keeps 7 free on either side, enough for the 3.4 between the two and for a throw of 3.8.
        // With edges at 40 and 60, a hero at 58 is moved to 53 and the boss stands at 56.4. The
        // edges must be at least 14 apart, since a clamp needs its lower limit below the upper.
        const float middle = std::clamp(HeroX(), bounds.left.position + sceneRoom, bounds.right.position - sceneRoom);
        auto place = [](battle::Character& who, float x) {
            // The depth stays as it was, and the height comes from the ground at the new place.
            who.SetPosition(BattleUtils::ClampPositionToGround({x, 0, who.Position().z}));
        };
        auto hero = CharacterOf(Fighter()), weaver = CharacterOf(boss);
        // Done before they are placed, so that nothing still holds or drags them.
        for (auto& who : {hero, weaver}) who->InterruptOngoingDebuffModifiers();
        place(*hero, middle);
        place(*weaver, middle + apart);
        auto health = Fighter()->GetComponent<HealthComponent>();
        // AutoRecoveryHp does not work while input is off, so he is healed here for the blow to
        // come.
        health->SetCurHealth(health->MaxHealth());
        hero->SetFacingDirectionToRight();
        weaver->SetFacingDirectionToLeft();
    }

    Routine BossStealth() {
        DisableMainCharacterInput(true);
        co_yield BossIsFree();
        co_yield CastSkill(ActionType::CAST_SKILL6, 2, ActionType::CAST_SKILL_6_RELEASE);
        // Waits a second time, now for the end of the skill just cast, so that the attack does not
        // cut it short.
        co_yield BossIsFree();
        co_yield Send(SPIDER_FINISH_STEALTH);
    }

    Routine BossCastSkillStealthAttack() {
        co_yield CastSkill(ActionType::CAST_SKILL8, 2, ActionType::CAST_SKILL_8_RELEASE);
        // Goes on when the blow has landed, or when the boss has finished without hitting. The
        // fall is brought about below in either case, so the scene does not depend on the hit.
        while (!CharacterOf(Fighter())->HasModifier(ModifierType::Knockdown) && CharacterOf(boss)->IsChanneling())
            co_yield NextFrame{};
        BeStruckDown();
        co_yield Seconds{hitsTheGround};
        // Frozen while lying there, so that he does not get up before his line in the dialog.
        CharacterOf(Fighter())->PauseAnimation();
        co_yield BossIsFree();
        co_yield Seconds{Settings().delayShowDialogAfterSpiderAppear};
        co_yield Send(BOSS_STEALTH_ATTACK_FINISH);
    }

    // The hero lies there while the boss gloats, in the old armour in which he will set out again.
    void BeStruckDown() {
        auto hero = Fighter();
        // Up in 0.24 and down in 0.22 seconds makes 0.46, so he is lying when the animation stops
        // after 0.7. The long duration keeps him down for the whole talk, and the boss's facing
        // decides which way he is thrown.
        const DefaultKnockdownInfo fall{.level = 2,
                                        .height = 1.3f,
                                        .durationReachMaxHeight = 0.24f,
                                        .durationLandGround = 0.22f,
                                        .distance = thrown,
                                        .duration = 999,
                                        .shouldUseCasterFacingDirectionForKnockdownDirection = true};
        CharacterOf(hero)->AddModifier(Make<KnockdownModifier>(fall, boss, hero, ProjectileContact()));
        SpawnEffect("Effects/Foes/Unravel", hero->GetComponent<CachingComponent>()->GetBodyPosition());
        // After the effect, which hides the change of clothes and takes its place from the model
        // as it was.
        LoseFinery(hero);
    }

    static void LoseFinery(const Ref<Entity>& hero) {
        using enum items::EquipmentType;
        auto args = Cast<MainCharacterTemplateArgs>(hero->GetComponent<CacheTemplateArgsComponent>()->args);
        // The slots must be empty before DressHero, which dresses him from the same data.
        for (auto type : {COSMETIC_WEAPON, COSMETIC_HELMET, COSMETIC_CHEST_ARMOR, COSMETIC_WING})
            args->MainCharacterData->_characterEquippedEquipmentData->UnEquipEquipment(type);
        // The wing is taken off in a step of its own before he is dressed anew.
        RemoveWing(args->instance, args->MainCharacterData->groupId);
        DressHero(*args);
        // The model has changed, so what was cached of its parts must be gathered again.
        hero->GetComponent<CachingComponent>()->cache->Init();
    }

    // The pointers that a watcher may end.
    TutorialStage* stageJump = nullptr;
    TutorialStage* stageDash = nullptr;
    TutorialStage* stageSkill = nullptr;
    TutorialStage* stageUltimate = nullptr;
    // None until the walk begins. CheckMovePassNavigator destroys it.
    Ref<GameObject> navigator;
    // Set by FindBoss and read by everything after it.
    Ref<Entity> boss;
    // Enemies killed since the start of the run. It never goes back, and the waves are told apart
    // by its totals.
    int fallen = 0;
    // Set by the first stage that is cleared and not reset, so it can serve only that one.
    bool hasClearedStage = false;
};

}

Ref<ITutorialGroup> MakeFirstDungeon(const ITutorialGroup::Hero& hero) { return Make<TutorialGroup0>(hero); }

}
