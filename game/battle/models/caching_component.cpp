/*
 * Finds the head and body positions and the renderers of a fighter's model, and runs its flashes.
 * Init gathers the renderers, Select narrows them to those that materials and flashes apply to,
 * and that selection is kept until Init or SetMaterials renews it. SetHitFlash only starts a
 * flash; OnFrame then paints its curve into the selected materials until its time is up. The rim
 * light is remembered before an immune flash first writes to it and put back at the end.
 * CachingComponent gives the entity access to all this.
 */
#include "game/battle/models/caching_component.h"
#include "engine/render/clips.h"
#include "engine/render/model.h"
#include "game/battle/battle_utils.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_controller.h"
#include "game/battle/terms/hud_config.h"

namespace battle {

namespace {

Registered<CharacterObjectCaching> characterObjectCaching;

struct FlashKeys {
    const char* color;
    const char* strength;
};
constexpr FlashKeys coverKeys{"_flashColor", "_flashValue"};
constexpr FlashKeys rimKeys{"_rimlightcolor", "_rimlightscale"};

// A part of the name is enough and case counts: "body_01" matches, "Body" doesn't.
bool NamesTheBody(std::string_view name) {
    return std::ranges::any_of(std::array{"helmet", "chestArmor", "body", "head"},
                               [name](const char* part) { return name.find(part) != name.npos; });
}

bool DrawsTheBody(const Renderer& renderer) {
    const auto& material = renderer.SharedMaterial();
    return NamesTheBody(renderer.gameObject->name) || (material && NamesTheBody(material->name));
}

template <class Visit>
void ForEachMaterial(const std::vector<Ref<Renderer>>& renderers, Visit visit) {
    for (const auto& renderer : renderers)
        for (int slot = 0; renderer && slot < int(renderer->materials.size()); ++slot)
            if (renderer->materials[slot]) visit(renderer->OwnMaterial(slot));
}

}

Ref<CharacterObjectCaching> CharacterObjectCaching::Of(const Ref<GameObject>& model) {
    auto cache = model->GetOrAdd<CharacterObjectCaching>();
    // A missing headPivot is the sign that Init hasn't run yet.
    if (!cache->headPivot) cache->Init();
    return cache;
}

void CharacterObjectCaching::Init() {
    // Must be read before the pivot is placed, as GetHeadPivotPosition falls back to the model's
    // own position without it. A further Init keeps the pivot but gathers the renderers anew.
    colliderConfigData = Get<ColliderConfigData>();
    if (!headPivot) headPivot = GameObject::New("HeadPivot", gameObject);
    headPivot->SetPosition(GetHeadPivotPosition());

    auto surfaces = gameObject->AllBelow<Surface>();
    renderers.assign(surfaces.begin(), surfaces.end());
    // Other renderers count only on a model that has no Surface at all.
    if (renderers.empty()) renderers = gameObject->AllBelow<Renderer>();
    hasSelected = false;
}

Vector3 CharacterObjectCaching::GetHeadPivotPosition() const {
    if (!colliderConfigData) return gameObject->Position();
    return colliderConfigData->GetHeadSphere().PositionOn(*gameObject) + Vector3(0, colliderConfigData->radius);
}

Vector3 CharacterObjectCaching::GetBodyPosition() const {
    if (!colliderConfigData) return gameObject->Position();
    return colliderConfigData->GetBodySphere().PositionOn(*gameObject);
}

Ref<Renderer> CharacterObjectCaching::GetRenderer() const { return renderers.empty() ? nullptr : renderers.front(); }

void CharacterObjectCaching::Select(bool updateWeapon) {
    // A model drawn by a single renderer or with a SkeletalPlayer isn't sorted by names: all of it
    // is selected, a weapon included, even when updateWeapon is false.
    bool whole = renderers.size() == 1 || GetBelow<SkeletalPlayer>();
    selected.clear();
    for (const auto& renderer : renderers) {
        if (!renderer) continue;
        bool weapon = renderer->gameObject->name.find("weapon") != std::string::npos;
        if (whole || DrawsTheBody(*renderer) || (updateWeapon && weapon)) selected.push_back(renderer);
    }
    hasSelected = true;
}

std::vector<Ref<Material>> CharacterObjectCaching::GetMaterials(bool updateWeapon) {
    if (!hasSelected) Select(updateWeapon);
    std::vector<Ref<Material>> materials;
    ForEachMaterial(selected, [&](const Ref<Material>& material) { materials.push_back(material); });
    return materials;
}

void CharacterObjectCaching::SetMaterials(const std::vector<Ref<Material>>& materials, bool updateWeapon) {
    if (isInFlash) Paint(0);  // or those that are put aside would return flashing
    // Comes after the Paint above, which has to reach the materials of the old selection.
    Select(updateWeapon);
    // Materials are matched by name; those with no namesake among the offered stay, and of two
    // offered under one name the last wins.
    for (const auto& renderer : selected)
        for (Ref<Material>& worn : renderer->materials)
            for (const auto& offered : materials)
                if (worn && offered && offered->name == worn->name) worn = offered;
}

// Hits in quick succession flash weakly, or the fighter would stay white, and a boss's wind-up couldn't be seen.
void CharacterObjectCaching::SetHitFlash(FlashType type) {
    constexpr float weak = 0.4f;
    if (isInFlash) return;
    const float again = IsBoss(gameObject) ? 0.7f : 0.25f;  // the blows of a combo are farther apart
    const bool isHit = type != FlashType::Spawn && type != FlashType::Immune;
    // If a second hit starts a flash 0.5 s after the first, a boss gets 0.4 of the strength, as
    // 0.5 < 0.7, and another fighter the full one, as 0.5 is not below 0.25. Weak flashes move
    // flashedAt on too, so a steady stream of hits stays weak. The very first is strong, because
    // flashedAt begins at minus infinity.
    vigour = isHit && Time::Now() - flashedAt < again ? weak : 1;
    flashedAt = Time::Now();
    flash = Assets::Settings<HUDConfig>()->GetFlashInfoByType(type);
    // A type without a FlashInfo starts nothing, and OnFrame may rely on `flash` while isInFlash
    // is set.
    isInFlash = flash != nullptr;
    flashTime = 0;
}

float CharacterObjectCaching::SetImmuneFlash() {
    if (!availableImmuneFlash) return 0;
    SetHitFlash(FlashType::Immune);
    return flash ? flash->duration : 0;
}

void CharacterObjectCaching::ForceFinishFlash() {
    isInFlash = false;
    // `flash` stays set after a flash has ended, so this also clears what its last picture left.
    // The rim light is restored afterwards, since Paint(0) writes to the same keys in an immune
    // flash.
    if (flash) Paint(0);
    RestoreRimLight();
}

void CharacterObjectCaching::OnFrame() {
    if (!isInFlash || BattleUtils::IsPaused()) return;
    flashTime += Time::Delta();
    // With a duration of 0.2, a flashTime of 0.05 reads the curve at 0.25, and 0.22 reads it at 1.
    // So the end of the curve is painted once before the flash stops, and a duration of 0 is never
    // divided by.
    Paint(vigour * flash->curve.At(flashTime < flash->duration ? flashTime / flash->duration : 1));
    if (flashTime <= flash->duration) return;
    isInFlash = false;
    RestoreRimLight();
}

// A monster's model may serve another one next.
void CharacterObjectCaching::OnDisable() {
    if (isInFlash) ForceFinishFlash();
}

void CharacterObjectCaching::Paint(float strength) {
    if (!hasSelected) Select(false);
    const bool isRim = flash->type == FlashType::Immune;
    const FlashKeys& keys = isRim ? rimKeys : coverKeys;
    ForEachMaterial(selected, [&](const Ref<Material>& material) {
        // Has to come before the writes below, which overwrite what is to be restored.
        if (isRim) RememberRimLight(material);
        // The material's own alpha is kept where it has the colour; only the other channels come
        // from the flash.
        float alpha = material->Has(keys.color) ? material->GetColor(keys.color).a : flash->color.a;
        material->SetColor(keys.color, flash->color.WithAlpha(alpha));
        material->SetFloat(keys.strength, strength);
    });
}

// A fighter may be given other materials in the middle of a flash, so they are remembered one by one.
void CharacterObjectCaching::RememberRimLight(const Ref<Material>& material) {
    // Only the first sight of a material counts: in the next picture it already carries the
    // flash's values, and those would be restored as its own.
    if (std::ranges::count(cacheRimInfos, material, &RimInfo::material) > 0) return;
    cacheRimInfos.push_back({material, material->GetColor(rimKeys.color), material->GetFloat(rimKeys.strength)});
}

void CharacterObjectCaching::RestoreRimLight() {
    // The list is emptied as it is read, so the next immune flash remembers the values afresh.
    for (const RimInfo& rim : std::exchange(cacheRimInfos, {})) {
        rim.material->SetColor(rimKeys.color, rim.color);
        rim.material->SetFloat(rimKeys.strength, rim.scale);
    }
}

Vector3 CachingComponent::GetSpinePosition() const {
    auto spine = cache->gameObject->FindDeep("spine01_joint");
    return spine ? spine->Position() : GetBodyPosition();
}

// A flash writes its colour with every picture, so new materials need no telling.
void CachingComponent::SetMaterials(const std::vector<Ref<Material>>& materials, bool updateWeapon) {
    cache->SetMaterials(materials, updateWeapon);
}

void CachingComponent::SetHitFlash(FlashType type) {
    // This switch holds back only flashes asked for through the component; SetImmuneFlash on the
    // cache has availableImmuneFlash instead.
    if (hasFlashHit) cache->SetHitFlash(type);
}

}
