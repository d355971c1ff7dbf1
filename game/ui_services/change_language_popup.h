#pragma once
#include "engine/ui/lists.h"
#include "game/app/signals.h"
#include "game/ui_services/common_popups.h"

namespace ui_services {

class ShowChangeLanguagePopupSignal : public Signal<> {};

// One language to choose.
class ChangeLanguageItemView : public View {
    RECORD(ChangeLanguageItemView, View)
    FIELD(Ref<Toggle>, toggle);
    FIELD(Ref<Sprite>, sp_active);
    FIELD(Ref<Label>, lb);
    std::string language;
    void SetLanguage(const std::string& name);
    void Show();

protected:
    void OnCreate() override { toggle->onChange.Add(this, &ChangeLanguageItemView::Changed); }
    void OnEnable() override {
        View::OnEnable();
        Show();
    }

private:
    void Changed();
};

// In the title the choice acts at once, elsewhere after a return to the title.
class ChangeLanguagePopup : public BasePopup {
    RECORD(ChangeLanguagePopup, BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<ListView>, table);
    FIELD(Ref<Widget>, frame);  // as high as the list needs
    void Show();
    void Close();  // asks first where the chosen language needs the title
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Close(); }

protected:
    void OnCreate() override;

private:
    Inject<app::LoadTitleSceneSignal> loadTitle;
};

}
