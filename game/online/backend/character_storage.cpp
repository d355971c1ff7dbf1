/*
 * Keeps copies of heroes in the realtime database and reads other players' copies back. Saving
 * strips a hero to what others may meet, then compresses him, marks the dictionary keys and writes
 * JSON. Reading undoes these steps in reverse and then checks, updates and limits the hero before
 * anyone gets him. The two lists of members, figures and records, steer both ways. Errors raised
 * while reading end up as a failed callback, and ids decide the path of each copy.
 */
#include "game/online/backend/character_storage.h"
#include "engine/core/text.h"
#include "engine/io/backend.h"
#include "engine/io/device.h"
#include "game/config/game_constants.h"
#include "game/config/hero_config.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/online/backend/plausibility.h"
#include "game/player_data/cloud/hero_compression.h"
#include "game/player_data/cloud/key_postfix.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/arena_data.h"
#include "game/records/items/hero_skills.h"
#include "game/records/items/inventory.h"
#include "game/records/social_data.h"
#include <tuple>

namespace online {
using player_data::UserDataUtils;

// 1048576 bytes. HeroOf holds three things against it: the text as it comes, what unpacking may
// yield, and the finished hero written out again.
static constexpr std::size_t mostOfAStranger = 1 << 20;  // as the server takes him, unpacked, and as he is kept

// ---- Ids

CharacterId::CharacterId(const std::string& text) : raw(text) {
    const auto pieces = Split(text, "_");
    // Pieces after the third are ignored. A name with "_" shifts the rest: in "dev_my_name_7" the
    // third piece is "name", which is no number, so the id is refused below.
    if (pieces.size() < 3) Raise(ErrorKind::BadData, "Incorrect format of raw character id: '" + text + "'");
    deviceId = pieces[0];
    characterName = pieces[1];
    const auto time = FindNumber<int>(pieces[2]);
    // The number must be spelled as Obtain would write it. "007" would be read as 7, and the path
    // built from it would end in "_7", another id.
    const bool isWrittenAsIdsAre = time && ToText(*time) == pieces[2];  // or it would lead to somebody else
    if (!isWrittenAsIdsAre) Raise(ErrorKind::BadData, fmt::format("Incorrect char creation time: '{}'", pieces[2]));
    characterCreationTime = *time;
}

// Tests without raising and is looser than the constructor, since it does not compare the spelling
// of the number. A true here is no promise that the constructor accepts the text.
bool IsCharacterId(const std::string& text) {
    const auto pieces = Split(text, "_");
    return pieces.size() >= 3 && FindNumber<int>(pieces[2]);
}

std::string CharacterId::Obtain() {
    // An id without a device belongs to this one. The device is filled in and stays in the object,
    // so Obtain changes what it is called on.
    if (deviceId.empty()) deviceId = device::Identifier();
    return fmt::format("{}_{}_{}", deviceId, characterName, characterCreationTime);
}

std::string BotId::Obtain() { return fmt::format("Bot_{}_{}", characterName, count); }

CharacterId GetCharacterId(const MainCharacterData& hero) {
    return {hero.deviceId.value_or(""), hero.displayName, hero.timeCreateCharacter};
}

// Looks at the prefix alone, which BotId::Obtain writes. Read uses it to choose the path before it
// tries to parse the id.
bool IsBot(const std::string& id) { return id.starts_with("Bot"); }

bool IsOthersHero(const std::string& reason) {
    // The text alone doesn't settle it: when the backend itself can say why it refused, that is
    // the reason and not another owner.
    return reason.find("PermissionDenied") != std::string::npos && !backend::WhyRefused();
}

// ---- Copies

static RealtimeDatabase::Answer TellingOutcome(MainCharacterDataStorage::Saved callback) {
    // Captured by value, as the answer may come after the caller has returned.
    return [=](const DatabaseAnswer& answer) { callback(bool(answer), OutcomeText(answer)); };
}

std::string MainCharacterDataStorage::GetCharacterId(const MainCharacterData& hero) {
    // The namespace is needed, or the name would mean this member function.
    return online::GetCharacterId(hero).Obtain();
}

std::string MainCharacterDataStorage::GetRefToCharacterData(const std::string& id) {
    return fmt::format("{}/{}", path_to_main_character_data, id);
}

std::string MainCharacterDataStorage::GetRefToBot(const std::string& id) {
    return "/arena/config/bots/mainCharactersData/" + id;
}

// What a fight and a hero's page need of a hero, beside experience and times. Nothing else is sent to others, and all
// else that a stranger sends is dropped.
using Hero = MainCharacterData;
// These lists decide what passes between players. A member added to either is copied by FighterIn
// and written by WhatOthersMeet.
static constexpr std::tuple figures{
    &Hero::groupId,    &Hero::subId, &Hero::isUseNewExpFormula,  &Hero::skillPointPurchased,
    &Hero::level,      &Hero::power, &Hero::timeCreateCharacter, &Hero::deviceId,
    &Hero::firebaseUID};
// Members listed here also go through CheckIsPlausible in CheckWhole, which those in figures do
// not.
static constexpr std::tuple records{
    &Hero::displayName,        &Hero::CountryInfo,   &Hero::inventoryData, &Hero::_characterEquippedEquipmentData,
    &Hero::characterSkillData, &Hero::pvePresetData, &Hero::pvpPresetData, &Hero::masteryData,
    &Hero::petEquippedData};

// Builds a new hero and copies the listed members into him, so what is not listed keeps its
// default. Records held by reference are shared with the source, not cloned.
static Ref<Hero> FighterIn(const Hero& copy) {
    auto hero = Make<Hero>(copy.id);
    auto take = [&](auto... member) { ((*hero.*member = copy.*member), ...); };
    std::apply(take, figures);
    std::apply(take, records);
    hero->exp = copy.exp;
    hero->AddTimePlayed(copy.totalTimePlayed2);
    // Of the arena data only the time played is taken; the rest stays as a new hero has it.
    if (copy.duelArenaData) hero->duelArenaData->playTimeOfCurrentSeason = copy.duelArenaData->playTimeOfCurrentSeason;
    return hero;
}

// What is sent of a hero: from the bag only the pets, and the gear that the hero and they wear.
static Ref<Hero> MetByOthers(const Hero& hero) {
    auto met = FighterIn(hero);
    met->level = UserDataUtils::GetCharacterLevel(hero);
    // A fresh bag, because FighterIn shares the hero's own, and filling that one would change the
    // hero who is being played.
    met->inventoryData = Make<items::InventoryData>();
    met->inventoryData->petCollectDatas = hero.inventoryData->petCollectDatas;
    for (auto& [key, item] : hero.inventoryData->equipmentCollectDatas)
        if (items::EquipmentTools::IsEquippedEquipment(hero, item->collectID))
            met->inventoryData->equipmentCollectDatas[key] = item;
    return met;
}

// Joins the JSON of the listed members into one text. Experience and time played are in neither
// list, so a change in them alone leaves the text as it was.
std::string WhatOthersMeet(const Hero& hero) {
    const auto met = MetByOthers(hero);
    std::string all;
    auto write = [&](auto... member) { ((all += json::From(*met.*member)), ...); };
    std::apply(write, figures);
    std::apply(write, records);
    return all;
}

std::string MainCharacterDataStorage::SnapshotOf(const MainCharacterData& hero) {
    // A deep copy is needed because the steps below rewrite the records, which are still shared
    // with the living hero.
    auto copy = DeepCopy(MetByOthers(hero));
    // The power is reckoned from the whole hero, not from the stripped copy. CheckPower holds the
    // reader's own reckoning against it.
    copy->power = UserDataUtils::GetCharacterTotalPower(hero);
    player_data::MainCharacterDataCompressOperation().Compress(copy);
    player_data::Appender().AppendPostfixToDictionaryKeys(copy);
    Document snapshot = Document::From(*copy);
    // The place where a derived storage can add to the document; the timestamped one sets "ts"
    // here.
    ProcessJsonObj(snapshot);
    return snapshot.ToJson();
}

void MainCharacterDataStorage::Save(const Ref<MainCharacterData>& hero, Saved callback) {
    const std::string path = GetRefToCharacterData(GetCharacterId(*hero));
    database->SetJson(path, SnapshotOf(*hero), TellingOutcome(std::move(callback)));
}

// A slot takes whatever stands there, so there might be a sword in each.
static void CheckWorn(const items::Equipments& worn) {
    auto typeOf = [](const Ref<items::EquipmentCollectData>& item) { return item->configId->EquipmentType; };
    for (auto& item : worn) {
        // Two ancients may be worn, but one of any other type: a second sword raises.
        const int most = typeOf(item) == items::EquipmentType::ANCIENT ? 2 : 1;
        if (std::ranges::count(worn, typeOf(item), typeOf) > most) Raise(ErrorKind::BadData, "too many of a kind");
    }
}

// Raises for a hero who lacks what a fight or his page needs, or has it in a form that would break them.
static void CheckWhole(const MainCharacterData& hero) {
    if (!config::GetConfig<config::HeroConfig>()->FindHeroAdvanceStats(hero.groupId, hero.subId))
        Raise(ErrorKind::BadData, "there is no such class");
    // The unsigned type matters. As signed values, the bytes of letters beyond ASCII could be
    // negative and would count as breaks, refusing such names.
    const bool hasBreaks = std::ranges::any_of(hero.displayName, [](unsigned char letter) { return letter < ' '; });
    if (hasBreaks || Length(hero.displayName) > config::GameConfig::DISPLAY_NAME_LENGTH[1])
        Raise(ErrorKind::BadData, "his name takes too much room");
    std::apply([&](auto... member) { (CheckIsPlausible(hero.*member), ...); }, records);
    CheckWorn(items::EquipmentTools::GetWornEquipments(hero));
    // A hero without a pet equipped is fine, and this check is passed over.
    if (auto pet = hero.inventoryData->GetPetCollectData(hero.petEquippedData->GetPetCollectId()))
        CheckWorn(items::EquipmentTools::GetWornEquipments(hero, *pet));
    // The results of these calls are dropped. They are made so that broken skill data fails here,
    // where Read catches it, and not later.
    hero.characterSkillData->GetPointNormal();
    for (auto preset : {items::SkillPreset::PVE, items::SkillPreset::PVP})
        hero.GetPreset(preset)->GetSkillEquippedData()->GetPointInvested();
}

// Changes the hero in place. HeroOf runs it after CheckWhole, since these steps rely on records
// that are present and well formed.
void BringUpToDate(const Ref<MainCharacterData>& hero) {
    auto preset = hero->GetPreset(items::SkillPreset::PVE);
    if (!preset->HasInited()) preset->TransferData(*hero->characterSkillData);
    lobby::MasteryUtils::ValidateMasteryData(*hero);
    items::EquipmentTools::ValidateEquipmentStat(*hero);
    items::AncientUtils::ValidateAncientSkills(*hero);
    items::AncientUtils::ValidateAncientSlot(hero);
}

// Leaves the skills that his slots take, with no more levels than the points of his own level can have bought.
static void LimitSkills(const MainCharacterData& hero) {
    const int most = items::SkillDataUtils::GetMostSkillPoints(hero);
    for (auto preset : {items::SkillPreset::PVE, items::SkillPreset::PVP}) {
        auto& loadout = *hero.GetPreset(preset)->GetSkillEquippedData();
        auto& equipped = loadout.listActiveSkillEquipped;
        // The list is emptied and each skill equipped again at the next free place. If the second
        // of three is refused, the third moves up to place 1 and no gap is left.
        for (int skillId : std::exchange(equipped, {})) loadout.EquipSkill(skillId, int(equipped.size()));
        int left = most;
        // Takes levels out of what is left. With 5 points, levels 3, 4 and 2 become 3, 2 and 0. A
        // negative level becomes 0, so it can't win points back.
        auto pay = [&](int& level) {
            level = std::clamp(level, 0, left);
            left -= level;
        };
        // The order decides who goes short: runes are paid first, then signature skills, then
        // passives. Each preset starts again with the full sum.
        for (auto& [id, runes] : loadout.activeSkillRuneData) {
            pay(runes.powerRuneLevel);
            pay(runes.arcaneRuneLevel);
            pay(runes.tacticRuneLevel);
        }
        for (auto& [id, signature] : loadout.signatureSkillLevelDatas) pay(signature.level);
        for (auto& [id, passive] : loadout.passiveSkillLevelDatas) pay(passive.level);
    }
}

// Others are chosen by the power that he says. His game has reckoned it for this very copy, maybe an older one with
// another balance; after a search told it, he may have grown.
static constexpr double mostByOtherBalance = 1.1, mostGrownSinceTold = 2;

// Accepts a reckoned power from half of what was said up to the given factor. For 1000 said and a
// factor of 1.1, that is 500 to 1100.
static void CheckPower(const MainCharacterData& hero, std::int64_t said, double most) {
    const double power = UserDataUtils::GetCharacterTotalPower(hero);
    if (power > most * double(said) || power < 0.5 * double(said)) Raise(ErrorKind::BadData, "he has another power");
}

static Ref<MainCharacterData> HeroOf(const std::string& snapshot) {
    // Tested before parsing, so an oversized text costs no more than this.
    if (snapshot.size() > mostOfAStranger) Raise(ErrorKind::BadData, "it is too large");
    auto copy = json::To<Ref<MainCharacterData>>(snapshot);
    // The reverse of SnapshotOf: the postfixes were added after compressing, so they come off
    // before unpacking.
    player_data::RemovePostfixFromDictionaryKeys(copy);
    // Unpacking has a limit of its own, as a short packed text can grow far beyond its size.
    player_data::UserDataDecompressOperation().DecompressCharacter(copy, {mostOfAStranger});
    auto hero = FighterIn(*copy);
    CheckWhole(*hero);
    BringUpToDate(hero);
    items::EquipmentTools::LimitStats(*hero);
    LimitSkills(*hero);
    // Comes after the limits, so it measures the power that the hero really has once surplus
    // skills and stats are cut.
    CheckPower(*hero, hero->power, mostByOtherBalance);
    const bool fitsRecords = json::From(hero, false).size() <= mostOfAStranger;  // where defaults are written, too
    if (!fitsRecords) Raise(ErrorKind::BadData, "he is too large to keep");
    return hero;
}

void MainCharacterDataStorage::Read(const std::string& id, Found callback, std::optional<std::int64_t> toldPower) {
    std::string path;
    try {
        // The path is built again from the parsed pieces and not from the text given, so anything
        // after the third piece is dropped. Bot ids are used as they are.
        path = IsBot(id) ? GetRefToBot(id) : GetRefToCharacterData(CharacterId(id).Obtain());
    } catch (const Error& error) {
        // This answer comes before Read returns, so callers must be ready for it by then.
        return callback(false, error.what(), nullptr);
    }
    database->Read(path, [=](const DatabaseAnswer& answer) {
        if (!answer) return callback(false, OutcomeText(answer), nullptr);
        // An empty place in the database reads as the JSON text "null", not as a failed answer.
        if (answer.json == "null") return callback(false, "Not existed", nullptr);
        Ref<MainCharacterData> hero;
        try {
            hero = HeroOf(answer.json);
            // A second, wider test against the power that the search told. For 1000 told, 500 to
            // 2000 passes.
            if (toldPower) CheckPower(*hero, *toldPower, mostGrownSinceTold);
        } catch (const std::exception& error) {
            return callback(false, "Exception: " + ErrorText(error), nullptr);
        }
        // Called outside the try block, or an exception from the callback itself would be taken
        // for a bad hero and the callback called twice.
        callback(true, "", hero);
    });
}

void TimestampMainCharacterDataStorage::ProcessJsonObj(Document& snapshot) {
    // The case is ignored, so "TS" also counts as taken. The snapshot is then saved without a
    // timestamp, and the log tells of it.
    if (!snapshot.FindIgnoringCase("ts").IsNone())
        return LogError(
            "TimestampMainCharacterDataStorage: MainCharacterData obj already contains field named 'ts'. "
            "Skip adding timestamp to this obj");
    // The ".sv" object is a placeholder of the realtime database: the server puts its own time
    // there as it writes, so the device's clock plays no part.
    snapshot.Set("ts", Document().Set(".sv", "timestamp"));
}

void BotProgressStorage::Save(const std::string& botId, const std::string& json,
                              MainCharacterDataStorage::Saved callback) {
    // The JSON is written as given, without the steps that a hero's snapshot goes through.
    database->SetJson("/arena/config/bots/progress/" + botId, json, TellingOutcome(std::move(callback)));
}

}
