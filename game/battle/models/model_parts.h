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

// On a piece of armour: the colour of its wearer's afterimages.
class ColorConfig : public Component {
    RECORD(ColorConfig, Component)
    FIELD(Color, color);
};

// On wings that hang on a joint: they turn round when it is mirrored, and fold while their wearer lies on his back.
class WingFolding : public Component {
    RECORD(WingFolding, Component)
protected:
    void OnLateFrame() override;
};

// Keeps its object on one layer, whatever is done to the model above it.
class ForceEntityLayer : public Component {
    RECORD(ForceEntityLayer, Component)
    FIELD(Layer, layerName) = Layer::Default;

protected:
    void OnFrame() override;
};

// Keeps hidden copies of models, by their paths.
class MainCharInstanceCache : public Component {
    RECORD(MainCharInstanceCache, Component)
    static inline Ref<MainCharInstanceCache> instance;
    Dictionary<std::string, Ref<GameObject>> cache;
    void Add(const std::string& resourcesPath, const Ref<GameObject>& source);

protected:
    void OnCreate() override { instance = this; }
};

// Below a monster with a skeletal player: the clips that it is to use.
class CacheSkeledataAssets : public Component {
    RECORD(CacheSkeledataAssets, Component)
    FIELD(Ref<ClipSet>, SkeletonDataAsset);
};

std::string GetCharacterPrefabPath(int groupId, int subId);  // of heroes and monsters alike

}
