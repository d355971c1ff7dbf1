#pragma once
#include "game/app/time_utils.h"
#include "game/records/item_info.h"
#include "game/records/saturated.h"

// What a hero has bought or is being offered.
namespace shop {
using namespace engine;

class ShopVendorItemData : public Object {
    RECORD(ShopVendorItemData)
    FIELD(Ref<player_data::ItemInfo>, ItemInfo);
    FIELD(int, productId) = 0;
    FIELD(bool, soldOut) = false;
    FIELD(int, invest) = 0;  // video points paid so far
};
class ShopVendorData : public Object {
    RECORD(ShopVendorData)
    FIELD(std::vector<Ref<ShopVendorItemData>>, ItemDatas);
    FIELD(int, lastTimeAppearInSeconds) = 0;
    FIELD(int, refreshCount) = 0;  // paid ones, today
    void ResetRefreshCount() { refreshCount = 0; }
};

class BundlePackageBoughtData : public Object {
    RECORD(BundlePackageBoughtData)
    FIELD(OrderedMap<int>, bought);                                     // by product id
    FIELD(OrderedMap<int>, currentBought);                              // in this week
    FIELD(int, lastTimeReset) = app::TimeUtils::CurrentTimeInSecond();  // the first week begins with the record
    FIELD(int, timeOfOrder) = 0;  // when the player last tapped a price: a package brings what it promised then

    int GetPurchasedCount(int productId) const {
        auto* count = currentBought.Find(std::to_string(productId));
        return count ? *count : 0;
    }
    bool HasBoughtProduct(int productId) const { return bought.Contains(std::to_string(productId)); }
    void BoughtProduct(int productId) {
        ++bought[std::to_string(productId)];
        ++currentBought[std::to_string(productId)];
    }
    void ResetPurchasedCount() {
        for (auto& [id, count] : currentBought) count = 0;
        lastTimeReset = app::TimeUtils::CurrentTimeInSecond();
    }
    int GetLastResetTime() const { return lastTimeReset; }
    void ValidatePurchaseCount() {  // older saves have no counts of the week
        for (auto& [id, count] : bought)
            if (!currentBought.Contains(id)) currentBought[id] = count;
    }
};

class LevelUpPackageBoughtData : public Object {
    RECORD(LevelUpPackageBoughtData)
    FIELD(bool, hasBought) = false;
    FIELD(std::vector<int>, levelClaimed);
};
class NewLevelUpPackageBoughtData : public Object {
    RECORD(NewLevelUpPackageBoughtData)
    NewLevelUpPackageBoughtData() = default;
    explicit NewLevelUpPackageBoughtData(int productId) : productId(productId) {}
    FIELD(int, productId) = 0;
    FIELD(std::vector<int>, levelClaimed);
};

// One run of a subscription of the older kind. Its days are spans of 24 hours from the purchase on.
class SubscribePackageBoughtData : public Object {
    RECORD(SubscribePackageBoughtData)
    FIELD(int, boughtTime) = 0;
    FIELD(std::vector<int>, dayReceived);
    FIELD(bool, hasClaimRewardInstant) = false;
    FIELD(int, dayCount) = 0;

    bool HasBought() const { return boughtTime > 0; }
    virtual std::int64_t DaysSince(int now) const { return app::TimeUtils::SecondsSince(boughtTime, now) / 86400; }
    std::int64_t DayRemaining(int now) const { return dayCount - DaysSince(now) - 1; }
    bool IsExpired(int now) const { return DayRemaining(now) < 0; }
    bool IsRunning(int now) const { return HasBought() && !IsExpired(now); }
    std::int64_t Today(int now) const { return dayCount - DayRemaining(now); }  // from 1 on

    // Day 0 stands for what came with the purchase.
    bool HasClaimed(int day) const {
        return day == 0 ? hasClaimRewardInstant : std::ranges::count(dayReceived, day) > 0;
    }
    void Claim(int day) {
        if (day == 0) hasClaimRewardInstant = true;
        else if (!HasClaimed(day)) dayReceived.push_back(day);
    }
};
// Its days are those of the calendar, the day of purchase among them. What they brought waits also when they are over:
// a save can't tell whether the player was away or his clock was wrong.
class NewSubscribePackageBoughtData : public SubscribePackageBoughtData {
    RECORD(NewSubscribePackageBoughtData, SubscribePackageBoughtData)
    FIELD(int, productId) = 0;
    FIELD(int, ticketDays) = 0;  // of how many the hero has the video tickets, or has them coming
    std::int64_t DaysSince(int now) const override { return app::TimeUtils::DaysSince(boughtTime, now); }
};

class FirstTopUpBoughtData : public Object {
    RECORD(FirstTopUpBoughtData)
    FIELD(std::vector<std::string>, skuOfProductBought);
    FIELD(bool, hasNewItem) = true;  // the offer's button shows its badge

    void AddSkuBought(const std::string& sku) { skuOfProductBought.push_back(sku); }
    bool HasBoughtOneProduct() const { return !skuOfProductBought.empty(); }
    void SetFirstTopUpHasNewItem(bool isNew) { hasNewItem = isNew; }
};

ENUM(PiggyBankType, SOUL = 0, CRYSTAL)
class PiggyBankData : public Object {
    RECORD(PiggyBankData)
    FIELD(int, soulSaved) = 0;  // of older saves
    FIELD(bool, hasInit) = false;
    FIELD(int, purchasedCount) = 0;
    FIELD(int, mValue) = 0;

    int GetSavedValue() const { return mValue; }
    void SaveValue(int amount) { mValue = player_data::Saturated(std::int64_t(mValue) + amount); }
    void Restart(int value) { mValue = value; }
};

class DoubleExpBoughtData : public Object {
    RECORD(DoubleExpBoughtData)
    FIELD(int, timePurchased) = 0;
    FIELD(int, duration) = 0;  // days

    std::int64_t SecondsLeft(int now) const {
        if (timePurchased <= 0) return 0;
        return std::max<std::int64_t>(duration * std::int64_t(86400) - app::TimeUtils::SecondsSince(timePurchased, now),
                                      0);
    }
    bool IsRunning(int now) const { return SecondsLeft(now) > 0; }
    void Purchase(int currentTime, int days) {  // what still runs goes on for longer
        if (!IsRunning(currentTime)) {
            timePurchased = currentTime;
            duration = 0;
        }
        duration += days;
    }
};

class FlashSaleEventData : public Object {
    RECORD(FlashSaleEventData)
    FIELD(std::vector<int>, itemIds);
    FIELD(std::vector<int>, itemHasBought);
    FIELD(int, endTime) = 0;
    FIELD(int, nexTimeAppear) = 0;

    void GenerateNewData(std::vector<int> items, int end, int nextTimeAppear) {
        itemIds = std::move(items);
        itemHasBought.clear();
        endTime = end;
        nexTimeAppear = nextTimeAppear;
    }
    bool HasBought(int itemId) const { return std::ranges::count(itemHasBought, itemId) > 0; }
    void BoughtItem(int itemId) { itemHasBought.push_back(itemId); }
};

}
