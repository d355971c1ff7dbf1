#include "engine/render/model.h"
#include "game/app/service.h"
#include "game/battle/effects/afterimages.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/skills/modifiers/protections.h"
#include "game/ui_services/assets_loader.h"
#include "tests/unit/fighters/drill_ground.h"

namespace skills {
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
    Character()->AddModifier(Make<DodgeModifier>(DodgeModifier::Info{1, 0, 0.1f, true}, fighter));
    Run(0.5);
    auto trail = Figure()->Get<battle::DodgeShadow>();
    EXPECT_GT(trail->LiveCount(), 1);
    Character()->InterruptOngoingModifiers();
    Run(0.5);
    EXPECT_EQ(trail->LiveCount(), 0);
}

TEST_F(ModifierLooks, AFreezeLendsItsMaterialUntilTheThaw) {
    auto body = Figure()->Find("body")->Get<Surface>();
    Ref<Material> own = body->SharedMaterial();
    Character()->AddModifier(Make<FreezeModifier>(FreezeModifier::Info{1, 1, true, false}, fighter));
    Run(0.5);
    EXPECT_FALSE(body->SharedMaterial() == own);
    Character()->InterruptOngoingModifiers();
    EXPECT_TRUE(body->SharedMaterial() == own);
}

}
}
