// The road to the title, and from it into the game.
#include "engine/core/log.h"
#include "engine/core/guard.h"
#include "engine/io/device.h"
#include "engine/scene/scenes.h"
#include "game/app/coroutiner.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/config/dungeon_config.h"
#include "game/config/dungeons/arena_config.h"
#include "game/config/game_constants.h"
#include "game/config/remote/config_files.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/popup_notify.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/lessons/tutorial_mode.h"
#include "game/live/event_utilities.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/arena/arena_heroes.h"
#include "game/online/arena/arena_state.h"
#include "game/online/raid/raid_heroes.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/raid/season/raid_leaderboards.h"
#include "game/outside/promotion_commands.h"
#include "game/player_data/cloud/cloud_data_controller.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/validation.h"
#include "game/records/preference_store.h"
#include "game/records/user_data.h"
#include "game/shop/ads/ad_controller.h"
#include "game/start/config_check.h"
#include "game/start/title_scene.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/assets_loader.h"
#include "game/ui_services/diagnostics.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/sound_manager.h"

namespace start {

using namespace player_data;
using namespace ui_services;

namespace {

// ---- From the check of the tables to the tap

class FinishCheckConfigCmd : public Command {
    Inject<OnFinishCheckConfigSignal> next;
    void Execute() override {
        // Set before the signal goes out, because the progress bar's mediator reads it to decide
        // between hiding and asking for the check.
        app::Session()->hasCheckConfig = true;
        next->Dispatch();
        if (auto ads = shop::AdController::Instantiate())
            ads->AdjustMediationVideoRewardHitRate(
                float(config::GetConfig<config::GameConfigConstant>()->config.videoAdRewardHitRate));
        const auto& arena = online::ArenaUtilities::GetArenaConfig()->GetArenaConstantConfig();
        // These cooldowns come from the tables, so they are set here, after the check of the
        // tables has ended.
        Service::Get<online::AutoSaveArenaCharacterData>()->UpdateCooldown(arena.cooldownSaveData);
        online::ArenaCache()->UpdateCooldown(arena.cooldownRefreshLeaderboard);
        Service::Get<online::AutoSaveRaidCharacterData>()->UpdateCooldown(
            online::RaidUtils::GetConstants().cooldownSaveData);
        online::RaidLeaderboards()->UpdateCooldown(online::RaidUtils::GetConstants().cooldownRefreshLeaderboard);
    }
};

class InitDynamicAssetsCmd : public Command {
    Inject<FinishDownloadDynamicAssetSignal> finish;
    void Execute() override {
        // Retain keeps the sequence waiting until Finish calls Release. Without it the commands
        // bound behind this one would run before the assets are loaded.
        Retain();
        app::Session()->loadAssetControlLogic->LoadAssets({this, &InitDynamicAssetsCmd::Finish});
    }
    void Finish() {
        // The signal precedes Release, so the bar is hidden before FinishInitGameSystemCmd lets
        // the title show its tap line.
        finish->Dispatch();
        Release();
    }
};

class LoadCachedFirebaseGameConfigCmd : public Command {
    void Execute() override { config::LoadCachedCloudTables(); }
};

class FinishInitGameSystemCmd : public Command {
    Inject<FinishPrepareToLoginSignal> finish;
    void Execute() override {
        // TitleSceneView::Ready listens for this, which is why the command stands last in its
        // sequence.
        finish->Dispatch();
        Log("finish");
    }
};

class InitSettingCmd : public Command {
    void Execute() override {
        auto sound = Service::Get<SoundManager>();
        sound->MuteMusic(Preferences::GetBool(PreferenceStore::MUTE_MUSIC));
        sound->MuteSound(Preferences::GetBool(PreferenceStore::MUTE_SOUND));
        if (HUDFPS::instance) HUDFPS::instance->Enable = Preferences::GetBool(PreferenceStore::FPS);
        // By now Ready has put back the language from before the title's first words, and the
        // saved choice goes on top of it.
        Localization::ApplyChangeLanguage(Preferences::GetString(PreferenceStore::CACHE_CHANGE_LANGUAGE));
    }
};

class CheckAndInitLanguageCmd : public Command {
    void Execute() override {
        // No heroes, or a first hero still called "Guest", makes a new player. An account whose
        // first hero is named "Ana" returns below and keeps its language, whatever the other two
        // conditions say.
        auto& heroes = Service::Get<UserData>()->MainCharacterCollectDatas;
        bool isGuest = heroes.empty() || heroes[0]->displayName == "Guest";
        if (!isGuest || Preferences::GetBool(PreferenceStore::HAS_INIT_LANGUAGE) ||
            !config::GetConfig<config::GameConfigConstant>()->config.enableSelectLanguageWhenInit)
            return;
        Localization::ApplyChangeLanguage(device::Language());
        // What is saved is the language in force after the change, not the device's answer.
        // InitSettingCmd applies it at the next visit to the title.
        Preferences::SetString(PreferenceStore::CACHE_CHANGE_LANGUAGE, Localization::CurrentLanguage());
        Preferences::SetBool(PreferenceStore::HAS_INIT_LANGUAGE, true);
    }
};

// ---- Into the game, and back to the title

class TapToPlayCmd : public Command {
    Inject<ValidateUserDataSignal> validate;
    Inject<lobby::CheckAndLoadMainSceneSignal> loadMainScene;
    Inject<lobby::ShowMainScenePopupSignal> showMainScene;
    void Execute() override {
        // Validation comes first: if it fails for good, the exception leaves this method before
        // auto-save is on, and the title catches it and accepts another tap.
        ValidateOrFallBack();
        Service::Get<items::PopupNotifyManager>()->Setup();
        Service::Get<live::LoginTriggerEventManager>()->ClearCache();
        app::Session()->enableAutoSave = true;
        if (!Service::Get<tutorial::TutorialManager>()->IsCompleteFirstDungeon()) return EnterFirstDungeon();
        // The callback holds the signal and not the command, so it does not depend on how long the
        // command lives.
        loadMainScene->Dispatch(
            false, [show = showMainScene.Get()] { show->Dispatch(); }, 0);
    }

    static void EnterFirstDungeon() {
        app::SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<tutorial::TutorialModeLogic>());
    }

    void ValidateOrFallBack() {
        const auto account = Service::Get<UserData>();
        try {
            validate->Dispatch(account);
        } catch (const std::exception& error) {
            // With no usable backup the validation's own error goes on to the title. With one,
            // that error is only logged and play goes on with the older account.
            if (!TakeABackup(account)) throw;
            LogException(error, "the newest save failed its validation");
        }
    }

    bool TakeABackup(const Ref<UserData>& failed) {
        bool found = false;
        // The result is assigned only when FallBack returns, so a reading that is cut short counts
        // as no backup.
        Guard(LogLevel::Exception, "reading a backup", [&] {
            found = Service::Get<SaveAndLoadDataController>()->FallBack([&](const Ref<UserData>& older) {
                // The older account takes its place before it is validated, so a lookup of
                // UserData during the validation finds the account under check and not the failed
                // one.
                ReplaceAccount(older);
                validate->Dispatch(older);
            });
        });
        // A backup that was tried and rejected may still be in place from the callback above, so
        // the account from before the attempt is put back.
        if (!found) ReplaceAccount(failed);
        return found;
    }
};

class LoadTitleSceneCmd : public Command {
    void Execute() override {
        SceneLoader::Get()->GiveUp();
        Scenes::Load("TitleScene");
    }
};

class LoadStartSceneCmd : public Command {
    Inject<LoadTitleSceneSignal> loadTitle;
    // Goes through the title's own signal, so both signals end in the same command.
    void Execute() override { loadTitle->Dispatch(); }
};

void BindTitleCommands(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<CheckRemoteConfigVersionSignal>().To<CheckRemoteConfigVersionCommand>();
    commands.Bind<FinishCheckConfigSignal>().To<FinishCheckConfigCmd>();
    // The order matters: the assets come first and hold back the rest, and FinishInitGameSystemCmd
    // comes last, since it tells the title that the setup is over.
    commands.Bind<OnFinishCheckConfigSignal>()
        .To<InitDynamicAssetsCmd>()
        .To<services::InitCrossPromotionCmd>()
        .To<LoadCachedFirebaseGameConfigCmd>()
        .To<FinishInitGameSystemCmd>()
        .InSequence();
    commands.Bind<FinishLoadTitleSceneSignal>().To<InitSettingCmd>();
    commands.Bind<CheckAndInitLanguageSignal>().To<CheckAndInitLanguageCmd>();
    commands.Bind<TapToPlaySignal>().To<TapToPlayCmd>();
    commands.Bind<LoadTitleSceneSignal>().To<LoadTitleSceneCmd>();
    commands.Bind<LoadStartSceneSignal>().To<LoadStartSceneCmd>();
}
const Feature feature("title commands", BindTitleCommands);

}
}
