#pragma once
#include "engine/core/callback.h"
#include "engine/scene/scene.h"

// Effects that come by their path, and souls.
namespace battle {
using namespace engine;

// Answers at once with an empty object, below which the effect hangs itself when it has loaded; with none for an empty
// path or an effect that is played too often. An effect that arrives after its object was destroyed is dropped.
Ref<GameObject> SpawnEffect(const std::string& path, const Vector3& position,
                            Callback<bool, Ref<GameObject>> callback = {});
void Recycle(const Ref<GameObject>& object);  // into the effect pool, if it is from there

// Souls that fly from a place to a fighter, or to the hero; 0 asks for two to four.
void DropSoul(const Vector3& dropPosition, const Vector3& offset, const Ref<GameObject>& target, int souls);
void DropSoul2(const Vector3& dropPosition, const Vector3& offset, const Ref<GameObject>& target, int souls);
void DropSoulToMainCharacter(const Vector3& dropPosition, int souls);
void DropSoul2ToMainCharacter(const Vector3& dropPosition, int souls);

}
