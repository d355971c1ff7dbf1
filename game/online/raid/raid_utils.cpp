/*
 * Answers what the raid's screens ask by joining the config table with the current hero's raid
 * record. The raid and the table number difficulties differently, so a lookup by difficulty first
 * converts it through RaidTypeExtends. Season rewards depend on the milestones: the kills of all
 * players pick one, and its scale, set against the best scale, sizes the items. The remaining
 * functions roll random battle rewards, note the raid's unlocking once, and send a hero out with
 * an error popup. Nothing is cached here; hero and config are fetched again by each call that
 * needs them.
 */
#include "game/online/raid/raid_utils.h"
#include "engine/core/text.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/bag/runes/rune_utils.h"
#include "game/config/items/rune_tables.h"
#include "game/doors/boost_items.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/tower_signals.h"
#include "game/online/backend/character_id.h"
#include "game/online/raid/raid_functions.h"
#include "game/online/raid/raid_rewards.h"
#include "game/online/request_notices.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/preference_store.h"
#include "game/ui_services/common_popups.h"
#include <algorithm>
#include <limits>

namespace online {
using app::LocalizationText;
using player_data::CurrentHero;
using player_data::ItemInfo;
using player_data::ItemType;
using player_data::PreferenceStore;
using player_data::UserDataUtils;

// ---- Difficulties and their rooms

RaidDifficulty RaidTypeExtends::ConvertToRaidDifficulty(ScenarioDifficulty difficulty) {
    // The two enums lie one apart, so table value 2 becomes raid value 3. A result that
    // Difficulties doesn't list turns into Normal instead of being passed on.
    const auto converted = RaidDifficulty(int(difficulty) + 1);
    return std::ranges::count(RaidUtils::Difficulties, converted) ? converted : RaidDifficulty::Normal;
}

ScenarioDifficulty RaidTypeExtends::ConvertToScenarioDifficulty(RaidDifficulty difficulty) {
    // The input is checked before the subtraction. An unlisted difficulty therefore reads the
    // table's NORMAL rows and raises no error by itself.
    const bool isKnown = std::ranges::count(RaidUtils::Difficulties, difficulty) > 0;
    return isKnown ? ScenarioDifficulty(int(difficulty) - 1) : ScenarioDifficulty::NORMAL;
}

static ScenarioDifficulty ScenarioOf(RaidDifficulty difficulty) {
    return RaidTypeExtends::ConvertToScenarioDifficulty(difficulty);
}

Ref<RaidData> RaidUtils::GetRaidData() { return CurrentHero()->raidData; }
Ref<RaidBossConfig> RaidUtils::GetConfig() { return config::GetConfig<RaidBossConfig>(); }

// The list is never empty: the conversion yields a member of Difficulties even for an unknown
// highest value, and that member passes its own test. The order is that of Difficulties.
std::vector<RaidDifficulty> RaidUtils::GetAvailableDifficulties() {
    const auto highest = RaidTypeExtends::ConvertToRaidDifficulty(HighestDifficulty());
    std::vector<RaidDifficulty> available;
    for (RaidDifficulty difficulty : Difficulties)
        if (difficulty <= highest) available.push_back(difficulty);
    return available;
}

Ref<RaidUtils::Room> RaidUtils::GetRoom(RaidDifficulty difficulty) {
    auto table = GetConfig();
    auto room = table->GetRoomByLabAndDifficulty(table->GetConfigConstants().currentLabId, ScenarioOf(difficulty));
    // Callers such as GetBaseKill and GetMaxPotion use the room without a null test, so a missing
    // one has to stop here.
    if (!room) Raise(ErrorKind::MissingKey, "RaidBossConfig: no room for " + ToText(difficulty));
    return room;
}

int RaidUtils::GetMaxPotion(RaidDifficulty difficulty) {
    // The room is looked up only where potions are allowed, so a difficulty without potions
    // answers 0 even if the table has no room for it.
    return dungeon::RaidAllowsPotions(ScenarioOf(difficulty)) ? GetRoom(difficulty)->maxPotion : 0;
}

std::string RaidUtils::GetRaidBossRoomName(const Room& room) {
    return LocalizationText::GetString(fmt::format("RAID_ROOM_{}_{}", room.mapId, room.difficulty));
}

// ---- A hero's id online, and his power

std::string RaidUtils::GetUserId(const MainCharacterData& hero) { return GetCharacterId(hero).Obtain(); }
std::string RaidUtils::GetDefaultUserId() { return GetUserId(*CurrentHero()); }
int RaidUtils::GetPower(const MainCharacterData& hero) { return UserDataUtils::GetCharacterTotalPower(hero); }

// ---- The milestones of all players

static int KillsOfAll(RaidDifficulty difficulty) { return RaidUtils::GetRaidData()->GetGlobalKill(difficulty); }

// Finds the highest milestone already reached, whatever the order of the table. With thresholds
// 100, 500 and 1000, 700 kills give the one of 500, and 99 kills give null. The result points at
// the table's own entry, so callers must not delete it.
const RaidUtils::GlobalReward* RaidUtils::GetGlobalReward(RaidDifficulty difficulty, int globalKill) {
    const GlobalReward* reached = nullptr;
    for (auto& [key, reward] : GetConfig()->globalKillRewards)
        if (reward.GetDifficulty() == ScenarioOf(difficulty) && reward.killThreshold <= globalKill &&
            (!reached || reward.killThreshold > reached->killThreshold))
            reached = &reward;
    return reached;
}

const RaidUtils::GlobalReward* RaidUtils::GetCurrentGlobalReward(RaidDifficulty difficulty) {
    return GetGlobalReward(difficulty, KillsOfAll(difficulty));
}

const RaidUtils::GlobalReward* RaidUtils::GetMaxGlobalReward(RaidDifficulty difficulty) {
    return GetConfig()->GetMaxGlobalReward(ScenarioOf(difficulty));
}

std::vector<RaidUtils::GlobalReward> RaidUtils::GetAvailableCheckpointRewards(RaidDifficulty difficulty) {
    // This is a copy, so the filtering and sorting below leave the table as it is. The stable sort
    // keeps milestones with equal thresholds in the order they came.
    auto rewards = GetConfig()->GetGlobalRewards(ScenarioOf(difficulty));
    std::erase_if(rewards, [](auto& reward) { return reward.checkpointRewardQuantity <= 0; });
    std::ranges::stable_sort(rewards, Comparer);
    return rewards;
}

bool RaidUtils::IsReached(const GlobalReward& reward) {
    const auto difficulty = RaidTypeExtends::ConvertToRaidDifficulty(reward.GetDifficulty());
    auto data = GetRaidData();
    return IsReached(reward, data->GetGlobalKill(difficulty), data->GetProgress(difficulty).bossKilled);
}

// Both counts must suffice. With a threshold of 1000 and 5 required kills, a hero with 4 kills is
// refused even when all players together have 2000.
bool RaidUtils::IsReached(const GlobalReward& reward, int globalKill, int ownKills) {
    return globalKill >= reward.killThreshold && ownKills >= reward.minRequireKill;
}

double RaidUtils::GetRewardScale(RaidDifficulty difficulty, int globalKill) {
    if (auto* reached = GetGlobalReward(difficulty, globalKill)) return reached->rewardScale;
    // No milestone is reached yet, or the difficulty has none. In the second case the scale is 1,
    // the same fallback as in GetMaxRewardScale, so season rewards keep their full amounts.
    auto all = GetConfig()->GetGlobalRewards(ScenarioOf(difficulty));
    return all.empty() ? 1 : std::ranges::min_element(all, Comparer)->rewardScale;
}

double RaidUtils::GetMaxRewardScale(RaidDifficulty difficulty) {
    auto* most = GetMaxGlobalReward(difficulty);
    return most ? most->rewardScale : 1;
}

std::string RaidUtils::GlobalKillFormat(const GlobalReward& reward, int baseKill) {
    // The base kills are added before formatting: 12000 gives "12K", 12340 gives "12.3K" and 500
    // gives "0.5K". Rounding can still produce a zero decimal, as 12960 gives "13.0K".
    const int kills = reward.killThreshold + baseKill;
    if (kills % 1000 == 0) return fmt::format("{}K", kills / 1000);
    return fmt::format("{:.1f}K", float(kills) / 1000);
}

player_data::ItemList RaidUtils::GenerateGlobalRewards(const GlobalReward& reward) {
    const auto difficulty = RaidTypeExtends::ConvertToRaidDifficulty(reward.GetDifficulty());
    auto drops = Make<RaidDropRewardLogic>(*CurrentHero(), difficulty);
    ItemList items;
    for (auto& dropped : drops->GenerateGlobalRewards(reward)) items.push_back(dropped.ParseToItemInfo());
    return items;
}

// ---- A season's rewards

player_data::ItemList RaidUtils::GetSeasonalRewardsByGlobalProgress(RaidDifficulty difficulty, int seasonId, int rank,
                                                                    int globalKill) {
    // Table amounts are those for the best milestone. With a scale of 1.5 and a best scale of 3,
    // an entry of 100 pays 50.
    const double scale = GetRewardScale(difficulty, globalKill), most = GetMaxRewardScale(difficulty);
    auto items = GetConfig()->GetSeasonalRewardItemInfos(ScenarioOf(difficulty), seasonId, rank);
    for (auto& item : items) {
        // Crystals and souls carry their amount in value, other items in quantity. The reference
        // below makes the scaling write back to whichever field counts.
        const bool isAmount = item->type == ItemType::Crystal || item->type == ItemType::Soul;
        int& amount = isAmount ? item->value : item->quantity;
        // The lower bound keeps a small reward from vanishing at an early milestone; an entry of 0
        // comes out as 1 too.
        amount = std::max(1, ToWhole(scale * amount / most));
    }
    return items;
}

player_data::ItemList RaidUtils::GetCurrentSeasonalRewards(RaidDifficulty difficulty, int seasonId, int rank) {
    return GetSeasonalRewardsByGlobalProgress(difficulty, seasonId, rank, KillsOfAll(difficulty));
}

const RaidLeagueRankData* RaidUtils::GetUnpaidRank(RaidDifficulty first) {
    auto data = GetRaidData();
    auto difficulties = GetAvailableDifficulties();
    // The preferred difficulty is tried first, even if it isn't among the available ones. It may
    // then stand in the list twice, which changes nothing, since its first turn would already have
    // returned.
    difficulties.insert(difficulties.begin(), first);
    for (RaidDifficulty difficulty : difficulties) {
        auto* rank = data->GetPreviousRankData(difficulty);
        if (rank && rank->rank > 0 && !data->IsClaimedEndSeasonReward(difficulty)) return rank;
    }
    return nullptr;
}

// ---- A battle's

template <class T>
static Ref<ItemInfo> Rolled(const Ref<T>& item, int tableRow) {
    // The value is overwritten with the table row the item was rolled from, so the row stays known
    // after the roll.
    auto info = Make<ItemInfo>(item);
    info->value = tableRow;
    return info;
}

// Each call rolls anew, so two calls for the same reward can give different items; what is shown
// and what is granted must come from one result.
Ref<ItemInfo> RaidUtils::ConvertBattleRewardToItemInfo(const RaidBossConfig::BattleReward& reward) {
    auto info = reward.ParseToItemInfo();
    switch (info->type) {
        case ItemType::RandomPet:
            return Rolled(
                items::GeneratePetLogic().Generate(info->value, *config::GetConfig<config::RandomPetConfig>(), -1),
                info->value);
        case ItemType::RandomRune: {
            auto rune =
                items::RuneUtils::GenerateRandomRune(info->value, config::GetConfig<config::RandomRuneConfig>());
            // The amount goes onto the rune itself and the info's quantity is set to 1, so the
            // stack isn't counted twice. A reward of 5 becomes one entry whose rune has a count of
            // 5.
            rune->SetCount(reward.quantity);
            auto rolled = Rolled(rune, info->value);
            rolled->quantity = 1;
            return rolled;
        }
        case ItemType::RandomEquipment: {
            auto generator = items::EquipmentTools::GenerateEquipmentLogic(CurrentHero()->groupId);
            return Rolled(generator->Generate(info->value), info->value);
        }
        default: return info;
    }
}

// ---- The way in and out

void RaidUtils::CheckUnlockRaid() {
    auto& raid = *GetRaidData();
    // hasUnlock makes this a one-time step. Later calls return here, so a notification that was
    // cleared elsewhere isn't raised again.
    if (raid.hasUnlock || !lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::Raid)) return;
    raid.hasUnlock = true;
    PreferenceStore::SetBool(PreferenceStore::CHALLENGE_MAP_BUTTON_RAID_NOTIFY, true);
    PreferenceStore::SetBool(PreferenceStore::MAIN_SCENE_BUTTON_CHALLENGE_NOTIFY, true);
}

// The way back to the challenge map is handed to the popup as a callback, so it isn't taken before
// the popup calls it.
void RaidUtils::KickOut(StatusCode status) {
    app::SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Dispatch(
        {GetArenaErrorMessage(status), LocalizationText::BTN_OK,
         [] { app::SignalManager::Get<lobby::ShowChallengeMapPopupSignal>()->Dispatch(); }});
}

std::string RaidUtils::GetErrorMessage(StatusCode status) { return RequestErrorText("RAID_REQUEST_", status); }

Ref<raid::HttpEndPoints> RaidUtils::GetHttpEndPoints() { return raid::ConstantConfigHttpEndPoints(); }

}
