/*
 * Checks effects over their whole life: pooled, preloaded, shown, tied to clips and ended,
 * together with the afterimages, dust and sounds that go with a fighter's movement. Templates are
 * written into Assets as JSON, so each test decides which components an effect has. EffectPool
 * lends copies out, and the components on a copy bring it back once its time or its moving part
 * has ended. Logged errors are collected and serve as evidence, sometimes that nothing went wrong
 * and sometimes of what was asked for.
 */
#include "engine/render/model.h"
#include "engine/render/particles.h"
#include "engine/render/smooth_motion.h"
#include "game/battle/effects/afterimages.h"
#include "game/battle/effects/effect_helpers.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/effects_player.h"
#include "game/battle/effects/foot_dust.h"
#include "game/battle/effects/sound_effects_player.h"
#include "game/ui_services/sound_manager.h"
#include "tests/unit/battle/animation/puppet.h"
#include "tests/unit/battle/movement/yard.h"

namespace battle {
namespace {

struct Effects : Yard {
    Effects() {
        // Puff is a proper effect, with three warm copies and a quarter of a second to live. Plain
        // lacks the item component, so the pool has to refuse it.
        Assets::Put("Test/Puff", ".template.json", R"({"components": {
            "EffectGameObjectItem": {"initialSize": 3}, "ParticleAutoReturnToPool": {"timeToLive": 0.25}}})");
        Assets::Put("Test/Plain", ".template.json", "{}");
    }
    static PrefabItem Item(const std::string& path) { return {path, Assets::Load<GameObject>(path)}; }
    ErrorLines errors;
};

TEST_F(Effects, WarmCopiesAreLentOutAndMoreAreMadeWhenNeeded) {
    auto pool = Make<EffectPool>(std::vector{Item("Test/Plain"), Item("Test/Puff")});
    EXPECT_EQ(errors.all,
              std::vector<std::string>{"Effect 'Test/Plain' does not have component 'EffectGameObjectItem'"});
    auto warm = pool->Warmup();
    // All three are Puffs: the pool has reported Plain and gone on without it.
    ASSERT_EQ(warm.size(), 3u);
    int undone = 0;
    auto particles = warm[0].prefab->Add<ParticleSystem>();
    warm[0].prefab->Get<EffectGameObjectItem>()->SetUndoAction([&] { ++undone; });
    warm[0].prefab->Get<EffectGameObjectItem>()->ShowFaint();
    EXPECT_LT(particles->opacity, 0.5f);
    for (int round = 0; round < 2; ++round) {
        // Warm copies count as lent until they are returned. This one is therefore the only free
        // copy, and the next line must get exactly it.
        pool->Return(warm[0].prefab->Get<GameObjectItem>());
        EXPECT_EQ(pool->Obtain("Test/Puff"), warm[0].prefab);
    }
    // Two returns but one undo: the action is dropped once it has run, so it can't touch a later
    // showing.
    EXPECT_EQ(undone, 1);
    EXPECT_EQ(particles->opacity, 1);
    pool->Obtain(Item("Test/Puff").prefab);
    // The three warm copies are all out, so the last call had to make a fourth.
    EXPECT_EQ(pool->ShowAllGameObjectItems().size(), 4u);
    EXPECT_THROW(pool->Obtain("Test/Plain"), Error);
    EXPECT_THROW(pool->Obtain("Test/Plain", Item("Test/Plain").prefab), Error);
}

TEST_F(Effects, OnlyTheLatestShowingReturnsACopyAndItsHolderGoesWithIt) {
    auto pool = Make<EffectPool>();
    auto puff = pool->Obtain("Test/Puff", Item("Test/Puff").prefab);
    auto joint = NewBody().mediator->GetGameObject();
    joint->AddChild(puff);
    Run(0.2);
    // Ends the showing at 0.2, ahead of its time. The puff leaves the fighter's model, which must
    // survive.
    puff->Get<ParticleAutoReturnToPool>()->OnExit();
    EXPECT_TRUE(joint && !puff->Parent() && !puff->Active());

    auto holder = GameObject::New("Holder");
    holder->AddChild(pool->Obtain("Test/Puff"));
    Run(0.26);
    // The same copy is shown again, and 0.05 into this showing the first one's quarter of a second
    // would have run out. It is still there at 0.26, so the old countdown has no hold on it.
    EXPECT_TRUE(puff->Active());
    Run(0.12);
    EXPECT_TRUE(!holder && !puff->Active());

    // Destroys a lent copy behind the pool's back and lets its time run out. The pool must then
    // hand out a live copy, and without an error.
    pool->Obtain("Test/Puff")->Destroy();
    Run(0.5);
    EXPECT_TRUE(pool->Obtain("Test/Puff")->Active());
    EXPECT_TRUE(errors.all.empty());
}

TEST_F(Effects, AnEffectWithAMovingPartStaysAsLongAsThatPlays) {
    Assets::Put("Test/Arm", ".template.json", R"({"components": {"EffectGameObjectItem": {},
        "Character1Skill2VfxRecycle": {}}, "children": [{"name": "Demon_arm_rig"}]})");
    Assets::Put("Test/Boom", ".template.json", R"({"components": {"EffectGameObjectItem": {},
        "Character1Skill6SonicBoomVfxRecycle": {}}, "children": [{"name": "Skill6_anim", "components": {"Animator": {}}}]})");
    auto pool = Make<EffectPool>();
    auto arm = pool->Obtain("Test/Arm", Item("Test/Arm").prefab);
    auto boom = pool->Obtain("Test/Boom", Item("Test/Boom").prefab);
    // The first showing began before the animator had a clip. Returning the copy and obtaining it
    // again starts a showing that finds the clip set below.
    pool->Return(boom->Get<GameObjectItem>());
    auto clip = Make<Clip>();
    clip->name = "1_Skill6_Anim";
    clip->length = 0.5f;
    auto clips = boom->Child(0)->Get<Animator>()->clips = Make<ClipSet>();
    clips->clips = {clip};
    pool->Obtain("Test/Boom");
    Run(0.4);
    EXPECT_TRUE(arm->Active() && boom->Active());
    // The arm lasts as long as its rig is active and the boom as long as its half-second clip, so
    // after one more second both are gone.
    arm->Child(0)->SetActive(false);
    Run(1);
    EXPECT_FALSE(arm->Active());
    EXPECT_FALSE(boom->Active());
}

TEST_F(Effects, APreloadCountsFailuresAndIgnoresEarlierPasses) {
    int completed = 0;
    Assets::Put("Test/Late", ".template.json", "{}");
    auto pool = Make<PreloadPool>([&] { ++completed; });
    // A pool made with no paths has nothing to wait for and reports at once.
    EXPECT_EQ(completed, 1);
    pool->AddPreload({"Test/Late"}, [&] { completed += 10; });
    pool->Preload();
    // Comes while the first pass is still under way and makes it void: its 10 is not added, and
    // what it loads doesn't become ready.
    pool->AddPreload({"Test/Missing", "Test/Puff"}, [&] { completed += 100; });
    Run(0.1);
    EXPECT_TRUE(pool->ReadyItems().empty());
    EXPECT_THROW(pool->GetPrefabByPath("Test/Late"), Error);
    pool->Preload();
    pool->Preload();
    Run(0.1);
    // 1 from the empty start and 100 from the last pass. Calling Preload twice still reports once,
    // and the missing file doesn't keep the pass from completing.
    EXPECT_EQ(completed, 101);
    EXPECT_EQ(pool->ReadyItems().size(), 2u);
    EXPECT_EQ(errors.all.size(), 1u);
}

TEST_F(Effects, TheShippedTableHasEveryPlaceInOrder) {
    auto& records = HackToolsForEffector::Get()->EffectEditorInfos;
    // Asserted first, because the loop below indexes the records by enum number. The names then
    // show that no row was inserted or moved without the enum.
    ASSERT_EQ(records.size(), EnumMembers<EffectPathIndex>().size());
    for (auto index : EnumMembers<EffectPathIndex>()) EXPECT_EQ(records[std::size_t(index)].name, ToText(index));
    EXPECT_GT(CharacterDeathEffectEditor::Load()->SCALE_TIME, 0);
}

TEST_F(Effects, AfterimagesComeInTheirWindowFadeAndAreUsedAgain) {
    auto player = NewPuppet<ClipPlayer>();
    GameObject::New("body", player->gameObject)->Add<Surface>();
    auto shadow = player->gameObject->Add<DashShadow>();
    // Shifts the drawn model without moving the object. The copies have to appear at 0 + 1 = 1,
    // where the fighter was seen.
    player->gameObject->Add<SmoothMotion>()->aside = {1, 0, 0};
    shadow->frameDatas = {{"Dash", 6, 21}};
    shadow->InstanceLiveTime = 0.2f;
    shadow->material = Material::New("Model");
    shadow->Prepare();
    player->Play("Dash");
    Run(0.18);
    EXPECT_EQ(shadow->LiveCount(), 0);
    Run(0.4);
    EXPECT_EQ(shadow->LiveCount(), 6);
    // The count includes inactive players, so it tells how many were ever made. Images have faded
    // since the window opened, and their objects were used again instead of adding to it.
    EXPECT_EQ(Scenes::All<ClipPlayer>(true).size(), 2u + 7u);
    std::set<float> alphas;
    for (auto& copy : Scenes::All<ClipPlayer>()) {
        if (copy == player) continue;
        // A copy is a still picture: it holds the same clip at speed 0, and it has no DashShadow
        // of its own, or it would leave afterimages in turn.
        EXPECT_TRUE(copy->Playing("Dash") && copy->First()->speed == 0 && !copy->Get<DashShadow>());
        EXPECT_EQ(copy->gameObject->Position().x, 1) << "where he was seen";
        alphas.insert(copy->GetBelow<Surface>()->SharedMaterial()->GetFloat("_Alpha"));
    }
    // Six different values mean that each copy fades by its own age and has a material of its own;
    // a shared one would give them all the same alpha.
    EXPECT_EQ(alphas.size(), 6u);
    Run(0.5);
    EXPECT_EQ(shadow->LiveCount(), 0);
}

TEST_F(Effects, ASkeletonLeavesAfterimagesOfItsModel) {
    auto player = NewPuppet<SkeletalPlayer>();
    auto shadow = player->gameObject->Add<SkeletalDashShadow>();
    shadow->model = NewPuppet<SkeletalPlayer>()->gameObject;
    // The model serves only as the pattern for the images, so it is hidden itself.
    shadow->model->SetActive(false);
    shadow->frameDatas = {{"Dash", 6, 21}};
    player->Set("Dash", false);
    Run(0.18);
    EXPECT_EQ(shadow->LiveCount(), 0);
    Run(0.2);
    EXPECT_GT(shadow->LiveCount(), 0);
}

TEST_F(Effects, AFramesEffectComesOnceFollowsAndEndsWithItsClip) {
    auto player = NewPuppet<ClipPlayer>();
    auto byFrame = player->gameObject->Add<PlayEffectByFrame>();
    byFrame->effects = {{"Dash", {{15, Item("Test/Plain").prefab, {}, true}}}};
    std::vector<Ref<GameObject>> made;
    byFrame->On_Spawn.Add([&](Ref<GameObject> copy) { made.push_back(copy); });
    byFrame->Play();
    player->Play("Dash");
    Run(0.4);
    EXPECT_TRUE(made.empty());
    // Moved before frame 15 of the clip is reached, so the effect has to appear at his present
    // place and not where the clip began. The last check comes at 1.2 seconds, after the
    // one-second clip has ended, and the effect must have gone with it.
    player->gameObject->SetPosition({3, 0});
    Run(0.4);
    ASSERT_EQ(made.size(), 1u);
    EXPECT_EQ(made[0]->Position().x, 3);
    Run(0.4);
    EXPECT_FALSE(made[0]->Active());
}

TEST_F(Effects, OnlyAStopOnTheGroundRaisesDust) {
    for (float height : {0.0f, 1.5f}) {
        auto runner = GameObject::New("Runner");
        runner->SetPosition({0, height});
        runner->Add<FootDust>();
        for (int step = 1; step <= 20; ++step) {
            // Runs 0.12 a frame for ten frames up to 1.2 and then stands still for ten, since it
            // is the stop that raises the dust.
            runner->SetPosition({0.12f * float(std::min(step, 10)), height});
            Frame();
        }
        auto isDust = [](auto& object) { return object->name == "Proxy-Effects/Scuff"; };
        // The count stays at 1 after the second runner: the first one's dust is still there, and
        // the one in the air adds none.
        EXPECT_EQ(std::ranges::count_if(Scenes::Roots(), isDust), 1) << height;
    }
}

TEST_F(Effects, TakeOffsAndDeathsDrawOnceEvenWithoutSounds) {
    auto config = terrain->Add<SoundEffectFollowCharacterState>();
    config->soundEffectConfigs = {{0, "Run", "Test/Step", 3}};
    auto player = Make<SoundEffectsPlayer>(config, Make<CharacterEvent>());
    // Draws is the number of random numbers a change of state may use. Each draw depends on its
    // number in the sequence, so one too many or too few would shift all the later ones in the
    // battle, whether or not a sound is heard.
    struct Change {
        const char *from, *to;
        bool resume;
        int draws;
    };
    for (auto change : {Change{"Idle", "Run", false, 0},
                        {"Run", "JumpFall", false, 1},
                        {"Skill", "JumpFall", false, 0},
                        {"Dash", "JumpFall", true, 0},
                        {"Idle", "Die", false, 1}}) {
        int before = BattleUtils::count;
        player->OnStateTransition(change.from, change.to, change.resume);
        Run(0.5);
        EXPECT_EQ(BattleUtils::count - before, change.draws) << change.from << " to " << change.to;
    }
    EXPECT_TRUE(errors.all.empty());
}

TEST_F(Effects, ShortRunsAndLandingsSoundDifferent) {
    app::Service::Set<ui_services::SoundManager>(GameObject::New("Sounds")->Add<ui_services::SoundManager>());
    auto config = terrain->Add<SoundEffectFollowCharacterState>();
    // None of these sounds exists, so each attempt to play one leaves an error with its name, and
    // the errors become the list of what was chosen. The two step entries are alternatives for a
    // run, land_*2 yields two variants by itself, and the second landing entry is passed over
    // because the first already answers.
    config->soundEffectConfigs = {{0, "Run", "SoundLocal/Test/step_1", 9},
                                  {0, "Run", "SoundLocal/Test/step_2", 9, 1},
                                  {0, "Landing", "SoundLocal/Test/land_*2"},
                                  {0, "Landing", "SoundLocal/Test/never"}};
    auto events = Make<CharacterEvent>();
    auto player = Make<SoundEffectsPlayer>(config, events);
    for (int turn = 0; turn < 2; ++turn) {
        player->OnStateTransition("Idle", "Run", false);
        Run(0.1);
        player->OnStateTransition("Run", "Idle", false);
        events->NotifyFallEnd();
        Run(0.1);
    }
    ASSERT_EQ(errors.all.size(), 4u);  // one for each, since the sounds are missing
    const std::set all(errors.all.begin(), errors.all.end());
    // Two runs and two landings gave four different lines, so neither kind repeated its sound on
    // the second turn.
    EXPECT_EQ(all.size(), 4u);
    EXPECT_TRUE(std::ranges::none_of(all, [](auto& line) { return line.find("never") != line.npos; }))
        << "of landings the first";
}

}
}
