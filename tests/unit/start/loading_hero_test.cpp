/*
 * Checks that fading in a hidden hero makes his material fully transparent at once.
 */
#include "game/start/loading_hero.h"
#include "engine/render/model.h"
#include "tests/unit/stage.h"

using namespace engine;
using LoadingHero = Stage;

TEST_F(LoadingHero, WhoIsStillHiddenWhileHeIsDressedFadesInFromNothing) {
    auto hero = GameObject::New("Hero", root);
    auto armour = hero->Add<Surface>();
    armour->SetMaterial(Make<Material>());
    hero->SetActive(false);
    start::FadeHero(hero, 0, 1, 0.2f);
    // No frame has passed, so FadeHero itself must have set the starting value.
    EXPECT_EQ(armour->SharedMaterial()->GetFloat("_Alpha"), 0);
}
