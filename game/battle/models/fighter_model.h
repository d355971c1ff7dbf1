#pragma once
#include "game/battle/world/entity.h"

namespace engine {
class ClipPlayer;
class GameObject;
}

// What others ask of the model that an entity has in the scene.
namespace battle {
enum class Direction : int;

const Ref<GameObject>& ModelOf(const Ref<Entity>& entity);  // of a fighter or a shot
bool IsAlive(const Ref<GameObject>& model);                 // whose fighter is
bool HasFallen(const Ref<Entity>& fighter);                 // lies there, or is about to; false for none
bool IsBoss(const Ref<GameObject>& model);
Ref<GameObject> FeetOf(const Ref<GameObject>& model);  // its clips may lift them above its place; may be none
Ref<ClipPlayer> ClipsOf(const Ref<Entity>& fighter);   // none for a model without

// Another player's fighters may look just like the player's own. Only the picture shows where they stand.
void StandBehindHero(const Ref<Entity>& fighter);                           // a row behind, so that he is never hidden
Vector3 SeenAside(const Ref<GameObject>& model);                            // how far from his place he is drawn
void PutOn(const Ref<GameObject>& model, const Ref<GameObject>& effect);    // what moves with him is seen where he is
void GoAlong(const Ref<GameObject>& model, const Ref<GameObject>& effect);  // it moves with him by itself
void EdgeAsOtherPlayer(const Ref<Entity>& fighter);                         // in light
void DyeAsHelper(const Ref<Entity>& fighter);
void DrawBehindHelpers(const Ref<Entity>& fighter);  // a foe, who else would hide them
void DrawBeforeHelpers(const Ref<Entity>& fighter);  // once he falls, so that one sees it

void Face(const Ref<Entity>& fighter, Direction direction);  // movement and model

}
