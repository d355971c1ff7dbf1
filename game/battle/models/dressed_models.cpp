/*
 * Reads from the player's data what a hero wears, dresses models with it for screens, and fetches
 * cosmetic weapon templates for battle. Both forms of LoadModelReview load the model first, put
 * the pieces on with Dress once it arrives, hand it to the caller and start DelayReenableObject on
 * it. CosmeticWeaponPrefabLoadingOperation stands apart and turns each outcome, exceptions in the
 * path lookup included, into one answer.
 */
#include "game/battle/models/dressed_models.h"
#include "game/app/coroutiner.h"
#include "game/battle/models/dressing.h"
#include "game/config/items/equipment_visuals.h"
#include "game/player_data/gear/worn_equipment.h"

namespace battle {

using config::EquipmentVisualConfig;
using items::EquipmentType;

DisplayCharacterInfo DisplayCharacterInfo::Of(const player_data::MainCharacterData& hero) {
    auto look = [&](EquipmentType type) { return items::EquipmentTools::GetEquipmentVisualInfo(hero, type, true); };
    using enum EquipmentType;
    DisplayCharacterInfo info{look(WEAPON),      look(COSMETIC_WEAPON),      look(HELMET), look(COSMETIC_HELMET),
                              look(CHEST_ARMOR), look(COSMETIC_CHEST_ARMOR), std::nullopt};
    // Left empty unless a wing is available, since ReplaceWing tries to add one for any value it
    // is given.
    if (const auto wing = look(COSMETIC_WING); wing.available) info.cosmeticWing = wing;
    return info;
}

void DisplayCharacterInfo::UpdateInfo(EquipmentType type, const items::CharacterVisualInfo& look) {
    using enum EquipmentType;
    if (type == WEAPON) weapon = look;
    if (type == COSMETIC_WEAPON) cosmeticWeapon = look;
    if (type == HELMET) helmet = look;
    if (type == COSMETIC_HELMET) cosmeticHelmet = look;
    if (type == CHEST_ARMOR) chestArmor = look;
    if (type == COSMETIC_CHEST_ARMOR) cosmeticChestArmor = look;
    if (type == COSMETIC_WING) cosmeticWing = look;
}

static void Dress(const Wearer& wearer, const DisplayCharacterInfo& info) {
    auto& visuals = *config::GetConfig<EquipmentVisualConfig>();
    ReplaceCharacterChestArmor(wearer, info.chestArmor, info.cosmeticChestArmor, visuals);
    ReplaceCharacterHelmet(wearer, info.helmet, info.cosmeticHelmet, visuals);
    ReplaceCharacterWeapon(wearer, info.weapon, info.cosmeticWeapon, visuals);
    ReplaceWing(wearer, info.cosmeticWing, visuals);
}

void LoadModelReview(const player_data::MainCharacterData& hero, Callback<Ref<GameObject>> callBack,
                     const Ref<LoadModelLogic>& logic) {
    const int groupId = hero.groupId, subId = hero.subId;
    // The look and the ids are copied before loading starts, so the callback doesn't depend on
    // `hero` still being there or unchanged when the model arrives.
    LoadModelReview(groupId, subId, logic, [=, info = DisplayCharacterInfo::Of(hero)](Ref<GameObject> model) {
        // The `true` is showOff: the pieces bring their fxShowOff effects as well.
        Dress({groupId, subId, model, true}, info);
        callBack(model);
        app::VORNCoroutiner::StartCoroutine(DelayReenableObject(model));
    });
}

void LoadModelReview(int groupId, int subId, const DisplayCharacterInfo& info, const Ref<LoadModelLogic>& logic,
                     Callback<Ref<GameObject>> callBack) {
    LoadModelReview(groupId, subId, logic, [=](Ref<GameObject> model) {
        Dress({groupId, subId, model, true}, info);
        // Started before the caller gets the model, while the other overload calls back first.
        app::VORNCoroutiner::StartCoroutine(DelayReenableObject(model));
        callBack(model);
    });
}

// The object is taken by value because the coroutine outlives the call. It is asked for again
// after the wait, as it may have been destroyed by then. It ends active in any case, so hiding the
// model within that frame doesn't last.
Routine DelayReenableObject(Ref<GameObject> object) {
    if (!object) co_return;
    object->SetActive(false);
    co_yield EndOfFrame{};
    if (object) object->SetActive(true);
}

void CosmeticWeaponPrefabLoadingOperation::Act(const Completion& onLoadCompleted, int groupId, int subId,
                                               const std::optional<items::CharacterVisualInfo>& cosmeticWeapon) {
    // Nothing to load is answered with false and an empty error, which tells it from a failed
    // load.
    if (!cosmeticWeapon || !cosmeticWeapon->available) return onLoadCompleted(false, {}, "");
    std::string path;
    // Only the path lookup is inside the try. Were the loading in there too, an exception from the
    // caller's own callback could lead to a second answer.
    try {
        path = config::GetConfig<EquipmentVisualConfig>()
                   ->FindEquipmentVisualInfo(EquipmentType::COSMETIC_WEAPON, cosmeticWeapon->visualId)
                   ->GetVisualPath(groupId, subId, cosmeticWeapon->Rarity);
    } catch (const std::exception& error) {
        return onLoadCompleted(false, {}, ErrorText(error));
    }
    Log("{} {} {}", cosmeticWeapon->visualId, ToText(cosmeticWeapon->Rarity), path);
    Assets::LoadInBackground<GameObject>(
        path, [=](const Ref<GameObject>& source) { onLoadCompleted(true, source, ""); },
        [=](const std::string& error) {
            onLoadCompleted(false, {},
                            fmt::format("Cannot load cosmetic weapon prefab for path '{}', error '{}'", path, error));
        });
}

}
