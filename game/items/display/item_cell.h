#pragma once
#include "engine/ui/lists.h"
#include "game/records/items/item_types.h"

namespace items {

class EquipmentCollectData;
class IItem;
class PetCollectData;
class Rune;
class CraftingMaterial;

// The level of an awakened item, in place of its enhancement (GUIPrefabs/Equipment/AwakenLevelView).
class AwakenLevelView : public Component {
    RECORD(AwakenLevelView, Component)
    FIELD(Ref<Label>, lb_awaken);

    void Show(int level);
    void Hide() { gameObject->SetActive(false); }
    void UpdatePosition(float x, float y, float z) { gameObject->SetLocalPosition({x, y, z}); }
};

namespace EquipmentTools {
Ref<AwakenLevelView> InstantiateAwakenLevelView(const Ref<GameObject>& parent, Vector3 position);  // hidden
}

// The one square in which every screen shows an item (Theme/ItemCell). Each Show sets all of it but the marks.
class ItemCell : public Component {
    RECORD(ItemCell, Component)
    FIELD(Ref<Sprite>, sp_rarity);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_name);      // hidden, unless a template shows it
    FIELD(Ref<Label>, lb_leftTop);   // the enhancement
    FIELD(Ref<Label>, lb_rightTop);  // the rank's title, left empty
    FIELD(Ref<Label>, lb_tier);
    FIELD(Ref<Label>, lb_quantity);
    FIELD(Ref<GameObject>, wg_tier);

    // Marks, hidden until the screen switches them on
    FIELD(Ref<GameObject>, icon_lock);
    FIELD(Ref<GameObject>, wg_statDiff);  // better than what is worn, by so much
    FIELD(Ref<Label>, lb_promise);        // in its place: it will be, once enhanced
    FIELD(Ref<GameObject>, wg_select);
    FIELD(Ref<GameObject>, wg_inUse);
    FIELD(Ref<GameObject>, wg_overlayText);  // a dark veil with a label below it
    FIELD(Ref<Table>, table_rune);           // takes a small sprite for each socket
    FIELD(std::vector<Ref<Sprite>>, skillIcon);

    void ShowEquipment(const Ref<EquipmentCollectData>& item, bool isCraftMode = false);  // for the current hero
    void ShowEquipment(int groupId, int subId, const Ref<EquipmentCollectData>& item, bool isCraftMode = false);
    void ShowPet(const Ref<PetCollectData>& pet);
    void ShowRune(const Ref<Rune>& rune);
    void ShowRune(RuneType type, RuneRarity rarity, int count);
    void ShowMaterial(const Ref<CraftingMaterial>& material);
    void ShowMaterial(CraftingMaterialType type, Rarity rarity, int count);
    void ShowEmpty(EquipmentType slot);  // with the outline of what belongs there
    void ShowEmpty();
    void ShowGain(const std::string& now, const std::string& promised);  // over what is worn; each may be empty
    void ShowSocketsAndSkills(const Ref<EquipmentCollectData>& item);    // as small icons; none hides them

private:
    void Clear();
    void ShowAwakening(const IItem& item);
    Ref<AwakenLevelView> awakenLevelView;  // made when first needed
};

// Shows items on screens that lay the widgets out themselves. Labels that a screen lacks may be none.
struct InventoryTools {
    struct Widgets {
        Ref<Label> lb_name, lb_tier, lb_rarity, lb_enhance, lb_quantity;
        Ref<Sprite> sp_rarity, sp_icon;
    };
    static void ShowEquipmentInSlot(int groupId, int subId, const Ref<EquipmentCollectData>& item, const Widgets& on,
                                    bool isCraftMode = false);
    // Shows it with its name, for the current hero.
    static void ShowEquipmentInInventory(const Ref<EquipmentCollectData>& item, const Widgets& on,
                                         bool isCraftMode = false);
    static void ShowEquipmentEnhanceLevel(const Ref<EquipmentCollectData>& item, const Ref<Label>& lb_enhance);
    static void ShowAwakenLevel(const IItem& item, const Ref<Label>& lb_enhance, const Ref<AwakenLevelView>& badge);
    static void ShowPetInSlot(const Ref<PetCollectData>& pet, const Widgets& on);
    static void ShowPetInInventory(const Ref<PetCollectData>& pet, const Widgets& on);
    static void ShowRuneInInventory(RuneType type, RuneRarity rarity, int count, const Widgets& on);
    static void ShowMaterialInInventory(CraftingMaterialType type, Rarity rarity, int count, const Widgets& on);
};

}
