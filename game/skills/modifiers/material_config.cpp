/*
 * Swaps the materials on a fighter's body, head and weapon and puts the first ones back. Each
 * change finds the renderers, remembers their materials and then asks for the new one, which Wear
 * puts on when the load succeeds. The remembered materials serve twice: they lend their texture to
 * the copies, and they are what ChangeMaterialToOriginal restores.
 */
#include "game/skills/modifiers/material_config.h"
#include "game/app/service.h"
#include "game/battle/models/caching_component.h"
#include "game/ui_services/assets_loader.h"

namespace skills {

static Registered<MaterialConfig> materialConfig;

namespace {

// A renderer that is already set wins over the child of that name. Where the child is missing the
// field stays null, and the next change looks again.
void FindIfMissing(Ref<Surface>& renderer, const Ref<GameObject>& model, std::string_view name) {
    if (renderer) return;
    if (Ref<GameObject> child = model->Find(name)) renderer = child->Get<Surface>();
}

// Only the first material is kept. Going from cursed to frozen would otherwise save the cursed one
// as the original.
void SaveOnce(Ref<Material>& saved, const Ref<Surface>& renderer) {
    if (!saved && renderer) saved = renderer->SharedMaterial();
}

// A flash is written into the material, and would stay in the one that is laid aside.
void FinishFlash(const Ref<GameObject>& model) {
    if (auto cache = model->Get<battle::CharacterObjectCaching>()) cache->ForceFinishFlash();
}

// Does nothing for a part that is missing or was never changed.
void Restore(const Ref<Surface>& renderer, const Ref<Material>& saved) {
    if (renderer && saved) renderer->SetMaterial(saved);
}

}

void MaterialConfig::ChangeMaterialToCursed() {
    FindRenderers();
    ChangeMaterial(cursedMaterialPath, true);
}

void MaterialConfig::ChangeMaterialToFreeze() {
    FindRenderers();
    ChangeMaterial(freezeMaterialPath, true);
}

void MaterialConfig::ChangeMaterialToOriginal() {
    FindRenderers();
    FinishFlash(gameObject);
    Restore(headRenderer, originalHeadMaterial);
    Restore(bodyRenderer, originalBodyMaterial);
    Restore(weaponRenderer, originalWeaponMaterial);
}

void MaterialConfig::FindRenderers() {
    FindIfMissing(bodyRenderer, gameObject, "body");
    FindIfMissing(headRenderer, gameObject, "head");
    FindIfMissing(weaponRenderer, gameObject, "weapon");
}

void MaterialConfig::ChangeMaterial(const std::string& materialPath, bool weaponAlso) {
    try {
        // Saved before the load is asked for, because Wear reads the originals' textures when the
        // answer comes.
        SaveOnce(originalWeaponMaterial, weaponRenderer);
        SaveOnce(originalBodyMaterial, bodyRenderer);
        SaveOnce(originalHeadMaterial, headRenderer);
        Callback<std::string> onFailure = [materialPath](const std::string& error) {
            LogError("Error while load material of path {}. Detail: {}", materialPath, error);
        };
        Callback<Ref<Object>> onSuccess(this, [this, weaponAlso, onFailure](const Ref<Object>& asset) {
            // An asset of another type takes the same path as a failed load: it is logged, and the
            // fighter keeps its look.
            if (auto material = Cast<Material>(asset)) Wear(material, weaponAlso);
            else onFailure("it is no material");
        });
        auto resources = app::Service::Get<app::DefaultSystem>()->GetSubSystem<ui_services::ResourcesSubSystem>();
        resources->Load(Make<ui_services::LoadAssetRequest>(materialPath, onSuccess, onFailure));
    } catch (const std::exception& error) {
        LogError("{}", ErrorText(error));
    }
}

// Each part gets a copy: the picture written into it is this fighter's alone.
void MaterialConfig::Wear(const Ref<Material>& loaded, bool weaponAlso) {
    auto wear = [&](const Ref<Surface>& renderer, const Ref<Material>& original) {
        if (!renderer) return;
        Ref<Material> copy = Material::CopyOf(loaded);
        // Without an original the copy keeps the texture it was loaded with.
        if (original) copy->SetTexture(baseTextureProperty, original->GetTexture(baseTextureProperty));
        renderer->SetMaterial(copy);
    };
    FinishFlash(gameObject);
    wear(bodyRenderer, originalBodyMaterial);
    wear(headRenderer, originalHeadMaterial);
    if (weaponAlso) wear(weaponRenderer, originalWeaponMaterial);
}

}
