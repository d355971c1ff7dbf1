/*
 * Checks what a modifier shows on the figure and not what it does to the numbers: afterimages,
 * stars over a stunned fighter, healing effects and a lent material. Each test adds a modifier to
 * the character, runs the drill ground for a moment, then looks at the figure's components or
 * searches the scene roots for the effect.
 */
#include "engine/render/model.h"
#include "engine/render/smooth_motion.h"
#include "engine/scene/scenes.h"
#include "game/app/service.h"
#include "game/battle/effects/afterimages.h"
#include "game/battle/skills/modifiers/blessings.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/skills/modifiers/protections.h"
#include "game/battle/terms/effect_path_index.h"
#include "game/ui_services/assets_loader.h"
#include "tests/unit/fighters/drill_ground.h"

namespace battle {
namespace {

// A shipped figure with the shipped effects and materials.
struct ModifierLooks : DrillGround {
    ModifierLooks() {
        app::Service::Get<app::DefaultSystem>()->AddSubSystem(Make<ui_services::ResourcesSubSystem>());
        Preload({});
        auto args = MonsterArgs();
        args->instance = Copy(Assets::Load<GameObject>("Characters/Group_1001/1/1001_1_Prefab"));
        Follow(templates->CreateNormalMob(args));
        Run(2);
    }
    Ref<GameObject> Figure() { return Character()->SceneObject(); }
};

TEST_F(ModifierLooks, ADodgeBuffLeavesAfterimagesWhileItLasts) {
    Character()->AddModifier(Make<DodgeModifier>(DodgeBuff{{1}, 0, 0.1f}, fighter));
    Run(0.5);
    auto trail = Figure()->Get<DodgeShadow>();
    EXPECT_GT(trail->LiveCount(), 1);
    // Interrupting ends the modifier, but images already left get half a second to fade before the
    // count must be zero.
    Character()->InterruptOngoingModifiers();
    Run(0.5);
    EXPECT_EQ(trail->LiveCount(), 0);
}

TEST_F(ModifierLooks, TheStarsStayOverWhoIsSeenAsideInACrowd) {
    Character()->AddModifier(Make<StunModifier>(StunModifier::Info{1, 2, true}, fighter));
    Run(0.5);
    Figure()->Get<SmoothMotion>()->aside = {0.7f, 0.3f, 0};
    const auto name = "Proxy-" + HeldEffect::PathOf(EffectPathIndex::StunLoop);
    const auto stars = *std::ranges::find_if(Scenes::Roots(), [&](auto& object) { return object->name == name; });
    const Vector3 place = stars->Position();
    // The shift applies while this object lives, so the resting place has to be read before it is
    // made.
    const SmoothMotion::AsSeen asSeen;
    EXPECT_LT(Distance(stars->Position(), place + Vector3{0.7f, 0.3f, 0}), 0.001f);
}

TEST_F(ModifierLooks, WhatHealsHimRunsAlong) {
    const InstantHpInfo sip{0.5f, 0, HeldEffect::PathOf(EffectPathIndex::HpLoop)};
    Character()->AddModifier(Make<InstantHpModifier>(sip, fighter));
    const auto crosses = *std::ranges::find_if(Scenes::Roots(), [&](auto& object) {
        const auto motion = object->template Get<SmoothMotion>();
        return motion && motion->bearer == Figure()->Get<SmoothMotion>();
    });
    // Taken before the figure jumps three units to the side. The same offset afterwards proves
    // that the effect moved along with its bearer.
    const Vector3 onHim = crosses->Position() - Figure()->Position();
    Figure()->SetPosition(Figure()->Position() + Vector3{3, 0, 0});
    Run(0.1);
    EXPECT_LT(Distance(crosses->Position() - Figure()->Position(), onHim), 0.001f);
}

TEST_F(ModifierLooks, AFreezeLendsItsMaterialUntilTheThaw) {
    auto body = Figure()->Find("body")->Get<Surface>();
    // The reference is kept from before the freeze, so the last check asks for the very same
    // material, not for one that looks alike.
    Ref<Material> own = body->SharedMaterial();
    Character()->AddModifier(Make<FreezeModifier>(FreezeBuff{{1}}, fighter));
    Run(0.5);
    EXPECT_FALSE(body->SharedMaterial() == own);
    Character()->InterruptOngoingModifiers();
    // No time runs after the interruption, so the material has to be back by the time that call
    // returns.
    EXPECT_TRUE(body->SharedMaterial() == own);
}

}
}
