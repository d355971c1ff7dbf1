#pragma once
#include "engine/scene/assets.h"
#include "game/app/system.h"

namespace ui_services {
using namespace engine;

// One asset on its way. Exactly one of success and failure is called, unless the scene changes first; a setter replaces
// its callback.
class LoadAssetRequest : public Object {
public:
    explicit LoadAssetRequest(std::string resourcePath, Callback<Ref<Object>> success,
                              Callback<std::string> failure = {})
        : resourcePath(std::move(resourcePath)),
          assetSuccessDelegate(std::move(success)),
          assetFailureDelegate(std::move(failure)) {}
    Ref<LoadAssetRequest> AddAssetSuccessDelegate(Callback<Ref<Object>> success) {
        assetSuccessDelegate = std::move(success);
        return this;
    }
    Ref<LoadAssetRequest> AddAssetFailureDelegate(Callback<std::string> failure) {
        assetFailureDelegate = std::move(failure);
        return this;
    }
    Ref<LoadAssetRequest> AddAssetProgressDelegate(Callback<std::string, float> progress) {
        assetProgressDelegate = std::move(progress);
        return this;
    }

    std::string resourcePath;
    Callback<Ref<Object>> assetSuccessDelegate;
    Callback<std::string> assetFailureDelegate;          // with the path
    Callback<std::string, float> assetProgressDelegate;  // 0 to 1
};

// Several assets, loaded one after another; the first failure ends the row.
class LoadMultiAssetsRequest : public Object {
public:
    explicit LoadMultiAssetsRequest(std::vector<Ref<LoadAssetRequest>> request) : request(std::move(request)) {}
    Ref<LoadMultiAssetsRequest> AddAssetCompleteDelegate(Callback<> complete) {
        MultiAssetsCompleteDelegate = std::move(complete);
        return this;
    }
    Ref<LoadMultiAssetsRequest> AddAssetFailureDelegate(Callback<std::string> failure) {
        AssetFailureDelegate = std::move(failure);
        return this;
    }

    std::vector<Ref<LoadAssetRequest>> request;
    Callback<> MultiAssetsCompleteDelegate;
    Callback<std::string> AssetFailureDelegate;
};

// Loads assets for the features; what was loaded once is at hand for the rest of the run.
class ResourcesSubSystem : public app::SubSystem {
public:
    void Load(const Ref<LoadAssetRequest>& request);
    void Load(const Ref<LoadMultiAssetsRequest>& request);
    template <class T>
    Ref<T> Load(std::string_view resourcesPath) {
        return Assets::Load<T>(resourcesPath);
    }

private:
    Routine Run(Ref<LoadAssetRequest> request);
    Routine Run(Ref<LoadMultiAssetsRequest> request);
};

// Makes sure at the title screen that all assets are on the device.
class AbsLoadAssetControlLogic : public Object {
public:
    virtual void LoadAssets(Callback<> onFinish) = 0;
};
class ResourcesLoadAssetControlLogic : public AbsLoadAssetControlLogic {
public:
    void LoadAssets(Callback<> onFinish) override { onFinish(); }  // they shipped with the game
};

}
