#pragma once
#include "game/records/items/item_types.h"
#include <functional>

namespace items {

// Anything that the bag lists.
class ICollectData : public Object {
public:
    virtual int GetCollectID() const = 0;  // unique among the owner's things of its kind
    virtual CollectType collectType() const = 0;
};

// What can be locked, enhanced, awakened and sold: equipment and pets.
class IItem : public ICollectData {
public:
    virtual items::EnhanceItemType EnhanceItemType() const = 0;
    virtual items::Rarity Rarity() const = 0;
    virtual EquipmentTier Tier() const = 0;
    virtual int enhanceLevel() const = 0;
    virtual void SetEnhanceLevel(int level) = 0;
    virtual int awakenExp() const = 0;
    virtual void SetAwakenExp(int exp) = 0;
};

// Which things a list holds, and in which order. A negative result puts x first.
using IGetCollectDataRule = std::function<bool(const Ref<ICollectData>&)>;
using CollectDataComparer = std::function<int(const Ref<ICollectData>& x, const Ref<ICollectData>& y)>;

// ---- What follows from the type of an equipment

namespace EquipmentTypeMethods {
std::string Group(EquipmentType type);  // "weapon", "armor", "accessory", "wing", "ancient"; raises for no type
EquipmentSubType SubType(EquipmentType type);
inline bool IsAncient(EquipmentType type) { return type == EquipmentType::ANCIENT; }
}

namespace EquipmentTools {
std::vector<EquipmentType> GetListEquipmentTypes();  // UNDIFINED too
EquipmentCategory GetEquipmentCategory(EquipmentType type);
EquipmentCombinedType GetEquipmentCombinedType(EquipmentType type);
StatType GetStatType(EquipmentType type);  // of the main stat; raises for no type
bool IsCosmeticEquipment(EquipmentType type);

// Screens show a stat as its value times the multiplier, followed by `ext`.
struct StatOnVisual {
    int multiplier;
    std::string ext;
};
StatOnVisual GetStatOnVisual(StatType type);
}

}
