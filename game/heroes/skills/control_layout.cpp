// Where the player chooses how the buttons of a battle lie.
#include "engine/io/window_keys.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/config/controller_layouts.h"
#include "game/doors/skill_signals.h"
#include "game/dungeon/controls/input_layout.h"
#include "game/dungeon/controls/skill_buttons.h"
#include "game/dungeon/hud/dungeon_interface.h"
#include "game/player_data/current_hero.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_popup.h"

namespace lobby {
namespace {

using namespace ui_services;
using config::ControllerForm;
using config::ControllerLayout;
using config::ControllerLayoutConfig;
using config::ControllerStyle;
using player_data::CurrentHero;

// A picture of a layout with the hero's skills, whose buttons don't answer.
class ControllerLayoutView : public Component {
    // LoadController may run many times on one view, since the popup calls it when it opens and
    // again after a press.
    RECORD(ControllerLayoutView, Component)
    FIELD(Ref<GameObject>, controllerContainer);
    FIELD(std::vector<Ref<GameObject>>, objCurrent);  // by ControllerForm
    // These three belong to the view and are merely moved from layout to layout. They must not lie
    // under controllerContainer, whose children are destroyed at each load.
    FIELD(Ref<GameObject>, attack);
    FIELD(Ref<GameObject>, jump);
    FIELD(Ref<GameObject>, dash);

    // Clears the container, puts the layout's prefab into it and reads the places of the buttons
    // from that prefab. The skills come from the current hero's PVE preset, so the picture shows
    // his own icons.
    void LoadController(const ControllerLayout& layout) {
        // Without this the prefab of the former layout would stay and the two would lie on top of
        // each other.
        controllerContainer->DestroyChildren();
        auto places =
            Utils::InstantiatePrefab<dungeon::SkillInputLayoutTemplate>(layout.prefabPath, controllerContainer);
        dungeon::MoveLike(attack, places->btn_attack);
        dungeon::MoveLike(jump, places->btn_jump);
        dungeon::MoveLike(dash, places->btn_dash);
        auto buttons = dungeon::MakeSkillButtons(places->skillContainers);
        auto hero = CurrentHero();
        dungeon::ShowActiveSkills(buttons, *hero, SkillPreset::PVE);
        dungeon::ShowAncientSkills(buttons, *hero);
        // Stands after the two calls that fill the buttons, so that they can't switch on again
        // what is turned off here.
        for (auto& button : buttons) MakeStill(button);
        // The marks are counted in step with the values of ControllerForm: for form 1 the first
        // mark compares 0 and goes dark, the second compares 1 and lights up.
        for (int form = 0; auto& mark : objCurrent) mark->SetActive(form++ == int(layout.form));
    }

private:
    // Takes from a battle button what makes sense in a battle but not in a picture. The first two
    // parts may be missing on a button, hence the checks.
    static void MakeStill(const Ref<dungeon::ButtonSkillView>& button) {
        if (button->widgetSilent) button->widgetSilent->SetActive(false);
        if (button->SkillChargeView) button->SkillChargeView->InitCharge(0);
        // The cast yields nothing for an ordinary skill button, which has no such charge to hide.
        if (auto ancient = Cast<dungeon::ButtonAncientSkillView>(button))
            ancient->ancientSkillChargeView->container->SetActive(false);
        // The view and its touch area are separate components with separate switches, so both are
        // turned off.
        button->SetEnabled(false);
        button->Get<TouchArea>()->SetEnabled(false);
    }
};

// As the controls of a battle and the window answer to them.
std::string KeysInWords() {
    using dungeon::ButtonSkillType;
    // The keys are read from the prefabs, so a key changed there changes this text too.
    auto controls =
        Utils::LoadGameObject("GUIPrefabs/UserButtonInputController")->Get<dungeon::UserButtonInputLayout>();
    // Needs at least one TouchArea in the prefab, for front() of an empty list is undefined.
    auto potion = Utils::LoadGameObject("GUIPrefabs/Dungeon/HpPotionView")->AllBelow<TouchArea>(true).front();
    auto autoPlay =
        Utils::LoadGameObject("GUIPrefabs/Dungeon/DungeonInterfaceView")->GetBelow<dungeon::ButtonAutoPlayView>(true);
    std::vector<std::string> run;
    // Takes the first key of each hint, so a hint without keys must not occur here.
    for (auto& hint : controls->JoyStick->gameObject->AllBelow<dungeon::KeyHint>(true))
        run.push_back(hint->keys.front());
    const auto& keys = controls->skillKeys;
    // The enum value serves as an index, so skillKeys has to follow the order of ButtonSkillType.
    // If Ancient1 were 4 and there were six keys, 0 to 3 would be listed as skills and 4 and 5 as
    // relics.
    const auto firstRelic = keys.begin() + int(ButtonSkillType::Ancient1);
    auto keyOf = [](const Ref<GameObject>& button) { return button->Get<TouchArea>()->key; };
    // The ten values go in a fixed order, which the localized text relies on; change both
    // together.
    return LocalizationText::Format("CONTROL_LAYOUT_KEYS", Join(run, " "), keyOf(controls->btn_attack),
                                    keyOf(controls->btn_jump), keyOf(controls->btn_dash), potion->key,
                                    keyOf(autoPlay->gameObject), Join({keys.begin(), firstRelic}, " "),
                                    Join({firstRelic, keys.end()}, " "), backKey, fullScreenKey);
}

// Each press stores the layout at once.
class ControlLayoutPopup : public BasePopup {
    RECORD(ControlLayoutPopup, BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btnSwap);
    FIELD(Ref<GameObject>, btnChange);
    FIELD(Ref<ControllerLayoutView>, controllerLayoutView);
    FIELD(Ref<Label>, lb_keys);

    // Displays the stored layout without storing anything. It goes through form and style like the
    // buttons, so that currentLayout is set before a press needs it.
    void Show() {
        SetActive(true);
        lb_keys->text = KeysInWords();
        const int id = CurrentHero()->characterSkillData->GetControllerLayoutId();
        auto& layout = ControllerLayoutConfig::Get()->GetLayout(id);
        LoadController(layout.form, layout.style);
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_close).Add(this, &ControlLayoutPopup::Hide);
        OnClick(btnSwap).Add(this, &ControlLayoutPopup::Swap);
        OnClick(btnChange).Add(this, &ControlLayoutPopup::Change);
    }

private:
    // Keeps the layout found for the pair and draws it. The buttons work out their next layout
    // from this copy.
    void LoadController(ControllerForm form, ControllerStyle style) {
        currentLayout = ControllerLayoutConfig::Get()->GetLayouts(form, style);
        controllerLayoutView->LoadController(currentLayout);
    }
    // One minus the value flips between 0 and 1, which holds as long as there are exactly two
    // forms. A third one, valued 2, would give -1. The same goes for the styles below.
    void ChangeControllerForm() { LoadController(ControllerForm(1 - int(currentLayout.form)), currentLayout.style); }
    void SwapControlStyle() { LoadController(currentLayout.form, ControllerStyle(1 - int(currentLayout.style))); }
    // Sends the id of currentLayout, so it has to come after the change, or the old layout would
    // be stored.
    void Store() { app::SignalManager::Get<ChangeControllerLayoutSignal>()->Dispatch(currentLayout.id); }
    void Change() {
        ChangeControllerForm();
        Store();
    }
    void Swap() {
        SwapControlStyle();
        Store();
    }

    ControllerLayout currentLayout;
};

using ShowControlLayoutPopupCmd =
    ShowPopupCmd<ControlLayoutPopup, "GUIPrefabs/Skill/ControlLayoutPopup", PopupCamera::UI_2>;

const Registered<ControllerLayoutView, ControlLayoutPopup> registered;
// Other screens open the popup by dispatching the signal and need not know its class.
const app::Feature feature("control layout", [](Context& context) {
    context.commandBinder->Bind<ShowControlLayoutPopupSignal>().To<ShowControlLayoutPopupCmd>();
});

}
}
