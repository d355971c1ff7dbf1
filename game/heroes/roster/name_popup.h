/*
 * Declares the popup that asks for a hero's name. Show has to come before anything else, since the
 * parameter it stores decides both whether the popup may be left without a name and who receives
 * the name.
 */
#pragma once
#include "engine/ui/controls.h"
#include "game/doors/hero_commands.h"
#include "game/ui_services/popup.h"

// Where the player names a hero.
namespace lobby {
using namespace engine;

class ChangeDisplayNamePopup : public ui_services::BasePopup {
    RECORD(ChangeDisplayNamePopup, ui_services::BasePopup)
    FIELD(Ref<TextInput>, input);
    FIELD(Ref<GameObject>, btn_confirm);
    FIELD(Ref<GameObject>, btn_dice);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<Label>, nameArray);  // tells how long a name may be

    void Show(const ShowChangeDisplayNameParameter& parameter);
    void RandomName();
    // Follows the same flag as the close button.
    bool EnableBack() override { return parameter.mayClose; }
    bool MoreFollows() const override { return true; }

protected:
    void OnCreate() override;

private:
    void Click();
    ShowChangeDisplayNameParameter parameter;
};

}
