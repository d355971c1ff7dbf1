#pragma once
#include "engine/render/render.h"
#include "game/battle/terms/damage_terms.h"
#include "game/battle/world/entity.h"

namespace battle {

class ColliderConfigData;
struct FlashInfo;

// On a fighter's model: where its head, body and feet are, what draws it, and its flashes.
class CharacterObjectCaching : public Component {
    RECORD(CharacterObjectCaching, Component)
    static Ref<CharacterObjectCaching> Of(const Ref<GameObject>& model);  // added and initialised when it has none
    void Init();

    Ref<GameObject> headPivot;
    Vector3 GetHeadPivotPosition() const;
    Vector3 GetBodyPosition() const;
    Vector3 GetFootPivotPosition() const { return gameObject->Position(); }

    Ref<Renderer> GetRenderer() const;  // the first
    std::vector<Ref<Material>> GetMaterials(bool updateWeapon);
    void SetMaterials(const std::vector<Ref<Material>>& materials, bool updateWeapon);  // each for its namesake

    // A flash that is running isn't replaced.
    void SetHitFlash(FlashType type);
    float SetImmuneFlash();  // its seconds
    void ForceFinishFlash();
    bool availableImmuneFlash = true;

protected:
    void OnFrame() override;
    void OnDisable() override;

private:
    struct RimInfo {
        Ref<Material> material;
        Color color;
        float scale;
    };
    void Select(bool updateWeapon);
    void Paint(float strength);
    void RememberRimLight(const Ref<Material>& material);
    void RestoreRimLight();

    Ref<ColliderConfigData> colliderConfigData;
    std::vector<Ref<Renderer>> renderers, selected;
    const FlashInfo* flash = nullptr;
    float flashTime = 0, vigour = 1;
    double flashedAt = -INFINITY;
    bool isInFlash = false, hasSelected = false;
    std::vector<RimInfo> cacheRimInfos;  // of what the running flash has painted
};

// Finds the cache from the fighter's entity, whichever model he wears.
class CachingComponent : public IComponent {
public:
    explicit CachingComponent(Ref<CharacterObjectCaching> cache) : cache(std::move(cache)) {}
    Ref<CharacterObjectCaching> cache;
    void UpdateCharacterObjectCaching(const Ref<GameObject>& model) { cache = CharacterObjectCaching::Of(model); }

    Ref<GameObject> GetHeadPivot() const { return cache->headPivot; }
    Vector3 GetBodyPosition() const { return cache->GetBodyPosition(); }
    Vector3 GetFootPivotPosition() const { return cache->GetFootPivotPosition(); }
    Vector3 GetSpinePosition() const;

    Ref<Renderer> GetRenderer() const { return cache->GetRenderer(); }
    std::vector<Ref<Material>> GetMaterials(bool updateWeapon) { return cache->GetMaterials(updateWeapon); }
    void SetMaterials(const std::vector<Ref<Material>>& materials, bool updateWeapon);

    void SetHitFlash(FlashType type);
    void ForceFinishFlash() { cache->ForceFinishFlash(); }
    void EnableFlashHit() { hasFlashHit = true; }
    void DisableFlashHit() { hasFlashHit = false; }
    void DisableImmuneFlash() { cache->availableImmuneFlash = false; }

private:
    bool hasFlashHit = true;
};

}
