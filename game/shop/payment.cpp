/*
 * Takes a price in crystal, soul or video points and runs the buyer's action only once the price
 * has been taken. The command picks the balance and the way to pay by currency. Crystal and soul
 * are consumed through their signals and the action follows at once. Video points go into a
 * VideoPayment, which is called directly when a ticket stands in for the video, and is otherwise
 * handed to the ads to be called with the result.
 */
#include "game/doors/payment.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/records/soul_change_sources.h"
#include "game/shop/ads/ad_controller.h"
#include "game/ui_services/common_popups.h"

namespace shop {
namespace {

using namespace player_data;
using app::LocalizationText;
using ui_services::Refuse;
using ui_services::ShowTooltip;

// A price in video points, which may have to wait for its video.
struct VideoPayment {
    // Kept from the moment of the tap, so the hero whose balance was checked is the one who pays,
    // however late the result comes.
    Ref<MainCharacterData> hero;
    int price;
    Callback<> deliver;

    // With a result other than Success nothing is taken and nothing delivered. The save is asked
    // for last, so that it covers the points, the quest and the goods.
    void operator()(RewardVideoResult result) const {
        if (result != RewardVideoResult::Success) return Refuse("VIDEO_REWARD_UNAVAILABLE");
        UserResourcesUtils::ConsumeVideoPoint(*hero, price);
        DailyQuest::Report(DailyQuest::WATCH_ANY_VIDEO, 1);  // not for a video that was broken off
        deliver();                                           // this may draw other quests
        SaveSoon();
    }
};

class CheckAndConsumeResourcesToPurchaseCmd : public Command {
    Inject<Currency> currency;
    Inject<int> price;
    Inject<Callback<>> OnPurchaseAction;
    Inject<Reason> reason;
    Inject<ConsumeCrystalSignal> consumeCrystal;
    Inject<ConsumeSoulSignal> consumeSoul;

    void Execute() override {
        auto hero = CurrentHero();
        switch (*currency) {
            case Currency::Crystal:
                return Pay(hero->GetCrystal(), **consumeCrystal, LocalizationText::NOT_ENOUGH_CRYSTAL);
            case Currency::Soul: return Pay(hero->GetSoul(), **consumeSoul, LocalizationText::NOT_ENOUGH_SOUL);
            case Currency::VideoPoint: return PayVideoPoints(hero);
            default: LogError("Not support currency: {}", ToText(*currency));
        }
    }

    void Pay(int balance, Signal<int, std::string>& consume, LocalizationText::Text shortage) {
        // A balance equal to the price is enough: 100 pays for 100, while 99 only brings up the
        // tooltip.
        if (balance < price) return ShowTooltip(shortage);
        consume.Dispatch(price, SourceText(SoulChangeSources::BuyFromShop));
        OnPurchaseAction.Get()();
    }

    void PayVideoPoints(const Ref<MainCharacterData>& hero) {
        // Checked before the video, so that nobody watches one and then turns out to be short of
        // points.
        if (UserResourcesUtils::GetCurrentVideoPoint(*hero) < price) return Refuse("NOT_ENOUGH_VIDEO_POINT");
        const VideoPayment payment{hero, price, OnPurchaseAction};
        // Without an ad controller the payment is called with Failed, which gives the player the
        // same refusal as a video that did not succeed.
        if (UserResourcesUtils::IsVideoTicketAvailable(*hero)) PayByTicket(payment);
        else if (auto ads = AdController::Instantiate()) ads->ShowVideoReward(payment);
        else payment(RewardVideoResult::Failed);
        // Sent whichever way was taken, even after a Failed result; it does not show that
        // something was paid.
        services::SendShopAndIapWatchVod(services::ShopAndIapData(hero), ToText(*reason));
    }

    // The ticket replaces only the video: the points are still consumed and the quest still
    // counts. The numbers in the message are read after the payment.
    static void PayByTicket(const VideoPayment& payment) {
        payment(RewardVideoResult::Success);
        ui_services::ShowFact(LocalizationText::Format("VIDEO_TICKET_REMAINING",
                                                       UserResourcesUtils::GetCurrentVideoTicket(*payment.hero),
                                                       UserResourcesUtils::GetMaxVideoTicket(*payment.hero)));
    }
};

}

static void BindPayment(Context& context) {
    context.commandBinder->Bind<CheckAndConsumeResourcesToPurchaseSignal>().To<CheckAndConsumeResourcesToPurchaseCmd>();
}
static const app::Feature feature("payment", BindPayment);

}
