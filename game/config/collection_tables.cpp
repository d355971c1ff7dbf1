/*
 * Prepares and searches the tables for masteries, memory shards and soul links. Each OnMapValue
 * turns the mapped rows into sorted or grouped lists, and the later lookups rely on that order, so
 * they find nothing useful before it has run. Rows are shared by reference between the maps and
 * the lists. Most searches return null on a miss, but an unknown mastery raises.
 */
#include "game/config/collection_tables.h"
#include "engine/core/lists.h"
#include "engine/core/log.h"
#include "game/config/enum_parse.h"
#include <algorithm>

namespace config {

static const Tables<MasteryConfig, MemoryShardConfig, SoulLinkConfig> tables;

// Sorts by the given int field and leaves the map untouched; rows with equal values keep their
// table order.
template <class Row>
static std::vector<Ref<Row>> Sorted(const OrderedMap<Ref<Row>>& rows, int Row::*by) {
    auto list = ValuesOf(rows);
    std::stable_sort(list.begin(), list.end(), [by](auto& a, auto& b) { return (*a).*by < (*b).*by; });
    return list;
}

std::string ConfigWithCharacter::GetInfo(int groupId, int subId) const {
    // Group 3 answers for every sub-id, the other groups only for sub-id 1. Returning here also
    // keeps the null slot in the array below from being read.
    if (groupId == 3) return character31;
    const std::string* texts[] = {&character11, &character21, nullptr, &character41, &character51};
    if (subId == 1 && groupId >= 1 && groupId <= 5) return *texts[groupId - 1];
    LogError("Not found config for character :{} {}", groupId, subId);
    return "null";
}

items::StatType MasteryInfo::GetStatType() const { return EnumParseUtils::Parse(statType, items::StatType::BONUS_ATK); }
items::RuneType MasteryInfo::GetRuneType() const {
    return EnumParseUtils::Parse(runeTypeRequireToLevelUp, items::RuneType::DEFENSE);
}
items::RuneRarity MasteryLevelUpInfo::GetRuneRarity() const {
    return EnumParseUtils::Parse(runeRarity, items::RuneRarity::COMMON);
}

void MasteryConfig::OnMapValue(std::string_view) {
    infos = Sorted(masteryInfo, &MasteryInfo::order);
    const OrderedMap<Ref<MasteryLevelUpInfo>>* tracks[] = {&mastery1, &mastery2, &mastery3, &mastery4,
                                                           &mastery5, &mastery6, &mastery7, &mastery8};
    // Mastery ids start at 1, so mastery 1 lands in levels[0]; GetMasteryLevelUpInfos undoes the
    // shift.
    for (std::size_t i = 0; i < levels.size(); ++i) levels[i] = Sorted(*tracks[i], &MasteryLevelUpInfo::level);
}
const std::vector<Ref<MasteryLevelUpInfo>>& MasteryConfig::GetMasteryLevelUpInfos(int masteryId) const {
    if (masteryId < 1 || masteryId > int(levels.size()))
        Raise(ErrorKind::MissingKey, "there is no mastery " + std::to_string(masteryId));
    return levels[masteryId - 1];
}
// Each rarity is worth five times the one before it; a value outside the enum gives 0.
int MasteryLevelUpInfo::ConvertToExp(items::RuneRarity rarity) {
    switch (rarity) {
        case items::RuneRarity::DAMAGED: return 100;
        case items::RuneRarity::COMMON: return 500;
        case items::RuneRarity::MAGIC: return 2500;
        case items::RuneRarity::RARE: return 12500;
        case items::RuneRarity::LEGENDARY: return 62500;
    }
    return 0;
}

// Pays for the steps in order of level until the experience runs out. With steps of 500 and 1000,
// 1200 leaves 700, then -300, so the first step is reached; exactly 1500 reaches the second. Null
// when even the first is too dear.
Ref<MasteryLevelUpInfo> MasteryConfig::FindReachedStep(int masteryId, int exp) const {
    Ref<MasteryLevelUpInfo> reached;
    // Wide enough for GetExpRequire, whose product can exceed an int.
    std::int64_t left = exp;
    for (auto& step : GetMasteryLevelUpInfos(masteryId)) {
        left -= step->GetExpRequire();
        if (left < 0) break;
        reached = step;
    }
    return reached;
}

void MasteryConfig::ValidateLevelUpInfo(const OrderedMap<Ref<MasteryLevelUpInfo>>& rows) {
    // The result is dropped on purpose; only the parsing of the text matters here.
    for (auto& [key, row] : rows) row->GetRuneRarity();
}

void MemoryShardConfig::OnMapValue(std::string_view) {
    // GetMirrorInfo searches this list by halves, so it must stay sorted by mirror.
    mirrorList = Sorted(mirrors, &MirrorInfo::mirror);
    clipList = Sorted(clips, &ClipInfo::id);
    for (auto& [key, shard] : shards) shardsOfMirror[shard->mirror].push_back(shard);
}
const std::vector<Ref<MemoryShardInfo>>& MemoryShardConfig::GetListShardInfos(int mirrorId) const {
    // Static because the method returns a reference, which has to stay valid after the call.
    static const std::vector<Ref<MemoryShardInfo>> none;
    auto found = shardsOfMirror.find(mirrorId);
    return found == shardsOfMirror.end() ? none : found->second;
}
Ref<MirrorInfo> MemoryShardConfig::GetMirrorInfo(int mirrorId) const {
    auto found = std::lower_bound(mirrorList.begin(), mirrorList.end(), mirrorId,
                                  [](auto& info, int id) { return info->mirror < id; });
    // lower_bound stops at the first id not below the one sought, so a gap in the ids gives a
    // neighbour: with mirrors 1 and 3, asking for 2 finds 3. The comparison turns that into null.
    return found != mirrorList.end() && (*found)->mirror == mirrorId ? *found : nullptr;
}
Ref<MemoryShardInfo> MemoryShardConfig::GetShardInfo(int mirrorId, int shardId) const {
    for (auto& shard : GetListShardInfos(mirrorId))
        if (shard->shard == shardId) return shard;
    return {};
}
Ref<MemoryShardInfo> MemoryShardConfig::GetShardDropByDungeon(int nodeId) const {
    return GetShardDropByDungeon(nodeId, *GetConfig<DungeonConfig>());
}
Ref<MemoryShardInfo> MemoryShardConfig::GetShardDropByDungeon(int nodeId, const DungeonConfig& dungeons) const {
    for (auto& [key, shard] : shards) {
        if (dungeons.ParseNodeId(shard->node) != nodeId) continue;
        auto mirror = GetMirrorInfo(shard->mirror);
        // A shard whose mirror is unknown or unavailable is passed over, and the search goes on to
        // later shards of the same node.
        if (mirror && mirror->available) return shard;
    }
    return {};
}

void SoulLinkConfig::OnMapValue(std::string_view) {
    // Sorting before the split leaves each hero's own list ascending, which the three milestone
    // lookups below depend on.
    for (auto& milestone : Sorted(milestones, &SoulLinkMilestone::powerThreshold))
        milestonesOf[milestone->characterId].push_back(milestone);
}
Ref<SoulLinkBonusInfo> SoulLinkConfig::FindBonusInfo(SoulLinkBonusType type) const {
    for (auto& [key, info] : bonusInfos)
        if (info->BonusType() == type) return info;
    return {};
}
Ref<SoulLinkBonusInfo> SoulLinkConfig::FindBonusInfo(int characterId) const {
    for (auto& [key, info] : bonusInfos)
        if (info->characterId == characterId) return info;
    return {};
}
// Keeps the last threshold not above the power. With thresholds 100, 200 and 300, a power of 250
// gives 200 here and 300 from FindNextMilestone; 99 gives null here.
Ref<SoulLinkMilestone> SoulLinkConfig::FindMilestone(int characterId, int power) const {
    Ref<SoulLinkMilestone> reached;
    if (auto found = milestonesOf.find(characterId); found != milestonesOf.end())
        for (auto& m : found->second)
            if (m->powerThreshold <= power) reached = m;
    return reached;
}
// A threshold equal to the power counts as reached, so it is not the next one. Null once the
// highest is reached.
Ref<SoulLinkMilestone> SoulLinkConfig::FindNextMilestone(int characterId, int power) const {
    if (auto found = milestonesOf.find(characterId); found != milestonesOf.end())
        for (auto& m : found->second)
            if (m->powerThreshold > power) return m;
    return {};
}
Ref<SoulLinkMilestone> SoulLinkConfig::GetLowestMilestone(int characterId) const {
    auto found = milestonesOf.find(characterId);
    // A hero's list is created only when a milestone is added to it, so front always has an
    // element.
    return found == milestonesOf.end() ? nullptr : found->second.front();
}

}
