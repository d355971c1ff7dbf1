/*
 * Loads the model of a pet, sets it playing its idle motion and places it relative to a hero. The
 * overloads narrow down step by step, from a hero to the equipped pet to its config id, and the
 * last one does the work. LoadPetBeside builds on that result and moves the pet behind the hero or
 * over the shoulder. A missing pet or prefab yields no model.
 */
#include "game/bag/pets/pet_preview.h"
#include "engine/render/clips.h"
#include "engine/render/ground_shadow.h"
#include "engine/render/render.h"
#include "game/battle/models/model_loading.h"
#include "game/config/items/pet_tables.h"
#include "game/items/pets/pet_utilities.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace items::PetUtilities {
using battle::LoadModelLogic;

static constexpr int ownLayer = 10;  // figures are flat: behind the hero it would not be seen
static const Vector3 behindHero{-1.1f, 0, 0};
static const Vector3 overShoulder{-0.7f, 1.7f, 0};
static constexpr float fartherAway = 0.85f;

static void PlayIdle(const Ref<GameObject>& model) {
    // A model may be animated by either kind of player, so both are looked for.
    if (auto skeletal = model->GetBelow<SkeletalPlayer>()) {
        skeletal->Set("Idle", true);
        skeletal->flip = true;
    }
    if (auto clips = model->GetBelow<ClipPlayer>()) clips->Play("Idle");
}

// Starts from a common offset, which two groups override. The ground clamp comes last and so wins
// over their heights. Without stats for the pet the offset is zero.
static Vector3 PlaceBesideHero(const config::PetVisualAvailableInfo& look) {
    constexpr int halo = 75012, sip = 75002;
    auto kind = config::GetConfig<config::PetConfig>()->FindHeroAdvanceStats(look.groupId, look.subId);
    if (!kind) return {};
    Vector3 offset{0.5f, 2, 0.2f};
    if (look.groupId == halo) offset = {0.2f, 1.35f, 2};
    if (look.groupId == sip) offset.y = 1.73f;
    if (kind->clampPositionToGround) offset.y = 0;
    return offset;
}

void LoadPetPreview(const MainCharacterData& hero, const Ref<LoadModelLogic>& logic, Vector3 characterPos,
                    Vector3 rotation) {
    LoadPetPreview(GetCurrentPetEquipped(hero), logic, characterPos, rotation);
}

void LoadPetBeside(const Ref<GameObject>& model, const Ref<GameObject>& modelRoot, const MainCharacterData& hero) {
    auto pet = GetCurrentPetEquipped(hero);
    if (!pet) return;
    const Vector3 feet = model->LocalPosition();
    auto shown = LoadPetPreview(pet->PetConfigId, Make<battle::DefaultLoadModelLogic>(modelRoot), feet,
                                model->LocalEulerAngles());
    if (!shown) return;
    // The loader has already added the pet's own offset, so a height above the feet marks a flier.
    // The position is then replaced, not added to.
    const bool flies = shown->LocalPosition().y > feet.y;
    shown->SetLocalPosition(feet + (flies ? overShoulder : behindHero));
    shown->SetLocalScale(shown->LocalScale() * fartherAway);
    // Loading raised the order by 10; taking off 20 leaves the pet 10 below its original order.
    for (auto& renderer : shown->AllBelow<Renderer>(true))
        renderer->drawOrder -= 2 * ownLayer;  // the hero stands in front
}

void LoadPetPreview(const Ref<PetCollectData>& pet, const Ref<LoadModelLogic>& logic, Vector3 characterPos,
                    Vector3 rotation) {
    if (pet) LoadPetPreview(pet->PetConfigId, logic, characterPos, rotation);
}

Ref<GameObject> LoadPetPreview(const Ref<PetConfigId>& pet, const Ref<LoadModelLogic>& logic, Vector3 characterPos,
                               Vector3 rotation) {
    if (!pet) return {};
    auto& look = GetVisual(*pet);
    auto source = look.prefabPath.empty() ? nullptr : Assets::Load<GameObject>(look.GetPath());
    if (!source) return {};
    auto root = logic->ModelRoot();
    auto model = ui_services::Utils::AddChild(source, root);
    root->SetActive(true);
    logic->AnchorUIAndModelPosition(model);
    PlayIdle(model);
    for (auto& renderer : model->AllBelow<Renderer>(true)) renderer->drawOrder += ownLayer;
    const Vector3 beside = PlaceBesideHero(look);
    // Set after the anchoring, so this position is the one that stays.
    model->SetLocalPosition(characterPos + beside);
    // Only a pet on the ground casts a shadow. The exact comparison works because the clamp
    // assigns a plain 0.
    if (auto shadow = model->GetBelow<GroundShadow>()) shadow->onScreen = beside.y == 0;
    model->SetLocalEulerAngles(rotation);
    return model;
}

}
