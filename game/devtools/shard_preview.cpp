/*
 * Adds two buttons to the popup layer that show and remove the effects of a memory shard at a
 * given place. The buttons live only while the component is enabled: OnEnable builds them and
 * OnDisable takes them down. Spawn keeps the copies it makes in members, which is how Destroy
 * finds them.
 */
#include "engine/ui/touch.h"
#include "game/battle/effects/effect_table.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace devtools {
namespace {

using namespace engine;
using battle::EffectPathIndex;
namespace Utils = ui_services::Utils;

// Put on an object of a battle, it shows how a memory shard appears there.
class MemoryShardEffectConfig : public Component {
    RECORD(MemoryShardEffectConfig, Component)
    FIELD(Ref<GameObject>, deathPosition);

protected:
    void OnEnable() override {
        buttons = GameObject::New("ShardPreview");
        Utils::PopupsRoot(Utils::GetCamera(ui_services::PopupCamera::UI_4))->AddChild(buttons);
        buttons->Add<Panel>();
        AddButton("Spawn", 0).Add(this, &MemoryShardEffectConfig::Spawn);
        AddButton("Destroy", 1).Add(this, &MemoryShardEffectConfig::Destroy);
    }

    void OnDisable() override {
        if (buttons) buttons->Destroy();
    }

private:
    CallbackList<Ref<GameObject>>& AddButton(const char* name, int row) {
        constexpr int side = 100;
        auto button = Utils::AddChild("Theme/SlateButton", buttons);
        button->name = button->GetBelow<Label>()->text = name;
        auto face = button->Get<Widget>();
        face->SetSize(side, side);
        face->left = {.screen = true};
        // Stacks the buttons down from the top edge: row 0 has offset 0, row 1 has -100, exactly
        // one button lower.
        face->top = {.relative = 1, .offset = -row * side, .screen = true};
        return OnClick(button);
    }

    Ref<GameObject> Show(EffectPathIndex index) const {
        // A copy is placed in the scene, so the loaded object itself isn't moved. deathPosition
        // must be set, as its position is read without a check.
        auto effect = Copy(Utils::LoadGameObject(battle::HackToolsForEffector::Get()->GetEffectPath(index)));
        effect->SetPosition(deathPosition->Position());
        return effect;
    }

    void Spawn() {
        appear = Show(EffectPathIndex::MemoryShardAppear);
        shard = Show(EffectPathIndex::MemoryShardPiece);
    }

    void Destroy() {
        for (auto& effect : {appear, shard})
            if (effect) effect->Destroy();
    }

    Ref<GameObject> buttons, appear, shard;
};

const Registered<MemoryShardEffectConfig> registered;

}
}
