/*
 * Serves the arena's rewards: for taking part, for the rank in a season and for a promotion.
 * OnMapValue sorts the participation rows and reads the season sheets into two maps by season, one
 * with the ids of the rewards and one with their quantities. The season look-ups join the two by
 * tier and rank and turn the pair into items, leaving out what has no quantity; a promotion
 * carries both in one row. Returned pointers lead into the table's own rows, so the table must
 * stay alive while they are used.
 */
#include "game/config/dungeons/arena_config.h"
#include "engine/core/log.h"
#include "game/config/reading/enum_parse.h"
#include "game/config/reading/row_reader.h"
#include "game/config/reading/rows.h"

namespace config {
using player_data::ItemInfo;
using player_data::ItemList;
using player_data::ItemType;

static const Tables<ArenaConfig> tables;

static ArenaTier TierOf(std::string_view name) { return EnumParseUtils::Parse(name, ArenaTier::BRONZE); }

ArenaTier ArenaConstantConfig::GetTierEnableRune() const {
    return FindEnum<ArenaTier>(tierEnableRune).value_or(ArenaTier::CHAMPION);
}
ArenaTier SeasonalRankRow::GetRankTier() const { return TierOf(tier); }
ArenaTier PromotionRankRewardValue::GetRankTier() const { return TierOf(tier); }
online::RuneType ArenaRuneInfo::GetRuneType() const { return EnumParseUtils::Parse(runeType, online::RuneType::POWER); }

ItemList ArenaDailyRewardInfo::GetItemInfos() const {
    ItemList items;
    const std::pair<const std::string&, int> slots[] = {
        {itemType1, itemValue1}, {itemType2, itemValue2}, {itemType3, itemValue3}};
    for (auto& [name, value] : slots) {
        // An empty or unknown type is skipped, so a row may fill fewer than three slots. The value
        // goes in as the item's id, with a quantity of 1.
        const ItemType type = name.empty() ? ItemType::Invalid : EnumParseUtils::Parse(name, ItemType::Invalid);
        if (type != ItemType::Invalid) items.push_back(Make<ItemInfo>(type, value, 1));
    }
    return items;
}

// ---- Mapping

template <class Row>
static void ReadSeasons(std::string_view content, std::string_view prefix, std::map<int, std::vector<Row>>& seasons) {
    ReadNumberedSheets<Row>(content, prefix, [&](int season, std::vector<Row> rows) {
        auto& all = seasons[season];
        // Appended, so rows that arrive for a season in several parts are all kept.
        all.insert(all.end(), rows.begin(), rows.end());
    });
    // Rows with rank 0 go last, as false sorts before true: the ranks 0, 2, 1 become 1, 2, 0.
    for (auto& [season, rows] : seasons)
        std::ranges::stable_sort(rows, {}, [](const Row& row) { return std::pair(row.rank == 0, row.rank); });
}

void ArenaConfig::OnMapValue(std::string_view content) {
    arenaDailyRewardInfos = SortedBy(&ArenaDailyRewardInfo::participate, dailyRewards);
    ReadSeasons(content, "seasonalRewardsId_", dictSeasonalRankRewardId);
    ReadSeasons(content, "seasonalRewardsValue_", dictSeasonalRankRewardValue);
}

// Raises at the first mismatch. OnMapValue doesn't call it, so reading a table doesn't include
// this check.
void ArenaConfig::CheckError() const {
    auto fail = [](const std::string& text) { Raise(ErrorKind::BadData, text); };
    for (auto& [key, row] : dailyRewards)
        if (row.GetItemInfos().empty()) fail(fmt::format("Not found reward for participate {}", row.participate));
    for (auto& [season, values] : dictSeasonalRankRewardValue) {
        auto ids = dictSeasonalRankRewardId.find(season);
        if (ids == dictSeasonalRankRewardId.end() || ids->second.size() != values.size()) fail("Not found reward Id");
        for (auto& value : values) {
            // Compares the tier's text, while GetSeasonalRankRewardValue compares the parsed tier,
            // so the spelling must agree in both sheets to pass here.
            auto belongs = [&](auto& id) { return id.tier == value.tier && id.rank == value.rank; };
            if (std::ranges::none_of(ids->second, belongs))
                fail(fmt::format("Not found reward {} {}", value.tier, value.rank));
        }
    }
}

// ---- Of a duel

std::vector<Ref<ArenaRuneInfo>> ArenaConfig::GetArenaRuneInfos() const { return ValuesOf(runes); }

ArenaScalePowerByTierInfo ArenaConfig::GetArenaScalePowerByTierInfo(ArenaTier tier) const {
    auto* row = FindWhere(scalePowerByTier, [&](auto& info) { return info.GetArenaTier() == tier; });
    // A tier without a row gets a default-made one, so the caller needs no null check.
    return row ? *row : ArenaScalePowerByTierInfo();
}

const ArenaDailyRewardInfo* ArenaConfig::GetArenaDailyRewardInfo(int participate) const {
    // Only an exact number is found: with rows for 5 and 10, asking for 7 gives null.
    auto found = std::ranges::find(arenaDailyRewardInfos, participate, &ArenaDailyRewardInfo::participate);
    return found == arenaDailyRewardInfos.end() ? nullptr : &*found;
}

// ---- Of a season

const ArenaConfig::SeasonalValues& ArenaConfig::GetSeasonalRankRewardValues(int seasonId) const {
    return RowsOfSeason(dictSeasonalRankRewardValue, seasonId);
}
const ArenaConfig::SeasonalIds& ArenaConfig::GetSeasonalRankRewardIds(int seasonId) const {
    return RowsOfSeason(dictSeasonalRankRewardId, seasonId);
}

ArenaConfig::SeasonalValues ArenaConfig::GetArenaLeagueRewards(ArenaTier tier, int seasonId) const {
    SeasonalValues rows = GetSeasonalRankRewardValues(seasonId);
    std::erase_if(rows, [&](auto& row) { return row.GetRankTier() != tier; });
    return rows;
}

const SeasonalRankRewardId* ArenaConfig::GetSeasonalRankRewardValue(const SeasonalRankRewardValue& value,
                                                                    int seasonId) const {
    for (auto& id : GetSeasonalRankRewardIds(seasonId))
        if (id.GetRankTier() == value.GetRankTier() && id.rank == value.rank) return &id;
    return nullptr;
}

namespace {

struct Cards {
    ItemType type;
    int id, quantity;
};
ItemList ItemsOf(std::initializer_list<Cards> cards, int crystal) {
    ItemList items;
    for (auto& [type, id, quantity] : cards)
        if (quantity > 0) items.push_back(Make<ItemInfo>(type, id, quantity));
    // Crystals have their amount in the id's place and a quantity of 1, so 200 crystals are one
    // item with the id 200.
    if (crystal > 0) items.push_back(Make<ItemInfo>(ItemType::Crystal, crystal, 1));
    return items;
}

// The row of a champion's rank; the last for one whose rank isn't known.
int BracketOf(int rank) {
    // Ranks share rows: 2 stays 2, 7 goes to row 10, 11 to row 50, and both 51 and 0 to row 51.
    if (rank < 1) return 51;
    if (rank <= 3) return rank;
    if (rank <= 10) return 10;
    return rank <= 50 ? 50 : 51;
}

}

ItemList ArenaConfig::GetItemInfos(const SeasonalRankRewardValue& value, int seasonId) const {
    auto* id = GetSeasonalRankRewardValue(value, seasonId);
    // The value row holds only quantities, so without its id row there is nothing to name the
    // items by.
    if (!id) return {};
    return ItemsOf({{ItemType::RandomEquipment, id->equipmentCard, value.equipmentCard},
                    {ItemType::RandomEquipment, id->cosmeticCard, value.cosmeticCard},
                    {ItemType::RandomRune, id->runeCard, value.runeCard},
                    {ItemType::RandomPet, id->petCard, value.petCard},
                    {ItemType::CraftingMaterial, id->craftingMaterial, value.craftingMaterial}},
                   value.crystal);
}

ItemList ArenaConfig::GetSeasonalRewardItemInfos(ArenaTier tier, int rank, int division, int seasonId) const {
    // Champions are rewarded by rank and the other tiers by division, yet both are matched against
    // the row's rank: a champion of rank 7 takes row 10, and division 2 of another tier takes row
    // 2.
    const int place = tier == ArenaTier::CHAMPION ? BracketOf(rank) : division;
    for (auto& row : GetArenaLeagueRewards(tier, seasonId))
        if (row.rank == place) return GetItemInfos(row, seasonId);
    return {};
}

// ---- Of a promotion

std::vector<PromotionRankRewardValue> ArenaConfig::GetArenaPromotionRewards(ArenaTier tier) const {
    auto rows = SortedBy(&PromotionRankRewardValue::RankID, PromotionArenaRankReward);
    std::erase_if(rows, [&](auto& row) { return row.GetRankTier() != tier; });
    std::ranges::reverse(rows);
    return rows;
}

const PromotionRankRewardValue* ArenaConfig::GetArenaPromotionReward(int rankId) const {
    // Null is an ordinary answer here and can go straight into GetItemInfos, which gives no items
    // for it.
    auto* row = FindWhere(PromotionArenaRankReward, [&](auto& promotion) { return promotion.RankID == rankId; });
    if (!row) Log("no promotion to rank {} is rewarded", rankId);  // the ids leap between two tiers
    return row;
}

ItemList ArenaConfig::GetItemInfos(const PromotionRankRewardValue* promotion) const {
    if (!promotion) return {};
    // crystalID goes in as the amount of crystals, since ItemsOf takes the amount in that place.
    return ItemsOf({{ItemType::RandomEquipment, promotion->equipmentID, promotion->equipmentQ},
                    {ItemType::RandomEquipment, promotion->cosmeticID, promotion->cosmeticQ},
                    {ItemType::RandomRune, promotion->runeID, promotion->runeQ},
                    {ItemType::RandomPet, promotion->petID, promotion->petQ},
                    {ItemType::CraftingMaterial, promotion->MaterialID, promotion->MaterialQ}},
                   promotion->crystalID);
}

}
