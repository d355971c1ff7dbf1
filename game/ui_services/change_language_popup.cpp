/*
 * Lists the languages and acts on the chosen one when the popup closes. The choice travels through
 * the preference CACHE_CHANGE_LANGUAGE: Show sets it to the current language, a row writes its own
 * name when switched on, and Close compares it with the current language.
 */
#include "game/ui_services/change_language_popup.h"
#include "engine/io/preferences.h"
#include "engine/scene/scenes.h"
#include "game/app/localization.h"
#include "game/app/feature.h"
#include "game/records/preference_store.h"
#include "game/ui_services/show_popup.h"

namespace ui_services {

using player_data::PreferenceStore;

static constexpr int frameMargin = 114;
static constexpr int mostHeight = 600;
static Registered<ChangeLanguageItemView> itemView;
static Registered<ChangeLanguagePopup> changeLanguagePopup;

void ChangeLanguageItemView::SetLanguage(const std::string& name) {
    language = name;
    gameObject->name = name;
    toggle->SetValue(name == Preferences::GetString(PreferenceStore::CACHE_CHANGE_LANGUAGE), false);
    Show();
}

void ChangeLanguageItemView::Show() {
    // OnEnable also calls this, perhaps before SetLanguage has given the row its name.
    if (language.empty()) return;
    bool current = language == Localization::CurrentLanguage();
    lb->text = LocalizationText::GetString("LANGUAGE_" + language) +
               (current ? "\n" + LocalizationText::GetString("CURRENT_LANGUAGE_SELECT") : "");
    sp_active->gameObject->SetActive(toggle->value);
}

void ChangeLanguageItemView::Changed() {
    Show();
    // Only the row switched on writes. The one switched off would otherwise put its own language
    // back over the new choice.
    if (toggle->value) Preferences::SetString(PreferenceStore::CACHE_CHANGE_LANGUAGE, language);
}

void ChangeLanguagePopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_close).Add(this, &ChangeLanguagePopup::Close);
}

void ChangeLanguagePopup::Show() {
    SetActive(true);
    // Must come before the rows are filled, since SetLanguage reads it to set the toggles. It also
    // drops a choice left over from an earlier No.
    Preferences::SetString(PreferenceStore::CACHE_CHANGE_LANGUAGE, Localization::CurrentLanguage());
    auto& languages = Localization::Languages();
    table->Show<ChangeLanguageItemView>(int(languages.size()), [](ChangeLanguageItemView& row, int index) {
        row.SetLanguage(Localization::Languages()[std::size_t(index)]);
    });
    // With cells 100 high, three lines give 300 + 114 = 414, while five would give 614 and are
    // held at 600.
    frame->height = std::min(table->Lines() * int(table->cellSize.y) + frameMargin, mostHeight);
    table->ScrollTo(int(std::ranges::find(languages, Localization::CurrentLanguage()) - languages.begin()));
}

void ChangeLanguagePopup::Close() {
    auto chosen = Preferences::GetString(PreferenceStore::CACHE_CHANGE_LANGUAGE);
    if (!chosen.empty() && chosen != Localization::CurrentLanguage()) {
        if (Scenes::Active() != "TitleScene") {
            const bool isInBattle = Scenes::Active() == "Dungeon";
            const char* question = isInBattle ? "LANGUAGE_ENDS_BATTLE" : "SETTING_APPLY_AFTER_RESET";
            // Nothing is applied here: Yes only asks for the title scene, with the choice still in
            // the preference, and No just hides the popup.
            AskYesOrNo(LocalizationText::GetString(question), {this, [this] { loadTitle->Dispatch(); }},
                       {this, &ChangeLanguagePopup::Hide});
            return;
        }
        Localization::ApplyChangeLanguage(chosen);  // whatever is shown follows by itself
    }
    Hide();
}

using ShowChangeLanguagePopupCmd =
    ShowPopupCmd<ChangeLanguagePopup, "GUIPrefabs/Popups/ChangeLanguagePopup", PopupCamera::UI_2>;

static void BindChangeLanguage(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ShowChangeLanguagePopupSignal>().To<ShowChangeLanguagePopupCmd>();
}
static const app::Feature feature("language", BindChangeLanguage);

}
