#pragma once
#include "engine/scene/context.h"
#include "game/items/display/item_cell.h"
#include "game/records/item_info.h"
#include "game/shop/packages/package_trial.h"

namespace items {
class AncientSkillView;
}

// What a package brings, rolled so that there is something to see.
namespace shop {

// A slot of the hero: with an item that the package may bring there, or empty
// (GUIPrefabs/Shop/OneProductEquipmentView).
class OneProductItemView : public Component {
    RECORD(OneProductItemView, Component)
    FIELD(Ref<items::ItemCell>, cell);
    FIELD(Ref<GameObject>, random);  // the sign of chance

    void Show(items::EquipmentType slot, const OneProductEquipmentData& pick);
    void Show(const std::optional<OneProductPetData>& pick);

private:
    void Stress(bool isFilled);
    void ShowTiers(const std::string& tiers);
};

// The hero as he would look, and what he would wear.
class BundlePackageOneProductEquipmentContainer : public Component {
    RECORD(BundlePackageOneProductEquipmentContainer, Component)
    FIELD(std::vector<Ref<GameObject>>, equipmentContainer);  // helmet, weapon, armour, amulet, greaves, ring
    FIELD(std::vector<Ref<GameObject>>, cosmeticContainer);   // weapon, helmet, armour, wings
    FIELD(Ref<GameObject>, petContainer);
    FIELD(Ref<GameObject>, modelRoot);
    FIELD(Vector3, petShift);  // out of the way of his weapon

    void Show(const player_data::ItemList& rewards);
    void Hide();
    bool HasLooksToTry() const;  // costumes or a pet; in a try the hero keeps his own gear
    void Try();                  // in a dungeon

protected:
    void OnCreate() override;

private:
    void Roll(const player_data::ItemList& rewards);
    void ShowSlots();
    void ShowModel();
    void OnModelLoaded(Ref<GameObject> model);

    using Views = std::vector<std::pair<items::EquipmentType, Ref<OneProductItemView>>>;
    Views equipmentViews, cosmeticView;
    Ref<OneProductItemView> petView;
    PackagePlayTestData::Picks equipment, cosmetic;
    std::optional<OneProductPetData> MyPetPick;
    std::vector<OneProductPetData> petCandidates;
};

// Its soul and crystals.
class BundlePackageOneProductResourcesContainer : public Component {
    RECORD(BundlePackageOneProductResourcesContainer, Component)
    FIELD(Ref<Label>, lb_soul);
    FIELD(Ref<Label>, lb_crystal);
    FIELD(Ref<GameObject>, wg_soul);
    FIELD(Ref<GameObject>, wg_crystal);

    void Show(const player_data::ItemList& rewards);
};

// An ancient with what its skill does at least and at most (GUIPrefabs/Shop/AncientEquipmentPackageItemView).
class AncientEquipmentPackageItemView : public Component {
    RECORD(AncientEquipmentPackageItemView, Component)
    FIELD(Ref<items::ItemCell>, equipmentView);
    FIELD(Ref<items::AncientSkillView>, AncientSkillView);

    void Show(const Ref<items::EquipmentConfigId>& equipment, int randomEquipmentId);
    void Hide() { gameObject->SetActive(false); }
};

// The card from which one is drawn (GUIPrefabs/Shop/AncientEquipmentPackageRandomItem).
class AncientEquipmentPackageRandomItem : public Component {
    RECORD(AncientEquipmentPackageRandomItem, Component)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Sprite>, sp_icon);

    void Show(const player_data::ItemInfo& reward);
    void Hide() { gameObject->SetActive(false); }
};

// Two ancients that a package may bring. Its rewards are two amounts, then its random ancients.
class AncientEquipmentPackageItemContainer : public Component {
    RECORD(AncientEquipmentPackageItemContainer, Component)
    FIELD(Ref<Table>, table);
    FIELD(Ref<Table>, table_random);

    void Show(const player_data::ItemList& rewards);

protected:
    void OnCreate() override;

private:
    std::vector<Ref<AncientEquipmentPackageItemView>> itemViews;
    std::vector<Ref<AncientEquipmentPackageRandomItem>> randomItems;
};

}
