/*
 * Declares the views that put the hero on screen in the bag: a short summary, the slots of what he
 * wears around his model, and a list of stats that covers him. CharacterEquipmentView holds the
 * summary as a field and keeps the hero, the model and the slot views between calls. Data comes in
 * as MainCharacterData through the Show and UpdateData methods, while the four On… methods marked
 * for the mediator bring in outside events. CharacterStatDetail is a View of its own and keeps its
 * rows by stat type, so that a single value can be renewed without a rebuild.
 */
#pragma once
#include "game/bag/equipment/equipment_cells.h"
#include <map>

// The hero's half of the bag.
namespace items {
// The name is enough here, since this header only holds a Ref to it; code that uses the slot's
// members needs the full class.
class PetSlotView;

// His name, level and three chief stats (GUIPrefabs/Equipment/HeroPanel).
class CharacterSimpleStatView : public Component {
    RECORD(CharacterSimpleStatView, Component)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_level);
    FIELD(Ref<Label>, lb_progress);
    FIELD(Ref<ProgressBar>, expBar);
    FIELD(Ref<Label>, lb_playingTime);
    FIELD(Ref<Label>, lb_masteryLv);  // may be none
    FIELD(Ref<Label>, lb_attackTitle);
    FIELD(Ref<Label>, lb_combatPower);
    FIELD(Ref<Label>, lb_defenseTitle);
    FIELD(Ref<Label>, lb_surrvivability);
    FIELD(Ref<Label>, lb_hpTitle);
    FIELD(Ref<Label>, lb_hp);

    void UpdateData(const player_data::MainCharacterData& hero);

private:
    void ShowLevel(const player_data::MainCharacterData& hero);
};

// The hero himself, among the slots of what he wears.
class CharacterEquipmentView : public View {
    // The first field bears the name of its own type, hence the items:: before the type; inside
    // this class the bare name means the field.
    RECORD(CharacterEquipmentView, View)
    FIELD(Ref<items::CharacterSimpleStatView>, CharacterSimpleStatView);
    FIELD(Ref<GameObject>, modelRoot);
    FIELD(Ref<GameObject>, wgEquipmentEquipped);
    FIELD(std::vector<Ref<GameObject>>, slot);  // left, right, left …
    FIELD(Ref<GameObject>, wgCosmeticEquipped);
    FIELD(std::vector<Ref<GameObject>>, cosmeticSlot);
    FIELD(std::vector<Ref<GameObject>>, ancientSlots);
    FIELD(Ref<GameObject>, petSlot);
    FIELD(Ref<GameObject>, btn_detail);
    FIELD(Ref<GameObject>, btn_pet);  // leads to the soul link
    using Hero = Ref<player_data::MainCharacterData>;

    // Six types in pairs. Taken in the order of the slot field, helmet, chest armor and pants fall
    // on the left, weapon, amulet and ring on the right, so a change of order here moves pieces
    // across.
    static constexpr EquipmentType equipmentTypes[] = {EquipmentType::HELMET,      EquipmentType::WEAPON,
                                                       EquipmentType::CHEST_ARMOR, EquipmentType::AMULET,
                                                       EquipmentType::PANT,        EquipmentType::RING};
    static constexpr EquipmentType cosmeticTypes[] = {EquipmentType::COSMETIC_HELMET, EquipmentType::COSMETIC_WEAPON,
                                                      EquipmentType::COSMETIC_CHEST_ARMOR,
                                                      EquipmentType::COSMETIC_WING};

    void Show(const Hero& hero, bool updateModel);
    void UpdateData(const Hero& hero);
    void ChangeTab(InventoryType tab);
    void ShowModelPreview();

    // For the mediator
    void OnShowCharacterDetail();
    void OnHideCharacterDetail();
    void OnEnableVisual(EquipmentType type);
    void OnDisableVisual(EquipmentType type);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void AddSlots();
    void AddCosmeticSlots();
    void AddPetSlot();
    void AddAncientSlots();
    void OnModelLoaded(Ref<GameObject> loaded);
    void OnClickSlot(Ref<EquipmentCollectData> item, EquipmentType type);
    void OnClickCosmeticSlot(Ref<EquipmentCollectData> item, EquipmentType type);
    void OnClickBtnEnableVisual(EquipmentType type);
    void ShowDetail();
    Ref<EquipmentSlotView> SlotOf(EquipmentType type) const;

    // The order is a rule: the equipment views must be added before the cosmetic ones. With one
    // view for each type listed above, equipment takes 0 to 5 and cosmetics 6 to 9.
    std::vector<Ref<EquipmentSlotView>> slotViews;  // of equipment, then of cosmetics
    std::vector<Ref<AncientSlotView>> ancientSlotViews;
    Ref<PetSlotView> petSlotView;
    Hero mainCharacterData;
    // Handed over through OnModelLoaded, so it may be none until a load has ended.
    Ref<GameObject> model;
    bool isCovered = false;  // by the list of all stats
};

class CharacterStatDetailRowView : public Component {
    RECORD(CharacterStatDetailRowView, Component)
    FIELD(Ref<Widget>, widget);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_value);

    void Init(StatType type, int width, bool hasColor);
    void UpdateValue(double value, const std::string& ext);
    void UpdateValueWithBonus(double value, double bonusValue, const std::string& ext);

private:
    // Only a defined starting value; the real type comes with Init.
    StatType statType = StatType::BONUS_ATK;
    std::string bbcode;
};

// All his stats in four groups. It lies over the hero.
class CharacterStatDetail : public View {
    RECORD(CharacterStatDetail, View)
    FIELD(Ref<Table>, table_offense);
    FIELD(Ref<Table>, table_defense);
    FIELD(Ref<Table>, table_tactic);
    FIELD(Ref<Table>, table_survivability);
    FIELD(Ref<GameObject>, btn_detail);    // closes it
    FIELD(Ref<GameObject>, soulLinkDesc);  // may be none
    FIELD(int, rowWidth) = 240;
    FIELD(Ref<Table>, groups);  // may be none; where there is room, they stand in pairs

    void Show();
    void Refresh();                                                         // only while it is shown
    // The default is a temporary that lives only as long as the call, so a hero that is to be kept
    // must be copied into a Ref, not held by reference.
    void UpdateData(const Ref<player_data::MainCharacterData>& hero = {});  // none: the current one
    void ShowStat(StatType type, double value, bool isHighest);
    // Switches the object off and leaves subStats and its rows as they are.
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void AddStat(const Ref<Table>& table, StatType type, int width, bool hasColor);
    void HideDetail();
    // A map has one row for a type, so the same stat can't be tracked in two of the tables at
    // once.
    std::map<StatType, Ref<CharacterStatDetailRowView>> subStats;
};

}
