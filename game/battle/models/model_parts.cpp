#include "game/battle/models/model_parts.h"

namespace battle {

static Registered<ModelEffectEditor> modelEffectEditor;
static Registered<CacheSkeledataAssets> cacheSkeledataAssets;

std::string GetCharacterPrefabPath(int groupId, int subId) {
    return fmt::format("Characters/Group_{0}/{1}/{0}_{1}_Prefab", groupId, subId);
}

}
