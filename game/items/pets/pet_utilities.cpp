/*
 * Answers what the game asks about pets and turns most of the work over to formulas and to the
 * hero's data. Screens that handle items in general reach the pets through an item logic object,
 * which casts the item back to a pet and calls PetUtilities. Both it and the comparing, dressing
 * and sorting below read the hero's inventory, equipped slots and locks, and keep no state of
 * their own. The list rules are closures that hold the hero who was current when they were made.
 * Dressing takes two steps: first a set is chosen and its effect on the stats is reckoned, then
 * Equip writes the slots.
 */
#include "game/items/pets/pet_utilities.h"
#include "game/app/game_static_data.h"
#include "game/config/stat_builders.h"
#include "game/items/display/inventory_view.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/news.h"
#include "game/player_data/user_data_utils.h"

namespace items {
using player_data::CurrentHero;
using player_data::UserDataUtils;

namespace {

// It holds no data, so one object can serve every pet. Items must really be pets, because most
// methods read the result of the cast without a check.
class PetItemLogic : public IItemLogic {
public:
    Ref<IItem> GetItem(const MainCharacterData& hero, int collectId) const override {
        return hero.inventoryData->GetPetCollectData(collectId);
    }
    std::string GetName(const MainCharacterData&, Item item) const override {
        return Utils::GetPetName(Owned(item)->PetConfigId);
    }
    bool IsEquipped(const MainCharacterData& hero, Item item) const override {
        return hero.petEquippedData->IsEquipped(item->GetCollectID());
    }
    ComparerItemResult CompareItem(Item left, Item right) const override {
        return PetUtilities::ComparerTwoEquipment(Owned(left), Owned(right));
    }

    void LockItem(MainCharacterData& hero, Item item) const override {
        hero.equipmentLockData->LockPet(item->GetCollectID());
    }
    void UnLockItem(MainCharacterData& hero, Item item) const override {
        hero.equipmentLockData->UnlockPet(item->GetCollectID());
    }
    bool IsLocked(const MainCharacterData& hero, Item item) const override {
        return hero.equipmentLockData->IsLockedPet(item->GetCollectID());
    }

    int GetMaxEnhanceLevel(Item item) const override {
        // Here the tier comes before the rarity, while the awakening formulas below take the
        // rarity first.
        return PetUtilities::GetEquipmentEnhanceMaxLevel(item->Tier(), item->Rarity());
    }
    int GetEnhanceEquipmentPrice(Item item, int targetLevel) const override {
        return PetUtilities::GetEnhanceEquipmentPrice(Rolled(item), targetLevel);
    }
    std::vector<EquipmentStat> GetMainStatsWithEnhance(Item item, int enhanceLevel) const override {
        return PetUtilities::GetEquipmentMainStatWithEnhance(Rolled(item), enhanceLevel);
    }
    std::vector<EquipmentStat> GetEquipmentSubStatsRaw(Item item) const override {
        return PetUtilities::GetEquipmentSubStatsRaw(Rolled(item));
    }

    int GetAwakenMaxLevel() const override { return PetUtilities::GetAwakenMaxLevel(); }
    float GetAwakenLvProgress(int exp, Rarity rarity, EquipmentTier tier) const override {
        return PetUtilities::GetAwakenLvProgress(exp, rarity, tier);
    }
    float GetAwakenMainStatBonus(int awakenLevel) const override {
        return PetUtilities::GetAwakenMainStatBonus(awakenLevel);
    }
    int GetEquipmentAwakenExpLevelRequire(Item item) const override {
        return PetUtilities::GetEquipmentAwakenExpLevelRequire(item->Rarity(), item->Tier());
    }
    int GetEquipmentAwakenMaterialExp(Item item) const override {
        return PetUtilities::GetEquipmentAwakenMaterialExp(item->awakenExp(), item->Rarity(), item->Tier());
    }
    int GetEquipmentAwakenSoulPricePerSlot(Item item) const override {
        return PetUtilities::GetEquipmentAwakenSoulPricePerSlot(item->Rarity(), item->Tier());
    }

    int GetSellPrice(Item item) const override {
        // The enhance level is read off the item, but the awaken level has to be worked out from
        // the pet first. Both prices take the same three inputs.
        return PetUtilities::GetEquipmentSellPrice(Rolled(item), item->enhanceLevel(), AwakenLevel(item));
    }
    int GetSellPriceBeforeDivide(Item item) const override {
        return PetUtilities::GetEquipmentSellPriceBeforeDivide(Rolled(item), item->enhanceLevel(), AwakenLevel(item));
    }
    void DeleteItem(MainCharacterData& hero, Item item) const override { hero.inventoryData->RemovePet(Owned(item)); }

private:
    static Ref<PetCollectData> Owned(Item item) { return Cast<PetCollectData>(item); }
    // What the formulas need is the pet's config id, so an item that is no pet must not get this
    // far.
    static const PetConfigId& Rolled(Item item) { return *Owned(item)->PetConfigId; }
    static int AwakenLevel(Item item) { return PetUtilities::GetAwakenLevel(*Owned(item)); }
};

// Keeps the order of the stats, on which the comparison of two lists relies.
StatLines LinesOf(const std::vector<EquipmentStat>& stats) {
    StatLines lines;
    for (auto& stat : stats) lines.push_back({stat.type, stat.value});
    return lines;
}

// A pet is spare when it is neither locked nor out with the hero. None counts as not spare, so
// callers may pass the result of a cast and read the pet once this has said yes.
bool IsSpare(const MainCharacterData& hero, const Ref<PetCollectData>& pet) {
    return pet && !hero.equipmentLockData->IsLockedPet(pet->collectID) &&
           !hero.petEquippedData->IsEquipped(pet->collectID);
}

}

Ref<IItemLogic> MakePetItemLogic() { return Make<PetItemLogic>(); }

namespace PetUtilities {

// ---- Comparing

StatLines GenerateMainStatParameter(const Pet& pet) {
    // No pet gives no lines, so a pet can be compared with an empty place.
    return pet ? LinesOf(GetEquipmentMainStatFinal(*pet)) : StatLines();
}

StatLines GenerateShowSubStatParameters(const Pet& pet) {
    return pet ? LinesOf(GetEquipmentSubStatsAwaken(*pet)) : StatLines();
}

ComparerItemResult ComparerTwoEquipment(const Pet& left, const Pet& right) {
    ComparerItemResult lines{GenerateMainStatParameter(left), GenerateMainStatParameter(right),
                             GenerateShowSubStatParameters(left), GenerateShowSubStatParameters(right)};
    // Marked only after all four lists are filled, main stats against main stats and sub stats
    // against sub stats.
    EquipmentTools::MarkDifferences(lines.mainLeft, lines.mainRight);
    EquipmentTools::MarkDifferences(lines.subLeft, lines.subRight);
    return lines;
}

// Anything beats no pet, and a pet never beats itself. Otherwise just the first main stat counts,
// and a tie is not stronger: 120 against 120 is false, 121 against 120 is true. A current pet
// without main stats loses to any other pet.
bool IsPetStronger(const Pet& current, const Pet& target) {
    if (!current) return true;
    if (!target || current->collectID == target->collectID) return false;
    const auto own = GetEquipmentMainStatFinal(*current);
    const auto other = GetEquipmentMainStatFinal(*target);
    return own.empty() || (!other.empty() && other[0].value > own[0].value);
}

// ---- The hero's pet

Pet GetCurrentPetEquipped(const MainCharacterData& hero) {
    return hero.inventoryData->GetPetCollectData(hero.petEquippedData->GetPetCollectId());
}

Pet GetPetStrongerThanCurrentEquipped(const MainCharacterData& hero) {
    const Pet equipped = GetCurrentPetEquipped(hero);
    // The search starts from the pet that is out, so with equal values that one stays, and among
    // the others the one met first.
    Pet best = equipped;
    for (auto& pet : hero.inventoryData->GetAllPetCollectDatas())
        if (IsPetStronger(best, pet)) best = pet;
    // Nothing better was found, which includes a hero who has no pets at all.
    return best == equipped ? nullptr : best;
}

Ref<config::PetData> GeneratePetData(const MainCharacterData& hero, const Pet& pet) {
    return UserDataUtils::GeneratePetData(hero, pet);
}

// ---- What a pet wears

std::vector<EquipmentType> GetEquipmentTypes() {
    return {std::begin(PetEquippedEquipmentData::slots), std::end(PetEquippedEquipmentData::slots)};
}

int GetEquippedEquipmentCollectId(const Pet& pet, EquipmentType type) {
    // The pet is read without a check here, so it must not be none.
    return pet->petEquippedEquipmentData.GetEquippedEquipmentCollectId(type);
}

Ref<EquipmentCollectData> GetEquipmentEquippedInSlot(const MainCharacterData& hero, const Pet& pet,
                                                     EquipmentType type) {
    const int collectId = GetEquippedEquipmentCollectId(pet, type);
    // The id -1 marks an empty slot and is not looked up.
    return collectId == -1 ? nullptr : hero.inventoryData->GetEquipmentCollectData(collectId);
}

Equipments GetListEquipmentEquipped(const Pet& pet, const MainCharacterData& hero) {
    // Empty slots are left out, so a place in this list says nothing about the slot. With only the
    // second slot filled, its item is at index 0.
    Equipments worn;
    for (auto type : GetEquipmentTypes())
        if (auto item = GetEquipmentEquippedInSlot(hero, pet, type)) worn.push_back(item);
    return worn;
}

bool IsEquippedEquipment(const MainCharacterData& hero, int equipmentCollectId) {
    return bool(hero.inventoryData->FindPetWearing(equipmentCollectId));
}

Equipments GetListEquipmentStrongerThanCurrentEquippedEquipment(const Pet& pet, const MainCharacterData& hero) {
    // Without a pet there are no slots to begin from.
    if (!pet) return {};
    // Fetched once and walked again for each type.
    const Equipments owned = hero.inventoryData->GetAllEquipmentCollectDatas();
    Equipments set;
    for (auto type : GetEquipmentTypes()) {
        // What the pet wears now is the one to beat, so it stays in the set when nothing free is
        // stronger. An item that somebody wears can't replace it, and a type with neither is
        // skipped.
        auto best = GetEquipmentEquippedInSlot(hero, pet, type);
        for (auto& item : owned)
            if (item->configId->EquipmentType == type && EquipmentTools::IsEquipmentStronger(best, item) &&
                !EquipmentTools::IsEquippedEquipment(hero, item->collectID))
                best = item;
        if (best) set.push_back(best);
    }
    return set;
}

}

// ---- Lists

IGetCollectDataRule GetPetRule(PetListTabType tab) {
    return [tab](const Ref<ICollectData>& item) {
        auto pet = Cast<PetCollectData>(item);
        // The lists may hold other items too, and those belong on no pet tab.
        if (!pet) return false;
        switch (tab) {
            case PetListTabType::ALL: return true;
            case PetListTabType::ULTIMATE: return pet->Rarity() == Rarity::ULTIMATE;
            case PetListTabType::LEGENDARY: return pet->Rarity() == Rarity::LEGENDARY;
            case PetListTabType::MAGIC: return pet->Rarity() == Rarity::MAGIC;
            case PetListTabType::RARE: return pet->Rarity() == Rarity::RARE;
        }
        // Reached only by a value outside the enumerators. Pets of a rarity without a tab are
        // found under ALL.
        return false;
    };
}

IGetCollectDataRule GetAllPetCanSellRule(std::vector<EquipmentCombinedType> categories, std::vector<Rarity> rarities) {
    // Settled once, as it does not depend on the item. When pets are not among the categories, the
    // rule refuses everything.
    const bool sellsPets = std::ranges::count(categories, EquipmentCombinedType::PET) > 0;
    return [=, hero = CurrentHero()](const Ref<ICollectData>& item) {
        auto pet = Cast<PetCollectData>(item);
        // IsSpare has to come before the rarity is read, because it also turns away what is not a
        // pet.
        return sellsPets && IsSpare(*hero, pet) && std::ranges::count(rarities, pet->Rarity()) > 0;
    };
}

// Tabs without a pet rarity of their own fall back to ALL, so they filter nothing by rarity.
static PetListTabType ListTabOf(InventoryType tab) {
    switch (tab) {
        case InventoryType::PET_LEGENDARY: return PetListTabType::LEGENDARY;
        case InventoryType::PET_RARE: return PetListTabType::RARE;
        case InventoryType::PET_MAGIC: return PetListTabType::MAGIC;
        default: return PetListTabType::ALL;
    }
}

IGetCollectDataRule GetAwakenPetWithTypeRule(InventoryType tab, int awakenedPet) {
    // The tab rule is built once and kept inside this one. The item's id is read before any cast,
    // so the item itself must not be none.
    return [=, isOnTab = GetPetRule(ListTabOf(tab)), hero = CurrentHero()](const Ref<ICollectData>& item) {
        return item->GetCollectID() != awakenedPet && IsSpare(*hero, Cast<PetCollectData>(item)) && isOnTab(item);
    };
}

int PetPowerComparer(const Ref<ICollectData>& x, const Ref<ICollectData>& y) {
    auto equipped = CurrentHero()->petEquippedData;
    const bool isFirstOut = equipped->IsEquipped(x->GetCollectID());
    // When just one of the two is out, it goes first whatever its strength. A negative answer puts
    // x before y.
    if (isFirstOut != equipped->IsEquipped(y->GetCollectID())) return isFirstOut ? -1 : 1;
    // IsPetStronger asks about its second argument, so 1 means that y is the stronger and goes
    // ahead. With 100 for x and 150 for y the answer is 1.
    return PetUtilities::IsPetStronger(Cast<PetCollectData>(x), Cast<PetCollectData>(y)) ? 1 : -1;
}

// ---- Many items at once

AutoEquipEquipmentToPetParameter::AutoEquipEquipmentToPetParameter(Ref<PetCollectData> pet, Equipments equipments,
                                                                   const MainCharacterData& hero)
    : petCollectData(std::move(pet)), equipmentCollectDatas(std::move(equipments)) {
    // The members are used from here on, since the parameters have been moved from. The stats
    // before are taken first, because the new set then goes onto the same data.
    auto data = PetUtilities::GeneratePetData(hero, petCollectData);
    abilitiesBefore = data->GetTotalStats();
    abilitiesAfter = data->SetEquipment(equipmentCollectDatas).GetTotalStats();
}

void AutoEquipEquipmentToPetParameter::Equip() {
    auto& slots = petCollectData->petEquippedEquipmentData;
    for (auto& item : equipmentCollectDatas) {
        // The set may contain what the pet wears already. That needs no change, and its category
        // is not marked as seen.
        if (slots.IsEquippedEquipment(item->collectID)) continue;
        const auto type = item->configId->EquipmentType;
        player_data::NewItems()->SetSeen(EquipmentTools::GetEquipmentCategory(type));
        slots.EquipEquipment(type, item->collectID);
    }
}

}
