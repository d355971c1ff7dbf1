/*
 * Decides whether a feature is open for the selected hero and words what he still lacks. A Gate
 * joins the feature's table row with its remote override, and the questions about opening, level
 * and dungeon each build one anew. IsUnlockFeature checks more than the level and dungeon texts
 * tell: the row must exist and be enabled, and the account's highest hero level must suffice.
 */
#include "game/doors/feature_unlock.h"
#include "engine/core/text.h"
#include "game/app/service.h"
#include "game/config/dungeon_config.h"
#include "game/config/remote/remote_settings.h"
#include "game/items/display/place_texts.h"
#include "game/player_data/user_data_utils.h"
#include "game/player_data/world_map_utils.h"

namespace lobby {
namespace {

using player_data::UserDataUtils;

const config::Tables<FeatureUnlockConfig> tables;

// This is a text in the table, not a missing value: an empty Gate::dungeon means that no
// requirement is known, while this text means that none is made.
constexpr std::string_view noDungeon = "NULL";

// Features not listed here cannot be overridden; GetUnlockRemoteConfig answers nullopt for them.
constexpr std::pair<FeatureName, const char*> overrideKeys[] = {
    {FeatureName::GiftCode, "giftcode_enable"},
    {FeatureName::FlashSaleEvent, "flashsale_unlock"},
    {FeatureName::Crafting, "craft_unlock"},
    {FeatureName::CardShop, "card_shop_unlock"},
    {FeatureName::Vendor, "vendor_unlock"},
    {FeatureName::Gallery, "gallery_unlock"},
    {FeatureName::Pet, "pet_unlock"},
    {FeatureName::Rune, "rune_unlock"},
    {FeatureName::Achivement, "achivement_unlock"},
    {FeatureName::Store, "store_unlock"},
    {FeatureName::Tower, "tower_unlock"},
    {FeatureName::Arena, "arena_unlock"},
    {FeatureName::Raid, "raid_unlock"},
    {FeatureName::DailyChallenge, "dc_unlock"},
};

// A feature's row with its override laid over it.
struct Gate {
    Gate(FeatureName feature, const FeatureUnlockConfig& table) : row(table.GetFeatureUnlockInfo(feature)) {
        // A disabled row keeps neverLevel and no dungeon, and is left before the override is read,
        // so a remote setting cannot open it.
        if (row && !row->enable) return;
        if (row) {
            level = row->levelRequire;
            dungeon = row->dungeonRequire;
        }
        const auto override = FeatureUtils::GetUnlockRemoteConfig(feature);
        // Each half counts by itself. Over a row with level 5, "0|NULL" keeps the 5 and drops the
        // dungeon, while "8|2_7_NORMAL" replaces both.
        if (override && override->levelRequire > 0) level = override->levelRequire;
        if (override && !override->dungeonRequire.empty()) dungeon = override->dungeonRequire;
    }

    Ref<FeatureUnlockInfo> row;
    int level = FeatureUtils::neverLevel;
    std::optional<std::string> dungeon;
};

}

Ref<FeatureUnlockInfo> FeatureUnlockConfig::GetFeatureUnlockInfo(FeatureName feature) const {
    // Rows are matched by the enumerator's text, so a row has to spell it the same way, Achivement
    // included. The map's key plays no part, and the first match wins.
    const std::string name = ToText(feature);
    for (auto& [key, row] : features)
        if (row->featureName == name) return row;
    return {};
}

FeatureUnlockRemoteConfig::FeatureUnlockRemoteConfig(int levelRequire, std::string dungeonRequire)
    : levelRequire(levelRequire), dungeonRequire(std::move(dungeonRequire)) {}

FeatureUnlockRemoteConfig::FeatureUnlockRemoteConfig(std::string text) {
    std::erase(text, ' ');
    const auto parts = Split(text, "|");
    // With fewer than two parts or an unreadable level both fields keep their defaults, which
    // override nothing; a good dungeon after a bad level is dropped too.
    if (parts.size() < 2) return;
    const auto level = FindNumber<int>(parts[0]);
    if (!level) return;
    levelRequire = *level;
    dungeonRequire = parts[1];
}

bool FeatureUtils::IsUnlockFeature(FeatureName feature) {
    return IsUnlockFeature(feature, *app::Service::Get<player_data::UserData>(), *config::GetConfigManager());
}

bool FeatureUtils::IsUnlockFeature(FeatureName feature, const player_data::UserData& account,
                                   config::ConfigManager& tables) {
    const Gate gate(feature, *tables.GetConfig<FeatureUnlockConfig>());
    // This has to come first: only with an enabled row is gate.dungeon sure to hold the value that
    // is dereferenced below. An override without a row does not open the feature either.
    if (!gate.row || !gate.row->enable) return false;
    auto hero = account.GetCurrentCharacterData();
    if (UserDataUtils::GetCharacterLevel(*hero) < gate.level) return false;
    if (UserDataUtils::GetCharacterLevelHighest(account) < gate.row->highestLevelRequire) return false;
    if (gate.dungeon == noDungeon) return true;
    int nodeId = 0;
    WorldMapUtils::ParseToNodeId(*gate.dungeon, nodeId);
    return hero->worldMapData->HasCleared(nodeId);
}

bool FeatureUtils::IsQuestUnlocked(const player_data::UserData& account, config::ConfigManager& tables) {
    const bool login = IsUnlockFeature(FeatureName::DailyLogin, account, tables);
    const bool quests = IsUnlockFeature(FeatureName::Mission, account, tables);
    const bool achievements = IsUnlockFeature(FeatureName::Achivement, account, tables);
    return login || quests || achievements;
}

int FeatureUtils::GetLevelUnlock(FeatureName feature) { return Gate(feature, *GetConfig()).level; }
bool FeatureUtils::IsEnoughLevel(FeatureName feature) {
    return UserDataUtils::GetCurrentCharacterLevel() >= GetLevelUnlock(feature);
}

FeatureUnlockMapInfo FeatureUtils::GetMapUnlock(FeatureName feature) {
    const Gate gate(feature, *GetConfig());
    if (gate.dungeon == noDungeon) return {.unlocked = true};
    int nodeId = 0;
    // A disabled feature has no dungeon here, and a text that cannot be parsed gives none either.
    // Both end as dungeonId -1 with unlocked false, so they are not mistaken for a feature that
    // asks for no dungeon.
    if (gate.dungeon && WorldMapUtils::ParseToNodeId(*gate.dungeon, nodeId)) return {.dungeonId = nodeId};
    return {};
}

static Ref<config::Dungeon> RequiredDungeon(FeatureName feature) {
    const auto required = FeatureUtils::GetMapUnlock(feature);
    if (required.unlocked) return {};
    return config::Dungeons()->GetDungeonInfo(required.dungeonId);
}

std::string FeatureUtils::GetMapUnlockPlace(FeatureName feature) {
    auto dungeon = RequiredDungeon(feature);
    return dungeon ? fmt::format("{}-{}", dungeon->mapId, dungeon->nodeOrder) : "";
}

std::string FeatureUtils::GetMapUnlockName(FeatureName feature) {
    auto dungeon = RequiredDungeon(feature);
    if (!dungeon) return {};
    return fmt::format("{} {} {}", GetMapUnlockPlace(feature), items::Utils::GetNodeName(*dungeon),
                       items::Utils::GetDifficultyName(dungeon->GetDifficulty()));
}

std::optional<FeatureUnlockRemoteConfig> FeatureUtils::GetUnlockRemoteConfig(FeatureName feature) {
    const std::string key = GetRemoteConfigKey(feature);
    if (key.empty()) return std::nullopt;
    return FeatureUnlockRemoteConfig(config::FirebaseRemoteConfigUtils::GetString(key));
}

std::string FeatureUtils::GetRemoteConfigKey(FeatureName feature) {
    for (auto& [name, key] : overrideKeys)
        if (name == feature) return key;
    return {};
}

Ref<FeatureUnlockConfig> FeatureUtils::GetConfig() { return config::GetConfig<FeatureUnlockConfig>(); }

}
