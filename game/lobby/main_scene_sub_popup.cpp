#include "game/lobby/main_scene_sub_popup.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/live/war/event_utilities.h"
#include "game/lobby/feature_unlock.h"
#include "game/shop/sales/double_value.h"
#include "game/shop/sales/sale_signals.h"

namespace lobby {
namespace {

using namespace ui_services;

class ShowMainSceneSubPopupCmd : public BaseShowPopupCmd {
    Inject<MainSceneSubPopup::Mode> mode;
    void Execute() override {
        GetInstance<MainSceneSubPopup>("GUIPrefabs/Popups/MainSceneSubPopup", PopupCamera::UI_2)->Show(mode);
    }
};

Registered<MainSceneSubPopup> registered;

}

void MainSceneSubPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(mask).Add(this, &MainSceneSubPopup::Hide);
    // TODO(quests): the actions of the buttons for daily login, daily quests, achievements and the campaign
    // TODO(events): those of the anniversary, the winter event, the event war and the event login
    OnClick(btn_x2PackageValue).Add([] {
        app::SignalManager::Get<ShowBannerPopupSignal>()->Dispatch(
            shop::DoublePackageValueEventUtilities::ShowBannerParameter());
    });
    OnClick(btn_flashSale).Add([this] {
        HideByOpenAnotherPopup();
        Hide();
        app::SignalManager::Get<shop::ShowFlashSaleEventPopupSignal>()->Dispatch({});
    });
}

void MainSceneSubPopup::Show(Mode wanted) {
    mode = wanted;
    SetActive(true);
    lb_title->text = LocalizationText::GetString(mode == Mode::Quest ? "MISSION" : "EVENT");
    ShowQuestButtons();
    ShowEventButtons();
    table->Reposition();
}

void MainSceneSubPopup::ShowQuestButtons() {
    const auto isOffered = [&](FeatureName feature) {
        return mode == Mode::Quest && FeatureUtils::IsUnlockFeature(feature);
    };
    btn_dailyQuest->SetActive(isOffered(FeatureName::Mission));
    btn_dailyLogin->SetActive(isOffered(FeatureName::DailyLogin));
    btn_achievement->SetActive(isOffered(FeatureName::Achivement));
}

void MainSceneSubPopup::ShowEventButtons() {
    // TODO(events): in the Event mode, show each of these while its event runs
    for (auto& button : {btn_firstAnniversaryQuest, btn_firstanniversaryLogin, btn_xmasLogin, btn_xmasWar, btn_eventWar,
                         btn_eventLogin})
        button->SetActive(false);
    btn_x2PackageValue->SetActive(mode == Mode::Event && live::EventUtilities::DoublePackageValueEvent());
    btn_flashSale->SetActive(false);
}

static void BindSubPopup(Context& context) {
    context.commandBinder->Bind<ShowMainSceneSubPopupSigal>().To<ShowMainSceneSubPopupCmd>();
}
static const app::Feature feature("main screen's menu", BindSubPopup);

}
