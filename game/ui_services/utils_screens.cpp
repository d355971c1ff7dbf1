// The utilities that place objects on the screens.
#include "engine/core/log.h"
#include "engine/render/model.h"
#include "engine/render/particles.h"
#include "engine/scene/context.h"
#include "game/ui_services/utils_screens.h"

namespace ui_services {

static Registered<ParticleRenderquere> particleRenderQueue;

void ParticleRenderquere::OnEnable() {
    // Collected only once: later the draw orders already contain the queue. An order of 2 under
    // queue 100 becomes 102, and collecting that again would lead to 202.
    if (!std::exchange(collected, true))
        for (auto& renderer : gameObject->AllBelow<Renderer>(true))
            renderers.emplace_back(renderer, renderer->drawOrder);
    // A panel given through UpdatePanel before this point makes the search unnecessary.
    if (updateRenderQueueWithPanel && !panel) app::VORNCoroutiner::StartCoroutine(FindPanel());
}
Routine ParticleRenderquere::FindPanel() {
    co_yield NextFrame{};
    co_yield NextFrame{};
    // During the two frames the object may have gone, or UpdatePanel may have set a panel, which
    // then takes precedence.
    if (gameObject && !panel) panel = Panel::Of(gameObject);
}
void ParticleRenderquere::OnFrame() {
    // With updateOneTime the queue is taken from the panel once, until UpdatePanel clears
    // hasUpdate; otherwise it follows the panel every frame. Without a panel the renderQueue field
    // stays as set. For a panel starting at 3000 and an extra of 1, a renderer with order 2 is
    // drawn at 3003.
    if (updateRenderQueueWithPanel && panel && !(hasUpdate && updateOneTime)) {
        renderQueue = panel->StartOrder() + extra;
        hasUpdate = true;
    }
    for (auto& [renderer, order] : renderers)
        if (renderer) renderer->drawOrder = renderQueue + order;
    FadeWithWidgets();
}
void ParticleRenderquere::FadeWithWidgets() {
    const auto around = gameObject->GetAbove<Widget>();
    const float alpha = around ? around->FinalAlpha() : 1;
    // Compares and stores in one step, so materials are written only when the alpha changes. As
    // shownAlpha starts at 1, an effect that has never been faded does not ask for its own
    // material.
    if (alpha == std::exchange(shownAlpha, alpha)) return;
    for (auto& [renderer, order] : renderers)
        if (renderer) renderer->OwnMaterial()->SetFloat("_Alpha", alpha);
}

namespace Utils {

// ---- Cameras and panels

struct CameraData {
    Layer layer;
    const char* path;
    Ref<GameObject> object;
};
// The order must match PopupCamera from UI_0 on, because GetCamera uses the value minus one as the
// index.
static CameraData cameraList[] = {{Layer::UI0, "GUIPrefabs/UI_Camera0", {}},
                                  {Layer::UI, "GUIPrefabs/UI_Camera1", {}},
                                  {Layer::UI2, "GUIPrefabs/UI_Camera2", {}},
                                  {Layer::UI3, "GUIPrefabs/UI_Camera3", {}},
                                  {Layer::UI4, "GUIPrefabs/UI_Camera4", {}}};

Ref<GameObject> GetCamera(PopupCamera camera) {
    int index = int(camera) - 1;
    // NONE gives -1 and ends here with no camera.
    if (index < 0 || index >= int(std::size(cameraList))) return {};
    auto& data = cameraList[index];
    if (data.object) return data.object;
    auto found = Camera::For(data.layer);
    if (!found) {
        auto scene = ContextView::Current();
        auto source = Assets::Load<GameObject>(data.path);
        // AddChild puts the copy on the scene's layer, so it is moved to the camera's own; the
        // search by layer below depends on that. Without a scene, or in EntryContext, the copy
        // gets no parent.
        if (scene && scene->name != "EntryContext") AddChild(source, scene)->SetLayer(data.layer);
        else Copy(source);
        found = Camera::For(data.layer);
    }
    // An empty result is stored too, but does not count as remembered, so the next call tries
    // again.
    return data.object = found ? found->gameObject : Ref<GameObject>();
}

Ref<GameObject> PopupsRoot(const Ref<GameObject>& camera) { return camera->Parent() ? camera->Parent() : camera; }

int CalculateNextPanelDepth(const Ref<GameObject>& object) {
    auto camera = Camera::For(object->layer);
    if (!camera) return 10;
    auto panels = PopupsRoot(camera->gameObject)->AllBelow<Panel>();
    int highest = -1;
    for (auto& panel : panels)
        if (!panel->gameObject->Inside(object) && panel->gameObject->tag != "GodLayer")
            highest = std::max(highest, panel->depth);
    // Leaves a gap for the panels inside the one below: a highest depth of 40 gives 70, and no
    // other panels give -1 + 30 = 29.
    return highest + 30;
}

void ShowPanelWithNextDepth(const Ref<Panel>& panel) {
    if (!panel) return;
    // The panels inside are numbered upwards in list order: a panel at 70 gets 71, 72 and so on
    // below it, and their earlier depths are lost.
    int depth = panel->depth = CalculateNextPanelDepth(panel->gameObject);
    for (auto& child : GetChildrenPanels(panel->gameObject))
        if (child != panel) child->depth = ++depth;
}

// ---- Templates as children

Ref<GameObject> AddChild(const Ref<GameObject>& source, const Ref<GameObject>& parent) {
    auto made = Copy(source, parent);
    // The parent's layer decides which camera shows the copy, whatever layer the template had.
    made->SetLayer(parent->layer);
    return made;
}
Ref<GameObject> AddChild(std::string_view path, const Ref<GameObject>& parent) {
    auto source = LoadGameObject(path);
    // An empty path quietly yields nothing; only a path that names no template is logged.
    if (!source && !path.empty()) LogError("there is no template {}", path);
    return source ? AddChild(source, parent) : Ref<GameObject>();
}

void PlayEffect(const Ref<GameObject>& effect) {
    effect->SetActive(true);
    for (auto& particles : effect->AllBelow<ParticleSystem>()) {
        // Cleared and stopped before playing, so that an effect still running starts over.
        particles->Clear(false);
        particles->Stop(false);
        particles->Play(false);
    }
}

Ref<GameObject> InstantiateUIFx(std::string_view path, const Ref<GameObject>& parent, int panelDepthOffset,
                                bool updateRenderQueue) {
    auto effect = AddChild(path, parent);
    // An effect that already carries the component keeps its own extra, and panelDepthOffset is
    // then not used.
    if (effect && updateRenderQueue && !effect->Get<ParticleRenderquere>())
        effect->Add<ParticleRenderquere>()->extra = panelDepthOffset;
    return effect;
}

// ---- Copies and places

static Vector3 Divided(const Vector3& a, const Vector3& b) {
    // A zero scale in the divisor gives 0 instead of an infinite or undefined scale.
    auto part = [](float x, float y) { return y == 0 ? 0 : x / y; };
    return {part(a.x, b.x), part(a.y, b.y), part(a.z, b.z)};
}

Ref<GameObject> CloneObjectKeepScale(const Ref<GameObject>& parent, const Ref<GameObject>& source) {
    auto copy = AddChild(source, parent);
    // The local scale makes up for the parent's: a source of world scale 2 under a parent of 4
    // gets 0.5.
    copy->SetLocalScale(Divided(source->WorldScale(), parent->WorldScale()));
    return copy;
}

// Only gathers, so that the removal afterwards does not change the lists while they are being
// walked. Sprites, labels and particle systems are left out of the result and so survive.
static void CollectBehaviours(const Ref<GameObject>& object, std::vector<Ref<Component>>& found) {
    for (auto& component : object->Components())
        if (!Cast<Sprite>(component) && !Cast<Label>(component) && !Cast<ParticleSystem>(component))
            found.push_back(component);
    for (auto& child : object->Children())
        if (child->ActiveSelf()) CollectBehaviours(child, found);
}

Ref<GameObject> CloneObjectClearComponent(const Ref<GameObject>& parent, const Ref<GameObject>& source) {
    auto copy = CopyInactive(source, parent);
    copy->SetLayer(parent->layer);
    copy->SetLocalScale(Divided(source->WorldScale(), parent->WorldScale()));
    // The copy has not woken yet, so none of these has registered anywhere.
    std::vector<Ref<Component>> behaviours;
    CollectBehaviours(copy, behaviours);
    for (auto& component : behaviours)
        if (component) component->Remove();
    // Woken only now, when the gathered components have been removed.
    copy->SetActive(true);
    return copy;
}

Vector3 GetScale(const Ref<GameObject>& object, const Ref<GameObject>& target) {
    // Without a parent the local scale equals the world scale, so the divisor is 1.
    return Divided(target->WorldScale(), object->Parent() ? object->Parent()->WorldScale() : Vector3{1, 1, 1});
}
void AnchorScale(const Ref<GameObject>& object, const Ref<GameObject>& target) {
    object->SetLocalScale(GetScale(object, target));
}

void SetPosition(const Ref<GameObject>& object, const Ref<GameObject>& target) {
    auto from = Camera::For(target->layer), to = Camera::For(object->layer);
    if (!from || !to) return;
    // The viewport is the common ground of the two cameras: the target's place in its own camera's
    // view is turned into the world place at the same spot in the other's. If either camera is
    // missing, the object stays where it is.
    object->SetPosition(to->ViewportToWorld(from->WorldToViewport(target->Position())));
    Vector3 place = object->LocalPosition();
    // The conversion also brings a depth along; it is dropped so that the object stays in its
    // parent's plane.
    object->SetLocalPosition({place.x, place.y, 0});
}

Ref<Mesh> CreateMesh(float width, float height) { return Mesh::Quad("ScriptedMesh", width, height); }

Routine ResetUIPopup(Ref<GameObject> object, float seconds) {
    co_yield Seconds{seconds};
    // The object may have been destroyed during the wait.
    if (!object) co_return;
    bool on = object->ActiveSelf();
    // Switches to the opposite state and back, so an object that was off is turned on briefly and
    // ends off again.
    object->SetActive(!on);
    object->SetActive(on);
}

}
}
