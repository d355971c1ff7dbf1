/*
 * Mastery signals are bound here to commands, and their results are passed on to MasteryPopup.
 * Putting a rune aside or taking it back changes the shared MasteryChoice, then sends a signal on
 * which the popup redraws. Training reads the same choice: it goes through the shop's payment
 * first, and the callback adds experience, removes the runes, empties the choice and reports. The
 * success signal comes after those changes, since the popup reads levels and inventory afresh.
 */
#include "engine/scene/mediator_of.h"
#include "game/analytics/hero_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/doors/campaign_signals.h"
#include "game/doors/mastery_signals.h"
#include "game/doors/payment.h"
#include "game/doors/shop_signals.h"
#include "game/heroes/masteries/mastery_popup.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/goals/achievement_listeners.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/news.h"
#include "game/records/items/inventory.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/scene_loader.h"

namespace lobby {
namespace {

using namespace ui_services;
using player_data::CurrentHero;

class ShowMasteryPopupCmd : public BaseShowPopupCmd {
    void Execute() override {
        ui_services::SceneLoader::Get()->ForceDestroyLoadingScreen();
        GetInstance<MasteryPopup>("GUIPrefabs/Mastery/MasteryPopup", PopupCamera::UI_2)->Show(CurrentHero(), true);
    }
};

class ShowTrainMasterySuccessPopupCmd : public BaseShowPopupCmd {
    Inject<MasteryInfo> mastery;
    Inject<float> levelProgress;
    void Execute() override {
        GetInstance<TrainMasterySuccessPopup>("GUIPrefabs/Mastery/TrainMasterySuccessPopup", PopupCamera::UI_2)
            ->Show(*mastery.Get(), levelProgress);
    }
};

class MaterialCmd : public Command {
protected:
    Inject<items::RuneType> type;
    Inject<items::RuneRarity> rarity;
};

// The choice has to change before the signal goes out: the popup's UpdateMaterials takes the
// counts and the progress from MasteryChoice, and would otherwise draw the old ones.
class AddMaterialToTrainMasteryCmd : public MaterialCmd {
    Inject<OnAddMaterialToTrainMasterySignal> onAdded;
    void Execute() override {
        MasteryChoice()->AddMaterial(type, rarity);
        onAdded->Dispatch();
    }
};

class RemoveMaterialToTrainMasteryCmd : public MaterialCmd {
    Inject<OnRemoveMaterialToTrainMasterySignal> onRemoved;
    void Execute() override {
        MasteryChoice()->RemoveMaterial(type, rarity);
        onRemoved->Dispatch();
    }
};

class TrainMasteryCmd : public Command {
    Inject<MasteryInfo> mastery;
    Inject<shop::CheckAndConsumeResourcesToPurchaseSignal> pay;
    Inject<OnTrainMasterySuccessSignal> onTrained;

    // With no rune put aside it refuses before any payment is asked for. Otherwise the souls are
    // priced from the runes now chosen, and Train runs as the callback of the payment.
    void Execute() override {
        auto chosen = MasteryChoice();
        if (chosen->RuneCount() < 1) return Refuse("NEED_SELECT_AT_LEAST_1_MATERIAL");
        pay->Dispatch(
            shop::Currency::Soul, chosen->GetSoulRequire(), [this] { Train(); }, shop::Reason::TrainMastery);
    }

    void Train() {
        auto chosen = MasteryChoice();
        auto hero = CurrentHero();
        // Both old levels are read before AddExp, as they can't be recovered afterwards.
        const int oldLevel = MasteryUtils::GetMasteryLevel(*mastery.Get(), *hero);
        const int oldTotal = MasteryUtils::GetTotalMasteryLevel(*hero);
        hero->masteryData->GetMasteryLevelData(mastery->id)->AddExp(chosen->GetMaterialsExpWithSoulLink());
        // The quest advances by runes and not by trainings: with 5 runes put aside it reports 5.
        // The count must be taken before ClearMaterial.
        player_data::DailyQuest::Report(player_data::DailyQuest::ENHANCE_ANY_MASTERY, chosen->RuneCount());
        for (auto& runes : chosen->GetMaterialDatas())
            hero->inventoryData->RemoveRune(mastery->GetRuneType(), runes.RuneRarity, runes.Count);
        // Runes must leave the choice once they have left the inventory, or the cells would
        // subtract them twice: of 10 runes with 3 spent, 7 remain, but with the 3 still put aside
        // the cell would show 4.
        chosen->ClearMaterial();
        player_data::NewItems()->SetSeen(mastery->GetRuneType());

        const int newTotal = MasteryUtils::GetTotalMasteryLevel(*hero);
        player_data::MasteryUpgradeListener().OnMasteryUpgrade(oldTotal, newTotal);
        live::ReportToCampaign(live::CampaignMetrics::TRAIN_ANY_MASTERY);
        services::SendCoreLoopInvestMastery(services::CoreloopData(hero), mastery->name, oldLevel, newTotal);
        onTrained->Dispatch();
        TellTutorial(tutorial::TutorialKey::TRAIN_MASTERY_SUCCESS);
    }
};

class TrainAllMasteryCmd : public Command {
    void Execute() override {}
};

// Adding and removing share one handler, because the popup redraws from MasteryChoice and needn't
// know which happened. A treasure purchase refreshes the inventory too; UpdateInventory ignores it
// while the popup is inactive or shows another player's hero.
class MasteryPopupMediator : public MediatorOf<MasteryPopup> {
    RECORD(MasteryPopupMediator, Mediator)
    void OnRegister() override {
        Listen<SelectMasteryToTrainSignal>(&MasteryPopup::SelectMasteryToTrain);
        Listen<HideTrainMasteryContainerSignal>(&MasteryPopup::HideTrainMasteryContainer);
        Listen<OnAddMaterialToTrainMasterySignal, OnRemoveMaterialToTrainMasterySignal>(&MasteryPopup::UpdateMaterials);
        Listen<OnTrainMasterySuccessSignal>(&MasteryPopup::TrainSuccess);
        Listen<shop::OnBuyTreasureSuccessSignal>(&MasteryPopup::UpdateInventory);
    }
};

void BindMasteries(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ShowMasteryPopupSignal>().To<ShowMasteryPopupCmd>();
    commands.Bind<TrainMasterySignal>().To<TrainMasteryCmd>();
    commands.Bind<TrainAllMasterySignal>().To<TrainAllMasteryCmd>();
    commands.Bind<AddMaterialToTrainMasterySignal>().To<AddMaterialToTrainMasteryCmd>();
    commands.Bind<RemoveMaterialToTrainMasterySignal>().To<RemoveMaterialToTrainMasteryCmd>();
    commands.Bind<ShowTrainMasterySuccessPopupSignal>().To<ShowTrainMasterySuccessPopupCmd>();
    context.mediationBinder->Bind<MasteryPopup>().To<MasteryPopupMediator>();
}
const app::Feature feature("masteries", BindMasteries);

}
}
