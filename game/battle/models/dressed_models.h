#pragma once
#include "game/battle/models/model_loading.h"
#include "game/records/items/equipment.h"

namespace player_data {
class MainCharacterData;
}

// Heroes beside the interface, in what they wear.
namespace battle {

// The look of a whole hero. A cosmetic wins over the item beneath it.
struct DisplayCharacterInfo {
    items::CharacterVisualInfo weapon, cosmeticWeapon;
    items::CharacterVisualInfo helmet, cosmeticHelmet;
    items::CharacterVisualInfo chestArmor, cosmeticChestArmor;
    std::optional<items::CharacterVisualInfo> cosmeticWing;

    static DisplayCharacterInfo Of(const player_data::MainCharacterData& hero);  // without what he has switched off
    void UpdateInfo(items::EquipmentType type, const items::CharacterVisualInfo& look);  // if such a piece is seen
};

// Loads a dressed hero for a screen. The model is hidden for the rest of the frame in which it arrives, so that its
// effects begin together.
void LoadModelReview(const player_data::MainCharacterData& hero, Callback<Ref<GameObject>> callBack,
                     const Ref<LoadModelLogic>& logic);
void LoadModelReview(int groupId, int subId, const DisplayCharacterInfo& info, const Ref<LoadModelLogic>& logic,
                     Callback<Ref<GameObject>> callBack);
Routine DelayReenableObject(Ref<GameObject> object);

// Fetches the template of a cosmetic weapon for a battle. It always answers, and once.
class CosmeticWeaponPrefabLoadingOperation {
public:
    using Completion = Callback<bool, Ref<GameObject>, std::string>;  // whether it came, the template, the error
    static void Act(const Completion& onLoadCompleted, int groupId, int subId,
                    const std::optional<items::CharacterVisualInfo>& cosmeticWeapon);
};

}
