// What each pet and each ancient is worth beside an equipped hero: the same fights with and without it.
#include "game/battle/damage/health_component.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/status/pet_list.h"
#include "game/config/items/ancient_formulas.h"
#include "game/config/items/equipment_formulas.h"
#include "game/config/items/pet_formulas.h"
#include "game/config/items/pet_tables.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"
#include "tests/runner/battle.h"
#include "tests/runner/game.h"
#include "tests/soak/soak.h"
#include <fmt/format.h>

namespace soak {
namespace {

using namespace engine;
using namespace items;
using config::ScenarioDifficulty;
using runner::Battle;
using Hero = Ref<player_data::MainCharacterData>;

// The groups of the heroes run from 1 to this number.
constexpr int heroes = 4;

// What a player wears at the end of a difficulty, and what his companions are by then.
struct Stage {
    // The name is printed, and it is also what --from has to begin with.
    const char* name;
    ScenarioDifficulty difficulty;
    int level;
    Rarity gear;
    EquipmentTier tier;
    Rarity pet, ancient;
    int ancientExp;
};
using enum Rarity;
// The hardest must stay last, because a brief run takes the last one. Each needs a gear rarity of
// its own too, since Spare tells the stages apart by it.
constexpr Stage stages[] = {
    {"NORMAL", ScenarioDifficulty::NORMAL, 27, RARE, EquipmentTier::ONE, RARE, RARE, 0},
    {"HARD", ScenarioDifficulty::HARD, 50, LEGENDARY, EquipmentTier::ONE, LEGENDARY, RARE, 400},
    {"INSANE", ScenarioDifficulty::INSANE, 90, ULTIMATE, EquipmentTier::TWO, ULTIMATE, LEGENDARY, 4000},
};

struct Foes {
    const char* monster;
    int count;
    bool areUndying;  // else the next wave comes when all have fallen
};
// The six of the crowd are replaced as often as they fall, while the boss is one foe to strike at
// for the whole fight.
constexpr Foes crowd{"4002_1_24", 6, false}, boss{"4200_1_30", 1, true};

struct Figures {
    double damage = 0;       // to all foes
    double ofPet = 0;        // its own part of that
    double wounds = 0;       // as so many times the hero's health, net of what heals him
    double secondsHeld = 0;  // of each foe: stunned, frozen, silenced or on the ground
    // A new figure has to be added here as well, or Sum would leave it at zero.
    Figures& operator+=(const Figures& other) {
        damage += other.damage;
        ofPet += other.ofPet;
        wounds += other.wounds;
        secondsHeld += other.secondsHeld;
        return *this;
    }
};

// ---- The hero

Ref<EquipmentCollectData> Roll(player_data::MainCharacterData& hero, EquipmentType type, Rarity rarity,
                               EquipmentTier tier) {
    // Only one type, rarity and tier is offered, so luck decides no more than the rest of the
    // piece. It goes into the hero's inventory, because pieces are put on by their collectID.
    auto logic = EquipmentTools::GenerateEquipmentLogic(hero.groupId);
    return hero.inventoryData->AddNewEquipment(logic->Generate({{type}}, {{rarity}}, {{tier}}, "equipment"));
}

// The hero gets a piece for each slot that a pet has too, enhanced as far as its type, tier and
// rarity allow.
Hero EquippedHero(int group, const Stage& stage) {
    auto hero = Battle::NewHero(group, stage.level, {1001, 1002, 1003, 1007});
    for (auto type : PetEquippedEquipmentData::slots) {
        auto piece = Roll(*hero, type, stage.gear, stage.tier);
        piece->SetEnhanceLevel(EquipmentTools::GetEquipmentEnhanceMaxLevel(type, stage.tier, stage.gear));
        hero->_characterEquippedEquipmentData->EquipEquipment(type, piece->collectID);
    }
    return hero;
}

// What he wore before is the pet's, as it was rolled.
Ref<EquipmentCollectData> Spare(player_data::MainCharacterData& hero, EquipmentType type, const Stage& stage) {
    // The pieces are rolled once and kept, so that all pets of a stage wear the same. A kept piece
    // lies in the inventory of the hero for whom it was rolled, so there may be only one hero for
    // each group and gear rarity.
    static std::map<std::tuple<int, Rarity, EquipmentType>, Ref<EquipmentCollectData>> spares;
    auto& spare = spares[{hero.groupId, stage.gear, type}];
    // One rarity below the hero's own gear: at INSANE he wears ULTIMATE, and the pet gets the one
    // before it.
    if (!spare) spare = Roll(hero, type, Rarity(int(stage.gear) - 1), EquipmentTier::THREE);
    return spare;
}

// Each has the same stats, so that only their skills part them.
void BringPet(player_data::MainCharacterData& hero, const std::string& kind, const Stage& stage) {
    // One pattern is rolled for each rarity, and its stats replace those of every pet of that
    // rarity. Without it, lucky stats could pass for a better skill.
    static std::map<Rarity, Ref<PetConfigId>> patterns;
    auto& pattern = patterns[stage.pet];
    if (!pattern) pattern = GeneratePetLogic().Generate({{stage.pet}}, {{EquipmentTier::ONE}}, "pet", -1);
    auto rolled = GeneratePetLogic().Generate({{stage.pet}}, {{EquipmentTier::ONE}}, kind, -1);
    rolled->mainStat = pattern->mainStat;
    rolled->bonusStats = pattern->bonusStats;
    rolled->shareStats = pattern->shareStats;
    auto pet = hero.inventoryData->AddNewPet(rolled);
    pet->SetEnhanceLevel(PetUtilities::GetEquipmentEnhanceMaxLevel(EquipmentTier::ONE, stage.pet));
    for (auto type : PetEquippedEquipmentData::slots)
        pet->petEquippedEquipmentData.EquipEquipment(type, Spare(hero, type, stage)->collectID);
    hero.petEquippedData->EquipPet(pet->collectID);
}

void BringAncient(player_data::MainCharacterData& hero, int skill, const Stage& stage) {
    // The roll supplies only the piece; its look and skill are then set to the one asked for, and
    // its stats are taken away.
    auto ancient = Roll(hero, EquipmentType::ANCIENT, stage.ancient, EquipmentTier::ONE);
    ancient->configId->SetVisualId(skill);
    ancient->configId->SetAncientSkillId(skill);
    ancient->configId->Stats.clear();
    ancient->configId->MainStat.value = 0;  // only its skill is to count
    ancient->SetAncientExp(stage.ancientExp);
    // Compare empties this same slot after the fights, so the two must name the same one.
    hero._characterEquippedEquipmentData->EquipEquipment(EquipmentType::ANCIENT, ancient->collectID, SlotType::SLOT_1);
}

// ---- The fight

class Fight {
public:
    // At a glance of 0.1 the fight is looked at about 800 times.
    static constexpr double seconds = 80, glance = 0.1;

    // The whole fight takes place in the constructor, so figures is complete as soon as the object
    // exists, and Sum can read it from a temporary.
    Fight(const Hero& hero, const Stage& stage, const Foes& against, int seed) : against(against) {
        battle = Battle::Begin({.terrain = "",
                                .isSeen = false,
                                .seed = seed,
                                .difficulty = stage.difficulty,
                                .hero = hero,
                                .heroX = 15,
                                .monsters = {against.monster},
                                .repeatable = true});
        runner::Pass(0.1);  // until his talents work
        // The listener has a name because the same one must be taken off again below. It holds
        // this fight's address, and would be called for a fight that is gone if it stayed.
        const Callback<int, int, float, battle::DamageSource> listener =
            [this](int target, int caster, float amount, auto) { OnHit(target, caster, amount); };
        battle::DamageCalculationSystem::ListenOnBeDealDamage(listener);
        Battle::SetMind(battle->hero, true);
        for (double passed = 0; passed < seconds; passed += glance) {
            // At the first glance there are no foes, so this also sends the first wave.
            if (std::ranges::none_of(foes, [](auto& foe) { return Battle::HealthOf(foe) > 0; })) SendWave();
            runner::Pass(glance);
            for (auto& foe : foes)
                if (IsHeld(foe)) figures.secondsHeld += glance / double(foes.size());
        }
        battle::DamageCalculationSystem::UnListenOnBeDealDamage(listener);
        // What he lacks at the end was not yet counted by a drink, just as the last wave was not
        // yet counted by SendWave.
        figures.wounds += 1 - Battle::HealthOf(battle->hero);
        Count();
    }

    Figures figures;

private:
    void SendWave() {
        // The old wave has to be counted before it is cleared, and before health is set anew.
        Count();
        foes.clear();
        const float x = Battle::PlaceOf(battle->hero).x;
        for (int place = 0; place < against.count; ++place) {
            // They stand to the right and left in turn, each half a metre further out than the
            // last. Around a hero at 15 the six come at 19, 10.5, 20, 9.5, 21 and 8.5; the clamp
            // keeps them between 1 and 29 when he is near an edge.
            const float side = place % 2 == 0 ? 1 : -1;
            foes.push_back(
                battle->Spawn(against.monster, {std::clamp(x + side * (4 + 0.5f * float(place)), 1.0f, 29.0f), 0}));
            if (against.areUndying) Battle::MakeUndying(foes.back());
            // All foes of a wave are the same monster, so the value of the last holds for each.
            health = foes.back()->GetComponent<battle::HealthComponent>()->MaxHealth();
        }
    }

    // The wave as so many blows of the damage that he dealt: what he strikes beyond a foe's health doesn't count.
    void Count() {
        // HealthOf is a share of the full health: a foe of 1000 who is down to a quarter counts
        // 750, and a fallen one 1000.
        for (auto& foe : foes) figures.damage += health * (1 - std::max(0.0f, Battle::HealthOf(foe)));
    }

    // The hero drinks in the moment in which he would fall.
    void OnHit(int target, int caster, float amount) {
        constexpr float thirst = 0.4f;
        auto& hero = battle->hero;
        if (target == hero->Id && Battle::HealthOf(hero) < thirst) {
            auto own = hero->GetComponent<battle::HealthComponent>();
            // Each drink adds what was lacking and fills him up. If he drinks at 0.3 and at 0.2
            // and ends at 0.9, his wounds are 0.7 + 0.8 + 0.1 = 1.6 healths. Whatever healed him
            // in between has already lowered them.
            figures.wounds += 1 - Battle::HealthOf(hero);
            own->SetCurHealth(own->MaxHealth());
        }
        for (auto& pet : hero->GetComponent<battle::PetListComponent>()->GetPets())
            if (pet->Id == caster) figures.ofPet += amount;
    }

    static bool IsHeld(const Ref<battle::Entity>& foe) {
        using enum battle::ModifierType;
        auto skill = foe->GetComponent<battle::SkillComponent>();
        // Two states at once count as one, and a foe without a skill component is never held.
        return skill && std::ranges::any_of(std::array{Stun, Freeze, Shackle, Knockdown, Silent},
                                            [&](auto state) { return skill->character->HasModifier(state); });
    }

    const Foes against;
    Ref<Battle> battle;
    std::vector<Ref<battle::Entity>> foes;
    float health = 0;  // of each of them
};

// A fight with a companion and its counterpart without one use the same heroes and the same seeds,
// so that the companion is what differs. There are as many fights as heroes times seeds.
Figures Sum(const std::vector<Hero>& equipped, const Stage& stage, const Foes& against, int seeds, int firstSeed = 1) {
    Figures sum;
    for (auto& hero : equipped)
        for (int seed = firstSeed; seed < firstSeed + seeds; ++seed) sum += Fight(hero, stage, against, seed).figures;
    return sum;
}

// ---- The table

struct Companion {
    std::string name;
    std::function<void(player_data::MainCharacterData&, const Stage&)> bring;
    // Ancients leave it at this value, which is below the pet rarity of all three stages, so they
    // are not passed over.
    Rarity lowest = MAGIC;
};

std::vector<Companion> Companions() {
    std::vector<Companion> all;
    std::set<int> groups;
    for (auto& [id, look] : config::GetConfig<config::PetVisualConfig>()->pets) {
        // Several looks may belong to one group; only the first is taken, so that a pet isn't
        // fought with twice.
        if (!groups.insert(look.groupId).second) continue;
        const std::string kind = look.visualCategory.back();
        // The name is captured by value, since the function is called long after this loop has
        // ended.
        all.push_back({kind, [=](auto& hero, auto& stage) { BringPet(hero, kind, stage); }, look.Rarity()});
    }
    for (int skill = 7000; skill <= 7012; ++skill)
        all.push_back({AncientUtils::GetActiveSkillStat(skill, 1)->name,
                       [=](auto& hero, auto& stage) { BringAncient(hero, skill, stage); }});
    return all;
}

// --from INSANE names a stage, and --from "INSANE sip,Gong" some companions too.
bool IsAskedFor(const Companion& companion) {
    // Without a space all companions are played. With one, a companion's whole name must occur in
    // the text, with the same capitals.
    return from.find(' ') == std::string::npos || from.find(companion.name) != std::string::npos;
}

// Both sums must come from the same number of fights. Damage of 120 against 100 prints +20 %. If
// the wounds are 3 in both, they are 0.025 for each point of damage against 0.03, which prints -17
// %.
void Print(const Figures& with, const Figures& without, int fights) {
    fmt::print("  {:+4.0f} %{:5.0f} %{:+5.0f} %{:5.1f} s", 100 * (with.damage / without.damage - 1),
               100 * with.ofPet / with.damage,
               100 * (with.wounds / with.damage / (without.wounds / without.damage) - 1),
               (with.secondsHeld - without.secondsHeld) / fights);
}

std::vector<Hero> EquippedHeroes(const Stage& stage, bool isBrief) {
    // A brief run without --hero falls back to the first group, as onlyHero is then 0.
    if (onlyHero != 0 || isBrief) return {EquippedHero(std::max(1, onlyHero), stage)};
    std::vector<Hero> all;
    for (int group = 1; group <= heroes; ++group) all.push_back(EquippedHero(group, stage));
    return all;
}

void Compare(const Stage& stage, int seeds, bool isBrief) {
    // The heroes are equipped once for all the fights of a stage, so no difference comes from a
    // new roll of their gear.
    const std::vector<Hero> equipped = EquippedHeroes(stage, isBrief);
    const int fights = seeds * int(equipped.size());
    // These must be measured before a companion is brought, as they are the base for each line
    // below.
    const Figures ofCrowd = Sum(equipped, stage, crowd, seeds), ofBoss = Sum(equipped, stage, boss, seeds);
    fmt::print(
        "\n{}: against a crowd, then a boss: more damage, the pet's own part of all; wounds for the same damage; how "
        "much longer each foe is held\n",
        stage.name);
    fmt::print("{:16}  wounds of {:.2f} and {:.2f} healths\n", "alone", ofCrowd.wounds / fights,
               ofBoss.wounds / fights);
    fmt::print("{:16}", "other luck");
    // The lone heroes fight again with seeds from 1001 on. How far this line is from zero shows
    // what luck alone can do, and a companion's difference of that size says little.
    Print(Sum(equipped, stage, crowd, seeds, 1001), ofCrowd, fights);
    Print(Sum(equipped, stage, boss, seeds, 1001), ofBoss, fights);
    fmt::print("\n");
    for (auto& companion : Companions()) {
        // A pet that doesn't come in so low a rarity is left out of the stage.
        if (companion.lowest > stage.pet) continue;
        if (!IsAskedFor(companion)) continue;
        runner::SetPlace(companion.name);
        for (auto& hero : equipped) companion.bring(*hero, stage);
        fmt::print("{:16}", companion.name);
        for (auto [foes, base] : {std::pair(crowd, ofCrowd), std::pair(boss, ofBoss)})
            Print(Sum(equipped, stage, foes, seeds), base, fights);
        fmt::print("\n");
        std::fflush(stdout);
        // Both are taken off whichever was brought, or the next companion would fight beside this
        // one. The heroes are shared by reference, so what bring does to them lasts until here.
        for (auto& hero : equipped) {
            hero->petEquippedData->UnEquipPet();
            hero->_characterEquippedEquipmentData->UnEquipEquipment(EquipmentType::ANCIENT, SlotType::SLOT_1);
        }
    }
}

Result RunCompanions(double minutes) {
    const bool isBrief = minutes < 1;  // one hero, at the last stage
    // One seed for each full minute, and at least one: 2.7 minutes give two.
    const int seeds = std::max(1, int(minutes));
    const bool held = runner::PlayInThisProcess([&] {
        Battle::NewHero(1, 1);  // from here on the tables are there
        for (auto& stage : stages) {
            // The stage is known by its address, so the loop has to go by reference. A brief run
            // that names another stage with --from compares nothing.
            if (isBrief && &stage != std::prev(std::end(stages))) continue;
            if (from.empty() || from.starts_with(stage.name)) Compare(stage, seeds, isBrief);
        }
    });
    return {held, "companions"};
}

const Kind companions("companions", "what each pet and ancient is worth beside an equipped hero", RunCompanions);

}
}
