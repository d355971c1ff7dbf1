/*
 * Creates heroes from the config tables, translates between experience and level, and assembles
 * the data from which a hero's stats are computed. Creation goes in a fixed order, because later
 * steps read what earlier ones set: experience decides the level, the level decides skill points
 * and slots, and gear needs a bag to lie in. The level functions share one table per class, sorted
 * by experience. Stats and power both go through GenerateHeroDataWithEquipment, so they count the
 * same gear, pet, skills and mastery.
 */
#include "game/player_data/user_data_utils.h"
#include "engine/core/json.h"
#include "engine/core/random.h"
#include "engine/scene/assets.h"
#include "game/app/localization.h"
#include "game/config/heroes/character_tables.h"
#include "game/config/dungeon_config.h"
#include "game/config/game_constants.h"
#include "game/config/items/pet_formulas.h"
#include "game/config/items/pet_tables.h"
#include "game/config/quests/campaign_config.h"
#include "game/config/shop/shop_config.h"
#include "game/config/account/key_config.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/tutorial_config.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/goals/achievement_listeners.h"
#include "game/player_data/goals/goal_setup.h"
#include "game/records/feature_records.h"
#include "game/records/quest_data.h"
#include "game/player_data/power_calculator.h"
#include "game/records/saturated.h"
#include "game/records/items/inventory.h"
#include "game/records/progress_data.h"
#include "game/app/time_utils.h"
#include "game/player_data/skill_data_utils.h"
#include "game/records/soul_change_sources.h"

namespace player_data {

static constexpr int startingExpandLevel = 2, noSuchLevel = 9999999;

// Raises instead of returning null, so CreateCharacter can use the row unchecked, and does so
// before any hero exists. Contexts other than Demo and Free use the paid row.
static Ref<config::CharacterInitData> StartingRow(int groupId, int subId, CharacterCreationContext context) {
    auto table = config::GetConfig<config::CharacterSelectionConfig>();
    auto row = context == CharacterCreationContext::Demo   ? table->GetCharacterInitDemoData(groupId, subId)
               : context == CharacterCreationContext::Free ? table->GetCharacterInitData(groupId, subId)
                                                           : table->GetCharacterInitPaidData(groupId, subId);
    if (!row)
        Raise(ErrorKind::MissingKey, fmt::format("hero {}_{} has no starting row {}", groupId, subId, ToText(context)));
    return row;
}

static void PutOnStartingPiece(MainCharacterData& hero, int randomEquipmentId) {
    // An id that the table lacks means that there is no such piece, and the hero simply goes
    // without it.
    if (!config::GetConfig<config::JsonRandomEquipmentConfig>()->FindRandomEquipment(randomEquipmentId)) return;
    // An id that does exist, for a class that can't generate gear, is an error in the config and
    // raises.
    if (!config::EquipmentGenerationConfig::HasTable(hero.groupId))
        Raise(ErrorKind::BadData, fmt::format("Undifinied {}", hero.groupId));
    auto piece = items::EquipmentTools::GenerateEquipmentLogic(hero.groupId)->Generate(randomEquipmentId);
    items::EquipmentTools::ValidateEquipmentHasGenerated(
        piece, *config::GetConfig<config::EquipmentVisualConfig>(),
        config::EquipmentVisualAvailableInfo::EQUIPMENT_VISUAL_CATEGORY);
    // The piece goes into the bag first, because what is worn is recorded only by the collectID of
    // the bag's entry.
    auto owned = hero.inventoryData->AddNewEquipment(piece);
    hero._characterEquippedEquipmentData->EquipEquipment(piece->EquipmentType, owned->collectID);
}

static void TakeAlongStartingPet(MainCharacterData& hero, int randomPetId) {
    auto cards = config::GetConfig<config::RandomPetConfig>();
    // As with gear, an unknown id means no pet.
    if (!cards->GetRandomPet(randomPetId)) return;
    auto pet = hero.inventoryData->AddNewPet(items::GeneratePetLogic().Generate(randomPetId, *cards, -1));
    hero.petEquippedData->EquipPet(pet->collectID);
}

// The chosen value is the id of a bundle, not an index into the list. A class without bundles gets
// nothing, even if one was chosen.
static std::vector<Ref<config::BundlePackageRewardInfo>> DrawStartingBundle(const config::CharacterInitData& row,
                                                                            std::optional<int> chosen) {
    auto& bundles = row.productIdsFromShopBundle;
    if (bundles.empty()) return {};
    const int bundle = chosen ? *chosen : bundles[gameRandom.Range(0, int(bundles.size()))];
    return config::GetConfig<config::ShopConfig>()->GetBundlePackageRewardInfos(bundle);
}

// Needs the hero's bag and his record of worn gear to be in place. Only random gear and random
// pets of the bundle are handed out here; rewards of other types are passed over.
static void InitEquipment(MainCharacterData& hero, const config::CharacterInitData& row,
                          std::optional<int> chosenBundle) {
    const auto rewards = DrawStartingBundle(row, chosenBundle);
    for (int id : {row.weapon, row.helmet, row.chestArmor, row.pant, row.amulet, row.ring})
        PutOnStartingPiece(hero, id);
    // The bundle's gear comes after that of the row, so where both have a piece of one type, the
    // bundle's is equipped last.
    for (auto& reward : rewards)
        if (reward->GetItemType() == ItemType::RandomEquipment) PutOnStartingPiece(hero, reward->rewardValue);
    for (auto& reward : rewards)
        if (reward->GetItemType() == ItemType::RandomPet) TakeAlongStartingPet(hero, reward->rewardValue);
}

static Ref<items::InventoryData> StartingInventory() {
    using enum items::BoostItemType;
    // The local Ref holds the table while constants refers into it.
    const auto table = config::GetConfig<config::GameConfigConstant>();
    const auto& constants = table->config;
    auto inventory = Make<items::InventoryData>();
    inventory->IncreaseInventoryExpandLevel(startingExpandLevel);
    inventory->AddQuantityOfBoostItem(HpPotion, constants.initHpPotion);
    inventory->AddQuantityOfBoostItem(BonusExpGainTicket, constants.initExpTicket);
    inventory->AddQuantityOfBoostItem(BonusSoulGainTicket, constants.initSoulTicket);
    inventory->AddQuantityOfBoostItem(AutoTicket, constants.initAutoTicket);
    return inventory;
}

// Builds a complete hero who belongs to no account yet; the overload that takes an account adds
// him to it. The optional id picks the shop bundle for his first gear, which is otherwise drawn at
// random.
Ref<MainCharacterData> UserDataUtils::CreateCharacter(int groupId, int subId, CharacterCreationContext context,
                                                      std::optional<int> selectedSetItemId) {
    auto keys = config::GetConfig<config::KeyConfig>();
    auto row = StartingRow(groupId, subId, context);
    int exp = 0;
    // The row gives a level, but a hero stores experience, so the total needed for that level is
    // looked up. If the table lacks the level, he starts with 0.
    for (auto& step : Rows(groupId, subId))
        if (step->level == row->level) exp = step->expNeededToReachLevel;

    auto hero = Make<MainCharacterData>();
    hero->groupId = groupId;
    hero->subId = subId;
    hero->timeCreateCharacter = app::TimeUtils::CurrentTimeInSecond();
    // Has to come before the skill data at the end, which reads his level.
    hero->UpdateNewExpFormula(exp);
    hero->AddSoul(row->soul, SourceText(SoulChangeSources::DataInitialization));
    hero->AddCrystal(row->crystal, SourceText(SoulChangeSources::DataInitialization));
    hero->stamina.SetupConfig(keys->GetStaminaConfig().max, keys->GetStaminaConfig().intervalInSeconds);
    hero->videoPoint.SetupConfig(keys->GetVideoPointConfig().max, keys->GetVideoPointConfig().intervalInSeconds);

    hero->worldMapData = Make<lobby::WorldMapData>();
    hero->worldMapData->LoadDataSave(GetNodeStart());
    hero->worldMapData->ValidateWithConfig(config::Dungeons()->DungeonIds());

    // Both the bag and the record of worn gear must exist before InitEquipment puts anything on.
    hero->inventoryData = StartingInventory();
    hero->_characterEquippedEquipmentData = Make<items::CharacterEquippedEquipmentData>();

    hero->GetPreset(items::SkillPreset::PVE)->Init();
    InitEquipment(*hero, *row, selectedSetItemId);
    AddMissingProgresses(config::GetConfig<config::JsonAchievementConfig>()->properties,
                         hero->achievementData->progresses);
    AddMissingProgresses(config::GetConfig<config::CampaignConfig>()->GetAllProperties(),
                         hero->sevenDayCampaignData->progresses);

    // Comes last because it needs the level from the experience above and the PVE preset from
    // Init, whose slots it fills.
    items::SkillDataUtils::GenerateSkillDataInit(row->skillPointBonus, *hero, items::SkillPreset::PVE);
    return hero;
}

// Adds a made-up piece to the hero's bag and puts it on. The look serves twice, as the visual id
// and as the amount of its one stat.
static void DressUp(MainCharacterData& hero, items::EquipmentType type, int look) {
    const items::EquipmentStat stat{float(look), items::StatType::BONUS_ATK};
    auto piece = Make<items::EquipmentConfigId>();
    piece->FakeData(type, items::EquipmentTier::THREE, items::Rarity::ULTIMATE, stat);
    piece->SetVisualId(look);
    hero._characterEquippedEquipmentData->EquipEquipment(type, hero.inventoryData->AddNewEquipment(piece)->collectID);
}

Ref<MainCharacterData> UserDataUtils::GetTutorialMainCharacterData() {
    using enum items::EquipmentType;
    // The trip through JSON gives a copy that shares nothing with the real hero.
    // CloneMainCharacterData wouldn't do, since its copy shares the bag, and the pieces added
    // below would end up in the player's own.
    auto copy = json::To<Ref<MainCharacterData>>(json::From(CurrentHero()));
    copy->displayName = app::LocalizationText::GetString("TUT_NPC_MAX_NAME");  // the player is asked for one afterwards
    // Raised before the skills are filled in, because the slots open by level.
    copy->SetExp(999999999);
    items::SkillDataUtils::AutoGenerateActiveSkillEquippedWithCurrentLevel(*copy, items::SkillPreset::PVE);
    auto settings = Assets::Settings<config::TutorialConfig>();
    // Below 2 the copy gets no cosmetics at all, not even the wings.
    if (settings->cosmeticSetId < 2) return copy;
    for (auto type : {COSMETIC_WEAPON, COSMETIC_CHEST_ARMOR, COSMETIC_HELMET})
        DressUp(*copy, type, settings->cosmeticSetId);
    DressUp(*copy, COSMETIC_WING, settings->wingVisualId);
    return copy;
}

int UserDataUtils::GetNodeStart() {
    auto& start = config::GetConfig<config::GameConfigConstant>()->config.highestDungeonUnlockWhenInit;
    // A start node that can't be parsed falls back to 0.
    return config::Dungeons()->ParseNodeId(start).value_or(0);
}
Ref<MainCharacterData> UserDataUtils::CreateCharacter(const Ref<UserData>& account, int groupId, int subId,
                                                      CharacterCreationContext context) {
    // The hero is finished before he is added, so a missing starting row raises with the account
    // unchanged.
    auto hero = CreateCharacter(groupId, subId, context);
    account->AddCharacter(hero);
    return hero;
}
Ref<UserData> UserDataUtils::InitDataTest(int groupId, int subId) {
    auto account = Make<UserData>()->InitData();
    account->SetSelectCharacter(CreateCharacter(account, groupId, subId, CharacterCreationContext::Free)->id);
    return account;
}

// The rows must ascend in level and experience: GetExpProgress does a binary search on them, and
// others take the last row for the highest level.
const config::LevelRows& UserDataUtils::Rows(int groupId, int subId) {
    return config::GetConfig<config::HeroConfig>()->GetListUserExp(groupId, subId);
}

// Gives 0 for an account without heroes.
int UserDataUtils::GetCharacterLevelHighest(const UserData& account) {
    int highest = 0;
    for (auto& hero : account.MainCharacterCollectDatas) highest = std::max(highest, GetCharacterLevel(*hero));
    return highest;
}

// The whole part is the level and the fraction is the way to the next one. Say level 2 needs 100
// in all and level 3 needs 300, with 200 as its expToNextLevel: 150 gives 2 + 50 / 200 = 2.25.
// From the last row on, the fraction stays at 0.99, so that cutting it off still gives the highest
// level.
float UserDataUtils::GetExpProgress(int totalExp, const config::LevelRows& rows) {
    if (rows.empty()) return 0;
    auto next = std::upper_bound(rows.begin(), rows.end(), totalExp,
                                 [](int exp, auto& row) { return exp < row->expNeededToReachLevel; });
    if (next == rows.end()) return float(rows.back()->level) + 0.99f;
    // Experience below the first row is measured from that row; without this step, std::prev would
    // go before the beginning.
    if (next == rows.begin()) ++next;
    auto& row = *std::prev(next);
    if (next == rows.end()) return float(row->level) + 0.99f;
    // The step's size is stored in the row it leads to, hence next and not row. At least 1 is
    // used, so a row with 0 can't cause a division by zero.
    return float(row->level) +
           float(totalExp - row->expNeededToReachLevel) / float(std::max((*next)->expToNextLevel, 1));
}
// The reverse of GetExpProgress. For 2.25 it takes the row of level 3, which needs 300 with a step
// of 200: 300 + 50 - 200 = 150.
int UserDataUtils::ExpProgressToExp(float progress, const config::LevelRows& rows) {
    const int level = int(progress);
    // The highest level has no row after it, so its fraction is dropped and 3.99 gives just what
    // level 3 needs.
    if (!rows.empty() && level == rows.back()->level) return rows.back()->expNeededToReachLevel;
    for (auto& row : rows)
        if (row->level == level + 1)
            return row->expNeededToReachLevel + int((progress - float(level)) * float(row->expToNextLevel)) -
                   row->expToNextLevel;
    // Also the answer for an empty table or a level that has no row after it.
    return 0;
}

int UserDataUtils::GetMaxLevel(int groupId, int subId) {
    auto& rows = Rows(groupId, subId);
    return rows.empty() ? 0 : rows.back()->level;
}
int UserDataUtils::GetMaxExpReached(int groupId, int subId) {
    auto& rows = Rows(groupId, subId);
    // Without a table there is no cap on experience, although GetMaxLevel says 0.
    return rows.empty() ? INT32_MAX : rows.back()->expNeededToReachLevel;
}
int UserDataUtils::GetExpNeedToUpToLevel(int groupId, int subId, int level) {
    for (auto& row : Rows(groupId, subId))
        if (row->level == level) return row->expNeededToReachLevel;
    // Not 0, which would make a level that doesn't exist look as if it had been reached already.
    return noSuchLevel;
}

// The level is passed separately, so the data can be built for another one than the hero has.
// Skills and mastery are handed on only if he has them.
Ref<config::HeroData> UserDataUtils::GenerateHeroDataWithoutEquipment(const MainCharacterData& hero,
                                                                      int characterLevel) {
    auto data = Make<config::HeroData>(hero.groupId, hero.subId, characterLevel, config::GetConfigManager());
    if (hero.characterSkillData) data->SetCharacterSkillData(hero.characterSkillData);
    if (hero.masteryData) data->SetMasteryData(hero.masteryData);
    return data;
}

Ref<config::HeroData> UserDataUtils::GenerateHeroDataWithEquipment(const MainCharacterData& hero, int characterLevel) {
    auto data = GenerateHeroDataWithoutEquipment(hero, characterLevel);
    data->SetListEquipment(items::EquipmentTools::GetWornEquipments(hero));
    // The gear is set by now; only the pet needs these two records, so a hero without them still
    // gets data with his gear.
    if (!hero.inventoryData || !hero.petEquippedData) return data;
    // A pet that isn't found in the bag is left out without an error.
    if (auto pet = hero.inventoryData->GetPetCollectData(hero.petEquippedData->GetPetCollectId()))
        data->SetPetData(GeneratePetData(hero, pet));
    return data;
}

// The group and sub id come from the pet's visual. Its gear is looked up through the hero, since
// GetWornEquipments needs both of them.
Ref<config::PetData> UserDataUtils::GeneratePetData(const MainCharacterData& hero,
                                                    const Ref<items::PetCollectData>& pet) {
    auto& look = items::PetUtilities::GetVisual(*pet->PetConfigId);
    auto data = Make<config::PetData>(look.groupId, look.subId, 1, pet, config::GetConfigManager());
    data->SetEquipment(items::EquipmentTools::GetWornEquipments(hero, *pet));
    return data;
}

void UserDataUtils::NoteHighestStats(MainCharacterData& hero) {
    auto stats = GenerateHeroDataWithEquipment(hero, GetCharacterLevel(hero))->GetTotalStats();
    // Must be cloned before the calls to PutValue, which work on the record itself; otherwise the
    // listener would get the same values as before and after.
    const auto before = hero.highestValueData->Clone();
    hero.highestValueData->PutValue(ValueName::Attack, stats->FinalAttack());
    hero.highestValueData->PutValue(ValueName::Def, stats->FinalDef());
    hero.highestValueData->PutValue(ValueName::Hp, stats->FinalHp());
    // Called each time, even if no value has changed, so telling the two apart is left to the
    // listener.
    HeroStatsChangeListener().OnHighestValueOfHeroStatsChange(*before, *hero.highestValueData);
}

// Computed anew on each call from the stats with gear and pet at his present level; unlike
// NoteHighestStats, it leaves the hero unchanged.
int UserDataUtils::GetCharacterTotalPower(const MainCharacterData& hero) {
    auto stats = GenerateHeroDataWithEquipment(hero, GetCharacterLevel(hero))->GetTotalStats();
    return online::PowerCalculator{stats->FinalAttack(), stats->FinalDef(), stats->FinalHp()}.Calculate();
}

}
