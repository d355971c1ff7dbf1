/*
 * Turns game events into metric updates on the AchievementLogic service. A listener keeps no
 * state: it picks the metric, the amount and the cookies that narrow down the goals, and hands
 * Report a closure that makes the update. Metrics add up what they get, so listeners for a reached
 * level send the difference and not the level itself.
 */
#include "game/player_data/goals/achievement_listeners.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "game/app/service.h"
#include "game/config/dungeon_config.h"
#include "game/config/hero_config.h"
#include "game/player_data/current_hero.h"
#include "game/records/progress_data.h"

namespace player_data {

using namespace Achievement;

// Look-ups that may fail belong inside the closure, where Guard catches what they throw; the same
// code ahead of the call would throw into the event itself.
void AchievementListener::Report(FunctionRef<void(AchievementLogic&)> report) {
    auto logic = app::Service::Get<AchievementLogic>();
    if (!logic) return;
    Guard(LogLevel::Error, [&] { report(*logic); });
}

void EquipmentCraftListener::OnCraft(ItemType kind, items::Rarity rarity) const {
    if (kind != ItemType::Equipment) return;
    Report([&](auto& logic) { logic.UpdateMetric(CRAFT_AN_EQUIPMENT, 1, {ToText(rarity)}); });
}

void EquipmentReforgeListener::OnReforge() const {
    Report([](auto& logic) { logic.UpdateMetric(REFORGE_AN_EQUIPMENT, 1); });
}

void EquipmentUpgradeToMaxLevelListener::OnEquipmentUpgradeToMaxLevel(items::Rarity rarity,
                                                                      items::EquipmentType type) const {
    Report([&](auto& logic) {
        // Both cookies go in small letters here, whereas the craft and obtain listeners send the
        // rarity just as ToText gives it.
        logic.UpdateMetric(UPGRADE_AN_EQUIPMENT_TO_HIGHEST_LEVEL, 1,
                           {ToLower(ToText(rarity)), ToLower(items::EquipmentTypeMethods::Group(type))});
    });
}

// The first filled reference decides the rarity. A piece of equipment or a pet counts as 1, runes
// and materials by the size of their stack, so 5 pieces of a material add 5. An item with none of
// the four, which has no rarity to report, is left out.
void ObtainItemListener::OnObtain(const ItemInfo& granted) const {
    std::string rarity;
    int quantity = 1;
    if (granted.EquipmentConfigId) rarity = ToText(granted.EquipmentConfigId->Rarity);
    else if (granted.PetConfigId) rarity = ToText(granted.PetConfigId->Rarity);
    else if (granted.Rune) {
        rarity = ToText(granted.Rune->rarity);
        quantity = granted.Rune->count();
    } else if (granted.Material) {
        rarity = ToText(granted.Material->rarity);
        quantity = granted.Material->quantity;
    } else return;
    Report([&](auto& logic) { logic.UpdateMetric(OBTAIN_AN_ITEM, quantity, {ToText(granted.type), rarity}); });
}

static bool HasAllStars(const Ref<config::Dungeon>& dungeon) {
    auto map = CurrentHero()->worldMapData;
    return map->GetNodeProgress(dungeon->id)->status == lobby::NodeStatus::THREE_STAR;
}

void DungeonWinListener::OnDungeonWon(int dungeonId) const {
    Report([&](auto& logic) {
        auto table = config::Dungeons();
        auto won = table->GetDungeonInfo(dungeonId);
        const std::vector<std::string> cookies{std::to_string(won->mapId), won->difficulty};
        if (table->GetDungeonIdOfFirstDungeonOfMap(won->mapId, won->GetDifficulty()) == won->id)
            logic.UpdateMetric(DISCOVER_A_MAP, 1, cookies);
        // Reads the saved stars of each dungeon of the map, the one just won included. Reported
        // before its stars are saved, the win that completes the map would find its own dungeon
        // short of three.
        if (std::ranges::all_of(table->GetListDungeons(won->mapId, won->GetDifficulty()), HasAllStars))
            logic.UpdateMetric(COMPLETE_A_MAP_WITH_ALL_3_STAR, 1, cookies);
    });
}

void RuneUpgradeListener::OnRuneUpgrade(const items::SkillConfigId& skill, items::SkillRuneType rune, int before,
                                        int after) const {
    Report([&](auto& logic) {
        auto stat = config::GetConfig<config::HeroConfig>()->GetCharacterActiveSkillStat(skill);
        // An upgrade that leaves the level where it was doesn't count, even at the highest level.
        if (before != after && stat->IsMaxRuneLevel(rune, after))
            logic.UpdateMetric(UPGRADE_ANY_RUNE_OF_ANY_ACTIVE_SKILL_TO_HIGHEST_LEVEL, 1, {ToLower(ToText(rune))});
    });
}

void MasteryUpgradeListener::OnMasteryUpgrade(int, int newTotalLevel) const {
    Report([&](auto& logic) {
        // Measures from what the metric already holds, not from the old level: with 12 stored and
        // a new total of 15 it adds 3. Progress that lags behind the hero is thereby caught up in
        // one step.
        logic.UpdateMetric(REACH_A_MASTERY_LEVEL, newTotalLevel - logic.GetValueByMetricId(REACH_A_MASTERY_LEVEL));
    });
}

void HeroStatsChangeListener::OnHighestValueOfHeroStatsChange(const HighestValueData& before,
                                                              const HighestValueData& after) const {
    // Only the rise is sent: a highest attack going from 120 to 150 adds 30, and a stat that
    // stayed the same adds 0.
    const auto Rise = [&](ValueName stat) { return ToWhole(after.GetValue(stat) - before.GetValue(stat)); };
    Report([&](auto& logic) {
        logic.UpdateMetric(REACH_AN_ATTACK_POWER_LEVEL, Rise(ValueName::Attack));
        logic.UpdateMetric(REACH_AN_ARMOR_LEVEL, Rise(ValueName::Def));
        logic.UpdateMetric(REACH_A_HP_LEVEL, Rise(ValueName::Hp));
    });
}

void SoulChangeListener::OnHighestValueOfSoulChange(int before, int after) const {
    Report([&](auto& logic) { logic.UpdateMetric(REACH_A_NUMBER_OF_SOUL, after - before); });
}

}
