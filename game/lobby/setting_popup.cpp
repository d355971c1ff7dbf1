#include "game/lobby/setting_popup.h"
#include "engine/io/device.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/battle/hits/damage_system.h"
#include "game/config/config_manager.h"
#include "game/config/remote/remote_settings.h"
#include "game/doors/lead_to.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/skill_signals.h"
#include "game/lobby/account/gift_code_popup.h"
#include "game/lobby/account/link_account_popup.h"
#include "game/outside/notification.h"
#include "game/player_data/current_hero.h"
#include "game/records/preference_store.h"
#include "game/records/user_data.h"
#include "game/ui_services/change_language_popup.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/diagnostics.h"
#include "game/ui_services/show_popup.h"

namespace lobby {
namespace {

using namespace ui_services;
using player_data::PreferenceStore;

// A preference that a button flips. Some are stored as what they switch off.
struct Switch {
    const char* key;
    Ref<GameObject> SettingPopup::*button;
    Ref<Label> SettingPopup::*label;
    bool onWhenSet;
    void (*apply)(bool set);
};
const Switch switches[] = {
    {PreferenceStore::MUTE_SOUND, &SettingPopup::btn_sound, &SettingPopup::lb_sound, false,
     [](bool set) {
         app::Service::Get<SoundManager>()->MuteSound(set);
         app::Service::Get<SoundManager>()->PlaySfx(UISfx::BTN_TOUCH);  // heard when it is on again
     }},
    {PreferenceStore::MUTE_MUSIC, &SettingPopup::btn_music, &SettingPopup::lb_music, false,
     [](bool set) { app::Service::Get<SoundManager>()->MuteMusic(set); }},
    {PreferenceStore::FPS, &SettingPopup::btn_fps, &SettingPopup::lb_fps, true,
     [](bool set) {
         if (ui_services::HUDFPS::instance) ui_services::HUDFPS::instance->Enable = set;
     }},
    {PreferenceStore::DISABLE_NOTI, &SettingPopup::btn_noti, &SettingPopup::lb_noti, false,
     [](bool set) {
         if (auto reminders = app::Service::Get<services::Notification>()) reminders->SetDisable(set);
     }},
    {PreferenceStore::DISABLE_DAMAGE_TEXT, &SettingPopup::btn_damage, &SettingPopup::lb_damage, false,
     [](bool) { app::SignalManager::Get<battle::UpdateDisplayDamageTextSignal>()->Dispatch(); }},
};

// What the player hands to support staff.
struct CharacterInfo {
    RECORD(CharacterInfo)
    FIELD(std::string, n);
    FIELD(int, gid) = 0;
    FIELD(int, t) = 0;
    FIELD(std::string, f);
    FIELD(std::string, d);
};
struct UID {
    RECORD(UID)
    FIELD(std::vector<CharacterInfo>, c);
};

class SettingPopupMediator : public MediatorOf<SettingPopup> {
    RECORD(SettingPopupMediator, Mediator)
protected:
    // Not Hide: what opened the settings, such as a pause, has to go on.
    void OnRegister() override { Listen<HideSettingPopupSignal>(&SettingPopup::ExecuteBack); }
};

using ShowSettingPopupCmd =
    ShowPopupCmd<SettingPopup, "GUIPrefabsLocal/Popups/SettingPopup", PopupCamera::UI_2, Callback<>>;

Registered<SettingPopup, SettingPopupMediator> registered;

}

void SettingPopup::OnCreate() {
    BasePopup::OnCreate();
    for (auto& s : switches)
        OnClick(this->*s.button).Add(this, [this, &s] {
            bool set = !Preferences::GetBool(s.key);
            Preferences::SetBool(s.key, set);
            s.apply(set);
            UpdateData();
        });
    LeadTo<ShowChangeLanguagePopupSignal>(btn_language);
    LeadTo<ShowControlLayoutPopupSignal>(btn_control);
    LeadTo<ShowGiftCodePopupSignal>(btn_giftCode);
    LeadTo<ShowLinkAccountPopupSignal>(btn_save, ShowLinkAccountPopupParameter{{}, true});
    LeadTo<ShowLinkAccountPopupSignal>(btn_load, ShowLinkAccountPopupParameter{{}, false});
    OnClick(btn_copyUID).Add(this, &SettingPopup::CopyIdentity);
    OnClick(btn_close).Add(this, &SettingPopup::Close);
    Localization::onChanged.Add(this, &SettingPopup::UpdateData);
}

void SettingPopup::Show(Callback<> onClose) {
    SetActive(true);
    onHide = std::move(onClose);
    btn_control->SetActive(bool(player_data::CurrentHero()));  // each hero has his own
    UpdateData();
}

// On the title no hero is ready yet, and in a dungeon rewards would disturb the run.
static bool TakesRewards() {
    auto session = app::Session();
    return session->enableAutoSave && session->GetCurrentScene() != "Dungeon";
}

void SettingPopup::UpdateData() {
    static const Color onColor = Color::Hex(0x2e7a5a), offColor = Color::Hex(0x7a6a84);
    for (auto& s : switches) {
        const bool isOn = Preferences::GetBool(s.key) == s.onWhenSet;
        (this->*s.label)->text = isOn ? LocalizationText::SETTING_ON : LocalizationText::SETTING_OFF;
        (this->*s.label)->color = isOn ? onColor : offColor;
        (this->*s.button)->Get<Sprite>()->sprite = isOn ? "toggle_on" : "toggle_off";
    }
    lb_language->text = LocalizationText::GetString("LANGUAGE_" + Localization::CurrentLanguage());
    lb_version->text = LocalizationText::GetString("VERSION") + ": " + device::Version();
    lb_configVersion->text = LocalizationText::GetString("CONFIG") + ": " + config::GetConfigManager()->Version();
    auto& id = app::Service::Get<player_data::UserData>()->fireBaseUserId;
    lb_userId->text = LocalizationText::GetString("USERID") + ": " + (id.empty() ? "N/A" : id);
    btn_giftCode->SetActive(config::FirebaseRemoteConfigUtils::IsGiftCodeEnabled() && TakesRewards());
}

void SettingPopup::Close() {
    Hide();
    onHide();
}

void SettingPopup::CopyIdentity() {
    UID identity;
    for (auto& hero : app::Service::Get<player_data::UserData>()->MainCharacterCollectDatas)
        identity.c.push_back({hero->displayName, hero->groupId, hero->timeCreateCharacter,
                              hero->firebaseUID.value_or(""), hero->deviceId.value_or("")});
    device::Copy(json::From(identity, false));
    ui_services::ShowGoodNews(LocalizationText::GetString("UID_HAS_BEEN_COPY"));
}

static void BindSettingPopup(Context& context) {
    context.commandBinder->Bind<ShowSettingPopupSignal>().To<ShowSettingPopupCmd>();
    context.mediationBinder->Bind<SettingPopup>().To<SettingPopupMediator>();
}
static const app::Feature feature("settings", BindSettingPopup);

}
