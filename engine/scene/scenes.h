#pragma once
#include "engine/scene/scene.h"

namespace engine {

// A scene on its way; it waits at 0.9 until it may be activated.
class SceneLoad : public Object {
public:
    float progress = 0;
    bool allowActivation = true;
    bool done = false;
};

// The scene now open. A switch happens at the beginning of the next frame.
class Scenes {
public:
    static void Load(std::string_view name);
    static void Load(int index);
    static Ref<SceneLoad> LoadInBackground(std::string_view name);
    static const std::string& Active();  // "" before the first
    static int ActiveIndex();
    static bool Changing();  // from the request for another scene until it is open
    static inline CallbackList<int> onLoaded;
    static const std::vector<Ref<GameObject>>& Roots();  // of the scene, then the objects kept through scenes
    static Ref<GameObject> Find(std::string_view name);  // any active object; "a/b" from a root
    template <class T>
    static Ref<T> First(bool inactive = false) {
        for (const Ref<GameObject>& r : Roots())
            if (auto found = r->GetBelow<T>(inactive)) return found;
        return {};
    }
    template <class T>
    static std::vector<Ref<T>> All(bool inactive = false) {
        std::vector<Ref<T>> all;
        for (const Ref<GameObject>& r : std::vector(Roots()))
            for (auto& found : r->AllBelow<T>(inactive)) all.push_back(found);
        return all;
    }
    static inline CallbackList<> onClosing;  // the old scene can still be read
    static void Close();                     // ends the scene now; for the loop and for tests
private:
    friend class Loop;
    friend class GameObject;
    static void Switch();  // carries out a due switch
};

}
