/*
 * Checks the small parts that effects are made of, one test for each kind: flips, flight
 * direction, scaling, material layers, movers, spline walkers and gizmos. Each test builds an
 * object in code, sets the fields a designer would set, and compares the result with values worked
 * out by hand. Most parts are turned by the scene through Run; gizmos need Step, since they are
 * counted down by the world.
 */
#include "engine/render/model.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/effects/material_motion.h"
#include "game/battle/effects/object_motion.h"
#include "game/battle/effects/particle_rotation.h"
#include "game/battle/effects/paths.h"
#include "game/battle/models/particle_tools.h"
#include "tests/unit/battle/arena.h"

namespace battle {
namespace {

struct EffectParts : Arena {
    Ref<ParticleSystem> Particles(const Ref<GameObject>& parent = {}) {
        return GameObject::New("Particles", parent)->Add<ParticleSystem>();
    }
    Ref<Material> MaterialOn(const Ref<GameObject>& object) {
        auto renderer = object->Add<MeshRenderer>();
        renderer->SetMaterial(Material::New("Sprite"));
        // Returns what the renderer holds after the assignment, so the tests look at the material
        // that is really drawn.
        return renderer->SharedMaterial();
    }
};

TEST_F(EffectParts, EveryKindOfFlipIsTakenBack) {
    auto system = Particles();
    system->startSpeed = {2, 3};
    system->startRotation = {10, 20};
    auto effect = system->gameObject;
    auto rotation = effect->Add<ParticleRotation>();
    auto look = [&] {
        return std::array{effect->LocalScale().x, effect->LocalEulerAngles().y, system->startRotation.min,
                          system->startSpeed.max};
    };
    const auto rest = look();
    // Indexed by the number of the flip mode, so the rows must stay in the order of the enum. Each
    // row is scale x, angle y, least rotation and greatest speed; the last mode changes none of
    // them. Taking the flip back must restore all four, or a reused effect would carry it on.
    const std::array<float, 4> flipped[] = {{-1, 0, 10, 3}, {1, 180, 10, 3},  {1, 0, 180, 3},
                                            {1, 0, 10, -3}, {-1, 180, 10, 3}, rest};
    for (auto mode : EnumMembers<FLIP_MODE>()) {
        rotation->mode = mode;
        rotation->Flip();
        EXPECT_EQ(look(), flipped[int(mode)]) << ToText(mode);
        rotation->ResetFlip();
        EXPECT_EQ(look(), rest) << ToText(mode);
    }
}

TEST_F(EffectParts, AShotPointsAlongItsFlight) {
    auto system = Particles();
    auto rotation = system->gameObject->Add<ParticleRotation>();
    for (auto kind : {ParticleKind::Mesh, ParticleKind::Stretched})
        for (Vector2 velocity : {Vector2{-1, 0}, {1, 0}, {3, 4}, {3, -4}, {-3, 4}, {-3, -4}}) {
            system->kind = kind;
            rotation->Rotate(velocity);
            // The effect's own left side is its front, hence the minus. For a velocity of (3, 4)
            // it has to point to (0.6, 0.8).
            EXPECT_LT(Distance(-system->gameObject->Right(), velocity.Normalized()), 0.001f);
        }
    system->kind = ParticleKind::Plain;
    rotation->Rotate({1, 0});
    // A plain system is mirrored instead of turned, and since its front is on the left, flying
    // right means a scale of -1.
    EXPECT_EQ(system->gameObject->LocalScale().x, -1);
}

TEST_F(EffectParts, AnUnpooledEffectIsScaledOnceAndEndsWithItsParticles) {
    auto effect = GameObject::New("Effect"), empty = GameObject::New("Empty");
    auto system = Particles(effect);
    system->duration = 0.3f;
    auto recycle = effect->Add<ParticleAutoRecycle>();
    empty->Add<ParticleAutoRecycle>();
    // The factors 0 and 1 change nothing and don't use up the one scaling allowed. So 2 takes
    // effect, 20 * 2 = 40, and 5 comes too late.
    for (float factor : {0.0f, 1.0f, 2.0f, 5.0f}) recycle->ScaleEffect(factor);
    EXPECT_EQ(system->startSize.max, 40);
    recycle->DescaleEffect();
    EXPECT_EQ(system->startSize.max, 20);
    Run(0.26);
    EXPECT_TRUE(effect);
    Run(0.3);
    EXPECT_FALSE(effect);
    // With no particles to wait for, the component leaves its object alone.
    EXPECT_TRUE(empty);
}

TEST_F(EffectParts, LayersOfOneValueAddUpOrAreAveraged) {
    auto object = GameObject::New("Water");
    auto material = MaterialOn(object);
    auto layer = [](MotionPropertyType kind, const char* property, float value) {
        MotionLayer made;
        made.mMaterialID = 7;
        made.mMotionProperty = kind;
        made.mShaderProperty = property;
        // The curve and the gradient are constant, so the outcome doesn't depend on the moment the
        // test looks.
        made.mAnimCurveX = Curve::Linear(0, value, 1, value);
        made.mGradient.keys = {{0, {value, 0, 0, 1}}};
        return made;
    };
    using Kind = MotionPropertyType;
    object->Add<MaterialMotion>()->mLayers = {layer(Kind::TexEnv, "_MainTex", -1), layer(Kind::Color, "_Color", 1),
                                              layer(Kind::TexEnv, "_MainTex", -0.25f), layer(Kind::Color, "_Color", 0)};
    Run(0.04);
    // Offsets add up to -1 - 0.25 = -1.25, and the whole turn is dropped because a texture
    // repeats. Colours are averaged instead: (1 + 0) / 2 = 0.5.
    EXPECT_FLOAT_EQ(material->GetTextureOffset("_MainTex").x, -0.25f);
    EXPECT_FLOAT_EQ(material->GetColor("_Color").r, 0.5f);

    object->Add<AnimationSpriteSheet>()->ShowCellAt(0.25f);
    EXPECT_EQ(material->GetTextureOffset("_MainTex"), (Vector2{0.5f, 0}));
}

TEST_F(EffectParts, AnEvenMotionBeginsAnewWhenShownAgain) {
    auto object = GameObject::New("Leaf");
    object->SetLocalEulerAngles({0, 0, 90});
    auto move = object->Add<MoveTransform>();
    move->axis = {1, 0};
    move->distance = 4;
    move->duration = 2;
    Run(1);
    // Half of the duration covers half of the distance, 2 units. The axis is the object's own, and
    // its turn by 90 degrees makes x point up.
    EXPECT_LT(Distance(object->Position(), {0, 2}), 0.05f);
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_EQ(object->Position(), Vector3());
}

TEST_F(EffectParts, AWalkerStopsWrapsOrTurnsAtTheEndOfItsBow) {
    auto object = GameObject::New("Wisp");
    BezierSpline bow{{Vector3(0, 0), Vector3(1, 2), Vector3(2, 0)}};
    using enum SplineWalkerMode;
    // The three updates add up to 1.3 of a one-second walk. Once stops at 1, Loop wraps to 0.3,
    // and PingPong walks back to 2 - 1.3 = 0.7.
    for (auto [mode, progress] : {std::pair{Once, 1.0f}, {Loop, 0.3f}, {PingPong, 0.7f}}) {
        SplineWalker walker(bow, 1, mode, object);
        for (float dt : {0.9f, 0.3f, 0.1f}) walker.Update(dt);
        EXPECT_NEAR(walker.ShowProgress(), progress, 0.001f);
        // The quadratic curve through these points is x = 2t, y = 4t(1 - t); at 0.3 that is (0.6,
        // 0.84).
        EXPECT_LT(Distance(object->Position(), {2 * progress, 4 * progress * (1 - progress)}), 0.001f);
    }
}

TEST_F(EffectParts, GizmosLastUntilTheirTimeIsBelowZero) {
    InitBattleGizmoDrawCmd().Execute();
    auto show = [](float seconds) { return ShowGizmo(Make<SphereShape>(Vector3(), 1.0f), seconds); };
    auto kept = show(9);
    show(0);
    show(-1);
    // A step takes its length off the time first and draws what is not below zero. So 0.02 lasts
    // for one step and not for two, while 0 is gone before it is ever drawn.
    auto oneStep = show(0.02f);
    // A reference to the live list, so the checks after later steps see its present state.
    auto& drawn = Scenes::First<SceneGizmoRendererComponent>()->shapes;
    Step();
    EXPECT_TRUE(drawn == (std::vector{kept->shape, oneStep->shape}));
    Step();
    EXPECT_EQ(drawn.size(), 1u);
    kept->duration = 0;
    Step();
    EXPECT_TRUE(drawn.empty());
}

}
}
