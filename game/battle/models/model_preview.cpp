/*
 * Puts a model on show that can be turned and tapped. OnStart looks for a box collider above and a
 * clip player below this object and works with whichever it finds: without the collider no touch
 * is registered, without the player taps do nothing. Drags turn the object, taps walk through the
 * clip list, and a timer in OnFrame queues the idle clip if that is not playing.
 */
#include "game/battle/models/model_preview.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/render/clips.h"
#include "engine/scene/physics.h"
#include "engine/ui/touch.h"

namespace battle {

static const Registered<ModelPreview> preview;

static Random whims;  // a look, not a rule

static constexpr const char* animationName[] = {ModelPreview::ANIMATION_DEFAULT, "Attack1", "Attack2", "Attack3",
                                                "Attack4"};

void ModelPreview::OnEnable() {
    View::OnEnable();
    count = 0;
}

void ModelPreview::OnStart() {
    View::OnStart();
    boxCollider = GetAbove<BoxCollider>();
    if (boxCollider) FeelTouches();
    animation = GetBelow<ClipPlayer>();
    if (animation) animation->Play(ANIMATION_START);
}

void ModelPreview::FeelTouches() {
    auto area = TouchArea::Of(boxCollider->gameObject);
    area->size = {boxCollider->Size().x, boxCollider->Size().y};
    area->center = {boxCollider->Center().x, boxCollider->Center().y};
    area->onDrag.Add(this, &ModelPreview::Drag);
    area->onClick.Add(this, &ModelPreview::Tap);
}

void ModelPreview::OnFrame() {
    // The delay starts at 0, so the first frame that takes any time already draws a new wait.
    delayAutoPlay -= Time::Delta();
    if (delayAutoPlay >= 0) return;
    delayAutoPlay = float(whims.Range(5, 8));
    if (animation && !animation->Playing(ANIMATION_DEFAULT)) animation->Queue(ANIMATION_DEFAULT, FADE_TIME);
}

void ModelPreview::Drag(Ref<GameObject>, Vector2 by) { gameObject->Rotate({0, -1, 0}, by.x, true); }

void ModelPreview::Tap() {
    // A tap during a blow is dropped; one during the idle clip or after a finished clip counts.
    if (!animation || (animation->Playing() && !animation->Playing(ANIMATION_DEFAULT))) return;
    // The idle clip is entry 0, so after Attack4 the count wraps from 4 to 0 and that tap fades to
    // idle.
    count = (count + 1) % int(std::size(animationName));
    // The count has already moved on, so a missing clip costs one tap and the next tries its
    // successor.
    if (!animation->Find(animationName[count])) return;
    animation->CrossFade(animationName[count], FADE_TIME);
    if (count > 0 && whims.Range(0, 2) < 1) animation->Queue(ANIMATION_DEFAULT, FADE_TIME);
}

void ModelPreview::OnDestroy() {
    // A collider on another object would stay behind when this one goes.
    if (boxCollider && boxCollider->gameObject != gameObject) boxCollider->Remove();
    View::OnDestroy();
}

}
