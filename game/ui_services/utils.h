#pragma once
#include "engine/core/dictionary.h"
#include "engine/core/document.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/ui/widgets.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"

namespace engine {
class Mesh;
}

// Small helpers that every feature shares.
namespace ui_services::Utils {
using namespace engine;

// ---- Numbers and texts

std::string NumberQuantityFormat(int number);  // 2,500,000; never shortened
inline std::string GetRealMoneytext() { return "$"; }
std::string FirstLetterUpcase(std::string_view text);  // "Hello world"
std::string UppercaseWords(std::string_view value);    // "The Dark Lord"
std::string MD5(std::string_view text);
std::string GetBytes(std::string_view text);    // as ASCII: every other letter becomes "?"
std::string GetString(std::string_view bytes);  // and back
std::string AppURL();

// Versions are four numbers with dots. An unreadable one is logged, sets `error` and counts as older.
bool IsOlderVersion(std::string_view currentVersion, std::string_view version, bool& error);
bool SeperateVersionInfo(std::string_view version, int& prefix, int& major, int& minor, int& patch);

// ---- Chance. Callers reseed the game's one generator before their draws.

inline void InitRandomSeed(int seed) { gameRandom.Seed(seed); }
inline int RandomRange(int min, int max) { return gameRandom.Range(min, max); }
inline float RandomRange(float min, float max) { return gameRandom.Range(min, max); }
inline bool RandomHit(float rate) { return gameRandom.Hit(rate); }
int PickRandom(const std::vector<int>& singletons, const std::vector<float>& probabilities);
template <class T>
void Shuffle(std::vector<T>& list) {
    static Random own(int(Time::Utc() / 10000));
    own.Shuffle(list);
}

// ---- Directions for spread shots, in degrees counter-clockwise

std::vector<Vector2> MiddleRaysBetweenTwoRays(Vector2 ray1, Vector2 ray2, int middleCount);
std::vector<Vector2> GenerateSymetricRaysFollowDirection(Vector2 direction, float angleStep, int rayCount);

// ---- Records whose fields are known by name

std::string LogPropertyValue(const Ref<Object>& object, std::string_view prefix);
Document GetPropertyValue(std::string_view property, const Ref<Object>& source);  // raises for an unknown one
// Gives `component` the fields of `other`; none when the two are of different classes.
template <class T>
Ref<T> GetCopyOf(const Ref<T>& component, const Ref<T>& other) {
    if (typeid(*component.Raw()) != typeid(*other.Raw())) return {};
    CopyFields(*component, *other);
    return component;
}
// A registered class by its name; it raises for an unknown one. Families with arguments have a `Factory`.
Ref<Object> CreateObject(std::string_view nameSpace, std::string_view className);
template <class T>
Ref<T> CreateInstance(std::string_view nameSpace, std::string_view className) {
    auto made = Cast<T>(CreateObject(nameSpace, className));
    if (!made) Raise(ErrorKind::InvalidCast, std::string(className) + " is no " + TypeName(typeid(T)));
    return made;
}
template <class T>
Ref<T> MapData(std::string_view json) {
    auto made = Make<T>();
    Document::Parse(json).ReadRow(TypeOf<T>(), made.Raw());
    return made;
}
// The rows of several tables in one text: {"table": {"row": {…}}}.
template <class T>
auto MapJsonToDictionary(std::string_view textJson, std::string_view ignoreDictionaryHasName) {
    Dictionary<std::string, Dictionary<std::string, Ref<T>>> all;
    const Document tables = Document::Parse(textJson);
    for (auto& [name, table] : tables.Members()) {
        if (name == ignoreDictionaryHasName) continue;
        auto& rows = all[name];
        for (auto& [key, row] : table.Members()) {
            rows[key] = Make<T>();
            row.ReadRow(TypeOf<T>(), rows[key].Raw());
        }
    }
    return all;
}

// ---- Services and the device

void LogServiceReplaced(const std::type_info& type);
template <class T>
void CheckAndSetNewService(const Ref<T>& value) {
    if (app::Service::IsSet<T>()) {
        app::Service::Unset<T>();
        LogServiceReplaced(typeid(T));
    }
    app::Service::Set<T>(value);
}
std::string GetDeviceId();
bool IsTester();  // the build's settings list this device
bool checkPackageAppIsPresent(std::string_view packageName);
bool HasInstalledFbApp();
void CheckInternetConnection(Callback<bool> callback, std::string address);

}

namespace ui_services {
using namespace engine;

// The cameras that popups lie under, from the lowest to the topmost. NONE: a place at the scene's root.
ENUM(PopupCamera, NONE = 0, UI_0, UI_1, UI_2, UI_3, UI_4)

// Keeps the particles and renderers on and below its object in step with the panel around them.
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
    Ref<Panel> panel;
    std::vector<std::pair<Ref<Renderer>, int>> renderers;  // with their order among themselves
    bool hasUpdate = false, collected = false;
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
Ref<GameObject> AddChild(std::string_view path,
                         const Ref<GameObject>& parent);  // none without the template, as in the next two
template <class T>
Ref<T> InstantiatePrefab(std::string_view path, const Ref<GameObject>& parent) {
    auto made = AddChild(path, parent);
    return made ? made->GetBelow<T>(true) : Ref<T>();
}
Ref<GameObject> InstantiateUIFx(std::string_view path, const Ref<GameObject>& parent, int panelDepthOffset,
                                bool updateRenderqueue);
void PlayEffect(const Ref<GameObject>& effect);  // turns it on, and plays it from its beginning

// ---- Copies and places

Ref<GameObject> CloneObjectKeepScale(const Ref<GameObject>& parent,
                                     const Ref<GameObject>& source);  // looks as large as the original
Ref<GameObject> CloneObjectClearComponent(const Ref<GameObject>& parent,
                                          const Ref<GameObject>& source);  // and only looks: it cannot be touched
Vector3 GetScale(const Ref<GameObject>& object,
                 const Ref<GameObject>& target);  // with which it is as large as the target
void AnchorScale(const Ref<GameObject>& object, const Ref<GameObject>& target);
void SetPosition(const Ref<GameObject>& object, const Ref<GameObject>& target);  // over it, seen through both cameras
Routine ResetUIPopup(Ref<GameObject> object, float seconds);
Ref<Mesh> CreateMesh(float width, float height);  // a quad that reaches so far from its middle
inline float GetAspect() { return float(Screen::Width()) / float(Screen::Height()); }
inline Vector2 GetScreenSize() { return {float(Screen::Width()), float(Screen::Height())}; }

}
