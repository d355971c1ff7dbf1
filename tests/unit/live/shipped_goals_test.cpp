/*
 * Checks the shipped achievements and daily quests against the other shipped tables and the game's
 * sources, so that no goal is impossible to finish. Each goal passes through Check, which converts
 * its condition to a metric, asks IsReported whether the cookies of that condition can ever be
 * sent, and then verifies texts, icon and reward. The fixture loads the real tables first, as the
 * helpers read them through GetConfig.
 */
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/config/dungeon_config.h"
#include "game/config/dungeons/tower_config.h"
#include "game/config/items/pet_tables.h"
#include "game/config/items/rune_tables.h"
#include "game/config/monster_config.h"
#include "game/items/display/item_icons.h"
#include "game/items/equipment/craft_config.h"
#include "game/player_data/goals/achievement_logic.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/records/feature_unlocked.h"
#include <gtest/gtest.h>

using namespace engine;
using namespace config;
using player_data::ItemType;
using Cookies = std::vector<std::string>;
using Achieve = player_data::Achievement::MetricsList;
using Daily = player_data::DailyQuest::MetricsList;

namespace {

struct ShippedGoals : testing::Test {
    ShippedGoals() {
        auto system = Make<app::DefaultSystem>();
        auto tables = Make<ConfigSubSystem>();
        // The tables are loaded before the system is published as a service, so nobody can reach
        // it half filled.
        tables->ReloadWithNewConfigManager(Make<ConfigManager>());
        system->AddSubSystem(tables);
        app::Service::Set<app::DefaultSystem>(system);
    }
    // Services are shared by the whole process; without the reset this system would stay for the
    // tests that follow.
    ~ShippedGoals() override { app::Service::ResetAll(); }
};

// The id is split into group, sub id and level, and the row is looked up for one difficulty. A
// missing row and a row of another type both give false, so a mistyped id fails like an ordinary
// monster.
bool IsBoss(const std::string& id, ScenarioDifficulty difficulty) {
    const MonsterId boss(id);
    auto row = GetConfig<MonsterConfig>()->FindHeroBasicStats(boss.GroupId, boss.SubId, boss.Level, difficulty);
    return row && row->type == "boss";
}
// The first cookie is a number and the second a difficulty. `at` throws when a cookie is missing,
// which fails the test instead of reading past the end.
bool IsMap(const Cookies& place) {
    return !Dungeons()->GetListDungeons(ToNumber<int>(place.at(0)), ToEnum<ScenarioDifficulty>(place.at(1))).empty();
}
bool CanBeCrafted(const std::string& rarity) {
    return std::ranges::any_of(GetConfig<items::CraftConfig>()->GetAllCraftRecipes(),
                               [&](auto* recipe) { return recipe->type == "Equipment" && recipe->rarity == rarity; });
}
bool IsAnyOf(const std::string& text, const Cookies& known) { return std::ranges::count(known, text) > 0; }

// The game reports each metric with cookies like these.
bool IsReported(Achieve metric, const Cookies& with) {
    switch (metric) {
        case Achieve::DEFEAT_BOSS: return IsBoss(with.at(0), ToEnum<ScenarioDifficulty>(with.at(1)));
        case Achieve::DISCOVER_A_MAP:
        case Achieve::COMPLETE_A_MAP_WITH_ALL_3_STAR: return IsMap(with);
        case Achieve::UPGRADE_ANY_RUNE_OF_ANY_ACTIVE_SKILL_TO_HIGHEST_LEVEL:
            return IsAnyOf(with.at(0), {"power", "arcane", "tactic"});
        case Achieve::UPGRADE_AN_EQUIPMENT_TO_HIGHEST_LEVEL:
            // Raised to upper case before the lookup, so "rare" is accepted here; OBTAIN_AN_ITEM
            // looks its rarity up exactly as written.
            return FindEnum<items::Rarity>(ToUpper(with.at(0))) &&
                   IsAnyOf(with.at(1), {"weapon", "armor", "accessory"});
        case Achieve::WIN_ANY_TOWER_FLOOR: return GetConfig<BloodyTowerConfig>()->HasFloor(ToNumber<int>(with.at(0)));
        case Achieve::CRAFT_AN_EQUIPMENT: return CanBeCrafted(with.at(0));
        case Achieve::OBTAIN_AN_ITEM:
            return IsAnyOf(with.at(0), {"Equipment", "Pet", "Rune", "CraftingMaterial"}) &&
                   FindEnum<items::Rarity>(with.at(1));
        default: return with.empty();
    }
}
bool IsReported(Daily metric, const Cookies& with) {
    if (metric == Daily::KILL_SPECIFIC_MONSTER) return IsBoss(with.at(0), ScenarioDifficulty::NORMAL);
    return with.empty();
}
// Searches for the metric as a whole word and is true when grep exits with 0. Only .cpp files
// count, so a mention in a header is not enough. The path is relative: the test must run from the
// directory that holds `game`, or each metric looks unused.
bool IsNamedInASource(const std::string& metric) {
    return std::system(fmt::format("grep -rqw --include='*.cpp' {} game", metric).c_str()) == 0;
}

// For the random types the value is a key into their table and must exist there. For the others it
// only has to be positive.
void CheckReward(ItemType type, int value) {
    if (type == ItemType::RandomRune) EXPECT_TRUE(GetConfig<RandomRuneConfig>()->FindRandomRune(value));
    if (type == ItemType::RandomPet) EXPECT_TRUE(GetConfig<RandomPetConfig>()->GetRandomPet(value));
    EXPECT_GT(value, 0);
}

template <class Metric, class Goal>
void Check(const Goal& goal, const std::string& icon) {
    SCOPED_TRACE(goal.localizationName);
    // An assertion rather than an expectation, because `front` on an empty list is undefined.
    ASSERT_EQ(goal.PropertyItems.size(), 1u);
    auto& condition = goal.PropertyItems.front();
    const auto metric = Metric(condition.Group);
    EXPECT_TRUE(IsNamedInASource(ToText(metric))) << "nothing counts " << ToText(metric);
    EXPECT_TRUE(IsReported(metric, condition.cookies));
    // With the two equal, the goal would be complete before the player did anything.
    EXPECT_LT(condition.initValue, condition.activationValue);
    EXPECT_TRUE(app::Localization::HasTerm(goal.localizationName));
    EXPECT_TRUE(app::Localization::HasTerm(goal.localizationDescription)) << goal.localizationDescription;
    EXPECT_TRUE(items::Utils::GetAtlas(icon, items::AtlasName::ICON_ATLAS, {})) << icon;
    CheckReward(goal.RewardType(), goal.rewardValue);
}

}

TEST_F(ShippedGoals, EachCanBeAdvancedByWhatAPlayerDoes) {
    auto daily = GetConfig<DailyQuestConfig>();
    for (auto& [id, quest] : daily->quests) {
        // A daily quest has no separate icon field here; its `deed` serves as the icon name.
        Check<Daily>(*quest, quest->deed);
        if (!quest->feature.empty()) EXPECT_TRUE(FindEnum<app::FeatureName>(quest->feature)) << quest->feature;
    }
    for (auto& [id, goal] : GetConfig<JsonAchievementConfig>()->achievements) Check<Achieve>(*goal, goal->icon);

    // Quests that are enabled and tied to no feature are the ones each player can get. A master
    // quest that asks for more could be impossible for a new player: with 8 of them, a
    // `questCount` of 9 fails.
    const auto always =
        std::ranges::count_if(ValuesOf(daily->quests), [](auto& q) { return q->enable && q->feature.empty(); });
    for (auto& [id, master] : daily->masterQuests) EXPECT_LE(master->questCount, always);
}
