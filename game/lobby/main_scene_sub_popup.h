#pragma once
#include "engine/ui/lists.h"
#include "game/doors/main_scene_entry.h"
#include "game/ui_services/popup.h"

namespace lobby {
using namespace engine;

// The small menu behind the main screen's quest and event buttons.
class MainSceneSubPopup : public ui_services::BasePopup {
    RECORD(MainSceneSubPopup, ui_services::BasePopup)
    FIELD(Ref<Table>, table);
    FIELD(Ref<GameObject>, mask);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<GameObject>, btn_dailyLogin);
    FIELD(Ref<GameObject>, btn_dailyQuest);
    FIELD(Ref<GameObject>, btn_achievement);
    FIELD(Ref<GameObject>, btn_firstAnniversaryQuest);
    FIELD(Ref<GameObject>, btn_firstanniversaryLogin);
    FIELD(Ref<GameObject>, btn_xmasLogin);
    FIELD(Ref<GameObject>, btn_xmasWar);
    FIELD(Ref<GameObject>, btn_x2PackageValue);
    FIELD(Ref<GameObject>, btn_flashSale);
    FIELD(Ref<GameObject>, btn_7dayCampaign);  // hidden by the template
    FIELD(Ref<GameObject>, btn_eventWar);
    FIELD(Ref<GameObject>, btn_eventLogin);
    FIELD(Ref<GameObject>, btn_inraision);  // hidden by the template

    using Mode = MainSceneMenu;
    void Show(Mode mode);
    void BeginDay();  // events begin and end at midnight
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;

private:
    void ShowButtons();
    void ShowQuestButtons();
    void ShowEventButtons();
    void Campaign();
    Mode mode = Mode::Quest;
};

}
