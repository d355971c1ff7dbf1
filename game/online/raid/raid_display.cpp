// How the raid's screens show seasons and ranks.
#include "engine/ui/widgets.h"
#include "game/items/display/item_icons.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/season_names.h"

namespace online {
using app::LocalizationText;
using items::Utils::UpdateIcon;

static constexpr const char* icons = items::AtlasName::ICON_ATLAS;

// ---- Seasons

int RaidUtils::CurrentSeason() { return SeasonOfRaid()->GetSeasonalCode(); }

// CYCLE is handed on here and in GetSeasonBg, so a season's name and its ground follow the same
// cycle.
std::string RaidUtils::GetCurrentSeasonName(int seasonCount) { return SeasonName("RAID", seasonCount, CYCLE); }
std::string RaidUtils::GetPreviousSeasonName() { return GetCurrentSeasonName(CurrentSeason() - 1); }

// The picture is chosen by PlaceInGroup, while GetSeasonBg goes by NameGroup: emblem and ground
// change by different rules.
void RaidUtils::GetSeasonIcon(const Ref<Sprite>& sprite, int seasonCount) {
    UpdateIcon(sprite, fmt::format("icon_season_{}", PlaceInGroup(seasonCount)), icons);
}
void RaidUtils::GetSeasonBg(const Ref<Sprite>& sprite, int seasonCount) {
    UpdateIcon(sprite, fmt::format("icon_raid_seasonBg_{}", NameGroup(seasonCount, CYCLE)), icons);
}

void RaidUtils::GetCurrentSeasonIcon(const Ref<Sprite>& sprite) { GetSeasonIcon(sprite, CurrentSeason()); }
void RaidUtils::GetPreviousSeasonIcon(const Ref<Sprite>& sprite) { GetSeasonIcon(sprite, CurrentSeason() - 1); }
void RaidUtils::GetCurrentSeasonBg(const Ref<Sprite>& sprite) { GetSeasonBg(sprite, CurrentSeason()); }
void RaidUtils::GetPreviousSeasonBg(const Ref<Sprite>& sprite) { GetSeasonBg(sprite, CurrentSeason() - 1); }

// ---- Ranks

static std::string RankIcon(int rank) {
    // Ranks count from 1, so anything lower means unranked and needs no look into the table.
    if (rank < 1) return "raid_unrank";
    // The rows of the current season on NORMAL decide, whichever season or difficulty the rank was
    // earned in.
    auto row = RaidUtils::GetConfig()->GetSeasonalRankRewardValue(ScenarioDifficulty::NORMAL,
                                                                  RaidUtils::CurrentSeason(), rank);
    // All ranks of a row share one picture: a lowestRank of 10 gives "raid_rank_10". The last row,
    // or a rank without a row, gets the default.
    return row && !row->IsLastRank() ? fmt::format("raid_rank_{}", row->lowestRank) : "raid_rank_default";
}

void RaidUtils::GetRaidRankIcon(int rank, const Ref<Sprite>& sprite) {
    UpdateIcon(sprite, RankIcon(rank), icons);
    // After the icon, since the native size is that of the picture now set.
    sprite->MakeNative();
}

void RaidUtils::GetRaidRankName(int rank, const Ref<Label>& label) {
    label->text = rank < 1 ? LocalizationText::GetString("RAID_UNRANK") : std::to_string(rank);
    // Set for words and numbers alike, so any earlier position of the label is lost.
    label->gameObject->SetLocalPosition({0, -7, 0});
}

}
