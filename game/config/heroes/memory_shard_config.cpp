/*
 * Groups the shards by mirror and finds which shard a dungeon can drop. OnMapValue fills the lists
 * that the lookups by mirror read, while the search by dungeon walks the shards in table order.
 */
#include "game/config/heroes/memory_shard_config.h"
#include "game/config/reading/rows.h"

namespace config {

static const Tables<MemoryShardConfig> tables;

void MemoryShardConfig::OnMapValue(std::string_view) {
    mirrorList = SortedBy(&MirrorInfo::mirror, mirrors);
    clipList = SortedBy(&ClipInfo::id, clips);
    // This appends, so shardsOfMirror has to be empty when it runs.
    for (auto& [key, shard] : shards) shardsOfMirror[shard->mirror].push_back(shard);
}
const std::vector<Ref<MemoryShardInfo>>& MemoryShardConfig::GetListShardInfos(int mirrorId) const {
    return ListOf(shardsOfMirror, mirrorId);
}
Ref<MirrorInfo> MemoryShardConfig::GetMirrorInfo(int mirrorId) const {
    auto found = std::ranges::find(mirrorList, mirrorId, &MirrorInfo::mirror);
    return found == mirrorList.end() ? nullptr : *found;
}
Ref<MemoryShardInfo> MemoryShardConfig::GetShardInfo(int mirrorId, int shardId) const {
    for (auto& shard : GetListShardInfos(mirrorId))
        if (shard->shard == shardId) return shard;
    return {};
}
Ref<MemoryShardInfo> MemoryShardConfig::GetShardDropByDungeon(int nodeId) const {
    return GetShardDropByDungeon(nodeId, *Dungeons());
}
Ref<MemoryShardInfo> MemoryShardConfig::GetShardDropByDungeon(int nodeId, const DungeonConfig& dungeons) const {
    for (auto& [key, shard] : shards) {
        // The row names its dungeon as text, so it is parsed to a node id before comparing.
        if (dungeons.ParseNodeId(shard->node) != nodeId) continue;
        auto mirror = GetMirrorInfo(shard->mirror);
        // A shard whose mirror is unknown or unavailable is passed over, and a later row for the
        // same dungeon can still be chosen.
        if (mirror && mirror->available) return shard;
    }
    return {};
}

}
