// Whether runes, awakening and masteries leave a choice: one hero goes through the same dungeons with each.
#include "game/items/equipment/equipment_tools.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/worn_equipment.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/soak/road/raised_hero.h"
#include "tests/soak/road/traveller.h"
#include "tests/soak/soak.h"
#include <filesystem>
#include <fmt/format.h>

namespace soak {
namespace {

using namespace runner;
using namespace items;
using player_data::CurrentHero;
using Types = std::initializer_list<EquipmentType>;
using enum EquipmentType;

// With the boss's own dungeon that makes ten runs for each choice.
constexpr int plainDungeons = 9;  // before the last map's boss

// The making waits until Travel has entered the main screen, so it must ask for the current hero
// then and not keep one from before.
struct Choice {
    std::string name;
    std::function<void()> make;
};

// The numbers are added up over the runs, except secondsWithBoss and felledBoss, which keep only
// the last. They are filled in the process that plays and read in the one that prints, so they
// should stay plain values.
struct Figures {
    int runs = 0, won = 0;
    double seconds = 0, wounds = 0, secondsWithBoss = 0;
    bool felledBoss = false;
};

// Whatever runes a piece had are thrown away: each worn piece ends with two legendary ones of the
// same type, so the choices differ in the type alone.
void Socket(RuneType type) {
    constexpr int sockets = 2;
    for (auto& piece : EquipmentTools::GetWornEquipments(*CurrentHero())) {
        piece->runeSlots.assign(sockets, {});
        for (auto& slot : piece->runeSlots) slot.Equip(type, RuneRarity::LEGENDARY);
    }
}

// The sum replaces what a piece had saved. Worn pieces of other types stay as they are.
void Awaken(Types types) {
    constexpr int enough = 10'000'000;
    for (auto& piece : EquipmentTools::GetWornEquipments(*CurrentHero()))
        if (std::ranges::count(types, piece->configId->EquipmentType)) piece->awakenExpSaved = enough;
}

// Plain play comes first, as the measure for the rest, and a short run keeps just the first two,
// so it also tries the runes of offense.
std::vector<Choice> Choices() {
    std::vector<Choice> choices{{"nothing more", [] {}}};
    for (auto type : {RuneType::OFFENSE, RuneType::DEFENSE, RuneType::SURVIVAL, RuneType::TACTIC})
        choices.push_back({"runes " + engine::ToText(type), [=] { Socket(type); }});
    choices.push_back({"awakened weapon", [] { Awaken({WEAPON}); }});
    choices.push_back({"awakened armour", [] { Awaken({CHEST_ARMOR, HELMET, PANT}); }});
    choices.push_back({"awakened jewellery", [] { Awaken({RING, AMULET}); }});
    for (const char* mastery : {"Might", "Ruin", "Bulwark", "Calm", "Vigour", "Thirst", "Haste", "Hunt"})
        choices.push_back({fmt::format("trained {}", mastery), [=] { Train(mastery, INT_MAX); }});
    return choices;
}

// The last dungeons of the hardest map, back from its boss.
void Travel(const Choice& choice, int plain, Figures& figures) {
    EnterMainScreen();
    // The pet goes, so that its share of the fighting doesn't blur what the choice does.
    CurrentHero()->petEquippedData->UnEquipPet();
    choice.make();
    const auto road = PlayableNodes(config::ScenarioDifficulty::INSANE);
    // The boss's dungeon is the last of the road. With plain at 0 it is the only one played; with
    // 9 the nine before it come first. The road must be at least that long.
    for (int node : std::span(road).last(std::size_t(plain) + 1)) {
        SetPlace(fmt::format("{} with {}", NameOf(node), choice.name));
        const RunReport run = PlayNode(node);
        ++figures.runs;
        figures.won += run.won;
        figures.seconds += run.Seconds();
        figures.wounds += run.Wounds();
        // Each run overwrites these two, so after the loop they tell of the boss.
        figures.secondsWithBoss = run.stages.back().seconds;
        figures.felledBoss = run.won;
    }
}

// Each choice begins from the same save and in a process of its own, so nothing of one choice is
// left for the next. A process that fails ends the whole comparison.
Result RunChoices(double minutes) {
    const int plain = minutes < 1 ? 0 : plainDungeons;
    auto choices = Choices();
    if (minutes < 1) choices.resize(2);
    auto& figures = Shared<Figures>();
    const std::string save = options.out + "/save";
    if (!PrepareAccount("top")) return {false, "the account"};
    KeepSave(save);
    int runs = 0, won = 0;
    for (auto& choice : choices) {
        // An empty --from is found in every name, so without it all choices are played.
        if (choice.name.find(from) == std::string::npos) continue;  // --from awakened
        // Travel only adds, so the shared figures must be cleared before each choice.
        figures = {};
        TakeUpSave(save);
        if (!PlayInOwnProcess([&] { Travel(choice, plain, figures); })) return {false, choice.name};
        fmt::print("{:20} won {} of {}, {:3.0f} s and wounds of {:3.0f} % each; the boss {} after {:3.0f} s\n",
                   choice.name, figures.won, figures.runs, figures.seconds / figures.runs,
                   100 * figures.wounds / figures.runs, figures.felledBoss ? "fell" : "won", figures.secondsWithBoss);
        std::fflush(stdout);
        runs += figures.runs;
        won += figures.won;
    }
    // Lost runs don't make it fail: it compares the choices and sets no bar for them.
    return {true, fmt::format("{} of {} runs won", won, runs)};
}

const Kind choices("choices", "the same dungeons with each kind of runes, awakened gear and mastery", RunChoices);

}
}
