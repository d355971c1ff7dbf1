/*
 * Holds the commands that turn started subsystems into a playable game, run in order by
 * FinishSetupSubSystemsSignal. The first makes the managers and registers them as services, and
 * the later ones fetch them from there. Then errors are routed to a popup, the account is loaded
 * or begun, and FinishInit lets the waiting caller go on. The clock is set from the server last.
 * The error popup stays in use until the title reports that it has loaded.
 */
#include "game/start/start_up.h"
#include "engine/core/lists.h"
#include "engine/io/device.h"
#include "game/analytics/general_events.h"
#include "game/analytics/marketing_events.h"
#include "game/app/application_handler.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/app/time_utils.h"
#include "game/bag/rewards/reward_popup.h"
#include "game/doors/popup_notify.h"
#include "game/dungeon/corpses/corpse_records.h"
#include "game/live/event_utilities.h"
#include "game/live/seasons/winter.h"
#include "game/lobby/account/link_account_popup.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/arena/arena_heroes.h"
#include "game/online/arena/arena_state.h"
#include "game/online/raid/raid_heroes.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/season/raid_leaderboards.h"
#include "game/outside/asset_bundles.h"
#include "game/outside/crash_report.h"
#include "game/outside/lookups.h"
#include "game/outside/rating.h"
#include "game/player_data/cloud/account_logins.h"
#include "game/player_data/day_change.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/player_data/play_time.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/shop/packages/bundles.h"
#include "game/shop/packages/package_trial.h"
#include "game/start/bundle_loading.h"
#include "game/start/entry_context.h"
#include "game/start/title_scene.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/assets_loader.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/screens.h"
#include "game/ui_services/waiting_response.h"

namespace start {
namespace {

using namespace player_data;
using namespace ui_services;

// Makes the managers that live as long as the game. Features add theirs where the list of their like is.
class InitDataManagerCmd : public Command {
    Inject<GameLoopSubSystem> gameLoop;
    template <class T>
    Ref<T> Set(Ref<T> made = Make<T>()) {
        // The manager is registered first and then returned, so that the caller can go on to
        // configure it in the same statement.
        Service::Set<T>(made);
        return made;
    }
    template <class T>
    void Observe() {
        // Makes the manager a service and has the game loop drive it, so both hold the same
        // object.
        gameLoop->RegisterSimTimeObserver(Set<T>());
    }

    // The order counts: SaveWhenLeft fetches the PlayTimeManager and the
    // SaveAndLoadDataController, which SetObservers makes, so it can't move above it.
    void Execute() override {
        Log("InitDataManagerCmd");
        SignalManager::Get<InitCloudSignal>()->Dispatch();
        SetLoading();
        SetPopups();
        SetFeatures();
        SetSound();
        SetObservers();
        SaveWhenLeft();
    }

    void SetLoading() {
        Set<services::AssetBundleManager>()->SetAssetBundlesData(*config::GetConfig<config::AssetsVersionConfig>());
        const bool isBundled = Assets::Settings<BuildConfig>()->loadAssetsMode == LoadAssetsMode::Bundle;
        // Both branches are turned into the base reference, because the conditional needs one
        // common type. Any mode other than Bundle takes the logic for resources.
        Set<GameStaticData>()->loadAssetControlLogic =
            isBundled ? Ref<AbsLoadAssetControlLogic>(Make<BundleLoadAssetsControlLogic>())
                      : Ref<AbsLoadAssetControlLogic>(Make<ResourcesLoadAssetControlLogic>());
    }

    void SetPopups() {
        // The tutorial manager is looked up at each call and not captured here, since SetFeatures
        // makes it only after this step.
        Set<PopupManager>()->isBackBlocked = [] { return Service::Get<tutorial::TutorialManager>()->HoldsBackKey(); };
        Screens::EnterAll(*Service::Get<PopupManager>());
        Set<WaitResponseManager>();
    }

    void SetFeatures() {
        Set<tutorial::TutorialManager>();
        Set<items::PopupNotifyManager>();
        Set<items::ShowRewardReceiveQueueManager>();
        Set<lobby::SoulLinkDataManager>();
        Set<dungeon::CorpseDataManager>();
        Set<live::LoginTriggerEventManager>();
        Set<shop::PackagePlayTestData>();
        Set<shop::CurrentBundlePackageRewardVisualInfo>();
        Set<online::ArenaCurrentSeasonDataManager>();
        Set<online::CacheMainCharacterDataManager>();
        Set<online::DuelArenaStaticData>();
        Set<online::RaidCurrentSeasonDataManager>();
        Set<online::RaidDataManager>();
        Set<services::MarketingMetricManager>();
        Set<services::RatingDataManager>();
    }

    void SetSound() {
        auto sound = GameObject::New("SoundManager");
        sound->KeepThroughScenes();
        Set(sound->Add<SoundManager>())->isInLoadingScene = [] { return app::Session()->IsInLoadingScene(); };
    }

    void SetObservers() {
        Observe<CheckNewDayManager>();
        Observe<online::AutoSaveArenaCharacterData>();
        Observe<online::ArenaLeaderBoardCacheData>();
        Observe<SaveAndLoadDataController>();
        Observe<online::AutoSaveRaidCharacterData>();
        Observe<online::RaidLeaderboardCacheData>();
        Observe<live::XmasOnlineTimer>();
        Observe<PlayTimeManager>();
    }

    static void SaveWhenLeft() {
        auto saves = Service::Get<SaveAndLoadDataController>();
        for (auto* leaving : {&ApplicationHandler::onQuit, &ApplicationHandler::onPause}) {
            // Credit is added ahead of ForceSave so that, with handlers called in the order they
            // were added, the save already includes the play time of this session. Both are hooked
            // to quitting and to pausing, as a paused game may never come back.
            leaving->Add(Service::Get<PlayTimeManager>().Raw(), &PlayTimeManager::Credit);
            leaving->Add(saves.Raw(), &SaveAndLoadDataController::ForceSave);
        }
        saves->onCannotSave.Add(TellThatSavingFails);
    }

    static void TellThatSavingFails() {
        SignalManager::Get<ShowErrorPopupSignal>()->Dispatch(
            {LocalizationText::GetString("ERROR_WHEN_SAVE"), LocalizationText::BTN_OK});
    }
};

// Until the title is ready, an error is shown to the player.
class ListenExceptionCmd : public Command {
    Inject<ShowConfirmPopupSignal> showConfirm;
    Inject<FinishLoadTitleSceneSignal> finishLoadTitle;

    // The handlers stay registered after this returns, so the fields below carry their state from
    // one error to the next, until StopListening removes them.
    void Execute() override {
        Log("ListenExceptionCmd");
        ApplicationHandler::enableCatchException = true;
        ApplicationHandler::exception.Add(this, &ListenExceptionCmd::Show);
        finishLoadTitle->Add(this, &ListenExceptionCmd::StopListening);
    }
    void Show(LogLine line) {
        // The flag covers the time in which the popup is being put up, not the time it stays open.
        // An error raised meanwhile comes back here and returns at once, while a later one
        // replaces the stored details and asks again. Done clears the flag also when Ask throws.
        if (std::exchange(showing, true)) return;  // an error of the popup itself is not shown
        exceptionInfo = {line.message, line.trace};
        // A new error has not been reported yet, so the next click may send again.
        sendSuccess = false;
        struct Done {
            bool& showing;
            ~Done() { showing = false; }
        } done{showing};
        try {
            Ask();
        } catch (const std::exception&) {
        }
    }
    // Offers two ways: copying the report id or loading the account from the cloud. Neither click
    // closes the popup, so the player can copy first and load afterwards; it goes only when the
    // load succeeds.
    void Ask() {
        showConfirm->Dispatch(ShowConfirmPopupParameter(LocalizationText::GetString("ERROR_WHEN_INIT_GAME"),
                                                        LocalizationText::GetString("COPY_REPORT_ID"),
                                                        LocalizationText::GetString("BTN_LOAD"),
                                                        {this, &ListenExceptionCmd::CopyReportId},
                                                        &ListenExceptionCmd::LoadFromCloud)
                                  .DisableHideAfterClick());
    }
    static void LoadFromCloud() {
        // Runs after a successful load. FinishInit is called from here because the error may have
        // kept the start-up sequence from reaching it, and the callback given to Init is still
        // waiting.
        auto goOn = [] {
            Service::Get<PopupManager>()->Cached<ConfirmPopup>()->Hide();
            GameInitController::FinishInit();
        };
        SignalManager::Get<lobby::ShowLinkAccountPopupSignal>()->Dispatch({.OnSuccess = goOn, .IsSave = false});
    }
    void CopyReportId() {
        // The same identifier goes into the report, so a pasted id leads to its entry.
        device::Copy(device::Identifier());
        ui_services::ShowGoodNews(LocalizationText::GetString("REPORTID_HAS_BEEN_COPY"));
        try {
            // Once a report is stored, further clicks only copy the id. After a failed one the
            // next click tries again.
            if (!sendSuccess) SendReport();
        } catch (const std::exception&) {  // logged, it would open this popup again
        }
    }
    void SendReport() {
        auto waiting = Service::Get<WaitResponseManager>();
        waiting->OnSendRequest(WaitResponseManager::ARENA_API);
        auto finish = [this, waiting](bool isStored, const std::string&) {
            waiting->OnServerResponse(WaitResponseManager::ARENA_API);
            // Combined and not assigned, so that of two overlapping requests a late failure can't
            // undo a success: true and then false stays true.
            sendSuccess |= isStored;
        };
        services::ReportCrash(RealtimeDatabase::At())
            .Report({device::Identifier(), exceptionInfo, device::Version()}, {this, finish});
    }
    void StopListening() {
        ApplicationHandler::enableCatchException = false;
        ApplicationHandler::exception.Remove(this, &ListenExceptionCmd::Show);
        finishLoadTitle->Remove(this, &ListenExceptionCmd::StopListening);
    }
    bool showing = false;
    services::ExceptionInfo exceptionInfo;
    bool sendSuccess = false;
};

// Loads the account, or begins one with its first hero.
class CheckInitOrLoadUserDataCmd : public Command {
    Inject<InjectionBinder> binder;

    void Execute() override {
        binder->BindValue<bool>(false, services::USER_DATA_JUST_INITED);  // also for one that the cloud gives back
        auto saves = Service::Get<SaveAndLoadDataController>();
        const bool isNew = !saves->HasUserData();
        // Only a missing save leads to a new account. If loading throws, nothing here is replaced,
        // so a save that can't be read isn't taken for a first start.
        Ref<UserData> account = isNew ? Begin() : saves->LoadUserData();
        ReplaceAccount(account);
        // Set to true only after the new account is in place; while ReplaceAccount runs, the value
        // is still false.
        binder->BindValue<bool>(isNew, services::USER_DATA_JUST_INITED);
        if (isNew) services::SendGeneralInitData({device::Version()});
        Log("Check init or load");
    }
    static Ref<UserData> Begin() {
        app::Session()->isFirstTimeLogin = true;
        auto account = Make<UserData>()->InitData();
        auto hero = UserDataUtils::CreateCharacter(account, 1, 1, CharacterCreationContext::Free);
        hero->displayName = "Guest";
        // Selected by the id that the creation gave, so a new account starts with a current hero.
        account->SetSelectCharacter(hero->id);
        return account;
    }
};

// Runs the callback that Init kept. By this step the managers and the account exist, which is what
// the next scene relies on.
struct FinishSetupSubSystemsCmd : Command {
    void Execute() override { GameInitController::FinishInit(); }
};

// Asks for the device's time zone and then for the time there. Without an answer the device's clock goes on to serve.
class GetTimeFromServerCmd : public Command {
    // The second request is made only in the answer to the first, as it needs the zone; a country
    // without one sends an empty text. This command stands behind FinishSetupSubSystemsCmd, so the
    // way to the title doesn't wait for the network.
    void Execute() override {
        services::GetCountryApi([](bool found, const Ref<services::CountryInfo>& country) {
            if (found) services::GetUtcTimeApi(country->timeZone.value_or(""), SetClock);
        });
    }
    static void SetClock(bool success, const services::UtcTimeInfo& time) {
        if (!success) return;
        TimeUtils::SetTimeStamp(time.timestamp);
        Log("Get time {} {}", time.timestamp, TimeUtils::CurrentTime().Text());
    }
};

}

static void BindStartUp(Context& context) {
    // Keep this order. The managers come first, because the other commands fetch them as services.
    // The error listener stands before the account, so that a failed load reaches the player. The
    // game counts as set up only once the account is there.
    context.commandBinder->Bind<FinishSetupSubSystemsSignal>()
        .To<InitDataManagerCmd>()
        .To<ListenExceptionCmd>()
        .To<CheckInitOrLoadUserDataCmd>()
        .To<FinishSetupSubSystemsCmd>()
        .To<GetTimeFromServerCmd>()
        .InSequence()
        .Once();
}
static const Feature feature("start-up", BindStartUp);

}
