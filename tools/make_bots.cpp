// Makes the heroes that stand in for other players, out of content/bots.txt, with the rules by which players' heroes
// grow. The service loads them, and the gift codes, whenever they have changed.
//     make_bots content/bots.txt content/gift_codes.json OUT.json
#include "engine/core/date.h"
#include "engine/core/document.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/io/files.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/app/system.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/online/backend/character_storage.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/arena_data.h"
#include "game/records/items/equipment.h"
#include "game/records/items/inventory.h"
#include "game/records/social_data.h"
#include <filesystem>
#include <fmt/core.h>
#include <sstream>

using namespace engine;
using items::EquipmentTier;
using items::EquipmentType;
using items::Rarity;
using items::SkillPreset;
using player_data::MainCharacterData;
using player_data::UserDataUtils;

namespace {

struct Bot {
    std::string list, name, country;
    int place, group, level;
    std::string Id() const { return online::BotId(name, place).Obtain(); }
};

std::vector<Bot> ReadBots(const std::string& path) {
    std::vector<Bot> bots;
    std::string list;
    int place = 0;
    std::istringstream lines(files::ReadText(path));
    for (std::string line; std::getline(lines, line);) {
        const std::string text(Trim(std::string_view(line).substr(0, line.find('#'))));
        if (text.empty()) continue;
        if (text[0] == '[') {
            list = text.substr(1, text.size() - 2);
            place = 0;
            continue;
        }
        Bot bot{.list = list, .name = {}, .country = {}, .place = ++place, .group = 0, .level = 0};
        std::istringstream(text) >> bot.name >> bot.group >> bot.level >> bot.country;
        if (bot.country.empty()) Raise(ErrorKind::BadData, "bots.txt: " + line);
        bots.push_back(bot);
    }
    return bots;
}

// ---- A hero as a player of his level would have him

Rarity RarityAt(int level) {
    constexpr std::pair<int, Rarity> steps[] = {
        {85, Rarity::ULTIMATE}, {60, Rarity::LEGENDARY}, {35, Rarity::RARE}, {18, Rarity::MAGIC}};
    for (auto& [from, rarity] : steps)
        if (level >= from) return rarity;
    return Rarity::COMMON;
}

// A bot of the raid has as good gear as players bring from their journey, one piece after the other. If levels gave him
// his power instead, he would know so many more skills and masteries that he won their battles for them.
void Dress(MainCharacterData& hero, int level, bool isRaider) {
    auto generator = items::EquipmentTools::GenerateEquipmentLogic(hero.groupId);
    int ahead = isRaider ? 32 : 0;
    for (auto type : {EquipmentType::WEAPON, EquipmentType::CHEST_ARMOR, EquipmentType::HELMET, EquipmentType::PANT,
                      EquipmentType::RING, EquipmentType::AMULET}) {
        auto rolled = generator->Generate({{type, 100}}, {{RarityAt(level + ahead), 100}},
                                          {{EquipmentTier(gameRandom.Range(1, 4)), 100}}, "");
        auto piece = hero.inventoryData->AddNewEquipment(rolled);
        piece->SetEnhanceLevel(std::min((level + ahead) / 5, 20));
        hero._characterEquippedEquipmentData->EquipEquipment(type, piece->collectID);
        if (isRaider) ahead -= 3;
    }
}

// What is seen of him, and who walks beside him.
void Adorn(MainCharacterData& hero, int level) {
    constexpr int levelOfPets = 30, levelOfLooks = 50, plainCard = 340, fineCard = 341;
    if (level >= levelOfPets) {
        auto pet =
            items::GeneratePetLogic().Generate(level < 60 ? 1 : 2, *config::GetConfig<config::RandomPetConfig>(), -1);
        hero.petEquippedData->EquipPet(hero.inventoryData->AddNewPet(pet)->collectID);
    }
    auto generator = items::EquipmentTools::GenerateEquipmentLogic(hero.groupId);
    for (int pieces = level / levelOfLooks * 2; pieces > 0; --pieces) {
        auto piece = hero.inventoryData->AddNewEquipment(generator->Generate(level < 80 ? plainCard : fineCard));
        hero._characterEquippedEquipmentData->EquipEquipment(piece->configId->EquipmentType, piece->collectID);
    }
}

void SpendPoints(MainCharacterData& hero, int level) {
    using Rules = items::SkillDataUtils;
    constexpr auto preset = SkillPreset::PVE;
    hero.characterSkillData->AddSkillPointByLevel(level - 1);
    Rules::AutoGenerateActiveSkillEquippedWithCurrentLevel(hero, preset);
    auto loadout = Rules::GetSkillEquippedData(hero, preset);
    auto hasPoint = [&] { return Rules::GetSkillPointRemaining(hero, preset) > 0; };
    for (int round = 0; round < 5; ++round) {
        for (auto& skill : Rules::GetActiveSkillStatsEquipped(hero, preset))
            for (auto rune : {items::SkillRuneType::Power, items::SkillRuneType::Arcane})
                if (hasPoint() && !skill->IsMaxRuneLevel(rune, round))
                    loadout->InvestToRuneOfSkill(skill->skillId, rune, 1);
        for (auto& skill : Rules::GetListPassiveSkillAvailableWithLevel(hero.groupId, hero.subId, level))
            if (hasPoint() && !skill->IsMaxLevel(round)) loadout->InvestPassiveSkill(skill->skillId, 1);
    }
}

Ref<MainCharacterData> Grow(const Bot& bot) {
    gameRandom.Seed(bot.place * 100 + bot.group);  // the same at every build
    auto account = UserDataUtils::InitDataTest(bot.group, 1);
    auto hero = account->GetCurrentCharacterData();
    hero->displayName = bot.name;
    hero->deviceId = "Bot";
    hero->timeCreateCharacter = 0;
    hero->CountryInfo = Make<services::CountryInfo>("", bot.country, "");
    hero->SetExp(UserDataUtils::GetExpNeedToUpToLevel(bot.group, 1, bot.level));
    hero->duelArenaData->playTimeOfCurrentSeason = bot.place * 12 * 60;
    Dress(*hero, bot.level, bot.list != "arena");
    Adorn(*hero, bot.level);
    SpendPoints(*hero, bot.level);
    lobby::MasteryUtils::SetTotalMasteryLevel(std::max(0, bot.level - 15), *hero);
    hero->AddTimePlayed(bot.level * bot.level * 25);
    return hero;
}

// ---- What they have reached in a season

// The middle of the bot's division, and about as many victories as lead there.
Document ArenaProgress(int place) {
    const int stars = place * 5 - 2;
    return Document()
        .Set("s", stars)
        .Set("m", 1000 + 20 * std::max(0, place - 25))
        .Set("w", stars * 3 / 2)
        .Set("l", stars / 2);
}

// At the season's end. He raids mostly at the hardest difficulty that his level allows, and half as often at each
// easier one; some have more time for it than others.
void AddRaidProgress(Document& tree, const Bot& bot) {
    constexpr int levels[] = {0, 40, 60, 80};
    constexpr int millisecondsOfBattle = 110'000;
    const int zeal = bot.place * 37 % 100;
    int kills = 55 + zeal + (bot.level - 25) * 4 / 5;
    for (int difficulty = 4; difficulty >= 1; --difficulty) {
        if (bot.level < levels[difficulty - 1]) continue;
        const int battles = kills * 5 / 4;
        tree.Set(fmt::format("raid/config/bots/ranking/progresses/{}/{}", difficulty, bot.Id()),
                 Document().Set("bc", battles).Set("bk", kills).Set("tpt", battles * millisecondsOfBattle));
        kills /= 2;
    }
}

Document TreeOf(const std::vector<Bot>& bots) {
    Document tree;
    for (const Bot& bot : bots) {
        online::BotCharacterDataStorage storage(nullptr, online::BotId(bot.name, bot.place));
        const char* realm = bot.list == "arena" ? "arena" : "raid";
        tree.Set(fmt::format("{}/config/bots/mainCharactersData/{}", realm, bot.Id()),
                 Document::Parse(storage.SnapshotOf(*Grow(bot))));
        if (bot.list == "arena") tree.Set("arena/config/bots/progress/" + bot.Id(), ArenaProgress(bot.place));
        if (bot.list == "raid") AddRaidProgress(tree, bot);
    }
    return tree;
}

void OpenTables() {
    auto tables = Make<config::ConfigSubSystem>();
    tables->StartUp();
    auto system = Make<app::DefaultSystem>();
    system->AddSubSystem(tables);
    app::Service::Set<app::DefaultSystem>(system);
    app::Service::Set<app::GameStaticData>(Make<app::GameStaticData>());
}

}

int main(int count, char** arguments) try {
    if (count != 4) return fmt::print(stderr, "Usage: make_bots BOTS GIFT_CODES OUT\n"), 2;
    LogStream::Enable(LogLevel::Information, false);
    Time::Drive(Date(2026, 1, 1).ticks);  // or every build would roll other looks
    OpenTables();
    const std::string codes = arguments[2];
    Document seed;
    seed.Set("tree", TreeOf(ReadBots(arguments[1])));
    seed.Set("giftCodes", files::Exists(codes) ? Document::Parse(files::ReadText(codes)) : Document(Document::Map()));
    files::Write(arguments[3], seed.ToJson());
    std::filesystem::permissions(arguments[3], std::filesystem::perms(0644));  // a resource, and no player's own
    app::Service::ResetAll();
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "make_bots: {}\n", ErrorText(error));
    return 1;
}
