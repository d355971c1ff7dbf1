// The lists of all packs of a family, behind buttons of the main screen.
#include "engine/core/lists.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/doors/home_button.h"
#include "game/records/bought_data.h"
#include "game/records/preference_store.h"
#include "game/records/user_data.h"
#include "game/shop/packages/bundle_parameter.h"
#include "game/ui_services/badge.h"

namespace shop {
namespace {

using config::ShopConfig;
using player_data::PreferenceStore;
using services::ItemLocationId;
using Bundles = ShopConfig::Bundles;

// ---- Packs by their categories

struct Group {
    std::string category;
    Bundles products;
};

// The category with the lowest id comes first. A pack may stand in several; one without a row in the table is no group.
std::vector<Group> ByCategory(const Bundles& packs) {
    // The map is ordered by category id, which gives the order of the groups; inside a group the
    // packs keep the order of the input. If pack A stands in categories 7 and 3 and pack B in 3,
    // the result is group 3 with A and B, then group 7 with A.
    auto shop = config::GetConfig<ShopConfig>();
    std::map<int, Group> groups;
    for (auto& pack : packs)
        for (auto& category : pack->category)
            if (const int id = shop->GetCategoryId(category)) {
                // An id of 0 means that the category has no row, and such a category never gets
                // this far. A group is created together with its first pack, so no group is empty.
                groups[id].category = category;
                groups[id].products.push_back(pack);
            }
    return ValuesOf(groups);
}

// ---- Ancients and pets: one after the other, the last group and the last pack first

void ShowOneByOne(const Bundles& packs) {
    // Groups 3 with A, B and 7 with A are turned into 7 with A, then 3 with B, A. Browsing then
    // starts at A under category 7, and A is not wanted a second time when group 3 repeats it.
    auto groups = ByCategory(packs);
    std::ranges::reverse(groups);
    Bundles browsed;
    for (auto& group : groups) {
        std::ranges::reverse(group.products);
        for (auto& pack : group.products) AddOnce(browsed, pack);
    }
    // Guards both front() calls below. Since no group is empty, the first pack browsed comes from
    // the first group, and so the category passed with it is one that it belongs to.
    if (browsed.empty()) return;
    auto shown =
        Make<ShowBundlePackageInfoParameter>(browsed.front(), groups.front().category, ItemLocationId::MainScene);
    // The list must be in place before the dispatch, because the popup is opened from this
    // parameter.
    shown->allPack = browsed;
    app::SignalManager::Get<ShowBundlePackageOneProductPopupSignal>()->Dispatch(shown);
}

class ShowAllAncientPackageCmd : public Command {
    void Execute() override {
        PreferenceStore::SetBool(PreferenceStore::CLICK_PET_PACK, true);
        ShowOneByOne(config::GetConfig<ShopConfig>()->GetAncientPackageProductInfos());
    }
};

class ShowAllPetCmd : public Command {
    void Execute() override {
        PreferenceStore::SetBool(PreferenceStore::CLICK_PET_PACK, true);
        ShowOneByOne(config::GetConfig<ShopConfig>()->GetPetPackageProductInfos());
    }
};

// ---- Runes: three of a category side by side

class RuneThreeProductParameter : public AbsShowPackageThreeProductParameter {
public:
    void Close() override {}
    // With no groups there is no valid index, so this and Category give empty results instead of
    // reading infos.
    Products BundlePackageProductInfos() override { return infos.empty() ? Products() : infos[curIndex].products; }
    std::string Category() override { return infos.empty() ? "" : infos[curIndex].category; }
    ItemLocationId ShownFrom() override { return ItemLocationId::MainScene; }
    bool EnableNext() override { return infos.size() > 1; }
    void Next() override { Turn(1); }
    // Going back adds one less than the number of groups, which avoids a negative step in an
    // unsigned index. With three groups, index 0 goes to (0 + 2) % 3 = 2, and Next from 2 goes to
    // (2 + 1) % 3 = 0.
    void Previous() override { Turn(infos.size() - 1); }

private:
    // Needs at least one group, as it divides by their number. It sends this same object out
    // again, so the popup reads the products of the new index from it.
    void Turn(std::size_t by) {
        curIndex = (curIndex + by) % infos.size();
        app::SignalManager::Get<ShowBundlePackageThreeProductPopupSignal>()->Dispatch(Ref(this));
    }

    // Must be declared before curIndex: members are initialised in the order of declaration, and
    // the start index is computed from this list. The groups are taken once, so paging works on a
    // fixed list.
    std::vector<Group> infos = ByCategory(config::GetConfig<ShopConfig>()->GetRunePackageProductInfos());
    // Begins at the last group, the one with the highest category id, and pages round from there.
    std::size_t curIndex = infos.empty() ? 0 : infos.size() - 1;
};

class ShowAllRunePackageCmd : public Command {
    Inject<ShowBundlePackageThreeProductPopupSignal> show;
    void Execute() override {
        PreferenceStore::SetBool(PreferenceStore::CLICK_RUNE_PACK, true);
        auto runes = Make<RuneThreeProductParameter>();
        // An empty category is how the parameter reports that it has no groups; the popup is then
        // not opened, though the click has been recorded.
        if (!runes->Category().empty()) show->Dispatch(runes);
    }
};

void BindPackLists(Context& context) {
    context.commandBinder->Bind<ShowAllAncientPackageSignal>().To<ShowAllAncientPackageCmd>();
    context.commandBinder->Bind<ShowAllPetSignal>().To<ShowAllPetCmd>();
    context.commandBinder->Bind<ShowAllRunePackageSignal>().To<ShowAllRunePackageCmd>();
}
const app::Feature feature("pack lists", BindPackLists);

// The getter is a template argument, so each family gets a plain function whose address can serve
// as isShown. One bought pack of the family is enough to make it false, and an empty family gives
// true.
template <Bundles (ShopConfig::*packs)() const>
bool IsNoneBought(player_data::MainCharacterData& hero) {
    return std::ranges::none_of((*config::GetConfig<ShopConfig>().*packs)(), [&](auto& pack) {
        return hero.GetBundlePackageBoughtData()->HasBoughtProduct(pack->productId);
    });
}
// The button sends a signal and knows nothing of the packs; the command bound to that signal above
// picks them when it runs.
const lobby::HomeButton runes({.place = "Offers/RunePack",
                               .open = lobby::Sending<ShowAllRunePackageSignal>(),
                               .feature = app::FeatureName::RunePackages,
                               .isShown = &IsNoneBought<&ShopConfig::GetRunePackageProductInfos>});
const lobby::HomeButton pets({.place = "Offers/PetPack",
                              .open = lobby::Sending<ShowAllPetSignal>(),
                              .feature = app::FeatureName::PetPackages,
                              .isShown = &IsNoneBought<&ShopConfig::GetPetPackageProductInfos>});
const lobby::HomeButton ancients({.place = "Offers/AncientPack",
                                  .open = lobby::Sending<ShowAllAncientPackageSignal>(),
                                  .feature = app::FeatureName::AncientPackages,
                                  .isShown = &IsNoneBought<&ShopConfig::GetAncientPackageProductInfos>});

}
}
