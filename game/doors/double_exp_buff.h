#pragma once
#include "engine/ui/touch.h"

namespace player_data {
class MainCharacterData;
}

namespace lobby {
using namespace engine;

// The bubble that tells how long experience is still doubled.
class DoubleExpIconView : public Component {
    RECORD(DoubleExpIconView, Component)
    FIELD(Ref<GameObject>, btn_mask);  // a tap anywhere closes it
    FIELD(Ref<Label>, lb_text);

    void Show();
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;
    void OnFrame() override { UpdateText(); }

private:
    void UpdateText();
    Ref<player_data::MainCharacterData> mainCharacterData;
    std::string prefix;
};

// The sign beside the hero's name while it is. The bar that holds it shows and hides it.
class MainSceneDoubleExpBuff : public Component {
    RECORD(MainSceneDoubleExpBuff, Component)
    FIELD(Ref<GameObject>, button);
    FIELD(Ref<DoubleExpIconView>, iconView);

protected:
    void OnCreate() override;
    void OnEnable() override { iconView->Hide(); }
};

int DoubleExpTimeLeft(const player_data::MainCharacterData& hero);  // seconds

}
