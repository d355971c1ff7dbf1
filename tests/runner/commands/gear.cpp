/*
 * Makes pieces of equipment for the current hero, for the commands here and for other parts of the
 * runner. A piece is rolled by RollGear, put into the bag by GiveGear and put on by Wear, in that
 * order: Wear takes the item that GiveGear returns, not the rolled id. RollNamed reads the words
 * of a command and may fix the look between rolling and giving.
 */
#include "game/player_data/current_hero.h"
#include "tests/runner/gear.h"
#include "game/app/signals.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/save_controller.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/roster.h"

namespace runner {

using namespace items;
using player_data::CurrentHero;

Ref<EquipmentConfigId> RollGear(EquipmentType type, Rarity rarity, EquipmentTier tier) {
    auto logic = EquipmentTools::GenerateEquipmentLogic(CurrentHero()->groupId);
    // Each list holds a single choice, so type, rarity and tier are settled; the generator made
    // for the hero's class picks the rest.
    return logic->Generate({{type}}, {{rarity}}, {{tier}},
                           EquipmentTools::IsCosmeticEquipment(type) ? "cosmetic" : "equipment");
}

Ref<EquipmentCollectData> GiveGear(const Ref<EquipmentConfigId>& rolled) {
    player_data::SaveSoon();
    return CurrentHero()->inventoryData->AddNewEquipment(rolled);
}

void Wear(const Ref<EquipmentCollectData>& item) {
    // Ancient pieces name their slot, the first; other types go with DEFAULT.
    const SlotType slot =
        item->configId->EquipmentType == EquipmentType::ANCIENT ? SlotType::SLOT_1 : SlotType::DEFAULT;
    app::SignalManager::Get<EquipEquipmentSignal>()->Dispatch(
        Make<CharacterEquipEquipmentLogic>(item, CurrentHero(), slot));
}

namespace {

Ref<EquipmentConfigId> RollNamed(const Words& words, int look) {
    // The tier is 1 unless given.
    auto rolled = RollGear(ToEnum<EquipmentType>(words[0]), ToEnum<Rarity>(words[1]), EquipmentTier(words.Whole(2, 1)));
    // A look of 0 keeps what was rolled.
    if (look == 0) return rolled;
    rolled->SetVisualId(look);
    // An ancient piece gets the skill with the same number as its look.
    if (rolled->EquipmentType == EquipmentType::ANCIENT) rolled->SetAncientSkillId(look);
    return rolled;
}

const ScriptCommand gear("gear TYPE RARITY [TIER] [COUNT] [LOOK]", "rolls equipment into the bag: gear WEAPON RARE 2",
                         [](const Words& words) {
                             // The look is the fifth word here but the fourth in gear_on, which
                             // has no count.
                             for (int left = words.Whole(3, 1); left > 0; --left)
                                 GiveGear(RollNamed(words, words.Whole(4, 0)));
                         });

const ScriptCommand gearOn("gear_on TYPE RARITY [TIER] [LOOK]", "rolls a piece and puts it on the hero",
                           [](const Words& words) { Wear(GiveGear(RollNamed(words, words.Whole(3, 0)))); });

const ScriptCommand weaponWith("weapon_with PASSIVE", "such a weapon, and puts it on the hero",
                               [](const Words& words) { GiveWeaponWithPassive(*CurrentHero(), words[0]); });

const ScriptCommand gearCount("gear_count COUNT", "the hero owns so many pieces, worn or not", [](const Words& words) {
    const int owned = CurrentHero()->inventoryData->TotalEquipmentCount();
    if (owned != words.Whole(0)) Fail(fmt::format("he owns {} pieces", owned));
});

}
}
