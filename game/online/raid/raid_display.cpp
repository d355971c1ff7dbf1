// How the raid's screens show seasons and ranks.
#include "engine/ui/widgets.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/items/display/item_icons.h"
#include "game/online/arena/arena_state.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"

namespace online {
using app::LocalizationText;
using items::Utils::UpdateIcon;

static constexpr const char* icons = items::AtlasName::ICON_ATLAS;

// ---- Seasons

static int NameGroup(int seasonCount) { return (seasonCount - 1) / 4 % RaidUtils::CYCLE + 1; }
static int PlaceInGroup(int seasonCount) { return seasonCount != 0 && seasonCount % 4 == 0 ? 4 : seasonCount % 4; }

int RaidUtils::CurrentSeason() { return app::Service::Get<RaidCurrentSeasonDataManager>()->GetSeasonalCode(); }

std::string RaidUtils::GetCurrentSeasonName(int seasonCount) {
    const std::string name = LocalizationText::GetString(fmt::format("RAID_SEASON_{}_NAME", NameGroup(seasonCount)));
    return name + " " + ArenaUtilities::ToRoman(PlaceInGroup(seasonCount));
}
std::string RaidUtils::GetPreviousSeasonName() { return GetCurrentSeasonName(CurrentSeason() - 1); }

void RaidUtils::GetSeasonIcon(const Ref<Sprite>& sprite, int seasonCount) {
    UpdateIcon(sprite, fmt::format("icon_season_{}", PlaceInGroup(seasonCount)), icons);
}
void RaidUtils::GetSeasonBg(const Ref<Sprite>& sprite, int seasonCount) {
    UpdateIcon(sprite, fmt::format("icon_raid_seasonBg_{}", NameGroup(seasonCount)), icons);
}

void RaidUtils::GetCurrentSeasonIcon(const Ref<Sprite>& sprite) { GetSeasonIcon(sprite, CurrentSeason()); }
void RaidUtils::GetPreviousSeasonIcon(const Ref<Sprite>& sprite) { GetSeasonIcon(sprite, CurrentSeason() - 1); }
void RaidUtils::GetCurrentSeasonBg(const Ref<Sprite>& sprite) { GetSeasonBg(sprite, CurrentSeason()); }
void RaidUtils::GetPreviousSeasonBg(const Ref<Sprite>& sprite) { GetSeasonBg(sprite, CurrentSeason() - 1); }

// ---- Ranks

static std::string RankIcon(int rank) {
    if (rank < 1) return "raid_unrank";
    auto row = RaidUtils::GetConfig()->GetSeasonalRankRewardValue(ScenarioDifficulty::NORMAL,
                                                                  RaidUtils::CurrentSeason(), rank);
    return row && !row->IsLastRank() ? fmt::format("raid_rank_{}", row->lowestRank) : "raid_rank_default";
}

void RaidUtils::GetRaidRankIcon(int rank, const Ref<Sprite>& sprite) {
    UpdateIcon(sprite, RankIcon(rank), icons);
    sprite->MakeNative();
}

void RaidUtils::GetRaidRankName(int rank, const Ref<Label>& label) {
    label->text = rank < 1 ? LocalizationText::GetString("RAID_UNRANK") : std::to_string(rank);
    label->gameObject->SetLocalPosition({0, -7, 0});
}

}
