/*
 * Draws a fighter's body, head and weapon in a cursed or frozen material and gives the originals
 * back afterwards. Looks are kept in the order they came: PutOn appends one, TakeOff removes one,
 * and both then show the last in the list, or the saved originals when none is left. Materials are
 * loaded by request, so an arrival is checked against the list before it is worn. LentLook
 * remembers which model got a look, so that just this one is taken back.
 */
#include "game/battle/skills/modifiers/material_config.h"
#include "engine/core/guard.h"
#include "game/app/service.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/ui_services/assets_loader.h"

namespace battle {

static Registered<MaterialConfig> materialConfig;

namespace {

void FindIfMissing(Ref<Surface>& renderer, const Ref<GameObject>& model, std::string_view name) {
    if (renderer) return;
    if (Ref<GameObject> child = model->Find(name)) renderer = child->Get<Surface>();
}

// Saved only the first time: at a second look the renderer may already wear a look's copy, and
// saving that would lose the real original.
void SaveOnce(Ref<Material>& saved, const Ref<Surface>& renderer) {
    if (!saved && renderer) saved = renderer->SharedMaterial();
}

// A flash is written into the material, and would stay in the one that is laid aside.
void FinishFlash(const Ref<GameObject>& model) {
    if (auto cache = model->Get<CharacterObjectCaching>()) cache->ForceFinishFlash();
}

void Restore(const Ref<Surface>& renderer, const Ref<Material>& saved) {
    if (renderer && saved) renderer->SetMaterial(saved);
}

}

void MaterialConfig::PutOn(Look look) {
    FindRenderers();
    SaveOriginals();
    looks.push_back(look);
    ShowLatest();
}

void MaterialConfig::TakeOff(Look look) {
    // One entry goes, the latest of its kind, so equal looks from two lenders count singly. From
    // Cursed, Frozen, Cursed, taking off Cursed leaves Cursed, Frozen, and Frozen shows.
    auto latest = std::find(looks.rbegin(), looks.rend(), look);
    if (latest == looks.rend()) return;
    // The base of a reverse iterator lies one element further on, hence the step before it, which
    // makes erase hit the found element itself.
    looks.erase(std::next(latest).base());
    ShowLatest();
}

void MaterialConfig::FindRenderers() {
    FindIfMissing(bodyRenderer, gameObject, "body");
    FindIfMissing(headRenderer, gameObject, "head");
    FindIfMissing(weaponRenderer, gameObject, "weapon");
}

void MaterialConfig::SaveOriginals() {
    SaveOnce(originalWeaponMaterial, weaponRenderer);
    SaveOnce(originalBodyMaterial, bodyRenderer);
    SaveOnce(originalHeadMaterial, headRenderer);
}

void MaterialConfig::ShowLatest() {
    if (looks.empty()) ShowOriginal();
    else Load(looks.back());
}

void MaterialConfig::ShowOriginal() {
    FinishFlash(gameObject);
    Restore(headRenderer, originalHeadMaterial);
    Restore(bodyRenderer, originalBodyMaterial);
    Restore(weaponRenderer, originalWeaponMaterial);
}

void MaterialConfig::Load(Look look) {
    const std::string& path = look == Look::Cursed ? cursedMaterialPath : freezeMaterialPath;
    Callback<std::string> onFailure = [path](const std::string& error) {
        LogError("Error while load material of path {}. Detail: {}", path, error);
    };
    Callback<Ref<Object>> onSuccess(this, [this, look, onFailure](const Ref<Object>& asset) {
        // By now the look may be gone or covered: if Frozen came while Cursed was loading, the
        // cursed material is dropped here.
        if (looks.empty() || looks.back() != look) return;
        if (auto material = Cast<Material>(asset)) Wear(material);
        else onFailure("it is no material");
    });
    auto resources = app::Service::Get<app::DefaultSystem>()->GetSubSystem<ui_services::ResourcesSubSystem>();
    resources->Load(Make<ui_services::LoadAssetRequest>(path, onSuccess, onFailure));
}

// Each part gets a copy: the picture written into it is this fighter's alone.
void MaterialConfig::Wear(const Ref<Material>& loaded) {
    auto wear = [&](const Ref<Surface>& renderer, const Ref<Material>& original) {
        if (!renderer) return;
        Ref<Material> copy = Material::CopyOf(loaded);
        if (original) copy->SetTexture(baseTextureProperty, original->GetTexture(baseTextureProperty));
        renderer->SetMaterial(copy);
    };
    FinishFlash(gameObject);
    wear(bodyRenderer, originalBodyMaterial);
    wear(headRenderer, originalHeadMaterial);
    wear(weaponRenderer, originalWeaponMaterial);
}

void LentLook::PutOn(const Ref<GameObject>& on, Look lent) {
    look = lent;
    model = on->Get<MaterialConfig>();
    if (model) Guard(LogLevel::Error, [&] { model->PutOn(look); });
}

void LentLook::TakeOff() {
    // The model is let go before the call, so a second TakeOff does nothing and can't remove an
    // equal look that another lender put on.
    if (auto former = std::exchange(model, nullptr)) Guard(LogLevel::Error, [&] { former->TakeOff(look); });
}

}
