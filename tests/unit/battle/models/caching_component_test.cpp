/*
 * Puts timed flashes on a model whose body and weapon start with one shared material, and reads
 * their strength back from the materials as time passes. The cache is obtained once the parts
 * exist; a flash then has to run out, freeze or be cut short without leaving its values behind.
 */
#include "game/battle/models/caching_component.h"
#include "engine/render/model.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/battle/terms/hud_config.h"
#include "tests/unit/stage.h"

namespace battle {
namespace {

struct Flashes : Stage {
    Flashes() {
        for (const char* part : {"body", "weapon"}) GameObject::New(part, model)->Add<Surface>()->SetMaterial(shared);
        cache = CharacterObjectCaching::Of(model);
    }
    float Strength(const char* part, const char* key = "_flashValue") const {
        return model->Find(part)->Get<Surface>()->SharedMaterial()->GetFloat(key);
    }
    Ref<GameObject> model = GameObject::New("Model");
    Ref<Material> shared = Material::New("Model");
    Ref<CharacterObjectCaching> cache;
};

TEST_F(Flashes, CoverTheBodyOnceAndEndByThemselves) {
    float duration = Assets::Settings<HUDConfig>()->GetFlashInfoByType(FlashType::Damage_Physical)->duration;
    cache->SetHitFlash(FlashType::Damage_Physical);
    Frame();
    EXPECT_GT(Strength("body"), 0.3);
    EXPECT_EQ(Strength("weapon"), 0);
    EXPECT_EQ(shared->GetFloat("_flashValue"), 0) << "others of his kind stay as they are";
    Run(duration / 2);
    // A second hit halfway neither restarts nor prolongs the flash: it is over 0.02 after the
    // first one's duration.
    cache->SetHitFlash(FlashType::Damage_Pure);
    Run(duration / 2 + 0.02);
    EXPECT_EQ(Strength("body"), 0);
}

TEST_F(Flashes, StandStillInAPause) {
    auto game = Make<app::GameStaticData>();
    app::Service::Set<app::GameStaticData>(game);
    cache->SetHitFlash(FlashType::Spawn);
    Frame();
    game->isPaused = true;
    const float before = Strength("body");
    Run(2);
    EXPECT_GT(before, 0);
    EXPECT_EQ(Strength("body"), before);
    game->isPaused = false;
    Run(2);
    EXPECT_EQ(Strength("body"), 0);
    // The service outlives this test, so the game data is taken out again.
    app::Service::Unset<app::GameStaticData>();
}

TEST_F(Flashes, GiveEachMaterialItsRimLightBackAlsoThoseWornLater) {
    auto body = model->Find("body")->Get<Surface>();
    auto own = Material::CopyOf(shared);
    own->SetFloat("_rimlightscale", 0.25f);
    // The material with a rim light of 0.25 is worn twice in a row: had the first flash left its
    // raised value there, the second would take that for the original and the last check would
    // fail.
    for (const auto& worn : {Material::CopyOf(shared), own, own}) {  // first frozen, then himself
        body->SetMaterial(worn);
        Run(cache->SetImmuneFlash() / 2);
        EXPECT_GT(Strength("body", "_rimlightscale"), 0.5);
        Run(1);
    }
    EXPECT_EQ(Strength("body", "_rimlightscale"), 0.25);
}

TEST_F(Flashes, LeaveNothingOnMaterials) {
    auto own = cache->GetMaterials(false).at(0);
    own->SetFloat("_rimlightscale", 0.25f);
    Run(cache->SetImmuneFlash() / 2);
    EXPECT_GT(Strength("body", "_rimlightscale"), 0.5);
    cache->ForceFinishFlash();
    EXPECT_EQ(Strength("body", "_rimlightscale"), 0.25);

    cache->SetHitFlash(FlashType::Damage_Magical);
    Frame();
    // The material is exchanged in mid-flash and put back later, so the flash must also be cleared
    // from one no longer worn.
    cache->SetMaterials({Material::CopyOf(shared)}, false);
    Run(1);
    cache->SetMaterials({own}, false);
    EXPECT_EQ(Strength("body"), 0);
}

}
}
