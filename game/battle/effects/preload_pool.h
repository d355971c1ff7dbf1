#pragma once
#include "engine/scene/scene.h"

namespace battle {
using namespace engine;

// A resource path with its template, or with a copy of that.
struct PrefabItem {
    std::string prefabPath;
    Ref<GameObject> prefab;
};

// Loads the templates of a battle's skills before it begins, so that no step has to.
class PreloadPool : public RegionObject {
public:
    // Without paths it is complete at once.
    explicit PreloadPool(Callback<> onPreloadComplete = {}, std::vector<std::string> prefabPaths = {});
    // Begins a new pass over the old paths and these.
    void AddPreload(const std::vector<std::string>& paths, Callback<> onComplete);
    void Preload();  // once for each pass; a path that fails is logged and counts as answered

    Ref<GameObject> GetPrefabByPath(std::string_view prefabPath) const;   // raises until it has arrived
    Ref<GameObject> FindPrefabByPath(std::string_view prefabPath) const;  // none until then
    std::vector<PrefabItem> ReadyItems() const { return readyItems; }     // in order of arrival

private:
    void OnAnswer(int ofPass, const PrefabItem& item);
    void Complete();

    Callback<> onPreloadComplete;
    std::vector<std::string> definitions;
    std::vector<PrefabItem> readyItems;
    int pass = 0;
    std::size_t answered = 0;
    bool begun = false;
};

}
