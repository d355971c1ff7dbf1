#pragma once
#include "engine/core/date.h"
#include "game/ui_services/popup.h"

namespace live {
using namespace engine;

// A popup of an event that ends. It counts down while it is shown; one whose end is years away has none for its
// player.
class TimedPopup : public ui_services::BasePopup {
    RECORD(TimedPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<Label>, lb_time);

    bool EnableBack() override { return true; }
    void UpdateTime();  // asks for the end again

protected:
    virtual Date EndTime() = 0;
    virtual std::string TimeTexts() { return "XMAS_LOGIN_TIME_REMAIN"; }
    void OnCreate() override;
    void OnFrame() override { ShowTime(); }

private:
    void ShowTime();
    Date endTime;
};

}
