#pragma once
#include "engine/ui/lists.h"
#include "engine/ui/touch.h"
#include "game/live/seasons/season_tables.h"
#include "game/live/timed_popup.h"

// What the login calendars of all events share: the rule of a day, its tile and the popup around them.
namespace live {

class ILoginDayLogic : public Object {
public:
    virtual void Init(const LoginRewardInfo& row) { reward = row; }
    virtual bool CanClaim() = 0;
    virtual bool HasClaimed() = 0;
    virtual bool IsTodayReward() = 0;
    virtual void Claim() = 0;
    virtual void TestClaim() {}  // grants it without recording a claim; no screen asks for that

protected:
    LoginRewardInfo reward;
};

// A day of a season that is switched off: it shows what was claimed, and offers nothing.
class SeasonLoginDayLogic : public ILoginDayLogic {
public:
    SeasonLoginDayLogic(Ref<SeasonLoginData> login, player_data::RewardReason reason)
        : login(std::move(login)), reason(reason) {}
    bool CanClaim() override { return false; }
    bool HasClaimed() override { return login->IsClaimedReward(reward.day); }
    bool IsTodayReward() override { return false; }
    void TestClaim() override;

private:
    Ref<SeasonLoginData> login;
    player_data::RewardReason reason;
};

class FirstAnniversaryLoginDayView : public View {
    RECORD(FirstAnniversaryLoginDayView, View)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Sprite>, sp_bg);
    FIELD(Ref<Label>, lb_day);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<GameObject>, wg_claimed);
    FIELD(Ref<GameObject>, wg_canClaim);  // takes the tap

    void Init(const Ref<ILoginDayLogic>& rule) { loginDayLogic = rule; }
    void Show(const LoginRewardInfo& row);
    void Hide() { gameObject->SetActive(false); }
    bool CanClaim() { return loginDayLogic->CanClaim(); }
    bool HasClaimed() { return loginDayLogic->HasClaimed(); }
    bool IsTodayReward() { return loginDayLogic->IsTodayReward(); }
    void ClickClaim();

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void ShowReward(const LoginRewardInfo& row);
    Routine ShineWhenClaimable();
    void Shine();

    Ref<ILoginDayLogic> loginDayLogic;
    Ref<GameObject> effect;  // made a moment after the tile was first shown
};

// A popup with a tile for each day. Its kinds differ in rows, rules and words.
class LoginCalendarPopup : public TimedPopup {
    RECORD(LoginCalendarPopup, TimedPopup)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<ListView>, dayContainer);

    void Show();
    void UpdateData();

protected:
    virtual std::string TitleKey() = 0;                            // of a text with room for the level
    virtual std::vector<LoginRewardInfo> Rows(int& rewardLv) = 0;  // `rewardLv`: from which level on they hold
    virtual Ref<ILoginDayLogic> MakeRule() = 0;
};

}
