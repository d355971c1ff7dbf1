/*
 * Fills the hero's crystal and soul banks from the soul of his victories and pays them out when
 * they are bought. The number of times a bank was broken selects its level, and the level gives
 * the price, the limit and the share that is saved. Validate gives a new bank its first content,
 * SaveSoul adds to it, and after the store's answer Break pays out and moves on to the next level.
 */
#include "game/shop/sales/piggy_bank.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/goal_notice.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/records/saturated.h"
#include "game/shop/payment_service.h"
#include "game/shop/sales/sale_signals.h"
#include "game/shop/store_products.h"
#include "game/ui_services/common_popups.h"

namespace shop {

using namespace player_data;
using app::SignalManager;
using config::PiggyBankItem;

static constexpr PiggyBankType inOrder[] = {PiggyBankType::CRYSTAL, PiggyBankType::SOUL};

// The level follows from purchasedCount alone, so raising that count is what moves a bank on.
Ref<PiggyBankItem> PiggyBanks::LevelOf(const Hero& hero, PiggyBankType type) {
    return config::GetConfig<config::PiggyBankConfig>()->GetPiggyBankItem(type,
                                                                          hero.GetPiggyBankData(type)->purchasedCount);
}

void PiggyBanks::Validate(const Hero& hero) {
    for (auto type : inOrder) {
        auto bank = hero.GetPiggyBankData(type);
        auto level = LevelOf(hero, type);
        // hasInit keeps the first content from being added again on a later call. A bank without a
        // level stays unmarked.
        if (bank->hasInit || !level) continue;
        bank->SaveValue(level->init);
        bank->hasInit = true;
    }
}

static void TellOfSaving(const PiggyBankItem& level, int amount) {
    const bool isCrystal = level.GetPiggyBankType() == PiggyBankType::CRYSTAL;
    SignalManager::Get<live::TellOfGoalSignal>()->Dispatch(
        {isCrystal ? "PiggyCrystal" : "PiggySoul",
         isCrystal ? "PIGGY_CRYSTAL_SAVE_NOTIFY" : "PIGGY_SOUL_SAVE_NOTIFY",
         {items::Utils::NumberQuantityFormat(amount),
          std::string(app::LocalizationText::LV) + std::to_string(level.lv)},
         Assets::Load<Atlas>("Atlases/Icon/ShopIcon7")});
}

void PiggyBanks::SaveSoul(const Hero& hero, int soul) {
    if (!lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::PiggyBank)) return;
    for (auto type : inOrder) {
        auto bank = hero.GetPiggyBankData(type);
        auto level = LevelOf(hero, type);
        // Full banks are skipped, so at least 1 is left to fill below.
        if (!level || bank->GetSavedValue() >= level->max) continue;
        // At least 1 is saved and never more than fits. With a multiple of 0.5, 40 soul save 20;
        // with 0.25, 1 soul still saves 1; with a limit of 1000 and 998 held, only 2 go in.
        const int amount = std::min(std::max(Whole(soul * level->saveMultiple), 1), level->max - bank->GetSavedValue());
        TellOfSaving(*level, amount);
        bank->SaveValue(amount);
    }
}

namespace {

class BuyPiggyBankCmd : public Command {
    Inject<PiggyBankType> type;
    void Execute() override {
        auto level = PiggyBanks::LevelOf(*CurrentHero(), type);
        if (level) BuyInStore(*level);
        else ui_services::Refuse("NOT_FOUND_CONFIG");
    }
};

// Pays out what the bank holds at this moment, not an amount from the config. This has to happen
// before Restart, which sets new content.
void Break(PiggyBankType type) {
    auto hero = CurrentHero();
    auto bank = hero->GetPiggyBankData(type);
    const auto kind = type == PiggyBankType::CRYSTAL ? ItemType::Crystal : ItemType::Soul;
    GiveRewards({Make<ItemInfo>(kind, bank->GetSavedValue(), 1)}, RewardReason::PiggyBank);

    ++bank->purchasedCount;
    // Looked up after the count went up, so this is the following level. After the last one there
    // is none, and the bank restarts with 1.
    auto next = PiggyBanks::LevelOf(*hero, type);
    bank->Restart(next ? next->init : 1);
    SignalManager::Get<OnBuyPiggyBankSuccessSignal>()->Dispatch();
}

const StoreProducts banks(StoreFamily::PiggyBank, [](const std::string& id) -> std::optional<StoreGoods> {
    Ref<PiggyBankItem> level;
    if (!config::GetConfig<config::PiggyBankConfig>()->GetPiggyBankItem(id, level)) return {};
    // The bought level only tells which of the two banks to break.
    auto deliver = [level] { Break(level->GetPiggyBankType()); };
    return StoreGoods(*level, deliver, level->goodName);
});

void BindPiggyBanks(Context& context) { context.commandBinder->Bind<BuyPiggyBankSignal>().To<BuyPiggyBankCmd>(); }
const app::Feature feature("piggy banks", BindPiggyBanks);

}
}
