/*
 * Sets up two fighters, a caster at -2 and a victim at 0, so that modifiers can be tried on real
 * components while the character itself stays a puppet. The constructor registers services and
 * tables, points every effect at one test template, lays the ground and only then lets the
 * fighters join. A test then gives the victim a modifier, passes time and reads the queued hits,
 * the playing effects or the dummy's fields. The destructor undoes the changes to shared state,
 * and any error logged in between fails the test.
 */
#pragma once
#include "engine/scene/scenes.h"
#include "game/app/service.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_controller.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/material_config.h"
#include "game/battle/status/character_events.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/world/entity_world.h"
#include "game/config/game_constants.h"
#include "game/config/hero_config.h"
#include "game/config/monster_config.h"
#include "game/config/stat_builders.h"
#include "game/ui_services/assets_loader.h"
#include "tests/unit/battle/skills/puppet_stage.h"

// Puppets with the real stats, body and effects of a fighter. Hits are queued, never dealt.
namespace battle::puppets {

// Keeps as plain fields what the base puppet ignores, so a test can read whether the animation is
// paused or the body hidden. It also holds the components that belong to the fighter, to spare
// tests the lookup.
struct Dummy : Puppet {
    using Puppet::Puppet;
    // Bonuses add up from 1 whatever the animation's name: 0.5 gives 1.5, and a later -0.5 brings
    // it back to 1.
    void AddAnimationSpeed(const std::string&, float bonus) override { runAnimationSpeed += bonus; }
    void PauseAnimation() override { paused = true; }
    void UnpauseAnimation() override { paused = false; }
    void TurnVisibility(bool on) override { visible = on; }

    float runAnimationSpeed = 1;
    bool paused = false, visible = true;
    Ref<Entity> entity;
    Ref<config::EntityAbilities> abilities;
    Ref<HealthComponent> health;
    Ref<AttackComponent> attack;
    Ref<MovementComponent> movement;
    Ref<CharacterMediatorComponent> mediator;
};

// Only the basic stats are real, there to carry the ground clamp. Total and level stats are empty
// references.
struct WalkerData : config::AbsHeroData {
    WalkerData() : AbsHeroData(1, 1, 1) { basic->clampPositionToGround = true; }
    Ref<config::EntityAbilities> GetTotalStats() override { return {}; }
    Ref<config::HeroBasicStats> GetHeroBasicStats() override { return basic; }
    Ref<config::HeroLevelStats> GetHeroLevelStats() override { return {}; }
    Ref<config::HeroBasicStats> basic = Make<config::HeroBasicStats>();
};

// Just enough rows for the skills looked up here. Each hero key joins the group, sub and skill ids
// of its row, so 3_2_1001 is group 3, sub 2, skill 1001, and a new row has to keep the two in
// step.
struct SkillTables : config::ConfigManager {
    void Init() override {
        MapConfig<config::GameConfigConstant>(R"({"config": {}})");
        MapConfig<config::HeroConfig>(R"({
            "characterActiveSkillStats": {
                "1_1_1001": {"groupId": 1, "subId": 1, "skillId": 1001, "tacticRuneStatsType": "DefSuccessRate", "tacticRunes": [1]},
                "1_1_1002": {"groupId": 1, "subId": 1, "skillId": 1002, "tacticRuneStatsType": "critrate"},
                "3_2_1001": {"groupId": 3, "subId": 2, "skillId": 1001}},
            "signatureSkillStats": {"1_1_20": {"groupId": 1, "subId": 1, "skillId": 20, "name": "Dash", "value": [0.75]}},
            "passiveSkillStats": {"1_1_2005": {"groupId": 1, "subId": 1, "skillId": 2005, "value": [0.25]}}})");
        MapConfig<config::MonsterConfig>(R"({"skillStats_1_3_NORMAL": {"1001_1_1": {}}})");
    }
};

struct ModifierStage : PuppetStage {
    ModifierStage() {
        auto system = Make<app::DefaultSystem>();
        auto tables = Make<config::ConfigSubSystem>();
        tables->ReloadWithNewConfigManager(Make<SkillTables>());
        system->AddSubSystem(tables);
        system->AddSubSystem(Make<ui_services::ResourcesSubSystem>());
        app::Service::Set<app::DefaultSystem>(system);
        DungeonService::SetEntry(DungeonBlackBoardName::VFX_POOL, Make<EffectPool>());
        // Listening starts before the assets are put and the battle begins, so errors logged
        // during the rest of the setup count as well.
        LogStream::Lines().Add(noteError);

        Assets::Put("Test/Loop", ".template.json", R"({"name": "Loop", "components": {
            "EffectGameObjectItem": {}, "ParticleAutoReturnToPool": {"timeToLive": 99}, "Polyline": {}}})");
        Assets::Put("Test/Ice", ".material.json", R"({"shader": "Grey"})");
        BattleUtils::BeginBattle();
        SpawnEffect("", {});  // the limiter learns its paths before all become the same
        // With one path for all, a test needs no shipped effect assets, and 9999 frames keep an
        // effect playing until something stops it.
        for (EffectEditorInfo& effect : Effects()) effect = {.path = "Test/Loop", .durationInFrames = 9999};

        auto ground = GameObject::New("Ground");
        ground->layer = Layer::HardBlock;
        // The box is 2 high around y = -1, so its top lies at y = 0, where the fighters are
        // placed.
        ground->SetPosition({0, -1});
        ground->Add<BoxCollider>()->SetSize({99, 2, 9});
        caster = Join(-2);
        victim = Join(0);
    }
    ~ModifierStage() override {
        EXPECT_EQ(errors, Diary{});
        // The callback captures this stage, so it has to leave the shared log before the stage is
        // gone.
        LogStream::Lines().Remove(noteError);
        // The effect table outlives the stage. Without this, later tests in the same run would
        // find the test path everywhere.
        Effects() = shippedEffects;
        DungeonService::Clear();
        app::Service::ResetAll();
    }

    static std::vector<EffectEditorInfo>& Effects() { return HackToolsForEffector::Get()->EffectEditorInfos; }

    // 1000 health, attack 100, defence 50, speed 4; magic resistance 40 and crit chance 0.4 stand at their caps.
    Ref<Dummy> Join(float x) {
        Ref<Entity> entity = world->CreateEntity();
        // The dummy takes the entity's id, so that character and entity go by the same number. It
        // is not entered among the backdrop's puppets, so the backdrop's searches don't find it.
        auto dummy = Make<Dummy>(prompter, diary, entity->Id, "side", x);
        dummy->entity = entity;
        auto stats = dummy->abilities = Make<config::EntityAbilities>();
        stats->TransferData({.HP = 1000, .Def = 50, .Atk = 100, .CritChance = 0.4, .MagicResist = 40});
        stats->DamageReduction = stats->DodgeChance = 0.2;
        auto caps = Make<config::StatsCap>();
        caps->critRate = 0.4;
        caps->magicResistance = 40;
        // Unlike the two caps above, this one leaves room: the stat starts at 0.2 and may grow up
        // to 1.
        caps->dmgReduction = 1;
        dummy->health = entity->MakeComponent<HealthComponent>(true, stats, caps);
        dummy->attack = entity->MakeComponent<AttackComponent>(stats, caps);

        const Ref<GameObject>& model = dummy->object;
        model->Add<ColliderConfigData>();
        auto materials = model->Add<MaterialConfig>();
        materials->cursedMaterialPath = materials->freezeMaterialPath = "Test/Ice";
        // Mover, mediator and caching all work on the dummy's own scene object, so what they
        // change can be seen through the dummy.
        dummy->movement = entity->MakeComponent<MovementComponent>(model->Add<SimpleMovementConfigData>(), 0.0f,
                                                                   Direction::Right, true, true, 99.0f);
        dummy->mediator = entity->MakeComponent<CharacterMediatorComponent>(Vector3(x, 0), model, Layer::NormalEntity);
        dummy->mediator->Move({0, -0.01f});
        entity->MakeComponent<CachingComponent>(CharacterObjectCaching::Of(model));
        entity->MakeComponent<CacheTemplateArgsComponent>(
            Make<BaseHeroTemplateArgs>(Make<WalkerData>(), stats, Vector3(), model, HpBarType::NONE));
        entity->MakeComponent<CharacterEventComponent>(Make<CharacterEvent>());
        entity->MakeComponent<SkillComponent>(
            entity, Make<DefaultSkillCharacter>(prompter, DefaultSkillCharacter::Body{}), nullptr, nullptr, nullptr);
        return dummy;
    }

    // Kind can't be deduced and has to be named, as in Give<StunModifier>. What follows the info
    // goes on to the modifier's constructor. The modifier is returned so that a test can go on
    // watching it.
    template <class Kind, class... Rest>
    Ref<Kind> Give(const typename Kind::Info& info, const Rest&... rest) {
        auto modifier = Make<Kind>(info, rest...);
        victim->AddModifier(modifier);
        return modifier;
    }
    // Only whole steps are taken, so time is rounded up: 1 second makes four rounds of 0.25, while
    // 0.3 makes two and passes 0.5. The caster is not updated here.
    void Pass(float seconds, float step = 0.25f) {
        for (; seconds > 0; seconds -= step) {
            victim->Update(step);
            Frame();
        }
    }
    std::vector<float> Hits() {
        std::vector<float> amounts;
        // Takes the queue and leaves it empty, so a second call reports only what came since.
        // Healing is turned negative: a hit of 30 and a heal of 20 read as 30, -20.
        for (const auto& hit : std::exchange(victim->health->damageList, {}))
            amounts.push_back(hit->IsHealer ? -hit->damage : hit->damage);
        return amounts;
    }
    // The template shared by all effects carries this component, which makes it a handle on the
    // effects in the scene.
    static std::vector<Ref<ParticleAutoReturnToPool>> Playing() { return Scenes::All<ParticleAutoReturnToPool>(); }

    Diary errors;
    Callback<LogLine> noteError = [this](const LogLine& line) {
        if (line.level >= LogLevel::Error) errors.push_back(line.message);
    };
    // Copied while members are initialised, which is before the constructor's body overwrites the
    // table.
    std::vector<EffectEditorInfo> shippedEffects = Effects();
    Ref<EntityWorld> world = Make<EntityWorld>();
    Ref<Dummy> caster, victim;
};

}
