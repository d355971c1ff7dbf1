#pragma once
#include "engine/ui/lists.h"
#include "game/doors/popup_notify.h"
#include "game/records/quest_data.h"
#include "game/ui_services/highlights.h"
#include "game/ui_services/popup.h"

namespace battle {
enum class EffectPathIndex : int;
}

namespace live {

// One day of the calendar. Today's is lit, and so is what can be claimed.
class DailyLoginDayView : public View {
    RECORD(DailyLoginDayView, View)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_day);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<GameObject>, wg_claimed);
    FIELD(Ref<GameObject>, wg_canClaim);  // takes the press
    FIELD(Ref<GameObject>, wg_now);       // never shown

    void Show(const DailyLoginGift& gift);
    void Hide() { gameObject->SetActive(false); }
    void UpdateEffects();
    bool CanClaim() const;
    void Claim();

protected:
    void OnCreate() override;
    void OnEnable() override;
    virtual battle::EffectPathIndex Flash() const;

private:
    static Routine LightUp(Ref<DailyLoginDayView> day);

    DailyLoginGift gift;
    Ref<ui_services::ParticleRunAroundFx> particleRunAroundFx;  // made when the day first needs them
    Ref<GameObject> flash;
    bool firstTime = true;
};

// Every seventh.
class DailyLoginWeekendView : public DailyLoginDayView {
    RECORD(DailyLoginWeekendView, DailyLoginDayView)
protected:
    battle::EffectPathIndex Flash() const override;
};

class DailyLoginPopup : public ui_services::BasePopup {
    RECORD(DailyLoginPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_btnBonusReward);
    FIELD(Ref<engine::TweenScale>, TweenScale);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<Grid>, table_day);
    FIELD(Ref<Grid>, table_weekend);
    FIELD(Ref<Label>, lb_about);  // how many gifts there are, and for how long
    FIELD(Ref<Label>, lb_reset);
    FIELD(Ref<GameObject>, btn_claim);   // the gift that waits, as its day does
    FIELD(Ref<GameObject>, btn_reward);  // today's gift a second time

    void Show(const items::ShowPopupNotifyParameter& parameter);
    void UpdateData();
    void UpdateButtonBonus();
    void BeginDay();  // at midnight: the new day's gift can be claimed at once
    void Hide() override;
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void GatherDays();
    void Claim();
    void AskForBonus();

    items::ShowPopupNotifyParameter parameter;
    std::vector<Ref<DailyLoginDayView>> all;
    float time = 0;  // until the next look at the clock
};

}
