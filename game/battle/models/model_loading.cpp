/*
 * Loads a hero's template and places a copy of it for a screen, with the placing left to a
 * LoadModelLogic. LoadModelReview gets the template at once or in the background; both ways lead
 * to the coroutine LoadModel, which calls the logic's steps in a fixed order and hands over the
 * model last. The two shared roots are made on first request and then kept for later ones.
 */
#include "game/battle/models/model_loading.h"
#include "engine/core/guard.h"
#include "engine/scene/physics.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/models/model_preview.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"
#include <optional>

namespace battle {

namespace {

Ref<GameObject> mainCharacterModelRoot, mainCharacterModelRoot2;

Ref<GameObject> RootFrom(std::string_view path) { return Copy(Assets::Load<GameObject>(path))->Child(0); }

// Finds the point of the interface element in the view of its own layer's camera, then turns it
// back into a world position with the camera of the model's layer, so that both appear at the same
// spot on the screen. The depth stays that of the element unless a distance is given.
void MoveBehind(const Ref<GameObject>& ui, const Ref<GameObject>& model, std::optional<float> distance = {}) {
    Guard(LogLevel::Error, [&] {
        Vector3 point = Camera::For(ui->layer)->WorldToViewport(ui->Position());
        point.z = distance.value_or(point.z);
        model->SetPosition(Camera::For(model->layer)->ViewportToWorld(point));
    });
}

void Pose(const Ref<GameObject>& model, const Vector3& position) {
    model->SetLocalEulerAngles({0, -12, 0});
    model->SetLocalPosition(position);
}

Routine LoadModel(Ref<GameObject> source, Ref<LoadModelLogic> logic, Callback<Ref<GameObject>> callBack) {
    // Even a template that was loaded instantly waits here, so the model reaches the caller
    // through the callback only and not by the time LoadModelReview returns.
    co_yield EndOfFrame{};
    // Has to come before the copy is added: the default logic empties its root in this step and
    // would destroy the new model too.
    logic->Prepare();
    auto root = logic->ModelRoot();
    auto model = ui_services::Utils::AddChild(source, root);
    logic->AnchorUIAndModelPosition(model);
    model->Add<ModelPreview>();
    if (auto box = model->Get<BoxCollider>()) box->SetSize({1, 2, 1});
    logic->ModifyInfoAfterInstantiate(model);
    callBack(model);
}

}

std::string LoadModelLogic::GetCharacterPrefabPath(int groupId, int subId) const {
    // Group 1 and sub 2 give "Characters/Group_1/2/1_2_Prefab_Simple".
    return battle::GetCharacterPrefabPath(groupId, subId) + "_Simple";
}

void DefaultLoadModelLogic::Prepare() { ClearModel(); }

Ref<GameObject> DefaultLoadModelLogic::ModelRoot() { return GetCharacterModelRoot(); }

void DefaultLoadModelLogic::AnchorUIAndModelPosition(const Ref<GameObject>&) {
    // The root is moved and not the model, whose place below the root is set afterwards by Pose.
    MoveBehind(uiModelContainer, ModelRoot());
}

void DefaultLoadModelLogic::ModifyInfoAfterInstantiate(const Ref<GameObject>& model) {
    Pose(model, {0.26f, 0.17f, 10});
}

Ref<GameObject> UiLoadModelLogic::ModelRoot() { return GetCharacterModelRoot2(); }

void UiLoadModelLogic::AnchorUIAndModelPosition(const Ref<GameObject>&) { MoveBehind(uiRoot, ModelRoot()); }

void UiLoadModelLogic::ModifyInfoAfterInstantiate(const Ref<GameObject>& model) {
    Pose(model, {0, 0, 20});
    // The camera of the model's layer goes one above the screen's: 4 when that has 3. It keeps its
    // order if the screen's layer has no camera.
    if (auto screen = Camera::For(uiRoot->layer)) Camera::For(ModelRoot()->layer)->order = screen->order + 1;
}

void LoadingSceneLoadModelLogic::AnchorUIAndModelPosition(const Ref<GameObject>&) { MoveBehind(uiRoot, root3D, 2.5f); }

void PvpTestLoadModel::AnchorUIAndModelPosition(const Ref<GameObject>&) { MoveBehind(uiRoot, uiRoot); }

void PvpTestLoadModel::ModifyInfoAfterInstantiate(const Ref<GameObject>& model) {
    auto widget = model->Add<Widget>();
    widget->depth = 30;
    widget->SetSize(1, 1);
}

void LoadModelReview(int groupId, int subId, const Ref<LoadModelLogic>& logic, Callback<Ref<GameObject>> callBack) {
    std::string path = logic->GetCharacterPrefabPath(groupId, subId);
    // Captures by value, because a background load may finish after this function has returned.
    auto show = [=](const Ref<GameObject>& source) {
        app::VORNCoroutiner::StartCoroutine(LoadModel(source, logic, callBack));
    };
    auto fail = [](const std::string& error) { LogError("{}", error); };
    if (!logic->Instantly()) Assets::LoadInBackground<GameObject>(path, show, fail);
    else if (auto source = Assets::Load<GameObject>(path)) show(source);
    else fail(path);
}

Ref<GameObject> GetCharacterModelRoot() {
    if (!mainCharacterModelRoot) mainCharacterModelRoot = RootFrom("GUIPrefabs/MainCharacterModelRoot");
    return mainCharacterModelRoot;
}

Ref<GameObject> GetCharacterModelRoot2() {
    if (!mainCharacterModelRoot2) mainCharacterModelRoot2 = RootFrom("GUIPrefabs/MainCharacterModelRoot2");
    return mainCharacterModelRoot2;
}

void ClearModel(const Ref<GameObject>& modelRoot) {
    if (modelRoot) modelRoot->DestroyChildren();
}

// Uses the variable and not GetCharacterModelRoot, which would make a root just to empty it.
void ClearModel() { ClearModel(mainCharacterModelRoot); }

void AnchorUIAndModelPosition(const Ref<GameObject>& ui, const Ref<GameObject>& model) { MoveBehind(ui, model); }

}
