// What draws attention to the offers of the main screen.
#include "game/battle/effects/effect_table.h"
#include "game/config/shop/package_tables.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/bought_data.h"
#include "game/records/preference_store.h"
#include "game/shop/packages/level_up_packages.h"
#include "game/ui_services/badge.h"

namespace shop {
namespace {

using player_data::CurrentHero;
using player_data::PreferenceStore;
using player_data::UserDataUtils;

// A glow behind the button, and a badge until the offer was looked at.
class MainSceneOfferNotify : public ui_services::AbsButtonNotify {
    RECORD(MainSceneOfferNotify, ui_services::AbsButtonNotify)
    FIELD(battle::EffectPathIndex, glow) = battle::EffectPathIndex::ButtonFirstTopUp;
    FIELD(std::string, seenMark);  // the preference that is set once it was; empty: there is no badge

    bool IsNotify() override { return !seenMark.empty() && !PreferenceStore::GetBool(seenMark); }

protected:
    void OnCreate() override {
        AbsButtonNotify::OnCreate();
        battle::InstantiateUIFx(glow, gameObject, -3, false);
    }
};

class MainSceneBtnFirstTopUpNotify : public MainSceneOfferNotify {
    RECORD(MainSceneBtnFirstTopUpNotify, MainSceneOfferNotify)
    bool IsNotify() override { return CurrentHero()->firstTopUpBoughtData->hasNewItem; }
};

// There is something to claim, or a package that was not seen yet. The hero's level is that of the badge's start.
class ButtonLevelUpNotify : public MainSceneOfferNotify {
    RECORD(ButtonLevelUpNotify, MainSceneOfferNotify)
    FIELD(Ref<GameObject>, claim);  // shown over the mark for the former
    bool IsNotify() override {
        auto hero = CurrentHero();
        if (level == 0) level = UserDataUtils::GetCharacterLevel(*hero);
        const bool canClaim = HasLevelUpRewardToClaim(*hero, level);
        claim->SetActive(canClaim);
        if (canClaim) return true;
        if (IsUseOldLevelUpPackage(*hero)) return false;
        const int seen = PreferenceStore::GetInt(
            PreferenceStore::OfHero(PreferenceStore::LAST_PRODUCT_ID_OF_LEVELUP_PACKAGE_VIEW, hero->id));
        const auto offered = config::GetConfig<config::ShopNewLevelUpPackageConfig>()->GetProductInfosWithLevel(level);
        return std::ranges::none_of(offered, [&](auto& product) { return product->productId == seen; });
    }
    int level = 0;
};

const Registered<MainSceneOfferNotify, MainSceneBtnFirstTopUpNotify, ButtonLevelUpNotify> registered;

}
}
