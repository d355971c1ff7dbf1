#pragma once
#include "engine/core/random.h"
#include "game/app/signals.h"
#include "game/records/character_data.h"
#include "game/records/item_info.h"
#include "game/records/items/inventory.h"
#include <map>

// `soak items`: one account does what its screens would offer, at random, and every deed must add up.
namespace soak {
using namespace engine;

// Amounts by name: "soul", "crystal", "equipment", "pets", "bag levels", and the names of stacks given below.
using Ledger = std::map<std::string, std::int64_t>;
std::string StackName(items::RuneType type, items::RuneRarity rarity);  // "rune OFFENSE RARE"; not those in sockets
std::string StackName(items::Rarity powder);                            // "powder RARE"
Ledger LedgerOf(const player_data::MainCharacterData& hero);
bool IsAncient(const Ref<items::EquipmentCollectData>& item);

// One deed. The action says what it will change before it acts; all else must stay as it is.
class ItemDeed {
public:
    ItemDeed(Ref<player_data::MainCharacterData> hero, Random& random) : hero(std::move(hero)), random(random) {}

    // One at random, or none.
    using ItemTest = FunctionRef<bool(const Ref<items::EquipmentCollectData>&)>;
    Ref<items::EquipmentCollectData> AnyEquipment(ItemTest fits);
    Ref<items::EquipmentCollectData> AnyEquipment();
    Ref<items::EquipmentCollectData> AnySpareEquipment();  // neither worn nor locked
    template <class T>
    T AnyOf(const std::vector<T>& list) {
        return list.empty() ? T() : list[random.Range(0, int(list.size()))];
    }

    void Expect(const std::string& name, std::int64_t change) { expected[name] += change; }
    void ExpectGone(items::EquipmentCollectData& item);    // its runes must be back in their stacks
    bool ExpectToPay(const std::string& name, int price);  // false: he has less, so the deed must be refused
    // For what is rolled: all amounts whose names begin so must together change by `least` to `most`.
    void ExpectBetween(std::string prefix, std::int64_t least, std::int64_t most);

    void Grant(player_data::ItemType type, int value);  // as a dungeon would
    void Enhance(const Ref<items::IItem>& item, items::EnhanceItemType kind);

    template <class S, class... A>
    void Dispatch(const A&... values) {
        acted = true;
        app::SignalManager::Get<S>()->Dispatch(values...);
    }
    void Check(Ledger change) const;

    const Ref<player_data::MainCharacterData> hero;
    Random& random;
    bool acted = false;  // else the screens offered nothing of the kind, and it doesn't count

private:
    struct Rolled {
        std::string prefix;
        std::int64_t least, most;
    };
    Ledger expected;
    std::vector<Rolled> rolled;
};

// A feature's actions stand in a file of their own below tests/soak/item_actions/:
//     const ItemAction sell("sell one", 10, [](ItemDeed& deed) { … });
// The weight says how often, against the 10 of an everyday action. Each must get its turn in a run.
struct ItemAction {
    using Act = void (*)(ItemDeed&);
    ItemAction(const std::string& name, int weight, Act act);
    int weight;
    Act act;
};

}
