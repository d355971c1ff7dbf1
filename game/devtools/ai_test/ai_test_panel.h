#pragma once
#include "engine/ui/controls.h"
#include "game/devtools/ai_test/requested_monster.h"
#include "game/ui_services/popup.h"

namespace devtools {

// Spawns the monsters whose ids are typed into it.
class TestAIInterface : public ui_services::BasePopup {
    RECORD(TestAIInterface, BasePopup)
    FIELD(std::string, defaultID) = "1002_2_1";
    FIELD(float, defaultHeight) = 3;
    FIELD(Vector3, spawnPos) = Vector3(16, 3.7f, 0);  // its height is typed
    FIELD(Ref<TextInput>, lb_id);
    FIELD(Ref<TextInput>, lb_height);
    FIELD(Ref<GameObject>, btn_spawn);
    FIELD(Ref<GameObject>, btn_win);
    FIELD(Ref<Toggle>, hitBoxes);

    bool EnableBack() override { return false; }
    void Spawn();
    void TestWin();

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    std::vector<Ref<RequestedMonster>> requests;
};

// The step of the set-up that shows it.
class InitTestAIInterfaceCmd : public ui_services::BaseShowPopupCmd {
    void Execute() override;
};

}
