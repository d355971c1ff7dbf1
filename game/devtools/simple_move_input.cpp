/*
 * Moves an object sideways by keys and switches parts of the scenery on and off. OnStart builds
 * one button for each part, and each button's listener keeps its own record of whether the part is
 * shown. The movement is worked out anew in each frame from the keys that are held.
 */
#include "engine/ui/touch.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace devtools {
using namespace engine;
namespace Utils = ui_services::Utils;

// For looking at scenery without a battle: the arrow keys move its object, four buttons hide and show the layers.
class SimpleMoveInput : public Component {
    RECORD(SimpleMoveInput, Component)
    FIELD(float, moveSpeed) = 4;
    FIELD(Ref<GameObject>, fog);
    FIELD(Ref<GameObject>, FG);
    FIELD(Ref<GameObject>, MG);
    FIELD(Ref<GameObject>, BG);

protected:
    void OnStart() override {
        auto panel = GameObject::New("SceneryButtons");
        Utils::PopupsRoot(Utils::GetCamera(ui_services::PopupCamera::UI_1))->AddChild(panel);
        panel->Add<Panel>();
        AddSwitch(panel, "fog", fog);
        AddSwitch(panel, "FG", FG);
        AddSwitch(panel, "MG", MG);
        AddSwitch(panel, "BG", BG);
    }

    void OnFrame() override {
        // Each side counts once, however many of its keys are held: Right with D gives 1, Right
        // with A gives 0.
        float axis = float(Input::Held("Right") || Input::Held("D")) - float(Input::Held("Left") || Input::Held("A"));
        // Scaled by the frame's time, so the speed doesn't hang on the frame rate: at 4, half a
        // second moves it 2 units.
        if (axis != 0) gameObject->SetPosition(gameObject->Position() + Vector3(axis * moveSpeed * Time::Delta(), 0));
    }

private:
    static void AddSwitch(const Ref<GameObject>& panel, const std::string& name, const Ref<GameObject>& scenery) {
        Vector2 corner = Utils::GetScreenSize() / Screen::InterfaceUnit() / -2;
        // Counts the buttons already there, so it must run before AddChild: they stand at 50, 170,
        // 290 and 410 from the corner.
        Vector2 place{50 + 120 * float(panel->Children().size()), 25};
        auto button = Utils::AddChild("Theme/AmberButton", panel);
        button->name = name;
        button->Get<Sprite>()->SetSize(100, 50);
        button->SetLocalPosition(corner + place);
        auto label = button->GetBelow<Label>();
        label->text = "Disable " + name;
        // The state starts as shown, whatever the scenery's real state. With no scenery set, only
        // the label changes.
        OnClick(button).Add([name, scenery, label, shown = true]() mutable {
            shown = !shown;
            label->text = (shown ? "Disable " : "Enable ") + name;
            if (scenery) scenery->SetActive(shown);
        });
    }
};

static Registered<SimpleMoveInput> registered;

}
