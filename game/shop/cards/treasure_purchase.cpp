// A draw of treasure cards, from the payment to the show.
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/runes/rune_utils.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/campaign_signals.h"
#include "game/doors/card_signals.h"
#include "game/doors/deeds.h"
#include "game/doors/payment.h"
#include "game/doors/shop_signals.h"
#include "game/items/equipment/seeded_roll.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/save_controller.h"
#include "game/records/items/crafting_data.h"
#include "game/records/saturated.h"
#include "game/shop/shop_utils.h"
#include "game/ui_services/common_popups.h"

namespace shop {
namespace {

using namespace player_data;
using app::SignalManager;
using config::GetConfig;
using config::ShopTreasureType;
using Product = config::ShopTreasureProductInfo;

// Picks the generator for one card. Pets and runes have their own, and every other category falls
// to the equipment generator, so a new category that isn't equipment needs its own case here.
Ref<ItemInfo> RollCard(ShopTreasureType category, int randomRow, const MainCharacterData& hero) {
    switch (category) {
        case ShopTreasureType::PET: {
            auto cards = GetConfig<config::RandomPetConfig>();
            return Make<ItemInfo>(items::GeneratePetLogic().Generate(randomRow, *cards, -1));
        }
        case ShopTreasureType::RUNE:
            return Make<ItemInfo>(
                items::RuneUtils::GenerateRandomRune(randomRow, GetConfig<config::RandomRuneConfig>()));
        default:
            return Make<ItemInfo>(items::EquipmentTools::GenerateEquipmentLogic(hero.groupId)->Generate(randomRow));
    }
}

// Makes quantity cards from the base row and, if there is a bonus row, one more from that. A
// product with quantity 10 and a bonus gives 11 cards, with the bonus last.
ItemList RollCards(const Product& product, const MainCharacterData& hero) {
    ItemList cards;
    // The rolls run one after another under the seed set in Draw. Changing their order or number
    // changes which cards a stored seed brings.
    for (int i = 0; i < product.quantity; ++i)
        cards.push_back(RollCard(product.GetCategory(), product.baseEquipmentId, hero));
    if (product.bonusId > 0) cards.push_back(RollCard(product.GetCategory(), product.bonusId, hero));
    return cards;
}

void ShowCards(const Ref<Product>& product, const ItemList& cards) {
    SignalManager::Get<ui_services::ShowBlackMaskPopupSignal>()->Dispatch({.toAlpha = 0.9f});
    // Takes away the mask that was raised above. It is handed to the chest popup, because the mask
    // has to stay up while the cards are shown.
    auto leave = [] {
        SignalManager::Get<ui_services::HideBlockInputPopupSignal>()->Dispatch();
        SignalManager::Get<ui_services::HideBlackMaskPopupSignal>()->Dispatch();
    };
    SignalManager::Get<ShowShopTreasureChestFxPopupSignal>()->Dispatch({cards, leave, true, product});
}

// The save holds the seeds of each hero's draws, so that loading it again brings the same cards.
void Draw(const Ref<Product>& product) {
    auto hero = CurrentHero();
    // The key comes from the category and the quantity, so products that share both also share a
    // seed, whatever their price or bonus.
    const auto key = items::ShopTreasureRandomSeedKey(product->GetCategory(), product->quantity);
    // Not used by name again: it has to exist before RollCards starts and stay alive until the
    // cards are made.
    items::SeededRoll roll(hero->GetRandomSeedData()->shopTreasureRandomSeedData.GetRandomSeed(key));
    const auto cards = RollCards(*product, *hero);
    // The cards are given before the show begins, so what the hero receives doesn't depend on the
    // chest popup being watched to its end.
    GiveRewardsUnseen(cards, RewardReason::ShopTreasure);
    ShowCards(product, cards);
}

// What follows a payment. Quests and the campaign count the quantity without the bonus card: a
// draw of 10 that gives 11 cards adds 10.
void Deliver(const Ref<Product>& product) {
    services::SendShopAndIapBuyCard(services::ShopAndIapData(CurrentHero()), product->equipmentCategory,
                                    services::ProductId{product->productId}.Value());
    Draw(product);
    SignalManager::Get<live::UpdateFirstAnniversaryQuestProgressSignal>()->Dispatch(live::QuestType::OPEN_CARD,
                                                                                    product->quantity);
    live::ReportToCampaign(live::CampaignMetrics::OPEN_ANY_CARD_SHOP, product->quantity);
    // Saved after the draw and the progress, so that one save holds both, and before the success
    // signal, so that its listeners run when the purchase is already stored.
    SaveNow();
    SignalManager::Get<OnBuyTreasureSuccessSignal>()->Dispatch();
}

class BuyTreasureCmd : public Command {
    Inject<Product> product;
    Inject<CheckAndConsumeResourcesToPurchaseSignal> pay;

    void Execute() override {
        // The draw is passed along as a callback and not called here, so it waits for the payment.
        // The callback holds the product itself and doesn't need the command to live on.
        pay->Dispatch(
            ShopUtils::GetCurrency(product->currency), Whole(product->price),
            [product = product.Get()] { Deliver(product); }, Reason::BuyShopTreasure);
    }
};

// The shop popup and the purchase meet only in BuyTreasureSignal: the confirm callback sends it,
// and this binding turns it into a payment.
void BindTreasurePurchase(Context& context) { context.commandBinder->Bind<BuyTreasureSignal>().To<BuyTreasureCmd>(); }
const app::Feature feature("treasure purchase", BindTreasurePurchase);

}
}
