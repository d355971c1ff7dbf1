/*
 * Acts out random item deeds on one account and compares what each changed with what it announced,
 * then rolls drops and compares how often things came with their configured chances. Do takes a
 * Ledger before and after an action drawn by weight and hands the difference to ItemDeed::Check.
 * An action must state its expectations before it dispatches, since prices, levels and filled
 * sockets are read from the state of that moment.
 */
#include "tests/soak/items.h"
#include "engine/core/log.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/resource_commands.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/registry.h"
#include "tests/soak/soak.h"

namespace soak {

using namespace items;
using player_data::CurrentHero;
using player_data::MainCharacterData;
using runner::Fail;
using Actions = runner::Registry<const ItemAction*>;

ItemAction::ItemAction(const std::string& name, int weight, Act act) : weight(weight), act(act) {
    Actions::Add(name, this);
}

std::string StackName(RuneType type, RuneRarity rarity) { return "rune " + ToText(type) + " " + ToText(rarity); }
std::string StackName(Rarity powder) { return "powder " + ToText(powder); }

Ledger LedgerOf(const MainCharacterData& hero) {
    auto& bag = *hero.inventoryData;
    Ledger all{{"soul", hero.soul},
               {"crystal", hero.crystal},
               {"equipment", bag.TotalEquipmentCount()},
               {"pets", bag.TotalPetCount()},
               {"bag levels", bag.expandLevel}};
    // Adds rather than assigns, since two entries may share a name: 3 and 4 of one type and rarity
    // become 7.
    for (auto& rune : bag.runes) all[StackName(rune->type, rune->rarity)] += rune->count();
    for (auto& material : bag.materials) all[StackName(material->rarity)] += material->quantity;
    for (auto& [name, boost] : bag.boostItemCollectDatas) all[name] = boost.quantity;
    return all;
}

bool IsAncient(const Ref<EquipmentCollectData>& item) {
    return EquipmentTypeMethods::IsAncient(item->configId->EquipmentType);
}

// ---- One deed

Ref<EquipmentCollectData> ItemDeed::AnyEquipment(ItemTest fits) {
    auto all = hero->inventoryData->GetAllEquipmentCollectDatas();
    // Taking the first that fits from a shuffled list gives each fitting item the same chance. The
    // caller has to test for an empty result.
    random.Shuffle(all);
    for (auto& item : all)
        if (fits(item)) return item;
    return {};
}

Ref<EquipmentCollectData> ItemDeed::AnyEquipment() { return AnyOf(hero->inventoryData->GetAllEquipmentCollectDatas()); }

Ref<EquipmentCollectData> ItemDeed::AnySpareEquipment() {
    return AnyEquipment([&](auto& item) {
        return !hero->equipmentLockData->IsLocked(item->collectID) &&
               !EquipmentTools::IsEquippedEquipment(*hero, item->collectID);
    });
}

// Call it while the item still holds its runes, because its slots are read here. Runes in sockets
// aren't in the ledger, so two filled slots mean one piece of equipment less and two runes more.
void ItemDeed::ExpectGone(EquipmentCollectData& item) {
    Expect("equipment", -1);
    for (auto* slot : item.FindNotEmptyRuneSlots()) Expect(StackName(slot->runeType, slot->runeRarity), 1);
}

bool ItemDeed::ExpectToPay(const std::string& name, int price) {
    // A name missing from the ledger reads as 0. If he can't pay, nothing is expected, so Check
    // demands that the amount stays as it was.
    if (LedgerOf(*hero)[name] < price) return false;
    Expect(name, -price);
    return true;
}

void ItemDeed::ExpectBetween(std::string prefix, std::int64_t least, std::int64_t most) {
    rolled.push_back({std::move(prefix), least, most});
}

void ItemDeed::Grant(player_data::ItemType type, int value) {
    using namespace player_data;
    // What this adds isn't expected here; the action has to announce it.
    Dispatch<AddRewardFromItemInfoSignal>(Make<AddRewardParameter>(ItemList{Make<ItemInfo>(type, value, 1)},
                                                                   Callback<>(), false, RewardReason::DungeonEnd));
}

void ItemDeed::Enhance(const Ref<IItem>& item, EnhanceItemType kind) {
    auto logic = GetIItemLogic(kind);
    const int level = item->enhanceLevel();
    // At the highest level the price isn't asked and no payment is expected. The signal goes out
    // in any case, so a refusal is checked too.
    const bool rises = level < logic->GetMaxEnhanceLevel(item) &&
                       ExpectToPay("soul", logic->GetEnhanceEquipmentPrice(item, level + 1));
    Dispatch<EnhanceEquipmentSignal>(item);
    // The bool counts as 0 or 1: from level 3 the item must reach 4 if it could rise, else stay at
    // 3. Levels aren't in the ledger, so Check wouldn't notice.
    if (item->enhanceLevel() != level + rises) Fail("its level doesn't match what was paid");
}

void ItemDeed::Check(Ledger change) const {
    // Fixed amounts come off first, so the ranges below cover only what is left.
    for (auto& [name, amount] : expected) change[name] -= amount;
    for (auto& [prefix, least, most] : rolled) {
        std::int64_t sum = 0;
        // Amounts under the prefix are summed and set to 0, else the last loop would report them
        // again. With 2 to 4 allowed, gains of 1 and 2 make 3 and pass. Where prefixes overlap,
        // the earlier one takes the amount.
        for (auto& [name, amount] : change)
            if (name.starts_with(prefix)) sum += std::exchange(amount, 0);
        if (sum < least || sum > most) Fail(fmt::format("{} changed by {}, not by {} to {}", prefix, sum, least, most));
    }
    for (auto& [name, surplus] : change)
        if (surplus != 0) Fail(fmt::format("{} is off by {:+}", name, surplus));
}

namespace {

// Minutes become a number of deeds and aren't measured: half a minute means 10,000.
constexpr int deedsInAMinute = 20'000;
constexpr int deedsInAFrame = 20;
// Keep this a multiple of deedsInAFrame, since DoDeeds gets to the save check only after a deed
// that ends a frame.
constexpr int deedsBetweenSaves = 2'000;

struct Figures {
    int deeds = 0, kinds = 0, rolls = 0;
};

// ---- The deeds

std::string DrawAction(Random& random) {
    int total = 0;
    for (auto& [name, action] : Actions::All()) total += action->weight;
    // The upper end is exclusive. With weights 10 and 5 the point is 0 to 14: 0 to 9 picks the
    // first action, while 10 becomes 0, then -5, and picks the second.
    int point = random.Range(0, total);
    for (auto& [name, action] : Actions::All())
        if ((point -= action->weight) < 0) return name;
    Fail("no action has any weight");
}

bool Do(const ItemAction& action, Random& random) {
    ItemDeed deed(CurrentHero(), random);
    const Ledger before = LedgerOf(*deed.hero);
    action.act(deed);
    Ledger change = LedgerOf(*deed.hero);
    // A name that is gone from the later ledger starts at 0 here, so a stack of 5 that was used up
    // counts as -5.
    for (auto& [name, amount] : before) change[name] -= amount;
    deed.Check(change);
    return deed.acted;
}

void DoDeeds(int count, Figures& figures) {
    Random random(runner::options.seed);
    std::map<std::string, int> done;
    while (figures.deeds < count) {
        const std::string name = DrawAction(random);
        runner::SetPlace(fmt::format("deed {}: {}", figures.deeds + 1, name));
        // A deed that dispatched nothing has still been checked, but it isn't counted and another
        // is drawn.
        if (!Do(*Actions::All().at(name), random)) continue;
        ++done[name];
        if (++figures.deeds % deedsInAFrame != 0) continue;
        runner::Frame();
        Invariant::CheckAll();
        if (figures.deeds % deedsBetweenSaves == 0) CheckSave();
    }
    CheckSave();
    figures.kinds = int(done.size());
    // In less than a full minute's deeds, a rare action may miss its turn by mere chance.
    for (auto& [name, action] : Actions::All())
        if (count >= deedsInAMinute && !done.contains(name)) Fail("this was never offered: " + name);
}

// ---- The rolls

// Counts what came against the sum of its chances, and allows five standard deviations.
class Tally {
public:
    void Add(const std::string& name, double chance, bool came) {
        // Chances may differ between rolls, so both sums grow roll by roll. 10,000 rolls at 0.01
        // give an expectation of 100 and a variance of 99, and Check then accepts 50 to 150.
        auto& line = lines[name];
        line.expected += chance;
        line.variance += chance * (1 - chance);
        line.came += came;
    }
    template <class Kind>
    void Add(const std::vector<DropConfig<Kind>>& choices, Kind came) {
        // Choices that didn't come add their chance too, so one that never comes is noticed.
        for (auto& choice : choices) Add(ToText(choice.value), choice.DropRate, choice.value == came);
    }
    void Check() const {
        for (auto& [name, line] : lines)
            if (std::abs(line.came - line.expected) > 5 * std::sqrt(line.variance) + 1)
                Fail(fmt::format("{} came {} times, not about {:.0f}", name, line.came, line.expected));
    }

private:
    struct Line {
        double expected = 0, variance = 0;
        int came = 0;
    };
    std::map<std::string, Line> lines;
};

void TallyDetails(const EquipmentConfigId& item, const config::JsonEquipmentDropConfig& table, Tally& tally) {
    auto& quantity = table.FindBonusStatsQuantity(item.Rarity)->quantity;
    // Takes all quantities between the bounds as equally likely: with 1 to 3, the highest has a
    // chance of 1/3.
    tally.Add("the most bonus stats", 1.0 / (quantity[1] - quantity[0] + 1), int(item.Stats.size()) == quantity[1]);
    // All sockets need every try to succeed: a rate of 0.5 with 3 tries gives 0.125.
    for (auto& [key, row] : table.runeSlotAvailability)
        if (row.RarityValue() == item.Rarity && row.EquipmentTypeValue() == item.EquipmentType)
            tally.Add("all sockets", std::pow(row.rateEachTryTime, row.tryCount), item.runeSlotCount == row.tryCount);
    if (item.EquipmentType != EquipmentType::WEAPON) return;
    for (auto& [key, row] : table.weaponPassivSkillAvailability)
        if (row.RarityValue() == item.Rarity) tally.Add("a passive skill", row.rate / 100, !item.passiveSkills.empty());
    // The rates of the names apply only once there is a skill, so weapons without one must not add
    // to them.
    if (item.passiveSkills.empty()) return;
    for (auto [name, rate] : table.FindWeaponPassiveSkill(1, 1, int(item.Tier), item.Rarity)->skillNameValues)
        tally.Add(ToText(name), rate, item.passiveSkills[0].name == ToText(name));
}

void Roll(int count, Figures& figures) {
    runner::SetPlace("rolling");
    // Rolls and expectations use the same tables, so this measures the rolling, not whether the
    // tables are sensible.
    const auto tables = EquipmentTools::GenerateEquipmentLogic(1)->GetEquipmentDropConfig();
    const EquipmentDropLogic roll(tables);
    std::vector<DungeonDropConfig> dungeons;
    for (int id : {0, 19, 115, 215, 329}) dungeons.push_back(FindDungeonDropConfig(id).value());
    Tally tally;
    for (; figures.rolls < count; ++figures.rolls) {
        // The dungeons take turns. They can share one tally because each roll adds the chances of
        // its own dungeon.
        auto& drops = dungeons[figures.rolls % dungeons.size()];
        auto item = roll.Drop({}, drops.grades, drops.rarities, drops.types, "equipment");
        tally.Add(drops.grades, item->Tier);
        tally.Add(drops.rarities, item->Rarity);
        tally.Add(drops.types, item->EquipmentType);
        TallyDetails(*item, tables.TableOf(item->EquipmentType), tally);
    }
    tally.Check();
}

Result RunItems(double minutes) {
    auto& figures = runner::Shared<Figures>();
    const int count = int(minutes * deedsInAMinute);
    auto play = [&] {
        runner::EnterMainScreen();
        LogStream::Enable(LogLevel::Information, false);
        LogStream::Enable(LogLevel::Warning, false);  // more sounds begin in a frame than can be played
        DoDeeds(count, figures);
        Roll(count, figures);
    };
    // Each step runs only if the one before held. The last enters the main screen again in a new
    // process, after all the deeds.
    const bool held = runner::PrepareAccount("level30") && runner::PlayInOwnProcess(play) &&
                      runner::PlayInOwnProcess(runner::EnterMainScreen);
    return {held, fmt::format("{} deeds of {} kinds, {} rolls", figures.deeds, figures.kinds, figures.rolls)};
}

const Kind itemSoak("items", "does 20,000 things with items for each minute, and rolls as many", RunItems);

}
}
