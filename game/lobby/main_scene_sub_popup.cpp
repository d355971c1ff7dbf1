#include "game/lobby/main_scene_sub_popup.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/doors/campaign_signals.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/home_button.h"
#include "game/doors/lead_to.h"
#include "game/doors/main_scene_entry.h"
#include "game/live/event_utilities.h"
#include "game/live/login/daily_login.h"
#include "game/live/quests/quest_signals.h"
#include "game/live/seasons/anniversary.h"
#include "game/live/seasons/winter.h"
#include "game/live/war/event_login.h"
#include "game/player_data/day_change.h"
#include "game/shop/sales/double_value.h"
#include "game/shop/sales/sale_signals.h"
#include "game/ui_services/show_popup.h"

namespace lobby {
namespace {

using namespace ui_services;
using app::SignalManager;

using ShowMainSceneSubPopupCmd =
    ShowPopupCmd<MainSceneSubPopup, "GUIPrefabs/Popups/MainSceneSubPopup", PopupCamera::UI_2, MainSceneSubPopup::Mode>;

class MainSceneSubPopupMediator : public MediatorOf<MainSceneSubPopup> {
    RECORD(MainSceneSubPopupMediator, Mediator)
    void OnRegister() override { Listen<player_data::OnDateChangedSignal>(&MainSceneSubPopup::BeginDay); }
};

Registered<MainSceneSubPopup> registered;

}

void MainSceneSubPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(mask).Add(this, &MainSceneSubPopup::Hide);
    LeadTo<live::ShowDailyQuestPopupSignal>(btn_dailyQuest, Callback<>());
    LeadTo<live::ShowAchievementPopupSignal>(btn_achievement);
    LeadTo<live::ShowDailyLoginPopupSignal>(btn_dailyLogin, items::ShowPopupNotifyParameter());
    OnClick(btn_7dayCampaign).Add(this, &MainSceneSubPopup::Campaign);
    LeadTo<live::ShowFirstAnniversaryQuestPopupSignal>(btn_firstAnniversaryQuest);
    LeadTo<live::ShowFirstAnniversaryLoginPopupSignal>(btn_firstanniversaryLogin);
    LeadTo<live::ShowXmasLoginPopupSignal>(btn_xmasLogin);
    LeadTo<live::ShowXmasWarPopupSignal>(btn_xmasWar);
    LeadTo<live::ShowEventWarPopupSignal>(btn_eventWar, items::ShowPopupNotifyParameter());
    LeadTo<live::ShowEventLoginPopupSignal>(btn_eventLogin);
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

void MainSceneSubPopup::Campaign() {
    HideByOpenAnotherPopup();
    Hide();
    SignalManager::Get<live::ShowCampaignPopupSignal>()->Dispatch({});
}

void MainSceneSubPopup::Show(Mode wanted) {
    mode = wanted;
    SetActive(true);
    lb_title->text = LocalizationText::GetString(mode == Mode::Quest ? "MISSION" : "EVENT");
    ShowButtons();
}

void MainSceneSubPopup::BeginDay() {
    if (ActiveAndEnabled()) ShowButtons();
}

void MainSceneSubPopup::ShowButtons() {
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
    const auto show = [&](const Ref<GameObject>& button, bool runs) { button->SetActive(mode == Mode::Event && runs); };
    show(btn_firstAnniversaryQuest, live::FirstAnniversaryEventUtilities::IsEnableQuestEvent());
    show(btn_firstanniversaryLogin, live::FirstAnniversaryEventUtilities::IsEnableLoginEvent());
    show(btn_xmasLogin, !live::XmasEventUtilities::IsLoginOver());
    show(btn_xmasWar, !live::XmasEventUtilities::IsWarOver());
    show(btn_eventWar, live::EventWarUtils::IsEventAvailable());
    show(btn_eventLogin, live::EventLoginUtils::IsEventAvailable());
    show(btn_x2PackageValue, live::EventUtilities::DoublePackageValueEvent());
    btn_flashSale->SetActive(false);
}

static void BindSubPopup(Context& context) {
    context.commandBinder->Bind<ShowMainSceneSubPopupSignal>().To<ShowMainSceneSubPopupCmd>();
    context.mediationBinder->Bind<MainSceneSubPopup>().To<MainSceneSubPopupMediator>();
}
static const app::Feature feature("main screen's menu", BindSubPopup);
static const HomeButton quests(
    {.place = "Board/Quests", .open = Sending<ShowMainSceneSubPopupSignal>(MainSceneMenu::Quest), .isShown = [](auto&) {
         return FeatureUtils::IsQuestUnlocked(*app::Service::Get<player_data::UserData>(), *config::GetConfigManager());
     }});
static const HomeButton events({.place = "Board/Events",
                                .open = Sending<ShowMainSceneSubPopupSignal>(MainSceneMenu::Event),
                                .isShown = [](auto&) { return live::EventUtilities::IsUnlocked(); }});

}
