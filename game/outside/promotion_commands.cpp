/*
 * Connects the page of other games to the rest of the game. InitCrossPromotionCmd hangs handlers
 * on the static events of CrossPromotion: failures become an error popup, rewards are given and
 * saved, and what happens on the page is passed on as a CrossPromotionMetricSignal.
 * CrossPromotionMetricCmd, bound to that signal at the bottom, turns it into analytics events. The
 * binding has to be in place before the first report, or this command does not answer it.
 */
#include "game/outside/promotion_commands.h"
#include "game/analytics/social_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/common_popups.h"

namespace services {

using app::SignalManager;
using crosspromotion::CrossPromotion;
using crosspromotion::CrossPromotionItemConfig;
using crosspromotion::Interact;
using player_data::ItemType;
using ui_services::LocalizationText;
using ui_services::ShowErrorPopupSignal;

// A LoadConfig error shows the message that came with it. For other errors that message is dropped
// in favour of the NO_INTERNET text.
static void TellError(crosspromotion::Error error, const std::string& message) {
    const bool isReached = error == crosspromotion::Error::LoadConfig;
    SignalManager::Get<ShowErrorPopupSignal>()->Dispatch(
        {isReached ? message : LocalizationText::GetString("NO_INTERNET"), LocalizationText::BTN_OK});
}

static void Grant(const std::string& kind, int value) {
    // Other kinds, "soul" in lower case among them, end here with nothing given or saved, so the
    // choice below has just two cases to tell apart.
    if (kind != "Soul" && kind != "Crystal") return;
    const ItemType type = kind == "Soul" ? ItemType::Soul : ItemType::Crystal;
    player_data::GiveRewardsUnseen({Make<player_data::ItemInfo>(type, value, 1)},
                                   player_data::RewardReason::CrossPromotion);
    player_data::SaveNow();  // a game pays only once
}

static void Report(CrossPromotionAction action, const Ref<CrossPromotionItemConfig>& game) {
    SignalManager::Get<CrossPromotionMetricSignal>()->Dispatch(action, game);
}

void InitCrossPromotionCmd::Execute() {
    CrossPromotion::errorAction.Add(&TellError);
    CrossPromotion::rewardAction.Add(&Grant);
    CrossPromotion::onOpen.Add([] {
        SignalManager::Get<ui_services::ShowBlockInputPopupSignal>()->Dispatch();  // the back key is the page's alone
        // The config is empty because no single game is meant, but it must not be null:
        // CrossPromotionMetricCmd drops a signal without one.
        Report(CrossPromotionAction::Open, Make<CrossPromotionItemConfig>());
    });
    CrossPromotion::onClose.Add([] {
        SignalManager::Get<ui_services::HideBlockInputPopupSignal>()->Dispatch();
        Report(CrossPromotionAction::Close, Make<CrossPromotionItemConfig>());
    });
    CrossPromotion::interact.Add([](Interact what, const Ref<CrossPromotionItemConfig>& game) {
        // Whatever is not a claim is reported as InstallApp.
        const bool isClaim = what == Interact::ClaimReward;
        Report(isClaim ? CrossPromotionAction::ClaimReward : CrossPromotionAction::InstallApp, game);
    });
}

class CrossPromotionMetricCmd : public Command {
    Inject<CrossPromotionAction> action;
    Inject<CrossPromotionItemConfig> config;
    void Execute() override {
        if (config.Get()) Send(*action, **config);
    }

    static void Send(CrossPromotionAction what, const CrossPromotionItemConfig& game) {
        if (what == CrossPromotionAction::Open) SendCrossPromotionOpen();
        if (what == CrossPromotionAction::InstallApp)
            SendCrossPromotionInteract(game.name, game.rewardType, game.reward, game.GetLink());
        if (what == CrossPromotionAction::ClaimReward)
            SendCrossPromotionReceive(game.name, game.rewardType, game.reward, game.GetLink());
    }
};

static void BindPromotion(Context& context) {
    context.commandBinder->Bind<CrossPromotionMetricSignal>().To<CrossPromotionMetricCmd>();
}
static const app::Feature feature("promotion", BindPromotion);

}
