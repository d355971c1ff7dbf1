// Runes, and one piece of equipment to socket, reforge and awaken.
#include "game/app/signals.h"
#include "game/bag/awakening/awakening.h"
#include "game/bag/runes/rune_signals.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/ui_services/utils.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

using namespace items;
using app::SignalManager;
using player_data::CurrentHero;

const std::string mark = "Playtest";  // as its crafter, by which it is found after a restart

Ref<InventoryData> Bag() { return CurrentHero()->inventoryData; }

// The first piece in the bag that bears the mark. Without one the command fails here, so the
// callers use the result without a check for null.
Ref<EquipmentCollectData> Piece() {
    for (auto& item : Bag()->GetAllEquipmentCollectDatas())
        if (item->ownerName == mark) return item;
    Fail("no piece has been made");
}

// Each list has a single candidate, so type, rarity and the tier TWO are settled by the call, and
// only the rest is left to the roll.
Ref<EquipmentConfigId> Roll(const Words& words) {
    auto generator = EquipmentTools::GenerateEquipmentLogic(CurrentHero()->groupId);
    return generator->Generate({{ToEnum<EquipmentType>(words[0]), 100}}, {{ToEnum<Rarity>(words[1]), 100}},
                               {{EquipmentTier::TWO, 100}}, "");
}

// Serves to read TYPE and RARITY from the first two words; the commands below use these two fields
// to reach the hero's own runes.
Ref<Rune> Stack(const Words& words) {
    return Make<Rune>(0, 1, ToEnum<RuneType>(words[0]), ToEnum<RuneRarity>(words[1]));
}

int Measure(const std::string& what) {
    if (what == "sockets") return int(Piece()->runeSlots.size());
    if (what == "runes") return int(Piece()->FindNotEmptyRuneSlots().size());
    if (what == "reforges") return Piece()->reforgeCount;
    if (what == "awakening") return EquipmentTools::GetAwakenLv(*Piece());
    // The piece itself is taken off: with four in the inventory, 3 are others.
    if (what == "others") return EquipmentTools::GetNumOfEquipmentInInventory() - 1;
    Fail("a piece has no such number");
}

// Filled by piece_note and read by piece_roll and piece_paid, so the note must come first; until
// then it holds 0 souls and an empty text.
struct {
    int soul = 0;
    std::string piece;
} noted;

const ScriptCommand emptyBag("runes_begin", "takes away all runes and all gear that isn't worn", [](const Words&) {
    for (auto& item : Bag()->GetAllEquipmentCollectDatas())
        if (!EquipmentTools::IsEquippedEquipment(*CurrentHero(), item->collectID)) Bag()->RemoveEquipment(item);
    // Runs after the removal, as it drops the locks whose piece can no longer be found in the bag.
    std::erase_if(CurrentHero()->equipmentLockData->listCollectId,
                  [](int id) { return !Bag()->GetEquipmentCollectData(id); });
    Bag()->runes.clear();
});

const ScriptCommand add("runes_add TYPE RARITY COUNT", "puts them into the storage", [](const Words& words) {
    Bag()->AddRune(Stack(words)->type, Stack(words)->rarity, words.Whole(2));
});

const ScriptCommand held("runes_held TYPE RARITY COUNT", "the hero has so many", [](const Words& words) {
    int count = Bag()->GetRuneCount(Stack(words)->type, Stack(words)->rarity);
    if (count != words.Whole(2)) Fail("he has " + std::to_string(count));
});

const ScriptCommand show("runes_show TYPE RARITY [disassemble]", "opens the screen of runes, or that popup",
                         [](const Words& words) {
                             auto stack = Bag()->FindRune(Stack(words)->type, Stack(words)->rarity);
                             if (words.Has(2)) SignalManager::Get<ShowDisassembleRunePopupSignal>()->Dispatch(stack);
                             else SignalManager::Get<ShowRuneManagerPopupSignal>()->Dispatch(stack);
                             Frame();
                         });

const ScriptCommand make("piece_make TYPE RARITY SOCKETS [ENHANCE]", "rolls the piece", [](const Words& words) {
    // Takes the mark off whatever piece had it, so that Piece() can find just the one made below.
    for (auto& item : Bag()->GetAllEquipmentCollectDatas()) item->ownerName.reset();
    // Set right before the roll, so that it starts from the same point of the random sequence
    // whatever ran before.
    ui_services::Utils::InitRandomSeed(1);
    auto rolled = Roll(words);
    // Set on the rolled id before the bag makes a piece from it, so that SOCKETS replaces the
    // number that was rolled.
    rolled->runeSlotCount = words.Whole(2);
    auto piece = Bag()->AddNewEquipment(rolled);
    piece->ownerName = mark;
    piece->SetEnhanceLevel(words.Whole(3, 0));
});

// The seed isn't set here, so these go on in the random sequence instead of beginning it again for
// each.
const ScriptCommand others("piece_others TYPE RARITY COUNT", "rolls more gear", [](const Words& words) {
    for (int i = 0; i < words.Whole(2); ++i) Bag()->AddNewEquipment(Roll(words));
});

const ScriptCommand open("piece_show SCREEN", "opens its sockets or its awakening", [](const Words& words) {
    if (words[0] == "sockets") SignalManager::Get<ShowChangeRunePopupSignal>()->Dispatch(Piece());
    else SignalManager::Get<ShowAwakenEquipmentPopupSignal>()->Dispatch(Piece());
    Frame();
});

const ScriptCommand has("piece_has WHAT COUNT", "sockets, runes, reforges, awakening, or others in the bag",
                        [](const Words& words) {
                            int count = Measure(words[0]);
                            if (count != words.Whole(1)) Fail("it has " + std::to_string(count));
                        });

// The id is kept as JSON text, a copy that a later change to the piece can't reach.
const ScriptCommand note("piece_note", "remembers how it was rolled, and the hero's souls", [](const Words&) {
    noted = {CurrentHero()->GetSoul(), json::From(Piece()->configId)};
});

// Two truths are compared, and any HOW but "same" asks for a change: an unchanged piece with
// "changed" gives true against false and fails.
const ScriptCommand roll("piece_roll HOW", "it is the same as noted, or changed", [](const Words& words) {
    if ((json::From(Piece()->configId) == noted.piece) != (words[0] == "same")) Fail("it is not " + words[0]);
});

const ScriptCommand paid("piece_paid [SOULS]", "so many were spent since the note, or some", [](const Words& words) {
    int spent = noted.soul - CurrentHero()->GetSoul();
    // With 500 souls noted and 380 left, 120 were spent: both "piece_paid 120" and "piece_paid"
    // alone pass. Without a number, 0 or a gain fails.
    if (words.Has(0) ? spent != words.Whole(0) : spent <= 0) Fail("he has spent " + std::to_string(spent));
});

}
}
