/*
 * Gives a hero his set of records and keeps the rules by which they are read and changed. The
 * constructor makes most of them, and a few getters make theirs at the first request. Other
 * getters choose among several candidates: the running subscription, the preset for a mode, the
 * record of the current event war, the latest login calendar. What they hand out is the hero's own
 * record, so a change made through it is a change to the hero. Soul and crystal go through
 * SetCurrency, which stores the amount before it calls the listeners.
 */
#include "game/records/character_data.h"
#include "engine/core/guard.h"
#include "engine/core/lists.h"
#include "game/records/feature_unlocked.h"
#include "game/records/items/crafting_data.h"
#include "game/records/items/hero_skills.h"
#include "game/records/event_data.h"
#include "game/records/quest_data.h"
#include "game/records/progress_data.h"
#include "game/records/arena_data.h"
#include "game/records/raid_data.h"
#include "game/records/social_data.h"
#include "game/records/bought_data.h"
#include "game/records/tutorial_data.h"
#include "engine/core/log.h"
#include "game/records/saturated.h"
#include <charconv>

namespace player_data {

// Shop vendor, bundle package and Facebook reward records are left out because their getters make
// them on use. Inventory, equipped equipment, skills and world map are not made here either, so
// they stay empty until someone assigns them.
MainCharacterData::MainCharacterData(int id) : id(id) {
    equipmentLockData = Make<items::ItemLockData>();
    achievementData = Make<AchievementData>();
    highestValueData = Make<HighestValueData>();
    levelUpPackageBoughtData = Make<shop::LevelUpPackageBoughtData>();
    bloodyTowerProgressData = Make<lobby::BloodyTowerProgressData>();
    hellModeData = Make<HellModeData>();
    tutorialData = Make<tutorial::TutorialData>();
    dailyQuestData = Make<DailyQuestData>();
    CountryInfo = Make<services::CountryInfo>();
    firstTopUpBoughtData = Make<shop::FirstTopUpBoughtData>();
    featureUnlocked = Make<app::FeatureUnlockedData>();
    dungeonWatchVodData = Make<lobby::DungeonWatchVodData>();
    masteryData = Make<items::MasteryData>();
    piggyBankData = Make<shop::PiggyBankData>();
    duelArenaData = Make<online::DuelArenaData>();
    petEquippedData = Make<items::PetEquippedData>();
    firstAnniversaryQuestData = Make<live::FirstAnniversaryQuestData>();
    firstAnniversaryLoginData = Make<live::FirstAnniversaryLoginData>();
    raidData = Make<online::RaidData>();
    craftingData = Make<items::CraftingData>();
    randomSeedData = Make<items::RandomSeedData>();
    xmasEventData = Make<live::XmasEventData>();
    crystalPiggyBankData = Make<shop::PiggyBankData>();
    doubleExpBoughtData = Make<shop::DoubleExpBoughtData>();
    flashSaleEventData = Make<shop::FlashSaleEventData>();
    pvePresetData = Make<items::SkillAndEquipmentPresetData>();
    pvpPresetData = Make<items::SkillAndEquipmentPresetData>();
    sevenDayCampaignData = Make<live::CampaignData>();
    compressedData = Make<CharacterCompressedData>();
    eventWarData = Make<live::EventWarData>();
    eventLoginData = Make<live::EventLoginData>();
}

// The request comes in 64 bits, so a sum beyond the range of int arrives whole and is cut down
// here. Spending more than there is isn't refused: 30 less 50 requests -20 and stores 0, so a
// caller has to check the price first.
void MainCharacterData::SetCurrency(int& stored, int before, std::int64_t requested,
                                    CallbackList<int, int, std::string>& listeners, const std::string& source) {
    // Stored before the listeners run, so that one that asks the hero for his amount gets the new
    // one. The old amount survives in before, which was passed by value.
    stored = std::max(Saturated(requested), 0);
    Guard(LogLevel::Error, [&] { listeners(before, Saturated(requested), source); });
}
// Widened before abs, since the magnitude of the lowest int doesn't fit into an int. The 64-bit
// result also makes the callers' sums 64-bit.
static std::int64_t Magnitude(int amount) { return std::abs(std::int64_t(amount)); }
// The sign of the amount doesn't matter: 5 and -5 both add 5. The direction comes from the method
// that was called.
void MainCharacterData::AddSoul(int amount, const std::string& source) {
    SetCurrency(soul, soul, soul + Magnitude(amount), OnSoulChanged, source);
}
void MainCharacterData::ConsumeSoul(int amount, const std::string& source) {
    SetCurrency(soul, soul, soul - Magnitude(amount), OnSoulChanged, source);
}
void MainCharacterData::AddCrystal(int amount, const std::string& source) {
    SetCurrency(crystal, GetCrystal(), crystal + Magnitude(amount), OnCrystalChanged, source);
}
void MainCharacterData::ConsumeCrystal(int amount, const std::string& source) {
    SetCurrency(crystal, GetCrystal(), crystal - Magnitude(amount), OnCrystalChanged, source);
}

// A missing id and an empty one both count as not set. Once there is a text, later calls change
// nothing.
void MainCharacterData::SetDeviceId(const std::string& newId) {
    if (deviceId.value_or("").empty()) deviceId = newId;
}

// Takes the member by reference, so the new record stays with the hero and the next call returns
// the same one. With a copy of the Ref, changes by the caller would be lost to the hero.
template <class T>
static Ref<T> CreatedOnUse(Ref<T>& record) {
    if (!record) record = Make<T>();
    return record;
}
Ref<shop::ShopVendorData> MainCharacterData::GetShopVendorData() { return CreatedOnUse(shopVendorData); }
Ref<shop::BundlePackageBoughtData> MainCharacterData::GetBundlePackageBoughtData() {
    return CreatedOnUse(BundlePackageBoughtData);
}
// The constructor makes this one already; the check covers a hero whose member was emptied
// afterwards.
Ref<shop::LevelUpPackageBoughtData> MainCharacterData::GetOldLevelUpPackageBoughtData() {
    return CreatedOnUse(levelUpPackageBoughtData);
}
Ref<services::FacebookRewardData> MainCharacterData::GetFacebookRewardData() {
    return CreatedOnUse(facebookRewardData);
}
Ref<tutorial::TutorialData> MainCharacterData::GetTutorialData() { return CreatedOnUse(tutorialData); }
// The creation time is passed on at each request, because timeCreateCharacter can be set after the
// constructor made the seed record. Unlike its neighbours, this getter counts on the record being
// there.
Ref<items::RandomSeedData> MainCharacterData::GetRandomSeedData() {
    randomSeedData->SetTimeCreateCharacter(timeCreateCharacter);
    return randomSeedData;
}

// Until the PvP preset is set up, a request for it returns the PvE record itself, not a copy. A
// change made through the result then changes the PvE preset.
Ref<items::SkillAndEquipmentPresetData> MainCharacterData::GetPreset(items::SkillPreset preset) const {
    return preset == items::SkillPreset::PVP && pvpPresetData->HasInited() ? pvpPresetData : pvePresetData;
}
// The copy keeps the two presets apart: the PvE record that GetPreset returned for PvP can be
// passed back as the PvP one without both sharing it. Other preset values change nothing.
void MainCharacterData::SetPreset(items::SkillPreset preset, const Ref<items::SkillAndEquipmentPresetData>& data) {
    if (preset == items::SkillPreset::PVE) pvePresetData = DeepCopy(data);
    if (preset == items::SkillPreset::PVP) pvpPresetData = DeepCopy(data);
}

// Returns the newest running record, else an unbought one at the end of the list, else a new one
// appended there. With a dayCount of 30, a run still counts as running when 29 days have passed,
// as 30 - 29 - 1 is 0, and is over at 30. Asking can thus lengthen the list.
template <class T>
static Ref<T> Current(std::vector<Ref<T>>& subscriptions) {
    const int now = app::TimeUtils::CurrentTimeInSecond();
    auto isRunning = [&](auto& run) { return run->IsRunning(now); };
    // Not always the last one: it seemed to be over while the clock stood ahead.
    auto running = std::find_if(subscriptions.rbegin(), subscriptions.rend(), isRunning);
    if (running != subscriptions.rend()) return *running;
    // An unbought record at the end is used again, so repeated requests don't pile up empty ones.
    // A bought one that is over has to stay as it is, and the next purchase gets its own record.
    if (subscriptions.empty() || subscriptions.back()->HasBought()) subscriptions.push_back(Make<T>());
    return subscriptions.back();
}
Ref<shop::SubscribePackageBoughtData> MainCharacterData::GetOldSubscriptionPackageBoughtData() {
    return Current(subscribePackageBoughtDatas);
}
Ref<shop::NewSubscribePackageBoughtData> MainCharacterData::GetNewSubscriptionPackageBoughtData() {
    return Current(newSubscribePackageBoughtDatas);
}

// Doesn't look for an earlier purchase of the same product; a second one gets its own record with
// its own claimed levels.
void MainCharacterData::BoughtNewLevelUpPackage(int productId) {
    levelUpPackageBoughtDatas.push_back(Make<shop::NewLevelUpPackageBoughtData>(productId));
}
Ref<shop::NewLevelUpPackageBoughtData> MainCharacterData::GetLatestLevelUpPackageBought() const {
    return levelUpPackageBoughtDatas.empty() ? nullptr : levelUpPackageBoughtDatas.back();
}
// Looks at the list alone; the package in levelUpPackageBoughtData carries no product id and isn't
// considered.
bool MainCharacterData::HasBoughtLevelUpPackageWithProductId(int productId) const {
    return std::any_of(levelUpPackageBoughtDatas.begin(), levelUpPackageBoughtDatas.end(),
                       [&](auto& bought) { return bought->productId == productId; });
}

// An id stored in the hero goes before the one from currentEventWarId, which is asked when the
// stored one is empty and the function was set. If both give nothing, the single record
// eventWarData is used.
Ref<live::EventWarData> MainCharacterData::GetEventWarData() {
    const bool askTable = eventWarLastestId.empty() && currentEventWarId;
    const std::string eventId = askTable ? currentEventWarId() : eventWarLastestId;
    if (eventId.empty()) return CreatedOnUse(eventWarData);
    // A reference to the place in the map, which is created empty for a new id. Assigning to it is
    // what stores the new record.
    auto& joined = eventWarDatas[eventId];
    if (!joined) joined = Make<live::EventWarData>(eventId);
    return joined;
}
// Goes through GetEventWarData, so even reading the tokens can create the event's record.
int MainCharacterData::EventWarToken() { return GetEventWarData()->tokenData.token; }
void MainCharacterData::AddEventWarToken(int token, const std::string&) {
    GetEventWarData()->tokenData.AddToken(token);
}
Ref<live::DailyChallengeData> MainCharacterData::GetDailyChallengeData() {
    return GetEventWarData()->dailyChalllengeData;
}
// Filed under the record's own eventId. The first record of an event stays, so tokens and claims
// collected in it aren't replaced.
void MainCharacterData::AddNewEventWarData(const Ref<live::EventWarData>& data) {
    if (!IsJoinedEventWar(data->eventId)) eventWarDatas[data->eventId] = data;
}
// The record in eventWarData isn't among them; GetOldEventWarData returns that one.
std::vector<Ref<live::EventWarData>> MainCharacterData::GetAllEventWarDatas() const { return ValuesOf(eventWarDatas); }

// Keys are compared as numbers, since as text "10" sorts before "9". With the keys 9 and 10 the
// calendar of 10 is returned. A key that doesn't start with a number leaves -1 and is passed over.
Ref<live::DailyLoginData> MainCharacterData::GetDailyLoginData() const {
    int latest = -1;
    Ref<live::DailyLoginData> found;
    for (auto& [key, calendar] : dailyLoginDatas) {
        int number = -1;
        std::from_chars(key.data(), key.data() + key.size(), number);
        if (number > latest) {
            latest = number;
            found = calendar;
        }
    }
    return found;
}
// An existing calendar with the same eventId stays, so adding it again doesn't undo its progress.
void MainCharacterData::AddNewDailyLoginData(const Ref<live::DailyLoginData>& data) {
    auto& place = dailyLoginDatas[std::to_string(data->eventId)];
    if (!place) place = data;
}

// Any type other than SOUL gets the crystal bank.
Ref<shop::PiggyBankData> MainCharacterData::GetPiggyBankData(shop::PiggyBankType type) const {
    return type == shop::PiggyBankType::SOUL ? piggyBankData : crystalPiggyBankData;
}

}

// Belongs to the extern template in the header: other files use this instantiation rather than
// making their own. It stands here, where the headers of the records are included.
template const engine::Type* engine::TypeOf<player_data::MainCharacterData>();
