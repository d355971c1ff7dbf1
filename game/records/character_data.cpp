#include "game/records/character_data.h"
#include "engine/core/log.h"
#include "game/records/saturated.h"
#include <charconv>

namespace player_data {

MainCharacterData::MainCharacterData(int id) : id(id) {}

void MainCharacterData::SetCurrency(int& stored, int before, std::int64_t requested,
                                    CallbackList<int, int, std::string>& listeners, const std::string& source) {
    stored = std::max(Saturated(requested), 0);
    try {
        listeners(before, Saturated(requested), source);
    } catch (const std::exception& error) {
        LogError("{}", ErrorText(error));
    }
}
static std::int64_t Magnitude(int amount) { return std::abs(std::int64_t(amount)); }
void MainCharacterData::AddSoul(int amount, const std::string& source, RewardReason) {
    SetCurrency(soul, soul, soul + Magnitude(amount), OnSoulChanged, source);
}
void MainCharacterData::ConsumeSoul(int amount, const std::string& source, Reason) {
    SetCurrency(soul, soul, soul - Magnitude(amount), OnSoulChanged, source);
}
void MainCharacterData::AddCrystal(int amount, const std::string& source, RewardReason) {
    SetCurrency(crystal, GetCrystal(), crystal + Magnitude(amount), OnCrystalChanged, source);
}
void MainCharacterData::ConsumeCrystal(int amount, const std::string& source, Reason) {
    SetCurrency(crystal, GetCrystal(), crystal - Magnitude(amount), OnCrystalChanged, source);
}

void MainCharacterData::SetDeviceId(const std::string& newId) {
    if (deviceId.value_or("").empty()) deviceId = newId;
}

template <class T>
static Ref<T> CreatedOnUse(Ref<T>& record) {
    if (!record) record = Make<T>();
    return record;
}
Ref<shop::ShopVendorData> MainCharacterData::GetShopVendorData() { return CreatedOnUse(shopVendorData); }
Ref<shop::BundlePackageBoughtData> MainCharacterData::GetBundlePackageBoughtData() {
    return CreatedOnUse(BundlePackageBoughtData);
}
Ref<shop::LevelUpPackageBoughtData> MainCharacterData::GetOldLevelUpPackageBoughtData() {
    return CreatedOnUse(levelUpPackageBoughtData);
}
Ref<services::FacebookRewardData> MainCharacterData::GetFacebookRewardData() {
    return CreatedOnUse(facebookRewardData);
}
Ref<tutorial::TutorialData> MainCharacterData::GetTutorialData() { return CreatedOnUse(tutorialData); }
Ref<items::RandomSeedData> MainCharacterData::GetRandomSeedData() {
    randomSeedData->SetTimeCreateCharacter(timeCreateCharacter);
    return randomSeedData;
}

Ref<items::SkillAndEquipmentPresetData> MainCharacterData::GetPreset(items::SkillPreset preset) const {
    return preset == items::SkillPreset::PVP && pvpPresetData->HasInited() ? pvpPresetData : pvePresetData;
}
void MainCharacterData::SetPreset(items::SkillPreset preset, const Ref<items::SkillAndEquipmentPresetData>& data) {
    if (preset == items::SkillPreset::PVE) pvePresetData = DeepCopy(data);
    if (preset == items::SkillPreset::PVP) pvpPresetData = DeepCopy(data);
}

template <class T>
static Ref<T> Current(std::vector<Ref<T>>& subscriptions) {
    if (subscriptions.empty() ||
        (subscriptions.back()->HasBought() && subscriptions.back()->IsExpired(app::TimeUtils::CurrentTimeInSecond())))
        subscriptions.push_back(Make<T>());
    return subscriptions.back();
}
Ref<shop::SubscribePackageBoughtData> MainCharacterData::GetOldSubscriptionPackageBoughtData() {
    return Current(subscribePackageBoughtDatas);
}
Ref<shop::NewSubscribePackageBoughtData> MainCharacterData::GetNewSubscriptionPackageBoughtData() {
    return Current(newSubscribePackageBoughtDatas);
}

bool MainCharacterData::HasBoughtLevelUpPackageWithProductId(int productId) const {
    return std::any_of(levelUpPackageBoughtDatas.begin(), levelUpPackageBoughtDatas.end(),
                       [&](auto& bought) { return bought->productId == productId; });
}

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
void MainCharacterData::AddNewDailyLoginData(const Ref<live::DailyLoginData>& data) {
    auto& place = dailyLoginDatas[std::to_string(data->eventId)];
    if (!place) place = data;
}

}
