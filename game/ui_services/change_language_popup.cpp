#include "game/ui_services/change_language_popup.h"
#include "engine/io/preferences.h"
#include "game/app/localization.h"
#include "game/app/feature.h"

namespace ui_services {

static constexpr int frameMargin = 114, topMargin = 60, mostHeight = 600;
static Registered<ChangeLanguageItemView> itemView;
static Registered<ChangeLanguagePopup> changeLanguagePopup;

void ChangeLanguageItemView::Show() {
    bool current = language == Localization::CurrentLanguage();
    lb->text = LocalizationText::GetString("LANGUAGE_" + language) +
               (current ? "\n" + LocalizationText::GetString("CURRENT_LANGUAGE_SELECT") : "");
    sp_active->gameObject->SetActive(toggle->value);
}

void ChangeLanguageItemView::Changed() {
    Show();
    if (toggle->value) Preferences::SetString(CACHE_CHANGE_LANGUAGE, language);
}

void ChangeLanguagePopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_close).Add(this, &ChangeLanguagePopup::Hide);
    for (auto& language : Localization::Languages()) {
        auto row = Utils::InstantiatePrefab<ChangeLanguageItemView>("GUIPrefabs/Popups/ChangeLanguageItemView",
                                                                    table->gameObject);
        row->gameObject->name = language;
        row->language = language;
        row->Show();
        ItemViews.push_back(row);
    }
    table->Reposition();
    int height = int(Widget::BoundsOf(table->gameObject, table->gameObject).height);
    frame->height = std::min(height + frameMargin, mostHeight);
    table->gameObject->SetLocalPosition({0, float(frame->height / 2 - topMargin), 0});
}

void ChangeLanguagePopup::Show() {
    SetActive(true);
    for (auto& row : ItemViews)
        if (row->language == Localization::CurrentLanguage()) row->toggle->SetValue(true);
    for (auto& row : ItemViews) row->Show();
}

void ChangeLanguagePopup::Hide() {
    auto chosen = Preferences::GetString(CACHE_CHANGE_LANGUAGE);
    if (!chosen.empty() && chosen != Localization::CurrentLanguage()) {
        if (Scenes::Active() != "TitleScene") {
            showConfirm->Dispatch({LocalizationText::GetString("SETTING_APPLY_AFTER_RESET"), LocalizationText::BTN_NO,
                                   LocalizationText::BTN_YES, Callback<>(this, [this] { BasePopup::Hide(); }),
                                   Callback<>(this, [this] { loadTitle->Dispatch(); }), false, true});
            return;
        }
        Localization::SetCurrentLanguage(chosen);  // whatever is shown follows by itself
    }
    BasePopup::Hide();
}

class ShowChangeLanguagePopupCmd : public BaseShowPopupCmd {
    void Execute() override {
        GetInstance<ChangeLanguagePopup>("GUIPrefabs/Popups/ChangeLanguagePopup", PopupCamera::UI_2)->Show();
    }
};

static void BindChangeLanguage(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ShowChangeLanguagePopupSignal>().To<ShowChangeLanguagePopupCmd>();
}
static const app::Feature feature("language", BindChangeLanguage);

}
