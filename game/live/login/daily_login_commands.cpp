/*
 * Carries out the claims of the login calendar and offers its popup once a day. A claim signal
 * starts a command that marks the day in the hero's calendar, gives the gift and then sends a
 * success signal, on which the popup redraws itself. The bonus takes a detour: its command only
 * asks for payment, and the gift is given in the callback. The notifier at the end puts the popup
 * into the queue of automatic ones.
 */
#include "game/analytics/marketing_events.h"
#include "game/analytics/metric.h"
#include "game/analytics/return_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/config/reward_rows.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/payment.h"
#include "game/live/login/daily_login.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/records/quest_data.h"

namespace live {
namespace {

using app::SignalManager;
using player_data::CurrentHero;
using player_data::MainCharacterData;
using player_data::RewardReason;

// The result points into calendar.rewards, so it holds only as long as that list isn't changed.
// Null when no gift has this day.
const DailyLoginGift* FindGift(const DailyLoginData& calendar, int day) {
    auto found = std::ranges::find(calendar.rewards, day, &DailyLoginGift::day);
    return found == calendar.rewards.end() ? nullptr : &*found;
}

void Grant(const DailyLoginData& calendar, int day, RewardReason reason) {
    auto* gift = FindGift(calendar, day);
    if (!gift) return;
    player_data::GiveRewards({config::ParseItemInfo(gift->rewardType, gift->configId, gift->quantity)}, reason);
}

class ClaimDailyLoginRewardCmd : public Command {
    Inject<int> day;
    Inject<OnClaimDailyLoginRewardSuccessSignal> onClaimed;

    void Execute() override {
        auto hero = CurrentHero();
        auto calendar = hero->GetDailyLoginData();
        services::Metric::Try([&] { Report(hero, calendar->eventId); });
        // The day must be marked before the success signal goes out, because the popup answers
        // that by reading IsClaimedReward again.
        calendar->ClaimReward(day);
        Grant(*calendar, day, RewardReason::DailyLogin);
        onClaimed->Dispatch();
        Log("ClaimDailyLoginRewardCmd");
    }

    // Before this day counts as claimed.
    void Report(const Ref<MainCharacterData>& hero, int eventId) const {
        using namespace services;
        // The event counts days from 0, so the gift of day 1 is sent as 0.
        SendCoreloopReceivedDailyLogin(CoreloopData(hero), {day - 1}, {eventId});
        // Adds up all calendars the hero still holds, not just the current one: two with 28 and 3
        // claimed days give 31.
        int daysClaimed = 0;
        for (auto& [id, calendar] : hero->dailyLoginDatas) daysClaimed += calendar->GetTotalDayClaimed();
        if (MarketingMetricManager::IsReached(MarketingMetricType::Daily_Login_Claimed, daysClaimed))
            SendMarketingDailyLoginClaimed(BaseData(hero), daysClaimed);
    }
};

class ClaimDailyLoginBonusRewardCmd : public Command {
    Inject<DailyLoginData> calendar;
    Inject<int> day;
    Inject<shop::CheckAndConsumeResourcesToPurchaseSignal> pay;

    void Execute() override {
        // GetCurrentDay counts on past the end of the list, so on day 30 this is 28. All days
        // after the last share its one bonus.
        const int bonusDay = std::min(*day, DailyLoginUtils::lastDay);
        // Asked before the payment, so that no video point is spent on a day without a gift or on
        // a bonus already taken.
        if (!FindGift(**calendar, bonusDay) || calendar->IsClaimedBonusReward(bonusDay)) return;
        // The callback holds its own calendar and day, so it still grants the bonus that was asked
        // for if the hero has moved on to a new calendar by then.
        pay->Dispatch(
            shop::Currency::VideoPoint, 1, [calendar = calendar.Get(), bonusDay] { GrantBonus(calendar, bonusDay); },
            player_data::Reason::ReceivedDailyLogin);
    }

    static void GrantBonus(const Ref<DailyLoginData>& calendar, int day) {
        // Asked again because the first check came before the payment: of two callbacks for the
        // same day, only the first gives the gift.
        if (calendar->IsClaimedBonusReward(day)) return;
        calendar->ClaimBonusReward(day);
        Grant(*calendar, day, RewardReason::DailyLoginBonusReward);
        SignalManager::Get<OnClaimDailyLoginBonusRewardSuccessSignal>()->Dispatch();
    }
};

class DailyLoginAutoNotify : public items::AbsPopupNotify {
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    bool IsNotify(const std::string&) override {
        return !DailyLoginUtils::popupShown.WasToday() &&
               lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::DailyLogin);
    }
    void Process(Callback<> onContinue, Callback<> onBreak) override {
        SignalManager::Get<ShowDailyLoginPopupSignal>()->Dispatch({onContinue, onBreak});
    }
    // Saved when the popup appears, not when a gift is claimed, so closing it unclaimed doesn't
    // bring it back by itself that day.
    void OnShow() override { DailyLoginUtils::popupShown.Save(); }
};

void BindDailyLogin(Context& context) {
    context.commandBinder->Bind<ClaimDailyLoginRewardSignal>().To<ClaimDailyLoginRewardCmd>();
    context.commandBinder->Bind<ClaimDailyLoginBonusRewardSignal>().To<ClaimDailyLoginBonusRewardCmd>();
}

const app::Feature feature("daily login", BindDailyLogin);
const items::Notices notice(items::NotifyRank::DailyLogin, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<DailyLoginAutoNotify>());
});

}
}
