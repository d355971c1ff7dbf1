/*
 * Decides whether each red dot of the lobby's buttons and tabs shows. Every IsNotify here only
 * reads state, mostly of the current hero, and keeps nothing between calls, so a dot follows the
 * data each time it is asked. The file-local helpers hold the questions that more than one badge
 * asks, so that a button and the tab behind it cannot disagree. The skill button goes further and
 * also writes its count of unspent points when its icon is checked.
 */
#include "game/lobby/badges.h"
#include "game/doors/feature_unlock.h"
#include "game/live/login/daily_login.h"
#include "game/live/quests/quest_badges.h"
#include "game/lobby/world_map/star_chests.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/news.h"
#include "game/player_data/skill_data_utils.h"
#include "game/records/bought_data.h"
#include "game/records/quest_data.h"
#include "game/shop/sales/flash_sale.h"
#include "game/shop/vendor/vendor_goods.h"

namespace lobby {

using items::EquipmentCategory;
using player_data::CurrentHero;

static Registered<MainSceneBtnQuestNotify, MainSceneDailyLoginButtonNotify, MainSceneButtonEquipmentNotify,
                  UnarmedNotify, AdventureNotify, EquipmentTabNotify, MainSceneButtonSkillNotify, SkillPopupTabNotify,
                  ShopVendorNotify, SaleNotify, MainSceneSwitchCharacterButtonNotify>
    registered;

static bool HasNew(EquipmentCategory category) { return player_data::NewItems()->Has(category); }

// The unlock is tested first, so a hero without the feature never has his calendar looked at. A
// hero may have no calendar, which counts as no gift.
static bool HasLoginGift() {
    if (!FeatureUtils::IsUnlockFeature(FeatureName::DailyLogin)) return false;
    auto calendar = CurrentHero()->GetDailyLoginData();
    return calendar && live::DailyLoginUtils::TodayCanClaimReward(*calendar);
}

bool MainSceneBtnQuestNotify::IsNotify() {
    return HasLoginGift() || live::DailyQuestNotify::IsNotify() || live::AchievementNotify::IsNotify();
}

bool MainSceneDailyLoginButtonNotify::IsNotify() { return HasLoginGift(); }

bool MainSceneButtonEquipmentNotify::IsNotify() {
    // An item of a category that is not named here lights no dot on the button, even if a tab is
    // set to that category.
    return HasNew(EquipmentCategory::WEAPON) || HasNew(EquipmentCategory::ARMOR) ||
           HasNew(EquipmentCategory::ACCESSORY) || HasNew(EquipmentCategory::COSMETIC);
}

bool UnarmedNotify::IsNotify() {
    // An empty weapon slot is what lights this one, so the dot goes out once a weapon is worn.
    return !items::EquipmentTools::GetEquipmentEquippedInSlot(*CurrentHero(), items::EquipmentType::WEAPON);
}

bool AdventureNotify::IsNotify() {
    // The filter accepts every chest, so none is left out of the search.
    return HasStarChestToOpen([](auto&) { return true; });
}

bool EquipmentTabNotify::IsNotify() { return HasNew(Category); }

static bool HasNewSkill(SkillTabType type) {
    auto news = app::OfHero<player_data::NewSkillUnlockDataManager>();
    switch (type) {
        case SkillTabType::ActiveSkill: return !news->GetListActiveSkillUnlocked().empty();
        case SkillTabType::SignatureSkill: return !news->GetListSignatureSkillUnlocked().empty();
        case SkillTabType::PassiveSkill: return !news->GetListPassiveSkillUnlocked().empty();
    }
    // Reached only by a value outside the three tabs, which then counts as nothing new.
    return false;
}

bool SkillPopupTabNotify::IsNotify() { return HasNewSkill(type); }

static int PointsToSpend() {
    return items::SkillDataUtils::GetSkillPointRemaining(*CurrentHero(), items::SkillPreset::PVE);
}

bool MainSceneButtonSkillNotify::IsNotify() {
    auto hero = CurrentHero();
    if (PointsToSpend() > 0) return true;
    if (std::ranges::any_of(EnumMembers<SkillTabType>(), HasNewSkill)) return true;
    // The last reason, asked only when there are no points and no new skills: the arena is open
    // and its skill guide has not been marked as seen.
    return FeatureUtils::IsUnlockFeature(FeatureName::Arena) && !hero->characterSkillData->IsPvpSkillGuideNotified();
}

void MainSceneButtonSkillNotify::CheckIconNotify() {
    // The base class does its own part first, then the count is added. At 3 points the label reads
    // 3 and its parent is shown; at 0 the parent is hidden, though the dot may still show for a
    // new skill.
    AbsButtonNotify::CheckIconNotify();
    const int points = PointsToSpend();
    lb_points->text = ToText(points);
    lb_points->gameObject->Parent()->SetActive(points > 0);
}

bool ShopVendorNotify::IsNotify() {
    auto hero = CurrentHero();
    // Goods that were never filled in count as news, and so do goods whose time is over. At
    // exactly 0 seconds left the dot is still off.
    return hero->GetShopVendorData()->ItemDatas.empty() || shop::VendorGoods::SecondsLeft(*hero) < 0;
}

bool SaleNotify::IsNotify() {
    // The qualified call runs the vendor's own test directly; an unqualified one would come back
    // to this override and never end.
    return shop::FlashSaleEventUtilities::IsRunning(*CurrentHero()) && ShopVendorNotify::IsNotify();
}

}
