/*
 * Brings a loaded account into line with the present tables, clock and release before play begins.
 * One signal starts a sequence of commands: the first walks a fixed list of small steps over the
 * account and its current hero, the second hands the account to the running services and opens
 * play, and the others prepare quests, shop, metrics and notifications. The last command tells the
 * save controller that the account passed. The account must have a current hero, because the steps
 * get it by reference. Steps share no state but the account and the services, so their order in
 * the list is part of the logic.
 */
#include "engine/core/lists.h"
#include "engine/io/device.h"
#include "game/analytics/general_events.h"
#include "game/app/feature.h"
#include "game/app/of_hero.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/time_utils.h"
#include "game/config/account/key_config.h"
#include "game/config/dungeon_config.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/tower_utils.h"
#include "game/dungeon/results/road_progress.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/lessons/lessons.h"
#include "game/live/campaign/campaign_setup.h"
#include "game/live/login/daily_login.h"
#include "game/live/quests/quest_start.h"
#include "game/live/seasons/anniversary.h"
#include "game/live/seasons/winter.h"
#include "game/live/war/event_war.h"
#include "game/online/raid/raid_utils.h"
#include "game/outside/lookups.h"
#include "game/outside/notification.h"
#include "game/player_data/clock_mistakes.h"
#include "game/player_data/day_change.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/player_data/news.h"
#include "game/player_data/play_time.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/player_data/validation.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/arena_data.h"
#include "game/records/bought_data.h"
#include "game/records/event_data.h"
#include "game/records/items/hero_skills.h"
#include "game/records/progress_data.h"
#include "game/records/quest_data.h"
#include "game/records/tutorial_data.h"
#include "game/shop/gallery/gallery_data.h"
#include "game/shop/payment_service.h"
#include "game/shop/sales/piggy_bank.h"
#include "game/shop/vendor/vendor_goods.h"
#include "game/shop/subscriptions/subscriptions.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/utils.h"

namespace start {
namespace {

using namespace app;
using namespace player_data;
using live::FirstAnniversaryEventUtilities, live::XmasEventUtilities;

template <class T>
Ref<T> Table() {
    return config::GetConfig<T>();
}

// The steps in their order. Each may run again on a sound account without changing it.

void MovePurchasedSkillPoints(UserData& account, MainCharacterData& hero) {
    // Taking the points and leaving 0 behind makes the move happen once. With 5 on the account and
    // 2 on the hero, the hero ends with 7, and the next run adds 0. A negative count is cleared
    // but takes nothing from the hero.
    hero.skillPointPurchased += std::max(std::exchange(account.skillPointPurchased, 0), 0);
}
// Limits and intervals are set from the tables at each validation, so a changed table reaches
// counters that were saved under the old one.
void SetUpKeyCounters(UserData& account, MainCharacterData& hero) {
    auto keys = Table<config::KeyConfig>();
    auto setUp = [](BaseKeyData& key, const config::KeyConfigElement& row) {
        key.SetupConfig(row.max, row.intervalInSeconds);
    };
    setUp(hero.stamina, keys->GetStaminaConfig());
    setUp(hero.videoPoint, keys->GetVideoPointConfig());
    setUp(hero.duelArenaData->entryData, keys->GetArenaKeyConfig());
    shop::ValidateVideoTickets(account);
}
void MoveToNewExperienceCurve(UserData&, MainCharacterData& hero) {
    // A hero already on the new curve must not be converted again, since his experience would be
    // read against the wrong table.
    if (hero.isUseNewExpFormula) return;
    auto heroes = Table<config::HeroConfig>();
    auto& old = heroes->GetListUserExpOld(hero.groupId, hero.subId);
    auto& now = heroes->GetListUserExp(hero.groupId, hero.subId);
    const bool comparable = !old.empty() && !now.empty();
    // The hero keeps his place on the curve, not his number of points: the progress read from the
    // old table is turned back into points by the new one. If either table has no rows, the points
    // stay as they are, but the hero is still passed through the update.
    hero.UpdateNewExpFormula(
        comparable ? UserDataUtils::ExpProgressToExp(UserDataUtils::GetExpProgress(hero.GetExp(), old), now)
                   : hero.GetExp());
}
// Opens what the tables have added behind the highest victories.
void CompleteWorldMap(UserData&, MainCharacterData& hero) {
    using lobby::WorldMapUtils;
    auto& map = *hero.worldMapData;
    auto dungeons = Table<config::DungeonConfig>();
    // Finds the highest node with at least one star and clears it again with the stars it has,
    // which opens the dungeon behind it if the tables have gained one. A node won with two stars
    // is cleared with two, so the result itself does not change. The return value tells whether
    // there was such a node.
    auto clearHighestAgain = [&](std::optional<config::ScenarioDifficulty> of) {
        auto node =
            WorldMapUtils::GetHighestNodeWithHigherOrSameStatus(map, *dungeons, lobby::NodeStatus::ONE_STAR, of);
        if (int stars = node ? WorldMapUtils::StatusToStar(node->status) : 0)
            lobby::RoadProgress::ClearDungeonAndUnLockNextDungeon(node->nodeId, stars, map, *dungeons);
        return bool(node);
    };
    // The map is matched with the ids in the tables before the search, which relies on both.
    map.ValidateWithConfig(dungeons->DungeonIds());
    // Without a single victory there is nothing to clear again, so the first node is opened to
    // give the hero a place to begin.
    if (!clearHighestAgain(std::nullopt)) map.AddNode(0)->status = lobby::NodeStatus::UNLOCKED;
    // The search above finds one node over all difficulties. This repeats it within each
    // difficulty, so that each has its own highest victory carried on.
    for (auto difficulty : EnumMembers<config::ScenarioDifficulty>()) clearHighestAgain(difficulty);
}
void RecordOpenFeatures(UserData& account, MainCharacterData& hero) {
    bool error = false;
    if (account.lastVersionPlayed.empty() ||
        !ui_services::Utils::IsOlderVersion(account.lastVersionPlayed, "1.23.1.2", error))
        return;
    for (auto feature : EnumMembers<app::FeatureName>())
        if (lobby::FeatureUtils::IsUnlockFeature(feature, account, *config::GetConfigManager()))
            hero.featureUnlocked->UnlockFeature(feature);
}
void CompleteOldTutorials(UserData& account, MainCharacterData& currentHero) {
    bool error = false;
    if (account.lastVersionPlayed.empty() ||
        !ui_services::Utils::IsOlderVersion(account.lastVersionPlayed, "1.51.0.0", error))
        return;
    // The groups are completed for all heroes of the account, not just the current one, because
    // this step no longer applies once the new version is recorded.
    for (auto& hero : account.MainCharacterCollectDatas)
        for (int group : {0, 1, 2, 3, 4, 5, 6, 7, 101, 102, 103}) hero->GetTutorialData()->AddTutorialComplete(group);
    // The manager is given the current hero's list again, since the loop has just added to it.
    // InitTutorial runs later and builds on this.
    Service::Get<tutorial::TutorialManager>()->LoadTutorialProgress(currentHero.GetTutorialData()->listIdsComplete);
}
void InitTutorial(UserData& account, MainCharacterData&) {
    auto hero = account.GetCurrentCharacterData();
    Service::Get<tutorial::TutorialManager>()->InitTutorial(hero, tutorial::MakeLessons(hero));
}
// What older saves keep in fields of their own.
void MoveOlderCounts(UserData& account, MainCharacterData&) {
    for (auto& hero : account.MainCharacterCollectDatas) {
        for (auto& [key, calendar] : hero->dailyLoginDatas) calendar->ListCountedGifts();
        for (auto type : EnumMembers<shop::PiggyBankType>())
            if (auto bank = hero->GetPiggyBankData(type); bank && bank->soulSaved >= 1)
                bank->mValue = std::exchange(bank->soulSaved, 0);
    }
}
void FillNewPiggyBanks(UserData&, MainCharacterData& hero) { shop::PiggyBanks::Validate(hero); }
void StampIdentity(UserData& account, MainCharacterData&) {
    // Written anew at each validation, so a save brought from another device carries this device's
    // identifier from now on.
    for (auto& hero : account.MainCharacterCollectDatas) {
        hero->SetDeviceId(device::Identifier());
        hero->firebaseUID = account.fireBaseUserId;
    }
}
void RenewAnniversaryLogin(UserData&, MainCharacterData& hero) {
    auto& login = hero.firstAnniversaryLoginData;
    // Missing data, a time of 0 or a negative level all mean that the login event was not properly
    // begun. The new record gets both values, so the next run returns here.
    if (login && login->timeGenerate != 0 && login->activatedLv >= 0) return;
    login = Make<live::FirstAnniversaryLoginData>();
    login->timeGenerate = TimeUtils::CurrentTimeInSecond();
    login->activatedLv = UserDataUtils::GetCharacterLevel(hero);
}
void BeginAnniversaryQuests(UserData&, MainCharacterData& hero) {
    // Only an empty list starts a chain; a chain under way keeps its progress.
    if (FirstAnniversaryEventUtilities::IsEnableQuestEvent() && hero.firstAnniversaryQuestData->questInfos.empty())
        FirstAnniversaryEventUtilities::StartNewChain(hero);
}
void RenewWinterEvent(UserData&, MainCharacterData& hero) {
    // The three parts of the event end separately, so each is tested for itself.
    if (!XmasEventUtilities::IsLoginOver()) XmasEventUtilities::RenewLogin(hero);
    if (!XmasEventUtilities::IsOnlineOver()) XmasEventUtilities::RenewOnline(Ref(&hero));
    if (!XmasEventUtilities::IsWarOver()) XmasEventUtilities::RenewWar(hero);
}
void JoinEventWar(UserData&, MainCharacterData& hero) {
    if (!live::EventWarUtils::IsEventAvailable()) return;
    // Data in the older field moves over only if its event is not among those joined. It is added
    // before it is removed, and before the entry for the current event.
    if (auto old = hero.GetOldEventWarData(); old && !hero.IsJoinedEventWar(old->eventId)) {
        hero.AddNewEventWarData(old);
        hero.RemoveOldEventWarData();
    }
    hero.AddNewEventWarData(Make<live::EventWarData>(live::EventWarUtils::GetCurrentEventId()));
}
void CountPackagesOfThisWeek(UserData&, MainCharacterData& hero) {
    if (hero.BundlePackageBoughtData) hero.BundlePackageBoughtData->ValidatePurchaseCount();
}

void FindCountry(UserData&, MainCharacterData& hero) {
    // Gives the test below a record to read when the save has none.
    if (!hero.CountryInfo) hero.CountryInfo = Make<services::CountryInfo>();
    if (hero.CountryInfo->hasFound) return;
    // The answer may come after this step has returned, so the callback holds its own reference to
    // the hero. A failed search changes nothing, and a later validation asks again.
    services::GetCountryApi([hero = Ref(&hero)](bool found, const Ref<services::CountryInfo>& country) {
        if (found) hero->CountryInfo = country;
    });
}

void RebalanceEquipment(UserData& account, MainCharacterData&) {
    for (auto& hero : account.MainCharacterCollectDatas) items::EquipmentTools::ValidateEquipmentStat(*hero);
}

void RepairAncients(UserData& account, MainCharacterData&) {
    for (auto& hero : account.MainCharacterCollectDatas) {
        items::AncientUtils::ValidateAncientSkills(*hero);
        items::AncientUtils::ValidateAncientSlot(hero);
    }
}

void ConvertMasteryLevels(UserData& account, MainCharacterData&) {
    for (auto& hero : account.MainCharacterCollectDatas) lobby::MasteryUtils::ValidateMasteryData(*hero);
}

// The service knows a hero by his name, and takes none with a tab, which older releases let through.
void TidyNames(UserData& account, MainCharacterData&) {
    // Control signs become blanks, so "Ana", a tab and "B" turn into "Ana B". The sign is taken as
    // unsigned because the bytes of letters outside ASCII lie above 127: as signed values they
    // could be negative, fall below the blank and be replaced too.
    for (auto& hero : account.MainCharacterCollectDatas)
        std::ranges::replace_if(
            hero->displayName, [](unsigned char sign) { return sign < ' ' || sign == 127; }, ' ');
}

void RecordSoulLinks(UserData& account, MainCharacterData&) {
    auto links = Make<lobby::SoulLinkDataManager>();  // the last one may know another account's heroes
    for (auto& hero : account.MainCharacterCollectDatas) links->UpdateCharacterStatus(hero);
    // The new set is filled before it becomes the service, so a lookup finds all heroes in it.
    Service::CheckAndSetNewService<lobby::SoulLinkDataManager>(links);
}

void CompleteTower(UserData&, MainCharacterData& hero) {
    auto& tower = *hero.bloodyTowerProgressData;
    // The tower is opened by the hero's level first and then matched with the highest floor that
    // can be played.
    lobby::BloodyTowerUtils::CheckUnLockBloodyTower(tower, UserDataUtils::GetCharacterLevel(hero));
    tower.ValidateWithConfig(lobby::BloodyTowerUtils::GetHighestFloorPlayable());
}

void UnlockRaid(UserData&, MainCharacterData&) { online::RaidUtils::CheckUnlockRaid(); }

void SetUpRaidEntries(UserData& account, MainCharacterData&) {
    // While entries are not limited, the saved counts stay untouched.
    if (!online::RaidUtils::IsEnableLimitedEntries()) return;
    for (auto& hero : account.MainCharacterCollectDatas) online::RaidUtils::ValidateRaidEntry(*hero);
}

void UpdateToPreset(UserData& account, MainCharacterData&) {
    for (auto& hero : account.MainCharacterCollectDatas)
        if (auto preset = hero->GetPreset(items::SkillPreset::PVE); !preset->HasInited())
            preset->TransferData(*hero->characterSkillData);
}

void FillSkillSlots(UserData&, MainCharacterData& hero) {
    // Runs for the current hero alone, but over all his presets, not just the one filled by
    // UpdateToPreset.
    for (auto preset : EnumMembers<items::SkillPreset>())
        items::SkillDataUtils::AutoGenerateActiveSkillEquippedWithCurrentLevel(hero, preset);
}

void RenewLoginCalendar(UserData&, MainCharacterData& hero) { live::DailyLoginUtils::ValidateDailyLoginData(hero); }

void CorrectClock(UserData& account, MainCharacterData&) { FollowClock(account, TimeUtils::CurrentTimeInSecond()); }

// The steps run from top to bottom, and a new one needs its place chosen with care. The clock
// comes first because later steps stamp and compare times. Older counts move before the calendar
// and the piggy banks are validated, old tutorials are completed before the tutorial is
// initialised, and the PVE preset takes over the older skills before the slots are filled. An
// exception in one step stops those behind it.
constexpr void (*validationSteps[])(UserData& account, MainCharacterData& currentHero) = {
    CorrectClock,
    TidyNames,
    MovePurchasedSkillPoints,
    MoveOlderCounts,
    RenewLoginCalendar,
    SetUpKeyCounters,
    MoveToNewExperienceCurve,
    CompleteWorldMap,
    CompleteTower,
    UnlockRaid,
    RecordOpenFeatures,
    CompleteOldTutorials,
    FillNewPiggyBanks,
    StampIdentity,
    ConvertMasteryLevels,
    RenewAnniversaryLogin,
    BeginAnniversaryQuests,
    FindCountry,
    RenewWinterEvent,
    JoinEventWar,
    RebalanceEquipment,
    RepairAncients,
    SetUpRaidEntries,
    CountPackagesOfThisWeek,
    RecordSoulLinks,
    UpdateToPreset,
    InitTutorial,
    FillSkillSlots,
};

class ValidateUserDataCmd : public Command {
    Inject<UserData> account;
    void Execute() override {
        // The current hero is looked up for each step and must exist.
        for (auto step : validationSteps) step(**account, *account->GetCurrentCharacterData());
        // Reached only when no step has thrown, so a half-validated account is not handed on for
        // saving from here.
        SaveSoon();
    }
};

// If the player left the game before he put on what he had found, he is told of it once more.
void MarkWhatIsStronger(const MainCharacterData& hero) {
    using namespace items::EquipmentTools;
    // The old list is taken out and rebuilt below. An item that is no longer stronger drops off it
    // and is announced again if it becomes stronger later.
    const auto told = std::exchange(hero.inventoryData->toldAsStronger, {});
    for (auto& best : GetListEquipmentStrongerThanCurrentEquippedEquipment(hero)) {
        const auto type = best->configId->EquipmentType;
        const auto worn = GetEquipmentEquippedInSlot(hero, type);
        // Something worn in a cosmetic slot is taken as the player's choice, so stronger stats
        // there are not announced. An empty cosmetic slot still is.
        const bool isChosenForLooks = worn && IsCosmeticEquipment(type);
        if (best == worn || isChosenForLooks) continue;
        // Only an item missing from the old list adds a mark, but both kinds are remembered. With
        // 7 told before and 7 and 9 stronger now, only the category of 9 is marked, and the list
        // becomes 7 and 9.
        if (!Holds(told, best->collectID)) NewItems()->Add(GetEquipmentCategory(type));
        hero.inventoryData->toldAsStronger.push_back(best->collectID);
    }
}

class FinishValidateUserDataCmd : public Command {
    Inject<UserData> account;
    void Execute() override {
        // These managers are handed the account at each validation, so after a fallback to a
        // backup they follow the older save.
        Service::Get<CheckNewDayManager>()->UpdateUserData(account);
        Service::Get<PlayTimeManager>()->UpdateUserData(account);
        if (auto gallery = config::GetConfig<items::CosmeticGalleryConfig>())
            gallery->SetupTable(*config::GetConfigManager());
        app::BeginPlay();
        MarkWhatIsStronger(*account->GetCurrentCharacterData());
        app::Session()->timeStartPlayCurrentCharacter = TimeUtils::CurrentTimeInSecond();
        app::Session()->playedHero = account->GetCurrentCharacterData()->id;
        // The shop's goods are refreshed once for each change of release. The comparison has to
        // come before the version is overwritten below.
        if (account->lastVersionPlayed != device::Version())
            shop::VendorGoods::RefreshShopVendorItem(*account->GetCurrentCharacterData(),
                                                     TimeUtils::CurrentTimeInSecond(), false);
        // Written only now because RecordOpenFeatures and CompleteOldTutorials read the former
        // version. If a step fails, the old value stays and they apply again next time.
        account->lastVersionPlayed = device::Version();
    }
};

class AllowBackupsCmd : public Command {
    void Execute() override { Service::Get<SaveAndLoadDataController>()->SetValidated(); }
};

}

static void BindUserDataValidation(Context& context) {
    // InSequence keeps the order of the list: the account is put right before the quests and the
    // shop read it, and AllowBackupsCmd is reached only after the commands before it have run.
    context.commandBinder->Bind<ValidateUserDataSignal>()
        .To<ValidateUserDataCmd>()
        .To<FinishValidateUserDataCmd>()
        .To<live::InitAchievementLogicCmd>()
        .To<live::InitDailyQuestLogicCommand>()
        .To<live::InitSevenDaysCampaignLogicCmd>()
        .To<shop::InitIapCommand>()
        .To<services::InitMetricCommand>()
        .To<services::OnGameStartMetricCommand>()
        .To<services::InitNotificationSystemCmd>()
        .To<AllowBackupsCmd>()
        .InSequence();
}
static const Feature feature("validation", BindUserDataValidation);

}
