/*
 * Item actions for gear, purse and bag: finding, earning, enhancing, wearing, locking, selling and
 * expanding. Those that change what is owned announce it to the deed before their signal goes out.
 * Those that only move a piece or its lock ask the hero's records afterwards. When no piece suits,
 * no signal is sent.
 */
#include "game/config/items/equipment_config.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/player_data/resource_commands.h"
#include "tests/runner/game.h"
#include "tests/soak/items.h"

namespace soak {
namespace {

using namespace items;
using namespace player_data;
using runner::Fail;
namespace Tools = EquipmentTools;

Ref<IItemLogic> Logic() { return GetIItemLogic(EnhanceItemType::EQUIPMENT); }

// ---- What dungeons would bring. The purse stays small enough for refusals to happen.

const ItemAction findGear("find gear", 25, [](ItemDeed& deed) {
    constexpr int anyGear = 100, cosmeticSets = 20010;
    // Lower than the limit of 66 in findAncient, so ancients can still be found when this action
    // has stopped.
    if (Tools::GetNumOfEquipmentInInventory() >= 60) return;
    deed.Expect("equipment", 1);
    // The draw is added to the first row of the chosen group: a draw of 3 gives row 103 or row
    // 20013.
    const int row = deed.random.Hit(0.9f) ? anyGear + deed.random.Range(0, 6) : cosmeticSets + deed.random.Range(0, 4);
    deed.Grant(ItemType::RandomEquipment, row);
});

const ItemAction earn("earn", 3, [](ItemDeed& deed) {
    const bool soul = deed.random.Hit(0.9f);
    // Caps the souls only. Crystals have no limit here, but come seldom and in small amounts.
    if (soul && deed.hero->GetSoul() > 50'000) return;
    const int amount = deed.random.Range(1, soul ? 20'000 : 40);
    deed.Expect(soul ? "soul" : "crystal", amount);
    deed.Grant(soul ? ItemType::Soul : ItemType::Crystal, amount);
});

// ---- The bag

const ItemAction enhance("enhance", 25, [](ItemDeed& deed) {
    // Ancients are left out, as they are enhanced with other ancients by an action of their own.
    auto item = deed.AnyEquipment([](auto& piece) { return !IsAncient(piece); });
    if (!item) return;
    deed.Enhance(item, EnhanceItemType::EQUIPMENT);
});

const ItemAction wear("wear", 8, [](ItemDeed& deed) {
    auto item =
        deed.AnyEquipment([&](auto& piece) { return !IsAncient(piece) && !Logic()->IsEquipped(*deed.hero, piece); });
    if (!item) return;
    deed.Dispatch<EquipEquipmentSignal>(Make<CharacterEquipEquipmentLogic>(item, deed.hero));
    // The slot is looked up by the type of the piece, and must hold this very item.
    if (Tools::GetEquipmentEquippedInSlot(*deed.hero, item->configId->EquipmentType) != item)
        Fail("he doesn't wear it");
});

const ItemAction takeOff("take off", 4, [](ItemDeed& deed) {
    auto item = deed.AnyOf(Tools::GetWornEquipments(*deed.hero));
    if (!item) return;
    deed.Dispatch<UnEquipEquipmentSignal>(Make<CharacterUnEquipEquipmentLogic>(item, deed.hero));
    if (Logic()->IsEquipped(*deed.hero, item)) Fail("he still wears it");
});

const ItemAction autoEquip("auto-equip", 1, [](ItemDeed& deed) {
    // Without a proposal there is nothing to put on, and nothing to compare later.
    auto proposal = ProposeBestGear();
    if (!proposal) return;
    deed.Dispatch<AutoEquipEquipmentSignal>(proposal);
    // Made only to measure: with empty lists it proposes nothing, and its values before the change
    // are those the hero has now. They are held against the values the proposal gave for after the
    // change.
    auto now =
        Make<AutoEquipEquipmentToCharacterParameter>(Equipments(), Equipments(), nullptr)->EntityAbilitiesBefore();
    if (std::abs(now->FinalAttack() - proposal->EntityAbilitiesAfter()->FinalAttack()) > 0.01)
        Fail("his attack is not the one promised");
});

const ItemAction lock("lock or unlock", 6, [](ItemDeed& deed) {
    const bool locks = deed.random.Hit(0.45f);
    // The direction is drawn first, then a piece in the opposite state: to lock, an unlocked one
    // is sought. The check below can therefore tell whether the signal did anything.
    auto item = deed.AnyEquipment([&](auto& piece) { return Logic()->IsLocked(*deed.hero, piece) != locks; });
    if (!item) return;
    if (locks) deed.Dispatch<LockEquipmentSignal>(item);
    else deed.Dispatch<UnlockEquipmentSignal>(item);
    if (Logic()->IsLocked(*deed.hero, item) != locks) Fail("the lock hasn't moved");
});

const ItemAction switchLook("switch a look", 1, [](ItemDeed& deed) {
    // Relies on the cosmetic types standing in a row in the enum, from COSMETIC_WEAPON to
    // COSMETIC_WING.
    const auto type =
        EquipmentType(deed.random.Range(int(EquipmentType::COSMETIC_WEAPON), int(EquipmentType::COSMETIC_WING) + 1));
    if (deed.random.Hit(0.5f)) deed.Dispatch<EnableEquipmentVisualSignal>(type);
    else deed.Dispatch<DisableEquipmentVisualSignal>(type);
});

// Must be called before the sale, while the item is still there to be priced. sellAll calls it
// once for each piece, so the deed has to add the amounts for soul together.
void ExpectSale(ItemDeed& deed, const Ref<EquipmentCollectData>& item) {
    deed.Expect("soul", Logic()->GetSellPrice(item));
    deed.ExpectGone(*item);
}

const ItemAction sellOne("sell one", 6, [](ItemDeed& deed) {
    auto item = deed.AnySpareEquipment();
    if (!item) return;
    ExpectSale(deed, item);
    deed.Dispatch<SellOneEquipmentSignal>(item);
});

const ItemAction sellAll("sell all", 2, [](ItemDeed& deed) {
    // All types of gear, but a single rarity drawn anew each time.
    auto rule = GetAllEquipmentCanSellRule(EnumMembers<EquipmentCombinedType>(), {deed.AnyOf(EnumMembers<Rarity>())});
    std::vector<Ref<IItem>> list;
    // The list is complete before the signal goes out, since the sale changes the bag being walked
    // through.
    for (auto& entry : deed.hero->inventoryData->EquipmentList(rule)) {
        ExpectSale(deed, Cast<EquipmentCollectData>(entry));
        list.push_back(Cast<IItem>(entry));
    }
    if (!list.empty()) deed.Dispatch<SellAllEquipmentSignal>(list);
});

const ItemAction expand("expand the bag", 1, [](ItemDeed& deed) {
    const int wanted = deed.random.Range(1, 4);
    // Cut to what is left: at level 9 of 10, a wish for 3 gives min(3, 1) = 1 level, and the price
    // of one.
    const int levels = std::min(wanted, Tools::GetMaxInventoryExpandLevel() - deed.hero->inventoryData->expandLevel);
    const int price = levels * config::GetConfig<config::InventoryExpandConfig>()->constant.crystalPerLevel;
    if (deed.ExpectToPay("crystal", price)) deed.Expect("bag levels", levels);
    // Sends the uncut wish, so the receiver has to apply the limit itself. It is sent even when
    // the crystals don't suffice, and then nothing may change.
    deed.Dispatch<ExpandInventorySignal>(wanted);
});

}
}
