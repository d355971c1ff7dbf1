#pragma once
#include "engine/render/screen.h"
#include "engine/ui/widgets.h"

namespace engine {
class Mesh;
}

namespace ui_services {
using namespace engine;

// The cameras that popups lie under, from the lowest to the topmost. NONE: a place at the scene's root.
ENUM(PopupCamera, NONE = 0, UI_0, UI_1, UI_2, UI_3, UI_4)

// Keeps the particles and renderers on and below its object in step with the panel and the widgets around them.
class ParticleRenderquere : public Component {
    RECORD(ParticleRenderquere, Component)
    FIELD(int, extra) = 1;  // how far above the panel's own widgets
    FIELD(bool, updateRenderQueueWithPanel) = true;
    FIELD(bool, updateOneTime) = false;
    FIELD(int, renderQueue) = 0;
    void UpdatePanel(const Ref<Panel>& to) {
        panel = to;
        hasUpdate = false;
    }

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    Routine FindPanel();
    void FadeWithWidgets();
    Ref<Panel> panel;
    std::vector<std::pair<Ref<Renderer>, int>> renderers;  // with their order among themselves
    bool hasUpdate = false, collected = false;
    float shownAlpha = 1;
};

}

namespace ui_services::Utils {

// ---- Cameras and panels of the interface

Ref<GameObject> GetCamera(PopupCamera camera);              // made when it is missing
Ref<GameObject> PopupsRoot(const Ref<GameObject>& camera);  // the object around a camera holds its popups
int CalculateNextPanelDepth(
    const Ref<GameObject>& object);  // above all that its camera shows, but for panels tagged "GodLayer"
void ShowPanelWithNextDepth(const Ref<Panel>& panel);  // with the panels below it right above
inline std::vector<Ref<Panel>> GetChildrenPanels(const Ref<GameObject>& object) {
    return object->AllBelow<Panel>(true);
}

// ---- Templates as children: on the parent's layer, in their own scale

template <class T>
Ref<T> Load(std::string_view path) {
    return Assets::Load<T>(path);
}
inline Ref<GameObject> LoadGameObject(std::string_view path) { return Assets::Load<GameObject>(path); }
Ref<GameObject> AddChild(const Ref<GameObject>& source, const Ref<GameObject>& parent);
// From templates; none for a missing one.
Ref<GameObject> AddChild(std::string_view path, const Ref<GameObject>& parent);
template <class T>
Ref<T> InstantiatePrefab(std::string_view path, const Ref<GameObject>& parent) {
    auto made = AddChild(path, parent);
    return made ? made->GetBelow<T>(true) : Ref<T>();
}
Ref<GameObject> InstantiateUIFx(std::string_view path, const Ref<GameObject>& parent, int panelDepthOffset,
                                bool updateRenderQueue);
void PlayEffect(const Ref<GameObject>& effect);  // turns it on, and plays it from its beginning

// ---- Copies and places

// One that looks as large as the original.
Ref<GameObject> CloneObjectKeepScale(const Ref<GameObject>& parent, const Ref<GameObject>& source);
// One that looks like it and cannot be touched.
Ref<GameObject> CloneObjectClearComponent(const Ref<GameObject>& parent, const Ref<GameObject>& source);
// The scale with which it is as large as the target.
Vector3 GetScale(const Ref<GameObject>& object, const Ref<GameObject>& target);
void AnchorScale(const Ref<GameObject>& object, const Ref<GameObject>& target);
void SetPosition(const Ref<GameObject>& object, const Ref<GameObject>& target);  // over it, seen through both cameras
Routine ResetUIPopup(Ref<GameObject> object, float seconds);
Ref<Mesh> CreateMesh(float width, float height);  // a quad that reaches so far from its middle
inline float GetAspect() { return float(Screen::Width()) / float(Screen::Height()); }
inline Vector2 GetScreenSize() { return {float(Screen::Width()), float(Screen::Height())}; }

}
