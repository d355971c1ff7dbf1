/*
 * Finishes rolled items for a hero class, and brings the stats of existing heroes into the ranges
 * of the tables. A new item goes from EquipmentDropLogic::Drop through the sorting of its stats to
 * the choice of a look, which for an ancient also sets the skill. Existing heroes take one of two
 * ways, both in place: Rebalance carries a stat's place in the old range over to the new one,
 * while Limit clamps values and throws out what the tables don't allow.
 */
#include "game/player_data/gear/equipment_generation.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "game/config/hero_config.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/items/pet_tables.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"
#include "game/records/items/weapon_passives.h"
#include <algorithm>

namespace items {
namespace {

EquipmentDropConfig TablesOf(HeroClass hero, const Ref<config::ConfigManager>& configManager) {
    const config::EquipmentGenerationConfig all(configManager);
    return {all.GetEquipmentGenerationConfig(hero.groupId, hero.subId),
            all.GetCosmeticEquipmentGenerationConfig(hero.groupId, hero.subId), all.GetAncientEquipmentConfig()};
}

// An ancient's look is its skill, so a preferred one decides the category too.
std::optional<std::string> CategoryOfPreferredAncient(const config::EquipmentVisualConfig& visuals,
                                                      const std::vector<VisualId>& preferred) {
    // The first ancient entry with a look decides alone. If that look is unknown or has no
    // category the answer is none, and the caller keeps the category it had.
    for (auto& entry : preferred) {
        if (entry.EquipmentType != EquipmentType::ANCIENT || entry.visualIds.empty()) continue;
        auto visual = visuals.FindEquipmentVisualInfo(EquipmentType::ANCIENT, entry.visualIds.front());
        if (!visual || visual->visualCategory.empty()) return {};
        return visual->visualCategory.front();
    }
    return {};
}

std::optional<int> TakePreferred(std::vector<VisualId>& preferred, EquipmentType type,
                                 const std::vector<int>& candidates) {
    for (auto& entry : preferred) {
        if (entry.EquipmentType != type) continue;
        // The order of the preferred list wins, not that of the candidates: from 5, 9, 7 with
        // candidates 7 and 9 it takes 9 and leaves 5, 7. The next item made with the same list can
        // then move on to 7.
        auto found = std::ranges::find_first_of(entry.visualIds, candidates);
        if (found == entry.visualIds.end()) continue;
        const int id = *found;
        entry.visualIds.erase(found);
        return id;
    }
    return {};
}

// The stat keeps its place within the range; one that had none lands near the middle.
void MoveIntoRange(EquipmentStat& stat, const config::BonusStatsValue& row) {
    const double min = row.value.at(0);
    const double max = row.value.at(1);
    // Stats are floats, so one rolled on a bound may lie a hair outside the double.
    if (stat.value >= float(min) && stat.value <= float(max)) return;
    // With an old range of 10 to 20 and a new one of 100 to 200, a 15 sits at (15 - 10) / 10 = 0.5
    // and becomes 0.5 * 100 + 100 = 150.
    const float oldMin = float(row.oldValue.at(0));
    double place = (stat.value - oldMin) / (float(row.oldValue.at(1)) - oldMin);
    // Written as a negation so that NaN fails too: an old range without width gives 0 / 0 for a
    // stat on its bound.
    if (!(place >= 0 && place <= 1)) place = gameRandom.Range(0.5f, 0.55f);
    stat.cacheValueBeforeRebalance144 = stat.value;
    stat.value = float(place * (max - min) + min);
}

// Armour and pets of older saves were rolled when defence was a fifth of today's.
void RaiseOldDefence(StatType type, float& value, float least, float most) {
    constexpr float growth = 5;
    // With a range of 100 to 200, 30 becomes 150, while 15 becomes 75 and is clamped to 100. A
    // raised value is at least the lower bound, so a later call does not raise it again.
    if (type == StatType::BONUS_DEF && value > 0 && value < least / 2) value = std::clamp(value * growth, least, most);
}

void Rebalance(const EquipmentDropConfig& tables, EquipmentConfigId& item) {
    auto& table = tables.TableOf(item.EquipmentType);
    // A table row that lacks a value raises, which ends the work on this item only; stats moved
    // before that stay moved.
    Guard(LogLevel::Error, [&] {
        if (item.MainStat.type == StatType::BONUS_DEF)
            if (auto range = tables.FindMainStatsConfigOf(item.EquipmentType, item.Tier, item.Rarity))
                RaiseOldDefence(range->Type, item.MainStat.value, range->least, range->most);
        for (auto& stat : item.Stats)
            if (auto* row = table.FindBonusStatsValue(item.Rarity, stat.type)) MoveIntoRange(stat, *row);
    });
}

// To what can be rolled: each kind of stat once, within its range, and no more than so many.
template <class Stat>
void Limit(std::vector<Stat>& stats, int most, auto findRow) {
    // The old stats are moved out and the accepted ones put back in order, so the count sees only
    // what was kept. With most at 2, the types A, A, B, C leave the first A and B.
    for (Stat& stat : std::exchange(stats, {})) {
        auto* row = findRow(stat.type);
        if (!row || std::ranges::count(stats, stat.type, &Stat::type) || int(stats.size()) >= most) continue;
        const float least = float(row->value.at(0));
        // std::clamp needs a lower bound that does not exceed the upper one, which std::max
        // ensures for any row.
        stat.value = std::clamp(stat.value, least, std::max(least, float(row->value.at(1))));
        stats.push_back(stat);
    }
}

template <class T>
void Shorten(std::vector<T>& list, int most) {
    if (int(list.size()) > most) list.resize(std::size_t(most));
}

void LimitActiveSkills(const config::WeaponActiveSkill* row, EquipmentConfigId& item) {
    const auto heroes = config::GetConfig<config::HeroConfig>();
    if (!heroes->IsActiveSkill(item.skillId)) item.skillId.clear();
    std::erase_if(item.activeSkills, [&](const ActiveSkill& skill) { return !heroes->IsActiveSkill(skill.id); });
    int most = 0;
    if (row)
        for (auto& entry : row->skillCountValues) most = std::max(most, entry.count);
    // One skill has its place in skillId, so a highest count of 3 leaves 2 in the list. The case
    // of 0 must be kept apart: it would ask for a size of -1.
    if (most == 0) item.ClearAllActiveSkills();
    else Shorten(item.activeSkills, most - 1);
}

void Limit(const EquipmentDropConfig& tables, EquipmentCollectData& owned) {
    EquipmentConfigId& item = *owned.configId;
    const auto range = tables.FindMainStatsConfigOf(item.EquipmentType, item.Tier, item.Rarity);
    // Without a row for this type, tier and rarity the main stat keeps its type but counts for
    // nothing.
    item.MainStat.value = range ? std::clamp(item.MainStat.value, range->least, range->most) : 0;
    if (range) item.MainStat.type = range->Type;
    const auto count = tables.FindBonusStatsCount(item.EquipmentType, item.Rarity);
    // A missing count means room for none, so the bonus stats all go.
    Limit(item.Stats, count ? count->most : 0,
          [&](StatType type) { return tables.TableOf(item.EquipmentType).FindBonusStatsValue(item.Rarity, type); });
    Shorten(owned.runeSlots, tables.GetMaxRuneSlotCount(item.EquipmentType, item.Rarity));
    // Unknown names go before the list is cut to one; otherwise an unknown name in front could
    // push out a valid passive.
    std::erase_if(item.passiveSkills,
                  [](const PassiveSkill& skill) { return !FindEnum<WeaponPassiveSkillName>(skill.name); });
    Shorten(item.passiveSkills, item.EquipmentType == EquipmentType::WEAPON ? 1 : 0);
    Shorten(item.ancientSkills, item.EquipmentType == EquipmentType::ANCIENT ? 1 : 0);
    owned.usedCharge = std::max(owned.usedCharge, 0);
}

void Limit(const config::PetGenerationConfig& table, PetConfigId& pet) {
    using Table = config::PetGenerationConfig;
    // The last number of a quantity row is taken as the most; an empty row lets no stat through.
    // typeOf is the member function that gives a row's type, to be compared with the stat's.
    auto limit = [](auto& stats, const std::vector<int>& quantity, const auto& rows, auto typeOf) {
        Limit(stats, quantity.empty() ? 0 : quantity.back(), [&](auto type) {
            const auto row = std::ranges::find(rows, type, typeOf);
            return row == rows.end() ? nullptr : *row;
        });
    };
    const auto mainStats = table.FindMainStats(pet.Rarity, pet.Tier);
    // There is no quantity row here: the number of main-stat rows for this rarity and tier is the
    // limit.
    limit(pet.mainStat, {int(mainStats.size())}, mainStats, &Table::MainStats::StatType);
    limit(pet.bonusStats, table.FindBonusStatQuantity(pet.Rarity).quantity, table.FindBonusStatValues(pet.Rarity),
          &Table::BonusStatValue::StatType);
    limit(pet.shareStats, table.FindShareStatQuantity(pet.Rarity).quantity, table.FindShareStatValues(pet.Rarity),
          &Table::ShareStatValue::ShareStatType);
}

// Only main defence is raised. Bonus and shared stats of a pet stay as they are.
void Rebalance(const config::PetGenerationConfig& table, PetConfigId& pet) {
    for (auto* row : table.FindMainStats(pet.Rarity, pet.Tier))
        for (auto& stat : pet.mainStat)
            if (stat.type == row->StatType())
                RaiseOldDefence(stat.type, stat.value, float(row->value.at(0)), float(row->value.at(1)));
}

}

// The members are built in the order of their declaration: tables needs hero, and edl needs
// tables. The sub id is fixed at 1.
AbsCharacterGenerateEquipmentLogic::AbsCharacterGenerateEquipmentLogic(int groupId,
                                                                       const Ref<config::ConfigManager>& configManager)
    : hero{groupId, 1},
      tables(TablesOf(hero, configManager)),
      edl(tables),
      randomEquipment(configManager->GetConfig<config::JsonRandomEquipmentConfig>()),
      visuals(configManager->GetConfig<config::EquipmentVisualConfig>()) {}

const config::RandomEquipment& AbsCharacterGenerateEquipmentLogic::Row(int randomEquipmentId) const {
    if (auto* row = randomEquipment->FindRandomEquipment(randomEquipmentId)) return *row;
    Raise(ErrorKind::MissingKey, "there is no random equipment " + ToText(randomEquipmentId));
}

Ref<EquipmentConfigId> AbsCharacterGenerateEquipmentLogic::Generate(int randomEquipmentId,
                                                                    std::vector<VisualId>* visualIdPrefer,
                                                                    const std::vector<int>& ancientIdsToAvoid) const {
    auto& row = Row(randomEquipmentId);
    auto item = edl.Drop(hero, Convert(row.GradeDropPercentages()), Convert(row.RarityDropPercentages()),
                         Convert(row.TypeDropPercentages()), row.visualCategory, ancientIdsToAvoid);
    // Asks the item for its category, not the row: for an ancient, Drop may have rewritten it to
    // name the skill it drew.
    return EquipmentTools::ValidateEquipmentHasGenerated(item, *visuals, item->GetVisualCategory(), visualIdPrefer);
}

Ref<EquipmentConfigId> AbsCharacterGenerateEquipmentLogic::Generate(
    const std::vector<config::TypeDropPercentage>& types, const std::vector<config::RarityDropPercentage>& rarities,
    const std::vector<config::GradeDropPercentage>& grades, const std::string& visualCategory) const {
    auto item = edl.Drop(hero, Convert(grades), Convert(rarities), Convert(types), visualCategory);
    return EquipmentTools::ValidateEquipmentHasGenerated(item, *visuals, item->GetVisualCategory());
}

Ref<EquipmentConfigId> AbsCharacterGenerateEquipmentLogic::CraftingRegenerate(
    int craftRandomId, const std::vector<config::TypeDropPercentage>& types,
    const std::vector<config::RarityDropPercentage>& rarities, int visualID, const std::string& visualCategory) const {
    auto item = edl.Drop(hero, Convert(Row(craftRandomId).GradeDropPercentages()), Convert(rarities), Convert(types),
                         visualCategory);
    item->SetVisualId(visualID);
    // Only the stats are sorted. The finishing step with visuals would replace the look just set.
    return EquipmentTools::ValidateEquipmentStatsHasGenerated(item);
}

const config::WeaponActiveSkill* AbsCharacterGenerateEquipmentLogic::GetWeaponActiveSkillConfig(
    const EquipmentCollectData& item) const {
    return tables.FindWeaponActiveSkill(hero.groupId, hero.subId, item.configId->EquipmentType, item.Tier(),
                                        item.Rarity());
}

const config::WeaponPassiveSkill* AbsCharacterGenerateEquipmentLogic::GetWeaponPassiveSkillConfig(
    const EquipmentCollectData& item) const {
    return tables.FindWeaponPassiveSkill(hero.groupId, hero.subId, item.configId->EquipmentType, item.Tier(),
                                         item.Rarity());
}

namespace EquipmentTools {

Ref<AbsCharacterGenerateEquipmentLogic> GenerateEquipmentLogic(int groupId) {
    if (!config::EquipmentGenerationConfig::HasTable(groupId))
        Raise(ErrorKind::BadData, "Undifnied character generate equipment logic");
    return Make<AbsCharacterGenerateEquipmentLogic>(groupId, config::GetConfigManager());
}

Ref<EquipmentConfigId> ValidateEquipmentHasGenerated(const Ref<EquipmentConfigId>& item,
                                                     const config::EquipmentVisualConfig& visuals,
                                                     const std::string& visualCategory,
                                                     std::vector<VisualId>* visualIdPrefer) {
    ValidateEquipmentStatsHasGenerated(item);
    item->visualId = GenerateVisualId(visuals, *item, visualCategory, visualIdPrefer);
    // The look may come from the preferred list and so differ from the skill rolled; the look
    // wins.
    if (item->EquipmentType == EquipmentType::ANCIENT)
        for (auto& skill : item->ancientSkills) skill.id = item->visualId;
    return item;
}

int GenerateVisualId(const config::EquipmentVisualConfig& visuals, const EquipmentConfigId& item,
                     std::string visualCategory, std::vector<VisualId>* visualIdPrefer) {
    // An ancient's preferred category replaces the given one before the candidates are listed, or
    // the preferred look might not be among them.
    if (visualIdPrefer && item.EquipmentType == EquipmentType::ANCIENT)
        visualCategory = CategoryOfPreferredAncient(visuals, *visualIdPrefer).value_or(visualCategory);
    const auto candidates = visuals.GetListEquipmentVisualAvailable(item.EquipmentType, item.Rarity, visualCategory);
    if (visualIdPrefer)
        if (auto preferred = TakePreferred(*visualIdPrefer, item.EquipmentType, candidates)) return *preferred;
    // With no look to choose from, the item keeps the one it has.
    if (candidates.empty()) return item.visualId;
    // Seeded once, at the first draw that gets here, and separate from gameRandom, so looks
    // neither follow nor disturb the rolls made with that.
    static Random looks(int(Time::Utc() / 10000));
    return candidates[looks.Range(0, int(candidates.size()))];
}

void ValidateEquipmentStat(player_data::MainCharacterData& hero) {
    if (hero.inventoryData)
        for (auto& pet : hero.inventoryData->GetAllPetCollectDatas())
            Rebalance(*config::GetConfig<config::PetGenerationConfig>(), *pet->PetConfigId);
    const auto stored = GetStoredEquipments(hero);
    // Returns before the tables are asked for, as an unknown hero class raises there.
    if (stored.empty()) return;
    auto logic = GenerateEquipmentLogic(hero.groupId);
    for (auto& item : stored) Rebalance(logic->GetEquipmentDropConfig(), *item);
}

void LimitStats(player_data::MainCharacterData& hero) {
    const auto logic = GenerateEquipmentLogic(hero.groupId);
    for (auto& item : hero.inventoryData->GetAllEquipmentCollectDatas()) {
        Limit(logic->GetEquipmentDropConfig(), *item);
        if (item->configId->EquipmentType == EquipmentType::WEAPON)
            LimitActiveSkills(logic->GetWeaponActiveSkillConfig(*item), *item->configId);
        else item->configId->ClearAllActiveSkills();
    }
    for (auto& pet : hero.inventoryData->GetAllPetCollectDatas())
        Limit(*config::GetConfig<config::PetGenerationConfig>(), *pet->PetConfigId);
}

}
}
