#include "game/start/start_up.h"
#include "engine/io/device.h"
#include "game/app/application_handler.h"
#include "game/start/entry_context.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/start/time_service.h"
#include "game/start/title_scene.h"
#include "game/lobby/main_scene_popup.h"
#include "game/player_data/day_change.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/assets_loader.h"
#include "game/ui_services/common_popups.h"
#include "game/app/localization.h"
#include "game/ui_services/waiting_response.h"
#include "game/app/feature.h"
#include "game/player_data/play_time.h"

namespace start {
namespace {

using namespace player_data;
using namespace ui_services;

// Makes the managers that live as long as the game. Features add theirs where the list of their like is.
class InitDataManagerCmd : public Command {
    Inject<GameLoopSubSytem> gameLoop;
    template <class T>
    Ref<T> Set(Ref<T> made = Make<T>()) {
        Service::Set<T>(made);
        return made;
    }
    template <class T>
    void Observe() {
        gameLoop->RegisterSimTimeObserver(Set<T>());
    }

    void Execute() override {
        Set<GameStaticData>()->loadAssetControlLogic = Make<ResourcesLoadAssetControlLogic>();
        Set<PopupManager>()->isBackBlocked = [] {  // but for three groups of lessons
            auto tutorials = Service::Get<tutorial::TutorialManager>();
            int group = tutorials->GetCurrentTutorialGroupId();
            return tutorials->IsInTutorial() && (group < 101 || group > 103);
        };
        Service::Get<PopupManager>()->AddFullScreen<lobby::MainScenePopup>();
        Set<WaitResponseManager>();
        Set<tutorial::TutorialManager>();

        auto sound = GameObject::New("SoundManager");
        sound->KeepThroughScenes();
        Set(sound->Add<SoundManager>())->isInLoadingScene = [] {
            return Service::Get<GameStaticData>()->IsInLoadingScene();
        };

        Observe<CheckNewDayManager>();
        Observe<SaveAndLoadDataController>();
        Observe<PlayTimeManager>();
        auto saves = Service::Get<SaveAndLoadDataController>();
        ApplicationHandler::onQuit.Add(saves.Raw(), &SaveAndLoadDataController::ForceSave);
        ApplicationHandler::onPause.Add(saves.Raw(), &SaveAndLoadDataController::ForceSave);
    }
};

// Until the title is ready, an error is shown to the player.
class ListenExceptionCmd : public Command {
    Inject<ShowConfirmPopupSignal> showConfirm;
    Inject<FinishLoadTitleSceneSignal> finishLoadTitle;

    void Execute() override {
        ApplicationHandler::enableCatchException = true;
        ApplicationHandler::exception.Add(this, &ListenExceptionCmd::Show);
        finishLoadTitle->Add(this, &ListenExceptionCmd::StopListening);
    }
    void Show() {
        if (std::exchange(showing, true)) return;  // an error of the popup itself is not shown
        struct Done {
            bool& showing;
            ~Done() { showing = false; }
        } done{showing};
        try {
            Ask();
        } catch (const std::exception&) {
        }
    }
    void Ask() {
        showConfirm->Dispatch(
            ShowConfirmPopupParameter(LocalizationText::GetString("ERROR_WHEN_INIT_GAME"),
                                      LocalizationText::GetString("COPY_REPORT_ID"), LocalizationText::BTN_QUIT,
                                      {this, &ListenExceptionCmd::CopyReportId}, [] { device::Quit(); })
                .DisableHideAfterClick());
    }
    void CopyReportId() {
        device::Copy(device::Identifier());
        ShowTooltip(LocalizationText::GetString("REPORTID_HAS_BEEN_COPY"));
    }
    void StopListening() {
        ApplicationHandler::enableCatchException = false;
        ApplicationHandler::exception.Remove(this, &ListenExceptionCmd::Show);
        finishLoadTitle->Remove(this, &ListenExceptionCmd::StopListening);
    }
    bool showing = false;
};

// Loads the account, or begins one with its first hero.
class CheckInitOrLoadUserDataCmd : public Command {
    Inject<InjectionBinder> binder;

    void Execute() override {
        auto saves = Service::Get<SaveAndLoadDataController>();
        bool isNew = !saves->HasUserData();
        Ref<UserData> account = isNew ? Begin() : saves->LoadUserData();
        Service::Unset<UserData>();
        Service::Set<UserData>(account);
        saves->SetTarget(account);
        binder->BindValue<bool>(isNew, "userDataJustInited");
    }
    static Ref<UserData> Begin() {
        Service::Get<GameStaticData>()->isFirstTimeLogin = true;
        auto account = Make<UserData>()->InitData();
        auto hero = UserDataUtils::CreateCharacter(account, 1, 1, CharacterCreationContext::Free);
        hero->displayName = "Guest";
        account->SetSelectCharacter(hero->id);
        return account;
    }
};

struct FinishSetupSubSystemsCmd : Command {
    void Execute() override { GameInitController::FinishInit(); }
};

}

static void BindStartUp(Context& context) {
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
