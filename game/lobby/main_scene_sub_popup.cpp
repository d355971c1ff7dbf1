#include "game/lobby/main_scene_sub_popup.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/live/quests/quest_signals.h"
#include "game/live/campaign/campaign_signals.h"
#include "game/live/login/daily_login.h"
#include "game/lobby/feature_unlock.h"

namespace lobby {
namespace {

using namespace ui_services;
using app::SignalManager;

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
    OnClick(btn_dailyQuest).Add([] { app::SignalManager::Get<live::ShowDailyQuestPopupSignal>()->Dispatch({}); });
    OnClick(btn_achievement).Add([] { app::SignalManager::Get<live::ShowAchievementPopupSignal>()->Dispatch(); });
    OnClick(btn_dailyLogin).Add([] { SignalManager::Get<live::ShowDailyLoginPopupSignal>()->Dispatch({}); });
    OnClick(btn_7dayCampaign).Add(this, &MainSceneSubPopup::Campaign);
    // TODO(events): those of the anniversary, the winter event, the event war and the event login
    // TODO(shop): those of double value and the flash sale
}

void MainSceneSubPopup::Campaign() {
    HideByOpenAnotherPopup();
    Hide();
    SignalManager::Get<live::ShowCampaignPopupSignal>()->Dispatch({});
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
    btn_x2PackageValue->SetActive(false);  // TODO(shop): the same for double value
    btn_flashSale->SetActive(false);
}

static void BindSubPopup(Context& context) {
    context.commandBinder->Bind<ShowMainSceneSubPopupSigal>().To<ShowMainSceneSubPopupCmd>();
}
static const app::Feature feature("main screen's menu", BindSubPopup);

}
