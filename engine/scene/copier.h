#pragma once
#include "engine/scene/scene.h"
#include <unordered_map>

namespace engine {

std::vector<Ref<GameObject>>& Siblings(GameObject* parent);  // none: the scene's roots

// Copies one tree of objects.
class Copier {
public:
    Ref<GameObject> Run(const Ref<GameObject>& source, const Ref<GameObject>& parent, bool inactive);
    Ref<GameObject> Apart(const Ref<GameObject>& source);  // belongs to no scene yet and sleeps
private:
    Ref<GameObject> Make(const GameObject& from);
    void Fields(const Component& from, Component& to);
    std::unordered_map<const Object*, Object*> copies;
    std::vector<std::pair<const Component*, Component*>> fields;
};

}
