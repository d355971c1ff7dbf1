#include "engine/core/time.h"
#include "engine/scene/scene.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/models/fighter_model.h"

namespace battle {
using namespace engine;

// On the light below the hero: it opens for as long as he fights a boss, who may stand right before him.
class LightAtBoss : public Component {
    RECORD(LightAtBoss, Component)

protected:
    void OnCreate() override { Open(0); }

    void OnFrame() override {
        constexpr float seconds = 0.4f;
        const auto camera = CameraComponent::OfBattle();
        const bool isFighting = camera && IsAlive(camera->foe);
        const float step = Time::Delta() / seconds;
        const float wanted = std::clamp(open + (isFighting ? step : -step), 0.0f, 1.0f);
        if (wanted != open) Open(wanted);
        if (!isFighting && open == 0) gameObject->Destroy();
    }

private:
    void Open(float share) {
        open = share;
        gameObject->SetLocalScale({share, share, 1});
    }

    float open = 0;
};
static Registered<LightAtBoss> registered;

}
