/*
 * Holds the shipped character prefabs against what a battle expects of them: clips, movement data,
 * collider and sounds. A second test follows the tip of a sword frame by frame through changes of
 * clip. Both run in an empty scene with a driven clock, so every frame has the same length.
 */
#include "engine/core/time.h"
#include "engine/render/clips.h"
#include "engine/render/screen.h"
#include "engine/render/trail.h"
#include "engine/scene/loop.h"
#include "engine/scene/physics.h"
#include "engine/scene/scenes.h"
#include "game/battle/effects/sound_effects_player.h"
#include "game/battle/movement/character_controller.h"
#include "game/battle/movement/movement_data.h"
#include "game/ui_services/sound_manager.h"
#include <gtest/gtest.h>

using namespace battle;

namespace {

struct Figures : testing::Test {
    Figures() {
        Screen::Open(64, 64, true, "");
        Time::Drive(638000000000000000);
        // The scene has to exist as an asset before it can be loaded.
        Assets::Put("Scenes/Empty", ".template.json", "{}");
        Scenes::Load("Empty");
        Frame();
    }
    ~Figures() override {
        Scenes::Close();
        Assets::Forget();
        Screen::Close();
    }
    static void Frame() {
        // Time moves first, so the frame already plays at the new moment. Twelve frames make 0.1
        // s.
        Time::Advance(1.0 / 120);
        Loop::Frame();
    }
};

void ExpectClipsOfItsStates(const Ref<GameObject>& figure) {
    auto& clips = figure->Get<PosePlayer>()->clips;
    // The two kinds of figures spell this clip differently, and names are compared letter by
    // letter.
    const char* beHit = figure->Get<SkeletalPlayer>() ? "Behit" : "BeHit";
    for (auto* name : {"Spawn", "Idle", "Run", beHit, "Stun", "Shackle", "Knockdown", "Die", "Skill1"})
        EXPECT_TRUE(clips->Find(name)) << name;
}

void ExpectReadableTells(const Ref<GameObject>& monster) {
    for (auto& clip : monster->Get<PosePlayer>()->clips->clips)
        for (auto& event : clip->events)
            if (event.name == "hit") EXPECT_GE(event.time, 0.4f) << clip->name;
}

}

TEST_F(Figures, EachHasWhatABattleAsksOfIt) {
    int count = 0;
    for (auto& path : Assets::Folder("Characters")) {
        if (!path.ends_with("_Prefab") && !path.ends_with("_prefab")) continue;
        SCOPED_TRACE(path);
        ++count;
        auto figure = Assets::Load<GameObject>(path);
        ExpectClipsOfItsStates(figure);
        ASSERT_TRUE(figure->Get<SimpleMovementConfigData>());
        // Figures with the fuller movement data are exempt from the rule about early hits.
        if (!figure->Get<MovementConfigData>()) ExpectReadableTells(figure);
        auto spheres = figure->Get<ColliderConfigData>();
        // The lowest sphere is centred one radius up, so it just touches the ground at 0.
        EXPECT_EQ(spheres->GetFeetSphere().offset.y, spheres->radius);
        EXPECT_TRUE(spheres->ownCollider);
        for (auto& sound : figure->Get<SoundEffectFollowCharacterState>()->soundEffectConfigs)
            for (auto& path : ui_services::SoundManager::Variants(sound.soundClipPath))
                EXPECT_TRUE(Assets::Load(path)) << path;
    }
    // An empty or renamed folder would otherwise pass without a single check.
    EXPECT_GT(count, 0);
}

TEST_F(Figures, TheGuardiansSwordGoesOverHisHeadBetweenTwoClips) {
    // A copy, so playing clips does not alter the loaded asset.
    auto guardian = Copy(Assets::Load<GameObject>("Characters/Group_1/1/1_1_Prefab"));
    auto player = guardian->Get<ClipPlayer>();
    auto sword = guardian->FindDeep("weapon_joint");
    struct Change {
        const char *from, *to;
        bool fades;
    };
    for (auto [from, to, fades] : {Change{"Run", "Idle_Jump", true}, Change{"Run", "Idle", true},
                                   Change{"Idle", "Dash", true}, Change{"Run", "BeHit", false}}) {
        player->Play(from);
        // A quarter of a second, so the change starts from the middle of the first clip.
        for (int i = 0; i < 30; ++i) Frame();
        if (fades) player->CrossFade(to, 0.1f);
        else player->Play(to);
        float lowest = 1;
        // Fourteen frames are about 0.117 s, just more than the fade of 0.1 s.
        for (int i = 0; i < 14; ++i) {
            Frame();
            // The tip is the joint's place plus its up direction times the far end of the trail. A
            // blend that swings the sword below the fighter shows as a low minimum, of which 0.1
            // under the ground is allowed.
            lowest = std::min(lowest, (sword->Position() + sword->Up() * sword->Get<Trail>()->to.y).y);
        }
        EXPECT_GT(lowest, -0.1f) << from << " to " << to;
    }
}
