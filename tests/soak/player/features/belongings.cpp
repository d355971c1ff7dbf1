// What a hero owns beside his sword.
#include "game/bag/crafting/craft_rules.h"
#include "game/bag/runes/rune_lists.h"
#include "game/config/heroes/character_tables.h"
#include "game/doors/feature_unlock.h"
#include "game/items/display/inventory_view.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/items/crafting_data.h"
#include "game/records/items/inventory.h"
#include "game/records/progress_data.h"
#include "tests/runner/command.h"
#include "tests/runner/hands.h"
#include "tests/soak/player/first_time.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>

namespace soak {
namespace {

using app::FeatureName;
using player_data::CurrentHero;
using namespace items;
using namespace runner;
using lobby::FeatureUtils;

// The tab's own rule picks the runes, so the answer fits what the list under that tab would hold.
bool HasRuneFor(RuneInventoryTabType tab) {
    return FeatureUtils::IsUnlockFeature(FeatureName::Rune) &&
           !CurrentHero()->inventoryData->GetRuneList(GetRuneWithTypeRule(tab)).empty();
}

Ref<EquipmentCollectData> Worn(EquipmentType type) {
    return EquipmentTools::GetEquipmentEquippedInSlot(*CurrentHero(), type);
}

// The place of the first that he wears with an empty socket, or none: many a weapon has no socket.
std::string GearWithSocket() {
    // The order is the preference: with sockets free in both weapon and ring, the weapon is named.
    // The names are those used in the paths of the bag's screen.
    constexpr std::pair<EquipmentType, const char*> places[] = {
        {EquipmentType::WEAPON, "Weapon"}, {EquipmentType::CHEST_ARMOR, "Armor"}, {EquipmentType::HELMET, "Helmet"},
        {EquipmentType::PANT, "Pants"},    {EquipmentType::RING, "Ring"},         {EquipmentType::AMULET, "Amulet"}};
    for (auto [type, place] : places) {
        auto worn = Worn(type);
        // Worn may give null for a bare slot, so it is tested before the sockets are looked at.
        if (worn && std::ranges::any_of(worn->runeSlots, &RuneSlot::IsEmpty)) return place;
    }
    return {};
}

// The script can't name the slot itself, because it depends on what this hero wears. The command
// needs a piece with a free socket, and the condition of the rune feature sees to that before the
// script starts.
const ScriptCommand tapSocketed("tap_socketed", "that gear, in the bag", [](const Words&) {
    Tap(Touchable(fmt::format("EquipmentPopup/Hero/Gear/{}/Slot", GearWithSocket())));
});

const FirstTime storage(FeatureName::Rune, R"(
    tap Belongings/Storage
    until ChestPopup)");

// Both halves of the condition are needed by the script: a rune for the first cell of the list,
// and a free socket to put it in.
const FirstTime rune(
    "A rune in his gear", [] { return HasRuneFor(RuneInventoryTabType::RUNE) && !GearWithSocket().empty(); }, R"(
    tap Belongings/Bag
    until EquipmentPopup
    tap_socketed
    tap EquipmentComparerPopup/Left/Equipment/Buttons/Runes
    until RuneManagerPopup
    tap List/Cells/Cell0
    tap RuneInfo/Buttons/Equip)");

// The bar for features that a hero may not reach in Normal; PlayOn visits with the "top" account
// after it.
bool IsGreat() { return player_data::UserDataUtils::GetCharacterLevel(*CurrentHero()) >= 60; }

// In Normal ores are rare finds; a great hero has one of each kind.
const FirstTime reforging("New bonus stats", IsGreat, R"(
    tap Belongings/Bag
    until EquipmentPopup
    tap EquipmentPopup/Hero/Gear/Weapon/Slot
    tap EquipmentComparerPopup/Left/Equipment/Buttons/Runes
    until RuneManagerPopup
    tap Tabs/Ores
    tap Ores/Cells/Cell1
    tap Forge/Paid
    until Take
    tap Take)");

const FirstTime mastery(FeatureName::Mastery, R"(
    tap Belongings/Mastery
    until MasteryPopup
    tap All/Mastery1
    until Train/Train)");

// Having the feature unlocked isn't enough, since the script taps the first cell of the list and
// that needs a pet to be there.
const FirstTime pet(
    "A pet",
    [] { return FeatureUtils::IsUnlockFeature(FeatureName::Pet) && CurrentHero()->inventoryData->TotalPetCount() > 0; },
    R"(
    tap Belongings/Pets
    until PetListPopup
    tap PetListPopup/List/Cells/Cell0
    until PetManagerPopup
    tap PetManagerPopup/Info/Pet/Buttons/Equip)");

// The first visit brings the powder for one rare piece.
bool MayCraft() {
    // Fewer than 3000 souls rule crafting out before the materials are looked at.
    if (!FeatureUtils::IsUnlockFeature(FeatureName::Crafting) || CurrentHero()->GetSoul() < 3000) return false;
    // Until the first rewards are claimed, the visit itself brings what is needed, so the
    // materials aren't checked. Later they must suffice for one piece of recipe 103, the same that
    // the script taps.
    return !CurrentHero()->craftingData->IsClaimedInitRewards(CraftFeature::CRAFT) ||
           CraftUtils::IsEnoughMaterials(Make<CraftableItem>(*CraftUtils::GetConfig()->GetCraftRecipe(103), 1));
}

// The way is cleared rather than the popup awaited, as the first visit may put its rewards in
// front. The script leaves the game for a while between Start and Receive, so the piece is fetched
// after a return.
const FirstTime crafting("Crafting", MayCraft, R"(
    tap Belongings/Forge
    clear_way CraftingPopup
    tap CraftingPopup/Craft/Recipes/Cells/Cell0/Recipe103
    tap Craft/Beside/Info/Start
    minimise 300
    tap Craft/Beside/Info/Progress/Receive
    until CraftItemSuccessPopup)");

// Of all that can be salvaged, the list shows the weapons first.
bool HasWeaponToSalvage() {
    // Asks for weapons alone, although other gear can be salvaged too: the script takes the first
    // cell, and by the order of the list that is then a weapon.
    auto rule = GetCraftingEquipmentWithTypeRule(InventoryType::WEAPON, CurrentHero()->equipmentLockData);
    return !CurrentHero()->inventoryData->EquipmentList(rule).empty();
}

const FirstTime salvage(
    "Salvage", [] { return FeatureUtils::IsUnlockFeature(FeatureName::Crafting) && HasWeaponToSalvage(); }, R"(
    tap Belongings/Forge
    clear_way CraftingPopup
    tap CraftingPopup/Tabs/Salvage
    clear_way CraftingPopup
    tap CraftingPopup/Owned/Gear
    tap CraftingPopup/List/Cells/Cell0
    tap CraftingPopup/Salvage/Buttons/Salvage
    until RewardReceivePopup)");

// Done when the first cell shows its mark as chosen, not as soon as Try has been tapped.
const FirstTime gallery(FeatureName::Gallery, R"(
    tap Side/Gallery
    until CosmeticGalleryPopup
    tap CosmeticGalleryPopup/List/Cells/Cell0/Try
    until CosmeticGalleryPopup/List/Cells/Cell0/Chosen)");

// Without a choice of hero, onlyHero is 0 and the player has hero 1.
int OwnHero() { return onlyHero == 0 ? 1 : onlyHero; }
// Hero 2 is the other one, unless the player is hero 2 himself; then it is 3. So the two always
// differ.
int OtherHero() { return OwnHero() == 2 ? 3 : 2; }

// Whatever word isn't "own" means the other hero. The tabs are chosen at run time, since the
// numbers depend on the hero that this run plays.
const ScriptCommand tapHero("tap_hero own|other", "on the screen of heroes", [](const Words& words) {
    Tap(Touchable(fmt::format("Tabs/Hero{}", words[0] == "own" ? OwnHero() : OtherHero())));
});

// The level is asked for as well as the unlocked feature, because the script makes the new hero by
// way of ByLevel and would find that way closed below the level in the offer.
bool MayMakeOtherHero() {
    auto offer = config::GetConfig<config::CharacterSelectionConfig>()->GetCharacterSelectionElementInfo(OtherHero());
    return FeatureUtils::IsUnlockFeature(FeatureName::SwitchCharacter) &&
           player_data::UserDataUtils::GetCharacterLevel(*CurrentHero()) >= offer->levelRequire;
}

// The player tries another hero, makes him his own and comes back.
const FirstTime heroes("Another hero", MayMakeOtherHero, R"(
    tap Side/Heroes
    until CharacterSelectionPopup/Select 10
    tap_hero other
    tap Create/Try
    until JoyStick 20
    tap TopRight/Pause
    tap DungeonPausePopup/Exit
    until CharacterSelectionPopup/Create 10
    tap Create/ByLevel/Create
    tap ChangeDisplayNamePopup/Buttons/Right
    tap Select/Start
    clear_way MainScenePopup
    tap Side/Heroes
    until CharacterSelectionPopup/Select 10
    tap_hero own
    tap Select/Start)");

// Depends on node 20 being cleared instead of on a feature's name, so a change to when the link
// opens has to be made here too.
const FirstTime soulLink(
    "The soul link", [] { return CurrentHero()->worldMapData->HasCleared(20); }, R"(
    tap Belongings/Bag
    until EquipmentPopup
    tap Hero/SoulLink
    until SoulLinkPopup)");

const FirstTime shards(
    "A memory shard", [] { return !CurrentHero()->inventoryData->memoryShardCollectDatas.empty(); }, R"(
    tap Side/Memories
    until MemoryShardPopup)");

// An ancient has to be in his possession first, as AutoEquip on that tab would otherwise have
// nothing to put on.
const FirstTime ancient(
    "An ancient",
    [] {
        return std::ranges::any_of(CurrentHero()->inventoryData->GetAllEquipmentCollectDatas(), [](auto& piece) {
            return piece->configId->EquipmentType == EquipmentType::ANCIENT;
        });
    },
    R"(
    tap Belongings/Bag
    until EquipmentPopup
    tap EquipmentPopup/Tabs/Ancient
    tap EquipmentPopup/AutoEquip
    tap AutoEquipEquipmentPopup/Buttons/Ok)");

// It takes gear that a lesser hero would be the stronger for.
const FirstTime awakening(
    "Awakening", [] { return IsGreat() && Worn(EquipmentType::WEAPON)->enhanceLevel() >= 20; }, R"(
    piece_others WEAPON ULTIMATE 3
    tap Belongings/Bag
    until EquipmentPopup
    tap EquipmentPopup/Hero/Gear/Weapon/Slot
    tap EquipmentComparerPopup/Left/Equipment/Buttons/Awaken
    until AwakenEquipmentPopup
    tap AwakenEquipmentPopup/List/Cells/Cell0
    tap AwakenEquipmentPopup/List/Cells/Cell1
    tap AwakenEquipmentPopup/List/Cells/Cell2
    tap AwakenEquipmentPopup/Beside/Awaken
    until AwakenEquipmentSuccessPopup)");

}
}
