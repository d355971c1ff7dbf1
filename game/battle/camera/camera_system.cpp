/*
 * Settles in each step which control has the camera, lets it run, and then adds the component's
 * own adjustments before the controller advances, so that the picture moves with all of them.
 * While the component has no camera, its queue is left waiting.
 */
#include "game/battle/camera/camera_system.h"
#include "engine/render/battle_camera.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/camera/camera_controls.h"

namespace battle {

// An equal level must wait until the current control has finished; a lower one is refused even
// then.
static bool MayReplace(const Ref<AbsCameraControlData>& current, const AbsCameraControlData& candidate) {
    if (!current || candidate.accessLevel > current->accessLevel) return true;
    return candidate.accessLevel == current->accessLevel && current->Finished();
}

static void EndControl(CameraComponent& camera) {
    if (auto ending = camera.remote) ending->OnExit();
    camera.RemoveControl();
}

// The last of those that may replace the current control does.
static void StartQueuedControl(CameraComponent& camera, const Ref<Entity>& entity) {
    Ref<AbsCameraControlData> winner;
    for (auto& control : camera.queue)
        if (MayReplace(camera.remote, *control)) winner = control;
    if (winner) {
        std::erase(camera.queue, winner);
        // The old control exits first: a shake's exit clears isShaking, which a new shake sets for
        // itself.
        EndControl(camera);
        camera.SetControl(winner, entity);
    }
    std::erase_if(camera.queue, [](auto& control) { return !control->WaitsItsTurn(); });
}

CameraSystem::CameraSystem() : EntityProcessingSystemWithTime(Aspect::All<CameraComponent>()) {}

void CameraSystem::Process(const Ref<Entity>& entity, float deltaTime) {
    auto camera = entity->GetComponent<CameraComponent>();
    if (!camera->camera) return;
    StartQueuedControl(*camera, entity);
    if (camera->remote && camera->remote->Finished()) EndControl(*camera);
    // Fills the gap in the same step, so that there is a control to update.
    if (!camera->remote) camera->SetControl(Make<DefaultCameraControlData>(CameraAccessLevel::AI), entity);
    camera->remote->Update(deltaTime);
    camera->Lean(deltaTime);
    camera->KeepCalm(deltaTime);
    camera->LookUp();
    camera->LookPastEnds(deltaTime);
    camera->Controller()->Advance(deltaTime);
}

}
