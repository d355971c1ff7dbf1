#pragma once
#include "game/config/config_manager.h"
#include "game/config/heroes/config_with_character.h"
#include "game/records/items/item_types.h"

// The catalogue of looks: an item's type and visual id give its name, icon and model, each by hero.
namespace config {

class EquipmentVisualAvailableInfo : public Object {
    RECORD(EquipmentVisualAvailableInfo)
    static constexpr const char* EQUIPMENT_VISUAL_CATEGORY = "equipment";  // of drops and starting gear

    FIELD(std::vector<std::string>, visualCategory);
    FIELD(std::string, equipmentType);
    FIELD(int, visualId) = 0;
    FIELD(std::string, minRarity);
    FIELD(std::string, maxRarity);
    FIELD(Ref<ConfigWithCharacter>, localizeName);
    FIELD(Ref<ConfigWithCharacter>, icon);
    FIELD(Ref<ConfigWithCharacter>, visualFolderParent);
    FIELD(std::string, visualCommonPath);    // for DAMAGED
    FIELD(std::string, visualUnCommonPath);  // for COMMON
    FIELD(std::string, visualMagicPath);
    FIELD(std::string, visualRarePath);
    FIELD(std::string, visualLegendaryPath);
    FIELD(std::string, visualUltimatePath);

    items::EquipmentType GetEquipmentType() const;
    items::Rarity MinRarity() const;
    items::Rarity MaxRarity() const;
    bool IsContainVisualCategory(std::string_view category) const;  // only cosmetics and ancients are choosy

    std::string GetLocalizeName(int groupId, int subId) const;
    std::string GetIcon(int groupId, int subId) const;
    std::string GetPrefabName(items::Rarity rarity) const;
    std::string GetVisualPath(int groupId, int subId, items::Rarity rarity) const;  // empty or "null": no model
};

// What a hero shows where he wears nothing.
class EquipmentDefaultVisualInfo : public Object {
    RECORD(EquipmentDefaultVisualInfo)
    FIELD(Ref<ConfigWithCharacter>, visualFolderParent);
    FIELD(std::string, path);
    std::string GetVisualPath(int groupId, int subId) const;
};

// Cosmetics that belong together.
class EquipmentSetInfo : public Object {
    RECORD(EquipmentSetInfo)
    FIELD(int, id) = 0;
    FIELD(int, weaponVisualId) = 0;  // 0 or less: the set has no such piece
    FIELD(int, helmetVisualId) = 0;
    FIELD(int, chestArmorVisualId) = 0;
    FIELD(int, wingVisualId) = 0;
    FIELD(std::string, localizeName);
    FIELD(std::string, rarity);
    FIELD(Ref<ConfigWithCharacter>, icon);

    int GetVisualId(items::EquipmentType type) const;
    items::Rarity Rarity() const;
    std::string GetIcon(int groupId, int subId) const;
};

class EquipmentVisualConfig : public IConfig {
    RECORD(EquipmentVisualConfig)
    using Visuals = OrderedMap<Ref<EquipmentVisualAvailableInfo>>;
    FIELD(OrderedMap<Ref<EquipmentDefaultVisualInfo>>, defaults);
    FIELD(Visuals, helmetAvailables);
    FIELD(Visuals, weaponAvailables);
    FIELD(Visuals, chestArmorAvailables);
    FIELD(Visuals, pantAvailables);
    FIELD(Visuals, amuletAvailables);
    FIELD(Visuals, ringAvailables);
    FIELD(Visuals, cosmeticHelmetAvailables);
    FIELD(Visuals, cosmeticWeaponAvailables);
    FIELD(Visuals, cosmeticChestArmorAvailables);
    FIELD(Visuals, cosmeticWingAvailables);
    FIELD(Visuals, ancientAvailables);
    FIELD(OrderedMap<Ref<EquipmentSetInfo>>, sets);

    void OnMapValue(std::string_view content) override;

    // The visual ids that an item may get.
    std::vector<int> GetListEquipmentVisualAvailable(items::EquipmentType type, items::Rarity rarity) const;
    std::vector<int> GetListEquipmentVisualAvailable(items::EquipmentType type, items::Rarity rarity,
                                                     std::string_view category) const;

    // The look with that id, or none.
    Ref<EquipmentVisualAvailableInfo> FindEquipmentVisualInfo(items::EquipmentType type, int visualId) const;
    // The look with that id, or an empty one.
    Ref<EquipmentVisualAvailableInfo> GetEquipmentVisualInfo(items::EquipmentType type, int visualId) const;
    Ref<EquipmentDefaultVisualInfo> GetEquipmentDefaultVisualInfo(items::EquipmentType type) const;  // or an empty one

    Ref<EquipmentSetInfo> GetEquipmentSetInfo(int setId) const;                    // or none
    Ref<EquipmentSetInfo> IsInSet(items::EquipmentType type, int visualId) const;  // its set, or none

private:
    void Index(const Ref<EquipmentVisualAvailableInfo>& visual);
    OrderedMap<std::vector<Ref<EquipmentVisualAvailableInfo>>> dictVisualIdAvailable;  // WEAPON_RARE
    Visuals dictEquipmentVisualInfos;                                                  // COSMETIC_WING_12
};

}
