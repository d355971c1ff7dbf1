#include "tests/soak/road/ledger.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/arena_data.h"
#include "game/records/items/inventory.h"
#include <fmt/format.h>
#include <map>

namespace soak {
namespace {

using namespace engine;

Ref<player_data::MainCharacterData> Hero() { return player_data::UserDataUtils::GetMainCharacterData(); }

struct Account : Object {
    void Note(int before, int after, std::string source) { changes[source] += after - before; }

    // What one source both gives and takes counts as one change.
    void Print(const char* name, int owned) {
        std::int64_t earned = 0, spent = 0;
        std::string sources;
        for (auto& [source, change] : changes) {
            (change > 0 ? earned : spent) += change;
            sources += fmt::format("  {} {:+}", source, change);
        }
        fmt::print("    {:9} {:+} {:+}, owns {}:{}\n", name, earned, spent, owned, sources);
        changes.clear();
    }

    std::map<std::string, std::int64_t> changes;
};

Account& Souls() {
    static auto account = Make<Account>();
    return *account;
}
Account& Crystals() {
    static auto account = Make<Account>();
    return *account;
}

std::string RunesByRarity() {
    std::map<items::RuneRarity, int> counts;
    for (auto& rune : Hero()->inventoryData->GetAllRunes()) counts[rune->rarity] += rune->count();
    std::string text;
    for (auto [rarity, count] : counts) text += fmt::format(" {} {}", count, ToText(rarity));
    return text;
}

std::string WornGear() {
    std::string text;
    for (auto& piece : items::EquipmentTools::GetWornEquipments(*Hero()))
        text += fmt::format("  {} {} {} +{}", ToText(piece->configId->EquipmentType), ToText(piece->Rarity()),
                            int(piece->Tier()), piece->enhanceLevel());
    return text;
}

}

void OpenLedger() {
    Hero()->OnSoulChanged.Add(&Souls(), &Account::Note);
    Hero()->OnCrystalChanged.Add(&Crystals(), &Account::Note);
}

void PrintLedger(const std::string& place) {
    fmt::print("{}:\n", place);
    Souls().Print("soul", Hero()->GetSoul());
    Crystals().Print("crystals", Hero()->GetCrystal());
    fmt::print("    stamina {:.0f}, arena keys {}, runes{}\n", Hero()->stamina.CurrentKeyNow(),
               Hero()->duelArenaData->EntryRemaining(), RunesByRarity());
    fmt::print("    wears{}\n", WornGear());
    std::fflush(stdout);
}

}
