/*
 * Builds skills through the monster and hero factories and checks the frames, numbers and triggers
 * they end up with. The fixture fills a shared setup with small tables, an authored list of
 * skills, preloaded effects and stub components. Each Create makes a new factory from that setup,
 * so a test changes the setup or a config first and then builds. The result is a NotedSkill, whose
 * pending frames and data are read directly without the skill ever being played. Errors that are
 * merely logged are collected apart from those that are thrown.
 */
#include "game/battle/skills/factory/skill_factory.h"
#include "game/battle/animation/animation.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/preload_pool.h"
#include "game/battle/skills/core/event_trigger.h"
#include "game/battle/skills/fighter/character_move.h"
#include "game/battle/skills/fighter/skill_triggers.h"
#include "game/battle/status/character_status.h"
#include "game/battle/world/entity_world.h"
#include "game/config/items/generation_tables.h"
#include "game/config/monster_config.h"
#include "game/config/stat_builders.h"
#include "tests/unit/battle/skills/factory/noted_skill.h"
#include "tests/unit/battle/skills/form.h"
#include "tests/unit/battle/skills/lost_fields.h"
#include "tests/unit/stage.h"

namespace battle {
namespace {

using authored::ModifierType;
using authored::TriggerType;

// Counts the frames announced to it, which shows whether it was in place before they were added.
// The static reference lets a test reach the latest trigger, and tests false once that trigger has
// been ended.
struct NotedTrigger : EventTrigger {
    NotedTrigger(const Ref<Skill>&, const Dependencies&) { last = this; }
    void OnEventFrameAdd(const Ref<EventFrame>&) override { ++framesSeen; }
    int framesSeen = 0;
    static inline Ref<NotedTrigger> last;
};

// These objects register their classes when they are constructed, ahead of the tests. A skill
// class name that is not registered makes the build fail, whereas a pair of trigger and modifier
// type without a class is just logged.
const SkillClasses<NotedSkill> classes;
const EventTriggerClass<NotedTrigger> trigger(TriggerType::OnFallEnd, ModifierType::HitTargetAttackBuff);

struct Clips : Animation {
    // Length reported for every clip, whatever its name. Attack speed is applied only when this
    // isn't 0.
    float seconds = 1;
    float Duration(const std::string&) const override { return seconds; }
    void PlaySpawn() override {}
    void PlayIdle() override {}
    void PlayRun() override {}
    void PlayBeHit() override {}
    void PlayDie() override {}
    void PlayComboAttack1() override {}
    void PlayKnockdown() override {}
    void PlayStun() override {}
    void PlayWildcardAnimation(const std::string&) override {}
    void QueueAnimation(const std::string&) override {}
    void AdjustAnimationSpeed(const std::string&, float) override {}
    void SetTimeScale(float) override {}
    float GetTimeScale() const override { return 1; }
    void JumpToFrame(int) override {}
    void PauseAnimation() override {}
    void UnpauseAnimation() override {}
    std::string CurrentAnimationName() const override { return ""; }
    void PlaySkill(const std::string&) override {}
};

struct SkillFactories : Stage {
    SkillFactories() {
        LogStream::Lines().Add(noteErrors);
        // The second skill has an empty entry on purpose: its values fall back to their defaults.
        tables->MapConfig<config::MonsterConfig>(R"({"skillStats_1_3_NORMAL": {
            "9_1_1": {"isActiveSkill": true, "scalePower": 1.5, "skillPower": 4, "damageType": 1}, "9_1_2": {}}})");
        tables->MapConfig<config::EquipmentGenerationConfigChar3>("{}");
        // Rows are keyed by the full skill id. Active skills take their scale from the runes,
        // signature skills from the list of values per level.
        tables->MapConfig<config::HeroConfig>(R"({
            "characterActiveSkillStats": {
                "3_1_1001": {"groupId": 3, "subId": 1, "skillId": 1001, "scalePower": 1, "skillPower": 2, "powerRunes": [1.6, 1.8]},
                "3_1_1008": {"groupId": 3, "subId": 1, "skillId": 1008, "scalePower": 1.5}},
            "signatureSkillStats": {
                "3_1_1": {"groupId": 3, "subId": 1, "skillId": 1, "name": "Attack1", "skillPower": 3, "value": [0.9]},
                "3_1_7": {"groupId": 3, "subId": 1, "skillId": 7, "name": "Jump"},
                "3_2_1": {"groupId": 3, "subId": 2, "skillId": 1, "name": "Attack1", "scalePower": 1.2}}})");
        // Shared by Create and CreateForHero. The components in it are held by reference, so a
        // test can alter them in place before it builds.
        setup = {.entityWorld = world,
                 .monsterConfig = tables->GetConfig<config::MonsterConfig>(),
                 .skillEventFrameConfig = Authored(),
                 .preloadPool = Effects(),
                 .animation = clips,
                 .attackComponent = Make<AttackComponent>(abilities),
                 .heroConfig = tables->GetConfig<config::HeroConfig>(),
                 .heroData = Make<config::MonsterData>(9, 1, 1, nullptr, nullptr),
                 .hero = Make<CharacterJump>(hero, 2, 3, 1, 1)};
        // Health above 0 is what lets monsters be summoned, so the hero must start alive.
        hero->MakeComponent<HealthComponent>(true, abilities)->SetCurHealth(1);
        hero->MakeComponent<CharacterStatusComponent>();
        DungeonService::SetEntry(DungeonBlackBoardName::MAIN_CHARACTER, hero);
    }
    ~SkillFactories() override {
        DungeonService::Clear();
        // The callback captures this fixture and the log outlives it, so a line logged after the
        // test would otherwise reach a destroyed object. The dungeon service is just as
        // long-lived.
        LogStream::Lines().Remove(noteErrors);
    }

    // Reads the form and the header of NotedSkill into an asset, then gathers the skills of all
    // its holders in one list. A monster's skill is found by its place in that list, so the order
    // must stay as it is.
    static Ref<SkillEventFrameConfig> Authored() {
        auto made = PutSkills("Test/Skills", "tests/unit/battle/skills/factory/every_frame.txt",
                              "tests/unit/battle/skills/factory/noted_skill.h");
        auto all = Make<SkillEventFrameConfig>();
        for (auto& holder : made->All<SkillEventFrameConfig>())
            std::ranges::copy(holder->skillConfigs, std::back_inserter(all->skillConfigs));
        return all;
    }
    static Ref<PreloadPool> Effects() {
        std::vector<std::string> paths{"Fx/a", "Fx/b"};
        for (auto& path : paths) {
            Assets::Put(path, ".template.json", "{}");
            // Both prefabs exist before the pool is asked to preload them. They are named after
            // the last part of the path, which is why tests compare with "a" and "b".
            Assets::Load(path);
        }
        auto pool = Make<PreloadPool>(nullptr, paths);
        pool->Preload();
        return pool;
    }

    // Returns a reference into the list, so a test can edit a config or put another in its place.
    // Places start at 0, so the skill 9_1_1 is at place 0.
    Ref<SkillConfig>& Config(std::size_t place) { return setup.skillEventFrameConfig->skillConfigs[place]; }
    Ref<NotedSkill> Create(const char* id) { return Cast<NotedSkill>(Make<DefaultSkillFactory>(setup)->Create(id)); }
    // Gives the message of the error that stopped the build, or an empty text when the skill could
    // be made.
    std::string FailureOf(const char* id) {
        try {
            Create(id);
        } catch (const Error& error) {
            return error.Message();
        }
        return "";
    }
    // Filters a copy of the pending frames, so the skill keeps its own. The frames of a type stay
    // in the order in which the skill lists them.
    static std::vector<Ref<EventFrame>> Frames(const Ref<NotedSkill>& skill, EventType type) {
        auto frames = skill->PendingEventFrames();
        std::erase_if(frames, [&](auto& frame) { return frame->Type() != type; });
        return frames;
    }

    // A hero's skill with a sound at frame 30 and a jump.
    Ref<NotedSkill> CreateForHero(const std::string& id) {
        auto config = json::To<Ref<SkillConfig>>(R"({"skillClassName": "NotedSkill", "animationName": "Attack1",
            "extras": "{\"jumpHeight\": 5}", "eventFrameConfigs": [{"eventType": 2, "frame": 30}, {"eventType": 5}]})");
        // Unlike a monster's skill, this one is found by its id, so it can go at the end of the
        // list.
        config->skillStatsId = id;
        setup.skillEventFrameConfig->skillConfigs.push_back(config);
        auto factory = Make<HeroSkillFactory>(setup, loadout, Make<config::HeroData>(3, 1, 1, tables));
        return Cast<NotedSkill>(factory->Create(id));
    }

    Ref<config::ConfigManager> tables = Make<config::ConfigManager>();
    Ref<config::EntityAbilities> abilities = Make<config::EntityAbilities>();
    Ref<items::SkillEquippedData> loadout = Make<items::SkillEquippedData>();
    Ref<EntityWorld> world = Make<EntityWorld>();
    Ref<Entity> hero = world->CreateEntity();
    Ref<Clips> clips = Make<Clips>();
    SkillFactorySetup setup;
    std::vector<std::string> errors;
    // Kept as a member because the same callback has to be passed to Remove as to Add. Lines below
    // the error level are dropped.
    Callback<LogLine> noteErrors = [this](const LogLine& line) {
        if (line.level >= LogLevel::Error) errors.push_back(line.message);
    };
};

TEST_F(SkillFactories, TurnEveryTypeOfFrameFromTheFormIntoItsEvent) {
    auto skill = Create("9_1_1");
    auto one = [&](EventType type) { return Frames(skill, type).at(0); };
    // A frame that cannot be made is logged and skipped, so an empty list shows that each one was
    // turned into an event.
    EXPECT_EQ(errors, std::vector<std::string>());
    EXPECT_FLOAT_EQ(skill->Duration(), 1);
    EXPECT_FLOAT_EQ(skill->ChannelingDuration(), 1);

    // The time scale is 1.5: some counts follow it, some don't.
    EXPECT_FLOAT_EQ(one(EventType::Vfx)->Frame(), 0.2f);
    // A plain sound is sped up together with the skill, a random one keeps its normal speed.
    EXPECT_FLOAT_EQ(one(EventType::Sfx)->sfx->speed, 1.5f);
    EXPECT_FLOAT_EQ(one(EventType::SfxRandomly)->sfxRandomly->speed, 1);
    EXPECT_FLOAT_EQ(one(EventType::Move)->move->endFrame, 1);
    EXPECT_FLOAT_EQ(one(EventType::Move)->move->blendTime, 0.2f);
    EXPECT_FLOAT_EQ(one(EventType::CornerJump)->cornerJump->jumpByDistance.at(0).durationLandGround, 0.4f);
    EXPECT_FLOAT_EQ(one(EventType::DisableCollider)->disableCollider->endFrame, 1.5f);
    EXPECT_FLOAT_EQ(one(EventType::Teleport)->teleport->notificationFrame, 0.5f);
    EXPECT_FLOAT_EQ(one(EventType::CameraFx)->cameraFx->As<CameraSlowMotion>().duration, 0.5f);
    EXPECT_FLOAT_EQ(one(EventType::Material)->skillMaterial->endFrame, 12);

    EXPECT_EQ(one(EventType::Vfx)->vfx->vfxPrefabs.at(1)->name, "b");
    EXPECT_EQ(one(EventType::Vfx)->vfx->coordinateOrigin, CoordinateOrigin::WorldPosition);
    EXPECT_EQ(one(EventType::Move)->move->curve.keys.size(), 2u);
    EXPECT_EQ(one(EventType::Jump)->jump->count, 1);
    EXPECT_FALSE(one(EventType::Jump)->jump->isFromSignatureSkill);
    EXPECT_EQ(one(EventType::MoveTowardTarget)->moveTowardDirection->speed, (std::vector<float>{0, 7, 0}));
    EXPECT_EQ(one(EventType::Teleport)->teleport->side, TeleportSide::Behind);
    EXPECT_EQ(one(EventType::Buff)->buff->As<AttackBuff>().bonus, 0.3f);
    EXPECT_EQ(one(EventType::Buff)->buff->targets.radius, 6);
    EXPECT_EQ(one(EventType::MoveUsingSpeed)->moveUsingSpeed->startSpeed, 5);
    EXPECT_EQ(one(EventType::FlyUpward)->flyUpward->duration, 0.7f);
    EXPECT_EQ(one(EventType::Drag)->drag->duration, 0.8f);
    EXPECT_EQ(one(EventType::VfxFollowBone)->vfxFollowBone->boneNames.at(1), "foot");
    EXPECT_EQ(one(EventType::PlayAnimation)->playAnimation->animationName, "Taunt");
    EXPECT_EQ(one(EventType::Suicide)->suicide->deathDuration, 2);
    EXPECT_EQ(one(EventType::SpawnMonster)->spawnMonster->suicideAfterSeconds, 9999);
    // These frames work on entities, so the factory has to hand them the world it was given.
    for (auto type : {EventType::Move, EventType::CornerJump, EventType::Drag, EventType::ForceStopMove})
        EXPECT_EQ(one(type)->entityWorld, world);

    // The extras are stored as text and read here as the record the skill class declares, nested
    // values included.
    auto& extras = Config(0)->Extras<NotedSkill::Extras>();
    EXPECT_EQ(extras.loop.animLoop, "Spin Loop");
    EXPECT_EQ(extras.looks.at(1).vfxPrefabPath, "Fx/b");
}

TEST_F(SkillFactories, HandEachValueOfALineToItsEvent) {
    // Builds a skill with a single frame in which one field is set, and returns the values of the
    // event as text. A field that makes no difference to this text has been lost on the way.
    auto make = [&](EventType type, const std::string& field) {
        // Replaces the authored frames, so the first frame of the type is certain to be this one.
        // A prefab path is always supplied, since a frame with an empty one can make the build
        // fail.
        Config(0)->eventFrameConfigs = {json::To<Ref<EventFrameConfig>>(
            fmt::format(R"({{"eventType": {}, "vfxPrefabPath": "Fx/a", {}}})", int(type), field))};
        auto event = Frames(Create("9_1_1"), type).at(0);
        // An event fills just the records its type needs; the others are null and add nothing to
        // the text.
        auto told = [](auto&... records) { return ((records ? ValuesOf(*records) : "") + ...); };
        return told(event->vfx, event->sfx, event->move, event->jump, event->moveTowardDirection, event->teleport,
                    event->disableCollider, event->skillMaterial);
    };
    EXPECT_EQ(LostFields<EventType>(TypeOf<EventFrameConfig>(), make),
              (std::vector<std::string>{"sfxVolume", "sfxSpeed", "materialPath"}));  // there are no materials here
}

TEST_F(SkillFactories, MakeOneDamageFrameForEachWave) {
    auto blows = Frames(Create("9_1_1"), EventType::Damage);
    // One melee blow and a shot in three waves, which become three separate frames.
    ASSERT_EQ(blows.size(), 4u);
    const MeleeDamage& box = *blows[0]->meleeDamage;
    EXPECT_EQ(box.GetSpawnPosition(), (Vector2{1.4f, 1}));
    EXPECT_EQ(box.meleeDimension, (Vector2{2.8f, 2}));
    EXPECT_EQ(box.meleeNotificationVfxPrefab->name + box.meleeImpactVfxPrefab->name, "ab");
    EXPECT_EQ(box.hitboxParams.partId, 3);
    EXPECT_TRUE(box.shouldTriggerOnHitTarget);
    EXPECT_EQ(box.hitboxModifiers.modifierConfigs.at(1)->GetConfigObject()->As<BurnBuff>().successRate, 0.5f);

    // The shot starts at frame 20 of 30 a second, and each further wave comes 0.25 s later: about
    // 0.667, 0.917 and 1.167 s.
    for (std::size_t wave = 0; wave < 3; ++wave) EXPECT_FLOAT_EQ(blows[wave + 1]->Frame(), 20 / 30.0f + 0.25f * wave);
    const RangerDamage& shot = *blows[1]->rangerDamage;
    EXPECT_EQ(shot.GetSpawnPosition(), (Vector2{2, 5}));
    EXPECT_EQ(shot.speed, 7);
    EXPECT_EQ(shot.rangerProjectilePrefab->name + shot.rangerProjectileDestroyVfxPrefab->name +
                  shot.rangerProjectileImpactVfxPrefab->name,
              "aba");
    EXPECT_FALSE(shot.vfxPrefab);
    // Each wave needs a trajectory of its own. With a shared one, the distance of 9 set for the
    // first wave would show up in the second, which must keep its 4.
    auto flight = [&](std::size_t at) {
        return Cast<JumpTrajectoryConfig>(blows[at]->damage->trajectoryParams.config);
    };
    flight(1)->jumpDistance = 9;  // as an aimed shot does
    EXPECT_EQ(flight(2)->jumpDistance, 4);
}

TEST_F(SkillFactories, SummonNothingWhileTheHeroIsDead) {
    // Both a hero without health and a missing hero leave the frames out quietly; neither makes
    // the build fail.
    hero->GetComponent<HealthComponent>()->SetCurHealth(0);
    EXPECT_TRUE(Frames(Create("9_1_1"), EventType::SpawnMonster).empty());
    DungeonService::SetEntry(DungeonBlackBoardName::MAIN_CHARACTER, Ref<Entity>());
    EXPECT_TRUE(Frames(Create("9_1_1"), EventType::SpawnMonster).empty());
}

TEST_F(SkillFactories, FindAMonstersSkillByItsPlaceAndGiveItTheTablesNumbers) {
    // The id in the config is now that of another skill, yet 9_1_1 still yields this config,
    // because the last number of the id is taken as the place. The numbers, in turn, come from the
    // table row of the id that was asked for.
    Config(0)->skillStatsId = "9_1_2";
    SkillData data = Create("9_1_1")->data;
    EXPECT_EQ(data.skillConfig, Config(0));
    EXPECT_EQ(std::tuple(data.scalePower, data.skillPower, data.damageType, data.isActiveSkill),
              std::tuple(1.5f, 4.0f, DamageType::Magical, true));
    // The row of this skill is empty, so it counts as not active.
    EXPECT_FALSE(Create("9_1_2")->data.isActiveSkill);
}

TEST_F(SkillFactories, SpeedSkillsUpByAttackSpeedButNeverDivideByZero) {
    // Frame times are kept in seconds; multiplying by 30 turns them back into a frame count.
    auto blowAt = [&] { return Frames(Create("9_1_1"), EventType::Damage).at(0)->Frame() * 30; };
    // A bonus of 50 adds 0.5 to the scale of 1.5. The blow authored at frame 15 then falls at 7.5,
    // which is cut to 7.
    setup.attackComponent->originalBonusAttackSpeed = 50;
    EXPECT_FLOAT_EQ(blowAt(), 7);  // 15 / 2
    // For a clip without length the attack speed is left out, and just the scale of 1.5 counts: 15
    // / 1.5 = 10.
    clips->seconds = 0;
    EXPECT_FLOAT_EQ(blowAt(), 10);
    // A scale of 0 is treated as 1, so the blow is back at frame 15 and the skill lasts its full
    // 1.5 s instead of 1.
    Config(0)->scaleTime = 0;
    EXPECT_FLOAT_EQ(blowAt(), 15);
    EXPECT_FLOAT_EQ(Create("9_1_1")->Duration(), 1.5f);
}

TEST_F(SkillFactories, AddTriggersBeforeFramesAndEndThemWhenTheBuildFails) {
    auto& frames = Config(1)->eventFrameConfigs;
    // Type 25 has no event, so it is logged and skipped, while the sound behind it is still added.
    // It is the one frame the trigger sees.
    frames.push_back(json::To<Ref<EventFrameConfig>>(R"({"eventType": 25})"));
    frames.push_back(json::To<Ref<EventFrameConfig>>(R"({"eventType": 2})"));
    Create("9_1_2");
    EXPECT_EQ(NotedTrigger::last->framesSeen, 1);
    // The complaint about the trigger comes first, because triggers are made before the frames.
    // Neither problem stops the build.
    EXPECT_EQ(errors, (std::vector<std::string>{
                          "Missing logic to contruct EventTrigger for trigger type 'OnBeHit' modifier type 'Stun'",
                          "Cannot add event frame of type '25'"}));

    // A damage frame with an undefined action throws, unlike the unknown type it replaces. By then
    // the trigger already exists, so the factory has to end it before passing the error on.
    frames[0] = json::To<Ref<EventFrameConfig>>(R"({"actionFrameConfig": {"actionType": -1}})");
    EXPECT_TRUE(FailureOf("9_1_2").starts_with(
        "Error creating skill of id 9_1_2\nCannot create DAMAGE frame for action of type Undefined\n"));
    EXPECT_FALSE(NotedTrigger::last);
}

TEST_F(SkillFactories, SayWhyASkillCannotBeMade) {
    // The message starts with the skill that failed and continues with the cause on the next line.
    // There is no config at the ninth place.
    EXPECT_TRUE(
        FailureOf("9_1_9").starts_with("Error creating skill of id 9_1_9\nCannot find config for skill of id '9_1_9'"));
    // The failing name is reported in full, with a folder taken from the first part of the class
    // name.
    Config(1)->skillClassName = "Character32Skill99";
    EXPECT_NE(FailureOf("9_1_2").find("Skills.Logic.Character32.Character32Skill99"), std::string::npos);
    Config(0)->eventFrameConfigs[0]->ClearPrefabPaths();
    EXPECT_NE(FailureOf("9_1_1").find("Cannot find prefab for path ''"), std::string::npos);
}

TEST_F(SkillFactories, GiveAHeroWhatHeHasLearned) {
    // Level 2 of the power rune selects the second entry, 1.8, and level 1 of the signature skill
    // the first, 0.9.
    loadout->SetRuneLevel(1001, items::SkillRuneType::Power, 2);
    loadout->SetSignatureSkillLevel(1, 1);
    setup.attackComponent->SetCurSkillDamage(10);
    setup.attackComponent->originalBonusAttackSpeed = 100;
    struct Case {
        const char* id;
        // When the sound at frame 30 is due, in seconds: 1 at normal speed.
        float scalePower, skillPower, soundAt;
    };
    // The active skill has a power of 2 plus the hero's skill damage of 10, while 3_1_1 keeps its
    // plain 3. A bonus of 100 doubles the speed, but of these four just 3_1_1 gains from it, so
    // its sound comes at 0.5 s. The last id is in neither table: its scale is 0, but it still
    // receives the 10.
    for (auto [id, scalePower, skillPower, soundAt] :
         {Case{"3_1_1001", 1.8f, 12, 1}, {"3_1_1", 0.9f, 3, 0.5f}, {"3_2_1", 1.8f, 0, 1}, {"3_1_599", 0, 10, 1}}) {
        auto skill = CreateForHero(id);
        EXPECT_FLOAT_EQ(skill->data.scalePower, scalePower) << id;
        EXPECT_FLOAT_EQ(skill->data.skillPower, skillPower) << id;
        EXPECT_FLOAT_EQ(Frames(skill, EventType::Sfx).at(0)->Frame(), soundAt) << id;
    }
}

TEST_F(SkillFactories, TakeAHerosSecondJumpFromTheExtras) {
    // Returns the jump by value, since the skill it belongs to is gone when the lambda returns.
    auto jumpOf = [&](const char* id) { return *Frames(CreateForHero(id), EventType::Jump).at(0)->jump; };
    EXPECT_TRUE(jumpOf("3_1_7").isFromSignatureSkill);
    EXPECT_EQ(jumpOf("3_1_7").height, 1);
    // The height is settled while the skill is built, so the charge has to be used up before the
    // next one is made. From then on the jump takes its height from the extras, 5, whereas the
    // attack 3_1_1 keeps 1.
    setup.hero->ConsumeJumpCharge();
    EXPECT_EQ(jumpOf("3_1_7").height, 5);
    EXPECT_EQ(jumpOf("3_1_1").height, 1);
}

TEST_F(SkillFactories, TriggersWaitForTheirOwnFrames) {
    // The trigger type must be changed before Create, so that the skill data handed to the
    // controller already carries it.
    Config(0)->modifierConfigs[0]->triggerType = TriggerType::OnProjectileFinish;
    auto skill = Create("9_1_1");
    auto blows = Frames(skill, EventType::Damage);
    std::vector<std::size_t> batches;
    SkillTriggerController triggers(
        skill->data, [&](const SkillTriggerController::Batch& batch) { batches.push_back(batch.size()); });
    // The controller learns of the frames here, ahead of the first trigger, as it matches each
    // trigger against the frame it is given.
    for (auto& blow : blows) triggers.OnAddEventFrame(blow);

    std::vector castSkill{ModifierType::CastSkill};
    triggers.OnTrigger(TriggerType::OnProjectileFinish, blows[0], {});
    triggers.OnTrigger(TriggerType::OnProjectileFinish, blows[1], {});
    triggers.OnTrigger(TriggerType::OnProjectileFinish, blows[0], {}, castSkill);
    triggers.OnTrigger(TriggerType::OnProjectileFinish, blows[0], {}, castSkill, castSkill);
    triggers.OnTrigger(TriggerType::OnHitTarget, blows[1], {});
    // Five triggers lead to four batches: one of them does not call back at all, which is not the
    // same as the last batch, which is delivered empty.
    EXPECT_EQ(batches, (std::vector<std::size_t>{2, 1, 1, 0}));
}

}
}
