#pragma once
#include "game/bag/equipment/hero_view.h"
#include "game/bag/equipment/item_info_container.h"
#include "game/devtools/hero_editor/create_item.h"
#include "game/devtools/hero_editor/preset_skills.h"

// Builds a hero by hand: his class and level, what he wears, his pet and his skills.
//     editor->OnEditData.Add([this](const Hero& edited) { left = edited; });
//     editor->Init(left, true);
namespace devtools {

class PvpTestCharacterContainer : public Component {
    RECORD(PvpTestCharacterContainer, Component)
    FIELD(Ref<TextInput>, input_level);
    FIELD(Ref<Label>, lb_class);
    FIELD(Ref<GameObject>, next);
    FIELD(Ref<GameObject>, previous);
    FIELD(Ref<GameObject>, btn_load);  // takes the hero of a save file

    FIELD(Ref<Label>, lb_attack);
    FIELD(Ref<Label>, lb_def);
    FIELD(Ref<Label>, lb_hp);
    FIELD(Ref<Label>, lb_power);
    FIELD(Ref<GameObject>, btn_detail);
    FIELD(Ref<items::CharacterStatDetail>, CharacterStatDetail);
    FIELD(Ref<GameObject>, model_container);

    // What he wears. A view stands at each anchor.
    FIELD(Ref<GameObject>, btn_selectEquipment);
    FIELD(Ref<GameObject>, btn_selectCosmetic);
    FIELD(std::vector<Ref<GameObject>>, equipmentSlot);
    FIELD(std::vector<Ref<GameObject>>, cosmeticSlot);
    FIELD(Ref<GameObject>, petSlot);
    FIELD(Ref<devtools::PvPTestCreateEquipment>, PvPTestCreateEquipment);

    // One item, in a window that holds both panels
    FIELD(Ref<items::AbsItemInfoContainer>, EquipmentInfoContainer);
    FIELD(Ref<items::AbsItemInfoContainer>, PetInfoContainer);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_update);
    FIELD(Ref<Label>, lb_update);

    FIELD(Ref<devtools::PvpTestSkillContainer>, PvpTestSkillContainer);

    void Init(const Hero& hero, bool isSymmetryLayout);  // symmetric: slots stand on both sides of him
    void Reload(const Hero& hero);
    void UpdateData(bool generateEquipment);
    CallbackList<Hero> OnEditData;  // after every change

protected:
    void OnCreate() override;

private:
    using SlotView = Ref<PvpTestEquipmentView>;
    using Item = Ref<items::IItem>;

    void InitEquipment();
    SlotView AddSlotView(const Ref<GameObject>& anchor, SlotSelect slot);
    void ShowSlots(bool ofEquipment);
    void ChangeClass(int by);
    void GenerateNewCharacter(bool generateEquipment);
    void ShowWorn() const;
    void ShowStats(int level) const;
    void LoadModel();
    void ModelLoaded(const Ref<GameObject>& loaded);
    void OpenCreate(SlotSelect slot);
    void Wear(SlotSelect slot, const Item& item);
    void ShowInfo(const Item& item);
    void HideInfo();
    void Raise();
    void ChooseSaveFile();
    void LoadSaveFile(const std::string& path);

    Hero mainCharacterData;
    int groupId = 1;
    bool isSymmetryLayout = false;
    std::vector<SlotView> equipment, cosmetic;
    SlotView pet;
    Item currentSelect;
    Ref<GameObject> model;
};

// The hero whose JSON a test scene has kept, or at first a new one of this class.
Hero KeptHero(const std::string& json, int groupIdAtFirst = 1);

// Makes him the selected hero of the account in play, in place of its first.
void PlayWith(const Hero& hero);

}
