#pragma once
#include "engine/scene/scene.h"
#include "game/records/items/pet.h"

namespace battle {
class LoadModelLogic;
}
namespace player_data {
class MainCharacterData;
}

// A pet's figure beside a hero who is shown in the interface, given his local position and angles.
// Without a pet, or without its figure, nothing happens.
namespace items::PetUtilities {

void LoadPetPreview(const player_data::MainCharacterData& hero, const Ref<battle::LoadModelLogic>& logic,
                    Vector3 characterPos, Vector3 rotation);  // the one that is out with him
void LoadPetPreview(const Ref<PetCollectData>& pet, const Ref<battle::LoadModelLogic>& logic, Vector3 characterPos,
                    Vector3 rotation);
Ref<GameObject> LoadPetPreview(const Ref<PetConfigId>& pet, const Ref<battle::LoadModelLogic>& logic,
                               Vector3 characterPos, Vector3 rotation);  // or none

// The hero's own pet in a narrow panel: a step behind him or over his shoulder, so that it hides nothing of him.
void LoadPetBeside(const Ref<GameObject>& model, const Ref<GameObject>& modelRoot,
                   const player_data::MainCharacterData& hero);

}
