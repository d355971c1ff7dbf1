/*
 * Loads a list of prefabs in the background and reports once when every path has been answered.
 * AddPreload only prepares a new pass, and Preload has to be called to begin it. Each answer
 * carries the number of its pass, and the getters find only what has arrived in the present one.
 */
#include "game/battle/effects/preload_pool.h"

namespace battle {

PreloadPool::PreloadPool(Callback<> onComplete, std::vector<std::string> prefabPaths)
    : onPreloadComplete(std::move(onComplete)), definitions(std::move(prefabPaths)) {
    // The callback then runs inside the constructor, before the caller holds the pool.
    if (definitions.empty()) Preload();
}

void PreloadPool::AddPreload(const std::vector<std::string>& paths, Callback<> onComplete) {
    onPreloadComplete = std::move(onComplete);
    definitions.insert(definitions.end(), paths.begin(), paths.end());
    readyItems.clear();
    answered = 0;
    begun = false;
    ++pass;
}

void PreloadPool::Preload() {
    if (std::exchange(begun, true)) return;
    if (definitions.empty()) return Complete();
    for (const std::string& path : std::vector(definitions)) {  // the last answer may already begin another pass
        auto answer = [this, path, ofPass = pass](const Ref<GameObject>& prefab) { OnAnswer(ofPass, {path, prefab}); };
        Assets::LoadInBackground<GameObject>(path, {this, answer}, {this, [answer] { answer(nullptr); }});
    }
}

void PreloadPool::OnAnswer(int ofPass, const PrefabItem& item) {
    // Late answers of an earlier pass would otherwise complete this one too early.
    if (ofPass != pass) return;
    if (item.prefab) readyItems.push_back(item);
    else LogError("Cannot preload '{}'", item.prefabPath);
    if (++answered == definitions.size()) Complete();
}

// The member is emptied before the call, so the callback may itself call AddPreload and leave a
// new one there.
void PreloadPool::Complete() { std::exchange(onPreloadComplete, {})(); }

Ref<GameObject> PreloadPool::FindPrefabByPath(std::string_view prefabPath) const {
    auto found = std::ranges::find(readyItems, prefabPath, &PrefabItem::prefabPath);
    return found == readyItems.end() ? nullptr : found->prefab;
}

Ref<GameObject> PreloadPool::GetPrefabByPath(std::string_view prefabPath) const {
    if (auto prefab = FindPrefabByPath(prefabPath)) return prefab;
    // A path whose loading failed ends here too.
    Raise(ErrorKind::MissingKey,
          fmt::format(
              "Cannot find prefab for path '{}'. Maybe it's not configured in definitions or Preload() is not called?",
              prefabPath));
}

}
