#include "game/start/user_data_validation.h"
#include "engine/io/device.h"
#include "engine/core/log.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/time_utils.h"
#include "game/config/dungeon_config.h"
#include "game/config/small_tables.h"
#include "game/player_data/day_change.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/utils.h"
#include "game/app/feature.h"
#include "game/records/bought_data.h"
#include "game/records/event_data.h"
#include "game/records/tutorial_data.h"
#include "game/records/progress_data.h"
#include "game/records/arena_data.h"

namespace start {
namespace {

using namespace player_data;

template <class T>
Ref<T> Table() {
    return config::GetConfig<T>();
}

// ---- Validation: the steps in their order. Each may run again on a sound account without changing it.

void MovePurchasedSkillPoints(UserData& account, MainCharacterData& hero) {
    hero.skillPointPurchased += std::max(std::exchange(account.skillPointPurchased, 0), 0);
}
void SetUpKeyCounters(UserData&, MainCharacterData& hero) {
    auto keys = Table<config::KeyConfig>();
    auto setUp = [](BaseKeyData& key, const config::KeyConfigElement& row) {
        key.SetupConfig(row.max, row.intervalInSeconds);
    };
    setUp(hero.stamina, keys->GetStaminaConfig());
    setUp(hero.videoPoint, keys->GetVideoPointConfig());
    setUp(hero.duelArenaData->entryData, keys->GetArenaKeyConfig());
    UserResourcesUtils::ValidateVideoTicket(hero);
}
void MoveToNewExperienceCurve(UserData&, MainCharacterData& hero) {
    if (hero.isUseNewExpFormula) return;
    auto heroes = Table<config::HeroConfig>();
    auto& old = heroes->GetListUserExpOld(hero.groupId, hero.subId);
    auto& now = heroes->GetListUserExp(hero.groupId, hero.subId);
    const bool comparable = !old.empty() && !now.empty();
    hero.UpdateNewExpFormala(
        comparable ? UserDataUtils::ExpProgressToExp(UserDataUtils::GetExpProgress(hero.GetExp(), old), now)
                   : hero.GetExp());
}
void CompleteWorldMap(UserData&, MainCharacterData& hero) {
    auto& map = *hero.worldMapData;
    map.ValidateWithConfig(Table<config::DungeonConfig>()->DungeonIds());
    bool hasStar = false;
    for (auto& [id, node] : map.nodeDict) hasStar |= node->status >= lobby::NodeStatus::ONE_STAR;
    if (!hasStar) map.AddNode(0)->status = lobby::NodeStatus::UNLOCKED;
}
void CompleteOldTutorials(UserData& account, MainCharacterData&) {
    bool error = false;
    if (account.lastVersionPlayed.empty() ||
        !ui_services::Utils::IsOlderVersion(account.lastVersionPlayed, "1.51.0.0", error))
        return;
    for (auto& hero : account.MainCharacterCollectDatas)
        for (int group : {0, 1, 2, 3, 4, 5, 6, 7, 101, 102, 103})
            if (auto& done = hero->GetTutorialData()->listIdsComplete;
                std::find(done.begin(), done.end(), group) == done.end())
                done.push_back(group);
}
void StampIdentity(UserData& account, MainCharacterData&) {
    for (auto& hero : account.MainCharacterCollectDatas) {
        hero->deviceId = device::Identifier();
        hero->firebaseUID = account.fireBaseUserId;
    }
}
void RenewAnniversaryLogin(UserData&, MainCharacterData& hero) {
    auto& login = hero.firstAnniversaryLoginData;
    if (login && login->timeGenerate != 0 && login->activatedLv >= 0) return;
    login = Make<live::FirstAnniversaryLoginData>();
    login->timeGenerate = TimeUtils::CurrentTimeInSecond();
    login->activatedLv = UserDataUtils::GetCharacterLevel(hero);
}
void CountPackagesOfThisWeek(UserData&, MainCharacterData& hero) {
    if (auto packages = hero.BundlePackageBoughtData)
        for (auto& [id, count] : packages->bought)
            if (!packages->currentBought.Contains(id)) packages->currentBought[id] = count;
}

constexpr void (*validationSteps[])(UserData& account, MainCharacterData& currentHero) = {
    MovePurchasedSkillPoints, SetUpKeyCounters, MoveToNewExperienceCurve, CompleteWorldMap,
    CompleteOldTutorials,     StampIdentity,    RenewAnniversaryLogin,    CountPackagesOfThisWeek,
};

class ValidateUserDataCmd : public Command {
    Inject<UserData> account;
    void Execute() override {
        for (auto step : validationSteps) step(**account, *account->GetCurrentCharacterData());
        Service::Get<SaveAndLoadDataController>()->Save();
    }
};

class FinishValidateUserDataCmd : public Command {
    Inject<UserData> account;
    void Execute() override {
        Service::Get<CheckNewDayManager>()->UpdateUserData(account);
        auto data = Service::Get<GameStaticData>();
        data->Reset();
        data->timeStartPlayCurrentCharacter = TimeUtils::CurrentTimeInSecond();
        account->lastVersionPlayed = device::Version();
    }
};

// ---- A new day: the steps for each hero, in their order. One that fails leaves the others to do their work.

bool OnOtherDays(int lastTimePlay) {
    return TimeUtils::DayNumber(lastTimePlay) != TimeUtils::DayNumber(TimeUtils::CurrentTimeInSecond());
}

constexpr struct {
    const char* what;
    void (*run)(MainCharacterData& hero);
} dayResets[] = {
    {"shop vendor", [](MainCharacterData& hero) { hero.GetShopVendorData()->refreshCount = 0; }},
    {"dungeon videos", [](MainCharacterData& hero) { hero.dungeonWatchVodData = Make<lobby::DungeonWatchVodData>(); }},
    {"duel arena", [](MainCharacterData& hero) { hero.duelArenaData->todayData = {}; }},
    {"video points",
     [](MainCharacterData& hero) {
         if (Table<config::KeyConfig>()->GetVideoPointConfig().enableDailyMode)
             UserResourcesUtils::ResetVideoPoint(hero);
         UserResourcesUtils::ResetVideoTicket(hero);
     }},
    {"tower",
     [](MainCharacterData& hero) {
         if (auto& tower = *hero.bloodyTowerProgressData; OnOtherDays(tower.lastTimePlay)) tower.entryCount = 0;
     }},
};

class OnThroughNewDayCmd : public Command {
    Inject<UserData> account;
    void Execute() override {
        for (auto& hero : account->MainCharacterCollectDatas)
            for (auto& reset : dayResets) try {
                    reset.run(*hero);
                } catch (const std::exception& error) {
                    LogException(error, std::string("new day, ") + reset.what);
                }
        Service::Get<SaveAndLoadDataController>()->Save();
    }
};

}

static void BindUserDataValidation(Context& context) {
    context.commandBinder->Bind<ValidateUserDataSignal>()
        .To<ValidateUserDataCmd>()
        .To<FinishValidateUserDataCmd>()
        .InSequence();
    context.commandBinder->Bind<OnThroughNewDaySignal>().To<OnThroughNewDayCmd>();
}
static const Feature feature("validation", BindUserDataValidation);

}
