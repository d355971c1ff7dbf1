/*
 * Fits a model root into the rectangle of this object's widget, anew in every late frame. Room
 * turns the widget's corners into the space of the models' camera, Measure takes the extent of the
 * surfaces below the root, and OnLateFrame derives scale and position from the two. The extent is
 * kept until the list of surfaces changes, so a moving pose does not resize the model.
 */
#include "game/battle/models/model_stage.h"
#include "engine/render/camera.h"
#include "engine/ui/widgets.h"
#include "game/battle/models/model_loading.h"

namespace battle {

static const Registered<ModelStage> stage;

Ref<GameObject> ModelStage::Root() const {
    if (ownRoot) return ownRoot;
    return isSecond ? GetCharacterModelRoot2() : GetCharacterModelRoot();
}

// The widget, as the camera of the models sees it.
Bounds ModelStage::Room(const Ref<GameObject>& root) const {
    const Rect area = Get<Widget>()->Area();
    Bounds room;
    for (Vector3 corner : {Vector3{area.x, area.y, 0}, Vector3{area.x + area.width, area.y + area.height, 0}}) {
        const Vector3 seen = Camera::For(gameObject->layer)->WorldToViewport(gameObject->World().Point(corner));
        room.Add(Camera::For(root->layer)->ViewportToWorld(seen));
    }
    return room;
}

void ModelStage::Measure(const Ref<GameObject>& root) {
    auto surfaces = root->AllBelow<Surface>();
    if (surfaces == measured) return;
    // A root hidden at scale 0 has no inverse, so the scale must be 1 before the extents are
    // taken.
    root->SetLocalScale({1, 1, 1});
    extent = {};
    for (auto& surface : surfaces) extent.Add(surface->Extent(root->World().Inverse()));
    measured = std::move(surfaces);
}

void ModelStage::OnLateFrame() {
    auto root = fitted = Root();
    const bool isArriving = std::ranges::any_of(root->Children(), [](auto& model) { return !model->ActiveSelf(); });
    if (!isArriving) Measure(root);
    const Bounds room = Room(root);
    const bool isKnown = extent.Size().x > 0 && extent.Size().y > 0 && room.Size().x > 0 && room.Size().y > 0;
    if (isArriving || !isKnown) return root->SetLocalScale({0, 0, 1});  // he shows before he can be measured
    // The tighter side decides: a room of 4 by 3 and an extent of 2 by 6 give the smaller of 2 and
    // 0.5, so 0.5.
    const float scale = std::min({largest, room.Size().x / extent.Size().x, room.Size().y / extent.Size().y});
    root->SetLocalScale({scale, scale, 1});
    // The extent is scaled about the root, so its offsets are too: with the floor at -2, a lowest
    // point of -0.5 and scale 0.5, the root goes to -1.75.
    root->SetPosition(
        {room.Center().x - extent.Center().x * scale, room.least.y - extent.least.y * scale, root->Position().z});
    AnchorUIAndModelPosition(root, anchor);  // so the next model arrives where this one stands
}

void ModelStage::OnDisable() {
    // The root may be shared, so whoever uses it next must not inherit this scale.
    if (fitted) fitted->SetLocalScale({1, 1, 1});
}

}
