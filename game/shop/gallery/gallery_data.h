#pragma once
#include "game/config/config_manager.h"
#include "game/records/items/item_types.h"
#include <functional>
#include <map>

namespace config {
class BundlePackageProductInfo;
class EquipmentSetInfo;
class EquipmentVisualAvailableInfo;
}

// The gallery is a shop window of cosmetics. Trying one on grants nothing.
namespace items {

ENUM(CosmeticGalleryItemType, SET = 0, WEAPON, HELMET, CHEST_ARMOR, WING)
ENUM(CosmeticGalleryCategory, NEW = 0, POPULAR, EVENT)

// ---- Rows of the table

class ICosmeticGalleryInfo : public Object {
    RECORD(ICosmeticGalleryInfo)
    FIELD(bool, enable) = false;
    FIELD(int, bundleProductId) = 0;  // what sells it
    FIELD(int, order) = 0;            // among those of its rarity and type
    FIELD(std::vector<std::string>, category);
    bool HasCategory(CosmeticGalleryCategory wanted) const;
};

class CosmeticGallerySetInfo : public ICosmeticGalleryInfo {
    RECORD(CosmeticGallerySetInfo, ICosmeticGalleryInfo)
    FIELD(std::string, name);  // for the table's reader
    FIELD(int, setId) = 0;
};

class CosmeticGalleryItemInfo : public ICosmeticGalleryInfo {
    RECORD(CosmeticGalleryItemInfo, ICosmeticGalleryInfo)
    FIELD(std::string, equipmentType);
    FIELD(int, visualId) = 0;
    EquipmentType GetEquipmentType() const;  // a cosmetic weapon when it names none
};

// ---- Entries: a row with its looks and its bundle. Icons and names are those of the current hero.

class ICosmeticGalleryItemData : public Object {
public:
    using Look = Ref<config::EquipmentVisualAvailableInfo>;
    bool AllConfigIsValid() const { return product && !looks.empty(); }
    virtual CosmeticGalleryItemType ItemType() const = 0;
    virtual std::string Icon() const = 0;
    virtual items::Rarity Rarity() const = 0;
    virtual std::string Name() const = 0;
    virtual std::string SetName() const = 0;  // of the set that a single piece belongs to
    const Ref<ICosmeticGalleryInfo>& CosmeticGalleryInfo() const { return row; }
    const Ref<config::BundlePackageProductInfo>& BundlePackageProductInfo() const { return product; }
    const std::vector<Look>& EquipmentVisualAvailableInfos() const { return looks; }

protected:
    ICosmeticGalleryItemData(Ref<ICosmeticGalleryInfo> row, config::ConfigManager& tables);
    Ref<ICosmeticGalleryInfo> row;
    Ref<config::BundlePackageProductInfo> product;
    std::vector<Look> looks;
};
using GalleryEntry = Ref<ICosmeticGalleryItemData>;

// ---- Tabs, and what each admits

ENUM(CosmeticGalleryTabType, RECOMMEND = 0, SET, WEAPON, ARMOR, WING)
ENUM(CosmeticGalleryRecommendTabType, NEW = 0, POPULAR)
ENUM(CosmeticGallerySetSubTabType, ALL = 0, EVENT)
ENUM(CosmeticGalleryWeaponSubTabType, ULTIMATE = 0, LEGENDARY, RARE)
ENUM(CosmeticGalleryArmorSubTabType, HEAD = 0, BODY)
ENUM(CosmeticGalleryWingSubTabType, ULTIMATE = 0, LEGENDARY, RARE)

using ICosmeticGalleryValidator = std::function<bool(const GalleryEntry&)>;
ICosmeticGalleryValidator CosmeticGalleryRecommendValidator(CosmeticGalleryRecommendTabType tab);
ICosmeticGalleryValidator CosmeticGallerySetValidator(CosmeticGallerySetSubTabType tab);
ICosmeticGalleryValidator CosmeticGalleryWeaponValidator(CosmeticGalleryWeaponSubTabType tab);
ICosmeticGalleryValidator CosmeticGalleryArmorValidator(CosmeticGalleryArmorSubTabType tab);
ICosmeticGalleryValidator CosmeticGalleryWingValidator(CosmeticGalleryWingSubTabType tab);

using ICosmeticGalleryComparer = std::function<int(const GalleryEntry&, const GalleryEntry&)>;
int CosmeticGalleryDefaultComparer(const GalleryEntry& a, const GalleryEntry& b);  // rarest first, then type and order

// ---- The table

class CosmeticGalleryConfig : public config::IConfig {
    RECORD(CosmeticGalleryConfig)
    FIELD(OrderedMap<Ref<CosmeticGallerySetInfo>>, sets);
    FIELD(OrderedMap<Ref<CosmeticGalleryItemInfo>>, cosmeticWeapons);
    FIELD(OrderedMap<Ref<CosmeticGalleryItemInfo>>, cosmeticHelmets);
    FIELD(OrderedMap<Ref<CosmeticGalleryItemInfo>>, cosmeticChestArmors);
    FIELD(OrderedMap<Ref<CosmeticGalleryItemInfo>>, cosmeticWings);

    void SetupTable(config::ConfigManager& tables);  // keeps the enabled rows whose looks and bundle exist
    std::vector<GalleryEntry> GetItemInfos(const ICosmeticGalleryValidator& validator,
                                           const ICosmeticGalleryComparer& comparer) const;
    bool HasCostumeOf(const config::BundlePackageProductInfo& bundle) const;  // the current hero has all its pieces

private:
    std::vector<GalleryEntry> itemDatas;
};

// ---- What the hero tries on (app::OfHero). It outlasts the screen.

class CosmeticGalleryPopupDataManager : public Object {
public:
    using Look = ICosmeticGalleryItemData::Look;

    void EquipCosmetic(const GalleryEntry& info);  // slots for which it has no look keep theirs
    bool IsSelect(const GalleryEntry& info) const;
    Look GetEquipmentInfo(EquipmentType type) const;  // or none
    void SetEnableVisual(EquipmentType type, bool isEnable);
    bool IsEnableVisual(EquipmentType type) const;
    void ResetDictSelected() { selected.clear(); }  // without telling
    void ResetEquipment();

    static inline CallbackList<> onChangeEquipment;

private:
    std::map<EquipmentType, Look> dict;
    std::map<CosmeticGalleryItemType, GalleryEntry> selected;
    std::map<EquipmentType, bool> visualEnableData;
};

}
