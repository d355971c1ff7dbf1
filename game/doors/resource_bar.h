/*
 * Declares what a screen fills in to ask for its bar, and the views that make up the bar. The
 * screen hands an InstantiateUserResourcesParameter to InstantiateUserResourcesView, and the view
 * keeps its own copy, which EnableResources changes later and Back reads. UserDataView is a part
 * of the bar: the bar shows or hides it by the chosen corner and passes it the hero's experience.
 */
#pragma once
#include "engine/scene/context.h"
#include "engine/ui/lists.h"
#include "game/doors/save_flash.h"

namespace items {
// Declared with its underlying type, the enum is complete enough for the view to hold a preset by
// value without the header that lists its values.
enum class SkillPreset : int;
}
namespace player_data {
class MainCharacterData;
}

namespace lobby {
using namespace engine;

class MainSceneDoubleExpBuff;

ENUM(UserResourcesLeftCornerType, Back = 0, User)
ENUM(ResourceType, Crystal = 0, Soul, Stamina, Vod, SkillPoint, ArenaKey)

// What a screen wants of its bar.
struct InstantiateUserResourcesParameter {
    using Self = InstantiateUserResourcesParameter;
    // Lets the view hold a parameter before Init has given it the screen's own.
    InstantiateUserResourcesParameter() = default;
    InstantiateUserResourcesParameter(Ref<GameObject> parent, UserResourcesLeftCornerType corner, Callback<> onBack,
                                      std::string title);
    Self& SetEnableBorder();
    Self& DisableResources();
    Self& DisableSetting();
    Self& SetResourcesType(std::vector<ResourceType> types);

    UserResourcesLeftCornerType CornerType = UserResourcesLeftCornerType::Back;
    Ref<GameObject> parent;
    Callback<> onBack;
    std::string title;
    bool enableBorder = false;
    bool enableSetting = true;
    bool enableResources = true;
    // Skill points and arena keys are not among the defaults; a screen that wants them names its
    // whole list through SetResourcesType.
    std::vector<ResourceType> ResourceTypes{ResourceType::Crystal, ResourceType::Soul, ResourceType::Stamina,
                                            ResourceType::Vod};
};

// The hero's level, name and experience.
class UserDataView : public View {
    RECORD(UserDataView, View)
    FIELD(Ref<Label>, lb_lv);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_expPercent);
    FIELD(Ref<engine::ProgressBar>, ProgressBar);
    FIELD(Ref<Sprite>, sp_avatar);

    void Show();
    void Hide() { gameObject->SetActive(false); }
    void UpdateDisplayName();
    void UpdateData(int exp);
};

// The strip along the top 100 units of a screen: its title or the hero, what he has, and the settings. It reads its
// values in every frame, so nobody has to tell it of a change.
class UserResourcesView : public View {
    RECORD(UserResourcesView, View)
    FIELD(Ref<GameObject>, sp_border);
    FIELD(Ref<GameObject>, titleContainer);
    FIELD(Ref<GameObject>, btn_back);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<GameObject>, userDataContainer);
    // This field and the next are named like their types. Within the class the bare name means the
    // field, so the type has to be written with its namespace.
    FIELD(Ref<lobby::UserDataView>, UserDataView);
    FIELD(Ref<lobby::MainSceneDoubleExpBuff>, MainSceneDoubleExpBuff);
    FIELD(Ref<GameObject>, btn_setting);
    FIELD(Ref<Widget>, resourcesContainer);
    FIELD(Ref<Table>, table_resources);

    FIELD(Ref<GameObject>, wg_crystal);
    FIELD(Ref<GameObject>, btn_crystal);
    FIELD(Ref<Label>, lb_crystal);

    FIELD(Ref<GameObject>, wg_soul);
    FIELD(Ref<GameObject>, btn_soul);
    FIELD(Ref<Label>, lb_soul);

    FIELD(Ref<GameObject>, wg_stamina);
    FIELD(Ref<GameObject>, btn_stamina);
    FIELD(Ref<Label>, lb_stamina);
    FIELD(Ref<GameObject>, wg_staminaRecovery);
    FIELD(Ref<Label>, lb_staminaRecovery);

    FIELD(Ref<GameObject>, wg_videoPoint);
    FIELD(Ref<GameObject>, btn_vod);
    FIELD(Ref<Label>, lb_videoPoint);
    FIELD(Ref<GameObject>, wg_vodRecovery);
    FIELD(Ref<Label>, lb_vodRecovery);
    FIELD(Ref<GameObject>, icon_videoPoint);
    FIELD(Ref<GameObject>, icon_videoTicket);

    FIELD(Ref<GameObject>, wg_skillPoint);
    FIELD(Ref<GameObject>, btn_skillPoint);
    FIELD(Ref<Label>, lb_skillPoint);

    FIELD(Ref<GameObject>, wg_arenaKey);
    FIELD(Ref<GameObject>, btn_arenaKey);
    FIELD(Ref<Label>, lb_arenaKey);
    FIELD(Ref<GameObject>, wg_arenaKeyRecovery);
    FIELD(Ref<Label>, lb_arenaKeyRecovery);

    // These three parts are handed to the AutoSaveFxController in OnCreate, which alone switches
    // them on and off.
    FIELD(Ref<GameObject>, wg_fxSave);
    FIELD(Ref<TweenFill>, fxSave);
    FIELD(Ref<TweenAlpha>, tweenSave);

    void Init(const InstantiateUserResourcesParameter& parameter);
    void EnableResources(bool enable);
    // Acts on the button alone. Unlike EnableResources it leaves the parameter as it was, and only
    // Init reads enableSetting from there.
    void EnableSetting(bool enable) { btn_setting->SetActive(enable); }
    void EnableDoubleExpBuff();
    void OnSave();

    // Read whenever the values are updated, so a screen may set it at any time and the count
    // follows with the next frame. It starts as the enum's zero value.
    items::SkillPreset preset{};  // whose unspent points are shown

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;

private:
    using Hero = player_data::MainCharacterData;
    void ShowLeftCorner();
    void ShowWantedResources();
    void FitResources();
    void UpdateValues();
    void UpdateKeys(Hero& hero);
    void UpdateVideoPoints(Hero& hero);
    // Runs a copy of the callback. Going back may destroy this view, and parameter.onBack with it,
    // while the call is still under way.
    void Back() { Callback<>(parameter.onBack)(); }

    InstantiateUserResourcesParameter parameter;
    Ref<AutoSaveFxController> autoSaveFxController;
};

// Gives a screen its bar, once, in its OnCreate:
//     InstantiateUserResourcesView({gameObject, UserResourcesLeftCornerType::Back, {this, &Bag::BackPopup}, title});
Ref<UserResourcesView> InstantiateUserResourcesView(const InstantiateUserResourcesParameter& parameter);

}
