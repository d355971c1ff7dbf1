// What real money buys. The player only looks at it.
#include "game/doors/feature_unlock.h"
#include "tests/soak/player/first_time.h"
#include <fmt/format.h>

namespace soak {
namespace {

using app::FeatureName;
using lobby::FeatureUtils;

// Open("HotDeal", "BundlePackagePopup") gives the two lines "tap Offers/HotDeal" and "until
// BundlePackagePopup". The result owns its text.
std::string Open(const char* button, const char* popup) {
    return fmt::format("tap Offers/{}\nuntil {}", button, popup);
}

// Nobody uses these objects by name: building one enters it in the registry under the text of its
// feature, and there TakeAll finds it.
const FirstTime firstTopUp(FeatureName::FirstTopUp, Open("FirstTopUp", "BundlePackageOneProductPopup"));
const FirstTime levelUp(FeatureName::LevelUpPackage, Open("LevelUpPackage", "NewLevelUpPackageCategoryPopup"));
const FirstTime hotDeal(FeatureName::HotDeal, Open("HotDeal", "BundlePackagePopup"));
// Feature and button bear different names here, which is why each is given separately.
const FirstTime banks(FeatureName::PiggyBank, Open("SoulBank", "PiggyBankPopup"));
const FirstTime subscription(FeatureName::SubscribePackage, Open("Subscription", "NewSubscribePackageCategoryPopup"));
const FirstTime runes(FeatureName::RunePackages, Open("RunePack", "BundlePackagePopup"));
const FirstTime flashSale(FeatureName::FlashSaleEvent, Open("FlashSale", "ShopVendorPopup"));
const FirstTime pets(FeatureName::PetPackages, Open("PetPack", "BundlePackageOneProductPopup"));
const FirstTime doubleExp(FeatureName::DoubleExpPackage, Open("DoubleExp", "DoubleExpPackageCategoryPopup"));
const FirstTime ancients(FeatureName::AncientPackages, Open("AncientPack", "AncientEquipmentPackagePopup"));

// The bundle has no feature of its own, so it borrows the store's gate through a question.
const FirstTime soulBundle(
    "A bundle of souls", [] { return FeatureUtils::IsUnlockFeature(FeatureName::Store); },
    "tap Row/Soul\nuntil BundlePackagePopup");
// It waits for the same gate as the souls, yet has its own name and so its own mark.
const FirstTime crystalBundle(
    "A bundle of crystals", [] { return FeatureUtils::IsUnlockFeature(FeatureName::Store); },
    "tap Row/Crystal\nuntil BundlePackagePopup");

}
}
