// Duels in which every class fights with all that it can bring: each of its skills, the passives of weapons, ancients,
// pets and runes. How they end, the skills themselves and the tables of strength make the number of the rules.
#include "engine/core/json.h"
#include "engine/scene/assets.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/config/dungeons/arena_config.h"
#include "game/config/hero_config.h"
#include "game/config/skill_stats.h"
#include "game/fighters/templates/model_setup.h"
#include "game/online/arena/arena_state.h"
#include "game/online/arena/duel_rules.h"
#include "game/online/duel/duel_mode.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/items/hero_skills.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/roster.h"
#include "tests/soak/bouts/bout.h"

namespace soak {

using namespace runner;

namespace {

using Hero = Ref<player_data::MainCharacterData>;

// Twelve duels make three rounds of the four classes: number % classes picks the class and number
// / classes the round. The hosts are numbered 0 to 11 and their rivals from 12 to 23, so a new
// count of duels must stay a multiple of classes, or the pairing in KnownDuel could set a class
// against itself.
constexpr int duels = 12, classes = 4;

// A number past the end begins again at the front: with ten entries, number 13 gives the fourth.
// The list must not be empty, for its size is the divisor, and the answer points into the list.
template <class T>
const T& Next(const std::vector<T>& all, int number) {
    return all[std::size_t(number) % all.size()];
}

// The lists are loaded once and not changed afterwards, so that Get depends on its number alone.
class Duellists {
public:
    // The same number gives the same hero. Number 13, for instance, is of the second class, has
    // level 30 + 3 * 13 = 69 and takes its skills from the twelfth index on.
    Hero Get(int number) const {
        const ShippedFighter& kind = heroes[std::size_t(number % classes)];
        constexpr int buttons = 4, firstLevel = 30, step = 3;
        const int level = firstLevel + step * number;
        std::vector<int> skills;
        // Each round moves on by four skills, so a class that comes back brings others: indexes 0
        // to 3, then 4 to 7. With ten skills the third round takes 8, 9, 0 and 1.
        for (int slot = 0; slot < buttons; ++slot)
            skills.push_back(Next(kind.EquippableSkills(), number / classes * buttons + slot));
        // This has to stand before the first roll. Seeding for each hero also keeps him the same
        // whichever duellist was made before him.
        gameRandom.Seed(number);  // pets and gear are rolled with it
        using player_data::UserDataUtils;
        auto hero = UserDataUtils::CreateCharacter(kind.groupId, 1, player_data::CharacterCreationContext::Demo);
        hero->SetExp(UserDataUtils::GetExpNeedToUpToLevel(kind.groupId, 1, level));
        auto loadout = items::SkillDataUtils::GetSkillEquippedData(*hero, items::SkillPreset::PVE);
        loadout->listActiveSkillEquipped = skills;
        // One point goes into each passive that is open at this level, so a higher number tends to
        // bring more of them.
        for (auto& passive : items::SkillDataUtils::GetListPassiveSkillAvailableWithLevel(kind.groupId, 1, level))
            loadout->InvestPassiveSkill(passive->skillId, 1);
        GiveWeaponWithPassive(*hero, Next(kind.weaponPassives, number));
        GiveAncient(*hero, items::SkillConfigId(Next(ancients, number)->skillStatsId).skillId);
        GivePetToTakeAlong(*hero, Next(pets, number));
        return hero;
    }

private:
    // Forms are no heroes of their own, and number % classes must not land on one. At least four
    // heroes have to remain, as Get doesn't wrap here.
    static std::vector<ShippedFighter> PlayersHeroes() {
        auto all = ShippedHeroes();
        std::erase_if(all, [](auto& hero) { return hero.IsForm(); });
        return all;
    }
    const std::vector<ShippedFighter> heroes = PlayersHeroes(), pets = ShippedPets();
    const std::vector<Ref<battle::SkillConfig>> ancients = ShippedAncientSkills();
};

// As a replay it has a seed and runes of its own.
Ref<online::ArenaModeParameter> KnownDuel(const Duellists& duellists, int number) {
    auto record = Make<online::ArenaReplayData>();
    record->randomSeed = number;
    record->arenaResultData = Make<online::ArenaResultData>();
    const auto& runes = online::ArenaUtilities::GetArenaConfig()->GetArenaRuneInfos();
    record->SelectArenaRuneParameter =
        Make<online::SelectArenaRuneParameter>(Next(runes, number), Next(runes, number + 1));
    // The rival's class is one further than the host's in the first round, two in the second and
    // three in the third, so no class meets its own. Number 0 meets 13, of class 1; number 4 meets
    // 18, of class 2; number 8 meets 23, of class 3.
    const int rival = duels + (number + number / classes + 1) % duels;
    auto duel =
        Make<online::ArenaModeParameter>(duellists.Get(number), duellists.Get(rival), online::ArenaTier::CHAMPION);
    return duel->Replay(record, true);
}

// Without what is only seen or heard.
void AddSkills(Hash& hash, const std::vector<Ref<battle::SkillConfig>>& skills) {
    using enum battle::EventType;
    using Modifier = battle::authored::ModifierType;
    constexpr battle::EventType shows[] = {Vfx, VfxFollowBone, Material, Sfx, SfxRandomly, CameraFx};
    constexpr Modifier showsOfHits[] = {
        Modifier::SoundFx,       Modifier::SoundFxRandomly,    Modifier::PlayVfx,
        Modifier::CameraFxShake, Modifier::CameraFxSlowMotion, Modifier::CameraFxZoomToTarget};
    auto showsOnly = [&](auto& modifier) { return std::ranges::count(showsOfHits, modifier->modifierType); };
    for (auto& skill : skills) {
        // The erasing is done on a clone, because the duels that follow are fought with these same
        // skills.
        auto rules = skill->Clone();
        std::erase_if(rules->eventFrameConfigs,
                      [&](auto& frame) { return std::ranges::count(shows, frame->eventType); });
        for (auto& frame : rules->eventFrameConfigs)
            if (frame->eventType == Damage)
                std::erase_if(frame->actionFrameConfig->hitboxModifiersConfig.modifierConfigs, showsOnly);
        std::erase_if(rules->modifierConfigs, showsOnly);
        // The whole text of what is left counts, so a renamed field alters the number as well as a
        // changed value does.
        hash.Add(json::From(rules));
    }
}

// Unlike the duellists, the forms of heroes are included here. The hash depends on the order of
// its words, so another order of fighters or files gives another number too.
void AddAllSkills(Hash& hash) {
    for (auto& fighters : {ShippedHeroes(), ShippedPets()})
        for (auto& fighter : fighters)
            for (auto* skills : {&fighter.activeSkills, &fighter.passiveSkills}) AddSkills(hash, *skills);
    for (auto& path : Assets::Folder("Skills/Equipments")) {
        const auto holder = Assets::Load<GameObject>(path);
        AddSkills(hash, battle::ActiveSkillsOn(holder));
        AddSkills(hash, battle::PassiveSkillsOn(holder));
    }
}

// What awakening and masteries ask for stays: it tells the levels of a recorded hero.
bool IsPriceRewardOrWord(std::string_view member) {
    // The search heeds capitals, so some parts lack their first letter: "rice" is found in both
    // "price" and "Price".
    constexpr std::string_view parts[] = {"rice",    "soulRequire", "staminaRequire", "ToSoul",         "eward",
                                          "ocalize", "icon",        "lowerRune",      "RuneDescription"};
    return std::ranges::any_of(parts, [member](auto part) { return member.find(part) != member.npos; });
}

// Objects are entered member by member, to any depth. Anything else, a list included, is hashed as
// the text that stands in the file, so names inside a list are not sifted.
void AddNumbers(Hash& hash, json::Reader& table) {
    if (table.Next() == '{')
        return table.Members([&](std::string_view member) {
            // The value must be read past even though it doesn't count, or the reader would still
            // stand before it when the next member is due.
            if (IsPriceRewardOrWord(member)) return table.Value(nullptr, nullptr);
            // The name goes in before its value, so that two members that exchange their numbers
            // alter the hash.
            hash.Add(member);
            AddNumbers(hash, table);
        });
    const char* begin = table.Mark();
    table.Value(nullptr, nullptr);
    hash.Add({begin, table.Mark()});
}

void AddTables(Hash& hash) {
    for (auto name : {"HeroConfig", "EquipmentConfig", "AwakenEquipmentConfig", "AncientEquipmentConfig",
                      "AncientEnhancementConfig", "MasteryConfig", "PetConfig", "RuneConfig", "ArenaConfig"}) {
        const auto file = Assets::Load<TextAsset>(fmt::format("Config/{}", name));
        json::Reader table(file->text, name);
        AddNumbers(hash, table);
    }
}

// Of these tables only the two lists of weapon skills count; a change to their other members
// leaves the number of the rules alone.
void AddWeaponSkills(Hash& hash) {
    for (auto name : {"JsonEquipmentDropConfig", "EquipmentGenerationConfigChar2", "EquipmentGenerationConfigChar3",
                      "EquipmentGenerationConfigChar4", "EquipmentGenerationConfigChar5"}) {
        const auto file = Assets::Load<TextAsset>(fmt::format("Config/{}", name));
        json::Reader table(file->text, name);
        table.Members([&](std::string_view member) {
            if (member == "weaponActiveSkillsStats" || member == "weaponPassiveSkillsStats") AddNumbers(hash, table);
            else table.Value(nullptr, nullptr);
        });
    }
}

}

// The order of these steps is part of the number: to move one changes the result, though no rule
// has changed.
static std::uint64_t RulesNow() {
    const Duellists duellists;
    Hash hash;
    AddAllSkills(hash);
    AddTables(hash);
    AddWeaponSkills(hash);
    for (int number = 0; number < duels; ++number) {
        SetPlace(fmt::format("known duel {}", number + 1));
        const std::uint64_t deaths = PlayDuel(KnownDuel(duellists, number)).deaths;
        // Add takes 32 bits, so the hash of the deaths goes in as two words, the lower half first.
        for (int half : {0, 32}) hash.Add(std::uint32_t(deaths >> half));
    }
    return hash.value;
}

// Skills, tables and duels end in one number, so a failure tells that something differs but not
// which of them.
void PlayKnownDuels() {
    EnterMainScreen();
    const std::uint64_t now = RulesNow();
    SetPlace("the rules of fights");
    if (now != online::rulesOfFights)
        Fail(fmt::format("they have changed: game/online/arena/duel_rules.h needs {:#x}", now));
}

}
