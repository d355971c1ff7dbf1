/*
 * Answers the blur signal by switching the blur component of each camera in the session on or off
 * by the signal's bool, adding the component first to a camera that lacks it.
 */
#include "game/tutorial/camera_blur.h"
#include "engine/render/camera_blur.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"

namespace tutorial {
using namespace engine;

class TutorialCameraBlurCmd : public Command {
    Inject<bool> enableBlur;
    void Execute() override {
        for (auto& camera : app::Session()->GetCameras())
            if (camera) camera->gameObject->GetOrAdd<CameraBlur>()->SetEnabled(enableBlur);
    }
};

static void BindCameraBlur(Context& context) {
    context.commandBinder->Bind<TutorialCameraBlurSignal>().To<TutorialCameraBlurCmd>();
}
static const app::Feature feature("camera blur", BindCameraBlur);

}
