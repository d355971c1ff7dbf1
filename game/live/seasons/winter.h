#pragma once
#include "engine/core/signal.h"
#include "game/app/time_engines.h"
#include "game/app/time_utils.h"
#include "game/doors/popup_notify.h"
#include "game/live/seasons/season_tables.h"
#include "game/records/character_data.h"

// The winter event: gifts for each day, gifts for the time online, and a war whose points come from battles. It is
// switched off, so nothing begins, renews or feeds its records, and nothing can be claimed.
namespace live {

struct XmasEventUtilities {
    static bool IsLoginOver() { return true; }
    static bool IsOnlineOver() { return true; }
    static bool IsWarOver() { return true; }
    static bool IsLoginClaimable() { return false; }
    static bool IsOnlineClaimable() { return false; }
    static bool IsWarClaimable() { return false; }

    // Raids and duels tell these two how they ended; the campaign and the tower don't. Both count nothing meanwhile.
    static void UpdateWarKillQuest(battle::BattleMode, config::ScenarioDifficulty, int /*bonusValue*/) {}
    static void UpdateWarWinQuest(battle::BattleMode, int /*bonusValue*/, config::ScenarioDifficulty) {}

    static Ref<XmasEventConfig> Config() { return config::GetConfig<XmasEventConfig>(); }
    static Ref<XmasLoginData> GetLoginData();
    static Ref<XmasOnlineData> GetOnlineData();
    static Ref<XmasWarData> GetWarData();
    static Date GetLoginStartTime() { return Window("login").GetStartTime(); }
    static Date GetLoginEndTime() { return Window("login").GetEndTime(); }
    static Date GetOnlineStartTime() { return Window("online").GetStartTime(); }
    static Date GetOnlineEndTime() { return Window("online").GetEndTime(); }
    static Date GetWarStartTime() { return Window("war").GetStartTime(); }
    static Date GetWarEndTime() { return Window("war").GetEndTime(); }
    static TimeSpan GetLoginRemainTime() { return GetLoginEndTime() - app::TimeUtils::CurrentTime(); }
    static TimeSpan GetOnlineRemainTime() { return GetOnlineEndTime() - app::TimeUtils::CurrentTime(); }
    static TimeSpan GetWarRemainTime() { return GetWarEndTime() - app::TimeUtils::CurrentTime(); }

    static int GetCurrentOnlineDay();
    static int GetTodayClaimedCount() { return GetOnlineData()->GetClaimedCount(GetCurrentOnlineDay()); }
    static bool IsClaimedAllRewardsToday() { return GetTodayClaimedCount() >= Config()->GetMaxOnlineRewardCount(); }

    static bool IsGiftDue() { return GetOnlineData()->timeToClaim < 1; }
    static std::string TimeToGift();  // in minutes and seconds, or that it is due

    // A record that no start has stamped yet begins anew, at the hero's present level.
    static void RenewLogin(player_data::MainCharacterData& hero);
    static void RenewOnline(const Ref<player_data::MainCharacterData>& hero);  // also lets the time to the gift run
    static void RenewWar(player_data::MainCharacterData& hero);

private:
    static config::EventTimeInfo Window(std::string_view activity);
};

// Counts down to the next gift while the game runs.
class XmasOnlineTimer : public Object, public app::SimTimeObserver {
public:
    void Activate() { activated = true; }
    void OnSimTime(std::uint32_t dt) override;

private:
    bool activated = false;
};

// Tells once a day of the winter gifts. The game doesn't enter it among its announcements.
class XmasEventBannerNotify : public items::AbsPopupNotify {
public:
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    bool IsNotify(const std::string& sceneName) override;
    void Process(Callback<> onContinue, Callback<> onBreak) override;

protected:
    void OnShow() override;
};

struct UpdateXmasWarQuestProgressParameters {
    XmasWarQuestType type{};
    battle::BattleMode mode{};
    config::ScenarioDifficulty difficulty{};
    int baseCount = 0;
    int bonusCount = 0;
};

class ShowXmasLoginPopupSignal : public Signal<> {};
class ClaimXmasLoginRewardSignal : public Signal<int> {};  // by its day
class OnClaimXmasLoginRewardSuccessSignal : public Signal<> {};
class ShowXmasOnlinePopupSignal : public Signal<> {};
class CheckClaimXmasOnlineSignal : public Signal<> {};
class OnClaimXmasOnlineRewardSuccessSignal : public Signal<> {};
class ValidateXmasOnlineTimeSignal : public Signal<Ref<player_data::MainCharacterData>> {
};  // the next gift's countdown
class ShowXmasWarPopupSignal : public Signal<> {};
class UpdateXmasWarQuestProgressSignal : public Signal<UpdateXmasWarQuestProgressParameters> {};
class ClaimXmasWarMilestoneSignal : public Signal<int> {};  // by its id
class OnClaimXmasWarMilestoneSuccessSignal : public Signal<> {};

}
