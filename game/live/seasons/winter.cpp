/*
 * Keeps the current hero's winter records and carries out what the signals bound in BindWinter ask
 * for. A claim command marks the record, grants the reward and then dispatches a success signal,
 * on which the popups redraw. The login and online records store the hero's level when they begin,
 * and that level picks their reward rows from then on. RenewOnline has to run before the countdown
 * moves, since it supplies the record and switches the timer on.
 */
#include "game/live/seasons/winter.h"
#include "engine/core/log.h"
#include "game/analytics/event_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/doors/main_scene_entry.h"
#include "game/live/event_utilities.h"
#include "game/player_data/last_shown.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/saturated.h"
#include "game/ui_services/common_popups.h"
#include <cmath>

namespace live {

using app::SignalManager;
using app::TimeUtils;
using player_data::CurrentHero;
using player_data::MainCharacterData;
using player_data::RewardReason;
using player_data::UserDataUtils;
using services::MetricName;
using ui_services::Refuse;

// ---- Records and windows

static Ref<XmasEventData> Data() { return CurrentHero()->xmasEventData; }
// Read from the current hero on each call. A reference kept by a caller goes on pointing at the
// old record after a change of hero or a renewal.
Ref<XmasLoginData> XmasEventUtilities::GetLoginData() { return Data()->loginData; }
Ref<XmasOnlineData> XmasEventUtilities::GetOnlineData() { return Data()->onlineData; }
Ref<XmasWarData> XmasEventUtilities::GetWarData() { return Data()->warData; }

// An activity without a window in the table gives a default one, so the start and end getters need
// no null check.
config::EventTimeInfo XmasEventUtilities::Window(std::string_view activity) {
    auto* window = Config()->GetTimeInfo(activity);
    return window ? *window : config::EventTimeInfo();
}

int XmasEventUtilities::GetCurrentOnlineDay() { return TimeUtils::DayNumber(TimeUtils::CurrentTimeInSecond()); }

std::string XmasEventUtilities::TimeToGift() {
    using app::LocalizationText;
    // With 125 seconds left the text gets 2 and 5; below one second the gift counts as due and no
    // figures are shown.
    const int left = player_data::Whole(GetOnlineData()->timeToClaim);
    return IsGiftDue() ? LocalizationText::GetString("XMAS_ONLINE_CLAIMABLE")
                       : LocalizationText::Format("XMAS_ONLINE_TIME", left / 60 % 60, left % 60);
}

// Takes the record by reference so that the replacement lands in the hero's own data. A record
// with a time stamp and a level of 0 or more is kept; a missing one, a zero stamp or a negative
// level brings a new record, and the old contents are dropped.
template <class Record>
static void Renew(Ref<Record>& record, const MainCharacterData& hero) {
    if (record && record->timeGenerate != 0 && record->activatedLv >= 0) return;
    record = Make<Record>();
    record->timeGenerate = TimeUtils::CurrentTimeInSecond();
    record->activatedLv = UserDataUtils::GetCharacterLevel(hero);
}
void XmasEventUtilities::RenewLogin(MainCharacterData& hero) { Renew(hero.xmasEventData->loginData, hero); }
void XmasEventUtilities::RenewOnline(const Ref<MainCharacterData>& hero) {
    auto& online = hero->xmasEventData->onlineData;
    Renew(online, *hero);
    // Tested after Renew, which may just have put a new record behind this reference. The signal
    // carries the hero, so the command sets the wait on this hero and not on whoever is current.
    if (!online->IsValidNextTime()) SignalManager::Get<ValidateXmasOnlineTimeSignal>()->Dispatch(hero);
    app::Service::Get<XmasOnlineTimer>()->Activate();
}
void XmasEventUtilities::RenewWar(MainCharacterData& hero) {
    auto& war = hero.xmasEventData->warData;
    if (war && war->timeGenerate != 0) return;
    war = Make<XmasWarData>();
    war->timeGenerate = TimeUtils::CurrentTimeInSecond();
}

void XmasOnlineTimer::OnSimTime(std::uint32_t dt) {
    // Milliseconds become seconds: a dt of 500 takes 0.5 off the wait.
    if (activated) XmasEventUtilities::GetOnlineData()->UpdateTimeToClaim(-float(dt) / 1000);
}

// ---- The announcement

static constexpr LastShown bannerShown{PreferenceStore::LAST_TIME_SHOW_XMAS_EVENT_BANNER};

bool XmasEventBannerNotify::IsNotify(const std::string&) {
    const Date now = TimeUtils::CurrentTime();
    return XmasEventUtilities::GetLoginStartTime() <= now && now <= XmasEventUtilities::GetLoginEndTime() &&
           !bannerShown.WasToday();
}

void XmasEventBannerNotify::Process(Callback<> onContinue, Callback<> onBreak) {
    // A tap on the banner opens the events menu and ends in onBreak, while closing it ends in
    // onContinue. The callback is captured by copy because the tap may come after Process has
    // returned.
    const auto showEvents = [onBreak] {
        SignalManager::Get<lobby::ShowMainSceneSubPopupSignal>()->Dispatch(lobby::MainSceneMenu::Event);
        onBreak();
    };
    SignalManager::Get<ui_services::ShowBannerPopupSignal>()->Dispatch(
        ui_services::ShowBannerParameter(app::LocalizationText::GetString("XMAST_EVENT_TITLE"),
                                         Assets::Load<Texture>("GUITextures/Shop/banner_xmasEvent"))
            .ListenOnClickBanner(showEvents)
            .ListenOnClose(onContinue));
}

void XmasEventBannerNotify::OnShow() { bannerShown.Save(); }

namespace {

// ---- The calendar

class ClaimXmasLoginRewardCmd : public Command {
    Inject<int> day;
    Inject<OnClaimXmasLoginRewardSuccessSignal> claimed;

    void Execute() override {
        auto login = XmasEventUtilities::GetLoginData();
        login->ClaimReward(day);
        if (auto* reward = XmasEventUtilities::Config()->GetLoginReward(day, login->activatedLv))
            GrantEventReward(reward->ParseToItemInfo(), RewardReason::XmasLogin);
        claimed->Dispatch();
        Log("ClaimXmasLoginReward Mile:{}", day.Get());
        // Measured from the record's start to the end of the event, not from now; 6.25 days are
        // reported as 7.
        const TimeSpan left = XmasEventUtilities::GetLoginEndTime() - TimeUtils::ParseToDateTime(login->timeGenerate);
        services::SendFeatureXmasLogin(MetricName::FeatureXmasLogin, UserDataUtils::GetCurrentCharacterLevel(), day,
                                       int(std::ceil(left.TotalDays())));
    }
};

// ---- Gifts for the time online. Nothing grants them: a tap only tells how things stand.

class ValidateXmasOnlineTimeCmd : public Command {
    Inject<MainCharacterData> CharacterData;
    // The next gift is the one after those claimed today: with 2 claimed it is gift 3, and if its
    // row says 10 minutes, the wait becomes 600 seconds. Past the last gift, or without a row, the
    // wait stays as it was.
    void Execute() override {
        auto online = CharacterData->xmasEventData->onlineData;
        const int next = online->GetClaimedCount(XmasEventUtilities::GetCurrentOnlineDay()) + 1;
        auto table = XmasEventUtilities::Config();
        auto* gift =
            table->GetMaxOnlineRewardCount() >= next ? table->GetOnlineReward(next, online->activatedLv) : nullptr;
        if (gift) online->timeToClaim = float(gift->timeInMinutes * 60);
    }
};

class CheckClaimXmasOnlineCmd : public Command {
    void Execute() override {
        Refuse(XmasEventUtilities::IsClaimedAllRewardsToday() ? "XMAS_ONLINE_ALL_CLAIMED_LONG"
                                                              : "XMAS_ONLINE_NOT_READY_TO_CLAIM");
    }
};

// ---- The war

class UpdateXmasWarQuestProgressCmd : public Command {
    Inject<UpdateXmasWarQuestProgressParameters> Parameters;
    void Execute() override {
        const UpdateXmasWarQuestProgressParameters& battle = Parameters;
        // A battle that matches no quest changes nothing. The bonus count goes into the points
        // only; the progress handed on is the base count.
        if (auto* quest = XmasEventUtilities::Config()->GetWarQuest(battle.type, battle.mode, battle.difficulty))
            XmasEventUtilities::GetWarData()->UpdateQuestProgress(
                quest->id, quest->GetPoints(battle.baseCount, battle.bonusCount), battle.baseCount);
    }
};

class ClaimXmasWarMilestoneCmd : public Command {
    Inject<int> milestoneId;
    Inject<OnClaimXmasWarMilestoneSuccessSignal> claimed;

    void Execute() override {
        // All checks come before the record is touched, so a refused claim leaves no trace. An
        // unknown id ends silently, and a total equal to the threshold is enough. The success
        // signal goes out after the milestone is marked, so listeners that redraw find it claimed.
        auto war = XmasEventUtilities::GetWarData();
        if (war->IsClaimedMilestone(milestoneId)) return Refuse("XMAS_WAR_MILESTONE_CLAIMED");
        auto* milestone = XmasEventUtilities::Config()->GetWarMilestone(milestoneId);
        if (!milestone) return;
        if (war->totalPoints < milestone->point) return Refuse("XMAS_WAR_NOT_ENOUGH_POINT");
        war->ClaimMilestone(milestoneId);
        GrantEventReward(milestone->ParseToItemInfo(), RewardReason::XmasWar);
        claimed->Dispatch();
        Log("ClaimXmasWarReward Mile:{}", milestoneId.Get());
        services::SendFeatureXmas(MetricName::FeatureXmasWar, UserDataUtils::GetCurrentCharacterLevel(), milestoneId);
    }
};

void BindWinter(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ClaimXmasLoginRewardSignal>().To<ClaimXmasLoginRewardCmd>();
    commands.Bind<CheckClaimXmasOnlineSignal>().To<CheckClaimXmasOnlineCmd>();
    commands.Bind<ValidateXmasOnlineTimeSignal>().To<ValidateXmasOnlineTimeCmd>();
    commands.Bind<UpdateXmasWarQuestProgressSignal>().To<UpdateXmasWarQuestProgressCmd>();
    commands.Bind<ClaimXmasWarMilestoneSignal>().To<ClaimXmasWarMilestoneCmd>();
}
const app::Feature feature("winter event", BindWinter);

}
}
