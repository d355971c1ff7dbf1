/*
 * Drives the damage systems step by step and checks what queued hits do to health, effects,
 * sounds, texts and deaths. Hit builds a DamageInfo and leaves it with the target's
 * HealthComponent, where it waits until Step runs the systems. Hits waiting on one target are
 * taken newest first, so several tests queue them in reverse. The fixture's listeners gather
 * deaths and dealt amounts, while the last test uses Fighters and Tick instead.
 */
#include "game/battle/hits/damage_system.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/sound_effects_player.h"
#include "game/battle/hits/death_systems.h"
#include "game/battle/hits/hit_steps.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/modifiers/modifier_table.h"
#include "game/battle/skills/modifiers/on_hit_infos.h"
#include "game/battle/skills/modifiers/protections.h"
#include "game/battle/skills/modifiers/stats_adjustment.h"
#include "game/battle/status/character_events.h"
#include "game/battle/status/character_status.h"
#include "game/ui_services/sound_manager.h"
#include "tests/unit/battle/movement/yard.h"
#include "tests/unit/fighters/fighters.h"

namespace battle {
namespace {

struct Hits : Arena {
    Hits() {
        StartBattle();
        DamageCalculationSystem::ListenToEntityDeath([this] { ++deaths; });
        DamageCalculationSystem::ListenOnDealDamage([this](int, float amount) { dealt.push_back(amount); });
    }
    static Ref<DamageInfo> Hit(const Ref<Entity>& caster, const Ref<Entity>& target, float amount, bool heal = false) {
        auto hit = Make<DamageInfo>(DamageSource::BasicAttack, DamageType::Physical, caster, target, amount);
        hit->playBeHitVfx = false;
        hit->IsHealer = heal;
        // The hit stays queued as the same object, so what a test sets on it after this call still
        // counts.
        Health(target)->ReceiveDamage(hit);
        return hit;
    }
    static Ref<HealthComponent> Health(const Ref<Entity>& entity) { return entity->GetComponent<HealthComponent>(); }
    static float Hp(const Ref<Entity>& entity) { return Health(entity)->CurHealth(); }
    static Ref<GameObject> Model(const Ref<Entity>& entity) {
        return entity->GetComponent<CharacterMediatorComponent>()->GetGameObject();
    }
    int deaths = 0;
    std::vector<float> dealt;
};

TEST_F(Hits, TheNewestIsResolvedFirstAndTheDeadKeepTheRest) {
    auto caster = Dummy(), target = Dummy(), ghost = Dummy();
    Health(ghost)->SetBeatable(false);
    Hit(caster, ghost, 10);
    auto waiting = Hit(caster, target, 10);
    // Queued last, so taken first: 5000 against 1000 health kills, and the earlier 10 stays in
    // damageList unresolved.
    Hit(caster, target, 5000)->onDamageDealt = [] { ADD_FAILURE() << "only survivors are reported"; };
    // With the systems switched off the queue is left alone, and the same hits are resolved once
    // they are on again.
    EnableBattleSystems(world, false);
    Step();
    EXPECT_EQ(Hp(target), 1000);
    EnableBattleSystems(world, true);
    Step(2);
    EXPECT_EQ(dealt.size(), 1u);
    EXPECT_EQ(deaths, 1);
    EXPECT_EQ(Health(target)->damageList, std::vector{waiting});
    EXPECT_EQ(Hp(ghost), 1000);
}

TEST_F(Hits, EffectsAreRolledOnlyWhereTheHitLands) {
    struct Case {
        const char* name;
        void (*change)(DamageInfo&);
        // weakened means the attack buff took hold and 100 attack became 50; hurt means that
        // health fell below 1000.
        bool weakened, hurt;
        int draws;
    };
    // A plain hit takes 7 draws, one of them for the attack buff: a target immune to control skips
    // that roll and takes 6. A failed roll is still drawn, a second record of the same buff adds
    // none, and a knockback adds one. Level 2 doesn't knock back a weight of 2. A wind box skips
    // the damage but keeps the roll, and a deadly hit leaves no effects on the dead.
    const Case cases[] = {
        {"plain", [](DamageInfo&) {}, true, true, 7},
        {"failed roll", [](DamageInfo& hit) { hit.All<AttackBuff>()[0]->successRate = -1; }, false, true, 7},
        {"second record", [](DamageInfo& hit) { hit.Add(AttackBuff{}); }, true, true, 7},
        {"too heavy", [](DamageInfo& hit) { hit.Add(DefaultKnockBackInfo{.knockbackLevel = 2}); }, true, true, 8},
        {"wind box", [](DamageInfo& hit) { hit.isWindbox = true; }, true, false, 1},
        {"control immune", [](DamageInfo& hit) { hit.isCcImmune = true; }, false, true, 6},
        {"immune", [](DamageInfo& hit) { hit.targetImmuneTypes = {ImmuneType::Physical}; }, false, false, 5},
        {"heal", [](DamageInfo& hit) { hit.IsHealer = true; }, false, false, 3},
        {"deadly", [](DamageInfo& hit) { hit.damage = 5000; }, false, true, 6},
    };
    auto caster = Dummy();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        auto target = Dummy({.stats = {.HP = 1000, .Atk = 100, .KnockbackWeight = 2}});
        auto hit = Hit(caster, target, 100);
        hit->Add(AttackBuff{{5}, -0.5f});
        c.change(*hit);
        // Reset after the setup, so that only the draws of Step are counted.
        BattleUtils::count = 0;
        Step();
        EXPECT_EQ(target->GetComponent<AttackComponent>()->CurAttackDamage(), c.weakened ? 50 : 100);
        EXPECT_FALSE(CharacterOf(target)->HasModifier(ModifierType::Knockback));
        EXPECT_EQ(Hp(target) < 1000, c.hurt);
        EXPECT_EQ(BattleUtils::count, c.draws);
    }
}

TEST_F(Hits, ManyAtOnceWringASingleCry) {
    app::Service::Set<ui_services::SoundManager>(GameObject::New("Sounds")->Add<ui_services::SoundManager>());
    auto caster = Dummy(), target = Dummy();
    Model(target)->Add<SoundEffectFollowCharacterState>()->soundEffectConfigs = {{0, "BeHit", "SoundLocal/Test/cry"}};
    ErrorLines errors;  // one for each cry, since the sound is missing
    // Four successive steps are too close together for a second cry; a second later there is one.
    for (int i = 0; i < 4; ++i) {
        Hit(caster, target, 10);
        Step();
    }
    EXPECT_EQ(errors.all.size(), 1u);
    Run(1);
    Hit(caster, target, 10);
    Step();
    EXPECT_EQ(errors.all.size(), 2u);

    // At least ten seconds of small hits. A cry every second would give about ten on top of the
    // two above, so a total of 10 asks for growing pauses.
    for (int hits = 0; hits < 100; ++hits) {
        Hit(caster, target, 1);
        Step();
        Run(0.1);
    }
    const auto cries = errors.all.size();
    EXPECT_LE(cries, 10u) << "he cries ever less often";
    // Losing about 150 of 1000 at once brings the cry back in spite of the long pauses; one of the
    // four may still go unheard.
    for (int hits = 0; hits < 4; ++hits) {
        Hit(caster, target, 150);
        Step();
        Run(0.8);
    }
    EXPECT_GE(errors.all.size(), cries + 3) << "but whenever he loses much";
}

TEST_F(Hits, NoCryIsHeardTwiceInARow) {
    app::Service::Set<ui_services::SoundManager>(GameObject::New("Sounds")->Add<ui_services::SoundManager>());
    auto caster = Dummy(), target = Dummy();
    Model(target)->Add<SoundEffectFollowCharacterState>()->soundEffectConfigs = {
        {0, "BeHit", "SoundLocal/Test/ah"}, {0, "BeHit", "SoundLocal/Test/oh"}, {0, "BeHit", "SoundLocal/Test/eh"}};
    ErrorLines errors;  // one for each cry, since the sounds are missing
    for (int i = 0; i < 12; ++i) {
        Hit(caster, target, 10);
        Step();
        Run(3);
    }
    EXPECT_EQ(errors.all.size(), 12u);
    // Lines for the same sound are equal, so a repeat would show as two equal neighbours, and end
    // means there is none.
    EXPECT_EQ(std::ranges::adjacent_find(errors.all), errors.all.end());
}

TEST_F(Hits, EachBlowIsHeardOnWhatItMeetsButNoPoison) {
    app::Service::Set<ui_services::SoundManager>(GameObject::New("Sounds")->Add<ui_services::SoundManager>());
    auto caster = Dummy(), target = Dummy();
    Model(target)->Add<SoundEffectFollowCharacterState>()->soundEffectConfigs = {{0, "Struck", "SoundLocal/Test/wood"}};
    ErrorLines errors;  // one for each knock, since the sound is missing
    // A projectile size of zero stands for damage without a blow, such as poison, so three of the
    // four hits are heard.
    for (float size : {1, 1, 1, 0}) {
        Hit(caster, target, 10)->collidedProjectileSize = {size, size};
        Step();
        Run(0.2);
    }
    EXPECT_EQ(errors.all.size(), 3u);
}

TEST_F(Hits, WhoRecoversAllTheTimeIsHeardAsHeBegins) {
    app::Service::Set<ui_services::SoundManager>(GameObject::New("Sounds")->Add<ui_services::SoundManager>());
    auto& paths = Assets::Settings<ui_services::SoundConfig>()->uiSfxPath;
    // The settings are shared, so the old paths are kept and put back at the end. The replacement
    // has the same length, so whichever index is used finds the healing sound.
    auto before = std::exchange(paths, std::vector<std::string>(paths.size(), "SoundLocal/Test/healing"));
    auto hero = Dummy();
    Model(hero)->Add<SoundEffectFollowCharacterState>();
    ErrorLines errors;  // one for each sound, since it is missing
    // Heals a second apart count as one long recovery. The heal after the loop comes five seconds
    // after the last one, and that is a new beginning.
    for (int second = 0; second < 5; ++second) {
        Hit(hero, hero, 10, true);
        Step();
        Run(1);
    }
    EXPECT_EQ(errors.all.size(), 1u);
    Run(4);
    Hit(hero, hero, 10, true);
    Step();
    EXPECT_EQ(errors.all.size(), 2u);
    // EXPECT goes on after a failure, so this line is reached; an ASSERT above could leave the
    // paths changed.
    paths = before;
}

TEST_F(Hits, ProtectionsShapeTheAmount) {
    auto boss = Dummy({.tag = BattleUtils::BOSS_TAG}), caster = Dummy();
    // A reduction of 1.5 is more than the whole, and yet the boss's hit must not heal: health
    // falls by the ordinary hit alone.
    auto warded = Dummy({.stats = {.HP = 1000, .BossDamageReduction = 1.5}});
    Hit(boss, warded, 100);
    auto ordinary = Hit(caster, warded, 100);

    auto distant = Dummy({.position = {10, 0}});
    using Distance = ReduceDamageByDistanceModifier;
    CharacterOf(distant)->AddModifier(Make<Distance>(Distance::Info{{9}, 3, 7, 7}));
    auto far = Hit(caster, distant, 100), near = Hit(caster, distant, 100);
    // The two hits differ only in where the projectile is: the near one's x is 5 against the
    // target's 10, the far one's stays at its default. The far hit is cut to 7, the near one keeps
    // its 100.
    far->collidedProjectileSize = near->collidedProjectileSize = {4, 1};
    near->collidedProjectilePosition.x = 5;

    auto shielded = Dummy();
    CharacterOf(shielded)->AddModifier(Make<DamageBlockModifier>(DamageBlockBuff{{9}, 1, 0.5f}, shielded));
    // Queued second but taken first, the heal meets the single charge: half of 100 is 50, stored
    // as -50 because healing is negative damage. The hit after it finds no charge left.
    auto second = Hit(caster, shielded, 100), first = Hit(caster, shielded, 100, true);

    Step();
    EXPECT_EQ(Hp(warded), 1000 - ordinary->result.damage);
    EXPECT_NEAR(ordinary->result.damage, 100, 2);
    EXPECT_EQ(far->result.damage, 7);
    EXPECT_EQ(far->beHitVfxOffsetOnXAxis, -4);
    EXPECT_NEAR(near->result.damage, 100, 2);
    EXPECT_EQ(first->result.damage, -50) << "a heal uses the charge up";
    EXPECT_NEAR(second->result.damage, 100, 2);
}

TEST_F(Hits, TheCasterHealsForHitsAndKillsButNotForHurtingHimself) {
    auto caster = Dummy({.stats = {.HP = 1000, .BonusHpPerHit = 5, .BonusHpPercentPerKill = 0.25, .LifeSteal = 0.5}});
    // Hurting himself must bring neither bonus nor life steal. It also leaves room below the
    // maximum of 1000, so that the later heals aren't cut off.
    auto own = Hit(caster, caster, 800);
    Step(3);
    float before = Hp(caster);
    EXPECT_EQ(before, 1000 - own->result.damage);

    auto deadly = Hit(caster, Dummy({.stats = {.HP = 10}}), 100);
    Step(3);
    // A quarter of his 1000 health for the kill, 5 for the hit, and half the damage without its
    // fraction: a hit of 101 gives 250 + 5 + 50 = 305.
    EXPECT_EQ(Hp(caster), before + 250 + 5 + std::trunc(deadly->result.damage / 2));
}

TEST_F(Hits, AHitOutlivesItsCaster) {
    auto caster = Dummy({.stats = {.HP = 10, .LifeSteal = 1}}), target = Dummy();
    // Life steal and the visual effect are both on, so that code which may ask for the caster runs
    // after he is gone.
    Hit(caster, target, 100)->playBeHitVfx = true;
    caster->Delete();
    Step();
    EXPECT_NEAR(Hp(target), 900, 2);
}

TEST_F(Hits, RegenerationComesWithEveryFiftySecondStep) {
    auto troll = Dummy({.stats = {.HP = 1000, .HpRecoveryPerSecond = 10}});
    // Steps at full health don't count towards the next regeneration. If these 30 did, it would
    // come 22 steps after the loss, within the 51 steps below.
    Step(30);
    Health(troll)->SetCurHealth(500);
    Step(51);
    EXPECT_EQ(Hp(troll), 500);
    Step();
    EXPECT_EQ(Hp(troll), 510);
    Step(52);
    EXPECT_EQ(Hp(troll), 520);
}

TEST_F(Hits, TheTextTellsWhatHappened) {
    auto caster = Dummy(), target = Dummy();
    std::vector<HUDTextType> words;
    std::vector<ChangeHpParameter> numbers;
    auto hud = target->GetComponent<HUDMediatorComponent>();
    hud->onEffectText.Add([&](const std::string&, HUDTextType style) { words.push_back(style); });
    hud->onChangeHp.Add([&](const ChangeHpParameter& change) { numbers.push_back(change); });

    // These are taken from the bottom up. The miss and the immunity give words, the third hit
    // gives the one number, and the wind box and the hit without HUD give nothing. No earlier hit
    // hurts the target, so curHp is 1000 less the shown damage.
    Hit(caster, target, 100)->SetEnableHUD(false);
    Hit(caster, target, 100)->isWindbox = true;
    auto shown = Hit(caster, target, 100);
    Hit(caster, target, 100)->targetImmuneTypes = {ImmuneType::Physical};
    // The chance to miss is the caster's, and 2 makes it certain; the dodge below is the target's.
    Hit(Dummy({.stats = {.HP = 1, .MissChance = 2}}), target, 100);
    Step();
    Health(target)->SetDodgeChance(2);
    Hit(caster, target, 100);
    Step();
    EXPECT_EQ(words, (std::vector{HUDTextType::MISS, HUDTextType::IMMUNE, HUDTextType::DODGE}));
    ASSERT_EQ(numbers.size(), 1u);
    EXPECT_EQ(numbers[0].curHp, 1000 - shown->result.damage);
    EXPECT_TRUE(numbers[0].displayText);
}

TEST_F(Hits, TheHerosDeathIsLeftToTheDungeon) {
    auto hero = Dummy({.group = BattleUtils::ALLIANCE_GROUP, .tag = BattleUtils::MAIN_CHARACTER_TAG});
    float told = -1;
    DungeonService::Signals()->Get<UpdateMainCharacterHealthSignal>()->Add([&](float fraction) { told = fraction; });
    Hit(Dummy(), hero, 5000);
    // Longer than the three seconds of a default death. The death is counted and the health
    // reported as zero, but the hero's status stays as it was.
    Step(200);
    EXPECT_EQ(told, 0);
    EXPECT_EQ(deaths, 1);
    EXPECT_TRUE(hero->GetComponent<CharacterStatusComponent>()->Is(Status::Default));
}

TEST_F(Hits, ADeathPlaysForItsModelsTimeOrThreeSeconds) {
    auto quick = Dummy(), slow = Dummy();
    auto model = Model(quick);
    model->Add<CharacterDeathConfigData>()->deathDuration = 0.05f;
    int notices = 0;
    quick->GetComponent<CharacterEventComponent>()->characterEvent->ListenToDie([&] { ++notices; });
    // When this countdown ends quick dies by himself: after one step he can still move, and by the
    // fourth he is dead.
    Health(quick)->SetSuicideCountdown(0.03f);
    Health(slow)->SetKeepEntityAfterDie(true);
    Hit(quick, slow, 5000);

    Step();
    EXPECT_EQ(deaths, 1);
    EXPECT_FALSE(IsAvailableInputMove(slow));
    EXPECT_TRUE(IsAvailableInputMove(quick));
    Step(3);
    EXPECT_EQ(deaths, 2);
    EXPECT_EQ(Hp(quick), 0);
    EXPECT_TRUE(model);
    Step(2);
    EXPECT_FALSE(model);
    EXPECT_FALSE(quick->IsActive());
    EXPECT_EQ(notices, 1);

    // 149 steps in all since the hit, just short of three seconds; five more pass the limit. slow
    // then stops being valid but stays active, because of SetKeepEntityAfterDie.
    Step(143);
    EXPECT_TRUE(BattleUtils::IsValidEntity(slow));
    Step(5);
    EXPECT_FALSE(BattleUtils::IsValidEntity(slow));
    EXPECT_TRUE(slow->IsActive());
}

TEST_F(Hits, ADeathOfItsOwnLengthLeavesTheModelsAsItWas) {
    auto cracker = Dummy();
    Ref<GameObject> model = Model(cracker);
    model->Add<CharacterDeathConfigData>()->deathDuration = 5;
    // The component's own duration wins over the model's 5 seconds, so five steps are enough. The
    // model's value is read after two of them, while the model is still there, and must not have
    // been overwritten.
    Health(cracker)->deathDuration = 0.05f;
    Health(cracker)->ChangeToDeath(DeathReason::InstantKill);
    Step(2);
    EXPECT_EQ(model->Get<CharacterDeathConfigData>()->deathDuration, 5);
    Step(3);
    EXPECT_FALSE(cracker->IsActive());
}

TEST_F(Hits, CorpsesLieUntilTheStageIsClearedAndABossStaysBeyondThat) {
    auto early = Dummy({.keepCorpse = true}), late = Dummy({.keepCorpse = true});
    auto boss = Dummy({.tag = BattleUtils::BOSS_TAG, .keepCorpse = true});
    auto earlyBody = Model(early), lateBody = Model(late), bossBody = Model(boss);
    Health(early)->ChangeToDeath(DeathReason::InstantKill);
    Health(boss)->ChangeToDeath(DeathReason::InstantKill);
    Step(160);
    EXPECT_FALSE(early->IsActive());
    EXPECT_TRUE(earlyBody);

    // late is killed just before the command, so his death still plays when the stage is cleared.
    // His body is spared then and goes once the death has ended, while the boss's outlasts both.
    Health(late)->ChangeToDeath(DeathReason::InstantKill);
    Step();
    Make<ClearAllCorpseCmd>()->Execute();
    Step();
    EXPECT_FALSE(earlyBody);
    EXPECT_TRUE(lateBody);
    Step(160);
    EXPECT_FALSE(lateBody);
    EXPECT_TRUE(bossBody);
}

using HitsOnFighters = Fighters;

// It tells what a new effect lacks: that hits or Buff frames bring it, or its name for the lines of hits.
TEST_F(HitsOnFighters, EveryEffectThatATextNamesReachesItsTarget) {
    for (const ModifierRow& row : ModifierRow::All()) {
        if (!row.buff) continue;
        EXPECT_TRUE(row.roll || row.give) << row.nameInTexts;
        // Both or neither: a row that hits roll needs the name by which a line asks for it, and a
        // row without a roll must not offer one.
        EXPECT_EQ(row.roll != nullptr, row.onHit.has_value()) << row.nameInTexts << " has no name for lines of a hit";
    }

    auto hero = Hero();
    std::vector<ModifierType> attached;
    DungeonService::Observer()->ListenOnAttachModifier(
        [&](int, const Ref<Modifier>& modifier) { attached.push_back(modifier->Type()); });
    // Puts one effect on a fresh monster by a hit and counts how often its type is attached; bring
    // fills the hit, through a config line or directly.
    auto check = [&](ModifierType type, auto bring) {
        SCOPED_TRACE(ToText(type));
        auto target = Monster();
        auto hit = Make<DamageInfo>(DamageSource::Skill, DamageType::Pure, hero, target, 1);
        bring(*hit);
        target->GetComponent<HealthComponent>()->ReceiveDamage(hit);
        // Drops whatever was attached before the hit is resolved, so that the count is the hit's
        // own.
        attached.clear();
        Tick();
        EXPECT_EQ(std::ranges::count(attached, type), 1);
        target->Delete();
    };
    auto asAuthored = Make<ModifierStatsAdjustmentWithOriginValue>();
    const OnHitSource source{*asAuthored, DamageType::Pure, [] { return std::string(); },
                             [] { return std::vector<Vector3>(); }, [] { return Ref<Projectile>(); }};
    for (auto line : EnumMembers<authored::ModifierType>()) {
        const auto type = FindEnum<ModifierType>(ToText(line), true);  // none: a sound, say
        if (!type) continue;
        auto config = Make<ModifierConfig>();
        config->modifierType = line;
        config->knockbackLevel = config->knockdownLevel = 99;
        auto row = std::ranges::find(ModifierRow::All(), line, &ModifierRow::onHit);
        // A default buff is written out as text, the form in which a config line carries its
        // settings.
        if (row != ModifierRow::All().end()) config->configString = WriteBuff(*row->make());
        check(*type, [&](DamageInfo& hit) { AddOnHitInfo(*config, source, hit); });
    }
    check(ModifierType::InstantDeath, [](DamageInfo& hit) { hit.Add(InstantDeathModifierInfo{}); });
}

}
}
