#include "game/lobby/main_scene_popup.h"
#include "engine/render/clips.h"
#include "engine/io/device.h"
#include "game/app/signals.h"
#include "game/app/game_static_data.h"
#include "game/ui_services/scene_loader.h"
#include "game/app/time_utils.h"
#include "game/items/bag/bag_signals.h"
#include "game/lobby/resource_bar.h"
#include "game/ui_services/screens.h"
#include "game/records/user_data.h"
#include "game/ui_services/common_popups.h"
#include "game/app/feature.h"
#include <fmt/format.h>
#include "game/services/analytics/metric.h"

namespace lobby {
namespace {

using namespace ui_services;

class ShowMainScenePopupCmd : public BaseShowPopupCmd {
    Inject<ShowBackgroundPopupSignal> showBackground;
    void Execute() override {
        Utils::InitRandomSeed(app::TimeUtils::CurrentTimeInSecond());
        Utils::GetCamera(PopupCamera::UI_1);
        app::Service::Get<app::GameStaticData>()->hasEnterMainScene = true;
        ui_services::SceneLoader::Get()->ForceDestroyLoadingScreen();
        GetInstance<MainScenePopup>("GUIPrefabs/Main/MainScenePopup")->Show();
        auto hero = app::Service::Get<player_data::UserData>()->GetCurrentCharacterData();
        showBackground->Dispatch(fmt::format("GUItextures/BG/mainscreen_character{}", hero->groupId));
        services::Metric::Get()->Finish(services::MetricName::GeneralEnterMainScene, Time::Now());
    }
};

Registered<MainScenePopup> registered;
const Screens screens([](PopupManager& popups) { popups.AddFullScreen<MainScenePopup>(); });

}

void MainScenePopup::OnCreate() {
    BasePopup::OnCreate();
    resourceBar = InstantiateUserResourcesView({header, UserResourcesLeftCornerType::User, {}, ""});
    OnClick(btn_equipment).Add(this, &MainScenePopup::ShowEquipment);
}

void MainScenePopup::ShowEquipment() { app::SignalManager::Get<items::ShowEquipmentPopupSignal>()->Dispatch(); }

void MainScenePopup::Show() {
    SetActive(true);
    resourceBar->UserDataView->UpdateDisplayName();
    InitModelRoot();
}

void MainScenePopup::InitModelRoot() {
    auto hero = app::Service::Get<player_data::UserData>()->GetCurrentCharacterData();
    modelRoot->DestroyChildren();
    if (auto model = Utils::AddChild(fmt::format("Characters/Group_{0}/{1}/{0}_{1}_Prefab", hero->groupId, hero->subId),
                                     modelRoot))
        if (auto clips = model->GetBelow<ClipPlayer>(true)) clips->Play("Idle");
}

void MainScenePopup::onEnable() {
    BasePopup::onEnable();
    app::Service::Get<SoundManager>()->playMusic(MusicScene::MAIN);
}

void MainScenePopup::OnDisable() {
    BasePopup::OnDisable();
    modelRoot->DestroyChildren();
}

void MainScenePopup::ExecuteBack() {
    app::SignalManager::Get<ShowConfirmPopupSignal>()->Dispatch({LocalizationText::GetString("CLOSE_APP_CONFIRM_TEXT"),
                                                                 LocalizationText::BTN_NO,
                                                                 LocalizationText::BTN_YES,
                                                                 {},
                                                                 [] { device::Quit(); },
                                                                 false,
                                                                 true});
}

static void BindMainScreen(Context& context) {
    context.commandBinder->Bind<ShowMainScenePopupSignal>().To<ShowMainScenePopupCmd>();
}
static const app::Feature feature("main screen", BindMainScreen);

}
