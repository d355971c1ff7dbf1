/*
 * Gives commands and screens one set of calls for equipment and pets, with GetIItemLogic picking
 * the object by the item's kind. The equipment calls hand the item's rolled configuration to
 * EquipmentTools, or its ID to the hero's records. Putting on and taking off are small objects
 * that write to the hero's or the pet's slots. ProposeBestGear ties the rest together: it picks
 * the strongest pieces, lets LeaveOutLosses put worn ones back, and wraps the result with the
 * stats before and after. Nothing of a proposal is worn until its Equip is called.
 */
#include "game/items/equipment/item_logic.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/display/item_texts.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/gear/worn_ancients.h"
#include "game/player_data/news.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/sound_manager.h"

namespace items {
namespace {

namespace Tools = EquipmentTools;
using config::EntityAbilities;
using player_data::CurrentHero;
using player_data::NewItems;
using player_data::UserDataUtils;
using ui_services::UISfx;

void Play(UISfx sfx) { app::Service::Get<ui_services::SoundManager>()->PlaySfx(sfx); }

// Whatever isn't equipment counts as a pet, so a third kind of item would need its own case here.
EquipmentCategory CategoryOf(const Ref<IItem>& item) {
    auto equipment = Cast<EquipmentCollectData>(item);
    return equipment ? Tools::GetEquipmentCategory(equipment->configId->EquipmentType) : EquipmentCategory::PET;
}

// Keeps no state, so a new one can be made for each call. The items given must be equipment, since
// Rolled dereferences the result of the cast.
class EquipmentEnhanceLogic : public IItemLogic {
public:
    Ref<IItem> GetItem(const MainCharacterData& hero, int collectId) const override {
        return hero.inventoryData->GetEquipmentCollectData(collectId);
    }
    std::string GetName(const MainCharacterData&, Item item) const override {
        return Utils::GetEquipmentName(Owned(item)->configId, CurrentHero()->groupId);
    }
    bool IsEquipped(const MainCharacterData& hero, Item item) const override {
        return Tools::IsEquippedEquipment(hero, item->GetCollectID());
    }
    ComparerItemResult CompareItem(Item left, Item right) const override {
        return Tools::ComparerTwoEquipment(Owned(left), Owned(right));
    }

    void LockItem(MainCharacterData& hero, Item item) const override {
        hero.equipmentLockData->LockIEquipment(item->GetCollectID());
    }
    void UnLockItem(MainCharacterData& hero, Item item) const override {
        hero.equipmentLockData->UnlockEquipment(item->GetCollectID());
    }
    bool IsLocked(const MainCharacterData& hero, Item item) const override {
        return hero.equipmentLockData->IsLocked(item->GetCollectID());
    }

    int GetMaxEnhanceLevel(Item item) const override {
        return Tools::GetEquipmentEnhanceMaxLevel(Rolled(item).EquipmentType, item->Tier(), item->Rarity());
    }
    int GetEnhanceEquipmentPrice(Item item, int targetLevel) const override {
        return Tools::GetEnhanceEquipmentPrice(Rolled(item), targetLevel);
    }
    // The list has exactly one entry here, as a piece of equipment has a single main stat.
    std::vector<EquipmentStat> GetMainStatsWithEnhance(Item item, int enhanceLevel) const override {
        return {Tools::GetEquipmentMainStatWithEnhance(Rolled(item), enhanceLevel)};
    }
    std::vector<EquipmentStat> GetEquipmentSubStatsRaw(Item item) const override {
        return Tools::GetEquipmentSubStatsRaw(Rolled(item));
    }

    int GetAwakenMaxLevel() const override { return Tools::GetAwakenMaxLevel(); }
    float GetAwakenLvProgress(int exp, Rarity rarity, EquipmentTier tier) const override {
        return Tools::GetAwakenLvProgress(exp, rarity, tier);
    }
    float GetAwakenMainStatBonus(int awakenLevel) const override { return Tools::GetAwakenMainStatBonus(awakenLevel); }
    int GetEquipmentAwakenExpLevelRequire(Item item) const override {
        return Tools::GetEquipmentAwakenExpLevelRequire(item->Rarity(), item->Tier());
    }
    int GetEquipmentAwakenMaterialExp(Item item) const override {
        return Tools::GetEquipmentAwakenMaterialExp(item->awakenExp(), item->Rarity(), item->Tier());
    }
    int GetEquipmentAwakenSoulPricePerSlot(Item item) const override {
        return Tools::GetEquipmentAwakenSoulPricePerSlot(Rolled(item).EquipmentType, item->Rarity(), item->Tier());
    }

    int GetSellPrice(Item item) const override {
        return Tools::GetEquipmentSellPrice(Rolled(item), item->enhanceLevel(), Tools::GetAwakenLv(*item));
    }
    int GetSellPriceBeforeDivide(Item item) const override {
        return Tools::GetEquipmentSellPriceBeforeDivide(Rolled(item), item->enhanceLevel(), Tools::GetAwakenLv(*item));
    }
    void DeleteItem(MainCharacterData& hero, Item item) const override {
        hero.inventoryData->RemoveEquipment(Owned(item));
    }

private:
    static Ref<EquipmentCollectData> Owned(Item item) { return Cast<EquipmentCollectData>(item); }
    // The reference points into the item's own configuration, so use it only while the caller
    // still holds the item.
    static const EquipmentConfigId& Rolled(Item item) { return *Owned(item)->configId; }
};

}

// An unknown kind raises instead of giving none, so callers can use the result unchecked.
Ref<IItemLogic> GetIItemLogic(EnhanceItemType kind) {
    if (kind == EnhanceItemType::EQUIPMENT) return Make<EquipmentEnhanceLogic>();
    if (kind == EnhanceItemType::PET) return MakePetItemLogic();
    Raise(ErrorKind::NotSupported, "unsupport: " + ToText(kind));
}

// Starts from the categories of what is gone and strikes out those that still have an unworn item.
// If two pets were sold and the only one left is equipped, PET is marked as seen; one more
// unequipped pet would keep its mark. Call it after the removal, or the items that are going would
// count as still there.
void ForgetNewsOfEmptied(const MainCharacterData& hero, const std::vector<Ref<IItem>>& gone) {
    std::set<EquipmentCategory> emptied;
    for (auto& item : gone) emptied.insert(CategoryOf(item));
    auto keep = [&](const auto& items) {
        for (auto& item : items)
            if (!GetIItemLogic(item->EnhanceItemType())->IsEquipped(hero, item)) emptied.erase(CategoryOf(item));
    };
    keep(hero.inventoryData->GetAllEquipmentCollectDatas());
    keep(hero.inventoryData->GetAllPetCollectDatas());
    for (auto category : emptied) NewItems()->SetSeen(category);
}

// ---- Putting on and taking off

void CharacterEquipEquipmentLogic::Equip() {
    hero->_characterEquippedEquipmentData->EquipEquipment(item->configId->EquipmentType, item->collectID, slotType);
    Play(Tools::GetSfxEquipEquipment(CategoryOf(item)));
}

void CharacterEquipPetLogic::Equip() {
    hero->petEquippedData->EquipPet(pet->collectID);
    Play(UISfx::EQUIP_ACCESSORY);
}

void PetEquipEquipmentLogic::Equip() {
    pet->petEquippedEquipmentData.EquipEquipment(item->configId->EquipmentType, item->collectID);
    Play(Tools::GetSfxEquipEquipment(CategoryOf(item)));
}

// Looks the slot up by the piece's ID, because a type can have several slots. If the piece isn't
// worn the slot is UNDEFINED and nothing changes, so another piece of its type stays on.
void CharacterUnEquipEquipmentLogic::UnEquip() {
    auto& slots = *hero->_characterEquippedEquipmentData;
    const SlotType slot = slots.GetEquippedEquipmentSlotType(item->collectID);
    if (slot != SlotType::UNDEFINED) slots.UnEquipEquipment(item->configId->EquipmentType, slot);
}

void CharacterUnEquipPetLogic::UnEquip() {
    hero->petEquippedData->UnEquipPet();
    Play(UISfx::UNEQUIP_ACCESSORY);
}

// The slot is found by type alone, so the item must be the one that the pet is wearing.
void PetUnEquipEquipmentLogic::UnEquip() {
    pet->petEquippedEquipmentData.UnEquipEquipment(item->configId->EquipmentType);
    Play(Tools::GetSfxUnEquipEquipment(CategoryOf(item)));
}

// ---- Many items at once

static bool RisesAnywhere(const EntityAbilities& before, const EntityAbilities& after) {
    // Both sides are rounded before they are compared, so a gain too small to be seen doesn't
    // count: 100.6 to 101.3 is 101 both times, while 100.4 to 100.6 goes from 100 to 101. One
    // rising stat is enough, even if the others fall.
    auto rises = [&](auto stat) { return RoundToEven((after.*stat)()) > RoundToEven((before.*stat)()); };
    return rises(&EntityAbilities::FinalAttack) || rises(&EntityAbilities::FinalDef) ||
           rises(&EntityAbilities::FinalHp);
}

bool IAutoEquipEquipmentParameter::MakesStronger() const {
    return RisesAnywhere(*EntityAbilitiesBefore(), *EntityAbilitiesAfter());
}

// Judges each piece with the rest of the choice around it, in order, so an earlier swap counts for
// the later ones. With A2 and B2 chosen over A1 and B1, it first compares A2+B2 with A1+B2. If A2
// raises nothing, A1 is put back, and the next comparison is A1+B2 with A1+B1. The list keeps its
// length and order.
Equipments LeaveOutLosses(Equipments chosen, const Equipments& worn,
                          const std::function<Ref<EntityAbilities>(const Equipments&)>& statsIn) {
    const auto typeOf = [](auto& item) { return item->configId->EquipmentType; };
    for (auto& item : chosen) {
        const auto current = std::ranges::find(worn, typeOf(item), typeOf);
        // Nothing of this type is worn, so the piece has nothing to lose against and stays.
        if (current == worn.end()) continue;
        // Has to be worked out before the exchange, because item refers into chosen and the swap
        // changes what statsIn sees.
        const auto after = statsIn(chosen);
        const auto proposed = std::exchange(item, *current);
        if (RisesAnywhere(*statsIn(chosen), *after)) item = proposed;
    }
    return chosen;
}

AutoEquipEquipmentToCharacterParameter::AutoEquipEquipmentToCharacterParameter(Equipments equipments,
                                                                               Equipments ancients,
                                                                               Ref<PetCollectData> pet)
    : equipments(equipments), ancients(ancients), pet(pet) {
    auto hero = CurrentHero();
    auto dressed = UserDataUtils::GenerateHeroDataWithEquipment(*hero, UserDataUtils::GetCharacterLevel(*hero));
    // Read before the proposal is set below, since the same hero data is then dressed anew for the
    // second reading.
    abilitiesBefore = dressed->GetTotalStats();

    // The ancients already worn are counted too, as Equip leaves them in their slots. Without them
    // the stats after would fall short of what the hero ends up with.
    Equipments proposed = equipments;
    for (auto& more : {AncientUtils::GetEquippedAncients(*hero), ancients})
        proposed.insert(proposed.end(), more.begin(), more.end());
    dressed->SetListEquipment(proposed);
    if (pet) dressed->SetPetData(UserDataUtils::GeneratePetData(*hero, pet));
    abilitiesAfter = dressed->GetTotalStats();
}

// Searched anew at each call in what the current hero has by then, whereas the stats are fixed
// when the proposal is made.
Tools::Promise AutoEquipEquipmentToCharacterParameter::PassesOver() const {
    return Tools::FindPromise(*CurrentHero(), equipments);
}

Ref<EquipmentCollectData> AutoEquipEquipmentToCharacterParameter::LeavesToPlayer() const {
    return AncientUtils::FindAncientToExchange(*CurrentHero());
}

void AutoEquipEquipmentToCharacterParameter::Equip() {
    auto hero = CurrentHero();
    auto& slots = *hero->_characterEquippedEquipmentData;
    // Must come before the slots are filled below: from then on each piece counts as worn, and its
    // tab would keep its mark.
    for (auto& item : equipments)  // what is put on here is no news to its tab
        if (!slots.IsEquippedEquipment(item->collectID)) NewItems()->SetSeen(CategoryOf(item));
    if (!ancients.empty()) NewItems()->SetSeen(EquipmentCategory::ANCIENT);
    if (pet) NewItems()->SetSeen(EquipmentCategory::PET);
    if (pet) hero->petEquippedData->EquipPet(pet->collectID);
    for (auto& item : equipments) slots.EquipEquipment(item->configId->EquipmentType, item->collectID);
    auto next = ancients.begin();
    // Walks the slots in order and moves on to the next ancient only when one is placed. With
    // slots A, B and C and B taken, two ancients go into A and C. Any that find no empty slot are
    // left in the bag.
    for (auto slot : AncientUtils::AncientSlotTypes())
        if (next != ancients.end() && !Tools::GetEquipmentEquippedInSlot(*hero, EquipmentType::ANCIENT, slot))
            slots.EquipEquipment(EquipmentType::ANCIENT, (*next++)->collectID, slot);
}

Ref<AutoEquipEquipmentToCharacterParameter> ProposeBestGear() {
    auto hero = CurrentHero();
    // Builds a proposal only to read its stats and never equips it. It brings no new ancients or
    // pet, so pieces are weighed with those the hero has on now.
    const auto statsIn = [](const Equipments& gear) {
        return Make<AutoEquipEquipmentToCharacterParameter>(gear, Equipments(), nullptr)->EntityAbilitiesAfter();
    };
    const auto gear = LeaveOutLosses(Tools::GetListEquipmentStrongerThanCurrentEquippedEquipment(*hero),
                                     Tools::GetWornEquipments(*hero), statsIn);
    const auto ancients = AncientUtils::GetListAncientToFillInEquipped(*hero);
    const auto pet = PetUtilities::GetPetStrongerThanCurrentEquipped(*hero);
    // The gear may hold pieces that are already worn, so a proposal can come back that changes
    // nothing; MakesStronger tells whether it is worth offering.
    if (gear.empty() && ancients.empty() && !pet) return {};
    return Make<AutoEquipEquipmentToCharacterParameter>(gear, ancients, pet);
}

}
