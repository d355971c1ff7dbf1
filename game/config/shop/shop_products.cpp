/*
 * Derives store ids, items, dates and kinds from the raw fields of the shop's rows, anew on each
 * call. Several bad texts end in a fallback instead of an exception: an unknown reward becomes
 * Invalid or soul, and an unreadable date the earliest one.
 */
#include "game/config/shop/shop_products.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/app/time_utils.h"
#include "game/config/reading/enum_parse.h"
#include "game/records/sku.h"

namespace config {

using player_data::ItemInfo;
using player_data::ItemType;

static Ref<ItemInfo> SubscriptionReward(const std::string& typeName, int amount) {
    const auto type = ToEnum(typeName, ItemType::Invalid);
    // A row that says Invalid by name is not logged; only a text that fell back to it is.
    if (type == ItemType::Invalid && typeName != ToText(type)) LogError("parse item type error: {}", typeName);
    return Make<ItemInfo>(type, amount, 1);
}

std::string IProductInfo::GetFinalSku() const { return shop::Sku::PREFIX + sku; }

Ref<ItemInfo> LevelUpPackageRewardInfo::GetReward() const { return Make<ItemInfo>(RewardType(), value, 1); }

Ref<ItemInfo> SubscribePackageRewardInfo::GetInstantlyReward() const {
    return SubscriptionReward(rewardType, instantly);
}
Ref<ItemInfo> SubscribePackageRewardInfo::GetDailyReward() const { return SubscriptionReward(rewardType, perDay); }

Date BundlePackageProductInfo::GetStartTime() const { return Date::Find(startTime).value_or(Date()); }
Date BundlePackageProductInfo::GetEndTime() const { return Date::Find(endTime).value_or(Date()); }

bool BundlePackageProductInfo::IsInSaleWindow() const {
    // With only one of the two dates set there is no window, and the bundle is always on sale.
    if (!HasSaleWindow()) return true;
    const Date now = app::TimeUtils::CurrentTime();
    // An end of the 10th at midnight sells until the 11th at midnight, inclusive. An unreadable
    // end counts as the earliest date and so closes the window.
    return GetStartTime() <= now && now <= GetEndTime().AddDays(1);
}

ItemType PackageRewardInfo::GetItemType() const {
    try {
        return ToEnum<ItemType>(rewardType);
    } catch (const std::exception& error) {
        LogException(error);
        // The amount is kept, so an unknown kind with a rewardValue of 500 pays 500 soul.
        return ItemType::Soul;
    }
}
Ref<ItemInfo> PackageRewardInfo::GetItemInfo() const { return Make<ItemInfo>(GetItemType(), rewardValue, 1); }

BundleCategoryType BundlePackageCategoryInfo::GetBundleCategoryType() const {
    if (showType.empty()) return BundleCategoryType::OneProduct;
    return EnumParseUtils::Parse(showType, BundleCategoryType::OneProduct);
}

BundleTriggerInfo::BundleTriggerInfo(std::string_view entry) {
    const auto pieces = Split(entry, "=");
    type = pieces.front();
    // "a=b" gives type "a" and cookies "b"; a plain "a" sets the type alone.
    if (pieces.size() > 1) cookies = pieces[1];
}

std::array<BundleTriggers, 3> BundlePackageCategoryInfo::GetBundleTriggerInfo() const {
    return {BundleTriggers(triggers.begin(), triggers.end()), BundleTriggers(triggers2.begin(), triggers2.end()),
            BundleTriggers(triggers3.begin(), triggers3.end())};
}

}
