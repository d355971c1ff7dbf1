#pragma once
#include "engine/core/random.h"
#include "game/devtools/hero_editor/item_slot.h"
#include "game/devtools/scene_pieces.h"

namespace devtools {

// Rolls items for one slot until one of them pleases.
class PvPTestCreateEquipment : public Component {
    RECORD(PvPTestCreateEquipment, Component)
    FIELD(Ref<devtools::PopupList>, PopupList);  // of rarities
    FIELD(Ref<Label>, lb_equipmnentType);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_create);
    FIELD(Ref<GameObject>, btn_ok);
    FIELD(Ref<devtools::PvpTestEquipmentView>, PvpTestEquipmentView);
    using Hero = Ref<player_data::MainCharacterData>;

    void Show(SlotSelect slot, const Hero& hero, Callback<Ref<items::IItem>> accept);

protected:
    void OnCreate() override;

private:
    void Create();
    void Accept();
    Ref<items::IItem> CreateEquipment(items::Rarity rarity);
    Ref<items::IItem> CreatePet(items::Rarity rarity);
    std::string ChoosePetCategory(items::Rarity rarity);

    Hero mainCharacterData;
    SlotSelect equipmentType = SlotSelect::UNDEFINED;
    std::vector<std::string> petHasGenerate;  // the categories rolled since it opened
    Callback<Ref<items::IItem>> callBack;
    Ref<items::IItem> equipmentConfigId;  // what was rolled last
    Random random;                        // battles never notice it
};

}
