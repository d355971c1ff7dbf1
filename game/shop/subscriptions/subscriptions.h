#pragma once
#include "game/config/shop/subscription_table.h"
#include "game/shop/packages/package_signals.h"

namespace player_data {
class MainCharacterData;
class UserData;
}

// A subscription runs for some days. It pays once at its start and then for each day, and brings video tickets every
// morning. What the player has paid for waits until he takes it, also when the run is over, so no wrong clock can cost
// him any of it; only the older kind, which isn't sold any more, lapses with its run. Each purchase is a run of its
// own: a player who subscribes again, because a wrong clock makes the first run seem over, has both.
namespace shop {

class SubscribePackageBoughtData;

// A run, or what stands there before one is bought. Day 0 is the purchase.
class ISubscribePackageLogic : public Object {
public:
    explicit ISubscribePackageLogic(Ref<SubscribePackageBoughtData> run);
    bool IsBought();
    std::int64_t DayRemaining();
    int Today();
    bool CanClaimRewardSubscriptionPackage(int day);
    bool HasClaimRewardSubscriptionPackage(int day);
    bool IsRewardWaiting();
    void Claim(int day);  // only notes it

    std::string Title();
    virtual Ref<config::IProductInfo> ProductInfo() = 0;  // none when it has left the table
    virtual int DayCount() = 0;
    virtual player_data::ItemList GetListSubscribeItemInfos(int day) = 0;

private:
    Ref<SubscribePackageBoughtData> run;
};

// A subscription of the older kind, which nothing sells any more, for as long as it runs; else of the newer. Of several
// runs from which a reward waits the one that ends first.
Ref<ISubscribePackageLogic> GetSubscribePackageLogic(player_data::MainCharacterData& hero);

// ---- Screens
struct ShowSubscribePackageParameters {
    Callback<> onClosePopup;
};
class ShowSubscribePackagePopupSignal : public Signal<Ref<ISubscribePackageLogic>, ShowSubscribePackageParameters> {};

using SubscriptionOffers = std::vector<Ref<config::NewSubscribePackageProductInfo>>;
class ShowNewSubscribePackageCategoryPopupSignal : public Signal<SubscriptionOffers> {};
class HideNewSubscribePackageCategoryPopupSignal : public Signal<> {};

// For the main screen and the shop's tab of packages: it leads to the run, or to what is on offer.
Ref<AbsCardViewParameter> SubscribePackageCard(player_data::MainCharacterData& hero);

// Notes that the run was shown today. It shows itself once a day.
void SaveCurrentTimeShowSubscribePackagePopup();
bool TodayHasShowSubscribePackagePopup();

// ---- Buying and claiming
class BuySubscriptionPackageSignal : public Signal<Ref<config::NewSubscribePackageProductInfo>> {};
class OnBuySubscriptionPackageSuccessSignal : public Signal<> {};
class ClaimSubscriptionPackageRewardSignal : public Signal<int, Ref<ISubscribePackageLogic>> {};
class OnClaimSubscriptionPackageRewardSuccessSignal : public Signal<> {};

// The runs of an older save brought them as the days came, until the account was last seen: the rest are to come.
void ValidateVideoTickets(player_data::UserData& account);

}
