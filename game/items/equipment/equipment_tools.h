#pragma once
#include "game/config/items/equipment_formulas.h"
#include "game/player_data/gear/worn_equipment.h"

namespace ui_services {
enum class UISfx : int;
}

// Comparing and choosing equipment. With the formulas and slots included here, this is all of EquipmentTools but
// rolling.
namespace items {

// One line of an item's stats on a screen.
struct ShowSubStatParameter {
    StatType type = StatType::BONUS_ATK;
    float value = 0;
    float comparerDiff = 0;  // of the numbers shown, above the compared item's line of the same type
};
using StatLines = std::vector<ShowSubStatParameter>;

// A missing item has no lines. Only those of the right one show differences. The main stats have a second line, as they
// are once fully enhanced, where that turns the verdict round.
struct ComparerItemResult {
    StatLines mainLeft, mainRight, subLeft, subRight;
};

struct ShowItemComparerParameter {
    Ref<IItem> LeftCollectData, rightCollectData;
    Ref<PetCollectData> wearer;  // of what is equipped; none: the hero
    bool showLeft = false;
};

namespace EquipmentTools {

// ---- Comparing; any item may be none.
std::optional<ShowSubStatParameter> GenerateMainStatParameter(const Ref<EquipmentCollectData>& item);
StatLines GenerateShowSubStatParameters(const Ref<EquipmentCollectData>& item);
void MarkDifferences(const StatLines& left, StatLines& right);
void MarkNew(const StatLines& left, StatLines& right);  // what only the right one gives is a difference too
ComparerItemResult ComparerTwoEquipment(const Ref<EquipmentCollectData>& left, const Ref<EquipmentCollectData>& right);
// Between the main stats as they are shown; what is worn may be none.
int GainOver(const Ref<EquipmentCollectData>& worn, const EquipmentCollectData& item);
// What the hero wears that would make room for it, or none.
Ref<EquipmentCollectData> WornInPlaceOf(const MainCharacterData& hero, const Ref<EquipmentCollectData>& item);

// ---- Choosing
// What two items are weighed by: the whole of the main stat, then how many bonus stats they have, then its fraction.
struct Strength {
    explicit Strength(const EquipmentCollectData& item);
    bool IsBehind(const Strength& other) const;    // also what its reforged copy would be
    bool IsBeatenBy(const Strength& other) const;  // a piece doesn't beat itself
    int collectID;
    float mainStat;
    std::size_t bonusStats;
};
bool IsEquipmentStronger(const Ref<EquipmentCollectData>& current, const Ref<EquipmentCollectData>& target);
// The gain in main stat by a better make that is behind today, and well ahead once both are fully enhanced; else 0. A
// tenth pays for the souls. Either may be none.
float GainOnceEnhanced(const Ref<EquipmentCollectData>& current, const Ref<EquipmentCollectData>& target);
// That gain, where nothing else of such a make in the bag is stronger, and stays so; else 0.
float PromisedGain(const MainCharacterData& hero, const Ref<EquipmentCollectData>& worn,
                   const Ref<EquipmentCollectData>& item);
// The best of each type but ancients, also where the hero wears it already. What pets wear is left to them.
Equipments GetListEquipmentStrongerThanCurrentEquippedEquipment(const MainCharacterData& hero);
// The best of a better make in the bag that can be enhanced, for the first of the chosen that has any; or none.
struct Promise {
    Ref<EquipmentCollectData> item;
    float gain = 0;
};
Promise FindPromise(const MainCharacterData& hero, const Equipments& chosen);

ui_services::UISfx GetSfxEquipEquipment(EquipmentCategory category);
ui_services::UISfx GetSfxUnEquipEquipment(EquipmentCategory category);

}

// The current hero's equipment of these kinds and rarities that is neither locked nor worn.
IGetCollectDataRule GetAllEquipmentCanSellRule(std::vector<EquipmentCombinedType> categories,
                                               std::vector<Rarity> rarities);

}
