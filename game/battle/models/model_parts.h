#pragma once
#include "engine/render/clips.h"

// What the templates of models say about themselves.
namespace battle {
using namespace engine;

// On a part of a model: the effects that belong to it.
class ModelEffectEditor : public Component {
    RECORD(ModelEffectEditor, Component)
    FIELD(std::vector<Ref<GameObject>>, fx);
    FIELD(std::vector<Ref<GameObject>>, fxShowOff);  // only where the model is shown off
};

// Below a monster with a skeletal player: the clips that it is to use.
class CacheSkeledataAssets : public Component {
    RECORD(CacheSkeledataAssets, Component)
    FIELD(Ref<ClipSet>, SkeletonDataAsset);
};

std::string GetCharacterPrefabPath(int groupId, int subId);  // of heroes and monsters alike

}
