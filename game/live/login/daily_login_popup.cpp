/*
 * Shows the login calendar and turns presses into claim signals; it changes no calendar data
 * itself. The popup pairs its day views with the gifts by position, and each view keeps a copy of
 * its gift but asks the hero's calendar afresh whether it is claimed. After a claim, the success
 * signal comes back through the mediator and redraws the days or the bonus button. A change of
 * date takes the same way into BeginDay. Hiding the popup lets the queue that opened it go on.
 */
#include "game/live/login/daily_login_popup.h"
#include "engine/core/time.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/battle/effects/effect_table.h"
#include "game/config/reward_rows.h"
#include "game/live/gift_view.h"
#include "game/live/login/daily_login.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/day_change.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/utils.h"

namespace live {
namespace {

using namespace ui_services;
using app::SignalManager;
using app::TimeUtils;

constexpr int giftBox = 75;
// Seconds between two updates of the countdown to the next day.
constexpr float DELAY = 1;

// Asked for anew at each use rather than kept, because a new calendar can take the place of the
// old one while the popup exists.
Ref<DailyLoginData> Calendar() { return player_data::CurrentHero()->GetDailyLoginData(); }

class ShowDailyLoginPopupCmd : public BaseShowPopupCmd {
    Inject<items::ShowPopupNotifyParameter> parameter;
    void Execute() override {
        GetInstance<DailyLoginPopup>("GUIPrefabs/DailyLogin/DailyLoginPopup", PopupCamera::UI_2)->Show(parameter);
        Log("ShowDailyLoginPopupCmd");
    }
};

class DailyLoginPopupMediator : public MediatorOf<DailyLoginPopup> {
    RECORD(DailyLoginPopupMediator, Mediator)
    void OnRegister() override {
        Listen<OnClaimDailyLoginRewardSuccessSignal>(&DailyLoginPopup::UpdateData);
        // The bonus leaves the days as they are, so only its button is looked at again.
        Listen<OnClaimDailyLoginBonusRewardSuccessSignal>(&DailyLoginPopup::UpdateButtonBonus);
        Listen<player_data::OnDateChangedSignal>(&DailyLoginPopup::BeginDay);
    }
};

void BindDailyLoginPopup(Context& context) {
    context.commandBinder->Bind<ShowDailyLoginPopupSignal>().To<ShowDailyLoginPopupCmd>();
    context.mediationBinder->Bind<DailyLoginPopup>().To<DailyLoginPopupMediator>();
}

const Registered<DailyLoginPopup, DailyLoginDayView, DailyLoginWeekendView> registered;
const app::Feature feature("daily login popup", BindDailyLoginPopup);

}

// ---- A day

void DailyLoginDayView::OnCreate() { OnClick(wg_canClaim).Add(this, &DailyLoginDayView::Claim); }

void DailyLoginDayView::OnEnable() {
    View::OnEnable();
    StartTask(LightUp(Ref(this)));
}

void DailyLoginDayView::Show(const DailyLoginGift& shown) {
    // Stored before anything else, since CanClaim below and the effects later read the day from
    // it.
    gift = shown;
    gameObject->SetActive(true);
    const bool isClaimed = Calendar()->IsClaimedReward(gift.day);
    wg_canClaim->SetActive(CanClaim());
    wg_claimed->SetActive(isClaimed);
    wg_now->SetActive(false);
    lb_day->text = fmt::format("[b]{}[/b]", gift.day);
    ShowGift(*config::ParseItemInfo(gift.rewardType, gift.configId, gift.quantity), sp_icon, lb_name, giftBox);
    // A claim redraws the day without calling UpdateEffects, so the flash has to go out here. It
    // is null until UpdateEffects has first made it.
    if (isClaimed && flash) flash->SetActive(false);
}

bool DailyLoginDayView::CanClaim() const {
    auto calendar = Calendar();
    return DailyLoginUtils::IsClaimable(*calendar, gift.day) && !calendar->IsClaimedReward(gift.day);
}

void DailyLoginDayView::Claim() {
    // Asked again at the press, since the command claims the day without a check of its own.
    if (CanClaim()) SignalManager::Get<ClaimDailyLoginRewardSignal>()->Dispatch(gift.day);
}

// The first time the popup has to grow to its size before lights can run round the day.
Routine DailyLoginDayView::LightUp(Ref<DailyLoginDayView> day) {
    const bool isFirst = std::exchange(day->firstTime, false);
    // Each day draws its own wait, so the effects don't all start in the same frame.
    co_yield Seconds{isFirst ? Utils::RandomRange(1.5f, 1.8f) : Utils::RandomRange(0.1f, 0.3f)};
    day->UpdateEffects();
}

// Makes the effects when they are first needed and from then on only switches them. When day 5
// gives way to day 6, the lights of 5 are stopped but kept, and 6 gets its own. Can be called
// again at any time.
void DailyLoginDayView::UpdateEffects() {
    const bool isToday = DailyLoginUtils::IsTodayReward(*Calendar(), gift.day);
    if (isToday && !particleRunAroundFx) {
        particleRunAroundFx = Utils::SpawnParticleRunAroundFx(gameObject);
        particleRunAroundFx->Setup(gameObject, 1, 2, true);
    }
    if (particleRunAroundFx) isToday ? particleRunAroundFx->Play() : particleRunAroundFx->Stop();
    if (CanClaim() && !flash) flash = battle::InstantiateUIFx(Flash(), gameObject, 7, true);
    if (flash) flash->SetActive(CanClaim());
}

battle::EffectPathIndex DailyLoginDayView::Flash() const { return battle::EffectPathIndex::DailyLoginFlash; }
battle::EffectPathIndex DailyLoginWeekendView::Flash() const { return battle::EffectPathIndex::DailyLoginFlashWeekend; }

// ---- The calendar

void DailyLoginPopup::OnCreate() {
    BasePopup::OnCreate();
    GatherDays();
    lb_btnBonusReward->text = "X2 " + LocalizationText::GetString("REWARD");
    battle::InstantiateUIFx(battle::EffectPathIndex::BtnX2DailyReward, btn_reward, 7, true);
    OnClick(btn_close).Add(this, &DailyLoginPopup::Hide);
    OnClick(btn_claim).Add(this, &DailyLoginPopup::Claim);
    OnClick(btn_reward).Add(this, &DailyLoginPopup::AskForBonus);
}

// Puts all day views into calendar order, so that all[i] can show the i-th gift. The weekend views
// lie in a table of their own and are slipped in at places 6, 13, 20 and 27, which are days 7, 14,
// 21 and 28. Stepping by a full week works because those already inserted count as well. With too
// few plain days, a weekend goes to the end.
void DailyLoginPopup::GatherDays() {
    constexpr std::size_t week = 7;
    all = table_day->gameObject->AllBelow<DailyLoginDayView>(true);
    std::size_t place = week - 1;
    for (auto& weekend : table_weekend->gameObject->AllBelow<DailyLoginDayView>(true)) {
        all.insert(all.begin() + std::min(place, all.size()), weekend);
        place += week;
    }
}

void DailyLoginPopup::Show(const items::ShowPopupNotifyParameter& queue) {
    SetActive(true);
    parameter = queue;
    UpdateData();
    UpdateButtonBonus();
    TweenScale->Restart();
    // Lets the very next frame write the countdown instead of leaving the old text for up to a
    // second.
    time = 0;
}

// A hidden view still holds the gift it last showed, so being active has to be asked too, or a day
// off the calendar could count as waiting.
static bool IsWaiting(const DailyLoginDayView& day) { return day.gameObject->ActiveSelf() && day.CanClaim(); }

void DailyLoginPopup::UpdateData() {
    auto& gifts = Calendar()->rewards;
    // Views beyond the last gift are hidden. This has to come before the claim button is set,
    // which asks the views about the gifts they were given here.
    for (std::size_t i = 0; i < all.size(); ++i) i < gifts.size() ? all[i]->Show(gifts[i]) : all[i]->Hide();
    btn_claim->SetActive(std::ranges::any_of(all, [](auto& day) { return IsWaiting(*day); }));
    // DaysLeft falls below 0 once the calendar is over; the text then says 0.
    lb_about->text =
        LocalizationText::Format("DAILYLOGIN_ABOUT", gifts.size(), std::max(DailyLoginUtils::DaysLeft(*Calendar()), 0));
}

// Takes the first waiting day in calendar order, one for each press. The redraw that follows
// decides whether the button stays for another.
void DailyLoginPopup::Claim() {
    for (auto& day : all)
        if (IsWaiting(*day)) return day->Claim();
}

void DailyLoginPopup::BeginDay() {
    if (!ActiveAndEnabled()) return;
    // The player is already looking at the popup, so the new date counts as shown and the notifier
    // won't open it again.
    DailyLoginUtils::popupShown.Save();
    UpdateData();
    UpdateButtonBonus();
    // Days that stay active don't pass through OnEnable again, so their lights have to be moved on
    // by hand.
    for (auto& day : all)
        if (day->ActiveAndEnabled()) day->UpdateEffects();
}

void DailyLoginPopup::UpdateButtonBonus() {
    auto calendar = Calendar();
    // The same limit as in the bonus command, so the button and the claim speak of the same day:
    // on day 30 both look at 28.
    const int today = std::min(DailyLoginUtils::GetCurrentDay(*calendar), DailyLoginUtils::lastDay);
    btn_reward->SetActive(!calendar->IsClaimedBonusReward(today));
}

void DailyLoginPopup::OnFrame() {
    time -= Time::Delta();
    if (time > 0) return;
    time = DELAY;
    lb_reset->text = LocalizationText::GetString("TIME_NEXT_DAY") + ": " + TimeUtils::WaitForNextDay();
}

void DailyLoginPopup::AskForBonus() {
    // Calendar and day are taken when the question is put. A yes after midnight therefore still
    // claims the bonus of the day the player was asked about.
    auto claim = [calendar = Calendar(), today = DailyLoginUtils::GetCurrentDay(*Calendar())] {
        SignalManager::Get<ClaimDailyLoginBonusRewardSignal>()->Dispatch(calendar, today);
    };
    SignalManager::Get<ShowConfirmPopupSignal>()->Dispatch(
        {.content = LocalizationText::GetString("DAILYLOGIN_WATCH_ADS_BONUS_REWARD"),
         .btnLeftText = LocalizationText::BTN_NO,
         .btnRightText = LocalizationText::BTN_WATCH,
         .BtnRightAction = claim,
         .enableBack = true});
}

void DailyLoginPopup::Hide() {
    BasePopup::Hide();
    // The parameter is emptied before its callback runs, so the callback can't be used twice, and
    // a parameter stored by a new Show from within it isn't wiped.
    std::exchange(parameter, {}).onContinueQueue();
}

}
