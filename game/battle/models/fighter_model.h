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
bool IsAlive(const Ref<GameObject>& model);                 // whether the model's fighter is
bool HasFallen(const Ref<Entity>& fighter);                 // lies there, or is about to; false for none
bool IsBoss(const Ref<GameObject>& model);
Ref<GameObject> FeetOf(const Ref<GameObject>& model);  // its clips may lift them above its place; may be none
Ref<ClipPlayer> ClipsOf(const Ref<Entity>& fighter);   // none for a model without

// Another player's fighters may look just like the player's own. Only the picture shows where they stand.
void StandBehindHero(const Ref<Entity>& fighter);  // a row behind the hero, so that neither hides the other
Vector3 SeenAside(const Ref<GameObject>& model);   // how far from his place the fighter is drawn
void PutOn(const Ref<GameObject>& model, const Ref<GameObject>& effect);    // it is seen where the fighter is
void GoAlong(const Ref<GameObject>& model, const Ref<GameObject>& effect);  // it follows the fighter by itself
void EdgeAsOtherPlayer(const Ref<Entity>& fighter);                         // in light
void DyeAsHelper(const Ref<Entity>& fighter);
void DrawBehindHelpers(const Ref<Entity>& fighter);  // for a foe, who would hide them otherwise
void DrawBeforeHelpers(const Ref<Entity>& fighter);  // for a foe who falls, so that the player sees it

void Face(const Ref<Entity>& fighter, Direction direction);  // movement and model

}
