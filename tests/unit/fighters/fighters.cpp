/*
 * Runs a battle for tests with fighters built from the real templates and tables but with models
 * and skills made here. The constructor registers the services, the battle mode and the template
 * manager before it starts the battle. HeroArgs and MonsterArgs prepare a fighter, Hero and
 * Monster create it, and Follow makes it the one that input, waiting and state queries refer to.
 * Those helpers therefore need a fighter first. Logged errors are gathered all the while and fail
 * the test in the destructor.
 */
#include "tests/unit/fighters/fighters.h"
#include "engine/render/clips.h"
#include "engine/render/model.h"
#include "game/app/coroutiner.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/preload_pool.h"
#include "game/battle/input/input_system.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/movement/character_controller.h"
#include "game/battle/movement/movement_data.h"
#include "game/battle/skills/factory/dependencies.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/status/character_events.h"
#include "game/config/monster_config.h"
#include "game/dungeon/modes/adventure_mode.h"
#include "game/player_data/user_data_utils.h"

namespace battle {

// Only passes its time and fires its frames.
class FixtureSkill : public Skill {
public:
    explicit FixtureSkill(const Dependencies& given)
        : Skill(given.buffFactory, given.environment, given.monsterSpawner, given.Durations()) {}
    bool IsInterruptibleWhileChanneling() const override { return true; }
    // The first 0.3 s of a skill are closed to input, which is why a test can break it off only
    // after that.
    std::array<float, 2> InputIgnoreWindow() const override { return {0, 0.3f}; }
    void OnFinish(const Ref<Character>&) override {}
    void OnProjectileHitTargets(const Ref<Projectile>&, const Characters&) override {}
    void OnProjectileHitObstacles(const Ref<Projectile>&, const Obstacles&) override {}

protected:
    Projectiles LaunchProjectiles(const Ref<EventFrame>&) override { return {}; }
    void PlayVfx(const Ref<EventFrame>&) override {}
};
// Nothing reads this object. It is there for its construction, which makes the class known under
// the name that NewSkill writes into skillClassName.
static const SkillClasses<FixtureSkill> classes;

namespace {

// The limit for WaitFor and StepsIn, so that a state that never comes or never ends can't hang a
// test. At 0.02 s a step it is 6 s.
constexpr int patience = 300;  // steps

// Hands out the record that HeroArgs has put into hero; until then it is null.
struct Adventure : dungeon::AdventureModeLogic {
    Adventure() : AdventureModeLogic({}, {}) {}
    Ref<player_data::MainCharacterData> MainCharacterData() const override { return hero; }
    Ref<player_data::MainCharacterData> hero;
};

// Gives fixed stats, 1000 health and 100 attack, instead of those in the tables. The rows are
// members, so each call returns the same objects and MonsterArgs can set the type beforehand.
struct OwnRows : config::AbsHeroData {
    explicit OwnRows(int groupId) : AbsHeroData(groupId, 1, 5) {}
    Ref<config::EntityAbilities> GetTotalStats() override {
        auto stats = Make<config::EntityAbilities>();
        stats->TransferData({.HP = 1000, .Atk = 100});
        return stats;
    }
    Ref<config::HeroBasicStats> GetHeroBasicStats() override { return basic; }
    Ref<config::HeroLevelStats> GetHeroLevelStats() override { return row; }
    Ref<config::HeroBasicStats> basic = Make<config::HeroBasicStats>();
    Ref<config::HeroLevelStats> row = Make<config::HeroLevelStats>();
};

Ref<ClipSet> NewClips() {
    auto set = Make<ClipSet>();
    // Skills and states find their clips by name. Attack1, Dash and Skill1 are the ones that
    // NewSkill asks for, so they have to stay in this list.
    for (auto* name : {"Spawn",
                       "Idle",
                       "Run",
                       "Dash",
                       "Die",
                       "BeHit",
                       "Stun",
                       "Knockdown",
                       "Shackle",
                       "Idle_Jump",
                       "Jump_Fall",
                       "Fall_Loop",
                       "Fall_Idle",
                       "Attack1",
                       "Skill1",
                       "Attack_Loop",
                       "Attack_Recovery",
                       "Attack_Startup",
                       "Skill1_startup",
                       "Skill1_active",
                       "Skill1_recovery"}) {
        auto clip = Make<Clip>();
        clip->name = name;
        clip->length = 1;
        set->clips.push_back(clip);
    }
    return set;
}

std::vector<std::string> SkillIdsOfHero(int groupId, int subId) {
    std::vector<std::string> ids;
    for (auto& row : config::GetConfig<config::HeroConfig>()->GetSkillStatsListFromAllStatsLists(groupId, subId))
        ids.push_back(row->Id().ParseConfigId());
    return ids;
}

Ref<EventFrameConfig> AddFrame(SkillConfig& skill, EventType type, int frame) {
    // Keeps a reference of its own to the frame, so the returned one stays good when the list
    // grows with further frames.
    auto added = skill.eventFrameConfigs.emplace_back(Make<EventFrameConfig>());
    added->eventType = type;
    added->frame = frame;
    return added;
}

}

Fighters::Fighters() {
    onLog = [this](const LogLine& line) {
        // Routine lines are let through even at error level; the rest are kept for the check in
        // the destructor.
        if (line.level >= LogLevel::Error && !line.routine) errors.push_back(line.message);
    };
    LogStream::Lines().Add(onLog);
    // Started once and shared by all tests of the process, whereas the services below are made
    // anew for each. A change to the tables would therefore reach later tests.
    static const auto tables = [] {
        auto subSystem = Make<config::ConfigSubSystem>();
        subSystem->StartUp();
        return subSystem;
    }();
    auto system = Make<app::DefaultSystem>();
    system->AddSubSystem(tables);
    app::Service::Set<app::DefaultSystem>(system);
    app::Service::Set<app::GameStaticData>(Make<app::GameStaticData>());
    SetMode(Make<Adventure>());
    DungeonService::SetEntry(DungeonBlackBoardName::ENTITY_TEMPLATE, templates);
    // Hears the casts of every fighter, not just of the one followed.
    DungeonService::Observer()->ListenOnCastSkill([this](int, const std::string& id) { casts.push_back(id); });
    templates->Init(world);
    StartBattle();
}

Fighters::~Fighters() {
    // A test that provokes errors on purpose has to clear the list before it ends, or it fails
    // here.
    EXPECT_EQ(errors, std::vector<std::string>());
    // The callback holds this object, so it must be taken off before the object is gone.
    LogStream::Lines().Remove(onLog);
    app::VORNCoroutiner::StopAllCoroutine();
    tasks.Clear();  // a slow motion would end in the next test
    app::Service::ResetAll();
}

void Fighters::SetMode(const Ref<IBattleModeLogic>& mode) { app::Session()->SetBattleModeLogic(mode); }

Ref<SkillConfig> Fighters::NewSkill(const std::string& skillId) {
    int number = items::SkillConfigId(skillId).skillId;
    auto skill = Make<SkillConfig>();
    skill->skillClassName = "FixtureSkill";
    skill->skillStatsId = skillId;
    // The last part of the id decides: 1_1_1 plays Attack1, 1_1_10 Dash, and 1_1_1001 as well as
    // the jumps 30 and 31 Skill1.
    skill->animationName = number < 10 ? "Attack1" : number == 10 ? "Dash" : "Skill1";
    // 0.77 s are 38.5 steps of 0.02 s, so the skill is over with the 39th.
    skill->duration = skill->channelingDuration = 0.77f;
    skill->animationActiveFrame = 8;
    skill->animationRecoveryFrame = 13;
    skill->animationLengthInFrame = 23;
    skill->runIgnoreInputWindowEndFrame = 4;
    if (number == 10) {
        auto move = AddFrame(*skill, EventType::Move, 0);
        move->moveDistance = 4;
        move->moveEndFrame = 12;
        // The protection ends at frame 10, two frames before the movement does.
        AddFrame(*skill, EventType::DisableCollider, 0)->disableColliderEndFrame = 10;
        skill->duration = skill->channelingDuration = 0.43f;
    } else if (number == 30 || number == 31) {
        auto jump = AddFrame(*skill, EventType::Jump, 0);
        jump->jumpCount = 1;
        jump->jumpHeight = 3;
        jump->jumpDurationReachMaxHeight = jump->jumpDurationLandGround = 0.4f;
    }
    // A config made in code hasn't been through the loader, so this is called by hand. It has to
    // come last, when all fields and frames are set.
    skill->OnAfterDeserialize();
    return skill;
}

// The root carries the colliders, the movement data and the skills; the figure below it plays the
// clips and the body below that has the surface.
Ref<GameObject> Fighters::NewModel(const std::vector<std::string>& skillIds) {
    auto model = GameObject::New("Model");
    model->Add<BoxCollider>();
    model->Add<ColliderConfigData>();
    model->Add<MovementConfigData>();
    auto figure = GameObject::New("Figure", model);
    figure->Add<ClipPlayer>()->clips = NewClips();
    GameObject::New("body", figure)->Add<Surface>()->SetMaterial(Material::New("Model"));
    auto list = model->Add<ActiveSkillEventFrameConfig>();
    for (auto& id : skillIds) list->skillConfigs.push_back(NewSkill(id));
    return model;
}

Ref<SkillConfig> Fighters::SkillOn(const Ref<GameObject>& model, const std::string& skillId) {
    return model->Get<ActiveSkillEventFrameConfig>()->FindSkillConfigBySkillStatsId(skillId);
}

void Fighters::PreloadArcaneForm() {
    std::string path = GetCharacterPrefabPath(3, 2);
    std::string skillList;
    // Joins the skills with commas, without one before the first, so that the list is valid JSON.
    for (auto& id : SkillIdsOfHero(3, 2)) skillList += (skillList.empty() ? "" : ",") + json::From(NewSkill(id));
    Assets::Put(
        path, ".template.json",
        R"({"name": "Form", "components": {"ActiveSkillEventFrameConfig": {"skillConfigs": [)" + skillList + "]}}}");
    auto pool = Make<PreloadPool>(nullptr, std::vector{path});
    DungeonService::SetEntry(DungeonBlackBoardName::SKILL_PREFAB_POOL, pool);
    pool->Preload();
    // The pool gets time to load the form before the template is forgotten in the next line.
    Run(0.1);
    Assets::Forget();
}

Ref<MainCharacterTemplateArgs> Fighters::HeroArgs(int groupId, int subId, std::vector<int> activeSkills, int level) {
    auto record = Make<player_data::MainCharacterData>();
    record->groupId = groupId;
    record->subId = subId;
    // The record holds experience rather than a level, so the level is turned into the amount
    // needed to reach it.
    record->SetExp(player_data::UserDataUtils::GetExpNeedToUpToLevel(groupId, subId, level));
    record->pvePresetData->skillEquippedData->listActiveSkillEquipped = std::move(activeSkills);
    auto adventure = Cast<Adventure>(battle::RunningMode());
    // Only the first record becomes the main character's, so arguments made later for another hero
    // don't replace it. In a mode other than Adventure the cast yields null and nothing is set.
    if (adventure && !adventure->hero) adventure->hero = record;
    auto data = Make<config::HeroData>(groupId, subId, level, config::GetConfigManager());
    return Make<MainCharacterTemplateArgs>(data, data->GetTotalStats(), Vector3(),
                                           NewModel(SkillIdsOfHero(groupId, subId)), record, HpBarType::NONE);
}

Ref<BaseHeroTemplateArgs> Fighters::MonsterArgs(int groupId, std::string type) {
    auto data = Make<OwnRows>(groupId);
    data->row->type = std::move(type);
    // The stats are made up, but the skill ids come from the real table, so groupId must be a
    // monster that exists there.
    auto model = NewModel(config::GetConfig<config::MonsterConfig>()->ListAllActiveAndPassiveSkills(groupId, 1));
    return Make<BaseHeroTemplateArgs>(data, data->GetTotalStats(), Vector3(10, 0, 0), model, HpBarType::SMALL);
}

Ref<Entity> Fighters::Hero(const Ref<MainCharacterTemplateArgs>& args) {
    // Follow returns the entity it was given, so the hero is both followed and entered as the main
    // character before the first step.
    DungeonService::SetEntry(DungeonBlackBoardName::MAIN_CHARACTER, Follow(templates->CreateMainCharacter(args)));
    WaitFor("Idle");
    Tick();
    return fighter;
}

Ref<Entity> Fighters::Monster() {
    // Without a hero, a dummy of the alliance is put up before the monster.
    if (!DungeonService::MainCharacter()) Dummy({.group = BattleUtils::ALLIANCE_GROUP, .tag = "m"});
    Follow(templates->CreateNormalMob(MonsterArgs()));
    WaitFor("Idle");
    return fighter;
}

Ref<Entity> Fighters::Follow(const Ref<Entity>& entity) {
    fighter = entity;
    machine = entity->GetComponent<CharacterStateMachineComponent>()->HeroStateMachine;
    return entity;
}

void Fighters::WaitFor(const std::string& state) {
    // Doesn't tick at all if the state is already there. When patience runs out, the check below
    // fails, but the test goes on.
    for (int steps = 0; steps < patience && State() != state; ++steps) Tick();
    EXPECT_EQ(State(), state);
}

static void Send(const Ref<EntityWorld>& world, ActionType action, const Ref<AbsInputParameter>& parameter) {
    world->systemManager->GetSystem<UniversalInputSystem>()->CallBack(action, parameter);
}

static Ref<AbsInputParameter> ParameterOf(ActionType action, int entityId) {
    if (action == ActionType::JUMP) return Make<JumpParameter>(entityId);
    if (action == ActionType::DASH) return Make<DashParameter>(entityId);
    if (action == ActionType::JOYSTICK_END) return Make<JoyStickMoveEndParameter>(entityId);
    // Other actions carry just the entity's id. Moving the stick isn't among them, since it needs
    // a direction and is sent by Tick.
    return Make<EmptyParameter>(entityId);
}

void Fighters::Tick(int steps) {
    for (int i = 0; i < steps; ++i) {
        // A held stick is sent anew before every step, as long as Steer hasn't let it go.
        if (stick != 0)
            Send(world, ActionType::JOYSTICK_MOVE, Make<JoyStickMoveParameter>(fighter->Id, Vector2(stick, 0)));
        Step();
        Frame();
    }
}

void Fighters::Press(ActionType action) {
    Send(world, action, ParameterOf(action, fighter->Id));
    Tick(2);
}

void Fighters::Tap(ActionType action) {
    // Relies on ActionType listing each release right after its press, so Tap fits just the
    // actions that have such a pair.
    auto release = ActionType(int(action) + 1);
    for (ActionType each : {action, release}) {
        Send(world, each, ParameterOf(each, fighter->Id));
        Tick();
    }
}

void Fighters::Steer(float direction) {
    stick = direction;
    // The stick is already 0 here, so the two steps in Press send no further movement after the
    // end.
    if (stick == 0) Press(ActionType::JOYSTICK_END);
    else Tick(2);
}

void Fighters::Stun(float seconds) {
    Character()->AddModifier(Make<StunModifier>(DefaultStunInfo{.duration = seconds}, fighter));
}

// Returns 0 if he isn't in the state to begin with, and 300 if he doesn't leave it in time.
int Fighters::StepsIn(const std::string& state) {
    int steps = 0;
    for (; steps < patience && State() == state; ++steps) Tick();
    return steps;
}

std::string Fighters::States() const { return fmt::format("{}", fmt::join(machine->History(), " ")); }

Ref<DefaultSkillCharacter> Fighters::Character() const { return fighter->GetComponent<SkillComponent>()->character; }

}
