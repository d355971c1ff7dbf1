/*
 * Turns the current hero's spoils into strength between two runs, by dispatching the game's own
 * signals. Grow fixes the order, and the order matters, because the steps compete for the same
 * runes, spare gear, soul and crystals. They hand nothing to each other directly: each step reads
 * the account anew through CurrentHero and sees what the earlier ones have left. Where a loop
 * depends on a signal having worked, the result is checked and a failure reported.
 */
#include "tests/soak/road/growth.h"
#include "game/app/signals.h"
#include "game/bag/awakening/awakening.h"
#include "game/bag/runes/rune_lists.h"
#include "game/bag/runes/rune_signals.h"
#include "game/config/dungeon_config.h"
#include "game/config/dungeons/star_chests.h"
#include "game/config/game_constants.h"
#include "game/config/items/equipment_config.h"
#include "game/config/quests/achievement_config.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/mastery_signals.h"
#include "game/doors/skill_signals.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/items/equipment/item_logic.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/items/pets/pet_utilities.h"
#include "game/live/quests/quest_signals.h"
#include "game/lobby/world_map/star_chests.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/feature_records.h"
#include "game/records/items/inventory.h"
#include "game/shop/shop_utils.h"
#include "game/shop/vendor/vendor_goods.h"
#include "game/shop/vendor/vendor_signals.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"

namespace soak {

using namespace items;
using app::SignalManager;
using lobby::FeatureUtils;
using lobby::MasteryUtils;
using player_data::CurrentHero;
using runner::Fail;

// Enhanced, a new piece of a better make outdoes the old one, which auto equip still prefers.
static bool IsBetterMade(const EquipmentCollectData& one, const EquipmentCollectData& other) {
    // Pairs compare by rarity first, and tier decides only between equal rarities: a rarer piece
    // of tier 1 beats a commoner one of tier 5. Enhancement doesn't count, and equal makes give
    // false.
    return std::pair(one.Rarity(), one.Tier()) > std::pair(other.Rarity(), other.Tier());
}

void WearTheBest() {
    auto best = EquipmentTools::GetListEquipmentStrongerThanCurrentEquippedEquipment(*CurrentHero());
    if (best.empty()) return;
    auto& bag = *CurrentHero()->inventoryData;
    // The game's list decides which types change at all; a type that isn't in it keeps what is
    // worn. The chosen entry is replaced in place, so a later piece has to beat the best found so
    // far and one pass is enough. Pieces that a pet wears are left to it.
    for (auto& piece : bag.GetAllEquipmentCollectDatas())
        for (auto& chosen : best)
            if (piece->configId->EquipmentType == chosen->configId->EquipmentType && IsBetterMade(*piece, *chosen) &&
                !bag.FindPetWearing(piece->collectID))
                chosen = piece;
    // The empty list and the null stand for ancients and pet, which CallCompanions sends by the
    // same signal.
    SignalManager::Get<AutoEquipEquipmentSignal>()->Dispatch(
        Make<AutoEquipEquipmentToCharacterParameter>(best, Equipments(), nullptr));
}

void EnhanceWornGear() {
    auto logic = GetIItemLogic(EnhanceItemType::EQUIPMENT);
    auto priceOf = [&](const Ref<IItem>& piece) {
        const int level = piece->enhanceLevel();
        // A piece at its highest level gets a price beyond reach, so it is picked only when all
        // the others are at theirs too, and then the price check ends the loop.
        return level < logic->GetMaxEnhanceLevel(piece) ? logic->GetEnhanceEquipmentPrice(piece, level + 1) : INT32_MAX;
    };
    // The list is taken once, but prices are asked anew in each round, since a step raises the
    // level of the piece and with it the price of the next. With steps at 80 and 120, the one at
    // 80 is taken first; if its next costs 150, the one at 120 follows.
    for (const auto worn = EquipmentTools::GetWornEquipments(*CurrentHero()); !worn.empty();) {
        const Ref<IItem> cheapest = std::ranges::min(worn, {}, priceOf);
        const int soul = CurrentHero()->GetSoul();
        if (priceOf(cheapest) > soul) return;
        SignalManager::Get<EnhanceEquipmentSignal>()->Dispatch(cheapest);
        // Falling soul is what brings this loop to its end. A signal without effect would
        // otherwise be sent again and again.
        if (CurrentHero()->GetSoul() >= soul) Fail("enhancing costs nothing");
    }
}

// Both AwakenWeapon and SellSpareGear draw on this list, so whichever runs first takes from the
// other.
static std::vector<Ref<IItem>> SpareGear() {
    auto rule = GetAllEquipmentCanSellRule(EnumMembers<EquipmentCombinedType>(), EnumMembers<Rarity>());
    std::vector<Ref<IItem>> spare;
    for (auto& entry : CurrentHero()->inventoryData->EquipmentList(rule)) spare.push_back(Cast<IItem>(entry));
    return spare;
}

void AwakenWeapon() {
    constexpr int fullyEnhanced = 20;
    const Ref<IItem> weapon = EquipmentTools::GetEquipmentEquippedInSlot(*CurrentHero(), EquipmentType::WEAPON);
    if (!weapon || weapon->enhanceLevel() < fullyEnhanced) return;
    if (EquipmentTools::GetAwakenLv(*weapon) == EquipmentTools::GetAwakenMaxLevel()) return;
    std::vector<Ref<IItem>> materials;
    // Another piece goes in as long as the price for that many is covered. With 500 soul and
    // prices of 200, 400 and 600 for one, two and three pieces, two are used. The price is for the
    // whole count, not for the added piece.
    for (auto& piece : SpareGear())
        if (GetAwakenPrice(weapon, int(materials.size()) + 1) <= CurrentHero()->GetSoul()) materials.push_back(piece);
    if (!materials.empty()) SignalManager::Get<AwakenEquipmentSignal>()->Dispatch(weapon, materials);
}

void SellSpareGear() {
    const auto spare = SpareGear();
    if (!spare.empty()) SignalManager::Get<SellAllEquipmentSignal>()->Dispatch(spare);
}

// ---- Runes

static std::vector<Ref<Rune>> RarestRunesFirst() {
    // Callers rely on the order that RuneComparer gives: SocketRunes takes from the front, Train
    // from the back.
    std::vector<Ref<Rune>> runes;
    for (auto& stack :
         CurrentHero()->inventoryData->GetRuneList(GetRuneWithTypeRule(RuneInventoryTabType::RUNE), RuneComparer))
        runes.push_back(Cast<Rune>(stack));
    return runes;
}

void SocketRunes() {
    if (!FeatureUtils::IsUnlockFeature(lobby::FeatureName::Rune)) return;
    for (auto& piece : EquipmentTools::GetWornEquipments(*CurrentHero()))
        while (std::ranges::any_of(piece->runeSlots, &RuneSlot::IsEmpty)) {
            // Fetched again for every slot, because the rune just socketed may have been the last
            // of its stack.
            const auto runes = RarestRunesFirst();
            if (runes.empty()) return;
            SignalManager::Get<EquipRuneToSlotSignal>()->Dispatch(piece, runes.front());
        }
}

// With the commonest runes of its type, as many as its next step takes.
static bool Train(const Ref<lobby::MasteryInfo>& mastery) {
    const auto chosen = lobby::MasteryChoice();
    const int level = MasteryUtils::GetMasteryLevel(*mastery, *CurrentHero());
    if (MasteryUtils::IsMaxLevel(level, *mastery)) return false;
    chosen->SelectMastery(mastery);
    // Runes are added one at a time from the back of the list. When the count doesn't rise, the
    // choice has taken no more of that stack, and the next rarer one is tried. At level 3 this
    // goes on until the progress reaches 4; 3.8 isn't enough.
    for (auto runes = RarestRunesFirst();
         !runes.empty() && chosen->GetLevelProgressWithMaterial() < float(level + 1);) {
        const Ref<Rune> commonest = runes.back();
        const int before = chosen->RuneCount();
        chosen->AddMaterial(commonest->type, commonest->rarity);
        if (chosen->RuneCount() == before) runes.pop_back();
    }
    // Asked again, because the loop also ends when the runes run out.
    const bool isEnough = chosen->GetLevelProgressWithMaterial() >= float(level + 1);
    if (isEnough && chosen->GetSoulRequire() <= CurrentHero()->GetSoul()) {
        SignalManager::Get<lobby::TrainMasterySignal>()->Dispatch(mastery);
        // TrainMasteries repeats as long as something was trained, so a level that doesn't rise
        // must not pass for success.
        if (MasteryUtils::GetMasteryLevel(*mastery, *CurrentHero()) <= level) Fail("training a mastery has no effect");
        return true;
    }
    // Takes the runes out of the choice again, as nothing was trained with them.
    chosen->Reset();
    return false;
}

void TrainMasteries() {
    if (!FeatureUtils::IsUnlockFeature(lobby::FeatureName::Mastery)) return;
    // A mastery gains at most one level per round, so they rise side by side instead of the first
    // one taking all. The |= calls Train even when an earlier one has succeeded. A round without
    // any training is the last.
    for (bool hasTrained = true; hasTrained;) {
        hasTrained = false;
        for (auto& mastery : MasteryUtils::GetMasteryInfos()) hasTrained |= Train(mastery);
    }
}

// ---- The vendor

// Crystals are kept for what he wears.
static bool IsWorthBuying(const player_data::ItemInfo& good, shop::Currency currency) {
    // Runes are taken for soul alone, gear for either currency. Gear must beat the worn piece by
    // rarity, then tier; an empty slot takes anything. The price is left to the caller.
    if (good.Rune) return currency == shop::Currency::Soul;
    if (!good.EquipmentConfigId) return false;
    const auto& piece = *good.EquipmentConfigId;
    const auto worn = EquipmentTools::GetEquipmentEquippedInSlot(*CurrentHero(), piece.EquipmentType);
    return !worn || std::pair(piece.Rarity, piece.Tier) > std::pair(worn->Rarity(), worn->Tier());
}

void VisitVendor() {
    using shop::VendorGoods, shop::Currency;
    if (!FeatureUtils::IsUnlockFeature(lobby::FeatureName::Vendor)) return;
    VendorGoods::RefreshWhenDue(*CurrentHero());
    for (auto& offer : VendorGoods::Offers(*CurrentHero())) {
        const auto product = VendorGoods::ProductOf(*offer, *CurrentHero());
        const auto currency = shop::ShopUtils::GetCurrency(product->currency);
        // Read anew for each offer, since the purchase before may have spent some. Any other
        // currency counts as nothing owned, so such an offer passes only at a price of zero.
        const int owned = currency == Currency::Soul      ? CurrentHero()->GetSoul()
                          : currency == Currency::Crystal ? CurrentHero()->GetCrystal()
                                                          : 0;
        if (!offer->soldOut && IsWorthBuying(*offer->ItemInfo, currency) && product->price <= owned)
            SignalManager::Get<shop::BuyShopVendorItemSignal>()->Dispatch(offer);
    }
}

void ClaimAchievements() {
    if (!FeatureUtils::IsUnlockFeature(lobby::FeatureName::Achivement)) return;
    for (auto& [key, goal] : config::GetConfig<config::JsonAchievementConfig>()->achievements) {
        const auto& own = CurrentHero()->achievementData->GetAchievementItemData(goal->id);
        if (own.isUnlock && !own.isClaimed) SignalManager::Get<live::ClaimAchievementSignal>()->Dispatch(goal);
    }
}

void CallCompanions() {
    const auto ancients = AncientUtils::GetListAncientToFillInEquipped(*CurrentHero());
    const auto pet = PetUtilities::GetPetStrongerThanCurrentEquipped(*CurrentHero());
    // One signal serves both, so the list may be empty or the pet null, but not both at once.
    if (!ancients.empty() || pet)
        SignalManager::Get<AutoEquipEquipmentSignal>()->Dispatch(
            Make<AutoEquipEquipmentToCharacterParameter>(Equipments(), ancients, pet));
}

void BuySkillPoints() {
    const auto& constants = config::GetConfig<config::GameConfigConstant>()->config;
    const int left = constants.maxSkillPointCanPurchase - CurrentHero()->skillPointPurchased;
    // The smaller of what the limit still allows and what the crystals pay for, rounded down. At
    // 100 crystals a point, 250 buy two, or one if only one is left to buy. With the limit
    // reached, nothing is sent.
    const int count = std::min(left, CurrentHero()->GetCrystal() / constants.crystalPerSkillPoint);
    if (count > 0) SignalManager::Get<lobby::PurchaseSkillPointSignal>()->Dispatch(count);
}

void OpenStarChests() {
    using namespace lobby;
    const auto dungeons = config::Dungeons();
    for (auto& [key, chest] : config::GetConfig<config::ScenarioStarChestConfig>()->chests)
        if (WorldMapUtils::GetStarChestStatus(*CurrentHero()->worldMapData, *dungeons, *chest) ==
            StarChestStatus::Available)
            SignalManager::Get<OpenStarChestSignal>()->Dispatch(chest);
}

void Grow(bool isStuck) {
    OpenStarChests();
    WearTheBest();
    // Comes after the best gear is on, so the weapon awakened is the one he keeps, and before the
    // sale, which would take its materials.
    if (isStuck) {
        ClaimAchievements();
        CallCompanions();
        AwakenWeapon();
    }
    SellSpareGear();
    // Sockets come before masteries, because both use runes and the sockets should get the front
    // of the list.
    SocketRunes();
    TrainMasteries();
    EnhanceWornGear();
    VisitVendor();
    // After the vendor, as both take crystals, and before the skill points are spent, so the
    // bought ones are spent too.
    if (isStuck) BuySkillPoints();
    runner::SpendSkillPoints();
}

}
