/*
 * Works out mastery levels from experience and keeps the runes that are put aside for training. A
 * level is derived each time by walking the configured steps, and totals, stats and texts build on
 * that. The manager holds runes by rarity for one selected mastery, turns them into experience and
 * prices them in souls. SelectMastery has to come before progress or price is asked for, as both
 * dereference the selection. Experience is summed in 64 bits and narrowed through Saturated at the
 * end.
 */
#include "game/items/masteries/mastery_rules.h"
#include "game/app/localization.h"
#include "game/items/display/item_texts.h"
#include "game/items/display/number_texts.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/records/items/hero_skills.h"
#include "game/records/items/inventory.h"
#include "game/records/saturated.h"

namespace lobby {

using app::LocalizationText;
using items::RuneRarity;
using items::RuneType;
using player_data::CurrentHero;
using player_data::Saturated;

const std::vector<Ref<MasteryInfo>>& MasteryUtils::GetMasteryInfos() {
    return config::GetConfig<config::MasteryConfig>()->GetMasteryInfos();
}

const MasteryUtils::Steps& MasteryUtils::GetMasteryLevelUpInfos(const MasteryInfo& mastery) {
    return config::GetConfig<config::MasteryConfig>()->GetMasteryLevelUpInfos(mastery.id);
}

// Gives none for a level without a step, which GetStat turns into 0.
Ref<MasteryLevelUpInfo> MasteryUtils::GetMasteryLevelUpInfo(int level, const MasteryInfo& mastery) {
    for (auto& step : GetMasteryLevelUpInfos(mastery))
        if (step->level == level) return step;
    return {};
}

// Relies on the steps being in rising order, as the walk in GetMasteryLvProgress does.
int MasteryUtils::GetMasteryMaxLevel(const MasteryInfo& mastery) {
    auto& steps = GetMasteryLevelUpInfos(mastery);
    return steps.empty() ? 0 : steps.back()->level;
}

double MasteryUtils::GetStat(int level, const MasteryInfo& mastery) {
    auto step = GetMasteryLevelUpInfo(level, mastery);
    return step ? step->stat : 0;
}

// ---- Experience and levels

float MasteryUtils::GetMasteryLvProgress(std::int64_t exp, const MasteryInfo& mastery) {
    // Whole levels plus the share of the next one. Each step's need counts from the step before,
    // not from zero: with needs of 100 and 200 for levels 1 and 2, 150 experience pays for level 1
    // and leaves 50 of 200, so the result is 1.25.
    float progress = 0;
    for (auto& step : GetMasteryLevelUpInfos(mastery)) {
        const auto need = GetExpRequire(*step);
        if (exp < need) {
            progress += float(exp) / float(need);
            break;
        }
        exp -= need;
        progress = float(step->level);
    }
    // Experience beyond the last step adds nothing, and a mastery without steps stays at 0.
    return std::min(progress, float(GetMasteryMaxLevel(mastery)));
}

int MasteryUtils::GetMasteryLevel(const MasteryInfo& mastery, items::MasteryData& trained) {
    return ToWhole(GetMasteryLvProgress(trained.GetMasteryLevelData(mastery.id)->expObscuredInt, mastery));
}

int MasteryUtils::GetMasteryLevel(const MasteryInfo& mastery, const Hero& hero) {
    return GetMasteryLevel(mastery, *hero.masteryData);
}

int MasteryUtils::GetTotalMasteryLevel(const Hero& hero) {
    int total = 0;
    for (auto& mastery : GetMasteryInfos()) total += GetMasteryLevel(*mastery, hero);
    return total;
}

// Also true if no masteries are configured.
bool MasteryUtils::IsFullyTrained(const Hero& hero) {
    return std::ranges::all_of(GetMasteryInfos(),
                               [&](auto& mastery) { return IsMaxLevel(GetMasteryLevel(*mastery, hero), *mastery); });
}

// The step of the level itself is included: with needs of 100 and 200, level 2 gives 300. A level
// above the last gives the sum of all steps.
static int ExpUpTo(int level, const MasteryInfo& mastery) {
    std::int64_t exp = 0;
    for (auto& step : MasteryUtils::GetMasteryLevelUpInfos(mastery))
        if (step->level <= level) exp += step->GetExpRequire();
    return Saturated(exp);
}

// Shares the level out evenly by whole division, so 10 over three masteries trains each to 3. The
// reset is needed because AddExp adds to what is there.
void MasteryUtils::SetTotalMasteryLevel(int totalLevel, Hero& hero) {
    auto& masteries = GetMasteryInfos();
    for (auto& mastery : masteries) {
        auto record = hero.masteryData->GetMasteryLevelData(mastery->id);
        record->ResetExp();
        record->AddExp(ExpUpTo(totalLevel / int(masteries.size()), *mastery));
    }
}

// Turns a level held in the record into experience on top of what it has. The exchange sets that
// level to 0, so running this again adds nothing.
void MasteryUtils::ValidateMasteryData(Hero& hero) {
    for (auto& mastery : GetMasteryInfos()) {
        auto record = hero.masteryData->GetMasteryLevelData(mastery->id);
        if (record->levelObscuredInt >= 1)
            record->AddExp(ExpUpTo(std::exchange(record->levelObscuredInt, 0), *mastery));
    }
}

// ---- Words

MasteryUtils::StatDesc MasteryUtils::GetMasteryStatDesc(int level, const MasteryInfo& mastery) {
    const auto type = mastery.GetStatType();
    return {items::Utils::GetStatTypeLocalize(type), items::StatValueText(type, GetStat(level, mastery))};
}

std::string MasteryUtils::GetMasteryStatDescWithCharacterLevel(int masteryLevel, const MasteryInfo& mastery) {
    const auto [statType, value] = GetMasteryStatDesc(masteryLevel, mastery);
    return LocalizationText::Format("MASTERY_STAT_DESC_2", statType, value, masteryLevel);
}

std::string MasteryUtils::GetTotalLevelText(const Hero& hero) {
    return LocalizationText::Format("MASTERY_LV_FORMAT", GetTotalMasteryLevel(hero));
}

// ---- The runes that are put aside

void TrainMasteryDataManager::SelectMastery(Ref<MasteryInfo> mastery) {
    // The runes are kept by rarity alone and take their type from the selected mastery, so they
    // can't be carried over to another.
    masterySelected = std::move(mastery);
    ClearMaterial();
}

void TrainMasteryDataManager::AddMaterial(RuneType type, RuneRarity rarity) {
    if (!Takes(type)) return;
    // Adds first and cuts back to what the hero owns after: with 5 owned and 5 put aside, the
    // count goes to 6 and back to 5. The entry surely exists by the next line, and its reference
    // is taken only now because adding can move the list.
    AddMaterialData({rarity, 1});
    int& count = GetMaterialData(rarity)->Count;
    count = std::min(count, CurrentHero()->inventoryData->GetRuneCount(type, rarity));
}

void TrainMasteryDataManager::RemoveMaterial(RuneType type, RuneRarity rarity) {
    auto* entry = Takes(type) ? GetMaterialData(rarity) : nullptr;
    // The last rune takes its entry with it, and the entry's index comes from its distance to the
    // start of the list.
    if (entry && --entry->Count <= 0) materialDatas.erase(materialDatas.begin() + (entry - materialDatas.data()));
}

void TrainMasteryDataManager::AddMaterialData(const MaterialData& entry) {
    if (auto* held = GetMaterialData(entry.RuneRarity)) held->Count += entry.Count;
    else materialDatas.push_back(entry);
}

// The pointer leads into materialDatas, so it is good only until an entry is added or removed.
MaterialData* TrainMasteryDataManager::GetMaterialData(RuneRarity rarity) {
    auto found = std::ranges::find(materialDatas, rarity, &MaterialData::RuneRarity);
    return found == materialDatas.end() ? nullptr : &*found;
}

int TrainMasteryDataManager::MaterialCountOfRarity(RuneType type, RuneRarity rarity) {
    auto* entry = Takes(type) ? GetMaterialData(rarity) : nullptr;
    return entry ? entry->Count : 0;
}

// Entries can be left at 0 when the hero owns no such rune, so the sums below go through this
// filtered copy.
std::vector<MaterialData> TrainMasteryDataManager::GetMaterialDatas() const {
    auto entries = materialDatas;
    std::erase_if(entries, [](auto& entry) { return entry.Count <= 0; });
    return entries;
}

int TrainMasteryDataManager::RuneCount() const {
    int count = 0;
    for (auto& entry : GetMaterialDatas()) count += entry.Count;
    return count;
}

int TrainMasteryDataManager::GetRawMaterialsExp() const {
    std::int64_t exp = 0;
    for (auto& entry : GetMaterialDatas())
        exp += std::int64_t(MasteryUtils::ConvertToExp(entry.RuneRarity)) * entry.Count;
    return Saturated(exp);
}

// The bonus is a share of the raw experience: 0.25 on 200 gives 250.
int TrainMasteryDataManager::GetMaterialsExpWithSoulLink() const {
    const float bonus = SoulLinkUtils::GetDataManager()->GetBonus(BonusType::INCREASE_MASTERY_EXP);
    const int raw = GetRawMaterialsExp();
    return Saturated(std::int64_t(raw) + ToWhole(bonus * float(raw)));
}

// A bonus of 0 gives the progress as it stands, any other a preview; the record isn't changed.
float TrainMasteryDataManager::GetLevelProgress(int bonusExp) const {
    auto record = CurrentHero()->masteryData->GetMasteryLevelData(masterySelected->id);
    return MasteryUtils::GetMasteryLvProgress(std::int64_t(record->expObscuredInt) + bonusExp, *masterySelected);
}

// Every rune costs what the next level's step asks, even if together they would reach further. At
// progress 1.25 with 4 runes, that is four times the price of level 2. At the top the last step's
// price holds. The mastery must have a step for that level, since it is dereferenced unchecked.
int TrainMasteryDataManager::GetSoulRequire() const {
    const int next = std::min(int(GetLevelProgress(0)) + 1, MasteryUtils::GetMasteryMaxLevel(*masterySelected));
    auto step = MasteryUtils::GetMasteryLevelUpInfo(next, *masterySelected);
    return Saturated(std::int64_t(step->soulRequire) * RuneCount());
}

}
