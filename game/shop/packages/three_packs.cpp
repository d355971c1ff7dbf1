// The bundles of a category side by side.
#include "engine/core/text.h"
#include "engine/scene/mediator_of.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/time_utils.h"
#include "game/config/shop/shop_config.h"
#include "game/player_data/day_change.h"
#include "game/records/preference_store.h"
#include "game/shop/packages/bundles.h"
#include "game/shop/packages/pack_view.h"
#include "game/shop/packages/package_signals.h"
#include "game/shop/sales/double_value.h"
#include "game/shop/shop_utils.h"

namespace shop {
namespace {

using player_data::PreferenceStore;
using ui_services::LocalizationText;

// Shows the bundles of one category as cards, from a parameter that supplies the goods, the
// category and what the arrows do. Show stores the parameter before anything else runs, because
// ShowBundles, SkipKey and the button handlers read it.
class BundlePackagePopup : public PackListPopup {
    RECORD(BundlePackagePopup, PackListPopup)
    FIELD(Ref<GameObject>, btn_skip);
    FIELD(Ref<GameObject>, wg_activeSkip);
    FIELD(Ref<GameObject>, btn_next);
    FIELD(Ref<GameObject>, btn_previous);
    Ref<AbsShowPackageThreeProductParameter> parameter;

    void Show(const Ref<AbsShowPackageThreeProductParameter>& shown) {
        parameter = shown;
        ShowBundles();
        btn_skip->SetActive(parameter->ShownFrom() == ItemLocationId::MainSceneNotify);  // it came by itself
        wg_activeSkip->SetActive(PreferenceStore::GetBool(SkipKey()));
        // Both arrows hang on the same flag, so they appear or vanish together.
        btn_next->SetActive(parameter->EnableNext());
        btn_previous->SetActive(parameter->EnableNext());
    }

    // Called through the mediator after a purchase or a change of date. A hidden popup is left
    // alone, as the next Show builds its cards from scratch anyway.
    void UpdateBundles() {
        if (ActiveAndEnabled()) ShowBundles();
    }

    void ExecuteBack() override {
        Hide();
        parameter->Close();
    }

protected:
    void OnCreate() override {
        PackListPopup::OnCreate();
        OnClick(btn_skip).Add(this, &BundlePackagePopup::Skip);
        OnClick(btn_next).Add(this, &BundlePackagePopup::Next);
        OnClick(btn_previous).Add(this, &BundlePackagePopup::Previous);
    }

private:
    void ShowBundles() {
        std::vector<Pack> packs;
        // The sold-out state and the texts are worked out once, while the cards are built, so a
        // change shows only after ShowBundles has run again. The buy action captures its bundle by
        // value because it runs long after this loop has ended.
        for (auto& bundle : parameter->BundlePackageProductInfos())
            packs.push_back({.product = bundle,
                             .rewards = ShopUtils::GetRewardLocalize(RewardsOf(*bundle)),
                             .available = TextAvailable(*bundle),
                             .onBuy = [bundle] { BuyWithinLimit(bundle); },
                             .isDoubled = DoublePackageValueEventUtilities::IsEnableEvent(),
                             .isSoldOut = HasReachedLimit(*bundle)});
        auto row = config::GetConfig<config::ShopConfig>()->GetBundlePackageCategoryInfo(parameter->Category());
        ShowPacks(LocalizationText::GetString(row->localizeName), packs);
    }

    // Whether the category may offer itself again today.
    std::string SkipKey() const {
        // The category is part of the key, so skipping one category leaves the flags of the others
        // as they were.
        return Format(PreferenceStore::BUNDLE_PACKAGE_THREE_PRODUCT_SKIP_FOR_TODAY, parameter->Category());
    }
    // Flips the stored flag and shows the new value. With false stored, a tap stores true and
    // lights the mark; the next tap stores false and puts it out.
    void Skip() {
        const bool isSkipped = !PreferenceStore::GetBool(SkipKey());
        PreferenceStore::SetBool(SkipKey(), isSkipped);
        wg_activeSkip->SetActive(isSkipped);
    }

    void Next() { parameter->Next(); }
    void Previous() { parameter->Previous(); }
};

// Ties the popup to the signals that can make its cards out of date. Both lead to the same full
// rebuild, so neither handler has to know which bundle changed.
class BundlePackagePopupMediator : public MediatorOf<BundlePackagePopup> {
    RECORD(BundlePackagePopupMediator, Mediator)
    void OnRegister() override {
        Listen<OnBuyBundlePackageSuccessSignal, player_data::OnDateChangedSignal>(&BundlePackagePopup::UpdateBundles);
    }
};

// Opens the popup for the injected parameter. The time of showing is stored under the category's
// own key before the popup is fetched, and the view event follows once Show has returned.
class ShowBundlePackageThreeProductPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<AbsShowPackageThreeProductParameter> parameter;
    void Execute() override {
        const std::string category = parameter->Category();
        PreferenceStore::SetInt(Format(PreferenceStore::LAST_TIME_SHOW_BUNDLE_PACKAGE_THREE_PRODUCT, category),
                                app::TimeUtils::CurrentTimeInSecond());
        GetInstance<BundlePackagePopup>("GUIPrefabs/Shop/BundlePackagePopup", ui_services::PopupCamera::UI_2)
            ->Show(parameter.Get());
        services::SendViewItem(category, services::ItemLocationIdMethods::StringValue(parameter->ShownFrom()));
    }
};

void BindThreePacks(Context& context) {
    // The names of signal and command differ (All and Three); this binding is what joins them.
    context.commandBinder->Bind<ShowBundlePackageAllProductPopupSignal>().To<ShowBundlePackageThreeProductPopupCmd>();
    context.mediationBinder->Bind<BundlePackagePopup>().To<BundlePackagePopupMediator>();
}

const Registered<BundlePackagePopup> registered;
const app::Feature feature("three packs", BindThreePacks);

}
}
