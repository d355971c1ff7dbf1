#include "game/battle/models/model_parts.h"

namespace battle {

static Registered<ModelEffectEditor, ColorConfig, MainCharInstanceCache, CacheSkeledataAssets> registered;

void MainCharInstanceCache::Add(const std::string& resourcesPath, const Ref<GameObject>& source) {
    if (source && !cache.Contains(resourcesPath)) cache[resourcesPath] = CopyInactive(source, gameObject);
}

std::string GetCharacterPrefabPath(int groupId, int subId) {
    return fmt::format("Characters/Group_{0}/{1}/{0}_{1}_Prefab", groupId, subId);
}

}
