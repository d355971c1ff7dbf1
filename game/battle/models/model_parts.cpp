/*
 * Gives components on model templates their behaviour in each frame, stores inactive copies of
 * models, and builds the path of a character's prefab.
 */
#include "game/battle/models/model_parts.h"
#include "engine/render/model.h"

namespace battle {

static Registered<ModelEffectEditor, ColorConfig, WingFolding, ForceEntityLayer, MainCharInstanceCache,
                  CacheSkeledataAssets>
    registered;

void WingFolding::OnLateFrame() {
    constexpr float beginsAt = 0.5f, foldedWidth = 0.2f;
    auto joint = gameObject->Parent();
    auto bone = joint ? joint->Get<Bone>() : nullptr;
    if (!bone) return;
    const float side = bone->stretch.x < 0 ? -1.0f : 1.0f;
    const float chestUpwards = side * joint->Right().y;
    // Up to 0.5 the wings keep their full width. At 0.75 they are half folded, which gives a width
    // of 0.6, and at 1 it is 0.2.
    const float folded = std::clamp((chestUpwards - beginsAt) / (1 - beginsAt), 0.0f, 1.0f);
    gameObject->SetLocalScale({side * std::lerp(1.0f, foldedWidth, folded), 1, 1});
}

void ForceEntityLayer::OnFrame() {
    if (gameObject->layer != layerName) gameObject->SetLayer(layerName, false);
}

void MainCharInstanceCache::Add(const std::string& resourcesPath, const Ref<GameObject>& source) {
    // The first copy for a path stays; a later source for the same path is ignored, as is a null
    // one.
    if (source && !cache.Contains(resourcesPath)) cache[resourcesPath] = CopyInactive(source, gameObject);
}

std::string GetCharacterPrefabPath(int groupId, int subId) {
    return fmt::format("Characters/Group_{0}/{1}/{0}_{1}_Prefab", groupId, subId);
}

}
