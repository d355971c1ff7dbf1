/*
 * Builds heroes, companions, corpses, monsters, shots and dropped items through the shared
 * templates object and checks the finished entity: its group, tag, components, clip speeds,
 * cooldowns and materials. A test usually prepares an args object first, edits the model or record
 * inside it, and only then calls a Create method, because the build reads those edits. Expected
 * numbers come either from values the test has just written or from the config tables. Sound tests
 * register a SoundManager as a service and take it away at the end, so that the next test does not
 * meet it.
 */
#include "engine/render/clips.h"
#include "engine/render/model.h"
#include "engine/scene/physics.h"
#include "game/battle/ai/action.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/item_cooldowns.h"
#include "game/battle/board/monster_marks.h"
#include "game/battle/board/monster_pool.h"
#include "game/battle/crowd/monster_indicator.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/sound_effects_player.h"
#include "game/battle/input/input_log.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/models/swap_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/fighter/entity_environment.h"
#include "game/config/dungeons/dungeon_tables.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/fighters/templates/arcane_swap.h"
#include "game/fighters/templates/hero_loadout.h"
#include "game/fighters/templates/monster_templates.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/online/duel/duel_mode.h"
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"
#include "game/ui_services/sound_manager.h"
#include "tests/unit/fighters/fighters.h"

namespace battle {
namespace {

using Board = DungeonBlackBoardName;
using ui_services::SoundGroup;

struct Templates : Fighters {
    // Returns the message of the Error thrown by build, or an empty string when nothing is thrown,
    // so comparing with a message also fails if the build unexpectedly succeeds. Exceptions of
    // other types pass through.
    static std::string FailureOf(FunctionRef<void()> build) {
        try {
            build();
        } catch (const Error& error) {
            return error.Message();
        }
        return "";
    }
    static Ref<SkillComponent> Skills(const Ref<Entity>& entity) { return entity->GetComponent<SkillComponent>(); }
    // Appends at the end, so the order of the calls decides the index by which a test later finds
    // the effect.
    static void AddVfx(SkillConfig& skill, const char* path) {
        auto frame = skill.eventFrameConfigs.emplace_back(Make<EventFrameConfig>());
        frame->eventType = EventType::Vfx;
        frame->vfxPrefabPath = path;
    }
};

// The mode's hero has skill 1001 equipped and the args carry 1003, so knownSkill tells which of
// the two the template took its loadout from. ArenaEnemy and RaidCompanion go by the args, the
// other four by the mode.
TEST_F(Templates, EachKindOfHeroHasItsSideTagAndMind) {
    auto ofTheMode = HeroArgs(1, 1, {1001})->MainCharacterData;
    auto duel = Make<online::ArenaModeParameter>(ofTheMode, ofTheMode, online::ArenaTier::BRONZE);
    SetMode(Make<online::ArenaModeLogic>(duel));
    struct Case {
        const char *name, *group, *tag, *mind;
        bool playsByHimself;
        int knownSkill;
    };
    for (auto& kind : {Case{"MainChracter", "a", "m", "MAIN_CHARACTER_1", true, 1001},
                       Case{"RaidMainTemplate", "a", "m", "MAIN_CHARACTER_1", true, 1001},
                       Case{"ArenaCharacterTemplate", "a", "m", "MAIN_CHARACTER_ARENA_CHAMPION_1", false, 1001},
                       Case{"ArenaEnemy", "e", "", "MAIN_CHARACTER_ARENA_CHAMPION_1", true, 1003},
                       Case{"PlayerCorpse", "a", "", "MAIN_CHARACTER_CORPSE_1", true, 1001},
                       Case{"RaidCompanion", "a", "", "MAIN_CHARACTER_1", true, 1003}}) {
        SCOPED_TRACE(kind.name);
        auto args = HeroArgs(1, 1, {1003});
        // Set to true for every kind, so the false expected of ArenaCharacterTemplate shows that
        // this template decides for itself. Input logging is expected to be the exact opposite of
        // the mind being enabled.
        args->playsByHimself = true;
        // Put on the model before the build, since the template is expected to write the sound
        // group into it.
        auto voice = args->instance->GetOrAdd<SoundEffectFollowCharacterState>();
        auto hero = templates->CreateEntity(kind.name, args);
        auto mind = hero->GetComponent<NewMonsterAIComponent>();
        EXPECT_EQ(hero->Group(), kind.group);
        EXPECT_EQ(hero->Tag(), kind.tag);
        EXPECT_EQ(mind->mobType, kind.mind);
        EXPECT_EQ(mind->skillEquipped, std::vector{kind.knownSkill});
        EXPECT_EQ(hero->GetComponent<HUDMediatorComponent>()->isAlly, hero->Group() == "a");
        EXPECT_EQ(hero->GetComponent<InputLogDataComponent>()->enable, !kind.playsByHimself);
        EXPECT_EQ(mind->Enable(), kind.playsByHimself);
        EXPECT_EQ(voice->group, hero->Tag() == "m" ? SoundGroup::FX : SoundGroup::COMPANION);
        // The hero is removed and one step is run before the next kind is built, so the six cases
        // do not share the world.
        hero->Delete();
        Step();
    }
}

// Both kinds cast the same combo skill with the same sound, and only the volume of the playing
// source may differ. The volumes are collected in the order of the loop, so the first must be
// volume_skill and the second volume_companion; an extra playing source would lengthen the list
// and fail the comparison.
TEST_F(Templates, ACompanionsSkillsAreHeardBehindOnesOwn) {
    using ui_services::SoundManager;
    auto sounds = GameObject::New("Sounds")->Add<SoundManager>();
    app::Service::Set<SoundManager>(sounds);
    std::vector<float> volumes;
    for (auto kind : {"RaidMainTemplate", "RaidCompanion"}) {
        auto args = HeroArgs();
        auto frame = SkillOn(args->instance, "1_1_1")->eventFrameConfigs.emplace_back(Make<EventFrameConfig>());
        frame->eventType = EventType::Sfx;
        frame->sfxPath = "SoundLocal/UI/dungeon_win";
        auto hero = Follow(templates->CreateEntity(kind, args));
        WaitFor("Idle");
        Tap(ActionType::ATTACK);
        for (auto& source : sounds->gameObject->All<engine::AudioSource>())
            if (source->IsPlaying()) volumes.push_back(source->volume);
        // Silences the first hero's sound, which would otherwise be counted again in the
        // companion's round.
        sounds->StopSfx();
        hero->Delete();
        Step();
    }
    auto settings = Assets::Settings<ui_services::SoundConfig>();
    EXPECT_EQ(volumes, (std::vector{settings->volume_skill, settings->volume_companion}));
    app::Service::Unset<SoundManager>();
}

// Two environments loop the same path, so the path alone cannot tell their sources apart. After
// the own one is faded out, exactly one source must still play, and its volume shows that it is
// the companion's.
TEST_F(Templates, WhoEndsASoundEndsHisOwnAlone) {
    auto sounds = GameObject::New("Sounds")->Add<ui_services::SoundManager>();
    app::Service::Set<ui_services::SoundManager>(sounds);
    auto own = Make<EntityEnvironment>(world, nullptr, nullptr);
    auto companions = Make<EntityEnvironment>(world, nullptr, nullptr, false, SoundGroup::COMPANION);
    const std::string ray = "SoundLocal/UI/dungeon_win";
    for (auto& environment : {own, companions}) environment->PlayLoop(ray);
    own->FadeoutSfx(ray, 0.1f);
    // Runs longer than the fade of 0.1, so the faded source has stopped by the time the sources
    // are looked at.
    Run(0.3);
    std::vector<float> volumes;
    for (auto& source : sounds->gameObject->All<engine::AudioSource>())
        if (source->IsPlaying()) volumes.push_back(source->volume);
    EXPECT_EQ(volumes, std::vector{Assets::Settings<ui_services::SoundConfig>()->volume_companion});
    app::Service::Unset<ui_services::SoundManager>();
}

// Play, fade and play again are called with no time run between them, so the fade meets a loop
// that has not started yet. One source must remain from the second call; two would mean the first
// loop started after all, none that the fade also took the second.
TEST_F(Templates, ALoopThatIsBrokenOffBeforeItIsFetchedLeavesNoneBehind) {
    auto sounds = GameObject::New("Sounds")->Add<ui_services::SoundManager>();
    app::Service::Set<ui_services::SoundManager>(sounds);
    auto own = Make<EntityEnvironment>(world, nullptr, nullptr);
    const std::string ray = "Sounds/Stormcaller/arcane_ray";
    auto playing = [&] {
        return std::ranges::count_if(sounds->gameObject->All<engine::AudioSource>(),
                                     [](auto& source) { return source->IsPlaying(); });
    };
    own->PlayLoop(ray);
    own->FadeoutSfx(ray, 0.1f);
    own->PlayLoop(ray);
    Run(0.5);
    EXPECT_EQ(playing(), 1);
    // The surviving loop must still be reachable by its path, or nothing could end it.
    own->FadeoutSfx(ray, 0.1f);
    Run(0.5);
    EXPECT_EQ(playing(), 0);
    app::Service::Unset<ui_services::SoundManager>();
}

// Equips two ancients and expects their custom actions to be bound to the first and second ancient
// button, in the order in which they were put on.
TEST_F(Templates, EachAncientIsPlayedByItsOwnButton) {
    auto args = HeroArgs();
    auto& record = *args->MainCharacterData;
    record.inventoryData = Make<items::InventoryData>();
    record._characterEquippedEquipmentData = Make<items::CharacterEquippedEquipmentData>();
    for (int skill : {7000, 7001}) {  // neither has a mind of its own
        auto ancient = Make<items::EquipmentConfigId>()->FakeData(items::EquipmentType::ANCIENT,
                                                                  items::EquipmentTier::ONE, items::Rarity::RARE);
        ancient->SetAncientSkillId(skill);
        // The ancient must be in the inventory first, because it is equipped by the collectID
        // which that entry receives. The first empty slot is asked for anew in each round, so 7000
        // takes the first slot and 7001 the next one.
        record._characterEquippedEquipmentData->EquipEquipment(
            items::EquipmentType::ANCIENT, record.inventoryData->AddNewEquipment(ancient)->collectID,
            items::AncientUtils::GetEmptyAncientSlot(record).front());
        args->ancientSkillTemplates.push_back(Assets::Load<GameObject>(AncientSkillPath(skill, 1)));
    }
    std::vector<ActionType> buttons;
    for (auto& action : templates->CreateMainCharacter(args)->GetComponent<NewMonsterAIComponent>()->GetActionsWithType(
             ActionName::CUSTOM_ACTION))
        buttons.push_back(action->config->actionType);
    EXPECT_EQ(buttons, (std::vector{ActionType::CAST_SKILL_ANCIENT_1, ActionType::CAST_SKILL_ANCIENT_2}));
}

// The corpse's attack is the hero's final attack times the multiple from the corpse table. It
// cannot be beaten, its model moves to the Corpse layer, it keeps the player's name, and an alpha
// below 1 makes it translucent.
TEST_F(Templates, ACorpseIsAnUntouchableGhostWithAnAttackOfItsOwn) {
    auto args = HeroArgs();
    args->name = "Ada";
    auto corpse = templates->CreatePlayerCorpse(args);
    double multiple = config::GetConfig<config::CorpseConfig>()->GetCorpseInfo()->corpseStatMultiple;
    EXPECT_NEAR(corpse->GetComponent<AttackComponent>()->CurAttackDamage(), args->abilities->FinalAttack() * multiple,
                0.01);
    EXPECT_FALSE(corpse->GetComponent<HealthComponent>()->IsBeatable());
    EXPECT_EQ(args->instance->layer, Layer::Corpse);
    EXPECT_EQ(corpse->GetComponent<HUDMediatorComponent>()->name, "Ada");
    EXPECT_LT(args->instance->GetBelow<Surface>()->SharedMaterial()->GetColor("_Color").a, 1);
}

// Three skills are asked for at level 10 but only two become active, as 1008 is not yet open to
// him. The cooldown is the table's value times 1 - 0.25, and both the skill's own timer and the
// button's manager must agree on it.
TEST_F(Templates, CooldownsFollowTheTableAndTheHerosReduction) {
    auto args = HeroArgs(1, 1, {1002, 1003, 1008}, 10);
    args->abilities->BonusCooldownReduction = 0.25;
    Hero(args);
    EXPECT_EQ(Skills(fighter)->equippedSkills->GetActiveCount(), 2) << "the ultimate is beyond his level";
    double seconds =
        config::GetConfig<config::HeroConfig>()->GetCharacterActiveSkillStat({1, 1, 1002})->cooldown * 0.75;
    EXPECT_FLOAT_EQ(Skills(fighter)->cooldownsCollection->TryGetCooldown("1_1_1002")->Duration(), float(seconds));
    auto buttons = DungeonService::GetEntry<SkillCooldownManager>(Board::SKILL_COOLDOWN_MANAGER);
    // Starts the first button's cooldown afresh, so what is read next is its full length and not a
    // remainder.
    buttons->ResetCooldown(1);
    EXPECT_FLOAT_EQ(buttons->GetCooldown(1), float(seconds));

    EXPECT_TRUE(Character()->IsSkillCastable("1_1_1003"));
    Tap(ActionType::JUMP);
    // Gives the jump time to lift him off the ground. The same skill was castable just before, so
    // being in the air is the only thing that changed.
    Tick(15);
    EXPECT_FALSE(Character()->IsSkillCastable("1_1_1003")) << "it needs the ground";
    EXPECT_FALSE(Character()->IsSkillCastable("1_1_30"));
}

// The expected texts are matched whole, so rewording an error in the templates or in the state
// machine factory breaks this test.
TEST_F(Templates, AFailedBuildSaysWhyAndLeavesNobodyBehind) {
    auto lacksSkill = HeroArgs();
    // The object is still named 1_1_1001 but its id now points elsewhere, so the lookup for the
    // equipped skill finds nothing, and the message names the skill that was wanted.
    SkillOn(lacksSkill->instance, "1_1_1001")->skillStatsId = "1_1_9";
    EXPECT_EQ(FailureOf([&] { templates->CreateMainCharacter(lacksSkill); }),
              "Cannot find skill config for skill stats id of '1_1_1001'");
    auto lacksPlayer = HeroArgs();
    lacksPlayer->instance->GetBelow<ClipPlayer>()->Remove();
    EXPECT_EQ(FailureOf([&] { templates->CreateMainCharacter(lacksPlayer); }),
              "Cannot create animation controller for game object named 'Model'");
    EXPECT_EQ(FailureOf([&] { CreateHeroStateMachine(3, 3, {}, {}); }),
              "Undefined state machine for char of group 3 sub 3");
    EXPECT_EQ(FailureOf([&] { CreateHeroStateMachine(5, 1, {}, {}); }), "Undefined state machine for char of group 5");
    // After four failures an ordinary hero must still come out complete with the main character's
    // tag.
    EXPECT_EQ(Hero()->Tag(), "m");
}

// Sets a different scaleTime on several skills, to see which one reaches the clip. Dash takes the
// 2 of 1_1_10, Attack1 stays at 1 although 1_1_2 asks for 3, and Skill1 takes the 4 of the
// passive. Run follows the bonus to movement speed instead of a skill.
TEST_F(Templates, TheFirstSkillOfAClipSetsItsSpeedUnlessAPassiveHasOne) {
    auto args = HeroArgs();
    args->abilities->BonusMovSpd = 100;
    SkillOn(args->instance, "1_1_10")->scaleTime = 2;
    SkillOn(args->instance, "1_1_2")->scaleTime = 3;
    auto passive = NewSkill("1_1_2001");
    passive->scaleTime = 4;
    // The passive has to hang on the model before the build, which is when the clip speeds are
    // set.
    args->instance->Add<PassiveSkillEventFrameConfig>()->skillConfigs = {passive};
    templates->CreateMainCharacter(args);
    auto player = args->instance->GetBelow<ClipPlayer>();
    for (auto [clip, speed] : {std::pair{"Run", 1.25f}, {"Dash", 2}, {"Attack1", 1}, {"Skill1", 4}})
        EXPECT_FLOAT_EQ(player->Find(clip)->speed, speed) << clip;
}

// The skill has two effects and the cosmetic one only a single effect, so Flame replaces Slash at
// index 0 while Dust at index 1 stays. The config on the model must still say Slash afterwards:
// the replacement belongs in the hero's own copy, or it would show on everyone who shares that
// config.
TEST_F(Templates, ACosmeticWeaponChangesTheEffectsOfItsBearerAlone) {
    auto args = HeroArgs();
    auto shared = SkillOn(args->instance, "1_1_1");
    AddVfx(*shared, "Slash");
    AddVfx(*shared, "Dust");
    auto cosmetic = Make<SkillEventFrameConfig>();
    cosmetic->skillConfigs = {NewSkill("1_1_1")};
    AddVfx(*cosmetic->skillConfigs[0], "Flame");
    args->comboVfxToReplace = {cosmetic};
    auto own = Skills(templates->CreateMainCharacter(args))->equippedSkills->GetCombo(1).skillConfig;
    EXPECT_EQ(own->eventFrameConfigs[0]->vfxPrefabPath, "Flame");
    EXPECT_EQ(own->eventFrameConfigs[1]->vfxPrefabPath, "Dust");
    EXPECT_EQ(shared->eventFrameConfigs[0]->vfxPrefabPath, "Slash");
}

// Two entries have the same modifier type and differ only in their trigger. The values must land
// in the OnBeHit entry at index 1, while the OnHpDrop entry keeps a scalePower of 0.
TEST_F(Templates, AWeaponPassiveTakesTheNumbersOfItsLevelIntoItsOwnEntry) {
    using enum items::WeaponPassiveSkillValueEnum;
    using authored::TriggerType;
    auto endurance = NewSkill("1_1_512");
    for (auto trigger : {TriggerType::OnHpDrop, TriggerType::OnBeHit}) {
        auto entry = endurance->modifierConfigs.emplace_back(Make<ModifierConfig>());
        entry->triggerType = trigger;
        entry->modifierType = authored::ModifierType::BeHitDefBuff;
        entry->weaponPassiveSkillConfig = Make<WeaponPassiveSkillConfig>();
        entry->weaponPassiveSkillConfig->duration = 7;
    }
    // The count is cut down to a whole number, so 3.9 becomes 3 and is not rounded to 4. Duration
    // is not in the map and therefore keeps its 7.
    WriteWeaponPassiveValues(*endurance, {{scalePower, 0.5}, {stack, 3.9}});
    auto numbers = endurance->modifierConfigs[1]->GetPassiveSkillConfig();
    EXPECT_EQ(numbers->scalePower, 0.5f);
    EXPECT_EQ(numbers->stack, 3);
    EXPECT_EQ(numbers->duration, 7);
    EXPECT_EQ(endurance->modifierConfigs[0]->GetPassiveSkillConfig()->scalePower, 0);
}

// Swaps a hero to the arcane model and back, checking that what hangs on the model moves with him:
// scene object, run speed, entity reference and the HUD pivot. On the way back the run speed
// returns from the form's 6 to 4.
TEST_F(Templates, TheArcaneFormLendsItsModelAndGivesBackOnlyTheFirstEffect) {
    auto args = HeroArgs(3);
    auto original = args->instance;
    auto& effects = original->Add<ModelEffectEditor>()->fx;
    effects = {GameObject::New("Glow", original), GameObject::New("Sparks", original)};
    Hero(args);
    auto form = NewModel({"3_2_1001"});
    form->Get<MovementConfigData>()->moveSpeed = 6;
    SkillOn(form, "3_2_1001")->scaleTime = 2;
    // The skill component keeps the swap as an untyped extra, and any_cast throws if it holds
    // another type, so a wrong type ends the test here.
    auto swap = std::any_cast<Ref<Character3Skill8Swap>>(Skills(fighter)->extra);
    // Both models are handed over before the first swap, after the form has received its speed and
    // scaleTime.
    swap->Prepare(original, form, fighter);

    swap->SwapToArcane();
    EXPECT_EQ(Character()->SceneObject(), form);
    EXPECT_EQ(fighter->GetComponent<MovementComponent>()->RunSpeed(), 6);
    EXPECT_EQ(form->GetBelow<ClipPlayer>()->Find("Attack_Loop")->speed, 2);
    // Only the model in use refers to the entity, so the one put aside must not lead back to the
    // fighter.
    EXPECT_FALSE(original->Get<EntityReference>()->entity);
    EXPECT_TRUE(fighter->GetComponent<HUDMediatorComponent>()->pivot->Inside(form));

    swap->SwapToOriginal();
    EXPECT_EQ(Character()->SceneObject(), original);
    EXPECT_EQ(fighter->GetComponent<MovementComponent>()->RunSpeed(), 4);
    EXPECT_EQ(original->Get<EntityReference>()->entity, fighter);
    // Of the two effects on the original model only the first is switched on again; the second
    // stays off after the return.
    EXPECT_TRUE(effects[0]->ActiveSelf());
    EXPECT_FALSE(effects[1]->ActiveSelf());
}

// The companion's model has a shader of its own, which the arcane form must take over while it is
// worn. Going back must restore the form's former material object, and with its old shader.
TEST_F(Templates, ACompanionIsDyedInTheArcaneFormTooAndLeavesItAsItWas) {
    auto args = HeroArgs(3);
    auto companion = templates->CreateEntity("RaidCompanion", args);
    auto form = NewModel({"3_2_1001"});
    auto surface = form->GetBelow<Surface>();
    const auto own = surface->OwnMaterial();
    // The name is copied before the swap, because comparing the material with itself later would
    // not reveal that it had been changed in place.
    const std::string shader = own->shader;
    auto swap = std::any_cast<Ref<Character3Skill8Swap>>(Skills(companion)->extra);
    swap->Prepare(args->instance, form, companion);

    swap->SwapToArcane();
    EXPECT_EQ(surface->SharedMaterial()->shader, args->instance->GetBelow<Surface>()->SharedMaterial()->shader);
    EXPECT_NE(surface->SharedMaterial()->shader, shader);
    swap->SwapToOriginal();
    EXPECT_EQ(surface->SharedMaterial(), own);
    EXPECT_EQ(own->shader, shader);
}

// Covers both outcomes of a model swap. For the unknown group 77 the current model is returned,
// stays visible, and exactly one error is logged. For group 4 the new model becomes the mediator's
// object, takes over position and layer, and the old one is hidden.
TEST_F(Templates, AnotherClassesFigureTakesHisPlaceAndAMissingOneIsLogged) {
    Hero();
    const auto mediator = fighter->GetComponent<CharacterMediatorComponent>();
    const auto own = mediator->GetGameObject();
    EXPECT_EQ(SwapModelLogic(fighter, 77, 1).Act(), own);
    // Counts the logged errors and empties the list in the same step.
    EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
    EXPECT_TRUE(own->ActiveSelf());

    // Moves him away from where he stood, so that the later comparison of positions means
    // something.
    own->SetLocalPosition({3, 0, 0});
    const auto other = SwapModelLogic(fighter, 4, 1).Act();
    EXPECT_NE(other, own);
    EXPECT_EQ(mediator->GetGameObject(), other);
    EXPECT_EQ(other->LocalPosition(), own->LocalPosition());
    EXPECT_EQ(other->layer, own->layer);
    EXPECT_FALSE(own->ActiveSelf());
    Assets::Forget();
}

// The run speed comes from the level stats that the test sets to 1.5, and the ticket from the
// args. The wait before the skill is kept as a casting requirement and not as an entry in the
// cooldown collection, which is why TryGetCooldown finds nothing.
TEST_F(Templates, AMonsterFacesLeftAtThePaceOfHisRowAndCastsOnlyWhileTheHeroLives) {
    // The skill needs a living hero as its target: it is castable while this dummy has health and
    // no longer once that is set to 0.
    auto hero = Dummy({.group = "a", .tag = "m"});
    auto args = MonsterArgs();
    args->heroData->GetHeroLevelStats()->MoveSpeed = 1.5;
    args->spawnedTicketId = 7;
    Follow(templates->CreateNormalMob(args));
    EXPECT_TRUE(Character()->FacesLeft());
    EXPECT_EQ(Character()->Position(), Vector3(10, 0, -0.1f));
    EXPECT_EQ(fighter->GetComponent<MovementComponent>()->RunSpeed(), 1.5f);
    EXPECT_EQ(fighter->GetComponent<MonsterIdEntityComponent>()->monsterId, "1001_1_5");
    EXPECT_EQ(fighter->GetComponent<SpawnedMonsterTicketComponent>()->ticketId, 7);
    EXPECT_EQ(Character()->GetSkillCastingRequirement("1001_1_1")->GetDuration(), 1);
    EXPECT_FALSE(Skills(fighter)->cooldownsCollection->TryGetCooldown("1001_1_1"));
    EXPECT_TRUE(Character()->IsSkillCastable("1001_1_1"));
    hero->GetComponent<HealthComponent>()->SetCurHealth(0);
    EXPECT_FALSE(Character()->IsSkillCastable("1001_1_1"));
}

// The mini bosses are not deleted between rounds. The first takes mb_3, the one without a type
// falls back to mb_1, and the third finds mb_3 taken and gets an empty tag. Mini bosses carry an
// indicator, the boss does not.
TEST_F(Templates, BossesAreTaggedAndASecondMiniBossOfATypeGoesWithout) {
    for (auto [type, tag] : {std::pair{"miniboss_3", "mb_3"}, {"", "mb_1"}, {"miniboss_3", ""}}) {
        auto miniBoss = templates->CreateMiniBoss(MonsterArgs(1001, type));
        EXPECT_EQ(miniBoss->Tag(), tag);
        EXPECT_TRUE(miniBoss->HasComponent<MonsterIndicatorComponent>());
    }
    auto boss = templates->CreateBoss(MonsterArgs());
    EXPECT_EQ(boss->Tag(), "b");
    EXPECT_FALSE(boss->HasComponent<MonsterIndicatorComponent>());
    auto fixed = MonsterArgs();
    fixed->shouldAddAiComponent = false;
    EXPECT_FALSE(templates->CreateMobStatic(fixed)->HasComponent<NewMonsterAIComponent>());
    EXPECT_FALSE(fixed->instance->Get<Collider>()->Enabled());
}

// Follows one pooled model through use, return and reuse. While it is out, the pool must hand out
// other instances; once it is returned, the same instance comes back with the material it was
// given the first time.
TEST_F(Templates, APooledModelComesBackWithItsMaterialAndItsAuthoredSpeeds) {
    auto kind = MonsterArgs()->instance;
    SkillOn(kind, "1001_1_1")->scaleTime = 2;
    auto pool = Make<MonsterPool>(std::vector{kind});
    DungeonService::SetEntry(Board::MONSTER_PREFAB_POOL, pool);
    pool->Warmup();
    auto spawn = [&] {
        auto args = MonsterArgs();
        args->instance = BaseMonsterTemplate::CreateModelFromTemplate(kind);
        templates->CreateNormalMob(args);
        return args->instance;
    };
    auto first = spawn();
    EXPECT_NE(spawn(), first);
    // Being inactive does not mean being free: only Return gives a model back to the pool, so a
    // hidden monster's model is not handed to another.
    first->SetActive(false);  // as a mimic does that has dug itself in
    EXPECT_NE(spawn(), first);
    first->SetActive(true);
    auto material = first->GetBelow<Surface>()->SharedMaterial();
    EXPECT_NE(material, kind->GetBelow<Surface>()->SharedMaterial());

    int undone = 0;
    // Leaves a change to be undone, which returning the model must do exactly once.
    first->Get<MonsterModelItem>()->SetUndoAction([&] { ++undone; });
    pool->Return(first->Get<MonsterModelItem>(), true);
    EXPECT_EQ(undone, 1);
    EXPECT_EQ(spawn(), first);
    EXPECT_EQ(first->GetBelow<Surface>()->SharedMaterial(), material);
    // The speed is set from the authored scaleTime and does not build up over lives; multiplying
    // at every spawn would have made it 4.
    EXPECT_EQ(first->GetBelow<ClipPlayer>()->Find("Attack1")->speed, 2);
}

// Neither has a hero's or monster's record behind it, yet both are found at the place they were
// given. A dropped item belongs to no group and stays enabled when the stage is cleared, while a
// shot belongs to group p.
TEST_F(Templates, ShotsAndDroppedItemsAreEntitiesWithAPlace) {
    auto item = templates->CreateItemDropped({nullptr, {3, 1, 0}, nullptr});
    EXPECT_EQ(item->GetComponent<CachingComponent>()->GetFootPivotPosition(), Vector3(3, 1, 0));
    EXPECT_FALSE(item->GetComponent<MonsterNavigatorComponent>()->disableWhenClearStage);
    EXPECT_EQ(item->Group(), "");

    auto seed = GameObject::New("Seed");
    seed->Add<EffectGameObjectItem>();
    // The shot's model is a pooled effect, so the pool has to know the prefab before the
    // projectile is created.
    DungeonService::SetEntry(Board::VFX_POOL, Make<EffectPool>(std::vector<PrefabItem>{{"Seed", seed}}));
    auto shot = templates->CreateProjectile({seed, Vector3(5, 2, 0)});
    EXPECT_EQ(shot->Group(), "p");
    EXPECT_EQ(shot->GetComponent<CharacterMediatorComponent>()->Position(), Vector3(5, 2, 0));
}

}
}
