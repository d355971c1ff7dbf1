/*
 * Keeps the books of one hero and prints them page by page. OpenLedger ties the accounts to the
 * hero's soul and crystal events and the sale signal, and from then on the changes gather by
 * source. PrintLedger writes them out beside what he owns, wears and is worth in battle, and
 * empties the books, so a page covers the time since the one before. The state lives in statics of
 * this process.
 */
#include "tests/soak/road/ledger.h"
#include "game/app/signals.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/arena_data.h"
#include "game/records/items/inventory.h"
#include <fmt/format.h>
#include <map>

namespace soak {
namespace {

using namespace engine;
using player_data::CurrentHero;
using player_data::UserDataUtils;

struct Account : Object {
    // A source not yet on the page starts at zero. Spending comes out negative, since the old
    // amount is taken from the new.
    void Note(int before, int after, std::string source) { changes[source] += after - before; }

    // What one source both gives and takes counts as one change.
    void Print(const char* name, int owned) {
        // With sale +300, enhancing -120 and a vendor that gave 50 and took 80, earned is 300 and
        // spent -150, as the vendor comes to -30.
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
    // The static reference keeps the account alive until the process ends; the hero's event is
    // given a plain pointer to it.
    static auto account = Make<Account>();
    return *account;
}
Account& Crystals() {
    static auto account = Make<Account>();
    return *account;
}

// The hero wears none, but players do.
std::string ancientsSold;

void NoteAncients(const std::vector<Ref<items::IItem>>& sold) {
    // A sale may hold other items as well. Those that aren't equipment come out of the cast as
    // null and are skipped.
    for (auto& item : sold)
        if (auto piece = Cast<items::EquipmentCollectData>(item);
            piece && piece->configId->EquipmentType == items::EquipmentType::ANCIENT)
            ancientsSold += fmt::format("  {} {}", ToText(piece->Rarity()), int(piece->Tier()));
}

std::string RunesByRarity() {
    // Stacks of different types but one rarity are added up: 3 and 2 are printed as 5. The map
    // puts the rarities in the order of their enum.
    std::map<items::RuneRarity, int> counts;
    for (auto& rune : CurrentHero()->inventoryData->GetAllRunes()) counts[rune->rarity] += rune->count();
    std::string text;
    for (auto [rarity, count] : counts) text += fmt::format(" {} {}", count, ToText(rarity));
    return text;
}

// "new" stands before each piece that he didn't wear on the page before.
std::string WornGear() {
    // Replaced at every call, so a second call for the same page would find nothing new.
    static std::vector<Ref<items::IItem>> wornBefore;
    const auto worn = items::EquipmentTools::GetWornEquipments(*CurrentHero());
    std::string text;
    for (auto& piece : worn)
        text += fmt::format("  {}{} {} {} +{}", std::ranges::count(wornBefore, piece) ? "" : "new ",
                            ToText(piece->configId->EquipmentType), ToText(piece->Rarity()), int(piece->Tier()),
                            piece->enhanceLevel());
    wornBefore = {worn.begin(), worn.end()};
    return text;
}

// Of two heroes in equal gear, one may be far stronger.
std::string Strength() {
    const int level = UserDataUtils::GetCharacterLevel(*CurrentHero());
    const auto stats = UserDataUtils::GenerateHeroDataWithEquipment(*CurrentHero(), level)->GetTotalStats();
    std::string text = fmt::format(
        "attack {:.0f}, health {:.0f}, defence {:.0f}, damage reduction {:.0f} %, life steal {:.1f} %, masteries",
        stats->FinalAttack(), stats->FinalHp(), stats->FinalDef(), 100 * stats->FinalDamageReduction(),
        100 * stats->FinalLifeSteal());
    for (auto& mastery : lobby::MasteryUtils::GetMasteryInfos())
        text += fmt::format(" {}", lobby::MasteryUtils::GetMasteryLevel(*mastery, *CurrentHero()));
    return text;
}

}

void OpenLedger() {
    CurrentHero()->OnSoulChanged.Add(&Souls(), &Account::Note);
    CurrentHero()->OnCrystalChanged.Add(&Crystals(), &Account::Note);
    app::SignalManager::Get<items::SellAllEquipmentSignal>()->Add(&NoteAncients);
    // Called for its side effect alone: it notes what he wears at the start. Without it the first
    // page would call every piece new.
    WornGear();
}

void PrintLedger(const std::string& place) {
    fmt::print("{}:\n", place);
    Souls().Print("soul", CurrentHero()->GetSoul());
    Crystals().Print("crystals", CurrentHero()->GetCrystal());
    fmt::print("    stamina {:.0f}, arena keys {}, runes{}\n", CurrentHero()->stamina.CurrentKeyNow(),
               CurrentHero()->duelArenaData->EntryRemaining(), RunesByRarity());
    // The exchange prints the list and leaves it empty for the next page.
    fmt::print("    sold ancients{}\n", std::exchange(ancientsSold, ""));
    fmt::print("    wears{}\n", WornGear());
    fmt::print("    {}\n", Strength());
    // Pushes the page out at once, so it isn't lost in the buffer if the process dies later.
    std::fflush(stdout);
}

}
